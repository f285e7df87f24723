using Engine;

namespace Art;

/// <summary>Draws the mouse pointer: a golden arrow with a dark rim, which is seen on light and dark backgrounds.</summary>
internal static class PointerArt
{
    /// <summary>The corners of the arrow, as shares of the picture from its upper left corner.</summary>
    private static readonly Vector2[] _outline = [new(0.07f, 0.05f), new(0.07f, 0.80f), new(0.25f, 0.64f), new(0.38f, 0.93f), new(0.53f, 0.86f), new(0.40f, 0.59f), new(0.63f, 0.57f)];

    /// <param name="pixels">The width and the height of the picture.</param>
    public static Texture Get(int pixels)
    {
        const float rim = 1 / 14f;
        var colors = new Color[pixels * pixels];
        for (var y = 0; y < pixels; y++)
            for (var x = 0; x < pixels; x++)
            {
                var at = new Vector2(x + 0.5f, y + 0.5f) / pixels;
                var inside = -Distance(at);
                var face = Palette.Gold.Light(0.55f * (1 - at.Y)).Dark(at.X > 0.3f * at.Y + 0.16f ? 0.2f : 0);
                colors[(pixels - 1 - y) * pixels + x] = Palette.Ink.Mix(face, Cover(inside - rim / 2)).WithAlpha(Cover(inside + rim / 2));
            }
        Texture texture = new(pixels, pixels) { Name = "Pointer" };
        texture.Write(colors);
        return texture;

        float Cover(float depth) => Math.Clamp(depth * pixels + 0.5f, 0, 1);
    }

    /// <summary>Returns the distance of a point to the outline, negative inside.</summary>
    private static float Distance(Vector2 at)
    {
        var (nearest, isInside) = (float.MaxValue, false);
        for (var i = 0; i < _outline.Length; i++)
        {
            var (from, to) = (_outline[i], _outline[(i + 1) % _outline.Length]);
            var way = to - from;
            nearest = MathF.Min(nearest, (at - from - way * Math.Clamp(Vector2.Dot(at - from, way) / way.LengthSquared(), 0, 1)).Length());
            if (from.Y > at.Y != to.Y > at.Y && at.X < from.X + way.X * (at.Y - from.Y) / way.Y) isInside = !isInside;
        }
        return isInside ? -nearest : nearest;
    }
}
