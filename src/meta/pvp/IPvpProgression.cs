using KalnBattle;

namespace KalnMeta;

/// <summary>The arena, where the player fights against teams of others that the computer plays.</summary>
public interface IPvpProgression
{
    /// <returns>None until the server has told of a season.</returns>
    ISeason? GetCurrentSeason();

    /// <summary>Moves on to the newest season when the current one is over and nothing is left to claim.</summary>
    PvpSeasonCycleStep GetSeasonCycleStep();
    Task<FetchResult<PvpData>> RefreshPvpDataAsync();

    /// <summary>Pays gems for other opponents.</summary>
    Task<FetchResult<PvpData>> RefreshOpponentsAsync();

    /// <returns>None until they were fetched.</returns>
    List<PvpEncounterProgressionData>? GetLatestOpponents();

    /// <summary>With an error, those before the one that failed.</summary>
    Task<FetchResult<List<PlayerInfoResponseDto>>> GetPlayerProfilesAsync(List<string> userIds);
    Task<FetchResult<PlayerInfoResponseDto>> GetPlayerProfileAsync(string userId);
    IPvpBattleTokenProgression GetBattleTokenProgression();
    bool HasLeagueData();
    Task<FetchResult<PvpTrophyLeaderboardDto>> RequestTrophyLeaderboardAsync();
    Task<FetchResult<PvpLeaderboardDto>> RequestLeaderboardAsync(bool forceRefresh);

    // Battles, in this order

    bool LoadBattleIsOnlineOnly();
    void LoadPvpBattle(PvpEncounterId encounterId, int opponentRating, int opponentPosition, Action<IStartBattleResult> onFinish);
    void StartPvpBattle(TempBattleData battleData, List<string> playerUnitIds, string? machineOfWarUnitId);
    (LootResult Loot, Task<FetchResult<FinishPvpLocationResponseDto>> Answer) CompletePvpBattle(
        BattleEnd end, PvpEncounterId encounterId, int difficultyIndex, int enemyPower);
    Task<FetchResult<FinishPvpLocationResponseDto>> FailPvpBattle(BattleEnd end, PvpEncounterId encounterId, int difficultyIndex, bool isSurrender);

    // Victories of the current season. Those that the screens have yet to show are not visible.

    void AddUnclaimedVictory();
    int GetVisibleVictories();
    int GetActualVictories();
    void ClaimAllVictories();

    int GetTotalTrophies();

    /// <summary>The strongest units until a lineup has won.</summary>
    string[] GetBattleLineup();
    string? GetBattleLineupMachineOfWar();
    int GetNumPvpLeagues();
    PvpLeagueDto? GetPvpLeagueConfigData(int leagueIndex);
    string GetLeagueVisualId(int leagueIndex);

    /// <summary>In gems.</summary>
    int GetRefreshOpponentsCost();
    int GetSpawnPoints();

    bool HasUnclaimedTierUpReward();
    List<LootReward> ClaimTierUpReward();
    int GetActualRating();

    /// <summary>All seasons that ended unclaimed, as one.</summary>
    PvpClaimedSeasonEndResult? GetPendingSeasonEnd();
    LootResult? ClaimPendingSeasonEnd(PvpClaimedSeasonEndResult seasonEndResult);

    /// <returns>-1 without tiers.</returns>
    int GetTierIndex(int numVictories);
    PvpTier? GetCurrentUnclaimedTier();
    bool DidFetchPvpDataInThisSession();
    bool WasLastBattleWon();
    List<PossibleReward> GetPossibleRewards(int accumulatedEnemyPower);
}

/// <summary>The opponents that the server offers together.</summary>
public record struct PvpData(List<PvpEncounterProgressionData>? pvpEncounters, string? encounterSetId);

/// <summary>Victories that pay a chest.</summary>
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
