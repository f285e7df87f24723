/*
 * Turns a unit's base statistics, rank upgrades, progression step and items into its final
 * statistics, in integer arithmetic. The methods lead into one another: a progression index
 * becomes a percentage, a unit id becomes its configuration, and the longest StatsFor does the
 * calculation. There, the percentage raises the base values and the upgrades of completed ranks,
 * while the upgrades of the current rank and the items are added afterwards. ApplyStatMultiplier
 * takes from StatNames which statistics the percentage touches.
 */
namespace KalnMeta;

/// <summary>Groups of statistics that the formulas treat alike.</summary>
public static class StatNames
{
    /// <summary>The statistics that the multiplier of a progression step raises.</summary>
    public static readonly ItemStat[] STATS_AFFECTED_BY_STAR_LEVEL_BONUS = [new("hp"), new("dmg"), new("fixedArmor")];

    /// <summary>The statistics that are reduced when the rarity of an item is capped.</summary>
    public static readonly ItemStat[] ITTEM_STATS_AFFECTED_RARITY_CAP =
    [
        new("dmg"), new("hp"), new("armor"), new("movement"), new("range"), new("shield"), new("critDmgBonus"), new("critDmg"), new("blockDmgBonus"),
        new("blockDmg"), new("fixedArmor"),
    ];

    /// <summary>The statistics that <see cref="UnitDynamicStats"/> contains.</summary>
    public static readonly ItemStat[] ALL_STATS =
    [
        new("dmg"), new("hp"), new("armor"), new("critDmgBonus"), new("critDmg"), new("critChanceBonus"), new("critChance"), new("blockDmgBonus"),
        new("blockDmg"), new("blockChanceBonus"), new("blockChance"), new("fixedArmor"),
    ];
}

/// <summary>Computes the statistics of heroes and machines of war. The server computes the same, so the order of the steps and every rounding must stay.</summary>
public class StatsFormula(GameConfigDto gameConfig, IItemStatsFormula itemStatsFormula) : IStatsFormula
{
    /// <summary>
    /// UpdateConfig swaps this, so later calls calculate with the new configuration.
    /// </summary>
    private GameConfigDto _gameConfig = gameConfig;
    private readonly IItemStatsFormula _itemStatsFormula = itemStatsFormula;

    public virtual void UpdateConfig(GameConfigDto gameConfig) => _gameConfig = gameConfig;

    public virtual UnitDynamicStats StatsUsingProgressionIndexFor(
        string unitId, bool isMachineOfWar, int unitRank, int progressionIndex, List<int> indicesOfAppliedUpgradesOfCurrentRank, List<IItemModel> items) =>
        StatsFor(unitId, unitRank, UnitStatMultiplierForProgressionIndex(progressionIndex, isMachineOfWar), indicesOfAppliedUpgradesOfCurrentRank, items);

    public virtual int UnitStatMultiplierForProgressionIndex(int progressionIndex, bool isMachineOfWar)
    {
        List<HeroProgressionStepDto> steps = UnitConfigUtil.GetHeroProgressionStepsConfig(_gameConfig.units, isMachineOfWar);
        // An index outside the list takes the nearest end: with 20 steps, 25 gives step 19 and -1
        // gives step 0. The list must not be empty, since Clamp throws when the upper bound is -1.
        return steps[Math.Clamp(progressionIndex, 0, steps.Count - 1)].UnitStatMultiplierPct;
    }

    public virtual UnitDynamicStats StatsFor(
        string unitId, int unitRank, int unitStatMultiplierPercentage, List<int> indicesOfAppliedUpgradesOfCurrentRank, List<IItemModel> items)
    {
        LineupUnitConfigDto unit = _gameConfig.units.lineup[unitId];
        return StatsFor(
            unit.stats, unit.upgrades, unit.upgradesStatIncrease, _gameConfig.upgrades, indicesOfAppliedUpgradesOfCurrentRank, unitStatMultiplierPercentage,
            unitRank, items);
    }

    public virtual UnitDynamicStats StatsFor(
        UnitStatConfigDto unitBaseStats, List<List<string>>? unitUpgradesPerRank, List<List<int>> unitUpgradeStatIncreasesPerRank,
        Dictionary<string, UpgradeConfigDto> upgradeConfigs, List<int> indicesOfAppliedUpgradesOfCurrentRank, int unitStatMultiplierPercentage, int unitRank,
        List<IItemModel> items)
    {
        UnitDynamicStats itemStats = _itemStatsFormula.GetStatsFor(items);
        UnitDynamicStats stats = new()
        {
            Health = unitBaseStats.Health, Damage = unitBaseStats.Damage, Armor = unitBaseStats.Armor, FixedArmor = unitBaseStats.FixedArmor,
            CritChance = unitBaseStats.CritChance, CritDamage = unitBaseStats.CritDamage, BlockChance = unitBaseStats.BlockChance,
            BlockDamage = unitBaseStats.BlockDamage,
        };
        // Completed ranks must be merged before the multiplier, which raises them together with
        // the base values. With 100 base health, 20 from earlier ranks, 10 from the current rank
        // and 150 percent, the result before items is 120 * 150 / 100 + 10 = 190.
        stats.Merge(PreviousRankUpgrades(unitRank, unitUpgradesPerRank, unitUpgradeStatIncreasesPerRank, upgradeConfigs));
        stats = ApplyStatMultiplier(stats, unitStatMultiplierPercentage);
        stats.Merge(CreateRankUpgrades(
            unitRank, unitUpgradesPerRank, unitUpgradeStatIncreasesPerRank, upgradeConfigs, indicesOfAppliedUpgradesOfCurrentRank));
        stats.Merge(itemStats);
        // Comes last, so that the totals already contain the upgrades and the items' own values
        // when the bonuses are added.
        stats.AddBonusesToOwnStats(itemStats);
        return stats;
    }

    /// <summary>The sum of the upgrades of all completed ranks.</summary>
    public virtual UnitDynamicStats PreviousRankUpgrades(
        int currentRank, List<List<string>>? unitUpgradesPerRank, List<List<int>> unitUpgradeStatIncreasesPerRank,
        IDictionary<string, UpgradeConfigDto> upgradeConfigs)
    {
        UnitDynamicStats result = default;
        // Ranks count from zero, so the current rank is left out: rank 3 sums ranks 0, 1 and 2.
        // Min stops at the last configured rank, and a null list gives no upgrades.
        for (int rank = 0; rank < Math.Min(currentRank, unitUpgradesPerRank?.Count ?? 0); rank++)
        {
            for (int i = 0; i < unitUpgradesPerRank![rank].Count; i++)
            {
                // Both lists run in parallel: entry i of a rank names the upgrade, and entry i of
                // the increases says how much it adds.
                result.Merge(CreateAddUpgrade(upgradeConfigs[unitUpgradesPerRank[rank][i]].statType, unitUpgradeStatIncreasesPerRank[rank][i]));
            }
        }
        return result;
    }

    /// <summary>The sum of the upgrades that were applied at the current rank.</summary>
    public virtual UnitDynamicStats CreateRankUpgrades(
        int currentRank, List<List<string>>? unitUpgradesPerRank, List<List<int>> unitUpgradeStatIncreasesPerRank,
        IDictionary<string, UpgradeConfigDto> upgradeConfigs, List<int> indicesOfAppliedUpgradesOfCurrentRank)
    {
        UnitDynamicStats result = default;
        // Beyond the last configured rank there is nothing to apply; this also protects the index
        // below and covers a null list.
        if (currentRank >= (unitUpgradesPerRank?.Count ?? 0)) return result;
        for (int i = 0; i < unitUpgradesPerRank![currentRank].Count; i++)
        {
            // The indices are positions in the rank's list, not upgrade ids. An index given twice
            // counts once, and one beyond the list is ignored.
            if (!indicesOfAppliedUpgradesOfCurrentRank.Contains(i)) continue;
            result.Merge(CreateAddUpgrade(upgradeConfigs[unitUpgradesPerRank[currentRank][i]].statType, unitUpgradeStatIncreasesPerRank[currentRank][i]));
        }
        return result;
    }

    public virtual UnitDynamicStats CreateAddUpgrade(ItemStat statType, int statIncrease)
    {
        UnitDynamicStats result = default;
        result.AddToStat(statType, statIncrease);
        return result;
    }

    /// <summary>
    /// UnitDynamicStats is a value type, so this changes a copy and the caller has to take the
    /// returned value.
    /// </summary>
    private static UnitDynamicStats ApplyStatMultiplier(UnitDynamicStats stats, int percentage)
    {
        foreach (ItemStat stat in StatNames.STATS_AFFECTED_BY_STAR_LEVEL_BONUS)
        {
            int value = stats.Get(stat);
            // AddToStat takes a difference, so the old value is subtracted from the raised one.
            // Multiplying first keeps precision, and the division drops the fraction: 105 at 150
            // percent is 15750 / 100 = 157, so 52 is added.
            stats.AddToStat(stat, value * percentage / 100 - value);
        }
        return stats;
    }
}
