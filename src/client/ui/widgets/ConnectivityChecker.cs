#nullable disable annotations
using Engine;

namespace KalnClient;

/// <summary>Tells the widget around it whether the server can be reached, and shows a sign while it cannot.</summary>
public sealed class ConnectivityChecker : Behaviour
{
    internal SceneObject NoConnectionIcon;
    private bool _isFollowing, _isShowingOnline = true;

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
        _isShowingOnline = online ?? Globals.Get()?.gameServices?.connectionService.IsOnline() ?? true;
        NoConnectionIcon?.SetActive(!_isShowingOnline);
        OnVisualConnectivityChanged.Send(_isShowingOnline);
    }

    protected override void OnDestroyed() => StopFollowing();

    private void OnConnectivityChanged(bool online)
    {
        if (online != _isShowingOnline) Show(online);
    }

    private void StopFollowing()
    {
        if (_isFollowing) GlobalEvents.onConnectivityChanged -= OnConnectivityChanged;
        _isFollowing = false;
    }
}
