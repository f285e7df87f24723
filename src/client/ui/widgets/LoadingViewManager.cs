using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Something turns as long as somebody waits, with words, or with a way to try again.</summary>
public sealed class LoadingView : PoolableWidget
{
    private const float SignSize = 72;

    private Image _image = null!;
    private TextLabel _statusLabel = null!;
    private Button _retryButton = null!;
    private Action? _onRetryCallback;

    public void Init(Action? onRetryCallback) => _onRetryCallback = onRetryCallback;
    public void HandleOnRetryPressed() => _onRetryCallback?.Invoke();

    /// <param name="term">None for the usual words.</param>
    public void Show(string? term, bool showImage, bool showText, bool showRetryButton)
    {
        SetStatusLabelTerm(term ?? "UI/LoadingView_Loading_Text");
        SetImageActive(showImage);
        SetStatusLabelActive(showText);
        SetRetryButtonActive(showRetryButton);
    }

    public void SetStatusLabelTerm(string term) => _statusLabel.Say(term);
    public string? GetStatusLabelTerm() => _statusLabel.Get<Localize>()?.Term;
    public void SetStatusLabelActive(bool isActive) => _statusLabel.SceneObject.SetActive(isActive);
    public void SetImageActive(bool isActive) => _image.SceneObject.SetActive(isActive);
    public void SetRetryButtonActive(bool isActive) => _retryButton.SceneObject.SetActive(isActive);

    protected override void Build()
    {
        var stack = this.AsStack(16);
        (stack.ExpandWidth, stack.ChildAlignment) = (false, Align.MiddleCenter);
        _image = Sign("again", "muted+30", this, SignSize);
        _image.SceneObject.Add<Turning>();
        _statusLabel = Text("", "body.center", this);
        _retryButton = Act("UI/LoadingView_Retry", "button.info", this, HandleOnRetryPressed, "again");
    }
}

/// <summary>A sign of work that goes on.</summary>
public sealed class Turning : Behaviour
{
    private const float DegreesPerSecond = 200;

    protected override void OnFrame() => Transform.LocalAngles = new(0, 0, -Clock.RealNow * DegreesPerSecond % 360);
}

/// <summary>For how long somebody has been waiting for a server that cannot be reached.</summary>
internal struct OfflineWait
{
    private const float Patience = 3;
    private float _seconds;

    public readonly bool IsLong => _seconds >= Patience;

    /// <summary>Called once a frame.</summary>
    public void Follow(bool isWaiting) =>
        _seconds = isWaiting && Globals.Get()?.gameServices?.connectionService.IsOnline() == false ? _seconds + Clock.RealDelta : 0;
}

/// <summary>Words in the place of what is on its way. They change when the server cannot be reached for some time.</summary>
public sealed class WaitingWords : Behaviour
{
    internal const string Offline = "UI/Generic_NotConnection_Flyout";

    private string _term = "";
    private OfflineWait _wait;

    private bool IsWaiting => Get<Localize>()?.Term is { } said && (said == _term || said == Offline);

    /// <summary>Holds until the label says something else.</summary>
    public static void Show(TextLabel label, string term)
    {
        var it = label.GetOrAddComponent<WaitingWords>();
        // Pages are also filled anew while they wait.
        if (it._term == term && it.IsWaiting) return;
        (it._term, it._wait) = (term, default);
        label.Say(term);
    }

    protected override void OnFrame()
    {
        var (isWaiting, wasLong) = (IsWaiting, _wait.IsLong);
        _wait.Follow(isWaiting);
        if (isWaiting && _wait.IsLong != wasLong) Get<TextLabel>()!.Say(_wait.IsLong ? Offline : _term);
    }
}

/// <summary>Tells that something is on its way, once that takes a moment: fast answers never flash it.</summary>
public sealed class LoadingViewManager : Behaviour
{
    private const float OptionalPreloadingDelay = 0.4f;

    private float _timeSinceLoadingStarted, _size;
    private OfflineWait _offline;
    private (bool Image, bool Text, bool RetryButton) _shown;
    private bool _shouldShowLoadingDelayed, _showText;
    private string? _loadingTextTerm;
    private LoadingView? _loadingView;
    private IWidgetPool? _widgetPool;
    private Action? _onRetryCallback;
    private GuiId _guiId;

    public bool IsLoading { get; private set; }

    /// <summary>Takes the place of the other words when the server cannot be reached for some time.</summary>
    public string OfflineTerm { get; set; } = WaitingWords.Offline;

    /// <param name="size">In canvas units; a small one has room for the turning sign only.</param>
    public static LoadingViewManager Create(EngineObject parent, float size)
    {
        var it = At(Shape.New<RectTransform>("Loading", "", parent), Align.MiddleCenter, 0, 0, size, size).SceneObject.Add<LoadingViewManager>();
        it._size = size;
        return it;
    }

    public void Init(GuiId guiId, IWidgetPool? widgetPool, Action? onRetryCallback) => (_guiId, _widgetPool, _onRetryCallback) = (guiId, widgetPool, onRetryCallback);

    /// <param name="showAnimation">Something is on its way; otherwise it has come, or has failed.</param>
    /// <param name="showText">None decides by itself.</param>
    public void SetLoadingState(bool showAnimation, string? loadingTextTerm = null, bool showRetryButton = false, bool immediately = false, bool? showText = null)
    {
        (IsLoading, _loadingTextTerm, _shouldShowLoadingDelayed, _timeSinceLoadingStarted) = (showAnimation, loadingTextTerm, showAnimation && !immediately, 0);
        _showText = showText ?? (showAnimation || loadingTextTerm != null);
        if (_shouldShowLoadingDelayed) Show(false, false, false);
        else Show(showAnimation, _showText, showRetryButton);
    }

    public void ShowImageOnly() => Show(true, false, false);

    public void ShowTextOnly(string loadingTextTerm)
    {
        _loadingTextTerm = loadingTextTerm;
        Show(false, true, false);
    }

    public void Hide() => Show(false, false, false);
    public void HandleOnRetryPressed() => _onRetryCallback?.Invoke();

    protected override void OnFrame()
    {
        FollowConnection();
        if (!_shouldShowLoadingDelayed || (_timeSinceLoadingStarted += Clock.RealDelta) < OptionalPreloadingDelay) return;
        SetLoadingState(true, _loadingTextTerm, immediately: true, showText: _showText);
    }

    private void FollowConnection()
    {
        var told = _offline.IsLong;
        var isWaiting = _shouldShowLoadingDelayed || _shown is { Image: true, Text: true };
        _offline.Follow(isWaiting);
        if (told != _offline.IsLong && isWaiting) Show(_shown.Image, _shown.Text, _shown.RetryButton);
    }

    protected override void OnDestroyed()
    {
        if (!Globals.ApplicationQuit) _widgetPool?.ReturnAllTrackedInstances(this);
    }

    private void Show(bool showImage, bool showText, bool showRetryButton)
    {
        _shown = (showImage, showText, showRetryButton);
        if (_loadingView == null)
        {
            if (_widgetPool == null || !showImage && !showText && !showRetryButton) return;
            _loadingView = _widgetPool.GetTrackedInstance(this, _guiId, _widgetPool.GetTemplate<LoadingView>(_size, _size), Transform);
            _loadingView.Init(HandleOnRetryPressed);
        }
        _loadingView.Show(showImage && _offline.IsLong ? OfflineTerm : _loadingTextTerm, showImage, showText, showRetryButton);
    }
}
