namespace KalnMeta;

public interface IConnectionMessageListener
{
    void HandleOnMessageFromConnectionReceived(string json);
}

/// <summary>Keeps a connection on which both sides send texts whenever they like. All that it tells comes within <see cref="Update"/>.</summary>
public interface IConnectionController
{
    /// <summary>Connects anew, and from now on whenever the connection is lost.</summary>
    void StartConnection(Dictionary<string, string> headers, string reason);
    void StopConnection();

    /// <summary>Once, however often it is added.</summary>
    void AddOnMessageReceivedListener(IConnectionMessageListener listener);

    /// <summary>The only one. Is told the current status at once.</summary>
    void SetStatusListener(IWebSocketConnectionStatusListener listener);

    /// <returns>False, with nothing sent, without a connection.</returns>
    bool Send(string text);

    /// <summary>Once per fixed step.</summary>
    void Update();

    /// <summary>Notices sooner that the other side is gone.</summary>
    void SetPingForTimeoutDetection(bool on);

    /// <summary>Nobody can be reached from here, whether the other side is there or not.</summary>
    bool IsDeviceOffline { get; }
}

/// <summary>Whom a connection tells about its texts and its status.</summary>
public abstract class AConnectionController : IConnectionController
{
    private readonly List<IConnectionMessageListener> _listeners = [];
    private IWebSocketConnectionStatusListener? _statusListener;

    protected ConnectionStatus Status { get; private set; } = ConnectionStatus.NotConnectedInitially;

    public abstract void StartConnection(Dictionary<string, string> headers, string reason);
    public abstract void StopConnection();
    public abstract bool Send(string text);
    public abstract void Update();
    public virtual void SetPingForTimeoutDetection(bool on) { }
    public virtual bool IsDeviceOffline => false;

    public void AddOnMessageReceivedListener(IConnectionMessageListener listener)
    {
        if (!_listeners.Contains(listener)) _listeners.Add(listener);
    }

    public void SetStatusListener(IWebSocketConnectionStatusListener listener)
    {
        _statusListener = listener;
        listener.HandleOnConnectionStatusChanged(Status);
    }

    protected void SetStatus(ConnectionStatus status)
    {
        Status = status;
        _statusListener?.HandleOnConnectionStatusChanged(status);
    }

    protected void Tell(string text)
    {
        foreach (var listener in _listeners) listener.HandleOnMessageFromConnectionReceived(text);
    }
}
