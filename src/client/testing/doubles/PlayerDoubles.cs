/*
 * Gives tests a fixed player, a connected client and simple answers about terms of service, news
 * and feature unlocks. Most answers are constants, while fields and delegates hold those that a
 * test may want to change. In the feature unlocker, several methods share one field or delegate,
 * so one change there can move more than one answer. Nothing is stored when something is claimed,
 * renamed or marked as seen, unless a test's own delegate does it.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// The numbers describe one consistent player. A score of 25 lies between 20 and 33 for the current
/// level, so 5 of 13 points are reached, and between 18 and 30 for the claimed level. Change them
/// together, or progress shown from them can leave its range.
/// </summary>
[Refuses("IsPlayerProfileAssetUnlocked GetUnlockedPlayerProfileOrnaments GetUnlockedPlayerProfileThemes GetUnlockedAvatarFrames TryMarkAvatarDataAsSeen TryMarkAvatarsAsSeen "
    + "TryMarkAvatarFramesAsSeen GetPlayerProfileAssetConfigs")]
public class TestPlayerProgression : TestDouble<IPlayerProgression>
{
    public Level GetPowerLevel() => new(12);
    public Level GetClaimedPowerLevel() => new(12);
    public Level GetMaxPowerLevel() => new(13);
    public int GetCurrentPowerScore() => 25;
    public int GetPowerNeededToReachCurrentLevel() => 20;
    public int GetPowerNeededToReachCurrentClaimedLevel() => 18;
    public int GetPowerNeededToReachNextLevel() => 33;
    public int GetPowerNeededToReachNextClaimableLevel() => 30;
    public int GetPowerNeededToReachLevel() => 20;
    public string GetTutorialIdOfPowerLevel() => "";
    public int GetMaxStamina() => 60;
    public string GetName() => "sdfsdfgsdf";
    /// <summary>
    /// Renaming fails with the same result each time, which lets a test reach the error path.
    /// GetName keeps its answer.
    /// </summary>
    public ChangePlayerNameResult ChangeName() => ChangePlayerNameResult.LengthOutOfRange;
    public AvatarData GetSelectedAvatar() => new("sarma_almoric_01", "frameDefault");
    /// <summary>
    /// Takes the avatar from GetSelectedAvatar, so the profile and the selected avatar can't drift
    /// apart.
    /// </summary>
    public (AvatarData Avatar, string? ThemeId, string? OrnamentId) GetSelectedPlayerProfile() => (GetSelectedAvatar(), "intro1", "sarmaAlmoric");
    public AvatarUnlockType IsAvatarUnlocked() => AvatarUnlockType.Unlocked;
    public bool IsFrameUnlocked() => true;
    /// <summary>
    /// Echoes the id into a new config, so no id counts as unknown here and the other config values
    /// keep their defaults.
    /// </summary>
    public AvatarConfigDto GetAvatarConfig(string avatarId) => new() { avatarId = avatarId };
    public AvatarConfigDto GetAvatarConfigByUnit() => new() { avatarId = "skorr_krawlik_01" };
    public (string? NameTerm, string? UnlockInfoTerm) GetPlayerProfileAssetTerms() => ("", "");
}

/// <summary>A client that is logged in but never gets an event.</summary>
[Refuses(RefusesAttribute.All)]
public class TestClientApi : TestDouble<IClientAPI>
{
    public LoginUser GetLoginUser() => new(new UserData { userId = "userId" });
    public bool IsConnected() => true;
    public bool WasLastGameEventError() => false;
}

public class TestConnectionService : TestDouble<IConnectionService>
{
    /// <summary>
    /// A delegate rather than a plain value, so a test can make the answer change between two
    /// calls.
    /// </summary>
    public Func<bool> _IsOnline = () => true;
}

public class TestTermsOfServicesProgression : TestDouble<ITermsOfServiceProgression>
{
    /// <summary>
    /// Together with NeedsToAcceptTermsOfService this describes a player who has been asked before
    /// and must accept again. Set it to return true for the first request.
    /// </summary>
    public Func<bool> _isFirstTimeTermsOfServiceAreAsked = () => false;

    public bool NeedsToAcceptTermsOfService() => true;
}

public class TestUserFunnelProgression : TestDouble<IUserFunnelProgression>;

/// <summary>Has no news, and never becomes ready.</summary>
public class TestNewsfeedManager : TestDouble<INewsfeedManager>
{
    public string? _NewsfeedManifestHash;

    public string GetMainImagePathForEntry() => "";
    public string GetBaseResourcesPath() => "";
}

public class TestNewsfeedProgression : TestDouble<INewsfeedProgression>
{
    /// <summary>
    /// Counts each id as seen, so three ids give 3 and an empty list gives 0. Duplicates count
    /// separately, and a null list throws.
    /// </summary>
    public int CountSeenPosts(List<string> entryIds) => entryIds.Count;
    public bool IsPreviewAllowed() => true;
}

/// <summary>Unlocks all features that players of a server can have.</summary>
public class TestFeatureUnlocker : TestDouble<IFeatureUnlocker>
{
    /// <summary>
    /// These flags start as false, so a test has to switch on what it needs. _CanDownloadDLC also
    /// decides HasUnlockedTimedReminders and CanShowEndOfTutorialPopup, which have no flags of
    /// their own.
    /// </summary>
    public bool _CanDownloadDLC, _HasUnlockedPvp, _HasUnlockedGuilds, _HasUnlockedQuests, _HasUnlockedMerchant, _HasUnlockedWaves, _IsCheatModeEnabled, _HasUnlockedInventory,
        _IsAtFirstLevelAfterLastCampaignLevelIncludedInClient;
    public Func<Level, bool>? _CanClaimPowerLevelUps;
    public Func<string, bool> _HasUnlockedEliteCampaign = _ => false;
    /// <summary>
    /// The second argument is the first metadata entry, or null when the caller passed no metadata.
    /// A replacement has to cope with both.
    /// </summary>
    public Func<Seen, string?, bool> _HasSeenFeature = (_, _) => false;
    /// <summary>
    /// Does nothing by default, and marking has no effect on _HasSeenFeature. A test that expects a
    /// marked feature to be seen afterwards must connect the two delegates, for example through a
    /// shared set.
    /// </summary>
    public Action<Seen, string?> _MarkAsSeen = (_, _) => { };
    public Func<FeatureToggle, bool> _IsFeatureToggleEnabled = _ => false;

    /// <summary>
    /// Each level starts at 1. The class doesn't compare these levels with a player's level, so
    /// raising one leaves the matching unlock flag as it is.
    /// </summary>
    public Level _PowerLevelNeededToUnlockPvp = new(1), _PowerLevelNeededToUnlockGuilds = new(1), _PowerLevelNeededToUnlockQuests = new(1), _PowerLevelNeededToUnlockWaves = new(1),
        _PowerLevelNeededToUnlockInventory = new(1), _PowerLevelNeededToUnlockForge = new(1), _PowerLevelNeededToUnlockTreasureBeach = new(1), _PowerLevelNeededToUnlockHeroReleaseEvent = new(1),
        _PowerLevelNeededToUnlockLegendaryEvent = new(1), _PowerLevelNeededToUnlockLinearHeroEvent = new(1), _PowerLevelNeededToUnlockAchievements = new(1),
        _PowerLevelNeededToUnlockBattlePass = new(1), _PowerLevelNeededToUnlockMachinesOfWar = new(1), _PowerLevelNeededToUnlockCampaignEvent = new(1),
        _PowerLevelNeededToUnlockRaids = new(1);
    /// <summary>
    /// These flags start as true, unlike the group above, so a test switches off what should be
    /// locked.
    /// </summary>
    public bool _HasUnlockedGuildWar = true, _HasUnlockedMachinesOfWar = true, _HasUnlockedCampaignEvent = true, _IsGuildWarEnabled = true, _CanAccessGuildWar = true,
        _HasUnlockedGuildLevelXpCreditsAndShop = true, _HasUnlockedGuildQuests = true, _HasUnlockedGuildJoinRequests = true, _HasUnlockedGuildBoss = true, _HasUnlockedTreasureBeach = true,
        _HasUnlockedHeroReleaseEvent = true, _HasUnlockedLegendaryEvent = true, _HasUnlockedLinearHeroEvent = true, _HasUnlockedSeasonalEvent = true, _HasUnlockedRaids = true,
        _HasUnlockedAchievements = true, _HasUnlockedInbox = true, _HasUnlockedReferral = true, _HasUnlockedPromoCodes = true, _HasUnlockedForge = true, _HasUnlockedBattleSpeed = true,
        _HasUnlockedSyncPvp = true, _HasUnlockedMowEvent = true, _HasUnlockedHonorYourHeroes = true, _HasUnlockedQuestQuickLinks = true, _IsAllowedToRateTheGame = true,
        _HasUnlockedCrossPromotion = true, _HasUnlockedNewsfeedVisibility = true, _UseWebsocketTimeout = true, _CanClaimQuestLevelUp = true, _HasUnlockedBattlePass = true,
        _UseWebSocketCustomPing = true, _UseElderShop = true, _IsClientLockUnlocked = true, _IsPushNotificationTokenCollectionEnabled = true, _HasUnlockedElderShop = true,
        _IosShouldQuitOnUncaughtException = true, _PlatformGameServiceAutoSignIn = true, _HasUnlockedHomeScreenEvents = true;

    public Level PowerLevelToShowEndOfWebBuild => new(5);

    public bool HasUnlockedTimedReminders() => _CanDownloadDLC;
    public bool CanShowEndOfTutorialPopup() => _CanDownloadDLC;
    /// <summary>
    /// Without a delegate the comparison with true turns null into false, so no level can be
    /// claimed until a test sets one.
    /// </summary>
    public bool CanClaimPowerLevelUp(Level level) => _CanClaimPowerLevelUps?.Invoke(level) == true;
    /// <summary>
    /// Only the campaign id reaches the delegate. The campaign type is ignored, so two types with
    /// the same id get the same answer.
    /// </summary>
    public bool HasUnlockedCampaign(CampaignType campaignType, string campaignId) => _HasUnlockedEliteCampaign(campaignId);
    public bool Has(Seen something) => _HasSeenFeature(something, null);
    /// <summary>
    /// Only the first metadata entry counts. The array needs at least one entry, since an empty one
    /// throws.
    /// </summary>
    public bool Has(Seen something, string[] metadata) => _HasSeenFeature(something, metadata[0]);
    public void TryMark(Seen something) => _MarkAsSeen(something, null);
    public void TryMark(Seen something, string[] metadata) => _MarkAsSeen(something, metadata[0]);
}
