/*
 * Turns the loyalty and loot configuration into tiers with milestones and answers questions about
 * them. The parser builds one LoyaltyTier for each entry and looks up its milestones in the loot
 * configuration by the tier's reward id. Tiers and milestones are addressed by their position from
 * 0, and a position outside the list gives null or false instead of an exception.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>The tiers of the loyalty programme. Each has a row of milestones and ends with the last of them.</summary>
public sealed class LoyaltyConfig(List<LoyaltyTier> tiers)
{
    public int GetNumTiers() => tiers.Count;
    public LoyaltyTier? GetTier(int tier) => tiers.ElementAtOrDefault(tier);
    public string? GetMilestoneId(int tier, int milestone) => GetTier(tier)?.GetMilestone(milestone)?.milestoneId;

    /// <summary>
    /// Points count per tier. For a player on tier 2, an existing milestone of tier 1 is reached
    /// whatever the points, one of tier 2 depends on pointsOnTier, and one of tier 3 is not
    /// reached.
    /// </summary>
    public bool HasReachedMilestone(int tier, int pointsOnTier, int milestoneTier, int milestoneIndex) => GetTier(milestoneTier) is { } reached
        && (milestoneTier < tier ? reached.HasMilestone(milestoneIndex) : milestoneTier == tier && reached.HasReachedMilestone(pointsOnTier, milestoneIndex));
}

public sealed class LoyaltyTier(List<LoyaltyMilestone> milestones)
{
    public int GetNumMilestones() => milestones.Count;
    public LoyaltyMilestone? GetMilestone(int index) => milestones.ElementAtOrDefault(index);
    public bool HasMilestone(int milestone) => GetMilestone(milestone) != null;
    public bool HasReachedMilestone(int pointsOnTier, int milestone) => GetMilestone(milestone)?.IsMilestoneReached(pointsOnTier) == true;
    /// <summary>
    /// Takes the last milestone, not the largest, so the milestones must be in rising order. A tier
    /// without milestones gives 0.
    /// </summary>
    public int GetPointsToNextTier() => milestones.LastOrDefault()?.points ?? 0;
}

/// <param name="points">The points that the player needs on this tier.</param>
public sealed record LoyaltyMilestone(string milestoneId, int points)
{
    /// <summary>
    /// The parameter hides the property, hence "this". Exactly the needed number is enough: 100
    /// points reach a milestone of 100.
    /// </summary>
    public bool IsMilestoneReached(int points) => points >= this.points;
}

/// <summary>Reads the loyalty programme. Entries that can't be read are reported and left out.</summary>
public static class LoyaltyConfigParser
{
    /// <summary>
    /// A missing programme gives a configuration without tiers and logs no error.
    /// </summary>
    public static LoyaltyConfig GetLoyaltyConfig(LoyaltyConfigDto? loyaltyConfigDto, LootConfigDto lootConfigDto) =>
        new(loyaltyConfigDto == null ? [] : GetTiers(loyaltyConfigDto, lootConfigDto));

    private static List<LoyaltyTier> GetTiers(LoyaltyConfigDto loyaltyConfigDto, LootConfigDto lootConfigDto)
    {
        List<LoyaltyTier> tiers = [];
        if (loyaltyConfigDto.tiers == null) QMLogger.LogError("Failed to find Loyalty Tiers");
        foreach (LoyaltyTierDto? tier in loyaltyConfigDto.tiers ?? [])
        {
            if (tier == null)
            {
                QMLogger.LogError("Found null loyalty tier");
                // Ends the reading, so the tiers after a null entry are dropped too. Those before
                // it keep their positions.
                break;
            }
            // Added even when no milestones were found, so that later tiers don't move to another
            // position.
            tiers.Add(new(GetMilestones(tier, lootConfigDto)));
        }
        return tiers;
    }

    private static List<LoyaltyMilestone> GetMilestones(LoyaltyTierDto tierDto, LootConfigDto lootConfigDto)
    {
        List<LoyaltyMilestone> milestones = [];
        if (lootConfigDto.tieredProgressRewards?.GetValueOrDefault(new(tierDto.progressRewardId)) is not { } rewards)
        {
            QMLogger.LogError($"Failed to find loyalty tier progress rewards: {tierDto.progressRewardId}");
            return milestones;
        }
        foreach (TieredProgressRewardDto? reward in rewards)
        {
            if (reward?.progressRewardTierId is not { } id)
            {
                QMLogger.LogError("Missing loyalty milestone progressRewardTierId");
                // As with tiers, the milestones after the broken entry are lost, while those
                // already read stay.
                break;
            }
            milestones.Add(new(id, reward.requiredProgress));
        }
        return milestones;
    }
}
