using Engine;

namespace KalnClient;

/// <summary>
/// The button that ends the player's turn. It needs two taps; a release anywhere else or another key cancels the first one. If no unit can act any more, one tap is enough, and without a tap the turn soon ends by itself, unless the player touches something or presses another key meanwhile.
/// </summary>
public sealed class EndTurnButton : Behaviour
{
    private static readonly Key[] _otherKeys = [.. Enum.GetValues<Key>().Except([Key.Enter, Key.KeypadEnter, Key.Space, Key.T])];

    private const float SecondsToKeep = 2;

    /// <summary>The time after the button's appearance in which a tap may still be meant for the previous turn.</summary>
    private const float SecondsToNotice = 1.5f;

    internal SceneObject Button = null!;
    internal SceneObject? InfoPanel, Indicator;
    internal RectTransform? TimeLeft;
    private bool _visible, _forceKeepConfirmation, _forceHidden, _wasTappedThisFrame;
    private Appearance _asked;
    private Action? _onConfirmedTap;
    private Func<bool>? _isAnybodyLeft;
    private float _left;
    private bool _isKept;

    /// <summary>The time since the button has been visible in this turn; null before that.</summary>
    private Appearance? _begun;

    /// <summary>Whether the button is shown because it is the player's turn.</summary>
    public bool IsVisible => _visible;
    public bool IsInConfirmationMode => InfoPanel != null && InfoPanel.ActiveSelf;

    /// <summary>Returns whether the turn may end by itself: everything has been shown, and nothing else waits for the player. Null if it never ends by itself.</summary>
    public Func<bool>? IsOver { get; set; }
    public bool IsEndingByItself => _left > 0;

    public void Show(Action onConfirmedTap, Func<bool>? isAnybodyLeft = null)
    {
        (_onConfirmedTap, _isAnybodyLeft) = (onConfirmedTap, isAnybodyLeft);
        SetConfirmationMode(false);
    }

    /// <summary>Resets the button for a new turn, including the question and the player's wish to keep the turn.</summary>
    public void HandleStartTurn()
    {
        (_isKept, _left, _begun) = (false, 0, null);
        SetConfirmationMode(false);
    }

    public void SetVisible(bool value)
    {
        _visible = value;
        if (value) _begun ??= Appearance.Now;
        else SetConfirmationMode(false);
        Button.SetActive(value && !_forceHidden);
    }

    public void SetForcedHidden(bool value)
    {
        _forceHidden = value;
        Button.SetActive(_visible && !value);
    }

    public void OnTap()
    {
        // The turn may have ended by itself between touch and release.
        if (!_visible) return;
        if (IsInConfirmationMode && (Terms.ForKeys ? _asked.IsUnderstood : _asked.IsRead) && _begun?.HasLasted(SecondsToNotice) == true || _isAnybodyLeft?.Invoke() == false) _onConfirmedTap?.Invoke();
        else Ask();
    }

    public void SetConfirmationMode(bool value)
    {
        if (InfoPanel == null || Indicator == null) return;
        InfoPanel.SetActive(value);
        Indicator.SetActive(value);
    }

    private void Ask()
    {
        _wasTappedThisFrame = true;
        // Whoever presses the key again and again has not read the question.
        if (IsInConfirmationMode && !Terms.ForKeys) return;
        _asked = Appearance.Now;
        SetConfirmationMode(true);
    }

    /// <summary>Follows a tutorial, which may keep the question open.</summary>
    public void OnTutorialAction(TutorialAction tutorialAction)
    {
        if (tutorialAction is TutorialAction.ForceButtonConfirmation or TutorialAction.ResetForceButtonConfirmation)
            _forceKeepConfirmation = tutorialAction == TutorialAction.ForceButtonConfirmation;
    }

    public void RegisterListeners()
    {
        UnregisterListeners();
        GlobalEvents.onTutorialAction += OnTutorialAction;
    }

    public void UnregisterListeners() => GlobalEvents.onTutorialAction -= OnTutorialAction;

    protected override void OnDestroyed() => UnregisterListeners();

    protected override void OnLateFrame()
    {
        if (!_forceKeepConfirmation && !_wasTappedThisFrame && IsInConfirmationMode
            && (Devices.Fingers.Any(finger => finger.Id != Finger.MiddleButton && finger.Phase == TouchPhase.Ended) || Array.Exists(_otherKeys, Devices.KeyPressed)))
            SetConfirmationMode(false);
        _wasTappedThisFrame = false;
        CountDown();
    }

    private void CountDown()
    {
        var isOver = !_isKept && Button.ActiveInHierarchy && IsOver?.Invoke() == true;
        if (!isOver || Devices.Fingers.Count > 0 || Array.Exists(_otherKeys, Devices.KeyPressed)) (_isKept, _left) = (_isKept || isOver && _left > 0, 0);
        // The known state may be some frames old, so it is checked again.
        else if (_left <= 0) _left = _isAnybodyLeft?.Invoke() == false ? SecondsToKeep : 0;
        else if ((_left -= Clock.RealDelta) <= 0 && _isAnybodyLeft?.Invoke() == false) _onConfirmedTap?.Invoke();
        if (TimeLeft == null) return;
        TimeLeft.SceneObject.SetActive(_left > 0);
        TimeLeft.AnchorMax = new(Math.Max(0, _left / SecondsToKeep), 1);
    }
}

/// <summary>Switches the marks of the enemies' reach on and off, with a short message about it.</summary>
public sealed class DangerZoneButton : Behaviour
{
    internal SceneObject Panel = null!, Indicator = null!;
    internal TextLabel PanelText = null!;
    internal ClipPlayer PanelHideAnimation = null!;

    /// <summary>Returns how much higher than usual the message has to stand.</summary>
    internal Func<float>? GetLift;
    private float _lift;
    private bool _isActive, _isDisabledByConfig, _isDisabledByTutorial, _isBeforeBattle;
    private Action<bool>? _onChange;

    public void Show(Action<bool> onChange)
    {
        SetInactive();
        _onChange = onChange;
    }

    /// <summary>Switches the marks off without a message.</summary>
    public void SetInactive()
    {
        _isActive = false;
        Panel.SetActive(false);
        Indicator.SetActive(false);
    }

    /// <summary>Restores the player's choice from the last battle. The message is repeated, because that battle may be long ago.</summary>
    /// <param name="isSeen">Whether the player leads the heroes himself. If the computer does, there is no message.</param>
    public void Restore(bool isSeen)
    {
        if (_isActive || !SceneObject.ActiveSelf) return;
        if (isSeen) Say(HudTexts.Get("UI/BattleHUD_DangerZoneEnabled"));
        _isActive = true;
        Indicator.SetActive(true);
        _onChange?.Invoke(true);
    }

    public void SetDisabledByConfig(bool isDisabled) => Disable(ref _isDisabledByConfig, isDisabled);
    public void SetDisabledByTutorial(bool isDisabled) => Disable(ref _isDisabledByTutorial, isDisabled);

    /// <summary>Disables the button before the battle, when there is nothing to mark yet.</summary>
    public void SetBeforeBattle(bool isBefore) => Disable(ref _isBeforeBattle, isBefore);

    public void OnTap()
    {
        Say(HudTexts.Get(_isActive ? "UI/BattleHUD_DangerZoneDisabled" : "UI/BattleHUD_DangerZoneEnabled"));
        _isActive = !_isActive;
        Indicator.SetActive(_isActive);
        _onChange?.Invoke(_isActive);
    }

    /// <summary>Shows a message for a moment.</summary>
    public void Say(string text)
    {
        PanelText.Text = text;
        Panel.SetActive(true);
        PanelHideAnimation.Stop();
        PanelHideAnimation.Play();
    }

    protected override void OnLateFrame()
    {
        if (!Panel.ActiveSelf || GetLift?.Invoke() is not { } lift || lift == _lift) return;
        Panel.Transform.RectTransform.AnchoredPosition += new Vector2(0, lift - _lift);
        _lift = lift;
    }

    private void Disable(ref bool flag, bool value)
    {
        if (flag == value) return;
        flag = value;
        SceneObject.SetActive(!_isDisabledByConfig && !_isDisabledByTutorial && !_isBeforeBattle);
    }
}
