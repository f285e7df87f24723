/*
 * Supplies the texts of the player referral feature: its inbox letters, popup, flyouts and the
 * message for sharing a code. Apart from ShareCodeMessage, which returns a string, the methods
 * show a term on the label passed in. Where a milestone type is given, it becomes part of the key,
 * so a type works only if the translations have terms for it.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class PlayerReferral
    {
        /// <summary>
        /// The milestone type is placed in the key as it stands, and the body must be asked for
        /// with the same type to match. The user name may be null and goes through PlayerText.Of
        /// first.
        /// </summary>
        public static void Inbox_Milestone_Title(Localize label, string milestoneType, string? userName) =>
            label.Show($"UI/PlayerReferral_Inbox_{milestoneType}_Title", ("USER_NAME", PlayerText.Of(userName)));
        public static void Inbox_Milestone_Body(Localize label, string milestoneType) => label.Show($"UI/PlayerReferral_Inbox_{milestoneType}_Body");
        public static void Inbox_Sender(Localize label) => label.Show("UI/PlayerReferral_Inbox_Sender");
        public static void Interstitial_Description(Localize subtitle, int gemAmount) =>
            subtitle.Show("UI/PlayerReferral_Interstitial_Description", ("GEM_AMOUNT", gemAmount));
        /// <summary>
        /// The caller maps the outcome of submitting a code to one of these flyouts; no result is
        /// interpreted here.
        /// </summary>
        public static void Submit_Flyout_Offline(Localize label) => label.Show("UI/PlayerReferral_Popup_Submit_Flyout_Offline");
        public static void Submit_Flyout_WrongFormat(Localize label) => label.Show("UI/PlayerReferral_Popup_Submit_Flyout_WrongFormat");
        public static void Submit_Flyout_OwnCode(Localize label) => label.Show("UI/PlayerReferral_Popup_Submit_Flyout_OwnCode");
        public static void Submit_Flyout_InvalidCode(Localize label) => label.Show("UI/PlayerReferral_Popup_Submit_Flyout_InvalidCode");
        public static void Submit_Flyout_GameCenter(Localize label) => label.Show("UI/PlayerReferral_Popup_Submit_Flyout_GameCenter");
        public static void Submit_Flyout_GooglePlay(Localize label) => label.Show("UI/PlayerReferral_Popup_Submit_Flyout_GooglePlay");
        public static void Submit_Flyout_VellId(Localize label) => label.Show("UI/PlayerReferral_Popup_Submit_Flyout_VellId");
        public static void Submit_Flyout_Locked(Localize label) => label.Show("UI/PlayerReferral_Popup_Submit_Flyout_Locked");
        public static void Submit_Flyout_AlreadySubmitted(Localize label) => label.Show("UI/PlayerReferral_Popup_Submit_Flyout_AlreadySubmitted");
        public static void Submit_Flyout_Success(Localize label) => label.Show("UI/PlayerReferral_Popup_Submit_Flyout_Success");
        public static void Popup_InfoTooltip(Localize label) => label.Show("UI/PlayerReferral_Popup_InfoTooltip");
        public static void Popup_Input_Placeholder_Normal(Localize label) => label.Show("UI/PlayerReferral_Popup_Input_Placeholder_Normal");
        public static void Popup_Input_Placeholder_Registered(Localize label) => label.Show("UI/PlayerReferral_Popup_Input_Placeholder_Registered");
        /// <summary>
        /// The placeholder is GEMS here and in the popup's subtitle, but GEM_AMOUNT in the
        /// interstitial. Each name has to match its own translation.
        /// </summary>
        public static void Popup_RewardText(Localize subtitle, int gemAmount) => subtitle.Show("UI/PlayerReferral_Popup_RewardText", ("GEMS", gemAmount));
        public static void PlayerReferralPopup_Subtitle(Localize subtitle, int gemAmount) =>
            subtitle.Show("UI/PlayerReferral_Popup_Description", ("GEMS", gemAmount));

        public static void Milestone(Localize label, string milestoneType) => label.Show($"UI/PlayerReferral_Milestone_{milestoneType}");
        /// <summary>
        /// When the translated message is null or empty, the bare code is returned, so there is
        /// still something to share. Otherwise the code is filled into the message.
        /// </summary>
        public static string ShareCodeMessage(string code) => ScriptLocalization.UI.PlayerReferral_ShareCode_Message is { Length: > 0 } text ? Replace(text, code)! : code;
    }
}
