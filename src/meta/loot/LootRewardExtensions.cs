namespace KalnMeta;

public static class LootRewardExtensions
{
    /// <summary>Rewards that differ in nothing but their amount become one. They keep the order of the first of each.</summary>
    /// <param name="joinsStars">Once a battle is won, it no longer matters what came for its stars.</param>
    public static List<LootReward> GroupRewardsByTypeAndLootSource(this IEnumerable<LootReward> rewards, bool joinsStars = false)
    {
        List<LootReward> groups = [];
        foreach (LootReward loot in rewards)
        {
            int known = groups.FindIndex(group => (group.Source == loot.Source || joinsStars && IsOfVictory(group) && IsOfVictory(loot)) && IsSameKind(group.Reward!, loot.Reward!));
            if (known < 0)
            {
                groups.Add(loot.CreateCopy());
                continue;
            }
            groups[known].Reward!.Amount += loot.Reward!.Amount;
            if (groups[known].Source != loot.Source) groups[known] = groups[known] with { Source = LootSource.Base };
        }
        return groups;

        static bool IsOfVictory(LootReward loot) => loot.Source is LootSource.Base or LootSource.Star1 or LootSource.Star2 or LootSource.Star3 or LootSource.Chance;
    }

    private static bool IsSameKind(Reward a, Reward b) => a.Type == b.Type && a.Id == b.Id && a.ResourceCategory == b.ResourceCategory && a.LiveEventId == b.LiveEventId;
}
