using KalnCore;

namespace KalnMeta;

/// <summary>An item as screens see it. It always tells the current state.</summary>
public interface IItemModel
{
    /// <summary>The item's id; null for a kind of item that is not owned.</summary>
    AItemId? ItemId { get; }
    ItemConfigId ConfigId { get; }
    int Amount { get; }
    Level Level();
    Level MaxLevel();
    ItemType ItemType();
    UnitDynamicStats Stats();
    Dictionary<ItemStat, int> StatsAsDictionary();
    Dictionary<ItemStat, int> NextLevelStatsAsDictionary();
    int DustGainedWhenBurned();
    int DustUpgradeCost();
    List<ResourceAmount> UpgradeCosts();
    List<ResourceAmount> MissingUpgradeCosts();
    OperationRequirements CanUpgrade();
    bool IsMaxLevel();
    ItemRarity Rarity();
    bool IsMaxRarity();
    int StarLevel();
    List<ResourceAmount> AscensionCosts();
    List<ResourceAmount> AscensionCosts_Global();
    ResourceAmount AscensionCosts_AscensionResource();
    ItemAscensionStatus CanAscend();
    List<string> GetAllowedFactions();

    /// <summary>Compares with another item; above 0 when the other one is better.</summary>
    int CompareWith(IItemModel other);
    IItemModel? GetNextLevelItemModel();
}
