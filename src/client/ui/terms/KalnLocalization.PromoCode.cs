/*
 * Words the outcome of redeeming a promo code and the inbox letter that comes with it.
 * ResultFlyout_Terms turns a refusal into a term, while the success popup and the letter's sender,
 * title and body go through Letter. That method prefers the text sent with the item, then its key,
 * then a usual term.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    /// <summary>
    /// A refusal for too many failed tries uses its own term only if that has a valid translation;
    /// otherwise it falls to the general error, as do results that aren't listed.
    /// </summary>
    public static class PromoCode
    {
        /// <summary>The term that tells why a code was refused.</summary>
        public static string ResultFlyout_Terms(RedeemPromoCodeResult result) => result switch
        {
            RedeemPromoCodeResult.AlreadyUsed => "PromoCode/Error_Flyout_AlreadyUsed", RedeemPromoCodeResult.OutOfTimeFrame => "PromoCode/Error_Flyout_OutOfTimeFrame",
            RedeemPromoCodeResult.Missing => "PromoCode/Error_Flyout_Unknown",
            RedeemPromoCodeResult.MaxFailsReached when HasValidTranslation("PromoCode/Error_Flyout_MaxFailsReached") => "PromoCode/Error_Flyout_MaxFailsReached",
            RedeemPromoCodeResult.PowerLevelTooLow => "UI/PromoCode_Flyout_HighlevelPlayers", RedeemPromoCodeResult.PowerLevelTooHigh => "UI/PromoCode_Flyout_NewPlayers",
            RedeemPromoCodeResult.NotLongTimePlayer => "UI/PromoCode_Flyout_LoyalPlayers", RedeemPromoCodeResult.NotReturningPlayer => "UI/PromoCode_Flyout_Reactivating",
            _ => "PromoCode/Error_Flyout_Error",
        };

        /// <summary>
        /// The item may be null: text and key are then null too, and the default description is
        /// shown with the code, which is why the code is passed separately.
        /// </summary>
        public static void SuccessDescription(Localize label, PromoCodeUserInboxItem? inboxItem, string code) =>
            Letter(label, code, inboxItem?.successDescription, inboxItem?.successDescriptionKey, "PromoCode/Success_Popup_Description_Default");
        public static void SuccessPopup_Button_GoToInbox(Localize label) => label.Show("PromoCode/Success_Popup_GoToInbox_Button");
        public static void SuccessPopup_Button_Continue(Localize label) => label.Show("PromoCode/Success_Popup_Continue_Button");
        public static void Locked_Flyout(Localize label) => label.Show("UI/settings_promo_code_Flyout_Locked");
        public static void InboxSender(Localize label, PromoCodeUserInboxItem inboxItem) => Letter(label, inboxItem.code, inboxItem.sender, inboxItem.senderKey, "PromoCode/Inbox_Sender");
        public static void InboxTitle(Localize label, PromoCodeUserInboxItem inboxItem) => Letter(label, inboxItem.code, inboxItem.title, inboxItem.titleKey, "PromoCode/Inbox_Title_Default");
        public static void InboxBody(Localize label, PromoCodeUserInboxItem inboxItem) => Letter(label, inboxItem.code, inboxItem.body, inboxItem.bodyKey, "PromoCode/Inbox_Body_Default");

        /// <summary>Writes a part of the letter: the server's text if there is one, otherwise the term that it has named.</summary>
        private static void Letter(Localize label, string? code, string? text, string? key, string usual)
        {
            // Set before the branch, so CODE is on the label whichever way the text is chosen.
            label.SetParameter("CODE", PlayerText.Of(code));
            if (!string.IsNullOrEmpty(text)) label.SetRawText(text);
            else label.SetTermWithFallback(key ?? "", usual);
        }
    }
}
