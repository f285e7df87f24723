/*
 * Spreads one stream of tracking events over a changing set of receivers. Each event method wraps
 * its arguments in a lambda and gives it to Each, which runs it for the subscribed implementations
 * on the caller's thread, before the event method returns. The list of implementations is the only
 * state, and it is also the lock that Subscribe, Unsubscribe and Each share. An event reported
 * while nobody is subscribed is lost, as nothing is stored for later, so an implementation has to
 * subscribe before the first event that it needs.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// The one tracking that services get at start-up: it passes each call on to the implementations subscribed so far, in the order of their subscription.
/// </summary>
/// <remarks>Calls may come from any thread and reach the implementations one at a time. An implementation may call the proxy again.</remarks>
public sealed class TrackingProxy : ITracking
{
    /// <summary>
    /// Serves as the lock too, so it must stay the same object for the life of the proxy and must
    /// not be read or changed outside a lock on it.
    /// </summary>
    private readonly List<ITracking> _instances = [];

    public void Subscribe(ITracking instance)
    {
        // Waits while another thread delivers an event, so from other threads the list never
        // changes in the middle of a delivery.
        lock (_instances)
        {
            // Subscribing the same implementation twice leaves one entry at its first position. A
            // second entry would make it count each event twice.
            if (!_instances.Contains(instance)) _instances.Add(instance);
        }
    }

    /// <summary>Removes an implementation, such as one of a game that has ended.</summary>
    public void Unsubscribe(ITracking? instance)
    {
        // Because Each holds the same lock during a delivery, no call that another thread made
        // through the proxy is still running in the implementation once this returns. The caller
        // can then take the implementation apart.
        lock (_instances)
        {
            // Null or an implementation that was not subscribed matches no entry, so a caller need
            // not check first and may call this twice.
            _instances.RemoveAll(it => it == instance);
        }
    }

    /// <summary>
    /// The methods from here on have to cover the whole of ITracking. If one were missing, the
    /// empty default body of the interface would run in its place and the event would reach nobody,
    /// without an error from the compiler.
    /// </summary>
    public void NewUserFunnel(
        string? stepId, int stepNumber, Time<Milliseconds> stepDuration, int currentMatchIndex, bool isFirstCallEver, bool isBattleEnd,
        CampaignType campaignType) =>
        Each(t => t.NewUserFunnel(stepId, stepNumber, stepDuration, currentMatchIndex, isFirstCallEver, isBattleEnd, campaignType));
    /// <summary>
    /// Many of these arguments are neighbours of the same type, such as the two times in seconds,
    /// so swapped ones would still compile. Keep the order of the interface when this call changes.
    /// </summary>
    public void OfferSeen(
        OfferGUID offerId, RealMoneyProductConfigId? productId, int productAmount, string? currencyType, int currencyAmount,
        int secondsSinceOfferActivated, int secondsUntilOfferExpires, OfferSeenLocationType offerLocationType, int offerSeenLocationIdValue,
        string? offerSeenLocationIdName) =>
        Each(t => t.OfferSeen(offerId, productId, productAmount, currencyType, currencyAmount, secondsSinceOfferActivated, secondsUntilOfferExpires,
            offerLocationType, offerSeenLocationIdValue, offerSeenLocationIdName));
    public void AssetBundleDownload(
        string? host, bool isCompleted, int downloadPercentage, string? assetBundleHash, ulong assetBundleSize, int assetBundleCount,
        string? downloadSessionId, bool isBackground, Time<Milliseconds> downloadActionDuration) =>
        Each(t => t.AssetBundleDownload(host, isCompleted, downloadPercentage, assetBundleHash, assetBundleSize, assetBundleCount, downloadSessionId,
            isBackground, downloadActionDuration));
    public void MerchantProductSeen(
        MerchantProductId merchantProductId, long rewardTrackingHash, int productAmount, string? currencyType, int currencyAmount,
        int secondsSinceOfferActivated, int secondsUntilOfferExpires, OfferSeenLocationType offerLocationType, int offerSeenLocationIdValue,
        string? offerSeenLocationIdName) =>
        Each(t => t.MerchantProductSeen(merchantProductId, rewardTrackingHash, productAmount, currencyType, currencyAmount,
            secondsSinceOfferActivated, secondsUntilOfferExpires, offerLocationType, offerSeenLocationIdValue, offerSeenLocationIdName));
    public void QualityChange(string? context, int avgFps, int quality) => Each(t => t.QualityChange(context, avgFps, quality));
    public void Fps(string? context, int minFPS, int avgFPS) => Each(t => t.Fps(context, minFPS, avgFPS));
    public void LoadingTime(string? context, Time<Milliseconds> ms) => Each(t => t.LoadingTime(context, ms));
    public void GuiInteraction(int guiId, int guiElementId, int actionType) => Each(t => t.GuiInteraction(guiId, guiElementId, actionType));
    public void OnApplicationInstall(bool earlyAccessPlayer) => Each(t => t.OnApplicationInstall(earlyAccessPlayer));
    public void OnApplicationStart() => Each(t => t.OnApplicationStart());
    public void OnApplicationFocus(bool hasFocus) => Each(t => t.OnApplicationFocus(hasFocus));
    /// <summary>
    /// Implementations finish their work for this event before the call returns, so what they do
    /// directly here is done before the caller goes on to quit. Work that they start on other
    /// threads is not waited for.
    /// </summary>
    public void OnApplicationQuit() => Each(t => t.OnApplicationQuit());
    public void SwitchAccounts(string? oldUserId, string? newUserId) => Each(t => t.SwitchAccounts(oldUserId, newUserId));
    public void GraphAction(string? graphTrackingEvent, string? googleUserId) => Each(t => t.GraphAction(graphTrackingEvent, googleUserId));
    public void AdRewardedVideoAdShowFailed(string? description, int code) => Each(t => t.AdRewardedVideoAdShowFailed(description, code));
    public void AdRewardedVideoAdClicked(string? rewardName, int rewardAmount, string? placementName) =>
        Each(t => t.AdRewardedVideoAdClicked(rewardName, rewardAmount, placementName));
    public void AdRewardedVideoAdRewarded(string? rewardName, int rewardAmount, string? placementName) =>
        Each(t => t.AdRewardedVideoAdRewarded(rewardName, rewardAmount, placementName));
    public void AdRewardedVideoAvailabilityChanged(bool canShowAd) => Each(t => t.AdRewardedVideoAvailabilityChanged(canShowAd));
    public void DoduvAdoPostClicked(string? newsfeedManifestHash, string? entryId, string? postTitle, bool fromHeadline) =>
        Each(t => t.DoduvAdoPostClicked(newsfeedManifestHash, entryId, postTitle, fromHeadline));
    public void DoduvAdoPostLinkClicked(string? newsfeedManifestHash, string? entryId, string? postTitle, string? url) =>
        Each(t => t.DoduvAdoPostLinkClicked(newsfeedManifestHash, entryId, postTitle, url));
    public void OnLocalNotificationShown(string? localNotificationId) => Each(t => t.OnLocalNotificationShown(localNotificationId));
    /// <summary>
    /// Like the other events, this waits for a delivery that is running on another thread, but not
    /// for one on its own thread.
    /// </summary>
    public void OnCrash(string? errorMessage) => Each(t => t.OnCrash(errorMessage));
    public void TrackError(ErrorType type, string? message, string? context, string? gameEventId, string? extraData) =>
        Each(t => t.TrackError(type, message, context, gameEventId, extraData));
    public void OnApplicationPause(bool pauseStatus) => Each(t => t.OnApplicationPause(pauseStatus));
    public void OnJoinGuild(string? guildId) => Each(t => t.OnJoinGuild(guildId));
    public void OnGooglePlayConnected() => Each(t => t.OnGooglePlayConnected());
    public void OnGameCenterConnected() => Each(t => t.OnGameCenterConnected());
    public void OnVellIdConnected() => Each(t => t.OnVellIdConnected());
    public void OnStoreTabOpened() => Each(t => t.OnStoreTabOpened());
    public void PlayerLevelUp(int level) => Each(t => t.PlayerLevelUp(level));
    public void TutorialComplete(string? tutorialId) => Each(t => t.TutorialComplete(tutorialId));
    public void TutorialBegin(string? tutorialId) => Each(t => t.TutorialBegin(tutorialId));
    public void OnAdImpressionSuccess(string? ad_platform, string? ad_source, string? ad_unit_name, string? ad_format, string? currency, double value) =>
        Each(t => t.OnAdImpressionSuccess(ad_platform, ad_source, ad_unit_name, ad_format, currency, value));
    public void StartBattle(string? levelName) => Each(t => t.StartBattle(levelName));
    public void EndBattle(string? levelName, bool wasSuccessful) => Each(t => t.EndBattle(levelName, wasSuccessful));
    public void SummoningPortal(string? portalId) => Each(t => t.SummoningPortal(portalId));
    public void UnlockHero(string? heroId) => Each(t => t.UnlockHero(heroId));
    public void PushNotificationTokenSynced(string? token) => Each(t => t.PushNotificationTokenSynced(token));
    public void TrackLanguageChanged(string? previousLanguageCode, string? newLanguageCode) =>
        Each(t => t.TrackLanguageChanged(previousLanguageCode, newLanguageCode));
    public void SetUserId(string? newUserId) => Each(t => t.SetUserId(newUserId));
    public void PushNotificationReceived(string? messageId) => Each(t => t.PushNotificationReceived(messageId));

    /// <summary>
    /// Runs the call once for each implementation. An exception from one of them goes up to whoever
    /// reported the event, and those later in the list do not get that event.
    /// </summary>
    private void Each(Action<ITracking> call)
    {
        // The lock lets its own thread in again, which is why an implementation may report another
        // event from within a call. That inner event reaches all implementations before the outer
        // one goes on. An implementation must not wait for another thread that uses the proxy, as
        // that thread would wait for this lock.
        lock (_instances)
        {
            // An index is used because an implementation may subscribe another one during the
            // call, and foreach would throw when the list changes. Count is read again on each
            // pass: if the first of two implementations adds a third, that one gets the current
            // event too, at i = 2.
            for (var i = 0; i < _instances.Count; i++) call(_instances[i]);
        }
    }
}
