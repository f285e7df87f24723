/*
 * Holds a colour as four floats and makes it from packed integers, vectors or text. TryParse turns
 * digits or a name into one integer and leaves the division by 255 to Rgb. The arithmetic treats
 * alpha like the other components and clamps nothing, so results may leave the range from 0 to 1.
 */
using System.Globalization;

namespace Engine;

/// <summary>Components from 0 to 1, not multiplied by alpha.</summary>
public record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);

    /// <summary>Makes a colour from 0xRRGGBB.</summary>
    public static Color Rgb(int value, float alpha = 1) => new((value >> 16 & 255) / 255f, (value >> 8 & 255) / 255f, (value & 255) / 255f, alpha);
    public static Color Lerp(Color a, Color b, float t) => new(a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t);
    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);
    public static implicit operator Vector4(Color c) => new(c.R, c.G, c.B, c.A);
    public static implicit operator Color(Vector4 v) => new(v.X, v.Y, v.Z, v.W);

    public readonly Color WithAlpha(float alpha) => this with { A = alpha };

    /// <summary>Reads a colour: "#" with 3, 4, 6 or 8 hexadecimal digits, where the last ones tell the opacity, or a name.</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        color = White;
        if (text.StartsWith("#"))
        {
            // The lengths include the "#". "#F80" is read as 0xF80 and spread to 0xFF8800; "#F80C"
            // becomes 0xFF8800CC, whose last byte gives an alpha of 204 / 255 = 0.8.
            if (text.Length is not (4 or 5 or 7 or 9) || !uint.TryParse(text[1..], NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value)) return false;
            // In the short form each digit stands for two.
            if (text.Length < 6) value = (value >> 12 & 15) * 0x11000000 + (value >> 8 & 15) * 0x110000 + (value >> 4 & 15) * 0x1100 + (value & 15) * 0x11;
            color = text.Length is 4 or 7 ? Rgb((int)value) : Rgb((int)(value >> 8), (value & 255) / 255f);
            return true;
        }
        // Names must match exactly, in lower case. Black is 0, so -1 marks an unknown name and the
        // tests below ask for 0 or more.
        var rgb = text switch
        {
            "white" => 0xFFFFFF, "black" => 0x000000, "red" => 0xFF0000, "green" => 0x00FF00, "blue" => 0x0000FF, "yellow" => 0xFFEB04,
            "orange" => 0xFF8000, "purple" => 0xA020F0, "grey" or "gray" => 0x808080, "cyan" => 0x00FFFF, "magenta" => 0xFF00FF, _ => -1,
        };
        if (rgb >= 0) color = Rgb(rgb);
        return rgb >= 0;
    }
}
