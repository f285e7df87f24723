/*
 * Implements ITracking with empty bodies, so that callers can report as usual while nothing is
 * stored or sent. No method reads its arguments, keeps state or calls another one, so the order
 * and number of calls don't matter. Code that measures or logs before it reports still does that
 * work; only the report ends here.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Nobody collects what players do.</summary>
public sealed class NoTracking : ITracking
{
    /// <summary>
    /// Null, 0 and empty arguments are as good as others here, so both passes of
    /// KalnTrackingIntegrationTest run through without an event from this class.
    /// </summary>
    public void NewUserFunnel(
        string? stepId, int stepNumber, Time<Milliseconds> stepDuration, int currentMatchIndex, bool isFirstCallEver, bool isBattleEnd, CampaignType campaignType) { }
    public void OfferSeen(
        OfferGUID offerId, RealMoneyProductConfigId? productId, int productAmount, string? currencyType, int currencyAmount, int secondsSinceOfferActivated,
        int secondsUntilOfferExpires, OfferSeenLocationType offerLocationType, int offerSeenLocationIdValue, string? offerSeenLocationIdName) { }
    public void AssetBundleDownload(
        string? host, bool isCompleted, int downloadPercentage, string? assetBundleHash, ulong assetBundleSize, int assetBundleCount, string? downloadSessionId,
        bool isBackground, Time<Milliseconds> downloadActionDuration) { }
    public void MerchantProductSeen(
        MerchantProductId merchantProductId, long rewardTrackingHash, int productAmount, string? currencyType, int currencyAmount, int secondsSinceOfferActivated,
        int secondsUntilOfferExpires, OfferSeenLocationType offerLocationType, int offerSeenLocationIdValue, string? offerSeenLocationIdName) { }
    public void QualityChange(string? context, int avgFps, int quality) { }
    /// <summary>
    /// FpsTracker still finishes its measurement after this call and waits for the next screen,
    /// just as it does with a tracker that sends.
    /// </summary>
    public void Fps(string? context, int minFPS, int avgFPS) { }
    /// <summary>
    /// LoadingTimeLogger has already removed its timer and written the time to the log when it
    /// calls this, so loading times can still be read there.
    /// </summary>
    public void LoadingTime(string? context, Time<Milliseconds> ms) { }
    public void GuiInteraction(int guiId, int guiElementId, int actionType) { }
    public void OnApplicationInstall(bool earlyAccessPlayer) { }
    public void OnApplicationStart() { }
    /// <summary>
    /// KalnTracking compares sessions here and may report an end. This class holds no session, so
    /// focus and quit have nothing to compare or finish.
    /// </summary>
    public void OnApplicationFocus(bool hasFocus) { }
    public void OnApplicationQuit() { }
    public void SwitchAccounts(string? oldUserId, string? newUserId) { }
    public void GraphAction(string? graphTrackingEvent, string? googleUserId) { }
    public void AdRewardedVideoAdShowFailed(string? description, int code) { }
    public void AdRewardedVideoAdClicked(string? rewardName, int rewardAmount, string? placementName) { }
    public void AdRewardedVideoAdRewarded(string? rewardName, int rewardAmount, string? placementName) { }
    public void AdRewardedVideoAvailabilityChanged(bool canShowAd) { }
    public void DoduvAdoPostClicked(string? newsfeedManifestHash, string? entryId, string? postTitle, bool fromHeadline) { }
    public void DoduvAdoPostLinkClicked(string? newsfeedManifestHash, string? entryId, string? postTitle, string? url) { }
    public void OnLocalNotificationShown(string? localNotificationId) { }
    public void OnCrash(string? errorMessage) { }
    public void TrackError(ErrorType type, string? message, string? context, string? gameEventId, string? extraData) { }
    /// <summary>
    /// KalnTracking leaves out this method and several below, such as OnJoinGuild and SetUserId,
    /// which is possible only because ITracking gives them default bodies. The empty versions here
    /// take the place of those defaults, so a change to a default doesn't reach this class.
    /// </summary>
    public void OnApplicationPause(bool pauseStatus) { }
    public void OnJoinGuild(string? guildId) { }
    public void OnGooglePlayConnected() { }
    public void OnGameCenterConnected() { }
    public void OnVellIdConnected() { }
    public void OnStoreTabOpened() { }
    public void PlayerLevelUp(int level) { }
    public void TutorialComplete(string? tutorialId) { }
    public void TutorialBegin(string? tutorialId) { }
    public void OnAdImpressionSuccess(string? ad_platform, string? ad_source, string? ad_unit_name, string? ad_format, string? currency, double value) { }
    public void StartBattle(string? levelName) { }
    public void EndBattle(string? levelName, bool wasSuccessful) { }
    public void SummoningPortal(string? portalId) { }
    public void UnlockHero(string? heroId) { }
    public void PushNotificationTokenSynced(string? token) { }
    public void TrackLanguageChanged(string? previousLanguageCode, string? newLanguageCode) { }
    /// <summary>
    /// The ID goes nowhere, so it needs no hash, unlike in
    /// UserAcquisitionAlgorithmsTrackingService.
    /// </summary>
    public void SetUserId(string? newUserId) { }
    /// <summary>
    /// FirebaseMessagingManager logs the message before it calls this, so its arrival still shows
    /// in the log.
    /// </summary>
    public void PushNotificationReceived(string? messageId) { }
}
