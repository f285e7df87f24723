/*
 * Gathers the questions that decide what a player may open or see: power levels, yes-or-no checks,
 * switches, and the record of what was already seen. Services can hold FeatureUnlockerProxy.Object
 * before an implementation exists; after SetProxy, its Invoke passes each call on by reflection,
 * so a member added here needs no forwarding code there. TutorialStatusTool builds on the tutorial
 * members to answer whether a tutorial was shown.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Tells which features are open to the player.</summary>
public interface IFeatureUnlocker
{
    /// <summary>
    /// These properties give only a level; whether a feature is open is asked through its
    /// HasUnlocked method. Some features, such as the guild boss, have that check but no level
    /// here.
    /// </summary>
    Level PowerLevelNeededToUnlockPvp { get; }
    Level PowerLevelNeededToUnlockGuilds { get; }
    Level PowerLevelNeededToUnlockQuests { get; }
    Level PowerLevelNeededToUnlockWaves { get; }
    Level PowerLevelNeededToUnlockInventory { get; }
    Level PowerLevelNeededToUnlockForge { get; }
    Level PowerLevelNeededToUnlockTreasureBeach { get; }
    Level PowerLevelNeededToUnlockHeroReleaseEvent { get; }
    Level PowerLevelNeededToUnlockLegendaryEvent { get; }
    Level PowerLevelNeededToUnlockLinearHeroEvent { get; }
    Level PowerLevelNeededToUnlockSeasonalEvent { get; }
    Level PowerLevelNeededToUnlockAchievements { get; }
    Level PowerLevelNeededToUnlockBattlePass { get; }
    Level PowerLevelNeededToUnlockSyncPvp { get; }
    Level PowerLevelNeededToUnlockMachinesOfWar { get; }
    Level PowerLevelNeededToUnlockCampaignEvent { get; }
    Level PowerLevelNeededToUnlockRaids { get; }
    Level PowerLevelToShowEndOfWebBuild { get; }

    void UpdateConfig(GameConfigDto gameConfigDto);
    void UpdateGlobalConfig(GlobalConfigDto globalConfigDto);
    bool IsCheatModeEnabled();
    bool CanDownloadDLC();
    bool HasUnlockedTimedReminders();
    bool CanShowEndOfTutorialPopup();
    bool CanClaimPowerLevelUp(Level level);
    bool HasUnlockedPvp();
    bool HasUnlockedGuilds();
    bool HasUnlockedGuildWar();
    bool HasUnlockedMachinesOfWar();
    bool HasUnlockedCampaignEvent();
    bool IsGuildWarEnabled();
    bool CanAccessGuildWar();
    bool HasUnlockedGuildLevelXpCreditsAndShop();
    bool HasUnlockedGuildQuests();
    bool HasUnlockedGuildJoinRequests();
    bool HasUnlockedQuests();
    bool HasUnlockedMerchant(string merchantId);
    bool HasUnlockedWaves();
    bool HasUnlockedCampaign(CampaignType campaignType, string campaignId);
    bool HasUnlockedGuildBoss();
    bool HasUnlockedTreasureBeach();
    bool HasUnlockedHeroReleaseEvent();
    bool HasUnlockedLegendaryEvent();
    bool HasUnlockedLinearHeroEvent();
    bool HasUnlockedSeasonalEvent();
    bool HasUnlockedRaids();
    bool HasUnlockedInventory();
    bool HasUnlockedCampaignBattleTokens();
    bool HasUnlockedAchievements();
    bool HasTarvoFreezeDetectorInBattleEnabled();
    bool HasTarvoFreezeDetectorInMetaEnabled();
    bool HasUnlockedInbox();
    bool HasUnlockedReferral();
    bool HasUnlockedPromoCodes();
    bool HasUnlockedForge();
    bool HasUnlockedBattleSpeed();
    bool HasUnlockedSyncPvp();
    bool HasUnlockedMowEvent();
    bool HasUnlockedHonorYourHeroes();
    bool HasUnlockedQuestQuickLinks();
    bool IsAllowedToRateTheGame();
    bool HasUnlockedCrossPromotion();
    bool IsAtFirstLevelAfterLastCampaignLevelIncludedInClient();
    bool HasUnlockedNewsfeedVisibility();
    bool Has(Seen something);
    bool Has(Seen something, string[] metadata);
    void TryMark(Seen something);
    void TryMark(Seen something, string[] metadata);
    TutorialGlobalValuesDTO GetGlobalTutorials();
    /// <summary>
    /// TutorialStatusTool combines this with a mark that older games left on the device. If this is
    /// false but such a mark exists, it calls MarkTutorialAsSeen and reports the tutorial as shown,
    /// so its answer can differ from this one.
    /// </summary>
    bool HasSeenTutorial(string tutorialId);
    /// <summary>
    /// Also carries over an old mark from the device. That mark is removed when it is read, so
    /// afterwards only this call keeps the tutorial known as seen.
    /// </summary>
    void MarkTutorialAsSeen(string tutorialId);
    /// <summary>
    /// Takes a FeatureToggle, which is a different type from the Feature enum.
    /// </summary>
    bool IsFeatureToggleEnabled(FeatureToggle toggle);
    bool UseWebsocketTimeout();
    bool CanUnequipItems();
    bool IsReferAFriendCompletelyDisabled();
    bool CanClaimQuestLevelUp(Level level);
    bool HasUnlockedBattlePass();
    bool UseWebSocketCustomPing();
    bool UseElderShop();
    bool IsClientLockUnlocked(ClientLockConfigDto clientLockConfigDto, LiveEventId? liveEventId = null);
    bool IsPushNotificationTokenCollectionEnabled();
    bool HasUnlockedElderShop();
    bool IosShouldQuitOnUncaughtException();
    void UnlockElderShopLocally();
    bool PlatformGameServiceAutoSignIn();
    bool IsSilentModeEnabled();
    TarvoFreezeDetectedBehavior GetTarvoFreezeDetectedBehaviour();
    bool ShouldShowConnectButtonInGame();
    /// <summary>
    /// UnlockRequirements holds only PowerLevel, so that level is the one condition a caller can
    /// pass in.
    /// </summary>
    bool HasUnlockedHomeScreenEvents(UnlockRequirements unlockRequirements);
    bool ForceDownloadDLC();
}
