/*
 * Moves a screen between closed and open, and switches its drawing on and off separately, so that
 * an open screen can stay undrawn. Showing and hiding begin in StartShowing or StartHiding, which
 * set _state and raise the first callbacks. OnFrame then advances the animation until
 * HandleFullyVisibleAnimationEvent or HandleFullyHiddenAnimationEvent sets the final state and
 * raises the last ones; the immediate variants jump to the end pose and call these methods
 * themselves. ScreenStatus is derived from _state and settings, and EnableRendering refuses unless
 * it is Enabled. Callbacks run in the middle of these steps and may change the state.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Opens and closes a screen by animations, and decides whether it is rendered meanwhile.</summary>
public sealed class ScreenVisibility : Behaviour, IScreenVisibility
{
    public enum Mode
    {
        /// <summary>One animation that is played forwards and backwards.</summary>
        OneAnimation = 0,
        /// <summary>
        /// Opening and closing have a timeline each. An interrupted opening is not played
        /// backwards: HideTimeline starts at 0. A timeline that is null counts as finished, so the
        /// transition ends with the next frame.
        /// </summary>
        TwoTimelines = 1,

        /// <summary>The screen itself reports when it is fully open or closed.</summary>
        GameObject = 2,
    }

    /// <summary>
    /// Showing and AnimatingHiding last over several frames, while ImmediatelyHiding is only passed
    /// through within ImmediatelyHide. NotInitialised is never set again once it is left.
    /// </summary>
    public enum State { NotInitialised = 0, Hidden = 1, ImmediatelyHiding = 2, AnimatingHiding = 3, Showing = 4, Shown = 5 }

    /// <summary>
    /// The time for the whole way between 0 and 1 in OneAnimation mode. Timelines last as long as
    /// their own Duration.
    /// </summary>
    private const float Seconds = 0.2f;
    /// <summary>
    /// These strings are the keys by which the settings are looked up, so a changed letter, even in
    /// an odd spelling, would ask for another setting.
    /// </summary>
    private const string HidingIsDisabled = "screen_visibility_treat_hiding_as_disabled", ShowsLater = "screen_visibility_dont_enable_game_objects_on_show",
        EndsUnseen = "screen_visibilty_disablerendering_when_animatinghiding_calls_immediatleyhide";

    private readonly ScreenVisibilityCallbackCollection _callbacks = new();
    /// <summary>
    /// Raised when RenderStatus changes, not when the screen opens or closes: an open screen that
    /// is covered and uncovered raises both without a change of _state.
    /// </summary>
    private readonly List<Action<IScreenVisibility>> _onEnabledRendering = [], _onDisabledRendering = [];
    private IScreenVisibility? _overwriteScreenVisibilityCallbackCaster;
    private State _state;
    /// <summary>
    /// The share of the single animation, from 0 for closed to 1 for open. It is kept when the
    /// direction changes: a screen that is reopened at 0.6 while closing needs only 0.4 * 0.2 =
    /// 0.08 seconds more.
    /// </summary>
    private float _time;

    public GuiId GuiId { get; set; }
    public OverlayType OverlayType { get; set; }
    public BlurBackgroundPreference BlurBackgroundPreference { get; set; }
    public Mode VisibilityMode { get; set; }

    /// <summary>Sets the animation to a share of its duration.</summary>
    public Action<float>? Animation { get; set; }
    public TimelinePlayer? ShowTimeline { get; set; }
    public TimelinePlayer? HideTimeline { get; set; }

    public RenderStatus RenderStatus { get; private set; } = RenderStatus.NotRendering;
    public bool ShouldDisableRenderingWhenBehindSomething { get; set; } = true;

    /// <summary>The name of the setting that decides whether a closing screen counts as closed; null for the general setting.</summary>
    public string? BecomingDisabledPart { private get; set; }

    /// <summary>The state for others. A closing screen may count as closed already.</summary>
    public ScreenStatus ScreenStatus => _state switch
    {
        State.NotInitialised => ScreenStatus.NotInitialised,
        State.Showing or State.Shown => ScreenStatus.Enabled,
        State.ImmediatelyHiding or State.AnimatingHiding when BecomingDisabledPart is { } part => FeaturePartsToggles.IsFeaturePartEnabled(part) ? ScreenStatus.BecomingDisabled : ScreenStatus.Enabled,
        State.ImmediatelyHiding or State.AnimatingHiding when FeaturePartsToggles.IsFeaturePartDisabled(HidingIsDisabled) || !MemoryGameConfigToggles.disableGameObjectsNotCanvases => ScreenStatus.BecomingDisabled,
        _ => ScreenStatus.Disabled,
    };

    private IScreenVisibility Caster => _overwriteScreenVisibilityCallbackCaster ?? this;
    private Raycaster? Raycaster => Get<Raycaster>();

    public void AnimateShow()
    {
        if (_state is State.Showing or State.Shown) return;
        StartShowing();
        // The single animation goes on from the kept _time, so that reopening does not jump,
        // whereas the timeline starts anew. In GameObject mode nothing is started here.
        switch (VisibilityMode)
        {
            case Mode.TwoTimelines: Play(ShowTimeline, HideTimeline, 0); break;
            case Mode.OneAnimation: Animation?.Invoke(_time); break;
        }
    }

    public void ImmediatelyShow()
    {
        // A screen that is still opening is accepted, which cuts its animation short. StartShowing
        // then runs a second time, and so do the callbacks it raises.
        if (_state == State.Shown) return;
        StartShowing();
        // Playing from the Duration gives the pose of the fully open screen.
        if (IsUsingTwoTimelines()) Play(ShowTimeline, HideTimeline, ShowTimeline?.Duration ?? 0);
        else if (IsUsingOneAnimation()) Animation?.Invoke(_time = 1);
        HandleFullyVisibleAnimationEvent();
    }

    public void AnimateHide()
    {
        // NotInitialised is not refused: a screen that was never shown also runs through the
        // closing callbacks and ends as Hidden.
        if (_state is State.Hidden or State.ImmediatelyHiding or State.AnimatingHiding) return;
        // A callback raised in here may show the screen again or close it at once, which is why
        // the state is checked once more afterwards.
        StartHiding(State.AnimatingHiding);
        // A hidden screen is closed at once, as its animation would not run.
        if (_state == State.AnimatingHiding && !SceneObject.ActiveInHierarchy) HandleFullyHiddenAnimationEvent();
    }

    public void ImmediatelyHide()
    {
        // A running closing animation is cut short here, and the callbacks of StartHiding are
        // raised again for it.
        if (_state == State.Hidden) return;
        StartHiding(State.ImmediatelyHiding);
        PoseAsHidden();
        HandleFullyHiddenAnimationEvent();
    }

    /// <summary>Called at the end of the opening animation.</summary>
    public void HandleFullyVisibleAnimationEvent()
    {
        // An end that is reported late, after closing has begun, or twice is ignored, so the
        // callbacks run once for each opening.
        if (_state != State.Showing) return;
        _state = State.Shown;
        _callbacks.RaiseFinishedShowing(Caster);
    }

    /// <summary>Called at the end of the closing animation.</summary>
    public void HandleFullyHiddenAnimationEvent()
    {
        // In GameObject mode any state is accepted, because PoseAsHidden switches the object off
        // before this call, and OnDisabled may have set Hidden by then.
        if (!IsGameObjectOnly() && _state is not (State.ImmediatelyHiding or State.AnimatingHiding)) return;
        // With the setting off, callbacks for disabled rendering still see a closing screen. With
        // it on, this call could lead back through ImmediatelyHide into this method, so rendering
        // has to wait until the state is Hidden.
        if (FeaturePartsToggles.IsFeaturePartDisabled(EndsUnseen)) DisableRendering();
        _state = State.Hidden;
        // After the call above this raises nothing more, as RenderStatus has already changed.
        DisableRendering();
        _callbacks.RaiseFinishedHiding(Caster);
    }

    public void DisableRendering()
    {
        // Only a closing animation is cut short, and only if undrawn screens have their whole
        // object switched off. ImmediatelyHide comes back to this method with the state Hidden,
        // which skips this branch and does the rest.
        if (_state == State.AnimatingHiding && FeaturePartsToggles.IsFeaturePartEnabled(EndsUnseen) && MemoryGameConfigToggles.disableGameObjectsNotCanvases)
        {
            // The rest of the animation would be invisible.
            ImmediatelyHide();
            return;
        }
        // Comes before the check of RenderStatus, which starts as NotRendering even if the object
        // or canvas is switched on. Only the callbacks depend on a real change.
        Draw(false);
        if (RenderStatus == RenderStatus.NotRendering) return;
        RenderStatus = RenderStatus.NotRendering;
        ScreenVisibilityCallbackCollection.Raise(_onDisabledRendering, Caster);
    }

    public void EnableRendering()
    {
        if (RenderStatus == RenderStatus.Rendering) return;
        // A closing screen still passes if BecomingDisabledPart names a setting that is off, since
        // it then counts as Enabled.
        if (ScreenStatus != ScreenStatus.Enabled)
        {
            KalnViewLogger.Log($"Trying to enable rendering of disabled screen {Caster}", LogTopic.ScreenVisibility, LogLevel.Warning);
            return;
        }
        // Set before the callbacks, so that one that calls this method again returns at the first
        // check.
        RenderStatus = RenderStatus.Rendering;
        Draw(true);
        ScreenVisibilityCallbackCollection.Raise(_onEnabledRendering, Caster);
    }

    public bool IsUsingOneAnimation() => VisibilityMode == Mode.OneAnimation;
    public bool IsUsingTwoTimelines() => VisibilityMode == Mode.TwoTimelines;
    public bool IsGameObjectOnly() => VisibilityMode == Mode.GameObject;
    public OverlayType GetOverlayType() => OverlayType;
    public GuiId GetGuiId() => GuiId;
    public int SortingOrder() => Get<Canvas>() is { } canvas ? ScreenVisibilitySortingOrder.CalculateSortingOrder(canvas) : 0;

    /// <summary>
    /// Without a fixed preference the overlay type decides: only a transparent screen, behind which
    /// others can be seen, blurs them.
    /// </summary>
    public bool ShouldBlurBackground() => BlurBackgroundPreference switch
    {
        BlurBackgroundPreference.AlwaysBlur => true,
        BlurBackgroundPreference.NeverBlur => false,
        _ => OverlayType == OverlayType.Transparent,
    };

    /// <summary>Sets the screen that callbacks get instead of this component.</summary>
    public void OverwriteScreenVisibilityCallbackCaster(IScreenVisibility caster) => _overwriteScreenVisibilityCallbackCaster = caster;

    public void SubscribeToBeforeStartedHiding(Action<IScreenVisibility> callback) => _callbacks.SubscribeToBeforeStartedHiding(callback);
    public void SubscribeToStartedHiding(Action<IScreenVisibility> callback) => _callbacks.SubscribeToStartedHiding(callback);
    public void SubscribeToFinishedHiding(Action<IScreenVisibility> callback) => _callbacks.SubscribeToFinishedHiding(callback);
    public void SubscribeToBeforeStartedShowing(Action<IScreenVisibility> callback) => _callbacks.SubscribeToBeforeStartedShowing(callback);
    public void SubscribeToStartedShowing(Action<IScreenVisibility> callback) => _callbacks.SubscribeToStartedShowing(callback);
    public void SubscribeToFinishedShowing(Action<IScreenVisibility> callback) => _callbacks.SubscribeToFinishedShowing(callback);
    public void SubscribeOneShotToFinishedHiding(Action<IScreenVisibility> callback) => _callbacks.SubscribeOneShotToFinishedHiding(callback);
    public void SubscribeOneShotToStartedHiding(Action<IScreenVisibility> callback) => _callbacks.SubscribeOneShotToStartedHiding(callback);
    public void SubscribeOneShotToFinishedShowing(Action<IScreenVisibility> callback) => _callbacks.SubscribeOneShotToFinishedShowing(callback);
    public void UnsubscribeFromFinishedHiding(Action<IScreenVisibility> callback) => _callbacks.UnsubscribeFromFinishedHiding(callback);
    public void SubscribeToEnabledRendering(Action<IScreenVisibility> callback) => _onEnabledRendering.Add(callback);
    public void SubscribeToDisabledRendering(Action<IScreenVisibility> callback) => _onDisabledRendering.Add(callback);
    public override string ToString() => $"[ScreenVisibility {GuiId}]";

    protected override void OnFrame()
    {
        if (_state is not (State.Showing or State.AnimatingHiding) || IsGameObjectOnly()) return;
        var isShowing = _state == State.Showing;
        if (IsUsingTwoTimelines())
        {
            if ((isShowing ? ShowTimeline : HideTimeline)?.Playing == true) return;
        }
        else
        {
            // A frame of 0.05 seconds moves the share by 0.05 / 0.2 = 0.25, so a full opening
            // takes four such frames. Closing subtracts the same amount.
            _time = Math.Clamp(_time + (isShowing ? 1 : -1) * Clock.RealDelta / Seconds, 0, 1);
            Animation?.Invoke(_time);
            // The exact comparison works because Clamp returns precisely 0 or 1 once the sum
            // passes that end.
            if (_time != (isShowing ? 1 : 0)) return;
        }
        if (isShowing) HandleFullyVisibleAnimationEvent();
        else HandleFullyHiddenAnimationEvent();
    }

    /// <summary>If screens are normally hidden by their canvas, switching off the whole object also counts as hiding. The screen can then be shown again.</summary>
    protected override void OnDisabled()
    {
        // Without this, a screen that was switched off while open would stay Shown, and the show
        // methods would return at their first check. Only the state is set; no callbacks are
        // raised.
        if (!MemoryGameConfigToggles.disableGameObjectsNotCanvases && Get<Canvas>() != null) _state = State.Hidden;
    }

    /// <summary>A screen whose canvas is switched off keeps running.</summary>
    private void Draw(bool isDrawn)
    {
        if (!isDrawn && !MemoryGameConfigToggles.disableGameObjectsNotCanvases && Get<Canvas>() is { } hidden)
        {
            hidden.Enabled = false;
            return;
        }
        // Reached for drawing, and for hiding if whole objects are switched off or there is no
        // canvas. Drawing switches on both the object and the canvas, whichever of them was off.
        SceneObject.SetActive(isDrawn);
        if (isDrawn && Get<Canvas>() is { } canvas) canvas.Enabled = true;
    }

    private static void Play(TimelinePlayer? player, TimelinePlayer? other, double time)
    {
        // Stopped even if there is no player to start, so that the opposite timeline does not go
        // on.
        other?.Stop();
        if (player == null) return;
        player.Stop();
        // Set after Stop and before Play and Evaluate, so that the pose belongs to this time and
        // not to the one where the player stood.
        player.Time = time;
        player.Play();
        player.Evaluate();
    }

    private void StartShowing()
    {
        // These callbacks still find the old state, unlike those at the end of this method.
        _callbacks.RaiseBeforeStartedShowing(Caster);
        // OnDisabled sets Hidden without touching _time, so a share left over from the last
        // opening has to be cleared. A screen that is still closing keeps its share.
        if (_state is State.NotInitialised or State.Hidden) _time = 0;
        // Has to precede EnableRendering, which would refuse a screen that is still Hidden.
        _state = State.Showing;
        // With the setting on, the object is only switched on by Draw, and thus not at all if
        // RenderStatus is already Rendering.
        if (FeaturePartsToggles.IsFeaturePartDisabled(ShowsLater)) SceneObject.SetActive(true);
        if (Raycaster is { } raycaster) raycaster.Enabled = true;
        // The manager stops the rendering again if another screen covers this one.
        EnableRendering();
        _callbacks.RaiseStartedShowing(Caster);
    }

    private void StartHiding(State state)
    {
        _callbacks.RaiseBeforeStartedHiding(Caster);
        _state = state;
        // The screen takes no more taps from the start of its closing, even while it is still
        // visible. StartShowing switches them on again.
        if (Raycaster is { } raycaster) raycaster.Enabled = false;
        // The single animation needs no start, as OnFrame counts _time down from where it is. For
        // ImmediatelyHiding the pose is left to PoseAsHidden.
        if (state == State.AnimatingHiding && IsUsingTwoTimelines()) Play(HideTimeline, ShowTimeline, 0);
        _callbacks.RaiseStartedHiding(Caster);
    }

    private void PoseAsHidden()
    {
        // Puts the screen into its closed pose without waiting: the end of HideTimeline, share 0
        // of the animation, or an object that is switched off.
        if (IsUsingTwoTimelines()) Play(HideTimeline, ShowTimeline, HideTimeline?.Duration ?? 0);
        else if (IsUsingOneAnimation()) Animation?.Invoke(_time = 0);
        else SceneObject.SetActive(false);
    }
}

/// <summary>The callbacks of a screen for its opening and closing. The owner decides when they run.</summary>
public class ScreenVisibilityCallbackCollection : IScreenVisibilityCallbacks
{
    /// <summary>
    /// A callback that is added twice is called twice. One-shot callbacks have lists of their own,
    /// so that these can be emptied as a whole.
    /// </summary>
    private readonly List<Action<IScreenVisibility>> _onBeforeStartedHiding = [], _onStartedHiding = [], _onFinishedHiding = [], _onBeforeStartedShowing = [],
        _onStartedShowing = [], _onFinishedShowing = [], _onOneShotFinishedHiding = [], _onOneShotStartedHiding = [], _onOneShotFinishedShowing = [];

    public void SubscribeToBeforeStartedHiding(Action<IScreenVisibility> callback) => _onBeforeStartedHiding.Add(callback);
    public void SubscribeToStartedHiding(Action<IScreenVisibility> callback) => _onStartedHiding.Add(callback);
    public void SubscribeToFinishedHiding(Action<IScreenVisibility> callback) => _onFinishedHiding.Add(callback);
    public void SubscribeToBeforeStartedShowing(Action<IScreenVisibility> callback) => _onBeforeStartedShowing.Add(callback);
    public void SubscribeToStartedShowing(Action<IScreenVisibility> callback) => _onStartedShowing.Add(callback);
    public void SubscribeToFinishedShowing(Action<IScreenVisibility> callback) => _onFinishedShowing.Add(callback);
    public void SubscribeOneShotToFinishedHiding(Action<IScreenVisibility> callback) => _onOneShotFinishedHiding.Add(callback);
    public void SubscribeOneShotToStartedHiding(Action<IScreenVisibility> callback) => _onOneShotStartedHiding.Add(callback);
    public void SubscribeOneShotToFinishedShowing(Action<IScreenVisibility> callback) => _onOneShotFinishedShowing.Add(callback);

    /// <summary>If the callback was added several times, only the last one is removed.</summary>
    public void UnsubscribeFromFinishedHiding(Action<IScreenVisibility> callback)
    {
        var index = _onFinishedHiding.LastIndexOf(callback);
        if (index >= 0) _onFinishedHiding.RemoveAt(index);
    }

    internal void RaiseBeforeStartedShowing(IScreenVisibility screen) => Raise(_onBeforeStartedShowing, screen);
    internal void RaiseStartedShowing(IScreenVisibility screen) => Raise(_onStartedShowing, screen);
    internal void RaiseBeforeStartedHiding(IScreenVisibility screen) => Raise(_onBeforeStartedHiding, screen);

    internal void RaiseFinishedShowing(IScreenVisibility screen)
    {
        Raise(_onFinishedShowing, screen);
        RaiseOnce(_onOneShotFinishedShowing, screen);
    }

    internal void RaiseStartedHiding(IScreenVisibility screen)
    {
        Raise(_onStartedHiding, screen);
        RaiseOnce(_onOneShotStartedHiding, screen);
    }

    /// <summary>
    /// The lasting callbacks run first. A one-shot callback that one of them adds is therefore
    /// still called in the same round.
    /// </summary>
    internal void RaiseFinishedHiding(IScreenVisibility screen)
    {
        Raise(_onFinishedHiding, screen);
        RaiseOnce(_onOneShotFinishedHiding, screen);
    }

    internal static void Raise(List<Action<IScreenVisibility>> callbacks, IScreenVisibility screen)
    {
        // The copy lets callbacks subscribe or unsubscribe, as changing a list during foreach
        // throws. One that is removed meanwhile is still called in this round.
        foreach (var callback in callbacks.ToArray()) callback(screen);
    }

    /// <summary>Callbacks that are added meanwhile wait for the next time.</summary>
    private static void RaiseOnce(List<Action<IScreenVisibility>> callbacks, IScreenVisibility screen)
    {
        Action<IScreenVisibility>[] taken = [.. callbacks];
        // Emptied before the calls, so that a callback that triggers the same event again does not
        // run the others twice.
        callbacks.Clear();
        foreach (var callback in taken) callback(screen);
    }
}

/// <summary>The sorting order of a screen is that of its canvas, as all canvases share one layer.</summary>
public static class ScreenVisibilitySortingOrder
{
    public static int CalculateSortingOrder(Canvas canvas) => canvas.SortingOrder;
}
