using System.Text;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>What the login service gives in exchange for a grant code or an older token.</summary>
public sealed class CognitoAuthenticationResponseDto
{
    public string? access_token, id_token, refresh_token;
}

/// <summary>Asks the login service for tokens. Neither they nor the forms are logged.</summary>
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
            // Whatever the service has answered may repeat what it was sent.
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
            // It is told by the missing answer, without its text.
        }
        onComplete(answer, error ?? (answer is null ? TransportErrors.New(TransportErrors.InvalidResponse) : null));
    }, fields);
}

/// <summary>
/// Logs the player in to the maker's player account: on a page in the browser, from where a grant code comes back that only the game which opened the page can use. What comes of it
/// is told by events, since nobody knows how long the player takes.
/// </summary>
public sealed class CognitoAuthenticationService
{
    public sealed record AuthenticationResult(string userId, string accessToken);

    public const string Failed = "Failed to authenticate";
    private const string SessionFile = "login.json";

    /// <summary>Answers of the login service by which it refuses what it was sent. All others tell nothing about the player.</summary>
    private static readonly string[] _refusals = [TransportErrors.Http + "400", TransportErrors.Http + "401"];

    private readonly string _applicationId, _redirectUrl, _baseUrl;
    private readonly CognitoAuthenticationSender _sender;
    private readonly CognitoUserSessionManager _userSessionManager;
    private readonly CognitoAuthenticationRequestStatesSaveLoad _requestStatesFile;
    private readonly CognitoAuthenticationRequestStates _requestStates;
    private Action<bool>? _onRefreshed;
    private bool _isRefreshing;

    /// <summary>A grant code has come and is exchanged.</summary>
    public event Action onLoginStarted = static () => { };

    /// <summary>With either who has logged in or an error.</summary>
    public event Action<AuthenticationResult?, string?> onLoginCompleted = static (_, _) => { };

    /// <summary>Shows the login page.</summary>
    internal Action<string> OpenUrl { get; set; } = Engine.Display.Open;

    /// <param name="folder">Relative to the data folder; without one nothing is kept.</param>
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

    /// <returns>What tells this login from others.</returns>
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

    /// <summary>Takes an address with which the game was opened. Any program can open it so: only those that answer a login of this game change anything.</summary>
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

    /// <returns>Nothing for what is missing.</returns>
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

    /// <param name="onDone">Whether the login service has taken the code.</param>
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

    /// <summary>The player has said no on the page, or nothing came back from there.</summary>
    public void RefuseLogin(string state)
    {
        if (TakeRequest(state) is not null) onLoginCompleted(null, Failed);
    }

    /// <summary>Whoever asks while the session is being renewed gets the same answer.</summary>
    /// <param name="onDone">Whether the access token is good again.</param>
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

    /// <summary>Whatever the service answers, the session is gone from this device at once.</summary>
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

    /// <summary>The whole address up to its parameters has to be the one that the login page was given.</summary>
    private bool IsRedirect(string url) => url.Split('?', '#')[0].TrimEnd('/').Equals(_redirectUrl.TrimEnd('/'), StringComparison.OrdinalIgnoreCase);

    /// <summary>On the disk as well: nobody can use it again after a restart.</summary>
    private RequestState? TakeRequest(string state)
    {
        if (_requestStates.GetStateAndRemove(state) is not { } request) return null;
        _requestStatesFile.Save(_requestStates);
        return request;
    }

    private bool Renew(string sent, CognitoAuthenticationResponseDto? answer, Error? error)
    {
        // The player has logged out meanwhile, or in again.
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
        // Without an answer the session may still be good.
        else Log("Refresh token: failed");
        return false;
    }
}
