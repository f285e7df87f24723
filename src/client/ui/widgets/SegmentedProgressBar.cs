using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A bar with lines where something begins.</summary>
public sealed partial class SegmentedProgressBar : Behaviour
{
    private const float LineWidth = 4;

    internal RectTransform fillImage = null!, dividerRoot = null!;
    private float _currentProgress, _maxProgress = 1;
    private Tween? _count;

    /// <summary>For the sounds and lights of a bar that fills. One that will be full begins otherwise, and ends with <see cref="onDidFillUp"/>.</summary>
    public event Action? onStartFill, onStopFill, onStartFillWillFillUp, onDidFillUp, onDisable;

    /// <param name="deltas">The lengths of the parts, a line after each but the last, whose end is that of the bar.</param>
    public List<SceneObject> Init(IReadOnlyList<int> deltas, bool hideLastDivider)
    {
        foreach (var old in dividerRoot.ToArray()) EngineObject.DestroyNow(old.SceneObject);
        List<SceneObject> dividers = [];
        var (sum, all, width) = (0f, Math.Max(1, deltas.Sum()), this.FitToPixels(LineWidth));
        for (var i = 0; i < deltas.Count; i++)
        {
            sum += deltas[i];
            var line = Shape.New<Image>("Divider", "", dividerRoot);
            (line.Sprite, line.Color, line.KeepAspect, line.RaycastTarget) = (Sprite.White, Theme.Color("text"), false, false);
            (line.RectTransform.AnchorMin, line.RectTransform.AnchorMax, line.RectTransform.SizeDelta) = (new(sum / all, 0), new(sum / all, 1), new(width, 0));
            line.Enabled = i < deltas.Count - 1;
            line.SceneObject.SetActive(line.Enabled || !hideLastDivider);
            dividers.Add(line.SceneObject);
        }
        return dividers;
    }

    public void SetProgress(float current, float max)
    {
        (_currentProgress, _maxProgress) = (current, max);
        fillImage.AnchorMax = new(max <= 0 ? 0 : Math.Clamp(current / max, 0, 1), 1);
    }

    /// <summary>Counts up from where it stands.</summary>
    /// <inheritdoc cref="CountUp"/>
    public Action CountForward(int desiredValue, float duration, Action? onDone, Action<int>? onUpdate = null, Action? onProgressComplete = null, float delay = 0) =>
        CountUp(_currentProgress, desiredValue, _maxProgress, 0, _maxProgress, duration, onDone, onUpdate, onProgressComplete, delay);

    /// <summary>Counts up in a bar that is one level and no more.</summary>
    /// <inheritdoc cref="CountUp"/>
    public Action CountUpButInEasy(float maxValue, float currentValue, float desiredValue, float duration, Action? onDone, Action<int>? onUpdate = null, Action? onProgressComplete = null, float delay = 0) =>
        CountUp(currentValue, desiredValue, maxValue, 0, maxValue, duration, onDone, onUpdate, onProgressComplete, delay);

    /// <summary>Counts up within a level, which can be a part of the bar.</summary>
    /// <param name="maxValue">With it the level is full.</param>
    /// <param name="levelStart">Where in the bar the level begins.</param>
    /// <param name="totalAmount">Of the whole bar.</param>
    /// <param name="onUpdate">Receives every number on the way.</param>
    /// <param name="onProgressComplete">The level is full, and was not before.</param>
    /// <returns>Ends it where it is.</returns>
    public Action CountUp(
        float currentValue, float desiredValue, float maxValue, float levelStart, float totalAmount, float duration, Action? onDone, Action<int>? onUpdate = null, Action? onProgressComplete = null,
        float delay = 0)
    {
        Cancel();
        var (value, wasFull) = (currentValue, currentValue >= maxValue);
        var willFillUp = !wasFull && desiredValue >= maxValue;
        if (delay > 0) Follow(Tween.To(this, () => 0f, _ => { }, 1, delay), Begin);
        else Begin();
        return Cancel;

        void Begin()
        {
            if (!wasFull) (willFillUp ? onStartFillWillFillUp : onStartFill)?.Invoke();
            Follow(Tween.To(this, () => value, Tell, desiredValue, duration), () =>
            {
                Tell(desiredValue);
                if (!wasFull && !willFillUp) onStopFill?.Invoke();
                onDone?.Invoke();
            });
        }

        // Whoever counts anew meanwhile has ended this.
        void Follow(Tween count, Action then)
        {
            _count = count;
            count.OnDone(() =>
            {
                if (_count != count) return;
                _count = null;
                then();
            });
        }

        void Cancel()
        {
            var running = _count;
            _count = null;
            running?.Destroy();
        }

        void Tell(float next)
        {
            var isFilledNow = value < maxValue && next >= maxValue;
            value = next;
            SetProgress(levelStart + value, totalAmount);
            if (isFilledNow)
            {
                onProgressComplete?.Invoke();
                onDidFillUp?.Invoke();
            }
            onUpdate?.Invoke((int)value);
        }
    }

    protected override void OnDisabled() => onDisable?.Invoke();

    public static SegmentedProgressBar Create(EngineObject parent, Align corner, float x, float y, float width, float height, string style)
    {
        var bar = Panel("bar", parent, corner, x, y, width, height);
        var it = bar.SceneObject.Add<SegmentedProgressBar>();
        it.fillImage = Shape.New<Image>("Fill", style, bar).Stretch(3, 3, 3, 3).RectTransform;
        it.dividerRoot = Shape.New<RectTransform>("Dividers", "", bar).Stretch(3, 3, 3, 3);
        return it;
    }
}

/// <summary>A bar whose first part is told apart by a tip that reaches its end.</summary>
public sealed class SegmentedProgressBarWithTip : Behaviour
{
    internal SegmentedProgressBar SegmentedProgressBar = null!;
    internal RectTransform Tip = null!;

    public List<SceneObject> Init(List<int> deltas, bool hideLastDivider)
    {
        var dividers = SegmentedProgressBar.Init(deltas, hideLastDivider);
        if (dividers.Count > 0) Tip.SizeDelta = new(SegmentedProgressBar.dividerRoot.Rect.Width * dividers[0].Get<RectTransform>()!.AnchorMin.X, Tip.SizeDelta.Y);
        return dividers;
    }

    public void SetProgress(float current, int max) => SegmentedProgressBar.SetProgress(current, max);
}
