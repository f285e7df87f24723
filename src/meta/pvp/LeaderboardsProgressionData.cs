namespace KalnMeta;

public class LeaderboardRewardScheduleData
{
    public string? rewardScheduleId;
    public long score;
    /// <summary>The chest that the final position gives.</summary>
    public string? claimableReward;
}

public class LeaderboardProgressionData
{
    public string? leaderboardId;
    public List<LeaderboardRewardScheduleData>? leaderboardRewardSchedules = [];
}

/// <summary>The player's leaderboards, by their ids.</summary>
public class LeaderboardsProgressionData
{
    public Dictionary<string, LeaderboardProgressionData> leaderboards = [];

    public event Action? OnSyncedLeaderboardsFromPlayerState;

    public void Reset() => leaderboards.Clear();

    public void SyncFromPlayerState(LeaderboardsPlayerStateDto state)
    {
        foreach (LeaderboardPlayerStateDto leaderboard in state.leaderboards ?? [])
        {
            leaderboards[leaderboard.leaderboardId!] = new()
            {
                leaderboardId = leaderboard.leaderboardId,
                leaderboardRewardSchedules = leaderboard.rewardSchedules?.ConvertAll(
                    schedule => new LeaderboardRewardScheduleData { rewardScheduleId = schedule.rewardScheduleId, score = schedule.score }),
            };
        }
        OnSyncedLeaderboardsFromPlayerState?.Invoke();
    }
}
