#nullable disable annotations
using System.Collections;
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Tells that something is on its way, once that takes a moment.</summary>
public sealed partial class LoadingViewManager : Behaviour
{
    private const float SecondsBeforeShown = 0.4f, DegreesPerSecond = 200;

    internal SceneObject LoadingView;
    private Routine _wait;

    public bool IsLoading { get; private set; }

    public void Init(GuiId guiId, IWidgetPool widgetPool, Action onRetry) => SetLoadingState(false);

    public void SetLoadingState(bool showAnimation, bool immediately = false)
    {
        Stop(_wait);
        _wait = null;
        IsLoading = showAnimation;
        LoadingView.SetActive(showAnimation && immediately);
        if (showAnimation && !immediately && ActiveAndEnabled) _wait = Run(ShowLater());
    }

    public static LoadingViewManager Create(EngineObject parent, float size)
    {
        var place = At(Shape.New<RectTransform>("Loading", "", parent), Align.MiddleCenter, 0, 0, size, size);
        var it = place.SceneObject.Add<LoadingViewManager>();
        it.LoadingView = Sign("again", "muted+30", place, Align.MiddleCenter, 0, 0, size).SceneObject;
        it.LoadingView.SetActive(false);
        return it;
    }

    // A wait that began while the widget was hidden.
    protected override void OnEnabled()
    {
        if (IsLoading && !LoadingView.ActiveSelf) _wait = Run(ShowLater());
    }

    protected override void OnFrame()
    {
        if (LoadingView.ActiveSelf) LoadingView.Transform.LocalAngles = new(0, 0, -Clock.Now * DegreesPerSecond % 360);
    }

    private IEnumerator ShowLater()
    {
        yield return new WaitSeconds(SecondsBeforeShown);
        LoadingView.SetActive(true);
    }
}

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
