namespace KalnMeta;

/// <summary>
/// All features of the player, for the few that ask everybody. Others name those they need. Who gets it while they are being made finds only
/// those that were made before.
/// </summary>
public interface IPlayerFeatures
{
    IPlayerProgression playerProgression { get; }
    IResourceProgression resourceProgression { get; }
    ILootProgression LootProgression { get; }
    ICampaignProgressions campaignProgressions { get; }
    IProductProgression productsProgression { get; }
    IStaminaProgression staminaProgression { get; }
    IQuestProgression questProgression { get; }
    IAchievementProgression AchievementProgression { get; }
    IUnitProgression UnitProgression { get; }
    IUpgradeProgression UpgradeProgression { get; }
    IItemProgression itemProgression { get; }
    IConsumableProgression consumablesProgression { get; }
    IInboxProgression InboxProgression { get; }
    IAdsProgression adsProgression { get; }
    IStaminaShopProgression StaminaShopProgression { get; }
    IElderShopProgression ElderShopProgression { get; }
    INewPlayerBoostProgression NewPlayerBoostProgression { get; }
    IDropChanceCalculator DropChanceCalculator { get; }
    IImprovementCalculator ImprovementCalculator { get; }
    IWhereToFindUtil whereToFindUtil { get; }
    IDefeatTipsUtil DefeatTipsUtilUtil { get; }
    IModifierProgression ModifierProgression { get; }
    ISubscriptionProgression SubscriptionProgression { get; }
    LoyaltyProgression LoyaltyProgression { get; }
    IWelcomeBackProgression WelcomeBackProgression { get; }
    IPvpProgression pvpProgression { get; }
    IFriendlyMatchProgression FriendlyMatchProgression { get; }
    ILeaderboardProgression leaderboardProgression { get; }
    ISyncPvpProgression SyncPvpProgression { get; }
    IReplayProgression ReplayProgression { get; }
    IWavesProgression WavesProgression { get; }
    ITreasureBeachProgression TreasureBeachProgression { get; }
    IGuildProgression guildProgression { get; }
    IGuildBossProgression guildBossProgression { get; }
    IBattleReconciliationProgression BattleReconciliationProgression { get; }
    IFeatureUnlocker FeatureUnlocker { get; }
    IOnlineFeatureDecider OnlineFeatureDecider { get; }
    SharedGuildWarsStateFetcher GuildWarsSharedStateFetcher { get; }
    ILiveEventsProgression LiveEventsProgression { get; }
    ITieredProgressRewardsProgression TieredProgressRewardsProgression { get; }
    ITieredRewardLiveEventModulesHandler TieredRewardLiveEventModulesHandler { get; }
    IBattlePassProgression BattlePassProgression { get; }
    IHomeScreenEventProgression HomeScreenEventProgression { get; }
    ICampaignEventProgression CampaignEventProgression { get; }
    ISummoningPortalEventProgression SummoningPortalEventProgression { get; }
    IMachinesOfWarEventProgression MachinesOfWarEventProgression { get; }
    ILinearHeroEventProgression LinearHeroEventProgression { get; }
    IHeroReleaseEventProgression HeroReleaseEventProgression { get; }
    ILegendaryEventProgression LegendaryEventProgression { get; }
    ISeasonalEventProgression SeasonalEventProgression { get; }
    ILiveEventsStaminaProgression LiveEventsStaminaProgression { get; }
    ILiveEventsSurvivalModuleProgression LiveEventsSurvivalModuleProgression { get; }
    ITermsOfServiceProgression termsOfServiceProgression { get; }
    ITransferCodeProgression TransferCodeProgression { get; }
    ISuspensionProgression SuspensionProgression { get; }
    IRefreshStateProgression RefreshStateProgression { get; }
    IReferralProgression ReferralProgression { get; }
    IPromoCodeProgression PromoCodeProgression { get; }
    INewsfeedProgression NewsfeedProgression { get; }
    INewsfeedManager NewsfeedManager { get; }
    IUserFunnelProgression userFunnelProgression { get; }
    IDebugProgression DebugProgression { get; }
    IExperimentProgression ExperimentProgression { get; }
    IGuildQuestProgression guildQuestProgression { get; }
    IGuildWarProgression GuildWarProgression { get; }
    IGuildWarPhaseProgression GuildWarPhaseProgression { get; }
    IGuildWarPreparationPhaseProgression GuildWarPreparationPhaseProgression { get; }
}
