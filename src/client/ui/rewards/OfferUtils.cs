using KalnMeta;

namespace KalnClient;

public static class OfferUtils
{
    /// <summary>Separates the first hero from the other rewards, as offers show it on its own.</summary>
    public static void CalculateRewardsIntoHeroRewardAndOtherRewards(
        IEnumerable<PossibleReward> possibleRewards, out PossibleReward? heroReward, out List<PossibleReward> otherRewards)
    {
        (heroReward, otherRewards) = (null, []);
        foreach (var possible in possibleRewards)
        {
            if (possible.Reward == null) continue;
            if (heroReward == null && possible.Reward.IsHeroReward()) heroReward = possible;
            else otherRewards.Add(possible);
        }
    }

    /// <inheritdoc cref="CalculateRewardsIntoHeroRewardAndOtherRewards(IEnumerable{PossibleReward}, out PossibleReward?, out List{PossibleReward})"/>
    /// <param name="rewardStrings">The rewards as text. Those that the loot configuration does not know are left out.</param>
    public static void CalculateRewardsIntoHeroRewardAndOtherRewards(
        ILootProgression lootProgression, IEnumerable<PossibleRewardString> rewardStrings, out PossibleReward? heroReward, out List<PossibleReward> otherRewards) =>
        CalculateRewardsIntoHeroRewardAndOtherRewards(lootProgression.CalculatePossibleRewardsAndRemoveUnknownRewards(rewardStrings), out heroReward, out otherRewards);
}
