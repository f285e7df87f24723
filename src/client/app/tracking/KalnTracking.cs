/*
 * Turns calls on ITracking into events. Some are built here and go straight to ITrackingService,
 * while frame rate, loading, app, account and crash reports go through
 * CommonTrackingEventsService. Both methods for seen offers meet in TrackSeen, which gives their
 * events the same members. The session held here is taken at construction and compared again on
 * focus changes, so that its end can be reported with its own duration.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Converts reports about the use of the game to events for the server. The server reads the members of each event by name.</summary>
public sealed class KalnTracking(ITrackingService tracking, CommonTrackingEventsService common, Func<IGameSession?> getSession, UserProgression player) : ITracking
{
    private const string RealMoneyResource = "realMoney";
    /// <summary>
    /// Unknown stands in for a missing product, session or price, which keeps these cases distinct
    /// from a real 0.
    /// </summary>
    private const int Seen = 1, Unknown = -1;

    /// <summary>
    /// This has to be the session that was running earlier, not a fresh result of getSession,
    /// because by the time a change is noticed getSession already returns the next one.
    /// </summary>
    private IGameSession? _session = getSession();

    public void NewUserFunnel(
        string? stepId, int stepNumber, Time<Milliseconds> stepDuration, int currentMatchIndex, bool isFirstCallEver, bool isBattleEnd, CampaignType campaignType) =>
        tracking.Track("FirstTimeUserExperience", new { stepId, stepOrdinal = stepNumber, stepDuration = stepDuration.ToLong(), firstEvent = isFirstCallEver ? 1 : 0, numCompletedLevels = GetLevel() });

    /// <summary>
    /// A null product becomes -1 instead of a hash. A price in real money keeps the hash of its
    /// currency but loses its amount: "realMoney" with 5 is sent as that hash and -1, while another
    /// currency with 5 keeps the 5.
    /// </summary>
    public void OfferSeen(
        OfferGUID offerId, RealMoneyProductConfigId? productId, int productAmount, string? currencyType, int currencyAmount, int secondsSinceOfferActivated, int secondsUntilOfferExpires,
        OfferSeenLocationType offerLocationType, int offerSeenLocationIdValue, string? offerSeenLocationIdName) => TrackSeen(
        "OfferSeen", offerId.GetStringValue(), productId is { } product ? Hash(product.GetStringValue()) : Unknown, productAmount, Hash(currencyType),
        currencyType == RealMoneyResource ? Unknown : currencyAmount, secondsSinceOfferActivated, secondsUntilOfferExpires, offerLocationType, offerSeenLocationIdValue, offerSeenLocationIdName);

    /// <summary>
    /// The reward's hash is already a number and goes out unchanged as productId, where OfferSeen
    /// hashes a product name. An amount of 0 makes the currency -1, whatever its name, and the
    /// amount itself stays 0 unless the currency is real money.
    /// </summary>
    public void MerchantProductSeen(
        MerchantProductId merchantProductId, long rewardTrackingHash, int productAmount, string? currencyType, int currencyAmount, int secondsSinceOfferActivated, int secondsUntilOfferExpires,
        OfferSeenLocationType offerLocationType, int offerSeenLocationIdValue, string? offerSeenLocationIdName) => TrackSeen(
        "MerchantProductSeen", merchantProductId.GetStringValue(), rewardTrackingHash, productAmount, currencyAmount == 0 ? Unknown : Hash(currencyType),
        currencyType == RealMoneyResource ? Unknown : currencyAmount, secondsSinceOfferActivated, secondsUntilOfferExpires, offerLocationType, offerSeenLocationIdValue, offerSeenLocationIdName);

    /// <summary>
    /// The flags become numbers with opposite senses: a completed download gives downloadAction 1,
    /// but a background download gives downloadMode 0. Level and power are read when the event is
    /// sent, so they describe the player at that moment.
    /// </summary>
    public void AssetBundleDownload(
        string? host, bool isCompleted, int downloadPercentage, string? assetBundleHash, ulong assetBundleSize, int assetBundleCount, string? downloadSessionId, bool isBackground,
        Time<Milliseconds> downloadActionDuration) => tracking.Track("AssetBundleDownload", new
    {
        host, downloadAction = isCompleted ? 1 : 0, downloadPercentage, assetBundleVersion = assetBundleHash, assetBundleSize, assetBundleCount, downloadSessionId,
        downloadMode = isBackground ? 0 : 1, downloadActionDuration = downloadActionDuration.ToLong(), beatenCampaignLevel = GetLevel(),
        powerLevel = player.playerProgression.GetPowerLevel().ToZeroBasedIndex(), powerScore = player.playerProgression.GetCurrentPowerScore(),
    });

    public void QualityChange(string? context, int avgFps, int quality) => tracking.Track("QualityChange", new { quality, avgFps, context });
    /// <summary>
    /// The two rates change places here, because TrackFps takes the average before the minimum.
    /// Both are integers, so the compiler wouldn't notice a mix-up.
    /// </summary>
    public void Fps(string? context, int minFPS, int avgFPS) => common.TrackFps(avgFPS, minFPS, context);
    public void LoadingTime(string? context, Time<Milliseconds> ms) => common.TrackLoadingCompleted(context, ms.ToLong());
    public void GuiInteraction(int guiId, int guiElementId, int actionType) => tracking.Track("GuiInteraction", new { guiId = (long)guiId, guiElementId = (long)guiElementId, actionTypeId = actionType });
    public void OnApplicationInstall(bool earlyAccessPlayer) => common.TrackAppInstall(earlyAccessPlayer);
    public void OnApplicationStart() => common.TrackAppStart();

    public void OnApplicationFocus(bool hasFocus)
    {
        // The var pattern also matches null, so a session that has gone counts as a change too. A
        // change from no session to a first one also sends SessionEnded, with a duration of -1.
        if (getSession() is var session && session != _session)
        {
            // This must run before the assignment, since TrackSessionEnd reads the duration from
            // _session; the other way round, the new session's duration would be reported as the
            // old one's.
            TrackSessionEnd();
            _session = session;
        }
        common.TrackAppFocus(hasFocus);
    }

    public void OnApplicationQuit()
    {
        // The session's end is sent ahead of the quit event, and without asking getSession again.
        TrackSessionEnd();
        common.TrackAppQuit();
    }

    public void SwitchAccounts(string? oldUserId, string? newUserId) => common.TrackSwitchAccount(oldUserId, newUserId);
    public void GraphAction(string? graphTrackingEvent, string? googleUserId) => common.TrackGraphAction(graphTrackingEvent, googleUserId);
    public void AdRewardedVideoAdShowFailed(string? description, int code) => tracking.Track("AdRewardedVideoAdShowFailed", new { description, code });
    public void AdRewardedVideoAdClicked(string? rewardName, int rewardAmount, string? placementName) => tracking.Track("AdRewardedVideoAdClicked", new { rewardName, rewardAmount, placementName });
    public void AdRewardedVideoAdRewarded(string? rewardName, int rewardAmount, string? placementName) => tracking.Track("AdRewardedVideoAdRewarded", new { rewardName, rewardAmount, placementName });
    public void AdRewardedVideoAvailabilityChanged(bool canShowAd) => tracking.Track("AdRewardedVideoAvailabilityChanged", new { canShowAd });
    public void DoduvAdoPostClicked(string? newsfeedManifestHash, string? entryId, string? postTitle, bool fromHeadline) =>
        tracking.Track("DoduvAdoPostClicked", new { newsfeedManifestHash, entryId, postTitle, fromHeadline });
    public void DoduvAdoPostLinkClicked(string? newsfeedManifestHash, string? entryId, string? postTitle, string? url) =>
        tracking.Track("DoduvAdoPostLinkClicked", new { newsfeedManifestHash, entryId, postTitle, url });
    public void OnLocalNotificationShown(string? localNotificationId) => common.TrackLocalNotification(localNotificationId);
    public void OnCrash(string? errorMessage) => common.TrackCrash(errorMessage);
    public void TrackError(ErrorType type, string? message, string? context, string? gameEventId, string? extraData) =>
        tracking.Track("Error", new { type = $"{type}", message, context, gameEventId, extraData });
    public void PushNotificationTokenSynced(string? token) => tracking.Track("PushNotificationTokenSynced", new { tokenHash = token });
    public void PushNotificationReceived(string? messageId) => tracking.Track("PushNotificationReceived", new { messageId });

    /// <summary>
    /// Null is hashed like an empty text, so a missing currency or ID still gives a number and the
    /// two can't be told apart in the event.
    /// </summary>
    private static long Hash(string? text) => TrackingHash.GetHashForTracking(text ?? "");
    private int GetLevel() => player.campaignProgressions.GetFunnelCampaign().GetLastLocationIndexReached();

    /// <summary>
    /// Members without an explicit name take the name of their parameter, so renaming productId or
    /// currencyAmount here would rename it in the event as well. The location type is sent both as
    /// a number and as text.
    /// </summary>
    private void TrackSeen(
        string type, string? id, long productId, int productAmount, long currencyId, int currencyAmount, int secondsSinceOfferActivated, int secondsUntilOfferExpires,
        OfferSeenLocationType offerLocationType, int offerLocationId, string? offerLocationIdName) => tracking.Track(type, new
    {
        offerId = Hash(id), offerActionId = Seen, offerLocationType = (int)offerLocationType, offerLocationTypeName = $"{offerLocationType}", offerLocationId, offerLocationIdName, productId,
        productAmount, currencyId, currencyAmount, secondsSinceOfferActivated, secondsUntilOfferExpires,
    });

    /// <summary>
    /// Halves round to the even neighbour, so 2.5 seconds give 2 and 3.5 give 4.
    /// </summary>
    private void TrackSessionEnd() => tracking.Track("SessionEnded", new { duration = _session?.Duration() is { } seconds ? (int)Math.Round(seconds, MidpointRounding.ToEven) : Unknown });
}
