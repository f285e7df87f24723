using Engine;

namespace Art;

/// <summary>
/// Paints what stands on the land around a board, as if by hand: broad strokes of light and dark, growth or snow on what lies open to the sky, and the soil's colour at the foot. Large faces are divided for it, which costs nothing later, as none of this moves.
/// </summary>
/// <param name="heightAt">The height of the ground at a place.</param>
/// <param name="lean">How far a thing at a place leans away from the viewer for each unit of its height above the floor.</param>
internal sealed class Brushwork(Color soil, Color cover, Func<Vector2, float> heightAt, float floor, Func<Vector3, Vector3> lean)
{
    /// <summary>The gloss of leaves, too faint to be seen. It tells them from wood and stone.</summary>
    internal const float Leafy = 0.004f;

    /// <summary>The same for the round heads of trees, on which small leaves grow.</summary>
    internal const float Crowned = 0.005f;

    /// <summary>The longest edge that stays whole, and the number of corners after which nothing more is divided.</summary>
    private const float Longest = 0.62f;
    private const int Most = 60_000;

    private static readonly Color _sunny = Color.Rgb(0xF6EE8E), _moonlit = Color.Rgb(0xA4DCF4), _shady = Color.Rgb(0x1F4A4A);

    private static readonly Vector3 _sun = Vector3.Normalize(new(-0.45f, 0.8f, -0.4f));

    /// <summary>The corners of a small leaf: how far each lies along it, to its side, and above the surface.</summary>
    private static readonly (float Along, float Wide, float High)[] _leaf = [(-1, 0, 0.1f), (-0.45f, -0.6f, 0.16f), (0.35f, -0.62f, 0.26f), (1, 0, 0.5f), (0.35f, 0.62f, 0.26f), (-0.45f, 0.6f, 0.16f)];

    private readonly List<Vector3> _places = [], _normals = [];
    private readonly List<Color> _colors = [];
    private readonly List<Vector4> _uv = [];
    private readonly Dictionary<(int, int), int> _halves = [];

    internal static float Smooth(float from, float to, float x) => Math.Clamp((x - from) / (to - from), 0, 1) is var t ? t * t * (3 - 2 * t) : 0;

    internal Mesh Paint(Mesh mesh)
    {
        _places.AddRange(mesh.Vertices);
        _normals.AddRange(mesh.Normals);
        _colors.AddRange(mesh.Colors);
        _uv.AddRange(mesh.Uv);
        List<int> triangles = [.. mesh.Triangles];
        for (var isDivided = true; isDivided;) (triangles, isDivided) = Divide(triangles);
        for (var i = 0; i < _places.Count; i++) Touch(i);
        Sprout(triangles);
        return new() { Name = mesh.Name, Vertices = [.. _places], Normals = [.. _normals], Colors = [.. _colors], Uv = [.. _uv], Triangles = [.. triangles] };
    }

    /// <summary>Halves all long edges. Neighbours halve the same ones, so that no gap opens between them.</summary>
    private (List<int>, bool) Divide(List<int> triangles)
    {
        List<int> result = new(triangles.Count * 2);
        var (isFull, isDivided) = (_places.Count > Most * 0.6f, false);
        for (var i = 0; i < triangles.Count; i += 3)
        {
            var (a, b, c) = (triangles[i], triangles[i + 1], triangles[i + 2]);
            // The corners are turned until the longest edge is the first one.
            float ab = Length(a, b), bc = Length(b, c), ca = Length(c, a);
            if (bc >= ab && bc >= ca) (a, b, c) = (b, c, a);
            else if (ca >= ab && ca >= bc) (a, b, c) = (c, a, b);
            if (isFull || Length(a, b) < Longest * Longest) result.AddRange([a, b, c]);
            else
            {
                var middle = Half(a, b);
                result.AddRange([a, middle, c, middle, b, c]);
                isDivided = true;
            }
        }
        return (result, isDivided);
    }

    private float Length(int a, int b) => Vector3.DistanceSquared(_places[a], _places[b]);

    private int Half(int a, int b)
    {
        var key = (Math.Min(a, b), Math.Max(a, b));
        if (_halves.TryGetValue(key, out var known)) return known;
        _places.Add((_places[a] + _places[b]) / 2);
        _normals.Add(Vector3.Normalize(_normals[a] + _normals[b]));
        _colors.Add(Color.Lerp(_colors[a], _colors[b], 0.5f));
        var hull = Solid.Fold(Vector3.Normalize(Solid.Unfold(new(_uv[a].Z, _uv[a].W)) + Solid.Unfold(new(_uv[b].Z, _uv[b].W)) + new Vector3(0, 1e-4f, 0)));
        _uv.Add(new(_uv[a].X, _uv[a].Y, hull.X, hull.Y));
        return _halves[key] = _places.Count - 1;
    }

    /// <summary>Returns the light on leaves: the sun is warm on green and golden ones, and blue and violet ones grow where only the moon shines.</summary>
    private static Color Glint(Color leaf) => _moonlit.Mix(_sunny, Smooth(0, 0.15f, leaf.G - leaf.B));

    /// <summary>Covers the heads of trees with small round leaves in close tones. They lie on the surface and are lit like it, and only their tips rise from it. On the sunny side of a clump there are more of them.</summary>
    private void Sprout(List<int> triangles)
    {
        const float dense = 26, tiny = 0.15f;
        Random dice = new(7);
        for (var (i, end) = (0, triangles.Count); i < end; i += 3)
        {
            var (a, b, c) = (triangles[i], triangles[i + 1], triangles[i + 2]);
            if (_uv[a].X != Crowned) continue;
            var (across, along) = (_places[b] - _places[a], _places[c] - _places[a]);
            var toViewer = Vector3.Normalize(Vector3.UnitY - lean(_places[a]));
            if (Vector3.Dot(_normals[a], toViewer) < -0.3f) continue;
            var sunny = Smooth(0.1f, 0.9f, Vector3.Dot(_normals[a], _sun));
            for (var count = Vector3.Cross(across, along).Length() / 2 * dense * (0.5f + 0.5f * sunny) + dice.NextSingle(); count >= 1; count--)
            {
                var (u, v) = (dice.NextSingle(), dice.NextSingle());
                if (u + v > 1) (u, v) = (1 - u, 1 - v);
                var normal = Vector3.Normalize(_normals[a] * (1 - u - v) + _normals[b] * u + _normals[c] * v);
                // The tips point away from the viewer, so that he sees the upper sides of those that stick out at the edge.
                var bent = new Vector3(dice.NextSingle() - 0.5f, 0, dice.NextSingle() - 0.5f) * 1.4f;
                var way = Vector3.Normalize(Vector3.Cross(normal, Vector3.Cross(normal, toViewer + bent)));
                var tone = dice.Next(3);
                var color = tone == 0 ? _colors[a].Dark(0.12f) : _colors[a].Mix(Glint(_colors[a]), 0.06f + 0.12f * tone * sunny);
                Leaf(triangles, _places[a] + across * u + along * v, normal, way, tiny * (0.8f + 0.5f * dice.NextSingle()), color, _uv[a]);
            }
        }
    }

    /// <param name="way">The direction in which the leaf grows.</param>
    /// <param name="half">Half its length.</param>
    private void Leaf(List<int> triangles, Vector3 at, Vector3 normal, Vector3 way, float half, Color color, Vector4 uv)
    {
        var (first, side) = (_places.Count, Vector3.Cross(normal, way));
        foreach (var (along, wide, high) in _leaf)
        {
            _places.Add(at + half * (way * along + side * wide + normal * high));
            _normals.Add(normal);
            _colors.Add(color);
            _uv.Add(uv);
        }
        for (var i = 2; i < _leaf.Length; i++) triangles.AddRange([first, first + i - 1, first + i]);
    }

    private void Touch(int i)
    {
        var (at, normal, color) = (_places[i], _normals[i], _colors[i]);
        if (_uv[i].Y > 0) return;
        if (_uv[i].X == Crowned)
        {
            // Light falls on the top of each clump of leaves from the left, and its foot lies in cool shade.
            var light = Vector3.Dot(normal, _sun);
            _colors[i] = color.Mix(Glint(color), 0.42f * Smooth(0.4f, 0.95f, light)).Mix(_shady, 0.7f * Smooth(0.5f, -0.25f, light));
            return;
        }
        var isLeaf = _uv[i].X == Leafy;
        var way = lean(at);
        var stood = new Vector2(at.X - way.X * (at.Y - floor), at.Z - way.Z * (at.Y - floor));
        var (u, v) = (at.Z + at.X * 0.3f, at.Y + stood.X * 0.7f);
        var (broad, fine) = (Maths.Perlin(u * 0.62f + 9, v * 0.5f), Maths.Perlin(u * 1.7f, v * 1.2f + 40));
        var painted = color.Dark(0.12f * Smooth(0.52f, 0.6f, broad)).Light(0.12f * Smooth(0.47f, 0.4f, broad));
        // Strokes catch the light differently, most of all leaves.
        var rough = isLeaf ? 0.6f : 0.2f;
        _normals[i] = Vector3.Normalize(normal + rough * new Vector3(Maths.Perlin(u * 1.3f, v * 1.3f) - 0.5f, Maths.Perlin(u * 1.3f + 70, v * 1.3f) - 0.5f, fine - 0.5f));
        // Before it leaned, a wall looked straight to the side.
        var up = Vector3.Normalize(normal with { Y = normal.Y + Vector3.Dot(way, normal) }).Y;
        if (!isLeaf) painted = painted.Mix(cover, 0.6f * Smooth(0.6f, 0.8f, up + (broad - 0.54f) * 1.4f));
        var high = at.Y - heightAt(stood);
        if (!isLeaf) painted = painted.Mix(soil, 0.5f * Smooth(0.8f, 0, high + (fine - 0.5f) * 1.2f));
        _colors[i] = painted.WithAlpha(color.A);
    }
}
