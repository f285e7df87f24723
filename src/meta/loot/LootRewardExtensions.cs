/*
 * Merges loot entries by adding up the amounts of those with the same source and the same kind of
 * reward.
 */
namespace KalnMeta;

public static class LootRewardExtensions
{
    public static IEnumerable<Reward?> IterateOverRewards(this IEnumerable<LootReward> rewards) => rewards.Select(loot => loot.Reward);

    /// <summary>Joins rewards that differ only in their amount, in the order in which each kind comes first.</summary>
    public static List<LootReward> GroupRewardsByTypeAndLootSource(this IEnumerable<LootReward> rewards)
    {
        List<LootReward> groups = [];
        foreach (LootReward loot in rewards)
        {
            int known = groups.FindIndex(group => group.Source == loot.Source && IsSameKind(group.Reward, loot.Reward));
            // A group starts from a copy, because later amounts are added to it and must not
            // change the caller's reward.
            if (known < 0) groups.Add(loot.CreateCopy());
            else if (groups[known].Reward is { } reward) reward.Amount += loot.Reward!.Amount;
        }
        return groups;
    }

    /// <summary>
    /// Two nulls count as the same kind; a null and a reward do not.
    /// </summary>
    public static bool IsSameKind(this Reward? a, Reward? b) =>
        a?.Type == b?.Type && a?.Id == b?.Id && a?.ResourceCategory == b?.ResourceCategory && a?.LiveEventId == b?.LiveEventId;
}
