#nullable disable annotations
using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>A screen that moves in and out.</summary>
public abstract partial class AnimatedScreen : Screen
{
    private const float Seconds = 0.2f;

    /// <summary>What grows and fades; the rest of the screen only fades.</summary>
    protected RectTransform Content { get; set; }
    private Routine _animation;

    public virtual void AnimateShow()
    {
        SceneObject.SetActive(true);
        Animate(0, 1, null);
    }

    public virtual void AnimateHide() => Animate(1, 0, () =>
    {
        SceneObject.SetActive(false);
        OnFinishedHiding();
    });

    public virtual void ImmediatelyShow()
    {
        SceneObject.SetActive(true);
        Pose(1);
    }

    /// <summary>The last act of hiding.</summary>
    protected virtual void OnFinishedHiding() => ReturnAllTrackedInstancesToPool();

    private void Animate(float from, float to, Action done)
    {
        Stop(_animation);
        Pose(from);
        if (SceneObject.ActiveInHierarchy) _animation = Run(Move());
        else done?.Invoke();

        IEnumerator Move()
        {
            for (float time = 0; time < Seconds; time += Clock.RealDelta)
            {
                Pose(from + (to - from) * time / Seconds);
                yield return null;
            }
            Pose(to);
            _animation = null;
            done?.Invoke();
        }
    }

    private void Pose(float shown)
    {
        (Get<CanvasGroup>() ?? SceneObject.Add<CanvasGroup>()).Alpha = shown;
        if (Content != null) Content.LocalScale = new(0.92f + 0.08f * shown, 0.92f + 0.08f * shown, 1);
    }
}

/// <summary>A screen over others, which the back key closes.</summary>
public abstract partial class KalnBasePopup : AnimatedScreen, IBackButtonControlled
{
    protected bool ShouldCloseOnBackButtonTap = true;

    /// <summary>Where it lies when no other popup is open.</summary>
    internal int? OwnOrder;

    public bool IsPopup => true;
    public virtual bool ShouldBeAlwaysOnTop => false;
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => ShouldCloseOnBackButtonTap;

    public override void AnimateShow()
    {
        BackButtonManager?.Register(this);
        Menus?.Raise(this);
        base.AnimateShow();
    }

    public override void AnimateHide()
    {
        BackButtonManager?.Unregister(this);
        base.AnimateHide();
    }

    public virtual void HandleOnCloseTapped() => AnimateHide();

    public virtual void HandleOnBackButtonPressed()
    {
        if (ShouldCloseOnBackButtonTap) HandleOnCloseTapped();
    }
}
