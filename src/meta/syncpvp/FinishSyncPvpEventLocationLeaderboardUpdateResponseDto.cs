namespace KalnMeta;

/// <summary>How a match has changed the player's position and score in the event's leaderboard. Positions count from 0.</summary>
public class FinishSyncPvpEventLocationLeaderboardUpdateResponseDto
{
    public int previousPosition, currentPosition;
    public int previousScore, currentScore;
    public int previousRedemptionPool, currentRedemptionPool;
}
