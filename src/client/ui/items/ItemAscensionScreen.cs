/*
 * Presents the offered items as cards, plays the sounds of the ascension and reports the chosen
 * card once. Show keeps the data and the callback and fills one ItemAscensionChoiceWidget for each
 * different offer. The button of a card leads through its _onChosen to HandleOnItemClaimClicked,
 * which clears the callback, hides the popup and then reports the choice. Because the callback
 * doubles as the mark of an open choice, a new choice needs a new call of Show.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<ItemAscensionScreen> itemAscension => field ??= Create<ItemAscensionScreen>();
}

/// <summary>Lets the player choose one of two items that the forge offers for the old one. The popup can't be closed without a choice.</summary>
public sealed class ItemAscensionScreen : PanelPopup
{
    /// <param name="UnitId">The hero who had equipped the old item; null for none.</param>
    public readonly record struct ItemAscensionScreenDto(InboxItemGUID InboxItemId, IItemModel OldItem, IItemModel ItemA, IItemModel ItemB, string? UnitId)
    {
        public override string ToString() =>
            $"{nameof(InboxItemId)}: {InboxItemId}, {nameof(OldItem)}: {OldItem}, {nameof(ItemA)}: {ItemA}, {nameof(ItemB)}: {ItemB}, {nameof(UnitId)}: {UnitId}";
    }

    /// <summary>Seconds</summary>
    private const float FirstAfter = 0.15f, BetweenItems = 0.2f;

    private TextLabel _pickItemText = null!, _oldItemRarity = null!;
    private Image _rays = null!;
    private WidgetList<ItemAscensionChoiceWidget> _items = null!;
    private ItemAscensionScreenDto _dto;
    private Action<InboxItemGUID, ItemConfigId, string?>? _onComplete;

    /// <param name="onComplete">Called with the letter, the chosen item and the hero.</param>
    public void Show(ItemAscensionScreenDto dto, Action<InboxItemGUID, ItemConfigId, string?> onComplete)
    {
        ReturnAllTrackedInstancesToPool();
        (_dto, _onComplete) = (dto, onComplete);
        // The prompt and the colour of the rays take the rarity from ItemA alone; that of ItemB
        // isn't looked at.
        _pickItemText.Say(KalnLocalization.Ui.ItemAscensionScreen_CTA, dto.ItemA.Rarity());
        _oldItemRarity.Say("UI/ItemAscensionScreen_InPlaceOf", ("ITEM", KalnLocalization.Items.ItemNameTerm(dto.OldItem.ConfigId)), ("RARITY", KalnLocalization.Items.NewColouredRarityNameTerm(dto.OldItem.Rarity())));
        // The name of the colour is built from the rarity, for example "common/60" for Common. A
        // new rarity therefore needs a theme colour with its name in lower case.
        _rays.Color = Theme.Color($"{dto.ItemA.Rarity()}".ToLowerInvariant() + "/60");
        // Two offers with the same ConfigId become a single card. Index counts after that, so the
        // delays below have no gap.
        foreach (var (i, item) in ((IItemModel[])[dto.ItemA, dto.ItemB]).DistinctBy(item => item.ConfigId).Index())
        {
            var choice = _items.Add();
            choice.Show(item, HandleOnItemClaimClicked);
            // The first card pops after 0.15 seconds, the second after 0.15 + 0.2 = 0.35 seconds.
            choice.Pop(FirstAfter + i * BetweenItems);
        }
        SoundPlayer.Instance?.OnUnitItemAscend();
        // At 0.35 seconds the flash is heard together with the pop of the second card. The time
        // stays the same when there is only one card.
        Tween.Pause(FirstAfter + BetweenItems).OnDone(() => SoundPlayer.Instance?.OnUnitItemAscendFlash());
        AnimateShow();
    }

    private void HandleOnItemClaimClicked(IItemModel item)
    {
        // A double tap must not choose twice, and a tap right at the beginning comes before the player has seen the choice.
        if (HasJustOpened || _onComplete is not { } complete) return;
        // From here on every further tap ends at the check above, even while the popup is still
        // hiding.
        _onComplete = null;
        AnimateHide();
        complete(_dto.InboxItemId, item.ConfigId, _dto.UnitId);
    }

    protected override void Build()
    {
        // Going back would hide the popup without calling _onComplete, and the offer would stay
        // unanswered.
        ShouldCloseOnBackButtonTap = false;
        _rays = Light("gold/60", Body, Align.UpperCenter, 0, 180, 1100, 1000, "rays").Spin(5);
        // Takes the rays out of the layout, so that they lie behind the column without taking up
        // room between the texts and the cards.
        _rays.SceneObject.Add<LayoutElement>().Ignore = true;
        _pickItemText = Text("", "title.center", Body);
        _oldItemRarity = Text("", "body.center", Body).In("muted+30");
        var grid = Grid(Body, 380, 20);
        _items = new(this, grid);
    }
}

/// <summary>One of the items to choose from, with all its statistics.</summary>
public sealed class ItemAscensionChoiceWidget : PoolableWidget
{
    private const float Size = 250, FactionSize = 46;

    private WidgetList<ItemWidget> _item = null!;
    private WidgetList<FactionWidget> _factions = null!;
    private WidgetList<ComparableStatWidget> _stats = null!;
    private TextLabel _name = null!, _kind = null!;
    private Button _choose = null!;
    private Action? _onChosen;

    public void Show(IItemModel item, Action<IItemModel> onChosen)
    {
        // The card is pooled, and the lists below only add. Without this the statistics of an
        // earlier item would stay above the new ones.
        WidgetPool.ReturnAllTrackedInstances(this);
        // The button is wired once in Build and calls this field. Each Show only replaces the
        // target, so that no handlers pile up on a reused card.
        _onChosen = () => onChosen(item);
        // The tile gets no callback for taps, so the choice is made with the button of the card.
        _item.Add().Init(null).Show(item, options: ItemWidget.Options.HideGreenDot | ItemWidget.Options.HideAmount);
        _name.Say(KalnLocalization.Items.ItemNameTerm(item.ConfigId));
        _kind.Say(KalnLocalization.Ui.ItemSlotNameTerm(item.ItemType()));
        // The offers shown together differ in their ConfigId, so each button gets a name of its
        // own.
        _choose.SceneObject.Name = $"Choose_{item.ConfigId.GetStringValue()}";
        foreach (var faction in item.GetAllowedFactions()) _factions.Add().Show(faction);
        foreach (var (stat, value) in item.StatsAsDictionary()) _stats.Add().ShowStat(stat, value, ComparableStatWidget.IsSeparateChance(stat));
    }

    protected override void Build()
    {
        var column = this.AsStack(12, "line");
        var place = Row(column);
        place.ChildAlignment = Align.MiddleCenter;
        _item = new(this, place, Size, Size);
        _name = Text("", "heading.center", column);
        _kind = Text("", "body.center", column).In("muted+20");
        _factions = new(this, Grid(column, FactionSize, 8), FactionSize, FactionSize);
        _stats = new(this, Stack(column, 4));
        _choose = Act("UI/Drafting_Choose", "button.green", column, () => _onChosen?.Invoke());
    }
}
