/*
 * Builds the terms for upgrade names and rarities and puts them on labels. The Term methods only
 * compose a key from the id or the enum member's name, so renaming a rarity changes which
 * translation is looked up.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Upgrades
    {
        public static string UpgradeNameTerm(string upgradeId) => $"Upgrades/{upgradeId}_name";
        public static void UpgradeName(Localize label, string upgradeId) => label.Show(UpgradeNameTerm(upgradeId));
        /// <summary>
        /// RARITY receives a term, not translated text, while RARITY_STYLE receives a plain style
        /// name such as "Rarity_" plus the member name.
        /// </summary>
        public static void ColouredRarityName(Localize label, UpgradeRarity upgradeRarity) =>
            label.Show("Upgrades/ColouredRarityName", ("RARITY_STYLE", $"Rarity_{upgradeRarity}"), ("RARITY", RarityNameTerm(upgradeRarity)));
        public static string RarityNameTerm(UpgradeRarity upgradeRarity) => $"Upgrades/RarityName_{upgradeRarity}";
        public static void ColouredRarityNameWithUpgrade(Localize label, UpgradeRarity upgradeRarity) =>
            label.Show("Upgrades/ColouredRarityName_WithUpgrade", ("RARITY_STYLE", $"Rarity_{upgradeRarity}"), ("RARITY", RarityNameTerm(upgradeRarity)));
    }
}
