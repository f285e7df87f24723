using Engine;

namespace KalnClient;

public static class RectExtensions
{
    /// <summary>Where a rectangle of a canvas appears on the screen, in pixels from the lower left corner.</summary>
    public static Rect OnScreen(this RectTransform it)
    {
        var canvas = it.SceneObject.GetInParents<Canvas>(true)!.Root;
        var corners = new Vector3[4];
        it.WorldCorners(corners);
        return Rect.MinMax(Pixel(corners[0]), Pixel(corners[2]));

        Vector2 Pixel(Vector3 corner) => canvas.Transform.ToLocal(corner) is var at ? new Vector2(at.X, at.Y) * canvas.ScaleFactor + Display.Size / 2 : default;
    }

    /// <summary>The rectangle, enlarged on every side.</summary>
    public static Rect Expand(this Rect rect, float expand) => new(rect.X - expand, rect.Y - expand, rect.Width + 2 * expand, rect.Height + 2 * expand);
}

public static class Vector2Extensions
{
    public static Vector2 SetY(this Vector2 vector, float y) => vector with { Y = y };
    public static Vector2 AddY(this Vector2 vector, float yToAdd) => vector with { Y = vector.Y + yToAdd };
}

public static class Vector3ArrayExtensions
{
    /// <summary>Whether two upright rectangles share an area. Of their corners, the first is the lower left and the third the upper right.</summary>
    public static bool OverlapsNoValidation(this Vector3[] self, Vector3[] other) =>
        self[2].X > other[0].X && self[0].X < other[2].X && self[2].Y > other[0].Y && self[0].Y < other[2].Y;
}
