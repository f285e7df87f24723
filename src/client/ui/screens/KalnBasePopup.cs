using Engine;

namespace KalnClient;

/// <summary>Base class for screens that lie above others and are closed by the back button.</summary>
public abstract class KalnBasePopup : AnimatedScreen, IBackButtonControlled
{
    protected bool ShouldCloseOnBackButtonTap = true;

    /// <summary>The sorting order when no other popup is open.</summary>
    internal int? OwnOrder;

    /// <summary>Opens the popup again with the present data, when the player comes back from a page that was opened from it. Null for popups that are not opened again.</summary>
    public Action? Reopen { get; set; }

    /// <summary>The frame in which the popup was closed; null while it is open.</summary>
    private int? _closed;
    internal bool IsOpenOrJustClosed => _closed == null || _closed == Clock.Frame;

    public virtual bool IsPopup => true;
    public virtual bool ShouldBeAlwaysOnTop => false;
    protected virtual bool ShouldPlaySoundOnOpen => true;
    protected virtual bool ShouldPlaySoundOnClose => true;

    /// <summary>How many views the back button leads back through before it closes the popup.</summary>
    internal virtual int StepsBack => 0;
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => ShouldCloseOnBackButtonTap;

    /// <summary>Called when the language has changed. Only composed texts have to be set again.</summary>
    public virtual void FollowLanguage() { }

    /// <summary>Adapts the popup to the shape of the window. It has to be called when the popup is filled, and is called again by itself when the window changes.</summary>
    protected virtual void Fit() { }

    protected override void OnRectChanged()
    {
        if (!IsHidden()) Fit();
    }

    public override void AnimateShow()
    {
        Enter(ShouldPlaySoundOnOpen);
        base.AnimateShow();
    }

    public override void ImmediatelyShow()
    {
        Enter(playSound: false);
        base.ImmediatelyShow();
    }

    public override void AnimateHide()
    {
        Leave(ShouldPlaySoundOnClose);
        base.AnimateHide();
    }

    public override void ImmediatelyHide()
    {
        Leave(playSound: false);
        base.ImmediatelyHide();
    }

    public virtual void HandleOnCloseTapped() => AnimateHide();

    public virtual void HandleOnBackButtonPressed()
    {
        if (ShouldCloseOnBackButtonTap) HandleOnCloseTapped();
        // If the popup has only one button, the back button presses it.
        else if (BackButtonManager is not KalnClient.BackButtonManager { IsClosing: true } && ((Component?)Content ?? this).GetInChildren<Button>().Where(it => it is { ActiveAndEnabled: true, Interactable: true }).ToArray() is [var only]) EventRouter.TapAt(only.RectTransform.OnScreen().Center);
    }

    public override string ToString() => $"[KalnBasePopup {LogHint()}]";

    private void Enter(bool playSound)
    {
        _closed = null;
        if (IsHidden()) this.ScrollListsToTop();
        Menus?.Raise(this);
        BackButtonManager?.Register(this);
        SoundPlayer.Instance?.OnPopupOpen(playSound);
        SoundPlayer.Instance?.OnPopupShow(this);
    }

    private void Leave(bool playSound)
    {
        _closed ??= Clock.Frame;
        BackButtonManager?.Unregister(this);
        SoundPlayer.Instance?.OnPopupClose(playSound);
        SoundPlayer.Instance?.OnPopupHide(this);
    }
}
