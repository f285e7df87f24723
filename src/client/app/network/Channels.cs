using System.Net.NetworkInformation;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Keeps a websocket open for as long as it is needed.</summary>
/// <param name="url">Returns the address. It is called for each connection, because the server may change.</param>
/// <param name="connectsOnFirstMessage">Whether the server needs some time before it handles an open connection.</param>
/// <param name="open">Opens the connection.</param>
public sealed class WebsocketController(
    Func<string> url, bool connectsOnFirstMessage, Func<IFeatureUnlocker?> featureUnlocker, Func<string, IReadOnlyDictionary<string, string>, IMessageSocket> open) : AConnectionController
{
    private const int StepsBetweenTries = 60;

    private IReadOnlyDictionary<string, string> _headers = new Dictionary<string, string>();
    private IMessageSocket? _socket;
    private bool _staysConnected, _pings;
    private int _steps;

    /// <summary>Whether the connection is for live matches, where a loss has to be noticed sooner. It is set before the connection opens.</summary>
    public bool IsForMatches { private get; init; }

    public override void StartConnection(Dictionary<string, string> headers, string reason)
    {
        QMLogger.LogDebug($"Connecting: {reason}", CommonLogCategory.Network);
        (_headers, _staysConnected, _steps) = (headers, true, 0);
        End(ConnectionStatus.NotConnected);
        Open();
    }

    public override void StopConnection()
    {
        _staysConnected = false;
        End(ConnectionStatus.NotConnected);
    }

    /// <summary>Closes the connection without telling the listeners, who no longer exist.</summary>
    public void HangUp()
    {
        _staysConnected = false;
        _socket?.Close();
    }

    public override bool Send(string text)
    {
        if (_socket is null) return false;
        QMLogger.LogDebug($"[{TimeManager.CurrentClientTimeUtcNoTimeTravel():u}] Sending message: {text}", CommonLogCategory.Network);
        _socket.SendText(text);
        return true;
    }

    public override bool IsDeviceOffline => !(Uri.TryCreate(url(), UriKind.Absolute, out var address) && address.IsLoopback) && !NetworkInterface.GetIsNetworkAvailable();

    public override void Update()
    {
        if (++_steps % StepsBetweenTries == 0 && _socket is null && _staysConnected) Open();
        _socket?.Update();
    }

    public override void SetPingForTimeoutDetection(bool on)
    {
        if (featureUnlocker()?.UseWebsocketTimeout() != true) return;
        _pings = on;
        _socket?.SetPing(on);
    }

    private void Open()
    {
        var socket = _socket = open(url(), _headers);
        SetStatus(ConnectionStatus.Connecting);
        if (_pings || featureUnlocker() is { } unlocks && (unlocks.UseWebSocketCustomPing() || IsForMatches && unlocks.UseWebsocketTimeout())) socket.SetPing(true);
        socket.Opened += () =>
        {
            if (_socket == socket && !connectsOnFirstMessage) SetStatus(ConnectionStatus.Connected);
        };
        socket.Received += text =>
        {
            if (_socket != socket) return;
            if (Status != ConnectionStatus.Connected) SetStatus(ConnectionStatus.Connected);
            Tell(text);
        };
        socket.Closed += () =>
        {
            if (_socket == socket) End(ConnectionStatus.NotConnected);
        };
        socket.Failed += isUnreachable =>
        {
            if (_socket == socket) End(isUnreachable ? ConnectionStatus.Offline : ConnectionStatus.NotConnected);
        };
    }

    private void End(ConnectionStatus status)
    {
        if (_socket is null) return;
        var socket = _socket;
        _socket = null;
        socket.Close();
        SetStatus(status);
    }
}

/// <summary>Passes on the server's messages, by channel and in their order.</summary>
public sealed class ChannelManager : IChannelManager, IConnectionMessageListener, IWebSocketConnectionStatusListener
{
    /// <summary>The headers that tell the server which channels to send, and from which number on.</summary>
    public const string ChannelIds = "channelIds", ChannelSeqs = "channelSeqs";
    private const string UserId = "userId", SessionId = "sessionId";

    private readonly Dictionary<ChannelType, IChannelEventHandler> _handlers = [];
    private readonly List<IWebSocketConnectionStatusListener> _statusListeners = [];
    private readonly List<ChannelDefinition> _definitions = [];

    /// <summary>The headers. The connection uses the same object, so it continues at the right number after a loss.</summary>
    private readonly Dictionary<string, string> _headers = [];
    private IConnectionController? _controller;
    private Func<(string UserId, string SessionId)>? _getUser;
    private string _connectedChannels = "";

    /// <summary>Starts the connection. It has to be called when there is a session. Requests before that are only stored.</summary>
    public void Init(IConnectionController controller, Func<(string UserId, string SessionId)> getUser)
    {
        (_controller, _getUser) = (controller, getUser);
        controller.AddOnMessageReceivedListener(this);
        controller.SetStatusListener(this);
        if (_definitions.Count > 0) Connect("first connection");
    }

    /// <summary>Opens a new connection for a new session.</summary>
    public void Reconnect()
    {
        if (_definitions.Count > 0) Connect("new session");
    }

    public void FixedUpdate() => _controller?.Update();

    public void AddChannelEventListener(ChannelType channelType, IChannelEventHandler handler) => _handlers[channelType] = handler;

    public void UpdateChannels(List<ChannelDefinition> channelDefinitions, bool forceReconnect)
    {
        // Each feature replaces only its own channels.
        foreach (var definition in channelDefinitions)
        {
            if (_definitions.FindIndex(channel => channel.type == definition.type) is >= 0 and var i) _definitions[i] = definition;
            else _definitions.Add(definition);
        }
        if (forceReconnect || Name() != _connectedChannels) Connect("other channels");
        else WriteHeaders();
    }

    public void UpdateChannelSeq(ChannelType channelType, long seq, bool forceReconnection)
    {
        var i = _definitions.FindIndex(channel => channel.type == channelType);
        if (i < 0) return;
        _definitions[i] = _definitions[i] with { seq = seq };
        if (forceReconnection) Connect("an event is missing");
        else WriteHeaders();
    }

    public void CloseChannels(List<ChannelType> channelTypes)
    {
        if (_definitions.RemoveAll(channel => channelTypes.Contains(channel.type)) > 0) Connect("channels were closed");
    }

    public bool HasActiveChannel(ChannelType channelType) => _definitions.Exists(channel => channel.type == channelType);

    public void AddConnectionStatusListener(IWebSocketConnectionStatusListener listener)
    {
        if (!_statusListeners.Contains(listener)) _statusListeners.Add(listener);
    }

    public void HandleOnConnectionStatusChanged(ConnectionStatus status)
    {
        foreach (var listener in _statusListeners.ToArray()) listener.HandleOnConnectionStatusChanged(status);
    }

    public void HandleOnMessageFromConnectionReceived(string json)
    {
        ChannelMessageSequenceDto? message;
        try
        {
            message = ServerJson.Read<ChannelMessageSequenceDto>(json);
        }
        catch (Exception e) when (ServerJson.IsUnreadable(e))
        {
            QMLogger.LogWarning($"A pushed message was dropped: {e.Message}", CommonLogCategory.Network);
            return;
        }
        foreach (var (type, events) in message?.events ?? [])
        {
            if (!_handlers.TryGetValue(type, out var handler)) continue;
            foreach (var pushed in events ?? [])
            {
                if (!IsTaken(handler, pushed)) break;
            }
        }
    }

    /// <summary>Passes a message on. If it fails, the following ones are still delivered.</summary>
    private static bool IsTaken(IChannelEventHandler handler, EventDto pushed)
    {
        try
        {
            return handler.HandleOnChannelEventReceived(pushed);
        }
        catch (Exception e)
        {
            QMLogger.LogError($"A pushed event could not be used: {e}");
            return true;
        }
    }

    private void Connect(string reason)
    {
        _connectedChannels = Name();
        if (_controller is null) return;
        WriteHeaders();
        if (_definitions.Count == 0) _controller.StopConnection();
        else _controller.StartConnection(_headers, reason);
    }

    private void WriteHeaders()
    {
        if (_getUser is null) return;
        (_headers[UserId], _headers[SessionId]) = _getUser();
        (_headers[ChannelIds], _headers[ChannelSeqs]) = (Name(), string.Join(',', _definitions.Select(channel => channel.seq)));
    }

    private string Name() => string.Join(',', _definitions.Select(channel => $"{channel.type}:{channel.id}"));
}
