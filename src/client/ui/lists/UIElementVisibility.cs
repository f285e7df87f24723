using Engine;

namespace KalnClient;

/// <summary>Computes how much of an element is visible.</summary>
public static class UIElementVisibility
{
    /// <returns>The share of the element within the area; 0 when either is null.</returns>
    public static float CalcVisibility(RectTransform? visibleArea, RectTransform? obj)
    {
        if (visibleArea == null || obj == null) return 0;
        var (area, it) = (visibleArea.OnScreen(), obj.OnScreen());
        return Share(it.Min.X, it.Max.X, area.Min.X, area.Max.X) * Share(it.Min.Y, it.Max.Y, area.Min.Y, area.Max.Y);
    }

    private static float Share(float from, float to, float areaFrom, float areaTo) => to <= from ? 0 : Math.Max(0, Math.Min(to, areaTo) - Math.Max(from, areaFrom)) / (to - from);
}

/// <summary>Calls back once when most of an element has become visible, wherever it is in a list.</summary>
public sealed class SeenWatcher : Behaviour
{
    private const float Most = 0.6f;

    private Action? _onSeen;

    /// <summary>Waits for an element to become visible. A second call replaces the first one.</summary>
    /// <param name="onSeen">Called when it is visible; null to stop waiting.</param>
    public static void Watch(Component it, Action? onSeen) => it.GetOrAddComponent<SeenWatcher>()._onSeen = onSeen;

    protected override void OnLateFrame()
    {
        if (_onSeen == null || this.GetInParents<ScrollRect>(true) is { } list && UIElementVisibility.CalcVisibility(list.Viewport, RectTransform) < Most) return;
        var onSeen = _onSeen;
        _onSeen = null;
        onSeen();
    }
}
