using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>
/// A server for developers and tests. It gives the same answers as the game without a server, but over the network, to several players, and with live matches between them. It trusts every request, so it only accepts those of this machine.
/// </summary>
public sealed class GameServer : IDisposable
{
    private const int MostWaiting = 1000, LongestRequest = 16 << 20;
    private const string MatchesFile = "matches.json";
    private static readonly TimeSpan _longestSending = TimeSpan.FromSeconds(30);

    /// <summary>Closing it writes to every open line, and some of them may be closing themselves just then.</summary>
    private readonly HttpListener _listener = new() { IgnoreWriteExceptions = true };
    private readonly ConcurrentQueue<(HttpListenerContext Context, Task<byte[]> Body)> _requests = [];
    private readonly Dictionary<string, LocalBackend> _players = [];
    private readonly List<Line> _lines = [];
    private readonly GameContent _content;
    private readonly string? _folder;

    /// <summary>A player whose backend knows the running live events.</summary>
    private readonly LocalPlayer _referee;
    private readonly LocalMatches _matches;

    /// <param name="port">The port; 0 for any free one.</param>
    /// <param name="integrityConstant">The constant of the players' <see cref="BuildSettings"/>.</param>
    /// <param name="folder">The folder for the players' data, relative to the data folder; null to save nothing.</param>
    /// <exception cref="HttpListenerException">Somebody else listens there.</exception>
    public GameServer(GameContent content, int port, string integrityConstant, IKalnLogger logger, string? folder = null)
    {
        (_content, _folder, _referee, Address) = (content, folder, new(content, null), $"http://localhost:{(port == 0 ? FindPort() : port)}");
        var player = _referee.Progression;
        _matches = new(
            content.Config, player.UnitProgression, () => new(player.UnitProgression, new(content.Config, content.Tiles), logger, id => content.Boards.Find(board => board.Id == id)),
            new TimeSource(), logger, new NoLogUploads(), player.LiveEventsProgression)
        { IsComputerJoining = false, IntegrityConstant = integrityConstant, Book = new(logger, folder == null ? null : SaveLoad.fullFilenameResolver.GetFullFilename(Path.Combine(folder, MatchesFile))) };
        _listener.Prefixes.Add(Address + "/");
        _listener.Start();
        _ = Task.Run(ListenAsync);
    }

    public string Address { get; }

    /// <summary>Gets the path and the text of each request, and can return an answer in place of the server's; null for the usual one.</summary>
    public Func<string, string, object?>? Instead { get; set; }

    public int PlayersInMatches => _lines.Count(line => line is Seat);

    /// <summary>Returns the backend of a player.</summary>
    public LocalBackend Of(string userId) => _players.TryGetValue(userId, out var known) ? known : _players[userId] = CreateBackend(userId);

    /// <summary>Answers the waiting requests and updates the matches. Has to be called all the time.</summary>
    public void Update()
    {
        while (_requests.TryDequeue(out var request))
        {
            var context = request.Context;
            try
            {
                Answer(context, request.Body.GetAwaiter().GetResult());
            }
            catch (Exception e)
            {
                // The sender may be gone, or may not be a game at all. The other players must not notice.
                QMLogger.LogWarning($"{context.Request.Url?.AbsolutePath} could not be answered: {e.Message}", CommonLogCategory.Network);
                context.Response.Abort();
            }
        }
        _referee.Update();
        _matches.FixedUpdate();
        _lines.RemoveAll(line => !line.Update());
    }

    /// <summary>Closes all connections, like a network that breaks down. The players' games open new ones.</summary>
    public void BreakLines()
    {
        foreach (var line in _lines) line.Socket.Close();
    }

    public void Dispose()
    {
        BreakLines();
        _listener.Close();
    }

    /// <summary>Finds a port below those that systems give to outgoing connections. One of these could take it before the server listens, or while it is being restarted.</summary>
    public static int FindPort()
    {
        for (var tries = 0; ; tries++)
        {
            var port = Random.Shared.Next(10_000, 32_000);
            try
            {
                using TcpListener free = new(IPAddress.Loopback, port);
                free.Start();
                return port;
            }
            catch (SocketException) when (tries < 100)
            {
                // Somebody else listens there.
            }
        }
    }

    /// <summary>Creates the backend of a player. Only ids in the server's own form become names of folders.</summary>
    private LocalBackend CreateBackend(string userId) =>
        new(_folder is not null && Guid.TryParse(userId, out var id) ? Path.Combine(_folder, id.ToString()) : null, _content, _referee.Show, new TimeSource()) { GetMatchEnd = _matches.GetEnd };

    private async Task ListenAsync()
    {
        try
        {
            while (_listener.IsListening) _ = TakeAsync(await _listener.GetContextAsync().ConfigureAwait(false));
        }
        catch (Exception e) when (e is HttpListenerException or ObjectDisposedException or InvalidOperationException)
        {
            // The server was closed.
        }
    }

    /// <summary>Reads a request. A sender that never finishes does not block the others.</summary>
    private async Task TakeAsync(HttpListenerContext context)
    {
        var body = ReadAsync(context.Request).WaitAsync(_longestSending);
        await Task.WhenAny(body).ConfigureAwait(false);
        _requests.Enqueue((context, body));
    }

    private static async Task<byte[]> ReadAsync(HttpListenerRequest request)
    {
        if (request.IsWebSocketRequest) return [];
        using MemoryStream body = new();
        var buffer = new byte[16 << 10];
        while (await request.InputStream.ReadAsync(buffer).ConfigureAwait(false) is > 0 and var count)
        {
            if (body.Length + count > LongestRequest) throw new InvalidDataException("It is too long");
            body.Write(buffer, 0, count);
        }
        return body.ToArray();
    }

    private void Answer(HttpListenerContext context, byte[] body)
    {
        var path = context.Request.Url!.AbsolutePath;
        var headers = context.Request.Headers.AllKeys.ToDictionary(name => name!, name => context.Request.Headers[name]!, StringComparer.OrdinalIgnoreCase);
        if (context.Request.IsWebSocketRequest)
        {
            WebSocketLine socket = new(async (_, _) => (await context.AcceptWebSocketAsync(null).ConfigureAwait(false)).WebSocket);
            _lines.Add(path == "/syncpvp" ? new Seat(socket, _matches.CreateConnection(), headers.GetValueOrDefault(ChannelManager.ChannelIds) ?? "")
                : new PushedLine(socket, Of(headers.GetValueOrDefault("userId") ?? "").OpenSocket(path, headers)));
            return;
        }
        var text = headers.GetValueOrDefault("Content-Encoding") == "gzip" ? ZipUtil.GzipDecompress(body) : Encoding.UTF8.GetString(body);
        var answer = Instead?.Invoke(path, text) is { } other ? new(200, Encoding.UTF8.GetBytes(ServerJson.ToText(other)))
            : Of(GetUserId(path, text)).Send(new(context.Request.HttpMethod, LocalBackend.Address + path, headers, body, 0)).TakeAnswer()!;
        context.Response.StatusCode = answer.StatusCode;
        context.Response.Close(answer.Body, false);
    }

    private static string GetUserId(string path, string text) => path.Split('/') switch
    {
        [_, "gameevents", var userId, ..] => Uri.UnescapeDataString(userId), [_, "playerevents", ..] => (string?)JObject.Parse(text)["userId"] ?? "", _ => "",
    };

    private abstract class Line
    {
        private bool _isOver;

        protected Line(WebSocketLine socket)
        {
            Socket = socket;
            socket.Closed += () => _isOver = true;
            socket.Failed += _ => _isOver = true;
        }

        public WebSocketLine Socket { get; }

        /// <returns>False if the player is gone.</returns>
        public bool Update()
        {
            Socket.Update();
            if (!_isOver) Pass();
            else End();
            return !_isOver;
        }

        protected abstract void Pass();
        protected abstract void End();
    }

    private sealed class PushedLine : Line
    {
        private readonly IMessageSocket _pushed;

        public PushedLine(WebSocketLine socket, IMessageSocket pushed) : base(socket)
        {
            _pushed = pushed;
            pushed.Received += socket.SendText;
        }

        protected override void Pass() => _pushed.Update();
        protected override void End() => _pushed.Close();
    }

    /// <summary>The connection of a player in a live match, or one who is looking for an opponent.</summary>
    private sealed class Seat : Line, IConnectionMessageListener, IWebSocketConnectionStatusListener
    {
        /// <summary>The messages that wait until the service has accepted the connection, as it may still know the player's previous one.</summary>
        private readonly Queue<string> _waiting = [];
        private readonly MemoryConnection _service;
        private bool _wasKnown;

        public Seat(WebSocketLine socket, MemoryConnection service, string channels) : base(socket)
        {
            _service = service;
            socket.Received += text =>
            {
                if (_waiting.Count < MostWaiting && text.Length <= MemoryMatchService.LongestMessage) _waiting.Enqueue(text);
                else socket.Close();
            };
            service.AddOnMessageReceivedListener(this);
            service.SetStatusListener(this);
            service.StartConnection(new() { [ChannelManager.ChannelIds] = channels }, "Player");
        }

        protected override void Pass()
        {
            _service.Update();
            while (_waiting.TryPeek(out var text) && _service.Send(text)) _waiting.Dequeue();
        }

        protected override void End() => _service.StopConnection();
        public void HandleOnMessageFromConnectionReceived(string json) => Socket.SendText(json);

        public void HandleOnConnectionStatusChanged(ConnectionStatus status)
        {
            if (status == ConnectionStatus.Connected) _wasKnown = true;
            // The service has removed the player.
            else if (_wasKnown) Socket.Close();
        }
    }
}
