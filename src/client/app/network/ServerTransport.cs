namespace KalnClient;

/// <summary>The only door to a server. What a server is asked and answers is written down in <c>README.md</c> beside this file.</summary>
public interface IServerTransport
{
    /// <summary>The answer never comes within the call.</summary>
    ITransportCall Send(TransportRequest request);
    IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers);
}

/// <param name="Body">None for one that only asks.</param>
/// <param name="SilenceMs">Until the answer has to begin, where it may be long. Whoever takes a request and then says nothing is not waited for as long as a large file.</param>
public sealed record TransportRequest(string Method, string Url, IReadOnlyDictionary<string, string> Headers, byte[]? Body, int TimeoutMs, int SilenceMs = Timeout.Infinite);

/// <param name="StatusCode">0 when nobody answered.</param>
public sealed record TransportAnswer(int StatusCode, byte[] Body, bool TimedOut = false)
{
    public static readonly TransportAnswer Unreachable = new(0, []), Late = new(0, [], TimedOut: true);
}

public interface ITransportCall
{
    /// <summary>None while it runs. Asked once a frame, on the main thread.</summary>
    TransportAnswer? TakeAnswer();

    /// <summary>Whoever asked waits no longer; an answer that comes later is dropped.</summary>
    void ForceTimeout();
}

/// <summary>A line on which both sides send texts whenever they like.</summary>
public interface IMessageSocket
{
    event Action? Opened;
    event Action<string>? Received;
    event Action? Closed;

    /// <summary>Tells whether the network could not be reached at all.</summary>
    event Action<bool>? Failed;

    void SendText(string text);
    void Close();

    /// <summary>Raises the events for all that has come since, on the main thread.</summary>
    void Update();

    /// <summary>Notices sooner that the other side is gone.</summary>
    void SetPing(bool on);
}

/// <summary>Which transport leads to an address follows from how the address begins.</summary>
public static class ServerTransport
{
    /// <summary>Nobody is there.</summary>
    public const string OfflineScheme = "offline";

    private static readonly HttpServerTransport _http = new();

    /// <param name="own">What this player's game reaches without a network.</param>
    public static IServerTransport For(string url, IServerTransport? own) => url[..Math.Max(0, url.IndexOf("://", StringComparison.Ordinal))] switch
    {
        "http" or "https" or "ws" or "wss" => _http, LocalBackend.Scheme when own is not null => own, _ => Offline.Instance,
    };

    private sealed class Offline : IServerTransport, ITransportCall, IMessageSocket
    {
        public static readonly Offline Instance = new();

        public event Action? Opened { add { } remove { } }
        public event Action<string>? Received { add { } remove { } }
        public event Action? Closed { add { } remove { } }
        public event Action<bool>? Failed;

        public ITransportCall Send(TransportRequest request) => this;
        public TransportAnswer TakeAnswer() => TransportAnswer.Unreachable;
        public void ForceTimeout() { }
        public IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers) => new Offline();
        public void SendText(string text) { }
        public void Close() => Failed = null;
        public void SetPing(bool on) { }

        public void Update()
        {
            var failed = Failed;
            Failed = null;
            failed?.Invoke(true);
        }
    }
}
