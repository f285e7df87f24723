using System.Globalization;

namespace Engine;

/// <summary>What a text tag can change. Size is a factor.</summary>
public sealed record TextStyle(Color? Color = null, bool Bold = false, float Size = 1, bool Upper = false)
{
    private static readonly System.Collections.Concurrent.ConcurrentDictionary<string, TextStyle> _named = new();

    /// <summary>Gives a style the name that the tag "style" uses.</summary>
    public static void Define(string name, TextStyle style) => _named[name] = style;

    internal static readonly TextStyle Plain = new();
    internal static TextStyle Named(string name) => _named.GetValueOrDefault(name, Plain);

    internal TextStyle With(TextStyle inner) => new(inner.Color ?? Color, Bold || inner.Bold, Size * inner.Size, Upper || inner.Upper);
}

/// <summary>
/// A text without its tags: color=name or #RRGGBB, b, size=110%, uppercase, style=name, link=id, and sprite=name for a picture in the line.
/// Values may stand in quotation marks. What is no tag stays text.
/// </summary>
internal sealed class RichText
{
    /// <summary>The characters of the text. A number below 0 stands for a picture, counted down from -1.</summary>
    public readonly List<int> Characters = [];
    public readonly List<TextStyle> Styles = [];
    public readonly List<string> Pictures = [];
    public readonly List<(string Id, int First, int End)> Links = [];

    private readonly List<(string Tag, TextStyle Style)> _open = [];
    private TextStyle _style = TextStyle.Plain;
    private int _openLink = -1;

    public void Read(string text, bool tags)
    {
        Characters.Clear(); Styles.Clear(); Pictures.Clear(); Links.Clear(); _open.Clear();
        (_style, _openLink) = (TextStyle.Plain, -1);
        for (var i = 0; i < text.Length; i++)
        {
            if (tags && text[i] == '<')
            {
                var end = text.IndexOf('>', i + 1);
                if (end > 0 && Tag(text.AsSpan(i + 1, end - i - 1))) { i = end; continue; }
            }
            int c = text[i];
            if (c == '\r') continue;
            if (char.IsHighSurrogate(text[i]) && i + 1 < text.Length && char.IsLowSurrogate(text[i + 1])) c = char.ConvertToUtf32(text[i], text[++i]);
            else if (_style.Upper) c = char.ToUpperInvariant(text[i]);
            Add(c);
        }
        CloseLink();
    }

    private void Add(int character)
    {
        Characters.Add(character);
        Styles.Add(_style);
    }

    private bool Tag(ReadOnlySpan<char> tag)
    {
        var equals = tag.IndexOf('=');
        var name = equals < 0 ? tag : tag[..equals];
        var value = equals < 0 ? "" : tag[(equals + 1)..].Trim().Trim('"');
        switch (name)
        {
            case "b": return Open("b", new(Bold: true));
            case "uppercase": return Open("uppercase", new(Upper: true));
            case "color": return Color.TryParse(value, out var color) && Open("color", new(color));
            case "size":
                return value.EndsWith("%") && float.TryParse(value[..^1], NumberStyles.Float, CultureInfo.InvariantCulture, out var percent)
                    && percent is > 0 and <= 1000 && Open("size", new(Size: percent / 100));
            case "style": return Open("style", TextStyle.Named(value.ToString()));
            case "link":
                CloseLink();
                _openLink = Links.Count;
                Links.Add((value.ToString(), Characters.Count, Characters.Count));
                return true;
            case "sprite":
                Pictures.Add(value.ToString());
                Add(-Pictures.Count);
                return true;
            case "/link": CloseLink(); return true;
            case "/b": return Close("b");
            case "/uppercase": return Close("uppercase");
            case "/color": return Close("color");
            case "/size": return Close("size");
            case "/style": return Close("style");
            default: return false;
        }
    }

    private bool Open(string tag, TextStyle change)
    {
        _open.Add((tag, change));
        _style = _style.With(change);
        return true;
    }

    /// <summary>Ends the innermost open tag of a kind, even if others were opened after it.</summary>
    private bool Close(string tag)
    {
        for (var i = _open.Count - 1; i >= 0; i--)
            if (_open[i].Tag == tag) { _open.RemoveAt(i); break; }
        _style = TextStyle.Plain;
        foreach (var (_, change) in _open) _style = _style.With(change);
        return true;
    }

    private void CloseLink()
    {
        if (_openLink >= 0) Links[_openLink] = Links[_openLink] with { End = Characters.Count };
        _openLink = -1;
    }
}
