namespace KalnMeta;

/// <summary>How far the player has come with the loyalty programme, as the server tells it.</summary>
public class LoyaltyProgressionData
{
    public int tier;
    public int pointsOnTier;
    public int unclaimedPoints;
    public List<string>? claimedMilestones;

    /// <summary>Without a state nothing was collected.</summary>
    public void SyncFromPlayerState(LoyaltyPlayerStateDto? loyalty)
    {
        (tier, pointsOnTier, unclaimedPoints) = (loyalty?.tier ?? 0, loyalty?.pointsOnTier ?? 0, loyalty?.unclaimedPoints ?? 0);
        claimedMilestones = loyalty?.claimedMilestones?.Select(milestone => milestone.milestoneId!).ToList();
    }
}
