using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Text in a rectangle, with the tags of <see cref="TextStyle"/>. Measures work on inactive labels too.</summary>
public class TextLabel : Graphic
{
    /// <summary>Finds the pictures that texts name in the tag "sprite".</summary>
    public static Func<string, Sprite?>? Pictures { get; set; }

    private readonly TextLayout _layout = new() { PictureShape = PictureShape };
    [Setting] private string _text = "";
    [Setting] private bool _richText = true, _bold, _wrap = true, _ellipsis;
    [Setting] private Font? _font;
    [Setting] private float _fontSize = 30, _minSize, _maxSize, _outlineWidth, _lineSpacing = 1;
    [Setting] private Color _outlineColor = Color.Black;
    [Setting] private Align _alignment;

    private bool _unread = true, _unplaced = true;
    private bool _isOneWord;
    private float _size, _preferredAt = -1;
    private Vector2 _preferred;
    private Rect _placedIn;
    private TextSpan[]? _glyphs, _words, _links;

    public string Text { get => _text; set => Change(ref _text, value ?? ""); }
    public bool RichText { get => _richText; set => Change(ref _richText, value); }
    public bool Bold { get => _bold; set => Change(ref _bold, value); }

    /// <summary>Whether long lines are broken at the label's width.</summary>
    public bool Wrap { get => _wrap; set => Change(ref _wrap, value); }

    /// <summary>Whether text that does not fit is cut off with three dots.</summary>
    public bool Ellipsis { get => _ellipsis; set => Change(ref _ellipsis, value); }

    /// <summary>The default font until another one is set.</summary>
    public Font Font { get => _font ?? Font.Default; set => Change(ref _font, value); }

    /// <summary>The type size in canvas units; where the size adapts itself, the largest one.</summary>
    public float FontSize
    {
        get => _fontSize;
        set
        {
            Change(ref _fontSize, value);
            if (_maxSize > 0) Change(ref _maxSize, value);
        }
    }
    public float MinSize { get => _minSize; set => Change(ref _minSize, value); }

    /// <summary>The largest type size. Above 0, the size adapts itself between the limits.</summary>
    public float MaxSize { get => _maxSize; set => Change(ref _maxSize, value); }

    /// <summary>The distance between lines, as a factor for what the font asks for: large headings stand closer.</summary>
    public float LineSpacing { get => _lineSpacing; set => Change(ref _lineSpacing, value); }

    /// <summary>The width of the outline in canvas units.</summary>
    public float OutlineWidth { get => _outlineWidth; set => Restyle(ref _outlineWidth, value); }

    /// <summary>The text colour on a control that is switched off, where the label's own colour may be meant for a bright background.</summary>
    internal Color? ColorInstead
    {
        get;
        set
        {
            field = value;
            Refill();
        }
    }

    public Color OutlineColor { get => _outlineColor; set => Restyle(ref _outlineColor, value); }
    public Align Alignment { get => _alignment; set => Restyle(ref _alignment, value); }

    /// <summary>The size that the text would like: its width without line breaks, and its height at the label's present width.</summary>
    public Vector2 PreferredSize
    {
        get
        {
            var width = _wrap ? RectTransform.Rect.Width : 0;
            if (_preferredAt == width) return _preferred;
            var measure = Scratch();
            measure.Read(_text, _richText, Font, _bold);
            (_preferred, _isOneWord) = (Measure(measure, width), !measure.HasBreak());
            _preferredAt = width;
            return _preferred;
        }
    }

    /// <summary>The size that the text really takes, after adapting the type size and cutting off what does not fit.</summary>
    public Vector2 DrawnSize
    {
        get
        {
            Place();
            return _text.Length == 0 ? Vector2.Zero : new Vector2(_layout.Width, _layout.Height) * _size;
        }
    }

    /// <summary>Whether a word is too long for a line and goes on in the next one.</summary>
    public bool WordBroken { get { Place(); return _layout.WordBroken; } }

    /// <summary>The size that a text would take in this label. Without a width, or with 0, lines are not broken.</summary>
    public Vector2 PreferredFor(string text, float width)
    {
        var measure = Scratch();
        measure.Read(text, _richText, Font, _bold);
        var result = Measure(measure, width);
        return width > 0 ? result with { X = Math.Min(result.X, width) } : result;
    }

    /// <summary>The shown characters; their places in this list are the numbers that all spans count in.</summary>
    public IReadOnlyList<TextSpan> Glyphs { get { Place(); return _glyphs ??= ListGlyphs(); } }
    public IReadOnlyList<TextSpan> Words { get { Place(); return _words ??= ListWords(); } }
    public IReadOnlyList<TextSpan> Links { get { Place(); return _links ??= ListLinks(); } }

    public TextSpan? LinkAt(Vector2 screen, Camera? camera)
    {
        if (Links.Count == 0 || !RectTransform.ScreenToLocal(screen, camera, out var at)) return null;
        foreach (var link in Links)
            for (var i = link.First; i < link.First + link.Length; i++)
                if (Glyphs[i] is var g && at.X >= g.Min.X && at.X < g.Max.X && at.Y >= g.Min.Y && at.Y < g.Max.Y) return link;
        return null;
    }

    /// <summary>A single word or number can't be broken, so neighbours in a layout may not squeeze it either.</summary>
    internal override float LeastSize(Axis axis) => axis == Axis.Horizontal && _wrap && _maxSize <= 0 && PreferredSize is var wanted && _isOneWord ? wanted.X : 0;

    internal override float NaturalSize(Axis axis) => axis == Axis.Horizontal ? PreferredSize.X : PreferredSize.Y;

    protected override void Fill(QuadList q)
    {
        Place();
        var rect = RectTransform.Rect;
        var canvas = SceneObject.GetInParents<Canvas>(true);
        var scale = canvas?.Root.ScaleFactor is > 0 and var factor ? factor : 1;
        if (_outlineWidth > 0) FillGlyphs(q, rect, scale, _outlineWidth);
        FillGlyphs(q, rect, scale, 0);
        if (_layout.Text.Pictures.Count > 0) FillPictures(q, rect);
    }

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        (_unread, _unplaced, _preferredAt) = (true, true, -1);
        Refill();
        Layout.MarkDirty(RectTransform);
    }

    private void Restyle<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        (_glyphs, _words, _links) = (null, null, null);
        Refill();
    }

    /// <summary>Reads the text again, after the fonts were changed from outside.</summary>
    internal void ReadAgain()
    {
        (_unread, _unplaced, _preferredAt) = (true, true, -1);
        Refill();
    }

    [ThreadStatic] private static TextLayout? _scratch;
    private static TextLayout Scratch() => _scratch ??= new() { PictureShape = PictureShape };

    private static float PictureShape(string name) => Pictures?.Invoke(name) is { } sprite && sprite.Area.Height > 0 ? sprite.Area.Width / sprite.Area.Height : 0;

    private Vector2 Measure(TextLayout measure, float width)
    {
        measure.Spacing = _lineSpacing;
        var em = _maxSize > 0 ? _maxSize : _fontSize;
        measure.Break(float.MaxValue);
        var result = new Vector2(measure.Width, measure.Height) * em;
        if (width <= 0 || result.X <= width || em <= 0) return result;
        measure.Break(width / em);
        return result with { Y = measure.Height * em };
    }

    private void Place()
    {
        var area = RectTransform.Rect;
        if (!_unplaced && area == _placedIn) return;
        if (_unread) _layout.Read(_text, _richText, Font, _bold);
        _layout.Spacing = _lineSpacing;
        (_unread, _unplaced, _placedIn) = (false, false, area);
        (_glyphs, _words, _links) = (null, null, null);
        var rect = area.Size;
        _size = _fontSize;
        if (_maxSize <= 0) Break(rect, _fontSize);
        else if (!Fits(rect, _size = _maxSize))
        {
            // Finds the largest type size that fits, to half a point, by halving the range.
            var (low, high) = (Math.Min(Math.Max(_minSize, 1), _maxSize), _maxSize);
            while (high - low > 0.5f)
                if ((low + high) / 2 is var middle && Fits(rect, middle)) low = middle;
                else high = middle;
            Break(rect, _size = low);
        }
        if (_ellipsis && _size > 0 && rect.X > 0) _layout.Cut(rect.X / _size, rect.Y / _size, SignWidth());
    }

    private void Break(Vector2 rect, float size) => _layout.Break(_wrap && rect.X > 0 && size > 0 ? rect.X / size : float.MaxValue);

    private bool Fits(Vector2 rect, float size)
    {
        Break(rect, size);
        return !_layout.WordBroken && _layout.Width * size <= rect.X + 0.01f && _layout.Height * size <= rect.Y + 0.01f;
    }

    /// <summary>The dots at the end of a text that was cut off.</summary>
    private (Font Font, int Glyph, int Count) Sign()
    {
        var (face, glyph) = Font.Find('…');
        if (glyph != 0) return (face, glyph, 1);
        (face, glyph) = Font.Find('.');
        return (face, glyph, 3);
    }

    private float SignWidth() => Sign() is var (face, glyph, count) ? face.Advance(glyph) * count : 0;

    private Vector2 Corner(Rect rect, in TextLine line)
    {
        var (column, row) = ((int)_alignment % 3, (int)_alignment / 3);
        return new(rect.X + (rect.Width - line.Width * _size) * column / 2, rect.Y + rect.Height - (rect.Height - _layout.Height * _size) * row / 2 - line.Top * _size);
    }

    private void FillGlyphs(QuadList q, Rect rect, float scale, float grow)
    {
        var sheet = GlyphSheet.Current;
        var letters = CollectionsMarshal.AsSpan(_layout.Letters);
        GlyphPage? page = null;
        foreach (ref readonly var line in CollectionsMarshal.AsSpan(_layout.Lines))
        {
            var corner = Corner(rect, line);
            var baseline = corner.Y - (line.Baseline - line.Top) * _size;
            for (var i = line.First; i < line.End; i++)
            {
                if (_layout.Text.Characters[i] < 0) continue;
                ref readonly var letter = ref letters[i];
                var style = _layout.Text.Styles[i];
                Add(letter.Font, letter.Glyph, corner.X + letter.X * _size, letter.Size * _size, style, sheet);
            }
            if (_layout.CutAt < 0 || line.End != _layout.CutAt) continue;
            var (face, glyph, count) = Sign();
            var x = line.Width - face.Advance(glyph) * count;
            for (var i = 0; i < count; i++, x += face.Advance(glyph)) Add(face, glyph, corner.X + x * _size, _size, TextStyle.Plain, sheet);

            void Add(Font face, int glyph, float x, float em, TextStyle style, GlyphSheet sheet)
            {
                var pixels = GlyphSheet.Pixels(em * scale);
                var perPixel = em / pixels;
                var isBold = _bold || style.Bold || face.IsThin;
                var swell = (isBold ? Font.BoldGrowth / 2 * pixels : 0) + grow / perPixel;
                var cell = sheet.Get(face, glyph, pixels, swell);
                if (cell.Page == null) return;
                if (cell.Page != page) q.Use(page = cell.Page);
                var color = grow > 0 ? _outlineColor.WithAlpha(_outlineColor.A * Color.A) : style.Color is { } own ? own.WithAlpha(own.A * Color.A) : ColorInstead?.WithAlpha(Color.A) ?? Color;
                if (isBold) x += Font.BoldGrowth / 2 * em;
                var min = new Vector2(x + cell.Left * perPixel, baseline + (cell.Top - cell.Height) * perPixel);
                q.Add(min, min + new Vector2(cell.Width, cell.Height) * perPixel,
                    new Vector2(cell.X, cell.Y) / GlyphPage.Side, new Vector2(cell.X + cell.Width, cell.Y + cell.Height) / GlyphPage.Side, color);
            }
        }
    }

    private void FillPictures(QuadList q, Rect rect)
    {
        foreach (var line in _layout.Lines)
        {
            var corner = Corner(rect, line);
            for (var i = line.First; i < line.End; i++)
            {
                if (_layout.Text.Characters[i] is var c && c >= 0 || Pictures?.Invoke(_layout.Text.Pictures[-1 - c]) is not { } sprite) continue;
                var letter = _layout.Letters[i];
                var height = letter.Size * _size;
                var min = new Vector2(corner.X + letter.X * _size, corner.Y - (line.Baseline - line.Top) * _size + (Font.CapHeight * letter.Size * _size - height) / 2);
                var (texture, area) = (sprite.Texture, sprite.Area);
                var full = new Vector2(texture.Width, texture.Height);
                q.Use(texture);
                q.Add(min, min + new Vector2(letter.Width * _size, height), area.Min / full, area.Max / full, Color.White.WithAlpha(Color.A));
            }
        }
    }

    private TextSpan[] ListGlyphs()
    {
        var rect = RectTransform.Rect;
        List<TextSpan> result = [];
        foreach (var line in _layout.Lines)
        {
            var corner = Corner(rect, line);
            var x = corner.X;
            for (var i = line.First; i < line.End; i++)
            {
                var (letter, c) = (_layout.Letters[i], _layout.Text.Characters[i]);
                x = corner.X + letter.X * _size;
                result.Add(new("", c < 0 ? "" : char.ConvertFromUtf32(c), i, 1, new(x, corner.Y - line.Height * _size), new(x += letter.Width * _size, corner.Y)));
            }
            if (line.End < _layout.Text.Characters.Count && _layout.Text.Characters[line.End] == '\n')
                result.Add(new("", "\n", line.End, 1, new(x, corner.Y - line.Height * _size), new(x, corner.Y)));
        }
        return [.. result];
    }

    private TextSpan[] ListWords()
    {
        List<TextSpan> result = [];
        for (var i = 0; i < Glyphs.Count; i++)
        {
            var first = i;
            while (i < Glyphs.Count && IsWord(i)) i++;
            if (i > first) result.Add(Span("", first, i));
        }
        return [.. result];

        bool IsWord(int i) => Glyphs[i].Text is { Length: > 0 } t && (char.IsLetterOrDigit(t, 0) || t[0] is '\'' or '’' or '-' && i > 0 && i + 1 < Glyphs.Count
            && Glyphs[i - 1].Text is { Length: > 0 } before && char.IsLetterOrDigit(before, 0) && Glyphs[i + 1].Text is { Length: > 0 } after && char.IsLetterOrDigit(after, 0));
    }

    private TextSpan[] ListLinks()
    {
        List<TextSpan> result = [];
        foreach (var (id, first, end) in _layout.Text.Links) result.Add(Span(id, Math.Min(first, Glyphs.Count), Math.Min(end, Glyphs.Count)));
        return [.. result];
    }

    private TextSpan Span(string id, int first, int end)
    {
        var (text, min, max) = (new System.Text.StringBuilder(), first < end ? Glyphs[first].Min : default, first < end ? Glyphs[first].Max : default);
        for (var i = first; i < end; i++)
        {
            text.Append(Glyphs[i].Text);
            (min, max) = (Vector2.Min(min, Glyphs[i].Min), Vector2.Max(max, Glyphs[i].Max));
        }
        return new(id, text.ToString(), first, end - first, min, max);
    }
}

/// <summary>The plainer of the two kinds of label; some callers treat them apart.</summary>
public sealed class PlainLabel : TextLabel;

/// <summary>A part of a label's text. First is the index of the part's first character; the corners are in the label's space.</summary>
public sealed record TextSpan(string Id, string Text, int First, int Length, Vector2 Min, Vector2 Max);
