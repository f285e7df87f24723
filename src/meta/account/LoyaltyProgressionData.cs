namespace KalnMeta;

/// <summary>How far the player has come with the loyalty programme, as the server tells it.</summary>
public class LoyaltyProgressionData : ISavedRecord
{
    public int tier;
    public int pointsOnTier;
    /// <summary>Points that the player has earned but not claimed; they count from the claim on.</summary>
    public int unclaimedPoints;
    public List<string>? claimedMilestones;

    public int GetTier() => tier;
    public int GetPointsOnTier() => pointsOnTier;
    public int GetUnclaimedPoints() => unclaimedPoints;
    public void Reset() => SyncFromPlayerState(null);

    /// <summary>A null stands for a player without any points.</summary>
    public void SyncFromPlayerState(LoyaltyPlayerStateDto? loyalty)
    {
        Set(loyalty?.tier ?? 0, loyalty?.pointsOnTier ?? 0, loyalty?.unclaimedPoints ?? 0);
        List<string> claimed = [.. loyalty?.claimedMilestones?.Select(milestone => milestone?.milestoneId).OfType<string>() ?? []];
        claimedMilestones = claimed.Count > 0 ? claimed : null;
    }

    public void Set(int tier, int pointsOnTier, int unclaimedPoints) => (this.tier, this.pointsOnTier, this.unclaimedPoints) = (tier, pointsOnTier, unclaimedPoints);
    public void AddUnclaimedPoints(int points) => unclaimedPoints += points;

    /// <returns>Whether there were any points to claim.</returns>
    public bool ClaimUnclaimedPoints(LoyaltyConfig loyaltyConfig)
    {
        if (unclaimedPoints == 0) return false;
        (pointsOnTier, unclaimedPoints) = (pointsOnTier + unclaimedPoints, 0);
        UpdateTier(loyaltyConfig);
        return true;
    }

    /// <summary>Moves on to the next tiers as far as the points suffice. On the last tier they just add up.</summary>
    public void UpdateTier(LoyaltyConfig loyaltyConfig)
    {
        if (tier < 0)
        {
            tier = 0;
            return;
        }
        int last = Math.Max(0, loyaltyConfig.GetNumTiers() - 1);
        tier = Math.Min(tier, last);
        while (tier < last && loyaltyConfig.GetTier(tier)!.GetPointsToNextTier() is var needed && pointsOnTier >= needed)
        {
            pointsOnTier -= needed;
            tier++;
        }
    }

    public bool HasReachedMilestone(LoyaltyConfig loyaltyConfig, int milestoneTier, int milestoneIndex) =>
        loyaltyConfig.HasReachedMilestone(tier, pointsOnTier, milestoneTier, milestoneIndex);
    public bool HasClaimedMilestone(LoyaltyConfig loyaltyConfig, int milestoneTier, int milestoneIndex) =>
        loyaltyConfig.GetMilestoneId(milestoneTier, milestoneIndex) is { } id && claimedMilestones?.Contains(id) == true;
    public bool HasClaimableMilestone(LoyaltyConfig loyaltyConfig, int milestoneTier, int milestoneIndex) =>
        !HasClaimedMilestone(loyaltyConfig, milestoneTier, milestoneIndex) && HasReachedMilestone(loyaltyConfig, milestoneTier, milestoneIndex);

    /// <returns>The milestone's id, or null when it can't be claimed.</returns>
    public string? ClaimMilestone(LoyaltyConfig loyaltyConfig, int milestoneTier, int milestoneIndex) =>
        HasClaimableMilestone(loyaltyConfig, milestoneTier, milestoneIndex) ? SaveClaimedMilestone(loyaltyConfig, milestoneTier, milestoneIndex) : null;

    /// <summary>Marks a milestone as claimed, even if the player has not reached it.</summary>
    /// <returns>The milestone's id, or null when there is none.</returns>
    public string? SaveClaimedMilestone(LoyaltyConfig loyaltyConfig, int milestoneTier, int milestoneIndex)
    {
        string? id = loyaltyConfig.GetMilestoneId(milestoneTier, milestoneIndex);
        SaveClaimedMilestone(id);
        return id;
    }

    public void SaveClaimedMilestone(string? loyaltyRewardId)
    {
        if (loyaltyRewardId != null) (claimedMilestones ??= []).Add(loyaltyRewardId);
    }

    /// <inheritdoc cref="ClaimMilestone"/>
    public string? ClaimNextUnclaimedMilestone(LoyaltyConfig loyaltyConfig)
    {
        for (int i = 0; i < loyaltyConfig.GetNumTiers(); i++)
        {
            for (int j = 0; j < loyaltyConfig.GetTier(i)!.GetNumMilestones(); j++)
            {
                if (ClaimMilestone(loyaltyConfig, i, j) is { } id) return id;
            }
        }
        return null;
    }
}
