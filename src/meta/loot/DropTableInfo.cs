using KalnCore;

namespace KalnMeta;

/// <summary>A reference to a drop table or reward, with amount and chance. It also tells under which name rolls without a hit are counted.</summary>
public struct DropTableInfo
{
    /// <summary>The campaign that counts its own rolls without a hit.</summary>
    public string? CampaignId;
    /// <summary>The linear hero event that counts its own rolls without a hit.</summary>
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

/// <summary>The facts about the player on which entries of drop tables depend. A collection that is null switches its condition off.</summary>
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

/// <summary>Conditions that keep a player from getting a reward of a drop table.</summary>
public class RewardDropRequirements
{
    public Level minPowerLevel;
    public string? heroUnlocked;
    public string? heroEligible;
    public UnitEligibilityRequirements? heroEligibilityRequirements;
    public LiveEventId offerCompleted;

    /// <returns>Null when the player meets all of them.</returns>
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
