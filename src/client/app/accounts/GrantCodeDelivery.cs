using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Passes on addresses with which the system opens the game. On systems that don't support this, there are none.</summary>
public static class DeepLinkUtil
{
    private static Action<string>? _activated;

    /// <summary>The address that has started the game.</summary>
    public static string? LaunchUrl { get; set; }

    /// <summary>Reports an address from the system. It is called once for each of them on the main thread.</summary>
    public static void Activate(string url)
    {
        if (!string.IsNullOrEmpty(url)) _activated?.Invoke(url);
    }

    /// <param name="onDeepLinkActivated">Called for each address. One that has started the game is reported at once.</param>
    public static void RegisterAndHandleColdStart(Action<string> onDeepLinkActivated)
    {
        _activated += onDeepLinkActivated;
        QMLogger.LogDebug($"Started by {(string.IsNullOrEmpty(LaunchUrl) ? "no address" : GetShown(LaunchUrl))}");
        if (!string.IsNullOrEmpty(LaunchUrl)) onDeepLinkActivated(LaunchUrl);
    }

    /// <summary>The address without its parameters, because these may contain a login.</summary>
    public static string GetShown(string url) => url.Split('?', '#')[0];
}

/// <summary>Returns the result of a login in the browser to the game.</summary>
public sealed class CognitoAuthenticationDeepLinkHandler
{
    private readonly CognitoAuthenticationService _cognitoAuthenticationService;

    public CognitoAuthenticationDeepLinkHandler(CognitoAuthenticationService service)
    {
        _cognitoAuthenticationService = service;
        DeepLinkUtil.RegisterAndHandleColdStart(OnDeepLinkActivated);
    }

    public void OnDeepLinkActivated(string url)
    {
        QMLogger.LogDebug($"Handle deep link url: {DeepLinkUtil.GetShown(url)}", CommonLogCategory.Breadcrumbs, LogTopic.VellId);
        _cognitoAuthenticationService.ExchangeAuthCodeForAccessToken(url);
    }
}

/// <summary>
/// Gets the result of a login on systems that can't open the game with an address. The browser passes the result to the game's server, which is asked until the player has logged in.
/// </summary>
public sealed class VellIdServerRedirectGrantCodeRequester
{
    /// <summary>Called with either a grant code or an error.</summary>
    public delegate void ResponseCallback(string? grantCode, Error? error);

    private const int MaxRetry = 60, LongPollingTimeoutMs = 5000, TimeoutMs = 8000;

    private readonly WebSender _webSender;
    private readonly IKalnServiceEndpointData _serviceEndpointData;
    private readonly string _state;
    private ResponseCallback? _callback;
    private WebRequestHandle? _request;
    private int _retryCount;

    private sealed class GrantCodeResponse
    {
        public string? status { get; set; }
        public string? code { get; set; }
    }

    /// <param name="callback">Called once, unless the request is cancelled.</param>
    public VellIdServerRedirectGrantCodeRequester(WebSender webSender, IKalnServiceEndpointData endpoints, string state, ResponseCallback callback)
    {
        (_webSender, _serviceEndpointData, _state, _callback) = (webSender, endpoints, state, callback);
        Request();
    }

    public void Abort()
    {
        _callback = null;
        _request?.ForceTimeout();
    }

    private void Request()
    {
        if (_callback is not null)
            _request = _webSender.GetRawResponse($"{_serviceEndpointData.VellId}/longpoll/state/{_state}/{LongPollingTimeoutMs}", Take, requestLogLevel: RequestLogLevel.Skip, timeoutMs: TimeoutMs);
    }

    private void Take(string? text, Error? error)
    {
        _request = null;
        if (error is { errorCode: TransportErrors.ClientTimeout }) Retry();
        else if (error is not null) Complete(null, error);
        else if (string.IsNullOrWhiteSpace(text)) Fail("Response error", "Missing response");
        else if (Read(text) is not { } answer) Fail("Response error", "Failed to parse response");
        else if (answer.status == "MISS") Retry();
        else if (answer.status == "EXPIRED") Fail("Expired", "Auth session expired");
        else if (answer.status != "HIT") Fail("Unknown status", $"Unknown status: {answer.status}");
        else if (string.IsNullOrEmpty(answer.code)) Fail("Response error", "Missing code");
        else Complete(answer.code, null);
    }

    private void Retry()
    {
        if (++_retryCount < MaxRetry) Request();
        else Fail("Max retries", "Too many retries");
    }

    private void Fail(string code, string message) => Complete(null, new() { errorCode = code, message = message });

    private void Complete(string? code, Error? error)
    {
        var callback = _callback;
        _callback = null;
        callback?.Invoke(code, error);
    }

    private static GrantCodeResponse? Read(string text)
    {
        try
        {
            return ServerJson.Read<GrantCodeResponse>(text);
        }
        catch (Exception e) when (ServerJson.IsUnreadable(e))
        {
            return null;
        }
    }
}
