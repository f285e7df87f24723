/*
 * Shows battle objectives as icons that explain themselves when tapped: as a tile with points, as
 * a choice before the battle with a unit filter, and as an icon for the Legendary Event. Each
 * widget keeps the objective it was last given, and its tap handler reads that field, so a tap
 * while the field is null opens nothing. The taps end in ObjectiveTooltips, which picks the layout
 * by event, kind of objective and outcome. Init has to supply the tooltip manager before a shown
 * objective is tapped.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <param name="isOn">Whether only units that meet the objective are shown as suitable.</param>
public delegate void ObjectiveFilterChanged(BattleObjective? objective, bool isOn);

/// <summary>Shows an objective with its points, and whether it is reached.</summary>
public sealed class BattleObjectiveWidget : Behaviour
{
    internal SceneObject Container = null!, TooltipAnchor = null!;
    internal SceneObject? CheckMark, NegationImage;
    internal Localize? ScoreText;
    internal Image Icon = null!;
    internal Image? CheckmarkImage;
    internal ArrowPosition TooltipArrowPosition = ArrowPosition.Down;
    internal CanvasGroup? TransparencyGroup;
    private ITooltipManager? _tooltipManager;
    private BattleObjective? _currentObjective;
    private bool _isLegendary;

    /// <summary>
    /// ObjectiveTiles.Special does not call this, so whoever creates a tile has to do it before the
    /// player can tap a shown objective.
    /// </summary>
    public void Init(ITooltipManager? tooltipManager) => _tooltipManager = tooltipManager;

    /// <summary>
    /// Puts the widget into the same state for each objective: no mark, fully opaque, visible. Call
    /// SetChecked and SetAlpha after this method, because it overwrites both; SetChecked(true)
    /// followed by Show leaves the tile without its mark.
    /// </summary>
    public void Show(BattleObjective objective, bool isLegendary)
    {
        (_currentObjective, _isLegendary) = (objective, isLegendary);
        if (ScoreText != null) KalnLocalization.Ui.LinearHeroEvent_EventScore(ScoreText, objective.Score);
        Icon.Sprite = KalnVisuals.LheBattleObjectiveSprite(objective);
        // Only the look of the mark is chosen here, by the kind of event; SetChecked decides
        // whether it is visible.
        if (CheckmarkImage != null) CheckmarkImage.Sprite = KalnVisuals.GetGameModeSpecialObjectiveMarker(isLegendary ? GameMode.LegendaryEvent : GameMode.LinearHeroEvent);
        NegationImage?.SetActive(objective.IsNegated());
        SetChecked(false);
        SetAlpha(1);
        Container.SetActive(true);
    }

    public void SetChecked(bool isChecked) => CheckMark?.SetActive(isChecked);

    public void SetAlpha(float alpha)
    {
        if (TransparencyGroup != null) TransparencyGroup.Alpha = alpha;
    }

    /// <summary>
    /// Forgetting the objective matters as much as hiding the container: a late tap then passes
    /// null to ObjectiveTooltips.Show, which returns at once.
    /// </summary>
    public void Hide()
    {
        _currentObjective = null;
        Container.SetActive(false);
    }

    /// <summary>
    /// A legendary objective anchors its tooltip at the widget's own object, another one at
    /// TooltipAnchor. For a tile made by Special both are the same object.
    /// </summary>
    public void OnTapped() => ObjectiveTooltips.Show(_tooltipManager!, _currentObjective, _isLegendary, _isLegendary ? SceneObject : TooltipAnchor, TooltipArrowPosition);
}

/// <summary>Builds a row of tiles for the objectives of a battle. Each tile has an icon, the points, and a mark if the objective is reached.</summary>
internal static class ObjectiveTiles
{
    private const float Width = 180, Height = 120;

    public static HorizontalLayout Row(EngineObject parent, float width)
    {
        // The row is 124 high, four more than a tile. With the spacing of 14, three tiles need 3 *
        // 180 + 2 * 14 = 568 of the width.
        var row = Shape.New<HorizontalLayout>("Objectives", "", parent).Size(width, Height + 4);
        (row.Spacing, row.ChildAlignment) = (14, Align.MiddleCenter);
        return row;
    }

    /// <summary>
    /// Hands back the parts rather than a widget, so the caller decides which component holds them
    /// and what a tap does. The CanvasGroup sits on the tile itself, so its alpha fades the icon,
    /// the points and the mark together.
    /// </summary>
    public static (CanvasGroup Group, Localize Points, SceneObject Check, Image Icon) Tile(string sign, EngineObject row, Action<SceneObject> onTap)
    {
        var tile = Shape.New<Image>(sign, "row", row).Size(Width, Height);
        tile.RaycastTarget = true;
        tile.Tell(() => onTap(tile.SceneObject));
        var icon = Pieces.Sign(sign, "gold", tile, Align.UpperCenter, 0, -10, 58);
        var points = LabelExtensions.Term("Points", "caption.center", tile, Align.LowerCenter, 0, 8, Width - 10, 36);
        return (tile.SceneObject.Add<CanvasGroup>(), points, Pieces.Sign("check", "green", tile, Align.UpperRight, -8, -8, 42).SceneObject, icon);
    }

    /// <summary>Creates the tile of an objective that differs from battle to battle.</summary>
    public static BattleObjectiveWidget Special(EngineObject row)
    {
        // The tap handler is needed to create the tile, but the widget can only be added once the
        // tile exists. The lambda therefore captures the variable, not its value, and reads it at
        // the time of the tap, when it has been assigned.
        BattleObjectiveWidget? widget = null;
        var (group, points, check, icon) = Tile("target", row, _ => widget!.OnTapped());
        widget = group.SceneObject.Add<BattleObjectiveWidget>();
        widget.NegationImage = Pieces.Sign("banned", "enemy", icon, Align.MiddleCenter, 0, 0, 56).SceneObject;
        // The same mark is kept twice: as an object to switch on and off, and as an image whose
        // sprite Show replaces with the marker of the event.
        widget.CheckmarkImage = check.Get<Image>();
        (widget.Container, widget.TooltipAnchor, widget.CheckMark, widget.ScoreText, widget.Icon, widget.TransparencyGroup) = (group.SceneObject, group.SceneObject, check, points, icon, group);
        return widget;
    }
}

/// <summary>An objective before the battle, which can filter the units that are suitable for it.</summary>
public sealed class DeploymentBattleObjectiveWidget : Behaviour
{
    internal SceneObject Container = null!, TooltipAnchor = null!, FilterContainer = null!, FilteredImage = null!, NotFilteredImage = null!, SmallBackground = null!, LargeBackground = null!;
    internal SceneObject? CheckMark, NegationImage;
    internal Image Icon = null!;
    internal ArrowPosition TooltipArrowPosition = ArrowPosition.Down;
    internal ITooltipManager _tooltipManager = null!;

    /// <summary>Finds the heroes that the player can bring. Heroes who would miss the objective are disabled.</summary>
    internal Func<BattleObjective, List<DynamicTooltipUnitGrid.UnitData>>? FindHeroes;
    private BattleObjective? _currentObjective;
    private ObjectiveFilterChanged? _onFilterChanged;
    /// <summary>
    /// The filter state belongs to the widget, not to the objective: it outlives Hide and carries
    /// over to the next objective unless Show is told to reset it.
    /// </summary>
    private bool _isLegendary, _isFiltering;

    public BattleObjective? CurrentObjective => _currentObjective;
    /// <summary>
    /// Reads the state from the mark itself, so there is no second flag to keep in step. A widget
    /// without a mark reports false even after SetChecked(true).
    /// </summary>
    public bool IsChecked => CheckMark?.ActiveSelf == true;

    public void Init(ITooltipManager tooltipManager) => _tooltipManager = tooltipManager;

    /// <param name="showDisabled">Whether the objective was reached in an earlier battle, and so is grey.</param>
    /// <param name="resetFilter">Whether to switch the filter off; otherwise it stays as it was.</param>
    public void Show(
        BattleObjective objective, bool showDisabled, bool showFilter, bool showCheckmark, bool isLegendary, ObjectiveFilterChanged onFilterChanged, bool resetFilter)
    {
        (_onFilterChanged, _currentObjective, _isLegendary) = (onFilterChanged, objective, isLegendary);
        // Switching the filter off here does not call onFilterChanged, so the caller has to drop
        // its own filtering when it asks for a reset.
        if (resetFilter) _isFiltering = false;
        Icon.Sprite = KalnVisuals.LheBattleObjectiveSprite(objective);
        Icon.ShowReached(showDisabled);
        NegationImage?.SetActive(objective.IsNegated());
        SetChecked(showCheckmark);
        // Exactly one background is active: the large one together with the filter, the small one
        // without it.
        SmallBackground.SetActive(!showFilter);
        LargeBackground.SetActive(showFilter);
        FilterContainer.SetActive(showFilter);
        UpdateFilterUI();
        Container.SetActive(true);
    }

    public void SetChecked(bool isChecked) => CheckMark?.SetActive(isChecked);

    public void UpdateFilterUI()
    {
        FilteredImage.SetActive(_isFiltering);
        NotFilteredImage.SetActive(!_isFiltering);
    }

    /// <summary>
    /// Dropping the callback keeps a later tap on the filter from reaching the old listener. The
    /// filter state itself is kept.
    /// </summary>
    public void Hide()
    {
        (_currentObjective, _onFilterChanged) = (null, null);
        Container.SetActive(false);
    }

    public void OnIconTapped()
    {
        // The heroes are looked up only while the filter is shown. If there is no lookup, or it
        // finds no hero, the tooltip without that list is used instead.
        if (_currentObjective != null && FilterContainer.ActiveSelf && FindHeroes?.Invoke(_currentObjective) is { Count: > 0 } heroes)
            ObjectiveTooltips.ShowWithHeroes(_tooltipManager, _currentObjective, _isLegendary, TooltipAnchor, TooltipArrowPosition, heroes);
        else ObjectiveTooltips.Show(_tooltipManager, _currentObjective, _isLegendary, TooltipAnchor, TooltipArrowPosition);
    }

    public void OnFilterTapped()
    {
        // The state flips first, so the listener receives the new value. The images are drawn
        // last, so they also match if the listener calls Show and resets the filter.
        _isFiltering = !_isFiltering;
        _onFilterChanged?.Invoke(_currentObjective, _isFiltering);
        UpdateFilterUI();
    }
}

/// <summary>The icon of an objective. It is grey once the objective has been reached, and has a mark if that has just happened.</summary>
public sealed class LegendaryEventObjectiveWidget : PoolableWidget
{
    internal SceneObject CompletedContainer = null!, AchievableContainer = null!;
    internal Image IconImage = null!;
    internal Image? NegationImage;
    private ITooltipManager? _tooltipManager;
    private LegendaryEventObjective? _currentObjective;
    private bool _isMissed;

    public void Init(ITooltipManager? tooltipManager) => _tooltipManager = tooltipManager;

    public void Setup(LegendaryEventObjective objective, bool isInBattle, bool isResult = false)
    {
        // Missed can only be true on a result screen. It is stored because the tooltip needs it
        // later, at the time of the tap.
        _isMissed = isResult && !objective.IsCompleted && !objective.WasJustCompleted;
        _currentObjective = objective;
        IconImage.Sprite = KalnVisuals.LheBattleObjectiveSprite(objective.Objective);
        var isNew = !objective.IsCompleted && objective.WasJustCompleted;
        // An objective completed earlier has the check and a grey icon. One that was just
        // completed keeps its colour, with the gold plate during the battle and the check outside
        // it. One that is still open has neither.
        CompletedContainer.SetActive(objective.IsCompleted || isNew && !isInBattle);
        AchievableContainer.SetActive(isNew && isInBattle);
        NegationImage?.SceneObject.SetActive(objective.Objective.IsNegated());
        IconImage.ShowReached(objective.IsCompleted);
        // Both colours are set each time, so a widget that is set up again does not keep the
        // colour of its previous objective.
        if (NegationImage != null) NegationImage.Color = Engine.Views.Theme.Color(objective.IsCompleted ? ObjectiveTooltips.Reached : "enemy");
    }

    public void OnClicked() => ObjectiveTooltips.Show(_tooltipManager!, _currentObjective?.Objective, isLegendary: true, SceneObject, ArrowPosition.Up, _isMissed);

    protected override void Build()
    {
        // The parts are scaled from the width at the time of building, so that has to be set
        // before. At a width of 100 the icon is inset by 16 on each side and 68 wide, the negation
        // sign measures 78 and the check 50.
        var size = RectTransform.SizeDelta.X;
        var plate = Shape.New<Image>("Plate", "plate", this).Stretch();
        AchievableContainer = Shape.New<Image>("Achievable", "plate.gold", this).Stretch().SceneObject;
        IconImage = Shape.New<Image>("Icon", "icon", this).Stretch(size * 0.16f, size * 0.16f, size * 0.16f, size * 0.16f);
        // The sign means "not". A cross would look as if the objective had failed.
        NegationImage = Pieces.Sign("banned", "enemy", this, Align.MiddleCenter, 0, 0, size * 0.78f);
        CompletedContainer = Pieces.Sign("check", "green", this, Align.LowerRight, 8, -8, size * 0.5f).SceneObject;
        var button = SceneObject.Add<Button>();
        (button.Target = plate).RaycastTarget = true;
        button.Clicked.Add(OnClicked);
        this.TellAtRest(OnClicked);
    }
}

/// <summary>
/// Keeps the wording and layout of objective tooltips, and the grey look of reached icons, the same
/// for the different widgets.
/// </summary>
internal static class ObjectiveTooltips
{
    /// <summary>The colour of an objective that was reached before and gives nothing more.</summary>
    public const string Reached = "muted-40";

    /// <summary>Coloured icons also need a grey material, as a dark colour alone would only dim them.</summary>
    public static void ShowReached(this Image sign, bool isReached) =>
        (sign.Material, sign.Color) = (isReached ? KalnVisuals.GetUIGreyScaleMaterial() : null, isReached ? Engine.Views.Theme.Color(Reached) : Color.White);

    public static void ShowWithHeroes(
        ITooltipManager tooltips, BattleObjective objective, bool isLegendary, SceneObject anchor, ArrowPosition arrow, List<DynamicTooltipUnitGrid.UnitData> heroes) =>
        tooltips.ShowDynamicTooltip(anchor, arrow, Describe(objective, isLegendary).Add(new DynamicTooltipUnitGrid(heroes)), replaceExistingTooltip: true);

    /// <summary>
    /// Only legendary objectives get a title; for the others the description has to say everything.
    /// </summary>
    private static DynamicTooltipDefinition Describe(BattleObjective objective, bool isLegendary) => isLegendary
        ? new DynamicTooltipDefinition().AddTitle(title => KalnLocalization.LegendaryEvent.BattleObjective_Name(title, objective, showAsterisk: false))
            .AddDescription(text => KalnLocalization.LegendaryEvent.BattleObjective_Description(text, objective))
        : new DynamicTooltipDefinition().AddDescription(text => KalnLocalization.LinearHeroEvent.LinearHeroEvent_BPP_InfoTooltip_BattleObjective(text, objective));

    public static void Show(ITooltipManager tooltips, BattleObjective? objective, bool isLegendary, SceneObject anchor, ArrowPosition arrow, bool isMissed = false)
    {
        if (objective == null) return;
        // The order of the tests matters. A faction objective also lists the player's own heroes,
        // unless it was missed, when the verdict is shown instead. The verdict exists only for
        // legendary objectives: with isLegendary false, isMissed merely leaves out the heroes.
        if (!isMissed && objective.ObjectiveType is (BattleObjectiveType.Faction or BattleObjectiveType.NotFaction))
            tooltips.ShowDynamicTooltip(anchor, arrow, Describe(objective, isLegendary).AddOwnHeroes(anchor.Transform.Player()?.UnitProgression, objective.ObjectiveTarget), replaceExistingTooltip: true);
        else if (!isLegendary) tooltips.ShowDescription(anchor, arrow, text => KalnLocalization.LinearHeroEvent.LinearHeroEvent_BPP_InfoTooltip_BattleObjective(text, objective));
        else if (isMissed)
            tooltips.ShowTitleDescriptionText(anchor, arrow, (title, verdict, text) =>
            {
                KalnLocalization.LegendaryEvent.BattleObjective_Name(title, objective, showAsterisk: false);
                verdict.Show("UI/LegendaryEvent_ObjectiveMissed");
                KalnLocalization.LegendaryEvent.BattleObjective_Description(text, objective);
            });
        else
            tooltips.ShowTitleDescription(anchor, arrow, (title, text) =>
            {
                KalnLocalization.LegendaryEvent.BattleObjective_Name(title, objective, showAsterisk: false);
                KalnLocalization.LegendaryEvent.BattleObjective_Description(text, objective);
            });
    }
}
