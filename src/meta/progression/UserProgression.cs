using KalnCore;

namespace KalnMeta;

/// <summary>What is saved of a player, and where.</summary>
/// <param name="Files">For what must not be changed outside the game.</param>
public sealed record SavedPlayer(UserProgressionData Data, IUserProgressionSave Save, IHashedProgressionSaveLoad Files);

/// <summary>By what a player plays.</summary>
/// <param name="CreateViews">How the shop is laid out.</param>
/// <param name="LastCampaignLevelInClient">The last battle of the first campaign, counted from 0, before which everything comes with the game.</param>
/// <param name="BattleVersion">Only recordings with the same one can be played.</param>
public sealed record PlayerRules(
    GameConfigDto Game, GlobalConfigDto Global, Func<IFeatureUnlocker, IViewsConfig> CreateViews, int LastCampaignLevelInClient, string BattleVersion);

/// <summary>Who answers a player, and who hears of what happens.</summary>
public sealed record PlayerContacts(
    IGameEventService Server, IPlayerEventService PlayerServer, IGameServices Account, IChannelManager Channels, INewsfeedManager News, IAdsManager Ads,
    ITracking Tracking, IKalnLogger Logger);

/// <summary>Time and chance.</summary>
public sealed record PlayerTime(ITimeSource Source, ITimeScheduler Scheduler, IRandomGenerator Random);

/// <summary>What a player plays on.</summary>
/// <param name="Messages">None on a device that gets no messages.</param>
/// <param name="IsDevBuild">For developers only.</param>
/// <param name="HasAds">The build has rewarded videos.</param>
/// <param name="ChecksServer">The log tells where a server has worked out something else than the game.</param>
public sealed record PlayerDevice(
    IDeviceData Data, IFeatureUnlockerSettings Unlocks, IDebugSettings Debug, IExperimentSettings Experiments, ICampaignProgressionSettings Campaigns,
    PushMessagingTokenData? Messages, bool IsDevBuild, bool HasAds, bool ChecksServer);

/// <summary>
/// Everything that works on the saved state of the player. Each feature is a property in a part of this class beside its own code, which says what
/// it is made of and what it wants to be told. Nobody may ask <see cref="FeatureUnlocker"/> anything before all have met.
/// </summary>
public sealed partial class UserProgression : FeatureHost, IPlayerFeatures, IGameConfigUpdatedEvents
{
    private readonly SavedPlayer _state;
    private readonly PlayerRules _rules;
    private readonly PlayerContacts _contacts;
    private readonly PlayerTime _time;
    private readonly PlayerDevice _device;
    private readonly MetaServices _services;
    private readonly QuestEventHandlerMultiProxy _questEventHandler = new();
    private readonly QuestChangeEvents _questEvents;

    public event Action? OnPostGameConfigUpdate;

    public UserProgression(SavedPlayer state, PlayerRules rules, PlayerContacts contacts, PlayerTime time, PlayerDevice device)
    {
        (_state, _rules, _contacts, _time, _device, Config) = (state, rules, contacts, time, device, rules.Game);
        _questEvents = new(contacts.Logger);
        _services = new(
            contacts.Logger, state.Save, contacts.Server, contacts.PlayerServer, time.Source, time.Scheduler, time.Random, _questEventHandler, _questEvents,
            contacts.Tracking, this, state.Data, contacts.Account);
        FeatureUnlockerProxy unlocker = FeatureUnlockerProxy.New();
        FeatureUnlocker = unlocker.Object;
        ViewsConfig = rules.CreateViews(FeatureUnlocker);

        MakeAll();
        unlocker.SetProxy(new FeatureUnlocker(
            Config, rules.Global, this, _services, rules.LastCampaignLevelInClient, device.Unlocks, Data.player, Data.unlocks, device.Campaigns, $"{Platform.DESKTOP}"));
        Tell(calls => calls.Meet);
        Tell(calls => calls.Start);
        Data.OnSyncedPlayerState += () => Tell(calls => calls.Synced);
    }

    private UserProgressionData Data => _state.Data;
    private GameConfigDto Config { get; set; }

    public ITimeSource TimeSource => _time.Source;

    /// <summary>How the shop is laid out.</summary>
    public IViewsConfig ViewsConfig { get; }

    public IFeatureUnlocker FeatureUnlocker { get; }

    /// <summary>Hands a newer configuration to everybody.</summary>
    public void UpdateConfig(GameConfigDto gameConfig)
    {
        Config = gameConfig;
        FeatureUnlocker.UpdateConfig(gameConfig);
        Tell(calls => calls.Config is { } take ? () => take(gameConfig) : null);
        Tell(calls => calls.AfterConfig);
        OnPostGameConfigUpdate?.Invoke();
    }

    public void UpdateGlobalConfig(GlobalConfigDto globalConfig)
    {
        Tell(calls => calls.GlobalConfig is { } take ? () => take(globalConfig) : null);
        FeatureUnlocker.UpdateGlobalConfig(globalConfig);
    }

    /// <summary>Begins anew as a new player.</summary>
    public void ResetUser()
    {
        Data.Reset();
        Tell(calls => calls.Reset);
        SetInitialValues(Data, Config);
        _state.Save.Save(UserProgressionSaveType.All);
    }

    /// <summary>Once a frame.</summary>
    public void Update() => Tell(calls => calls.Frame);
}
