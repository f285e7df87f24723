using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Battles that the computer plays against itself, to find errors. After each battle the next one starts. An error also ends the battle, after a report to the developers.</summary>
/// <param name="secondsAfterError">The time to read the error before the next battle begins.</param>
public abstract class ATestGameModeSource(
    IUnitProgression unitProgression, Behaviour routineStarter, GameConfigDto gameConfig, IKalnLogger logger, IBattleDataReporter reporter, float secondsAfterError)
    : APlainGameModeSource, KalnLoggerErrorListener
{
    /// <summary>The times of the last reports in milliseconds, by source and message.</summary>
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

    /// <summary>The time in which the same error isn't reported again.</summary>
    protected abstract TimeSpan DuplicateReportDelay { get; }
    /// <summary>The time of this source's last report in milliseconds; null without one.</summary>
    protected long? LastReport => _lastReports.Where(report => report.Key.Item1 == Name).Max(report => (long?)report.Value);
    protected abstract string ReportName { get; }

    /// <summary>The name of the test, which helps to reproduce an error.</summary>
    protected virtual string TestName => Name;

    /// <summary>The next battle; null if none can be built, which is logged.</summary>
    protected abstract BattleConfiguration? BuildBattle();
    protected abstract void StartNextBattle();

    /// <summary>Checks the battle after its end.</summary>
    protected virtual void ValidateBattle() { }

    /// <param name="now">The present time in milliseconds.</param>
    /// <returns>False for errors that need no report.</returns>
    protected virtual bool ShouldReport(Exception? error, long now) => true;
    protected abstract void LogSkippedReport(string reason, Exception error);

    public override BattleConfiguration? LoadBattle(bool isRestart = false)
    {
        // Earlier errors may have come from the previous battle.
        logger.AddErrorListener(this);
        var battle = BuildBattle();
        if (battle != null) return battle;
        // Without a battle there will be no later moment to report these errors. The list is copied, because a report may add new ones.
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

    /// <summary>Only the first error counts, because the others follow from it.</summary>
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

    /// <summary>Called when the battle has been destroyed.</summary>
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

    /// <summary>Returns a tag for errors that are only warnings.</summary>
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
