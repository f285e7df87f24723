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
        public static void InboxSender(Localize label, PromoCodeUserInboxItem inboxItem) => Letter(label, inboxItem, inboxItem.sender, inboxItem.senderKey, "PromoCode/Inbox_Sender");
        public static void InboxTitle(Localize label, PromoCodeUserInboxItem inboxItem) => Letter(label, inboxItem, inboxItem.title, inboxItem.titleKey, "PromoCode/Inbox_Title_Default");
        public static void InboxBody(Localize label, PromoCodeUserInboxItem inboxItem) => Letter(label, inboxItem, inboxItem.body, inboxItem.bodyKey, "PromoCode/Inbox_Body_Default");

        /// <summary>What the server has written comes before what it has named.</summary>
        private static void Letter(Localize label, PromoCodeUserInboxItem inboxItem, string? text, string? key, string usual)
        {
            label.SetParameter("CODE", inboxItem.code);
            if (!string.IsNullOrEmpty(text)) label.SetRawText(text);
            else label.SetTermWithFallback(key ?? "", usual);
        }
    }
}
