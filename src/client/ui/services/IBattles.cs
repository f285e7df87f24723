using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The way from the menus into battles. How these are fought, shown and ended is not known here.</summary>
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

    /// <summary>One that a developer has put together.</summary>
    void StartSandboxMatch(ISandboxBattleConfig sandboxConfig);

    /// <returns>False for a battle that players cannot watch.</returns>
    bool StartUserReplayMatch(Replay replay);

    // For developers: whatever runs gives way, and the end leads back to where they chose it.

    /// <param name="onFinished">Told how the battle ended.</param>
    void StartSandboxMatch(ISandboxBattleConfig sandboxConfig, Action<IMatchState>? onFinished = null);

    /// <summary>One battle after the other, until somebody leaves.</summary>
    void StartEndlessMatches(IEndlessBattleConfig endlessConfig);

    /// <summary>Step by step.</summary>
    void StartReplayMatch(Replay replay);

    /// <summary>A tap goes on; nothing lies over the battle. Only where no other one runs.</summary>
    void StartTrailerReplayMatch(Replay replay);

    /// <summary>Connects the player with those who look for opponents.</summary>
    /// <returns>None where there are no matches.</returns>
    ISynchronousNetwork? ConnectLiveMatches();

    /// <summary>Somebody who looks for opponents can be found by them from then on.</summary>
    /// <returns>False where there are no matches.</returns>
    bool TryOpenLiveMatches();
}

/// <summary>Matches against players who are there.</summary>
public interface ILiveMatches
{
    ISynchronousNetwork SynchronousNetwork { get; }

    /// <summary>Whom the player can choose at a rarity.</summary>
    Func<UnitRarity, List<IUnitModel>> GetUnits { get; }
    Func<UnitRarity, List<IUnitModel>> GetMachineOfWarUnits { get; }
    ShowFindSyncPvpEventMatchPopupCommand CreateSearch(IViewCommandExecutor executor);

    /// <param name="liveEvent">None outside any event: nothing is at stake there.</param>
    void StartMatch(SyncPvpConfiguration configuration, LiveEventProgressionData? liveEvent);
}
