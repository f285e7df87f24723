/*
 * Parses references to rewards and finds the conditions for getting a reward out of a drop table.
 * GetDropTableInfo splits the text, and CalculatePossibleReward builds on it to give chances as
 * percentages. For a campaign, AddMercy also fills in the chances after the present misses and
 * after one more, from the miss count in the loot progression and the adjustment in the game
 * config. GetRewardDropRequirementsRewardInDropTable is independent of this: it searches nested
 * tables and joins the conditions on the way with Merge.
 */
using System.Globalization;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Reads references to rewards: a name, then ":" and an amount or two joined by "-", then "%" and a chance such as "1/4". A part before a "#" names a campaign or event that counts its own rolls without a hit.
/// </summary>
public sealed partial class LootCalculator
{
    private const string LinearHeroEvent = "LHE";

    /// <summary>
    /// For "gems:2-5%1/4" this gives the name "gems", the amounts 2 and 5, and a chance of 1 out of
    /// 4. A bare "gems" keeps the amount 1 and the chance 1 out of 1.
    /// </summary>
    public DropTableInfo GetDropTableInfo(string dropTable)
    {
        DropTableInfo info = new()
        {
            ProbabilityChance = 1, ProbabilityOutOf = 1, ProbabilityChanceWithMercy = 1, ProbabilityOutOfWithMercy = 1, ProbabilityChanceWithMercyAndOneMiss = 1,
            ProbabilityChanceOutOfWithMercyAndOneMiss = 1, MercyActivationThreshold = 1,
        };
        string rest = dropTable;
        // Without a "#" there is only one piece, so the pattern fails and the whole text is the
        // reference. A prefix that matches neither check is dropped.
        if (dropTable.Split('#') is [var prefix, var behind, ..])
        {
            rest = behind;
            if (CampaignTypeExtension.StartsWithCampaignType(prefix)) info.CampaignId = prefix;
            if (prefix.StartsWith(LinearHeroEvent, StringComparison.Ordinal)) info.LHEId = prefix;
        }
        string[] chance = rest.Split('%'), amount = chance[0].Split(':');
        info.RewardId = amount[0];
        string[] amounts = amount.Length > 1 ? amount[1].Split('-') : ["1"];
        info.MinAmount = Parse(amounts[0], amounts.Length > 1 ? "MinAmount" : "MinAmount / MaxAmount", amounts.Length == 1 && chance.Length == 1);
        info.MaxAmount = amounts.Length > 1 ? Parse(amounts[1], "MaxAmount") : info.MinAmount;
        // A chance without "/" does not match, and the reference then counts as certain.
        if (chance.Length > 1 && chance[1].Split('/') is [var of, var outOf, ..])
        {
            (info.ProbabilityChance, info.ProbabilityOutOf) = (Parse(of, "ProbabilityChance", amount.Length == 1), Parse(outOf, "ProbabilityOutOf"));
        }
        // Has to come after the chance is parsed, because AddMercy starts from it. An LHE prefix
        // is only stored and gets no adjusted chances here.
        if (info.CampaignId != null && _lootProgression != null) AddMercy(ref info);
        return info;

        int Parse(string text, string what, bool isAlone = false)
        {
            // A failed parse sets the number to 0, so a bad text is logged and parsing goes on
            // with 0.
            if (!int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number))
            {
                logger.LogError(LogTopic.Loot, "[LootCalculator] Couldn't int parse value for reward {1} from{2}: '{0}'", dropTable, what, isAlone ? "" : " ");
            }
            return number;
        }
    }

    /// <summary>
    /// Chances are percentages here: 1 out of 4 gives 25. Equal numbers such as 2 out of 2 count as
    /// having no probability.
    /// </summary>
    public PossibleReward CalculatePossibleReward(
        string productIdOrTable, LootSource lootSource, IAdditionalLootSourceData? additionalLootSourceData, LiveEventId? liveEventId = null)
    {
        DropTableInfo info = GetDropTableInfo(productIdOrTable);
        return new()
        {
            Reward = GetRewardBySpecificName(info.RewardId, info.MinAmount, liveEventId), Source = lootSource, AdditionalLootSourceData = additionalLootSourceData,
            HasProbability = info.ProbabilityChance != info.ProbabilityOutOf, Probability = (double)info.ProbabilityChance / info.ProbabilityOutOf * 100,
            ProbabilityWithMercySystem = (double)info.ProbabilityChanceWithMercy / info.ProbabilityOutOfWithMercy * 100,
            ProbabilityDiffFromOneMercyMiss = RandomRollWithMercyLootCalculator.ProbabilityDiff(
                info.ProbabilityChance, info.ProbabilityOutOf, info.ProbabilityChanceWithMercyAndOneMiss, info.ProbabilityChanceOutOfWithMercyAndOneMiss),
            MercyActivationThreshold = info.MercyActivationThreshold, IsUsingMercySystem = info.IsUsingMercySystem, MinAmount = info.MinAmount, MaxAmount = info.MaxAmount,
        };
    }

    public RewardDropRequirements? GetRewardDropRequirementsRewardInDropTable(string rewardConfigString, string dropTableId)
    {
        RewardDropRequirements requirements = new();
        // Find changes the captured requirements while it searches. Null means that the reward is
        // in none of the tables reached.
        if (!Find(dropTableId, 0)) return null;
        // Merge does not carry the unit's eligibility requirements along, so they are looked up
        // once the path is known.
        if (requirements.heroEligible is { } unit) requirements.heroEligibilityRequirements = _gameConfig.units.lineup.GetValueOrDefault(unit)?.eligibilityRequirements;
        return requirements;

        bool Find(string table, int depth)
        {
            // The depth limit ends the search in tables that contain themselves. An unknown table
            // counts as empty.
            foreach (KalnRewardConfigDto entry in depth > MaxDepth ? [] : _gameConfig.loot.dropTables.GetValueOrDefault(table)?.rewards ?? [])
            {
                bool isSought = entry.reward == rewardConfigString;
                if (!isSought && entry.type != REWARD_TYPE_DROP_TABLE) continue;
                RewardDropRequirements before = requirements;
                // Conditions gather from the outer table inwards, and the first path that leads to
                // the reward decides. Merge returns a new object, so a dead end is undone by going
                // back to the earlier one.
                requirements = Merge(before, entry, table);
                if (isSought || Find(entry.reward, depth + 1)) return true;
                requirements = before;
            }
            return false;
        }
    }

    /// <summary>
    /// The higher level wins, as both must be reached: 5 outside and 8 inside give 8. For the other
    /// conditions there is room for one value, and the outer one is kept.
    /// </summary>
    private RewardDropRequirements Merge(RewardDropRequirements outer, KalnRewardConfigDto entry, string table)
    {
        return new()
        {
            minPowerLevel = entry.minPowerLevel > outer.minPowerLevel ? entry.minPowerLevel : outer.minPowerLevel,
            heroEligible = First(outer.heroEligible, entry.heroEligible, "heroEligible"), heroUnlocked = First(outer.heroUnlocked, entry.heroUnlocked, "heroUnlocked"),
            offerCompleted = new(First(outer.offerCompleted.GetStringValue(), entry.offerCompleted.GetStringValue(), "offerCompleted")),
        };

        string? First(string? known, string? added, string what)
        {
            if (string.IsNullOrEmpty(added)) return known;
            if (string.IsNullOrEmpty(known)) return added;
            logger.Log($"Reward from drop table {table} is configured with multiple {what} requirements implicitly.", LogTopic.Loot, LogLevel.Error);
            return known;
        }
    }

    private void AddMercy(ref DropTableInfo info)
    {
        CampaignMercyWeightAdjustmentDto? adjustment = _gameConfig.globalValues.campaignMercyWeightAdjustment;
        int misses = _lootProgression.GetMercyMisses(info.CampaignId!), threshold = adjustment?.threshold ?? info.ProbabilityChance;
        // A chance of 1 out of 4 is treated as the weights 1 for a hit and 4 - 1 = 3 for a miss.
        // If the adjustment made them 2 and 2, the result would be 2 out of 4.
        int chance = info.ProbabilityChance, outOf = info.ProbabilityOutOf;
        (info.IsUsingMercySystem, info.MercyActivationThreshold) = (true, threshold);
        (info.ProbabilityChanceWithMercy, info.ProbabilityOutOfWithMercy) = After(misses);
        (info.ProbabilityChanceWithMercyAndOneMiss, info.ProbabilityChanceOutOfWithMercyAndOneMiss) = After(misses + 1);

        // The chance after a number of misses, as it is used for drawing.
        (int, int) After(int misses)
        {
            int steps = RandomRollWithMercyLootCalculator.GetMercyAdjustmentSteps(misses, threshold);
            int won = RandomRollWithMercyLootCalculator.GetAdjustedRewardWeight(chance, adjustment?.success, steps);
            // The lower limit of 1 keeps later divisions by this number from dividing by 0 when
            // both weights are used up.
            return (won, Math.Max(1, won + RandomRollWithMercyLootCalculator.GetAdjustedRewardWeight(outOf - chance, adjustment?.fail, steps)));
        }
    }
}
