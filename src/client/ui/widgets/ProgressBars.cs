using System.Collections;
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Base class for something that shows a share by its size.</summary>
public abstract class AResizeableProgressBarContainer : Behaviour
{
    public abstract float GetCurrentProgressClamped01();
    public abstract void Show(float percentageBetween0And1);
    public abstract void Hide();
}

/// <inheritdoc/>
public sealed class ResizeableProgressBarContainerUsingAnchors : AResizeableProgressBarContainer
{
    internal RectTransform Target = null!;
    internal bool HideProgressBarIfNoValue = true;
    private float _currentProgress = -1;

    public override float GetCurrentProgressClamped01() => Math.Clamp(_currentProgress, 0, 1);

    public override void Show(float percentageBetween0And1)
    {
        _currentProgress = percentageBetween0And1;
        Target.AnchorMax = new(Math.Clamp(percentageBetween0And1, 0, 1), 1);
        Target.SceneObject.SetActive(percentageBetween0And1 > 0 || !HideProgressBarIfNoValue);
    }

    public override void Hide() => Target.SceneObject.SetActive(false);

    /// <summary>Creates a fill inside an existing bar.</summary>
    public static ResizeableProgressBarContainerUsingAnchors Create(Component bar, string style)
    {
        // The fill lies inside the frame of the bar, which would otherwise hide small shares.
        var fill = Shape.New<Image>("Fill", style, Shape.New<RectTransform>("Inside", "", bar).Stretch(3, 3, 3, 3)).Stretch();
        fill.RaycastTarget = false;
        var it = bar.SceneObject.Add<ResizeableProgressBarContainerUsingAnchors>();
        it.Target = fill.RectTransform;
        return it;
    }
}

/// <summary>How a bar continues that was hidden while it grew.</summary>
public enum ProgressBarAnimationInterruptionHandling
{
    ContinueAnimationAfterBecomingActive = 0,
    ImmediatelySetFinalValueAndStopAnimationAfterBecomingActive = 1,
}

/// <summary>How a bar is drawn: by scaling one image, or by a container that resizes itself.</summary>
public enum ProgressBarModes { LegacyUsingLocalScale = 0, UsingResizeableProgressBarContainer = 1 }

/// <summary>A bar that shows a value against its maximum, and can grow or shrink to another value.</summary>
public sealed class RectProgressBar : Behaviour
{
    public delegate void OnValueChangedCallback(float previousValue, float currentValue);

    /// <summary>The share of the way to the new value after a number of seconds. The last key sets the duration.</summary>
    internal Curve GrowthOverTime = new((0, 0), (0.25f, 0.55f), (0.6f, 0.92f), (0.9f, 1));

    /// <summary>The factor by which the growth is faster than <see cref="GrowthOverTime"/>.</summary>
    internal float Speed = 1;
    internal ProgressBarModes ProgressBarMode = ProgressBarModes.UsingResizeableProgressBarContainer;
    internal AResizeableProgressBarContainer ResizeableProgressBar = null!;

    /// <summary>The image to scale with <see cref="ProgressBarModes.LegacyUsingLocalScale"/>.</summary>
    internal RectTransform Progress = null!;
    internal TextLabel Text = null!;

    // Callbacks for listeners other than the caller of an animation, whose own callback always comes first.
    public Action<float>? ImmediatelySetValueCallbacks, FinishedCallbacks;
    public Action? StartCallbacks, StopCallbacks;
    public OnValueChangedCallback? ValueChangedCallbacks;

    /// <summary>Called at the end of an animation, depending on whether the bar is now full or empty, or neither.</summary>
    public Action? FinishedAndReachedEndCallbacks, FinishedAndDidntReachEndCallbacks;

    /// <summary>Whether the bar lights up when an animation fills it.</summary>
    internal bool LightsUpWhenFull;

    /// <summary>Whether a sound is played while the bar grows or shrinks.</summary>
    internal bool IsHeard;

    /// <summary>A term with the parameters AMOUNT and MAX; empty shows only the numbers.</summary>
    internal string Words = "";
    private CanvasGroup? _light;

    /// <summary>A light at the end of the fill while the bar grows.</summary>
    private Image? _tip;
    private Tween? _tipFade;
    private bool _isTipLit, _updateText, _hasBeenDisabledWhileAnimating, _isSounding;

    /// <summary>Continues an animation after the bar was hidden, so that its callback comes in any case.</summary>
    private AutomaticallyResumingCoroutine? _wrapper;
    private Routine? _animation;

    public float MaxValue { get; private set; } = 1;
    public float CurrentProgress { get; private set; }
    public bool IsUsingLegacyLocalScaleProgressBarMode() => ProgressBarMode == ProgressBarModes.LegacyUsingLocalScale;
    private float DrawnShare => IsUsingLegacyLocalScaleProgressBarMode() ? Progress.LocalScale.X : ResizeableProgressBar.GetCurrentProgressClamped01();

    /// <param name="style">The style of the fill.</param>
    public void Paint(string style) => ((ResizeableProgressBarContainerUsingAnchors)ResizeableProgressBar).Target.SceneObject.Get<Image>()!.Style(style);

    public void Init(float maxValue, bool updateText = false, bool hideText = false)
    {
        (MaxValue, _updateText) = (maxValue, updateText);
        SetTextHidden(hideText);
    }

    public void SetTextHidden(bool hideText) => Text?.SceneObject.SetActive(!hideText);

    public void ImmediatelySetValue(float progress)
    {
        End();
        ShowValue(Math.Clamp(progress, 0, MaxValue));
        ImmediatelySetValueCallbacks?.Invoke(CurrentProgress);
    }

    private static bool OutlastsHiding => KalnMeta.FeaturePartsToggles.IsFeaturePartEnabled("progress_bars_animation_interruption_handling");

    /// <summary>Animates the bar to a value. A hidden bar takes the value at once.</summary>
    public void AnimateToValue(
        float progress, Action? finishedCallback = null, OnValueChangedCallback? onValueChangedCallback = null, float delay = 0,
        ProgressBarAnimationInterruptionHandling interruptionHandling = ProgressBarAnimationInterruptionHandling.ContinueAnimationAfterBecomingActive)
    {
        End();
        StartCallbacks?.Invoke();
        var target = Math.Clamp(progress, 0, MaxValue);
        if (ActiveAndEnabled)
        {
            var steps = Animate(target, finishedCallback, onValueChangedCallback, delay, interruptionHandling);
            if (OutlastsHiding) this.StartCoroutine(steps, ref _wrapper);
            else _animation = Run(steps);
            return;
        }
        ShowValue(target);
        onValueChangedCallback?.Invoke(target, target);
        ValueChangedCallbacks?.Invoke(target, target);
        finishedCallback?.Invoke();
        FinishedCallbacks?.Invoke(target);
    }

    /// <summary>Stops the animation. The bar keeps its current value.</summary>
    public void Stop()
    {
        End();
        StopCallbacks?.Invoke();
    }

    private void End()
    {
        if (_wrapper != null) _wrapper.StopWrappedCoroutine();
        Stop(_animation);
        _animation = null;
        Silence();
        if (_isTipLit) _tip!.Color = _tip.Color.WithAlpha(0);
        _isTipLit = false;
    }

    protected override void OnDisabled()
    {
        _hasBeenDisabledWhileAnimating = true;
        if (OutlastsHiding) Silence();
        else End();
    }

    /// <summary>Creates a bar with a text in its middle.</summary>
    public static RectProgressBar Create(EngineObject parent, Align corner, float x, float y, float width, float height, string style = "bar.fill")
    {
        var bar = Panel("bar", parent, corner, x, y, width, height);
        var it = bar.SceneObject.Add<RectProgressBar>();
        it.ResizeableProgressBar = ResizeableProgressBarContainerUsingAnchors.Create(bar, style);
        it.Text = Pieces.Text("", "number.center", bar, Align.MiddleCenter, 0, 0, width - 8, height, Align.MiddleCenter);
        (it.Text.OutlineColor, it.Text.OutlineWidth, it.Text.RaycastTarget) = (Engine.Views.Theme.Color("ink"), 3, false);
        return it;
    }

    private IEnumerator Animate(float target, Action? finished, OnValueChangedCallback? changed, float delay, ProgressBarAnimationInterruptionHandling interruptionHandling)
    {
        _hasBeenDisabledWhileAnimating = false;
        if (delay > 0) yield return new WaitSeconds(delay);
        var (start, previous) = (DrawnShare * MaxValue, -1f);
        if (LightsUpWhenFull && start < target) KindleTip();
        if (IsHeard && start != target)
        {
            _isSounding = true;
            SoundPlayer.Instance?.OnMeterFilling();
        }
        var goesOn = interruptionHandling == ProgressBarAnimationInterruptionHandling.ContinueAnimationAfterBecomingActive || !OutlastsHiding;
        for (float elapsed = 0; elapsed < GrowthOverTime.End && (goesOn || !_hasBeenDisabledWhileAnimating); elapsed += Clock.Delta * Speed)
        {
            Tell(start + GrowthOverTime.At(elapsed) * (target - start));
            yield return null;
        }
        Tell(target);
        if (_isTipLit) FadeTip();
        if (LightsUpWhenFull && start < target && target >= MaxValue) LightUp();
        var isAtEnd = target == 0 || target == MaxValue;
        // The callback may start the next animation, so this one has to end first.
        End();
        finished?.Invoke();
        FinishedCallbacks?.Invoke(target);
        (isAtEnd ? FinishedAndReachedEndCallbacks : FinishedAndDidntReachEndCallbacks)?.Invoke();

        void Tell(float value)
        {
            ShowValue(value);
            changed?.Invoke(previous, value);
            ValueChangedCallbacks?.Invoke(previous, value);
            previous = value;
        }
    }

    private void Silence()
    {
        if (_isSounding) SoundPlayer.Instance?.StopMeter();
        _isSounding = false;
    }

    private void KindleTip()
    {
        var height = RectTransform.Rect.Size.Y;
        _tip ??= Parts.Light("white", this, Align.MiddleLeft, 0, 0, height * 2.4f, height * 2.4f);
        _tip.Color = Engine.Views.Theme.Color("white/80");
        _tipFade?.Destroy();
        _isTipLit = true;
    }

    private void FadeTip()
    {
        _isTipLit = false;
        _tipFade = Tween.To(_tip!, () => _tip!.Color.A, alpha => _tip!.Color = _tip.Color.WithAlpha(alpha), 0f, 0.4f, Ease.SineIn);
    }

    private void LightUp()
    {
        if (_light == null)
        {
            var frame = Shape.New<Image>("Full", "frame.highlight", this).Stretch(-6, -6, -6, -6);
            frame.RaycastTarget = false;
            _light = frame.SceneObject.Add<CanvasGroup>();
        }
        _light.SceneObject.SetActive(true);
        Tween.To(_light, () => 1f, alpha => _light.Alpha = alpha, 0f, 0.7f, Ease.SineIn).OnDone(() => _light.SceneObject.SetActive(false));
        SoundPlayer.Instance?.OnMeterFilledUp();
    }

    private void ShowValue(float value)
    {
        CurrentProgress = value;
        var share = MaxValue == 0 ? 0 : MathF.Min(1, value / MaxValue);
        if (IsUsingLegacyLocalScaleProgressBarMode()) Progress.LocalScale = new(share, 1, 1);
        else ResizeableProgressBar.Show(share);
        if (_tip != null) (_tip.RectTransform.AnchorMin, _tip.RectTransform.AnchorMax, _tip.RectTransform.Pivot) = (new(share, 0.5f), new(share, 0.5f), new(0.5f));
        if (!_updateText || Text == null) return;
        if (Words == "") Text.Text = Numbers.Write((int)value, (int)MaxValue);
        else Text.Say(Words, ("AMOUNT", (int)value), ("MAX", (int)MaxValue));
    }
}
