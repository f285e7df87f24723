/*
 * Collects corners and triangles from any number of Grid and Quad calls and copies them into one
 * mesh in Bake. Both go through Add, which keeps places, colours and normals in step, so that one
 * index in the triangles fits all three.
 */
using Engine;

namespace Art;

/// <summary>A mesh of surfaces that all take the light of flat ground.</summary>
internal sealed class Flats
{
    private readonly List<Vector3> _places = [], _normals = [];
    private readonly List<Color> _colors = [];
    private readonly List<int> _triangles = [];

    internal void Grid(int across, int along, Func<int, int, (Vector3 At, Color Color, Vector3 Normal)> corner)
    {
        var first = _places.Count;
        for (var i = 0; i <= across; i++)
            for (var j = 0; j <= along; j++)
            {
                var (at, color, normal) = corner(i, j);
                Add(at, color, normal);
                if (i == across || j == along) continue;
                // Corners lie in rows of along + 1. With along = 3, i = 1 and j = 2, k is first +
                // 6, and the cell uses corners 6, 7, 11 and 10 after first, some of which are
                // added only later.
                var k = first + i * (along + 1) + j;
                _triangles.AddRange([k, k + 1, k + along + 2, k, k + along + 2, k + along + 1]);
            }
    }

    /// <summary>Adds a piece of a strip, whose colour may change from its first two corners to the last two.</summary>
    internal void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color near, Color? far = null)
    {
        var first = _places.Count;
        Add(a, near, Vector3.UnitY);
        Add(b, near, Vector3.UnitY);
        Add(c, far ?? near, Vector3.UnitY);
        Add(d, far ?? near, Vector3.UnitY);
        // The four corners must follow the outline, as both triangles share the line from a to c.
        _triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
    }

    private void Add(Vector3 at, Color color, Vector3 normal)
    {
        _places.Add(at);
        _colors.Add(color);
        _normals.Add(normal);
    }

    internal Mesh Bake(string name, float gloss = 0)
    {
        // Each corner gets this same upward direction in its Uv, whatever its own normal is.
        var up = Solid.Fold(Vector3.UnitY);
        return new() { Name = name, Vertices = [.. _places], Normals = [.. _normals], Colors = [.. _colors], Uv = [.. _places.Select(_ => new Vector4(gloss, 0, up.X, up.Y))], Triangles = [.. _triangles] };
    }
}
