using Engine;

namespace KalnClient;

/// <summary>Tells a widget whether the server can be reached, and shows an icon while it cannot.</summary>
public sealed class ConnectivityChecker : Behaviour
{
    internal SceneObject? NoConnectionIcon;
    private bool _isFollowing;

    public bool IsShowingOnline { get; private set; } = true;

    /// <summary>Called when the checker starts to follow the connection, and whenever that changes.</summary>
    public Signal<bool> OnVisualConnectivityChanged { get; } = new();

    public void Enable()
    {
        if (!_isFollowing) GlobalEvents.onConnectivityChanged += OnConnectivityChanged;
        _isFollowing = true;
        Show();
    }

    /// <summary>Stops following the connection, and shows the widget as if there were one.</summary>
    public void Disable()
    {
        StopFollowing();
        Show(true);
    }

    /// <param name="online">Whether to look connected; null uses the current state of the connection.</param>
    public void Show(bool? online = null)
    {
        IsShowingOnline = online ?? Globals.Get()?.gameServices?.connectionService.IsOnline() ?? true;
        NoConnectionIcon?.SetActive(!IsShowingOnline);
        OnVisualConnectivityChanged.Send(IsShowingOnline);
    }

    /// <summary>For developers: shows the widget as it looks with a connection, or without one.</summary>
    public void TestOnline() => Show(true);

    /// <inheritdoc cref="TestOnline"/>
    public void TestOffline() => Show(false);

    protected override void OnDestroyed() => StopFollowing();

    private void OnConnectivityChanged(bool online)
    {
        if (online != IsShowingOnline) Show(online);
    }

    private void StopFollowing()
    {
        if (_isFollowing) GlobalEvents.onConnectivityChanged -= OnConnectivityChanged;
        _isFollowing = false;
    }
}
