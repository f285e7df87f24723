using Engine;

namespace KalnClient;

/// <summary>A screen over others, which the back key closes.</summary>
public abstract class KalnBasePopup : AnimatedScreen, IBackButtonControlled
{
    protected bool ShouldCloseOnBackButtonTap = true;

    /// <summary>Where it lies when no other popup is open.</summary>
    internal int? OwnOrder;

    /// <summary>Shows it anew, as things are by then: whoever leaves a page through it comes back to both. None for what is over once it is closed.</summary>
    public Action? Reopen { get; set; }

    /// <summary>In whose frame it was closed, if it is.</summary>
    private int? _closed;
    internal bool IsOpenOrJustClosed => _closed == null || _closed == Clock.Frame;

    public virtual bool IsPopup => true;
    public virtual bool ShouldBeAlwaysOnTop => false;
    protected virtual bool ShouldPlaySoundOnOpen => true;
    protected virtual bool ShouldPlaySoundOnClose => true;

    /// <summary>How often the back key leads from one of its views to the one before, until it closes.</summary>
    internal virtual int StepsBack => 0;
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => ShouldCloseOnBackButtonTap;

    /// <summary>Another language is spoken from now on. Only texts that were put together need to be said anew.</summary>
    public virtual void FollowLanguage() { }

    /// <summary>For what depends on the window's shape. Whoever fills the popup calls it; after that it follows the window by itself.</summary>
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
        // Where there is only one way on, the key takes it.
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
