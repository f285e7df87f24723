/*
 * Defines the events that the game can report about its use, and the enums that some of them
 * carry. The operations return nothing and have empty default bodies, so an implementation writes
 * just those it wants and the rest do nothing. TrackingProxy passes the events on to the
 * implementations, so a new operation has to be added there as well: without it the code still
 * compiles, but the empty body here swallows the event.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The place where an offer was shown.</summary>
public enum OfferSeenLocationType
{
    /// <summary>
    /// The numbers are written out so that a new place can be added without shifting the others.
    /// Keep each number with its name, since a receiver that stores numbers would otherwise take
    /// one place for another.
    /// </summary>
    Shop = 0, MainPage = 1, Campaign = 2, Guild = 3, ElderShop = 4, GuildWar = 5, MachinesOfWarEvent = 6, CampaignEvent = 7,
    HeroReleaseEvent = 8, LegendaryHeroReleaseEvent = 9, LinearHeroEvent = 10, SeasonalEvent = 11,
}

public enum ErrorType { SYNC_ERROR = 0, LOGS = 1, DOWNLOAD_FAILED = 2 }

/// <summary>What happened to an element of the interface.</summary>
public enum TrackingActionTypeId { GuiIsInteractedWith = 0, GuiIsShown = 1, GuiIsLeft = 2 }

/// <summary>Receives reports about the use of the game, with one operation for each kind of event. Implementations ignore the events that they do not need.</summary>
public interface ITracking
{
    void NewUserFunnel(
        string? stepId, int stepNumber, Time<Milliseconds> stepDuration, int currentMatchIndex, bool isFirstCallEver, bool isBattleEnd,
        CampaignType campaignType) { }
    /// <summary>
    /// The two times are plain numbers in seconds, unlike the Time&lt;Milliseconds&gt; of other
    /// events, so the compiler does not notice a wrong unit.
    /// </summary>
    void OfferSeen(
        OfferGUID offerId, RealMoneyProductConfigId? productId, int productAmount, string? currencyType, int currencyAmount,
        int secondsSinceOfferActivated, int secondsUntilOfferExpires, OfferSeenLocationType offerLocationType, int offerSeenLocationIdValue,
        string? offerSeenLocationIdName) { }
    void AssetBundleDownload(
        string? host, bool isCompleted, int downloadPercentage, string? assetBundleHash, ulong assetBundleSize, int assetBundleCount,
        string? downloadSessionId, bool isBackground, Time<Milliseconds> downloadActionDuration) { }
    void MerchantProductSeen(
        MerchantProductId merchantProductId, long rewardTrackingHash, int productAmount, string? currencyType, int currencyAmount,
        int secondsSinceOfferActivated, int secondsUntilOfferExpires, OfferSeenLocationType offerLocationType, int offerSeenLocationIdValue,
        string? offerSeenLocationIdName) { }
    void QualityChange(string? context, int avgFps, int quality) { }
    void Fps(string? context, int minFPS, int avgFPS) { }
    void LoadingTime(string? context, Time<Milliseconds> ms) { }
    /// <summary>
    /// The action is a plain int, so a member of TrackingActionTypeId needs a cast: GuiIsShown
    /// arrives as 1.
    /// </summary>
    void GuiInteraction(int guiId, int guiElementId, int actionType) { }
    void OnApplicationInstall(bool earlyAccessPlayer) { }
    void OnApplicationStart() { }
    void OnApplicationFocus(bool hasFocus) { }
    void OnApplicationQuit() { }
    void SwitchAccounts(string? oldUserId, string? newUserId) { }
    void GraphAction(string? graphTrackingEvent, string? googleUserId) { }
    void AdRewardedVideoAdShowFailed(string? description, int code) { }
    void AdRewardedVideoAdClicked(string? rewardName, int rewardAmount, string? placementName) { }
    void AdRewardedVideoAdRewarded(string? rewardName, int rewardAmount, string? placementName) { }
    void AdRewardedVideoAvailabilityChanged(bool canShowAd) { }
    void DoduvAdoPostClicked(string? newsfeedManifestHash, string? entryId, string? postTitle, bool fromHeadline) { }
    void DoduvAdoPostLinkClicked(string? newsfeedManifestHash, string? entryId, string? postTitle, string? url) { }
    void OnLocalNotificationShown(string? localNotificationId) { }
    void OnCrash(string? errorMessage) { }
    /// <summary>
    /// Each of the texts may be null, so an implementation can rely on nothing but the type.
    /// </summary>
    void TrackError(ErrorType type, string? message, string? context, string? gameEventId, string? extraData) { }
    void OnApplicationPause(bool pauseStatus) { }
    void OnJoinGuild(string? guildId) { }
    void OnGooglePlayConnected() { }
    void OnGameCenterConnected() { }
    void OnVellIdConnected() { }
    void OnStoreTabOpened() { }
    void PlayerLevelUp(int level) { }
    void TutorialComplete(string? tutorialId) { }
    void TutorialBegin(string? tutorialId) { }
    void OnAdImpressionSuccess(string? ad_platform, string? ad_source, string? ad_unit_name, string? ad_format, string? currency, double value) { }
    void StartBattle(string? levelName) { }
    /// <summary>
    /// Nothing but the level name, which may be null, links this to its StartBattle. An
    /// implementation that measures a battle has to remember the start itself.
    /// </summary>
    void EndBattle(string? levelName, bool wasSuccessful) { }
    void SummoningPortal(string? portalId) { }
    void UnlockHero(string? heroId) { }
    void PushNotificationTokenSynced(string? token) { }
    void TrackLanguageChanged(string? previousLanguageCode, string? newLanguageCode) { }
    void SetUserId(string? newUserId) { }
    void PushNotificationReceived(string? messageId) { }
}
