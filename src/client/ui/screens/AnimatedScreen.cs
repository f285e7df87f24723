/*
 * Gives screens their fading and their show and hide events by passing calls on to a single
 * ScreenVisibility component, which is created and wired at first use. Control comes back from
 * that component in two ways: its events call the virtual On... methods that subclasses override,
 * and its animation calls Pose with the visible share. At the end of hiding, tracked instances and
 * the asset bundle group are released, so a subclass has to set up its content again when it
 * opens.
 */
using Engine;

namespace KalnClient;

/// <summary>Base class for screens that fade in and out.</summary>
public abstract class AnimatedScreen : Screen, IScreenVisibility
{
    /// <summary>
    /// The scale of Content when nothing of the screen is visible yet.
    /// </summary>
    private const float Smallest = 0.92f;

    private ScreenVisibility? _visibility;

    /// <summary>The part that also grows and shrinks; null for none.</summary>
    protected RectTransform? Content { get; set; }

    /// <summary>
    /// Created on first access, so others can ask for the state or subscribe before the screen was
    /// ever shown. Use this property inside the class too, as the field may still be null.
    /// </summary>
    public ScreenVisibility ScreenVisibility => _visibility == null ? _visibility = CreateVisibility() : _visibility;
    public RenderStatus RenderStatus => ScreenVisibility.RenderStatus;
    public ScreenStatus ScreenStatus => ScreenVisibility.ScreenStatus;
    public bool ShouldDisableRenderingWhenBehindSomething => ScreenVisibility.ShouldDisableRenderingWhenBehindSomething;

    public virtual void AnimateShow() => ScreenVisibility.AnimateShow();
    public virtual void ImmediatelyShow() => ScreenVisibility.ImmediatelyShow();
    public virtual void AnimateHide() => ScreenVisibility.AnimateHide();
    public virtual void ImmediatelyHide() => ScreenVisibility.ImmediatelyHide();
    /// <summary>
    /// Any status other than Enabled counts as hidden, not only the one at the end of hiding.
    /// </summary>
    public override bool IsHidden() => ScreenStatus != ScreenStatus.Enabled;
    /// <summary>
    /// Goes through the virtual method, so a subclass that overrides ImmediatelyHide is respected
    /// here as well.
    /// </summary>
    protected override void HideInternal() => ImmediatelyHide();

    /// <summary>The screen can be destroyed, as it gets its data each time it opens.</summary>
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.Yes;

    public void DisableRendering() => ScreenVisibility.DisableRendering();
    public void EnableRendering() => ScreenVisibility.EnableRendering();
    public OverlayType GetOverlayType() => ScreenVisibility.GetOverlayType();
    public bool ShouldBlurBackground() => ScreenVisibility.ShouldBlurBackground();
    public virtual int SortingOrder() => ScreenVisibility.SortingOrder();

    public void SubscribeToBeforeStartedHiding(Action<IScreenVisibility> callback) => ScreenVisibility.SubscribeToBeforeStartedHiding(callback);
    public void SubscribeToStartedHiding(Action<IScreenVisibility> callback) => ScreenVisibility.SubscribeToStartedHiding(callback);
    public void SubscribeToFinishedHiding(Action<IScreenVisibility> callback) => ScreenVisibility.SubscribeToFinishedHiding(callback);
    public void SubscribeToBeforeStartedShowing(Action<IScreenVisibility> callback) => ScreenVisibility.SubscribeToBeforeStartedShowing(callback);
    public void SubscribeToStartedShowing(Action<IScreenVisibility> callback) => ScreenVisibility.SubscribeToStartedShowing(callback);
    public void SubscribeToFinishedShowing(Action<IScreenVisibility> callback) => ScreenVisibility.SubscribeToFinishedShowing(callback);
    public void SubscribeOneShotToFinishedHiding(Action<IScreenVisibility> callback) => ScreenVisibility.SubscribeOneShotToFinishedHiding(callback);
    public void SubscribeOneShotToStartedHiding(Action<IScreenVisibility> callback) => ScreenVisibility.SubscribeOneShotToStartedHiding(callback);
    public void SubscribeOneShotToFinishedShowing(Action<IScreenVisibility> callback) => ScreenVisibility.SubscribeOneShotToFinishedShowing(callback);
    public override string ToString() => $"[AnimatedScreen {LogHint()}]";

    /// <summary>
    /// The empty hooks need no call to the base method, unlike OnFinishedHiding, whose base method
    /// releases resources.
    /// </summary>
    protected virtual void OnBeforeStartedShowing() { }
    protected virtual void OnStartedShowing() { }
    protected virtual void OnFinishedShowing() { }
    protected virtual void OnBeforeStartedHiding() { }
    protected virtual void OnStartedHiding() { }

    /// <summary>Called at the end of hiding.</summary>
    protected virtual void OnFinishedHiding()
    {
        // Instances go back to the pool before the bundle group is unloaded, as they may still use
        // its assets. An override that leaves out the base call keeps both.
        ReturnAllTrackedInstancesToPool();
        UnloadAssetBundleGroup();
    }

    /// <summary>Called when the screen is drawn for the first time or again.</summary>
    protected virtual void OnEnabledRenderingInternal() { }
    protected virtual void OnDisableRenderingInternal() { }

    /// <summary>
    /// Runs before the property hands out the component, so the hooks of this class are subscribed
    /// ahead of anyone who subscribes through the screen.
    /// </summary>
    private ScreenVisibility CreateVisibility()
    {
        var it = GetOrAddComponent<ScreenVisibility>();
        (it.GuiId, it.Animation) = (GuiId, Pose);
        it.OverwriteScreenVisibilityCallbackCaster(this);
        it.SubscribeToBeforeStartedShowing(_ => OnBeforeStartedShowing());
        // Subscribed before OnStartedShowing, so tracking comes first as long as callbacks run in
        // the order of subscription; the same goes for hiding.
        it.SubscribeToStartedShowing(_ => TrackGuiShow());
        it.SubscribeToStartedHiding(_ => TrackGuiHide());
        it.SubscribeToStartedShowing(_ => OnStartedShowing());
        it.SubscribeToFinishedShowing(_ => OnFinishedShowing());
        it.SubscribeToBeforeStartedHiding(_ => OnBeforeStartedHiding());
        it.SubscribeToStartedHiding(_ => OnStartedHiding());
        it.SubscribeToFinishedHiding(_ => OnFinishedHiding());
        it.SubscribeToEnabledRendering(_ => OnEnabledRenderingInternal());
        it.SubscribeToDisabledRendering(_ => OnDisableRenderingInternal());
        return it;
    }

    /// <summary>
    /// Takes the visible share from 0 to 1 and sets opacity and size together.
    /// </summary>
    private void Pose(float shown)
    {
        GetOrAddComponent<CanvasGroup>().Alpha = shown;
        // At 0 the size is 0.92, at 0.5 it is 0.92 + 0.08 * 0.5 = 0.96, and at 1 it is exactly 1,
        // so a fully shown screen is not scaled.
        var size = Smallest + (1 - Smallest) * shown;
        if (Content != null) Content.LocalScale = new(size, size, 1);
    }
}
