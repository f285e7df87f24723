using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Subscription
    {
        public static void Inbox_Title(Localize label, string visualId, int currentDay, int maxDay) =>
            label.Show($"Offers/Inbox_Subscription_Title_{visualId}", ("CURRENT_DAY", currentDay), ("MAX_DAY", maxDay));
    }
}
