namespace Engine;

/// <summary>The position and axes of a camera; quads that face it are built along these. Ground is the direction from the near to the far side of quads that lie on the ground.</summary>
internal readonly record struct Eye(Vector3 At, Vector3 Right, Vector3 Up, Vector3 Forward, bool Orthographic, Vector3 Ground)
{
    /// <summary>The direction from the camera to a point.</summary>
    public Vector3 To(Vector3 point) => Orthographic ? Forward : point - At;
}

/// <summary>Takes quads that stand in the world. Their texture coordinates run over the whole picture or, without one, from -1 to 1.</summary>
internal interface IQuads
{
    void Add(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector2 ua, Vector2 ub, Vector2 uc, Vector2 ud, Color ab, Color cd);
}

/// <summary>A renderer whose shape is made again for each frame. The painter draws neighbours that look alike together.</summary>
public abstract class QuadRenderer : Renderer
{
    /// <summary>A mesh that stands for the quads, so that cameras see that there is something to draw; <see cref="Fill"/> makes the real shape.</summary>
    internal static readonly Mesh Something = new() { Name = "Quads", Vertices = new Vector3[3], Triangles = [0, 1, 2] };

    internal abstract void Fill(IQuads to, in Eye eye, bool textured);

    /// <summary>Adds a strip that turns its flat side to the camera. Without a picture it is bright in the middle and soft at its sides.</summary>
    private protected static void Strip(IQuads to, in Eye eye, bool textured, ReadOnlySpan<Vector3> path, ReadOnlySpan<float> at, float width, Gradient? color, Color tint, float taper = 0)
    {
        if (path.Length < 2) return;
        var (sideBefore, colorBefore) = (Side(eye, path[0], path[1] - path[0]), Colour(at[0]));
        for (var i = 1; i < path.Length; i++)
        {
            if (path[i] == path[i - 1]) continue;
            var ahead = path[Math.Min(i + 1, path.Length - 1)] - path[i - 1];
            var (side, shade) = (Side(eye, path[i], ahead), Colour(at[i]));
            var (a, b) = (sideBefore * (width * (1 - taper * at[i - 1]) / 2), side * (width * (1 - taper * at[i]) / 2));
            var (low, from, end) = (textured ? 0 : -1, textured ? at[i - 1] : 0, textured ? at[i] : 0);
            to.Add(path[i - 1] - a, path[i - 1] + a, path[i] + b, path[i] - b, new(low, from), new(1, from), new(1, end), new(low, end), colorBefore, shade);
            (sideBefore, colorBefore) = (side, shade);
        }

        Color Colour(float t) => color is null ? tint : color.At(t) * tint;
    }

    private static Vector3 Side(in Eye eye, Vector3 at, Vector3 ahead) => Vector3.Cross(ahead, eye.To(at)) is var s && s.LengthSquared() > 1e-12f ? Vector3.Normalize(s) : eye.Right;
}
