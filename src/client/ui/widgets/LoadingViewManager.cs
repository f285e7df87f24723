using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows a turning icon during a wait, with a text or with a button to try again.</summary>
public sealed class LoadingView : PoolableWidget
{
    private const float SignSize = 72;

    private Image _image = null!;
    private TextLabel _statusLabel = null!;
    private Button _retryButton = null!;
    private Action? _onRetryCallback;

    public void Init(Action? onRetryCallback) => _onRetryCallback = onRetryCallback;
    public void HandleOnRetryPressed() => _onRetryCallback?.Invoke();

    /// <param name="term">The term of the text; null for the usual one.</param>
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

/// <summary>Turns an icon, to show that the game is working.</summary>
public sealed class Turning : Behaviour
{
    private const float DegreesPerSecond = 200;

    protected override void OnFrame() => Transform.LocalAngles = new(0, 0, -Clock.RealNow * DegreesPerSecond % 360);
}

/// <summary>Measures how long the player has been waiting for a server that cannot be reached.</summary>
internal struct OfflineWait
{
    private const float Patience = 3;
    private float _seconds;

    public readonly bool IsLong => _seconds >= Patience;

    /// <summary>Must be called once a frame.</summary>
    public void Follow(bool isWaiting) =>
        _seconds = isWaiting && Globals.Get()?.gameServices?.connectionService.IsOnline() == false ? _seconds + Clock.RealDelta : 0;
}

/// <summary>A text in place of something that is still loading. It changes when the server cannot be reached for some time.</summary>
public sealed class WaitingWords : Behaviour
{
    internal const string Offline = "UI/Generic_NotConnection_Flyout";

    private string _term = "";
    private OfflineWait _wait;

    private bool IsWaiting => Get<Localize>()?.Term is { } said && (said == _term || said == Offline);

    /// <summary>Shows the term until the label gets another text.</summary>
    public static void Show(TextLabel label, string term)
    {
        var it = label.GetOrAddComponent<WaitingWords>();
        // A page may be filled anew while it waits, which must not restart the time.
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

/// <summary>Shows that something is loading. It appears after a moment, so that fast answers do not make it flash.</summary>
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

    /// <summary>The term that replaces the text when the server cannot be reached for some time.</summary>
    public string OfflineTerm { get; set; } = WaitingWords.Offline;

    /// <param name="size">The size in canvas units. A small one has room only for the turning icon.</param>
    public static LoadingViewManager Create(EngineObject parent, float size)
    {
        var it = At(Shape.New<RectTransform>("Loading", "", parent), Align.MiddleCenter, 0, 0, size, size).SceneObject.Add<LoadingViewManager>();
        it._size = size;
        return it;
    }

    public void Init(GuiId guiId, IWidgetPool? widgetPool, Action? onRetryCallback) => (_guiId, _widgetPool, _onRetryCallback) = (guiId, widgetPool, onRetryCallback);

    /// <param name="showAnimation">Whether something is loading; false when it has been loaded or has failed.</param>
    /// <param name="showText">Null shows the text while something is loading, or if there is a term.</param>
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
