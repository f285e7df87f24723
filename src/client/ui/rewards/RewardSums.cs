using KalnMeta;

namespace KalnClient;

/// <summary>A part of an amount, with the reason for which it was given.</summary>
public sealed record LootPart(LootSource Source, IAdditionalLootSourceData? Data, int Amount)
{
    /// <summary>Whether the part is an addition to the usual amount.</summary>
    public bool IsExtra => Source is LootSource.LightningVictory or LootSource.LootMultiplier or LootSource.LiveEvent;

    /// <summary>The icon for the reason.</summary>
    public string Sign => Source == LootSource.LightningVictory ? "energy" : "plus";
}

/// <summary>The reasons for an amount, when there are several.</summary>
public sealed record LootParts(IReadOnlyList<LootPart> All) : IAdditionalLootSourceData;

/// <summary>Marks a reward that is given after a defeat as well.</summary>
public sealed record LootOfAnyOutcome : IAdditionalLootSourceData;

/// <summary>Marks a reward that is drawn from a table, without a battle.</summary>
public sealed record LootOfTable : IAdditionalLootSourceData;

/// <summary>Adds up rewards of the same thing, so that one card shows the whole amount.</summary>
public static class RewardSums
{
    /// <summary>Adds up the rewards of each thing, in the order in which they came first. The original rewards are not changed.</summary>
    public static List<LootReward> Sum(this IEnumerable<LootReward> rewards)
    {
        List<(LootReward Sum, List<LootPart> Parts)> sums = [];
        // Rewards for stars count as those for the victory, as the difference does not matter after the battle.
        foreach (var loot in rewards.Select(it => it.Source is >= LootSource.Star1 and <= LootSource.Star3 ? it with { Source = LootSource.Base } : it).GroupRewardsByTypeAndLootSource())
        {
            var known = sums.FindIndex(it => it.Sum.Reward.IsSameKind(loot.Reward));
            if (known < 0)
            {
                sums.Add((loot, [.. PartsOf(loot)]));
                continue;
            }
            var (sum, parts) = sums[known];
            sum.Reward!.Amount += loot.Reward!.Amount;
            foreach (var part in PartsOf(loot)) Add(parts, part);
            sums[known] = (sum with { Source = (parts.Find(part => !part.IsExtra) ?? parts[0]).Source, AdditionalLootSourceData = parts.Count > 1 ? new LootParts(parts) : parts[0].Data }, parts);
        }
        return sums.ConvertAll(it => it.Sum);
    }

    /// <inheritdoc cref="Sum(IEnumerable{LootReward})"/>
    public static List<Reward> Sum(this IEnumerable<Reward> rewards) => [.. rewards.Select(it => new LootReward { Reward = it }).Sum().Select(it => it.Reward!)];

    /// <summary>Adds up possible rewards of the same thing with the same reason and probability.</summary>
    public static List<PossibleReward> Sum(this IEnumerable<PossibleReward> rewards) =>
    [
        .. rewards.GroupBy(it => (it.Source, it.Reward?.Type, it.Reward?.Id, it.Reward?.ResourceCategory, it.Probability, it.MinAmount != it.MaxAmount)).Select(same => same.Count() == 1 ? same.First() : same.First() with
        {
            Reward = same.First().Reward?.WithAmount(same.Sum(it => it.Reward!.Amount)), MinAmount = same.Sum(it => it.MinAmount), MaxAmount = same.Sum(it => it.MaxAmount),
        }),
    ];

    /// <summary>Removes the reason from rewards that don't depend on the battle's result, as they would be explained as those for a victory.</summary>
    public static IEnumerable<LootReward> ForAnyOutcome(this IEnumerable<LootReward> rewards) => rewards.Select(it => it.Source == LootSource.Base ? it with { Source = LootSource.Chest } : it);

    /// <summary>The additional parts of the rewards, each with its reward.</summary>
    public static IEnumerable<(Reward Reward, LootPart Part)> GetExtras(this IEnumerable<LootReward> sums) =>
        from sum in sums where sum.Reward != null from part in PartsOf(sum) where part.IsExtra select (sum.Reward, part);

    private static IEnumerable<LootPart> PartsOf(LootReward loot) => loot.AdditionalLootSourceData is LootParts parts ? parts.All
        : [new(loot.Source == LootSource.Chance ? LootSource.Base : loot.Source, loot.AdditionalLootSourceData, loot.Reward?.Amount ?? 0)];

    private static void Add(List<LootPart> parts, LootPart part)
    {
        var known = parts.FindIndex(it => it.Source == part.Source && Equals(it.Data, part.Data));
        if (known < 0) parts.Add(part);
        else parts[known] = parts[known] with { Amount = parts[known].Amount + part.Amount };
    }
}
