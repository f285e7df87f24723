using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The reason for the end of a battle, from the view of the player on this device.</summary>
public enum BattleEndReason { PlayerWon = 0, EnemyWon = 1, Surrender = 2, OutOfRounds = 3, EveryoneLost = 4 }

public interface IStartMatchHandler
{
    void StartMatch();
}

/// <summary>The actions by which the player leaves the end of a battle.</summary>
public interface IBattleEndMainViewActions
{
    void EndBattleAndGoToMeta();
    void OnBattleRetryAfterVictory();
    void OnBattleRetryAfterDefeat();
    void OnBattleRetryAfterPause();
}

/// <summary>Places the chosen units and starts the match.</summary>
public delegate (int LineupIndex, List<string> UnitIds, string? MachineOfWarUnitId) ContinueStartMatchDelegate();

/// <summary>The options by which a game mode changes the presentation of its battles.</summary>
public sealed class GameModeOptions
{
    public bool ShowTurnChange = true, FindReplayBugs;

    /// <summary>Whether the player can inspect everything during the opponent's turn.</summary>
    public bool UseSyncPvpEnemyTurnInputState;
    public bool PauseGameWhenOpeningPauseMenu = true, ShowSyncPvpPauseGameMenu, NeverDimOrLockDisplay;
    public bool ShouldLoadTreasureBeachWave, ShouldLoadRarityTransformation, ShouldLoadSurvivalPickUnit;
    public bool AddInputInterceptorToRunner = true;

    /// <summary>Whether spawn points have their usual colour in a draft. If not, they have the colour of the side that drafts.</summary>
    public bool ShowDefaultDraftSpawnpointColor = true;
    public bool OnlyAllowInspection, HideBossHealthInUnitBar;
    public Action<Localize> DraftingHudCtaText = null!;

    /// <summary>Whether the player's machine has only the ammunition that the battle gives, however much the player owns.</summary>
    public bool IsAmmunitionLimited;

    /// <summary>The term that tells what a surrender costs besides the battle; null if there is nothing more.</summary>
    public string SurrenderWarning = null!;

    /// <summary>Whether the battle is already paid for while it is loading, so that leaving before the start also needs a warning.</summary>
    public bool IsPaidWhenLoaded;

    /// <summary>Whether a surrender costs more than a battle that is interrupted.</summary>
    public bool IsSurrenderPunished;

    /// <summary>Whether the prize of the battle is already won, so that leaving is no surrender.</summary>
    public bool HasPrize;

    /// <summary>Creates the options for a replay, whose mode may have displays of its own on the board.</summary>
    public static GameModeOptions FromReplay(Replay replay, bool showTurnChange = true)
    {
        var mode = replay.MetaData?.Mode;
        return new()
        {
            ShowTurnChange = showTurnChange, ShouldLoadTreasureBeachWave = mode == GameMode.TreasureBeach, ShouldLoadSurvivalPickUnit = mode == GameMode.Survival,
            ShouldLoadRarityTransformation = mode == GameMode.Survival,
        };
    }
}

/// <summary>The score that is stored with a replay.</summary>
public sealed class ReplayScoreData
{
    public ReplaySurvivalScoreBreakdown SurvivalScore = null!;
}

/// <summary>Provides a battle and its special rules, and handles its result.</summary>
public interface IGameModeSource : IDisposable
{
    GameModeOptions Options { get; }
    string Name { get; }

    /// <summary>Whether the source runs the battle itself.</summary>
    bool ControlsRunner { get; }

    /// <summary>The pause in seconds after the units of a turn have appeared.</summary>
    float? DelayAfterSpawningUnitsOfTurn { get; }
    bool SkipFinishBattleProcess { get; }
    bool PausesWhenEnteringBackground { get; }
    int? CustomSeed { get; }
    float? CustomSpeed { get; }
    GameMode BattleGameMode { get; }
    bool ShouldRecordSimulationRequests { get; }
    bool SupportsMachinesOfWar { get; }
    bool HasUnlockedMachinesOfWar { get; }

    void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery,
        KalnMainView mainView);
    void Init(IMessageQueueStatusProvider messageQueueStatus);
    void HandleBattleStartedLoading();
    void HandleLoadBattle();
    void HandleShowBattle();

    /// <summary>Starts the match by calling <paramref name="continueMatchStart"/>, possibly later.</summary>
    void HandleStartMatch(ContinueStartMatchDelegate continueMatchStart);
    void HandleStartGame();
    bool PreventAIControl(PlayerId playerId);
    bool PreventHumanControl(PlayerId playerId);
    bool IsPlayerIndexFriend(PlayerId playerId, TeamId teamIndex);
    void HandleTurnStarted();
    void HandleLastMessageInQueueProcessed();

    /// <returns>The ID of a tutorial to start; empty for none.</returns>
    string TryTriggerStartTutorial();
    BattleConfiguration? LoadBattle(bool isRestart = false);
    void StartBattle();
    void ProcessFinishBattle(BattleEndReason endReason, IBattleStatisticQuery battleStatisticQuery);
    void SetBattleStateToFinished();
    bool HasLightningVictory { get; }
    bool IsDangerZoneAllowed { get; }

    /// <summary>The result, if it was decided outside of the match, which may not know it yet; null otherwise.</summary>
    BattleEndReason? KnownEnd { get; }
    bool IsRetryFromPauseMenuEnabled { get; }
    bool IsSurrenderFromPauseMenuEnabled { get; }
    bool IsSurrenderTreatedAsDefeat { get; }

    /// <returns>Whether the source handles the surrender itself.</returns>
    bool TryCaptureSurrender();

    /// <returns>Whether the source delays the surrender. It can continue it later.</returns>
    bool PauseSurrender(Action continueSurrender);

    /// <returns>Whether the source handles the end of the battle itself.</returns>
    bool TryCaptureNormalFinish(BattleEndReason playerEndReason);

    /// <summary>The price of a new attempt in stamina.</summary>
    int GetRetryCost();
    IUnitModel? GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false);

    /// <summary>Null for the unit's full health.</summary>
    int? GetOverrideRemainingHealth(string unitId) => null;
    bool ShouldShowUnitDeployment { get; }
    List<string> GetUnlockedUnits();
    string[] GetBattleLineup(int lineupIndex);
    string? GetBattleMachineOfWarLineup();
    bool FillUpBattleLineUp => true;
    void UseMunitions(int amount);
    void SetPlayerHp(OrderedDictionary<string, int> playerUnitHealth, OrderedDictionary<string, int> playerUnitsHpPct);
    int AmountOfUnlockedUnits { get; }
    int MinUnitsNeededToStartBattle { get; }
    int MaxUnitsPossibleToStartBattle { get; }
    int CurrentMatchIndex { get; }
    ReplayMetaData? GetReplayMetaData();

    /// <summary>The score that is saved with the result of the battle.</summary>
    ReplayScoreData GetReplayScoreData() => new();
    void SetupHud(IStateMachineActions stateMachineActions);
    void SetupGameViews(IKalnGameViews gameViews);
    void CloseHud();
    bool CanRetryConsideringCostsAndOtherRequirements();

    /// <summary>The term that tells why there can't be another attempt; null if only stamina is missing.</summary>
    string? WhyNoRetry { get; }
    void NextBattle();
    void PreviousBattle();
    int? GetRemainingTurnsForLightningVictory(int currentTurn);
    string? GetBoardId();

    /// <summary>The side whose colour a spawn point has on this device.</summary>
    TeamWithPlayerIndex GetTeamToShowSpawnpointFor(TeamWithPlayerIndex teamWithPlayerIndex) => teamWithPlayerIndex;
    int GetSpawnPointSetIndex();

    /// <summary>Reports the battle that the player leaves for a new attempt, and then starts that attempt.</summary>
    void HandleBattleRetryAfterPause(FinishedBattle battle);

    /// <summary>Reports the result of the battle.</summary>
    /// <returns>An action that shows the result and continues from there. It isn't called if the player closes the game.</returns>
    Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle);

    /// <inheritdoc cref="HandleFinishBattle"/>
    Action HandleBattleSurrender(FinishedBattle battle);

    /// <summary>Called when the game is closed in a battle without the option to surrender. Such a battle counts as never fought and costs nothing.</summary>
    void HandleNeverFought();
    HandleBattleExceptionResult HandleBattleException(Exception e);
    GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptions();
    bool HasGameModeReasonNotToStartMatch(List<string> units, out GameModeReasonNotToStartMatch? reasonNotToStartMatch);

    /// <summary>Null for the music of the board.</summary>
    StoppableSound? GetGameModeSpecificMusic();
}
