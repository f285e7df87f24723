using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Starts battles from the menus. How battles are run and shown is decided elsewhere.</summary>
public interface IBattles
{
    void StartCampaignMatch(string campaignId, int locationIndex, CampaignType campaignType, bool? enemyIsAiControlled = null);
    void StartCampaignEventMatch(CampaignEventSourceData modeSourceData);
    void StartGuildBossMatch(GuildBossEncounterModel encounterModel);
    void StartGuildWarsMatch(GuildWarBattleData battleData);
    void StartLegendaryEventMatch(ILegendaryEventEncounterModel encounter);
    void StartLinearHeroEventMatch(ILinearHeroEventEncounterModel encounter);
    void StartMachinesOfWarEventMatch(MachinesOfWarEventBattleData battleData);
    void StartSurvivalMatch(SurvivalBattleData battleData);
    void StartWavesMatch(int trackIndex, int tierIndex, int battleIndex);
    void StartTreasureBeachMatch(int trackIndex, int tierIndex, int battleIndex);
    void StartPvpMatch(PvpEncounter pvpEncounter);
    void StartFriendlyMatch(FriendlyMatchConfig config);

    /// <summary>Starts a battle that a developer has put together.</summary>
    void StartSandboxMatch(ISandboxBattleConfig sandboxConfig);

    /// <returns>False for a battle that players can't watch.</returns>
    bool StartUserReplayMatch(Replay replay);

    // Starts a battle for developers. A running battle is ended, and afterwards the player returns to the developers' menu.

    /// <param name="onFinished">Called with the result of the battle.</param>
    void StartSandboxMatch(ISandboxBattleConfig sandboxConfig, Action<IMatchState>? onFinished = null);

    /// <summary>Runs one battle after the other until the player leaves.</summary>
    void StartEndlessMatches(IEndlessBattleConfig endlessConfig);

    /// <summary>Plays the replay step by step.</summary>
    void StartReplayMatch(Replay replay);

    /// <summary>Plays the replay without any interface; a tap goes on. Only possible when no other battle is running.</summary>
    void StartTrailerReplayMatch(Replay replay);

    /// <summary>Connects the player with others who are searching for opponents.</summary>
    /// <returns>Null when there are no live matches.</returns>
    ISynchronousNetwork? ConnectLiveMatches();

    /// <summary>Makes the player available as an opponent for others who search.</summary>
    /// <returns>False when there are no live matches.</returns>
    bool TryOpenLiveMatches();
}

/// <summary>Live matches against other players.</summary>
public interface ILiveMatches
{
    ISynchronousNetwork SynchronousNetwork { get; }

    /// <summary>The heroes that the player can choose at a rarity.</summary>
    Func<UnitRarity, List<IUnitModel>> GetUnits { get; }
    Func<UnitRarity, List<IUnitModel>> GetMachineOfWarUnits { get; }
    ShowFindSyncPvpEventMatchPopupCommand CreateSearch(IViewCommandExecutor executor);

    /// <param name="liveEvent">The event; null for a match outside any event, in which nothing can be won or lost.</param>
    void StartMatch(SyncPvpConfiguration configuration, LiveEventProgressionData? liveEvent);
}
