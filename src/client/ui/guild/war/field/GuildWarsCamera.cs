using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>
/// The camera for the zones of a war. In a wide window all zones are large enough. In a narrow one the front leads away from the camera, and the landscape can be scrolled to bring the farthest zones nearer.
/// </summary>
public sealed class GuildWarsCamera : Behaviour
{
    /// <summary>The distance that the camera moves from the nearest zones to the farthest, and the length of the scrolling area beyond the window, as a share of the window.</summary>
    private const float Depth = 20, Longer = 0.6f;

    private PageStage _stage = null!;
    private ScrollRect _scroll = null!;
    private (bool, float)? _shown;

    /// <param name="map">The area that covers the landscape. A drag can begin anywhere on it.</param>
    public static GuildWarsCamera Create(HitArea map, PageStage stage)
    {
        var it = map.SceneObject.Add<GuildWarsCamera>();
        (it._stage, it._scroll, map.RaycastTarget) = (stage, map.SceneObject.Add<ScrollRect>(), true);
        var way = Shape.New<RectTransform>("Way", "", map);
        (way.AnchorMin, way.AnchorMax, way.Pivot, way.OffsetMin, way.OffsetMax) = (new(0, -Longer), Vector2.One, new(0.5f, 1), default, default);
        (it._scroll.Horizontal, it._scroll.Content) = (false, way);
        return it;
    }

    /// <summary>Moves the camera back to where all zones are visible.</summary>
    public void Return()
    {
        Canvas.LayoutAll();
        _scroll.NormalizedPosition = default;
        Look();
    }

    public void Look()
    {
        _scroll.Enabled = !PageLayout.IsWide;
        var along = PageLayout.IsWide ? 0 : _scroll.NormalizedPosition.Y * Depth;
        if (_shown == (PageLayout.IsWide, along)) return;
        _shown = (PageLayout.IsWide, along);
        // In a narrow window the front leads away from the camera, in a wide one from left to right.
        if (PageLayout.IsWide) _stage.Look(new(43.5f, 40, 18.5f), new(-1.5f, 0, 18.5f), 35, 1.7f);
        else _stage.Look(new(0, 38, -28 + along), new(0, 0, 19.5f + along), 43, 0.95f);
    }
}
