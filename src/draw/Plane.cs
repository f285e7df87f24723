using Shader = Raylib_cs.Shader;

namespace Draw;

/// <summary>Maps one plane to another as a camera does: the ground to the picture, or a picture to that of another view. Columns of a 3 x 3 matrix.</summary>
internal readonly record struct Plane(Vector3 X, Vector3 Y, Vector3 One)
{
    /// <summary>Maps points of the ground (x, z) to the cube that the screen shows.</summary>
    public static Plane Ground(in Matrix4x4 v) => new(new(v.M11, v.M12, v.M14), new(v.M31, v.M32, v.M34), new(v.M41, v.M42, v.M44));

    /// <summary>Maps places on a picture, from 0 to 1, to the cube.</summary>
    public static readonly Plane FromPicture = new(new(2, 0, 0), new(0, 2, 0), new(-1, -1, 1));
    private static readonly Plane _fromCube = new(new(0.5f, 0, 0), new(0, 0.5f, 0), new(0.5f, 0.5f, 1));

    /// <summary>Turns a map from cube to cube into one from picture to picture.</summary>
    public static Plane ToPicture(in Plane map) => _fromCube * map * FromPicture;
    public static Plane Scale(float by) => new(new(by, 0, 0), new(0, by, 0), new((1 - by) / 2, (1 - by) / 2, 1));

    /// <summary>Maps the ground to the picture of its shadows. The area holds its middle and half its size.</summary>
    public static Plane ToArea(Vector3 area) => new(new(0.5f / area.Z, 0, 0), new(0, 0.5f / area.Z, 0), new(0.5f - area.X * 0.5f / area.Z, 0.5f - area.Y * 0.5f / area.Z, 1));

    public Plane Inverse
    {
        get
        {
            Vector3 a = Vector3.Cross(Y, One), b = Vector3.Cross(One, X), c = Vector3.Cross(X, Y);
            var size = Vector3.Dot(X, a);
            if (MathF.Abs(size) < 1e-12f) size = 1e-12f;
            return new(new Vector3(a.X, b.X, c.X) / size, new Vector3(a.Y, b.Y, c.Y) / size, new Vector3(a.Z, b.Z, c.Z) / size);
        }
    }

    private Vector3 Of(Vector3 p) => X * p.X + Y * p.Y + One * p.Z;
    public static Plane operator *(in Plane after, in Plane first) => new(after.Of(first.X), after.Of(first.Y), after.Of(first.One));

    /// <summary>Maps a point; none when it lies behind the camera.</summary>
    public Vector2? Map(float x, float y) => Of(new(x, y, 1)) is { Z: > 1e-6f } p ? new(p.X / p.Z, p.Y / p.Z) : null;

    /// <summary>Sets the map's columns in a shader, each under its own name.</summary>
    public static void Set(Shader s, string[] names, in Plane map)
    {
        Shaders.Set(s, names[0], map.X); Shaders.Set(s, names[1], map.Y); Shaders.Set(s, names[2], map.One);
    }
}
