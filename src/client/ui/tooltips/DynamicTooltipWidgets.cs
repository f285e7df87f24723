using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A row of a tooltip. It shows all of its parts anew each time, and keeps nothing.</summary>
public abstract class DynamicTooltipWidget : PoolableWidget
{
    /// <summary>A text that breaks into lines, in which marked words can be tapped.</summary>
    protected static Localize Words(string style, EngineObject parent, string color = "text")
    {
        var text = Shape.New<Localize>("Text", style, parent);
        (text.Label.Wrap, text.Label.Color) = (true, Theme.Color(color));
        return text;
    }

    protected static void Fill(Localize text, Action<Localize>? fill)
    {
        // Some fillers leave a label as it was, which would be that of another tooltip.
        text.Label.Text = "";
        ClickableTextLinks.On(text.Label);
        fill?.Invoke(text);
    }

    /// <summary>A text that begins and ends at these shares of the row's width.</summary>
    protected sealed class Part
    {
        private readonly LayoutElement _before, _text, _after;

        public Part(EngineObject row, Localize text)
        {
            (_before, _after) = (Space(), Space());
            text.Transform.SiblingIndex = 1;
            _text = text.SceneObject.Add<LayoutElement>();

            LayoutElement Space() => Shape.New<RectTransform>("Space", "", row).SceneObject.Add<LayoutElement>();
        }

        public void Set(Vector2 share)
        {
            (_before.FlexibleWidth, _text.FlexibleWidth, _after.FlexibleWidth) = (share.X, share.Y - share.X, 1 - share.Y);
            _text.PreferredWidth = share == new Vector2(0, 1) ? null : 0;
        }
    }
}

public sealed class DynamicTooltipTitleWidget : DynamicTooltipWidget
{
    private Localize Localize = null!;

    public void Show(Action<Localize> fill, string color, string style)
    {
        Localize.Label.Style(style);
        (Localize.Label.Wrap, Localize.Label.Color) = (true, Theme.Color(color));
        Fill(Localize, fill);
    }

    protected override void Build() => Localize = Words("heading", this.AsStack(0));
}

public sealed class DynamicTooltipDescriptionWidget : DynamicTooltipWidget
{
    private Localize Localize = null!;
    private float _defaultFontSize;

    public void Show(DynamicTooltipDescription row)
    {
        Fill(Localize, row.Localize);
        Localize.Label.FontSize = row.FontSizeOverride ?? _defaultFontSize;
    }

    protected override void Build()
    {
        Localize = Words("body", this.AsStack(0));
        _defaultFontSize = Localize.Label.FontSize;
    }
}

public sealed class DynamicTooltipDescriptionWithCheckboxRightWidget : DynamicTooltipWidget
{
    private Localize Localize = null!;

    public void Show(DynamicTooltipDescriptionWithCheckboxRight row) => Fill(Localize, row.Localize);

    protected override void Build()
    {
        var row = this.AsRow(16);
        Localize = Words("body", row).Grow();
        Sign("check", "green+20", row, 40);
    }
}

public sealed class DynamicTooltipInfoWidget : DynamicTooltipWidget
{
    internal const string DefaultTextColor = "muted+20";

    private Localize Localize = null!;
    private Image _background = null!;
    private Part SizeContainer = null!;
    private HorizontalLayout _row = null!;

    public void Show(DynamicTooltipInfo row)
    {
        Fill(Localize, row.Localize);
        Localize.Label.Color = row.TextColor ?? Theme.Color(DefaultTextColor);
        SizeContainer.Set(row.AnchorWidthAdjustment);
        _background.Enabled = row.ShowBackground;
        _row.Padding = row.ShowBackground ? new(16, 16, 10, 12) : default;
    }

    protected override void Build()
    {
        _row = this.AsRow(0, "pill");
        _background = SceneObject.Get<Image>()!;
        SizeContainer = new(_row, Localize = Words("body", _row));
    }
}

public sealed class DynamicTooltipDoubleTextInfoWidget : DynamicTooltipWidget
{
    private Localize Localize1 = null!, Localize2 = null!;
    private Part SizeContainer = null!;

    public void Show(DynamicTooltipDoubleTextInfo row)
    {
        Fill(Localize1, row.Localize1);
        Fill(Localize2, row.Localize2);
        Localize2.Label.Color = Theme.Color(row.Style2 == DynamicTooltipDoubleTextInfo.Style.Green ? "green+20" : "white");
        SizeContainer.Set(row.AnchorWidthAdjustment);
    }

    protected override void Build()
    {
        var row = this.AsRow(16);
        SizeContainer = new(row, Localize1 = Words("body", row, DynamicTooltipInfoWidget.DefaultTextColor));
        Localize2 = Words("body", row, "white");
    }
}

public sealed class DynamicTooltipInfoWithTwoTagsWidget : DynamicTooltipWidget
{
    private Localize Localize1 = null!, Localize2 = null!;

    public void Show(DynamicTooltipInfoWithTwoTags row)
    {
        Fill(Localize1, row.Localize1);
        Localize2.Transform.Parent!.SceneObject.SetActive(row.Show2);
        if (row.Show2) Fill(Localize2, row.Localize2);
    }

    protected override void Build()
    {
        var row = this.AsRow(10);
        (Localize1, Localize2) = (Tag(), Tag());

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
    private WidgetList<DynamicTooltipInfoWidget> _lines = null!;

    public void Show(DynamicTooltipInfoList row)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        foreach (var line in row.LocalizeList) _lines.Add().Show(new(line));
    }

    protected override void Build() => _lines = new(this, this.AsStack(4));
}

public sealed class DynamicTooltipSeparatorWidget : DynamicTooltipWidget
{
    private Image Container = null!;

    public void Show(DynamicTooltipSeparator row) => Container.Enabled = row.style == DynamicTooltipSeparator.Style.Classic;

    protected override void Build() => Container = Shape.New<Image>("Line", "divider", this.AsStack(0));
}

/// <summary>Faces of units; of many, the first rows show and the others are a drag away.</summary>
public sealed class DynamicTooltipUnitGridWidget : DynamicTooltipWidget
{
    private const int Columns = 6, AmountOfRowsBeforeScrollingIsEnabled = 4;
    private const float Gap = 10, MaxViewportHeight = AmountOfRowsBeforeScrollingIsEnabled * (DynamicTooltipUnitGridUnitWidget.Size + Gap) + DynamicTooltipUnitGridUnitWidget.Size / 2;

    private ScrollRect ScrollRect = null!;
    private LayoutElement Viewport = null!;
    private WidgetList<DynamicTooltipUnitGridUnitWidget> _units = null!;

    public void Show(DynamicTooltipUnitGrid row)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        foreach (var unit in row.UnitList) _units.Add().Show(unit);
        var rows = (row.UnitList.Count + Columns - 1) / Columns;
        ScrollRect.Enabled = rows > AmountOfRowsBeforeScrollingIsEnabled;
        ScrollRect.Content.AnchoredPosition = default;
        Viewport.PreferredHeight = ScrollRect.Enabled ? MaxViewportHeight : rows * (DynamicTooltipUnitGridUnitWidget.Size + Gap) - Gap;
        Viewport.PreferredWidth = Math.Min(Columns, row.UnitList.Count) * (DynamicTooltipUnitGridUnitWidget.Size + Gap) - Gap;
    }

    protected override void Build()
    {
        SceneObject.Add<RectMask>();
        // Or a finger would find only the card below it.
        SceneObject.Add<HitArea>().RaycastTarget = true;
        Viewport = SceneObject.Add<LayoutElement>();
        ScrollRect = SceneObject.Add<ScrollRect>();
        (ScrollRect.Edge, ScrollRect.Horizontal) = (ScrollEdge.Clamped, false);
        var grid = Shape.New<GridLayout>("Units", "", this);
        (grid.CellSize, grid.Spacing, grid.Columns) = (new(DynamicTooltipUnitGridUnitWidget.Size), new(Gap), Columns);
        ScrollRect.Content = grid.RectTransform;
        ScrollRect.Content.Place(Align.UpperLeft, 0, 0);
        var fit = grid.SceneObject.Add<FitContent>();
        (fit.Width, fit.Height) = (true, true);
        _units = new(this, grid);
    }
}

public sealed class DynamicTooltipUnitGridUnitWidget : DynamicTooltipWidget
{
    internal const float Size = 104;

    private Image Image = null!, ForceDeploy = null!;
    private RectProgressBar HealthBar = null!;

    public void Show(DynamicTooltipUnitGrid.UnitData data)
    {
        Image.Sprite = KalnVisuals.UnitRoundPortraitSprite(data.UnitId);
        Image.Color = (data.IsAlive && !data.IsGreyedOut ? Color.White : new(0.4f, 0.4f, 0.46f)) with { A = data.IsGreyedOut ? 0.5f : 1 };
        ForceDeploy.SceneObject.SetActive(data.IsMustDeploy);
        HealthBar.SceneObject.SetActive(data.Health != null);
        if (data.Health is not { } health) return;
        HealthBar.Init(Math.Max(1, health.Maximum));
        HealthBar.ImmediatelySetValue(Math.Clamp(health.Remaining, 0, health.Maximum));
        HealthBar.Text.Text = "";
    }

    protected override void Build()
    {
        Image = Shape.New<Image>("Portrait", "", this).Stretch();
        Shape.New<Image>("Frame", "frame", this).Stretch();
        HealthBar = RectProgressBar.Create(this, Align.LowerCenter, 0, 4, Size - 12, 16, "bar.fill.green");
        ForceDeploy = Sign("crown", "gold", this, Align.UpperLeft, 0, 0, 42);
    }
}

public sealed class DynamicTooltipPossibleRewardsWidget : DynamicTooltipWidget
{
    private const float Size = 150;

    private GridLayout RewardWidgetContainer = null!;
    private WidgetList<RewardWidget> _rewards = null!;

    public void Show(DynamicTooltipPossibleRewards row)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        foreach (var reward in row.PossibleRewards ?? [])
            _rewards.Add().Show(reward, new()
            {
                SpriteSize = RewardWidget.Options.Size.Medium, AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.ShowMinMaxAmountOrXpBookName,
                ProbabilityVisibility = RewardWidget.Options.ProbabilityVisibilityOptions.AlwaysProbability, HideGreenDot = true,
            });
    }

    protected override void Build()
    {
        RewardWidgetContainer = Shape.New<GridLayout>("Rewards", "", this.AsStack(0));
        (RewardWidgetContainer.CellSize, RewardWidgetContainer.Spacing, RewardWidgetContainer.Columns) = (new(Size), new(14, 14), 4);
        _rewards = new(this, RewardWidgetContainer, Size, Size);
    }
}

public sealed class DynamicTooltipUpgradeStatWidget : DynamicTooltipWidget
{
    private UpgradeStat UpgradeStat = null!;

    public void Show(DynamicTooltipUpgradeStat row)
    {
        Fill(UpgradeStat.Localize, null);
        UpgradeStat.Show(row.Stat);
    }

    protected override void Build()
    {
        var row = this.AsRow(12);
        Sign("up", "green+20", row, 36);
        UpgradeStat = SceneObject.Add<UpgradeStat>();
        UpgradeStat.Localize = Words("body", row, "green+20").Grow();
    }
}

public sealed class DynamicTooltipUnitStatsWidget : DynamicTooltipWidget
{
    private UnitStatsWidget UnitStatsWidget = null!;

    public void Show(DynamicTooltipUnitStats row) => UnitStatsWidget.Show(row.Stats, row.Traits);

    protected override void Build()
    {
        UnitStatsWidget = UnitStatsWidget.Create(this.AsStack(0));
        // Two numbers stand side by side.
        SceneObject.Add<LayoutElement>().PreferredWidth = 620;
    }
}

public sealed class DynamicTooltipTextLeftAndRightWidget : DynamicTooltipWidget
{
    private Localize TitleLeft = null!, TitleRight = null!;

    public void Show(DynamicTooltipTitleLeftAndRight row)
    {
        foreach (var (text, fill, align) in ((Localize, Action<Localize>, Align)[])[(TitleLeft, row.TitleLeft, row.TitleLeftAlignment), (TitleRight, row.TitleRight, row.TitleRightAlignment)])
        {
            text.Label.Style(row.Variant == DynamicTooltipTitleLeftAndRight.ComponentVariant.Content ? "number" : "body");
            (text.Label.Alignment, text.Label.Wrap) = (align, true);
            Fill(text, fill);
        }
    }

    protected override void Build()
    {
        var row = this.AsRow(20);
        row.ExpandWidth = true;
        (TitleLeft, TitleRight) = (Words("body", row), Words("body", row));
    }
}

public sealed class DynamicTooltipTextLeftMiddleRightWidget : DynamicTooltipWidget
{
    private Localize Left = null!, Middle = null!, Right = null!;
    private Image Background = null!;
    private HorizontalLayout _row = null!;

    public void Show(DynamicTooltipLeftMiddleRight row)
    {
        Fill(Left, row.Left);
        Fill(Middle, row.Middle);
        Fill(Right, row.Right);
        Middle.SceneObject.SetActive(row.Middle != null);
        Background.Enabled = row.ShowBackground;
        _row.Padding = row.ShowBackground ? new(16, 16, 8, 10) : default;
    }

    protected override void Build()
    {
        _row = this.AsRow(20, "pill");
        Background = SceneObject.Get<Image>()!;
        (Left, Middle, Right) = (Words("body", _row, DynamicTooltipInfoWidget.DefaultTextColor).Grow(), Words("body", _row).Grow(), Words("number", _row));
        (Middle.Label.Alignment, Right.Label.Alignment) = (Align.MiddleCenter, Align.MiddleRight);
    }
}

public sealed class DynamicTooltipAccumulatedMaximumWidget : DynamicTooltipWidget
{
    private Localize AccumulatedTitle = null!, AccumulatedAmount = null!, MaximumTitle = null!, MaximumAmount = null!;

    public void Show(DynamicTooltipAccumulatedMaximum row)
    {
        Fill(AccumulatedTitle, row.AccumulatedTitle);
        Fill(AccumulatedAmount, row.AccumulatedAmount);
        Fill(MaximumTitle, row.MaximumTitle);
        Fill(MaximumAmount, row.MaximumAmount);
    }

    protected override void Build()
    {
        var row = this.AsRow(12);
        row.ExpandWidth = true;
        (AccumulatedTitle, AccumulatedAmount) = Amount("gold+20");
        (MaximumTitle, MaximumAmount) = Amount("text");

        (Localize, Localize) Amount(string color)
        {
            var column = Stack(row, 2, "pill.low");
            column.Padding = new(16, 16, 8, 10);
            return (Words("caption", column, "muted"), Words("number", column, color));
        }
    }
}

/// <summary>Tells whether an objective has just been reached, was reached before, or is still open.</summary>
public sealed class DynamicTooltipLegendaryEventObjectiveWidget : DynamicTooltipWidget
{
    private const float Size = 76;

    private LegendaryEventObjectiveWidget _legendaryEventObjectiveWidget = null!;
    private Localize _amountAchieved = null!, _amountNotCounted = null!, _objectiveName = null!;
    private TextLabel _amountNone = null!;

    public void Show(DynamicTooltipLegendaryEventObjective row)
    {
        var objective = row.LegendaryEventObjective;
        _amountAchieved.SceneObject.SetActive(objective.WasJustCompleted);
        _amountNotCounted.SceneObject.SetActive(!objective.WasJustCompleted && objective.IsCompleted);
        _amountNone.SceneObject.SetActive(!objective.WasJustCompleted && !objective.IsCompleted);
        if (objective.WasJustCompleted) KalnLocalization.LegendaryEvent.Tooltip_ScorePoints(_amountAchieved, objective.Objective.Score, addition: true);
        else if (objective.IsCompleted) KalnLocalization.LegendaryEvent.Tooltip_ScorePoints(_amountNotCounted, objective.Objective.Score, addition: false);
        _legendaryEventObjectiveWidget.Init(TooltipManager);
        _legendaryEventObjectiveWidget.Setup(objective, isInBattle: false);
        Fill(_objectiveName, row.Localize);
    }

    protected override void Build()
    {
        var row = this.AsRow(14);
        _legendaryEventObjectiveWidget = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<LegendaryEventObjectiveWidget>(Size, Size), row.Transform).Size(Size, Size);
        _objectiveName = Words("body", row).Grow();
        (_amountAchieved, _amountNotCounted) = (Words("number", row, "green+20"), Words("number", row, "muted"));
        _amountNone = Text("-", "number", row);
    }
}

/// <summary>Who may take part, or who may not.</summary>
public sealed class DynamicTooltipFactionsWidget : DynamicTooltipWidget
{
    private const float Size = 84;

    private Localize _heading = null!;
    private WidgetList<FactionWidget> _factions = null!;
    private SceneObject _grid = null!;

    public void Show(DynamicTooltipFactions row)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        var isAllowed = row is DynamicTooltipAllowedFactions;
        // Nobody looks for one among twenty crests who is not there.
        var areAll = isAllowed && row.Factions.Count >= (Player?.UnitProgression.GetIdsOfUnlockableFactions().Count ?? int.MaxValue);
        _heading.Show("UI/CharacterRestrictions_Tooltip_" + (areAll ? "AllFactions" : isAllowed ? "AllowedFactions" : "DisallowedFactions"));
        _heading.Label.Color = Theme.Color(isAllowed ? "green+20" : "enemy+30");
        _grid.SetActive(!areAll);
        if (areAll) return;
        foreach (var faction in row.Factions) _factions.Add().Show(faction);
    }

    protected override void Build()
    {
        var all = this.AsStack(8);
        _heading = Words("body", all);
        var grid = Shape.New<GridLayout>("Factions", "", all);
        (grid.CellSize, grid.Spacing, grid.Columns) = (new(Size), new(14), 7);
        (_grid, _factions) = (grid.SceneObject, new(this, grid, Size, Size));
    }
}

public sealed class DynamicTooltipTraitWidget : DynamicTooltipWidget
{
    private Image Image = null!;
    private TextLabel Label = null!;

    public void Show(DynamicTooltipTrait row)
    {
        Image.Sprite = KalnVisuals.UnitTraitSprite(row.Trait);
        Label.Text = ClickableTextLinks.Mark(ClickableTextType.trait_tooltip, $"{row.Trait}", KalnLocalization.Traits.TraitName(row.Trait));
        ClickableTextLinks.On(Label);
    }

    protected override void Build()
    {
        var row = this.AsRow(14);
        Image = Sign("star", "white", row, 56);
        Label = Words("body", row).Grow().Label;
    }
}

public sealed class DynamicTooltipAbilityWidget : DynamicTooltipWidget
{
    private Image Image = null!;
    private TextLabel Label = null!;

    public void Show(DynamicTooltipAbility row)
    {
        var id = $"{row.Ability}";
        Image.Sprite = Art.IconArt.Get(row.Ability.IsActive() ? "active" : "passive", id);
        var name = KalnLocalization.Abilities.GetName(id);
        Label.Text = row.CurrentAbilityConfig == null ? name : ClickableTextLinks.Mark(ClickableTextType.ability_tooltip, id, name);
        ClickableTextLinks.On(Label, row.CurrentAbilityConfig);
    }

    protected override void Build()
    {
        var row = this.AsRow(14);
        Image = Sign("star", "white", row, 56);
        Label = Words("body", row).Grow().Label;
    }
}

public sealed class DynamicTooltipRankWidget : DynamicTooltipWidget
{
    private Image Image = null!;
    private TextLabel Label = null!;

    public void Show(DynamicTooltipRank row)
    {
        (Image.Sprite, Image.Color) = KalnVisuals.RankSprite(row.Rank);
        Label.Say(KalnLocalization.Units.RankNameTerm(row.Rank));
    }

    protected override void Build()
    {
        var row = this.AsRow(10);
        Image = Sign("medal", "gold", row, 40);
        Label = Text("", "body", row).In(DynamicTooltipInfoWidget.DefaultTextColor).Grow();
    }
}

public sealed class DynamicTooltipMedalsWidget : DynamicTooltipWidget
{
    private readonly List<Image> _medals = [];

    public void Show(DynamicTooltipMedal row)
    {
        var isEvent = row.GameMode == GameMode.CampaignEvent;
        var reached = isEvent || row.GameMode == GameMode.Campaign ? (int)row.Medal : -1;
        SceneObject.SetActive(reached >= 0);
        for (var i = 0; i < _medals.Count; i++)
        {
            _medals[i].Sprite = Theme.Icon(isEvent ? "medal" : "star");
            _medals[i].Color = Theme.Color(i <= reached ? "gold" : "panelHigh+10");
            // The fourth one is a secret until it is reached.
            _medals[i].SceneObject.SetActive(i <= reached || i < (int)Medal.Platinum);
        }
    }

    protected override void Build()
    {
        var row = this.AsRow(4);
        for (var i = 0; i <= (int)Medal.Platinum; i++) _medals.Add(Sign("star", "gold", row, 42));
    }
}
