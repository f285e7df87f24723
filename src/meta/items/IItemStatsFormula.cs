using KalnCore;

namespace KalnMeta;

/// <summary>Computes what items add to the values of the unit that wears them.</summary>
public interface IItemStatsFormula
{
    void UpdateConfig(GameConfigDto gameConfig);

    /// <summary>The sum for all worn items.</summary>
    UnitDynamicStats GetStatsFor(List<IItemModel> items);
    UnitDynamicStats GetStatsFor(ItemConfigId itemConfigId, Level itemLevel);
    Dictionary<ItemStat, int> GetStatsAsDictionaryFor(ItemConfigId itemConfigId, Level itemLevel);
    UnitDynamicStats GetCappedStatsFor(ItemConfigId itemConfigId, Level itemLevel, ItemRarity cappedRarity);
    Dictionary<ItemStat, int> GetCappedStatsAsDictionaryFor(ItemConfigId itemConfigId, Level itemLevel, ItemRarity cappedRarity);
}
