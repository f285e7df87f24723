using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>How a battle ended for the player on this device.</summary>
public enum BattleEndReason { PlayerWon = 0, EnemyWon = 1, Surrender = 2, OutOfRounds = 3, EveryoneLost = 4 }

public interface IStartMatchHandler
{
    void StartMatch();
}

/// <summary>Where the player can go from the end of a battle.</summary>
public interface IBattleEndMainViewActions
{
    void EndBattleAndGoToMeta();
    void OnBattleRetryAfterVictory();
    void OnBattleRetryAfterDefeat();
    void OnBattleRetryAfterPause();
}

/// <summary>Places the deployed units and starts the match.</summary>
public delegate (int LineupIndex, List<string> UnitIds, string? MachineOfWarUnitId) ContinueStartMatchDelegate();

/// <summary>What a game mode changes about the presentation of its battles.</summary>
public sealed class GameModeOptions
{
    public bool ShowTurnChange = true, FindReplayBugs;

    /// <summary>The player may look at everything while the opponent has the turn.</summary>
    public bool UseSyncPvpEnemyTurnInputState;
    public bool PauseGameWhenOpeningPauseMenu = true, ShowSyncPvpPauseGameMenu, NeverDimOrLockDisplay;
    public bool ShouldLoadTreasureBeachWave, ShouldLoadRarityTransformation, ShouldLoadSurvivalPickUnit;
    public bool AddInputInterceptorToRunner = true;

    /// <summary>Otherwise spawn points have the colour of the side that drafts.</summary>
    public bool ShowDefaultDraftSpawnpointColor = true;
    public bool OnlyAllowInspection, HideBossHealthInUnitBar;
    public Action<Localize> DraftingHudCtaText = null!;

    /// <summary>The player's machine fires what it is given for this battle, however much he could carry himself.</summary>
    public bool IsAmmunitionLimited;

    /// <summary>The term that tells what giving up costs, where that is more than the battle.</summary>
    public string SurrenderWarning = null!;

    /// <summary>Whoever leaves before anything has begun loses what he has paid, and is warned as well.</summary>
    public bool IsPaidWhenLoaded;

    /// <summary>Giving up costs more than a battle that breaks off.</summary>
    public bool IsSurrenderPunished;

    /// <summary>What the battle is about is the player's already: whoever ends it gives nothing up.</summary>
    public bool HasPrize;

    /// <summary>For watching a recorded battle: what its mode shows on the board is loaded too.</summary>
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

/// <summary>The score that a mode keeps with a battle's replay.</summary>
public sealed class ReplayScoreData
{
    public ReplaySurvivalScoreBreakdown SurvivalScore = null!;
}

/// <summary>Where a battle comes from, what is special about it, and what becomes of its result.</summary>
public interface IGameModeSource : IDisposable
{
    GameModeOptions Options { get; }
    string Name { get; }

    /// <summary>The source drives the battle itself.</summary>
    bool ControlsRunner { get; }

    /// <summary>Seconds to wait after the units of a turn have come.</summary>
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

    /// <summary>Decides when the match starts by calling <paramref name="continueMatchStart"/>.</summary>
    void HandleStartMatch(ContinueStartMatchDelegate continueMatchStart);
    void HandleStartGame();
    bool PreventAIControl(PlayerId playerId);
    bool PreventHumanControl(PlayerId playerId);
    bool IsPlayerIndexFriend(PlayerId playerId, TeamId teamIndex);
    void HandleTurnStarted();
    void HandleLastMessageInQueueProcessed();

    /// <returns>The id of a tutorial to start; empty for none.</returns>
    string TryTriggerStartTutorial();
    BattleConfiguration? LoadBattle(bool isRestart = false);
    void StartBattle();
    void ProcessFinishBattle(BattleEndReason endReason, IBattleStatisticQuery battleStatisticQuery);
    void SetBattleStateToFinished();
    bool HasLightningVictory { get; }
    bool IsDangerZoneAllowed { get; }

    /// <summary>How the battle has ended where others decide about that: the match itself may not know it yet.</summary>
    BattleEndReason? KnownEnd { get; }
    bool IsRetryFromPauseMenuEnabled { get; }
    bool IsSurrenderFromPauseMenuEnabled { get; }
    bool IsSurrenderTreatedAsDefeat { get; }

    /// <returns>Whether the source has taken the surrender over.</returns>
    bool TryCaptureSurrender();

    /// <returns>Whether the source holds the surrender, to go on with it later or never.</returns>
    bool PauseSurrender(Action continueSurrender);

    /// <returns>Whether the source has taken the end over.</returns>
    bool TryCaptureNormalFinish(BattleEndReason playerEndReason);

    /// <summary>Stamina.</summary>
    int GetRetryCost();
    IUnitModel? GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false);

    /// <summary>None shows the unit's full health.</summary>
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

    /// <summary>Saved with the result of the battle.</summary>
    ReplayScoreData GetReplayScoreData() => new();
    void SetupHud(IStateMachineActions stateMachineActions);
    void SetupGameViews(IKalnGameViews gameViews);
    void CloseHud();
    bool CanRetryConsideringCostsAndOtherRequirements();

    /// <summary>The term of what keeps the player from another try; none where only energy is missing.</summary>
    string? WhyNoRetry { get; }
    void NextBattle();
    void PreviousBattle();
    int? GetRemainingTurnsForLightningVictory(int currentTurn);
    string? GetBoardId();

    /// <summary>The side whose colour a spawn point has on this device.</summary>
    TeamWithPlayerIndex GetTeamToShowSpawnpointFor(TeamWithPlayerIndex teamWithPlayerIndex) => teamWithPlayerIndex;
    int GetSpawnPointSetIndex();

    /// <summary>Reports the battle that the player leaves for another try, and then starts that one.</summary>
    void HandleBattleRetryAfterPause(FinishedBattle battle);

    /// <summary>Reports the outcome.</summary>
    /// <returns>Shows it, and leads on from there. Whoever closes the game sees nothing of it.</returns>
    Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle);

    /// <inheritdoc cref="HandleFinishBattle"/>
    Action HandleBattleSurrender(FinishedBattle battle);

    /// <summary>The game ends in a battle that nobody can give up: it was never fought, and has cost nothing.</summary>
    void HandleNeverFought();
    HandleBattleExceptionResult HandleBattleException(Exception e);
    GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptions();
    bool HasGameModeReasonNotToStartMatch(List<string> units, out GameModeReasonNotToStartMatch? reasonNotToStartMatch);

    /// <summary>None leaves the music of the board.</summary>
    StoppableSound? GetGameModeSpecificMusic();
}
