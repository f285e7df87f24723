namespace Draw;

/// <summary>A picture file in memory, for tests that look at what was drawn. Needs no window.</summary>
public sealed class Picture(int width, int height, Color[] pixels)
{
    public int Width => width;
    public int Height => height;
    public Color this[int x, int y] => pixels[y * width + x];

    public static unsafe Picture Load(string file)
    {
        var image = Raylib.LoadImage(file);
        if (!Raylib.IsImageValid(image)) throw new InvalidDataException($"{file} is no picture");
        var colors = Raylib.LoadImageColors(image);
        var picture = new Picture(image.Width, image.Height, new ReadOnlySpan<Color>(colors, image.Width * image.Height).ToArray());
        Raylib.UnloadImageColors(colors);
        Raylib.UnloadImage(image);
        return picture;
    }

    /// <summary>Reads a picture file; none for a file that is no picture. The game's textures have their lowest row first.</summary>
    public static unsafe Engine.Texture? Decode(byte[] file)
    {
        var image = Raylib.LoadImageFromMemory(file.AsSpan().StartsWith((ReadOnlySpan<byte>)[0xFF, 0xD8]) ? ".jpg" : ".png", file);
        if (!Raylib.IsImageValid(image)) return null;
        Raylib.ImageFormat(ref image, PixelFormat.UncompressedR8G8B8A8);
        Raylib.ImageFlipVertical(ref image);
        Engine.Texture texture = new(image.Width, image.Height);
        texture.Write(new ReadOnlySpan<byte>(image.Data, image.Width * image.Height * 4));
        Raylib.UnloadImage(image);
        return texture;
    }

    /// <summary>The share of pixels of a kind between two heights, where 0 is the top and 1 the bottom.</summary>
    public float Share(float from, float to, Func<Color, bool> kind)
    {
        var (start, end) = ((int)(from * height) * width, (int)(to * height) * width);
        return pixels[start..end].Count(kind) / (float)(end - start);
    }
}
