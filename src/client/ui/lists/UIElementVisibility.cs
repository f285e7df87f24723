using Engine;

namespace KalnClient;

/// <summary>What a player really sees of something.</summary>
public static class UIElementVisibility
{
    /// <returns>The share of it that lies inside the area; 0 when either is missing.</returns>
    public static float CalcVisibility(RectTransform? visibleArea, RectTransform? obj)
    {
        if (visibleArea == null || obj == null) return 0;
        var (area, it) = (visibleArea.OnScreen(), obj.OnScreen());
        return Share(it.Min.X, it.Max.X, area.Min.X, area.Max.X) * Share(it.Min.Y, it.Max.Y, area.Min.Y, area.Max.Y);
    }

    private static float Share(float from, float to, float areaFrom, float areaTo) => to <= from ? 0 : Math.Max(0, Math.Min(to, areaTo) - Math.Max(from, areaFrom)) / (to - from);
}

/// <summary>Tells once when most of something has come into view, wherever it lies in a list.</summary>
public sealed class SeenWatcher : Behaviour
{
    private const float Most = 0.6f;

    private Action? _onSeen;

    /// <summary>A second call replaces what is still waited for.</summary>
    /// <param name="onSeen">Null to wait for nothing more.</param>
    public static void Watch(Component it, Action? onSeen) => it.GetOrAddComponent<SeenWatcher>()._onSeen = onSeen;

    protected override void OnLateFrame()
    {
        if (_onSeen == null || this.GetInParents<ScrollRect>(true) is { } list && UIElementVisibility.CalcVisibility(list.Viewport, RectTransform) < Most) return;
        var onSeen = _onSeen;
        _onSeen = null;
        onSeen();
    }
}
