/*
 * Encodes one generated texture as PNG or JPEG and compares a few pixels after decoding it by way
 * of a file and again from memory. JPEG is tried with full alpha only, as the format stores none.
 */
using System.Numerics;

namespace Kaln.Tests;

public class PictureFileTests
{
    /// <summary>Odd sizes, soft colours and a hard corner, read back by another decoder.</summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(false, 0.5f)]
    [InlineData(true, 1)]
    public void TexturesAreWrittenAsFilesThatOthersRead(bool jpeg, float alpha)
    {
        const int width = 45, height = 30;
        var texture = new Engine.Texture(width, height);
        var colors = new Engine.Color[width * height];
        for (var y = 0; y < height; y++)
            for (var x = 0; x < width; x++) colors[y * width + x] = x < 9 && y < 9 ? new(1, 0, 0, alpha) : new(x / 60f, y / 60f, 0.5f, alpha);
        texture.Write(colors);
        var file = Path.Combine(Path.GetTempPath(), $"kaln-{Guid.NewGuid():N}.{(jpeg ? "jpg" : "png")}");
        try
        {
            File.WriteAllBytes(file, texture.Encode(jpeg));
            var picture = Picture.Load(file);
            Assert.Equal((width, height), (picture.Width, picture.Height));
            foreach (var (x, y) in new[] { (2, 2), (2, 25), (40, 3), (44, 29), (20, 15) })
            {
                // Texture rows run from the bottom up and those of the loaded picture from the top
                // down, so (2, 2) is read from row 27 of 30.
                var (c, e) = (picture[x, height - 1 - y], colors[y * width + x]);
                // An error of a whole step of 1/255 in all four channels has a length of about
                // 0.008, so PNG still passes. JPEG loses more.
                Assert.InRange((new Vector4(c.R, c.G, c.B, c.A) / 255 - (Vector4)e).Length(), 0, jpeg ? 0.04f : 0.01f);
            }
        }
        finally { File.Delete(file); }
        // And by the game itself.
        var again = Picture.Decode(texture.Encode(jpeg))!.Read();
        foreach (var i in new[] { 2 * width + 2, 25 * width + 2, 3 * width + 40, colors.Length - 1 }) Assert.InRange(((Vector4)again[i] - (Vector4)colors[i]).Length(), 0, jpeg ? 0.04f : 0.01f);
        Assert.Null(Picture.Decode([1, 2, 3]));
    }
}
