/*
 * Names the fixed choices for items, books and upgrades, with explicit numbers so that reordering
 * the names does not change their values. The status enums tell why an action is refused, with 0
 * for the case where it is possible.
 */
namespace KalnMeta;

/// <summary>
/// Configuration text is parsed by these names, so a renamed member no longer matches and its books
/// count as Common.
/// </summary>
public enum XpBookRarity { Common = 0, Uncommon = 1, Rare = 2, Epic = 3, Legendary = 4 }

public enum ItemSlot { Slot1 = 0, Slot2 = 1, Slot3 = 2 }

public enum ItemType
{
    I_Crit = 0,
    I_Block = 1,
    I_Defensive = 2,
    I_Booster_Crit = 3,
    I_Booster_Block = 4,
    Weapon_Warrior = 5,
    Weapon_Mage = 6,
    Weapon_Rogue = 7,
    Armor_Mage = 8,
    Armor_Rogue = 9,
    Armor_Warrior = 10,
    Shield_All = 11,
    Trinket_All = 12,
    Ring_All = 13,
}

public enum ItemEquipmentStatus
{
    Unequipped_canBeEquipped = 0,
    Unequipped_cantBeEquipped_progressionLevelTooLow = 1,
    Unequipped_cantBeEquipped_cantApplyItemBonus_WeaponNeeded = 2,
    Unequipped_cantBeEquipped_cantApplyItemBonus_ShieldNeeded = 3,
    AlreadyEquippedByOtherUnit = 4,
    /// <summary>
    /// The number of statuses above, not a status itself; it has to grow with them.
    /// </summary>
    Count = 5,
}

public static class ItemEquipmentStatusExtensions
{
    /// <summary>Whether the unit lacks a weapon or shield that the item needs.</summary>
    public static bool IsItemMissing(this ItemEquipmentStatus status) => status
        is ItemEquipmentStatus.Unequipped_cantBeEquipped_cantApplyItemBonus_WeaponNeeded
        or ItemEquipmentStatus.Unequipped_cantBeEquipped_cantApplyItemBonus_ShieldNeeded;
}

public enum ItemLevelOption { One = 0, MaxLevel = 1 }

/// <summary>
/// Numbered from the lowest rarity to the highest, so values can be compared by size.
/// </summary>
public enum ItemRarity { Common = 0, Uncommon = 1, Rare = 2, Epic = 3, Legendary = 4 }

public enum UpgradeRarity { Common = 0, Uncommon = 1, Rare = 2, Epic = 3, Legendary = 4 }

public enum ItemAscensionStatus
{
    OK = 0,
    ErrorItemAtMaxRarity = 1,
    ErrorItemNotAtMaxLevel = 2,
    ErrorUnitCannotEquipAscendedItemRarity = 3,
    ErrorInsufficientResources = 4,
    ErrorNoAscensionCostsConfigured = 5,
    ErrorUnitCannotEquipAscendedItems = 6,
}

public enum BurnItemUiSource { Inventory = 0, Forge = 1 }
