/*
 * Runs web requests in the background and opens web sockets, all HTTP requests through one shared
 * client. Each request becomes a call object that starts at once and is polled for its answer, so
 * the game's thread never waits for the network. Time limits, a forced timeout and the usual
 * network errors end as special answers instead of exceptions. Sockets are only prepared here; the
 * line object gets a function that connects.
 */
using System.Net.WebSockets;

namespace KalnClient;

/// <summary>Sends requests over the network. They run in the background, and the game takes the answers when it is ready.</summary>
public sealed class HttpServerTransport : IServerTransport
{
    /// <summary>The greatest size of an answer in bytes.</summary>
    private const int LongestAnswer = 64 << 20;

    /// <summary>
    /// The client's own limit of 100 seconds is switched off, because each call brings its own
    /// limits.
    /// </summary>
    private readonly HttpClient _client = new(new SocketsHttpHandler
    {
        // A redirected request could reveal secrets to another server.
        AllowAutoRedirect = false, UseCookies = false, AutomaticDecompression = System.Net.DecompressionMethods.GZip, PooledConnectionLifetime = TimeSpan.FromMinutes(10),
    }) { Timeout = Timeout.InfiniteTimeSpan };

    public ITransportCall Send(TransportRequest request) => new Call(_client, request);

    public IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers)
    {
        // The headers are copied, because the caller may change them before the connection is open.
        KeyValuePair<string, string>[] sent = [.. headers];
        return new WebSocketLine((isWatched, end) => ConnectAsync(url, sent, isWatched, end));
    }

    /// <summary>
    /// Every call makes a new socket, since a ClientWebSocket can connect only once. The caller
    /// owns the returned one; after a failure it is disposed here.
    /// </summary>
    private static async Task<WebSocket> ConnectAsync(string url, KeyValuePair<string, string>[] headers, bool isWatched, CancellationToken end)
    {
        ClientWebSocket socket = new();
        try
        {
            socket.Options.KeepAliveInterval = WebSocketLine.PingTime;
            // A watched connection counts as lost sooner, when a ping stays unanswered for
            // PingTime.
            socket.Options.KeepAliveTimeout = isWatched ? WebSocketLine.PingTime : WebSocketLine.LongestSilence;
            foreach (var (name, value) in headers) socket.Options.SetRequestHeader(name, value);
            await socket.ConnectAsync(new(url), end).ConfigureAwait(false);
            return socket;
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    private sealed class Call : ITransportCall
    {
        private readonly CancellationTokenSource _end;
        private readonly Task<TransportAnswer> _answer;

        public Call(HttpClient client, TransportRequest request)
        {
            // The total time starts here, so waiting for a free thread counts too.
            _end = new(request.TimeoutMs);
            _answer = Task.Run(() => SendAsync(client, request));
        }

        /// <summary>
        /// Result is read only after completion, so this never blocks.
        /// </summary>
        public TransportAnswer? TakeAnswer() => _answer.IsCompleted ? _answer.Result : null;
        public void ForceTimeout() => _end.Cancel();

        private async Task<TransportAnswer> SendAsync(HttpClient client, TransportRequest request)
        {
            try
            {
                using HttpRequestMessage message = new(new(request.Method), request.Url);
                if (request.Body is not null) message.Content = new ByteArrayContent(request.Body);
                foreach (var (name, value) in request.Headers)
                {
                    // .NET accepts these headers only on the content. Without a body they are
                    // dropped.
                    if (name.StartsWith("Content-", StringComparison.OrdinalIgnoreCase)) message.Content?.Headers.TryAddWithoutValidation(name, value);
                    else message.Headers.TryAddWithoutValidation(name, value);
                }
                // SilenceMs limits only the wait for the answer's headers; the body may take the
                // rest of TimeoutMs.
                using var silence = CancellationTokenSource.CreateLinkedTokenSource(_end.Token);
                silence.CancelAfter(request.SilenceMs);
                using var response = await client.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, silence.Token).ConfigureAwait(false);
                // A body over 64 MiB, counted after unpacking, throws HttpRequestException and
                // ends as Unreachable.
                await response.Content.LoadIntoBufferAsync(LongestAnswer, _end.Token).ConfigureAwait(false);
                // A status such as 404 is a normal answer, not an error.
                return new((int)response.StatusCode, await response.Content.ReadAsByteArrayAsync(_end.Token).ConfigureAwait(false));
            }
            catch (OperationCanceledException)
            {
                return TransportAnswer.Late;
            }
            // The game continues after any error, because addresses and answers come from outside.
            catch (Exception e) when (e is HttpRequestException or IOException or InvalidOperationException or NotSupportedException or FormatException)
            {
                return TransportAnswer.Unreachable;
            }
        }
    }
}
