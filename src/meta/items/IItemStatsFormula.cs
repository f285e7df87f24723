using KalnCore;

namespace KalnMeta;

/// <summary>What items add to their bearer.</summary>
public interface IItemStatsFormula
{
    void UpdateConfig(GameConfigDto gameConfig);

    /// <summary>All worn items together.</summary>
    UnitDynamicStats GetStatsFor(List<IItemModel> items);
    UnitDynamicStats GetStatsFor(ItemConfigId itemConfigId, Level itemLevel);
    Dictionary<ItemStat, int> GetStatsAsDictionaryFor(ItemConfigId itemConfigId, Level itemLevel);
    UnitDynamicStats GetCappedStatsFor(ItemConfigId itemConfigId, Level itemLevel, ItemRarity cappedRarity);
    Dictionary<ItemStat, int> GetCappedStatsAsDictionaryFor(ItemConfigId itemConfigId, Level itemLevel, ItemRarity cappedRarity);
}
