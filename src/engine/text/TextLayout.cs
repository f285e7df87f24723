using System.Runtime.InteropServices;

namespace Engine;

/// <summary>A character in its place. X counts from the start of its line, in em.</summary>
internal struct PlacedLetter
{
    public Font Font;
    public int Glyph, Line;
    /// <summary>Width includes the distance to the next letter.</summary>
    public float Size, X, Width;
}

/// <summary>Top counts down from the top of the text.</summary>
internal struct TextLine
{
    public int First, End;
    public float Width, Top, Height, Baseline;
}

/// <summary>
/// Finds glyphs once a text, and breaks lines as often as sizes are tried: all measures are in em, so that a size is only a factor.
/// Its lists are reused; a label that keeps one allocates nothing while its text stays the same length.
/// </summary>
internal sealed class TextLayout
{
    public readonly RichText Text = new();
    public readonly List<PlacedLetter> Letters = [];
    public readonly List<TextLine> Lines = [];

    /// <summary>The width of the widest line, in em; Height is that of all lines.</summary>
    public float Width { get; private set; }
    public float Height { get; private set; }
    /// <summary>Whether a word was wider than its line.</summary>
    public bool WordBroken { get; private set; }
    /// <summary>The index at which the dots for cut-off text stand; below 0 when all is shown.</summary>
    public int CutAt { get; private set; }

    /// <summary>The distance between lines, as a factor for what the font asks for.</summary>
    public float Spacing { get; set; } = 1;

    private Font _font = null!;

    /// <summary>The writing direction of each letter, as <see cref="Writing.Measure"/> counts it; empty when all run from left to right.</summary>
    private readonly List<byte> _levels = [];
    private readonly List<int> _order = [];
    /// <summary>Width over height of a picture in the line; 0 when there is none.</summary>
    public Func<string, float>? PictureShape;

    public void Read(string text, bool tags, Font font, bool bold)
    {
        _font = font;
        Text.Read(text, tags);
        Letters.Clear();
        var characters = Text.Characters;
        _levels.Clear();
        if (characters.Exists(Writing.IsBackwards)) Writing.Measure(characters, _levels);
        for (var i = 0; i < characters.Count; i++)
        {
            var (c, style) = (characters[i], Text.Styles[i]);
            var letter = new PlacedLetter { Size = style.Size, Font = font };
            if (c < 0) letter.Width = (PictureShape?.Invoke(Text.Pictures[-1 - c]) ?? 0) * style.Size;
            else if (c != '\n')
            {
                if (_levels.Count > 0) c = _levels[i] % 2 == 1 ? Writing.Mirror(Writing.Join(characters, i)) : c;
                (letter.Font, letter.Glyph) = font.Find(Writing.IsNothing(c) ? ' ' : c);
                letter.Width = Writing.IsNothing(c) ? 0 : letter.Font.Advance(letter.Glyph) * style.Size;
                if (bold || style.Bold) letter.Width += Font.BoldGrowth * style.Size;
                if (i > 0 && characters[i - 1] >= 0 && Letters[i - 1].Font == letter.Font && Letters[i - 1].Size == letter.Size)
                    CollectionsMarshal.AsSpan(Letters)[i - 1].Width += letter.Font.Kern(Letters[i - 1].Glyph, letter.Glyph) * letter.Size;
            }
            Letters.Add(letter);
        }
    }

    /// <summary>Breaks the text into lines no wider than the limit, in em.</summary>
    public void Break(float limit)
    {
        Lines.Clear();
        (Width, Height, WordBroken, CutAt) = (0, 0, false, -1);
        limit += 1e-3f;
        var (first, breakAt, x) = (0, -1, 0f);
        for (var i = 0; i < Letters.Count; i++)
        {
            var c = Text.Characters[i];
            if (c == '\n')
            {
                AddLine(first, i);
                (first, breakAt, x) = (i + 1, -1, 0);
                continue;
            }
            if (i > first && breakAt != i && BreaksBefore(i)) breakAt = i;
            x += Letters[i].Width;
            if (x <= limit || c == ' ' || i == first) continue;
            if (breakAt <= first) (breakAt, WordBroken) = (i, true);
            AddLine(first, breakAt);
            (first, i, breakAt, x) = (breakAt, breakAt - 1, -1, 0);
        }
        AddLine(first, Letters.Count);
    }

    /// <summary>Whether a line can end somewhere without breaking a word.</summary>
    public bool HasBreak()
    {
        for (var i = 1; i < Letters.Count; i++)
            if (Text.Characters[i] == '\n' || BreaksBefore(i)) return true;
        return false;
    }

    private bool BreaksBefore(int i)
    {
        var (last, c) = (Text.Characters[i - 1], Text.Characters[i]);
        if (c == ' ' || last == ' ' && (IsThousand(i) || IsAmount(i)) || IsSigned(i)) return false;
        return last is ' ' or '-' or 0x2013 or 0x2014 or 0x200B || IsIdeograph(last) && c is not (0x3001 or 0x3002 or 0xFF0C or 0xFF01 or 0xFF1F) || IsIdeograph(c);
    }

    /// <summary>Whether a blank stands before three more digits of a number, as in "10 000".</summary>
    private bool IsThousand(int i) => IsDigit(i - 2) && IsDigit(i) && IsDigit(i + 1) && IsDigit(i + 2) && !IsDigit(i + 3);

    /// <summary>Whether a character follows the minus of a number. Between two numbers or words the same sign is a dash, after which a line may end.</summary>
    private bool IsSigned(int i) => IsDigit(i) && Text.Characters[i - 1] is '-' or 0x2013 && (i < 2 || Text.Characters[i - 2] is ' ' or '\n' or '(');

    /// <summary>Whether a blank joins a number and its unit or sign, so that no line may end there.</summary>
    private bool IsAmount(int i)
    {
        if (i < 2) return false;
        var (before, c) = (Text.Characters[i - 2], Text.Characters[i]);
        return IsDigit(i - 2) && c is '%' or 0xD7 || IsDigit(i) && before is '+' or 0xD7 or 0x2212;
    }

    private bool IsDigit(int at) => at >= 0 && at < Text.Characters.Count && Text.Characters[at] is >= '0' and <= '9';

    private static bool IsIdeograph(int c) => c is >= 0x2E80 and < 0xA000 or >= 0xF900 and < 0xFB00 or >= 0xFF00 and < 0xFFEF or >= 0x20000 and < 0x40000;

    private void AddLine(int first, int end)
    {
        var line = new TextLine { First = first, End = end, Top = Height };
        var (x, size) = (0f, end == first ? 1f : 0f);
        var letters = CollectionsMarshal.AsSpan(Letters);
        for (var i = first; i < end; i++)
        {
            ref var letter = ref letters[i];
            (letter.X, letter.Line) = (x, Lines.Count);
            x += letter.Width;
            size = Math.Max(size, letter.Size);
            if (Text.Characters[i] != ' ') line.Width = x;     // blanks at the end count for nothing
        }
        if (_levels.Count > 0) Order(first, end);
        line.Height = _font.LineHeight * size;
        if (Lines.Count > 0) line.Top -= line.Height * (1 - Spacing);
        line.Baseline = line.Top + _font.Ascent * size;
        (Width, Height) = (Math.Max(Width, line.Width), line.Top + line.Height);
        Lines.Add(line);
    }

    /// <summary>Sorts the letters of a line from left to right as they are seen. Blanks at its end stay there.</summary>
    private void Order(int first, int end)
    {
        while (end > first && Text.Characters[end - 1] == ' ') end--;
        _order.Clear();
        for (var i = first; i < end; i++) _order.Add(i);
        for (var level = 2; level > 0; level--)
            for (var i = 0; i < _order.Count; i++)
            {
                var run = i;
                while (run < _order.Count && _levels[_order[run]] >= level) run++;
                if (run > i + 1) _order.Reverse(i, run - i);
                i = run;
            }
        var x = 0f;
        var letters = CollectionsMarshal.AsSpan(Letters);
        foreach (var i in _order)
        {
            letters[i].X = x;
            x += letters[i].Width;
        }
    }

    /// <summary>Cuts off what does not fit, in em, and makes room for the dots.</summary>
    public void Cut(float width, float height, float signWidth)
    {
        var fits = 1;
        while (fits < Lines.Count && Lines[fits].Top + Lines[fits].Height <= height + 0.01f) fits++;
        var lines = CollectionsMarshal.AsSpan(Lines);
        var last = lines[fits - 1];
        if (fits == Lines.Count && last.Width <= width + 1e-3f) return;
        var letters = CollectionsMarshal.AsSpan(Letters);
        var (end, left) = (last.End, 0f);
        for (var i = last.First; i < end; i++) left += letters[i].Width;
        while (end > last.First && (Text.Characters[end - 1] == ' ' || left + signWidth > width)) left -= letters[--end].Width;
        CutAt = last.End = end;
        last.Width = left + signWidth;
        if (_levels.Count > 0) Order(last.First, end);
        lines[fits - 1] = last;
        Lines.RemoveRange(fits, Lines.Count - fits);
        (Width, Height) = (0, last.Top + last.Height);
        foreach (var line in Lines) Width = Math.Max(Width, line.Width);
    }
}
