using KalnBattle;

namespace KalnMeta;

/// <summary>The arena, where the player fights against other players' teams, which the computer plays.</summary>
public interface IPvpProgression
{
    /// <returns>Null until the server has sent a season.</returns>
    ISeason? GetCurrentSeason();

    /// <summary>Goes on to the newest season if the current one is over and all its rewards were claimed.</summary>
    PvpSeasonCycleStep GetSeasonCycleStep();
    Task<FetchResult<PvpData>> RefreshPvpDataAsync();

    /// <summary>Pays gems for other opponents.</summary>
    Task<FetchResult<PvpData>> RefreshOpponentsAsync();

    /// <returns>Null until they were downloaded.</returns>
    List<PvpEncounterProgressionData>? GetLatestOpponents();

    /// <summary>After an error, the result has the profiles before the failed one.</summary>
    Task<FetchResult<List<PlayerInfoResponseDto>>> GetPlayerProfilesAsync(List<string> userIds);
    Task<FetchResult<PlayerInfoResponseDto>> GetPlayerProfileAsync(string userId);
    IPvpBattleTokenProgression GetBattleTokenProgression();
    bool HasLeagueData();
    Task<FetchResult<PvpTrophyLeaderboardDto>> RequestTrophyLeaderboardAsync();
    Task<FetchResult<PvpLeaderboardDto>> RequestLeaderboardAsync(bool forceRefresh);

    // Battles: these methods are called in this order

    bool LoadBattleIsOnlineOnly();
    void LoadPvpBattle(PvpEncounterId encounterId, int opponentRating, int opponentPosition, Action<IStartBattleResult> onFinish);
    void StartPvpBattle(TempBattleData battleData, List<string> playerUnitIds, string? machineOfWarUnitId);
    (LootResult Loot, Task<FetchResult<FinishPvpLocationResponseDto>> Answer) CompletePvpBattle(
        BattleEnd end, PvpEncounterId encounterId, int difficultyIndex, int enemyPower);
    Task<FetchResult<FinishPvpLocationResponseDto>> FailPvpBattle(BattleEnd end, PvpEncounterId encounterId, int difficultyIndex, bool isSurrender);

    // Victories of the current season. Those that the pages have not shown yet are not visible.

    void AddUnclaimedVictory();
    int GetVisibleVictories();
    int GetActualVictories();
    void ClaimAllVictories();

    int GetTotalTrophies();

    /// <summary>Returns the last winning team, or the strongest units if there is none yet.</summary>
    string[] GetBattleLineup();
    string? GetBattleLineupMachineOfWar();
    int GetNumPvpLeagues();
    PvpLeagueDto? GetPvpLeagueConfigData(int leagueIndex);
    string GetLeagueVisualId(int leagueIndex);

    /// <summary>Returns the price in gems.</summary>
    int GetRefreshOpponentsCost();
    int GetSpawnPoints();

    bool HasUnclaimedTierUpReward();
    List<LootReward> ClaimTierUpReward();
    int GetActualRating();

    /// <summary>Returns the results of all ended seasons whose rewards were not claimed, combined into one; null if there are none.</summary>
    PvpClaimedSeasonEndResult? GetPendingSeasonEnd();
    LootResult? ClaimPendingSeasonEnd(PvpClaimedSeasonEndResult seasonEndResult);

    /// <returns>The index; -1 if there are no tiers.</returns>
    int GetTierIndex(int numVictories);
    PvpTier? GetCurrentUnclaimedTier();
    bool DidFetchPvpDataInThisSession();
    bool WasLastBattleWon();
    List<PossibleReward> GetPossibleRewards(int accumulatedEnemyPower);
}

/// <summary>The opponents that the server offers together.</summary>
public record struct PvpData(List<PvpEncounterProgressionData>? pvpEncounters, string? encounterSetId);

/// <summary>A number of victories that is rewarded with a chest.</summary>
public class PvpTier
{
    public ChestId chestId;
    public bool isLastTier;
    public int index;
}

public class PvpClaimedSeasonEndResult
{
    public string? ChestType;
    public string? ChestNameLocalizationTerm;
    public int ChestTier;
    public int AmountOfMissedSeasons;
    public int PreviousLeagueIndex;
    public int NewLeagueIndex;
    public int FinalRating;
    public int FinalPosition;
    public int TrophiesGained;
    public string? ChestId;

    public bool HasRewards => !string.IsNullOrEmpty(ChestId);
}
