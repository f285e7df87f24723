using System.Collections;
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A bar that shows a share.</summary>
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

    /// <summary>A fill inside a bar that is already there.</summary>
    public static ResizeableProgressBarContainerUsingAnchors Create(Component bar, string style)
    {
        // The frame takes nothing of what is filled: otherwise it would hide small shares.
        var fill = Shape.New<Image>("Fill", style, Shape.New<RectTransform>("Inside", "", bar).Stretch(3, 3, 3, 3)).Stretch();
        fill.RaycastTarget = false;
        var it = bar.SceneObject.Add<ResizeableProgressBarContainerUsingAnchors>();
        it.Target = fill.RectTransform;
        return it;
    }
}

/// <summary>What becomes of a bar that was hidden while it grew, when it is seen again.</summary>
public enum ProgressBarAnimationInterruptionHandling
{
    ContinueAnimationAfterBecomingActive = 0,
    ImmediatelySetFinalValueAndStopAnimationAfterBecomingActive = 1,
}

/// <summary>How a bar is drawn: one picture made as wide as the share, or a container that knows how.</summary>
public enum ProgressBarModes { LegacyUsingLocalScale = 0, UsingResizeableProgressBarContainer = 1 }

/// <summary>A value against its maximum, which can grow to another one.</summary>
public sealed class RectProgressBar : Behaviour
{
    public delegate void OnValueChangedCallback(float previousValue, float currentValue);

    /// <summary>From seconds to the share of the way; as long as its last key.</summary>
    internal Curve GrowthOverTime = new((0, 0), (0.25f, 0.55f), (0.6f, 0.92f), (0.9f, 1));

    /// <summary>How many times as fast it grows.</summary>
    internal float Speed = 1;
    internal ProgressBarModes ProgressBarMode = ProgressBarModes.UsingResizeableProgressBarContainer;
    internal AResizeableProgressBarContainer ResizeableProgressBar = null!;

    /// <summary>Takes the container's place in the other mode.</summary>
    internal RectTransform Progress = null!;
    internal TextLabel Text = null!;

    // For others than whoever moves the bar: each hears of it after the callback that was given.
    public Action<float>? ImmediatelySetValueCallbacks, FinishedCallbacks;
    public Action? StartCallbacks, StopCallbacks;
    public OnValueChangedCallback? ValueChangedCallbacks;

    /// <summary>After a growth that was seen: whether the bar is now full or empty, or neither.</summary>
    public Action? FinishedAndReachedEndCallbacks, FinishedAndDidntReachEndCallbacks;

    /// <summary>When it has filled before the player's eyes.</summary>
    internal bool LightsUpWhenFull;

    /// <summary>While it grows or shrinks.</summary>
    internal bool IsHeard;

    /// <summary>Says AMOUNT and MAX with what is counted; only the numbers without one.</summary>
    internal string Words = "";
    private CanvasGroup? _light;

    /// <summary>Where it grows.</summary>
    private Image? _tip;
    private Tween? _tipFade;
    private bool _isTipLit, _updateText, _hasBeenDisabledWhileAnimating, _isSounding;

    /// <summary>Whoever waits for the end of what it runs gets it, also when the bar is hidden meanwhile.</summary>
    private AutomaticallyResumingCoroutine? _wrapper;
    private Routine? _animation;

    public float MaxValue { get; private set; } = 1;
    public float CurrentProgress { get; private set; }
    public bool IsUsingLegacyLocalScaleProgressBarMode() => ProgressBarMode == ProgressBarModes.LegacyUsingLocalScale;
    private float DrawnShare => IsUsingLegacyLocalScaleProgressBarMode() ? Progress.LocalScale.X : ResizeableProgressBar.GetCurrentProgressClamped01();

    /// <param name="style">Of what fills it.</param>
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

    /// <summary>At once where the bar is not seen.</summary>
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

    /// <summary>The bar stays where it is.</summary>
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

    /// <summary>With a text in its middle.</summary>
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
        // What finishes may start the next one.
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
