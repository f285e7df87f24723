using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A bar with lines where something begins.</summary>
public sealed partial class SegmentedProgressBar : Behaviour
{
    internal RectTransform fillImage = null!, dividerRoot = null!;
    private float _currentProgress, _maxProgress = 1;
    private Tween? _count;

    /// <param name="deltas">The lengths of the parts, a line after each.</param>
    public List<SceneObject> Init(IReadOnlyList<int> deltas, bool hideLastDivider)
    {
        foreach (var old in dividerRoot.ToArray()) EngineObject.DestroyNow(old.SceneObject);
        List<SceneObject> dividers = [];
        var (sum, all) = (0f, Math.Max(1, deltas.Sum()));
        for (var i = 0; i < deltas.Count; i++)
        {
            sum += deltas[i];
            var line = Shape.New<Image>("Divider", "", dividerRoot);
            (line.Sprite, line.Color, line.KeepAspect, line.RaycastTarget) = (Sprite.White, Theme.Color("text"), false, false);
            (line.RectTransform.AnchorMin, line.RectTransform.AnchorMax, line.RectTransform.SizeDelta) = (new(sum / all, 0), new(sum / all, 1), new(4, 0));
            line.Enabled = !hideLastDivider || i < deltas.Count - 1;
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
    /// <param name="onUpdate">Receives every number on the way.</param>
    /// <param name="onProgressComplete">The bar is full, and was not before.</param>
    /// <returns>Ends it where it is.</returns>
    public Action CountForward(int desiredValue, float duration, Action? onDone, Action<int>? onUpdate = null, Action? onProgressComplete = null)
    {
        Cancel();
        var count = _count = Tween.To(this, () => _currentProgress, Tell, desiredValue, duration);
        count.OnDone(() =>
        {
            if (_count != count) return;
            _count = null;
            Tell(desiredValue);
            onDone?.Invoke();
        });
        return Cancel;

        void Cancel()
        {
            var running = _count;
            _count = null;
            running?.Destroy();
        }

        void Tell(float value)
        {
            var isFilledNow = _currentProgress < _maxProgress && value >= _maxProgress;
            SetProgress(value, _maxProgress);
            onUpdate?.Invoke((int)value);
            if (isFilledNow) onProgressComplete?.Invoke();
        }
    }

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
