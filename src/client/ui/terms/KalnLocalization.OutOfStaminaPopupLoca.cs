/*
 * Words the popup for empty stamina, where showAds picks between two product terms that both
 * receive the remaining refills as AMOUNT.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class OutOfStaminaPopupLoca
    {
        public static void OutOfTokensFlyout(Localize label) => label.Show("UI/OutOfStaminaPopup_Flyout_OutOfTokens");

        /// <param name="showAds">Whether the player can pay by watching a video.</param>
        public static void Description(Localize label, int remainingRefills, bool showAds) =>
            label.Show(showAds ? "Products/product_stamina_purchase" : "Products/product_stamina_purchase_no_ads", ("AMOUNT", remainingRefills));
    }
}
