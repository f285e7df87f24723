/*
 * Creates the account's parts of the player's progression when they are first read and keeps each
 * in its property's backing field. Make gets a factory and, for parts that must react to something
 * later, a function that returns hooks for the finished object, such as for a new configuration, a
 * reset or a frame. A part's hooks therefore don't exist until its property has been read once.
 * Constructor arguments that are themselves properties are read at that moment too, so two parts
 * must not need each other in their constructors.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    ITermsOfServiceProgression termsOfServiceProgression { get; }
    IReferralProgression ReferralProgression { get; }
    IUserFunnelProgression userFunnelProgression { get; }
    INewsfeedManager NewsfeedManager { get; }
    INewsfeedProgression NewsfeedProgression { get; }
    ISuspensionProgression SuspensionProgression { get; }
    IWelcomeBackProgression WelcomeBackProgression { get; }
    LoyaltyProgression LoyaltyProgression { get; }
    IDebugProgression DebugProgression { get; }
    IPromoCodeProgression PromoCodeProgression { get; }
    IRefreshStateProgression RefreshStateProgression { get; }
    ITransferCodeProgression TransferCodeProgression { get; }
    IExperimentProgression ExperimentProgression { get; }
}

public partial class UserProgression
{
    /// <summary>
    /// The general rules are handed over at creation, and the GlobalConfig hook replaces them when
    /// others arrive.
    /// </summary>
    public ITermsOfServiceProgression termsOfServiceProgression => field ??= Make(
        () => new TermsOfServiceProgression(
            Data.qmTerms, _rules.Global.general, _services.Server, _services.Save, _services.Logger, _device.Data, _device.Unlocks),
        it => new() { GlobalConfig = config => it.UpdateConfig(config.general) });

    public IReferralProgression ReferralProgression => field ??= Make(
        () => new ReferralProgression(
            Data.referral, Config, _services.Save, _services.Server, _services.Logger, _services.Account, FeatureUnlocker, LootProgression),
        it => new() { Config = it.UpdateConfig });

    /// <summary>
    /// The campaign is asked for once, at the first read, and the object keeps that answer. There
    /// are no hooks, since it only acts when called.
    /// </summary>
    public IUserFunnelProgression userFunnelProgression => field ??= Make(() => new UserFunnelProgression(
        Data.userFunnel, _services.Tracking, _services.Server, _services.Save, campaignProgressions.GetFunnelCampaign(), _services.Time));

    /// <summary>
    /// Owned by the contacts, so it is passed on and not made here.
    /// </summary>
    public INewsfeedManager NewsfeedManager => _contacts.News;

    /// <summary>
    /// The manager receives the progression in the Meet hook and not through a constructor, so the
    /// progression can be built without it.
    /// </summary>
    public INewsfeedProgression NewsfeedProgression => field ??= Make(
        () => new NewsfeedProgression(Data.newsfeed, Data.unlocks, _services.Save, _services.Server, _services.Logger, FeatureUnlocker),
        it => new() { Meet = () => NewsfeedManager.Init(it) });

    public ISuspensionProgression SuspensionProgression => field ??= Make(() => new SuspensionProgression(Data.suspension));

    public IWelcomeBackProgression WelcomeBackProgression => field ??= Make(
        () => new WelcomeBackProgression(LiveEventsProgression, LootProgression, questProgression, _services));

    /// <summary>
    /// Takes two sections of the configuration, and the hook passes both from the same new one, so
    /// that they stay in step.
    /// </summary>
    public LoyaltyProgression LoyaltyProgression => field ??= Make(
        () => new LoyaltyProgression(_services.Server, Config.loyalty, Config.loot, Data.loyalty),
        it => new() { Config = config => it.UpdateConfig(config.loyalty, config.loot) });

    public IDebugProgression DebugProgression => field ??= Make(() => new DebugProgression(
        Data.debug, _services.Save, _services.Server, _device.Debug, _services.Account, UnitProgression, Data.units, LiveEventsProgression, _services.Logger,
        _device.IsDevBuild));

    public IPromoCodeProgression PromoCodeProgression => field ??= Make(() => new PromoCodeProgression(_services.Server, _services.Logger, InboxProgression));

    public IRefreshStateProgression RefreshStateProgression => field ??= Make(
        () => new RefreshStateProgression(_services.Server, Data.refreshState, _services.Time),
        it => new() { Synced = it.PostSyncFromPlayerState, Frame = it.Update });

    /// <summary>
    /// Gets the whole of the player's data, because the code is a field directly on it. The hook
    /// can reach Reset although the interface lacks it, since the lambda's parameter has the
    /// class's type.
    /// </summary>
    public ITransferCodeProgression TransferCodeProgression => field ??= Make(
        () => new TransferCodeProgression(Data, _services.PlayerServer, _services.Scheduler), it => new() { Reset = it.Reset });

    /// <summary>
    /// The overrides of the device are read once, at creation.
    /// </summary>
    public IExperimentProgression ExperimentProgression => field ??= Make(
        () => new ExperimentProgression(
            Data, new ExperimentSynchronizer(_services.Server), _device.Experiments.GetExperimentsOverrides(), _services.Account, _services.Save),
        it => new() { Frame = it.Update });

    /// <summary>
    /// Its Update runs through the Frame hook, so this has to be read once before any frame can
    /// reach it.
    /// </summary>
    internal PushNotificationProgression PushNotifications => field ??= Make(
        () => new PushNotificationProgression(_device.Messages, _services.Server, _services.Tracking, FeatureUnlocker),
        it => new() { Frame = it.Update });
}
