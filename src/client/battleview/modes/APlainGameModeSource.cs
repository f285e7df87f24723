/*
 * Gives neutral answers to the questions a battle puts to its mode, so that a concrete mode must
 * supply only a name, the battle and the unit models. Most hooks do nothing or return a constant.
 * Three exceptions matter: HandleStartMatch passes control on through its delegate, the handlers
 * at the end lead back to the battle's view, and BattleGameMode feeds several other defaults. The
 * class keeps no state of a running battle, so subclasses store what they receive in Init and
 * release it in Dispose.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>A battle without choices, costs or rewards. Subclasses define the battle and everything that is special about it.</summary>
public abstract class APlainGameModeSource : IGameModeSource
{
    public abstract string Name { get; }
    /// <summary>
    /// Created once per instance, so a change to the returned object stays visible to later
    /// readers.
    /// </summary>
    public virtual GameModeOptions Options { get; } = new();
    public virtual GameMode BattleGameMode => GameMode.Sandbox;
    /// <summary>
    /// Follows BattleGameMode, so overriding the mode also changes this answer and, through it,
    /// HasUnlockedMachinesOfWar.
    /// </summary>
    public virtual bool SupportsMachinesOfWar => BattleGameMode.SupportsMachinesOfWar();
    /// <summary>
    /// No progression is consulted here: supported counts as unlocked. APlayerGameModeSource asks
    /// the player's unlocked features instead.
    /// </summary>
    public virtual bool HasUnlockedMachinesOfWar => SupportsMachinesOfWar;

    // Running the battle
    public virtual bool ControlsRunner => false;
    public virtual bool SkipFinishBattleProcess => false;
    public virtual bool PausesWhenEnteringBackground => false;
    public virtual bool ShouldRecordSimulationRequests => false;
    public virtual float? DelayAfterSpawningUnitsOfTurn => null;

    /// <summary>The seed of the battle; null for a random one each time.</summary>
    public virtual int? CustomSeed { get; init; }

    /// <summary>The speed of the battle; null lets the player choose.</summary>
    public virtual float? CustomSpeed { get; init; }
    public virtual StoppableSound? GetGameModeSpecificMusic() => null;
    /// <summary>
    /// A replay returns true for recorded players, because their actions come from the recording
    /// and the computer must not add its own.
    /// </summary>
    public virtual bool PreventAIControl(PlayerId playerId) => false;
    public virtual bool PreventHumanControl(PlayerId playerId) => false;
    /// <summary>
    /// Compares only the team and ignores playerId.
    /// </summary>
    public virtual bool IsPlayerIndexFriend(PlayerId playerId, TeamId teamIndex) => teamIndex == TeamId.Team1_Default;

    // The configuration
    public abstract BattleConfiguration? LoadBattle(bool isRestart = false);
    public abstract IUnitModel? GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false);
    public virtual string? GetBoardId() => "";
    public virtual int GetSpawnPointSetIndex() => 0;
    public virtual int CurrentMatchIndex => 0;
    /// <summary>
    /// Builds a new object on each call. Mode takes the overridden BattleGameMode, and a replay
    /// later reads it back as its own mode.
    /// </summary>
    public virtual ReplayMetaData? GetReplayMetaData() => new() { Mode = BattleGameMode, Data = "" };
    public virtual ReplayScoreData GetReplayScoreData() => new();

    // The course of the battle
    public virtual void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery,
        KalnMainView mainView) { }
    public virtual void Init(IMessageQueueStatusProvider messageQueueStatus) { }
    public virtual void SetupGameViews(IKalnGameViews gameViews) { }
    public virtual void SetupHud(IStateMachineActions stateMachineActions) { }
    public virtual void CloseHud() { }
    public virtual void HandleBattleStartedLoading() { }
    public virtual void HandleLoadBattle() { }
    public virtual void HandleShowBattle() { }
    public virtual void StartBattle() { }
    /// <summary>
    /// An override must invoke the delegate, at once or later, for the match to go on.
    /// ATestGameModeSource withholds it after a startup error and moves to the next battle.
    /// </summary>
    public virtual void HandleStartMatch(ContinueStartMatchDelegate continueMatchStart) => continueMatchStart();
    public virtual void HandleStartGame() { }
    public virtual void HandleTurnStarted() { }
    public virtual void HandleLastMessageInQueueProcessed() { }
    public virtual void NextBattle() { }
    public virtual void PreviousBattle() { }
    public virtual string TryTriggerStartTutorial() => "";
    /// <summary>
    /// An override that returns Handled must see to what follows, as ATestGameModeSource does by
    /// starting another battle.
    /// </summary>
    public virtual HandleBattleExceptionResult HandleBattleException(Exception e) => HandleBattleExceptionResult.NotHandled;
    /// <summary>
    /// Some overrides don't call this base method, so cleanup added here would not reach them.
    /// </summary>
    public virtual void Dispose() { }

    // The end of the battle
    public virtual BattleEndReason? KnownEnd => null;
    public virtual bool IsRetryFromPauseMenuEnabled => true;
    public virtual bool IsSurrenderFromPauseMenuEnabled => true;
    public virtual bool IsSurrenderTreatedAsDefeat => false;
    public virtual bool TryCaptureSurrender() => false;
    /// <summary>
    /// Neither invokes nor keeps continueSurrender.
    /// </summary>
    public virtual bool PauseSurrender(Action continueSurrender) => false;
    public virtual bool TryCaptureNormalFinish(BattleEndReason playerEndReason) => false;
    public virtual void ProcessFinishBattle(BattleEndReason endReason, IBattleStatisticQuery battleStatisticQuery) { }
    public virtual void SetBattleStateToFinished() { }

    /// <summary>
    /// Returns the action without running it. The view is read now, so the action stays bound to it
    /// until the caller invokes it.
    /// </summary>
    public virtual Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle) => battle.View.EndBattleAndGoToMeta;

    /// <summary>
    /// Independent of HandleFinishBattle: a mode that overrides only that one still goes to the
    /// menus after a surrender.
    /// </summary>
    public virtual Action HandleBattleSurrender(FinishedBattle battle) => battle.View.EndBattleAndGoToMeta;

    public virtual void HandleNeverFought() { }

    /// <summary>
    /// Acts immediately, unlike the two handlers above that return an action.
    /// </summary>
    public virtual void HandleBattleRetryAfterPause(FinishedBattle battle) => battle.View.OnBattleRetryAfterPause();

    // The player's units and their costs
    public virtual bool ShouldShowUnitDeployment => false;
    public virtual int AmountOfUnlockedUnits => 0;
    public virtual int MinUnitsNeededToStartBattle => 0;
    /// <summary>
    /// Together with the minimum of 0, this accepts any number of units, even none.
    /// </summary>
    public virtual int MaxUnitsPossibleToStartBattle => int.MaxValue;
    public virtual List<string> GetUnlockedUnits() => [];
    public virtual string[] GetBattleLineup(int lineupIndex) => [];
    public virtual string? GetBattleMachineOfWarLineup() => null;
    public virtual GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptions() => new() { isOnlineOnly = false };
    /// <summary>
    /// Belongs with the next two members: free, allowed and without a reason against it. A mode
    /// that changes one should check the others.
    /// </summary>
    public virtual int GetRetryCost() => 0;
    public virtual bool CanRetryConsideringCostsAndOtherRequirements() => true;
    public virtual string? WhyNoRetry => null;
    public virtual void UseMunitions(int amount) { }
    public virtual void SetPlayerHp(OrderedDictionary<string, int> playerUnitHealth, OrderedDictionary<string, int> playerUnitsHpPct) { }

    /// <summary>
    /// The units are not examined, so even an empty list passes. An override that returns true
    /// should also set the reason.
    /// </summary>
    public virtual bool HasGameModeReasonNotToStartMatch(List<string> units, out GameModeReasonNotToStartMatch? reasonNotToStartMatch)
    {
        reasonNotToStartMatch = null;
        return false;
    }

    // Additional rules of the mode
    public virtual bool IsDangerZoneAllowed => true;
    public virtual bool HasLightningVictory => false;

    /// <summary>The number of the player's turns; null if a lightning victory has no additional rewards.</summary>
    public virtual int? GetTurnsNeededForLightningVictory() => null;
    /// <summary>
    /// Ignores currentTurn and doesn't use GetTurnsNeededForLightningVictory, so overriding that
    /// method alone gives no countdown.
    /// </summary>
    public virtual int? GetRemainingTurnsForLightningVictory(int currentTurn) => null;
}
