/*
 * Shows one or several lists of rewards with their chances in a panel. Show stores the data and
 * the starting index and fills the title and banner, then ShowCurrent rebuilds the part that
 * depends on the list; Turn moves the index and calls ShowCurrent again. ShowCurrent passes one
 * list, or all of them side by side, to ShowTrack, which writes a headline and hands the entries
 * to ShowEntries, a method that calls itself for nested tables. Each row is a pooled
 * DropTableEntryWidget that gets its wording from DropChanceTexts. Build creates the labels and
 * layouts that the other methods write to, so it must have run before Show.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// Within this popup the value decides which icon SignOf puts beside a headline; GenericDropTable
/// and Chest give none.
/// </summary>
public enum DropTablePopupVisualType { GenericDropTable = 0, BattlePassPremium = 1, BattlePassExtraPremium = 2, Chest = 3, Offer = 4 }

/// <summary>Options for the form of a list of chances.</summary>
public readonly record struct PrintDropTableChancesOptions(bool ReverseEntries, bool PrintStackedTopLevelEntriesAsHeadlines, bool InsertEmptyLinesBetweenSecondLevelEntries);

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created on first access and then kept, so one popup serves later calls and texts that a call
    /// does not set remain from the call before.
    /// </summary>
    public IMenu<DropTablePopup> dropTablePopup => field ??= Create<DropTablePopup>();
}

/// <summary>The possible contents of a chest, an offer or the portal, with their chances. Several lists are shown as pages or one below the other.</summary>
public sealed partial class DropTablePopup : PanelPopup
{
    /// <summary>The terms that an event uses instead of the usual ones.</summary>
    public sealed record DropTablePopupMercyLocaOverrides(
        string? MercySystemBannerNotActiveKey = null,
        string? MercySystemBannerActiveKey = null,
        string? MercySystemTooltipNotActiveKey = null,
        string? MercySystemTooltipActiveKey = null,
        string? mercySystemTooltipActiveNextDropKey = null);

    /// <param name="Contents">The lists, at least one.</param>
    /// <param name="Title">The title; null to keep the previous one.</param>
    /// <param name="OnBannerInfoButtonClicked">Called with the object to which a tooltip can point.</param>
    /// <param name="StartIndex">The index of the list that is shown first.</param>
    /// <param name="ShowSideBySide">Whether all lists are shown at once.</param>
    public sealed record DropTablePopupData(
        List<DropTableContent> Contents, Action<Localize>? Title, Action<Localize>? Disclaimer = null, Action<Localize>? Banner = null,
        Action<SceneObject>? OnBannerInfoButtonClicked = null, int StartIndex = 0, bool ShowSideBySide = false);

    /// <param name="HasHardcodedDrops">Whether the first drops are fixed.</param>
    /// <param name="ChestType">The type of the chest, whose picture is shown; null for other lists.</param>
    /// <param name="ProductCost">The price of one chest; null for lists without a price.</param>
    public sealed record DropTableContent(
        IReadOnlyList<StackedEntry> DropChances, bool HasHardcodedDrops, DropTablePopupVisualType VisualType, Action<Localize> DropTableHeadline, string? ChestType = null,
        PrintDropTableChancesOptions Options = default, Action<Localize>? DropTableNavigationHeadline = null, ProductCost? ProductCost = null, LootSource? OverrideLootSource = null);

    /// <summary>
    /// The two heights limit the scrolling list in Fit; RowWidth is the width that ShowEntries
    /// passes to its grids.
    /// </summary>
    private const float MaxHeight = 1010, MaxWideHeight = 620, RowWidth = 410;

    /// <summary>
    /// Null until the first successful Show. Turn and the info sign check for that, whereas
    /// ShowCurrent relies on it being set.
    /// </summary>
    private DropTablePopupData? _data;
    /// <summary>
    /// Stays between 0 and Contents.Count - 1, because Show clamps it and Turn refuses steps that
    /// would leave the range. It does not choose the list when all are shown side by side.
    /// </summary>
    private int _currentIndex;
    private Localize _title = null!, _headline = null!, _banner = null!, _disclaimer = null!;
    private SceneObject _navigation = null!, _bannerRow = null!, _info = null!;
    private Button _previous = null!, _next = null!;
    private HorizontalLayout _cost = null!;
    private Image _chest = null!;
    private ScrollRect _scroll = null!;
    private ColumnLayout _list = null!;

    /// <summary>
    /// Replaces the data of an earlier call. The title and banner belong to the whole call and are
    /// filled here once, while everything that can differ between lists is left to ShowCurrent.
    /// </summary>
    public void Show(DropTablePopupData data)
    {
        // Leaving before any field changes keeps the earlier data intact. The check is also needed
        // by the clamp below, since Math.Clamp throws when its upper bound, here -1, is below its
        // lower one.
        if (data.Contents.Count == 0)
        {
            KalnViewLogger.Log("DropTablePopup gets empty data", LogTopic.UI, LogLevel.Error);
            return;
        }
        (_data, _currentIndex) = (data, Math.Clamp(data.StartIndex, 0, data.Contents.Count - 1));
        data.Title?.Invoke(_title);
        _bannerRow.SetActive(data.Banner != null);
        // The sign sits inside the banner row, so it can be seen only when there is a banner as
        // well.
        _info.SetActive(data.OnBannerInfoButtonClicked != null);
        data.Banner?.Invoke(_banner);
        AnimateShow();
        ShowCurrent();
    }

    public void HandleOnPreviousButtonClicked() => Turn(-1);
    public void HandleOnNextButtonClicked() => Turn(1);

    protected override void Build()
    {
        _title = Label("title.center", Body);
        var navigation = Row(Body, 16);
        (_navigation, navigation.ChildAlignment) = (navigation.SceneObject, Align.MiddleCenter);
        _previous = Act("", "button.icon", navigation, HandleOnPreviousButtonClicked, "left");
        _chest = Thing("chest", "legendary", navigation, Align.MiddleCenter, 0, 0, 130).Flow();
        _headline = Label("heading", navigation);
        _cost = Row(navigation, 8, "pill.low");
        _cost.Padding = new(14, 18, 6, 6);
        _next = Act("", "button.icon", navigation, HandleOnNextButtonClicked, "right");
        var banner = Row(Body, 12, "line.gold");
        banner.ChildAlignment = Align.MiddleLeft;
        _bannerRow = banner.SceneObject;
        _banner = Label("body", banner);
        _banner.Label.Wrap = true;
        _banner.Grow();
        // The handler looks up _data when it is tapped, so this one registration works for the
        // data of each later Show. It passes the sign itself as the object for a tooltip to point
        // at.
        _info = Sign("info", "gold", banner, 56).Tell(() => _data?.OnBannerInfoButtonClicked?.Invoke(_info)).SceneObject;
        _list = Scroll(Body, spacing: 18);
        // The column that holds the rows is a direct child of the object with the ScrollRect,
        // which Fit and ShowCurrent need for the height and the position.
        _scroll = _list.Transform.Parent!.Get<ScrollRect>()!;
        _disclaimer = Label("caption", Body);
        _disclaimer.Label.Wrap = true;
    }

    /// <summary>
    /// The text starts empty and gets a Localize component, because callers supply their words as
    /// actions that act on a Localize.
    /// </summary>
    private static Localize Label(string style, EngineObject parent) => Text("", style, parent).SceneObject.Add<Localize>();

    /// <summary>
    /// Does not wrap around: with three lists and index 2, a step of 1 gives 3, which is not below
    /// the count, so nothing happens.
    /// </summary>
    private void Turn(int by)
    {
        if (_data == null || _currentIndex + by < 0 || _currentIndex + by >= _data.Contents.Count) return;
        _currentIndex += by;
        ShowCurrent();
    }

    /// <summary>
    /// Rebuilds everything that depends on the current list. Needs _data with at least one list,
    /// which Show guarantees by its check.
    /// </summary>
    private void ShowCurrent()
    {
        // The pooled rows have to go back before their grids are destroyed in the next step, or
        // they would be destroyed along with them.
        ReturnAllTrackedInstancesToPool();
        // The children are copied to an array first, because destroying them changes the
        // collection that is being walked.
        foreach (var old in _list.Transform.Cast<Transform>().ToArray()) DestroyNow(old.SceneObject);
        // Side by side, the first list stands for all of them: its chest, price, navigation
        // headline and fixed drops decide what appears around the tracks.
        var (data, first) = (_data!, _data!.Contents[_data.ShowSideBySide ? 0 : _currentIndex]);
        // With three lists shown as pages, index 0 offers only the next button, index 1 both and
        // index 2 only the previous one. A single list or a side by side view offers neither.
        var canTurn = !data.ShowSideBySide && data.Contents.Count > 1;
        _previous.SceneObject.SetActive(canTurn && _currentIndex > 0);
        _next.SceneObject.SetActive(canTurn && _currentIndex < data.Contents.Count - 1);
        // The row also holds the chest picture and the price, so it stays visible for a single
        // list that has one of them.
        _navigation.SetActive(canTurn || first.ChestType != null || first.ProductCost != null);
        _chest.SceneObject.SetActive(first.ChestType != null);
        if (first.ChestType != null) _chest.ShowChestImage(first.ChestType);
        _headline.SceneObject.SetActive(first.DropTableNavigationHeadline != null);
        first.DropTableNavigationHeadline?.Invoke(_headline);
        ShowCost(first.ProductCost);
        if (data.ShowSideBySide)
        {
            var tracks = Row(_list, 24);
            tracks.ChildAlignment = Align.UpperLeft;
            foreach (var content in data.Contents) ShowTrack(content, Stack(tracks, 12).Grow());
        }
        else ShowTrack(first, Stack(_list, 12));
        // The note about fixed drops takes precedence over the caller's disclaimer. With neither,
        // the label is hidden.
        var disclaimer = first.HasHardcodedDrops ? KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_Disclaimer_Hardcoded : data.Disclaimer;
        _disclaimer.SceneObject.SetActive(disclaimer != null);
        disclaimer?.Invoke(_disclaimer);
        // Comes after the rows and the disclaimer are in place, so that the height is worked out
        // from the new content.
        Fit();
        _scroll.ScrollToTop();
    }

    protected override void Fit() => _scroll.FitHeight(PageLayout.IsWide ? MaxWideHeight : MaxHeight);

    private void ShowCost(ProductCost? cost)
    {
        // The pattern fails for null as well as for an amount of zero or less, so free chests and
        // lists without a price both hide the pill. Its old children then stay in the hidden row
        // until the next price replaces them.
        _cost.SceneObject.SetActive(cost is { amount: > 0 });
        if (cost is not { amount: > 0 }) return;
        foreach (var old in _cost.Transform.Cast<Transform>().ToArray()) DestroyNow(old.SceneObject);
        var price = Cost.Of(cost.resourceType, cost.amount);
        Sign(price.Sign, _cost.NameAtRest(price.Name), 44);
        Text("", "number", _cost).Say(KalnLocalization.Ui.ProductCost, cost.amount);
    }

    private void ShowTrack(DropTableContent content, EngineObject track)
    {
        var headline = Row(track, 12);
        headline.ChildAlignment = Align.MiddleLeft;
        // The pattern with two parts does not match null, so types without an icon skip the sign.
        if (SignOf(content.VisualType) is var (sign, color)) Sign(sign, color, headline, 46);
        content.DropTableHeadline(Label("heading", headline));
        ShowEntries(content.DropChances, true, content, track);
    }

    /// <summary>The icon by which lists are told apart that are shown together. A chest has its picture instead.</summary>
    private static (string Name, string Color)? SignOf(DropTablePopupVisualType type) => type switch
    {
        DropTablePopupVisualType.BattlePassPremium => ("ticket", "epic+20"), DropTablePopupVisualType.BattlePassExtraPremium => ("crown", "gold"), DropTablePopupVisualType.Offer => ("gift", "gold"), _ => null,
    };

    /// <summary>
    /// Writes one row for each entry and puts the contents of a nested table directly below its
    /// row, one depth further in. Nested entries pass through Join first, so equal ones may appear
    /// as one row with their chances added up, and they count once, with a multiplier of 1.
    /// </summary>
    private void ShowEntries(IEnumerable<StackedEntry> entries, bool isTopLevel, DropTableContent content, EngineObject parent, int depth = 0)
    {
        var grid = Grid(parent, RowWidth, 10);
        WidgetList<DropTableEntryWidget> rows = new(this, grid);
        foreach (var stacked in entries)
        {
            rows.Add().Show(stacked.Entry, stacked.AmountMultiplier, isTopLevel, content.OverrideLootSource, depth);
            if (stacked.Entry.Entries is not { Count: > 0 } within) continue;
            ShowEntries(DropChanceTexts.Join(within).Select(it => new StackedEntry(it, 1)), false, content, parent, depth + 1);
            // Later entries need a new grid to stay below the nested block. For A, B with contents
            // b1 and b2, and C, the grids hold A and B, then b1 and b2, then C.
            grid = Grid(parent, RowWidth, 10);
            rows = new(this, grid);
        }
        // The last grid is empty when the final entry had nested contents or when there were no
        // entries, and would otherwise remain as an empty child of the layout.
        if (grid.Transform.ChildCount == 0) DestroyNow(grid.SceneObject);
    }
}

/// <summary>A possible reward with its chance.</summary>
public sealed class DropTableEntryWidget : PoolableWidget
{
    private const float Tile = 92, Indentation = 24, ChanceWidth = 96, SmallestTitle = 18;
    /// <summary>
    /// Tolerance for rounding: 0.99995 still counts as certain, 0.999 does not.
    /// </summary>
    internal const double AlmostCertain = 0.9999;

    private Transform _place = null!;
    private TextLabel _title = null!, _chance = null!;
    private HorizontalLayout _row = null!;
    private Reward? _reward;

    /// <summary>
    /// Fills a row that may have shown another entry before, so each part that depends on the entry
    /// is set again.
    /// </summary>
    public void Show(DropChanceEntry entry, int multiplier, bool isTopLevel, LootSource? source, int depth)
    {
        // Shows nesting by the left padding: 8 at depth 0, 32 at depth 1, 56 at depth 2.
        _row.Padding = new(8 + depth * Indentation, 16, 6, 6);
        // Stays null for plain rewards and without a player; GetEntryTexts then goes by the range
        // and the probability alone.
        var type = entry.Reward.IsDropTable() ? Player?.LootProgression.GetDropTableType(entry.Reward.Id!) : null;
        DropChanceTexts Texts() => DropChanceTexts.GetEntryTexts(entry, multiplier, isTopLevel, type, amount => KalnLocalization.Ui.DropChanceRewardTitleTranslation(entry.Reward, amount, Player));
        // The chance has a label of its own and is blanked here. An entry with multiplier 2,
        // amounts 3 to 5 and probability 0.25 reads "2x 3-5" and its name here, and "25%" in the
        // other label.
        _title.Say(() => (Texts() with { Probability = "" }).ToString());
        _chance.Text = Texts().Probability;
        _chance.SceneObject.SetActive(_chance.Text != "");
        _reward = entry.Reward;
        // A missing name is only logged; the row is shown all the same.
        if (KalnLocalization.Ui.DropChanceRewardTitleTranslation(entry.Reward, multiplier, Player) == "")
        {
            KalnViewLogger.Log(
                "PrintDropTableChances Missing reward translation", LogTopic.Localization, LogLevel.Warning,
                StackDict.New("reward.Type", entry.Reward.Type, "reward.Id", entry.Reward.Id, "reward.ResourceCategory", entry.Reward.ResourceCategory));
        }
        // Returns the picture of the entry shown before, so that a reused row does not end up with
        // two.
        WidgetPool.ReturnAllTrackedInstances(this);
        // A source from the caller wins; otherwise the chance decides between Chest and Chance.
        // PossibleReward gets the probability in percent, so 0.25 becomes 25.
        WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<RewardWidget>(Tile, Tile), _place).Size(Tile, Tile)
            .Show(new PossibleReward
            {
                Reward = entry.Reward, Source = source ?? (entry.Probability >= AlmostCertain ? LootSource.Chest : LootSource.Chance), Probability = entry.Probability * 100,
                AdditionalLootSourceData = source == null ? new LootOfTable() : null,
            }, new()
            {
                AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.NeverShowAmount, HideGreenDot = true,
            });
    }

    protected override void Build()
    {
        _row = this.AsRow(14, "line");
        _place = Shape.New<RectTransform>("Reward", "", _row).Size(Tile, Tile);
        _title = Text("", "body", _row).Grow();
        // Long names wrap and long words become smaller, so that the number stays within the row.
        (_title.Wrap, _title.MinSize, _title.MaxSize) = (true, SmallestTitle, _title.FontSize);
        _chance = Text("", "number", _row).In("gold+30");
        _chance.GetOrAddComponent<LayoutElement>().MinWidth = ChanceWidth;
        _chance.Alignment = Align.MiddleRight;
        // Reads _reward through a function, so the explanation follows the entry that the reused
        // row shows at the time.
        this.Explain(Player, () => _reward);
    }
}
