/*
 * Draws the rows of a tooltip, with a widget class for each kind of row. A widget's Build creates
 * its labels and images and stores them in fields, and Show then writes the data of one row into
 * them. Widgets come from a pool and are used again for other rows, so Show has to set or hide
 * whatever an earlier row may have changed. Most texts go through Fill, which empties the label
 * before the callback writes to it. Widgets that contain a varying number of others own these
 * themselves and give them back to the pool before they add new ones.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Base class for the rows of a tooltip. A row is filled completely each time and keeps no state.</summary>
public abstract class DynamicTooltipWidget : PoolableWidget
{
    /// <summary>Makes a text that wraps and whose links can be tapped.</summary>
    protected static Localize Words(string style, EngineObject parent, string color = "text")
    {
        var text = Shape.New<Localize>("Text", style, parent);
        (text.Label.Wrap, text.Label.Color) = (true, Theme.Color(color));
        return text;
    }

    /// <summary>
    /// Runs the callback on an emptied label whose links are switched on. Without a callback the
    /// label stays empty, which callers use for optional texts and for texts that are written by
    /// other code.
    /// </summary>
    protected static void Fill(Localize text, Action<Localize>? fill)
    {
        // The label is emptied, as some callbacks leave it unchanged, and it would show the text of another tooltip.
        text.Label.Text = "";
        ClickableTextLinks.On(text.Label);
        fill?.Invoke(text);
    }

    /// <summary>A text between two edges, which are given as shares of the row's width.</summary>
    protected sealed class Part
    {
        private readonly LayoutElement _before, _text, _after;

        /// <summary>
        /// The text must already be the first child of the row. The two spaces are added behind it,
        /// and moving the text to index 1 then gives the order space, text, space. Children that
        /// are created later follow after these three.
        /// </summary>
        public Part(EngineObject row, Localize text)
        {
            (_before, _after) = (Space(), Space());
            text.Transform.SiblingIndex = 1;
            _text = text.SceneObject.Add<LayoutElement>();

            LayoutElement Space() => Shape.New<RectTransform>("Space", "", row).SceneObject.Add<LayoutElement>();
        }

        /// <summary>
        /// Splits the width into three shares that add up to 1. With (0.25, 0.75) the space before
        /// gets 0.25, the text 0.5 and the space after 0.25.
        /// </summary>
        public void Set(Vector2 share)
        {
            (_before.FlexibleWidth, _text.FlexibleWidth, _after.FlexibleWidth) = (share.X, share.Y - share.X, 1 - share.Y);
            // With a preferred width of 0 the text asks for no room of its own and gets just its
            // share. When it fills the whole row no preferred width is set, so that its own length
            // can still widen the tooltip.
            _text.PreferredWidth = share == new Vector2(0, 1) ? null : 0;
        }
    }
}

/// <summary>
/// Serves titles and subtitles, which differ only in style and colour. Both are therefore set at
/// each showing and not just in Build.
/// </summary>
public sealed class DynamicTooltipTitleWidget : DynamicTooltipWidget
{
    private Localize _localize = null!;

    public void Show(Action<Localize> fill, string color, string style)
    {
        _localize.Label.Style(style);
        (_localize.Label.Wrap, _localize.Label.Color) = (true, Theme.Color(color));
        Fill(_localize, fill);
    }

    protected override void Build() => _localize = Words("heading", this.AsStack(0));
}

public sealed class DynamicTooltipDescriptionWidget : DynamicTooltipWidget
{
    private Localize _localize = null!;
    /// <summary>
    /// Read in Build, before a row can override it, so that Show can go back to the usual size.
    /// </summary>
    private float _defaultFontSize;

    public void Show(DynamicTooltipDescription row)
    {
        Fill(_localize, row.Localize);
        // Set for rows without an override too, or a widget used again would keep the size of the
        // row before.
        _localize.Label.FontSize = row.FontSizeOverride ?? _defaultFontSize;
    }

    protected override void Build()
    {
        _localize = Words("body", this.AsStack(0));
        _defaultFontSize = _localize.Label.FontSize;
    }
}

/// <summary>
/// The sign on the right is the same for each row, and Show writes only the text. The text grows
/// into the width that the sign leaves.
/// </summary>
public sealed class DynamicTooltipDescriptionWithCheckboxRightWidget : DynamicTooltipWidget
{
    private Localize _localize = null!;

    public void Show(DynamicTooltipDescriptionWithCheckboxRight row) => Fill(_localize, row.Localize);

    protected override void Build()
    {
        var row = this.AsRow(16);
        _localize = Words("body", row).Grow();
        Sign("check", "green+20", row, 40);
    }
}

public sealed class DynamicTooltipInfoWidget : DynamicTooltipWidget
{
    /// <summary>
    /// Shared with other rows in which a text should look like an info text.
    /// </summary>
    internal const string DefaultTextColor = "muted+20";

    private Localize _localize = null!;
    private Image _background = null!;
    private Part _sizeContainer = null!;
    private HorizontalLayout _row = null!;

    public void Show(DynamicTooltipInfo row)
    {
        Fill(_localize, row.Localize);
        // Set after the callback has run, so the row's colour wins over one that the callback
        // gives to the label.
        _localize.Label.Color = row.TextColor ?? Theme.Color(DefaultTextColor);
        _sizeContainer.Set(row.AnchorWidthAdjustment);
        _background.Enabled = row.ShowBackground;
        // The padding keeps the text off the edge of the background. Without a background it is
        // removed, so that the text starts where the row starts.
        _row.Padding = row.ShowBackground ? new(16, 16, 10, 12) : default;
    }

    protected override void Build()
    {
        _row = this.AsRow(0, "pill");
        // The row style puts the image on the widget's own object, so it can only be fetched after
        // AsRow.
        _background = SceneObject.Get<Image>()!;
        _sizeContainer = new(_row, _localize = Words("body", _row));
    }
}

public sealed class DynamicTooltipDoubleTextInfoWidget : DynamicTooltipWidget
{
    private Localize _localize1 = null!, _localize2 = null!;
    private Part _sizeContainer = null!;

    public void Show(DynamicTooltipDoubleTextInfo row)
    {
        Fill(_localize1, row.Localize1);
        Fill(_localize2, row.Localize2);
        _localize2.Label.Color = Theme.Color(row.Style2 == DynamicTooltipDoubleTextInfo.Style.Green ? "green+20" : "white");
        // Positions the first text only. The second one comes after the space that follows it.
        _sizeContainer.Set(row.AnchorWidthAdjustment);
    }

    protected override void Build()
    {
        var row = this.AsRow(16);
        // Must come before the second text is created, because Part expects its text to be the
        // only child of the row so far.
        _sizeContainer = new(row, _localize1 = Words("body", row, DynamicTooltipInfoWidget.DefaultTextColor));
        _localize2 = Words("body", row, "white");
    }
}

public sealed class DynamicTooltipInfoWithTwoTagsWidget : DynamicTooltipWidget
{
    private Localize _localize1 = null!, _localize2 = null!;

    public void Show(DynamicTooltipInfoWithTwoTags row)
    {
        KalnCore.QMLogger.LogDebug($"[ConditionalVisibility] DynamicTooltipInfoWithTwoTagsWidget.Show() ({row.Show2}) | {SceneObject.Name}");
        Fill(_localize1, row.Localize1);
        // The parent is the tag with its background. Hiding only the text would leave an empty tag
        // behind.
        _localize2.Transform.Parent!.SceneObject.SetActive(row.Show2);
        // The callback is skipped for a hidden tag, as it may have nothing to write.
        if (row.Show2) Fill(_localize2, row.Localize2);
    }

    protected override void Build()
    {
        var row = this.AsRow(10);
        (_localize1, _localize2) = (Tag(), Tag());

        // Creates a background with a text in it and returns the text. Show reaches the background
        // through the text's parent, so nothing may be put between the two.
        Localize Tag()
        {
            var tag = Row(row, 0, "pill.low");
            tag.Padding = new(14, 14, 4, 6);
            return Words("caption", tag);
        }
    }
}

public sealed class DynamicTooltipInfoListWidget : DynamicTooltipWidget
{
    /// <summary>
    /// The lines belong to this widget and not to the tooltip, so they can be exchanged without
    /// touching the other rows.
    /// </summary>
    private WidgetList<DynamicTooltipInfoWidget> _lines = null!;

    public void Show(DynamicTooltipInfoList row)
    {
        // A widget used again may still hold the lines of its last list, and new ones would be
        // added below them.
        WidgetPool.ReturnAllTrackedInstances(this);
        // Wraps the callback in an info row with its defaults: no background, full width and the
        // usual colour.
        foreach (var line in row.LocalizeList) _lines.Add().Show(new(line));
    }

    protected override void Build() => _lines = new(this, this.AsStack(4));
}

public sealed class DynamicTooltipSeparatorWidget : DynamicTooltipWidget
{
    private Image _container = null!;

    /// <summary>
    /// Only the drawing is switched off. The object stays active and keeps its place in the layout,
    /// which gives an invisible separator the height of a line.
    /// </summary>
    public void Show(DynamicTooltipSeparator row) => _container.Enabled = row.style == DynamicTooltipSeparator.Style.Classic;

    protected override void Build() => _container = Shape.New<Image>("Line", "divider", this.AsStack(0));
}

/// <summary>Portraits of units. If there are many, the first rows are visible and the others can be scrolled to.</summary>
public sealed class DynamicTooltipUnitGridWidget : DynamicTooltipWidget
{
    private const int Columns = 6, AmountOfRowsBeforeScrollingIsEnabled = 4;
    /// <summary>
    /// Four lines and half a portrait: 4 * (104 + 10) + 52 = 508. The half portrait that is cut off
    /// shows that there is more below.
    /// </summary>
    private const float Gap = 10, MaxViewportHeight = AmountOfRowsBeforeScrollingIsEnabled * (DynamicTooltipUnitGridUnitWidget.Size + Gap) + DynamicTooltipUnitGridUnitWidget.Size / 2;

    private ScrollRect _scrollRect = null!;
    private LayoutElement _viewport = null!;
    private WidgetList<DynamicTooltipUnitGridUnitWidget> _units = null!;

    public void Show(DynamicTooltipUnitGrid row)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        foreach (var unit in row.UnitList) _units.Add().Show(unit);
        // Division that rounds up: 12 units give 17 / 6 = 2 lines and 13 units give 18 / 6 = 3.
        var rows = (row.UnitList.Count + Columns - 1) / Columns;
        // Scrolling starts at 25 units, which need a fifth line. HasMoreRows of the tooltip reads
        // this flag, so it must be off when all units fit.
        _scrollRect.Enabled = rows > AmountOfRowsBeforeScrollingIsEnabled;
        // A widget used again could still be scrolled down from its last list.
        _scrollRect.ScrollToTop();
        // The last line has no gap below it, hence the subtraction: 3 lines give 3 * 114 - 10 =
        // 332.
        _viewport.PreferredHeight = _scrollRect.Enabled ? MaxViewportHeight : rows * (DynamicTooltipUnitGridUnitWidget.Size + Gap) - Gap;
        // As wide as the longest line: 4 units give 446 and 6 or more give 674. With the tooltip's
        // padding of 26 on both sides that is 726, which still fits its greatest width of 740.
        _viewport.PreferredWidth = Math.Min(Columns, row.UnitList.Count) * (DynamicTooltipUnitGridUnitWidget.Size + Gap) - Gap;
    }

    protected override void Build()
    {
        // Cuts off the portraits that lie outside the visible lines.
        SceneObject.Add<RectMask>();
        // The grid needs an area of its own to be dragged, as a finger would otherwise find only the card below it.
        SceneObject.Add<HitArea>().RaycastTarget = true;
        // Show sets the visible size on this element, while the grid below it has the size of all
        // its units.
        _viewport = SceneObject.Add<LayoutElement>();
        _scrollRect = SceneObject.Add<ScrollRect>();
        (_scrollRect.Edge, _scrollRect.Horizontal) = (ScrollEdge.Clamped, false);
        var grid = Shape.New<GridLayout>("Units", "", this);
        (grid.CellSize, grid.Spacing, grid.Columns) = (new(DynamicTooltipUnitGridUnitWidget.Size), new(Gap), Columns);
        _scrollRect.Content = grid.RectTransform;
        _scrollRect.Content.Place(Align.UpperLeft, 0, 0);
        // Makes the grid as large as its cells, so that the scroll area knows how far it can move.
        var fit = grid.SceneObject.Add<FitContent>();
        (fit.Width, fit.Height) = (true, true);
        _units = new(this, grid);
    }
}

public sealed class DynamicTooltipUnitGridUnitWidget : DynamicTooltipWidget
{
    /// <summary>
    /// Edge length of a portrait. The grid works out its own size from it, so both change together.
    /// </summary>
    internal const float Size = 104;

    private Image _image = null!, _forceDeploy = null!;
    private RectProgressBar _healthBar = null!;

    public void Show(DynamicTooltipUnitGrid.UnitData data)
    {
        _image.Sprite = KalnVisuals.UnitRoundPortraitSprite(data.UnitId);
        // Null brings back the normal material after a grey unit was shown by the same widget.
        _image.Material = data.IsAlive && !data.IsGreyedOut ? null : KalnVisuals.GetUIGreyScaleMaterial();
        // Only greyed-out units become half transparent. A dead unit is grey but stays opaque.
        _image.Color = Color.White.WithAlpha(data.IsGreyedOut ? 0.5f : 1);
        _forceDeploy.SceneObject.SetActive(data.IsMustDeploy);
        _healthBar.SceneObject.SetActive(data.Health != null);
        if (data.Health is not { } health) return;
        // The bar gets a range of at least 1, so a maximum of 0 gives an empty bar and not a range
        // of nothing.
        _healthBar.Init(Math.Max(1, health.Maximum), updateText: true);
        // Keeps the value within the bar: 120 of 100 is shown as 100, and a negative rest as 0.
        _healthBar.ImmediatelySetValue(Math.Clamp(health.Remaining, 0, health.Maximum));
    }

    protected override void Build()
    {
        _image = Shape.New<Image>("Portrait", "", this).Stretch();
        Shape.New<Image>("Frame", "frame", this).Stretch();
        _healthBar = RectProgressBar.Create(this, Align.LowerCenter, 0, 4, Size - 8, 24, "bar.fill.green");
        (_healthBar.Text.MinSize, _healthBar.Text.MaxSize, _healthBar.Text.OutlineWidth) = (12, 22, 2);
        _forceDeploy = Sign("crown", "gold", this, Align.UpperLeft, 0, 0, 42);
    }
}

public sealed class DynamicTooltipPossibleRewardsWidget : DynamicTooltipWidget
{
    private const float Size = 150;

    private GridLayout _rewardWidgetContainer = null!;
    private WidgetList<RewardWidget> _rewards = null!;

    public void Show(DynamicTooltipPossibleRewards row)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        foreach (var reward in row.PossibleRewards ?? [])
            _rewards.Add().Show(reward, new()
            {
                AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.ShowMinMaxAmountOrXpBookName,
                ProbabilityVisibility = RewardWidget.Options.ProbabilityVisibilityOptions.AlwaysProbability, HideGreenDot = true,
            });
    }

    protected override void Build()
    {
        // Four rewards in a line take 4 * 150 + 3 * 14 = 642, which fits into the greatest width
        // of the tooltip together with its padding.
        _rewardWidgetContainer = Shape.New<GridLayout>("Rewards", "", this.AsStack(0));
        (_rewardWidgetContainer.CellSize, _rewardWidgetContainer.Spacing, _rewardWidgetContainer.Columns) = (new(Size), new(14, 14), 4);
        _rewards = new(this, _rewardWidgetContainer, Size, Size);
    }
}

public sealed class DynamicTooltipUpgradeStatWidget : DynamicTooltipWidget
{
    private UpgradeStat _upgradeStat = null!;

    public void Show(DynamicTooltipUpgradeStat row)
    {
        // Empties the label and switches on its links. The text itself comes from the UpgradeStat
        // component in the next step, so there is no callback.
        Fill(_upgradeStat.Localize, null);
        _upgradeStat.Show(row.Stat);
    }

    protected override void Build()
    {
        var row = this.AsRow(12);
        Sign("up", "green+20", row, 36);
        _upgradeStat = SceneObject.Add<UpgradeStat>();
        // The component writes into this label, so it has to be assigned here before Show is
        // called for the first time.
        _upgradeStat.Localize = Words("body", row, "green+20").Grow();
    }
}

/// <summary>
/// Takes its layout from the widget for comparable statistics and not from the base class of the
/// other rows. It only hands over the type, the value and whether the type counts as a separate
/// chance.
/// </summary>
public sealed class DynamicTooltipStatWidget : ComparableStatWidget
{
    public void Show(DynamicTooltipStat row) => ShowStat(row.Stat.StatType, row.Stat.Value, IsSeparateChance(row.Stat.StatType));
}

public sealed class DynamicTooltipUnitStatsWidget : DynamicTooltipWidget
{
    private UnitStatsWidget _unitStatsWidget = null!;

    public void Show(DynamicTooltipUnitStats row) => _unitStatsWidget.Show(row.Stats, row.Traits);

    protected override void Build()
    {
        _unitStatsWidget = UnitStatsWidget.Create(this.AsStack(0));
        // The row is wide enough for two numbers side by side.
        SceneObject.Add<LayoutElement>().PreferredWidth = 620;
    }
}

public sealed class DynamicTooltipTextLeftAndRightWidget : DynamicTooltipWidget
{
    private Localize _titleLeft = null!, _titleRight = null!;

    public void Show(DynamicTooltipTitleLeftAndRight row)
    {
        // Both sides get the same treatment and differ only in text and alignment.
        foreach (var (text, fill, align) in ((Localize, Action<Localize>, Align)[])[(_titleLeft, row.TitleLeft, row.TitleLeftAlignment), (_titleRight, row.TitleRight, row.TitleRightAlignment)])
        {
            // The style is chosen at each showing, since the variant can change from row to row.
            // Alignment and wrapping are set after it and so have the last word.
            text.Label.Style(row.Variant == DynamicTooltipTitleLeftAndRight.ComponentVariant.Content ? "number" : "body");
            (text.Label.Alignment, text.Label.Wrap) = (align, true);
            Fill(text, fill);
        }
    }

    protected override void Build()
    {
        var row = this.AsRow(20);
        row.ExpandWidth = true;
        (_titleLeft, _titleRight) = (Words("body", row), Words("body", row));
    }
}

public sealed class DynamicTooltipTextLeftMiddleRightWidget : DynamicTooltipWidget
{
    private Localize _left = null!, _middle = null!, _right = null!;
    private Image _background = null!;
    private HorizontalLayout _row = null!;

    public void Show(DynamicTooltipLeftMiddleRight row)
    {
        Fill(_left, row.Left);
        Fill(_middle, row.Middle);
        Fill(_right, row.Right);
        // Fill accepts the missing callback and leaves the label empty. Hiding the object as well
        // lets the left text take over the width of the middle.
        _middle.SceneObject.SetActive(row.Middle != null);
        _background.Enabled = row.ShowBackground;
        _row.Padding = row.ShowBackground ? new(16, 16, 8, 10) : default;
    }

    protected override void Build()
    {
        _row = this.AsRow(20, "pill");
        // The background lies on the widget's own object, where AsRow has put it.
        _background = SceneObject.Get<Image>()!;
        (_left, _middle, _right) = (Words("body", _row, DynamicTooltipInfoWidget.DefaultTextColor).Grow(), Words("body", _row).Grow(), Words("number", _row));
        (_middle.Label.Alignment, _right.Label.Alignment) = (Align.MiddleCenter, Align.MiddleRight);
    }
}

public sealed class DynamicTooltipAccumulatedMaximumWidget : DynamicTooltipWidget
{
    private Localize _accumulatedTitle = null!, _accumulatedAmount = null!, _maximumTitle = null!, _maximumAmount = null!;

    public void Show(DynamicTooltipAccumulatedMaximum row)
    {
        Fill(_accumulatedTitle, row.AccumulatedTitle);
        Fill(_accumulatedAmount, row.AccumulatedAmount);
        Fill(_maximumTitle, row.MaximumTitle);
        Fill(_maximumAmount, row.MaximumAmount);
    }

    protected override void Build()
    {
        var row = this.AsRow(12);
        row.ExpandWidth = true;
        (_accumulatedTitle, _accumulatedAmount) = Amount("gold+20");
        (_maximumTitle, _maximumAmount) = Amount("text");

        (Localize, Localize) Amount(string color)
        {
            // Each amount is a small card with its title above the number. Only the colour of the
            // number differs between the two.
            var column = Stack(row, 2, "pill.low");
            column.Padding = new(16, 16, 8, 10);
            return (Words("caption", column, "muted"), Words("number", column, color));
        }
    }
}

/// <summary>An objective with its state: just reached, reached earlier, or open.</summary>
public sealed class DynamicTooltipLegendaryEventObjectiveWidget : DynamicTooltipWidget
{
    private const float Size = 76;

    private LegendaryEventObjectiveWidget _legendaryEventObjectiveWidget = null!;
    private Localize _amountAchieved = null!, _amountNotCounted = null!, _objectiveName = null!;
    private TextLabel _amountNone = null!;

    /// <summary>
    /// Exactly one of the three amounts is active afterwards. An objective that was completed
    /// before counts as reached earlier even if it was completed again just now, so it gets the
    /// muted amount. One with neither flag gets the dash.
    /// </summary>
    public void Show(DynamicTooltipLegendaryEventObjective row)
    {
        var objective = row.LegendaryEventObjective;
        // An objective that was reached earlier brings no points again.
        var isNew = objective.WasJustCompleted && !objective.IsCompleted;
        _amountAchieved.SceneObject.SetActive(isNew);
        _amountNotCounted.SceneObject.SetActive(objective.IsCompleted);
        _amountNone.SceneObject.SetActive(!isNew && !objective.IsCompleted);
        // Only the amount that is visible is written. The hidden ones are written when their state
        // comes up.
        if (isNew) KalnLocalization.LegendaryEvent.Tooltip_ScorePoints(_amountAchieved, objective.Objective.Score, addition: true);
        else if (objective.IsCompleted) KalnLocalization.LegendaryEvent.Tooltip_ScorePoints(_amountNotCounted, objective.Objective.Score, addition: false);
        _legendaryEventObjectiveWidget.Init(TooltipManager);
        _legendaryEventObjectiveWidget.Setup(objective, isInBattle: false);
        Fill(_objectiveName, row.Localize);
    }

    protected override void Build()
    {
        var row = this.AsRow(14);
        // Taken from the pool once and kept for the life of this row, unlike the varying children
        // of other rows. Show sets it up anew for each objective.
        _legendaryEventObjectiveWidget = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<LegendaryEventObjectiveWidget>(Size, Size), row.Transform).Size(Size, Size);
        _objectiveName = Words("body", row).Grow();
        (_amountAchieved, _amountNotCounted) = (Words("number", row, "green+20"), Words("number", row, "muted"));
        _amountNone = Text("-", "number", row);
    }
}

/// <summary>The factions that may take part, or those that may not.</summary>
public sealed class DynamicTooltipFactionsWidget : DynamicTooltipWidget
{
    private const float Size = 84, Gap = 14;
    /// <summary>
    /// Up to 14 factions fill two lines of seven. From the 15th on the grid changes to eleven
    /// columns.
    /// </summary>
    private const int Columns = 7, MoreColumns = 11;

    private Localize _heading = null!;
    private WidgetList<FactionWidget> _factions = null!;
    private GridLayout _grid = null!;

    public void Show(DynamicTooltipFactions row)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        var isAllowed = row is DynamicTooltipAllowedFactions;
        // Compares the number of factions with that of the unlockable ones and not the names.
        // Without a player the number to reach is the greatest integer, so the heading then speaks
        // of allowed factions and not of all.
        var areAll = isAllowed && row.Factions.Count >= (Player?.UnitProgression.GetIdsOfUnlockableFactions().Count ?? int.MaxValue);
        // The ending picks one of three terms. A list of disallowed factions gets its own term
        // however long it is.
        _heading.Show("UI/CharacterRestrictions_Tooltip_" + (areAll ? "AllFactions" : isAllowed ? "AllowedFactions" : "DisallowedFactions"));
        _heading.Label.Color = Theme.Color(isAllowed ? "green+20" : "enemy+30");
        // With many factions the icons are smaller, so that the rows below stay visible.
        _grid.Columns = row.Factions.Count > Columns * 2 ? MoreColumns : Columns;
        // Shrinks the icons so that the grid stays equally wide. Seven columns give 686 / 7 - 14 =
        // 84, and eleven give 686 / 11 - 14, about 48.4. Both fill 672 units.
        _grid.CellSize = new((Columns * (Size + Gap)) / _grid.Columns - Gap);
        foreach (var faction in row.Factions) _factions.Add().Show(faction, disableButtonAnimation: true);
    }

    protected override void Build()
    {
        var all = this.AsStack(8);
        _heading = Words("body", all);
        _grid = Shape.New<GridLayout>("Factions", "", all);
        _grid.Spacing = new(Gap);
        _factions = new(this, _grid, Size, Size);
    }
}

public sealed class DynamicTooltipTraitWidget : DynamicTooltipWidget
{
    private Image _image = null!;
    private TextLabel _label = null!;

    public void Show(DynamicTooltipTrait row)
    {
        _image.Sprite = KalnVisuals.UnitTraitSprite(row.Trait);
        // The link carries the trait's own name as its id, while the player reads the localized
        // one.
        _label.Text = ClickableTextLinks.Mark(ClickableTextType.trait_tooltip, $"{row.Trait}", KalnLocalization.Traits.TraitName(row.Trait));
        ClickableTextLinks.On(_label);
    }

    protected override void Build()
    {
        var row = this.AsRow(14);
        _image = Sign("star", "white", row, 56);
        _label = Words("body", row).Grow().Label;
    }
}

public sealed class DynamicTooltipAbilityWidget : DynamicTooltipWidget
{
    private Image _image = null!;
    private TextLabel _label = null!;

    public void Show(DynamicTooltipAbility row)
    {
        // The name of the enum value serves as the key for the icon, the localized name and the
        // link.
        var id = $"{row.Ability}";
        _image.Sprite = KalnVisuals.AbilitySprite(id, row.Ability.IsActive());
        var words = KalnLocalization.Abilities.GetName(id);
        // Without a configuration there is no description to open, so the name is not marked as a
        // link.
        _label.Text = row.CurrentAbilityConfig == null ? words : ClickableTextLinks.Mark(ClickableTextType.ability_tooltip, id, words);
        ClickableTextLinks.On(_label, row.CurrentAbilityConfig);
    }

    protected override void Build()
    {
        var row = this.AsRow(14);
        _image = Sign("star", "white", row, 56);
        _label = Words("body", row).Grow().Label;
    }
}

public sealed class DynamicTooltipSignWidget : DynamicTooltipWidget
{
    private Image _image = null!;
    private TextLabel _label = null!;

    public void Show(DynamicTooltipSign row)
    {
        (_image.Sprite, _image.Color) = row.Sign;
        _label.Say(row.Term);
    }

    protected override void Build()
    {
        var row = this.AsRow(10);
        _image = Sign("medal", "gold", row, 40);
        _label = Text("", "body", row).In(DynamicTooltipInfoWidget.DefaultTextColor).Grow();
    }
}

public sealed class DynamicTooltipWaveWidget : DynamicTooltipWidget
{
    /// <summary>
    /// Holds a single entry. The list is used because it takes the container from the pool and lets
    /// it be returned by owner.
    /// </summary>
    private WidgetList<WavesInfoContainer> _waves = null!;

    public void Show(DynamicTooltipWave row)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        _waves.Add().Show(row.Wave);
    }

    protected override void Build()
    {
        _waves = new(this, this.AsStack(0));
        // The row is wide enough for several enemies side by side, as in the preview of the battle.
        SceneObject.Add<LayoutElement>().PreferredWidth = 688;
    }
}

public sealed class DynamicTooltipMedalsWidget : DynamicTooltipWidget
{
    /// <summary>
    /// The position in the list is the number of the medal, from 0 up to Platinum.
    /// </summary>
    private readonly List<Image> _medals = [];

    public void Show(DynamicTooltipMedal row)
    {
        var isEvent = row.GameMode == GameMode.CampaignEvent;
        // The number of the medal is the last position to light up. In a mode without medals it is
        // -1, which hides the row in the next step.
        var reached = isEvent || row.GameMode == GameMode.Campaign ? (int)row.Medal : -1;
        SceneObject.SetActive(reached >= 0);
        for (var i = 0; i < _medals.Count; i++)
        {
            _medals[i].Sprite = Theme.Icon(isEvent ? "medal" : "star");
            // A medal includes the lower ones: with number 1 the signs at 0 and 1 are gold and the
            // rest stay dark.
            _medals[i].Color = Theme.Color(i <= reached ? "gold" : "panelHigh+10");
            // The fourth medal is hidden until it is reached.
            _medals[i].SceneObject.SetActive(i <= reached || i < (int)Medal.Platinum);
        }
    }

    protected override void Build()
    {
        var row = this.AsRow(4);
        // Creates a sign for each medal up to Platinum once. Show changes their icon, colour and
        // visibility, but not their number.
        for (var i = 0; i <= (int)Medal.Platinum; i++) _medals.Add(Sign("star", "gold", row, 42));
    }
}
