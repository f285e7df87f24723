/*
 * Reads an item's stats from its level entry in the configuration and, on request, scales them
 * down to a lower rarity. The dictionary methods do the work, and the others turn their result
 * into UnitDynamicStats or merge the stats of several items.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Computes the values that items add. The server computes the same, so the order of steps and roundings must not change.</summary>
public class ItemStatsFormula(GameConfigDto gameConfig) : IItemStatsFormula
{
    private GameConfigDto _gameConfig = gameConfig;

    public virtual void UpdateConfig(GameConfigDto gameConfig) => _gameConfig = gameConfig;

    public virtual UnitDynamicStats GetStatsFor(List<IItemModel> items)
    {
        UnitDynamicStats stats = default;
        foreach (IItemModel item in items) stats.Merge(item.Stats());
        // Bonuses are applied once, to the merged sum, and not item by item.
        stats.ApplyBonusesToStatsIfEligible();
        return stats;
    }

    public virtual UnitDynamicStats GetStatsFor(ItemConfigId itemConfigId, Level itemLevel) =>
        UnitDynamicStats.FromDictionary(GetStatsAsDictionaryFor(itemConfigId, itemLevel));

    /// <summary>
    /// Returns a copy, so that changing it, as the capping below does, leaves the configuration
    /// alone. Level 1 reads index 0, and a level without an entry throws.
    /// </summary>
    public virtual Dictionary<ItemStat, int> GetStatsAsDictionaryFor(ItemConfigId itemConfigId, Level itemLevel) =>
        new(_gameConfig.items[itemConfigId].levels[itemLevel.ToZeroBasedIndex()].stats);

    public virtual UnitDynamicStats GetCappedStatsFor(ItemConfigId itemConfigId, Level itemLevel, ItemRarity cappedRarity) =>
        UnitDynamicStats.FromDictionary(GetCappedStatsAsDictionaryFor(itemConfigId, itemLevel, cappedRarity));

    public virtual Dictionary<ItemStat, int> GetCappedStatsAsDictionaryFor(ItemConfigId itemConfigId, Level itemLevel, ItemRarity cappedRarity)
    {
        Dictionary<ItemStat, int> stats = GetStatsAsDictionaryFor(itemConfigId, itemLevel);
        ItemRarity rarity = _gameConfig.items[itemConfigId].rarity;
        if (rarity <= cappedRarity) return stats;

        float own = _gameConfig.itemStatCapMultipliers[rarity.ToString()][itemLevel.ToZeroBasedIndex()];
        // Divides the cap rarity's multiplier at its last level by the item's own at its current
        // level. With 1.5 and 2.0 the ratio is 0.75.
        float ratio = _gameConfig.itemStatCapMultipliers[cappedRarity.ToString()][^1] / own;
        foreach (ItemStat stat in StatNames.ITTEM_STATS_AFFECTED_RARITY_CAP)
        {
            // The cast cuts off the fraction: 0.75 of 101 is 75.75 and becomes 75. Stats that the
            // item lacks are not added, and those outside the list keep their value.
            if (stats.TryGetValue(stat, out int value)) stats[stat] = (int)(ratio * value);
        }
        return stats;
    }
}
