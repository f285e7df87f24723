using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>
/// Looks at the zones of a war. In a wide window all are large enough. Upright the front leads away from the eye: the country is pulled, flicked or rolled like a list to
/// bring the farthest zones nearer.
/// </summary>
public sealed class GuildWarsCamera : Behaviour
{
    /// <summary>From the eye's place at the nearest zones to the one at the farthest, and how much longer than what is seen the country counts.</summary>
    private const float Depth = 20, Longer = 0.6f;

    private PageStage _stage = null!;
    private ScrollRect _scroll = null!;
    private (bool, float)? _shown;

    /// <param name="map">What lies on the country; a pull may begin anywhere on it.</param>
    public static GuildWarsCamera Create(HitArea map, PageStage stage)
    {
        var it = map.SceneObject.Add<GuildWarsCamera>();
        (it._stage, it._scroll, map.RaycastTarget) = (stage, map.SceneObject.Add<ScrollRect>(), true);
        var way = Shape.New<RectTransform>("Way", "", map);
        (way.AnchorMin, way.AnchorMax, way.Pivot, way.OffsetMin, way.OffsetMax) = (new(0, -Longer), Vector2.One, new(0.5f, 1), default, default);
        (it._scroll.Horizontal, it._scroll.Content) = (false, way);
        return it;
    }

    /// <summary>From where all zones are seen.</summary>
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
        // Upright the front leads away from the eye, in a wide window from left to right.
        if (PageLayout.IsWide) _stage.Look(new(43.5f, 40, 18.5f), new(-1.5f, 0, 18.5f), 35, 1.7f);
        else _stage.Look(new(0, 38, -28 + along), new(0, 0, 19.5f + along), 43, 0.95f);
    }
}
