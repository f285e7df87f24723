namespace KalnMeta;

/// <summary>What a match changed in the event's ranking. Places count from 0.</summary>
public class FinishSyncPvpEventLocationLeaderboardUpdateResponseDto
{
    public int previousPosition, currentPosition;
    public int previousScore, currentScore;
    public int previousRedemptionPool, currentRedemptionPool;
}
