using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Plays a given battle again and again, without a server, progress or an end screen. The match starts at once.</summary>
public sealed class TestSceneBattleModeSource : APlainGameModeSource, IGameModeHud
{
    private const string OnlyUnit = "White1W1";

    private readonly BattleConfiguration _battleConfiguration;
    private readonly IUnitProgression _unitProgression;
    private readonly MenuSystems _menuSystems = null!;
    private IKalnGameViews _gameViews = null!;
    private string[]? _lineup;

    public TestSceneBattleModeSource(BattleConfiguration battleConfiguration, BattleUnits unitProgression, MenuSystems? menuSystems)
    {
        (_battleConfiguration, _unitProgression, _menuSystems) = (battleConfiguration, unitProgression.Progression, menuSystems!);
        unitProgression.GetAbilityConfig = GetAbilityConfig;
        CustomSpeed = 1;
    }

    public override GameModeOptions Options => new()
    {
        ShowTurnChange = ShowTurnChange, PauseGameWhenOpeningPauseMenu = true, ShouldLoadTreasureBeachWave = true, ShowDefaultDraftSpawnpointColor = true,
        AddInputInterceptorToRunner = false,
    };

    public override string Name => "TestScene";

    /// <summary>Whether each turn is announced, which is useful for a player.</summary>
    public bool ShowTurnChange { get; init; }

    /// <summary>The choice of units; null starts the match at once with the units of the battle.</summary>
    public BattleDeployment? Deployment { get; init; }

    public ILightningVictory? LightningVictory { get; init; }

    /// <summary>Called at the end of the battle. If it returns true it has handled the end, otherwise the battle starts again.</summary>
    public Predicate<BattleEndReason>? OnFinished { get; init; }
    public override bool HasUnlockedMachinesOfWar => Deployment?.Heroes.Any(id => Deployment.Progression.GetUnit(id).IsMachineOfWar()) ?? true;
    public override bool HasLightningVictory => LightningVictory?.HasLightningVictory(CurrentMatchIndex) == true;
    public override bool IsSurrenderTreatedAsDefeat => true;
    public override bool ShouldShowUnitDeployment => Deployment != null;
    public override int AmountOfUnlockedUnits => Deployment?.Heroes.Count ?? 1;
    public override int MinUnitsNeededToStartBattle => Deployment != null ? 1 : 3;
    public override int MaxUnitsPossibleToStartBattle => Deployment?.MaxUnits ?? 5;

    /// <summary>Remembers the chosen units, to propose them for the next battle.</summary>
    public override void HandleStartMatch(ContinueStartMatchDelegate continueMatchStart) => _lineup = [.. continueMatchStart().UnitIds];
    public override BattleConfiguration LoadBattle(bool isRestart = false) => _battleConfiguration;
    public override bool TryCaptureSurrender() => TryCaptureNormalFinish(BattleEndReason.Surrender);
    public override bool TryCaptureNormalFinish(BattleEndReason playerEndReason) => OnFinished?.Invoke(playerEndReason) ?? false;
    public override IUnitModel GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false) =>
        Deployment?.Heroes.Contains(unitId) == true ? Deployment.Progression.GetUnit(unitId!) : _unitProgression.GetUnitOfAnyKind(unitId!);
    public override List<string> GetUnlockedUnits() => Deployment != null ? [.. Deployment.Heroes] : [OnlyUnit];
    public override string[] GetBattleLineup(int lineupIndex) => Deployment != null ? _lineup ?? [.. Deployment.Heroes.Take(Deployment.MaxUnits)] : [OnlyUnit];
    public override ReplayMetaData GetReplayMetaData() => new();

    public override void SetupHud(IStateMachineActions stateMachineActions) => _menuSystems.BattleMenus.kalnGameHud.Get()?.SetupGameModeHud(this);
    public override void SetupGameViews(IKalnGameViews gameViews) => _gameViews = gameViews;
    public override int? GetRemainingTurnsForLightningVictory(int currentTurn) => LightningVictory?.TurnsRemaining(CurrentMatchIndex, currentTurn);
    public override string? GetBoardId() => _battleConfiguration.Board.Id;
    public override int GetSpawnPointSetIndex() => _battleConfiguration.SpawnPointSetIndex;

    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle) => () =>
    {
        // If the end was forced by a cheat, the callback has not been called yet.
        if (battle.IsCheat) OnFinished?.Invoke(playerEndReason);
    };

    public override Action HandleBattleSurrender(FinishedBattle battle) => static () => { };

    public override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptions() => new() { enemyPower = Deployment?.EnemyPower };

    /// <summary>Returns the ability as the battle configures it, at level 1. It is empty if the battle doesn't configure it.</summary>
    public StatefulAbilityConfiguration GetAbilityConfig(string abilityName, KalnBattle.AbilityState abilityState)
    {
        var abilities = _battleConfiguration.Abilities;
        AbilityConfiguration? configuration = null;
        if (!(Enum.TryParse(abilityName, out TriggeredAbilityType triggered) && abilities.PassiveAbilities.TryGetValue(triggered, out configuration))
            && Enum.TryParse(abilityName, out ActiveAbilityType active)) abilities.ActiveAbilities.TryGetValue(active, out configuration);
        return new(new(1), configuration ?? new(), []);
    }

    // Actions of the mode's display. Waves appear on the board only
    public void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback) =>
        _gameViews.ShowTreasureBeachWave(group, continueCallback);
}
