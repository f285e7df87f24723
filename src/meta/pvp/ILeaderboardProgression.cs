using KalnBattle;

namespace KalnMeta;

/// <summary>
/// The player's leaderboards, those of live events and others. A leaderboard has a schedule of rewards for each of its weeks, and the current one is
/// the first whose final position is not fixed. Positions count from 0.
/// </summary>
public interface ILeaderboardProgression
{
    Task<FetchResult<PvpLeaderboardDto>> RequestLeaderboardAsync(string? leaderboardId);
    List<LeaderboardTierRewardConfigDto> GetTierRewards(string? leaderboardId, bool fallbackMainSchedule);
    LeaderboardTierRewardConfigDto? GetTierRewardForPosition(string? leaderboardId, int position);

    /// <summary>Of places that are final. The list comes from the pool, and the caller gives it back.</summary>
    List<LeaderboardRewardScheduleData> GetUnclaimedRewards(string leaderboardId);
    LeaderboardPeriodRewardConfigDto? GetPeriodRewardForPosition(string? leaderboardId, int position);
    PossibleReward? GetPossiblePeriodRewardForPosition(string? leaderboardId, int position);

    /// <summary>The server counts them by itself.</summary>
    void AddScorePointsLocally(string leaderboardId, long scorePoints);

    /// <summary>Does nothing when the player has more.</summary>
    void SetHighScorePointsLocally(string leaderboardId, long scorePoints);
    long GetScorePoints(string? leaderboardId);
    int GetCurrentRewardScheduleIndex(string? leaderboardId);
    int GetRewardScheduleAmount(string? leaderboardId);

    /// <summary>Asks the server for the player's state on it.</summary>
    void RequestLeaderboardState(string leaderboardId);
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

    /// <returns>None for a position that pays nothing.</returns>
    SeasonRewardEventCurrencyData? GetDailyPayoutForPosition(int position);
}
