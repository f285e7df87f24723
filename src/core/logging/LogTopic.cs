/*
 * Holds the values by which log calls are sorted: how severe a message is, which feature it comes
 * from, and which state a crash report describes. Each member has its number written out, so
 * adding or moving one doesn't shift the others.
 */
namespace KalnCore;

/// <summary>
/// The numbers rise with severity, so a comparison such as level &gt;= LogLevel.Warning selects
/// warnings and errors. Highlight ranks below Info.
/// </summary>
public enum LogLevel { Debug = 0, Highlight = 1, Info = 2, Warning = 3, Error = 4 }

/// <summary>The feature that logs. Member names appear in log lines and crash reports.</summary>
public enum LogTopic
{
    /// <summary>
    /// General is 0 and thus the value of a topic that was never set; it also stands in where a
    /// call names no topic. The numbers run to 79 without 26, so a new topic can take 80.
    /// </summary>
    General = 0, Quests = 1, PvP = 2, Campaign = 3, Store = 4, Products = 5, Guild = 6, Consumables = 7, Items = 8,
    Loot = 9, Player = 10, Resources = 11, Stamina = 12, Units = 13, Upgrades = 14, BattleVisuals = 15,
    BattleInput = 16, ClientAPI = 17, Notifications = 18, AI = 19, Waves = 20, AssetBundles = 21, Xp = 22,
    BattleLogic = 23, EngineTimeline = 24, BattleFSM = 25, GuildBoss = 27, GlobalGameConfigVersionManager = 28,
    GlobalGameConfigVersionUpdateManager = 29, ChannelEventController = 30, TreasureBeach = 31,
    ScreenVisibilityManager = 32, ScreenVisibility = 33, Configuration = 34, BattleSetup = 35, Network = 36,
    MultiDeviceFlow = 37, Offer = 38, DebugLanguageSwitcher = 39, Localization = 40, HeroReleaseEvent = 41, Inbox = 42,
    Referral = 43, SummoningPortal = 44, Achievements = 45, LinearHeroEvent = 46, LiveEvent = 47, Audio = 48,
    Newsfeed = 49, Tutorial = 50, Lighting = 51, EngineFreezeDetector = 52, KalnVisuals = 53,
    PointOfInterestCarousel = 54, Parallaxing = 55, MenuUnloading = 56, SyncPvp = 57, LiveEventsStamina = 58,
    BattlePass = 59, QuestQuickLinks = 60, Validation = 61, Tools = 62, Ads = 63, Loading = 64,
    BattlePassLayoutIssue = 65, Replay = 66, SeasonalEvent = 67, Camera = 68, GuildWars = 69, TimedReminders = 70,
    WebStore = 71, VellId = 72, MachinesOfWar = 73, UI = 74, CampaignEvent = 75, Survival = 76,
    EndlessBattleTester = 77, Trackers = 78, HeroDetailScreen = 79,
}

/// <summary>Values attached to every crash report under their member names.</summary>
public enum KalnLoggerCustomKey
{
    /// <summary>
    /// As the names are the keys in the report, renaming a member starts a new key there, and
    /// prefixes and underscores count as part of it. The number 9 is not in use.
    /// </summary>
    A_CHEAT_MODE = 0, ConfigHash = 1, IsOnline = 2, SyncStatus = 3, ApplicationQuit = 4, Battle_Map = 5, Battle_GameMode = 6,
    Battle_RunningGroupHandlers = 7, Battle_Replay_ = 8, MemoryUsed = 10, NumOfLowMemoryWarnings = 11, NotificationsAllowed = 12,
    Battle_RunningStepHandlers = 13, A_DeviceLanguage = 14, MultiConfigHash = 15, AutoBot = 16, Battle_Player_Units = 17,
    Battle_Opponent_Units = 18, CurrentlyRenderedScreen = 19, Environment = 20,
}
