using Engine;

namespace KalnClient;

/// <summary>Tells the widget around it whether the server can be reached, and shows a sign while it cannot.</summary>
public sealed class ConnectivityChecker : Behaviour
{
    internal SceneObject? NoConnectionIcon;
    private bool _isFollowing;

    public bool IsShowingOnline { get; private set; } = true;

    /// <summary>Told when the checker starts to follow the connection, and whenever that changes.</summary>
    public Signal<bool> OnVisualConnectivityChanged { get; } = new();

    public void Enable()
    {
        if (!_isFollowing) GlobalEvents.onConnectivityChanged += OnConnectivityChanged;
        _isFollowing = true;
        Show();
    }

    /// <summary>From then on everything looks as if there were a connection.</summary>
    public void Disable()
    {
        StopFollowing();
        Show(true);
    }

    /// <param name="online">Left out, it is what the connection says now.</param>
    public void Show(bool? online = null)
    {
        IsShowingOnline = online ?? Globals.Get()?.gameServices?.connectionService.IsOnline() ?? true;
        NoConnectionIcon?.SetActive(!IsShowingOnline);
        OnVisualConnectivityChanged.Send(IsShowingOnline);
    }

    /// <summary>For whoever draws its place: how it looks with a connection, or without.</summary>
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
