using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class PromoCode
    {
        public static void SuccessPopup_Button_GoToInbox(Localize label) => label.Show("PromoCode/Success_Popup_GoToInbox_Button");
        public static void SuccessPopup_Button_Continue(Localize label) => label.Show("PromoCode/Success_Popup_Continue_Button");
        public static void Locked_Flyout(Localize label) => label.Show("UI/settings_promo_code_Flyout_Locked");
    }
}
