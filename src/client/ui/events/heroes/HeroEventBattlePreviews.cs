/*
 * Two pop-ups show a battle before it starts: one for a hero's road, one for a legendary event,
 * and the second also serves while its battle runs. Each creates its widgets in Build, and its
 * show methods then empty the pooled lists and fill the widgets from the arguments. What later
 * taps need is kept in fields, so tooltips and the start button work with the battle shown last.
 * Starting is left to the caller's delegate: the hero pop-up checks tokens before it calls, the
 * legendary one reacts to the result it gets back. The small classes at the end draw an
 * objective's line and relabel a damage bar to count kills.
 */
using Engine;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created on first access and kept in the property's backing field, so later reads give the
    /// same menu; the one below works alike.
    /// </summary>
    public IMenu<LinearHeroEventBattlePreviewPopup> linearHeroEventPreview => field ??= Create<LinearHeroEventBattlePreviewPopup>();
    public IMenu<LegendaryEventBattlePreviewPopup> legendaryEventPreview => field ??= Create<LegendaryEventBattlePreviewPopup>();
}

/// <summary>A battle on a hero's road: whether one can win, against whom, for what, and where its points come from.</summary>
public sealed class LinearHeroEventBattlePreviewPopup : ATokenBattlePreviewPopup
{
    /// <param name="EventHeroId">Must fight.</param>
    /// <param name="AllowedFactions">None allows all.</param>
    /// <param name="EligibleUnitIds">Of the player, and the event's hero.</param>
    public readonly record struct LHEDeploymentRestrictions(
        string? EventHeroId, IReadOnlyCollection<string>? AllowedFactions, IReadOnlyCollection<string> EligibleUnitIds, IReadOnlyCollection<string>? IneligibleUnitIds)
    {
        /// <summary>
        /// Adds the event's hero to the eligible ids, preferring the one named in the restrictions
        /// over heroId. Distinct keeps a hero who is already listed from counting twice, which
        /// matters because Show compares this count with the least number needed: [a, b] with hero
        /// b stays at 2, with hero c it becomes 3.
        /// </summary>
        public static LHEDeploymentRestrictions Of(DeploymentRestrictions restrictions, string? heroId) => new(
            heroId, restrictions.AllowedFactions, [.. (restrictions.EligibleUnitIds ?? []).Append(restrictions.EventHeroId ?? heroId).Distinct()!], restrictions.IneligibleUnitIds);
    }

    /// <summary>
    /// Number of special objective tiles, created once in Build. Show fills them by index, so an
    /// objective past the third gets no tile.
    /// </summary>
    private const int Objectives = 3;
    private const float FaceSize = 132, RewardWidth = 150, RewardHeight = 156;

    /// <summary>
    /// This and the other widget fields are null until Build has run, and Show uses them unchecked.
    /// </summary>
    private Fact _places = null!;
    private PowerBalance _balance = null!;
    private WidgetList<EnemyWidget> _enemies = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    private ProgressBarScore _score = null!;
    private Localize _lightningVictory = null!, _stars = null!;
    /// <summary>
    /// Unlike the pooled lists, these tiles stay for the life of the pop-up, so Show has to hide
    /// the ones that it doesn't need.
    /// </summary>
    private readonly List<BattleObjectiveWidget> _special = [];
    private LinearHeroEventRefill _refill = null!;
    private Action? _onPlayClicked;
    /// <summary>
    /// Read by the tile tooltips at the moment of the tap, so Show must replace it for each battle.
    /// </summary>
    private LinearHeroEventScoreConfig _scoreConfig = null!;
    private LHEDeploymentRestrictions _restrictions;
    private TextLabel _left = null!;

    protected override IAbstractStaminaProgression Tokens => Player.LinearHeroEventProgression.GetBattleTokenProgression();
    protected override ATokenWidgetVisuals CreateTokenVisuals() => new LinearHeroEventTokenWidgetVisuals();
    protected override bool IsEventOver => !Player.LinearHeroEventProgression.IsCurrentEventActive();

    /// <param name="playerPower">Of as many heroes as may come.</param>
    /// <param name="encounterIndex">In its tier, from 0.</param>
    public void Show(
        List<IUnitModel> enemies, List<PossibleReward> possibleRewards, LinearHeroEventScoreConfig scoreConfig, List<BattleObjective>? battleObjectives, int maxScore, int scoreLeft,
        int difficultyIndex, int enemyUnitsAccumulatedPower, int playerPower, int maxAmountOfUnitsToBring, Rarity rarity, int encounterIndex, LHEDeploymentRestrictions deploymentRestrictions, Action onPlayClicked,
        bool isOnlineOnly)
    {
        (_onPlayClicked, _scoreConfig, _restrictions) = (onPlayClicked, scoreConfig, deploymentRestrictions);
        // Comes before the Add calls below, which only append: without it, enemies and rewards of
        // the last battle would stay beside the new ones.
        ReturnAllTrackedInstancesToPool();
        Head.Say(KalnLocalization.LinearHeroEvent.RarityWithEncounter, rarity, encounterIndex);
        // If any link of the config is missing, the least number becomes 0, and then the count of
        // heroes no longer holds back the start.
        var (heroes, least) = (deploymentRestrictions.EligibleUnitIds.Count, Globals.Get()?.gameConfigData?.gameConfigDto?.globalValues?.minUnitsNeededForBattle ?? 0);
        Heroes.SayHeroes(heroes, least);
        _places.Say(false, "UI/BattlePreviewPopup_Heroes_Fact", ("AMOUNT", maxAmountOfUnitsToBring));
        _balance.Show(playerPower, enemyUnitsAccumulatedPower, difficultyIndex, Menus.Player.UnitProgression);
        foreach (var enemy in enemies) _enemies.Add().Show(enemy, isAlly: false);
        foreach (var reward in possibleRewards.Sum()) _rewards.Add().Show(reward, default);
        // The bar wants points already won, while the caller passes points still open: with a
        // maximum of 100 and 30 left it stands at 70.
        _score.Show(maxScore, maxScore - scoreLeft, maxScore - scoreLeft, animated: false);
        _left.SceneObject.SetActive(scoreLeft > 0);
        _left.Say("UI/LegendaryEvent_BPS_RemainingPoints_WithParameter", ("SCORE", scoreLeft));
        KalnLocalization.Ui.LinearHeroEvent_EventScore_LV(_lightningVictory, scoreConfig.ScoreForLightningVictory);
        KalnLocalization.Ui.LinearHeroEvent_EventScore_Stars(_stars, scoreConfig.ScoreForEachStar);
        // Walks the tiles, not the objectives, so that each tile is either filled or hidden. With
        // two objectives the third tile is hidden; with a null list all three are.
        foreach (var (i, widget) in _special.Index())
            if (battleObjectives?.ElementAtOrDefault(i) is { } objective) widget.Show(objective, isLegendary: false);
            else widget.Hide();
        LiveEvents.Show(GameMode.LinearHeroEvent, true, RelevantLiveEventsWidget.Context.BattleScreen);
        // The last argument covers only the number of heroes: 4 eligible with 5 needed gives
        // false. Tokens are left out here and checked on the tap.
        ShowStart(isThere: true, isOnlineOnly, heroes >= least);
        ShowRefill();
        AnimateShow();
    }

    public override void HandleOnStartBattleTapped(bool success)
    {
        if (!success) return;
        // Asks for the tokens at the tap, since their number may have changed since Show. Nothing
        // is spent here; that is left to what the callback does.
        if (Tokens.CanSpendDefaultAmount()) _onPlayClicked?.Invoke();
        else Tell("UI/LinearHeroEvent_OutOfBattleTokens_Flyout");
    }

    /// <summary>
    /// Uses the restrictions kept by the last Show. Where their factions are null, the tooltip gets
    /// all unlockable factions instead.
    /// </summary>
    public override void HandleOnRemainingUnitsAmountTapped(SceneObject anchor) => ShowRestrictions(TooltipManager, Player.UnitProgression, anchor, _restrictions, ArrowPosition.Down);

    /// <summary>Where all may fight, only the event's hero is special.</summary>
    internal static void ShowRestrictions(ITooltipManager? tooltips, IUnitProgression units, SceneObject anchor, LHEDeploymentRestrictions restrictions, ArrowPosition arrow) =>
        tooltips!.ShowCharacterRestrictionLinearHeroEvent(anchor, units, restrictions.EventHeroId, [.. restrictions.AllowedFactions ?? units.GetIdsOfUnlockableFactions()], arrow);

    /// <summary>
    /// Must run once for each pop-up, before Show: a second run would append three more tiles to
    /// _special.
    /// </summary>
    protected override void Build()
    {
        var facts = BuildHead();
        _places = Fact.Create("flag", "text", facts);
        _places.Explain(KalnLocalization.Tooltips.BattlePreviewPopup_DeployableHeroes);
        _balance = PowerBalance.Create(Body, it => Explain(it, (title, text) => KalnLocalization.Tooltips.BattlePreviewPopup_EnemyPower(title, text)));
        _enemies = new(this, Grid(Section("UI/BattlePreviewPopup_Enemies", Body), FaceSize, 20), FaceSize, FaceSize + 26);
        _rewards = new(this, Grid(Section("UI/BattlePreviewPopup_Rewards", Body), RewardWidth, 18), RewardWidth, RewardHeight);
        var points = Section("UI/LinearHeroEvent_Points", Body).Explain("UI/LinearHeroEvent_Points", TermOf(KalnLocalization.LinearHeroEvent.LinearHeroEvent_BPPBES_InfoTooltip));
        _score = ProgressBarScore.Create<LinearHeroEventProgressBarWithDamageCounterVisuals>(points, Inner);
        _score.Init(TooltipManager);
        _left = Text("", "caption.center", points).In("muted+30");
        // The tooltip lambdas below read _scoreConfig when tapped, not now, when it is still null.
        // Copying its points into locals here would fail.
        var tiles = ObjectiveTiles.Row(points, Inner);
        (_, _lightningVictory, var lightningCheck, _) =
            ObjectiveTiles.Tile("energy", tiles, it => ExplainPoints(it, KalnLocalization.LinearHeroEvent.LinearHeroEvent_BPP_InfoTooltip_LightningVictory, _scoreConfig.ScoreForLightningVictory));
        (_, _stars, var starsCheck, _) = ObjectiveTiles.Tile("star", tiles, it => ExplainPoints(it, KalnLocalization.LinearHeroEvent.LinearHeroEvent_BPP_InfoTooltip_StarRating, _scoreConfig.ScoreForEachStar));
        // These two checks are held only in locals, so nothing in this class can switch them on
        // later; both tiles tell just what can be earned.
        lightningCheck.SetActive(false);
        starsCheck.SetActive(false);
        for (var i = 0; i < Objectives; i++)
        {
            _special.Add(ObjectiveTiles.Special(tiles));
            _special[i].Init(TooltipManager);
        }
        // Gets ShowRefill as its callback, so the token state can be redrawn without going through
        // all of Show again.
        _refill = LinearHeroEventRefill.Create(Body, Menus, ShowRefill);
        BuildStart();
    }

    /// <summary>Only for those who have no token left, in place of who may fight.</summary>
    private void ShowRefill()
    {
        // Asks Tokens afresh on each call, so the same method serves both Show and the refill's
        // callback. The cost is redrawn last, for the same state.
        Heroes.SceneObject.SetActive(Tokens.CanSpendDefaultAmount());
        _refill.Show();
        ShowCost();
    }

    private void Explain(SceneObject anchor, ShowTitleDescriptionCallback write) => TooltipManager.ShowTitleDescription(anchor, ArrowPosition.Up, write);
    /// <summary>
    /// Binds the points to the writer, as the tooltip's callback takes only the label. The caller
    /// reads the number at the tap.
    /// </summary>
    private void ExplainPoints(SceneObject anchor, Action<Localize, int> write, int points) => TooltipManager.ShowDescription(anchor, ArrowPosition.Up, text => write(text, points));
}

/// <summary>A battle of a legendary event, before it and while it goes on: its waves, its objectives, and the points that it still has.</summary>
public sealed class LegendaryEventBattlePreviewPopup : ATokenBattlePreviewPopup
{
    /// <summary>
    /// Returned by the caller's delegate. Only OutOfBattleTokens makes this pop-up do something;
    /// the other two need no answer from it.
    /// </summary>
    public enum OnStartBattlePressedResult { StartBattle = 0, OutOfBattleTokens = 1, NotEnoughUnits = 2 }
    /// <summary>
    /// Decides which widgets Fill leaves visible and whether _encounter may be used.
    /// </summary>
    public enum Usage { BattlePreviewPopup = 0, Ingame = 1 }

    private WidgetList<WavesInfoContainer> _waves = null!;
    private WidgetList<LegendaryEventObjectiveLine> _objectives = null!;
    /// <summary>
    /// Despite its name it shows the encounter's current progress, labelled as kills; the best
    /// score stands in _highScore.
    /// </summary>
    private ProgressBarScore _highScoreProgressBar = null!;
    private Fact _highScore = null!, _remainingScorePoints = null!;
    private TextLabel _whatBringsPoints = null!;
    private Func<OnStartBattlePressedResult>? _onStartBattlePressed;
    /// <summary>
    /// Null during a battle, since ShowInGame has no encounter. Code that reads it must check
    /// _usage or hang on a widget that is hidden then.
    /// </summary>
    private ILegendaryEventEncounterModel _encounter = null!;
    private Usage _usage;

    private ILegendaryEventProgression Event => Player.LegendaryEventProgression;
    protected override IAbstractStaminaProgression? Tokens => Event.GetStaminaProgression();
    protected override LiveEventId? LiveEvent => Event.GetCurrentLiveEventId();
    /// <summary>
    /// Having no current live event counts as over, just as an event that is no longer active.
    /// </summary>
    protected override bool IsEventOver => LiveEvent is not { } id || !Player.LiveEventsProgression.IsLiveEventActiveNow(id);

    /// <param name="onStartBattlePressed">Tells what keeps the battle from starting.</param>
    public void ShowBattlePreviewPopup(ILegendaryEventEncounterModel encounter, List<WaveState> waveStates, Func<OnStartBattlePressedResult> onStartBattlePressed)
    {
        (_usage, _encounter, _onStartBattlePressed) = (Usage.BattlePreviewPopup, encounter, onStartBattlePressed);
        // Relies on _usage being set just before, because Fill chooses the visible widgets by it.
        Fill(encounter.BattleNr, waveStates, encounter.GetObjectives(), encounter.GetCurrentHighScore(), encounter.GetMaxPossibleHighScore());
        var (heroes, least) = (encounter.GetUnitIdsOfHeroesAllowedForEncounter().Count, Event.GetRequiredUnitAmountToPlay());
        Heroes.SayHeroes(heroes, least);
        _remainingScorePoints.Say(false, text => KalnLocalization.LegendaryEvent.RemainingPoints(text, encounter.GetRemainingScorePoints()));
        var (kills, most) = (encounter.GetCurrentProgress(), encounter.GetMaxPossibleHighScore());
        var hasPoints = encounter.GetRemainingScorePoints() > 0;
        // Tells what is still open in each source of points, never below 0. With a maximum of 60,
        // 45 kills, a best of 40, one open objective worth 10 and one completed worth 5, it gives
        // KILLS 15, BEST 20 and OBJECTIVES 10.
        _whatBringsPoints.Say(
            hasPoints ? "UI/LegendaryEvent_WhatBringsPoints" : "UI/LegendaryEvent_NothingBringsPoints", ("KILLS", Math.Max(0, most - kills)), ("BEST", Math.Max(0, most - encounter.GetCurrentHighScore())),
            ("OBJECTIVES", encounter.GetObjectives().Sum(it => it.IsCompleted ? 0 : it.Objective.Score)));
        _highScoreProgressBar.Show(most, kills, kills, animated: false);
        LiveEvents.Show(GameMode.LegendaryEvent, true, RelevantLiveEventsWidget.Context.BattleScreen);
        // Needs both enough heroes and points left to win: 5 heroes of 5 with 0 points remaining
        // still gives false. Tokens are judged later, by the delegate.
        ShowStart(isThere: true, Event.LoadBattleIsOnlineOnly(), heroes >= least && hasPoints);
        AnimateShow();
    }

    /// <summary>
    /// Shows the running battle from plain values. It clears the encounter and the delegate, so
    /// nothing of an earlier preview can be used by a tap.
    /// </summary>
    public void ShowInGame(int battleIndex, int currentScore, int highScore, List<LegendaryEventObjective> objectives, List<WaveState> waveStates)
    {
        (_usage, _encounter, _onStartBattlePressed) = (Usage.Ingame, null!, null!);
        // The two numbers mean something else here: the current score and the best one, where the
        // preview passes the best and the highest possible.
        Fill(battleIndex, waveStates, objectives, currentScore, highScore);
        ShowStart(isThere: false);
        AnimateShow();
    }

    public override void HandleOnStartBattleTapped(bool success)
    {
        // The delegate is called once, and its result says what happened. After ShowInGame it is
        // null, the comparison is false, and the tap does nothing.
        if (success && _onStartBattlePressed?.Invoke() == OnStartBattlePressedResult.OutOfBattleTokens) TellOfTokens();
    }

    public override void HandleOnRemainingUnitsAmountTapped(SceneObject anchor)
    {
        // The check keeps a tap during a battle from reaching the null _encounter.
        if (_usage == Usage.BattlePreviewPopup) ShowLaneRestrictions(TooltipManager, Event, anchor, _encounter.LaneIndex, ArrowPosition.Down);
    }

    /// <summary>Who of the player's heroes may fight in a lane.</summary>
    internal static void ShowLaneRestrictions(ITooltipManager? tooltips, ILegendaryEventProgression progression, SceneObject anchor, int laneIndex, ArrowPosition arrow) => tooltips!.ShowToolTipWithDisallowedFactions(
        anchor, progression.GetUnitIdsOfHeroesAllowedOnLane(laneIndex).ConvertAll(id => new DynamicTooltipUnitGrid.UnitData(id)), progression.GetDisallowedFactionsForLane(laneIndex), arrow);

    protected override void Build()
    {
        var info = Sign("info", "muted+30", BuildHead(), 52);
        // The faction is looked up when the sign is tapped, so the text fits the event of that
        // moment.
        info.Tell(() => TooltipManager.ShowDescription(info.SceneObject, ArrowPosition.Down, text => KalnLocalization.LegendaryEvent.InfoTooltip(text, Event.GetFactionId() ?? "")));
        var facts = Row(Body, 16);
        _highScore = Fact.Create("trophy", "gold", facts, it => TooltipManager.ShowTitleDescription(it, ArrowPosition.Down, KalnLocalization.LegendaryEvent.HighscoreTooltip));
        _remainingScorePoints = Fact.Create("star", "gold", facts, HandleOnRemainingPointsTapped);
        _whatBringsPoints = Text("", "caption", Body);
        _whatBringsPoints.Wrap = true;
        _highScoreProgressBar = ProgressBarScore.Create<LegendaryEventKillsVisuals>(Body, Inner);
        _highScoreProgressBar.Init(TooltipManager);
        _objectives = new(this, Stack(Section("UI/LegendaryEvent_Tooltip_Objectives_Title", Body), 12));
        _waves = new(this, Stack(Body, 12));
        BuildStart();
    }

    /// <summary>
    /// Shared by both show methods. What score and most stand for depends on _usage, and so does
    /// the text that puts them into words.
    /// </summary>
    private void Fill(int battleNr, List<WaveState> waveStates, List<LegendaryEventObjective> objectives, int score, int most)
    {
        ReturnAllTrackedInstancesToPool();
        var isInBattle = _usage == Usage.Ingame;
        Head.Say(KalnLocalization.LegendaryEvent.BattleTitle, battleNr);
        // Sets the state both ways, so that a preview after a battle brings these widgets back.
        // Hiding the remaining points also keeps their tap handler, which needs _encounter, out of
        // reach during a battle.
        foreach (var it in (ReadOnlySpan<SceneObject>)[Heroes.SceneObject, _remainingScorePoints.SceneObject, _whatBringsPoints.SceneObject, _highScoreProgressBar.SceneObject]) it.SetActive(!isInBattle);
        _highScore.Say(false, isInBattle ? "UI/LegendaryEvent_ScoreAndBest" : "UI/LegendaryEvent_BestOf", ("SCORE", Numbers.Write(score)), ("MAX", Numbers.Write(most)));
        foreach (var wave in waveStates) _waves.Add().Show(wave, KalnLocalization.Tooltips.LegendaryEventWaveBreakdown);
        foreach (var objective in objectives) _objectives.Add().Show(objective, isInBattle);
        // Only hides; the preview shows the live events itself after Fill.
        if (isInBattle) LiveEvents.Hide();
    }

    private void HandleOnRemainingPointsTapped(SceneObject anchor)
    {
        // The tooltip gets the points won first, worked out from what remains: 50 at most with 20
        // remaining gives 30.
        var (most, remaining) = (_encounter.GetMaxScorePoints(), _encounter.GetRemainingScorePoints());
        TooltipManager.ShowDynamicTooltip(anchor, ArrowPosition.Down, KalnLocalization.Tooltips.LegendaryEventRemainingScorePoints(most - remaining, most, remaining), replaceExistingTooltip: true);
    }
}

/// <summary>An objective's sign, and beside it what it asks for and brings.</summary>
public sealed class LegendaryEventObjectiveLine : PoolableWidget
{
    private const float SignSize = 72;

    /// <summary>
    /// Holds a single sign, though it is a list, so that the sign is pooled too. Show adds one on
    /// each call, so the former sign must have been returned before a line is shown again.
    /// </summary>
    private WidgetList<LegendaryEventObjectiveWidget> _sign = null!;
    private TextLabel _words = null!;

    public void Show(LegendaryEventObjective objective, bool isInBattle)
    {
        var sign = _sign.Add();
        sign.Init(TooltipManager);
        sign.Setup(objective, isInBattle);
        // Sets the colour on every call, as a reused line may still be muted from a completed
        // objective. The Localize it fetches is the one added in Build.
        KalnLocalization.LegendaryEvent.BattleObjective_Description(_words.In(objective.IsCompleted ? "muted" : "text").Get<Localize>()!, objective.Objective);
    }

    protected override void Build()
    {
        this.AsRow(20);
        _sign = new(this, Row(this), SignSize, SignSize);
        _words = Text("", "body", this).Grow();
        // Show fetches this component without a null check, so it has to be added here.
        _words.SceneObject.Add<Localize>();
    }
}

/// <summary>The kills of all attempts together.</summary>
public sealed class LegendaryEventKillsVisuals : DefaultProgressBarWithDamageCounterVisuals
{
    public override void HandleOnDamageDealtTapped(SceneObject tooltipAnchor) => _tooltipManager?.ShowDescription(tooltipAnchor, ArrowPosition.Down, text => text.Show("UI/LegendaryEvent_KillsOpenNextBattle"));
    /// <summary>
    /// The bar's health values carry kills here, so 45 of 60 reads as kills made and kills
    /// possible. The showFullHealth flag has no effect: both numbers go into the text either way.
    /// </summary>
    public override void UpdateHealthText(Localize label, bool showFullHealth, int currentHealth, int maxHealth) => label.Show("UI/LegendaryEvent_Kills", ("AMOUNT", currentHealth), ("MAX", maxHealth));
}
