namespace KalnMeta;

/// <summary>Leaderboards and their rewards.</summary>
public interface ILeaderboardProgression
{
    /// <summary>Of places that are final. The list comes from the pool, and the caller gives it back.</summary>
    List<LeaderboardRewardScheduleData> GetUnclaimedRewards(string leaderboardId);
}
