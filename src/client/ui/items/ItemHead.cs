/*
 * Draws the head of a panel for one item, with picture, rarity, level, statistics and wearer.
 * Create builds the views once and stores the owner and menus, Show fills them for an item, and
 * Celebrate animates what the last Show left. The head is a widget owner of its own, so Show can
 * return its statistic rows without touching the popup's widgets, while pool, id and tooltips come
 * from the given owner.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The item of a panel: a large picture with its name and its statistics.</summary>
internal sealed class ItemHead : Behaviour, IWidgetOwner
{
    private const float PictureWidth = 350, PictureSize = 310, FaceSize = 60, Gap = 24;

    /// <summary>The least width of the text, which has room for two statistics.</summary>
    private const float LeastWords = 350;

    /// <summary>
    /// Null until Create assigns it. OnRectChanged checks this, as the behaviour is attached before
    /// its views exist.
    /// </summary>
    private RectTransform? _place;
    private Image _picture = null!, _light = null!, _face = null!;
    private HorizontalLayout _rarity = null!;
    private TextLabel _rarityName = null!, _name = null!, _id = null!, _kind = null!, _ownChance = null!;
    private Localize _wearer = null!;
    private SceneObject _wearerRow = null!;
    private WidgetList<ComparableStatWidget> _stats = null!;
    private MenuSystems _menus = null!;
    private IWidgetOwner _owner = null!;
    private IItemModel? _item;

    public IWidgetPool WidgetPool => _owner.WidgetPool!;
    public GuiId GuiId => _owner.GuiId;
    public ITooltipManager? TooltipManager => _owner.TooltipManager;

    public static ItemHead Create(EngineObject parent, IWidgetOwner owner, MenuSystems menus)
    {
        var row = Row(parent, Gap);
        var it = row.SceneObject.Add<ItemHead>();
        (it._owner, it._menus) = (owner, menus);
        var place = it._place = Shape.New<RectTransform>("Item", "", row).Size(PictureWidth, PictureSize);
        it._light = Light("gold/60", place, Align.MiddleCenter, 0, 0, 620, 560, "rays").Spin(5);
        it._picture = Picture(null, place, Align.MiddleCenter, 0, 0, PictureSize, PictureSize);
        // Reads _item at the moment of the tap, so one handler serves whichever item is shown
        // later. Before the first Show a tap does nothing.
        place.Tell(() =>
        {
            if (it._item != null) menus.TooltipManager.ShowItemInfo(place.SceneObject, ArrowPosition.Up, it._item);
        });
        var words = Stack(row, 6).Grow();
        var first = Row(words, 12);
        it._rarity = Row(first, 0, "pill");
        it._rarity.Padding = new(18, 18, 4, 4);
        it._rarityName = Text("", "body", it._rarity);
        it._name = Text("", "title", words);
        it._id = Text("", "caption", words).In("muted+20");
        it._kind = Text("", "body", words).In("muted+20");
        // The rows get a stack of their own, so that those added later stay above the note on the
        // chance.
        it._stats = new(it, Stack(words, 4));
        it._ownChance = Text("UI/Item_OwnChance", "caption", words);
        var wearer = Row(words, 14, "pill.low");
        wearer.Padding = new(8, 18, 6, 6);
        it._face = Shape.New<Image>("Face", "", wearer).Size(FaceSize, FaceSize);
        it._wearer = Text("", "body", wearer).SceneObject.Add<Localize>();
        it._wearerRow = wearer.SceneObject;
        return it;
    }

    /// <summary>In a narrow column the picture becomes smaller, as the text needs the room.</summary>
    protected override void OnRectChanged()
    {
        if (_place == null || RectTransform.Rect.Width <= 0) return;
        // The text is served first and the picture gets the rest, between 175 and 350. A width of
        // 600 leaves 600 - 24 - 350 = 226, 900 is capped at 350, and 450 would leave 76 but gets
        // 175.
        var width = Math.Clamp(RectTransform.Rect.Width - Gap - LeastWords, PictureWidth / 2, PictureWidth);
        // A new size can cause another layout pass and so call this method again; the unchanged
        // width ends that.
        if (_place.Get<LayoutElement>()!.PreferredWidth == width) return;
        _place.Size(width, MathF.Min(PictureSize, width));
        _picture.RectTransform.SizeDelta = new(MathF.Min(PictureSize, width));
    }

    /// <param name="showsGain">Whether the increase by the next level is shown beside each statistic.</param>
    public void Show(IItemModel item, bool showsGain = false, bool showsWearer = true)
    {
        _item = item;
        WidgetPool.ReturnAllTrackedInstances(this);
        SceneObject.SetActive(true);
        var rarity = item.Rarity();
        _picture.Sprite = KalnVisuals.ItemSprite(item, 512);
        // The lower-case name of the rarity is part of the theme's keys, as in legendary/55 and
        // pill.legendary, so a new rarity needs both.
        _light.Color = Theme.Color($"{rarity}".ToLowerInvariant() + "/55");
        _rarity.Style($"pill.{rarity}".ToLowerInvariant());
        _rarityName.Say(KalnLocalization.Items.RarityNameTerm(rarity));
        _name.Say(KalnLocalization.Items.ItemNameTerm(item.ConfigId));
        _id.SceneObject.SetActive(_menus.Settings.IsCheatModeEnabled());
        _id.Text = item.ConfigId.GetStringValue() ?? "";
        _kind.Say("UI/Item_KindAndLevel", ("CATEGORY", KalnLocalization.Ui.ItemSlotNameTerm(item.ItemType())), ("LEVEL", item.Level()), ("MAX_LEVEL", item.MaxLevel()));
        // Null at the last level, which has no next one to compare. Otherwise 40 now and 46 next
        // show a difference of 6, and a statistic missing from the next level counts as 0.
        var next = showsGain && !item.IsMaxLevel() ? item.NextLevelStatsAsDictionary() : null;
        foreach (var (stat, value) in item.StatsAsDictionary())
        {
            var row = _stats.Add();
            row.ShowStat(stat, value, ComparableStatWidget.IsSeparateChance(stat));
            if (next != null) row.ShowDifference(next.GetValueOrDefault(stat) - value);
        }
        // Explains that the item's chance is rolled separately, as the hero would otherwise seem to get less than the item tells.
        _ownChance.SceneObject.SetActive(item.StatsAsDictionary().Any(it => ComparableStatWidget.IsSeparateChance(it.Key)));
        var wearer = showsWearer && item.ItemId is { } id ? _menus.Player.UnitProgression.GetUnitWithItemEquipped(id) : null;
        _wearerRow.SetActive(wearer != null);
        // The hidden row keeps its old face and name. Code added below this line would be skipped
        // whenever no wearer is shown.
        if (wearer == null) return;
        _face.Sprite = RewardWidget.PictureOf(wearer.Id);
        _wearer.Show("UI/Item_WornBy", ("NAME", KalnLocalization.Units.UnitShortNameTerm(wearer.Id)));
    }

    /// <summary>Plays an animation after the item was improved.</summary>
    public void Celebrate()
    {
        _picture.Pop(0, 1.5f);
        _kind.Pop(0.15f, 1.4f);
    }
}
