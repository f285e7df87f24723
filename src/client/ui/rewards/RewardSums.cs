using KalnMeta;

namespace KalnClient;

/// <summary>A part of an amount, and what it was given for.</summary>
public sealed record LootPart(LootSource Source, IAdditionalLootSourceData? Data, int Amount)
{
    /// <summary>It came on top of what anybody gets there.</summary>
    public bool IsExtra => Source is LootSource.LightningVictory or LootSource.LootMultiplier or LootSource.LiveEvent;

    /// <summary>The sign of what it came for.</summary>
    public string Sign => Source == LootSource.LightningVictory ? "energy" : "plus";
}

/// <summary>What an amount was given for, where that is more than one thing.</summary>
public sealed record LootParts(IReadOnlyList<LootPart> All) : IAdditionalLootSourceData;

/// <summary>Whoever fights to the end gets it, won or lost.</summary>
public sealed record LootOfAnyOutcome : IAdditionalLootSourceData;

/// <summary>It comes, or something else, without a battle.</summary>
public sealed record LootOfTable : IAdditionalLootSourceData;

/// <summary>Players get so much of a thing, however many times it was drawn: one card shows it all.</summary>
public static class RewardSums
{
    /// <summary>Each thing once, in the order in which they came first. The rewards themselves stay as they are.</summary>
    public static List<LootReward> Sum(this IEnumerable<LootReward> rewards)
    {
        List<(LootReward Sum, List<LootPart> Parts)> sums = [];
        // Once a battle is won, it no longer matters what came for its stars.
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

    /// <summary>What can be won several times for the same reason, as one.</summary>
    public static List<PossibleReward> Sum(this IEnumerable<PossibleReward> rewards) =>
    [
        .. rewards.GroupBy(it => (it.Source, it.Reward?.Type, it.Reward?.Id, it.Reward?.ResourceCategory, it.Probability, it.MinAmount != it.MaxAmount)).Select(same => same.Count() == 1 ? same.First() : same.First() with
        {
            Reward = same.First().Reward?.WithAmount(same.Sum(it => it.Reward!.Amount)), MinAmount = same.Sum(it => it.MinAmount), MaxAmount = same.Sum(it => it.MaxAmount),
        }),
    ];

    /// <summary>Where it is yours however the battle ended, nobody is told that it was for the victory.</summary>
    public static IEnumerable<LootReward> ForAnyOutcome(this IEnumerable<LootReward> rewards) => rewards.Select(it => it.Source == LootSource.Base ? it with { Source = LootSource.Chest } : it);

    /// <summary>What came on top of the usual, with the reward that it belongs to.</summary>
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
