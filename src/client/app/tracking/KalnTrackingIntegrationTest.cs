/*
 * Calls an ITracking with fixed arguments, so that whatever implementation is passed in sends its
 * events. TrackAll makes a pass with filled values and then calls TrackAllEmpty, which can also
 * run alone. Both passes share TrackApplication and TrackEnd, whose texts are the same each time.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Sends test events, so that developers can check their arrival and their content.</summary>
public static class KalnTrackingIntegrationTest
{
    /// <summary>Sends events with constant made-up values, and then with as few values as possible.</summary>
    public static void TrackAll(ITracking tracking, InstallAttributionTracking consent)
    {
        tracking.NewUserFunnel("stepId", 125, new(255), 14, isFirstCallEver: false, isBattleEnd: false, CampaignType.Standard);
        // With KalnTracking the amount arrives as -1, because the currency is real money; the
        // merchant offer below keeps its 1.
        tracking.OfferSeen(new("offer_id"), new("product_id"), 1, "realMoney", 1, 100, 100, OfferSeenLocationType.Shop, 3, "Merchant");
        tracking.MerchantProductSeen(new("merchant_product_id"), 999, 1, "currency_type", 1, 100, 100, OfferSeenLocationType.Shop, 3, "Merchant");
        // The minimum comes first: 25 is the lowest rate and 50 the average.
        tracking.Fps("context", 25, 50);
        tracking.LoadingTime("context", new(100));
        tracking.GuiInteraction(999, 99, 9);
        TrackApplication(tracking, isTrue: true);
        tracking.AdRewardedVideoAdShowFailed("description", 1);
        tracking.AdRewardedVideoAdClicked("reward_name", 1, "placement_name");
        tracking.AdRewardedVideoAdRewarded("reward_name", 1, "placement_name");
        tracking.AdRewardedVideoAvailabilityChanged(canShowAd: true);
        TrackEnd(tracking, consent);
        TrackAllEmpty(tracking, consent);
    }

    /// <summary>Values that are 0 or missing aren't sent.</summary>
    public static void TrackAllEmpty(ITracking tracking, InstallAttributionTracking consent)
    {
        tracking.NewUserFunnel("stepId", 0, new(0), 0, isFirstCallEver: false, isBattleEnd: false, CampaignType.Standard);
        // The null product takes the branch that KalnTracking reports as -1, which the first pass
        // doesn't reach.
        tracking.OfferSeen(new("offer_id"), null, 1, "realMoney", 1, 0, 0, OfferSeenLocationType.Shop, 0, "FirstAction");
        tracking.MerchantProductSeen(new("merchant_product_id"), 0, 1, "currency_type", 1, 0, 0, OfferSeenLocationType.Shop, 0, "FirstAction");
        tracking.Fps("context", 0, 0);
        tracking.LoadingTime("context", new(0));
        tracking.GuiInteraction(0, 0, 0);
        TrackApplication(tracking, isTrue: false);
        tracking.AdRewardedVideoAdShowFailed(null, 0);
        tracking.AdRewardedVideoAdClicked(null, 0, null);
        tracking.AdRewardedVideoAdRewarded(null, 0, null);
        tracking.AdRewardedVideoAvailabilityChanged(canShowAd: false);
        TrackEnd(tracking, consent);
    }

    /// <summary>
    /// The flag reaches only focus and pause, so the two passes of TrackAll cover both of its
    /// values.
    /// </summary>
    private static void TrackApplication(ITracking tracking, bool isTrue)
    {
        tracking.OnApplicationStart();
        tracking.OnApplicationFocus(isTrue);
        // KalnTracking doesn't define this method, so for it the call runs the default body in
        // ITracking.
        tracking.OnApplicationPause(isTrue);
        // KalnTracking sends SessionEnded here although the game goes on, so one run of TrackAll
        // gives at least two of them.
        tracking.OnApplicationQuit();
        tracking.SwitchAccounts("old_user_id", "new_user_id");
        tracking.GraphAction("graph_tracking_event", "google_user_id");
    }

    private static void TrackEnd(ITracking tracking, InstallAttributionTracking consent)
    {
        tracking.OnApplicationInstall(earlyAccessPlayer: false);
        // This goes to the attribution object and not to the tracker, which is why both have to be
        // passed in.
        consent.ATTStatus(status: 0, popup: false);
        tracking.OnLocalNotificationShown("dummy");
        tracking.OnCrash("error message");
    }
}
