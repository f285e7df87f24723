/*
 * Builds terms for consumables and the rarities of XP books, and shows them on labels.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Consumables
    {
        public static string ConsumableNameTerm(string consumableId) => $"Consumables/{consumableId}_name";
        public static void ConsumableName(Localize label, string consumableId) => label.Show(ConsumableNameTerm(consumableId));
        /// <summary>
        /// The rarity goes in twice: as a style name such as "Rarity_X" for the colour and as the
        /// term of its name.
        /// </summary>
        public static void ColouredRarityName(Localize label, XpBookRarity xpBookRarity) =>
            label.Show("Consumables/ColouredRarityName", ("RARITY_STYLE", $"Rarity_{xpBookRarity}"), ("RARITY", RarityNameTerm(xpBookRarity)));
        public static string RarityNameTerm(XpBookRarity xpBookRarity) => $"Upgrades/RarityName_{xpBookRarity}";
    }
}
