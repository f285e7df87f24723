/*
 * Finds the terms for loot, such as resources and drop tables, and writes the texts of the popups
 * that show or sell it. A drop table's name comes from the loot progression if that has a key for
 * it, or else from the table's id. The texts about owned and needed resources search the costs for
 * the unit and leave the wording to callbacks, so one search serves several kinds of resources.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Loot
    {
        public static string ItemAscensionResource(string rarityId) => $"Loot/itemAscensionResources_{rarityId}";
        public static string ItemAffinityResource(string affinityId) => $"Loot/affinityCoins_{affinityId}";

        public static class DropTablePopup
        {
            /// <summary>
            /// The term doesn't match the method's name, unlike the others in this class, so search
            /// for the term itself when the text has to change.
            /// </summary>
            public static void DroptableRewardPopup_Disclaimer_Hardcoded(Localize label) => label.Show("UI/DropChancePopup_Disclaimer");
            public static void DroptableRewardPopup_Disclaimer_BattlePass(Localize label) => label.Show("UI/DroptableRewardPopup_Disclaimer_BattlePass");
            public static void DroptableRewardPopup_Disclaimer_BattlePassStarter(Localize label) => label.Show("UI/DroptableRewardPopup_Disclaimer_BattlePassStarter");
            public static void DroptableRewardPopup_TrackLabel_CrateContents(Localize label) => label.Show("UI/DroptableRewardPopup_TrackLabel_CrateContents");
            public static void DroptableRewardPopup_TrackLabel_DropChances(Localize label) => label.Show("UI/DroptableRewardPopup_TrackLabel_DropChances");
            public static void DroptableRewardPopup_TrackLabel_OfferContents(Localize label) => label.Show("UI/DroptableRewardPopup_TrackLabel_OfferContents");
            public static void DroptableRewardPopup_TrackLabel_BattlePass_Premium(Localize label) => label.Show("UI/DroptableRewardPopup_TrackLabel_BattlePass_Premium");
            public static void DroptableRewardPopup_TrackLabel_BattlePass_StarterPass(Localize label) => label.Show("UI/DroptableRewardPopup_TrackLabel_BattlePass_StarterPass");
            public static void DroptableRewardPopup_TrackLabel_BattlePass_ExtraPremium(Localize label) => label.Show("UI/DroptableRewardPopup_TrackLabel_BattlePass_ExtraPremium");
        }

        /// <param name="amount">The number of draws. For more than one, the name can be a plural.</param>
        public static string DropTableNameTerm(string dropTableId, UserProgression? player, int amount = 1)
        {
            // Without a key from the player, "crate_12" gives "Loot/crate_12" if that text exists,
            // or else "Loot/crate_", as only the digits at the end are cut off.
            var one = NameTermOfOne(dropTableId, player);
            // The plural is used only if it exists, so a table without one keeps its singular name
            // for 3 draws too. Amounts of 1 or less skip the check.
            return amount > 1 && Terms.Has($"{one}_Many") ? $"{one}_Many" : one;
        }

        /// <summary>The term for a single draw. Tables that differ only in their level share it.</summary>
        private static string NameTermOfOne(string dropTableId, UserProgression? player) =>
            player?.LootProgression.GetDropTableLocaKey(dropTableId) is { Length: > 0 } key ? key
            : Terms.Has($"Loot/{dropTableId}") ? $"Loot/{dropTableId}" : $"Loot/{dropTableId.TrimEnd('0', '1', '2', '3', '4', '5', '6', '7', '8', '9')}";

        /// <summary>
        /// Uses the shared loot progression instead of a player passed in. It neither checks that
        /// the text exists nor cuts off digits, so the two overloads can give different terms for
        /// the same table.
        /// </summary>
        public static string DropTableNameTerm(string dropTableId) => _lootProgression?.GetDropTableLocaKey(dropTableId) is { Length: > 0 } term ? term : $"Loot/{dropTableId}";

        /// <summary>Writes how many shards the player has, and what they are needed for. For a locked hero that is the unlocking.</summary>
        public static void OwnedAndNeededDescription(
            Localize label, ResourceCategory category, string unitId, int owned, List<ResourceAmount>? promotionCosts, List<List<ResourceAmount>>? unlockCosts,
            ShopScreen_ConfirmationPopup_ForPromotion_Description? promoteLocalizeCallback, ShopScreen_ConfirmationPopup_ForPromotion_Description? unlockLocalizeCallback)
        {
            // Unlocking goes before promotion. Of several unlock costs the last list with a
            // matching entry counts: matches of 10 and then 40 give 40. If a callback or a
            // matching cost is missing, the next case is tried, and at the end only the owned
            // amount is shown.
            if (unlockLocalizeCallback != null && unlockCosts?.Select(Find).LastOrDefault(amount => amount != null) is { } unlock) unlockLocalizeCallback(label, owned, unlock, unitId);
            else if (promoteLocalizeCallback != null && Find(promotionCosts) is { } promotion) promoteLocalizeCallback(label, owned, promotion, unitId);
            else Ui.ConfirmPurchasePopup_YouOwnAmount(label, owned);

            // Gives the first cost that matches both category and unit. Null means that there is
            // none, which differs from a cost of 0, as that still counts as found.
            int? Find(List<ResourceAmount>? costs)
            {
                foreach (var cost in costs ?? [])
                    if (cost.Category == category && cost.Id == unitId) return cost.Amount;
                return null;
            }
        }

        /// <summary>
        /// Fixes the category to shards and supplies the matching two callbacks, promotion before
        /// unlocking; swapped, they would still compile.
        /// </summary>
        public static void OwnedAndNeededShardsDescription(
            Localize label, string unitId, int ownedLaurels, List<ResourceAmount>? promotionCosts, List<List<ResourceAmount>>? unlockCosts) => OwnedAndNeededDescription(
                label, ResourceCategory.Shards, unitId, ownedLaurels, promotionCosts, unlockCosts, Ui.ShopScreen_ConfirmationPopup_ShardsForPromotion_Description,
                Ui.ShopScreen_ConfirmationPopup_ShardsForUnlock_Description);

        /// <summary>
        /// The owned amount comes before the needed one. Both are ints, so a callback with the
        /// reverse order would compile and show them the wrong way round.
        /// </summary>
        public delegate void ShopScreen_ConfirmationPopup_ForPromotion_Description(Localize label, int ownedAmount, int neededAmount, string unitId);
        public static void DropTableName(Localize label, string dropTableId) => label.Show(DropTableNameTerm(dropTableId));
    }
}
