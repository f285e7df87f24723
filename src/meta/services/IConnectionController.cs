namespace KalnMeta;

public interface IConnectionMessageListener
{
    void HandleOnMessageFromConnectionReceived(string json);
}

/// <summary>Keeps a connection on which both sides can send texts at any time. All listeners are called within <see cref="Update"/>.</summary>
public interface IConnectionController
{
    /// <summary>Connects again, and from now on whenever the connection is lost.</summary>
    void StartConnection(Dictionary<string, string> headers, string reason);
    void StopConnection();

    /// <summary>Adds a listener, but only once.</summary>
    void AddOnMessageReceivedListener(IConnectionMessageListener listener);

    /// <summary>Sets the only listener for the status. It is told the current status at once.</summary>
    void SetStatusListener(IWebSocketConnectionStatusListener listener);

    /// <returns>False if there is no connection; nothing is sent then.</returns>
    bool Send(string text);

    /// <summary>Has to be called once in each fixed step.</summary>
    void Update();

    /// <summary>Sends messages more often, so that a lost connection is noticed sooner.</summary>
    void SetPingForTimeoutDetection(bool on);

    /// <summary>Whether the device itself has no network.</summary>
    bool IsDeviceOffline { get; }
}

/// <summary>Calls the listeners of a connection.</summary>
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
