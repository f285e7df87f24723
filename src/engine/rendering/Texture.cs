namespace Engine;

/// <summary>A picture. Rows run from the bottom up, as y grows upwards everywhere, and texture coordinates are (0, 0) in the lower left corner.</summary>
public class Texture(int width, int height) : Asset
{
    byte[]? pixels;

    public int Width => width;
    public int Height => height;

    /// <summary>Red, green, blue and alpha of each pixel; glyphs have brightness and alpha only. None before something was written. The painter sends it to the graphics card whenever <see cref="Version"/> has changed.</summary>
    internal byte[]? Pixels => pixels;
    internal int Version;

    /// <summary>Smooth unless it is shown in whole pixels.</summary>
    internal bool Sharp { get; set; }

    /// <summary>Nobody reads it again: once the graphics card has it, the copy here goes.</summary>
    public bool OnlyShown { get; set; }

    /// <summary>The graphics card has all of it.</summary>
    internal void Sent()
    {
        if (OnlyShown) pixels = null;
    }

    /// <summary>What the painter keeps for it.</summary>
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

    internal void Fill(Color color)
    {
        var to = Own();
        ReadOnlySpan<byte> one = [Byte(color.R), Byte(color.G), Byte(color.B), Byte(color.A)];
        for (int p = 0; p < to.Length; p += 4)
            one.CopyTo(to.AsSpan(p));
    }

    /// <summary>The bytes to write to, which are then sent to the graphics card.</summary>
    internal byte[] Own()
    {
        Version++;
        return pixels ??= new byte[width * height * PixelBytes];
    }

    private protected virtual int PixelBytes => 4;

    /// <summary>Gives it to the graphics card now. Otherwise the frame that first draws it does, which a large picture holds up.</summary>
    public void Send() => Host.Current.Send(this);

    /// <summary>As PNG or JPEG, which leaves out transparency.</summary>
    public byte[] Encode(bool jpeg = false)
    {
        var bytes = Bytes();
        return jpeg ? JpegFile.Write(bytes, width, height) : PngFile.Write(bytes, width, height);
    }

    /// <summary>Red, green, blue and alpha of each pixel.</summary>
    private protected virtual byte[] Bytes() => pixels ?? new byte[width * height * 4];

    internal override void Copied() => OnCard = null;

    internal override void Freed()
    {
        OnCard?.Dispose();
        (OnCard, pixels) = (null, null);
    }

    static byte Byte(float value) => (byte)(Math.Clamp(value, 0, 1) * 255 + 0.5f);
}

/// <summary>A picture that cameras and passes draw into.</summary>
public sealed class RenderTexture(int width, int height, bool depth = false) : Texture(width, height)
{
    internal bool Depth => depth;

    /// <summary>Takes memory of the graphics card now instead of when something is first drawn.</summary>
    public void Create() => Wanted = true;

    /// <summary>Gives that memory back; what was drawn is lost.</summary>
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
