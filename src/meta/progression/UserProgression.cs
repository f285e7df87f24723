using KalnCore;

namespace KalnMeta;

/// <summary>
/// Everything that works on the saved state of the player, built in an order in which each finds those it needs. Who needs a later one gets it
/// by an Init, and asks <see cref="FeatureUnlocker"/> nothing before all are there.
/// </summary>
public partial class UserProgression : IPlayerFeatures, IGameConfigUpdatedEvents
{
    readonly UserProgressionData userProgressionData;
    readonly IUserProgressionSave _userProgressionSave;
    readonly BattleReconciliationProgressionData _battleReconciliation;
    readonly StatsFormula _statsFormula;
    readonly ItemStatsFormula _itemStatsFormula;
    readonly BremPowerFormula _powerFormula;
    readonly LootCalculator _lootCalculator;
    readonly ResourceProgression _resourceProgression;
    readonly LootProgression _lootProgression;
    readonly AdsProgression _adsProgression;
    readonly DropChanceCalculator _dropChanceCalculator;
    readonly ElderShopProgression _elderShopProgression;
    readonly StaminaShopProgression _staminaShopProgression;
    readonly CampaignProgressions _campaignProgressions;
    readonly CampaignEventProgression _campaignEventProgression;
    readonly ProductProgression _productProgression;
    readonly OnlineFeatureDecider _onlineFeatureDecider;
    readonly StaminaProgression _staminaProgression;
    readonly QuestEventHandlerMultiProxy _questEventHandler = new();
    readonly QuestChangeEvents _questEvents;
    readonly QuestProgression _questProgression = new();
    readonly GuildQuestProgression _guildQuestProgression = new();
    readonly AchievementProgression _achievementProgression;
    readonly LiveEventsProgression _liveEventsProgression;
    readonly TieredProgressRewardsProgression _tieredProgressRewardsProgression;
    readonly BattlePassProgression _battlePassProgression;
    readonly TrackerProgression _trackerProgression;
    readonly LiveEventsStaminaProgression _liveEventsStaminaProgression;
    readonly LiveEventsSurvivalModuleProgression _liveEventsSurvivalModuleProgression;
    readonly SeasonalEventProgression _seasonalEventProgression;
    readonly LegendaryEventProgression _legendaryEventProgression;
    readonly ModifierProgression _modifierProgression;
    readonly TermsOfServiceProgression _termsOfServiceProgression;
    readonly SubscriptionProgression _subscriptionProgression;
    readonly ReferralProgression _referralProgression;
    readonly PlayerProgression _playerProgression;
    readonly ConsumableProgression _consumableProgression;
    readonly UpgradeProgression _upgradeProgression;
    readonly ItemProgression _itemProgression;
    readonly UnitProgression _unitProgression;
    readonly PushNotificationProgression _pushNotificationProgression;
    readonly TransferCodeProgression _transferCodeProgression;
    readonly SyncPvpProgression _syncPvpProgression;
    readonly WavesProgression _wavesProgression;
    readonly TreasureBeachProgression _treasureBeachProgression;
    readonly LinearHeroEventProgression _linearHeroEventProgression;
    readonly GuildBossProgression _guildBossProgression = new();
    readonly WhereToFindUtil _whereToFindUtil;
    readonly GuildProgression _guildProgression;
    readonly GuildWarPhaseProgression _guildWarPhaseProgression;
    readonly DefeatTipsUtil _defeatTipsUtil;
    readonly LeaderboardProgression _leaderboardProgression;
    readonly PvpProgression _pvpProgression;
    GameConfigDto _gameConfig;

    public event Action? OnPostGameConfigUpdate;

    /// <param name="featureUnlocker">Passes questions on to the real one.</param>
    /// <param name="pushMessagingTokenData">None on a device that gets no messages.</param>
    /// <param name="devBuild">For developers only.</param>
    /// <param name="showAds">The build has rewarded videos.</param>
    /// <param name="lastCampaignLevelIncludedInClient">The last battle of the first campaign, counted from 0, before which everything comes with the game.</param>
    /// <param name="battleVersion">Only recordings with the same one can be played.</param>
    public UserProgression(
        IGameEventService gameEventService, IPlayerEventService playerEventService, UserProgressionData userProgressionData, GameConfigDto gameConfig,
        GlobalConfigDto globalConfig, ITracking tracking, IUserProgressionSave userProgressionSave, IFeatureUnlockerSettings featureUnlockerSettings,
        IDebugSettings debugSettings, IExperimentSettings experimentSettings, IKalnLogger logger, IRandomGenerator random, ITimeSource timeSource, ITimeScheduler timeScheduler,
        IChannelManager channelManager, FeatureUnlockerProxy featureUnlocker, IGameServices gameServices, IDeviceData deviceData,
        INewsfeedManager newsfeedManager, IAdsManager adsManager, IHashedProgressionSaveLoad hashedProgressionSaveLoad,
        PushMessagingTokenData? pushMessagingTokenData, bool devBuild, bool showAds, ICampaignProgressionSettings campaignProgressionSettings,
        int lastCampaignLevelIncludedInClient, IViewsConfig viewsConfig, string battleVersion)
    {
        (_gameConfig, this.userProgressionData, _userProgressionSave) = (gameConfig, userProgressionData, userProgressionSave);
        (questProgression, guildQuestProgression, guildBossProgression) = (_questProgression, _guildQuestProgression, _guildBossProgression);
        _battleReconciliation = BattleReconciliationProgressionData.Load(hashedProgressionSaveLoad);
        NewsfeedManager = newsfeedManager;
        (TimeSource, ViewsConfig) = (timeSource, viewsConfig);
        FeatureUnlocker = featureUnlocker.Object;
        _questEvents = new(logger);
        MetaServices services = new(
            logger, userProgressionSave, gameEventService, playerEventService, timeSource, timeScheduler, random, _questEventHandler, _questEvents, tracking, this,
            userProgressionData, gameServices);

        _itemStatsFormula = new(gameConfig);
        _statsFormula = new(gameConfig, _itemStatsFormula);
        _powerFormula = new(gameConfig.units);
        _lootCalculator = new(gameConfig, logger);
        LiveEventsProgression = _liveEventsProgression = new(
            userProgressionData.liveEvents, userProgressionSave, timeSource, gameEventService, logger, gameConfig.liveEvents);
        TieredRewardLiveEventModulesHandler = new TieredRewardLiveEventModulesHandler(LiveEventsProgression);
        _trackerProgression = new(
            LiveEventsProgression, [new LiveEventTrackerSource(LiveEventsProgression, FeatureUnlocker, logger)], userProgressionData, this, logger);
        ModifierProgression = _modifierProgression = new(
            LiveEventsProgression, [new LiveEventModifierSource(LiveEventsProgression, FeatureUnlocker)], userProgressionData, this, logger);
        termsOfServiceProgression = _termsOfServiceProgression = new(
            userProgressionData.qmTerms, globalConfig.general, gameEventService, userProgressionSave, logger, deviceData, featureUnlockerSettings);
        SubscriptionProgression = _subscriptionProgression = new(gameConfig.subscriptions);
        NewPlayerBoostProgression = new NewPlayerBoostProgression(LiveEventsProgression, timeSource);
        LootProgression = _lootProgression = new(
            userProgressionData.loot, _lootCalculator, services, questProgression, NewPlayerBoostProgression, gameConfig.units.heroConversion,
            gameConfig.units.heroConversionMoW, gameConfig.loot, gameConfig.globalValues.lightningVictoryBonus, TieredRewardLiveEventModulesHandler);
        InboxProgression = new InboxProgression(
            userProgressionData.inbox, userProgressionSave, LootProgression, gameEventService, LiveEventsProgression, timeSource, logger);
        ReferralProgression = _referralProgression = new(
            userProgressionData.referral, gameConfig, userProgressionSave, gameEventService, logger, gameServices, FeatureUnlocker, LootProgression);
        adsProgression = _adsProgression = new(adsManager, userProgressionData.ads, userProgressionSave, gameEventService, tracking, gameConfig.globalValues.ads);
        LiveEventsStaminaProgression = _liveEventsStaminaProgression = new(
            LiveEventsProgression, userProgressionSave, logger, timeSource, gameEventService, adsProgression, _questEventHandler);
        playerProgression = _playerProgression = new(
            userProgressionData.player, gameConfig.player, gameConfig.avatars, services, LootProgression, FeatureUnlocker, gameConfig.timedReminders,
            gameConfig.views);
        resourceProgression = _resourceProgression = new(
            userProgressionData.resources, gameEventService, userProgressionSave, logger, _questEventHandler, gameConfig.resourceCrafting,
            gameConfig.globalValues.resourceCaps);
        OnlineFeatureDecider = _onlineFeatureDecider = new(gameConfig.onlineFeatures, gameConfig.loot);
        productsProgression = _productProgression = new(
            userProgressionData.products, services, FeatureUnlocker, OnlineFeatureDecider, gameConfig.shop, gameConfig.loot, gameConfig.globalValues,
            gameConfig.summoningPortal, gameConfig.views, gameConfig.filters, viewsConfig);
        leaderboardProgression = _leaderboardProgression = new(
            userProgressionData.leaderboards, productsProgression, services, LiveEventsProgression, LootProgression, gameConfig.globalValues);
        TieredProgressRewardsProgression = _tieredProgressRewardsProgression = new(
            services, InboxProgression, productsProgression, LiveEventsProgression, LootProgression, OnlineFeatureDecider, gameConfig.loot);
        BattlePassProgression = _battlePassProgression = new(
            LiveEventsProgression, services, FeatureUnlocker, TieredProgressRewardsProgression, questProgression, productsProgression, gameConfig.globalValues);
        HomeScreenEventProgression = new HomeScreenEventProgression(
            TieredProgressRewardsProgression, LiveEventsProgression, this, userProgressionData, timeSource, logger);
        SummoningPortalEventProgression = new SummoningPortalEventProgression(
            LiveEventsProgression, this, userProgressionData, timeSource, logger, FeatureUnlocker);
        staminaProgression = _staminaProgression = new(userProgressionData.energy, playerProgression, gameConfig.globalValues, _questEventHandler, logger);
        BattleReconciliationProgression battleReconciliation = new(_battleReconciliation, logger, timeSource, gameEventService);
        BattleReconciliationProgression = battleReconciliation;
        LiveEventsSurvivalModuleProgression = _liveEventsSurvivalModuleProgression = new(
            services, battleReconciliation, LiveEventsProgression, BattlePassProgression, _trackerProgression, gameConfig.battles.battleSets,
            LiveEventsStaminaProgression, LootProgression);
        HeroReleaseEventProgression heroReleaseEvent = new(
            LiveEventsProgression, leaderboardProgression, services, FeatureUnlocker, productsProgression, questProgression, LootProgression);
        HeroReleaseEventProgression = heroReleaseEvent;
        LegendaryEventProgression = _legendaryEventProgression = new(
            LiveEventsProgression, services, FeatureUnlocker, productsProgression, questProgression, resourceProgression, TieredProgressRewardsProgression,
            LiveEventsStaminaProgression, gameConfig.battles.battleSets, gameConfig.globalValues, _trackerProgression, OnlineFeatureDecider,
            battleReconciliation);
        SeasonalEventProgression = _seasonalEventProgression = new(
            LiveEventsProgression, questProgression, productsProgression, TieredProgressRewardsProgression, services, FeatureUnlocker,
            viewsConfig.GetProductViewsConfig(), LiveEventsSurvivalModuleProgression, leaderboardProgression, LootProgression);
        MachinesOfWarEventProgression machinesOfWarEvent = new(
            LiveEventsProgression, services, LiveEventsStaminaProgression, LootProgression, FeatureUnlocker, productsProgression, _trackerProgression,
            BattlePassProgression, battleReconciliation, resourceProgression, ModifierProgression);
        MachinesOfWarEventProgression = machinesOfWarEvent;
        consumablesProgression = _consumableProgression = new(
            gameConfig.consumables, userProgressionData.consumables, userProgressionData.unlocks, resourceProgression, userProgressionSave, logger);
        UpgradeProgression = _upgradeProgression = new(
            userProgressionData.upgrades, userProgressionSave, resourceProgression, gameConfig.upgrades, gameEventService, logger);
        itemProgression = _itemProgression = new(
            gameConfig.items, userProgressionData.items, services, gameConfig.globalValues, InboxProgression, _itemStatsFormula);
        UnitProgression = _unitProgression = new(
            userProgressionData.units, this, gameConfig.units, globalConfig.guildBoss?.unitSets, gameConfig.units.damageProfiles, gameConfig.globalValues,
            services, _statsFormula, _powerFormula);
        BattleServices battleServices = new(
            UnitProgression, LootProgression, productsProgression, resourceProgression, BattlePassProgression, _trackerProgression, battleReconciliation,
            OnlineFeatureDecider);
        pvpProgression = _pvpProgression = new(
            userProgressionData.pvp, services, battleServices, HeroReleaseEventProgression, gameConfig.globalValues, FeatureUnlocker);
        FriendlyMatchProgression = new FriendlyMatchProgression(
            UnitProgression, gameEventService, playerEventService, _questEvents, _trackerProgression, random);
        guildProgression = _guildProgression = new(
            userProgressionData.guilds, guildBossProgression, resourceProgression, playerProgression, UpgradeProgression, services, gameConfig.guilds,
            gameConfig.globalValues, globalConfig.guild?.guildLevelsConfig, channelManager, FeatureUnlocker, LootProgression, InboxProgression,
            guildQuestProgression);
        GuildWarPhaseProgression = _guildWarPhaseProgression = new(LiveEventsProgression, services, battleServices, FeatureUnlocker, guildProgression);
        GuildWarPreparationPhaseProgression = new GuildWarPreparationPhaseProgression(
            LiveEventsProgression, services, FeatureUnlocker, guildProgression, UnitProgression, productsProgression);
        TutorialStatusTool tutorials = new(FeatureUnlocker);
        campaignProgressions = _campaignProgressions = new(
            userProgressionData.campaigns, gameConfig.battles.campaigns, gameConfig.globalValues, battleServices, services, staminaProgression, FeatureUnlocker,
            HeroReleaseEventProgression, tutorials);
        CampaignEventProgression = _campaignEventProgression = new(
            TieredProgressRewardsProgression, LiveEventsProgression, services, gameConfig.battles.campaigns, battleServices, gameConfig.globalValues,
            HeroReleaseEventProgression, tutorials, staminaProgression);
        DropChanceCalculator = _dropChanceCalculator = new(
            _lootCalculator, playerProgression, productsProgression, UnitProgression, LootProgression, gameConfig, NewPlayerBoostProgression);
        ElderShopProgression = _elderShopProgression = new(
            gameConfig.units.elderShop, UnitProgression, resourceProgression, FeatureUnlocker, gameEventService, productsProgression);
        StaminaShopProgression = _staminaShopProgression = new(
            userProgressionData.staminaShop, userProgressionSave, productsProgression, gameEventService, gameConfig.shop.staminaShopTiers, gameConfig.globalValues);
        GuildWarsSharedStateFetcher = new(GuildWarPhaseProgression, GuildWarPreparationPhaseProgression);
        GuildWarProgression = new GuildWarProgression(
            userProgressionData.guildWar, services, productsProgression, resourceProgression, _guildProgression, guildProgression);
        SyncPvpProgression = _syncPvpProgression = new(
            battleServices, services, LiveEventsProgression, userProgressionData.unlocks, leaderboardProgression, LiveEventsStaminaProgression,
            TieredProgressRewardsProgression, adsProgression, gameConfig.globalValues, gameConfig.battles.syncPvpRulesetConfigs, gameConfig.battles.battleSets,
            userProgressionData.syncPvp);
        WavesProgression = _wavesProgression = new(
            userProgressionData.waves, battleServices, services, FeatureUnlocker, InboxProgression, gameConfig.battles.waves, gameConfig.globalValues);
        TreasureBeachProgression = _treasureBeachProgression = new(
            userProgressionData.treasureBeach, battleServices, services, gameConfig.battles.treasureBeach, gameConfig.globalValues);
        LinearHeroEventProgression = _linearHeroEventProgression = new(LiveEventsProgression, battleServices, services, FeatureUnlocker);
        userFunnelProgression = new UserFunnelProgression(
            userProgressionData.userFunnel, tracking, gameEventService, userProgressionSave, campaignProgressions.GetFunnelCampaign(), timeSource);
        _ = new UserChannelProgression(channelManager, services, this, userProgressionData.guildWar);
        _ = new GuildWarPhaseChannelProgression(channelManager, services, GuildWarPhaseProgression, LiveEventsProgression);
        _ = new GuildWarsPreparationChannelProgression(channelManager, services, GuildWarPreparationPhaseProgression, LiveEventsProgression);
        NewsfeedProgression = new NewsfeedProgression(
            userProgressionData.newsfeed, userProgressionData.unlocks, userProgressionSave, gameEventService, logger, FeatureUnlocker);
        newsfeedManager.Init(NewsfeedProgression);
        SuspensionProgression = new SuspensionProgression(userProgressionData.suspension);
        WelcomeBackProgression = new WelcomeBackProgression(LiveEventsProgression, LootProgression, questProgression, services);
        LoyaltyProgression = new(gameEventService, gameConfig.loyalty, gameConfig.loot, userProgressionData.loyalty);
        DebugProgression = new DebugProgression(
            userProgressionData.debug, userProgressionSave, gameEventService, debugSettings, gameServices, UnitProgression, userProgressionData.units,
            LiveEventsProgression, logger, devBuild);
        ReplayProgression = new ReplayProgression(playerEventService, battleVersion, logger);
        PromoCodeProgression = new PromoCodeProgression(gameEventService, logger, InboxProgression);
        AchievementProgression = _achievementProgression = new(
            logger, userProgressionData.achievements, UnitProgression, LootProgression, userProgressionSave, gameEventService, campaignProgressions, FeatureUnlocker);
        RefreshStateProgression = new RefreshStateProgression(gameEventService, userProgressionData.refreshState, timeSource);
        ImprovementCalculator = new ImprovementCalculator(this, showAds);
        featureUnlocker.SetProxy(new FeatureUnlocker(
            gameConfig, globalConfig, this, services, lastCampaignLevelIncludedInClient, featureUnlockerSettings, userProgressionData.player,
            userProgressionData.unlocks, campaignProgressionSettings, $"{Platform.DESKTOP}"));
        _pushNotificationProgression = new(pushMessagingTokenData, gameEventService, tracking, devBuild, FeatureUnlocker);
        TransferCodeProgression = _transferCodeProgression = new(userProgressionData, playerEventService, timeScheduler);

        _itemProgression.Init(resourceProgression, UnitProgression, playerProgression);
        _lootProgression.Initialize(
            this, new StaminaRewardHandler(
                staminaProgression, LinearHeroEventProgression, LegendaryEventProgression, MachinesOfWarEventProgression, pvpProgression, WavesProgression,
                TreasureBeachProgression, logger, LiveEventsSurvivalModuleProgression, SeasonalEventProgression),
            [heroReleaseEvent, _legendaryEventProgression, _seasonalEventProgression, _battlePassProgression, machinesOfWarEvent], [_campaignEventProgression]);
        _onlineFeatureDecider.Init(campaignProgressions.GetFunnelCampaign(), productsProgression, LootProgression);
        _productProgression.Init(
            InboxProgression, UnitProgression, adsProgression, LootProgression, playerProgression, resourceProgression, campaignProgressions.GetFunnelCampaign(),
            DropChanceCalculator, LiveEventsProgression, HeroReleaseEventProgression, LegendaryEventProgression, LinearHeroEventProgression,
            SeasonalEventProgression);
        _liveEventsProgression.Init(resourceProgression, questProgression);
        _liveEventsProgression.SubscribeToLiveEventChanges(_linearHeroEventProgression);
        _liveEventsProgression.SubscribeToLiveEventChanges(_tieredProgressRewardsProgression);
        _liveEventsProgression.SubscribeToLiveEventChanges(_liveEventsStaminaProgression);
        _liveEventsProgression.SubscribeToLiveEventChanges(_syncPvpProgression);
        _liveEventsProgression.SubscribeToLiveEventChanges(_legendaryEventProgression);
        _liveEventsProgression.SubscribeToLiveEventChanges(_seasonalEventProgression);
        QuestTaskHandlerCollection questTaskHandlers = new(
            UnitProgression, guildProgression, playerProgression, UnitProgression, campaignProgressions, BattlePassProgression, logger);
        _questEventHandler.Add(_questProgression);
        _questEventHandler.Add(_guildQuestProgression);
        _questEventHandler.Add(_achievementProgression);
        _questEventHandler.Add(_trackerProgression);
        _questEvents.AddQuestEventsInstance(QuestOwnerType.Player, _questProgression);
        _questEvents.AddQuestEventsInstance(QuestOwnerType.Guild, _guildQuestProgression);
        _questProgression.Init(
            userProgressionData.quests, services, FeatureUnlocker, productsProgression, LootProgression, LiveEventsProgression, HeroReleaseEventProgression,
            gameConfig.quests, questTaskHandlers, BattlePassProgression);
        _guildQuestProgression.Init(services, guildProgression, globalConfig.guild?.quests, FeatureUnlocker, questTaskHandlers, LootProgression);
        _guildBossProgression.Init(
            userProgressionData.guildBoss, _guildProgression, globalConfig.guildBoss, gameConfig.globalValues, gameConfig.battles.guildBoss,
            new GameRoundGenerator(), services, battleServices, playerProgression, globalConfig.guildBoss?.misc, HeroReleaseEventProgression,
            FeatureUnlocker);
        _guildProgression.Init(GuildWarsSharedStateFetcher);
        _guildWarPhaseProgression.Init();
        _playerProgression.Init(UnitProgression);
        _achievementProgression.Init(gameConfig.achievements);
        battleReconciliation.Init();
        _linearHeroEventProgression.Init();
        _syncPvpProgression.Init();
        _elderShopProgression.Init();
        UnitProgression.OnUnitEvolved += _elderShopProgression.UnlockFeatureIfNecessaryAfterProgressionIndexChange;
        _trackerProgression.Init(UnitProgression);
        _modifierProgression.Init(UnitProgression);
        _liveEventsSurvivalModuleProgression.Init(UnitProgression);
        machinesOfWarEvent.Init(UnitProgression);
        heroReleaseEvent.Init(UnitProgression);
        _legendaryEventProgression.Init(UnitProgression, BattlePassProgression);
        _seasonalEventProgression.Init(UnitProgression);
        _lootCalculator.Initialize(LootProgression);
        whereToFindUtil = _whereToFindUtil = new(
            this, _campaignProgressions, logger, _lootCalculator, userProgressionData.guildBoss, timeSource, viewsConfig, gameConfig);
        DefeatTipsUtilUtil = _defeatTipsUtil = new(
            logger, campaignProgressions, ImprovementCalculator, UnitProgression, resourceProgression, whereToFindUtil, FeatureUnlocker, TreasureBeachProgression,
            guildBossProgression, playerProgression, gameConfig.defeatTips);
        ExperimentProgression = new ExperimentProgression(
            userProgressionData, new ExperimentSynchronizer(gameEventService), experimentSettings.GetExperimentsOverrides(), gameServices, userProgressionSave, logger);
        userProgressionData.OnSyncedPlayerState += OnSyncedPlayerState;
    }

    // What the player has

    public ITimeSource TimeSource { get; }

    /// <summary>How the shop is laid out.</summary>
    public IViewsConfig ViewsConfig { get; }
    public IPlayerProgression playerProgression { get; }
    public IResourceProgression resourceProgression { get; }
    public ILootProgression LootProgression { get; }
    public ICampaignProgressions campaignProgressions { get; }
    public IProductProgression productsProgression { get; }
    public IStaminaProgression staminaProgression { get; }
    public IQuestProgression questProgression { get; }
    public IGuildQuestProgression guildQuestProgression { get; }
    public IAchievementProgression AchievementProgression { get; }
    public IUnitProgression UnitProgression { get; }
    public IUpgradeProgression UpgradeProgression { get; }
    public IItemProgression itemProgression { get; }
    public IConsumableProgression consumablesProgression { get; }
    public IInboxProgression InboxProgression { get; }
    public IAdsProgression adsProgression { get; }
    public IStaminaShopProgression StaminaShopProgression { get; }
    public IElderShopProgression ElderShopProgression { get; }
    public INewPlayerBoostProgression NewPlayerBoostProgression { get; }
    public IDropChanceCalculator DropChanceCalculator { get; }
    public IImprovementCalculator ImprovementCalculator { get; }
    public IWhereToFindUtil whereToFindUtil { get; }
    public IDefeatTipsUtil DefeatTipsUtilUtil { get; }
    public IModifierProgression ModifierProgression { get; }
    public ISubscriptionProgression SubscriptionProgression { get; }
    public LoyaltyProgression LoyaltyProgression { get; }
    public IWelcomeBackProgression WelcomeBackProgression { get; }
    public IPvpProgression pvpProgression { get; }
    public IFriendlyMatchProgression FriendlyMatchProgression { get; }
    public ILeaderboardProgression leaderboardProgression { get; }
    public ISyncPvpProgression SyncPvpProgression { get; }
    public IReplayProgression ReplayProgression { get; }
    public IWavesProgression WavesProgression { get; }
    public ITreasureBeachProgression TreasureBeachProgression { get; }
    public IGuildProgression guildProgression { get; }
    public IGuildBossProgression guildBossProgression { get; }
    public IBattleReconciliationProgression BattleReconciliationProgression { get; }
    public IFeatureUnlocker FeatureUnlocker { get; }
    public IOnlineFeatureDecider OnlineFeatureDecider { get; }
    public IGuildWarProgression GuildWarProgression { get; }
    public IGuildWarPhaseProgression GuildWarPhaseProgression { get; }
    public IGuildWarPreparationPhaseProgression GuildWarPreparationPhaseProgression { get; }
    public SharedGuildWarsStateFetcher GuildWarsSharedStateFetcher { get; }

    // Live events

    public ILiveEventsProgression LiveEventsProgression { get; }
    public ITieredProgressRewardsProgression TieredProgressRewardsProgression { get; }
    public ITieredRewardLiveEventModulesHandler TieredRewardLiveEventModulesHandler { get; }
    public IBattlePassProgression BattlePassProgression { get; }
    public IHomeScreenEventProgression HomeScreenEventProgression { get; }
    public ICampaignEventProgression CampaignEventProgression { get; }
    public ISummoningPortalEventProgression SummoningPortalEventProgression { get; }
    public IMachinesOfWarEventProgression MachinesOfWarEventProgression { get; }
    public ILinearHeroEventProgression LinearHeroEventProgression { get; }
    public IHeroReleaseEventProgression HeroReleaseEventProgression { get; }
    public ILegendaryEventProgression LegendaryEventProgression { get; }
    public ISeasonalEventProgression SeasonalEventProgression { get; }
    public ILiveEventsStaminaProgression LiveEventsStaminaProgression { get; }
    public ILiveEventsSurvivalModuleProgression LiveEventsSurvivalModuleProgression { get; }

    // The account

    public ITermsOfServiceProgression termsOfServiceProgression { get; }
    public ITransferCodeProgression TransferCodeProgression { get; }
    public ISuspensionProgression SuspensionProgression { get; }
    public IRefreshStateProgression RefreshStateProgression { get; }
    public IReferralProgression ReferralProgression { get; }
    public IPromoCodeProgression PromoCodeProgression { get; }
    public INewsfeedProgression NewsfeedProgression { get; }
    public INewsfeedManager NewsfeedManager { get; }
    public IUserFunnelProgression userFunnelProgression { get; }
    public IDebugProgression DebugProgression { get; }

    public IExperimentProgression ExperimentProgression { get; }
}
