using System.Text;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The answer of the login service to a grant code or a refresh token.</summary>
public sealed class CognitoAuthenticationResponseDto
{
    public string? access_token, id_token, refresh_token;
}

/// <summary>Requests tokens from the login service. Tokens and requests are never logged.</summary>
public sealed class CognitoAuthenticationSender(WebSender webSender, string baseUrl, string applicationId)
{
    private const int TimeoutMs = 15_000;

    public void ExchangeGrantCode(string grantCode, string redirectUrl, string? codeVerifier, EventCallback<CognitoAuthenticationResponseDto> onComplete) =>
        AskForTokens(onComplete, ("grant_type", "authorization_code"), ("client_id", applicationId), ("code", grantCode), ("redirect_uri", redirectUrl), ("code_verifier", codeVerifier));

    public void RefreshToken(string refreshToken, EventCallback<CognitoAuthenticationResponseDto> onComplete) =>
        AskForTokens(onComplete, ("grant_type", "refresh_token"), ("client_id", applicationId), ("refresh_token", refreshToken));

    public void RevokeRefreshToken(string refreshToken, EventCallback onComplete) =>
        PostForm("/oauth2/revoke", (_, error) => onComplete(error), ("client_id", applicationId), ("token", refreshToken));

    private void PostForm(string path, EventCallback<string> onComplete, params ReadOnlySpan<(string Name, string? Value)> fields)
    {
        StringBuilder form = new();
        foreach (var (name, value) in fields)
            if (value is not null) form.Append(form.Length > 0 ? "&" : "").Append(name).Append('=').Append(Uri.EscapeDataString(value));
        webSender.PostRawResponse(baseUrl + path, form.ToString(), (text, error) =>
        {
            // The text of the error isn't logged, because it may repeat the request.
            if (error is not null) QMLogger.LogWarning($"{path}: {error.errorCode}", CommonLogCategory.Network, LogTopic.VellId);
            onComplete(text, error);
        }, TimeoutMs, contentType: "application/x-www-form-urlencoded", responseLogLevel: ResponseLogLevel.Skip);
    }

    private void AskForTokens(EventCallback<CognitoAuthenticationResponseDto> onComplete, params ReadOnlySpan<(string Name, string? Value)> fields) => PostForm("/oauth2/token", (text, error) =>
    {
        CognitoAuthenticationResponseDto? answer = null;
        try
        {
            if (error is null) answer = ServerJson.Read<CognitoAuthenticationResponseDto>(text!);
        }
        catch (Exception e) when (ServerJson.IsUnreadable(e))
        {
            // An unreadable answer is reported as an error without its text.
        }
        onComplete(answer, error ?? (answer is null ? TransportErrors.New(TransportErrors.InvalidResponse) : null));
    }, fields);
}

/// <summary>
/// Logs the player in to the maker's player account on a page in the browser. The page returns a grant code, which only the game that has opened it can use. The result is reported by events, because the player may take any time.
/// </summary>
public sealed class CognitoAuthenticationService
{
    public sealed record AuthenticationResult(string userId, string accessToken);

    public const string Failed = "Failed to authenticate";
    private const string SessionFile = "login.json";

    /// <summary>The errors by which the login service refuses a request. All others say nothing about the player.</summary>
    private static readonly string[] _refusals = [TransportErrors.Http + "400", TransportErrors.Http + "401"];

    private readonly string _applicationId, _redirectUrl, _baseUrl;
    private readonly CognitoAuthenticationSender _sender;
    private readonly CognitoUserSessionManager _userSessionManager;
    private readonly CognitoAuthenticationRequestStatesSaveLoad _requestStatesFile;
    private readonly CognitoAuthenticationRequestStates _requestStates;
    private Action<bool>? _onRefreshed;
    private bool _isRefreshing;

    /// <summary>Raised when a grant code has arrived and is being exchanged.</summary>
    public event Action onLoginStarted = static () => { };

    /// <summary>Raised at the end, with the logged-in account or an error.</summary>
    public event Action<AuthenticationResult?, string?> onLoginCompleted = static (_, _) => { };

    /// <summary>Opens the login page.</summary>
    internal Action<string> OpenUrl { get; set; } = Engine.Display.Open;

    /// <param name="folder">The folder, relative to the data folder; null to save nothing.</param>
    public CognitoAuthenticationService(string applicationId, string redirectUrl, string baseUrl, WebSender webSender, string? folder)
    {
        (_applicationId, _redirectUrl, _baseUrl, _sender) = (applicationId, redirectUrl, baseUrl.TrimEnd('/'), new(webSender, baseUrl.TrimEnd('/'), applicationId));
        _userSessionManager = new(folder is null ? null : new PrivateFileStore(Path.Combine(folder, SessionFile)));
        _userSessionManager.Load();
        _requestStates = (_requestStatesFile = new(folder)).LoadCache();
    }

    public bool HasRefreshToken() => _userSessionManager.GetRefreshToken() is not null;
    public string? GetIdToken() => _userSessionManager.GetUserSession()?.idToken;
    public string? GetAccessToken() => _userSessionManager.GetUserSession()?.accessToken;
    public string? GetUserId() => _userSessionManager.GetUserSession()?.userId;
    public string? GetEmail() => _userSessionManager.GetUserSession()?.email;
    public void ExpireSession() => _userSessionManager.ExpireSession();
    public void ClearUserSessionData() => _userSessionManager.ClearUserSession();

    /// <returns>A text that identifies this login.</returns>
    public string OpenLoginUi()
    {
        var state = Guid.NewGuid().ToString();
        var (challenge, verifier) = OAuthPkceGenerator.Generate();
        _requestStates.AddState(state, verifier);
        _requestStatesFile.Save(_requestStates);
        Log("Open Login UI");
        OpenUrl(GetLoginUrl(state, challenge));
        return state;
    }

    internal string GetLoginUrl(string state, string challenge) =>
        $"{_baseUrl}/login?response_type=code&client_id={_applicationId}&redirect_uri={_redirectUrl}&state={state}&code_challenge={challenge}&code_challenge_method=S256";

    /// <summary>Handles an address with which the game was opened. Any program can do that, so only answers to a login of this game have an effect.</summary>
    public void ExchangeAuthCodeForAccessToken(string rawRedirectUrl, Action<bool>? onDone = null)
    {
        if (!IsRedirect(rawRedirectUrl))
        {
            onDone?.Invoke(false);
            return;
        }
        var (code, state) = GetRedirectUrlParameters(rawRedirectUrl);
        if (code is not null && state is not null)
        {
            ExchangeGrantCode(code, state, onDone);
            return;
        }
        QMLogger.LogError(code is null ? "Code not found" : "State not found", CommonLogCategory.Breadcrumbs, LogTopic.VellId);
        if (state is not null) RefuseLogin(state);
        onDone?.Invoke(false);
    }

    /// <returns>The values from the address; null if they are missing.</returns>
    public static (string? Code, string? State) GetRedirectUrlParameters(string rawRedirectUrl)
    {
        string? code = null, state = null;
        foreach (var item in (rawRedirectUrl.Split('?') is [_, var query, ..] ? query : "").Split('&'))
        {
            if (item.Split('#')[0].Split('=') is not [var name, var value, ..] || RemoveAllNonAlphanumericCharsExceptDashes(value) is not { Length: > 0 } cleaned) continue;
            if (name == "code") code = cleaned;
            else if (name == "state") state = cleaned;
        }
        return (code, state);
    }

    /// <param name="onDone">Called with whether the login service has accepted the code.</param>
    public void ExchangeGrantCode(string grantCode, string state, Action<bool>? onDone = null)
    {
        if (TakeRequest(state) is not { } request)
        {
            onDone?.Invoke(false);
            return;
        }
        onLoginStarted();
        Log("Exchange grant code");
        _sender.ExchangeGrantCode(grantCode, _redirectUrl, request.codeVerifier, (answer, _) =>
        {
            var session = answer is null ? null : _userSessionManager.SetUserSessionData(answer.id_token, answer.refresh_token, answer.access_token);
            if (session is not null) Log("Exchange grant code: successful");
            onLoginCompleted(session is null ? null : new(session.userId!, session.accessToken!), session is null ? Failed : null);
            onDone?.Invoke(session is not null);
        });
    }

    /// <summary>Cancels a login that the player has refused, or that has brought no result.</summary>
    public void RefuseLogin(string state)
    {
        if (TakeRequest(state) is not null) onLoginCompleted(null, Failed);
    }

    /// <summary>Renews the session. All requests during the renewal get the same result.</summary>
    /// <param name="onDone">Called with whether the access token is valid again.</param>
    public void RefreshToken(Action<bool>? onDone = null)
    {
        if (_userSessionManager.GetRefreshToken() is not { } token)
        {
            QMLogger.LogWarning("Refresh token: failed, no session", CommonLogCategory.Breadcrumbs, LogTopic.VellId);
            onDone?.Invoke(false);
            return;
        }
        _onRefreshed += onDone;
        if (_isRefreshing) return;
        _isRefreshing = true;
        Log("Refresh token");
        _sender.RefreshToken(token, (answer, error) =>
        {
            var isRenewed = Renew(token, answer, error);
            (_isRefreshing, var onRefreshed) = (false, _onRefreshed);
            _onRefreshed = null;
            onRefreshed?.Invoke(isRenewed);
        });
    }

    public void RevokeRefreshToken(Action<bool>? onDone = null)
    {
        if (_userSessionManager.GetRefreshToken() is not { } token)
        {
            QMLogger.LogWarning("Revoke refresh token: failed, no session", CommonLogCategory.Breadcrumbs, LogTopic.VellId);
            onDone?.Invoke(false);
            return;
        }
        Log("Revoke refresh token");
        _sender.RevokeRefreshToken(token, error =>
        {
            Log($"Revoke refresh token: {(error is null ? "successful" : "failed")}");
            onDone?.Invoke(error is null);
        });
    }

    /// <summary>Logs the player out. The session is removed from this device at once, whatever the service answers.</summary>
    public void Logout(Action<bool>? onDone = null)
    {
        Log("Log out");
        RevokeRefreshToken(isRevoked =>
        {
            Log("Log out: completed");
            onDone?.Invoke(isRevoked);
        });
        ClearUserSessionData();
    }

    private static void Log(string message) => QMLogger.LogDebug(message, CommonLogCategory.Breadcrumbs, LogTopic.VellId);

    private static string RemoveAllNonAlphanumericCharsExceptDashes(string text) => string.Concat(text.Where(it => char.IsLetterOrDigit(it) || it == '-'));

    /// <summary>Whether the address is the one that was given to the login page. It is compared up to its parameters.</summary>
    private bool IsRedirect(string url) => url.Split('?', '#')[0].TrimEnd('/').Equals(_redirectUrl.TrimEnd('/'), StringComparison.OrdinalIgnoreCase);

    /// <summary>Takes the login that belongs to the answer. It is also removed from the disk, so that it can't be used again after a restart.</summary>
    private RequestState? TakeRequest(string state)
    {
        if (_requestStates.GetStateAndRemove(state) is not { } request) return null;
        _requestStatesFile.Save(_requestStates);
        return request;
    }

    private bool Renew(string sent, CognitoAuthenticationResponseDto? answer, Error? error)
    {
        // The player may have logged out meanwhile, or logged in again.
        if (_userSessionManager.GetRefreshToken() != sent) return HasRefreshToken();
        if (answer is not null && _userSessionManager.SetUserSessionData(answer.id_token, sent, answer.access_token) is not null)
        {
            Log("Refresh token: successful");
            return true;
        }
        if (_refusals.Contains(error?.errorCode))
        {
            Log("Refresh token: failed, clearing session");
            ClearUserSessionData();
        }
        // Without an answer the session may still be valid.
        else Log("Refresh token: failed");
        return false;
    }
}
