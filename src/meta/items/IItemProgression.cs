using KalnCore;

namespace KalnMeta;

/// <summary>The items that the player owns: single ones that units wear, and stacks of all others. Lists come from pools, and the caller has to give them back.</summary>
public interface IItemProgression
{
    /// <returns>Null for an item that the player does not have.</returns>
    IItemModel? GetItem(AItemId itemId);
    IItemModel? GetCappedItem(AItemId itemId, ItemRarity rarity);

    /// <summary>A kind of item, whether the player has one or not.</summary>
    IItemModel GetItem(ItemConfigId configId);
    List<IItemModel> GetAllInventoryItems();
    int GetAmountOfAllItemsWithConfigId(ItemConfigId configId);
    Dictionary<ItemType, List<IItemModel>> GetAllItemsByCategory();

    // These move an item and do not save; the caller does.
    IItemModel? CreateAndGetInventoryItem(ItemConfigId configId);
    IItemModel? CreateAndGetItemInstance(ItemInventoryId itemId, ItemUID? former = null);
    ItemInventoryId? CreateInventoryItem(ItemInstanceId itemId);

    List<string> GetAllowedFactions(ItemConfigId configId);
    bool CanItemBeEquippedByFaction(ItemConfigId configId, string factionId);
    List<IItemModel> GetAllItemsEquippableByFactionAndType(string factionId, ItemType itemType);
    List<IItemModel> GetAllItemModelsEquippableFromConfig(string factionId, ItemType itemType, ItemRarity itemRarity, List<ItemConfigId>? itemExcludeList);

    Level LevelOfItem(AItemId itemId);
    Level MaxLevelOfItem(ItemConfigId configId);
    ItemType ItemTypeOfItem(ItemConfigId configId);
    ItemRarity RarityOfItem(ItemConfigId configId);
    bool IsItemAtMaxRarity(ItemConfigId configId);
    int StarLevelOfItem(ItemConfigId configId);
    UnitDynamicStats StatsOfItem(ItemConfigId configId, Level level);
    Dictionary<ItemStat, int> StatsOfItemAsDictionary(ItemConfigId configId, Level level);
    UnitDynamicStats CappedStatsOfItem(AItemId itemId, ItemRarity rarity);
    Dictionary<ItemStat, int> CappedStatsOfItemAsDictionary(AItemId itemId, ItemRarity rarity);
    Dictionary<ItemStat, int> NextLevelStatsOfItemAsDictionary(AItemId itemId);

    /// <summary>Above 0 when the second item is better.</summary>
    int CompareWith(AItemId? baseItemId, AItemId? comparedItemId);
    int CompareWith(IItemModel? baseItem, IItemModel? comparedItem);
    int SortWithEquippedSortedLast(IItemModel a, IItemModel b);
    int SortWithStacksFirst(IItemModel a, IItemModel b);

    OperationRequirements CanUpgrade(AItemId itemId);
    int DustCostForUpgrading(AItemId itemId);
    List<ResourceAmount> CostsForUpgrading(AItemId itemId);
    List<ResourceAmount> MissingCostsForUpgrading(AItemId itemId);
    IItemModel? UpgradeItem(AItemId itemId);

    int DustGainedWhenDusting(AItemId itemId, int amount);
    int GoldGainedWhenDusting(ItemInventoryId itemId, int amount);
    BurnItemRewards DestroyItemsForDust(Dictionary<ItemInventoryId, int> itemsToDestroy, BurnItemUiSource source);

    ItemAscensionStatus CanAscendItem(IItemModel item);
    ItemAscensionStatus CanUnitEquipAscendedItem(IUnitModel unit, IItemModel item);
    List<ResourceAmount> GetItemAscensionCost(IItemModel item);
    ResourceAmount GetItemAscensionCost_AscensionResource(IItemModel item);
    List<ResourceAmount> GetItemAscensionCost_Global(IItemModel item);
    ItemAscensionStatus AscendItem(AItemId itemId, Action<DelayedItemAscensionDraftInboxItem?> callback);
    IItemModel? ClaimAscendItem(InboxItemGUID inboxItemId, ItemConfigId itemConfigId, string unitId);
}

public readonly record struct BurnItemRewards(int GoldAmount, int DustAmount);
