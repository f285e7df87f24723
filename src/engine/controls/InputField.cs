namespace Engine;

/// <summary>A text that the keys write. A tap opens it; a tap elsewhere, the enter key and the escape key close it.</summary>
[StepIn(Phase.Pointer)]
public class InputField : Selectable, IPointerClick, IBeginDrag, IDrag, IEndDrag, ISubmit
{
    [Setting] string text = "";
    [Setting] TextLabel? label, placeholder;
    string textBefore = "";
    Vector2 labelHome;
    int caret, anchor;
    Caret? mark;

    public string Text { get => text; set => Write(value ?? "", true); }

    /// <summary>Characters that fit, or 0 for any number.</summary>
    public int Limit { get; set; }

    /// <summary>Between which characters the next one goes.</summary>
    [State]
    public int Caret
    {
        get => caret;
        set
        {
            caret = anchor = Math.Clamp(value, 0, text.Length);
            ShowCaret();
        }
    }

    /// <summary>The other end of the selected part; equal to <see cref="Caret"/> where nothing is selected.</summary>
    [State]
    public int SelectionStart
    {
        get => anchor;
        set
        {
            anchor = Math.Clamp(value, 0, text.Length);
            ShowCaret();
        }
    }

    /// <summary>The enter key still submits; with shift or control it breaks the line.</summary>
    public bool MultiLine { get; set; }

    /// <summary>Whoever has written one text will write the next.</summary>
    public bool StaysOpen { get; set; }

    /// <summary>The text can be selected and copied only.</summary>
    public bool ReadOnly { get; set; }

    /// <summary>Shows only how long it is.</summary>
    public bool Secret { get; set; }
    public bool Focused { get; private set; }

    /// <summary>The last edit was given up: the text is what it was before.</summary>
    public bool Cancelled { get; private set; }

    public TextLabel Label
    {
        get => label!;
        set
        {
            label = value;
            Show();
        }
    }

    /// <summary>Shown while there is no text.</summary>
    public TextLabel Placeholder
    {
        get => placeholder!;
        set
        {
            placeholder = value;
            Show();
        }
    }

    public Signal<string> Changed { get; } = new();
    public Signal<string> Submitted { get; } = new();
    public Signal<string> Ended { get; } = new();

    /// <summary>It was selected.</summary>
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
        // It refused.
        if (!IsSelected)
            EventRouter.Selected = null;
    }

    public void Deactivate()
    {
        if (!Focused)
            return;
        Focused = false;
        if (label != null)
            label.RectTransform.AnchoredPosition = labelHome;
        ShowCaret();
        if (EventRouter.Selected == SceneObject)
            EventRouter.Selected = null;
        Ended.Send(text);
    }

    public override void OnSelect(PointerEvent e)
    {
        base.OnSelect(e);
        if (!Works)
            return;
        Begin();
        Focus.Send(text);
    }

    public override void OnDeselect(PointerEvent e)
    {
        base.OnDeselect(e);
        Deactivate();
    }

    /// <summary>Not the press: that may begin the drag of a list.</summary>
    public virtual void OnPointerClick(PointerEvent e)
    {
        if (e.Dragging)
            return;
        bool open = Focused;
        Activate();
        if (Focused && (open || text.Length > 0))
            Caret = At(e);
    }

    public virtual void OnBeginDrag(PointerEvent e)
    {
        if (Focused)
            Caret = At(e);
    }

    public virtual void OnDrag(PointerEvent e)
    {
        if (!Focused)
            return;
        caret = At(e);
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
        // An open entry bar reads the same keys.
        if (!Focused || ScreenKeyboard.Shown)
            return;
        ReadKeys();
        if (Focused)
            mark?.Blink();
    }

    private protected override void Refresh()
    {
        base.Refresh();
        if (Focused && !Works)
            Deactivate();
    }

    void Begin()
    {
        if (Focused)
            return;
        (Focused, Cancelled, textBefore) = (true, false, text);
        labelHome = label != null ? label.RectTransform.AnchoredPosition : default;
        Caret = text.Length;
    }

    void ReadKeys()
    {
        bool control = Devices.KeyHeld(Key.LeftControl) || Devices.KeyHeld(Key.RightControl) || Devices.KeyHeld(Key.LeftCommand) || Devices.KeyHeld(Key.RightCommand);
        bool shift = Devices.KeyHeld(Key.LeftShift) || Devices.KeyHeld(Key.RightShift);
        if (!control && Devices.Typed.Length > 0)
            Insert(Devices.Typed);
        if (Devices.KeyPressed(Key.Escape))
        {
            Cancelled = true;
            Write(textBefore, true);
            Deactivate();
            return;
        }
        if (Devices.KeyPressed(Key.Enter) || Devices.KeyPressed(Key.KeypadEnter))
        {
            if (MultiLine && (shift || control))
                Insert("\n");
            else
            {
                Submitted.Send(text);
                if (!StaysOpen)
                    Deactivate();
                return;
            }
        }
        if (Devices.KeyTyped(Key.Backspace))
            Remove(control ? WordFrom(caret, -1) : Next(caret, -1));
        if (Devices.KeyTyped(Key.Delete))
            Remove(control ? WordFrom(caret, 1) : Next(caret, 1));
        if (Devices.KeyTyped(Key.Left))
            Move(!shift && caret != anchor ? Math.Min(caret, anchor) : control ? WordFrom(caret, -1) : Next(caret, -1), shift);
        if (Devices.KeyTyped(Key.Right))
            Move(!shift && caret != anchor ? Math.Max(caret, anchor) : control ? WordFrom(caret, 1) : Next(caret, 1), shift);
        if (Devices.KeyTyped(Key.Up))
            Move(MultiLine ? Beside(1) : 0, shift);
        if (Devices.KeyTyped(Key.Down))
            Move(MultiLine ? Beside(-1) : text.Length, shift);
        if (Devices.KeyTyped(Key.Home))
            Move(control || caret == 0 ? 0 : text.LastIndexOf('\n', caret - 1) + 1, shift);
        if (Devices.KeyTyped(Key.End))
            Move(control || text.IndexOf('\n', caret) is not (>= 0 and var end) ? text.Length : end, shift);
        if (!control)
            return;
        if (Devices.KeyPressed(Key.A))
        {
            anchor = 0;
            Move(text.Length, true);
        }
        if ((Devices.KeyPressed(Key.C) || Devices.KeyPressed(Key.X)) && caret != anchor && !Secret)
        {
            Devices.Clipboard = text[Math.Min(caret, anchor)..Math.Max(caret, anchor)];
            if (Devices.KeyPressed(Key.X))
                Insert("");
        }
        if (Devices.KeyTyped(Key.V))
            Insert(Devices.Clipboard.ReplaceLineEndings("\n"));
    }

    /// <summary>Takes the place of what is selected.</summary>
    void Insert(string what)
    {
        if (ReadOnly)
            return;
        var (first, end) = (Math.Min(caret, anchor), Math.Max(caret, anchor));
        what = string.Concat(what.Select(c => c == '\n' && !MultiLine ? ' ' : c).Where(c => c == '\n' || !char.IsControl(c)));
        if (Limit > 0)
            what = Cut(what, Math.Max(0, Limit - (text.Length - (end - first))));
        if (what.Length == 0 && first == end)
            return;
        var whole = string.Concat(text.AsSpan(0, first), what, text.AsSpan(end));
        caret = anchor = first + what.Length;
        Write(whole, true);
    }

    void Remove(int to)
    {
        if (caret == anchor)
            anchor = to;
        Insert("");
    }

    void Move(int to, bool select)
    {
        caret = to;
        if (!select)
            anchor = to;
        ShowCaret();
    }

    void Write(string value, bool tell)
    {
        if (Limit > 0)
            value = Cut(value, Limit);
        if (value == text)
            return;
        text = value;
        (caret, anchor) = (Math.Min(caret, text.Length), Math.Min(anchor, text.Length));
        Show();
        if (tell)
            Changed.Send(text);
    }

    static string Cut(string s, int length) => s.Length <= length ? s : s[..(length > 0 && char.IsHighSurrogate(s[length - 1]) ? length - 1 : length)];

    /// <summary>The next place without half a character.</summary>
    int Next(int from, int by)
    {
        int to = Math.Clamp(from + by, 0, text.Length);
        return to > 0 && to < text.Length && char.IsLowSurrogate(text[to]) ? to + by : to;
    }

    int WordFrom(int from, int by)
    {
        bool Blank(int at) => char.IsWhiteSpace(text[by < 0 ? at - 1 : at]);
        bool Inside(int at) => by < 0 ? at > 0 : at < text.Length;
        while (Inside(from) && Blank(from))
            from += by;
        while (Inside(from) && !Blank(from))
            from += by;
        return from;
    }

    void Show()
    {
        if (label != null)
        {
            // What people write is shown as it is.
            label.RichText = false;
            label.Text = Secret ? new('*', text.Length) : text;
        }
        if (placeholder != null)
            placeholder.Enabled = text.Length == 0;
        ShowCaret();
    }

    void ShowCaret()
    {
        if (!Focused || label == null)
        {
            mark?.SceneObject.SetActive(false);
            return;
        }
        if (mark == null)
        {
            mark = new SceneObject("Caret", typeof(Caret)).Get<Caret>()!;
            mark.Transform.SetParent(label.Transform, false);
            (mark.RectTransform.AnchorMin, mark.RectTransform.AnchorMax, mark.RectTransform.SizeDelta) = (default, Vector2.One, default);
            mark.RaycastTarget = false;
        }
        mark.SceneObject.SetActive(true);
        var at = Corner(caret);
        if (!MultiLine)
            KeepInSight(at.Top.X);
        mark.Show(label.Color, at.Top, at.Height, ReadOnly ? 0 : label.FontSize * 0.06f);
        for (int i = Math.Min(caret, anchor), end = Math.Max(caret, anchor); i < end; i++)
            if (GlyphAt(i) is { } glyph)
                mark.Add(glyph.Min, glyph.Max);
    }

    void KeepInSight(float x)
    {
        var (rect, place) = (label!.RectTransform.Rect, label.RectTransform);
        float by = place.AnchoredPosition.X - labelHome.X;
        by = Math.Min(by, rect.Max.X - x);
        by = Math.Max(by, rect.X - x);
        place.AnchoredPosition = labelHome + new Vector2(Math.Min(0, by), 0);
    }

    TextSpan? GlyphAt(int place)
    {
        foreach (var glyph in label!.Glyphs)
        {
            place -= Math.Max(1, glyph.Text.Length);
            if (place < 0)
                return glyph;
        }
        return null;
    }

    (Vector2 Top, float Height) Corner(int place)
    {
        if (GlyphAt(place) is { } next)
            return (new(Sides(next).Start, next.Max.Y), next.Max.Y - next.Min.Y);
        var rect = label!.RectTransform.Rect;
        if (label.Glyphs.Count == 0)
        {
            float line = label.FontSize * 1.2f, column = (int)label.Alignment % 3 * 0.5f, row = (int)label.Alignment / 3 * 0.5f;
            return (new(rect.X + rect.Width * column, rect.Max.Y - (rect.Height - line) * row), line);
        }
        var last = label.Glyphs[^1];
        return last.Text == "\n" ? (new(rect.X, last.Min.Y), last.Max.Y - last.Min.Y) : (new(Sides(last).End, last.Max.Y), last.Max.Y - last.Min.Y);
    }

    /// <summary>Where one begins to read a letter, and where the next one follows.</summary>
    static (float Start, float End) Sides(TextSpan glyph) => glyph.Text.Length > 0 && Writing.IsBackwards(glyph.Text[0]) ? (glyph.Max.X, glyph.Min.X) : (glyph.Min.X, glyph.Max.X);

    int At(PointerEvent e) => label != null && label.RectTransform.ScreenToLocal(e.Position, e.Camera, out var at) ? Nearest(at) : text.Length;

    int Beside(int lines)
    {
        if (label == null)
            return caret;
        var (top, height) = Corner(caret);
        return Nearest(new(top.X, top.Y + height * (lines - 0.5f)));
    }

    /// <summary>First the line, then the gap between two characters of it.</summary>
    int Nearest(Vector2 at)
    {
        var (best, least, place) = (0, new Vector2(float.MaxValue), 0);
        foreach (var glyph in label!.Glyphs)
        {
            float line = MathF.Max(0, MathF.Max(glyph.Min.Y - at.Y, at.Y - glyph.Max.Y));
            Try(place, line, Sides(glyph).Start);
            place += Math.Max(1, glyph.Text.Length);
            if (glyph.Text != "\n")
                Try(place, line, Sides(glyph).End);
        }
        return Math.Min(best, text.Length);

        void Try(int place, float line, float x)
        {
            float far = MathF.Abs(x - at.X);
            if (line < least.Y - 0.01f || line <= least.Y + 0.01f && far < least.X)
                (best, least) = (place, new(far, line));
        }
    }
}

/// <summary>Where the next character goes, and what is selected.</summary>
sealed class Caret : Graphic
{
    readonly List<(Vector2 Min, Vector2 Max)> selected = [];
    Vector2 top;
    float height, width;
    double since;

    public void Show(Color color, Vector2 top, float height, float width)
    {
        (Color, this.top, this.height, this.width) = (color, top, height, width);
        selected.Clear();
        since = SceneObject.World.RealNow;
        Tint = Color.White;
        Refill();
    }

    public void Add(Vector2 min, Vector2 max) => selected.Add((min, max));

    public void Blink() => Tint = Color.White.WithAlpha((SceneObject.World.RealNow - since) % 1 < 0.5 || selected.Count > 0 ? 1 : 0);

    protected override void Fill(QuadList q)
    {
        q.Use(Sprite.White.Texture);
        var (min, max) = (new Vector2(0.5f), new Vector2(0.5f));
        foreach (var part in selected)
            q.Add(part.Min, part.Max, min, max, Color.WithAlpha(0.3f));
        if (width > 0)
            q.Add(top - new Vector2(width / 2, height), top + new Vector2(width / 2, 0), min, max, Color);
    }
}
