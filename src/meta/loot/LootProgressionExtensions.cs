/*
 * Lets callers ask the loot progression what reward texts may give, or draw one, without naming
 * the chest source each time, and reads a unit id out of the name of a drop table.
 */
using KalnCore;

namespace KalnMeta;

public static class LootProgressionExtensions
{
    public static PossibleReward CalculatePossibleReward(this ILootProgression lootProgression, PossibleRewardString possibleRewardString) =>
        lootProgression.CalculatePossibleReward(possibleRewardString.GetStringValue()!, LootSource.Chest, null, null);

    /// <summary>
    /// A null list gives an empty one, so the result can be used without a check.
    /// </summary>
    public static List<PossibleReward> CalculatePossibleRewards(this ILootProgression lootProgression, IEnumerable<PossibleRewardString>? possibleRewardStrings) =>
        [.. possibleRewardStrings?.Select(lootProgression.CalculatePossibleReward) ?? []];

    public static List<PossibleReward> CalculatePossibleRewardsAndRemoveUnknownRewards(
        this ILootProgression lootProgression, IEnumerable<PossibleRewardString>? possibleRewardStrings)
    {
        List<PossibleReward> rewards = lootProgression.CalculatePossibleRewards(possibleRewardStrings);
        // An entry whose Reward is null stays in the list, because null compared with true is
        // false.
        rewards.RemoveAll(reward => reward.Reward?.IsUnknownOrHidden() == true);
        return rewards;
    }

    /// <summary>Draws one reward and gives it to the player.</summary>
    public static LootResult ProcessRewardsLocally(
        this ILootProgression lootProgression, IRandomGenerator random, PossibleRewardString possibleRewardString, ICollection<LootBonus>? lootBonusesToApply,
        IBreadcrumbLogger? breadcrumbLogger) =>
        lootProgression.ProcessRewardsLocally(
            random, [new Loot(LootSource.Chest, possibleRewardString.GetStringValue()!)], lootBonusesToApply, breadcrumbLogger, LootSource.Chest, null);
}

public static class LootExtensions
{
    /// <summary>The hero whose shards a "chance of" table gives.</summary>
    public static string ChanceOfDropTableNameToUnitId(string chanceOfDropTableName)
    {
        // The unit is the second part between underscores, or the whole name if it has none:
        // "a_b%5:2_c" gives "b%5:2", which the next step cuts to "b".
        string unit = chanceOfDropTableName.Split('_') is [_, var second, ..] ? second : chanceOfDropTableName;
        return unit.Split('%')[0].Split(':')[0];
    }
}
