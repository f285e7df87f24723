using KalnCore;

namespace KalnMeta;

/// <summary>A reference to a drop table or a reward: how many, how likely, and for whom misses are counted.</summary>
public struct DropTableInfo
{
    /// <summary>Counts the misses of a campaign.</summary>
    public string? CampaignId;
    /// <summary>The same for a linear hero event.</summary>
    public string? LHEId;
    public string RewardId;
    public int MinAmount;
    public int MaxAmount;
    public int ProbabilityChance;
    public int ProbabilityOutOf;
    public int ProbabilityChanceWithMercy;
    public int ProbabilityOutOfWithMercy;
    public int ProbabilityChanceWithMercyAndOneMiss;
    public int ProbabilityChanceOutOfWithMercyAndOneMiss;
    public int MercyActivationThreshold;
    public bool IsUsingMercySystem;
}

/// <summary>What entries of drop tables ask about the player. A collection that is absent switches its question off.</summary>
public readonly struct PlayerStateInfo(
    Level powerLevel, ICollection<string>? unlockedUnits, ICollection<string>? eligibleUnits, ICollection<LiveEventId>? completedOffers,
    ICollection<string>? runningLiveEventTags, Dictionary<string, int>? mercyMissesState)
{
    public static readonly PlayerStateInfo AllRewardsEligible = new(new Level(100000), null, null, null, null, null);

    public readonly Level PowerLevel = powerLevel;
    public readonly ICollection<string>? UnlockedUnits = unlockedUnits;
    public readonly ICollection<string>? EligibleUnits = eligibleUnits;
    public readonly ICollection<LiveEventId>? CompletedOffers = completedOffers;
    public readonly ICollection<string>? RunningLiveEventTags = runningLiveEventTags;
    public readonly Dictionary<string, int>? MercyMissesState = mercyMissesState;
}

/// <summary>What keeps a reward of a drop table from the player.</summary>
public class RewardDropRequirements
{
    public Level minPowerLevel;
    public string? heroUnlocked;
    public string? heroEligible;
    public UnitEligibilityRequirements? heroEligibilityRequirements;
    public LiveEventId offerCompleted;

    /// <returns>None when the player meets them all.</returns>
    public RewardDropRequirements? GetUnmetRequirements(
        Level powerLevel, ICollection<string> unlockedUnits, ICollection<string> eligibleUnits, ICollection<LiveEventId> completedOffers)
    {
        RewardDropRequirements? unmet = null;
        if (!string.IsNullOrEmpty(offerCompleted.GetStringValue()) && !completedOffers.Contains(offerCompleted)) (unmet ??= new()).offerCompleted = offerCompleted;
        if (!string.IsNullOrEmpty(heroUnlocked) && !unlockedUnits.Contains(heroUnlocked)) (unmet ??= new()).heroUnlocked = heroUnlocked;
        if (!string.IsNullOrEmpty(heroEligible) && !eligibleUnits.Contains(heroEligible))
        {
            ((unmet ??= new()).heroEligible, unmet.heroEligibilityRequirements) = (heroEligible, heroEligibilityRequirements);
        }
        if (minPowerLevel > powerLevel) (unmet ??= new()).minPowerLevel = minPowerLevel;
        return unmet;
    }
}
