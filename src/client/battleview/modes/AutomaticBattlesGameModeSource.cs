using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The objects that all battles in a series of automatic battles need.</summary>
/// <param name="RealBattleConfigs">The configurations of battles in events.</param>
public sealed record AutomaticBattleServices(
    UserProgression Player, GameConfigDto GameConfig, KalnUniverse? Universe, Behaviour RoutineStarter, IKalnLogger Logger, IBattleDataReporter Reporter,
    CheatListBattleRunnerConfigsData? RealBattleConfigs);

/// <summary>A battle of a test configuration. After its end it is repeated from its recording, and has to have the same result.</summary>
/// <param name="battleCount">The number of the battle in the series, counted from 1.</param>
/// <param name="configPointerOffset">The position in the mode's battles at which the series begins.</param>
/// <param name="handleOnBattleEnd">Starts the next battle. It gets all configurations and the number of battles.</param>
public sealed class AutomaticBattlesGameModeSource(
    AutomaticTestingConfigDto config, AutomaticTestingConfigDto[] allConfigs, int battleCount, int configPointerOffset, Action<AutomaticTestingConfigDto[], int> handleOnBattleEnd,
    AutomaticBattleServices services)
    : ATestGameModeSource(services.Player.UnitProgression, services.RoutineStarter, services.GameConfig, services.Logger, services.Reporter, secondsAfterError: 5)
{
    private const int MaxAiSteps = 1000, SlowRate = 5;
    private static readonly TimeSpan _multipleReportDelay = TimeSpan.FromMinutes(5), _duplicateReportDelay = TimeSpan.FromHours(1);

    private int _battleCount = Math.Max(1, battleCount);
    private int? _usualRate;

    /// <summary>Whether the battle runs like on a device that is too slow.</summary>
    public bool IsSlow { private get; init; }

    public override string Name => "AutomaticEndless";
    public override GameMode BattleGameMode => config.battle!.gameMode!.GetGameMode();
    protected override string ReportName => config.name ?? "";
    protected override string TestName => ReportName;
    protected override TimeSpan DuplicateReportDelay => _duplicateReportDelay;

    public override void NextBattle() => _battleCount++;
    public override void PreviousBattle() => _battleCount = Math.Max(1, _battleCount - 1);

    public override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery,
        KalnMainView mainView)
    {
        base.Init(runner, state, matchView, battleStatisticQuery, visualBattleQuery, mainView);
        if (!IsSlow) return;
        _usualRate ??= RenderSettings.TargetRate;
        RenderSettings.TargetRate = SlowRate;
    }

    /// <summary>Restores the usual speed, also when the series is cancelled.</summary>
    public override void Dispose()
    {
        if (_usualRate is { } rate) RenderSettings.TargetRate = rate;
        _usualRate = null;
        base.Dispose();
    }

    protected override BattleConfiguration? BuildBattle()
    {
        KalnBattle.IntBasedMersenneTwister random = new(Random.Shared.Next(), recordStacktrace: false);
        AutomaticTestingBattleConfigFactory factory = new(
            services.Player.UnitProgression, services.GameConfig, services.Universe!, services.Universe!, services.Universe!, random, services.Logger!,
            services.Player.campaignProgressions, services.Player.TreasureBeachProgression, services.RealBattleConfigs);
        var pointer = _battleCount + configPointerOffset;
        BattleConfiguration? battle = null;
        try
        {
            battle = factory.Build(config.battle!, pointer);
        }
        catch (ArgumentException e)
        {
            services.Logger.Log("AutomaticBattles: the configuration names what is not there", LogTopic.EndlessBattleTester, LogLevel.Error, StackDict.New("exception", e.Message));
        }
        if (battle == null)
        {
            services.Logger.Log(
                "AutomaticBattles: no valid battle returned by battle config builder", LogTopic.BattleLogic, LogLevel.Error,
                StackDict.New("mode", config.battle!.gameMode, "pointer", pointer));
        }
        return battle;
    }

    /// <summary>Reports only the first errors, because one error often causes others, even in later battles.</summary>
    protected override bool ShouldReport(Exception? error, long now)
    {
        if (error!.Message == "GameEventError") return false;
        if (!(now - LastReport < _multipleReportDelay.TotalMilliseconds)) return true;
        LogSkippedReport("multiple errors", error);
        return false;
    }

    protected override void LogSkippedReport(string reason, Exception error) => services.Logger.Log(
        $"Skipping error report ({reason} within a sort time)", LogTopic.EndlessBattleTester, LogLevel.Warning, StackDict.New("message", error.Message));

    protected override void StartNextBattle() => handleOnBattleEnd(allConfigs, _battleCount);

    protected override void ValidateBattle()
    {
        try
        {
            var result = new ReplayValidator(new NullLogger(), false, null, MaxAiSteps).RunReplay(MainView!.GetRecordedReplay()).Result.BattleResult?.ValidationResult;
            if (result is { IsValid: false }) SaveReplayForError(new InvalidOperationException($"battle was invalid with reason : {result.Reason}"));
        }
        catch (Exception e)
        {
            SaveReplayForError(e);
        }
    }
}
