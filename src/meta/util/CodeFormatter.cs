using System.Text;

namespace KalnMeta;

/// <summary>Adds and removes the separators in codes that players type in.</summary>
public static class CodeFormatter
{
    /// <param name="Format">A letter for each character of the code, with the separators between them, such as XXX-XX.</param>
    /// <param name="Decoration">The separator in Format.</param>
    public sealed record CodeFormat(string Format, char Decoration)
    {
        public int Length { get; } = Format.Count(c => c != Decoration);
        public int FormattedLength => Format.Length;
    }

    public static string GetUnformattedCode(string code, CodeFormat format) =>
        code.Replace(" ", "").ToLowerInvariant().Replace(format.Decoration.ToString(), "");

    /// <summary>Adds the separators. Works for an incomplete code too: a separator is added as soon as the part before it is complete.</summary>
    public static string? GetFormattedCode(string? code, CodeFormat format)
    {
        if (code == null) return null;
        string letters = GetUnformattedCode(code, format);
        StringBuilder result = new();
        int next = 0;
        foreach (char place in format.Format)
        {
            bool complete = next == letters.Length;
            if (place == format.Decoration) result.Append(place);
            else if (!complete) result.Append(letters[next++]);
            if (complete) break;
        }
        return result.ToString();
    }
}
