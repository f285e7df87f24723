using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The player's data in the arena.</summary>
public class PvpProgressionData : ISavedRecord, IMigratable
{
    public Dictionary<int, Season> seasons = [];
    /// <summary>The number of the season that the pages show; 0 until the server has sent one.</summary>
    public int clientSeasonNumber;
    public int latestSeasonNumber;
    public int rating;
    public int highestRating;
    public string? titleId;
    public int actualGroupSize;
    public int trophies;
    public List<PvpSeasonResultDto> seasonResults = [];
    public PvpBattleTokenProgressionData BattleTokens = new();
    /// <summary>Null until the server has sent them.</summary>
    public List<PvpLeagueDto>? pvpLeagues;
    public string? leaguesVersion;

    [JsonIgnore] public int unclaimedRating;
    [JsonIgnore] public int numUnclaimedRewards;
    [JsonIgnore] public PvpLeaderboardDto leaderboard = new();
    [JsonIgnore] public PvpTrophyLeaderboardDto trophyLeaderboard = new();
    [JsonIgnore] public List<PvpEncounterProgressionData>? latestOpponents;
    [JsonIgnore] public EligibleForPvpTierReward? tierReward;

    public virtual IAbstractStaminaProgressionData GetBattleTokenProgressionData() => BattleTokens;
    public void SyncFromPlayerState(PvpPlayerStateDto pvp) => BattleTokens.SyncFromPlayerState(pvp.stamina);

    void ISavedRecord.Reset() => Reset(resetNonSyncedData: true, keepLeaguesCache: false);

    /// <summary>Resets the data, except for the battle tokens.</summary>
    /// <param name="resetNonSyncedData">Whether the data that is not part of the server's states is reset as well.</param>
    public void Reset(bool resetNonSyncedData, bool keepLeaguesCache)
    {
        (rating, highestRating, titleId, actualGroupSize) = (0, 0, null, 0);
        seasonResults.Clear();
        if (!resetNonSyncedData) return;
        if (!keepLeaguesCache) (pvpLeagues, leaguesVersion) = (null, null);
        (unclaimedRating, numUnclaimedRewards, clientSeasonNumber, latestSeasonNumber, trophies, tierReward) = (0, 0, 0, 0, 0, null);
        seasons.Clear();
        leaderboard.Reset();
        trophyLeaderboard.Reset();
        latestOpponents?.Clear();
    }

    void IMigratable.Migrate(UserProgressionData player, GameConfigDto gameConfig) => MigrateIfNeeded(gameConfig);

    public void MigrateIfNeeded(GameConfigDto gameConfig)
    {
        if (BattleTokens.countdownStartedAt == default) BattleTokens.SetFullEnergy(gameConfig.globalValues.pvpMaxStamina);
    }

    /// <summary>Removes seasons that the server no longer has.</summary>
    public void DeleteTooNewSeasons(IKalnLogger? logger)
    {
        foreach (int number in seasons.Keys.Where(number => number > latestSeasonNumber).ToList())
        {
            seasons.Remove(number);
            logger?.AddBreadcrumb(LogTopic.PvP, "Deleted too new pvp season {0}!", number);
        }
    }
}
