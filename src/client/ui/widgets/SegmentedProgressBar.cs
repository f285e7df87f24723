using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A bar that is divided into parts by lines.</summary>
public sealed partial class SegmentedProgressBar : Behaviour
{
    private const float LineWidth = 4;

    internal RectTransform fillImage = null!, dividerRoot = null!;
    private float _currentProgress, _maxProgress = 1;
    private Tween? _count;

    /// <summary>Events for the sounds and lights of a filling bar. A bar that will become full starts with an event of its own, and ends with <see cref="onDidFillUp"/>.</summary>
    public event Action? onStartFill, onStopFill, onStartFillWillFillUp, onDidFillUp, onDisable;

    /// <param name="deltas">The lengths of the parts. There is a line after each part; hideLastDivider leaves out the last one, at the end of the bar.</param>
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

    /// <summary>Counts up from the current value.</summary>
    /// <inheritdoc cref="CountUp"/>
    public Action CountForward(int desiredValue, float duration, Action? onDone, Action<int>? onUpdate = null, Action? onProgressComplete = null, float delay = 0) =>
        CountUp(_currentProgress, desiredValue, _maxProgress, 0, _maxProgress, duration, onDone, onUpdate, onProgressComplete, delay);

    /// <summary>Counts up in a bar that consists of a single level.</summary>
    /// <inheritdoc cref="CountUp"/>
    public Action CountUpButInEasy(float maxValue, float currentValue, float desiredValue, float duration, Action? onDone, Action<int>? onUpdate = null, Action? onProgressComplete = null, float delay = 0) =>
        CountUp(currentValue, desiredValue, maxValue, 0, maxValue, duration, onDone, onUpdate, onProgressComplete, delay);

    /// <summary>Counts up within a level, which can be only a part of the bar.</summary>
    /// <param name="maxValue">The value at which the level is full.</param>
    /// <param name="levelStart">The value of the bar at which the level begins.</param>
    /// <param name="totalAmount">The maximum of the whole bar.</param>
    /// <param name="onUpdate">Called with each value on the way.</param>
    /// <param name="onProgressComplete">Called when the level becomes full.</param>
    /// <returns>Stops the count at its current value.</returns>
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

        // If another count has started since, this one does not continue.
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

/// <summary>A bar whose first part ends in a tip, which sets it off from the rest.</summary>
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
