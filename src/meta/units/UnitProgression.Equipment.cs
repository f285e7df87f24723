/*
 * Moves items between the inventory and the three slots of a unit, and judges which items fit or
 * would be better. An item in the inventory is addressed by an `ItemInventoryId`, a worn one by an
 * `ItemInstanceId`, and `_itemProgression` converts between them in both directions. Queries for
 * screens combine the list of worn items with the private `CanItemBeEquipped`, which holds the
 * actual requirements. Equipping and unequipping first change the local state, then inform
 * `_gameEventService` and save.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public partial class UnitProgression
{
    /// <summary>
    /// Slot3 is the trinket slot, which needs a certain progression level, so several loops and
    /// filters below treat it apart.
    /// </summary>
    private static readonly ItemSlot[] _slots = [ItemSlot.Slot1, ItemSlot.Slot2, ItemSlot.Slot3];

    /// <summary>
    /// Also covers guild boss units, which is why it does not simply read the line-up. An unknown
    /// or null id gives null and an error in the log, so it is no silent way to test whether an id
    /// exists.
    /// </summary>
    public UnitProperties? GetPropertiesForUnit(string? unitId)
    {
        UnitProperties? properties =
            UnitConfigUtil.GetPropertiesForUnit(_unitsConfig, _guildBossProgression.GetGuildBossUnitsConfig, _guildBossUnitsSetsGlobalConfig, unitId);
        if (properties == null) LogUnitsError("Properties for unknown unit id requested", "unitId", unitId);
        return properties;
    }

    /// <summary>
    /// Uses the number of the slot as index, so `itemSlots` must be in the order of the enum. The
    /// id must be in the line-up configuration, otherwise the lookup throws.
    /// </summary>
    public ItemType GetEligibleItemCategoryOfUnitForSlot(string unitId, ItemSlot slot) => _unitsConfig.lineup[unitId].itemSlots[(int)slot];

    /// <summary>
    /// Shares the precondition of the lookup above: the unit must be configured.
    /// `GetSlotForItemType` answers the same question but returns null for an unknown unit.
    /// </summary>
    public ItemSlot? GetItemSlotForItemType(string unitId, ItemType itemType)
    {
        foreach (ItemSlot slot in _slots) if (GetEligibleItemCategoryOfUnitForSlot(unitId, slot) == itemType) return slot;
        return null;
    }

    /// <summary>Null when the unit has no slot for this type of item. The player need not own the unit.</summary>
    public ItemSlot? GetSlotForItemType(string unitId, ItemType itemType) =>
        (_unitsConfig.lineup.GetValueOrDefault(unitId)?.itemSlots?.IndexOf(itemType) ?? -1) is >= 0 and var index ? (ItemSlot)index : null;

    public int ProgressionLevelNeededToUnlockTrinketSlot() => _globalValuesDto.trinketUnlockProgressionRequirement;
    /// <summary>
    /// The requirement is inclusive: if it is 6, a unit with progression index 6 has the slot and
    /// one with 5 does not.
    /// </summary>
    public bool HasTrinketSlotUnlocked(string unitId) =>
        _unitProgressionData.HasUnit(unitId) && _unitProgressionData.GetUnit(unitId).progressionIndex >= ProgressionLevelNeededToUnlockTrinketSlot();

    public OperationRequirements CanItemBeEquipped(string unitId, IItemModel item) => CanItemBeEquipped(unitId, item.ConfigId, item.Rarity(), item.Stats());

    /// <summary>
    /// Ownership is tested first, so that rarity and stats are not looked up for a unit the player
    /// lacks.
    /// </summary>
    public OperationRequirements CanItemBeEquipped(string unitId, ItemConfigId itemId, Level level) => _unitProgressionData.HasUnit(unitId)
        ? CanItemBeEquipped(unitId, itemId, _itemProgression.RarityOfItem(itemId), _itemProgression.StatsOfItem(itemId, level))
        : OperationRequirements.Invalid;

    /// <summary>
    /// Swaps an inventory item into a slot and returns the change of stats with the new instance.
    /// When it refuses, the result is `default`, whose item is null, and the unit stays as it was.
    /// </summary>
    public (UnitStats StatsChange, IItemModel? Item) EquipItem(string unitId, ItemSlot slot, ItemInventoryId itemId, bool onlyLocally = false)
    {
        Breadcrumb("Equip item in: {0}, slot: {1}, item: {2}", unitId, slot, itemId);
        if (!_unitProgressionData.HasUnit(unitId)) return default;
        IUnitProgressData unit = _unitProgressionData.GetUnit(unitId);
        // Checked again here, because the screen may show an older state.
        if (_itemProgression.GetItem(itemId) is { } chosen && CanItemBeEquipped(unitId, chosen) != OperationRequirements.Ready) return default;
        // Must be read before the slot changes, because `GetChangeOfStats` measures against it at
        // the end.
        UnitStats before = GetStats(unitId);
        // The new item is taken first. If there is none, the unit keeps the item that it wears.
        IItemModel? item = _itemProgression.CreateAndGetItemInstance(itemId);
        if (item?.ItemId is not ItemInstanceId instanceId)
        {
            _logger.Log(
                "Tried to create a new item instance but did't get one!", LogTopic.Units, LogLevel.Error, StackDict.New("unitId", unitId, "itemId", itemId));
            return default;
        }
        // The item worn so far goes back to the inventory before the slot is overwritten,
        // otherwise its instance id would be gone.
        if (unit.GetEquippedItem(slot) is { } worn) _itemProgression.CreateInventoryItem(worn);
        unit.EquipItem(slot, instanceId);
        // `onlyLocally` leaves out just this message. The power level is still updated and the
        // state is still saved.
        if (!onlyLocally) _gameEventService.EquipItem(unitId, slot, instanceId.UID, itemId, CreatePowerConcern());
        _playerProgression.UpdatePowerLevelLocally();
        Save();
        return (GetChangeOfStats(unitId, before), item);
    }

    public (UnitStats StatsChange, IItemModel? Item) UnequipItem(string unitId, ItemSlot slot)
    {
        if (!_unitProgressionData.HasUnit(unitId)) return default;
        IUnitProgressData unit = _unitProgressionData.GetUnit(unitId);
        // An empty slot ends the call early, so neither an event is sent nor anything saved.
        if (unit.GetEquippedItem(slot) is not { } instanceId) return default;
        UnitStats before = GetStats(unitId);
        Breadcrumb("Unequip item for: {0}, slot: {1}, itemId: {2}", unitId, slot, instanceId);
        // The slot is cleared first, but `instanceId` was read above and is still available to
        // build the inventory item from.
        unit.UnequipItem(slot);
        ItemInventoryId? inventoryId = _itemProgression.CreateInventoryItem(instanceId);
        // The returned item is the one now in the inventory, not the former instance. It is null
        // if no inventory id was created.
        IItemModel? item = inventoryId is null ? null : _itemProgression.GetItem(inventoryId);
        _gameEventService.UnequipItem(unitId, slot);
        Save();
        return (GetChangeOfStats(unitId, before), item);
    }

    /// <summary>
    /// Takes the item from whichever unit wears it, without being told the unit, and sends no
    /// event. The inventory item is created even if no unit had the instance, so pass only an
    /// instance that is leaving a unit.
    /// </summary>
    public ItemInventoryId? UnequipItemLocally(ItemInstanceId itemId)
    {
        Breadcrumb("Unequip item: {0}", itemId);
        foreach (IUnitProgressData unit in _unitProgressionData.GetUnits()) unit.UnequipItem(itemId);
        ItemInventoryId? inventoryId = _itemProgression.CreateInventoryItem(itemId);
        Save();
        return inventoryId;
    }

    /// <summary>
    /// Lists the items of the fitting type and faction with the reason why each can or cannot be
    /// worn. Machines of war and unknown units get an empty result. For a unit not owned the
    /// requirement check gives `Invalid`, so only items worn by other units are listed.
    /// </summary>
    public Dictionary<IItemModel, ItemEquipmentStatus> GetEquippableItemsOfUnitForSlot(string unitId, ItemSlot slot)
    {
        Dictionary<IItemModel, ItemEquipmentStatus> result = [];
        if (GetPropertiesForUnit(unitId) is not { IsMachineOfWar: false } properties) return result;
        // Collected once before the loop, so the units are not searched again for each item.
        HashSet<AItemId> worn = GetAllItemsEquippedByUnits();
        IUnitProgressData? unit = _unitProgressionData.HasUnit(unitId) ? _unitProgressionData.GetUnit(unitId) : null;
        foreach (IItemModel item in _itemProgression.GetAllItemsEquippableByFactionAndType(properties.FactionId ?? "", GetEligibleItemCategoryOfUnitForSlot(unitId, slot)))
        {
            // Has to come before the test against `worn`, which also contains this unit's own
            // items and would report them as worn by another unit.
            if (unit?.HasItemEquipped(item.ItemId) == true) continue;
            ItemEquipmentStatus? status = item.ItemId is { } id && worn.Contains(id) ? ItemEquipmentStatus.AlreadyEquippedByOtherUnit : CanItemBeEquipped(unitId, item) switch
            {
                OperationRequirements.Ready => ItemEquipmentStatus.Unequipped_canBeEquipped,
                OperationRequirements.MissingExtraRequirements => ItemEquipmentStatus.Unequipped_cantBeEquipped_progressionLevelTooLow,
                OperationRequirements.MissingWeapon => ItemEquipmentStatus.Unequipped_cantBeEquipped_cantApplyItemBonus_WeaponNeeded,
                OperationRequirements.MissingShield => ItemEquipmentStatus.Unequipped_cantBeEquipped_cantApplyItemBonus_ShieldNeeded,
                _ => null,
            };
            // `Invalid` maps to null above, so such items are left out instead of being shown with
            // a reason.
            if (status is { } known) result[item] = known;
        }
        return result;
    }

    public static bool HasAnyItemsThatCanBeEquippedNow(Dictionary<IItemModel, ItemEquipmentStatus> items) =>
        items.ContainsValue(ItemEquipmentStatus.Unequipped_canBeEquipped);

    /// <summary>
    /// For an empty slot any item that can be equipped counts as better. For a filled one it must
    /// also win the comparison. Items worn by other units have a different status and do not count.
    /// </summary>
    public bool HasBetterItemAvailable(string unitId, ItemSlot slot)
    {
        if (!_unitProgressionData.HasUnit(unitId)) return false;
        Dictionary<IItemModel, ItemEquipmentStatus> candidates = GetEquippableItemsOfUnitForSlot(unitId, slot);
        if (_unitProgressionData.GetUnit(unitId).GetEquippedItem(slot) is not { } worn) return HasAnyItemsThatCanBeEquippedNow(candidates);
        return candidates.Any(item => item.Value == ItemEquipmentStatus.Unequipped_canBeEquipped && IsBetter(item.Key, _itemProgression.GetItem(worn)));
    }

    public bool IsBetterThanEquippedItem(string unitId, ItemConfigId itemId, Level level) => IsBetterThanEquippedItem(unitId, new ItemModel(itemId, _itemProgression, level));

    /// <summary>
    /// Compares quality only. Rarity and faction are not considered, and for slots 1 and 2 a unit
    /// not owned counts as wearing nothing, so the answer is true. Callers that need an item which
    /// can really be worn must also ask `CanItemBeEquipped`.
    /// </summary>
    public bool IsBetterThanEquippedItem(string unitId, IItemModel item)
    {
        if (GetSlotForItemType(unitId, item.ItemType()) is not { } slot || slot == ItemSlot.Slot3 && !HasTrinketSlotUnlocked(unitId)) return false;
        return GetItemOfUnit(slot, unitId) is not { } worn || IsBetter(item, _itemProgression.GetItem(worn.ItemId));
    }

    /// <summary>
    /// The order of the arguments matters: 1 means that the second item, here the candidate, wins.
    /// A tie is not better.
    /// </summary>
    private bool IsBetter(IItemModel item, IItemModel? worn) => _itemProgression.CompareWith(worn, item) == 1;

    /// <summary>
    /// Both tests are needed: the first finds an improvement, the second makes sure that the unit
    /// meets the requirements.
    /// </summary>
    public List<IUnitModel> GetUnitsWhereItemWouldBeAnImprovement(ItemConfigId itemId, Level? level = null)
    {
        ItemModel item = new(itemId, _itemProgression, level);
        return ListPool<IUnitModel>.Get(
            OwnedIds.Where(id => IsBetterThanEquippedItem(id, item) && CanItemBeEquipped(id, item) == OperationRequirements.Ready).Select(GetUnit));
    }

    public bool HasItemEquipped(string unitId, ItemSlot slot) => _unitProgressionData.HasUnit(unitId) && _unitProgressionData.GetUnit(unitId).HasItemEquipped(slot);

    public UnitItem? GetItemOfUnit(ItemSlot slot, string unitId) =>
        _unitProgressionData.HasUnit(unitId) && _unitProgressionData.GetUnit(unitId).GetEquippedItem(slot) is { } item ? new() { ItemId = item, Slot = slot } : null;

    public List<UnitItem> GetItemsOfUnit(string unitId) => !_unitProgressionData.HasUnit(unitId)
        ? []
        : [.. _unitProgressionData.GetUnit(unitId).items.Select(item => new UnitItem { ItemId = new(item.Value), Slot = item.Key })];

    /// <summary>
    /// `OfType` also drops the nulls of items that `_itemProgression` cannot find, so the result
    /// may be shorter than `GetItemsOfUnit`.
    /// </summary>
    public List<IItemModel> GetItemModelsOfUnit(string unitId) =>
        [.. GetItemsOfUnit(unitId).Select(item => _itemProgression.GetItem(item.ItemId)).OfType<IItemModel>()];

    public List<IItemModel> GetCappedItemModelsOfUnit(string unitId, ItemRarity rarity)
    {
        // Looks at the lowest progression level of the given rarity, not at the unit's present
        // level. If that level is 3 and the trinket requirement is 6, the trinket is left out
        // although the unit wears one. The cast needs both rarity enums to use the same numbers.
        bool hasTrinket = GetMinProgressionLevelForRarity((UnitRarity)rarity, unitId) >= ProgressionLevelNeededToUnlockTrinketSlot();
        return
        [
            .. GetItemsOfUnit(unitId).Where(item => hasTrinket || item.Slot != ItemSlot.Slot3)
                .Select(item => _itemProgression.GetCappedItem(item.ItemId, rarity)).OfType<IItemModel>(),
        ];
    }

    public HashSet<AItemId> GetAllItemsEquippedByUnits() =>
        [.. _unitProgressionData.GetUnits().SelectMany(unit => unit.items.Values).Select(item => item.ToItemInstanceId())];
    public List<IItemModel> GetAllUnequippedItems() => _itemProgression.GetAllInventoryItems();
    public IUnitModel? GetUnitWithItemEquipped(AItemId itemId) =>
        _unitProgressionData.GetUnits().FirstOrDefault(unit => unit.HasItemEquipped(itemId)) is { } unit ? GetUnit(unit.unitId) : null;

    // Items of the configuration, whether the player has them or not

    public List<IItemModel> GetEquippableItemsForUnitForSlotFromConfig(string unitId, UnitRarity unitRarity, ItemSlot slot) =>
        GetPropertiesForUnit(unitId) is { IsMachineOfWar: false } properties
            ? _itemProgression.GetAllItemModelsEquippableFromConfig(
                properties.FactionId ?? "", GetEligibleItemCategoryOfUnitForSlot(unitId, slot), (ItemRarity)unitRarity, null)
            : [];

    /// <summary>
    /// Builds a sample set of equipment from the configuration, for units owned or not. Slots can
    /// be skipped, so the position in the result does not tell the slot.
    /// </summary>
    public List<IItemModel> GetFirstEquippableItemForEachSlotForUnitFromConfig(string unitId, UnitRarity rarity, ItemLevelOption levelOption)
    {
        List<IItemModel> result = [];
        if (GetPropertiesForUnit(unitId) is not { IsMachineOfWar: false }) return result;
        foreach (ItemSlot slot in _slots)
        {
            // A unit that has just reached this rarity could not use the trinket slot yet, so no
            // trinket is offered.
            if (slot == ItemSlot.Slot3 && GetMinProgressionLevelForRarity(rarity, unitId) < ProgressionLevelNeededToUnlockTrinketSlot()) continue;
            if (GetEquippableItemsForUnitForSlotFromConfig(unitId, rarity, slot).FirstOrDefault() is not { } item) continue;
            result.Add(new ItemModel(item, levelOption == ItemLevelOption.MaxLevel ? item.MaxLevel() : new(1), _itemProgression));
        }
        return result;
    }

    public void Cheat_GenerateEquipment(string unitId, ItemRarity rarity, int level) => _gameEventService.Cheat_GenerateEquipment(unitId, rarity, level);

    public void Cheat_GenerateItemsToUnits(string[] unitIds, ItemRarity rarity, int level)
    {
        // Goes through the supported units, so ids in `unitIds` that are not supported are ignored
        // without a message.
        foreach (string unitId in _globalValuesDto.supportedUnits.Where(unitIds.Contains))
        {
            foreach (ItemSlot slot in _slots)
            {
                // Asks for one item per empty slot. With slots 1 and 3 empty, a rarity below Epic
                // leads to one request and Epic or higher to two.
                if (!HasItemEquipped(unitId, slot) && (slot != ItemSlot.Slot3 || rarity >= ItemRarity.Epic)) Cheat_GenerateEquipment(unitId, rarity, level);
            }
        }
    }

    /// <summary>
    /// Checks the requirements in a fixed order and returns the first that fails: ownership and
    /// faction, then rarity, then the stats that the item's bonuses need. A caller sees only that
    /// one reason, so a new check changes the reported reason for all those after it.
    /// </summary>
    private OperationRequirements CanItemBeEquipped(string unitId, ItemConfigId itemId, ItemRarity rarity, UnitDynamicStats item)
    {
        if (!_unitProgressionData.HasUnit(unitId)) return OperationRequirements.Invalid;
        // A unit without a faction id skips this check.
        if (GetPropertiesForUnit(unitId)?.FactionId is { } faction && !_itemProgression.CanItemBeEquippedByFaction(itemId, faction)) return OperationRequirements.Invalid;
        // Compares the numbers of two enums. A unit of rarity 2 may wear items of rarity 0 to 2,
        // while 3 is refused until it has progressed.
        if ((int)GetRarityForProgressionIndex(_unitProgressionData.GetUnit(unitId).progressionIndex, unitId) < (int)rarity) return OperationRequirements.MissingExtraRequirements;
        if (!item.IsGivingBonusToCritOrBlockStats()) return OperationRequirements.Ready;
        UnitStats stats = GetStats(unitId);
        // Refused only if both crit stats are zero; one above zero is enough to make the bonus
        // useful. Crit is tested before block, so an item with both bonuses on a unit with neither
        // reports the missing weapon.
        if ((item.CritChanceBonus > 0 || item.CritDamageBonus > 0) && stats is { CritDamage: 0, CritChance: 0 }) return OperationRequirements.MissingWeapon;
        if ((item.BlockChanceBonus > 0 || item.BlockDamageBonus > 0) && stats is { BlockDamage: 0, BlockChance: 0 }) return OperationRequirements.MissingShield;
        return OperationRequirements.Ready;
    }
}
