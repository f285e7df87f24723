using KalnBattle;

namespace KalnMeta;

/// <summary>
/// The player's leaderboards, those of live events and others. A leaderboard has a schedule of rewards for each of its weeks, and the current one is
/// the first whose final position is not fixed. Positions count from 0.
/// </summary>
public interface ILeaderboardProgression
{
    /// <summary>Downloads the table. Further calls before the answer get the same one.</summary>
    Task<FetchResult<PvpLeaderboardDto>> RequestLeaderboardAsync(string? leaderboardId);

    /// <param name="fallbackMainSchedule">Whether the rewards of the main schedule are returned if no schedule is running.</param>
    List<LeaderboardTierRewardConfigDto> GetTierRewards(string? leaderboardId, bool fallbackMainSchedule);
    LeaderboardTierRewardConfigDto? GetTierRewardForPosition(string? leaderboardId, int position);

    /// <summary>Returns the rewards for final positions. The list comes from the pool, and the caller has to return it.</summary>
    List<LeaderboardRewardScheduleData> GetUnclaimedRewards(string leaderboardId);

    /// <returns>The reward, or an empty result if there is none to claim.</returns>
    LootResult ClaimLeaderboardReward(string leaderboardId, string rewardScheduleId);
    LeaderboardPeriodRewardConfigDto? GetPeriodRewardForPosition(string? leaderboardId, int position);
    PossibleReward? GetPossiblePeriodRewardForPosition(string? leaderboardId, int position);

    // These changes count until the server sends the score.

    void AddScorePointsLocally(string leaderboardId, long scorePoints);
    void SetHighScorePointsLocally(string leaderboardId, long scorePoints);
    long GetScorePoints(string? leaderboardId);

    /// <returns>The index; also 0 if no schedule is running.</returns>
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

    /// <summary>Whether the ranking has ended.</summary>
    bool IsLeaderboardOver();

    /// <returns>Null for a position without a reward.</returns>
    SeasonRewardEventCurrencyData? GetDailyPayoutForPosition(int position);
}
