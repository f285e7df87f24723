using KalnCore;

namespace KalnMeta;

/// <summary>The saved state of a player, with the classes that write it.</summary>
/// <param name="Files">Saves files that must not be changed outside of the game.</param>
public sealed record SavedPlayer(UserProgressionData Data, IUserProgressionSave Save, IHashedProgressionSaveLoad Files);

/// <summary>The rules of the game.</summary>
/// <param name="CreateViews">Creates the layout of the shop.</param>
/// <param name="LastCampaignLevelInClient">The last battle of the first campaign that is part of the first download, counted from 0.</param>
/// <param name="BattleVersion">The version of the battle's rules. Only recordings of the same version can be played.</param>
public sealed record PlayerRules(
    GameConfigDto Game, GlobalConfigDto Global, Func<IFeatureUnlocker, IViewsConfig> CreateViews, int LastCampaignLevelInClient, string BattleVersion);

/// <summary>The services that answer the player's requests, and those that are told about events.</summary>
public sealed record PlayerContacts(
    IGameEventService Server, IPlayerEventService PlayerServer, IGameServices Account, IChannelManager Channels, INewsfeedManager News, IAdsManager Ads,
    ITracking Tracking, IKalnLogger Logger);

/// <summary>The sources of time and random numbers.</summary>
public sealed record PlayerTime(ITimeSource Source, ITimeScheduler Scheduler, IRandomGenerator Random);

/// <summary>The player's device.</summary>
/// <param name="Messages">The messages of the system; null if the device has none.</param>
/// <param name="IsDevBuild">Whether it is a build for developers.</param>
/// <param name="HasAds">Whether the build has rewarded videos.</param>
/// <param name="ChecksServer">Whether differences between the server's results and the game's are logged.</param>
public sealed record PlayerDevice(
    IDeviceData Data, IFeatureUnlockerSettings Unlocks, IDebugSettings Debug, IExperimentSettings Experiments, ICampaignProgressionSettings Campaigns,
    PushMessagingTokenData? Messages, bool IsDevBuild, bool HasAds, bool ChecksServer);

/// <summary>
/// All parts of the game that work on the player's saved state. Each feature is a property in a part of this class beside its own code, which says how it is created and which calls it gets. <see cref="FeatureUnlocker"/> must not be used before all features have been connected.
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

    /// <summary>The layout of the shop.</summary>
    public IViewsConfig ViewsConfig { get; }

    public IFeatureUnlocker FeatureUnlocker { get; }

    /// <summary>Gives all features a newer configuration.</summary>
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

    /// <summary>Starts again as a new player.</summary>
    public void ResetUser()
    {
        Data.Reset();
        Tell(calls => calls.Reset);
        SetInitialValues(Data, Config);
        _state.Save.Save(UserProgressionSaveType.All);
    }

    /// <summary>Has to be called once a frame.</summary>
    public void Update() => Tell(calls => calls.Frame);
}
