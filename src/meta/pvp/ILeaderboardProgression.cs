using KalnBattle;

namespace KalnMeta;

/// <summary>
/// The player's leaderboards, those of live events and others. A leaderboard has a schedule of rewards for each of its weeks, and the current one is
/// the first whose final position is not fixed. Positions count from 0.
/// </summary>
public interface ILeaderboardProgression
{
    /// <summary>Fetches the table. Who asks while it is on its way gets the same.</summary>
    Task<FetchResult<PvpLeaderboardDto>> RequestLeaderboardAsync(string? leaderboardId);

    /// <param name="fallbackMainSchedule">Those of the main schedule when nothing runs any more.</param>
    List<LeaderboardTierRewardConfigDto> GetTierRewards(string? leaderboardId, bool fallbackMainSchedule);
    LeaderboardTierRewardConfigDto? GetTierRewardForPosition(string? leaderboardId, int position);

    /// <summary>Of places that are final. The list comes from the pool, and the caller gives it back.</summary>
    List<LeaderboardRewardScheduleData> GetUnclaimedRewards(string leaderboardId);

    /// <returns>Empty when there is nothing to claim.</returns>
    LootResult ClaimLeaderboardReward(string leaderboardId, string rewardScheduleId);
    LeaderboardPeriodRewardConfigDto? GetPeriodRewardForPosition(string? leaderboardId, int position);
    PossibleReward? GetPossiblePeriodRewardForPosition(string? leaderboardId, int position);

    // Until the server tells the score.

    void AddScorePointsLocally(string leaderboardId, long scorePoints);
    void SetHighScorePointsLocally(string leaderboardId, long scorePoints);
    long GetScorePoints(string? leaderboardId);

    /// <returns>0 also when nothing runs any more.</returns>
    int GetCurrentRewardScheduleIndex(string? leaderboardId);
    int GetRewardScheduleAmount(string? leaderboardId);

    /// <summary>Asks the server for the player's score and rewards.</summary>
    void RequestLeaderboardState(string? leaderboardId);
    bool HasLeaderboard(string leaderboardId);
}

/// <summary>A feature with a leaderboard of its own. Positions count from 0.</summary>
public interface IExplicitLeaderboardProgression
{
    LeaderboardPeriodRewardConfigDto? GetPeriodRewardForPosition(int position);
    PossibleReward? GetPossiblePeriodRewardForPosition(int position);
    LeaderboardTierRewardConfigDto? GetTierRewardForPosition(int position);
    List<LeaderboardTierRewardConfigDto> GetTierRewards();
    Task<FetchResult<PvpLeaderboardDto>> GetLeaderboardAsync();

    /// <summary>Nobody can win a place any more.</summary>
    bool IsLeaderboardOver();

    /// <returns>None for a position that pays nothing.</returns>
    SeasonRewardEventCurrencyData? GetDailyPayoutForPosition(int position);
}
