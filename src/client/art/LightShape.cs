using Engine;

namespace Art;

/// <summary>
/// Builds flat surfaces of light: marks on the ground, beams, flashes. They are not lit themselves, and are seen from both sides. Their texture coordinates tell how far a point is from the middle of a soft shape, with 1 at its end.
/// </summary>
public sealed class LightShape
{
    private readonly List<(Vector3 At, Color Color, Vector2 Fade)> _points = [];

    public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color near, Color far, Vector2 fa = default, Vector2 fb = default, Vector2 fc = default, Vector2 fd = default) =>
        _points.AddRange([(a, near, fa), (b, near, fb), (c, far, fc), (a, near, fa), (c, far, fc), (d, far, fd)]);

    /// <summary>Fills a convex outline around its centre, with a sharp edge.</summary>
    public void Fill(ReadOnlySpan<Vector3> outline, Vector3 centre, Color inner, Color outer)
    {
        for (var i = 0; i < outline.Length; i++) _points.AddRange([(centre, inner, default), (outline[i], outer, default), (outline[(i + 1) % outline.Length], outer, default)]);
    }

    /// <summary>Adds a band between two outlines of equal length.</summary>
    public void Band(ReadOnlySpan<Vector3> a, ReadOnlySpan<Vector3> b, Color ca, Color cb, bool closed = true)
    {
        for (var i = 0; i < a.Length - (closed ? 0 : 1); i++) Quad(a[i], a[(i + 1) % a.Length], b[(i + 1) % a.Length], b[i], ca, cb);
    }

    /// <summary>Adds a band between two open outlines of equal length, with a colour of its own at each point.</summary>
    public void Band(ReadOnlySpan<Vector3> a, ReadOnlySpan<Vector3> b, ReadOnlySpan<Color> ca, ReadOnlySpan<Color> cb)
    {
        for (var i = 0; i + 1 < a.Length; i++)
            _points.AddRange([(a[i], ca[i], default), (a[i + 1], ca[i + 1], default), (b[i + 1], cb[i + 1], default), (a[i], ca[i], default), (b[i + 1], cb[i + 1], default), (b[i], cb[i], default)]);
    }

    /// <summary>Adds a soft glow in the plane of two axes.</summary>
    public void Glow(Vector3 at, Vector3 x, Vector3 y, Color color) =>
        Quad(at - x - y, at + x - y, at + x + y, at - x + y, color, color, new(-1, -1), new(1, -1), new(1, 1), new(-1, 1));

    /// <summary>Adds a soft ribbon along a path. "across" gives half its width at each point, from 0 to 1 along the path.</summary>
    public void Ribbon(ReadOnlySpan<Vector3> path, Func<float, Vector3> across, Func<float, Color> color)
    {
        for (var i = 0; i + 1 < path.Length; i++)
        {
            var (s, t) = (i / (path.Length - 1f), (i + 1) / (path.Length - 1f));
            Quad(path[i] - across(s), path[i] + across(s), path[i + 1] + across(t), path[i + 1] - across(t), color(s), color(t), new(-1, 0), new(1, 0), new(1, 0), new(-1, 0));
        }
    }

    public Mesh Build(string name) => new()
    {
        Name = name, Vertices = [.. _points.Select(p => p.At)], Colors = [.. _points.Select(p => p.Color)], Uv = [.. _points.Select(p => new Vector4(p.Fade, 0, 0))],
        Normals = [.. _points.Select(_ => Vector3.UnitY)], Triangles = [.. Enumerable.Range(0, _points.Count)],
    };
}
