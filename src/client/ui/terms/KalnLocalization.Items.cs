using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Items
    {
        public static string ItemNameTerm(ItemConfigId itemConfigId) => $"Items/{itemConfigId.GetStringValue()}_name";
        public static void ColouredRarityName(Localize label, ItemRarity itemRarity) =>
            label.Show("Items/ColouredRarityName", ("RARITY", RarityNameTerm(itemRarity)), ("RARITY_STYLE", $"Rarity_{itemRarity}"));
        public static string RarityNameTerm(ItemRarity itemRarity) => $"Upgrades/RarityName_{itemRarity}";
        public static string NewColouredRarityNameTerm(ItemRarity rarity) => $"UnitDetails/ColouredRarityName_{rarity}";
    }
}
