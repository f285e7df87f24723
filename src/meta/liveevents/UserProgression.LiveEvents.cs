/*
 * Creates and wires the live event features of a player. Each property in UserProgression builds
 * its object on first read through Make and keeps it in its backing field, so later reads return
 * the same instance. The first function passed to Make calls the constructor, and reading other
 * properties there creates those features first. The optional second one supplies hooks for later
 * steps, such as Init calls, new config and synced state. Constructor arguments must not form a
 * circle, so links that would close one belong in a hook.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    /// <summary>
    /// UserProgression below has a public property of the same name and type for each of these. Its
    /// tracker progression is private and left out here.
    /// </summary>
    ILiveEventsProgression LiveEventsProgression { get; }
    ITieredProgressRewardsProgression TieredProgressRewardsProgression { get; }
    ITieredRewardLiveEventModulesHandler TieredRewardLiveEventModulesHandler { get; }
    IModifierProgression ModifierProgression { get; }
    INewPlayerBoostProgression NewPlayerBoostProgression { get; }
    ILiveEventsStaminaProgression LiveEventsStaminaProgression { get; }
    ILiveEventsSurvivalModuleProgression LiveEventsSurvivalModuleProgression { get; }
    IBattlePassProgression BattlePassProgression { get; }
    IHomeScreenEventProgression HomeScreenEventProgression { get; }
    ISummoningPortalEventProgression SummoningPortalEventProgression { get; }
    IHeroReleaseEventProgression HeroReleaseEventProgression { get; }
    ILegendaryEventProgression LegendaryEventProgression { get; }
    ILinearHeroEventProgression LinearHeroEventProgression { get; }
    ISeasonalEventProgression SeasonalEventProgression { get; }
}

public partial class UserProgression
{
    /// <summary>
    /// Features linked in Meet, such as LinearHeroEventProgression, take LiveEventsProgression in
    /// their own constructors. Reading them in the first function would read this property again
    /// before its field is set, and so without end.
    /// </summary>
    public ILiveEventsProgression LiveEventsProgression => field ??= Make(
        () => new LiveEventsProgression(Data.liveEvents, _services.Save, _services.Time, _services.Server, _services.Logger, Config.liveEvents),
        it => new()
        {
            Meet = () =>
            {
                it.Init(guildProgression);
                it.Init(resourceProgression, questProgression);
                // Reading these properties creates the features that do not exist yet.
                // SeasonalEventProgression also brings in the survival module, and with it the
                // battle pass, stamina and trackers.
                object[] listeners =
                [
                    LinearHeroEventProgression, LegendaryEventProgression, SeasonalEventProgression, TieredProgressRewardsProgression,
                    LiveEventsStaminaProgression, SyncPvpProgression,
                ];
                // Subscribes in the order of the array. OfType silently drops an entry that does
                // not implement ILiveEventChangeListener, so a new listener needs the interface as
                // well as a place in the array.
                foreach (ILiveEventChangeListener listener in listeners.OfType<ILiveEventChangeListener>()) it.SubscribeToLiveEventChanges(listener);
            },
            Config = config => it.UpdateConfig(config.liveEvents),
        });

    /// <summary>
    /// The loot config goes in at creation, and the Config hook hands the loot part of a later
    /// config to the same instance.
    /// </summary>
    public ITieredProgressRewardsProgression TieredProgressRewardsProgression => field ??= Make(
        () => new TieredProgressRewardsProgression(
            _services, InboxProgression, productsProgression, LiveEventsProgression, LootProgression, OnlineFeatureDecider, Config.loot),
        it => new()
        {
            Config = config => it.UpdateConfig(config.loot),
            AfterConfig = it.PostUpdateConfig,
            Synced = it.PostSyncFromPlayerState,
        });

    public ITieredRewardLiveEventModulesHandler TieredRewardLiveEventModulesHandler => field ??= Make(
        () => new TieredRewardLiveEventModulesHandler(LiveEventsProgression));

    /// <summary>
    /// TrackerProgression subscribes to its events in the constructor, so it hears none of them
    /// before this property is first read, for example by the survival module or
    /// LegendaryEventProgression. Init has to run before trackers are made, as they take the unit
    /// progression with them.
    /// </summary>
    private ITrackerProgression Trackers => field ??= Make(
        () => new TrackerProgression(
            LiveEventsProgression, [new LiveEventTrackerSource(LiveEventsProgression, FeatureUnlocker, _services.Logger)], Data, this, _services.Logger),
        it => new() { Meet = () => it.Init(UnitProgression) });

    /// <summary>
    /// Wired like Trackers, with a single source for live events and the unit progression following
    /// through Init.
    /// </summary>
    public IModifierProgression ModifierProgression => field ??= Make(
        () => new ModifierProgression(
            LiveEventsProgression, [new LiveEventModifierSource(LiveEventsProgression, FeatureUnlocker)], Data, this, _services.Logger),
        it => new() { Meet = () => it.Init(UnitProgression) });

    public INewPlayerBoostProgression NewPlayerBoostProgression => field ??= Make(() => new NewPlayerBoostProgression(LiveEventsProgression, _services.Time));

    /// <summary>
    /// No part of the config goes into this constructor, and there is no Config hook to pass one on
    /// later.
    /// </summary>
    public ILiveEventsStaminaProgression LiveEventsStaminaProgression => field ??= Make(
        () => new LiveEventsStaminaProgression(
            LiveEventsProgression, _services.Save, _services.Logger, _services.Time, _services.Server, adsProgression, _services.Quests),
        it => new()
        {
            AfterConfig = it.PostUpdateConfig,
            Synced = it.PostSyncFromPlayerState,
        });

    public ILiveEventsSurvivalModuleProgression LiveEventsSurvivalModuleProgression => field ??= Make(
        () => new LiveEventsSurvivalModuleProgression(
            _services, BattleReconciliationProgression, LiveEventsProgression, BattlePassProgression, Trackers, Config.battles.battleSets,
            LiveEventsStaminaProgression, LootProgression),
        it => new() { Meet = () => it.Init(UnitProgression), Config = config => it.UpdateConfig(config.battles.battleSets) });

    public IBattlePassProgression BattlePassProgression => field ??= Make(
        () => new BattlePassProgression(
            LiveEventsProgression, _services, FeatureUnlocker, TieredProgressRewardsProgression, questProgression, productsProgression, Config.globalValues),
        it => new() { Config = config => it.UpdateConfig(config.globalValues) });

    public IHomeScreenEventProgression HomeScreenEventProgression => field ??= Make(
        () => new HomeScreenEventProgression(TieredProgressRewardsProgression, LiveEventsProgression, this, Data, _services.Time, _services.Logger));

    public ISummoningPortalEventProgression SummoningPortalEventProgression => field ??= Make(
        () => new SummoningPortalEventProgression(LiveEventsProgression, this, Data, _services.Time, _services.Logger, FeatureUnlocker));

    public IHeroReleaseEventProgression HeroReleaseEventProgression => field ??= Make(
        () => new HeroReleaseEventProgression(
            LiveEventsProgression, leaderboardProgression, _services, FeatureUnlocker, productsProgression, questProgression, LootProgression),
        it => new() { Meet = () => it.Init(UnitProgression) });

    /// <summary>
    /// BattlePassProgression is no constructor argument and arrives only through Init. Battle sets
    /// and global values are given at creation, so the Config hook has to pass on both again.
    /// </summary>
    public ILegendaryEventProgression LegendaryEventProgression => field ??= Make(
        () => new LegendaryEventProgression(
            LiveEventsProgression, _services, FeatureUnlocker, productsProgression, questProgression, resourceProgression, TieredProgressRewardsProgression,
            LiveEventsStaminaProgression, Config.battles.battleSets, Config.globalValues, Trackers, OnlineFeatureDecider, BattleReconciliationProgression),
        it => new()
        {
            Start = () => it.Init(UnitProgression, BattlePassProgression),
            Config = config => it.UpdateConfig(config.battles.battleSets, config.globalValues),
            AfterConfig = it.PostUpdateConfig,
            Synced = it.PostSyncFromPlayerState,
        });

    /// <summary>
    /// Init takes no arguments here, so the method itself serves as the Start hook.
    /// </summary>
    public ILinearHeroEventProgression LinearHeroEventProgression => field ??= Make(
        () => new LinearHeroEventProgression(LiveEventsProgression, BattleServices, _services, FeatureUnlocker),
        it => new()
        {
            Start = it.Init,
            AfterConfig = it.PostUpdateConfig,
            Synced = it.PostSyncFromPlayerState,
        });

    /// <summary>
    /// The product views config is read once, at creation, and no hook here passes on a newer one.
    /// </summary>
    public ISeasonalEventProgression SeasonalEventProgression => field ??= Make(
        () => new SeasonalEventProgression(
            LiveEventsProgression, questProgression, productsProgression, TieredProgressRewardsProgression, _services, FeatureUnlocker,
            ViewsConfig.GetProductViewsConfig(), LiveEventsSurvivalModuleProgression, leaderboardProgression, LootProgression),
        it => new()
        {
            Start = () => it.Init(UnitProgression),
            Synced = it.PostSyncFromPlayerState,
        });
}
