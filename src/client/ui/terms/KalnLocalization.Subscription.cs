/*
 * Shows the texts of subscription offers, their popup and their letters by building each term key
 * from an id. Offer texts are keyed by the offer's config id, popup and letters by a visual id, so
 * the two must not be mixed up. Letters for the hero release event also need the faction.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Subscription
    {
        /// <summary>The id of a subscription that uses the text of an older offer.</summary>
        private const string OfferWithSharedValue = "offer_gemsSubscription_002";

        public static void SubscriptionOffer_TitleText(Localize label, string offerConfigId) => label.Show($"Offers/SubscriptionOffer_TitleText_{offerConfigId}");
        public static void SubscriptionOffer_DescriptionText(Localize label, string offerConfigId) => label.Show($"Offers/SubscriptionOffer_DescriptionText_{offerConfigId}");
        /// <summary>
        /// One offer id borrows the value tag of a hero release bundle; other ids use a key that
        /// ends in the id itself.
        /// </summary>
        public static void SubscriptionOffer_ExtraValueText(Localize label, string offerConfigId) => label.Show(
            offerConfigId == OfferWithSharedValue ? "Offers/SpecialOffer_SubtitleText_offer_hre_bundle_001_ValueTag" : $"Offers/SubscriptionOffer_ExtraValueText_{offerConfigId}");
        public static void SubscriptionPopup_Title(Localize label, string visualId) => label.Show($"Offers/SubscriptionPopup_{visualId}_Title");
        public static void SubscriptionPopup_Description(Localize label, string visualId) => label.Show($"Offers/SubscriptionPopup_{visualId}_Description");
        public static void Inbox_Title(Localize label, string visualId, int currentDay, int maxDay) =>
            label.Show($"Offers/Inbox_Subscription_Title_{visualId}", ("CURRENT_DAY", currentDay), ("MAX_DAY", maxDay));
        public static void Inbox_Sender(Localize label, string visualId) => label.Show($"Offers/Inbox_Subscription_Sender_{visualId}");
        public static void Inbox_Body(Localize label, string visualId) => label.Show($"Offers/Inbox_Subscription_Body_{visualId}");
        /// <summary>
        /// Takes the sender from the faction, not from the visual id as Inbox_Sender does.
        /// </summary>
        public static void Hre_Inbox_Sender(Localize label, string factionId) => HeroReleaseScreenLoca.Inbox_HeroReleaseEvent_Sender(label, factionId);

        public static void Hre_Inbox_Body(Localize label, string visualId, string factionId)
        {
            // Sets the faction's parameters first, then reuses the ordinary subscription body,
            // which has no faction argument.
            HeroReleaseEventLocalizationParameterManager.SetParametersManually(label, factionId);
            Inbox_Body(label, visualId);
        }
    }
}
