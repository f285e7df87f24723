#nullable disable annotations
using Engine;

namespace KalnClient;

/// <summary>Greys out what cannot be used now, as long as there is a reason to.</summary>
public sealed partial class ImageDisabler : Behaviour
{
    private readonly HashSet<string> _reasons = [];

    public void Disable(string reason = "") => Change(() => _reasons.Add(reason));
    public void Enable(string reason = "") => Change(() => _reasons.Remove(reason));
    public void SetEnabled(bool enabled, string reason = "") => Change(() => enabled ? _reasons.Remove(reason) : _reasons.Add(reason));

    private void Change(Func<bool> change)
    {
        change();
        (Get<CanvasGroup>() ?? SceneObject.Add<CanvasGroup>()).Alpha = _reasons.Count > 0 ? 0.5f : 1;
    }
}

/// <summary>Tells a widget whether the game is connected.</summary>
public sealed partial class ConnectivityChecker : Behaviour
{
    /// <summary>Told when the checker starts to follow the connection, and whenever that changes.</summary>
    public Signal<bool> OnConnectivityChanged { get; } = new();
    private bool _isOnline = true, _isFollowing;

    public void Enable()
    {
        _isFollowing = true;
        OnConnectivityChanged.Send(_isOnline);
    }

    /// <summary>From then on everything looks as if there were a connection.</summary>
    public void Disable()
    {
        _isFollowing = false;
        OnConnectivityChanged.Send(true);
    }

    public void UpdateIsOnline(bool isOnline)
    {
        if (isOnline == _isOnline) return;
        _isOnline = isOnline;
        if (_isFollowing) OnConnectivityChanged.Send(isOnline);
    }
}
