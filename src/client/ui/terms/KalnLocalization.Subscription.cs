using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Subscription
    {
        public static void Inbox_Title(Localize label, string visualId, int currentDay, int maxDay) =>
            label.Show($"Offers/Inbox_Subscription_Title_{visualId}", ("CURRENT_DAY", currentDay), ("MAX_DAY", maxDay));
        public static void Inbox_Sender(Localize label, string visualId) => label.Show($"Offers/Inbox_Subscription_Sender_{visualId}");
        public static void Inbox_Body(Localize label, string visualId) => label.Show($"Offers/Inbox_Subscription_Body_{visualId}");
        public static void Hre_Inbox_Sender(Localize label, string factionId) => HeroReleaseScreenLoca.Inbox_HeroReleaseEvent_Sender(label, factionId);

        public static void Hre_Inbox_Body(Localize label, string visualId, string factionId)
        {
            HeroReleaseEventLocalizationParameterManager.SetParametersManually(label, factionId);
            Inbox_Body(label, visualId);
        }
    }
}
