/*
 * Works out the chance and amount of each reward in chests and drop tables without drawing any.
 * For each request DropChanceCalculator hands the player's present state and the loot config to a
 * new DropChanceTree; PossibleRewardUtil does so with a fixed player who has nothing. In the tree,
 * BuildTable decides how a table is shown and BuildContents turns its rows into chances, and the
 * two call each other for tables inside tables. ApplyAmounts multiplies amounts in after a table
 * is built. GetStackedEntries is a separate step on a finished result, and it changes the entries
 * it is given.
 */
using KalnCore;

namespace KalnMeta;

public sealed class DropChanceCalculator(
    ILootCalculator lootCalculator, IPlayerProgression playerProgression, IProductProgression productProgression, IUnitProgression unitProgression,
    ILootProgression lootProgression, GameConfigDto gameConfigDto, INewPlayerBoostProgression playerBoostProgression) : IDropChanceCalculator
{
    /// <summary>
    /// A tree gets its loot part when it is created, so a config set by UpdateConfig takes effect
    /// with the next call that builds one.
    /// </summary>
    private GameConfigDto _gameConfig = gameConfigDto;

    public void UpdateConfig(GameConfigDto gameConfig) => _gameConfig = gameConfig;

    public List<DropChanceEntry> BuildDropChanceTree(ChestId chestId, bool applyMercyState)
    {
        // One tree can serve the whole chest, because its path of open tables is empty again after
        // each Build.
        DropChanceTree tree = NewTree(applyMercyState, useRewardViews: false);
        return [.. productProgression.GetChestConfigRewards(chestId).SelectMany(tree.Build)];
    }

    public List<DropChanceEntry> BuildDropChanceTree(string dropTableId, bool applyMercyState, bool useProbabilityHandlingForRewardList) =>
        NewTree(applyMercyState, useProbabilityHandlingForRewardList).Build(dropTableId);

    public List<DropChanceEntry> BuildDropChanceTree(List<PossibleReward> possibleRewards, bool applyMercyState, bool useProbabilityHandlingForRewardList)
    {
        DropChanceTree tree = NewTree(applyMercyState, useProbabilityHandlingForRewardList);
        return [.. possibleRewards.SelectMany(tree.Build)];
    }

    public List<DropChanceEntry> GetRewardList(string dropTableId) => BuildDropChanceTree(dropTableId, applyMercyState: false, useProbabilityHandlingForRewardList: true);

    public List<PossibleReward> GetPossibleRewards(string dropTableId, LootSource lootSource) => [.. GetPossibleRewards(
        BuildDropChanceTree(dropTableId, applyMercyState: false, useProbabilityHandlingForRewardList: false), lootSource)];

    /// <summary>
    /// Flattens the tree by putting an entry's content in its place, at each level. A table with
    /// empty content gives nothing, while one whose content is null is kept as a reward itself.
    /// </summary>
    private static IEnumerable<PossibleReward> GetPossibleRewards(List<DropChanceEntry> dropChanceEntries, LootSource lootSource) => dropChanceEntries.SelectMany(
        entry => entry.Entries != null ? GetPossibleRewards(entry.Entries, lootSource) : [GetPossibleReward(entry, lootSource)]);

    /// <summary>
    /// The chance stays a fraction, so 0.25 here corresponds to 25 in the result of
    /// LootCalculator.CalculatePossibleReward.
    /// </summary>
    private static PossibleReward GetPossibleReward(DropChanceEntry dropChanceEntry, LootSource lootSource) => new()
    {
        Reward = dropChanceEntry.Reward, Source = lootSource, HasProbability = dropChanceEntry.Probability < 1, Probability = dropChanceEntry.Probability,
        MinAmount = dropChanceEntry.MinAmount ?? 0, MaxAmount = dropChanceEntry.MaxAmount ?? 0,
    };

    /// <summary>
    /// Asks the progressions anew for each tree. The misses are passed even without
    /// applyMercyState, but the tree then ignores them.
    /// </summary>
    private DropChanceTree NewTree(bool applyMercyState, bool useRewardViews) => new(
        lootCalculator, _gameConfig.loot,
        new(
            playerProgression.GetPowerLevel(), unitProgression.GetUnlockedUnitIds(), lootProgression.GetEligibleUnits(),
            productProgression.GetCompletedOfferLiveEventIds(), playerBoostProgression.GetActiveDropTableTags(), lootProgression.GetMercyMissState()),
        applyMercyState, useRewardViews);

    /// <summary>Joins equal entries, and adds up fixed amounts of the same reward. The entries' amounts are changed.</summary>
    public static List<StackedEntry> GetStackedEntries(IEnumerable<DropChanceEntry> dropChanceEntries)
    {
        List<StackedEntry> equal = [.. dropChanceEntries
            .GroupBy(entry => (entry.Id, entry.Reward.ResourceCategory, entry.MinAmount, entry.MaxAmount))
            .Select(group => new StackedEntry(group.First(), group.Count()))];
        Dictionary<(string?, ResourceCategory?, int?, int?, bool), StackedEntry> stacked = [];
        List<StackedEntry> result = [];
        foreach (StackedEntry next in equal)
        {
            DropChanceEntry entry = next.Entry;
            bool isCertain = entry.Probability == 1 && entry.MinAmount == entry.MaxAmount;
            // A certain reward with a fixed amount has no amounts in its key, so 5 and 10 of the
            // same reward meet and are summed. Ranges and uncertain rewards keep theirs and stay
            // apart.
            var key = (entry.Id, entry.Reward.ResourceCategory, isCertain ? null : entry.MinAmount, isCertain ? null : entry.MaxAmount, isCertain);
            if (stacked.TryAdd(key, next)) result.Add(next);
            else Merge(stacked[key], next);
        }
        return result;
    }

    /// <summary>
    /// Puts the total of both into the first entry: 5 with multiplier 2 and 10 with multiplier 1
    /// give 5 * 2 + 10 * 1 = 20.
    /// </summary>
    private static void Merge(StackedEntry into, StackedEntry other)
    {
        DropChanceEntry entry = into.Entry;
        entry.MinAmount = (entry.MinAmount ?? 1) * into.AmountMultiplier + other.Entry.MinAmount * other.AmountMultiplier;
        entry.MaxAmount = entry.MaxAmount * into.AmountMultiplier + other.Entry.MaxAmount * other.AmountMultiplier;
        // The amounts now contain the multiplier. Without this reset, a third entry would make the
        // sum be multiplied again.
        into.AmountMultiplier = 1;
        into.AmountAdditive++;
    }
}

/// <summary>Tells which rewards are possible for any player, from the configuration alone.</summary>
public static class PossibleRewardUtil
{
    /// <summary>A player who has nothing yet.</summary>
    private static readonly PlayerStateInfo _newPlayer = new(new Level(1), [], [], [], [], null);

    public static List<PossibleReward> CalculatePossibleRewards(ILootCalculator lootCalculator, IEnumerable<PossibleRewardString>? possibleRewardStrings) =>
        [.. possibleRewardStrings?.Select(text => lootCalculator.CalculatePossibleReward(text.GetStringValue()!, LootSource.Chest, null)) ?? []];

    public static List<DropChanceEntry> GetRewardList(ILootCalculator lootCalculator, GameConfigDto gameConfig, string dropTableId) =>
        BuildDropChanceTree(lootCalculator, gameConfig, dropTableId, useProbabilityHandlingForRewardList: true);

    /// <summary>
    /// The player used here has level 1 and empty collections. Empty is not the same as null, which
    /// would switch a condition off.
    /// </summary>
    public static List<DropChanceEntry> BuildDropChanceTree(
        ILootCalculator lootCalculator, GameConfigDto gameConfig, string dropTableId, bool useProbabilityHandlingForRewardList) =>
        new DropChanceTree(lootCalculator, gameConfig.loot, _newPlayer, applyMercyState: false, useProbabilityHandlingForRewardList).Build(dropTableId);
}

/// <summary>Goes through drop tables as one player sees them.</summary>
internal sealed class DropChanceTree(ILootCalculator lootCalculator, LootConfigDto lootConfig, PlayerStateInfo player, bool applyMercyState, bool useRewardViews)
{
    /// <summary>
    /// Bounds the search in GetMercyDetails, which would not end for weights that never make a hit
    /// certain.
    /// </summary>
    private const int MaxMisses = 10000;

    /// <summary>The tables that contain the present one. A table that contains itself is left out.</summary>
    private readonly HashSet<string> _path = [];

    public List<DropChanceEntry> Build(string reference)
    {
        DropTableInfo info = lootCalculator.GetDropTableInfo(reference);
        // A chance out of 0 counts as 0, since the division would give NaN or infinity.
        double probability = info.ProbabilityOutOf == 0 ? 0 : (double)info.ProbabilityChance / info.ProbabilityOutOf;
        if (!lootConfig.dropTables.ContainsKey(info.RewardId))
        {
            return [Leaf(lootCalculator.GetRewardBySpecificName(info.RewardId, info.MinAmount), info.RewardId, probability, info.MinAmount, info.MaxAmount)];
        }
        // Built for a single draw first, then multiplied. For a reference with 2-3, a reward of
        // 5-10 that stands in place of a skipped table becomes 10-30.
        List<DropChanceEntry> entries = BuildTable(info.RewardId, probability, 1, 1, useRewardViews);
        ApplyAmounts(entries, info.MinAmount, info.MaxAmount);
        return entries;
    }

    public List<DropChanceEntry> Build(PossibleReward possible)
    {
        Reward reward = possible.Reward!;
        if (reward.IsDropTable() && lootConfig.dropTables.ContainsKey(reward.Id!)) return BuildEntry(reward.Id!, 1, possible.MinAmount, possible.MaxAmount, useRewardViews);
        // This writes to the caller's Reward object, which the new leaf then shares.
        reward.Amount = possible.MinAmount;
        return [Leaf(reward, lootCalculator.GetConfigStringFromReward(reward), 1, possible.MinAmount, possible.MaxAmount)];
    }

    /// <summary>Builds the entry for a table inside another one.</summary>
    private List<DropChanceEntry> BuildEntry(string id, double probability, int min, int max, bool useViews)
    {
        DropTableConfigDto table = lootConfig.dropTables[id];
        // Gives the table's own entry or, for a skipped table, its content. The check of Id below
        // tells them apart, as a skipped table may hold just one table with content, whose amounts
        // must still be multiplied.
        List<DropChanceEntry> entries = BuildTable(id, probability, min, max, useViews);
        // An entry with a content of its own has got its amounts already.
        if (entries is not [{ Entries: not null } only] || only.Id != id) ApplyAmounts(entries, min, max);
        if (HasHardcodedDrops(table)) entries.ForEach(entry => entry.HasHardcodedDrops = true);
        return entries;
    }

    /// <param name="useViews">Whether reward lists may show a simpler table in place of this one. Below a table without such a view, none is used.</param>
    private List<DropChanceEntry> BuildTable(string id, double probability, int min, int max, bool useViews)
    {
        // A table that is already open further up gives no entries, which ends a circle such as A
        // in B in A.
        if (!_path.Add(id)) return [];
        DropTableConfigDto table = lootConfig.dropTables[id];
        DropTableRewardViewConfigDto? view = useViews ? lootConfig.dropTableRewardViews?.GetValueOrDefault(id) : null;
        DropTableProbabilityHandling handling = view?.detailedProbabilities ?? table.detailedProbabilities;
        DropChanceEntry entry = new() { Reward = lootCalculator.GetRewardBySpecificName(id, 1), Id = id, Probability = probability, HasHardcodedDrops = HasHardcodedDrops(table) };
        if (handling != DropTableProbabilityHandling.StopHere) entry.Entries = BuildContents(id, table, probability, view != null, out entry.MercyDetails);
        // Removed only after the content is built, so the same table may appear again beside this
        // one but not inside it.
        _path.Remove(id);
        // The content takes the place of the skipped table, so the mark for fixed first draws must
        // move to the children or it would be lost.
        if (handling == DropTableProbabilityHandling.SkipStep)
        {
            if (entry.HasHardcodedDrops) entry.Entries!.ForEach(child => child.HasHardcodedDrops = true);
            return entry.Entries!;
        }
        entry.HasHardcodedDrops |= entry.Entries?.Exists(child => child.HasHardcodedDrops) == true;
        // These amounts belong to the table as a whole; its content keeps the amounts of one draw.
        if (handling == DropTableProbabilityHandling.GoDeeper) (entry.MinAmount, entry.MaxAmount) = (min, max);
        return [entry];
    }

    private List<DropChanceEntry> BuildContents(string id, DropTableConfigDto table, double probability, bool useViews, out DropChanceWithMercyDetails? mercyDetails)
    {
        mercyDetails = null;
        List<KalnRewardConfigDto> entries = LootCalculator.FindRewardsFromTables(id, lootConfig.dropTables, player);
        DropTableType type = DropTableTypes.GetDropTableTypeFromConfig(table.type);
        if (type == DropTableType.PowerLevel)
        {
            // Weights play no part here. Of found entries for levels 1, 5 and 10, only the one for
            // 10 is used, with the table's whole chance; if none is left, the content is empty.
            return entries.Where(entry => !entry.minPowerLevel.IsLocked).MaxBy(entry => entry.minPowerLevel) is { } reached ? Add(reached, probability) : [];
        }
        DropTableMercyConfigDto? mercy = type == DropTableType.Mercy && applyMercyState ? table.mercy : null;
        int misses = mercy?.counterName is { } counter ? player.MercyMissesState?.GetValueOrDefault(counter) ?? 0 : 0;
        // Shares refer to the entries found for this player, not to all configured ones. In a
        // weighted table reached with 0.5, a weight of 1 out of 4 gives 0.25 * 0.5 = 0.125.
        long total = entries.Sum(entry => WeightOf(entry, misses));
        if (mercy != null) mercyDetails = GetMercyDetails(entries, mercy.threshold, misses, probability);
        return [.. entries.SelectMany(entry => Add(entry, type == DropTableType.DropAll ? 1 : Share(WeightOf(entry, misses), total) * probability))];

        long WeightOf(KalnRewardConfigDto entry, int misses) => mercy == null ? entry.weight : AdjustedWeight(entry, misses, mercy.threshold);

        List<DropChanceEntry> Add(KalnRewardConfigDto entry, double chance)
        {
            // An amountMax below amountMin is raised to it, so 5 and 0 mean exactly 5.
            int max = Math.Max(entry.amountMin, entry.amountMax);
            return entry.type == LootCalculator.REWARD_TYPE_DROP_TABLE
                ? BuildEntry(entry.reward, chance, entry.amountMin, max, useViews)
                : [Leaf(lootCalculator.GetRewardBySpecificName(entry.reward, entry.amountMin), entry.reward, chance, entry.amountMin, max)];
        }
    }

    private static DropChanceWithMercyDetails GetMercyDetails(List<KalnRewardConfigDto> entries, int threshold, int misses, double probability)
    {
        List<KalnRewardConfigDto> targets = entries.FindAll(entry => entry.isMercyTarget);
        double chance = ChanceAfter(misses), usual = Share(targets.Sum(entry => (long)entry.weight), entries.Sum(entry => (long)entry.weight)) * probability;
        // Finds the first roll that must hit, counted from no misses and not from the player's
        // count. The demand for a hit weight of at least 1 keeps a table without any weight from
        // passing as 0 == 0.
        int rolls = 1;
        while (rolls <= MaxMisses && !(Hits(rolls - 1) >= 1 && Hits(rolls - 1) == All(rolls - 1))) rolls++;
        // If roll 10 is the first certain one, 8 misses leave 10 - 8 = 2 rolls, and after 9 misses
        // the next roll is the hit.
        bool isEverCertain = rolls <= MaxMisses;
        return new()
        {
            isMercySystemActive = misses >= threshold, rollsUntilMercySystemActive = Math.Max(0, threshold - misses), mercySystemActivationThreshold = threshold,
            rollsWithoutHit = misses, chanceOfHit = chance, chanceOfHitIncreaseFromNextMiss = ChanceAfter(misses + 1) - chance,
            chanceOfHitWithoutMercyActive = usual, chanceOfHitFromMercySystem = chance - usual, totalRollsForGuaranteedHit = isEverCertain ? rolls : 0,
            rollsLeftForGuaranteedHit = isEverCertain ? rolls - misses : 0, isNextRollGuaranteedHit = isEverCertain && rolls - misses < 2,
        };

        long Hits(int misses) => targets.Sum(entry => AdjustedWeight(entry, misses, threshold));
        long All(int misses) => entries.Sum(entry => AdjustedWeight(entry, misses, threshold));
        double ChanceAfter(int misses) => Share(Hits(misses), All(misses)) * probability;
    }

    private static long AdjustedWeight(KalnRewardConfigDto entry, int misses, int threshold) => RandomRollWithMercyLootCalculator.GetAdjustedRewardWeight(
        entry.weight, entry.mercyWeightAdjustment, RandomRollWithMercyLootCalculator.GetMercyAdjustmentSteps(misses, threshold));

    /// <summary>
    /// The check for 0 also covers an empty total, which would give NaN. Without the cast, 1 / 4
    /// would be 0.
    /// </summary>
    private static double Share(long weight, long total) => weight == 0 ? 0 : (double)weight / total;
    private static bool HasHardcodedDrops(DropTableConfigDto table) => table.hardcodedDrops is { Count: > 0 };

    private static DropChanceEntry Leaf(Reward reward, string id, double probability, int min, int max) =>
        new() { Reward = reward, Id = id, Probability = probability, MinAmount = min, MaxAmount = max };

    /// <summary>Multiplies the amounts, because whichever entry is drawn is given this many times.</summary>
    private static void ApplyAmounts(List<DropChanceEntry> entries, int min, int max)
    {
        // A maximum of 0 leaves the entries as they are instead of wiping out their amounts.
        // Below, an amount that is null counts as 1 and so takes over min and max.
        if (max == 0) return;
        foreach (DropChanceEntry entry in entries) (entry.MinAmount, entry.MaxAmount) = (min * (entry.MinAmount ?? 1), max * (entry.MaxAmount ?? 1));
    }
}
