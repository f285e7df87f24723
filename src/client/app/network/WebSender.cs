/*
 * Sends GET and POST requests and turns the answers into text, records or errors. The public
 * methods prepare a request and end in the private Send, which picks a transport by the address,
 * starts the call and puts a handle into a shared list. Nothing is delivered until Update polls
 * that list: it removes a finished handle and runs its Done, which logs the answer and sorts it
 * into success or an error code. For typed requests, a wrapper around the callback then parses the
 * text. Error codes are plain strings, which the predicates on errors compare.
 */
using System.Text;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// A null error means success.
/// </summary>
public delegate void WebCallback(Error? error);

public enum RequestCompressionMode { None = 0, Gzip = 1 }
public enum RequestLogLevel { Full = 0, Url = 1, Skip = 2 }
public enum ResponseLogLevel { Full = 0, OnlyError = 1, Skip = 2 }

/// <summary>Errors of the connection, in contrast to refusals by the server.</summary>
public static class TransportErrors
{
    /// <summary>
    /// Http is only a prefix: status 503 becomes "http_503". These have to stay constants, because
    /// the predicates below use them in patterns.
    /// </summary>
    public const string ClientTimeout = "client_timeout", Unreachable = "unreachable", InvalidResponse = "invalid_response", Http = "http_";

    /// <summary>
    /// Leave debugMessage null with InvalidResponse only for an empty answer, because IsEmptyAnswer
    /// recognises it by that.
    /// </summary>
    public static Error New(string code, string? debugMessage = null) => Hide(new Error { errorCode = code, message = code, debugMessage = debugMessage });

    /// <summary>Removes the text of an error, because servers repeat parts of the request, and errors are shown and logged.</summary>
    public static Error Hide(Error error)
    {
        (error.errorCode, error.message, error.debugMessage) = (Hide(error.errorCode), Hide(error.message), Hide(error.debugMessage));
        // This is the same object that was passed in, changed in place, so the caller's error
        // loses its text too.
        return error;

        static string? Hide(string? text) => text is null ? null : LogSecrets.Hide(text);
    }

    /// <summary>Whether there was no answer.</summary>
    public static bool IsWithoutAnswer(Error? error) => error?.errorCode is ClientTimeout or Unreachable;

    /// <summary>Whether the server's answer was empty.</summary>
    public static bool IsEmptyAnswer(Error? error) => error is { errorCode: InvalidResponse, debugMessage: null };

    /// <summary>Whether the server accepts no requests at the moment. This says nothing about the request itself.</summary>
    public static bool IsClosed(Error? error) => error?.errorCode is Http + "408" or Http + "429" or Http + "502" or Http + "503" or Http + "504";

    /// <summary>Whether the server refuses the request finally, so that it is useless to repeat it.</summary>
    public static bool IsRefusal(Error? error) =>
        error?.errorCode is { } code && !IsWithoutAnswer(error) && code != InvalidResponse && !code.StartsWith(Http + "5", StringComparison.Ordinal);
}

/// <summary>A running request.</summary>
public sealed class WebRequestHandle
{
    internal ITransportCall? Call;
    /// <summary>
    /// Send sets this before the handle enters the list, so Update can call it without a check.
    /// </summary>
    internal Action<TransportAnswer> Done = null!;
    /// <summary>
    /// Update looks at this before it asks the transport, so a forced timeout wins even over an
    /// answer that has already arrived.
    /// </summary>
    internal bool IsTimeForced;

    /// <summary>Ends the request at its next check. A later answer is ignored.</summary>
    public void ForceTimeout()
    {
        IsTimeForced = true;
        Call?.ForceTimeout();
    }
}

/// <summary>Sends single requests. Each callback runs exactly once, on the main thread and never during the call.</summary>
/// <param name="own">Answers requests of a game without a server.</param>
public sealed class WebSender(IServerTransport? own = null)
{
    private const int GetTimeoutMs = 8000;
    private readonly List<WebRequestHandle> _running = [];

    /// <summary>Replaces the connection to all servers, to test bad ones.</summary>
    public Func<IServerTransport, IServerTransport>? Line { get; set; }

    /// <summary>
    /// A request leaves the list before its callback runs, so this can already be false inside the
    /// callback of the last one.
    /// </summary>
    public bool IsBusy => _running.Count > 0;

    public WebRequestHandle Get<T>(
        string url, EventCallback<T>? callback, IReadOnlyDictionary<string, string>? additionalHeaders = null, bool truncateVerboseLog = true,
        RequestLogLevel requestLogLevel = RequestLogLevel.Url, ResponseLogLevel responseLogLevel = ResponseLogLevel.OnlyError) =>
        GetRawResponse(url, Read(callback), additionalHeaders, truncateVerboseLog, requestLogLevel, responseLogLevel);

    public WebRequestHandle GetRawResponse(
        string url, EventCallback<string>? callback, IReadOnlyDictionary<string, string>? additionalHeaders = null, bool truncateVerboseLog = true,
        RequestLogLevel requestLogLevel = RequestLogLevel.Url, ResponseLogLevel responseLogLevel = ResponseLogLevel.OnlyError, int timeoutMs = GetTimeoutMs) =>
        Send(new("GET", url, additionalHeaders ?? new Dictionary<string, string>(), null, timeoutMs), null, callback, truncateVerboseLog, requestLogLevel, responseLogLevel, true);

    public WebRequestHandle Post<T>(
        string url, object postData, EventCallback<T>? callback, int timeoutMs, IReadOnlyDictionary<string, string>? additionalHeaders = null, string contentType = "application/json",
        bool truncateVerboseLog = true, RequestLogLevel requestLogLevel = RequestLogLevel.Url, ResponseLogLevel responseLogLevel = ResponseLogLevel.OnlyError,
        RequestCompressionMode requestCompressionMode = RequestCompressionMode.None, bool logTimeouts = true, Func<TransportRequest, TransportRequest>? createWwwRequest = null) =>
        PostRawResponse(
            url, postData, Read(callback), timeoutMs, additionalHeaders, contentType, truncateVerboseLog, requestLogLevel, responseLogLevel, requestCompressionMode, logTimeouts, createWwwRequest);

    /// <summary>
    /// The answer's text is dropped unread, so any status from 200 to 299 is a success here, even
    /// with an empty body that Post with a record type would report as InvalidResponse.
    /// </summary>
    public WebRequestHandle Post(string url, object postData, WebCallback? callback, int timeoutMs) =>
        PostRawResponse(url, postData, (_, error) => callback?.Invoke(error), timeoutMs);

    /// <param name="postData">The data as text or bytes.</param>
    /// <param name="createWwwRequest">Can change the request before it is sent.</param>
    public WebRequestHandle PostRawResponse(
        string url, object postData, EventCallback<string>? callback, int timeoutMs, IReadOnlyDictionary<string, string>? additionalHeaders = null, string contentType = "application/json",
        bool truncateVerboseLog = true, RequestLogLevel requestLogLevel = RequestLogLevel.Url, ResponseLogLevel responseLogLevel = ResponseLogLevel.OnlyError,
        RequestCompressionMode requestCompressionMode = RequestCompressionMode.None, bool logTimeouts = true, Func<TransportRequest, TransportRequest>? createWwwRequest = null,
        Enum? category = null)
    {
        // Names ignore case, so a caller's "content-type" replaces the default instead of adding a
        // second header.
        Dictionary<string, string> headers = new(StringComparer.OrdinalIgnoreCase) { ["Content-Type"] = contentType };
        foreach (var (name, value) in additionalHeaders ?? new Dictionary<string, string>()) headers[name] = value;
        var text = postData as string;
        // Objects aren't serialized here. Anything but text, bytes or null throws
        // InvalidCastException during the call, before a request exists.
        var body = text is null ? (byte[])postData : Encoding.UTF8.GetBytes(text);
        // Bytes are sent as they are, even if Gzip is requested, and then get no Content-Encoding
        // header.
        if (text is not null && requestCompressionMode == RequestCompressionMode.Gzip)
        {
            body = ZipUtil.GzipCompress(text);
            headers["Content-Encoding"] = "gzip";
        }
        TransportRequest request = new("POST", url, headers, body, timeoutMs);
        // The log gets the text as it was before compression and before any change by
        // createWwwRequest, while address, headers and body come from the changed request.
        return Send(createWwwRequest?.Invoke(request) ?? request, text, callback, truncateVerboseLog, requestLogLevel, responseLogLevel, logTimeouts, category);
    }

    /// <summary>Has to be called once a frame. It handles the answers.</summary>
    public void Update()
    {
        // Only the present requests are checked, because callbacks may add new ones.
        for (int i = 0, count = _running.Count; i < count; i++)
        {
            var request = _running[i];
            var answer = request.IsTimeForced ? TransportAnswer.Late : request.Call!.TakeAnswer();
            if (answer is null) continue;
            // Removing before Done keeps a request from being finished twice if its callback
            // throws. Example: with A, B and C running, count is 3. When A is done, i becomes -1
            // and count 2, so the loop goes on with B at index 0. If A's callback sends D, it
            // lands at index 2 and waits for the next Update.
            _running.RemoveAt(i--);
            count--;
            request.Done(answer);
        }
    }

    private WebRequestHandle Send(
        TransportRequest request, string? text, EventCallback<string>? callback, bool truncate, RequestLogLevel requestLogLevel, ResponseLogLevel responseLogLevel, bool logTimeouts,
        Enum? category = null)
    {
        // Taken even if the request itself isn't logged, because its answer may be.
        var id = WwwWebHelper.GetRequestId();
        category ??= CommonLogCategory.Network;
        if (requestLogLevel != RequestLogLevel.Skip)
        {
            var body = requestLogLevel == RequestLogLevel.Full ? "\r\n" + text : "";
            QMLogger.LogDebug($"[{id}] {(request.Method == "GET" ? "Get" : "Post")}:  {WwwWebHelper.GetShown(request.Url)}{body}", category);
        }
        WebRequestHandle handle = new();
        handle.Done = answer =>
        {
            // logTimeouts silences only the log; the callback still gets the error.
            if (logTimeouts || !answer.TimedOut) WwwWebHelper.LogResponse(request, answer, id, responseLogLevel, truncate, category);
            var answered = Encoding.UTF8.GetString(answer.Body);
            // This has to come before the check for status 0, because a late answer has that
            // status too and would be reported as unreachable.
            if (answer.TimedOut) callback?.Invoke(null, TransportErrors.New(TransportErrors.ClientTimeout));
            else if (answer.StatusCode == 0) callback?.Invoke(null, TransportErrors.New(TransportErrors.Unreachable));
            else if (answer.StatusCode is < 200 or > 299) callback?.Invoke(null, TransportErrors.New(TransportErrors.Http + answer.StatusCode, answered));
            else callback?.Invoke(answered, null);
        };
        // An address with an unknown scheme gets a transport that answers "unreachable", so the
        // callback still learns of it through Update and not by an exception here.
        var transport = ServerTransport.For(request.Url, own);
        handle.Call = (Line?.Invoke(transport) ?? transport).Send(request);
        _running.Add(handle);
        return handle;
    }

    private static EventCallback<string> Read<T>(EventCallback<T>? callback) => (text, error) =>
    {
        T? record = default;
        if (error is null)
        {
            try
            {
                record = ServerJson.Read<T>(text!);
                // Blank text or the JSON value null is read without an exception but gives no
                // record. The error has no debugMessage, which tells it apart from unreadable text
                // below.
                if (record is null) error = TransportErrors.New(TransportErrors.InvalidResponse);
            }
            catch (Exception e) when (ServerJson.IsUnreadable(e))
            {
                error = TransportErrors.New(TransportErrors.InvalidResponse, e.Message);
            }
        }
        // Outside the try, so that an exception thrown by the callback isn't mistaken for an
        // unreadable answer.
        callback?.Invoke(record, error);
    };
}

public static class WwwWebHelper
{
    private const int LongestShown = 500;
    /// <summary>
    /// Chosen once per process, because the numbers start at 1 again in each run.
    /// </summary>
    private static readonly string _prefix = Guid.NewGuid().ToString("N")[..4];
    private static int _number;

    /// <summary>Returns an ID by which a request and its answer can be found in the log.</summary>
    public static string GetRequestId() => $"{_prefix}_{Interlocked.Increment(ref _number)}";

    /// <summary>The parts of an address that are followed by secrets. Logs are sent to others, so these are removed.</summary>
    private static readonly string[] _beforeSecrets = ["/gameevents/", "/longpoll/state/"];

    /// <summary>
    /// Cuts at the first entry of the list that occurs and puts its name back without the last
    /// slash: "/v1/gameevents/abc" becomes "/v1/gameevents". If none occurs, the default tuple has
    /// a null Name, the pattern fails and the address is returned whole.
    /// </summary>
    public static string GetShown(string url) => _beforeSecrets.Select(it => (Name: it, At: url.IndexOf(it, StringComparison.Ordinal))).FirstOrDefault(it => it.At >= 0) is { Name: { } name, At: var at }
        ? url[..at] + name.TrimEnd('/') : url;

    public static void LogResponse(TransportRequest request, TransportAnswer answer, string requestId, ResponseLogLevel responseLogLevel, bool truncate, Enum category)
    {
        var isGood = answer.StatusCode is >= 200 and <= 299;
        // Status 0 doesn't count as good, so timeouts and missing answers pass OnlyError and are
        // logged as warnings.
        if (responseLogLevel == ResponseLogLevel.Skip || isGood && responseLogLevel == ResponseLogLevel.OnlyError) return;
        var body = LogSecrets.Hide(Encoding.UTF8.GetString(answer.Body));
        // The limit applies to the text after hiding, which may differ in length from the answer.
        if (truncate && body.Length > LongestShown) body = body[..LongestShown] + "…";
        if (isGood) QMLogger.LogDebug($"[{requestId}] Answer:  {body}", category);
        else QMLogger.LogWarning($"[{requestId}] {(answer.TimedOut ? "timed out" : answer.StatusCode == 0 ? "no answer" : $"status {answer.StatusCode}")}: {GetShown(request.Url)} {body}", category);
    }
}
