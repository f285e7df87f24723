using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

public enum SyncStatus { Synchronizing = 0, Ok = 1, Error = 2, ErrorReachingServer = 3 }

/// <summary>Connections are told by what came of them; without an error there is one.</summary>
public delegate void ConnectCompleted(Error? error);

/// <param name="skipLogUpload">The server expects no report about it.</param>
public delegate void GameEventWarning(string eventId, Error error, string eventType, string eventTime, bool skipLogUpload);

/// <summary>The session of this run, empty before there is one. Whoever has it can play in the player's name.</summary>
public static class SessionHandler
{
    public static string SessionId { get; internal set; } = "";
}

/// <summary>Which rules the player's game follows, told to the server with every event.</summary>
/// <param name="BuiltInMultiConfig">That of this build, whatever is in use.</param>
public sealed record ClientVersions(
    string Game, string? GameConfig = null, string? MultiConfig = null, string? BuiltInMultiConfig = null, bool OverridesGameConfig = false, bool OverridesMultiConfig = false);

/// <summary>What the parts of the game that talk with a server ask of the connection to it.</summary>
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

    // What the server is told about the rules of this game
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

/// <summary>
/// Owns the connection to the server: finds out what it wants of this version, makes the account, keeps a session, and sends what the player does, as often as it takes.
/// </summary>
/// <param name="now">Seconds since any moment; they only go on.</param>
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

    /// <summary>Counts the accounts of this run: what was asked for one of them is not answered to the next.</summary>
    private int _account;
    private double _nextLogin, _nextBatch, _nextRegistration;

    /// <summary>Accounts in a row that the server did not know; and whether anybody has ever played with the present one.</summary>
    private int _lostAccounts;
    private bool _isNewAccount, _hasAskedForFormer;
    private (AppStartResponseDto? Answer, Error? Error)? _appStart;
    private Action<AppStartResponseDto?, Error?>? _onAppStartCompleted;
    private ClientVersions _versions = versions;

    /// <summary>Comes once. Whoever asks later is told at once, since a fast answer would be missed.</summary>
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

    /// <summary>An account that the server had lost is there again.</summary>
    public event Action<UserData>? onFormerUserFound;

    /// <summary>What belongs to the former account alone is to be forgotten.</summary>
    public event Action? onUserSwitched;

    /// <summary>Sends every event alone, so that developers see which one does what.</summary>
    public bool devSizedBatches { get; set; }

    private bool _wasLastEventError;

    /// <summary>What the player has, for servers that keep nothing of it.</summary>
    public Func<string>? GetProgress { private get; init; }

    /// <summary>The server takes what this game has worked out for true.</summary>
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

    /// <summary>Once a step: applies what was answered, and sends what waits.</summary>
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
        KeepEvents();
    }

    /// <summary>Writes what the server has still to be told.</summary>
    public void KeepEvents()
    {
        if (saveData.IsHeld) return;
        LoadQueue();
        queue.Write(saveData.GetUserData().userId);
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

    /// <summary>Asks for the player's full state; without a connection nothing, since a new one brings it anyway.</summary>
    public void SyncGameStateFromServer()
    {
        if (!IsConnected()) return;
        _wantsPlayer = true;
        _nextBatch = Math.Min(_nextBatch, _now());
    }

    /// <summary>
    /// From the next start on this device plays another account. What has not been sent by now was done by the former one, so it never goes; nor does anything until then.
    /// </summary>
    /// <param name="change">What else the device knows about that account.</param>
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
        // Whoever waits is told soon, one way or the other.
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

    /// <summary>None for servers that know it.</summary>
    internal string? TellProgress() => TellsProgress ? GetProgress?.Invoke() : null;

    /// <summary>The server does not know it any more. One that never lasts is not asked for without a pause.</summary>
    private void RenewSession(string lost)
    {
        if (_step != Step.Connected || lost != playerEvents.SessionId) return;
        (_step, _nextLogin) = (Step.Login, _batchFailures == 0 ? 0 : _now() + GetPause(_batchFailures));
        _batchFailures++;
    }

    /// <summary>Once a start. A server that was restored from a copy, or was not quite there yet, knows its players again.</summary>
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

    /// <summary>The player has decided about an account that is there again. One to go back to counts from the next start on.</summary>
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
        // Only whoever shows it to the player can answer that the account never existed.
        if (error.errorCode == NoSuchUser)
        {
            _step = Step.Ended;
            // Each further one would be lost as well, until the server is repaired.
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
        // What the server has left out goes again, but not without a pause.
        if (batch.Count > 0 && results.Count == 0 || askedForPlayer && answer.player is null)
        {
            FailBatch([.. batch.Except(answered)], TransportErrors.New(TransportErrors.InvalidResponse));
        }
        // What was done meanwhile is not in it. A server may also send one unasked.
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
            // Those who wait for the answers to their events still get them.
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

    /// <summary>What one of them does wrong must not keep the others from their answers.</summary>
    private static void End(GameEventQueue.Entry entry, JToken? data, Error? error)
    {
        try
        {
            entry.Done?.Invoke(data, error);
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

    /// <summary>Whoever has given up waiting must not be taken by surprise.</summary>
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

    /// <summary>What the former account has done is not sent in the name of the new one.</summary>
    private void ChangeUser(UserData to)
    {
        _account++;
        playerEvents.StopAllRetries();
        var data = saveData.GetUserData();
        // Nobody misses one with which nobody has played.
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

/// <summary>The server's clock, as far as an answer can tell it.</summary>
public static class ServerClock
{
    /// <summary>An answer needs some time itself. Clocks that differ less count as equal, so that none goes back and forth.</summary>
    private static readonly TimeSpan _tolerance = TimeSpan.FromSeconds(1);

    private const int FirstYear = 2020, LastYear = 2200;

    public static void Set(DateTime serverTime)
    {
        // No clock is that wrong: the server counts in another unit, or does not know.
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

    /// <summary>The server keeps nothing of what the player has, and wants to be told with all that it answers.</summary>
    public bool wantsProgress;
}

/// <summary>Tells all who want to know when the server is there and when it is gone.</summary>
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
