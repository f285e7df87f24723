using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Battles that the computer plays against itself, to find faults. The end of each begins the next; so does an error, once the battle has been reported to
/// whoever mends it.
/// </summary>
/// <param name="secondsAfterError">To read what is wrong, before the next battle begins.</param>
public abstract class ATestGameModeSource(
    IUnitProgression unitProgression, Behaviour routineStarter, GameConfigDto gameConfig, IKalnLogger logger, IBattleDataReporter reporter, float secondsAfterError)
    : APlainGameModeSource, KalnLoggerErrorListener
{
    /// <summary>By source and message, in milliseconds.</summary>
    private static readonly Dictionary<(string, string), long> _lastReports = [];

    private readonly List<KalnCrashReportError> _startupErrors = [];
    private EndlessGameModeTester? _tester;
    private Routine _nextRoutine = null!;
    private bool _reportedError, _startedAutoBattle, _startedNextAutoBattle;

    protected KalnMainView? MainView { get; private set; }
    public IBattleDataReporter AutomaticBattleReporter => reporter;
    public override GameModeOptions Options { get; } = new() { NeverDimOrLockDisplay = true };
    public override bool ShouldRecordSimulationRequests => true;
    public override int MinUnitsNeededToStartBattle => gameConfig.globalValues.minUnitsNeededForBattle;
    public override int MaxUnitsPossibleToStartBattle => gameConfig.globalValues.maxUnitsPossibleForBattle;
    public override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptions() => new() { supportsMachinesOfWar = true };

    /// <summary>The same error is not worth another report before that.</summary>
    protected abstract TimeSpan DuplicateReportDelay { get; }
    /// <summary>When this source last reported anything, in milliseconds.</summary>
    protected long? LastReport => _lastReports.Where(report => report.Key.Item1 == Name).Max(report => (long?)report.Value);
    protected abstract string ReportName { get; }

    /// <summary>For whoever wants to see an error again.</summary>
    protected virtual string TestName => Name;

    /// <summary>None when none can be built, which is logged.</summary>
    protected abstract BattleConfiguration? BuildBattle();
    protected abstract void StartNextBattle();

    /// <summary>Once it is over.</summary>
    protected virtual void ValidateBattle() { }

    /// <param name="now">In milliseconds.</param>
    /// <returns>False for errors that are not worth a report.</returns>
    protected virtual bool ShouldReport(Exception? error, long now) => true;
    protected abstract void LogSkippedReport(string reason, Exception error);

    public override BattleConfiguration? LoadBattle(bool isRestart = false)
    {
        // Not earlier: until now errors may have been those of the battle before.
        logger.AddErrorListener(this);
        var battle = BuildBattle();
        if (battle != null) return battle;
        // There will be no start after which they could be told, and telling one may bring another.
        foreach (var error in _startupErrors.ToArray()) SaveReplayForError(error);
        return null;
    }

    public override void StartBattle()
    {
        logger.AddErrorListener(this);
        reporter.BeginReport(ReportName, new ActiveBuildSettings().VersionWithVersionCode);
    }

    public override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery,
        KalnMainView mainView) => (MainView, _tester) = (mainView, new(runner, state, routineStarter));

    public override void HandleStartMatch(ContinueStartMatchDelegate continueMatchStart)
    {
        _startedAutoBattle = true;
        if (_startupErrors.Count == 0) continueMatchStart();
        else _nextRoutine = routineStarter.Run(GoOnAfterStartupError());
    }

    public override void HandleTurnStarted() => _tester!.HandleTurnStarted();
    public override bool PreventAIControl(PlayerId playerId) => _tester?.IsTesting == true;
    public override bool PreventHumanControl(PlayerId playerId) => _tester?.IsTesting == true;

    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle)
    {
        reporter.FinishReport();
        ValidateBattle();
        return StartNextAutoBattle;
    }

    public override HandleBattleExceptionResult HandleBattleException(Exception e)
    {
        if (_reportedError) return HandleBattleExceptionResult.Handled;
        _reportedError = true;
        logger.Log($"Battle Exception: {e}", LogTopic.BattleLogic, LogLevel.Error);
        GoOnAfterError(e);
        return HandleBattleExceptionResult.Handled;
    }

    /// <summary>Only the first error counts: others follow from it.</summary>
    public void HandleKalnLoggerError(KalnCrashReportError error)
    {
        if (_reportedError) return;
        if (!_startedAutoBattle)
        {
            _startupErrors.Add(error);
            return;
        }
        if (_startupErrors.Count > 0) return;
        _reportedError = true;
        GoOnAfterError(error);
    }

    public override IUnitModel GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false) =>
        unitProgression.IsNpcConfig(unitId!) || unitProgression.IsSummon(unitId!)
            ? unitProgression.GetUnitOfAnyKind(unitId!)
            : new HotseatUnitModel(UnitNamingConventions.GetUnitIdWithoutLevel(unitId), unitProgression, UnitRarity.Rare);

    /// <summary>The battle is gone.</summary>
    public override void Dispose()
    {
        logger.RemoveErrorListener(this);
        _tester?.Stop();
        routineStarter.Stop(_nextRoutine);
        (MainView, _tester) = (null, null);
    }

    protected void SaveReplayForError(Exception error)
    {
        var now = Environment.TickCount64;
        if (!ShouldReport(error, now)) return;
        if (_lastReports.TryGetValue((Name, error.Message), out var last) && now - last < DuplicateReportDelay.TotalMilliseconds)
        {
            LogSkippedReport("duplicate error", error);
            return;
        }
        _lastReports[(Name, error.Message)] = now;
        try
        {
            var replay = MainView?.GetRecordedReplay();
            var saved = ReplayFiles.SaveAutoBattleReplay(replay, error.ToString());
            ReportingTool.ReportBattleBugWithReplay(saved.Replay ?? ReportingTool.NoReplay, Name, replay?.MetaData?.Mode ?? BattleGameMode, error, TestName, GetAdditionalTagsForError(error), saved.ExtraData ?? error.ToString());
        }
        catch (Exception e)
        {
            logger.Log("Sandbox SaveReplayForError", LogTopic.Tools, LogLevel.Error, StackDict.New("exception", e.ToString()));
        }
    }

    /// <summary>Tells what only warns from what breaks a battle.</summary>
    public static List<string> GetAdditionalTagsForError(Exception error) =>
        [.. ((string[])["effect message executed out of order", "Force added unit view"]).Where(error.Message.Contains).Select(_ => "Warnings")];

    private IEnumerator GoOnAfterStartupError()
    {
        yield return new WaitSeconds(1);
        _reportedError = true;
        GoOnAfterError(_startupErrors[0]);
    }

    private void GoOnAfterError(Exception? error)
    {
        SaveReplayForError(error!);
        if (secondsAfterError > 0) _nextRoutine = routineStarter.Run(StartLater());
        else StartNextAutoBattle();

        IEnumerator StartLater()
        {
            yield return new WaitSeconds(secondsAfterError);
            StartNextAutoBattle();
        }
    }

    private void StartNextAutoBattle()
    {
        if (!_startedAutoBattle || _startedNextAutoBattle) return;
        _startedNextAutoBattle = true;
        logger.RemoveErrorListener(this);
        StartNextBattle();
    }
}
