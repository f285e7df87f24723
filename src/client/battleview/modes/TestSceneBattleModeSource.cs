#nullable disable annotations // many answers may be absent
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Plays one given battle, again and again, with no server, no progress and no end screen. The match starts at once.
/// </summary>
public sealed class TestSceneBattleModeSource : IGameModeSource, IGameModeHud
{
    private const string OnlyUnit = "White1W1";

    private readonly BattleConfiguration _battleConfiguration;
    private readonly IUnitProgression _unitProgression;
    private readonly MenuSystems _menuSystems;
    private IKalnGameViews _gameViews;
    private string[] _lineup;

    public TestSceneBattleModeSource(BattleConfiguration battleConfiguration, BattleUnits unitProgression, MenuSystems menuSystems)
    {
        (_battleConfiguration, _unitProgression, _menuSystems) = (battleConfiguration, unitProgression.Progression, menuSystems);
        unitProgression.GetAbilityConfig = GetAbilityConfig;
    }

    public GameModeOptions Options => new()
    {
        ShowTurnChange = ShowTurnChange, PauseGameWhenOpeningPauseMenu = true, ShouldLoadTreasureBeachWave = true, ShowDefaultDraftSpawnpointColor = true,
        AddInputInterceptorToRunner = false,
    };

    public string Name => "TestScene";
    public bool ControlsRunner => false;
    public float? DelayAfterSpawningUnitsOfTurn => null;
    public bool SkipFinishBattleProcess => false;
    public bool PausesWhenEnteringBackground => false;

    /// <summary>None draws another battle each time.</summary>
    public int? CustomSeed { get; init; }

    /// <summary>None lets the player choose.</summary>
    public float? CustomSpeed { get; init; } = 1;

    /// <summary>Announces each turn, for somebody who plays.</summary>
    public bool ShowTurnChange { get; init; }

    /// <summary>None starts the match at once, with the units that the battle has.</summary>
    public BattleDeployment Deployment { get; init; }

    public ILightningVictory LightningVictory { get; init; }

    /// <summary>Takes the end of the battle over when it answers true; otherwise the battle begins anew.</summary>
    public Predicate<BattleEndReason> OnFinished { get; init; }
    public GameMode BattleGameMode => GameMode.Sandbox;
    public bool ShouldRecordSimulationRequests => false;
    public bool SupportsMachinesOfWar => true;
    public bool HasUnlockedMachinesOfWar => Deployment?.Heroes.Any(id => Deployment.Progression.GetUnit(id).IsMachineOfWar()) ?? true;
    public bool HasLightningVictory => LightningVictory?.HasLightningVictory(CurrentMatchIndex) == true;
    public bool IsDangerZoneAllowed => true;
    public bool IsRetryFromPauseMenuEnabled => true;
    public bool IsSurrenderFromPauseMenuEnabled => true;
    public bool IsSurrenderTreatedAsDefeat => true;
    public bool ShouldShowUnitDeployment => Deployment != null;
    public int AmountOfUnlockedUnits => Deployment?.Heroes.Count ?? 1;
    public int MinUnitsNeededToStartBattle => Deployment != null ? 1 : 3;
    public int MaxUnitsPossibleToStartBattle => Deployment?.MaxUnits ?? 5;
    public int CurrentMatchIndex => 0;

    public void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery,
        KalnMainView mainView) { }
    public void Init(IMessageQueueStatusProvider messageQueueStatus) { }
    public void HandleBattleStartedLoading() { }
    public void HandleLoadBattle() { }
    public void HandleShowBattle() { }

    /// <summary>Who fought is proposed again.</summary>
    public void HandleStartMatch(ContinueStartMatchDelegate continueMatchStart) => _lineup = [.. continueMatchStart().UnitIds];
    public void HandleStartGame() { }
    public void HandleTurnStarted() { }
    public void HandleLastMessageInQueueProcessed() { }
    public bool PreventAIControl(PlayerId playerId) => false;
    public bool PreventHumanControl(PlayerId playerId) => false;
    public bool IsPlayerIndexFriend(PlayerId playerId, TeamId teamIndex) => teamIndex == TeamId.Team1_Default;
    public string TryTriggerStartTutorial() => "";
    public BattleConfiguration LoadBattle(bool isRestart = false) => _battleConfiguration;
    public void StartBattle() { }
    public void ProcessFinishBattle(BattleEndReason endReason, IBattleStatisticQuery battleStatisticQuery) { }
    public void SetBattleStateToFinished() { }
    public bool TryCaptureSurrender() => TryCaptureNormalFinish(BattleEndReason.Surrender);
    public bool PauseSurrender(Action continueSurrender) => false;
    public bool TryCaptureNormalFinish(BattleEndReason playerEndReason) => OnFinished?.Invoke(playerEndReason) ?? false;
    public int GetRetryCost() => 0;
    public IUnitModel GetUnitModel(string unitId, bool isPvpEnemyUnit, bool isForUnitView = false) =>
        Deployment?.Heroes.Contains(unitId) == true ? Deployment.Progression.GetUnit(unitId) : _unitProgression.GetUnitOfAnyKind(unitId);
    public List<string> GetUnlockedUnits() => Deployment != null ? [.. Deployment.Heroes] : [OnlyUnit];
    public string[] GetBattleLineup(int lineupIndex) => Deployment != null ? _lineup ?? [.. Deployment.Heroes.Take(Deployment.MaxUnits)] : [OnlyUnit];
    public string GetBattleMachineOfWarLineup() => null;
    public void UseMunitions(int amount) { }
    public void SetPlayerHp(OrderedDictionary<string, int> playerUnitHealth, OrderedDictionary<string, int> playerUnitsHpPct) { }
    public ReplayMetaData GetReplayMetaData() => new();

    public void SetupHud(IStateMachineActions stateMachineActions) => _menuSystems.kalnGameHud.Get()?.SetupGameModeHud(this);
    public void SetupGameViews(IKalnGameViews gameViews) => _gameViews = gameViews;
    public void CloseHud() { }
    public bool CanRetryConsideringCostsAndOtherRequirements() => true;
    public void NextBattle() { }
    public void PreviousBattle() { }
    public int? GetRemainingTurnsForLightningVictory(int currentTurn) => LightningVictory?.TurnsRemaining(CurrentMatchIndex, currentTurn);
    public string GetBoardId() => _battleConfiguration.Board.Id;
    public int GetSpawnPointSetIndex() => _battleConfiguration.SpawnPointSetIndex;

    public void HandleBattleRetryAfterPause(
        OrderedDictionary<string, List<int>> abilitiesPerUnit, string serializedReplay, IBattleStatisticQuery battleStatisticQuery,
        List<BattleEndHealthDto> heroHealth, List<BattleEndHealthDto> enemyHealth, IStartTutorialManager startTutorialManager, int lootMultiplier,
        IBattleEndMainViewActions mainViewActions) => mainViewActions.OnBattleRetryAfterPause();

    public void HandleFinishBattle(
        BattleEndReason playerEndReason, IMatchState state, IBattleStatisticQuery battleStatisticQuery, List<BattleEndHealthDto> heroHealth,
        List<BattleEndHealthDto> enemyHealth, OrderedDictionary<string, List<int>> abilitiesPerUnit, int lootMultiplier, string serializedReplay,
        IStartTutorialManager startTutorialManager, bool isCheat, IBattleEndMainViewActions mainViewActions) { }

    public void HandleBattleSurrender(
        IMatchState state, IBattleStatisticQuery battleStatisticQuery, List<BattleEndHealthDto> heroHealth, List<BattleEndHealthDto> enemyHealth,
        int lootMultiplier, string serializedReplay, OrderedDictionary<string, List<int>> abilitiesPerUnit, IStartTutorialManager startTutorialManager,
        IBattleEndMainViewActions mainViewActions) { }

    public HandleBattleExceptionResult HandleBattleException(Exception e) => HandleBattleExceptionResult.NotHandled;
    public GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptions() => new() { enemyPower = Deployment?.EnemyPower };

    public bool HasGameModeReasonNotToStartMatch(List<string> units, out GameModeReasonNotToStartMatch reasonNotToStartMatch)
    {
        reasonNotToStartMatch = null;
        return false;
    }

    public SoundEvent GetGameModeSpecificMusic() => null;
    public void Dispose() { }

    /// <summary>What the battle has configured, at level 1; empty for what it has not.</summary>
    public StatefulAbilityConfiguration GetAbilityConfig(string abilityName, KalnBattle.AbilityState abilityState)
    {
        var abilities = _battleConfiguration.Abilities;
        AbilityConfiguration configuration = null;
        if (!(Enum.TryParse(abilityName, out TriggeredAbilityType triggered) && abilities.PassiveAbilities.TryGetValue(triggered, out configuration))
            && Enum.TryParse(abilityName, out ActiveAbilityType active)) abilities.ActiveAbilities.TryGetValue(active, out configuration);
        return new(new(1), configuration ?? new(), []);
    }

    // The display of the mode: waves are shown on the board.
    public void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback) =>
        _gameViews.ShowTreasureBeachWave(group, continueCallback);
    public void HandleDeadUnit(EntityId unitId) { }
    public void HandleDyingUnit(EntityId unitId) { }
    public void HandleStartTurn(bool isHuman, int turns) { }
    public void HandleUnitHealthChanged(EntityId unitId, int remainingHp) { }
    public void HandleVictoryPointChanged(PlayerId playerId, int currentVictoryPointAmount) { }
    public void HandleShowTileInfoHud() { }
    public void HandleShowDamageInfoHud() { }
    public void HandleShowUnitInfoBar() { }
    public void HandleShowAbilityInfoBar() { }
    public void HandleHideKalnInfoBarHud() { }
    public void HandleOnAbilityVisualsFinished(bool isRootGroup) { }
}
