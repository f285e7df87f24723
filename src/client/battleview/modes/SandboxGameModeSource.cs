/*
 * Runs a battle from a developer's sandbox configuration, with both sides played on one device.
 * LoadBattle builds the battle and remembers it for GetBoardId, and SetupHud stores the actions
 * that HandleStartGame needs, so both have to run before those. The kind of the sandbox
 * configuration decides about machines of war, spawn points and the units' models. At the end the
 * finished state goes to OnFinished, and the player returns to the meta game.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A battle that was configured by a developer. Two people can play it on one device.</summary>
public sealed class SandboxGameModeSource(
    ISandboxBattleConfig sandboxConfig, IUnitProgression unitProgression, GameConfigDto gameConfig, IKalnLogger? logger, IFeatureUnlocker featureUnlocker) : APlainGameModeSource
{
    /// <summary>
    /// Null until LoadBattle has run, and so is the board id until then.
    /// </summary>
    private BattleConfiguration? _currentBattle;
    private IStateMachineActions _stateMachineActions = null!;

    /// <summary>Called when a battle was fought to its end. There is no end screen.</summary>
    public Action<IMatchState>? OnFinished { get; init; }
    public override string Name => "Sandbox";

    public override GameModeOptions Options =>
        new() { FindReplayBugs = featureUnlocker.IsFeatureToggleEnabled(FeatureToggle.FindReplayBugs), ShowDefaultDraftSpawnpointColor = false };

    public override bool SupportsMachinesOfWar => sandboxConfig is not (SandboxSurvivalBattleConfig or SandboxWavesBattleConfig);
    public override bool ShouldRecordSimulationRequests => true;
    public override int MinUnitsNeededToStartBattle => gameConfig.globalValues.minUnitsNeededForBattle;
    public override int MaxUnitsPossibleToStartBattle => gameConfig.globalValues.maxUnitsPossibleForBattle;
    public override string? GetBoardId() => _currentBattle?.Board.Id;

    public override BattleConfiguration LoadBattle(bool isRestart = false)
    {
        // Read at each load, so a restart builds its battle from the universe that is current by
        // then.
        var universe = Globals.Get().currentKalnUniverse;
        BattleConfigBuilder builder = new(unitProgression!, new(gameConfig, universe.GetTileConfigurations()), logger!, universe.GetBoard);
        return _currentBattle = builder.GetHotseatConfig(sandboxConfig);
    }

    public override void SetupHud(IStateMachineActions stateMachineActions) => _stateMachineActions = stateMachineActions;

    public override void HandleStartGame()
    {
        // Only in a draft are the spawn points shown, and for both teams, since both are played
        // here.
        if (sandboxConfig is not SandboxDraftBattleConfig) return;
        foreach (var player in (TeamWithPlayerIndex[])[TeamWithPlayerIndex.Team1Player1, TeamWithPlayerIndex.Team2Player1])
            _stateMachineActions.ShowSpawnPoints(player, onlyUnused: true, SpawnpointVisibility.Subdued);
    }

    public override IUnitModel GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false)
    {
        // Tested first, because these units are looked up by their full id, while the level is cut
        // off for the others below.
        if (unitProgression.IsNpcConfig(unitId!) || unitProgression.IsSummon(unitId!)) return unitProgression.GetUnitOfAnyKind(unitId!);
        var id = UnitNamingConventions.GetUnitIdWithoutLevel(unitId);
        // Heroes are Rare whatever the player owns, which makes both sides equal. Only a PvP
        // sandbox with IsRealUnits takes them from the player's progression.
        return sandboxConfig is SandboxPvpBattleConfig { IsRealUnits: true } ? unitProgression.GetUnit(id) : new HotseatUnitModel(id, unitProgression, UnitRarity.Rare);
    }

    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle)
    {
        OnFinished?.Invoke(battle.State);
        // Only handed back, not called: leaving the battle is up to the caller, after OnFinished
        // has seen the state.
        return battle.View.EndBattleAndGoToMeta;
    }

    /// <summary>The battle continues after an error, so that the developer can see the consequences.</summary>
    public override HandleBattleExceptionResult HandleBattleException(Exception e)
    {
        logger!.Log($"Battle Exception: {e}", LogTopic.BattleLogic, LogLevel.Error);
        return HandleBattleExceptionResult.Handled;
    }
}
