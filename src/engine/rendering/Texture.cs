namespace Engine;

/// <summary>A picture. Rows run from the bottom up, as y grows upwards everywhere, and texture coordinates are (0, 0) in the lower left corner.</summary>
public class Texture(int width, int height) : Asset
{
    private byte[]? _pixels;

    public int Width => width;
    public int Height => height;

    /// <summary>Red, green, blue and alpha of each pixel; glyphs have brightness and alpha only. None before something was written. The painter sends it to the graphics card whenever <see cref="Version"/> has
    /// changed.</summary>
    internal byte[]? Pixels => _pixels;
    internal int Version;

    /// <summary>Whether the texture is drawn in sharp pixels instead of smoothly.</summary>
    internal bool Sharp { get; set; }

    /// <summary>Whether the texture is only shown and never read again: once the graphics card has it, the copy here is dropped.</summary>
    public bool OnlyShown { get; set; }

    /// <summary>Called when the graphics card has all of the texture.</summary>
    internal void Sent()
    {
        if (OnlyShown) _pixels = null;
    }

    /// <summary>The painter's copy in the memory of the graphics card.</summary>
    internal IDisposable? OnCard;

    public Color[] Read()
    {
        var colors = new Color[width * height];
        var bytes = Bytes();
        for (int i = 0, p = 0; i < colors.Length; i++, p += 4)
            colors[i] = new Color(bytes[p] / 255f, bytes[p + 1] / 255f, bytes[p + 2] / 255f, bytes[p + 3] / 255f);
        return colors;
    }

    public void Write(Color[] pixels)
    {
        if (pixels.Length != width * height)
            throw new ArgumentException($"{pixels.Length} pixels do not fill a picture of {width} x {height}.");
        var to = Own();
        for (int i = 0, p = 0; i < pixels.Length; i++)
        {
            var c = pixels[i];
            to[p++] = Byte(c.R);
            to[p++] = Byte(c.G);
            to[p++] = Byte(c.B);
            to[p++] = Byte(c.A);
        }
    }

    /// <summary>The red, green, blue and alpha of each pixel. The array is valid until the texture changes.</summary>
    public byte[] ReadBytes() => Bytes();

    /// <inheritdoc cref="ReadBytes"/>
    public void Write(ReadOnlySpan<byte> pixels)
    {
        if (pixels.Length != width * height * PixelBytes)
            throw new ArgumentException($"{pixels.Length} bytes do not fill a picture of {width} x {height}.");
        pixels.CopyTo(Own());
    }

    /// <summary>Makes the texture fully transparent.</summary>
    public void Clear()
    {
        if (_pixels is not null) Array.Clear(_pixels);
        Own();
    }

    internal void Fill(Color color)
    {
        var to = Own();
        ReadOnlySpan<byte> one = [Byte(color.R), Byte(color.G), Byte(color.B), Byte(color.A)];
        for (int p = 0; p < to.Length; p += 4)
            one.CopyTo(to.AsSpan(p));
    }

    /// <summary>The bytes for writing. The texture is then sent to the graphics card again.</summary>
    internal byte[] Own()
    {
        Version++;
        return _pixels ??= new byte[width * height * PixelBytes];
    }

    /// <summary>Makes a small copy without details, to be shown large in the background.</summary>
    /// <param name="shrink">How many pixels on each side become one.</param>
    public Texture Blur(int shrink)
    {
        const int passes = 3;
        var (wide, high) = (Math.Max(1, Width / shrink), Math.Max(1, Height / shrink));
        var (from, sums) = (Bytes(), new int[wide * high * 4]);
        // A few pixels of each square are enough for its mean.
        var step = Math.Max(1, shrink / 3);
        for (var y = 0; y < high; y++)
            for (var x = 0; x < wide; x++)
            {
                var (to, count) = ((y * wide + x) * 4, 0);
                for (var v = 0; v < shrink && y * shrink + v < Height; v += step)
                    for (var u = 0; u < shrink && x * shrink + u < Width; u += step, count++)
                        for (var k = 0; k < 4; k++) sums[to + k] += from[((y * shrink + v) * Width + x * shrink + u) * 4 + k];
                for (var k = 0; k < 4; k++) sums[to + k] /= count;
            }
        var other = new int[sums.Length];
        for (var i = 0; i < passes; i++)
        {
            Mix(sums, other, wide, high, 1, wide);
            Mix(other, sums, high, wide, wide, 1);
        }
        Texture small = new(wide, high);
        var pixels = small.Own();
        for (var i = 0; i < pixels.Length; i++) pixels[i] = (byte)sums[i];
        return small;

        // Blends each pixel with its two neighbours along a line.
        static void Mix(int[] from, int[] to, int length, int lines, int next, int nextLine)
        {
            for (var line = 0; line < lines; line++)
                for (var i = 0; i < length; i++)
                    for (var k = 0; k < 4; k++)
                        to[(line * nextLine + i * next) * 4 + k] = (from[(line * nextLine + Math.Max(0, i - 1) * next) * 4 + k] + from[(line * nextLine + i * next) * 4 + k] * 2
                            + from[(line * nextLine + Math.Min(length - 1, i + 1) * next) * 4 + k]) / 4;
        }
    }

    private protected virtual int PixelBytes => 4;

    /// <summary>Sends the texture to the graphics card now. Otherwise the frame that first draws it does, which takes long with a large picture.</summary>
    public void Send() => Host.Current.Send(this);

    /// <summary>Reads a picture file from outside the game. None for a file that is no picture, and without a window.</summary>
    public static Texture? Decode(byte[] file) => Host.Current.Decode(file);

    /// <summary>Writes the texture as PNG, or as JPEG without transparency.</summary>
    public byte[] Encode(bool jpeg = false)
    {
        var bytes = Bytes();
        return jpeg ? JpegFile.Write(bytes, width, height) : PngFile.Write(bytes, width, height);
    }

    /// <summary>Red, green, blue and alpha of each pixel.</summary>
    private protected virtual byte[] Bytes() => _pixels ?? new byte[width * height * 4];

    internal override void Copied() => OnCard = null;

    internal override void Freed()
    {
        OnCard?.Dispose();
        (OnCard, _pixels) = (null, null);
    }

    private static byte Byte(float value) => (byte)(Math.Clamp(value, 0, 1) * 255 + 0.5f);
}

/// <summary>A texture that cameras draw into.</summary>
public sealed class RenderTexture(int width, int height, bool depth = false) : Texture(width, height)
{
    internal bool Depth => depth;

    /// <summary>Takes memory on the graphics card now instead of when something is first drawn.</summary>
    public void Create() => Wanted = true;

    /// <summary>Frees the texture's memory on the graphics card; what was drawn is lost.</summary>
    public void Release()
    {
        Wanted = false;
        OnCard?.Dispose();
        OnCard = null;
    }

    internal bool Wanted { get; private set; }

    private protected override byte[] Bytes()
    {
        Host.Current.Read(this, Own());
        return base.Bytes();
    }
}
