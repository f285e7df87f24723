namespace KalnClient;

/// <summary>The only way to a server. Its requests and answers are described in the <c>README.md</c> beside this file.</summary>
public interface IServerTransport
{
    /// <summary>Sends a request. The answer never comes during the call.</summary>
    ITransportCall Send(TransportRequest request);
    IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers);
}

/// <param name="Body">Null for a request without data.</param>
/// <param name="SilenceMs">The milliseconds until a long answer has to begin. A server that doesn't answer at all is given up earlier than a large file.</param>
public sealed record TransportRequest(string Method, string Url, IReadOnlyDictionary<string, string> Headers, byte[]? Body, int TimeoutMs, int SilenceMs = Timeout.Infinite);

/// <param name="StatusCode">0 if there was no answer.</param>
public sealed record TransportAnswer(int StatusCode, byte[] Body, bool TimedOut = false)
{
    public static readonly TransportAnswer Unreachable = new(0, []), Late = new(0, [], TimedOut: true);
}

public interface ITransportCall
{
    /// <summary>Returns the answer; null while the request is running. It has to be called once a frame on the main thread.</summary>
    TransportAnswer? TakeAnswer();

    /// <summary>Ends the request. A later answer is ignored.</summary>
    void ForceTimeout();
}

/// <summary>A connection on which both sides can send texts at any time.</summary>
public interface IMessageSocket
{
    event Action? Opened;
    event Action<string>? Received;
    event Action? Closed;

    /// <summary>Raised with whether the network could not be reached at all.</summary>
    event Action<bool>? Failed;

    void SendText(string text);
    void Close();

    /// <summary>Raises the events for everything that has happened since the last call. It has to be called on the main thread.</summary>
    void Update();

    /// <summary>Sets whether a lost connection is noticed sooner.</summary>
    void SetPing(bool on);
}

/// <summary>Chooses the transport by the beginning of an address.</summary>
public static class ServerTransport
{
    /// <summary>The scheme for a server that can't be reached.</summary>
    public const string OfflineScheme = "offline";

    private static readonly HttpServerTransport _http = new();

    /// <param name="own">The transport for requests that this game answers itself.</param>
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
