using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>What a player's game is given from outside; usually nothing.</summary>
/// <param name="Environment">The server. The game answers itself where there is none.</param>
/// <param name="Random">Rolls whatever the player gets.</param>
/// <param name="Now">Seconds since any moment; decides how long the game waits before it tries a server again.</param>
/// <param name="Content">Brings newer content.</param>
/// <param name="Logger">The one of the whole game, where somebody needed it before there was a player.</param>
public sealed record PlayerSetup(
    EnvironmentData? Environment = null, ITimeSource? Time = null, IRandomGenerator? Random = null, Func<double>? Now = null, ContentServices? Content = null, KalnLogger? Logger = null);

/// <summary>The one who plays on this machine, and how far the campaigns have been won.</summary>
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

    /// <param name="folder">Holds the player's state; without one nothing is kept.</param>
    /// <exception cref="FolderInUseException">Another game keeps its player there.</exception>
    public LocalPlayer(GameContent content, string? folder, PlayerSetup? setup = null)
    {
        var environment = setup?.Environment ?? EnvironmentData.Local;
        _logger = setup?.Logger ?? new();
        Settings = setup?.Content?.Settings ?? Settings.OfThisBuild();
        Settings.Environment = environment;
        // Whoever plays elsewhere finds the own game as it was.
        if (folder is not null && !environment.IsOnThisMachine) folder = Path.Combine(folder, "servers", environment.EnvironmentName);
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
            new KeptPlayers(folder).TakeChosen();
            UserProgressionDataLoader loader = _loader = new(environment.EnvironmentName, _logger, _uploads, () => DiskWriteFailed?.Invoke(), folder);
            (_data, var isNew) = loader.LoadOrCreate();
            loader.InitModel(_data, isNew, _config);
            // Badges keep their answers until something changes.
            _save = new UserProgressionSave(_data, loader, () => _progression?.ImprovementCalculator.Invalidate());
        }
        if (environment.IsOnThisMachine) BeBelieved();
        LoadingTimeLogger.BeginLoad("GameServices");
        _services = new(environment, folder, content, _data, _save, _timeSource, _logger, setup?.Now, setup?.Content);
        LoadingTimeLogger.EndLoad("GameServices");
        if (setup?.Content?.HasLeftRules == true) ClearDynamicData();
        ForgetEarlyEvents();
        _logger.SetClientApi(_services.clientApi);
        _logger.SetConnectionService(_services.connectionService);
        if (_services.logAutoUploadManager?.shouldUploadLogs == true) _logger.AddLogUploadManager(_services.logUploadManager);
        _uploads.Follow(_services.logUploadManager);
        // Newer ones come from there alone.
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

    /// <summary>Those of a clock that was ahead and has been set right, also while somebody plays.</summary>
    private void ForgetEarlyEvents()
    {
        var now = _timeSource.GetServerTimeUtcAsDateTime();
        if (now < _lastUpdate && _services.localBackend is { } backend) _data.liveEvents.ForgetLiveEvents(backend.CameTooEarly);
        _lastUpdate = now;
    }

    /// <summary>Other servers tell by themselves what many summons bring, and what energy is left.</summary>
    private void BeBelieved()
    {
        _data.loot.JoinSummoningProgress(_config.loot);
        foreach (var pool in (AbstractStaminaProgressionData?[])[_data.energy, _data.waves.BattleTokens, _data.pvp.BattleTokens, _data.treasureBeach.BattleTokens, _data.guildBoss.battleTokens,
            _data.guildBoss.bombTokens])
            pool?.RenewAllowance();
    }

    /// <summary>Tells who plays, also before there is a connection.</summary>
    private void UpdateUserId(string userId)
    {
        if (userId.Length == 0 || userId == _userId) return;
        _userId = userId;
        CrashManager.SetUserId(userId);
        Tracking.SetUserId(userId);
        // With the player's name it starts.
        _ads.EnableDebugOutput(Settings.IsFeatureToggleEnabled(FeatureToggle.PrintAdDebugLog));
        _ads.InitUserId(userId);
    }

    /// <summary>What a server has worked out by former rules; it sends them anew. One that believes the player has no letters, and nothing that is in them.</summary>
    internal void ClearDynamicData()
    {
        if (_services.IsBelieved) return;
        _data.ClearDynamicData();
        _save.Save(UserProgressionSaveType.All);
    }

    /// <summary>The player goes on by other rules.</summary>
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

    /// <summary>What was won lately may not last.</summary>
    public bool IsSavingFailing => _loader?.SaveProblem != null;

    /// <inheritdoc cref="UserProgressionDataLoader.IsDiskFull"/>
    public bool IsDiskFull => _loader?.IsDiskFull == true;

    /// <summary>Which may be older than what is played.</summary>
    internal string ReadSavedState() => _loader?.LoadUserProgressionDataFileContent() ?? "{}";
    internal event Action? DiskWriteFailed;

    /// <summary>Hears what players do. Whoever collects it subscribes here; without a server nobody does.</summary>
    internal static TrackingProxy Tracking { get; } = new();

    /// <summary>Everything that belongs to this player's game tells it what happens.</summary>
    internal KalnLogger Logger => _logger;

    /// <summary>The way to whoever answers in place of a server.</summary>
    public GameServices Services => _services;

    public IUserProgressionSave Save => _save;

    /// <summary>Relative to the data folder; none for a player of whom nothing is kept.</summary>
    internal string? Folder => _folder;
    internal IAdsManager Ads => _ads;

    /// <summary>For those who prepare a state that would take weeks to reach.</summary>
    public UserProgressionData Data => _data;

    /// <summary>What stays on this device.</summary>
    public Settings Settings { get; }

    /// <summary>What works on the player's state.</summary>
    public UserProgression Progression => _progression ??= CreateProgression();

    /// <summary>Once a frame. Writes what has changed, whatever goes wrong before.</summary>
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

    /// <summary>The first one that was never won, or the last; counts from 1 through all campaigns.</summary>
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

    /// <summary>In all campaigns together.</summary>
    public int BattleCount => Battles.Count();

    private IEnumerable<(CampaignType Type, CampaignBattlesConfig Campaign, int Index)> Battles =>
        _config.battles.campaigns.InOrder.SelectMany(it => it.Campaign.battles.Select((_, i) => (it.Type, it.Campaign, i)));

    /// <returns>0 where there is no such battle.</returns>
    public int GetNumber(CampaignType type, string campaignId, int index) => Battles.ToList().FindIndex(battle => (battle.Type, battle.Campaign.id, battle.Index) == (type, campaignId, index)) + 1;

    /// <summary>A battle by its number, which counts from 1 through all campaigns.</summary>
    public (CampaignType Type, CampaignBattlesConfig Campaign, int Index) GetBattle(int number) => Battles.ElementAt(number - 1);

    public CampaignBattlesConfig GetCampaign(CampaignType type, string campaignId) => _config.battles.campaigns[type].Find(campaign => campaign.id == campaignId)!;

    /// <summary>Heroes who fought in the last battle that had as many places.</summary>
    public IReadOnlyList<string> GetLineup(int number) => Progression.UnitProgression.GetBattleLineup(LineupKey(number));

    /// <summary>Is written at once: nobody wants to win a battle twice.</summary>
    /// <param name="stars">None after a defeat.</param>
    /// <param name="hasLightningVictory">It was won quickly.</param>
    /// <param name="xp">What each hero who fought gained.</param>
    /// <param name="statistics">What happened, for quests.</param>
    /// <returns>What the battle gave.</returns>
    public LootResult EndBattle(int number, int stars, bool hasLightningVictory, Dictionary<string, int> xp, IBattleStatisticQuery statistics, bool hasGivenUp = false)
    {
        var (type, config, index) = Battles.ElementAt(number - 1);
        var opened = _data.campaigns.GetOrAdd(type, config);
        while (!opened.HasLevel(index)) opened.AddLevelAndMarkAsUnreached(config.battles[opened.GetNextLocationIndex()].maxAttempts != null);
        opened.MarkLastLevelAsReached();
        _data.campaigns.lastPlayedCampaignId[type] = config.id;

        var campaign = Progression.campaignProgressions.GetCampaign(type, config.id)!;
        // What only the server asks for stays empty.
        BattleEnd end = new(new(), statistics, [], [], xp);
        var loot = stars > 0
            ? campaign.CompleteLocation(end, index, stars, hasLightningVictory, 0, 0)
            : campaign.FailLocation(end, index, hasGivenUp);
        campaign.MarkAllPendingLocationsAsReached();
        if (xp.Count > 0) Progression.UnitProgression.SetBattleLineupLocally(LineupKey(number), [.. xp.Keys]);
        Keep();
        return loot;
    }

    /// <summary>Writes what has changed at once.</summary>
    public void Keep()
    {
        // The game may end before the next frame: then the server still has to hear of what the player has done.
        _services.clientApi.KeepEvents();
        _save.SaveImmediately(UserProgressionSaveType.All);
    }

    /// <summary>The next frame may never come.</summary>
    internal void KeepPending()
    {
        // Before what the player has, so that nothing is given away for which nobody was asked.
        _services.clientApi.KeepEvents();
        _save.Update();
    }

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
            // The player is told by whoever started the game. This is for those who can mend it.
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

    /// <summary>Nothing of the player is left here. The server has to be told, and <see cref="FetchFirstState()"/> is to be called afterwards.</summary>
    internal void Forget()
    {
        Progression.ResetUser();
        if (_services.IsBelieved) _data.loot.JoinSummoningProgress(_config.loot);
    }

    /// <summary>To be called as soon as the server knows the player, also when that is somebody else than before.</summary>
    internal void FetchFirstState() => FetchFirstState(Progression);

    private void FetchFirstState(UserProgression progression)
    {
        progression.playerProgression.SetDefaultPlayerNameIfNeeded();
        progression.productsProgression.FetchMerchantProductsIfNeeded();
        progression.questProgression.DoInitialFetchOfState(checkForQuestUnlock: false);
        // Elsewhere they come with the player's state.
        if (_services.IsBelieved) progression.LiveEventsProgression.FetchAllLiveEvents();
        _services.Settle();
    }

    private UserProgression NewProgression() => NewProgression(
        new(_data, _save, _folder is null ? new NoHashedFiles() : new HashedProgressionSaveLoad(_folder)), _services.gameEventService, _services.playerEventService, _services.ChannelManager, _timeScheduler);

    /// <summary>What works on the state of somebody who plays elsewhere, by the same rules. To be asked only: it would give up battles that are being fought there, so nobody hears of it.</summary>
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
