/*
 * Shows the texts for crafting and for burning items: where to find each, and what the player owns
 * or needs. The methods are independent and pass a fixed term on.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class ResourceCrafting
    {
        public static void WhereToFind_Title(Localize label) => label.Show("UI/WhereToFind_Forge_Title");
        public static void WhereToFind_Description(Localize label) => label.Show("UI/WhereToFind_Forge_Description");
        public static void WhereToFind_ItemBurning_Title(Localize label) => label.Show("UI/WhereToFind_ItemBurning_Title");
        public static void WhereToFind_ItemBurning_Description(Localize label) => label.Show("UI/WhereToFind_ItemBurning_Description");
        public static void Flyout_MissingIngredients(Localize label) => label.Show("UI/CraftResourcesPopup_Flyout_NotEnoughResources");
        /// <summary>
        /// OWNED_AMOUNT here and NEEDED_AMOUNT below are different placeholders, so the two terms
        /// can't be swapped without changing the names.
        /// </summary>
        public static void Popup_AmountOwned(Localize label, int amount) => label.Show("UI/CraftResourcesPopup_YouOwn", ("OWNED_AMOUNT", amount));
        public static void Popup_AmountNeeded(Localize label, int amount) => label.Show("UI/CraftResourcesPopup_YouNeed", ("NEEDED_AMOUNT", amount));
    }
}
