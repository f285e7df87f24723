using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace KalnClient;

/// <summary>A websocket of either side. It reads and writes in the background, and passes everything on when the game is ready.</summary>
/// <param name="open">Opens the socket, with whether its loss has to be noticed soon. It is called once at the first update.</param>
internal sealed class WebSocketLine(Func<bool, CancellationToken, Task<WebSocket>> open) : IMessageSocket
{
    private const int LongestText = 4 << 20, MostWaiting = 10_000;

    /// <summary>The time without messages after which the other side is asked for a sign, and the time after which the connection counts as lost.</summary>
    public static readonly TimeSpan PingTime = TimeSpan.FromSeconds(10), LongestSilence = TimeSpan.FromSeconds(30);

    private readonly ConcurrentQueue<Action> _happened = [];
    private readonly Channel<string> _toSend = Channel.CreateBounded<string>(MostWaiting);
    private readonly Backlog _unsent = new(), _unread = new();
    private readonly CancellationTokenSource _end = new();
    private bool _isStarted, _isWatched;

    public event Action? Opened;
    public event Action<string>? Received;
    public event Action? Closed;
    public event Action<bool>? Failed;

    /// <summary>Sends a text. If too many are waiting, the connection is closed.</summary>
    public void SendText(string text)
    {
        if (!_unsent.Add(text) || !_toSend.Writer.TryWrite(text)) Close();
    }

    public void Close() => _end.Cancel();

    public void Update()
    {
        if (!_isStarted)
        {
            _isStarted = true;
            var isWatched = _isWatched;
            _ = Task.Run(() => RunAsync(isWatched));
        }
        // The number is limited, because new texts may arrive as fast as they are handled.
        for (var left = _happened.Count; left > 0 && _happened.TryDequeue(out var tell); left--) tell();
    }

    /// <summary>Sets whether a loss is noticed sooner. It has no influence on an open connection.</summary>
    public void SetPing(bool on) => _isWatched = on;

    private async Task RunAsync(bool isWatched)
    {
        try
        {
            using var socket = await open(isWatched, _end.Token).ConfigureAwait(false);
            _happened.Enqueue(() => Opened?.Invoke());
            _ = Task.Run(() => SendAllAsync(socket));
            var buffer = new byte[16 << 10];
            using MemoryStream text = new();
            while (true)
            {
                var part = await socket.ReceiveAsync(buffer.AsMemory(), _end.Token).ConfigureAwait(false);
                if (part.MessageType == WebSocketMessageType.Close || text.Length + part.Count > LongestText || _happened.Count > MostWaiting) break;
                text.Write(buffer, 0, part.Count);
                if (!part.EndOfMessage) continue;
                var received = Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length);
                if (!_unread.Add(received)) break;
                _happened.Enqueue(() =>
                {
                    _unread.Remove(received);
                    Received?.Invoke(received);
                });
                text.SetLength(0);
            }
            _happened.Enqueue(() => Closed?.Invoke());
        }
        catch (OperationCanceledException)
        {
            _happened.Enqueue(() => Closed?.Invoke());
        }
        catch (Exception e) when (e is WebSocketException or HttpRequestException or IOException or InvalidOperationException or FormatException or ArgumentException
            or HttpListenerException)
        {
            var isUnreachable = e.GetBaseException() is SocketException;
            _happened.Enqueue(() => Failed?.Invoke(isUnreachable));
        }
        finally
        {
            _toSend.Writer.TryComplete();
        }
    }

    private async Task SendAllAsync(WebSocket socket)
    {
        try
        {
            await foreach (var text in _toSend.Reader.ReadAllAsync(_end.Token).ConfigureAwait(false))
            {
                await socket.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, _end.Token).ConfigureAwait(false);
                _unsent.Remove(text);
            }
        }
        catch (Exception e) when (e is OperationCanceledException or WebSocketException or ObjectDisposedException or IOException or InvalidOperationException)
        {
            // The reading side notices the error and reports it.
        }
    }
}
