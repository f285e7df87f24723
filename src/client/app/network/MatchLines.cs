using System.Net.Sockets;
using System.Text;
using System.Threading.Channels;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// A connection between two games on this machine, which exchange texts line by line. Only games of the same user can open one. If too many texts are waiting, the connection is closed, so that neither side has to wait.
/// </summary>
internal sealed class MatchLine : IDisposable
{
    /// <summary>The number of received texts that can wait. Then the sender has to wait until the game has taken some.</summary>
    public const int MostReceived = 16;
    private const int MostWaiting = 1000, LongestText = 1 << 20;

    private readonly Channel<string> _received = Channel.CreateBounded<string>(MostReceived), _sent = Channel.CreateBounded<string>(MostWaiting);
    private readonly Backlog _unread = new();
    private readonly Socket _socket;
    private readonly Task _writing;
    private volatile bool _isOpen = true;

    public MatchLine(Socket socket)
    {
        _socket = socket;
        NetworkStream stream = new(socket, ownsSocket: true);
        _writing = Task.Run(() => WriteAsync(stream));
        _ = Task.Run(() => ReadAsync(new(stream, Encoding.UTF8)));
    }

    /// <summary>Whether the connection is open, or some of its texts haven't been read yet.</summary>
    public bool IsOpen => _isOpen || _received.Reader.Count > 0;

    public bool TryReceive(out string text) => _received.Reader.TryRead(out text!);

    public bool Send(string text)
    {
        if (_isOpen && _unread.Add(text) && _sent.Writer.TryWrite(text)) return true;
        Close();
        return false;
    }

    public void Dispose()
    {
        // The last texts are still sent if the other side is reading.
        _sent.Writer.TryComplete();
        if (_isOpen) _writing.Wait(TimeSpan.FromMilliseconds(200));
        Close();
    }

    private void Close()
    {
        _isOpen = false;
        _sent.Writer.TryComplete();
        _socket.Dispose();
    }

    private async Task WriteAsync(NetworkStream stream)
    {
        try
        {
            await foreach (var text in _sent.Reader.ReadAllAsync())
            {
                await stream.WriteAsync(Encoding.UTF8.GetBytes(text + "\n"));
                _unread.Remove(text);
            }
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException)
        {
            _isOpen = false;
        }
    }

    private async Task ReadAsync(StreamReader reader)
    {
        try
        {
            StringBuilder line = new();
            var buffer = new char[4096];
            while (await reader.ReadAsync(buffer) is > 0 and var count)
            {
                for (var rest = buffer.AsMemory(0, count); !rest.IsEmpty;)
                {
                    var end = rest.Span.IndexOf('\n');
                    line.Append(end < 0 ? rest : rest[..end]);
                    if (line.Length > LongestText) throw new IOException("This is no message.");
                    if (end < 0) break;
                    await _received.Writer.WriteAsync(line.ToString());
                    line.Clear();
                    rest = rest[(end + 1)..];
                }
            }
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException) { }
        Close();
    }
}

/// <summary>Counts the waiting text. A connection that isn't read would fill the memory.</summary>
internal sealed class Backlog
{
    private const int MostLetters = 32 << 20;

    private long _letters;

    /// <returns>False if there is too much text.</returns>
    public bool Add(string text) => Interlocked.Add(ref _letters, text.Length) <= MostLetters;
    public void Remove(string text) => Interlocked.Add(ref _letters, -text.Length);
}

/// <summary>Lets players of other games on this machine join live matches with this one.</summary>
public sealed class MatchHost : IDisposable
{
    private const int LongestPath = 100;

    /// <summary>The name of the socket.</summary>
    /// <exception cref="InvalidOperationException">There is no place that others cannot enter.</exception>
    public static string UsualPath
    {
        get
        {
            var folder = Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "kaln", "duel");
            var path = GetPathIn(folder);
            // The systems allow only short names for sockets.
            if (!Path.IsPathRooted(path) || Encoding.UTF8.GetByteCount(path) > LongestPath) path = GetPathIn(folder = Path.Combine(Path.GetTempPath(), $"kaln-duel-{Environment.UserName}"));
            KeepToUser(folder);
            return path;
        }
    }

    private static string GetPathIn(string folder) => Path.Combine(folder, "line");

    /// <summary>Makes sure that only this user can use the folder. Otherwise others could place a socket there and take part in the match.</summary>
    public static void KeepToUser(string folder)
    {
        const UnixFileMode Own = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;
        try
        {
            if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
            else
            {
                Directory.CreateDirectory(folder, Own);
                // An administrator could also use other users' folders, so the owner is checked.
                if (!FileStatus.IsOwn(folder)) throw new IOException("It belongs to somebody else.");
                File.SetUnixFileMode(folder, Own);
            }
            if (new DirectoryInfo(folder).LinkTarget != null) throw new IOException("It leads elsewhere.");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new InvalidOperationException($"games cannot meet in {folder}: {e.Message}");
        }
    }

    private sealed class Guest(MatchLine line, MemoryConnection connection) : IConnectionMessageListener
    {
        private bool _isKnown;

        /// <returns>False if the guest has left.</returns>
        public bool Update()
        {
            if (!_isKnown)
            {
                // The first line contains the guest's data.
                if (!line.TryReceive(out var channels)) return line.IsOpen;
                _isKnown = true;
                connection.AddOnMessageReceivedListener(this);
                connection.StartConnection(new() { ["channelIds"] = channels }, "Guest");
            }
            var isOpen = connection.IsNetworkThere = line.IsOpen;
            connection.Update();
            // The number is limited, because new texts may arrive as fast as they are read.
            for (var left = MatchLine.MostReceived; left > 0 && line.TryReceive(out var text); left--) connection.Send(text);
            return isOpen;
        }

        public void HandleOnMessageFromConnectionReceived(string json) => line.Send(json);
        public void Dispose() => line.Dispose();
    }

    private readonly Socket _door = new(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
    private readonly List<Guest> _guests = [];
    private readonly LocalMatches _matches;
    private readonly string _path;

    /// <exception cref="InvalidOperationException">Another game waits for a guest already.</exception>
    public MatchHost(LocalMatches matches, string path)
    {
        (_matches, _path) = (matches, path);
        if (MatchGuest.IsAnybodyAt(path)) throw new InvalidOperationException("another game on this machine waits for a guest already");
        // A game that was killed leaves its socket behind, which has to be removed.
        File.Delete(path);
        _door.Bind(new UnixDomainSocketEndPoint(path));
        if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(path, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        _door.Listen();
    }

    /// <summary>Has to be called once per fixed step.</summary>
    public void FixedUpdate()
    {
        while (_door.Poll(0, SelectMode.SelectRead))
        {
            MatchLine line = new(_door.Accept());
            line.Send(_matches.IntegrityConstant);
            _guests.Add(new(line, _matches.CreateConnection()));
        }
        _guests.RemoveAll(guest => !guest.Update());
    }

    public void Dispose()
    {
        foreach (var guest in _guests) guest.Dispose();
        _door.Dispose();
        File.Delete(_path);
    }
}

/// <summary>Connects the player to the matches of another game on this machine. A lost connection is opened again.</summary>
public sealed class MatchGuest(string path) : AConnectionController
{
    private const int MillisBetweenTries = 1000;

    private Dictionary<string, string>? _headers;
    private MatchLine? _line;
    private long _nextTry;

    /// <summary>Called with the constant for signatures each time when a connection opens, because a restarted game has another one.</summary>
    public Action<string>? Greeted { private get; init; }

    /// <returns>The constant for signatures; null if no game is waiting.</returns>
    public static string? AskForIntegrityConstant(string path)
    {
        using var line = Open(path);
        var limit = DateTime.UtcNow.AddSeconds(5);
        while (line?.IsOpen == true && DateTime.UtcNow < limit)
        {
            if (line.TryReceive(out var constant)) return constant;
            Thread.Sleep(10);
        }
        return null;
    }

    internal static bool IsAnybodyAt(string path)
    {
        using var line = Open(path);
        return line != null;
    }

    public override void StartConnection(Dictionary<string, string> headers, string reason)
    {
        Close();
        (_headers, _nextTry) = (headers, default);
        SetStatus(ConnectionStatus.Connecting);
    }

    public override void StopConnection()
    {
        _headers = null;
        Close();
        SetStatus(ConnectionStatus.NotConnected);
    }

    public override bool Send(string text) => Status == ConnectionStatus.Connected && _line?.Send(text) == true;

    public override void Update()
    {
        if (_line is { IsOpen: false })
        {
            Close();
            SetStatus(ConnectionStatus.NotConnected);
        }
        if (_line == null && _headers != null && TimeManager.Steady.Millis >= _nextTry)
        {
            _nextTry = TimeManager.Steady.Millis + MillisBetweenTries;
            _line = Open(path);
            _line?.Send(_headers["channelIds"]);
        }
        for (var left = MatchLine.MostReceived; left > 0 && _line?.TryReceive(out var text) == true; left--)
        {
            if (Status == ConnectionStatus.Connected) Tell(text);
            else
            {
                Greeted?.Invoke(text);
                SetStatus(ConnectionStatus.Connected);
            }
        }
    }

    private static MatchLine? Open(string path)
    {
        Socket socket = new(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
        try
        {
            socket.Connect(new UnixDomainSocketEndPoint(path));
            return new(socket);
        }
        catch (SocketException)
        {
            socket.Dispose();
            return null;
        }
    }

    private void Close()
    {
        _line?.Dispose();
        _line = null;
    }
}
