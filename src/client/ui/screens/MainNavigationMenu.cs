/*
 * Keeps apart whether a screen is open, in ScreenStatus, and whether it is drawn, in RenderStatus.
 * Show opens and draws it, and HideInternal undoes both. In between, DisableRendering and
 * EnableRendering switch only the drawing, so a covered screen still counts as open. Subclasses
 * react to changes of the drawing in the two Internal hooks.
 */
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Base class for screens without an animation for opening and closing. They are not drawn while another screen covers them.</summary>
public abstract class MainNavigationMenu : Screen, ITemporarilyHideable, IShowable
{
    public RenderStatus RenderStatus { get; private set; } = RenderStatus.NotRendering;
    public ScreenStatus ScreenStatus { get; private set; }
    public virtual bool ShouldDisableRenderingWhenBehindSomething => true;

    public virtual void Show()
    {
        SceneObject.SetActive(true);
        // Asked before the status changes, so that a repeated Show of an open screen is not
        // tracked again.
        if (IsHidden()) TrackGuiShow();
        ScreenStatus = ScreenStatus.Enabled;
        // Needs the status set above, as it refuses any screen that is not Enabled.
        EnableRendering();
    }

    public override bool IsHidden() => ScreenStatus != ScreenStatus.Enabled;

    /// <summary>Whether the screen is open and not covered.</summary>
    public bool IsVisible()
    {
        // A destroyed object compares equal to null here. A screen without a canvas counts as not
        // visible.
        if (this != null) return SceneObject.ActiveInHierarchy && Get<Canvas>()?.Enabled == true;
        KalnViewLogger.Log("Calling IsVisible() on destroyed MainNavigationMenu", LogTopic.MenuUnloading, LogLevel.Error, StackDict.New("log hint", LogHint()));
        return false;
    }

    public void DisableRendering()
    {
        // Repeated calls end here, so the hook runs once per change.
        if (RenderStatus == RenderStatus.NotRendering) return;
        RenderStatus = RenderStatus.NotRendering;
        KalnViewLogger.Log($"Disabling rendering of {this}", LogTopic.ScreenVisibility, LogLevel.Info);
        Draw(false);
        DisableRenderingInternal();
    }

    public void EnableRendering()
    {
        if (RenderStatus == RenderStatus.Rendering) return;
        if (ScreenStatus != ScreenStatus.Enabled)
        {
            KalnViewLogger.Log($"Trying to enable rendering of disabled screen {this}", LogTopic.ScreenVisibility, LogLevel.Warning);
            return;
        }
        RenderStatus = RenderStatus.Rendering;
        KalnViewLogger.Log($"Enabling rendering of {this}", LogTopic.ScreenVisibility, LogLevel.Info);
        Draw(true);
        EnableRenderingInternal();
    }

    public virtual OverlayType GetOverlayType() => OverlayType.Transparent;
    /// <summary>
    /// True unless a subclass overrides GetOverlayType with another value.
    /// </summary>
    public bool ShouldBlurBackground() => GetOverlayType() == OverlayType.Transparent;
    public int SortingOrder() => Get<Canvas>() is { } canvas ? ScreenVisibilitySortingOrder.CalculateSortingOrder(canvas) : 0;
    public override string ToString() => $"[MainNavigationMenu for {LogHint()}]";

    protected override void HideInternal()
    {
        TrackGuiHide();
        // Set first, so that IsHidden() is already true in the hook, which still runs while the
        // object is active.
        ScreenStatus = ScreenStatus.Disabled;
        DisableRendering();
        SceneObject.SetActive(false);
    }

    protected virtual void DisableRenderingInternal() { }
    protected virtual void EnableRenderingInternal() { }

    /// <summary>A covered screen keeps running, so that its animations don't jump when it is visible again.</summary>
    private void Draw(bool isDrawn)
    {
        if (Get<Canvas>() is { } canvas) canvas.Enabled = isDrawn;
    }
}
