using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Objects that replace parts of a player's game. Usually there are none.</summary>
/// <param name="Environment">The server; null if the game itself replaces it.</param>
/// <param name="Random">The random numbers for the player's rewards.</param>
/// <param name="Now">Returns the seconds since a fixed moment. It determines the pauses between attempts to reach a server.</param>
/// <param name="Content">Downloads newer content.</param>
/// <param name="Logger">The logger of the whole game, if it was needed before the player.</param>
public sealed record PlayerSetup(
    EnvironmentData? Environment = null, ITimeSource? Time = null, IRandomGenerator? Random = null, Func<double>? Now = null, ContentServices? Content = null, KalnLogger? Logger = null);

/// <summary>The player on this machine with his progress.</summary>
public sealed class LocalPlayer
{
    private const int LastCampaignLevelInClient = 15;

    private readonly KalnLogger _logger;
    private readonly WaitingLogUploads _uploads = new();
    private readonly GameServices _services;
    private readonly string? _folder;
    private readonly UserProgressionData _data;
    private readonly IUserProgressionSave _save = new MockUserProgressionSave();
    private readonly UserProgressionDataLoader? _loader;
    private readonly ITimeSource _timeSource;
    private readonly IRandomGenerator _random;
    private readonly TimeScheduler _timeScheduler;
    private readonly INewsfeedManager _news;
    private readonly IAdsManager _ads;
    private readonly FirebaseMessagingManager? _messages;
    private GameConfigDto _config;
    private GlobalConfigDto _global;
    private ContentBattles _battles;
    private UserProgression? _progression;
    private string _userId = "";
    private DateTime _lastUpdate = DateTime.MaxValue;

    /// <param name="folder">The folder for the player's state; null to save nothing.</param>
    /// <exception cref="FolderInUseException">Another game keeps its player there.</exception>
    public LocalPlayer(GameContent content, string? folder, PlayerSetup? setup = null)
    {
        var environment = setup?.Environment ?? EnvironmentData.Local;
        _logger = setup?.Logger ?? new();
        Settings = setup?.Content?.Settings ?? Settings.OfThisBuild();
        Settings.Environment = environment;
        folder = GetFolder(folder, environment);
        (_config, _global, _battles, _folder) = (content.Config, content.Global, new(content), folder);
        (_timeSource, _random) = (setup?.Time ?? new TimeSource(), setup?.Random ?? new LoggedRandomGenerator(_logger));
        _timeScheduler = new(_timeSource);
        if (folder is null)
        {
            _data = new();
            _data.Reset();
            UserProgression.SetInitialValues(_data, _config);
        }
        else
        {
            FolderLock.Take(SaveLoad.fullFilenameResolver.GetFullFilename(folder));
            if (UserProgressionDataLoader.TryFinishSaving(folder)) new KeptPlayers(folder).TakeChosen();
            UserProgressionDataLoader loader = _loader = new(environment.EnvironmentName, _logger, _uploads, () => DiskWriteFailed?.Invoke(), folder);
            (_data, var isNew) = loader.LoadOrCreate();
            loader.InitModel(_data, isNew, _config);
            // The badges are calculated again after each change.
            _save = new UserProgressionSave(_data, loader, () => _progression?.ImprovementCalculator.Invalidate());
        }
        if (environment.IsOnThisMachine) BeBelieved();
        LoadingTimeLogger.BeginLoad("GameServices");
        _services = new(environment, folder, content, _data, _save, _timeSource, _logger, setup?.Now, setup?.Content);
        if (_loader is not null) _loader.Others = _services;
        LoadingTimeLogger.EndLoad("GameServices");
        if (setup?.Content?.HasLeftRules == true) ClearDynamicData();
        ForgetEarlyEvents();
        _logger.SetClientApi(_services.clientApi);
        _logger.SetConnectionService(_services.connectionService);
        if (_services.logAutoUploadManager?.shouldUploadLogs == true) _logger.AddLogUploadManager(_services.logUploadManager);
        _uploads.Follow(_services.logUploadManager);
        // Newer news come only from a content host. Without one the built-in news are shown.
        _news = environment.IsOnThisMachine || setup?.Content is not { HasHosts: true } ? new LocalNews(content.Server.news, _timeSource) : setup.Content.News;
        _news.OnNewsfeedUpdated += () =>
        {
            _progression?.ImprovementCalculator.Invalidate();
            GlobalEvents.GameStateUpdatedOncePerFrame([UserProgressionSaveType.All]);
        };
        LoadingTimeLogger.BeginLoad("AdsManager");
        _ads = AdsManager.Create(BuildSettings.Current, OutsideServices.Current, Tracking, MemoryGameConfigToggles.delayAdsInit);
        LoadingTimeLogger.EndLoad("AdsManager");
        LoadingTimeLogger.BeginLoad("InitUserId");
        _services.clientSaveData.onUserDataSaved += UpdateUserId;
        _services.onConnectCompleted += error =>
        {
            if (error is not null || environment.IsOnThisMachine || !_services.IsBelieved) return;
            BeBelieved();
            _progression?.LiveEventsProgression.FetchAllLiveEvents();
        };
        UpdateUserId(_services.GetUserId());
        LoadingTimeLogger.EndLoad("InitUserId");
        if (folder is null || OutsideServices.Current.Messages is not { } messages) return;
        _messages = new(messages, new PrivateFileStore(Path.Combine(folder, "messages.json")), Tracking);
        _messages.Init();
        _services.clientApi.onUserSwitched += _messages.OnAccountSwitch;
    }

    /// <summary>Each server has its own folder, so the local game stays as it was.</summary>
    private static string? GetFolder(string? folder, EnvironmentData environment) =>
        folder is null || environment.IsOnThisMachine ? folder : Path.Combine(folder, "servers", environment.EnvironmentName);

    /// <summary>Whether a player with progress on this machine has never played on the server.</summary>
    public static bool BeginsAnewOn(EnvironmentData environment, string folder) =>
        !environment.IsOnThisMachine && SaveLoad.Exists(Path.Combine(folder, $"user_progression_{UserProgressionDataLoader.LOCAL_ENVIRONMENT}.json")) && SaveLoad.List(GetFolder(folder, environment)!).Count == 0;

    /// <summary>Removes live events that came too early, because the clock was wrong and has been set back. This also happens while the game is running.</summary>
    private void ForgetEarlyEvents()
    {
        var now = _timeSource.GetServerTimeUtcAsDateTime();
        if (now < _lastUpdate && _services.localBackend is { } backend) _data.liveEvents.ForgetLiveEvents(backend.CameTooEarly);
        _lastUpdate = now;
    }

    /// <summary>Keeps data that the server would send otherwise, such as rewards for many summons and the energy.</summary>
    private void BeBelieved()
    {
        _data.loot.JoinSummoningProgress(_config.loot);
        foreach (var pool in (AbstractStaminaProgressionData?[])[_data.energy, _data.waves.BattleTokens, _data.pvp.BattleTokens, _data.treasureBeach.BattleTokens, _data.guildBoss.battleTokens,
            _data.guildBoss.bombTokens])
            pool?.RenewAllowance();
    }

    /// <summary>Passes on the player's ID, even without a connection.</summary>
    private void UpdateUserId(string userId)
    {
        if (userId.Length == 0 || userId == _userId) return;
        _userId = userId;
        CrashManager.SetUserId(userId);
        Tracking.SetUserId(userId);
        // The service for videos starts when it gets the player's ID.
        _ads.EnableDebugOutput(Settings.IsFeatureToggleEnabled(FeatureToggle.PrintAdDebugLog));
        _ads.InitUserId(userId);
    }

    /// <summary>Removes data that the server has calculated with the old rules and will send again. A server that relies on the game has no messages for the inbox, so these are kept.</summary>
    internal void ClearDynamicData()
    {
        if (_services.IsBelieved) return;
        _data.ClearDynamicData();
        _save.Save(UserProgressionSaveType.All);
    }

    /// <summary>Continues with new rules.</summary>
    public void TakeContent(GameContent content)
    {
        (_config, _global, _battles) = (content.Config, content.Global, new(content));
        _services.TakeContent(content);
        (_news as LocalNews)?.Take(content.Server.news);
        _progression?.UpdateConfig(_config);
        _progression?.UpdateGlobalConfig(_global);
        _progression?.ImprovementCalculator.Invalidate();
    }

    /// <inheritdoc cref="UserProgressionDataLoader.Recovery"/>
    public SavedStateRecovery? Recovery => _loader?.Recovery;

    /// <summary>Whether saving fails at the moment, so that recent progress may be lost.</summary>
    public bool IsSavingFailing => _loader?.SaveProblem != null;

    /// <inheritdoc cref="UserProgressionDataLoader.IsDiskFull"/>
    public bool IsDiskFull => _loader?.IsDiskFull == true;

    /// <summary>The saved state, which may be older than the present one.</summary>
    internal string ReadSavedState() => _loader?.LoadUserProgressionDataFileContent() ?? "{}";
    internal event Action? DiskWriteFailed;

    /// <summary>Reports the player's actions. A collecting service subscribes to it; without a server there is none.</summary>
    internal static TrackingProxy Tracking { get; } = new();

    /// <summary>The logger for everything in this player's game.</summary>
    internal KalnLogger Logger => _logger;

    /// <summary>The services of the server, or of the part of the game that replaces it.</summary>
    public GameServices Services => _services;

    public IUserProgressionSave Save => _save;

    /// <summary>The folder, relative to the data folder; null if nothing is saved.</summary>
    internal string? Folder => _folder;
    internal IAdsManager Ads => _ads;

    /// <summary>The player's data, for tools that prepare a state which would take weeks to reach.</summary>
    public UserProgressionData Data => _data;

    /// <summary>The settings, which belong to this device.</summary>
    public Settings Settings { get; }

    /// <summary>The player's progress, which works on his data.</summary>
    public UserProgression Progression => _progression ??= CreateProgression();

    /// <summary>Has to be called once a frame. It writes all changes, even after an error.</summary>
    public void Update()
    {
        if (_folder is not null) FolderLock.Renew(SaveLoad.fullFilenameResolver.GetFullFilename(_folder));
        ForgetEarlyEvents();
        try
        {
            _progression?.Update();
            _services.Update();
        }
        finally
        {
            KeepPending();
        }
        _timeScheduler.Update();
        _ads.Update();
        _messages?.Update();
    }

    /// <summary>The number of the first battle that was never won, or of the last one. It is counted from 1 through all campaigns.</summary>
    public int NextBattle
    {
        get
        {
            var battles = Battles.ToList();
            var next = battles.FindIndex(battle => _data.campaigns.GetOrAdd(battle.Type, battle.Campaign) is var campaign
                && !(campaign.HasLevel(battle.Index) && campaign.GetLevel(battle.Index).GetWins() > 0));
            return next < 0 ? battles.Count : next + 1;
        }
    }

    /// <summary>The number of battles in all campaigns.</summary>
    public int BattleCount => Battles.Count();

    private IEnumerable<(CampaignType Type, CampaignBattlesConfig Campaign, int Index)> Battles =>
        _config.battles.campaigns.InOrder.SelectMany(it => it.Campaign.battles.Select((_, i) => (it.Type, it.Campaign, i)));

    /// <returns>0 if there is no such battle.</returns>
    public int GetNumber(CampaignType type, string campaignId, int index) => Battles.ToList().FindIndex(battle => (battle.Type, battle.Campaign.id, battle.Index) == (type, campaignId, index)) + 1;

    /// <summary>Returns a battle by its number, which is counted from 1 through all campaigns.</summary>
    public (CampaignType Type, CampaignBattlesConfig Campaign, int Index) GetBattle(int number) => Battles.ElementAt(number - 1);

    public CampaignBattlesConfig GetCampaign(CampaignType type, string campaignId) => _config.battles.campaigns[type].Find(campaign => campaign.id == campaignId)!;

    /// <summary>The heroes of the last battle with the same number of places.</summary>
    public IReadOnlyList<string> GetLineup(int number) => Progression.UnitProgression.GetBattleLineup(LineupKey(number));

    /// <summary>Reports a battle and saves the result at once, so that the player needn't win it twice.</summary>
    /// <param name="stars">0 after a defeat.</param>
    /// <param name="hasLightningVictory">Whether it was a lightning victory.</param>
    /// <param name="xp">The experience of each hero who has fought.</param>
    /// <param name="statistics">The events of the battle, for quests.</param>
    /// <returns>The rewards of the battle.</returns>
    public LootResult EndBattle(int number, int stars, bool hasLightningVictory, Dictionary<string, int> xp, IBattleStatisticQuery statistics, bool hasGivenUp = false)
    {
        var (type, config, index) = Battles.ElementAt(number - 1);
        var opened = _data.campaigns.GetOrAdd(type, config);
        while (!opened.HasLevel(index)) opened.AddLevelAndMarkAsUnreached(config.battles[opened.GetNextLocationIndex()].maxAttempts != null);
        opened.MarkLastLevelAsReached();
        _data.campaigns.lastPlayedCampaignId[type] = config.id;

        var campaign = Progression.campaignProgressions.GetCampaign(type, config.id)!;
        // Fields that only the server needs stay empty.
        BattleEnd end = new(new(), statistics, [], [], xp);
        var loot = stars > 0
            ? campaign.CompleteLocation(end, index, stars, hasLightningVictory, 0, 0)
            : campaign.FailLocation(end, index, hasGivenUp);
        campaign.MarkAllPendingLocationsAsReached();
        if (xp.Count > 0) Progression.UnitProgression.SetBattleLineupLocally(LineupKey(number), [.. xp.Keys]);
        Keep();
        return loot;
    }

    /// <summary>Saves all changes at once.</summary>
    public void Keep() => _save.SaveImmediately(UserProgressionSaveType.All);

    /// <summary>Saves changes that are still waiting, because there may be no next frame.</summary>
    internal void KeepPending() => _save.Update();

    private string LineupKey(int number) => $"{Battles.ElementAt(number - 1).Campaign.id}_{_battles.Campaign[number - 1].spawnpoints}";

    private UserProgression CreateProgression()
    {
        UserProgression progression;
        try
        {
            LoadingTimeLogger.BeginLoad("UserProgression");
            progression = NewProgression();
            LoadingTimeLogger.EndLoad("UserProgression");
        }
        catch (Exception e)
        {
            // The code that has started the game tells the player. This log is for developers.
            var problem = $"Globals create UserProgression error: {e}";
            _logger.Log(problem, LogLevel.Error);
            _uploads.UploadClientLogs(problem, extraLogFilePaths: _loader is null ? null : [_loader.FullUserProgressionFilePath()]);
            _uploads.UploadUserProgression();
            _services.SendLogs();
            throw;
        }
        _services.Init(progression);
        _services.GetDebugText = new DebugData(_services, progression, _data, Settings, new()).GetDebugString;
        _services.Settle();
        FetchFirstState(progression);
        progression.UnitProgression.OnNewUnitsAdded += progression.whereToFindUtil.BuildRewardLocationCache;
        return progression;
    }

    /// <summary>Deletes the player's data. The server has to be told, and <see cref="FetchFirstState()"/> has to be called afterwards.</summary>
    internal void Forget()
    {
        Progression.ResetUser();
        if (_services.IsBelieved) _data.loot.JoinSummoningProgress(_config.loot);
    }

    /// <summary>Gets the first state. It has to be called as soon as the server knows the player, also after a change of the account.</summary>
    internal void FetchFirstState() => FetchFirstState(Progression);

    private void FetchFirstState(UserProgression progression)
    {
        progression.playerProgression.SetDefaultPlayerNameIfNeeded();
        progression.productsProgression.FetchMerchantProductsIfNeeded();
        progression.questProgression.DoInitialFetchOfState(checkForQuestUnlock: false);
        // Other servers send the events with the player's state.
        if (_services.IsBelieved) progression.LiveEventsProgression.FetchAllLiveEvents();
        _services.Settle();
    }

    private UserProgression NewProgression() => NewProgression(
        new(_data, _save, _folder is null ? new NoHashedFiles() : new HashedProgressionSaveLoad(_folder)), _services.gameEventService, _services.playerEventService, _services.ChannelManager, _timeScheduler);

    /// <summary>Creates the progress of another player with the same rules. It can only be read: it would cancel battles that are running on his device, so it reports nothing.</summary>
    internal UserProgression Show(UserProgressionData other) => NewProgression(
        new(other, new MockUserProgressionSave(), new NoHashedFiles()), Placeholder.Of<IGameEventService>(), Placeholder.Of<IPlayerEventService>(), new ChannelManager(), new TimeScheduler(_timeSource));

    private UserProgression NewProgression(SavedPlayer saved, IGameEventService server, IPlayerEventService playerServer, IChannelManager channels, TimeScheduler timeScheduler) => new(
        saved,
        new(_config, _global, unlocker => new ViewsConfig(unlocker), LastCampaignLevelInClient, new ActiveBuildSettings().GetBattleVersion(ignore: false)),
        new(server, playerServer, _services, channels, _news, _ads, Tracking, _logger),
        new(_timeSource, timeScheduler, _random),
        new(
            new DeviceLocale(), Settings, Settings, Settings, Settings, _messages?.Data,
            IsDevBuild: ActiveBuildSettings.Developers == DeveloperAccess.Everybody, HasAds: _ads is not EmptyAdsManager, ChecksServer: _services.ChecksServer));
}
