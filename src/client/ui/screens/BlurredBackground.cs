using Engine;
using Engine.Views;
using KalnCore;

namespace KalnClient;

/// <summary>
/// A blurred picture of the screen, taken when the first popup opens. It lies directly behind the topmost popup, so that this one is read without the others below it. As it counts as an opaque screen, nothing behind it is rendered until the last popup closes, which saves a lot of time.
/// </summary>
public sealed class BlurredBackground : Behaviour, IScreenVisibility
{
    private const int Shrink = 10;

    /// <summary>The seconds to fade out. Until then the picture can be used again for the next popup.</summary>
    private const float FadeSeconds = 0.2f;

    private readonly ScreenVisibilityCallbackCollection _callbacks = new();

    /// <summary>The open popups, the lowest one first.</summary>
    private readonly List<IScreenVisibility> _screensActive = [];

    /// <summary>Popups that were already open when the picture was taken. When they are on top again the picture is hidden, as it would show them a second time.</summary>
    private readonly List<IScreenVisibility> _inPicture = [];
    private Func<int> _pageSince = null!;
    private RawImage _rawImage = null!;
    private CanvasGroup _canvasGroup = null!;
    private Vector2 _size;
    private int _taken;
    private bool _isWanted;
    private Tween? _fade;

    public RenderStatus RenderStatus => Get<Canvas>()!.Enabled ? RenderStatus.Rendering : RenderStatus.NotRendering;
    public ScreenStatus ScreenStatus => IsDisplayingRenderTexture() ? ScreenStatus.Enabled : ScreenStatus.Disabled;

    /// <summary>The picture is hidden behind pages that open above popups, as it would cover their stages.</summary>
    public bool ShouldDisableRenderingWhenBehindSomething => true;
    public OverlayType GetOverlayType() => OverlayType.Opaque;
    public bool ShouldBlurBackground() => false;
    public GuiId GetGuiId() => GuiId.BlurredBackground;
    public int SortingOrder() => ScreenVisibilitySortingOrder.CalculateSortingOrder(Get<Canvas>()!);

    /// <summary>Whether a popup is using the picture.</summary>
    public bool IsDisplayingRenderTexture() => _isWanted;

    /// <param name="pageSince">Returns the frame in which the page behind popups was last changed.</param>
    public static BlurredBackground Create(IScreenVisibilityManager manager, Func<int> pageSince)
    {
        var canvas = Pieces.Layer("BlurredBackground");
        canvas.KeepAcrossScenes = true;
        var it = canvas.Add<BlurredBackground>();
        it._pageSince = pageSince;
        it._canvasGroup = canvas.Add<CanvasGroup>();
        (it._canvasGroup.BlocksRaycasts, it._canvasGroup.Alpha) = (false, 0);
        it._rawImage = Shape.New<RawImage>("Picture", "", canvas).Stretch();
        canvas.SetActive(false);
        manager.Register(it);
        return it;
    }

    /// <summary>Shows the picture while this popup is open.</summary>
    public void Follow(IScreenVisibility popup)
    {
        var wasShown = false;
        popup.SubscribeToStartedShowing(_ =>
        {
            wasShown = true;
            ShowBlurredBackground(popup);
        });
        popup.SubscribeToFinishedShowing(_ =>
        {
            if (_isWanted) _callbacks.RaiseFinishedShowing(this);
        });
        popup.SubscribeToStartedHiding(_ =>
        {
            if (!wasShown) Log($"[Blur] Hiding an uninitialised screen {popup}");
            HideBlurredBackground(popup);
        });
    }

    /// <summary>Fades the picture out, for popups that fade out in their own time.</summary>
    public void HideCurrentBlurredBackgroundAnimated(float timeInS, Ease easeType)
    {
        Log($"[Blur] Hide current background blur. There are {_screensActive.Count} screens");
        while (_screensActive.Count > 0)
        {
            var last = _screensActive[^1];
            _screensActive.RemoveAt(_screensActive.Count - 1);
            Tell("Removed", last);
        }
        if (!_isWanted) return;
        Leave();
        _fade = Tween.To(_canvasGroup, () => _canvasGroup.Alpha, alpha => _canvasGroup.Alpha = alpha, 0, timeInS, easeType);
        _fade.Delta = static () => Clock.ReadingDelta;
    }

    public void DisableRendering() => Get<Canvas>()!.Enabled = false;
    public void EnableRendering() => Get<Canvas>()!.Enabled = true;

    public void SubscribeToBeforeStartedHiding(Action<IScreenVisibility> callback) => _callbacks.SubscribeToBeforeStartedHiding(callback);
    public void SubscribeToStartedHiding(Action<IScreenVisibility> callback) => _callbacks.SubscribeToStartedHiding(callback);
    public void SubscribeToFinishedHiding(Action<IScreenVisibility> callback) => _callbacks.SubscribeToFinishedHiding(callback);
    public void SubscribeToBeforeStartedShowing(Action<IScreenVisibility> callback) => _callbacks.SubscribeToBeforeStartedShowing(callback);
    public void SubscribeToStartedShowing(Action<IScreenVisibility> callback) => _callbacks.SubscribeToStartedShowing(callback);
    public void SubscribeToFinishedShowing(Action<IScreenVisibility> callback) => _callbacks.SubscribeToFinishedShowing(callback);
    public void SubscribeOneShotToFinishedHiding(Action<IScreenVisibility> callback) => _callbacks.SubscribeOneShotToFinishedHiding(callback);
    public void SubscribeOneShotToStartedHiding(Action<IScreenVisibility> callback) => _callbacks.SubscribeOneShotToStartedHiding(callback);
    public void SubscribeOneShotToFinishedShowing(Action<IScreenVisibility> callback) => _callbacks.SubscribeOneShotToFinishedShowing(callback);

    protected override void OnFrame()
    {
        // The picture does not fit a window of another shape. Popups may also have been destroyed with their scene.
        if (_isWanted && (Display.Size != _size || IsOver)) Leave();
        if (_isWanted) LieBehindTopmost();
        if (_fade is not { Running: true }) _canvasGroup.Alpha = _isWanted ? 1 : Math.Max(0, _canvasGroup.Alpha - Clock.RealDelta / FadeSeconds);
        if (_isWanted || _canvasGroup.Alpha > 0) return;
        _rawImage.Texture = null;
        SceneObject.SetActive(false);
    }

    /// <summary>Puts the picture behind the topmost popup, which may have changed.</summary>
    private void LieBehindTopmost()
    {
        // While another page covers the picture, the popups above it are covered as well.
        if (RenderStatus != RenderStatus.Rendering || _screensActive.Where(static it => !IsGone(it)).MaxBy(static it => it.SortingOrder()) is not { } topmost) return;
        Get<Canvas>()!.SortingOrder = topmost.SortingOrder() - 1;
        // The popup may still be hidden because of a page that has been closed meanwhile.
        if (topmost is { RenderStatus: RenderStatus.NotRendering, ScreenStatus: ScreenStatus.Enabled }) topmost.EnableRendering();
    }

    private bool IsOver => _screensActive.TrueForAll(it => IsGone(it) || _inPicture.Contains(it));
    private static bool IsGone(IScreenVisibility screen) => screen is EngineObject menu && menu == null;

    /// <summary>Shows the picture at once, for popups that open before the page behind them is visible.</summary>
    public void ShowBlurredBackground(IScreenVisibility popup)
    {
        _screensActive.RemoveAll(it => it == popup || IsGone(it));
        _screensActive.Add(popup);
        Tell("Added", popup);
        if (_isWanted) LieBehindTopmost();
        // A page that has just opened was not drawn yet, so that there is no picture to take.
        if (_isWanted || !Camera.CanRender || Loader.IsLoading() || Pace.IsHolding || _pageSince() >= Clock.Frame - 1) return;
        CreateBlurredBackground();
        _inPicture.Remove(popup);
        _fade?.Destroy();
        _isWanted = true;
        Get<Canvas>()!.SortingOrder = popup.SortingOrder() - 1;
        EnableRendering();
        SceneObject.SetActive(true);
        _callbacks.RaiseStartedShowing(this);
    }

    /// <summary>Takes a picture of the present screen, unless the last one can still be used.</summary>
    public void CreateBlurredBackground()
    {
        // The old picture is kept for the next popup: a new one would show the closing popup.
        if (_isWanted || _rawImage.Texture != null && _size == Display.Size && _taken > _pageSince()) return;
        (_size, _taken, _rawImage.Texture) = (Display.Size, Clock.Frame, Display.Capture().Blur(Shrink));
        _inPicture.Clear();
        _inPicture.AddRange(_screensActive);
    }

    private void Tell(string what, IScreenVisibility popup) => Log($"[Blur] {what} screen {popup}, currently there are {_screensActive.Count} screens");
    private static void Log(string text) => KalnViewLogger.Log(text, LogTopic.ScreenVisibility, LogLevel.Debug);

    public void HideBlurredBackground(IScreenVisibility popup)
    {
        Tell(_screensActive.RemoveAll(it => it == popup || IsGone(it)) > 0 ? "Removed" : "Could not remove", popup);
        if (!_isWanted) return;
        if (IsOver) Leave();
        else LieBehindTopmost();
    }

    private void Leave()
    {
        _callbacks.RaiseStartedHiding(this);
        _isWanted = false;
    }
}
