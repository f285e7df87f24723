using Engine;
using Engine.Views;

namespace KalnClient;

/// <param name="validClick">False while the button is busy, or offline although it needs a connection.</param>
public delegate void OnlineOfflineButtonPressed(bool validClick);

/// <summary>A button that works only while nothing it started is running, and some only with a connection. Otherwise a tap tells why not.</summary>
public sealed partial class OnlineOfflineButton : Behaviour
{
    private const string GreyReason = "online_offline_button";

    internal Button Button = null!;
    internal SceneObject? SpinnerWidget, FlyoutSource;
    internal ConnectivityChecker? Checker;

    /// <summary>The button's own sign makes room for those that tell what keeps it from working.</summary>
    private SceneObject? _ownSign;

    private OnlineOfflineButtonPressed? _onPressed;
    private IFlyoutManager? _flyoutManager;
    private Action? _timeoutCallback;
    private Tween? _timeout;
    private bool _online = true, _isOnlineOnly = true, _isAllowed = true, _isBusy;

    public bool IsBusy => _isBusy;

    /// <summary>Others may have reasons of their own for its grey.</summary>
    public ImageDisabler ExposedImageDisabler => GetOrAddComponent<ImageDisabler>();

    /// <summary>Where words about it begin to rise.</summary>
    public SceneObject GetFlyoutSource() => FlyoutSource ?? SceneObject;

    public void Init(OnlineOfflineButtonPressed onPressed, IFlyoutManager? flyoutManager)
    {
        (_onPressed, _flyoutManager) = (onPressed, flyoutManager);
        Button.Clicked.Remove(HandleOnTapped);
        Button.Clicked.Add(HandleOnTapped);
    }

    /// <summary>What it has started goes on, also while its page is filled anew or closed.</summary>
    public void Show(bool isOnlineOnly)
    {
        UpdateIsOnlineOnly(isOnlineOnly);
        if (Checker != null)
        {
            Checker.OnVisualConnectivityChanged.Remove(UpdateIsOnline);
            Checker.OnVisualConnectivityChanged.Add(UpdateIsOnline);
            if (isOnlineOnly) Checker.Enable();
            else Checker.Disable();
        }
    }

    /// <summary>Nobody tells it about the connection any more.</summary>
    public void Hide() => Checker?.Disable();

    /// <summary>Makes a button follow the connection, with its signs in the middle of the right side.</summary>
    public static OnlineOfflineButton On(Button button)
    {
        var it = button.SceneObject.Add<OnlineOfflineButton>();
        it._ownSign = button.Transform.FirstOrDefault()?.Get<Image>()?.SceneObject;
        (it.Button, it.SpinnerWidget, it.Checker) = (button, Hidden("again", turns: true), button.SceneObject.Add<ConnectivityChecker>());
        it.Checker.NoConnectionIcon = Hidden("offline");
        it.Checker.OnVisualConnectivityChanged.Add(button.GetOrAddComponent<ImageDisabler>().OnVisualConnectivityChanged);
        return it;

        SceneObject Hidden(string sign, bool turns = false)
        {
            var place = Pieces.At(Shape.New<RectTransform>(sign, "", button), Align.MiddleRight, -14, 0, 54, 54);
            var picture = Pieces.Sign(sign, "white", place, Align.MiddleCenter, 0, 0, 54);
            if (turns) picture.SceneObject.Add<Turning>();
            place.SceneObject.SetActive(false);
            return place.SceneObject;
        }
    }

    public void UpdateIsOnlineOnly(bool isOnlineOnly)
    {
        _isOnlineOnly = isOnlineOnly;
        UpdateLook();
    }

    public void UpdateIsOnline(bool isOnline)
    {
        _online = isOnline;
        UpdateLook();
    }

    /// <summary>Whether its owner would do what it offers.</summary>
    public void SetAllowed(bool isAllowed)
    {
        _isAllowed = isAllowed;
        UpdateLook();
    }

    /// <param name="timeoutInSeconds">After them the button is ready again by itself.</param>
    /// <param name="timeoutCallback">None keeps the one of before.</param>
    public void SetBusy(bool isBusy, int? timeoutInSeconds = null, Action? timeoutCallback = null)
    {
        _isBusy = isBusy;
        if (isBusy) _timeoutCallback = timeoutCallback ?? _timeoutCallback;
        if (!isBusy || timeoutInSeconds != null)
        {
            _timeout?.Destroy();
            _timeout = null;
        }
        if (isBusy && timeoutInSeconds is { } seconds) _timeout = Tween.Pause(seconds).OnDone(EndWaiting);
        // Its page may have gone with its scene.
        if (this == null) return;
        SpinnerWidget?.SetActive(isBusy);
        UpdateLook();
    }

    private void EndWaiting()
    {
        _timeout = null;
        _timeoutCallback?.Invoke();
        SetBusy(false);
    }

    private void HandleOnTapped()
    {
        // What begins now keeps nobody waiting who has pressed once.
        var (isBusy, isOffline) = (_isBusy, _isOnlineOnly && !_online);
        _onPressed?.Invoke(!isBusy && !isOffline);
        if ((isBusy || isOffline) && SceneObject.ActiveInHierarchy)
            _flyoutManager?.ShowGenericMessage(isBusy ? KalnLocalization.OnlineFeatures.Submit_Flyout_Busy : KalnLocalization.OnlineFeatures.Submit_Flyout_Offline, GetFlyoutSource());
    }

    /// <summary>It stays tappable: the tap tells what is wrong.</summary>
    private void UpdateLook()
    {
        ExposedImageDisabler.SetEnabled(!_isBusy && _isAllowed && (!_isOnlineOnly || _online), GreyReason);
        _ownSign?.SetActive(!_isBusy && _online);
    }
}
