using System.Net;
using System.Text;

namespace KalnClient;

/// <summary>A part of a page. Its text uses the marks of labels.</summary>
internal abstract record HtmlBlock;

/// <param name="Level">The level of the heading; 1 is the largest.</param>
internal sealed record HtmlHeading(int Level, string Text) : HtmlBlock;

internal sealed record HtmlParagraph(string Text) : HtmlBlock;

/// <param name="Number">The number of the item; 0 in unordered lists.</param>
internal sealed record HtmlItem(int Depth, int Number, string Text) : HtmlBlock;

internal sealed record HtmlPicture(string Source) : HtmlBlock;

/// <summary>A link in a paragraph of its own.</summary>
internal sealed record HtmlLink(string Address, string Text) : HtmlBlock;

/// <summary>Reads the HTML elements that news use: headings, paragraphs, lists, pictures, links and bold text. Of all other elements only the text is kept, and scripts are dropped.</summary>
internal sealed class HtmlReader
{
    /// <summary>The beginning of links to places of the game. The names of the places follow.</summary>
    public const string Game = "game:";

    private const int MostLetters = 100_000, LongestTag = 1_000;

    private static readonly HashSet<string> _unread = ["script", "style", "head", "title", "template", "iframe", "object", "svg", "noscript", "select", "textarea", "video", "audio"];
    private static readonly HashSet<string> _blockTags = ["p", "div", "section", "article", "blockquote", "header", "footer", "table", "tr", "figure", "body", "html", "hr", "pre"];

    private readonly List<HtmlBlock> _blocks = [];
    private readonly StringBuilder _text = new();

    /// <summary>The numbers of the next items in the surrounding lists; 0 in unordered ones.</summary>
    private readonly Stack<int> _lists = [];
    private int _heading, _number;
    private bool _isItem, _isBold, _isAfterSpace = true, _hasWordsBesideLink;
    private string? _link, _onlyLink;

    /// <param name="html">The page, which is not trusted.</param>
    public static List<HtmlBlock> Read(string html)
    {
        HtmlReader reader = new();
        reader.Take(html.Length > MostLetters ? html[..MostLetters] : html);
        reader.End();
        return reader._blocks;
    }

    private void Take(string html)
    {
        for (var at = 0; at < html.Length;)
        {
            var next = html.IndexOf('<', at);
            if (next < 0) next = html.Length;
            Say(html[at..next]);
            if (next == html.Length) return;
            if (html.AsSpan(next).StartsWith("<!--"))
            {
                var over = html.IndexOf("-->", next, StringComparison.Ordinal);
                at = over < 0 ? html.Length : over + 3;
                continue;
            }
            var end = FindEnd(html, next + 1);
            if (end < 0 || !(char.IsAsciiLetter(html[next + 1]) || html[next + 1] is '/' or '!' or '?'))
            {
                // The character is a "less than" and begins no tag.
                Say("<");
                at = next + 1;
                continue;
            }
            at = end + 1;
            var tag = html[(next + 1)..end];
            var name = new string([.. tag.TrimStart('/').TakeWhile(char.IsAsciiLetterOrDigit)]).ToLowerInvariant();
            if (tag.StartsWith('/')) Close(name);
            else if (!_unread.Contains(name)) Open(name, tag);
            else if (!tag.EndsWith('/'))
            {
                var over = html.IndexOf($"</{name}", at, StringComparison.OrdinalIgnoreCase);
                at = over < 0 ? html.Length : over;
            }
        }
    }

    /// <summary>Finds the end of a tag. A bracket within quotation marks does not end it.</summary>
    private static int FindEnd(string html, int from)
    {
        var quote = '\0';
        for (var i = from; i < Math.Min(html.Length, from + LongestTag); i++)
        {
            if (quote != '\0') quote = html[i] == quote ? '\0' : quote;
            else if (html[i] is '"' or '\'') quote = html[i];
            else if (html[i] == '>') return i;
        }
        return -1;
    }

    private void Open(string name, string tag)
    {
        switch (name)
        {
            case "h1" or "h2" or "h3" or "h4" or "h5" or "h6":
                End();
                _heading = name[1] - '0';
                break;
            case "ul" or "ol":
                End();
                _lists.Push(name == "ol" ? 1 : 0);
                break;
            case "li":
                End();
                _isItem = true;
                _number = _lists.TryPop(out var number) ? number : 0;
                _lists.Push(_number == 0 ? 0 : _number + 1);
                break;
            case "b" or "strong" or "em" or "i": SetBold(true); break;
            case "a": OpenLink(Attribute(tag, "href")); break;
            case "br":
                if (_text.Length > 0) _text.Append('\n');
                _isAfterSpace = true;
                break;
            case "td" or "th":
                // The cells of a table's row are written in one line.
                if (_text.Length > 0) _text.Append(_isAfterSpace ? "· " : " · ");
                _isAfterSpace = true;
                break;
            case "img":
                End();
                if (Attribute(tag, "src") is { Length: > 0 } source) _blocks.Add(new HtmlPicture(source));
                break;
            default:
                if (_blockTags.Contains(name)) End();
                break;
        }
    }

    private void Close(string name)
    {
        switch (name)
        {
            case "ul" or "ol":
                End();
                _lists.TryPop(out _);
                break;
            case "b" or "strong" or "em" or "i": SetBold(false); break;
            case "a": CloseLink(); break;
            case "li" or "h1" or "h2" or "h3" or "h4" or "h5" or "h6": End(); break;
            default:
                if (_blockTags.Contains(name)) End();
                break;
        }
    }

    private void SetBold(bool isBold)
    {
        if (_isBold == isBold) return;
        _isBold = isBold;
        // Normal text of labels is bold already, so that bold text gets the colour of names.
        _text.Append(isBold ? "<style=KEY>" : "</style>");
    }

    /// <summary>Only links to web pages and to places of the game are allowed, as others could start programs.</summary>
    private void OpenLink(string? address)
    {
        CloseLink();
        var isGame = address?.StartsWith(Game, StringComparison.Ordinal) == true;
        if (!isGame && !(Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "http" or "https")) return;
        _link = isGame ? address! : new Uri(address!).AbsoluteUri;
        _link = _link.Replace("<", "%3C", StringComparison.Ordinal).Replace(">", "%3E", StringComparison.Ordinal);
        (_hasWordsBesideLink, _onlyLink) = (_hasWordsBesideLink || _onlyLink != null, _link);
        _text.Append($"<style=Trait><link={ClickableTextType.url}:{_link}>");
    }

    private void CloseLink()
    {
        if (_link == null) return;
        _link = null;
        _text.Append("</link></style>");
    }

    private void Say(string words)
    {
        foreach (var letter in WebUtility.HtmlDecode(words))
        {
            var isSpace = letter is ' ' or '\t' or '\n' or '\r' or '\f';
            if (isSpace && _isAfterSpace) continue;
            _isAfterSpace = isSpace;
            _hasWordsBesideLink |= !isSpace && _link == null;
            _text.Append(isSpace ? ' ' : letter);
            // Labels ignore this character, and it keeps the text from being read as a mark.
            if (letter == '<') _text.Append('\r');
        }
    }

    private void End()
    {
        SetBold(false);
        CloseLink();
        var text = _text.ToString().Trim();
        if (_onlyLink is { } link && !_hasWordsBesideLink && !_isItem && _heading == 0)
        {
            var words = text[(text.IndexOf($":{link}>", StringComparison.Ordinal) + link.Length + 2)..].Replace("</link></style>", "", StringComparison.Ordinal).Trim();
            if (words != "") _blocks.Add(new HtmlLink(link, words));
        }
        else if (_hasWordsBesideLink || _onlyLink != null)
            _blocks.Add(_heading > 0 ? new HtmlHeading(_heading, text) : _isItem ? new HtmlItem(Math.Max(1, _lists.Count), _number, text) : new HtmlParagraph(text));
        _text.Clear();
        (_heading, _isItem, _isAfterSpace, _hasWordsBesideLink, _onlyLink) = (0, false, true, false, null);
    }

    private static string? Attribute(string tag, string name)
    {
        for (var at = tag.IndexOf(name, StringComparison.OrdinalIgnoreCase); at >= 0; at = tag.IndexOf(name, at + 1, StringComparison.OrdinalIgnoreCase))
        {
            if (at == 0 || !char.IsWhiteSpace(tag[at - 1])) continue;
            var rest = tag[(at + name.Length)..].TrimStart();
            if (!rest.StartsWith('=')) continue;
            rest = rest[1..].TrimStart();
            var value = rest is ['"' or '\'', ..] ? rest[1..].Split(rest[0])[0] : rest.Split(' ', '\t', '\n', '\r')[0];
            return WebUtility.HtmlDecode(value).Trim();
        }
        return null;
    }
}
