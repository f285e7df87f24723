/*
 * Builds a fresh battle from the same developer settings for each round of an endless test run.
 * The base class calls BuildBattle and StartNextBattle, and the latter hands the settings back to
 * the callback that begins the next battle.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Plays one battle after the other between units that a developer has chosen.</summary>
public sealed class EndlessGameModeSource(
    IEndlessBattleConfig endlessConfig, Action<IEndlessBattleConfig> startNextBattle, IUnitProgression? unitProgression, Behaviour routineStarter, GameConfigDto gameConfig,
    KalnUniverse universe, IKalnLogger? logger, IBattleDataReporter reporter)
    : ATestGameModeSource(unitProgression!, routineStarter, gameConfig, logger!, reporter, secondsAfterError: 0)
{
    private const int MaxRounds = 30;
    private static readonly TimeSpan _duplicateReportDelay = TimeSpan.FromMinutes(10);

    private readonly IUnitProgression? _unitProgression = unitProgression;
    private readonly GameConfigDto _gameConfig = gameConfig;
    private readonly IKalnLogger _logger = logger!;
    /// <summary>
    /// Empty until BuildBattle has run. ReportName takes its id from here, so an error report needs
    /// a built battle.
    /// </summary>
    private BattleConfiguration _battle = null!;

    public override string Name => "ManualEndless";
    protected override string ReportName => _battle.Id ?? "";
    protected override TimeSpan DuplicateReportDelay => _duplicateReportDelay;

    protected override void LogSkippedReport(string reason, Exception error) =>
        _logger.Log($"Endless: Skipping error report ({reason} within a sort time)", LogTopic.Tools, LogLevel.Warning, StackDict.New("message", error.Message));

    protected override BattleConfiguration BuildBattle()
    {
        BattleConfigBuilder builder = new(_unitProgression!, new(_gameConfig, universe!), _logger!, universe.GetBoard);
        // The settings are asked for a new sandbox configuration each time, so battles may differ
        // from each other.
        _battle = builder.GetHotseatConfig(endlessConfig.GenerateSandboxBattleConfig());
        _battle.DisableTimeouts = endlessConfig.DisableTimeouts;
        var conditions = _battle.Victory.VictoryConditions;
        // Adds a limit of 30 rounds so that a battle without a winner still ends. A limit already
        // in the configuration is kept.
        if (!conditions.ContainsKey(VictoryConditionType.MainPlayerRoundLimitation)) conditions.Insert(0, VictoryConditionType.MainPlayerRoundLimitation, (AmountNeeded)MaxRounds);
        return _battle;
    }

    protected override void StartNextBattle() => startNextBattle(endlessConfig);
}
