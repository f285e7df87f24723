using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

public enum SyncStatus { Synchronizing = 0, Ok = 1, Error = 2, ErrorReachingServer = 3 }

/// <summary>Called with the result of a connection attempt. Without an error it was successful.</summary>
public delegate void ConnectCompleted(Error? error);

/// <param name="skipLogUpload">Whether the server needs no report about the error.</param>
public delegate void GameEventWarning(string eventId, Error error, string eventType, string eventTime, bool skipLogUpload);

/// <summary>The session of this run; empty without one. It allows others to play in the player's name.</summary>
public static class SessionHandler
{
    public static string SessionId { get; internal set; } = "";
}

/// <summary>The versions of the player's rules, which are sent with each event.</summary>
/// <param name="BuiltInMultiConfig">The version that this build contains, even if another one is in use.</param>
public sealed record ClientVersions(
    string Game, string? GameConfig = null, string? MultiConfig = null, string? BuiltInMultiConfig = null, bool OverridesGameConfig = false, bool OverridesMultiConfig = false);

/// <summary>The functions of the connection for the parts of the game that use the server.</summary>
public interface IClientAPI
{
    event Action<AppStartResponseDto?, Error?> onAppStartCompleted;
    event ConnectCompleted? onConnectCompleted;
    event GameEventWarning? onSyncWarningReceived;
    event Action? onForceLogUploadReceived;
    event Action<Error>? onGameEventError;

    void Update();
    void OnApplicationFocus(bool hasFocus);
    void SendGameEvent(GameEvent gameEvent, GameEventSettings settings, Action<JToken?, Error?>? callback);
    void ResetGameEventRetryTimer();
    void SyncGameStateFromServer();

    bool IsConnected();
    LoginUser GetLoginUser();
    SyncStatus GetSyncStatus();
    bool WasLastGameEventError();
    int GetGameEventQueueSize();
    bool WillDoGetPlayer();

    // The versions for the server
    string GetClientSdkVersion();
    string GetUniverseHash();
    string GetGameConfigHash();
    string GetMultiConfigHash();
    bool IsOverrideGameConfig();
    bool IsOverrideMultiConfig();
    bool UniverseMissingError();

    void PgRegisterUser(string name, string password);
    void PgConnect(string name, string password);
    void FacebookConnect();

    void Debug_RegisterNewUser();
    void Debug_LogOut();
    void Debug_LoginExistingUser(string userId, string clientSecret);
    string Debug_GetClientSecret();
    void Debug_TestTimeout();
    bool Debug_IsProcessingGameEvents();
    void Debug_SetProcessGameEvents(bool value);
    void Debug_ClearGameEventQueue();
    bool Debug_IsIgnoringFirstGameEventResponse();
    void Debug_SetIgnoringFirstGameEventResponse(bool value);
}

/// <summary>Manages the connection to the server: checks whether this version is accepted, creates the account, keeps a session, and sends the player's actions until they were answered.</summary>
/// <param name="now">Returns the seconds since a fixed moment, which never go back.</param>
public sealed class ClientAPI(
    EnvironmentData environment, KalnServiceEndpointData endpoints, WebSender webSender, PlayerEventSender playerEvents, IClientSaveData saveData, BatchResponseProcessor answers,
    GameEventQueue queue, DeviceData device, ClientVersions versions, Func<double>? now = null) : IClientAPI
{
    private const int AppStartTimeoutMs = 8000, BatchTimeoutMs = 15_000, MostFailuresOfEvent = 10;
    private const double SecondsBetweenBatches = 0.1, FirstPauseOfRegistrations = 10, LongestPauseOfRegistrations = 3600;
    private const string UniverseVersion = "universe_not_needed", NoSuchUser = "no_such_user", EventRejected = "event_rejected";
    private static readonly int[] _pauses = [1, 2, 5, 10, 30, 60];
    private static readonly string[] _finalStatuses = ["force_client_update", "force_client_update_other_device", "user_banned"];

    private enum Step { AppStart, AskingAppStart, Login, LoggingIn, Connected, Ended }

    private readonly Func<double> _now = now ?? (() => Environment.TickCount64 / 1000.0);
    private Step _step;
    private bool _isQueueLoaded, _isBatchOnItsWay, _wantsPlayer, _failedToReach, _processesEvents = true, _ignoresNextAnswer, _hasSwitchedUser;
    private int _loginFailures, _batchFailures;

    /// <summary>The number of the present account in this run, by which late answers for earlier ones are recognised.</summary>
    private int _account;
    private double _nextLogin, _nextBatch, _nextRegistration;

    /// <summary>The number of accounts in a row that the server didn't know, and whether the present account was ever used.</summary>
    private int _lostAccounts;
    private bool _isNewAccount, _hasAskedForFormer;
    private (AppStartResponseDto? Answer, Error? Error)? _appStart;
    private Action<AppStartResponseDto?, Error?>? _onAppStartCompleted;
    private ClientVersions _versions = versions;

    /// <summary>Raised once with the server's first message. Later subscribers are called at once, because they would miss a fast answer otherwise.</summary>
    public event Action<AppStartResponseDto?, Error?> onAppStartCompleted
    {
        add
        {
            if (_appStart is var (answer, error)) value(answer, error);
            else _onAppStartCompleted += value;
        }
        remove => _onAppStartCompleted -= value;
    }

    public event ConnectCompleted? onConnectCompleted;
    public event GameEventWarning? onSyncWarningReceived;
    public event Action? onForceLogUploadReceived;
    public event Action<Error>? onGameEventError;

    /// <summary>Raised when the server knows a lost account again.</summary>
    public event Action<UserData>? onFormerUserFound;

    /// <summary>Raised when data has to be deleted that belongs only to the previous account.</summary>
    public event Action? onUserSwitched;

    /// <summary>Whether each event is sent alone, so that developers can see its effects.</summary>
    public bool devSizedBatches { get; set; }

    private bool _wasLastEventError;

    /// <summary>Returns the player's progress for servers that store nothing.</summary>
    public Func<string>? GetProgress { private get; init; }

    /// <summary>Called with the answer to an event that no code is waiting for, such as one from before the last start. Null if it was refused.</summary>
    public Action<GameEvent, JToken?>? TakeLateAnswer { private get; set; }

    /// <summary>Whether the server relies on this game's results.</summary>
    public bool TellsProgress => saveData.GetUserData().tellsProgress;

    public bool IsConnected() => _step == Step.Connected;
    public bool WasLastGameEventError() => _wasLastEventError;
    public int GetGameEventQueueSize() => queue.Count;
    public bool WillDoGetPlayer() => _wantsPlayer;
    public LoginUser GetLoginUser() => new(saveData.GetUserData());
    public string GetGameConfigHash() => _versions.GameConfig ?? "";
    public string GetMultiConfigHash() => _versions.MultiConfig ?? "";
    public string GetUniverseHash() => UniverseVersion;
    public string GetClientSdkVersion() => "1";
    public bool IsOverrideGameConfig() => _versions.OverridesGameConfig;
    public bool IsOverrideMultiConfig() => _versions.OverridesMultiConfig;
    public bool UniverseMissingError() => false;
    public string? gameConfigVersion => _versions.GameConfig;
    public string? multiConfigVersion => _versions.MultiConfig;
    public void SetGameConfigHash(string? hash) => _versions = _versions with { GameConfig = hash };
    public void SetMultiConfigHash(string? hash) => _versions = _versions with { MultiConfig = hash };
    public void SetBuiltInMultiConfigHash(string? hash) => _versions = _versions with { BuiltInMultiConfig = hash };
    public void SetCheatOverrideGameConfig(bool value) => _versions = _versions with { OverridesGameConfig = value };
    public void SetCheatOverrideMultiConfig(bool value) => _versions = _versions with { OverridesMultiConfig = value };

    public SyncStatus GetSyncStatus() =>
        _failedToReach ? SyncStatus.ErrorReachingServer : queue.Count > 0 || _wantsPlayer ? SyncStatus.Synchronizing : _wasLastEventError ? SyncStatus.Error : SyncStatus.Ok;

    /// <summary>Has to be called once a step. It handles answers and sends waiting events.</summary>
    public void Update()
    {
        webSender.Update();
        playerEvents.Update(_now());
        if (playerEvents.LostSession is { } lost) RenewSession(lost);
        if (saveData.IsHeld)
        {
            _failedToReach = true;
            RefuseLate(queue.FindOnlineOnly(), TransportErrors.New(TransportErrors.Unreachable));
            return;
        }
        LoadQueue();
        if (_step == Step.AppStart) AskAppStart();
        else if (_step == Step.Login && _now() < _nextRegistration) RefuseLate(queue.FindOnlineOnly(), TransportErrors.New(TransportErrors.Unreachable));
        else if (_step == Step.Login && _now() >= _nextLogin) Login();
        else if (_step == Step.Connected && _processesEvents && !_hasSwitchedUser && !_isBatchOnItsWay && _now() >= _nextBatch) SendBatch();
        else if (_step == Step.Ended) RefuseLate(queue.FindOnlineOnly(), TransportErrors.New(TransportErrors.Unreachable));
    }

    public bool HasUnkeptEvents => !saveData.IsHeld && queue.HasChanged(saveData.GetUserData().userId);

    /// <summary>Saves the events that the server has not answered yet.</summary>
    /// <param name="always">Whether they are written even if nothing has changed.</param>
    public void KeepEvents(bool always)
    {
        if (saveData.IsHeld) return;
        LoadQueue();
        queue.Write(saveData.GetUserData().userId, always);
    }

    private void LoadQueue()
    {
        if (_isQueueLoaded) return;
        _isQueueLoaded = true;
        queue.Load(saveData.GetUserData().userId);
    }

    public void OnApplicationFocus(bool hasFocus)
    {
        if (hasFocus) ResetGameEventRetryTimer();
    }

    public void ResetGameEventRetryTimer() => (_batchFailures, _loginFailures, _nextBatch, _nextLogin) = (0, 0, 0, 0);

    /// <summary>Requests the player's full state. Without a connection nothing happens, because a new one brings it anyway.</summary>
    public void SyncGameStateFromServer()
    {
        if (!IsConnected()) return;
        _wantsPlayer = true;
        _nextBatch = Math.Min(_nextBatch, _now());
    }

    /// <summary>Changes this device to another account at the next start. Nothing is sent until then, and the waiting events are dropped, because they belong to the previous account.</summary>
    /// <param name="change">Sets further data of that account.</param>
    public void SwitchUser(string userId, Action<UserData> change)
    {
        _hasSwitchedUser = true;
        _account++;
        queue.Clear();
        var data = saveData.GetUserData();
        data.KeepAsFormer(isLost: false);
        data.userId = userId;
        change(data);
        saveData.Save();
        queue.Write(userId);
        onUserSwitched?.Invoke();
    }

    public void SendGameEvent(GameEvent gameEvent, GameEventSettings settings, Action<JToken?, Error?>? callback)
    {
        if (_hasSwitchedUser) return;
        (gameEvent.gameConfigVersion, gameEvent.multiConfigVersion, gameEvent.universeVersion) = (_versions.GameConfig, _versions.MultiConfig, UniverseVersion);
        (gameEvent.overrideGameConfig, gameEvent.overrideMultiConfig) = (_versions.OverridesGameConfig, _versions.OverridesMultiConfig);
        (gameEvent.isCheat, gameEvent.canAge) = (settings.HasFlag(GameEventSettings.isCheat), settings.HasFlag(GameEventSettings.canAge));
        gameEvent.createdOn = TimeManager.CurrentClientTimeUtcNoTimeTravel().ToMillisSince1970Long();
        queue.Add(new(gameEvent, settings.HasFlag(GameEventSettings.isOnlineOnly), callback));
        // The caller is waiting, so the next attempt comes soon.
        if ((settings & (GameEventSettings.resetRetryTimers | GameEventSettings.isOnlineOnly)) != 0) ResetGameEventRetryTimer();
    }

    // Connecting

    private void AskAppStart()
    {
        _step = Step.AskingAppStart;
        var body = new
        {
            saveData.GetUserData().userId, deviceData = device.GetDeviceDataInfoForTracking(), gameConfigVersion = _versions.GameConfig, multiConfigVersion = _versions.MultiConfig,
            gameVersion = _versions.Game,
        };
        webSender.Post<AppStartResponseDto>(endpoints.AppStart, ServerJson.ToText(body), (answer, error) =>
        {
            _failedToReach = error is not null;
            if (answer?.serverTime is > 0 and var time) ServerClock.Set(time.ToDateTimeUtcFromUnixMs());
            _step = _finalStatuses.Contains(answer?.status?.ToLowerInvariant()) ? Step.Ended : Step.Login;
            if (answer?.uploadLogs == true) onForceLogUploadReceived?.Invoke();
            _appStart = (answer, error);
            _onAppStartCompleted?.Invoke(answer, error);
            _onAppStartCompleted = null;
        }, AppStartTimeoutMs);
    }

    private void Login()
    {
        _step = Step.LoggingIn;
        var (data, account) = (saveData.GetUserData(), _account);
        LogSecrets.Add(data.clientSecret);
        if (data.userId.Length > 0) AskForSession();
        else
        {
            playerEvents.SendOnce<RegisterUserResponseDto>("REGISTER_USER", new { data.clientSecret, deviceData = device.GetDeviceDataInfoForTracking() }, (answer, error) =>
            {
                if (account != _account) return;
                if (error is null && string.IsNullOrEmpty(answer?.userId)) error = TransportErrors.New(TransportErrors.InvalidResponse);
                if (error is not null)
                {
                    FailLogin(error);
                    return;
                }
                data.userId = answer!.userId!;
                _isNewAccount = true;
                saveData.Save();
                AskForSession();
            });
        }

        void AskForSession() => playerEvents.SendOnce<LoginResponseDto>(
            "LOGIN", new { data.userId, data.clientSecret, deviceData = device.GetDeviceDataInfoForTracking(), progress = TellProgress() }, (answer, error) =>
            {
                if (account != _account) return;
                if (error is null && string.IsNullOrEmpty(answer?.sessionId)) error = TransportErrors.New(TransportErrors.InvalidResponse);
                if (error is not null)
                {
                    FailLogin(error);
                    return;
                }
                playerEvents.SessionId = SessionHandler.SessionId = answer!.sessionId!;
                if (data.tellsProgress != answer.wantsProgress)
                {
                    data.tellsProgress = answer.wantsProgress;
                    saveData.Save();
                }
                LogSecrets.Add(answer.sessionId);
                (_step, _wantsPlayer, _failedToReach, _loginFailures, _nextBatch) = (Step.Connected, true, false, 0, 0);
                (_isNewAccount, _lostAccounts) = (false, 0);
                onConnectCompleted?.Invoke(null);
                AskForFormer();
            });
    }

    /// <summary>The player's progress; null for servers that store it.</summary>
    internal string? TellProgress() => TellsProgress ? GetProgress?.Invoke() : null;

    /// <summary>Requests a new session after the server has forgotten this one. If they never last, there are pauses between the requests.</summary>
    private void RenewSession(string lost)
    {
        if (_step != Step.Connected || lost != playerEvents.SessionId) return;
        (_step, _nextLogin) = (Step.Login, _batchFailures == 0 ? 0 : _now() + GetPause(_batchFailures));
        _batchFailures++;
    }

    /// <summary>Asks once a start whether the server knows a lost account again, for instance because it was restored from a backup.</summary>
    private void AskForFormer()
    {
        if (_hasAskedForFormer || saveData.GetUserData().former?.FindLast(it => it.isLost) is not { } former) return;
        _hasAskedForFormer = true;
        LogSecrets.Add(former.clientSecret);
        var account = _account;
        playerEvents.SendOnce<LoginResponseDto>("LOGIN", new { former.userId, former.clientSecret, deviceData = device.GetDeviceDataInfoForTracking() }, (answer, error) =>
        {
            if (account == _account && error is null && !string.IsNullOrEmpty(answer?.sessionId)) onFormerUserFound?.Invoke(former);
        });
    }

    /// <summary>Handles the player's decision about a lost account that the server knows again. If he returns to it, the change takes effect at the next start.</summary>
    public void AnswerFormer(UserData former, bool goesBack)
    {
        former.isLost = false;
        if (goesBack)
        {
            SwitchUser(former.userId, data => data.Become(former));
            return;
        }
        queue.Forget(former.userId);
        saveData.Save();
    }

    private void FailLogin(Error error)
    {
        _failedToReach = true;
        // The server does not know the account, so it is useless to log in again. The listener of onConnectCompleted creates a new account.
        if (error.errorCode == NoSuchUser)
        {
            _step = Step.Ended;
            // New accounts would be lost as well until the server is repaired, so the pauses grow.
            _nextRegistration = _now() + (_lostAccounts == 0 ? 0 : Math.Min(LongestPauseOfRegistrations, FirstPauseOfRegistrations * Math.Pow(3, _lostAccounts - 1)));
            _lostAccounts++;
        }
        else (_step, _nextLogin) = (Step.Login, _now() + GetPause(_loginFailures++));
        RefuseLate(queue.FindOnlineOnly(), error);
        if (!TransportErrors.IsWithoutAnswer(error)) onConnectCompleted?.Invoke(error);
    }

    private static double GetPause(int failures) => _pauses.GetCapped(failures);

    // Events

    private void SendBatch()
    {
        var sizes = BatchSizeAtRetry.normalBatchSize;
        var batch = queue.Peek(devSizedBatches ? 1 : sizes.ClampedElementAt(_batchFailures));
        var getPlayer = _wantsPlayer && batch.Count == queue.Count;
        if (batch.Count == 0 && !getPlayer) return;
        _isBatchOnItsWay = true;
        var (account, session) = (_account, playerEvents.SessionId);
        var body = ServerJson.ToText(new { events = batch.Select(entry => entry.Event), getPlayer, progress = TellProgress() });
        webSender.PostRawResponse(
            endpoints.GameEvents(saveData.GetUserData().userId, session), body, (text, error) =>
            {
                _isBatchOnItsWay = false;
                if (account == _account) TakeBatch(batch, getPlayer, session, text, error);
            }, BatchTimeoutMs,
            requestLogLevel: RequestLogLevel.Skip, requestCompressionMode: environment.IsOnThisMachine ? RequestCompressionMode.None : RequestCompressionMode.Gzip);
    }

    private void TakeBatch(IReadOnlyList<GameEventQueue.Entry> batch, bool askedForPlayer, string session, string? text, Error? error)
    {
        if (_ignoresNextAnswer && text is not null) (_ignoresNextAnswer, text, error) = (false, null, TransportErrors.New(TransportErrors.ClientTimeout));
        EventBatchResponseDto? answer = null;
        if (error is null && !answers.TryRead(text!, out answer)) error = TransportErrors.New(TransportErrors.InvalidResponse);
        if (error is null && answer!.errorCode == PlayerEventSender.InvalidSession)
        {
            RenewSession(session);
            return;
        }
        if (error is null && answer!.errorCode is { } code) error = TransportErrors.New(code);
        if (error is not null)
        {
            FailBatch(batch, error);
            return;
        }
        (_failedToReach, _batchFailures, _nextBatch) = (false, 0, _now() + (environment.IsOnThisMachine ? 0 : SecondsBetweenBatches));

        var results = (answer!.results ?? []).Where(result => result?.id is not null).DistinctBy(result => result.id).ToDictionary(result => result.id!);
        var answered = batch.Where(entry => results.ContainsKey(entry.Event.id) && queue.Contains(entry)).ToList();
        queue.Remove(answered);
        // Events that the server has left out are sent again after a pause.
        if (batch.Count > 0 && results.Count == 0 || askedForPlayer && answer.player is null)
        {
            FailBatch([.. batch.Except(answered)], TransportErrors.New(TransportErrors.InvalidResponse));
        }
        // The state doesn't include actions since the request. The server may also send a state that was not requested.
        var isCurrent = queue.Count == 0 && (askedForPlayer || !_wantsPlayer);
        if (answer.player is not null)
        {
            _wantsPlayer = !isCurrent;
            _wasLastEventError &= !isCurrent;
        }
        try
        {
            answers.Process(answer, isCurrent, () => onForceLogUploadReceived?.Invoke());
        }
        catch (Exception e)
        {
            // The events still have to be answered for the code that waits for them.
            QMLogger.LogError($"What the server has sent could not be used: {e}");
        }
        foreach (var entry in answered) Finish(entry, results[entry.Event.id]);
    }

    private void Finish(GameEventQueue.Entry entry, GameEventResult result)
    {
        _wasLastEventError = result.status != GameEventResult.Ok;
        if (!_wasLastEventError) End(entry, result.data, null);
        else Refuse(entry, result.error is { } refusal ? TransportErrors.Hide(refusal) : TransportErrors.New("unknown"), result.skipLogUpload);
    }

    private void Refuse(GameEventQueue.Entry entry, Error error, bool skipLogUpload)
    {
        _wasLastEventError = true;
        QMLogger.LogDebug($"{entry.Event.type} was refused: {error.errorCode}", CommonLogCategory.Network);
        onGameEventError?.Invoke(error);
        onSyncWarningReceived?.Invoke(entry.Event.id, error, entry.Event.type, entry.Event.createdOn.ToDateTimeUtcFromUnixMs().ToString("u"), skipLogUpload);
        End(entry, null, error);
    }

    /// <summary>Ends an event. An error in its callback must not affect the others.</summary>
    private void End(GameEventQueue.Entry entry, JToken? data, Error? error)
    {
        try
        {
            if (entry.Done is { } done) done(data, error);
            else TakeLateAnswer?.Invoke(entry.Event, data);
        }
        catch (Exception e)
        {
            QMLogger.LogError($"The answer to {entry.Event.type} could not be used: {e}");
        }
    }

    private void FailBatch(IReadOnlyList<GameEventQueue.Entry> batch, Error error)
    {
        var hasAnswer = !TransportErrors.IsWithoutAnswer(error);
        _failedToReach = !hasAnswer || error.errorCode!.StartsWith(TransportErrors.Http, StringComparison.Ordinal);
        _nextBatch = _now() + GetPause(_batchFailures++);
        if (hasAnswer && !TransportErrors.IsClosed(error) && batch.Count == 1 && ++batch[0].Failures >= MostFailuresOfEvent)
        {
            queue.Remove(batch);
            Refuse(batch[0], TransportErrors.New(EventRejected, error.ToString()), false);
            return;
        }
        RefuseLate(_failedToReach ? queue.FindOnlineOnly() : [.. batch.Where(entry => entry.IsOnlineOnly)], error);
    }

    /// <summary>Refuses events whose callers have stopped waiting.</summary>
    private void RefuseLate(IReadOnlyCollection<GameEventQueue.Entry> late, Error error)
    {
        if (late.Count == 0) return;
        queue.Remove(late);
        foreach (var entry in late) Refuse(entry, error, true);
    }

    // Other accounts

    public void PgRegisterUser(string name, string password) => Connect("PG_REGISTER", name, password);
    public void PgConnect(string name, string password) => Connect("PG_CONNECT", name, password);
    public void FacebookConnect() => Connect("FACEBOOK_CONNECT", new { });

    private void Connect(string type, string name, string password)
    {
        LogSecrets.Add(password);
        Connect(type, new { name, password });
    }

    private void Connect(string type, object body) => playerEvents.Send<RegisterUserResponseDto>(type, body, (answer, error) =>
    {
        if (error is not null) onConnectCompleted?.Invoke(error);
        else if (answer?.userId is { Length: > 0 } userId && userId != saveData.GetUserData().userId) Debug_LoginExistingUser(userId, saveData.GetUserData().clientSecret);
    });

    public void Debug_RegisterNewUser()
    {
        Debug_LogOut();
        (_step, _nextLogin) = (Step.Login, 0);
    }

    public void Debug_LogOut()
    {
        ChangeUser(UserData.Create());
        _step = Step.Ended;
    }

    public void Debug_LoginExistingUser(string userId, string clientSecret)
    {
        ChangeUser(new() { userId = userId, clientSecret = clientSecret });
        (_step, _nextLogin) = (Step.Login, 0);
    }

    public string Debug_GetClientSecret() => saveData.GetUserData().clientSecret;
    public bool Debug_IsProcessingGameEvents() => _processesEvents;
    public void Debug_SetProcessGameEvents(bool value) => _processesEvents = value;
    public bool Debug_IsIgnoringFirstGameEventResponse() => _ignoresNextAnswer;
    public void Debug_SetIgnoringFirstGameEventResponse(bool value) => _ignoresNextAnswer = value;
    public void Debug_TestTimeout() => webSender.GetRawResponse(endpoints.Debug + "/artificialDelay/delayInMs/5000", null, timeoutMs: 3000);

    public void Debug_ClearGameEventQueue()
    {
        QMLogger.LogDebug($"CLEARING GAME EVENT MESSAGES. NUMBER OF MESSAGES: {queue.Count}");
        ResetGameEventRetryTimer();
        queue.Clear();
    }

    /// <summary>Changes the account. Events of the previous one must not be sent in the name of the new one.</summary>
    private void ChangeUser(UserData to)
    {
        _account++;
        playerEvents.StopAllRetries();
        var data = saveData.GetUserData();
        // An account that was never used needn't be stored.
        if (!_isNewAccount)
        {
            if (_lostAccounts > 0) queue.KeepForLost(data.userId);
            data.KeepAsFormer(isLost: _lostAccounts > 0);
        }
        Debug_ClearGameEventQueue();
        _isNewAccount = false;
        data.Become(to);
        playerEvents.SessionId = SessionHandler.SessionId = "";
        _wantsPlayer = false;
        saveData.Save();
    }
}

/// <summary>Follows the server's clock, as far as its answers allow that.</summary>
public static class ServerClock
{
    /// <summary>The greatest difference that is ignored. Answers take some time themselves, and the clock must not jump back and forth.</summary>
    private static readonly TimeSpan _tolerance = TimeSpan.FromSeconds(1);

    private const int FirstYear = 2020, LastYear = 2200;

    public static void Set(DateTime serverTime)
    {
        // Such a time is no clock's error but another unit or a missing value.
        if (serverTime.Year is < FirstYear or > LastYear) return;
        var now = TimeManager.CurrentClientTimeUtcNoTimeTravel();
        TimeManager.SetServerTime((serverTime - now).Duration() < _tolerance ? now : serverTime, now);
    }
}

public sealed class RegisterUserResponseDto
{
    public string? userId;
}

public sealed class LoginResponseDto
{
    public string? sessionId;

    /// <summary>Whether the server stores nothing and needs the player's progress with each request.</summary>
    public bool wantsProgress;
}

/// <summary>Reports when the connection to the server is established or lost.</summary>
public sealed class ConnectionService(IClientAPI clientApi) : IConnectionService
{
    private readonly List<IConnectionStatusListener> _listeners = [];
    private bool _wasOnline;

    public bool IsOnline() => clientApi.IsConnected() && clientApi.GetSyncStatus() != SyncStatus.ErrorReachingServer;

    public void RegisterListener(IConnectionStatusListener listener)
    {
        if (!_listeners.Contains(listener)) _listeners.Add(listener);
    }

    public void DeregisterListener(IConnectionStatusListener listener) => _listeners.Remove(listener);

    public void Update()
    {
        if (IsOnline() is var isOnline && isOnline == _wasOnline) return;
        _wasOnline = isOnline;
        GlobalEvents.ConnectivityChanged(isOnline);
        foreach (var listener in _listeners.ToArray()) listener.HandleOnConnectionStatusChanged(isOnline);
    }
}
