/*
 * Draws one item as a tile with its amount, level, dust gain and marks, and finds the sprites for
 * items. Build makes the layers, and both Show overloads run ShowState first, which stores the
 * options and switches the object on, before they fill in tile, level, dust row and green dot.
 * _item and _options carry what was shown over to a later tap or rest. A null _item means that the
 * item is not known yet or the widget is hidden, and the "?" in _unknown tells the two apart where
 * it matters.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>An item, with what matters about it where it is shown.</summary>
public sealed class ItemWidget : PoolableWidget
{
    /// <summary>
    /// Values are single bits, to be joined with |. ShowStateFrame may also be added by ShowState,
    /// so that the callback can receive more than the caller passed.
    /// </summary>
    [Flags]
    public enum Options
    {
        None = 0, ShowDustGainedWhenBurned = 1, ShowCheckmark = 2, ShowFadedOut = 4, HideAmount = 8, HideLevel = 16, HideGreenDot = 32, ShowStateFrame = 64, ShowHighlighted = 128,
        ShowDarkOverlay = 256, ShowGrey = 512, ShowFadedOutImage = 1024, ForceShowAmount = 2048, HightlightLevel = 4096,
    }

    private ThingTile _tile = null!;
    private Image _checkmark = null!, _stateFrame = null!, _highlight = null!, _darkOverlay = null!, _equipped = null!, _dust = null!;
    private TextLabel _amount = null!, _level = null!, _dustAmount = null!, _unknown = null!;
    /// <summary>
    /// Stays null until an item is shown with a player present and without HideGreenDot.
    /// </summary>
    private ImprovementWidget? _improvementWidget;
    private Action<ItemWidget, IItemModel?, Options>? _onTappedCallback;
    private IItemModel? _item;
    private Options _options;

    /// <param name="onTappedCallback">None explains the item.</param>
    public ItemWidget Init(Action<ItemWidget, IItemModel?, Options>? onTappedCallback)
    {
        _onTappedCallback = onTappedCallback;
        return this;
    }

    /// <param name="amount">At most 1 stands for the stack as it is.</param>
    /// <param name="isAmountVariable">It may be more.</param>
    /// <param name="isPreview">The player does not have it yet.</param>
    public void Show(IItemModel item, int amount = 1, bool isAmountVariable = false, bool isPreview = false, Options options = Options.None, bool isEquipped = false)
    {
        // Only kind and rarity are passed on here; amount, preview and equipped state are dropped.
        if (item is MysteryItemModel)
        {
            Show(item.ItemType(), item.Rarity(), options);
            return;
        }
        _item = item;
        // With the default amount of 1, a stack of 5 shows 5; a passed amount of 3 shows 3
        // whatever the stack holds. This call has to precede ShowImprovement, which reads the
        // _options stored here.
        ShowState(amount <= 1 ? item.Amount : amount, isAmountVariable, options, isEquipped);
        // The cast goes by number, so both rarity enums must keep the same values.
        _tile.Show(KalnVisuals.ItemSprite(item), (Rarity)(int)item.Rarity());
        if (options.HasFlag(Options.ShowGrey)) _tile.Grey();
        // Set on both paths, so that a widget used again loses the fading of its former item.
        _tile.Fade(options.HasFlag(Options.ShowFadedOutImage) ? 0.25f : 1);
        _unknown.Text = "";
        _level.Text = options.HasFlag(Options.HideLevel) ? "" : $"{item.Level()}";
        _level.Color = Theme.Color(options.HasFlag(Options.HightlightLevel) ? "green+25" : "white");
        ShowDust(options.HasFlag(Options.ShowDustGainedWhenBurned));
        if (options.HasFlag(Options.ShowDustGainedWhenBurned)) _dustAmount.Text = KalnLocalization.Ui.ItemUpgradePopup_Burning_ResourceGain(KalnLocalization.Resources.FormatAmount(item.DustGainedWhenBurned()));
        ShowImprovement(item, isPreview);
    }

    /// <summary>One that is not known yet: of this kind and rarity.</summary>
    public void Show(ItemType itemType, ItemRarity rarity, Options options)
    {
        _item = null;
        // An amount of 0 writes no number unless ForceShowAmount is set without HideAmount.
        ShowState(0, false, options, false);
        _tile.Show(KalnVisuals.ItemSprite(itemType, rarity), (Rarity)(int)rarity);
        _tile.Darken();
        (_unknown.Text, _level.Text) = ("?", "");
        ShowDust(false);
        HideImprovement();
    }

    /// <summary>
    /// Changes only the looks: _options and the state frame stay as the last Show left them. The
    /// dust amount turns green along with the tick, as both mark a selected item.
    /// </summary>
    public void ShowCheckmark(bool show)
    {
        _checkmark.SceneObject.SetActive(show);
        _dustAmount.Color = Theme.Color(show ? "green+25" : "violet+45");
    }

    public void ShowHighlighted(bool show) => _highlight.SceneObject.SetActive(show);

    public void Hide()
    {
        _item = null;
        SceneObject.SetActive(false);
    }

    /// <summary>
    /// Dropping the callback means that the next user has to call Init again, or taps only explain
    /// the item.
    /// </summary>
    public override void ReturnToPool()
    {
        HideImprovement();
        base.ReturnToPool();
        _onTappedCallback = null;
    }

    public void HandleOnTapped()
    {
        // The callback also gets a null item for one that is not known yet, so owners have to
        // expect that.
        if (_onTappedCallback != null) _onTappedCallback(this, _item, _options);
        else Describe();
    }

    /// <summary>Of one that is not known yet only the owner can tell something.</summary>
    private void Describe()
    {
        // Resting on the widget comes here even when a callback is set. An unknown item is then
        // handed to the owner as a null item, while a hidden one, with neither item nor "?", does
        // nothing.
        if (_item != null) TooltipManager?.ShowItemInfo(SceneObject, ArrowPosition.Down, _item);
        else if (_unknown.Text != "") _onTappedCallback?.Invoke(this, null, _options);
    }

    protected override void Build()
    {
        // Everything is laid out from the width alone, so RectTransform needs its size before
        // Build runs.
        var width = RectTransform.SizeDelta.X;
        _tile = ThingTile.On(this, width);
        _darkOverlay = Cover("", "night");
        _unknown = Text("", "display", this, Align.MiddleCenter, 0, 0, width, width * 0.7f, Align.MiddleCenter).Rim(5).In("gold");
        _stateFrame = Cover("frame.own", "");
        _highlight = Cover("frame.highlight", "");
        _amount = Text("", "number", this, Align.UpperLeft, 12, -6, width - 20, 38).Rim();
        _level = Text("", "number", this, Align.LowerRight, -12, 6, width - 20, 38, Align.MiddleRight).Rim();
        _dust = Panel("pill.low", this, Align.LowerCenter, 0, 4, width - 8, 42).NameAtRest("Resources/dust_Plural");
        Sign(RewardWidget.SignOf(ResourceType.dust), _dust, Align.MiddleLeft, 4, 0, 38);
        _dustAmount = Text("", "number", _dust, Align.MiddleLeft, 42, 0, width - 62, 40);
        _equipped = Sign("person", "white", Panel("badge.dark", this, Align.UpperLeft, -6, 6, 44, 44), Align.MiddleCenter, 0, 0, 30);
        _checkmark = Tick(this, Align.UpperRight, 10, 10);
        this.Tap(HandleOnTapped).TellAtRest(Describe);

        // Stretches an image over the whole widget. With a colour it becomes a plain tinted area,
        // without one it keeps the sprite of its style. It takes no raycasts, as it would
        // otherwise catch the taps meant for the widget.
        Image Cover(string style, string color)
        {
            var image = Shape.New<Image>("Cover", style, this).Stretch();
            if (color != "") (image.Sprite, image.Color, image.KeepAspect) = (Sprite.White, Theme.Color(color), false);
            image.RaycastTarget = false;
            return image;
        }
    }

    private void ShowState(int amount, bool isAmountVariable, Options options, bool isEquipped)
    {
        // What is worn or ticked gets the frame as well: ShowCheckmark alone, 2, is stored as 2 |
        // 64 = 66.
        _options = isEquipped || options.HasFlag(Options.ShowCheckmark) ? options | Options.ShowStateFrame : options;
        SceneObject.SetActive(true);
        ShowCheckmark(options.HasFlag(Options.ShowCheckmark));
        ShowHighlighted(options.HasFlag(Options.ShowHighlighted));
        // The group's alpha fades the whole widget with its texts, unlike ShowFadedOutImage, which
        // fades just the tile.
        GetOrAddComponent<CanvasGroup>().Alpha = options.HasFlag(Options.ShowFadedOut) ? 0.5f : 1;
        // HideAmount wins over all else. Otherwise 3 gives "×3", a variable 1 gives "×1+", and a
        // plain 1 gives nothing unless ForceShowAmount is set.
        var isAmountShown = !options.HasFlag(Options.HideAmount) && (options.HasFlag(Options.ForceShowAmount) || amount > 1 || isAmountVariable);
        _amount.Text = isAmountShown ? $"×{Numbers.Write(amount)}{(isAmountVariable ? "+" : "")}" : "";
        // Beside the sign of what somebody wears.
        _amount.Place(Align.UpperLeft, isEquipped ? 44 : 12, -6);
        // The parent is the badge behind the sign, so both go together.
        _equipped.Transform.Parent!.SceneObject.SetActive(isEquipped);
        _darkOverlay.SceneObject.SetActive(options.HasFlag(Options.ShowDarkOverlay));
        // What is grey is dark enough to be made out only through a thin veil.
        _darkOverlay.Color = Theme.Color(options.HasFlag(Options.ShowGrey) ? "night/30" : "night/60");
        // Asks _options and not the parameter, as only the field holds the frame added above.
        _stateFrame.SceneObject.SetActive(_options.HasFlag(Options.ShowStateFrame));
    }

    /// <summary>It takes the place of the level.</summary>
    private void ShowDust(bool isShown)
    {
        _dust.SceneObject.SetActive(isShown);
        _tile.Lift(isShown);
        // The dust row fills the lower edge, so the level moves to the upper corner. The offset
        // changes its sign to keep pointing inwards.
        _level.Place(isShown ? Align.UpperRight : Align.LowerRight, -12, isShown ? -6 : 6);
    }

    private void ShowImprovement(IItemModel item, bool isPreview)
    {
        // Comes before the early return, or the dot of the former item would stay on a widget that
        // now shows none.
        HideImprovement();
        if (_options.HasFlag(Options.HideGreenDot) || Player is not { } player) return;
        // The calculation runs whenever the dot is updated, and it reads the item's level at that
        // time. A preview counts as not being in the inventory.
        _improvementWidget = ImprovementWidget.SetUp(
            this, () => player.ImprovementCalculator.GetForItem(item.ConfigId, item.Level(), isInInventory: !isPreview).ConvertRedToNone(), showNumber: false, x: 10, y: 10);
    }

    private void HideImprovement()
    {
        if (_improvementWidget == null) return;
        // Cut off first, so that a later update can't ask about an item that is no longer shown.
        _improvementWidget.OnUpdateGreenDot = null;
        _improvementWidget.Hide();
    }
}

public static partial class KalnVisuals
{
    public static Sprite ItemSprite(IItemModel item, int pixels = 256) => ThingArt.Get(RewardKinds.ThingOf(item.ConfigId.GetStringValue()), $"{item.Rarity()}".ToLowerInvariant(), pixels);

    /// <summary>Any item of a kind.</summary>
    public static Sprite ItemSprite(ItemType itemType, ItemRarity rarity) => Own(_configuration?.ItemTypeSprites, $"{itemType}") ?? ThingArt.Get(ThingOf(itemType), $"{rarity}".ToLowerInvariant());

    /// <summary>
    /// The ranges compare enum numbers, so the order of ItemType matters: armour runs from
    /// Armor_Mage up to just before Shield_All. A kind that no arm names or spans gets the ring.
    /// </summary>
    private static string ThingOf(ItemType itemType) => itemType switch
    {
        ItemType.I_Crit => "blade", ItemType.I_Block or ItemType.Shield_All => "shield", ItemType.I_Defensive or >= ItemType.Armor_Mage and < ItemType.Shield_All => "armour",
        >= ItemType.Weapon_Warrior and <= ItemType.Weapon_Rogue => "blade", ItemType.Trinket_All => "charm", _ => "ring",
    };
}
