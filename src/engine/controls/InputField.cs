namespace Engine;

/// <summary>A field for text that is typed. A tap opens it; a tap elsewhere, the enter key and the escape key close it.</summary>
[StepIn(Phase.Pointer)]
public class InputField : Selectable, IPointerClick, IBeginDrag, IDrag, IEndDrag, ISubmit
{
    [Setting] private string _text = "";
    [Setting] private TextLabel? _label, _placeholder;
    private string _textBefore = "";
    private Vector2 _labelHome;
    private int _caret, _anchor;
    private Caret? _mark;

    public string Text { get => _text; set => Write(value ?? "", true); }

    /// <summary>The most characters that fit, or 0 for any number.</summary>
    public int Limit { get; set; }

    /// <summary>The position of the cursor, counted in characters before it.</summary>
    [State]
    public int Caret
    {
        get => _caret;
        set
        {
            _caret = _anchor = Math.Clamp(value, 0, _text.Length);
            ShowCaret();
        }
    }

    /// <summary>Where the selection begins; equal to <see cref="Caret"/> when nothing is selected.</summary>
    [State]
    public int SelectionStart
    {
        get => _anchor;
        set
        {
            _anchor = Math.Clamp(value, 0, _text.Length);
            ShowCaret();
        }
    }

    /// <summary>Allows several lines: shift or control with the enter key breaks the line, the enter key alone still submits.</summary>
    public bool MultiLine { get; set; }

    /// <summary>Keeps the field open after a text was submitted, for chats.</summary>
    public bool StaysOpen { get; set; }

    /// <summary>Lets the text be selected and copied, but not changed.</summary>
    public bool ReadOnly { get; set; }

    /// <summary>Shows a star for each character.</summary>
    public bool Secret { get; set; }
    public bool Focused { get; private set; }

    /// <summary>Whether the last edit was given up, which brought back the text from before.</summary>
    public bool Cancelled { get; private set; }

    public TextLabel Label
    {
        get => _label!;
        set
        {
            _label = value;
            Show();
        }
    }

    /// <summary>The label that is shown while there is no text.</summary>
    public TextLabel Placeholder
    {
        get => _placeholder!;
        set
        {
            _placeholder = value;
            Show();
        }
    }

    public Signal<string> Changed { get; } = new();
    public Signal<string> Submitted { get; } = new();
    public Signal<string> Ended { get; } = new();

    /// <summary>Raised when the field is opened.</summary>
    public Signal<string> Focus { get; } = new();

    public void SetSilently(string text) => Write(text ?? "", false);

    public void Activate()
    {
        if (Focused || !Works)
            return;
        if (IsSelected)
        {
            Begin();
            return;
        }
        EventRouter.Selected = SceneObject;
        // The field has refused the selection.
        if (!IsSelected)
            EventRouter.Selected = null;
    }

    public void Deactivate()
    {
        if (!Focused)
            return;
        Focused = false;
        if (_label != null)
            _label.RectTransform.AnchoredPosition = _labelHome;
        ShowCaret();
        if (EventRouter.Selected == SceneObject)
            EventRouter.Selected = null;
        Ended.Send(_text);
    }

    public override void OnSelect(PointerEvent e)
    {
        base.OnSelect(e);
        if (!Works)
            return;
        Begin();
        Focus.Send(_text);
    }

    public override void OnDeselect(PointerEvent e)
    {
        base.OnDeselect(e);
        Deactivate();
    }

    /// <summary>Opens the field on a click and not on the press, which may begin the drag of a list.</summary>
    public virtual void OnPointerClick(PointerEvent e)
    {
        if (e.Dragging)
            return;
        bool open = Focused;
        Activate();
        if (Focused && (open || _text.Length > 0))
            Caret = At(e, e.Position);
    }

    public virtual void OnBeginDrag(PointerEvent e)
    {
        // A mouse selects text by dragging; a finger drags the page instead.
        if (e.Id == Finger.LeftButton)
            Activate();
        if (Focused)
            Caret = At(e, e.PressPosition);
    }

    public virtual void OnDrag(PointerEvent e)
    {
        if (!Focused)
            return;
        _caret = At(e, e.Position);
        ShowCaret();
    }

    public virtual void OnEndDrag(PointerEvent e) { }
    public virtual void OnSubmit(PointerEvent e) => Activate();

    internal override void EngineEnabled()
    {
        base.EngineEnabled();
        Show();
    }

    internal override void EngineDisabled()
    {
        Deactivate();
        base.EngineDisabled();
    }

    internal override void EngineStep()
    {
        // While the entry bar is open, it reads the same keys.
        if (!Focused || ScreenKeyboard.Shown)
            return;
        ReadKeys();
        if (Focused)
            _mark?.Blink();
    }

    private protected override void Refresh()
    {
        base.Refresh();
        if (Focused && !Works)
            Deactivate();
    }

    private void Begin()
    {
        if (Focused)
            return;
        (Focused, Cancelled, _textBefore) = (true, false, _text);
        _labelHome = _label != null ? _label.RectTransform.AnchoredPosition : default;
        Caret = _text.Length;
    }

    private void ReadKeys()
    {
        bool control = Devices.KeyHeld(Key.LeftControl) || Devices.KeyHeld(Key.RightControl) || Devices.KeyHeld(Key.LeftCommand) || Devices.KeyHeld(Key.RightCommand);
        bool shift = Devices.KeyHeld(Key.LeftShift) || Devices.KeyHeld(Key.RightShift);
        if (!control && Devices.Typed.Length > 0)
            Insert(Devices.Typed);
        if (Devices.KeyPressed(Key.Escape))
        {
            // Escape closes the field but not the page around it.
            Devices.Take(Key.Escape);
            Cancelled = true;
            Write(_textBefore, true);
            Deactivate();
            return;
        }
        if (Devices.KeyPressed(Key.Enter) || Devices.KeyPressed(Key.KeypadEnter))
        {
            if (MultiLine && (shift || control))
                Insert("\n");
            else
            {
                Submitted.Send(_text);
                if (!StaysOpen)
                    Deactivate();
                // After submitting, a field that stays open begins with an empty text: giving up the next one doesn't bring the last one back.
                _textBefore = StaysOpen ? "" : _text;
                return;
            }
        }
        if (Devices.KeyTyped(Key.Backspace))
            Remove(control ? WordFrom(_caret, -1) : Next(_caret, -1));
        if (Devices.KeyTyped(Key.Delete))
            Remove(control ? WordFrom(_caret, 1) : Next(_caret, 1));
        if (Devices.KeyTyped(Key.Left))
            Move(!shift && _caret != _anchor ? Math.Min(_caret, _anchor) : control ? WordFrom(_caret, -1) : Next(_caret, -1), shift);
        if (Devices.KeyTyped(Key.Right))
            Move(!shift && _caret != _anchor ? Math.Max(_caret, _anchor) : control ? WordFrom(_caret, 1) : Next(_caret, 1), shift);
        if (Devices.KeyTyped(Key.Up))
            Move(MultiLine ? Beside(1) : 0, shift);
        if (Devices.KeyTyped(Key.Down))
            Move(MultiLine ? Beside(-1) : _text.Length, shift);
        if (Devices.KeyTyped(Key.Home))
            Move(control || _caret == 0 ? 0 : _text.LastIndexOf('\n', _caret - 1) + 1, shift);
        if (Devices.KeyTyped(Key.End))
            Move(control || _text.IndexOf('\n', _caret) is not (>= 0 and var end) ? _text.Length : end, shift);
        if (!control)
            return;
        if (Devices.KeyPressed(Key.A))
        {
            _anchor = 0;
            Move(_text.Length, true);
        }
        if ((Devices.KeyPressed(Key.C) || Devices.KeyPressed(Key.X)) && _caret != _anchor && !Secret)
        {
            Devices.Clipboard = _text[Math.Min(_caret, _anchor)..Math.Max(_caret, _anchor)];
            if (Devices.KeyPressed(Key.X))
                Insert("");
        }
        // Word processors break lines within a paragraph by a vertical tab.
        if (Devices.KeyTyped(Key.V))
            Insert(Devices.Clipboard.ReplaceLineEndings("\n").Replace('\v', '\n'));
    }

    /// <summary>Inserts a text in place of the selection.</summary>
    private void Insert(string what)
    {
        if (ReadOnly)
            return;
        var (first, end) = (Math.Min(_caret, _anchor), Math.Max(_caret, _anchor));
        what = string.Concat(what.Select(c => c == '\n' && !MultiLine ? ' ' : c).Where(c => c == '\n' || !char.IsControl(c)));
        if (Limit > 0)
            what = Cut(what, Math.Max(0, Limit - (_text.Length - (end - first))));
        if (what.Length == 0 && first == end)
            return;
        var whole = string.Concat(_text.AsSpan(0, first), what, _text.AsSpan(end));
        _caret = _anchor = first + what.Length;
        Write(whole, true);
    }

    private void Remove(int to)
    {
        if (_caret == _anchor)
            _anchor = to;
        Insert("");
    }

    private void Move(int to, bool select)
    {
        _caret = to;
        if (!select)
            _anchor = to;
        ShowCaret();
    }

    private void Write(string value, bool tell)
    {
        if (Limit > 0)
            value = Cut(value, Limit);
        if (value == _text)
            return;
        _text = value;
        (_caret, _anchor) = (Math.Min(_caret, _text.Length), Math.Min(_anchor, _text.Length));
        Show();
        if (tell)
            Changed.Send(_text);
    }

    private static string Cut(string s, int length) => s.Length <= length ? s : s[..(length > 0 && char.IsHighSurrogate(s[length - 1]) ? length - 1 : length)];

    /// <summary>The next position to the left or right that doesn't split a character.</summary>
    private int Next(int from, int by)
    {
        int to = Math.Clamp(from + by, 0, _text.Length);
        return to > 0 && to < _text.Length && char.IsLowSurrogate(_text[to]) ? to + by : to;
    }

    private int WordFrom(int from, int by)
    {
        bool Blank(int at) => char.IsWhiteSpace(_text[by < 0 ? at - 1 : at]);
        bool Inside(int at) => by < 0 ? at > 0 : at < _text.Length;
        while (Inside(from) && Blank(from))
            from += by;
        while (Inside(from) && !Blank(from))
            from += by;
        return from;
    }

    private void Show()
    {
        if (_label != null)
        {
            // Typed text is shown as it is: marks for styles have no effect.
            _label.RichText = false;
            _label.Text = Secret ? new('*', _text.Length) : _text;
        }
        if (_placeholder != null)
            _placeholder.Enabled = _text.Length == 0;
        ShowCaret();
    }

    private void ShowCaret()
    {
        if (!Focused || _label == null)
        {
            _mark?.SceneObject.SetActive(false);
            return;
        }
        if (_mark == null)
        {
            _mark = new SceneObject("Caret", typeof(Caret)).Get<Caret>()!;
            _mark.Transform.SetParent(_label.Transform, false);
            (_mark.RectTransform.AnchorMin, _mark.RectTransform.AnchorMax, _mark.RectTransform.SizeDelta) = (default, Vector2.One, default);
            _mark.RaycastTarget = false;
        }
        _mark.SceneObject.SetActive(true);
        var at = Corner(_caret);
        if (!MultiLine)
            KeepInSight(at.Top.X);
        _mark.Show(_label.Color, at.Top, at.Height, ReadOnly ? 0 : _label.FontSize * 0.06f);
        if (_caret == _anchor)
            return;
        int place = 0, first = Math.Min(_caret, _anchor), end = Math.Max(_caret, _anchor);
        foreach (var glyph in _label.Glyphs)
        {
            if (place >= first && place < end)
                _mark.Add(glyph.Min, glyph.Max);
            place += Math.Max(1, glyph.Text.Length);
        }
    }

    private void KeepInSight(float x)
    {
        var (rect, place) = (_label!.RectTransform.Rect, _label.RectTransform);
        float by = place.AnchoredPosition.X - _labelHome.X;
        by = Math.Min(by, rect.Max.X - x);
        by = Math.Max(by, rect.X - x);
        place.AnchoredPosition = _labelHome + new Vector2(Math.Min(0, by), 0);
    }

    private TextSpan? GlyphAt(int place)
    {
        foreach (var glyph in _label!.Glyphs)
        {
            place -= Math.Max(1, glyph.Text.Length);
            if (place < 0)
                return glyph;
        }
        return null;
    }

    private (Vector2 Top, float Height) Corner(int place)
    {
        if (GlyphAt(place) is { } next)
            return (new(Sides(next).Start, next.Max.Y), next.Max.Y - next.Min.Y);
        var rect = _label!.RectTransform.Rect;
        if (_label.Glyphs.Count == 0)
        {
            float line = _label.FontSize * 1.2f, column = (int)_label.Alignment % 3 * 0.5f, row = (int)_label.Alignment / 3 * 0.5f;
            return (new(rect.X + rect.Width * column, rect.Max.Y - (rect.Height - line) * row), line);
        }
        var last = _label.Glyphs[^1];
        return last.Text == "\n" ? (new(rect.X, last.Min.Y), last.Max.Y - last.Min.Y) : (new(Sides(last).End, last.Max.Y), last.Max.Y - last.Min.Y);
    }

    /// <summary>The edges of a glyph in reading direction: where the letter begins, and where the next one follows.</summary>
    private static (float Start, float End) Sides(TextSpan glyph) => glyph.Text.Length > 0 && Writing.IsBackwards(glyph.Text[0]) ? (glyph.Max.X, glyph.Min.X) : (glyph.Min.X, glyph.Max.X);

    private int At(PointerEvent e, Vector2 screen) => _label != null && _label.RectTransform.ScreenToLocal(screen, e.Camera, out var at) ? Nearest(at) : _text.Length;

    private int Beside(int lines)
    {
        if (_label == null)
            return _caret;
        var (top, height) = Corner(_caret);
        return Nearest(new(top.X, top.Y + height * (lines - 0.5f)));
    }

    /// <summary>The cursor position nearest to a point: first the line, then the gap between two characters.</summary>
    private int Nearest(Vector2 at)
    {
        var (best, least, place) = (0, new Vector2(float.MaxValue), 0);
        foreach (var glyph in _label!.Glyphs)
        {
            float line = MathF.Max(0, MathF.Max(glyph.Min.Y - at.Y, at.Y - glyph.Max.Y));
            Try(place, line, Sides(glyph).Start);
            place += Math.Max(1, glyph.Text.Length);
            if (glyph.Text != "\n")
                Try(place, line, Sides(glyph).End);
        }
        return Math.Min(best, _text.Length);

        void Try(int place, float line, float x)
        {
            float far = MathF.Abs(x - at.X);
            if (line < least.Y - 0.01f || line <= least.Y + 0.01f && far < least.X)
                (best, least) = (place, new(far, line));
        }
    }
}

/// <summary>Draws the cursor and the selection.</summary>
internal sealed class Caret : Graphic
{
    private readonly List<(Vector2 Min, Vector2 Max)> _selected = [];
    private Vector2 _top;
    private float _height, _width;
    private double _since;

    public void Show(Color color, Vector2 top, float height, float width)
    {
        (Color, _top, _height, _width) = (color, top, height, width);
        _selected.Clear();
        _since = SceneObject.World.RealNow;
        Tint = Color.White;
        Refill();
    }

    public void Add(Vector2 min, Vector2 max) => _selected.Add((min, max));

    public void Blink() => Tint = Color.White.WithAlpha((SceneObject.World.RealNow - _since) % 1 < 0.5 || _selected.Count > 0 ? 1 : 0);

    protected override void Fill(QuadList q)
    {
        q.Use(Sprite.White.Texture);
        var (min, max) = (new Vector2(0.5f), new Vector2(0.5f));
        foreach (var part in _selected)
            q.Add(part.Min, part.Max, min, max, Color.WithAlpha(0.3f));
        if (_width > 0)
            q.Add(_top - new Vector2(_width / 2, _height), _top + new Vector2(_width / 2, 0), min, max, Color);
    }
}
