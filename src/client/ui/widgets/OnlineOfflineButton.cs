using Engine;
using Engine.Views;

namespace KalnClient;

/// <param name="validClick">False while the button is busy, or offline although it needs a connection.</param>
public delegate void OnlineOfflineButtonPressed(bool validClick);

/// <summary>A button that works only while nothing it started is running. With isOnlineOnly it also needs a connection. Otherwise a tap tells why it does not work.</summary>
public sealed partial class OnlineOfflineButton : Behaviour
{
    private const string GreyReason = "online_offline_button";

    internal Button Button = null!;
    internal SceneObject? SpinnerWidget, FlyoutSource;
    internal ConnectivityChecker? Checker;

    /// <summary>The icon of the button, which is hidden while an icon for waiting or for a missing connection is shown.</summary>
    private SceneObject? _ownSign;

    private OnlineOfflineButtonPressed? _onPressed;
    private IFlyoutManager? _flyoutManager;
    private Action? _timeoutCallback;
    private Tween? _timeout;
    private bool _online = true, _isOnlineOnly = true, _isAllowed = true, _isBusy;

    public bool IsBusy => _isBusy;

    /// <summary>Lets other classes grey out the button for reasons of their own.</summary>
    public ImageDisabler ExposedImageDisabler => GetOrAddComponent<ImageDisabler>();

    /// <summary>The object at which messages about the button appear.</summary>
    public SceneObject GetFlyoutSource() => FlyoutSource ?? SceneObject;

    public void Init(OnlineOfflineButtonPressed onPressed, IFlyoutManager? flyoutManager)
    {
        (_onPressed, _flyoutManager) = (onPressed, flyoutManager);
        Button.Clicked.Remove(HandleOnTapped);
        Button.Clicked.Add(HandleOnTapped);
    }

    /// <summary>Shows the button without changing whether it is busy, so that a running action survives when the page is filled anew or closed.</summary>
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

    /// <summary>Stops following the connection.</summary>
    public void Hide() => Checker?.Disable();

    /// <summary>Makes a button follow the connection, with the icons for waiting and for a missing connection at its right side.</summary>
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

    /// <summary>Sets whether the owner allows the action. Otherwise the button is grey.</summary>
    public void SetAllowed(bool isAllowed)
    {
        _isAllowed = isAllowed;
        UpdateLook();
    }

    /// <param name="timeoutInSeconds">The seconds after which the button is ready again by itself.</param>
    /// <param name="timeoutCallback">Called after the timeout; null keeps the previous callback.</param>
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
        // The page may have been destroyed with its scene.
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
        // The state is read before the callback, so that an action started by this tap does not count as busy.
        var (isBusy, isOffline) = (_isBusy, _isOnlineOnly && !_online);
        _onPressed?.Invoke(!isBusy && !isOffline);
        if ((isBusy || isOffline) && SceneObject.ActiveInHierarchy)
            _flyoutManager?.ShowGenericMessage(isBusy ? KalnLocalization.OnlineFeatures.Submit_Flyout_Busy : KalnLocalization.OnlineFeatures.Submit_Flyout_Offline, GetFlyoutSource());
    }

    /// <summary>A grey button can still be tapped, and then tells what is wrong.</summary>
    private void UpdateLook()
    {
        ExposedImageDisabler.SetEnabled(!_isBusy && _isAllowed && (!_isOnlineOnly || _online), GreyReason);
        _ownSign?.SetActive(!_isBusy && _online);
    }
}
