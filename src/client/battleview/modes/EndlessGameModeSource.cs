#nullable disable annotations // there is a battle only between its start and its end
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Battles that the computer plays against itself, to find faults. The end of each begins the next; so does an error, once the battle has been put aside
/// for whoever mends it.
/// </summary>
public sealed class EndlessGameModeSource(
    IEndlessBattleConfig endlessConfig, Action<IEndlessBattleConfig> startNextBattle, IUnitProgression unitProgression, Behaviour routineStarter, GameConfigDto gameConfig,
    KalnUniverse universe, IKalnLogger logger, IBattleDataReporter reporter) : APlainGameModeSource, KalnLoggerErrorListener
{
    private const int MaxRounds = 30;

    /// <summary>The same error is not worth another recording before that.</summary>
    private const long DUPLICATE_REPORT_DELAY_MILLIS = 10 * 60 * 1000;
    private static readonly Dictionary<string, long> _lastReports = [];

    private BattleConfiguration _battle;
    private KalnMainView _mainView;
    private EndlessGameModeTester _tester;
    private Routine _startupErrorRoutine;
    private KalnCrashReportError _startupError;
    private bool _reportedError, _startedAutoBattle, _startedNextAutoBattle;

    public IBattleDataReporter AutomaticBattleReporter => reporter;
    public override GameModeOptions Options { get; } = new() { NeverDimOrLockDisplay = true };
    public override string Name => "ManualEndless";
    public override bool ShouldRecordSimulationRequests => true;
    public override int MinUnitsNeededToStartBattle => gameConfig.globalValues.minUnitsNeededForBattle;
    public override int MaxUnitsPossibleToStartBattle => gameConfig.globalValues.maxUnitsPossibleForBattle;

    public override BattleConfiguration LoadBattle(bool isRestart = false)
    {
        // Not earlier: until now errors may have been those of the battle before.
        logger.AddErrorListener(this);
        BattleConfigBuilder builder = new(unitProgression, new(gameConfig, universe.GetTileConfigurations()), logger, universe.GetBoard);
        _battle = builder.GetHotseatConfig(endlessConfig.GenerateSandboxBattleConfig());
        _battle.DisableTimeouts = endlessConfig.DisableTimeouts;
        var conditions = _battle.Victory.VictoryConditions;
        if (!conditions.ContainsKey(VictoryConditionType.MainPlayerRoundLimitation)) conditions.Insert(0, VictoryConditionType.MainPlayerRoundLimitation, (AmountNeeded)MaxRounds);
        return _battle;
    }

    public override void StartBattle()
    {
        logger.AddErrorListener(this);
        reporter.BeginReport(_battle.Id ?? "", typeof(EndlessGameModeSource).Assembly.GetName().Version?.ToString() ?? "");
    }

    public override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery,
        KalnMainView mainView) => (_mainView, _tester) = (mainView, new(runner, state, routineStarter));

    public override void HandleStartMatch(ContinueStartMatchDelegate continueMatchStart)
    {
        _startedAutoBattle = true;
        if (_startupError == null) continueMatchStart();
        else _startupErrorRoutine = routineStarter.Run(GoOnAfterStartupError());
    }

    public override void HandleTurnStarted() => _tester.HandleTurnStarted();
    public override bool PreventAIControl(PlayerId playerId) => _tester?.IsTesting == true;
    public override bool PreventHumanControl(PlayerId playerId) => _tester?.IsTesting == true;

    public override void HandleFinishBattle(
        BattleEndReason playerEndReason, IMatchState state, IBattleStatisticQuery battleStatisticQuery, List<BattleEndHealthDto> heroHealth,
        List<BattleEndHealthDto> enemyHealth, OrderedDictionary<string, List<int>> abilitiesPerUnit, int lootMultiplier, string serializedReplay,
        IStartTutorialManager startTutorialManager, bool isCheat, IBattleEndMainViewActions mainViewActions)
    {
        reporter.FinishReport();
        StartNextAutoBattle();
    }

    public override HandleBattleExceptionResult HandleBattleException(Exception e)
    {
        if (_reportedError) return HandleBattleExceptionResult.Handled;
        _reportedError = true;
        logger.Log($"Battle Exception: {e}", LogTopic.BattleLogic, LogLevel.Error);
        SaveReplayForError(e);
        StartNextAutoBattle();
        return HandleBattleExceptionResult.Handled;
    }

    /// <summary>Only the first error counts: others follow from it.</summary>
    public void HandleKalnLoggerError(KalnCrashReportError error)
    {
        if (_reportedError || _startupError != null) return;
        if (!_startedAutoBattle)
        {
            _startupError = error;
            return;
        }
        _reportedError = true;
        SaveReplayForError(error);
        StartNextAutoBattle();
    }

    public override IUnitModel GetUnitModel(string unitId, bool isPvpEnemyUnit, bool isForUnitView = false) =>
        unitProgression.IsNpcConfig(unitId) || unitProgression.IsSummon(unitId)
            ? unitProgression.GetUnitOfAnyKind(unitId)
            : new HotseatUnitModel(UnitNamingConventions.GetUnitIdWithoutLevel(unitId), unitProgression, UnitRarity.Rare);


    /// <summary>The battle is gone.</summary>
    public override void Dispose()
    {
        logger.RemoveErrorListener(this);
        _tester?.Stop();
        routineStarter.Stop(_startupErrorRoutine);
        (_mainView, _tester) = (null, null);
    }

    private IEnumerator GoOnAfterStartupError()
    {
        yield return new WaitSeconds(1);
        _reportedError = true;
        SaveReplayForError(_startupError);
        StartNextAutoBattle();
    }

    private void SaveReplayForError(Exception error)
    {
        var now = Environment.TickCount64;
        if (_lastReports.TryGetValue(error.Message, out var last) && now - last < DUPLICATE_REPORT_DELAY_MILLIS)
        {
            logger.Log("Endless: Skipping error report (duplicate error within a sort time)", LogTopic.Tools, LogLevel.Warning, StackDict.New("message", error.Message));
            return;
        }
        _lastReports[error.Message] = now;
        try
        {
            ReplayFiles.SaveAutoBattleReplay(_mainView?.GetRecordedReplay(), error.ToString());
        }
        catch (Exception e)
        {
            logger.Log("Sandbox SaveReplayForError", LogTopic.Tools, LogLevel.Error, StackDict.New("exception", e.ToString()));
        }
    }

    private void StartNextAutoBattle()
    {
        if (!_startedAutoBattle || _startedNextAutoBattle) return;
        _startedNextAutoBattle = true;
        logger.RemoveErrorListener(this);
        startNextBattle(endlessConfig);
    }
}

/// <summary>Asks at every turn what a player who taps around would ask. Nobody acts meanwhile.</summary>
public sealed class EndlessGameModeTester(KalnRunner runner, IMatchState state, Behaviour routineStarter)
{
    private readonly KalnBattle.IntBasedMersenneTwister _random = new(unchecked((int)DateTime.Now.Ticks), recordStacktrace: false);
    private Routine _test;
    private bool _hasTested;

    public bool IsTesting { get; private set; }

    public void HandleTurnStarted()
    {
        if (!IsTesting) _test = routineStarter.Run(Test());
    }

    public void Stop() => routineStarter.Stop(_test);

    private IEnumerator Test()
    {
        IsTesting = true;
        yield return _hasTested ? null : new WaitSeconds(1);
        _hasTested = true;
        yield return null;
        // After a failure nobody acts any more: the next battle is on its way.
        if (!Try(TestDamagePrediction, "TestDamagePrediction")) yield break;
        yield return null;
        if (!Try(TestMovementSuggestion, "TextMovementSuggestion")) yield break;
        yield return null;
        IsTesting = false;
    }

    private bool Try(Action test, string name)
    {
        try
        {
            if (state.IsInitialized()) test();
            return true;
        }
        catch (Exception e)
        {
            KalnViewLogger.Log(
                $"Exception during EndlessGameModeTester.{name}:{e.Message}", LogTopic.EndlessBattleTester, LogLevel.Error,
                StackDict.New("turnNumber", state.GetMatchTurn().GetAmountOfTurnsEnded(0), "StackTrace", e.StackTrace));
            return false;
        }
    }

    private void TestDamagePrediction()
    {
        if (DrawUnit() is { } unit && DrawAbility(unit) is { } ability) runner.BattleQuery.GetValidTargets(unit, unit.GetUnitPosition(state), ability);
    }

    private void TestMovementSuggestion()
    {
        var enemies = state.GetAllEnemyUnitsOfPlayer(state.GetCurrentPlayerEntityId(), onlyHeroes: false);
        if (enemies.Count > 0 && DrawUnit() is { } unit && unit.GetTiles(state).Count == 1 && DrawAbility(unit) is { } ability)
            runner.BattleQuery.GetBestTileToAttackFrom(unit, _random.NextElement(enemies), ability);
    }

    private IEntity DrawUnit() => state.GetAllOriginalUnitsOfPlayer(state.GetCurrentPlayerEntityId(), onlyAlive: true) is { Count: > 0 } units ? _random.NextElement(units) : null;

    private ActiveAbilityType? DrawAbility(IEntity unit) =>
        unit.GetComponent<ActiveAbilityComponent>()?.Abilities is { Count: > 0 } abilities ? _random.NextElement(abilities.ToList()).AbilityName : null;
}
