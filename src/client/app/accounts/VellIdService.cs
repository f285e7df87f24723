using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Links the game with the maker's player account. The player logs in in the browser, and the game's server then checks the proof.</summary>
/// <param name="useServerRedirect">Whether the browser passes the grant code to the game's server, from which it has to be fetched.</param>
public sealed class VellIdService : AConnectService
{
    private const string DisconnectFailed = "VellIdService.Disconnect failed", NotConnected = "Not connected", ConnectName = "VellIdConnect";

    private readonly WebSender _webSender;
    private readonly IKalnServiceEndpointData _endpoints;
    private readonly bool _useServerRedirect;
    private Action<CognitoAuthenticationService.AuthenticationResult?, string?>? _onAuthenticated;
    private VellIdServerRedirectGrantCodeRequester? _grantCodeRequester;
    private bool _isAsking, _isDisconnecting;

    /// <summary>Counts the attempts, so that late answers to cancelled ones are recognised.</summary>
    private int _attempt;

    /// <summary>The login, for code that returns results from the browser.</summary>
    public CognitoAuthenticationService Login { get; }

    public event Action onVellIdLoginOpened = static () => { };
    public event Action onVellIdLoginStarted = static () => { };

    /// <summary>Raised with the error, or with null.</summary>
    public event Action<string?> onVellIdLoginCompleted = static _ => { };

    public VellIdService(AccountServices services, CognitoAuthenticationService login, WebSender webSender, IKalnServiceEndpointData endpoints, bool useServerRedirect) : base(services)
    {
        (Login, _webSender, _endpoints, _useServerRedirect) = (login, webSender, endpoints, useServerRedirect);
        login.onLoginStarted += () => onVellIdLoginStarted();
        login.onLoginCompleted += HandleLogin;
    }

    /// <returns>Null if the build has no such login, or if its address is no safe place for tokens.</returns>
    /// <param name="folder">The folder, relative to the data folder; null to save nothing.</param>
    public static VellIdService? CreateIfSetUp(AccountServices services, BuildSettings build, WebSender webSender, IKalnServiceEndpointData endpoints, string? folder)
    {
        var isOpenedBySystem = OperatingSystem.IsAndroid() || OperatingSystem.IsIOS();
        var redirectUrl = isOpenedBySystem ? build.vellIdRedirectUrl : endpoints.VellId + "/callback";
        if (string.IsNullOrEmpty(build.vellIdApplicationId) || string.IsNullOrEmpty(redirectUrl) || !SafeAddress.IsSafe(build.vellIdBaseUrl))
        {
            if (string.IsNullOrEmpty(build.vellIdBaseUrl)) QMLogger.LogDebug("No player accounts: this build names no login for them", CommonLogCategory.General);
            else QMLogger.LogWarning("No player accounts: their login needs an id, an address that begins with https, and a way back", CommonLogCategory.General);
            return null;
        }
        CognitoAuthenticationService login = new(build.vellIdApplicationId, redirectUrl, build.vellIdBaseUrl!, webSender, folder);
        if (isOpenedBySystem) _ = new CognitoAuthenticationDeepLinkHandler(login);
        return new(services, login, webSender, endpoints, useServerRedirect: !isOpenedBySystem);
    }

    public override bool IsConnected() => !string.IsNullOrEmpty(User.vellId);
    protected override string ConnectStep => ConnectName;
    protected override string IdName => "vellId";
    public string? GetVellId() => User.vellId;
    public string? GetAccessToken() => Login.GetAccessToken();
    public string? GetIdToken() => Login.GetIdToken();
    public bool HasRefreshToken() => Login.HasRefreshToken();
    public void ClearUserSessionData() => Login.ClearUserSessionData();

    /// <summary>Ends the session as if the player had not played for a long time. For developers.</summary>
    public void DevSignOutButStayConnected() => Login.ExpireSession();

    protected override GraphTrackingEvent? GetEvent(Step step) => GraphTrackingEvent.VellIdConnected + (int)step;

    /// <summary>Opens the login page and links the game with the account.</summary>
    public void AuthenticateWithVellIdAndConnect(Action<ConnectOutcome> onConnect) => Authenticate((result, error) =>
    {
        if (result is null)
        {
            onConnect(new(ConnectResult.ErrorConnecting, Error: error));
            return;
        }
        var (vellId, attempt) = (result.userId, _attempt);
        LogStart();
        _isAsking = true;
        Services.Server.VellIdConnect(vellId, User.clientSecret, result.accessToken, Device, false, (answer, refusal) =>
        {
            // The link on the server is valid, even if the player no longer waits.
            var outcome = Take(answer, refusal, vellId, null, user => user.vellId = vellId);
            if (attempt != _attempt)
            {
                outcome.Decide?.Invoke(false);
                return;
            }
            _isAsking = false;
            onConnect(outcome);
        });
    });

    /// <summary>Opens the login page for a game that is already linked, and lets the server check the new proof.</summary>
    /// <param name="onCompleted">Called with the error, or with null.</param>
    public void AuthenticateWithVellIdAndLogin(Action<string?> onCompleted) => Authenticate((result, error) =>
    {
        if (result is null) onCompleted($"Authentication failed: {error}");
        else VellIdLogin(result.userId, result.accessToken, onCompleted, false);
    });

    /// <summary>Lets the server check the present session of a linked game, without the login page.</summary>
    /// <inheritdoc cref="AuthenticateWithVellIdAndLogin"/>
    public void VellIdLogin(Action<string?> onLoginCompleted, bool isCheat = false)
    {
        if (GetVellId() is not { Length: > 0 } vellId) onLoginCompleted(NotConnected);
        else if (GetAccessToken() is not { Length: > 0 } token) onLoginCompleted("Not authenticated");
        else VellIdLogin(vellId, token, onLoginCompleted, isCheat);
    }

    /// <param name="onDone">Called with whether the session is valid again.</param>
    public void RefreshConnected(Action<bool>? onDone = null)
    {
        if (IsConnected())
        {
            LogLine("VellIdService Connected -> Start authenticating");
            Login.RefreshToken(onDone);
            return;
        }
        LogLine("VellIdService RefreshConnected - VellIdService Not connected");
        onDone?.Invoke(false);
    }

    /// <summary>Cancels the attempt. A login that ends later changes nothing.</summary>
    public void CancelPendingConnect()
    {
        _attempt++;
        (_isAsking, _onAuthenticated) = (false, null);
        _grantCodeRequester?.Abort();
        _grantCodeRequester = null;
    }

    public void Disconnect(EventCallback? callback)
    {
        if (GetVellId() is not { Length: > 0 } vellId || _isDisconnecting || _isAsking)
        {
            var isBusy = IsConnected();
            if (isBusy) LogError($"{DisconnectFailed}: connect or disconnect in progress");
            else LogLine($"{DisconnectFailed}: {NotConnected}");
            callback?.Invoke(new() { errorCode = DisconnectFailed, message = isBusy ? Busy : NotConnected });
            return;
        }
        _isDisconnecting = true;
        LogLine("VellIdService.Disconnect started");
        Services.Server.VellIdDisconnect(User.clientSecret, vellId, error =>
        {
            _isDisconnecting = false;
            if (error is not null) LogError($"{DisconnectFailed}: {error.errorCode}");
            else
            {
                LogLine("VellIdService.Disconnect successful");
                Track(Step.Disconnected, vellId);
                User.RemoveVellIdUser();
                Services.Account.Save();
                Login.Logout();
            }
            callback?.Invoke(error);
        });
    }

    /// <summary>The player stays with this account, so the login to the other one is removed.</summary>
    protected override void CancelAccountSwitch(string? id)
    {
        base.CancelAccountSwitch(id);
        Login.Logout();
    }

    private void Authenticate(Action<CognitoAuthenticationService.AuthenticationResult?, string?> callback)
    {
        if (_onAuthenticated is not null || _isAsking)
        {
            var isOpen = _onAuthenticated is not null;
            Log(nameof(Authenticate), isOpen ? "Abort, already authenticating" : "Abort, already connecting");
            callback(null, isOpen ? "Already authenticating" : "Already connecting");
            return;
        }
        _onAuthenticated = callback;
        var state = Login.OpenLoginUi();
        if (_useServerRedirect) RequestGrantCodeFromServer(state);
        LogLine("VellIdService.Connect: Open login UI");
        onVellIdLoginOpened();
    }

    private static void LogError(string line) => QMLogger.LogError(line, CommonLogCategory.Breadcrumbs, LogTopic.MultiDeviceFlow);

    private void RequestGrantCodeFromServer(string state)
    {
        _grantCodeRequester?.Abort();
        _grantCodeRequester = new(_webSender, _endpoints, state, (code, error) =>
        {
            _grantCodeRequester = null;
            if (error is null)
            {
                Login.ExchangeGrantCode(code!, state);
                return;
            }
            LogError($"Wait for server redirect failed: {error.errorCode}");
            // The player is still waiting, so the refusal has to be reported here.
            Login.RefuseLogin(state);
        });
    }

    private void HandleLogin(CognitoAuthenticationService.AuthenticationResult? result, string? error)
    {
        onVellIdLoginCompleted(error);
        Log("OnAuthenticate", result is null ? $"Error {error}" : $"All good, connecting now! playerId {result.userId}");
        Services.Social.GraphAction(result is null ? GraphTrackingEvent.VellIdAuthenticationFailed : GraphTrackingEvent.VellIdAuthenticated, result?.userId);
        var callback = _onAuthenticated;
        _onAuthenticated = null;
        callback?.Invoke(result, error);
    }

    private void VellIdLogin(string vellId, string accessToken, Action<string?> onLoginCompleted, bool isCheat)
    {
        var attempt = _attempt;
        Log(nameof(VellIdLogin), "Start login to the backend");
        _isAsking = true;
        Services.Server.VellIdLogin(vellId, User.clientSecret, accessToken, Device, isCheat, (_, error) =>
        {
            if (attempt == _attempt) _isAsking = false;
            Services.Social.GraphAction(error is null ? GraphTrackingEvent.VellIdLogin : GraphTrackingEvent.VellIdLoginFailed, vellId);
            if (error is null)
            {
                Log(nameof(VellIdLogin), "Success");
                User.vellId = vellId;
            }
            else
            {
                LogFailure(nameof(VellIdLogin), error);
                // A bad connection says nothing about the account.
                if (TransportErrors.IsRefusal(error))
                {
                    User.RemoveVellIdUser();
                    ClearUserSessionData();
                }
            }
            Services.Account.Save();
            if (attempt == _attempt) onLoginCompleted(error?.GetErrorMessage());
        });
    }
}
