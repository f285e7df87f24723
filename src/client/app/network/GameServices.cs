using System.Diagnostics;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The services of a server, which may be on this machine or elsewhere. This is the only place where the parts of the connection are created and combined.</summary>
public sealed class GameServices : IGameServices, IKeptWithState
{
    private const int StepsOfStart = 200;
    private const string AppId = "brem", ApiVersion = "0.1";
    private static readonly TimeSpan _longestFarewell = TimeSpan.FromSeconds(10), _pause = TimeSpan.FromMilliseconds(10);

    private readonly GameStateSynchronizer _synchronizer;
    private readonly GameEventSender _sender;
    private readonly ChannelManager _channels;
    private readonly EnvironmentData _environment;
    private readonly GameConfigData _gameConfig;
    private readonly Func<double> _now;
    private ServerContentDto _calendar;
    private IFeatureUnlocker? _featureUnlocker;
    private ContentVersions _builtIn;

    public readonly IGameEventService gameEventService;
    public readonly IPlayerEventService playerEventService;
    public readonly IAccountEventService accountEventService;
    public readonly IGameEventTools gameEventTools;
    public readonly ClientAPI clientApi;
    public readonly ConnectionService connectionService;
    public readonly IClientSaveData clientSaveData;
    public readonly KalnServiceEndpointData endpoints;
    public readonly WebSender webSender;

    private readonly List<WebsocketController> _lines = [];

    /// <summary>The part of the game that replaces a server; null if there is one.</summary>
    public readonly LocalBackend? localBackend;

    /// <summary>Whether the answering side relies on this game's results, so that the player's data comes from nowhere else.</summary>
    public bool IsBelieved => localBackend is not null || clientApi.TellsProgress;

    // Identities that can be linked to the account

    public readonly GooglePlayService googlePlayService;
    public readonly GameCenterService gameCenterService;
    public readonly TransferCodeConnectService transferCodeConnectService;

    /// <summary>Null if this login isn't set up.</summary>
    public readonly VellIdService? vellIdService;

    public CognitoAuthenticationService? cognitoAuthenticationService => vellIdService?.Login;

    public readonly TrackingService trackingService;
    public readonly CommonTrackingEventsService commonTrackingEventsService;
    public readonly GameTrackingServices gameTrackingServices;
    public readonly DeviceIdentifierTracker deviceIdentifierTracker;

    /// <summary>Null without a server for logs.</summary>
    public readonly LogUploadService? logUploadService;
    public readonly ILogUploadManager logUploadManager;

    /// <inheritdoc cref="logUploadService"/>
    public readonly LogAutoUploadManager? logAutoUploadManager;

    /// <inheritdoc cref="logUploadService"/>
    public readonly CrashLogManager? crashLogManager;

    /// <summary>Returns a text that is sent with each log.</summary>
    internal Func<string> GetDebugText { get; set; } = static () => "";

    public IChannelManager ChannelManager => _channels;
    public IConnectionService ConnectionService => connectionService;

    /// <summary>Whether different results of the server are logged. Without a server the player's progress would be compared with itself.</summary>
    internal bool ChecksServer => !_environment.IsOnThisMachine && BuildSettings.Current.discrepancyValidation;

    /// <summary>The number of different results since the last reset.</summary>
    public int SyncErrors { get; internal set; }

    /// <summary>Finds the next live event of a kind. A server that doesn't rely on this game has a calendar of its own, which is unknown here.</summary>
    internal LiveEventDates? FindNextLiveEvent(LiveEventModuleType type, DateTime now) => IsBelieved ? LiveEventDates.FindNext(_calendar, type, now) : null;

    /// <summary>Raised for each error.</summary>
    public event Action<Error>? onErrorReceived;
    public event ConnectCompleted? onConnectCompleted;

    /// <param name="folder">The folder, relative to the data folder; null to save nothing.</param>
    /// <param name="now">Returns the seconds since a fixed moment.</param>
    /// <param name="contentServices">Null if all content came with the game.</param>
    public GameServices(
        EnvironmentData environment, string? folder, GameContent content, UserProgressionData data, IUserProgressionSave save, ITimeSource time, IKalnLogger logger,
        Func<double>? now = null, ContentServices? contentServices = null)
    {
        (_environment, _now) = (environment, now ?? (static () => System.Environment.TickCount64 / 1000.0));
        (_gameConfig, _calendar) = (new(logger, content.Config), content.Server);
        SetBatchSizes(content);
        if (environment.IsOnThisMachine) localBackend = new(folder, content, data, time);
        webSender = new(localBackend);
        endpoints = new(environment);
        clientSaveData = new ClientSaveData(environment, folder);
        LoadingTimeLogger.BeginLoad("GameStateSynchronizer");
        _synchronizer = new(data, save, _gameConfig, logger, ChecksServer);
        DiscrepancyValidatorUtils.InitLogger(logger);
        LoadingTimeLogger.EndLoad("GameStateSynchronizer");
        LoadingTimeLogger.BeginLoad("EventSenders");
        PlayerEventSender playerEvents = new(webSender, endpoints, clientSaveData);
        ActiveBuildSettings build = new();
        DeviceData device = new(
            build.VersionWithVersionCode, appId: AppId, apiVersion: ApiVersion, bundleId: typeof(GameServices).Assembly.GetName().Name, environmentId: environment.EnvironmentName,
            buildBranchInfo: build.origin.Branch);
        (_synchronizer.ContentUpdates, Content, _builtIn) = (contentServices?.Updates, contentServices, content.Versions);
        clientApi = new(
            environment, endpoints, webSender, playerEvents, clientSaveData, new(_synchronizer, contentServices?.News),
            // Events without an effect on the local replacement of the server needn't be kept after a restart.
            new(environment, folder, sent => localBackend?.DependsOn(sent) != false), device,
            new(build.VersionWithVersionCode, ContentVersions.GameConfig, ContentVersions.MultiConfig, ContentVersions.BuiltInMultiConfig), _now)
        { GetProgress = () => SavedDataJson.Serialize(data) };
        if (Content is not null) TellOverrides(Content);
        connectionService = new(clientApi);
        PlayerTemplateService.Init(webSender, endpoints, clientApi);
        _sender = new(clientApi, connectionService);
        gameEventService = GameEvents.Create<IGameEventService>(_sender);
        gameEventTools = GameEvents.Create<IGameEventTools>(_sender);
        PlayerEventSink others = new(clientApi, playerEvents);
        (playerEventService, accountEventService) = (GameEvents.Create<IPlayerEventService>(others), GameEvents.Create<IAccountEventService>(others));
        LoadingTimeLogger.EndLoad("EventSenders");
        var isTracked = HasAccounts && BuildSettings.Current.IsTrackingEnabled();
        trackingService = new(clientApi, webSender, endpoints, clientSaveData, device, new(isTracked ? folder : null), isTracked);
        commonTrackingEventsService = new(trackingService, device);
        LoadingTimeLogger.BeginLoad("LogUploadManager");
        logUploadService = HasAccounts ? new(webSender, endpoints, clientApi, folder, () => GetDebugText()) : null;
        logUploadManager = new NoLogUploads();
        if (logUploadService is not null)
        {
            logUploadManager = new LogUploadManager(logUploadService, logger, () => SavedDataJson.Serialize(data));
            crashLogManager = new(logUploadService);
            crashLogManager.SetTrackingService(LocalPlayer.Tracking);
            LogAutoUploadManager uploads = logAutoUploadManager = new(logUploadService, logUploadManager, crashLogManager, BuildSettings.Current.autoUploadLogs);
            _synchronizer.onSyncWarning += warning =>
            {
                SyncErrors++;
                QMLogger.LogWarning(warning);
                uploads.UploadClientLogs("SYNC_WARNING");
            };
            clientApi.onSyncWarningReceived += (eventId, error, type, _, skip) =>
            {
                if (!skip) uploads.UploadClientLogs($"{type}:{error.errorCode}", eventId);
            };
            clientApi.onForceLogUploadReceived += () =>
            {
                logUploadManager.UploadClientLogs("ON_SERVER_DEMAND_UPLOAD");
                logUploadManager.UploadUserProgression();
            };
        }
        LoadingTimeLogger.EndLoad("LogUploadManager");
        deviceIdentifierTracker = new(gameEventService);
        gameTrackingServices = new(LocalPlayer.Tracking, trackingService, commonTrackingEventsService);
        AccountServices account = new(gameTrackingServices.socialTracker, LocalPlayer.Tracking, accountEventService, clientSaveData, clientApi, _synchronizer, device);
        LoadingTimeLogger.BeginLoad("GPGS");
        (googlePlayService, gameCenterService, transferCodeConnectService) = (new(account, OutsideServices.Current.Games), new(account, isAvailable: false), new(account));
        LoadingTimeLogger.EndLoad("GPGS");
        vellIdService = HasAccounts ? VellIdService.CreateIfSetUp(account, BuildSettings.Current, webSender, endpoints, folder) : null;
        _channels = new();
        var pushed = CreateLine(() => endpoints.Channels, isForMatches: false);
        var hasChannels = false;
        clientApi.onConnectCompleted += error =>
        {
            onConnectCompleted?.Invoke(error);
            if (error is not null) onErrorReceived?.Invoke(error);
            else if (hasChannels) _channels.Reconnect();
            else
            {
                hasChannels = true;
                _channels.Init(pushed, () => (GetUserId(), playerEvents.SessionId));
            }
        };
        clientApi.onGameEventError += error => onErrorReceived?.Invoke(error);
        playerEvents.onFailed += error => onErrorReceived?.Invoke(error);
        clientApi.onSyncWarningReceived += (eventId, error, type, time, _) => LocalPlayer.Tracking.TrackError(ErrorType.SYNC_ERROR, error.errorCode, type, eventId, time);
    }

    public EnvironmentData Environment => _environment;

    /// <summary>Null if all content came with the game.</summary>
    public ContentServices? Content { get; }

    /// <summary>Raised when the server's state of the player differs from the game's, with a text for developers.</summary>
    public event Action<string>? onSyncWarning { add => _synchronizer.onSyncWarning += value; remove => _synchronizer.onSyncWarning -= value; }

    /// <summary>The versions of the present rules.</summary>
    public ContentVersions ContentVersions => Content?.Versions ?? _builtIn;

    /// <summary>Uses new content. The server is told, and the data that it has calculated with the old rules is requested again.</summary>
    internal void TakeContent(GameContent content)
    {
        _gameConfig.Take(content.Config);
        _calendar = content.Server;
        SetBatchSizes(content);
        localBackend?.TakeContent(content);
        _builtIn = content.Versions;
        clientApi.SetGameConfigHash(ContentVersions.GameConfig);
        clientApi.SetMultiConfigHash(ContentVersions.MultiConfig);
        clientApi.SetBuiltInMultiConfigHash(ContentVersions.BuiltInMultiConfig);
        if (Content is null) return;
        TellOverrides(Content);
        clientApi.SyncGameStateFromServer();
    }

    /// <param name="url">Returns the address. It is called for each connection.</param>
    private WebsocketController CreateLine(Func<string> url, bool isForMatches)
    {
        WebsocketController line = new(url, connectsOnFirstMessage: false, () => _featureUnlocker, (address, headers) => ServerTransport.For(address, localBackend).OpenSocket(address, headers)) { IsForMatches = isForMatches };
        _lines.Add(line);
        return line;
    }

    /// <summary>Closes all connections at the end of the game.</summary>
    internal void HangUp() => _lines.ForEach(static line => line.HangUp());

    /// <summary>Creates the connection for live matches.</summary>
    /// <returns>Null without a server. Then the game itself finds opponents.</returns>
    public ISynchronousNetwork? CreateMatchNetwork(IKalnLogger? logger, ITimeSource time)
    {
        if (localBackend is not null) return null;
        var constant = BuildSettings.Current.syncPvpIntegrityConstant;
        // Without this constant the match service would silently ignore all messages.
        if (string.IsNullOrEmpty(constant))
            QMLogger.LogWarning($"There are no live matches: {nameof(BuildSettings.syncPvpIntegrityConstant)} is missing in the settings of this build", CommonLogCategory.Network);
        var user = clientSaveData.GetUserData();
        if (user.matchSecret is null)
        {
            user.matchSecret = SynchronousNetwork.DrawSecret();
            clientSaveData.Save();
        }
        LogSecrets.Add(user.matchSecret);
        SynchronousNetwork network = new(logger!, constant ?? "") { RemembersEnds = true, Secret = user.matchSecret };
        network.Init(CreateLine(() => string.IsNullOrEmpty(constant) ? ServerTransport.OfflineScheme + "://" : endpoints.SyncPvpService, isForMatches: true), time);
        return network;
    }

    private void TellOverrides(ContentServices content)
    {
        clientApi.SetCheatOverrideGameConfig(content.IsGameConfigOverridden);
        clientApi.SetCheatOverrideMultiConfig(content.IsMultiConfigOverridden);
    }

    private static void SetBatchSizes(GameContent content)
    {
        if (content.Config.globalValues.gameEventBatchSizes is { Count: > 0 } sizes) BatchSizeAtRetry.normalBatchSize = sizes;
    }

    /// <summary>Whether there are accounts. They aren't needed without a server.</summary>
    public bool HasAccounts => localBackend == null;

    ISignInService? IGameServices.GooglePlayService => googlePlayService;
    ISignInService? IGameServices.GameCenterService => gameCenterService;
    ISignInService? IGameServices.VellIdService => vellIdService;

    /// <summary>Sets the services up. It has to be called when the player's progress was created.</summary>
    public void Init(UserProgression player)
    {
        if (localBackend != null) localBackend.Player = player;
        (_sender.rewardsProvider, _synchronizer.serverActivityInterestee, _featureUnlocker) = (player.LootProgression, player.staminaProgression, player.FeatureUnlocker);
        clientApi.TakeLateAnswer = (sent, answer) =>
        {
            // Other servers send the player's points with his state.
            if (sent.type is "COMPLETE_SYNC_PVP_LOCATION" or "FAIL_SYNC_PVP_LOCATION")
                player.SyncPvpProgression.HearLateAnswer((string?)sent.data?["matchId"], IsBelieved ? answer?.ToObject<FinishLocationLeaderboardUpdatesResponseDto>(ServerJson.Serializer) : null);
        };
    }

    public LoginUser GetLoginUser() => clientApi.GetLoginUser();
    public string GetUserId() => GetLoginUser().userId;
    public bool HasNoUser() => GetUserId().Length == 0;

    /// <summary>Whether the connection is switched off by a developer.</summary>
    public bool IsFakeOffline() => endpoints.IsFake;
    public void ToggleFakeOffline() => endpoints.IsFake = !endpoints.IsFake;
    public bool IsConnected() => clientApi.IsConnected();
    public SyncStatus GetSyncStatus() => clientApi.GetSyncStatus();
    public int GetGameEventQueueSize() => clientApi.GetGameEventQueueSize();
    public string GetGameConfigVersion() => clientApi.GetGameConfigHash();
    public string GetMultiConfigVersion() => clientApi.GetMultiConfigHash();
    public bool WillDoGetPlayer() => clientApi.WillDoGetPlayer();

    public void SyncGameState()
    {
        QMLogger.LogDebug("Invoking GameServices::SyncGameState");
        clientApi.SyncGameStateFromServer();
    }

    public void SkipNextDiscrepancyCheck() => _synchronizer.SetSkipNextDiscrepancyCheck();

    public void ResetUser()
    {
        QMLogger.LogDebug("Invoking GameServices::Debug_NewUser");
        clientApi.Debug_RegisterNewUser();
        vellIdService?.ClearUserSessionData();
        GameCenterService.ClearAchievements();
        SyncGameState();
    }

    public void PgConnect(string userName, string password) => clientApi.PgConnect(userName, password);
    public void PgRegisterUser(string userName, string password) => clientApi.PgRegisterUser(userName, password);
    public void FacebookConnect() => clientApi.FacebookConnect();
    public void Debug_TestTimeout() => clientApi.Debug_TestTimeout();
    public string? Debug_GetClientSecret() => clientApi.Debug_GetClientSecret();
    public void Debug_LoginExistingUser(string userId, string clientSecret) => clientApi.Debug_LoginExistingUser(userId, clientSecret);

    /// <summary>Has to be called once a frame.</summary>
    public void Update()
    {
        clientApi.Update();
        _channels.FixedUpdate();
        connectionService.Update();
        trackingService.Update(_now());
        logUploadService?.Update(_now());
        if (trackingService.IsEnabled) gameTrackingServices.performanceTracker.Update(_now());
        Content?.Update();
    }

    public bool HasUnkeptChanges => clientApi.HasUnkeptEvents || localBackend?.HasUnkeptChanges == true;

    /// <summary>Writes the player's actions that were not answered yet, and what the local replacement of the server has made of the others.</summary>
    public void Keep(bool always)
    {
        clientApi.KeepEvents(always);
        localBackend?.Keep(always);
    }

    /// <summary>Lets the local replacement of the server answer all requests at once, so that the first screen is complete. A real server isn't waited for.</summary>
    public void Settle()
    {
        if (!_environment.IsOnThisMachine) return;
        for (var i = 0; i < StepsOfStart && !IsSettled(); i++) Update();

        bool IsSettled() => clientApi.IsConnected() && clientApi.GetSyncStatus() != SyncStatus.Synchronizing && !webSender.IsBusy;
    }

    /// <summary>Sends logs if the game can't start, because nothing updates the services then. Logs that don't arrive soon are sent at the next successful start.</summary>
    internal void SendLogs()
    {
        for (var since = Stopwatch.GetTimestamp(); logUploadService is { Count: > 0 } && Stopwatch.GetElapsedTime(since) < _longestFarewell; Thread.Sleep(_pause))
        {
            Update();
            if (GetSyncStatus() == SyncStatus.ErrorReachingServer) break;
        }
        HangUp();
    }

    public void OnApplicationFocus(bool hasFocus)
    {
        clientApi.OnApplicationFocus(hasFocus);
        LocalPlayer.Tracking.OnApplicationFocus(hasFocus);
    }

    public void OnApplicationPause(bool pauseStatus)
    {
        LocalPlayer.Tracking.OnApplicationPause(pauseStatus);
        if (pauseStatus) trackingService.Keep();
    }

    public void OnApplicationQuit()
    {
        // Errors while the application is ending do no harm.
        if (logAutoUploadManager is { } uploads) uploads.shouldUploadLogs = false;
        LocalPlayer.Tracking.OnApplicationQuit();
        trackingService.Keep();
    }
}
