/*
 * Shows battle objectives as icons with marks for negated and reached ones, and explains them in a
 * tooltip on a tap. There are three widgets: one with a score, one with a filter switch that
 * reports to its owner through a callback, and a pooled one for legendary events. Each needs Init
 * for the tooltip manager and then Show or Setup for the objective, which it remembers until a tap
 * passes it to ObjectiveTooltips. That class picks the text keys and fills in their parameters.
 */
#nullable disable annotations // some parts may be absent
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <param name="isOn">Only units that meet the objective count as fitting.</param>
public delegate void ObjectiveFilterChanged(BattleObjective objective, bool isOn);

/// <summary>An objective with its score and whether it is reached.</summary>
public sealed class BattleObjectiveWidget : Behaviour
{
    /// <summary>
    /// CheckMark, NegationImage, ScoreText, CheckmarkImage and TransparencyGroup may be null, and
    /// the code then skips them. Container and Icon have to be set before Show.
    /// </summary>
    internal SceneObject Container, TooltipAnchor, CheckMark, NegationImage;
    internal Localize ScoreText;
    internal Image Icon, CheckmarkImage;
    internal ArrowPosition TooltipArrowPosition = ArrowPosition.Down;
    internal CanvasGroup TransparencyGroup;
    private ITooltipManager _tooltipManager;
    private BattleObjective _currentObjective;
    private bool _isLegendary;

    public void Init(ITooltipManager tooltipManager) => _tooltipManager = tooltipManager;

    public void Show(BattleObjective objective, string assetBundleGroup, bool isLegendary)
    {
        (_currentObjective, _isLegendary) = (objective, isLegendary);
        ScoreText?.Show("UI/LinearHeroEvent_EventScore", ("AMOUNT", objective.Score));
        Icon.Sprite = KalnVisuals.LheBattleObjectiveSprite(objective);
        if (CheckmarkImage != null) CheckmarkImage.Sprite = KalnVisuals.GetGameModeSpecialObjectiveMarker(isLegendary ? GameMode.LegendaryEvent : GameMode.LinearHeroEvent);
        NegationImage?.SetActive(objective.IsNegated());
        // Show resets the mark and the transparency, so SetChecked and SetAlpha have to be called
        // after it to have an effect.
        SetChecked(false);
        SetAlpha(1);
        Container.SetActive(true);
    }

    public void SetChecked(bool isChecked) => CheckMark?.SetActive(isChecked);

    public void SetAlpha(float alpha)
    {
        if (TransparencyGroup != null) TransparencyGroup.Alpha = alpha;
    }

    public void Hide()
    {
        // Without an objective a tap does nothing, because ObjectiveTooltips.Show returns at once
        // on null.
        _currentObjective = null;
        Container.SetActive(false);
    }

    /// <summary>
    /// The legendary variant attaches its tooltip to the widget itself, the other one to the
    /// separate anchor.
    /// </summary>
    public void OnTapped() => ObjectiveTooltips.Show(_tooltipManager, _currentObjective, _isLegendary, _isLegendary ? SceneObject : TooltipAnchor, TooltipArrowPosition);
}

/// <summary>An objective that the player can use to see which units fit.</summary>
public sealed class DeploymentBattleObjectiveWidget : Behaviour
{
    internal SceneObject Container, TooltipAnchor, CheckMark, NegationImage, FilterContainer, FilteredImage, NotFilteredImage, SmallBackground, LargeBackground;
    internal Image Icon;
    internal ArrowPosition TooltipArrowPosition = ArrowPosition.Down;
    internal ITooltipManager _tooltipManager;
    private BattleObjective _currentObjective;
    private ObjectiveFilterChanged _onFilterChanged;
    private bool _isLegendary, _isFiltering;

    public BattleObjective CurrentObjective => _currentObjective;
    /// <summary>
    /// The state is read from the mark itself and not stored elsewhere, so a widget without a mark
    /// always counts as unchecked.
    /// </summary>
    public bool IsChecked => CheckMark?.ActiveSelf == true;

    public void Init(ITooltipManager tooltipManager) => _tooltipManager = tooltipManager;

    /// <param name="showDisabled">It was reached in an earlier battle.</param>
    /// <param name="resetFilter">Otherwise the filter stays as it was when the widget was hidden.</param>
    public void Show(
        BattleObjective objective, bool showDisabled, bool showFilter, bool showCheckmark, bool isLegendary, string assetBundleGroup, ObjectiveFilterChanged onFilterChanged, bool resetFilter)
    {
        (_onFilterChanged, _currentObjective, _isLegendary) = (onFilterChanged, objective, isLegendary);
        // The callback is not invoked for this reset. An owner that still applies the filter has
        // to drop it on its own side.
        if (resetFilter) _isFiltering = false;
        Icon.Sprite = KalnVisuals.LheBattleObjectiveSprite(objective);
        Icon.Color = showDisabled ? Engine.Views.Theme.Color("muted-40") : Color.White;
        NegationImage?.SetActive(objective.IsNegated());
        SetChecked(showCheckmark);
        // The two backgrounds exclude each other; the large one goes with the filter switch.
        SmallBackground.SetActive(!showFilter);
        LargeBackground.SetActive(showFilter);
        FilterContainer.SetActive(showFilter);
        // This has to follow the reset above, since the images are set from _isFiltering.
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
    /// The objective and the callback are dropped, but _isFiltering is kept, so that Show can
    /// restore the switch when resetFilter is false.
    /// </summary>
    public void Hide()
    {
        (_currentObjective, _onFilterChanged) = (null, null);
        Container.SetActive(false);
    }

    public void OnIconTapped() => ObjectiveTooltips.Show(_tooltipManager, _currentObjective, _isLegendary, TooltipAnchor, TooltipArrowPosition);

    public void OnFilterTapped()
    {
        // The switch is flipped before the callback, which therefore receives the new state. The
        // images follow last and read the field again, so they are also right if the callback has
        // changed it through Show.
        _isFiltering = !_isFiltering;
        _onFilterChanged?.Invoke(_currentObjective, _isFiltering);
        UpdateFilterUI();
    }
}

/// <summary>The sign of an objective, grey once it has been reached, with a mark where that has just happened.</summary>
public sealed class LegendaryEventObjectiveWidget : PoolableWidget
{
    internal SceneObject CompletedContainer, AchievableContainer;
    internal Image IconImage, NegationImage;
    private ITooltipManager _tooltipManager;
    private LegendaryEventObjective _currentObjective;

    public void Init(ITooltipManager tooltipManager) => _tooltipManager = tooltipManager;

    public void Setup(LegendaryEventObjective objective, bool isInBattle)
    {
        _currentObjective = objective;
        IconImage.Sprite = KalnVisuals.LheBattleObjectiveSprite(objective.Objective);
        // Only an objective that was not completed before counts as new. In battle it gets the
        // gold plate and no check mark; outside battle it gets the check mark and no gold plate.
        var isNew = !objective.IsCompleted && objective.WasJustCompleted;
        CompletedContainer.SetActive(objective.IsCompleted || isNew && !isInBattle);
        AchievableContainer.SetActive(isNew && isInBattle);
        NegationImage?.SceneObject.SetActive(objective.Objective.IsNegated());
        var grey = Engine.Views.Theme.Color("muted-40");
        // The colour depends on IsCompleted alone, so a new objective keeps its white icon even
        // where it has a check mark.
        IconImage.Color = objective.IsCompleted ? grey : Color.White;
        if (NegationImage != null) NegationImage.Color = objective.IsCompleted ? grey : Engine.Views.Theme.Color("enemy+20");
    }

    /// <summary>
    /// Before Setup the objective is null, and the tap has no effect.
    /// </summary>
    public void OnClicked() => ObjectiveTooltips.Show(_tooltipManager, _currentObjective?.Objective, isLegendary: true, SceneObject, ArrowPosition.Up);

    protected override void Build()
    {
        // The insets and signs are proportional to the width. At a width of 100 the icon is inset
        // by 16 on each side, and the signs measure 42 and 50.
        var size = RectTransform.SizeDelta.X;
        var plate = Shape.New<Image>("Plate", "plate", this).Stretch();
        AchievableContainer = Shape.New<Image>("Achievable", "plate.gold", this).Stretch().SceneObject;
        IconImage = Shape.New<Image>("Icon", "icon", this).Stretch(size * 0.16f, size * 0.16f, size * 0.16f, size * 0.16f);
        NegationImage = Pieces.Sign("close", "enemy+20", this, Align.UpperRight, 6, 6, size * 0.42f);
        CompletedContainer = Pieces.Sign("check", "green", this, Align.LowerRight, 8, -8, size * 0.5f).SceneObject;
        // The plate fills the whole widget and receives the taps for the button, so the player
        // need not hit the icon.
        var button = SceneObject.Add<Button>();
        (button.Target = plate).RaycastTarget = true;
        button.Clicked.Add(OnClicked);
    }
}

internal static class ObjectiveTooltips
{
    public static void Show(ITooltipManager tooltips, BattleObjective objective, bool isLegendary, SceneObject anchor, ArrowPosition arrow)
    {
        // Widgets that are hidden or not yet filled pass null.
        if (objective == null) return;
        var type = objective.ObjectiveType;
        // Other events have one text per objective type, and NoDamageTakenByAnyHero uses the key
        // ending in Perfect_Run instead of its own name. Legendary events have a name and a
        // description, both with the type's name in the key.
        if (!isLegendary)
            tooltips.ShowDescription(anchor, arrow, text => Fill(text, "UI/LinearHeroEvent_BPP_InfoTooltip_" + (type == BattleObjectiveType.NoDamageTakenByAnyHero ? "Perfect_Run" : type)));
        else
            tooltips.ShowTitleDescription(anchor, arrow, (title, text) =>
            {
                Fill(title, "UI/LegendaryEvent_Objective_Name_" + type);
                Fill(text, "UI/LegendaryEvent_Objective_Description_" + type);
            });

        // All texts get the same set of parameters, whichever of them they use.
        void Fill(Localize label, string term) => label.Show(term, ("AMOUNT", objective.Score), ("ASTERISK", ""), Target(objective));
    }

    /// <summary>
    /// Chooses the one parameter that depends on the objective's type. A type and its negation
    /// share it, so Faction and NotFaction both fill FACTION_NAME. For these pairs the value is a
    /// text key built from the target; for all other types the target itself is passed as HITS.
    /// </summary>
    private static (string, object) Target(BattleObjective objective) => objective.ObjectiveType switch
    {
        BattleObjectiveType.Faction or BattleObjectiveType.NotFaction => ("FACTION_NAME", "UnitDetails/Faction_" + objective.ObjectiveTarget),
        BattleObjectiveType.Trait or BattleObjectiveType.NotTrait => ("TRAIT_NAME", $"Traits/{objective.ObjectiveTarget}_Name"),
        BattleObjectiveType.DamageType or BattleObjectiveType.NotDamageType => ("DAMAGE_TYPE", $"UnitDetails/DamageProfile_{objective.ObjectiveTarget}_Name"),
        _ => ("HITS", objective.ObjectiveTarget),
    };
}
