namespace Engine;

/// <summary>A texture full of white glyphs. It holds only brightness and alpha of a pixel, here and on the graphics card.</summary>
internal sealed class GlyphPage() : Texture(Side, Side)
{
    public const int Side = 1024;
    public int X, Y, RowHeight;

    private protected override int PixelBytes => 2;

    private protected override byte[] Bytes()
    {
        var all = new byte[Side * Side * 4];
        if (Pixels is { } pixels)
            for (var i = 0; i < all.Length; i += 4) (all[i], all[i + 1], all[i + 2], all[i + 3]) = (pixels[i / 2], pixels[i / 2], pixels[i / 2], pixels[i / 2 + 1]);
        return all;
    }
}

/// <summary>Where a glyph's picture lies on its page, in pixels from the lower left corner, and where it stands relative to the pen, upwards from the baseline.</summary>
internal readonly record struct GlyphCell(GlyphPage? Page, int X, int Y, int Width, int Height, int Left, int Top);

/// <summary>The glyphs of all fonts and sizes that were ever shown. Few sizes serve all others, so it stays small.</summary>
internal sealed class GlyphSheet
{
    private readonly Dictionary<(Font, int Glyph, int Pixels, int Grow), GlyphCell> _cells = [];
    private readonly List<GlyphPage> _pages = [];

    public static GlyphSheet Current => PerWorld<GlyphSheet>.Current;

    /// <summary>The type size in pixels for which glyphs of a size are painted. Small letters are painted at twice their size, which keeps them even when they stand between pixels.</summary>
    public static int Pixels(float size)
    {
        if (size < 32) size *= 2;
        var pixels = 8;
        while (pixels < size && pixels < 400) pixels += Math.Max(1, pixels / 12);
        return pixels;
    }

    public GlyphCell Get(Font font, int glyph, int pixels, float grow)
    {
        var key = (font, glyph, pixels, (int)(grow * 4 + 0.5f));
        if (_cells.TryGetValue(key, out var cell)) return cell;
        var picture = font.Paint(glyph, pixels, key.Item4 / 4f);
        return _cells[key] = picture.Pixels == null ? default : Store(picture);
    }

    private GlyphCell Store(GlyphPicture p)
    {
        if (p.Width >= GlyphPage.Side || p.Height >= GlyphPage.Side) return default;
        var page = _pages.Count > 0 ? _pages[^1] : null;
        if (page != null && page.X + p.Width > GlyphPage.Side) (page.X, page.Y, page.RowHeight) = (0, page.Y + page.RowHeight, 0);
        if (page == null || page.Y + p.Height > GlyphPage.Side) _pages.Add(page = new GlyphPage { Name = "Glyphs" });
        var to = page.Own();
        for (var y = 0; y < p.Height; y++)
        {
            var at = ((page.Y + p.Height - 1 - y) * GlyphPage.Side + page.X) * 2;
            foreach (var cover in p.Pixels.AsSpan(y * p.Width, p.Width))
            {
                (to[at], to[at + 1]) = (255, cover);
                at += 2;
            }
        }
        var cell = new GlyphCell(page, page.X, page.Y, p.Width, p.Height, p.Left, p.Top);
        page.X += p.Width;
        page.RowHeight = Math.Max(page.RowHeight, p.Height);
        return cell;
    }
}
