using System.Collections.Concurrent;

namespace Engine.Views;

/// <summary>The look of a panel or button: two colours from top to bottom, an edge, light along its top and a shadow below. Dark is the colour of shadows.</summary>
internal sealed record ShapeLook(string Shape, Color Top, Color Low, Color Edge, float Border, float Corner, float Sheen, float Shadow, float Lip, Color Dark);

/// <summary>Draws shapes into shared textures, as small as their corners allow: images stretch the middle.</summary>
internal sealed class ShapeSheet
{
    private const int Side = 512, MiddleWidth = 4, MiddleHeight = 24, MiddleOfBar = 4, Gap = 2;

    /// <summary>From this corner size on a shape is as high as its corners, for knobs and badges.</summary>
    private const float Knob = 16;

    /// <summary>Up to this corner size a round shape is a bar. Bars are low: a high middle would be squeezed, for which the card takes a blurred copy, and their ends would get knots.</summary>
    private const float Bar = 6;

    // The shadow lies lower and is wider than the shape that casts it.
    private const float ShadowDrop = 8, ShadowReach = 4, ShadowSoft = 14;

    /// <summary>The pixels of each look, shared by all worlds: there are few looks.</summary>
    private static readonly ConcurrentDictionary<ShapeLook, byte[]> _drawn = [];

    private readonly Dictionary<ShapeLook, Sprite> _known = [];
    private Texture? _page;
    private int _x, _y, _rowHeight;

    public Sprite Get(ShapeLook look) => _known.TryGetValue(look, out var sprite) ? sprite : _known[look] = Draw(look);

    private Sprite Draw(ShapeLook look)
    {
        bool whole = look.Shape == "hexagon";
        int outside = look.Shadow > 0 ? (int)(ShadowDrop + ShadowReach + ShadowSoft) : (int)MathF.Ceiling(look.Lip) + 1;
        int corner = whole ? 0 : (int)MathF.Ceiling(MathF.Max(look.Corner, look.Border)) + 2;
        int cut = outside + corner;
        var (width, height) = whole ? (128 + outside * 2, 128 + outside * 2) : (cut * 2 + MiddleWidth, cut * 2 + (IsKnob(look) ? 0 : look is { Shape: "round", Corner: <= Bar } ? MiddleOfBar : MiddleHeight));
        var (left, bottom) = Take(width, height);
        var pixels = _page!.Own();
        var drawn = _drawn.GetOrAdd(look, _ => Paint(look, width, height, outside, corner));
        for (int row = 0; row < height; row++) drawn.AsSpan(row * width * 4, width * 4).CopyTo(pixels.AsSpan(((bottom + row) * Side + left) * 4));
        return new Sprite(_page, new Rect(left, bottom, width, height), whole ? default : new Vector4(cut)) { Overhang = outside };
    }

    private static byte[] Paint(ShapeLook look, int width, int height, int outside, int corner)
    {
        var pixels = new byte[width * height * 4];
        var half = new Vector2(width, height) / 2 - new Vector2(outside);
        for (int row = 0; row < height; row++)
            // The right half mirrors the left one.
            for (int column = 0; column < (width + 1) / 2; column++)
            {
                var c = At(look, new Vector2(column + 0.5f, row + 0.5f) - new Vector2(width, height) / 2, half, corner);
                int p = (row * width + column) * 4;
                (pixels[p], pixels[p + 1], pixels[p + 2], pixels[p + 3]) = (Byte(c.R), Byte(c.G), Byte(c.B), Byte(c.A));
                pixels.AsSpan(p, 4).CopyTo(pixels.AsSpan((row * width + width - 1 - column) * 4));
            }
        return pixels;
    }

    private static Color At(ShapeLook look, Vector2 at, Vector2 half, float corner)
    {
        // The colour is kept where the shape is transparent, so that soft edges do not darken.
        var result = look.Dark.WithAlpha(0);
        if (look.Shadow > 0)
        {
            float far = Distance(look, at + new Vector2(0, ShadowDrop), half + new Vector2(ShadowReach));
            float shade = Math.Clamp(0.5f - far / (2 * ShadowSoft), 0, 1);
            result = result.WithAlpha(look.Shadow * shade * shade * (3 - 2 * shade) * MathF.Max(look.Top.A, look.Low.A));
        }
        if (look.Lip > 0)
            result = Over(Color.Lerp(look.Low, look.Dark, 0.5f), Cover(Distance(look, at + new Vector2(0, look.Lip), half)), result);
        float d = Distance(look, at, half);
        var face = Color.Lerp(look.Low, look.Top, Height(at.Y + half.Y, half.Y * 2, IsKnob(look) ? 0 : corner));
        // The upper edge catches light.
        if (look.Sheen > 0)
            face = Color.Lerp(face, Color.White.WithAlpha(face.A), look.Sheen * Math.Clamp(1 - (half.Y - look.Border - at.Y) / (corner + 4), 0, 1));
        if (look.Border > 0)
        {
            float edge = Cover(-(d + look.Border));
            face = new Color(
                face.R + (look.Edge.R - face.R) * edge * look.Edge.A, face.G + (look.Edge.G - face.G) * edge * look.Edge.A,
                face.B + (look.Edge.B - face.B) * edge * look.Edge.A, face.A + (1 - face.A) * edge * look.Edge.A);
            if (look.Top.A == 0 && look.Low.A == 0)
                face = look.Edge.WithAlpha(face.A);
        }
        return Over(face, Cover(d), result);
    }

    /// <summary>The colour's position at a height. Corners keep their size while the middle is stretched, so they get a fixed part of the colours.</summary>
    private static float Height(float y, float height, float corner) =>
        corner <= 0 ? y / height
        : y < corner ? 0.2f * y / corner
        : y > height - corner ? 1 - 0.2f * (height - y) / corner
        : 0.2f + 0.6f * (y - corner) / (height - 2 * corner);

    /// <summary>The distance from a point to the outline; negative inside.</summary>
    private static float Distance(ShapeLook look, Vector2 at, Vector2 half)
    {
        at = Vector2.Abs(at);
        if (look.Shape == "hexagon")
            // A hexagon with a flat top, like the tiles of a board.
            return MathF.Max(at.Y, at.Y * 0.5f + at.X * 0.8660254f) - half.X * 0.8660254f;
        var beyond = at - half;
        if (look.Shape == "cut")
            return MathF.Max(MathF.Max(beyond.X, beyond.Y), (beyond.X + beyond.Y + look.Corner) * 0.70710678f);
        beyond += new Vector2(look.Corner);
        return Vector2.Max(beyond, default).Length() + MathF.Min(MathF.Max(beyond.X, beyond.Y), 0) - look.Corner;
    }

    private static bool IsKnob(ShapeLook look) => look.Shape == "round" && look.Corner >= Knob;
    private static float Cover(float distance) => Math.Clamp(0.5f - distance, 0, 1);

    private static Color Over(Color top, float cover, Color below)
    {
        float a = top.A * cover, rest = below.A * (1 - a), all = a + rest;
        return all <= 0 ? top.WithAlpha(0)
            : new Color((top.R * a + below.R * rest) / all, (top.G * a + below.G * rest) / all, (top.B * a + below.B * rest) / all, all);
    }

    private static byte Byte(float value) => (byte)(Math.Clamp(value, 0, 1) * 255 + 0.5f);

    private (int, int) Take(int width, int height)
    {
        if (_page is not null && _x + width > Side)
            (_x, _y, _rowHeight) = (0, _y + _rowHeight + Gap, 0);
        if (_page is null || _y + height > Side)
            (_page, _x, _y, _rowHeight) = (new Texture(Side, Side) { Name = "Shapes" }, 0, 0, 0);
        var at = (_x, _y);
        _x += width + Gap;
        _rowHeight = Math.Max(_rowHeight, height);
        return at;
    }
}
