/*
 * Builds the terms under which item, rarity and item type names are looked up, and writes some of
 * them to labels. The term builders only join strings, so they don't show whether a text exists;
 * Translate or a label's Show does the lookup.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Items
    {
        public static string ItemNameTerm(ItemConfigId itemConfigId) => $"Items/{itemConfigId.GetStringValue()}_name";
        /// <summary>
        /// RARITY is passed as a term and not as translated text, while RARITY_STYLE is a style
        /// name such as "Rarity_" followed by the rarity.
        /// </summary>
        public static void ColouredRarityName(Localize label, ItemRarity itemRarity) =>
            label.Show("Items/ColouredRarityName", ("RARITY", RarityNameTerm(itemRarity)), ("RARITY_STYLE", $"Rarity_{itemRarity}"));
        public static string RarityNameTerm(ItemRarity itemRarity) => $"Upgrades/RarityName_{itemRarity}";
        public static string NewColouredRarityNameTerm(ItemRarity rarity) => $"UnitDetails/ColouredRarityName_{rarity}";
        public static string ItemTypeTerm(ItemType itemType) => Ui.ItemSlotNameTerm(itemType);
        public static void ColouredRarityNameWithItemType(Localize label, ItemRarity itemRarity, ItemType itemType) => label.Show(
            "Items/ColouredRarityName_WithItemType", ("RARITY", RarityNameTerm(itemRarity)), ("RARITY_STYLE", $"Rarity_{itemRarity}"), ("ITEM_TYPE", ItemTypeTerm(itemType)));
        /// <summary>
        /// The result can be null, so callers that need a string must handle that; the overload
        /// with a label hands over the term instead.
        /// </summary>
        public static string? ItemName(ItemConfigId itemConfigId) => Translate(ItemNameTerm(itemConfigId));
        public static void ItemName(Localize label, ItemConfigId itemConfigId) => label.Show(ItemNameTerm(itemConfigId));
    }
}
