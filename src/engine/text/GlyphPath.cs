namespace Engine;

/// <summary>A glyph's outline as straight pieces, and the picture of it.</summary>
internal sealed class GlyphPath
{
    private readonly List<(Vector2 From, Vector2 To)> _lines = [];
    private Vector2 _start, _at;

    /// <summary>How many pixels a font unit takes.</summary>
    public float Scale = 1;
    public bool Empty => _lines.Count == 0;

    public void Clear() => _lines.Clear();
    public void Move(Vector2 p) => _start = _at = p * Scale;
    public void Line(Vector2 p) => Add(p * Scale);
    public void Close() { if (_at != _start) Add(_start); }

    public void Curve(Vector2 control, Vector2 end)
    {
        var (a, b, c) = (_at, control * Scale, end * Scale);
        var steps = Steps((a - 2 * b + c).Length() / 4);
        for (var i = 1; i <= steps; i++)
        {
            var t = i / (float)steps;
            Add((1 - t) * (1 - t) * a + 2 * t * (1 - t) * b + t * t * c);
        }
    }

    public void Curve(Vector2 first, Vector2 second, Vector2 end)
    {
        var (a, b, c, d) = (_at, first * Scale, second * Scale, end * Scale);
        var steps = Steps(Math.Max((a - 2 * b + c).Length(), (b - 2 * c + d).Length()) * 0.75f);
        for (var i = 1; i <= steps; i++)
        {
            var (t, u) = (i / (float)steps, 1 - i / (float)steps);
            Add(u * u * u * a + 3 * u * u * t * b + 3 * u * t * t * c + t * t * t * d);
        }
    }

    private static int Steps(float bend) => Math.Clamp((int)MathF.Ceiling(MathF.Sqrt(bend * 8)), 1, 24);

    private void Add(Vector2 p)
    {
        if (p != _at) _lines.Add((_at, p));
        _at = p;
    }

    /// <summary>Paints how much of each pixel the outline covers, after growing it by some pixels. Left and Top of the result place its upper left corner.</summary>
    public GlyphPicture Paint(float grow)
    {
        if (Empty) return default;
        var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var (from, to) in _lines) (min, max) = (Vector2.Min(min, Vector2.Min(from, to)), Vector2.Max(max, Vector2.Max(from, to)));
        var margin = 1 + (int)MathF.Ceiling(grow);
        var (left, top) = ((int)MathF.Floor(min.X) - margin, (int)MathF.Ceiling(max.Y) + margin);
        var (width, height) = ((int)MathF.Ceiling(max.X) + margin - left, top - (int)MathF.Floor(min.Y) + margin);
        if (width > 2000 || height > 2000) return default;     // no sound glyph is that large

        var row = width + 2;
        var cover = new float[row * height + 2];
        foreach (var (from, to) in _lines) Cover(cover, row, height, new(from.X - left, top - from.Y), new(to.X - left, top - to.Y));
        var pixels = new byte[width * height];
        for (var y = 0; y < height; y++)
            for (var (x, sum) = (0, 0f); x < width; x++)
                pixels[y * width + x] = (byte)(Math.Min(Math.Abs(sum += cover[y * row + x]), 1) * 255 + 0.5f);
        return new(width, height, left, top, grow > 0 ? Grow(pixels, width, height, grow) : pixels);
    }

    /// <summary>Adds the signed area to the right of a line. The running sum of a row then tells how much of each pixel is covered.</summary>
    private static void Cover(float[] cover, int row, int height, Vector2 a, Vector2 b)
    {
        if (a.Y == b.Y) return;
        var direction = a.Y < b.Y ? 1f : -1f;
        if (direction < 0) (a, b) = (b, a);
        var slope = (b.X - a.X) / (b.Y - a.Y);
        var x = a.X;
        for (var y = (int)a.Y; y < Math.Min(height, (int)MathF.Ceiling(b.Y)); y++)
        {
            var part = Math.Min(y + 1, b.Y) - Math.Max(y, a.Y);
            var (next, area) = (x + slope * part, part * direction);
            var (low, high) = x < next ? (x, next) : (next, x);
            var (first, end) = ((int)low, (int)MathF.Ceiling(high));
            var at = y * row + first;
            if (end <= first + 1)
            {
                var middle = (low + high) / 2 - first;
                cover[at] += area * (1 - middle);
                cover[at + 1] += area * middle;
            }
            else
            {
                // A line changes the cover of each pixel that it crosses; stored is only the difference from the pixel before.
                var before = 0f;
                for (var i = first; i < end; i++)
                {
                    var (from, to) = (Math.Max(low, i), Math.Min(high, i + 1));
                    var covered = ((to - low) + (from - low)) / 2 / (high - low) * (to - from) + (i + 1 - to);
                    cover[at++] += area * (covered - before);
                    before = covered;
                }
                cover[at] += area * (1 - before);
            }
            x = next;
        }
    }

    private static byte[] Grow(byte[] pixels, int width, int height, float by)
    {
        var reach = (int)MathF.Ceiling(by);
        var result = new byte[pixels.Length];
        for (var dy = -reach; dy <= reach; dy++)
            for (var dx = -reach; dx <= reach; dx++)
            {
                var weight = (int)(Math.Clamp(by + 0.5f - MathF.Sqrt(dx * dx + dy * dy), 0, 1) * 256);
                if (dx == 0 && dy == 0) weight = 256;
                if (weight == 0) continue;
                for (int y = Math.Max(0, -dy), lastY = Math.Min(height, height - dy); y < lastY; y++)
                    for (int x = Math.Max(0, -dx), lastX = Math.Min(width, width - dx); x < lastX; x++)
                    {
                        var value = pixels[y * width + x] * weight >> 8;
                        ref var target = ref result[(y + dy) * width + x + dx];
                        if (value > target) target = (byte)value;
                    }
            }
        return result;
    }
}

/// <summary>Top counts upwards from the baseline; one byte a pixel, rows from the top.</summary>
internal readonly record struct GlyphPicture(int Width, int Height, int Left, int Top, byte[]? Pixels);
