/*
 * Shows the result of a legendary event battle: the waves, the points, the objectives and the
 * heroes. Show gets all its data in one call and keeps the waves, the breakdown and the objectives
 * in fields, because the tooltips and the bar animation read them later. Three steps follow one
 * another: open, XP with the growing bar of kill points, and continue. ShowPoints puts both bars
 * at the former kill points, and the second step then moves the front one's value to the new
 * total. Build must come before Show, and so must Init.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The result of a battle in a legendary event. Each beaten enemy counts, so only a surrender is a defeat.</summary>
public sealed class LegendaryEventBattleEndScreen : ModeEndScreen
{
    /// <summary>
    /// Shared by the template, the row and each pooled widget, so that they fit each other.
    /// </summary>
    private const float ObjectiveSize = 60;

    /// <summary>
    /// ObjectsToActiveWhenWon holds the headline for a battle that ended without a full victory.
    /// The full victory has VictoryText instead.
    /// </summary>
    internal SceneObject[] ObjectsToActiveWhenWon = null!, ObjectsToActiveWhenDefeated = null!;
    internal SceneObject VictoryText = null!, NewHighscore = null!;
    internal LegendaryEventWaveProgressHudWidget LegendaryEventWaveProgressHudWidgetTemplate = null!;
    internal LegendaryEventObjectiveWidget ObjectiveWidgetTemplate = null!;
    internal RectTransform WavesProgressHudElementContainer = null!, ObjectivesContainer = null!;
    /// <summary>
    /// Two bars in the same place: KillPointsProgressBar stays at the former kill points, while
    /// KillPointsEarnedProgressBar grows beyond it and carries the text.
    /// </summary>
    internal RectProgressBar KillPointsProgressBar = null!, KillPointsEarnedProgressBar = null!;
    /// <summary>
    /// Names with a doubled or trailing PointsEarned hold the score points gained in a row.
    /// KillPointsEarned and HighscorePoints hold the kill points these are based on.
    /// </summary>
    internal Localize KillPointsEarned = null!, HighscorePoints = null!, KillPointsPointsEarned = null!, HighscorePointsEarned = null!, ObjectivesPointsEarned = null!, ScorePointsEarned = null!, RemainingPointsScorePointText = null!;
    internal SceneObject RemainingPointsAllScorePointsEarned = null!;

    /// <summary>
    /// Needed just for the faction in the info tooltip. It may be null.
    /// </summary>
    private ILegendaryEventProgression? _legendaryEventProgression;
    /// <summary>
    /// This field and the next two are set by Show. The tooltip handlers use them without a check,
    /// so they must not be called earlier.
    /// </summary>
    private List<WaveState> _waveStates = null!;
    private LegendaryEventCompleteLocationBreakdown _breakdown = null!;
    private List<LegendaryEventObjective> _objectives = null!;

    /// <summary>
    /// What is still missing after this battle: with a maximum of 100 and a total of 80 it is 20.
    /// </summary>
    private int KillPointsLeft => _breakdown.maxKillPoints - _breakdown.GetTotalKillPointsEarned();

    protected override string LevelUpTextureName => "LegendaryEventBattleEndLevelUpEffect";

    public void Init(
        ILiveEventsProgression? liveEvents, IHeroReleaseEventProgression? heroReleaseEvent, ILegendaryEventProgression? legendaryEvent, IBattlePassProgression? battlePass, IFeatureUnlocker? featureUnlocker)
    {
        _legendaryEventProgression = legendaryEvent;
        InitMode(GuiId.LegendaryEventBattleEndScreen, liveEvents, heroReleaseEvent, battlePass, featureUnlocker);
    }

    /// <summary>
    /// The sequence unitResults is handed on twice, so pass one that can be read more than once,
    /// such as a list.
    /// </summary>
    public void Show(
        List<LegendaryEventObjective> objectives, LegendaryEventCompleteLocationBreakdown breakdown, BattleEndReason battleEndReason, IEnumerable<UnitEndResult> unitResults,
        List<WaveState> waveStates, Action onScreenClosed, List<AModifier>? modifiers)
    {
        Begin(onScreenClosed, null);
        (_waveStates, _breakdown, _objectives) = (waveStates, breakdown, objectives);
        var hasGivenUp = battleEndReason == BattleEndReason.Surrender;
        // Exactly one headline shows: PlayerWon gives VictoryText, Surrender gives the defeat, and
        // any other reason gives the headline in ObjectsToActiveWhenWon.
        VictoryText.SetActive(battleEndReason == BattleEndReason.PlayerWon);
        ObjectsToActiveWhenWon.SetActive(!hasGivenUp && battleEndReason != BattleEndReason.PlayerWon);
        ObjectsToActiveWhenDefeated.SetActive(hasGivenUp);
        // A battle that ended in any way but surrender is passed on as won, even if not all waves
        // were beaten.
        Conclude(!hasGivenUp, unitResults);
        ShowHeroes(unitResults, modifiers);
        foreach (var wave in waveStates) ShowWave(wave);
        // Must run before the steps start, since the bar animation begins at the values set here.
        ShowPoints();
        foreach (var objective in objectives)
        {
            // The size is set on the instance again, to the same value as the template's.
            var widget = WidgetPool.GetTrackedInstance(this, GuiId, ObjectiveWidgetTemplate, ObjectivesContainer).Size(ObjectiveSize, ObjectiveSize);
            widget.Init(TooltipManager);
            widget.Setup(objective, isInBattle: false, isResult: true);
        }
        // Stricter than the headline: points for the pass need a full victory, not merely a battle
        // without surrender.
        ShowRelevantLiveEvents(GameMode.LegendaryEvent, hasPassPoints: battleEndReason == BattleEndReason.PlayerWon);
        Show();
        State_1_Open();
    }

    /// <summary>
    /// Nothing here waits for a server, so going back does the same as the continue button.
    /// </summary>
    public override void HandleOnBackButtonPressed() => HandleOnContinueTapped();
    /// <summary>
    /// Without a progression the faction is passed as an empty text.
    /// </summary>
    public void HandleOnInfoButtonPressed(SceneObject anchor) =>
        TooltipManager.ShowDescription(anchor, ArrowPosition.Down, text => KalnLocalization.LegendaryEvent.InfoTooltip(text, _legendaryEventProgression?.GetFactionId() ?? ""));
    public void HandleOnHighScoreButtonPressed(SceneObject anchor) => TooltipManager.ShowTitleDescription(anchor, ArrowPosition.Down, KalnLocalization.LegendaryEvent.HighscoreTooltip);
    public void HandleOnTotalScorePointsTapped(SceneObject anchor) => TooltipManager.ShowTitleDescription(anchor, ArrowPosition.Down, KalnLocalization.LegendaryEvent.TotalScorePointsBESTooltip);
    public void HandleOnRemainingPointsTapped(SceneObject anchor) => Explain(
        anchor, KalnLocalization.Tooltips.LegendaryEventRemainingScorePoints(_breakdown.currentScorePoints, _breakdown.maxScorePoints, _breakdown.remainingScorePoints));
    public void HandleOnHighScoreScorePointsTabbed(SceneObject anchor) => Explain(anchor, KalnLocalization.Tooltips.LegendaryEventHighScoreDiff(
        _breakdown.GetPreviousHighscore(), _breakdown.newKillPoints, _breakdown.highscorePointsEarned, _breakdown.highscorePointsEarned));
    /// <summary>
    /// Explains the row as a whole by the points left. The overload in the next handler also takes
    /// the waves and the points earned to explain the gain.
    /// </summary>
    public void HandleOnKillScoreTabbed(SceneObject anchor) => Explain(anchor, KalnLocalization.Tooltips.LegendaryEventKillScore(KillPointsLeft));
    public void HandleOnKillScoreScorePointsTapped(SceneObject anchor) => Explain(anchor, KalnLocalization.Tooltips.LegendaryEventKillScore(
        _waveStates, _breakdown.newKillPoints, _breakdown.killPointsEarned, KillPointsLeft));
    /// <summary>
    /// Adds up the objectives that this battle has completed. With scores of 50 (IsCompleted), 30
    /// (just completed) and 20 (neither), the sum is 30. One that has both flags set isn't counted.
    /// </summary>
    public void HandleOnObjectiveScoreTapped(SceneObject anchor) => Explain(anchor, KalnLocalization.Tooltips.LegendaryEventObjectiveScorePoints(
        _objectives, _objectives.Sum(it => it.WasJustCompleted && !it.IsCompleted ? it.Objective.Score : 0)));

    public void State_1_Open() => ExitPreviousAndGetState<LegendaryEventBES_State_1_Open>().Enter(this, State_2_UpdateXp);

    public void State_2_UpdateXp()
    {
        // The step must get its animation before it is entered. The lookup relies on Build having
        // added the step.
        Get<LegendaryEventBES_state_2_UpdateXp>()!.AnimateKillPointsBar = AnimateKillPointsBar;
        EnterXp<LegendaryEventBES_state_2_UpdateXp>(State_3_Continue);
    }

    /// <summary>
    /// The last step, so it gets no callback for a next one.
    /// </summary>
    public void State_3_Continue() => ExitPreviousAndGetState<LegendaryEventBES_State_3_Continue>().Enter(this);
    /// <summary>
    /// Runs from the former kill points, set by ShowPoints, to the new total. The text is rewritten
    /// along the way, and the cast cuts off fractions, so 12.7 is shown as 12.
    /// </summary>
    public void AnimateKillPointsBar() => KillPointsEarnedProgressBar.AnimateToValue(_breakdown.GetTotalKillPointsEarned(), null, (_, kills) => SayKills((int)kills), 0);
    private void SayKills(int kills) => KillPointsEarnedProgressBar.Text.Say("UI/LegendaryEvent_Kills", ("AMOUNT", kills), ("MAX", _breakdown.maxKillPoints));

    protected override void Build()
    {
        VictoryText = BuildHeadline("UI/BattleEndScreen_Victory", "gold");
        ObjectsToActiveWhenWon = [BuildHeadline("UI/LegendaryEvent_BES_Over", "gold")];
        ObjectsToActiveWhenDefeated = [BuildHeadline("UI/BattleEndScreen_Defeat", "enemy+30")];
        // Attached to the parent of the headline, so it stays visible whichever headline is
        // active.
        BuildInfoButton(VictoryText.Transform.Parent!, HandleOnInfoButtonPressed);

        var waves = Shape.New<HorizontalLayout>("Waves", "", BuildSection("Waves")).Size(Inner, 142);
        (waves.Spacing, waves.ChildAlignment) = (40, Align.UpperCenter);
        WavesProgressHudElementContainer = waves.RectTransform;
        LegendaryEventWaveProgressHudWidgetTemplate = PoolableWidget.CreateTemplate<LegendaryEventWaveProgressHudWidget>(this, 100, 100);
        BuildPoints(BuildSection("Points", "UI/LegendaryEvent_Tooltip_Calculation_Title"));
        BuildHeroes();
        // A plain button, which calls the handler directly and is never busy.
        BuildButton("Continue", "button.primary", "UI/BattleEndScreen_Continue", HandleOnContinueTapped, out _);
        AddState<LegendaryEventBES_State_1_Open>(0.6f, PoseOpening);
        AddState<LegendaryEventBES_state_2_UpdateXp>(0.2f);
        AddState<LegendaryEventBES_State_3_Continue>(0.3f, PoseButtons);
    }

    private void BuildPoints(VerticalLayout section)
    {
        // The bar with the added points grows out from behind the bar with the former ones.
        (KillPointsEarnedProgressBar, KillPointsProgressBar, var kills) = DamageBarParts.Bars(
            Shape.New<RectTransform>("Kills", "", section).Size(Inner, 46), Inner, 46, "bar.fill.green", "bar.fill.gold");
        // SayKills writes through this label, so it must be set before ShowPoints runs. The other
        // bar is initialized without text.
        KillPointsEarnedProgressBar.Text = kills.Label;
        (KillPointsEarned, KillPointsPointsEarned, _) = Line("sword", "UI/LegendaryEvent_Tooltip_Killscore_Title_explanation", HandleOnKillScoreTabbed, HandleOnKillScoreScorePointsTapped);
        (HighscorePoints, HighscorePointsEarned, var highscore) = Line("trophy", "UI/LegendaryEvent_Tooltip_Highscore_Title_Explanation", HandleOnHighScoreButtonPressed, HandleOnHighScoreScorePointsTabbed);
        // Placed in the row of the highscore, and shown by ShowPoints only for a new one.
        NewHighscore = Sign("star", "gold", highscore, Align.MiddleLeft, 480, 0, 44).SceneObject;
        (var none, ObjectivesPointsEarned, var objectives) = Line("target", "UI/LegendaryEvent_Tooltip_Objectives_Title", HandleOnObjectiveScoreTapped, HandleOnObjectiveScoreTapped);
        // The objectives have no number of their own. Their widgets take the place of the value in
        // this row.
        none.SceneObject.SetActive(false);
        var row = At(Shape.New<HorizontalLayout>("Objectives", "", objectives), Align.MiddleRight, -210, 0, 480, ObjectiveSize);
        (row.Spacing, row.ChildAlignment) = (20, Align.MiddleRight);
        ObjectivesContainer = row.RectTransform;
        ObjectiveWidgetTemplate = PoolableWidget.CreateTemplate<LegendaryEventObjectiveWidget>(this, ObjectiveSize, ObjectiveSize);
        (RemainingPointsScorePointText, ScorePointsEarned, var sum) = Line("star", "UI/LegendaryEvent_BES_Sum", HandleOnRemainingPointsTapped, HandleOnTotalScorePointsTapped);
        sum.Style("line.gold");
        // Stands where the remaining points are otherwise written. ShowPoints makes just one of
        // the two visible.
        RemainingPointsAllScorePointsEarned = Sign("check", "green", sum, Align.MiddleRight, -230, 0, 52).SceneObject;

        (Localize Value, Localize Earned, Image Row) Line(string sign, string term, Action<SceneObject> onTap, Action<SceneObject> onEarnedTap)
        {
            var line = Shape.New<Image>(sign, "row", section).Size(Inner, 76);
            // The row has two tap areas: the row itself explains the value, and the area at its
            // right end explains the points earned.
            line.Tell(() => onTap(line.SceneObject));
            Sign(sign, "gold", line, Align.MiddleLeft, 18, 0, 46);
            LabelExtensions.Term("Title", "body", line, Align.MiddleLeft, 82, 0, 390, 50, Align.MiddleLeft).Show(term);
            var value = LabelExtensions.Term("Value", "body", line, Align.MiddleRight, -220, 0, 420, 50, Align.MiddleRight);
            var earned = LabelExtensions.Term("Earned", "heading", line, Align.MiddleRight, -24, 0, 170, 56, Align.MiddleRight);
            // An invisible area over the earned points. The label spans 24 to 194 from the right
            // edge, so a width of 200 covers it fully. It is created last in order to lie above
            // the labels.
            var place = At(Shape.New<RectTransform>("Explain", "", line), Align.MiddleRight, 0, 0, 200, 76);
            place.Tap(() => onEarnedTap(place.SceneObject));
            return (value, earned, line);
        }
    }

    private void ShowPoints()
    {
        var points = _breakdown;
        // The four gains get the same treatment: a plus form of the text, and a muted color for 0
        // so that rows with a real gain stand out.
        foreach (var (label, amount) in ((Localize, int)[])[
            (KillPointsPointsEarned, points.killPointsEarned), (HighscorePointsEarned, points.highscorePointsEarned), (ObjectivesPointsEarned, points.objectivesPointsEarned),
            (ScorePointsEarned, points.scorePointsEarned)])
        {
            KalnLocalization.LegendaryEvent.Tooltip_ScorePoints(label, amount, addition: true);
            label.Label.Color = Theme.Color(amount == 0 ? "muted" : "gold");
        }
        KalnLocalization.LegendaryEvent.Tooltip_Number_Killscore(KillPointsEarned, points.newKillPoints, addition: false);
        KalnLocalization.LegendaryEvent.Tooltip_Number_Killscore(HighscorePoints, points.currentHighscorePoints, addition: false);
        NewHighscore.SetActive(points.GetHasNewHighscore());
        // The check and the remaining points exclude each other. The text below is set in both
        // cases, but is hidden once everything has been earned.
        RemainingPointsAllScorePointsEarned.SetActive(points.hasEarnedAllScorePoints);
        RemainingPointsScorePointText.SceneObject.SetActive(!points.hasEarnedAllScorePoints);
        KalnLocalization.LegendaryEvent.Tooltip_ScorePoints(RemainingPointsScorePointText, points.remainingScorePoints, addition: false);
        // Both bars need the same maximum, or their lengths couldn't be compared.
        KillPointsProgressBar.Init(points.maxKillPoints, hideText: true);
        KillPointsEarnedProgressBar.Init(points.maxKillPoints);
        // Both bars start at the former kill points. With 40 before, a total of 55 and a maximum
        // of 100, they begin at 40, and the animation later uncovers a strip from 40 to 55.
        KillPointsProgressBar.ImmediatelySetValue(points.currentKillPoints);
        KillPointsEarnedProgressBar.ImmediatelySetValue(points.currentKillPoints);
        // Writes the starting text in the same form that the animation uses afterwards.
        SayKills(points.currentKillPoints);
    }

    private void ShowWave(WaveState wave)
    {
        var element = WidgetPool.GetTrackedInstance(this, GuiId, LegendaryEventWaveProgressHudWidgetTemplate, WavesProgressHudElementContainer);
        var (points, most) = (wave.GetCurrentPoints(), wave.GetTotalEnemyPoints());
        // The order matters. A defeated wave is cleared whatever its points. One that is neither
        // defeated nor ongoing is still shown as open if it has brought points, say 5 of 20, and
        // as upcoming with 0.
        if (wave.IsDefeated()) element.ShowClearedWave(points, most);
        else if (wave.IsOngoing() || points > 0) element.ShowOpenWave(points, most);
        else element.ShowUpcomingWave(points, most);
        // The index counts from 0, so the first wave is shown as 1.
        element.TurnCounterText.Text = $"{wave.Index + 1}";
        // Set on each use, because a pooled element could otherwise keep the callback for another
        // wave.
        element.OnTappedCallback = anchor => TooltipManager.ShowWaveInfo(anchor, ArrowPosition.Down, wave);
    }

    /// <summary>
    /// Replaces an open tooltip, so that tapping one row after another always shows the latest
    /// explanation.
    /// </summary>
    private void Explain(SceneObject anchor, DynamicTooltipDefinition rows) => TooltipManager.ShowDynamicTooltip(anchor, ArrowPosition.Down, rows, replaceExistingTooltip: true);
}
