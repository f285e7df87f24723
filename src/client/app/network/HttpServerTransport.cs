using System.Collections.Concurrent;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Text;

namespace KalnClient;

/// <summary>Servers in the network. Requests run beside the game, which takes their answers when it is ready for them.</summary>
public sealed class HttpServerTransport : IServerTransport
{
    /// <summary>More than any honest answer has.</summary>
    private const int LongestAnswer = 64 << 20;

    private readonly HttpClient _client = new(new SocketsHttpHandler
    {
        // Whoever answers with another address would get what was meant for the first one.
        AllowAutoRedirect = false, UseCookies = false, AutomaticDecompression = System.Net.DecompressionMethods.GZip, PooledConnectionLifetime = TimeSpan.FromMinutes(10),
    }) { Timeout = Timeout.InfiniteTimeSpan, MaxResponseContentBufferSize = LongestAnswer };

    public ITransportCall Send(TransportRequest request) => new Call(_client, request);
    public IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers) => new Socket(url, headers);

    private sealed class Call : ITransportCall
    {
        private readonly CancellationTokenSource _end;
        private readonly Task<TransportAnswer> _answer;

        public Call(HttpClient client, TransportRequest request)
        {
            _end = new(request.TimeoutMs);
            _answer = Task.Run(() => SendAsync(client, request));
        }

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
                    if (name.StartsWith("Content-", StringComparison.OrdinalIgnoreCase)) message.Content?.Headers.TryAddWithoutValidation(name, value);
                    else message.Headers.TryAddWithoutValidation(name, value);
                }
                using var response = await client.SendAsync(message, _end.Token).ConfigureAwait(false);
                return new((int)response.StatusCode, await response.Content.ReadAsByteArrayAsync(_end.Token).ConfigureAwait(false));
            }
            catch (OperationCanceledException)
            {
                return TransportAnswer.Late;
            }
            // The addresses come from settings and the answers from others: whatever is wrong with them, the game goes on.
            catch (Exception e) when (e is HttpRequestException or IOException or InvalidOperationException or NotSupportedException or FormatException)
            {
                return TransportAnswer.Unreachable;
            }
        }
    }

    private sealed class Socket : IMessageSocket
    {
        private const int LongestText = 4 << 20, MostWaiting = 10_000;
        private static readonly TimeSpan _pingTime = TimeSpan.FromSeconds(10);

        private readonly ConcurrentQueue<Action> _happened = [];
        private readonly BlockingCollection<string> _toSend = new(MostWaiting);
        private readonly CancellationTokenSource _end = new();
        private readonly ClientWebSocket _socket = new();
        private readonly string _url;
        private readonly KeyValuePair<string, string>[] _headers;
        private bool _isStarted;

        public event Action? Opened;
        public event Action<string>? Received;
        public event Action? Closed;
        public event Action<bool>? Failed;

        public Socket(string url, IReadOnlyDictionary<string, string> headers)
        {
            _socket.Options.KeepAliveInterval = _pingTime;
            (_url, _headers) = (url, [.. headers]);
        }

        /// <summary>A line that takes no more texts is as good as closed.</summary>
        public void SendText(string text)
        {
            try
            {
                if (!_toSend.TryAdd(text)) Close();
            }
            catch (InvalidOperationException)
            {
                // It has ended, which Update tells.
            }
        }

        public void Close() => _end.Cancel();

        public void Update()
        {
            if (!_isStarted)
            {
                _isStarted = true;
                _ = Task.Run(RunAsync);
            }
            while (_happened.TryDequeue(out var tell)) tell();
        }

        /// <summary>An open line keeps the way in which it was opened.</summary>
        public void SetPing(bool on)
        {
            if (!_isStarted) _socket.Options.KeepAliveTimeout = on ? _pingTime : Timeout.InfiniteTimeSpan;
        }

        private async Task RunAsync()
        {
            try
            {
                foreach (var (name, value) in _headers) _socket.Options.SetRequestHeader(name, value);
                await _socket.ConnectAsync(new(_url), _end.Token).ConfigureAwait(false);
                _happened.Enqueue(() => Opened?.Invoke());
                _ = Task.Run(SendAllAsync);
                var buffer = new byte[16 << 10];
                using MemoryStream text = new();
                while (true)
                {
                    var part = await _socket.ReceiveAsync(buffer.AsMemory(), _end.Token).ConfigureAwait(false);
                    if (part.MessageType == WebSocketMessageType.Close || text.Length + part.Count > LongestText || _happened.Count > MostWaiting) break;
                    text.Write(buffer, 0, part.Count);
                    if (!part.EndOfMessage) continue;
                    var received = Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length);
                    _happened.Enqueue(() => Received?.Invoke(received));
                    text.SetLength(0);
                }
                _happened.Enqueue(() => Closed?.Invoke());
            }
            catch (OperationCanceledException)
            {
                _happened.Enqueue(() => Closed?.Invoke());
            }
            catch (Exception e) when (e is WebSocketException or HttpRequestException or IOException or InvalidOperationException or FormatException or ArgumentException)
            {
                var isUnreachable = e.GetBaseException() is SocketException;
                _happened.Enqueue(() => Failed?.Invoke(isUnreachable));
            }
            finally
            {
                _toSend.CompleteAdding();
                _socket.Dispose();
            }
        }

        private async Task SendAllAsync()
        {
            try
            {
                foreach (var text in _toSend.GetConsumingEnumerable(_end.Token))
                    await _socket.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, _end.Token).ConfigureAwait(false);
            }
            catch (Exception e) when (e is OperationCanceledException or WebSocketException or ObjectDisposedException or IOException or InvalidOperationException)
            {
                // Whoever reads notices it too and tells.
            }
        }
    }
}
