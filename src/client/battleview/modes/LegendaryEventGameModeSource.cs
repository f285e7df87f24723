/*
 * Runs a battle against waves of enemies on one lane of a legendary event and creates the HUD that
 * goes with it. InitInternal builds the wave query, and the HUD must be set up after that. Enemies
 * that die in a wave are added to this query, and the live score, the tooltips and the details
 * popup are computed from it on demand. Victories, defeats and surrenders of a running match meet
 * in Finish, which reports to the event's progression and returns the action that shows the end
 * screen.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public sealed partial class BattleMenus
{
    /// <summary>
    /// Built on first access and then kept, so that showing, hiding and disposing all reach the
    /// same menu object.
    /// </summary>
    public IMenu<LegendaryEventBattleIngameHud> legendaryEventBattleIngameHud => field ??= new Menu<LegendaryEventBattleIngameHud>(hud => hud.Init(menus));
}

/// <summary>A battle of a legendary event. Waves come in certain turns, and each killed enemy gives a point, even if the battle is lost.</summary>
public sealed class LegendaryEventGameModeSource(GameModeServices services, ILegendaryEventEncounterModel legendaryEventEncounterModel) : AGameModeSource(services), IGameModeHud
{
    /// <summary>The line-up of the campaign, which is proposed for a lane without one.</summary>
    private const string UsualLineup = "5";

    /// <param name="CurrentScore">The score of this battle.</param>
    public readonly record struct LegendaryEventScoreData(int CurrentScore, int CurrentHighScore, int MaxHighScore);

    /// <summary>
    /// Belongs to the lane of the encounter that was passed to the constructor. NextBattle and
    /// PreviousBattle replace only _encounter, so the unlocked units stay those of that lane.
    /// </summary>
    private readonly ObjectivesBattleQuery _battleQuery = CreateQuery(services.Player, legendaryEventEncounterModel.LaneIndex);
    /// <summary>
    /// The current encounter. Read this field and not the constructor's parameter, which still
    /// holds the first encounter after a change of battle.
    /// </summary>
    private ILegendaryEventEncounterModel _encounter = legendaryEventEncounterModel;
    /// <summary>
    /// Null until InitInternal has run. It collects the dead enemies, and scores are calculated
    /// from it.
    /// </summary>
    private WavesBattleQuery _wavesBattleQuery = null!;
    private IBattleStatisticQuery _battleStatisticQuery = null!;
    private IMatchState _state = null!;
    private MatchView _matchView = null!;
    private IStateMachineActions _stateMachineActions = null!;
    private List<WaveConfigDto> _waves = null!;

    private ILegendaryEventProgression Progression => Player.LegendaryEventProgression;
    private IMenu<LegendaryEventBattleIngameHud> HudMenu => BattleMenus.legendaryEventBattleIngameHud;
    /// <summary>
    /// For places where the HUD has to exist: if there were none, the caller would fail with a null
    /// reference. CloseHud, Dispose and MakeRoom go through HudMenu instead.
    /// </summary>
    private LegendaryEventBattleIngameHud Hud => HudMenu.Get()!;

    public override string Name => "LegendaryEvent";
    protected override LiveEventId? VisibleEvent => Progression.GetCurrentLiveEventId();
    public override GameMode BattleGameMode => GameMode.LegendaryEvent;
    public override GameModeOptions Options
    {
        get
        {
            // The inherited options object is changed in place, not copied.
            var options = OptionsOfPaidTurns;
            (options.IsPaidWhenLoaded, options.SurrenderWarning) = (true, "UI/PauseMenu_PointsStay");
            return options;
        }
    }

    public override float? DelayAfterSpawningUnitsOfTurn => 0.3f;
    public override bool ShouldRecordSimulationRequests => false;
    /// <summary>
    /// A new attempt is ruled out both here and in the next member. Accordingly, Finish gives the
    /// end screen only the way back to the meta game and no retry action.
    /// </summary>
    public override bool IsRetryFromPauseMenuEnabled => false;
    public override bool CanRetryConsideringCostsAndOtherRequirements() => false;
    public override string GetBoardId() => _encounter.GetBattleConfig().boardId;
    public override ReplayMetaData GetReplayMetaData() => new() { Mode = BattleGameMode, Data = $"alliance: {_encounter.LaneIndex}, battleNr: {_encounter.BattleNr}" };
    /// <summary>
    /// If there is no next encounter, the current one stays, so the field doesn't become null at
    /// the end of the lane. PreviousBattle does the same at the start.
    /// </summary>
    public override void NextBattle() => _encounter = Progression.GetNextEncounter(_encounter) ?? _encounter;
    public override void PreviousBattle() => _encounter = Progression.GetPreviousEncounter(_encounter) ?? _encounter;

    // The units
    public override List<string> GetUnlockedUnits() => [.. _battleQuery.PlayerUnlockedHeroes.Keys];
    public override int AmountOfUnlockedUnits => _battleQuery.PlayerUnlockedHeroes.Count;
    public string[] GetAllEligibleUnits() => [.. _encounter.GetUnitIdsOfHeroesAllowedForEncounter()];

    /// <summary>
    /// The parameter serves as the number of units to propose, not as the position of a line-up. It
    /// matters only while this lane has no saved line-up; after that the minimum for starting a
    /// battle is enough, so a deliberately small line-up isn't filled up.
    /// </summary>
    public override string[] GetBattleLineup(int lineupIndex)
    {
        var last = Units.GetBattleLineup(Progression.GetLineupKey(_encounter.LaneIndex)) ?? [];
        // An empty line-up counts like a missing one, so both lead to the campaign's line-up. Its
        // units still have to pass the filter for eligible units below.
        var saved = last.Length > 0 ? last : Units.GetBattleLineup(UsualLineup) ?? [];
        var eligible = GetAllEligibleUnits();
        // If a unit appears twice, its later place counts.
        var lineup = saved.Where(eligible.Contains).Reverse().Distinct().Reverse().ToList();
        // If the player has no line-up for this lane yet, the strongest units are proposed.
        var least = last.Length > 0 ? MinUnitsNeededToStartBattle : lineupIndex;
        // With 5 units wanted and 3 left after filtering, the 2 strongest other eligible units are
        // added. If the line-up is already long enough, the count is zero or negative and Take
        // adds nothing; the line-up is not shortened.
        return [.. lineup, .. eligible.Except(lineup).OrderByDescending(Units.GetPowerForUnit).Take(least - lineup.Count)];
    }

    protected override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptionsInternal() => new()
    {
        legendaryEvent = new()
        {
            AllowedUnitIds = Progression.GetUnitIdsOfHeroesAllowedOnLane(_encounter.LaneIndex), UnitsOfWrongFaction = Progression.GetUnitIdsOfHeroesNotAllowedOnLane(_encounter.LaneIndex),
            BattleObjectives = Progression.GetObjectivesForBattle(_encounter.LaneIndex, _encounter.BattleNr)
                .ConvertAll(it => new GameModeSpecificUnitDeploymentHudOptions.BattleObjectiveInfo(it.Objective, it.IsCompleted)),
        },
    };

    /// <summary>
    /// Static because a field initializer calls it, and instance members such as Player can't be
    /// used there.
    /// </summary>
    private static ObjectivesBattleQuery CreateQuery(UserProgression player, int laneIndex) =>
        new(player.LegendaryEventProgression.GetUnitIdsOfHeroesAllowedOnLane(laneIndex).ConvertAll(player.UnitProgression.GetUnit), null, player.UnitProgression);

    // The course of the battle

    protected override BattleConfiguration LoadBattleInternal(bool isRestart = false) => CreateBuilder().GetLegendaryEventConfig(_encounter.GetBattleConfig(), GetEnvironmentAbilities(), null);
    protected override void SendLoadBattleGameEventInternal(Action<IStartBattleResult> onFinish) =>
        Progression.LoadBattle(_encounter.LaneIndex, _encounter.TierIndex, _encounter.BattleNr, onFinish);
    /// <summary>
    /// Battle has to be set before this is called. The line-up index and the machine of war are not
    /// passed on.
    /// </summary>
    protected override void SendStartBattleGameEvent(List<string> unitIds, int lineupIndex, string? machineOfWarUnitId) =>
        Progression.StartLegendaryEventBattle(Battle!, unitIds, _encounter.LaneIndex, _encounter.TierIndex, _encounter.BattleNr);

    protected override void InitInternal(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery, KalnMainView mainView)
    {
        (_state, _matchView, _battleStatisticQuery) = (state, matchView, battleStatisticQuery);
        // Waves without an army get an empty list, so that later code needn't check for null. The
        // order of the configuration is kept, because waves are addressed by their index.
        _waves = _encounter.GetBattleConfig().waves.ConvertAll(wave => new WaveConfigDto { round = wave.round, enemies = new() { [""] = wave.army ?? [] } });
        _wavesBattleQuery = new(state, _waves, runner.BattleQuery);
        // Only objectives that are still open are passed on, so one that was completed in an
        // earlier battle doesn't restrain this one.
        ObjectivesBattleQuery.Restrain(runner, [.. _encounter.GetObjectives().Where(it => !it.IsCompleted).Select(it => it.Objective)]);
    }

    private LegendaryEventScoreData GetScore(WavesBattleState waves, bool isCheat = false)
    {
        // A cheat gets the maximum in all three values: with a maximum of 40 the result is 40, 40,
        // 40, whatever was killed. Otherwise the points come from the given state of the waves.
        var most = _encounter.GetMaxPossibleHighScore();
        return isCheat ? new(most, most, most) : new(_encounter.GetKillPointsForState(waves), _encounter.GetCurrentHighScore(), most);
    }

    private LegendaryEventScoreData GetLiveScore() => GetScore(_wavesBattleQuery.GetWavesBattleState());

    /// <summary>The objectives, including those that were reached in this battle.</summary>
    private List<LegendaryEventObjective> GetUpdatedObjectives()
    {
        // The outcome is taken from the statistics at the time of the call, so the details popup
        // can use this during the battle as well as Finish after a victory. New objects are
        // created, and those of the encounter keep their flags.
        var outcome = _battleQuery.GetBattleOutcome(_battleStatisticQuery);
        return _encounter.GetObjectives().ConvertAll(it => new LegendaryEventObjective
        {
            IsCompleted = it.IsCompleted, Objective = it.Objective, WasJustCompleted = ObjectivesBattleQuery.IsBattleObjectiveReached(it.Objective, outcome),
        });
    }

    // The display

    public float CoveredShare => WavesProgressHud.CoveredShareWithScore;
    public float HeightInWide => WavesProgressHud.HeightWithScore;

    public override void SetupHud(IStateMachineActions stateMachineActions)
    {
        // Stored first because the callback for a click on a wave reads this field.
        _stateMachineActions = stateMachineActions;
        var score = GetLiveScore();
        // Both callbacks query the waves when they are called, not now. So a click spotlights only
        // units that aren't marked as dead by then, and the tooltip shows the current state.
        Hud.Show(
            _waves.ConvertAll(wave => wave.round), (_, wave) => _stateMachineActions.SpotlightUnits(_wavesBattleQuery.GetUnitsInWaveNotMarkedAsDeadYet(wave)),
            (anchor, wave) => Services.Menus!.TooltipManager.ShowWaveInfo(anchor, ArrowPosition.Up, GetUiWaves(_wavesBattleQuery.GetWavesBattleState())[wave]), ShowDetails);
        Hud.Show(score.CurrentHighScore, score.MaxHighScore);
        BattleMenus.kalnGameHud.Get()!.SetupGameModeHud(this);
    }

    public override void CloseHud()
    {
        HudMenu.Hide();
        // Takes back the registration from SetupHud, so that the general HUD doesn't keep a
        // reference to this source.
        BattleMenus.kalnGameHud.Try(hud => hud.SetupGameModeHud(null));
    }

    public override void Dispose()
    {
        base.Dispose();
        // CloseHud only hides the HUD; its disposal happens here.
        HudMenu.Try(hud => hud.Dispose());
    }

    public void HandleStartTurn(bool isHuman, int turns) => Hud.HandleStartTurn(isHuman, turns, _state, BattleMenus);
    /// <summary>
    /// The callback is handed to the HUD, so this source doesn't continue the spawning itself.
    /// </summary>
    public void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback) => Hud.HandleStartSpawning(continueCallback);
    public void HandleDyingUnit(EntityId unitId) { }

    public void HandleDeadUnit(EntityId unitId)
    {
        // Only enemies that belong to a wave count. The player's own losses, and enemies for which
        // no wave is found, change neither the score nor the HUD.
        if (_wavesBattleQuery.GetTeamIdOfDeadUnit(unitId) != TeamId.Team2_DefaultEnemy || _wavesBattleQuery.GetWaveIndexOfUnit(unitId) == null) return;
        // Has to come before the two updates of the HUD, because they read the query. In another
        // order the display would lag one kill behind.
        _wavesBattleQuery.AddDeadUnit(unitId);
        Hud.HandleDeadUnit(unitId, _wavesBattleQuery, _waves);
        Hud.UpdateCurrentScore(GetLiveScore().CurrentScore);
    }

    public void MakeRoom(bool isNeeded) => HudMenu.Try(hud => hud.MakeRoom(isNeeded));

    private List<WaveState> GetUiWaves(WavesBattleState waves) => WavesBattleQuery.GetUiWaveState(_encounter.GetBattleConfig(), Units, waves.Waves);

    private void ShowDetails()
    {
        var score = GetLiveScore();
        ViewCommandExecutor.ShowDetailedLegendaryEventWaveInfoPopup(
            _encounter.BattleNr, _matchView.AmountOfTurnsStartedByCurrentPlayer, score.CurrentScore, score.CurrentHighScore, _encounter, _wavesBattleQuery, GetUpdatedObjectives());
    }

    // The end of the battle

    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle) => Finish(playerEndReason, battle);

    /// <summary>Reports a surrender. The enemies that were killed until then count.</summary>
    public override Action HandleBattleSurrender(FinishedBattle battle)
    {
        // The cheat flag is cleared because GetScore would otherwise award the maximum for giving
        // up.
        if (battle.State.IsMatchRunning()) return Finish(BattleEndReason.Surrender, battle with { LootMultiplier = 0, IsCheat = false });
        // The match isn't running, so no score is reported; the battle is aborted, and the player
        // returns without an end screen.
        Player.BattleReconciliationProgression.AbortCurrentBattle();
        return battle.View.EndBattleAndGoToMeta;
    }

    /// <summary>
    /// Everything is reported before the method returns. The returned action only displays, since
    /// it isn't called if the player closes the game.
    /// </summary>
    private Action Finish(BattleEndReason reason, FinishedBattle battle)
    {
        var isWon = reason == BattleEndReason.PlayerWon;
        var waves = _wavesBattleQuery.GetFinalState(isCheatedVictory: isWon && battle.IsCheat);
        UpdateHeroDetailsFromWavesBattleState(waves);
        var results = Describe(battle, calculateXp: true, isAgainstWaves: true);
        // Objectives are checked against this battle only after a victory. Otherwise the
        // encounter's own list is used as it is.
        var objectives = isWon ? GetUpdatedObjectives() : _encounter.GetObjectives();
        // Besides a surrender, running out of rounds and the loss of everyone also count as a
        // retreat.
        var outcome = reason switch { BattleEndReason.PlayerWon => BattleOutcome.Win, BattleEndReason.EnemyWon => BattleOutcome.Fail, _ => BattleOutcome.Retreat };
        var breakdown = Progression.CompleteLocation(
            results.End, _encounter, outcome, GetScore(waves, battle.IsCheat).CurrentScore, [.. objectives.Where(it => it.WasJustCompleted).Select(it => it.Objective)], _encounter.LaneIndex,
            _encounter.TierIndex, _encounter.BattleNr, waves);
        // The battle is reported, so it is no longer held as the current one.
        Battle = null;
        results.ShowXpAfter(Units);
        return () => BattleMenus.ShowLegendaryEventBattleEnd(
            reason, GetUiWaves(waves), breakdown, results.Units.Heroes, objectives, battle.View.EndBattleAndGoToMeta, results.Modifiers);
    }
}
