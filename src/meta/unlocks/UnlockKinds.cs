/*
 * Defines the fixed values that name features, reactions to a freeze and things already seen.
 * OnlineFeature is the key under which OnlineFeatureDecider looks up its conditions, and Seen is
 * what IFeatureUnlocker.Has and TryMark take. The numbers are written out, so inserting a member
 * does not shift the others.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

public enum OnlineFeature { HreChest = 0, SummoningPortal = 1, TieredProgressReward = 2 }

[JsonConverter(typeof(DefaultEnumJsonParser), Feature.Unknown)]
public enum Feature
{
    /// <summary>
    /// Being -1, this is not the type's default: a Feature that was never assigned reads as
    /// CrossPromotion.
    /// </summary>
    Unknown = -1,
    CrossPromotion = 0,
    Achievements = 1,
    UseTarvoFreezeDetectorInBattle2 = 2,
    UseTarvoFreezeDetectorInMeta2 = 3,
    HonorYourHeroes = 4,
    ReferAFriend_NoRewardsForReferredPlayersOnlyForReferringPlayers = 5,
    ReferAFriend_CompletelyDisabled = 6,
    WebsocketTimeout = 7,
    WebSocketCustomPing = 8,
    QuestQuickLinks = 9,
    QuestQuickLinksInFtue = 10,
    CollectPushNotificationTokens = 11,
    ElderShop = 12,
    IosShouldQuitOnUncaughtException = 13,
    PlatformGameServiceAutoSignIn = 14,
}

public enum TarvoFreezeDetectedBehavior { DoNothing = 0, ReportException = 1, NativeCrash = 2 }

public enum Seen
{
    WavesScreenAtLeastOnce = 0,
    RateUs = 1,
    Campaign = 2,
    GuildBossScreen = 3,
    TreasureBeachScreen = 4,
    CrossPromotion = 5,
    EndOfTutorial = 6,
    LegendaryEventAtLeastOnce = 7,
    LiveEvent = 8,
    GuildShop = 9,
    QuestQuickLinksPopup = 10,
    GuildQuests = 11,
    ResetUnitToken = 12,
    ElderShopScreenAtLeastOnce = 13,
    SeasonalEvent = 14,
    PlayerProfile = 15,
    GuildWar = 16,
    GuildWarBattleFieldSelection = 17,
    GuildWarWelcomePopup = 18,
    MachinesOfWarEvent = 19,
    GuildWarTargetSelection = 20,
    CampaignEvent = 21,
}
