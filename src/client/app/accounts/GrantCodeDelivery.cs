using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Addresses with which the system opens the game. Where it does not, none ever comes.</summary>
public static class DeepLinkUtil
{
    private static Action<string>? _activated;

    /// <summary>The one that has started the game.</summary>
    public static string? LaunchUrl { get; set; }

    /// <summary>For those who hear the system: each address once, on the main thread.</summary>
    public static void Activate(string url)
    {
        if (!string.IsNullOrEmpty(url)) _activated?.Invoke(url);
    }

    /// <param name="onDeepLinkActivated">Is told the address that has started the game at once.</param>
    public static void RegisterAndHandleColdStart(Action<string> onDeepLinkActivated)
    {
        _activated += onDeepLinkActivated;
        QMLogger.LogDebug($"Started by {(string.IsNullOrEmpty(LaunchUrl) ? "no address" : GetShown(LaunchUrl))}");
        if (!string.IsNullOrEmpty(LaunchUrl)) onDeepLinkActivated(LaunchUrl);
    }

    /// <summary>What follows may sign somebody in.</summary>
    public static string GetShown(string url) => url.Split('?', '#')[0];
}

/// <summary>Brings a login that was ended in the browser back into the game.</summary>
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

/// <summary>Where the system opens no addresses with the game, the browser leads to the game's server. This asks there until the player has logged in.</summary>
public sealed class VellIdServerRedirectGrantCodeRequester
{
    /// <summary>With either the grant code or an error.</summary>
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

    /// <param name="callback">Is called once, unless somebody gives up waiting.</param>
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
