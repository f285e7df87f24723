using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Links the game with the maker's player account. The player logs in to that in the browser; the game's server is then shown the proof.</summary>
/// <param name="useServerRedirect">The browser leads to the game's server, where the grant code has to be fetched.</param>
public sealed class VellIdService : AConnectService
{
    private const string DisconnectFailed = "VellIdService.Disconnect failed", NotConnected = "Not connected", ConnectName = "VellIdConnect";

    private readonly WebSender _webSender;
    private readonly IKalnServiceEndpointData _endpoints;
    private readonly bool _useServerRedirect;
    private Action<CognitoAuthenticationService.AuthenticationResult?, string?>? _onAuthenticated;
    private VellIdServerRedirectGrantCodeRequester? _grantCodeRequester;
    private bool _isAsking, _isDisconnecting;

    /// <summary>Counts those that were given up, so that their answers are known when they come after all.</summary>
    private int _attempt;

    /// <summary>For those who bring back what was begun in the browser.</summary>
    public CognitoAuthenticationService Login { get; }

    public event Action onVellIdLoginOpened = static () => { };
    public event Action onVellIdLoginStarted = static () => { };

    /// <summary>With the error, if there was one.</summary>
    public event Action<string?> onVellIdLoginCompleted = static _ => { };

    public VellIdService(AccountServices services, CognitoAuthenticationService login, WebSender webSender, IKalnServiceEndpointData endpoints, bool useServerRedirect) : base(services)
    {
        (Login, _webSender, _endpoints, _useServerRedirect) = (login, webSender, endpoints, useServerRedirect);
        login.onLoginStarted += () => onVellIdLoginStarted();
        login.onLoginCompleted += HandleLogin;
    }

    /// <returns>None where the build names no such login, or one to which tokens cannot be sent safely.</returns>
    /// <param name="folder">Relative to the data folder; without one nothing is kept.</param>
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

    /// <summary>For developers: as if the player had not played for long.</summary>
    public void DevSignOutButStayConnected() => Login.ExpireSession();

    protected override GraphTrackingEvent? GetEvent(Step step) => GraphTrackingEvent.VellIdConnected + (int)step;

    /// <summary>Opens the login page, and links the game with whoever logs in.</summary>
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
            // What the server has linked is linked, whoever still waits for it.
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

    /// <summary>For a game that is linked already: opens the login page, and has the server take the new proof.</summary>
    /// <param name="onCompleted">Gets the error, if there is one.</param>
    public void AuthenticateWithVellIdAndLogin(Action<string?> onCompleted) => Authenticate((result, error) =>
    {
        if (result is null) onCompleted($"Authentication failed: {error}");
        else VellIdLogin(result.userId, result.accessToken, onCompleted, false);
    });

    /// <summary>Without the login page: the session has to be good.</summary>
    /// <inheritdoc cref="AuthenticateWithVellIdAndLogin"/>
    public void VellIdLogin(Action<string?> onLoginCompleted, bool isCheat = false)
    {
        if (GetVellId() is not { Length: > 0 } vellId) onLoginCompleted(NotConnected);
        else if (GetAccessToken() is not { Length: > 0 } token) onLoginCompleted("Not authenticated");
        else VellIdLogin(vellId, token, onLoginCompleted, isCheat);
    }

    /// <param name="onDone">Whether the session is good again.</param>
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

    /// <summary>The player no longer waits: a login that ends later changes nothing here.</summary>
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

    /// <summary>Whoever plays on with this account has nothing to do with the other one.</summary>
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
            // Nobody else would tell the player, who still waits.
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
                // A bad line says nothing about the account.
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
