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

    /// <summary>The same for the round heads of trees, which stay smooth and clean.</summary>
    internal const float Crowned = 0.005f;

    /// <summary>The longest edge that stays whole, and the number of corners after which nothing more is divided.</summary>
    private const float Longest = 0.62f;
    private const int Most = 60_000;

    private static readonly Color _sunny = Color.Rgb(0xF6EE8E), _shady = Color.Rgb(0x1F4A4A);

    private static readonly Vector3 _sun = Vector3.Normalize(new(-0.45f, 0.8f, -0.4f));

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

    private void Touch(int i)
    {
        var (at, normal, color) = (_places[i], _normals[i], _colors[i]);
        if (_uv[i].Y > 0) return;
        if (_uv[i].X == Crowned)
        {
            // The sun warms the top of each clump of leaves from the left, and its foot lies in cool shade.
            var light = Vector3.Dot(normal, _sun);
            _colors[i] = color.Mix(_sunny, 0.42f * Smooth(0.4f, 0.95f, light)).Mix(_shady, 0.62f * Smooth(0.5f, -0.25f, light)).WithAlpha(color.A);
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
