using KalnCore;

namespace KalnMeta;

/// <summary>An item as screens see it. It always tells the current state.</summary>
public interface IItemModel
{
    /// <summary>None for an item that nobody owns.</summary>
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

    /// <summary>Above 0 when the other one is better.</summary>
    int CompareWith(IItemModel other);
    IItemModel? GetNextLevelItemModel();
}
