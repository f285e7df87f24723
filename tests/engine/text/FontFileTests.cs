/*
 * Reads real font files and checks glyph lookup, kerning, widths and painted pictures, then
 * damages the files to see how the reader copes. Paint is the shared path: it finds the glyph,
 * puts its outline into a GlyphPath and paints that at 100 pixels to the em. Read also serves the
 * label tests.
 */
namespace Engine.Tests;

public class FontFileTests
{
    /// <summary>
    /// Climbs from the folder of the running tests until one holds content/fonts. If none does, the
    /// climb ends in an exception at the root.
    /// </summary>
    internal static byte[] Read(string name)
    {
        var folder = AppContext.BaseDirectory;
        while (!Directory.Exists(Path.Combine(folder, "content", "fonts"))) folder = Path.GetDirectoryName(folder)!;
        return File.ReadAllBytes(Path.Combine(folder, "content", "fonts", name));
    }

    [Theory]
    [InlineData("BebasNeue-Bold.otf", 'O', -25)]
    [InlineData("RobotoCondensed-Bold.ttf", 'é', -77)]
    [InlineData("materialdesignicons-webfont.ttf", 0xF493, 0)]
    public void GlyphsAreFoundMeasuredAndPaintedWithTheirHoles(string name, int round, int kernAV)
    {
        var font = new FontFile(Read(name));
        // None of these fonts has this Japanese letter, and glyph 0 stands for a missing one.
        Assert.Equal(0, font.Glyph(0x3042));
        Assert.Equal(kernAV, font.Kern(font.Glyph('A'), font.Glyph('V')));
        var picture = Paint(font, round, 0);
        Assert.InRange(font.Advance(font.Glyph(round)) * 100f / font.UnitsPerEm, picture.Width - 12, picture.Width + 20);
        var full = picture.Pixels!.Count(p => p == 255);
        Assert.InRange(full, picture.Pixels!.Length / 5, picture.Pixels!.Length * 4 / 5);
        // Somewhere in the middle row: outside, letter, hole, letter, outside.
        var row = picture.Pixels!.AsSpan(picture.Height / 2 * picture.Width, picture.Width);
        var changes = 0;
        for (var x = 1; x < row.Length; x++) if (row[x] > 127 != row[x - 1] > 127) changes++;
        // A filled hole would give only two changes.
        Assert.Equal(4, changes);
        Assert.True(Paint(font, round, 2).Pixels!.Count(p => p == 255) > full * 1.1);
    }

    private static GlyphPicture Paint(FontFile font, int character, float grow)
    {
        var path = new GlyphPath { Scale = 100f / font.UnitsPerEm };
        font.Outline(font.Glyph(character), path);
        return path.Paint(grow);
    }

    [Theory]
    [InlineData("BebasNeue-Bold.otf")]
    [InlineData("RobotoCondensed-Bold.ttf")]
    public void ADamagedFileIsRefusedOrReadButNeverBreaksTheGame(string name)
    {
        var sound = Read(name);
        Assert.Throws<InvalidDataException>(() => new FontFile([]));
        Assert.Throws<InvalidDataException>(() => new FontFile(sound[..(sound.Length / 2)]));
        Assert.Throws<InvalidDataException>(() => new FontFile([.. "<html>not found</html>"u8]));
        var random = new Random(1);
        for (var trial = 0; trial < 60; trial++)
        {
            var file = (byte[])sound.Clone();
            // Even trials hit only the first 2000 bytes, where the header and the table directory
            // lie; odd ones hit the whole file. The fixed seed makes each run damage the same
            // bytes.
            for (var i = 0; i < 400; i++) file[random.Next(trial % 2 == 0 ? 2000 : file.Length)] = (byte)random.Next(256);
            try
            {
                var font = new FontFile(file);
                // Some damage shows only when outlines are read, so opening the file is not
                // enough. Any exception but InvalidDataException fails the test.
                for (var c = 'A'; c <= 'Z'; c++) Paint(font, c, 0);
            }
            catch (InvalidDataException) { }
        }
    }
}
