/*
 * Answers which features, downloads and technical switches are available to the player, and
 * records what the player has seen or unlocked. The gates are built from a few private checks at
 * the end of the class: IsOpen, HasPower, IsEnabled and IsSince, together with CanDownloadDLC,
 * which asks the first campaign. The constructor copies the needed levels once, whereas flags,
 * limits and dates are read at each call from the configuration that UpdateConfig and
 * UpdateGlobalConfig replace. Marks and local unlocks change the progression data first and then
 * save it.
 */
using System.Runtime.CompilerServices;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Opens features by the claimed power level, by the first campaign, by the configuration and by local settings. Features that need more than the first download only open at the last battle of that download.
/// </summary>
public sealed partial class FeatureUnlocker : IFeatureUnlocker
{
    /// <summary>
    /// PowerLevel is the key looked up in the requirement dictionaries. ElderShop serves both as
    /// the merchant's id and as the key of its stored unlock, so changing the text would affect
    /// both.
    /// </summary>
    private const string PowerLevel = "PowerLevel", ElderShop = "elderShop";

    private readonly int _lastCampaignLevelIncludedInClient;
    private readonly ICampaignProgressions _campaignProgressions;
    private readonly IPlayerProgression _playerProgression;
    private readonly IGameEventService _gameEventService;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IFeatureUnlockerSettings _settings;
    private readonly ICampaignProgressionSettings _campaignProgressionSettings;
    private readonly PlayerProgressionData _playerProgressionData;
    private readonly IUnlockProgressionData _unlockProgressionData;
    private readonly IGuildProgression _guildProgression;
    private readonly IGuildWarProgression _guildWarProgression;
    private readonly ITimeSource _timeSource;
    private readonly IUnitProgression _unitProgression;
    private readonly IHeroReleaseEventProgression _heroReleaseEventProgression;
    private readonly ILegendaryEventProgression _legendaryEventProgression;
    private readonly ILinearHeroEventProgression _linearHeroEventProgression;
    private readonly ISeasonalEventProgression _seasonalEventProgression;
    private readonly ILiveEventsProgression _liveEventsProgression;
    private readonly IBattlePassProgression _battlePassProgression;
    private readonly IProductProgression _productProgression;
    private readonly IGameServices _account;
    /// <summary>
    /// Serves as the single tag that the platform filter of a client lock is matched against.
    /// </summary>
    private readonly string _platform;
    /// <summary>
    /// Both configurations can be replaced while the game runs, so read them at the time of the
    /// check instead of keeping values from them.
    /// </summary>
    private GameConfigDto _gameConfigDto;
    private GlobalConfigDto _globalConfigDto;
    /// <summary>
    /// Set by ForceDownloadDLC and not reset or saved in this class. It affects the checks that go
    /// through CanDownloadDLC, not those that ask the campaign directly.
    /// </summary>
    private bool _forceDownloadDLC;

    /// <param name="lastCampaignLevelIncludedInClient">The last battle of the first campaign that is part of the first download, counted from 0.</param>
    /// <param name="platform">The kind of the player's device.</param>
    public FeatureUnlocker(
        GameConfigDto gameConfigDto, GlobalConfigDto globalConfigDto, IPlayerFeatures player, MetaServices services, int lastCampaignLevelIncludedInClient,
        IFeatureUnlockerSettings settings, PlayerProgressionData playerProgressionData, IUnlockProgressionData unlockProgressionData,
        ICampaignProgressionSettings campaignProgressionSettings, string platform)
    {
        (_gameConfigDto, _globalConfigDto, _campaignProgressions, _playerProgression) =
            (gameConfigDto, globalConfigDto, player.campaignProgressions, player.playerProgression);
        (_gameEventService, _userProgressionSave, _lastCampaignLevelIncludedInClient) = (services.Server, services.Save, lastCampaignLevelIncludedInClient);
        (_settings, _playerProgressionData, _unlockProgressionData) = (settings, playerProgressionData, unlockProgressionData);
        (_campaignProgressionSettings, _guildProgression, _timeSource) = (campaignProgressionSettings, player.guildProgression, services.Time);
        (_battlePassProgression, _productProgression, _account, _platform) = (player.BattlePassProgression, player.productsProgression, services.Account, platform);
        (_heroReleaseEventProgression, _legendaryEventProgression, _linearHeroEventProgression) =
            (player.HeroReleaseEventProgression, player.LegendaryEventProgression, player.LinearHeroEventProgression);
        (_seasonalEventProgression, _liveEventsProgression, _unitProgression, _guildWarProgression) =
            (player.SeasonalEventProgression, player.LiveEventsProgression, player.UnitProgression, player.GuildWarProgression);

        // These levels are only read at the start of the game, so that no open feature closes during it.
        GlobalValuesDTO values = gameConfigDto.globalValues;
        // Needed logs an error and falls back to level 1 if the configuration gives no positive
        // level.
        PowerLevelNeededToUnlockPvp = Needed(values.pvpUnlockRequirements);
        PowerLevelNeededToUnlockTreasureBeach = Needed(values.treasureBeachUnlockRequirements);
        PowerLevelNeededToUnlockHeroReleaseEvent = Needed(values.heroReleaseEventUnlockRequirements);
        PowerLevelNeededToUnlockLegendaryEvent = Needed(values.legendaryEventUnlockRequirements);
        PowerLevelNeededToUnlockLinearHeroEvent = Needed(values.linearHeroEventUnlockRequirements);
        PowerLevelNeededToUnlockSeasonalEvent = Needed(values.seasonalEventUnlockRequirements);
        PowerLevelNeededToUnlockGuilds = Needed(values.guildsUnlockRequirements);
        PowerLevelNeededToUnlockQuests = Needed(values.questsUnlockRequirements);
        PowerLevelNeededToUnlockWaves = Needed(values.wavesUnlockRequirements);
        // The inventory and the forge share one requirement and so open together.
        PowerLevelNeededToUnlockInventory = PowerLevelNeededToUnlockForge = Needed(values.inventoryUnlockRequirements);
        PowerLevelNeededToUnlockAchievements = Needed(values.achievementsUnlockRequirements);
        PowerLevelNeededToUnlockSyncPvp = Needed(values.synchronousPvpUnlockRequirements);
        // Here a missing dictionary is accepted and gives level 1 without a log entry. A
        // dictionary that is present but has no positive power level still logs an error through
        // Needed.
        PowerLevelNeededToUnlockMachinesOfWar = values.machinesOfWarUnlockRequirements == null ? new(1) : Needed(values.machinesOfWarUnlockRequirements);
        PowerLevelNeededToUnlockMowEvent = Needed(values.machinesOfWarEventUnlockRequirements);
        // These three come from one shared dictionary by feature name, each with its own default.
        PowerLevelNeededToUnlockRaids = Required("Raid", 1);
        PowerLevelNeededToUnlockBattlePass = Required("BattlePass", 1);
        PowerLevelToShowEndOfWebBuild = Required("EndOfWebBuild", 5);
        CampaignLevelReachedToUnlockCampaignBattleTokens = values.campaignLevelReachedToUnlockCampaignBattleTokens;

        // A missing level must not stop the game from starting.
        Level Needed(Dictionary<string, int>? requirements, [CallerArgumentExpression(nameof(requirements))] string name = "")
        {
            // A null dictionary, a missing key, 0 and a negative number all fail this test. The
            // log entry then names the argument as the caller wrote it, for example
            // values.pvpUnlockRequirements, because the compiler fills in the name parameter.
            if (requirements?.GetValueOrDefault(PowerLevel) is > 0 and var level) return new(level);
            services.Logger.Log("FeatureUnlocker: The configuration names no power level", LogLevel.Error, StackDict.New("requirements", name));
            return new(1);
        }

        // Unlike Needed, this uses the default without logging, and it takes a level that is
        // present as it is, without checking that it is positive.
        Level Required(string feature, int otherwise) => values.powerLevelRequirement?.TryGetValue(feature, out Level level) == true ? level : new(otherwise);
    }

    public Level PowerLevelNeededToUnlockPvp { get; }
    public Level PowerLevelNeededToUnlockGuilds { get; }
    public Level PowerLevelNeededToUnlockQuests { get; }
    public Level PowerLevelNeededToUnlockWaves { get; }
    public Level PowerLevelNeededToUnlockInventory { get; }
    public Level PowerLevelNeededToUnlockForge { get; }
    public Level PowerLevelNeededToUnlockTreasureBeach { get; }
    public Level PowerLevelNeededToUnlockHeroReleaseEvent { get; }
    public Level PowerLevelNeededToUnlockLegendaryEvent { get; }
    public Level PowerLevelNeededToUnlockLinearHeroEvent { get; }
    public Level PowerLevelNeededToUnlockSeasonalEvent { get; }
    public Level PowerLevelNeededToUnlockAchievements { get; }
    public Level PowerLevelNeededToUnlockBattlePass { get; }
    public Level PowerLevelNeededToUnlockSyncPvp { get; }
    public Level PowerLevelNeededToUnlockMachinesOfWar { get; }
    /// <summary>
    /// Fixed in code rather than read from the configuration.
    /// </summary>
    public Level PowerLevelNeededToUnlockCampaignEvent { get; } = new(1);
    public Level PowerLevelNeededToUnlockRaids { get; }
    public Level PowerLevelNeededToUnlockMowEvent { get; }
    /// <summary>
    /// Counted from 1, unlike the location indexes of the campaign; HasUnlockedCampaignBattleTokens
    /// converts it.
    /// </summary>
    public int CampaignLevelReachedToUnlockCampaignBattleTokens { get; }
    public Level PowerLevelToShowEndOfWebBuild { get; }

    /// <summary>
    /// Flags and limits follow the new configuration from the next check on. The needed levels
    /// copied by the constructor keep their values.
    /// </summary>
    public void UpdateConfig(GameConfigDto gameConfigDto) => _gameConfigDto = gameConfigDto;
    public void UpdateGlobalConfig(GlobalConfigDto globalConfigDto) => _globalConfigDto = globalConfigDto;

    // The second download

    public bool CanDownloadDLC() => _forceDownloadDLC || Funnel.IsLocationReached(_lastCampaignLevelIncludedInClient);

    /// <summary>Opens everything that needs the second download, until the game ends.</summary>
    public bool ForceDownloadDLC() => _forceDownloadDLC = true;
    /// <summary>
    /// Asks the campaign for the location after the last included one, so ForceDownloadDLC does not
    /// change the answer.
    /// </summary>
    public bool ShouldShowDlcDependantLoadingScreens() => Funnel.IsLocationReached(_lastCampaignLevelIncludedInClient + 1);
    /// <summary>
    /// True just in the gap between two locations: if the last included one is 10, location 10 must
    /// be reached and 11 must not.
    /// </summary>
    public bool CanShowEndOfTutorialPopup() => Funnel.IsLocationReached(_lastCampaignLevelIncludedInClient) && !ShouldShowDlcDependantLoadingScreens();
    public bool IsAtFirstLevelAfterLastCampaignLevelIncludedInClient() => Funnel.IsAtLocation(_lastCampaignLevelIncludedInClient + 1);
    /// <summary>
    /// Before the download may start, levels up to and including the limit can be claimed: with a
    /// limit of 5, level 5 passes and level 6 has to wait.
    /// </summary>
    public bool CanClaimPowerLevelUp(Level level) => CanDownloadDLC() || (int)level <= _gameConfigDto.globalValues.maxPowerLevelBeforeDownloadingDLC;
    public bool CanClaimQuestLevelUp(Level level) => CanDownloadDLC() || (int)level <= _gameConfigDto.globalValues.maxQuestLevelBeforeDownloadingDLC;

    // Features

    public bool HasUnlockedTimedReminders() => CanDownloadDLC();
    /// <summary>
    /// This and the other features without a level of their own open together with the download.
    /// </summary>
    public bool HasUnlockedInbox() => CanDownloadDLC();
    public bool HasUnlockedReferral() => CanDownloadDLC();
    public bool HasUnlockedPromoCodes() => CanDownloadDLC();
    public bool HasUnlockedBattleSpeed() => CanDownloadDLC();
    public bool HasUnlockedNewsfeedVisibility() => CanDownloadDLC();
    /// <summary>
    /// The features that use IsOpen need both the download location, or its override, and the power
    /// level. A high level alone does not open them.
    /// </summary>
    public bool HasUnlockedPvp() => IsOpen(PowerLevelNeededToUnlockPvp);
    public bool HasUnlockedGuilds() => IsOpen(PowerLevelNeededToUnlockGuilds);
    /// <summary>
    /// Has no requirement of its own and follows the guilds.
    /// </summary>
    public bool HasUnlockedGuildBoss() => HasUnlockedGuilds();
    public bool HasUnlockedWaves() => IsOpen(PowerLevelNeededToUnlockWaves);
    public bool HasUnlockedTreasureBeach() => IsOpen(PowerLevelNeededToUnlockTreasureBeach);
    public bool HasUnlockedHeroReleaseEvent() => IsOpen(PowerLevelNeededToUnlockHeroReleaseEvent);
    public bool HasUnlockedLegendaryEvent() => IsOpen(PowerLevelNeededToUnlockLegendaryEvent);
    public bool HasUnlockedLinearHeroEvent() => IsOpen(PowerLevelNeededToUnlockLinearHeroEvent);
    public bool HasUnlockedSeasonalEvent() => IsOpen(PowerLevelNeededToUnlockSeasonalEvent);
    public bool HasUnlockedBattlePass() => IsOpen(PowerLevelNeededToUnlockBattlePass);
    public bool HasUnlockedSyncPvp() => IsOpen(PowerLevelNeededToUnlockSyncPvp);
    public bool HasUnlockedMowEvent() => IsOpen(PowerLevelNeededToUnlockMowEvent);
    public bool HasUnlockedCampaignEvent() => IsOpen(PowerLevelNeededToUnlockCampaignEvent);
    /// <summary>
    /// The event brings its own level, but the download condition applies to it as well.
    /// </summary>
    public bool HasUnlockedHomeScreenEvents(UnlockRequirements unlockRequirements) => IsOpen(unlockRequirements.PowerLevel);
    /// <summary>
    /// Owning a machine of war replaces the power level but not the download condition, so a player
    /// who already has one is not held back by the level.
    /// </summary>
    public bool HasUnlockedMachinesOfWar() => CanDownloadDLC() && (_unitProgression.HasUnlockedAnyMachineOfWar() || HasPower(PowerLevelNeededToUnlockMachinesOfWar));
    /// <summary>
    /// From here to the achievements the download is not asked for, so these features can open
    /// while the player is still in the first download.
    /// </summary>
    public bool HasUnlockedQuests() => HasPower(PowerLevelNeededToUnlockQuests);
    public bool HasUnlockedRaids() => HasPower(PowerLevelNeededToUnlockRaids);
    public bool HasUnlockedInventory() => HasPower(PowerLevelNeededToUnlockInventory);
    public bool HasUnlockedForge() => HasPower(PowerLevelNeededToUnlockForge);
    public bool HasUnlockedAchievements() => IsEnabled(Feature.Achievements) && HasPower(PowerLevelNeededToUnlockAchievements);
    /// <summary>
    /// Subtracting 1 turns a level counted from 1 into an index counted from 0: a configured 5 is
    /// met once index 4 is reached.
    /// </summary>
    public bool HasUnlockedCampaignBattleTokens() => Funnel.GetLastLocationIndexReached() >= CampaignLevelReachedToUnlockCampaignBattleTokens - 1;
    /// <summary>
    /// An unknown campaign gives null, which is not equal to false, so it counts as locked.
    /// </summary>
    public bool HasUnlockedCampaign(CampaignType campaignType, string campaignId) => _campaignProgressions.GetCampaign(campaignType, campaignId)?.IsLocked() == false;
    public bool HasUnlockedHonorYourHeroes() => IsEnabled(Feature.HonorYourHeroes);
    /// <summary>
    /// The first flag is required in any case. The second one lifts the download condition, so the
    /// links can show before that point.
    /// </summary>
    public bool HasUnlockedQuestQuickLinks() => IsEnabled(Feature.QuestQuickLinks) && (IsEnabled(Feature.QuestQuickLinksInFtue) || CanDownloadDLC());
    /// <summary>
    /// Opens one location later than the features that use CanDownloadDLC, and forcing the download
    /// does not bring it forward.
    /// </summary>
    public bool HasUnlockedCrossPromotion() => IsEnabled(Feature.CrossPromotion) && ShouldShowDlcDependantLoadingScreens();
    /// <summary>
    /// Other merchants need nothing but the download condition. The elder shop also needs its flag
    /// and its stored unlock.
    /// </summary>
    public bool HasUnlockedMerchant(string merchantId) => CanDownloadDLC() && (merchantId != ElderShop || HasUnlockedElderShop());
    public bool UseElderShop() => IsEnabled(Feature.ElderShop);
    /// <summary>
    /// The flag comes on top of the stored unlock: switching it off closes the shop without
    /// removing the unlock, and switching it on again reopens it.
    /// </summary>
    public bool HasUnlockedElderShop() => UseElderShop() && _unlockProgressionData.IsUnlocked(ElderShop);
    public void UnlockElderShopLocally() => UnlockPlayerFeatureLocally(ElderShop);
    public bool IsReferAFriendCompletelyDisabled() => IsEnabled(Feature.ReferAFriend_CompletelyDisabled);
    /// <summary>
    /// The limit itself is excluded: with a value of 3 the button shows at indexes 0 to 2.
    /// </summary>
    public bool ShouldShowConnectButtonInGame() => Funnel.GetLastLocationIndexReached() < _gameConfigDto.globalValues.firstLevelWithoutConnectButton;
    public bool CanUnequipItems() => IsFeatureToggleEnabled(FeatureToggle.UnequipItems);
    /// <summary>
    /// The answer is no if the configuration has no rating settings or there is no last battle.
    /// That battle must be won with enough stars, and the campaign must have come far enough.
    /// Asking does not mark Seen.RateUs, so the answer can stay yes until a caller marks it.
    /// </summary>
    public bool IsAllowedToRateTheGame() => !Has(Seen.RateUs) && _gameConfigDto.globalValues.rateUs is { } rateUs
        && Funnel.GetLastCampaignBattleData() is { won: true } battle && battle.stars >= rateUs.minStars
        && Funnel.GetLastLocationIndexReached() >= (int)rateUs.minLevel;

    // Guilds and their wars

    public bool HasUnlockedGuildLevelXpCreditsAndShop() => HasUnlockedGuilds() && IsSince(_globalConfigDto.general.enableGuildLevelXpCreditsAndShopAt);
    /// <summary>
    /// A suspended guild closes this even after the start date, and the quests must be open in
    /// their own right.
    /// </summary>
    public bool HasUnlockedGuildQuests() =>
        HasUnlockedGuilds() && HasUnlockedQuests() && !_guildProgression.IsGuildSuspended() && IsSince(_globalConfigDto.general.enableGuildMissionsAt);
    public bool HasUnlockedGuildJoinRequests() =>
        HasUnlockedGuilds() && !_guildProgression.IsGuildSuspended() && IsSince(_globalConfigDto.general.enableGuildJoinRequestsAt);
    /// <summary>
    /// Says whether wars exist for this player at all; HasUnlockedGuildWar adds the player's level
    /// and CanAccessGuildWar the guild's.
    /// </summary>
    public bool IsGuildWarEnabled() => CanDownloadDLC() && IsSince(_globalConfigDto.general.enableGuildWarAt);
    public bool HasUnlockedGuildWar() =>
        IsGuildWarEnabled() && HasUnlockedGuilds() && (int)_playerProgression.GetClaimedPowerLevel() >= _guildWarProgression.GetGuildWarEligibilityConfig().minPowerLevel;
    /// <summary>
    /// Without a current guild state the answer is no. If the minimum guild level is 5, a player
    /// with enough power in a guild of level 3 has unlocked the war but cannot access it.
    /// </summary>
    public bool CanAccessGuildWar() => HasUnlockedGuildWar() && _guildProgression.GetCurrentGuildState() is { } guild
        && (int)guild.Level >= _guildWarProgression.GetGuildWarEligibilityConfig().minGuildLevel;

    // Technical switches

    public bool UseWebsocketTimeout() => IsEnabled(Feature.WebsocketTimeout);
    /// <summary>
    /// Either source is enough, so the local toggle can switch this on but cannot switch off what
    /// the configuration enables. The two freeze detector checks work the same way.
    /// </summary>
    public bool UseWebSocketCustomPing() => IsEnabled(Feature.WebSocketCustomPing) || IsFeatureToggleEnabled(FeatureToggle.WebSocketCustomPing);
    public bool HasTarvoFreezeDetectorInBattleEnabled() =>
        IsEnabled(Feature.UseTarvoFreezeDetectorInBattle2) || IsFeatureToggleEnabled(FeatureToggle.UseTarvoFreezeDetectorInBattle);
    public bool HasTarvoFreezeDetectorInMetaEnabled() =>
        IsEnabled(Feature.UseTarvoFreezeDetectorInMeta2) || IsFeatureToggleEnabled(FeatureToggle.UseTarvoFreezeDetectorInMeta);
    public TarvoFreezeDetectedBehavior GetTarvoFreezeDetectedBehaviour() => _gameConfigDto.globalValues.tarvoFreezeDetectedBehavior;
    public bool IsPushNotificationTokenCollectionEnabled() => IsEnabled(Feature.CollectPushNotificationTokens);
    public bool IosShouldQuitOnUncaughtException() => IsEnabled(Feature.IosShouldQuitOnUncaughtException);
    public bool PlatformGameServiceAutoSignIn() => IsEnabled(Feature.PlatformGameServiceAutoSignIn);
    public bool IsCheatModeEnabled() => _settings.IsCheatModeEnabled();
    public bool IsSilentModeEnabled() => _settings.IsSilentModeEnabled();
    public bool IsFeatureToggleEnabled(FeatureToggle toggle) => _settings.IsFeatureToggleEnabled(toggle);

    // What the player has seen

    /// <summary>Returns the key that marks something as seen.</summary>
    public static string CreateSeenKeyFor(Seen feature, params string?[] metadata) => string.Join('_', [$"F{(int)feature}", .. metadata]);
    /// <summary>
    /// The prefix keeps tutorial keys apart from those of CreateSeenKeyFor, which start with F and
    /// a number.
    /// </summary>
    public static string CreateSeenKeyForTutorial(string? tutorialId) => "tut:" + tutorialId;

    public TutorialGlobalValuesDTO GetGlobalTutorials() => _gameConfigDto.globalValues.tutorial;
    /// <summary>
    /// Looks for the key without metadata, such as F7. The overload with an empty array looks for
    /// F7_ instead, so a mark set through one is not found through the other; check and mark with
    /// the same overload.
    /// </summary>
    public bool Has(Seen something) => _playerProgressionData.HasSeen(CreateSeenKeyFor(something));
    public bool Has(Seen something, string[] metadata) => _playerProgressionData.HasSeen(CreateKeyWith(something, metadata));
    public void TryMark(Seen something) => TryMark(CreateSeenKeyFor(something));
    /// <summary>
    /// Metadata of a and b for the value 7 gives F7_a_b. The order of the entries is part of the
    /// key.
    /// </summary>
    public void TryMark(Seen something, string[] metadata) => TryMark(CreateKeyWith(something, metadata));

    /// <summary>Returns a key in the form that servers know. It has an underscore at its end even if nothing follows.</summary>
    private static string CreateKeyWith(Seen something, string[] metadata) => CreateSeenKeyFor(something, metadata.Length > 0 ? metadata : [""]);

    /// <summary>Whether the player has seen a tutorial. All count as seen if tutorials are switched off.</summary>
    public bool HasSeenTutorial(string tutorialId) =>
        !_campaignProgressionSettings.ShouldShowTutorials(true) || _playerProgressionData.HasSeen(CreateSeenKeyForTutorial(tutorialId));
    /// <summary>
    /// Goes to Mark without checking first, so each call saves and reports again even if the
    /// tutorial was already marked.
    /// </summary>
    public void MarkTutorialAsSeen(string tutorialId) => Mark(CreateSeenKeyForTutorial(tutorialId));

    /// <summary>
    /// Stores the unlock in the progression data and saves it, but sends no event for it, unlike
    /// Mark.
    /// </summary>
    public void UnlockPlayerFeatureLocally(string feature)
    {
        // Returning early avoids a needless save when the feature is already unlocked.
        if (_unlockProgressionData.IsUnlocked(feature)) return;
        _unlockProgressionData.Unlock(feature);
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    /// <summary>
    /// Fetched anew on each use instead of being kept in a field.
    /// </summary>
    private ICampaignProgression Funnel => _campaignProgressions.GetFunnelCampaign();

    /// <summary>
    /// Makes repeated calls cheap: a key that is already marked causes neither a save nor an event.
    /// </summary>
    private void TryMark(string key)
    {
        if (!_playerProgressionData.HasSeen(key)) Mark(key);
    }

    private void Mark(string key)
    {
        // The key must be in the data before the save, or the save would miss it. The event
        // service is told last.
        _playerProgressionData.MarkAsSeen(key);
        _userProgressionSave.Save(UserProgressionSaveType.All);
        _gameEventService.MarkAsSeen(key);
    }

    private bool IsOpen(Level needed) => CanDownloadDLC() && HasPower(needed);
    /// <summary>
    /// The needed level itself is enough: a claimed level of 8 meets a requirement of 8.
    /// </summary>
    private bool HasPower(Level needed) => _playerProgression.GetClaimedPowerLevel() >= needed;
    /// <summary>
    /// A missing list of flags counts as every flag being off.
    /// </summary>
    private bool IsEnabled(Feature feature) => _gameConfigDto.globalValues.enabledFeatures?.Contains(feature) == true;
    /// <summary>
    /// Compares with the server's time, and the moment itself already counts as open.
    /// </summary>
    private bool IsSince(Timestamp<Milliseconds, Server> time) => _timeSource.GetServerTime() >= time;
}
