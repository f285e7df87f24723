/*
 * Raises, dusts and ascends the player's items, and answers beforehand what each of these costs or
 * gives back. Prices come from the item's level entries or from the global values, and the checks
 * compare them with the player's resources. The acting methods check first and then, without
 * waiting for an answer, change the local state, call the server and save. Ascension has two
 * halves: AscendItem gives the old item away and asks for a choice, and ClaimAscendItem later
 * turns the chosen one into a new item. Init must have run before, as resources, units and power
 * level are reached through its fields.
 */
using KalnCore;

namespace KalnMeta;

public partial class ItemProgression
{
    // Levels

    /// <returns>0 for an item that has no further level.</returns>
    public int DustCostForUpgrading(AItemId itemId) => GetNextLevel(itemId)?.dustCost ?? 0;
    public int GoldCostForUpgrading(AItemId itemId) => GetNextLevel(itemId)?.goldCost ?? 0;

    /// <summary>
    /// The list comes from a pool. A price of zero is left out, so an item without a further level
    /// gives an empty list, which does not mean that the upgrade is free; CanUpgrade tells the two
    /// apart.
    /// </summary>
    public List<ResourceAmount> CostsForUpgrading(AItemId itemId)
    {
        List<ResourceAmount> costs = ListPool<ResourceAmount>.Get();
        if (DustCostForUpgrading(itemId) is > 0 and var dust) costs.Add(new(ResourceType.dust, dust));
        if (GoldCostForUpgrading(itemId) is > 0 and var gold) costs.Add(new(ResourceType.gold, gold));
        return costs;
    }

    public List<ResourceAmount> MissingCostsForUpgrading(AItemId itemId)
    {
        List<ResourceAmount> costs = CostsForUpgrading(itemId);
        // Runs backwards because covered costs are removed on the way, which shifts only entries
        // already visited. With a price of 100 dust and 30 owned, the entry becomes 70; with 100
        // or more owned it disappears.
        for (int i = costs.Count - 1; i >= 0; i--)
        {
            int missing = costs[i].Amount - _resourceProgression.GetResourceAmount(costs[i].Category, costs[i].Id!);
            if (missing > 0) costs[i] = costs[i] with { Amount = missing };
            else costs.RemoveAt(i);
        }
        return costs;
    }

    public OperationRequirements CanUpgrade(AItemId itemId)
    {
        // Invalid means that the item is not found or has no further level, so waiting for more
        // resources would not help.
        if (GetNextLevel(itemId) is not { } next) return OperationRequirements.Invalid;
        return _resourceProgression.GetResourceAmount(ResourceType.dust) >= next.dustCost && _resourceProgression.GetResourceAmount(ResourceType.gold) >= next.goldCost
            ? OperationRequirements.Ready
            : OperationRequirements.MissingResources;
    }

    public IItemModel? UpgradeItem(AItemId itemId)
    {
        OperationRequirements requirements = CanUpgrade(itemId);
        // Require returns true when the condition does not hold, so its body is the way out.
        // Nothing has been changed by then.
        if (_contract.Require(requirements == OperationRequirements.Ready, "Can't upgrade item", StackDict.New("item", itemId, "req", requirements))) return null;
        Breadcrumb("Upgrade item: {0}", itemId);
        // Both prices are read before the raise. Afterwards the same id would lead to the price of
        // the level after, or to nothing if the stack held just this one item.
        int dust = DustCostForUpgrading(itemId), gold = GoldCostForUpgrading(itemId);
        _resourceProgression.ReduceResourceLocally(ResourceType.dust, dust);
        _resourceProgression.ReduceResourceLocally(ResourceType.gold, gold);
        // A worn item keeps its id, but an item from a stack moves to the stack of the next level
        // and so has another id. The result is therefore looked up by the returned id.
        AItemId? upgradedId = itemProgressionData.Upgrade(itemId);
        IItemModel? item = upgradedId is null ? null : GetItem(upgradedId);
        Save();
        services.Quests.ItemUpgraded();
        // The server is given the id from before the raise, which for a stack still names the old
        // level.
        services.Server.UpgradeItem(itemId, isCheat: false, CreatePowerConcern());
        // The old id still works for this lookup, since a worn item keeps it through the raise.
        if (_unitProgression.GetUnitWithItemEquipped(itemId) != null) _playerProgression.UpdatePowerLevelLocally();
        return item;
    }

    // Dust

    public int DustGainedWhenDusting(AItemId itemId, int amount) => GetRefund(itemId, amount, _globalValues.dustRefundPct, level => level.dustCost);
    public int GoldGainedWhenDusting(ItemInventoryId itemId, int amount) => GetRefund(itemId, amount, _globalValues.itemGoldRefundPct, level => level.goldCost);

    /// <summary>Turns items into dust. If more are named than there are, all of them go.</summary>
    public BurnItemRewards DestroyItemsForDust(Dictionary<ItemInventoryId, int> itemsToDestroy, BurnItemUiSource source)
    {
        List<DustedItemDto> dusted = [];
        foreach (var (itemId, wanted) in itemsToDestroy ?? [])
        {
            // Caps the wish at what is there: 5 wanted from a stack of 3 gives 3. An item that is
            // missing or not configured counts as 0 and is skipped, as is a wish of zero or less.
            int amount = Math.Min(wanted, GetItem(itemId)?.Amount ?? 0);
            if (amount > 0) dusted.Add(new() { itemConfigId = itemId.ConfigId, level = itemId.Level, amount = amount });
        }
        if (_contract.Require(dusted.Count > 0, "Items for dusting are null or empty")) return default;

        Breadcrumb("Destroy items for dust: {0}", string.Join(",", itemsToDestroy!));
        int dust = 0, gold = 0;
        foreach (DustedItemDto item in dusted)
        {
            ItemInventoryId itemId = new(item.itemConfigId, item.level);
            // Both refunds are computed before the removal, because GetRefund looks the item up
            // and returns 0 once its stack is gone.
            dust += DustGainedWhenDusting(itemId, item.amount);
            gold += GoldGainedWhenDusting(itemId, item.amount);
            itemProgressionData.RemoveItem(itemId, item.amount);
        }
        _resourceProgression.AddResourceLocally(ResourceType.dust, dust);
        _resourceProgression.AddResourceLocally(ResourceType.gold, gold);
        services.Quests.ItemDusted(dust);
        services.Server.DustItems(dusted, source);
        Save();
        return new(gold, dust);
    }

    // Ascension: the old item goes at once, and a choice of new ones comes to the inbox.

    public List<ResourceAmount> GetItemAscensionCost(IItemModel item) => CostsParser.ParseCostsDictionary(_globalValues.itemAscensionCosts?.GetValueOrDefault(item.Rarity()));
    /// <summary>
    /// Find gives the type's default value when the price has no part in this category.
    /// </summary>
    public ResourceAmount GetItemAscensionCost_AscensionResource(IItemModel item) =>
        GetItemAscensionCost(item).Find(cost => cost.Category == ResourceCategory.ItemAscensionResource);
    public List<ResourceAmount> GetItemAscensionCost_Global(IItemModel item) => GetItemAscensionCost(item).FindAll(cost => cost.Category == ResourceCategory.Global);

    /// <summary>
    /// Returns the first obstacle found, so the order of the checks decides which one the player
    /// hears of. An item below its last level reports that even when resources are missing too.
    /// </summary>
    public ItemAscensionStatus CanAscendItem(IItemModel item)
    {
        // Has to come first, because the later checks look for items one rarity higher.
        if (item.IsMaxRarity()) return ItemAscensionStatus.ErrorItemAtMaxRarity;
        if (!item.IsMaxLevel()) return ItemAscensionStatus.ErrorItemNotAtMaxLevel;
        // Only a worn item is checked against its unit. The pattern lets every status but OK
        // through into the variable, so a unit that can wear the result goes on to the cost
        // checks.
        if (item.ItemId is ItemInstanceId instance && _unitProgression.GetUnitWithItemEquipped(instance) is { } unit
            && CanUnitEquipAscendedItem(unit, item) is not ItemAscensionStatus.OK and var status)
        {
            return status;
        }
        List<ResourceAmount> costs = GetItemAscensionCost(item);
        if (costs.Count == 0) return ItemAscensionStatus.ErrorNoAscensionCostsConfigured;
        if (!_resourceProgression.HasResourceAmount(costs)) return ItemAscensionStatus.ErrorInsufficientResources;
        // The old item is given away before the server answers, so a better one has to exist.
        return _itemConfigs.Any(other => other.Value.itemType == item.ItemType() && other.Value.rarity == item.Rarity() + 1)
            ? ItemAscensionStatus.OK
            : ItemAscensionStatus.ErrorUnitCannotEquipAscendedItems;
    }

    /// <summary>
    /// Asks whether the unit could wear at least one item of the same type, one rarity higher. Unit
    /// and item rarities are compared by number, so both enums must keep the same numbering: an
    /// item of rarity 2 becomes 3, and a unit of rarity 2 is refused.
    /// </summary>
    public ItemAscensionStatus CanUnitEquipAscendedItem(IUnitModel unit, IItemModel item)
    {
        ItemRarity rarity = item.Rarity() + 1;
        if (unit.GetRarity() is not { } unitRarity || (int)unitRarity < (int)rarity) return ItemAscensionStatus.ErrorUnitCannotEquipAscendedItemRarity;
        List<ItemConfigId> candidates = GetAllItemsEquippableFromConfig(unit.GetProperties().FactionId ?? "", item.ItemType(), rarity, [item.ConfigId]);
        bool hasAny = candidates.Count > 0;
        // The list is borrowed, so the answer is taken from it before it goes back to the pool.
        candidates.ReturnToPool();
        return hasAny ? ItemAscensionStatus.OK : ItemAscensionStatus.ErrorUnitCannotEquipAscendedItems;
    }

    /// <summary>
    /// OK means only that the request was sent and the price and the old item are gone locally. The
    /// new choice arrives later through the callback, which gets null at once if the check fails.
    /// </summary>
    public ItemAscensionStatus AscendItem(AItemId itemId, Action<DelayedItemAscensionDraftInboxItem?>? callback)
    {
        // An item that the player does not have gets the same status as one below its last level.
        IItemModel? item = GetItem(itemId);
        ItemAscensionStatus status = item == null ? ItemAscensionStatus.ErrorItemNotAtMaxLevel : CanAscendItem(item);
        if (_contract.Require(status == ItemAscensionStatus.OK, "Unable to ascend item", StackDict.New("result", status)))
        {
            callback?.Invoke(null);
            return status;
        }
        services.Server.AscendItem(itemId, (dto, error) => HandleAscension(dto, error, callback));
        foreach (ResourceAmount cost in GetItemAscensionCost(item!)) _resourceProgression.ReduceResourceLocally(cost.Category, cost.Id!, cost.Amount);
        // A worn item is taken off first, and the id that this returns is the one to remove from.
        // An id of a stack is used as it is, and with no id nothing is removed.
        AItemId? stackId = itemId is ItemInstanceId instance ? _unitProgression.UnequipItemLocally(instance) : itemId;
        if (stackId is not null) itemProgressionData.RemoveItem(stackId, 1);
        Save();
        Breadcrumb("Ascend item {0}", item!.ConfigId);
        return ItemAscensionStatus.OK;
    }

    /// <param name="unitId">The unit that puts the new item on if it has a free place for it.</param>
    /// <returns>Null when the choice was made before.</returns>
    public IItemModel? ClaimAscendItem(InboxItemGUID inboxItemId, ItemConfigId itemConfigId, string? unitId)
    {
        if (inboxProgression.GetInboxItem(inboxItemId) == null) return null;
        // Removing the inbox item before anything is handed out makes a second claim for it end at
        // the check above.
        inboxProgression.RemoveInboxItemLocally(inboxItemId);
        Breadcrumb("[ClaimAscendItem] inboxItemId: {0}, itemConfigId: {1}, unitId: {2}", inboxItemId, itemConfigId, unitId);
        ItemInventoryId stackId = new(itemConfigId, new(1));
        // The new item starts on the stack of level 1 even if a unit is to wear it, because
        // EquipItem is given the stack's id to take it from.
        itemProgressionData.AddItemToInventory(stackId, 1);
        IItemModel? item = null;
        if (!string.IsNullOrEmpty(unitId) && _itemConfigs.TryGetValue(itemConfigId, out var config)
            && _unitProgression.HasUnitUnlocked(unitId) && _unitProgression.GetItemSlotForItemType(unitId, config.itemType) is { } slot && !_unitProgression.HasItemEquipped(unitId, slot))
        {
            item = _unitProgression.EquipItem(unitId, slot, stackId, onlyLocally: true).Item;
        }
        // Equipping was local only, so this call is what carries the new instance's id to the
        // server. It is null when the item stayed on its stack.
        ItemUID? instanceId = (item?.ItemId as ItemInstanceId)?.UID;
        services.Server.ClaimAscendItem(inboxItemId, itemConfigId, instanceId, CreatePowerConcern());
        Save();
        return item ?? GetItem(stackId);
    }

    private void HandleAscension(DelayedItemAscensionDraftResponseDto? dto, Error? error, Action<DelayedItemAscensionDraftInboxItem?>? callback)
    {
        // Nothing is given back after an error: only the server knows whether the old item is gone there.
        DelayedItemAscensionDraftInboxItem? draft = inboxProgression.Receive(services, LogTopic.Items, "ItemProgression.AscendItem", dto, dto?.inboxItem, error, undo: null);
        callback?.Invoke(draft);
    }

    /// <summary>
    /// Levels count from 1 and the list from 0, so the current level used as an index lands on the
    /// next entry: at level 3 it reads index 3, the fourth level. At the last level the index is
    /// past the end and gives null.
    /// </summary>
    private ItemLevelConfigDto? GetNextLevel(AItemId itemId) =>
        TryFind(itemId, out var item) ? _itemConfigs[item.itemConfigId].levels.ElementAtOrDefault(item.level.GetValue()) : null;

    /// <summary>The part of its cost that an item gives back. The server computes the same, so the order of the steps must not change.</summary>
    private int GetRefund(AItemId itemId, int amount, int percentage, Func<ItemLevelConfigDto, int> getCost)
    {
        if (!TryFind(itemId, out var item)) return 0;
        // Adds the prices of all entries up to the current level. With prices 0, 10, 15 and 20, an
        // item of level 3 sums to 25.
        int sum = _itemConfigs[item.itemConfigId].levels.Take(item.level.GetValue()).Sum(getCost);
        // Rounds up for a single item and multiplies afterwards. At 50 percent of 25 one item
        // gives 12.5, so 13, and three give 39; rounding the total instead would give 38.
        return amount * (int)MathF.Ceiling(percentage / 100f * sum);
    }
}
