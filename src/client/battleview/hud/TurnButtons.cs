#nullable disable annotations
using Engine;

namespace KalnClient;

/// <summary>Ends the player's turn with two taps; a release anywhere else takes the first one back. Once nobody can do anything any more, one is enough.</summary>
public sealed class EndTurnButton : Behaviour
{
    internal SceneObject Button, InfoPanel, Indicator;
    private bool _visible, _wasTappedThisFrame, _forceKeepConfirmation, _forceHidden;
    private Action _onConfirmedTap;
    private Func<bool> _isAnybodyLeft;

    /// <summary>It is the player's turn.</summary>
    public bool IsVisible => _visible;
    public bool IsInConfirmationMode => InfoPanel != null && InfoPanel.ActiveSelf;

    public void Show(Action onConfirmedTap, Func<bool> isAnybodyLeft = null)
    {
        (_onConfirmedTap, _isAnybodyLeft) = (onConfirmedTap, isAnybodyLeft);
        SetConfirmationMode(false);
    }

    public void SetVisible(bool value)
    {
        _visible = value;
        if (!value) SetConfirmationMode(false);
        Button.SetActive(value && !_forceHidden);
    }

    public void SetForcedHidden(bool value)
    {
        _forceHidden = value;
        Button.SetActive(_visible && !value);
    }

    public void SetConfirmationMode(bool value)
    {
        if (InfoPanel == null || Indicator == null) return;
        InfoPanel.SetActive(value);
        Indicator.SetActive(value);
    }

    public void OnTap()
    {
        if (IsInConfirmationMode || _isAnybodyLeft?.Invoke() == false)
        {
            _onConfirmedTap?.Invoke();
            return;
        }
        _wasTappedThisFrame = true;
        SetConfirmationMode(true);
    }

    /// <summary>A tutorial may keep the question open.</summary>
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
            && Devices.Fingers.Any(finger => finger.Id != Finger.MiddleButton && finger.Phase == TouchPhase.Ended)) SetConfirmationMode(false);
        _wasTappedThisFrame = false;
    }
}

/// <summary>Shows where enemies would strike, and for a moment says so.</summary>
public sealed class DangerZoneButton : Behaviour
{
    internal SceneObject Panel, Indicator;
    internal TextLabel PanelText;
    internal ClipPlayer PanelHideAnimation;
    private bool _isActive, _isDisabledByConfig, _isDisabledByTutorial, _isBeforeBattle;
    private Action<bool> _onChange;

    public void Show(Action<bool> onChange)
    {
        SetInactive();
        _onChange = onChange;
    }

    /// <summary>Tells nobody.</summary>
    public void SetInactive()
    {
        _isActive = false;
        Panel.SetActive(false);
        Indicator.SetActive(false);
    }

    /// <summary>As the player left it in the last battle.</summary>
    public void Restore()
    {
        if (_isActive || !SceneObject.ActiveSelf) return;
        _isActive = true;
        Indicator.SetActive(true);
        _onChange?.Invoke(true);
    }

    public void SetDisabledByConfig(bool isDisabled) => Disable(ref _isDisabledByConfig, isDisabled);
    public void SetDisabledByTutorial(bool isDisabled) => Disable(ref _isDisabledByTutorial, isDisabled);

    /// <summary>It would show nothing yet.</summary>
    public void SetBeforeBattle(bool isBefore) => Disable(ref _isBeforeBattle, isBefore);

    public void OnTap()
    {
        PanelText.Text = HudTexts.Get(_isActive ? "UI/BattleHUD_DangerZoneDisabled" : "UI/BattleHUD_DangerZoneEnabled");
        _isActive = !_isActive;
        Indicator.SetActive(_isActive);
        Panel.SetActive(true);
        PanelHideAnimation.Stop();
        PanelHideAnimation.Play();
        _onChange?.Invoke(_isActive);
    }

    private void Disable(ref bool flag, bool value)
    {
        if (flag == value) return;
        flag = value;
        SceneObject.SetActive(!_isDisabledByConfig && !_isDisabledByTutorial && !_isBeforeBattle);
    }
}
