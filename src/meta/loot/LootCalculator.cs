/*
 * Turns a reference to a drop table into the rewards a player gets. A draw parses the reference,
 * settles its amount and chance, and then either names the reward directly, takes the next
 * hardcoded drop, or filters the entries of the table and selects from them; entries that are
 * tables themselves lead back into the same path one level deeper. Urn contents, mercy misses and
 * positions in the hardcoded drops live in the loot progression, so Initialize must come before
 * any draw. Random numbers must be used in the same number and order wherever a draw is repeated.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Draws from drop tables. The loot progression remembers what has to be known from one draw to the next, and gives the rewards to the player.</summary>
public sealed partial class LootCalculator(GameConfigDto gameConfig, IKalnLogger logger) : ILootCalculator
{
    /// <summary>No useful table is nested this deeply; a deeper one contains itself.</summary>
    private const int MaxDepth = 20;

    /// <summary>
    /// Read afresh by each step, so a configuration set through UpdateConfig counts from the next
    /// read on.
    /// </summary>
    private GameConfigDto _gameConfig = gameConfig;
    private ILootProgression _lootProgression = null!;

    /// <summary>Sets the loot progression. Called before anything is drawn.</summary>
    public void Initialize(ILootProgression lootProgression) => _lootProgression = lootProgression;
    public void UpdateConfig(GameConfigDto gameConfig) => _gameConfig = gameConfig;

    /// <summary>
    /// Null means that nothing was drawn: the chance was lost, no entry could be selected, or the
    /// nesting went too deep. An empty array means that a draw took place but its entries gave
    /// nothing.
    /// </summary>
    public Reward[]? Calculate(
        IRandomGenerator random, PlayerStateInfo playerStateInfo, string dropTable, IBreadcrumbLogger? breadcrumbLogger, LiveEventId? liveEventId = null) =>
        Calculate(random, playerStateInfo, dropTable, breadcrumbLogger, liveEventId, 0)?.ToArray();

    LootReward? ILootCalculator.CalculateLootMultiplierReward(List<LootReward> loot, LootBonus bonus) => CalculateLootMultiplierReward(loot, bonus);

    /// <summary>The additional amount of a resource for the loot to which a bonus applies, at least 1.</summary>
    public static LootReward? CalculateLootMultiplierReward(List<LootReward> loot, LootBonus bonus)
    {
        // No bonus at all must give null here, since the lower limit of 1 below would otherwise
        // turn it into a reward.
        if (bonus.MultiplierPercentage == 0) return null;
        List<LootReward> matching = loot.FindAll(entry => bonus.AppliesTo(entry.Source) && entry.Reward is { Amount: > 0 } reward
            && reward.IsResourceReward(bonus.ResourceCategory) && reward.Id == bonus.ResourceId);
        if (matching.Count == 0) return null;
        // Summing before dividing rounds only once: amounts of 30 and 25 with 10 percent give 550
        // / 100 = 5, while a single 3 gives 0 and is raised to 1. The sum is a long so that large
        // amounts don't overflow before the clamp.
        long extra = matching.Sum(entry => (long)entry.Reward!.Amount) * bonus.MultiplierPercentage / 100;
        return new()
        {
            Reward = Reward.ForResource(bonus.ResourceCategory, bonus.ResourceId, (int)Math.Clamp(extra, 1, int.MaxValue)), Source = bonus.LootBonusSource,
            AdditionalLootSourceData = bonus.AdditionalLootSourceData,
        };
    }

    /// <summary>The entries of a table that the player can get now.</summary>
    public static List<KalnRewardConfigDto> FindRewardsFromTables(
        string dropTable, Dictionary<string, DropTableConfigDto>? dropTablesConfig, PlayerStateInfo playerStateInfo) =>
        FindRewardsFromTables(dropTable, dropTablesConfig, playerStateInfo, 0);

    /// <summary>
    /// Entries that are tables are looked up by their reward as a plain table id, and one whose
    /// table offers the player nothing is left out, so a draw can't land on an empty table. The
    /// depth ends the search when tables contain each other.
    /// </summary>
    private static List<KalnRewardConfigDto> FindRewardsFromTables(string id, Dictionary<string, DropTableConfigDto>? tables, PlayerStateInfo player, int depth)
    {
        if (tables?.GetValueOrDefault(id) is not { } table)
        {
            QMLogger.LogError($"Reward refers to dropTable {id} that doesn't exist.");
            return [];
        }
        return depth > MaxDepth ? [] : table.rewards.FindAll(entry => Fits(entry.heroUnlocked, player.UnlockedUnits) && Fits(entry.heroEligible, player.EligibleUnits)
            && (entry.offerCompleted.IsNullOrEmpty() || player.CompletedOffers?.Contains(entry.offerCompleted) != false)
            && Fits(entry.eventRunning, player.RunningLiveEventTags)
            && !(!string.IsNullOrEmpty(entry.eventNotRunning) && player.RunningLiveEventTags?.Contains(entry.eventNotRunning) == true)
            && (entry.type != REWARD_TYPE_DROP_TABLE || FindRewardsFromTables(entry.reward, tables, player, depth + 1).Count > 0)
            && entry.minPowerLevel <= player.PowerLevel);

        // A missing requirement fits, and so does a list that is null: what isn't known about the
        // player doesn't exclude an entry. An empty list, however, fails every requirement.
        static bool Fits(string? needed, ICollection<string>? present) => string.IsNullOrEmpty(needed) || present?.Contains(needed) != false;
    }

    /// <summary>Whether nothing has to be drawn now: the reference names a reward, or a table from which the player chooses later.</summary>
    public bool IsDirectReward(string dropTable) => IsDirectReward(GetDropTableInfo(dropTable));
    /// <summary>
    /// A draft table stays undrawn and is handed out as a drop table reward.
    /// </summary>
    private bool IsDirectReward(DropTableInfo info) => !_lootProgression.IsDropTable(info.RewardId) || _lootProgression.GetDropTableType(info.RewardId) == DropTableType.Draft;

    /// <summary>Draws from a reference. The server repeats it, so the order of the draws must not change.</summary>
    private List<Reward>? Calculate(
        IRandomGenerator random, PlayerStateInfo player, string reference, IBreadcrumbLogger? breadcrumbLogger, LiveEventId? liveEventId, int depth)
    {
        logger.Log(
            LogLevel.Info, LogTopic.Loot, "Calculating loot. Power level: {0}, drop table: '{1}', unlocked Units: {2}, eligible units: {3}, RunningLiveEventTags: {4}", player.PowerLevel.GetValue() - 1, reference,
            new Listed(player.UnlockedUnits), new Listed(player.EligibleUnits), new Listed(player.RunningLiveEventTags));
        breadcrumbLogger?.AddBreadcrumb(LogTopic.Loot, "Processing table: {0}", reference);
        // Ends a loop of tables with null, which the callers one level up treat as no rewards.
        if (depth > MaxDepth)
        {
            logger.LogError(LogTopic.Loot, "Drop table {0} leads back to itself.", reference);
            return null;
        }
        DropTableInfo info = GetDropTableInfo(reference);
        // The upper bound of Next is exclusive, so 3 to 7 calls Next(3, 8). A fixed amount uses no
        // random number. This comes before the chance is drawn, so even a lost chance has already
        // used the number for a variable amount.
        int amount = info.MaxAmount > info.MinAmount ? random.Next(info.MinAmount, info.MaxAmount + 1) : info.MinAmount;
        // A chance of 1 in 1 outside a campaign is certain and skips the draw. A campaign always
        // goes through it, so that its misses are counted.
        if (info.ProbabilityChance != 1 || info.ProbabilityOutOf != 1 || info.CampaignId != null)
        {
            if (!IsWon(random, info, reference)) return null;
            Reward named = GetRewardBySpecificName(info.RewardId, amount, liveEventId);
            // Winning a table only opens it; its contents are still drawn below.
            if (!named.IsDropTable()) return [named];
        }

        if (IsDirectReward(info)) return [GetRewardBySpecificName(info.RewardId, amount, liveEventId)];

        DropTableType type = _lootProgression.GetDropTableType(info.RewardId);
        List<string> hardcodedDrops = _gameConfig.loot.dropTables[info.RewardId].hardcodedDrops ?? [];
        int drop = _lootProgression.GetCurrentIndexOfHardcodedDrop(info.RewardId);
        // The first draws from a table follow its list in order, and once the index reaches the
        // end the normal selection takes over. With three hardcoded drops, indexes 0 to 2 are
        // forced and the fourth draw is random.
        if (type != DropTableType.DropAll && drop < hardcodedDrops.Count)
        {
            logger.Log(LogLevel.Info, LogTopic.Loot, "Drop {0} of '{1}' is always '{2}'", drop, info.RewardId, hardcodedDrops[drop]);
            List<Reward>? forced = Calculate(random, player, hardcodedDrops[drop], null, null, depth + 1);
            // Moves on even if the forced drop gave nothing. As this happens after the nested
            // draw, a drop that names its own table would meet the same index again until the
            // depth limit stops it.
            _lootProgression.IncrementIndexOfHardcodedDrop(info.RewardId);
            return forced;
        }

        List<KalnRewardConfigDto> entries = FindRewardsFromTables(info.RewardId, _gameConfig.loot.dropTables, player);
        List<Reward> rewards = [];
        if (type == DropTableType.DropAll)
        {
            for (int i = 0; i < info.MinAmount; i++)
            {
                // Each round draws nested tables anew, so two rounds can give different rewards.
                foreach (KalnRewardConfigDto entry in entries) rewards.AddRange(Calculate(random, player, entry, breadcrumbLogger, depth) ?? []);
            }
        }
        else
        {
            if (Select(random, type, info.RewardId, entries) is not { } selected) return null;
            rewards.AddRange(Calculate(random, player, selected, breadcrumbLogger, depth) ?? []);
            // One selection is multiplied instead of drawn again: an amount of 3 and a selected 50
            // gold give 150 gold, not three separate draws.
            rewards.ForEach(reward => reward.Amount *= amount);
        }
        breadcrumbLogger?.AddBreadcrumb(LogTopic.Loot, "calculated rewards for {0}: [{1}]", reference, string.Join(", ", rewards));
        return rewards;
    }

    /// <summary>Makes the text of a list only when a log needs it.</summary>
    private readonly record struct Listed(IEnumerable<string>? Items)
    {
        public override string ToString() => Items == null ? "null" : $"[{string.Join(", ", Items)}]";
    }

    /// <summary>
    /// Resolves one entry of a table. An entry that is a table is drawn one level deeper, without a
    /// live event id.
    /// </summary>
    private List<Reward>? Calculate(IRandomGenerator random, PlayerStateInfo player, KalnRewardConfigDto entry, IBreadcrumbLogger? breadcrumbLogger, int depth)
    {
        // Unlike the amount of a reference, this uses a random number whenever the maximum is at
        // least 1, even if both limits are equal. Skipping it then would shift all later draws.
        int amount = entry.amountMax >= 1 ? random.Next(entry.amountMin, entry.amountMax + 1) : entry.amountMin;
        if (entry.type != REWARD_TYPE_DROP_TABLE) return [GetRewardBySpecificName(entry.reward, amount)];
        if (_lootProgression.GetDropTableType(entry.reward) == DropTableType.DropAll)
        {
            List<Reward> all = [];
            // A table that drops everything is run through once per amount, so that its nested
            // tables are drawn separately each time.
            for (int i = 0; i < amount; i++) all.AddRange(Calculate(random, player, entry.reward, breadcrumbLogger, null, depth + 1) ?? []);
            return all;
        }
        // Any other table is drawn once and its result multiplied.
        List<Reward>? rewards = Calculate(random, player, entry.reward, breadcrumbLogger, null, depth + 1);
        rewards?.ForEach(reward => reward.Amount *= amount);
        return rewards;
    }

    /// <summary>
    /// Draws between winning and losing as if they were entries of a table. Without a campaign or
    /// an LHEId it is a plain roll.
    /// </summary>
    private bool IsWon(IRandomGenerator random, DropTableInfo info, string reference)
    {
        CampaignMercyWeightAdjustmentDto? adjustment = _gameConfig.globalValues.campaignMercyWeightAdjustment;
        // A chance of 3 in 10 becomes the weights 3 and 7. The adjustments matter only in the
        // campaign branch, where each mercy step changes both weights.
        List<KalnRewardConfigDto> outcomes =
        [
            new() { reward = CHANCE_OF_REWARD_WON, weight = info.ProbabilityChance, isMercyTarget = true, mercyWeightAdjustment = adjustment?.success },
            new() { reward = CHANCE_OF_REWARD_LOST, weight = info.ProbabilityOutOf - info.ProbabilityChance, mercyWeightAdjustment = adjustment?.fail },
        ];
        KalnRewardConfigDto? selected;
        if (info.CampaignId != null)
        {
            selected = RandomRollWithMercyLootCalculator.GetRandomRollSelectionWithMercy(
                random, outcomes, info.CampaignId, info.MercyActivationThreshold, _lootProgression, logger);
        }
        else
        {
            // Without an LHEId the type stays Unknown, so the urn below is only used when there is
            // an id to keep it under.
            DropTableType type = info.LHEId == null ? DropTableType.Unknown : DropTableTypes.GetDropTableTypeFromConfig(_gameConfig.globalValues.lheChanceOfDropType);
            if (type is not (DropTableType.Unknown or DropTableType.RandomRoll or DropTableType.UrnOfBalls))
            {
                // Only logged: the line below still makes a plain random roll for such a type.
                logger.LogError(LogTopic.Loot, "Unexpected drop table type: {0} for dropTable {1}", type, reference);
            }
            // In an urn, 3 in 10 means exactly three wins in each full round of ten draws, as long
            // as the weights stay the same.
            selected = type == DropTableType.UrnOfBalls ? GetUrnOfBallsSelection(random, info.LHEId!, outcomes) : GetRandomRollSelection(random, outcomes);
        }
        // No selection, which happens when both weights are 0 or less, counts as lost.
        return selected?.reward == CHANCE_OF_REWARD_WON;
    }

    private KalnRewardConfigDto? Select(IRandomGenerator random, DropTableType type, string id, List<KalnRewardConfigDto> entries)
    {
        switch (type)
        {
            // The entries are already limited to the player's power level, so the highest minimum
            // is the best one reached. An empty list gives null.
            case DropTableType.PowerLevel: return entries.MaxBy(entry => entry.minPowerLevel);
            case DropTableType.RandomRoll: return GetRandomRollSelection(random, entries);
            case DropTableType.UrnOfBalls: return GetUrnOfBallsSelection(random, id, entries);
            // A mercy table without a counter name falls through to the default and gives nothing,
            // as there is nowhere to count its misses.
            case DropTableType.Mercy when _gameConfig.loot.dropTables[id].mercy is { counterName: { } counter } mercy:
                return RandomRollWithMercyLootCalculator.GetRandomRollSelectionWithMercy(random, entries, counter, mercy.threshold, _lootProgression, logger);
            default: return null;
        }
    }

    private KalnRewardConfigDto? GetRandomRollSelection(IRandomGenerator random, List<KalnRewardConfigDto> entries)
    {
        KalnRewardConfigDto? selected = Roll(random, entries, entry => entry.weight);
        if (selected != null) logger.Log(LogLevel.Info, LogTopic.Loot, "  Random roll result is {0}", selected.reward);
        return selected;
    }

    /// <summary>Draws from an urn, which holds as many balls for each entry as its weight says. Drawn balls stay out until the urn is empty and filled again.</summary>
    private KalnRewardConfigDto? GetUrnOfBallsSelection(IRandomGenerator random, string urn, List<KalnRewardConfigDto> entries)
    {
        // Without this, the check for an empty urn would hold for an empty list and clear the urn
        // although nothing was drawn.
        if (entries.Count == 0) return null;
        // The entries open to the player or their weights may have changed since the last draw,
        // leaving no ball for any of them. The rolls must be read after this, or the old counts
        // would be used.
        ClearUrnIfNecessary();
        Dictionary<string, int> rolls = _lootProgression.GetRolls(urn);
        // The balls still left: weight 3 with 2 drawn counts as 1. Balls are counted by reward
        // name, so entries with the same name share their count.
        KalnRewardConfigDto? selected = Roll(random, entries, entry => entry.weight - rolls.GetValueOrDefault(entry.reward));
        if (selected == null) return null;
        _lootProgression.AddRollLocally(urn, selected.reward);
        // Refills right after the last ball, so the stored state doesn't stay at an empty urn.
        ClearUrnIfNecessary();
        return selected;

        void ClearUrnIfNecessary()
        {
            Dictionary<string, int> drawn = _lootProgression.GetRolls(urn);
            // Entries with a weight below 1 have no balls and must not keep the urn from counting
            // as empty.
            if (entries.TrueForAll(entry => entry.weight < 1 || drawn.GetValueOrDefault(entry.reward) >= entry.weight)) _lootProgression.ClearUrnLocally(urn);
        }
    }

    /// <summary>Draws an entry by weight. Without any weight no random number is used.</summary>
    internal static KalnRewardConfigDto? Roll(IRandomGenerator random, List<KalnRewardConfigDto> entries, Func<KalnRewardConfigDto, int> weightOf)
    {
        // Negative weights count as 0 here and in the search below; both must agree, or the roll
        // could end without an entry.
        int total = entries.Sum(entry => Math.Max(0, weightOf(entry)));
        if (total == 0) return null;
        int roll = random.Next(0, total);
        // Takes off weights in list order until the roll falls below 0. With weights 5, 0 and 3,
        // rolls 0 to 4 hit the first entry and 5 to 7 the third. The order of the list therefore
        // decides the result for a given random number.
        return entries.Find(entry => (roll -= Math.Max(0, weightOf(entry))) < 0);
    }
}

/// <summary>Draws with better chances after too many rolls without a hit.</summary>
public static class RandomRollWithMercyLootCalculator
{
    /// <summary>Draws an entry and counts the roll as a hit or a miss.</summary>
    public static KalnRewardConfigDto? GetRandomRollSelectionWithMercy(
        IRandomGenerator random, List<KalnRewardConfigDto> rewardsToSelectFrom, string mercyStateIdentifier, int mercyActivationThreshold,
        ILootProgression lootProgression, IKalnLogger logger)
    {
        // Read before this roll is counted. With a threshold of 10, 9 misses give 0 steps, 10 give
        // 1 and 12 give 3.
        int steps = GetMercyAdjustmentSteps(lootProgression.GetMercyMisses(mercyStateIdentifier), mercyActivationThreshold);
        KalnRewardConfigDto? selected = LootCalculator.Roll(
            random, rewardsToSelectFrom, entry => GetAdjustedRewardWeight(entry.weight, entry.mercyWeightAdjustment, steps));
        // Nothing could be drawn, so this is neither a hit nor a miss and the counter stays.
        if (selected == null) return null;
        logger.Log(LogLevel.Info, LogTopic.Loot, "  Mercy Random roll result is {0}", selected.reward);
        if (selected.isMercyTarget) lootProgression.ResetMercyMisses(mercyStateIdentifier);
        else lootProgression.AddMercyMiss(mercyStateIdentifier);
        return selected;
    }

    /// <summary>By how many steps the chance is raised. The roll that would reach the threshold is already the first with a better chance.</summary>
    public static int GetMercyAdjustmentSteps(int mercyMisses, int mercyActivationThreshold) => Math.Max(0, mercyMisses - mercyActivationThreshold + 1);

    /// <summary>
    /// With 3 steps, a weight of 3 and an adjustment of 2 becomes 9, and a weight of 7 with -2
    /// becomes 1. One more step would make the latter -1, which is held at 0. Without an adjustment
    /// the weight stays.
    /// </summary>
    public static int GetAdjustedRewardWeight(int rewardBaseWeight, int? mercyWeightAdjustment, int mercyAdjustmentSteps) =>
        Math.Max(0, rewardBaseWeight + mercyAdjustmentSteps * (mercyWeightAdjustment ?? 0));

    /// <summary>The difference between two chances, in percent of the greater one.</summary>
    public static double ProbabilityDiff(int probabilityChance, int probabilityOutOf, int probabilityChanceWithMercyAndOneMiss, int probabilityChanceOutOfWithMercyAndOneMiss) =>
        Math.Abs((double)probabilityChance * probabilityChanceOutOfWithMercyAndOneMiss - (double)probabilityChanceWithMercyAndOneMiss * probabilityOutOf)
        / ((double)probabilityOutOf * probabilityChanceOutOfWithMercyAndOneMiss) * 100;
}

public static class DropTableTypes
{
    /// <summary>
    /// Null and unlisted texts give Unknown. IsWon then makes a plain roll, while Select finds
    /// nothing to draw.
    /// </summary>
    public static DropTableType GetDropTableTypeFromConfig(string? dropTableType) => dropTableType switch
    {
        LootProgression.TABLE_TYPE_DRAFT => DropTableType.Draft,
        LootProgression.TABLE_TYPE_POWER_LEVEL => DropTableType.PowerLevel,
        LootProgression.TABLE_TYPE_RANDOM_ROLL => DropTableType.RandomRoll,
        LootProgression.TABLE_TYPE_URN_OF_BALLS => DropTableType.UrnOfBalls,
        LootProgression.TABLE_TYPE_DROP_ALL => DropTableType.DropAll,
        LootProgression.TABLE_TYPE_MERCY => DropTableType.Mercy,
        _ => DropTableType.Unknown,
    };
}
