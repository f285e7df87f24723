/*
 * Draws the interface anew in each frame from plain calls, with no stored widgets. Surfaces go
 * through Shape, which stretches one white pixel over a rectangle and lets a shader draw the form;
 * words and symbols go through Text and Icon. Panels, buttons, badges and tiles stack these from
 * back to front, so the order of calls inside them decides what covers what. Fonts, icons and unit
 * portraits are made at first use and kept by size, so the window must be open before the first
 * call.
 */
namespace Draw;

public enum Face { Head, Strong }
/// <summary>
/// Shape hands the member's number to the shader, so the order here and the shader must agree.
/// </summary>
public enum Kind { Round, Cut, Hexagon }
public enum Tone { Main, Info, Danger, Plain }

/// <summary>Draws the interface. Text and icons are placed by the middle of their capitals, so rows line up without trial.</summary>
public static class Ui
{
    /// <summary>The folder of the font files; set before anything is drawn.</summary>
    public static string Fonts = "content/fonts";
    const string HeadFont = "BebasNeue-Bold.otf", StrongFont = "RobotoCondensed-Bold.ttf", IconFont = "materialdesignicons-webfont.ttf";
    /// <summary>
    /// The icon font's bytes, read once and kept, because each new pair of name and size is drawn
    /// from them.
    /// </summary>
    static byte[]? iconFile;
    static readonly Dictionary<(Face, int), Font> fonts = [];
    static readonly Dictionary<(string, int), Texture2D> pictures = [];
    /// <summary>
    /// Names used by callers, with their characters in the icon font. LoadIcon looks them up
    /// directly, so an unknown name throws.
    /// </summary>
    static readonly Dictionary<string, int> icons = new()
    {
        ["castle"] = 0xF11A, ["fire"] = 0xF238, ["shield"] = 0xF498, ["settings"] = 0xF493, ["ghost"] = 0xF2A0, ["leaf"] = 0xF32A, ["bone"] = 0xF0B9, ["bug"] = 0xF0E4,
        ["biohazard"] = 0xF0A7, ["radioactive"] = 0xF43C, ["weather-night"] = 0xF594, ["sword"] = 0xF4E5, ["heart"] = 0xF2D1, ["run"] = 0xF46E, ["crosshairs"] = 0xF1A3,
        ["flash"] = 0xF241, ["star"] = 0xF4CE, ["store"] = 0xF4DC, ["home"] = 0xF2DC, ["people"] = 0xF00E, ["email"] = 0xF1EE,
        ["coin"] = 0xF178, ["diamond"] = 0xF1C8, ["ticket"] = 0xF516, ["pause"] = 0xF3E4, ["fast"] = 0xF211, ["flag"] = 0xF240, ["check"] = 0xF12C,
        ["lock"] = 0xF33E, ["plus"] = 0xF415, ["trophy"] = 0xF538, ["crown"] = 0xF1A5, ["news"] = 0xF395, ["quests"] = 0xF14C, ["bag"] = 0xF3D7,
        ["next"] = 0xF13E, ["rank"] = 0xF13F, ["eye"] = 0xF208,
        ["pass"] = 0xF124, ["flask"] = 0xF093, ["magic"] = 0xF068, ["leaderboard"] = 0xF41F, ["timer"] = 0xF51B,
    };

    /// <summary>One shape: gradient, border, light along the top edge, soft edge, filled arc from the top clockwise.</summary>
    public static void Shape(Rectangle r, Kind kind, Color top, Color low, float corner = 0, Color edge = default, float border = 0, float sheen = 0, float soft = 0, float arc = 0)
    {
        // The rectangle drawn is larger than the shape by this pad, to leave room for the soft
        // edge: soft 16 gives 26 pixels on each side.
        var (s, pad) = (Shaders.Shape, soft * 1.5f + 2);
        // Each shape has its own shader block. Ending it draws what is waiting, so the values set
        // for the next shape cannot change this one.
        Raylib.BeginShaderMode(s);
        // The shader gets the size without the pad, and the pad separately, since the rectangle it
        // fills includes both.
        Shaders.Set(s, "uSize", new Vector2(r.Width, r.Height)); Shaders.Set(s, "uPad", pad); Shaders.Set(s, "uKind", (float)kind); Shaders.Set(s, "uCorner", corner);
        Shaders.Set(s, "uTop", top); Shaders.Set(s, "uLow", low); Shaders.Set(s, "uEdge", edge); Shaders.Set(s, "uBorder", border);
        Shaders.Set(s, "uSheen", sheen); Shaders.Set(s, "uSoft", soft); Shaders.Set(s, "uArc", arc);
        Raylib.DrawTexturePro(White, new(0, 0, 1, 1), Grow(r, pad), default, 0, Color.White);
        Raylib.EndShaderMode();
    }

    static Texture2D white;
    static Texture2D White
    {
        get
        {
            // Made at first use, because a texture needs an open window. The copy in main memory
            // is freed once it is on the card.
            if (white.Id == 0) { var image = Raylib.GenImageColor(1, 1, Color.White); white = Raylib.LoadTextureFromImage(image); Raylib.UnloadImage(image); }
            return white;
        }
    }

    /// <summary>
    /// Keeps the middle in place. A negative amount shrinks the rectangle, as Portrait does.
    /// </summary>
    public static Rectangle Grow(Rectangle r, float by) => new(r.X - by, r.Y - by, r.Width + by * 2, r.Height + by * 2);
    public static Rectangle Around(float x, float y, float w, float h) => new(x - w / 2, y - h / 2, w, h);

    /// <summary>The standard surface: soft shadow, gradient, fine edge, cut corners.</summary>
    public static void Panel(Rectangle r, Color? edge = null, float corner = Theme.Cut, float alpha = 0.96f, Kind kind = Kind.Cut)
    {
        // The shadow comes first, so that the surface covers all but its rim.
        Shadow(r, kind, corner);
        Shape(r, kind, Theme.PanelHigh.Fade(alpha), Theme.PanelLow.Fade(alpha), corner, edge ?? Theme.Line, 2.5f, 0.10f);
    }

    /// <summary>A well for lists and values inside a panel.</summary>
    public static void Well(Rectangle r, float corner = 10, Kind kind = Kind.Cut) => Shape(r, kind, Theme.Ink.Fade(0.72f), Theme.Night.Fade(0.72f), corner, Theme.Ink, 2);

    /// <summary>
    /// The shadow falls downwards: for a box from 100 to 150 it runs from 106 to 162, and 4 pixels
    /// further out on both sides.
    /// </summary>
    public static void Shadow(Rectangle r, Kind kind = Kind.Cut, float corner = Theme.Cut, float strength = 0.6f) =>
        Shape(new(r.X - 4, r.Y + 6, r.Width + 8, r.Height + 6), kind, Color.Black.Fade(strength), Color.Black.Fade(strength), corner, soft: 16);

    public static void Fill(Rectangle r, Color top, Color low) => Raylib.DrawRectangleGradientV((int)r.X, (int)r.Y, (int)r.Width, (int)r.Height, top, low);

    static Font Load(Face face, int size)
    {
        if (fonts.TryGetValue((face, size), out var font)) return font;
        // The 95 printable ASCII characters, then ×, the en dash, the minus sign, the curly
        // apostrophe and the middle dot. Other characters have no glyph in the font, so new texts
        // that need one must add it here.
        int[] letters = [.. Enumerable.Range(32, 95), 0xD7, 0x2013, 0x2212, 0x2019, 0xB7];
        font = Raylib.LoadFontEx(Path.Combine(Fonts, face == Face.Head ? HeadFont : StrongFont), size, letters, letters.Length);
        Raylib.SetTextureFilter(font.Texture, TextureFilter.Bilinear);
        return fonts[(face, size)] = font;
    }

    /// <summary>An icon as a white picture, cut to its outline.</summary>
    static unsafe Texture2D LoadIcon(string name, int size)
    {
        if (pictures.TryGetValue((name, size), out var picture)) return picture;
        iconFile ??= File.ReadAllBytes(Path.Combine(Fonts, IconFont));
        var letter = icons[name];
        // The array is pinned while native code reads it, so that the garbage collector cannot
        // move it.
        fixed (byte* data = iconFile)
        {
            var glyph = Raylib.LoadFontData(data, iconFile.Length, size, &letter, 1, FontType.Default);
            var image = Raylib.GenImageColor(glyph->Image.Width, glyph->Image.Height, Color.White);
            // The glyph holds only coverage. Used as the alpha of a white image, it lets the draw
            // colour tint the icon freely.
            Raylib.ImageAlphaMask(ref image, glyph->Image);
            // Removes the empty margin, so that Icon can centre what is visible instead of the
            // font's cell.
            Raylib.ImageAlphaCrop(ref image, 0.02f);
            picture = Raylib.LoadTextureFromImage(image);
            Raylib.UnloadImage(image);
            Raylib.UnloadFontData(glyph, 1);
        }
        return pictures[(name, size)] = picture;
    }

    /// <summary>
    /// Pass the same size, face and spacing as to Text, or the measure will not fit what is drawn.
    /// </summary>
    public static float Width(string text, int size, Face face = Face.Strong, float spacing = 0) => Raylib.MeasureTextEx(Load(face, size), text, size, spacing).X;

    /// <summary>Text with its capitals centred on y. Align: 0 left, 0.5 centred, 1 right. Outline draws a dark rim, for text on pictures.</summary>
    public static unsafe void Text(string text, float x, float y, int size, Color color, Face face = Face.Strong, float align = 0, float spacing = 0, float outline = 0, Color? rim = null)
    {
        var font = Load(face, size);
        var h = Raylib.GetGlyphIndex(font, 'H');
        // The letter H stands for all capitals: with y 100, an H that starts 8 below the line's
        // top and is 28 high puts the top at 100 - 8 - 14 = 78. Whole pixels keep the letters
        // sharp.
        var at = new Vector2(MathF.Round(x - Width(text, size, face, spacing) * align), MathF.Round(y - font.Glyphs[h].OffsetY - font.Recs[h].Height / 2));
        // The rim is 16 copies in a circle, moved down by 0.4 of the outline, so an outline of 5
        // reaches 3 up and 7 down. Without an outline there is one copy below, at least 2 pixels
        // lower, and its default colour fades with the text.
        if (outline > 0)
            for (var i = 0; i < 16; i++) { var (s, c) = MathF.SinCos(i * MathF.Tau / 16); Raylib.DrawTextEx(font, text, at + new Vector2(c, s) * outline + new Vector2(0, outline * 0.4f), size, spacing, rim ?? Theme.Ink); }
        else Raylib.DrawTextEx(font, text, at + new Vector2(0, Math.Max(2, size / 20)), size, spacing, rim ?? Theme.Ink.Fade(0.6f * color.A / 255f));
        Raylib.DrawTextEx(font, text, at, size, spacing, color);
    }

    public static void Icon(string name, float x, float y, int size, Color color, float outline = 0, Color? under = null)
    {
        var picture = LoadIcon(name, size);
        var at = new Vector2(MathF.Round(x - picture.Width / 2f), MathF.Round(y - picture.Height / 2f));
        // Twelve copies make the rim. The colour in under counts only when there is no outline.
        if (outline > 0) for (var i = 0; i < 12; i++) { var (s, c) = MathF.SinCos(i * MathF.Tau / 12); Raylib.DrawTextureV(picture, at + new Vector2(c, s) * outline, Theme.Ink); }
        else Raylib.DrawTextureV(picture, at + new Vector2(0, 2), under ?? Theme.Ink.Fade(0.5f * color.A / 255f));
        Raylib.DrawTextureV(picture, at, color);
    }

    /// <summary>A value bar; parts are drawn as sections, risk is the piece an attack would take.</summary>
    public static void Bar(Rectangle r, float value, Color color, int parts = 1, float risk = 0)
    {
        Shape(Grow(r, 3), Kind.Round, Theme.Ink, Theme.Ink, 5);
        // The value is a share from 0 to 1 and is not clamped here; callers keep it in range.
        var full = r with { Width = r.Width * value };
        if (value > 0) Shape(full, Kind.Round, color.Light(0.35f), color.Dark(0.12f), 3);
        // The risk is the right end of the filled part, not an addition to it: on a bar 200 wide,
        // value 0.7 and risk 0.2 mark 100 to 140.
        if (risk > 0) Shape(new(r.X + r.Width * (value - risk), r.Y, r.Width * risk, r.Height), Kind.Round, Color.White, Theme.Gold.Light(0.5f), 2);
        // Lines go only between sections, so 4 parts get 3 lines. They come last, to cut through
        // the fill and the risk alike.
        for (var i = 1; i < parts; i++) Raylib.DrawRectangleRec(new(MathF.Round(r.X + r.Width * i / parts) - 1, r.Y, 2, r.Height), Theme.Ink.Fade(0.75f));
    }

    public static void Button(Rectangle r, string label, Tone tone, string? icon = null, int size = Theme.Heading, Color? ink = null)
    {
        var (top, low, edge, text) = tone switch
        {
            Tone.Main => (Theme.Gold, Theme.GoldLow, Theme.Gold.Light(0.6f), Theme.Hex(0x3A1B05)),
            Tone.Info => (Theme.Own.Light(0.10f), Theme.Own.Dark(0.38f), Theme.Own.Light(0.45f), Theme.Text),
            Tone.Danger => (Theme.Enemy, Theme.Enemy.Dark(0.35f), Theme.Enemy.Light(0.4f), Theme.Text),
            _ => (Theme.PanelHigh.Light(0.10f), Theme.PanelHigh.Dark(0.15f), Theme.Line.Light(0.15f), Theme.Text),
        };
        text = ink ?? text;
        Shadow(r);
        // A darker copy 6 pixels lower shows under the face as the button's thickness, so it
        // reaches below the given rectangle.
        Shape(r with { Y = r.Y + 6 }, Kind.Cut, low.Dark(0.45f), low.Dark(0.6f), Theme.Cut);
        Shape(r, Kind.Cut, top, low, Theme.Cut, edge, 2.5f, 0.22f);
        // Icon and label are centred as one. Without a label the icon counts as 0.84 of the size,
        // twice the 0.42 at which its middle is placed below, so it lands in the button's middle.
        var wide = Width(label, size, Face.Head, 1) + (icon is null ? 0 : label == "" ? size * 0.84f : size + 4);
        var x = r.X + (r.Width - wide) / 2;
        // Dark ink on gold gets a light edge below it, where the other tones get a dark one.
        var under = tone == Tone.Main ? top.Light(0.5f).Fade(0.7f) : Theme.Ink.Fade(0.6f);
        if (icon is not null) { Icon(icon, x + size * 0.42f, r.Y + r.Height / 2, (int)(size * 0.86f), text, under: under); x += size + 4; }
        Text(label, x, r.Y + r.Height / 2, size, text, Face.Head, spacing: 1, rim: under);
    }

    /// <summary>A notification: green for something to gain, with its number.</summary>
    public static void Badge(float x, float y, string text, Color? color = null)
    {
        var c = color ?? Theme.Green;
        // The least width equals the height of 40, so a short number sits in a circle and a longer
        // one in a pill.
        var w = Math.Max(40, Width(text, Theme.Caption) + 22);
        // The rim is 8 larger and 3 lower, so it shows 1 pixel above and 7 below.
        Shape(Around(x, y + 3, w + 8, 48), Kind.Round, Theme.Ink, Theme.Ink, 24);
        Shape(Around(x, y, w, 40), Kind.Round, c.Light(0.25f), c.Dark(0.22f), 20, sheen: 0.1f);
        Text(text, x, y, Theme.Caption, Color.White, align: 0.5f);
    }

    public static void Stars(float x, float y, int lit, int size, Color color, int of = 0)
    {
        // With of left at 0 only lit stars appear. Otherwise dim ones fill up the row, and more
        // lit stars than of are still drawn.
        var n = Math.Max(lit, of);
        // The row is centred on x: three stars stand at -1, 0 and 1 steps, and two at -0.5 and
        // 0.5.
        for (var i = 0; i < n; i++) Icon("star", x + (i - (n - 1) / 2f) * size * 0.86f, y, size, i < lit ? color : Theme.Line.Dark(0.4f), 2.5f);
    }

    /// <summary>The round glyph of an ability, the hexagon of a passive one, the square of an item.</summary>
    public static void Glyph(Rectangle r, string icon, Color color, Kind kind = Kind.Round, float corner = -1)
    {
        // A negative corner asks for the default: half the width makes a circle, other kinds get
        // 8.
        corner = corner < 0 ? kind == Kind.Round ? r.Width / 2 : 8 : corner;
        // The round rim's corner grows by the same 4 as its rectangle, which keeps the rim equally
        // wide all around.
        Shape(Grow(r, 4), kind, Theme.Ink, Theme.Ink, corner + (kind == Kind.Round ? 4 : 0));
        Shape(r, kind, color.Mix(Theme.Night, 0.25f), color.Mix(Theme.Ink, 0.66f), corner, color.Light(0.35f), r.Width / 24, 0.08f);
        Icon(icon, r.X + r.Width / 2, r.Y + r.Height / 2, (int)(r.Width * 0.58f), color.Light(0.78f));
    }

    static readonly Dictionary<(UnitLook, int, int), RenderTexture2D> portraits = [];

    /// <summary>Head and shoulders of a unit without background, rendered once for each size.</summary>
    public static void Unit(Rectangle r, UnitLook look, Color? tint = null, Rectangle? clip = null)
    {
        // Whole pixels, as in the render and the drawing below, so the picture is shown without
        // scaling.
        var key = (look, (int)r.Width, (int)r.Height);
        if (!portraits.TryGetValue(key, out var picture))
        {
            // The height the camera looks at and how much height it shows there, chosen for each
            // build so that the head and shoulders fill the tile.
            var (height, span) = look.Plan switch
            {
                Plan.Pack => (0.6f, 2.0f), Plan.Walker => (1.5f, 3.0f), Plan.Platform => (1.2f, 3.0f), Plan.Brute => (2.55f, 2.2f), Plan.Flyer => (3.05f, 1.9f), Plan.Heavy => (2.65f, 1.9f), _ => (2.48f, 1.65f),
            };
            var scene = new Scene(Mood.Stage);
            scene.Add(UnitModel.Get(look), Matrix4x4.CreateRotationY(-0.42f));
            var target = new Vector3(0, height, 0);
            // The camera is about 14.2 away, so half the span over 14.2 is the tangent of half the
            // angle: a span of 1.65 in a square tile gives about 6.7 degrees. Tall tiles widen the
            // angle, so that the sides are not cut off.
            scene.Look(target + new Vector3(0, 2.6f, 14), target, 2 * MathF.Atan(span * Math.Max(1, r.Height / r.Width * 0.92f) / 2 / 14.2f) * 180 / MathF.PI, r.Width / r.Height);
            portraits[key] = picture = scene.Render((int)r.Width, (int)r.Height, cutOut: true);
        }
        if (clip is { } c) Raylib.BeginScissorMode((int)c.X, (int)c.Y, (int)c.Width, (int)c.Height);
        // The picture's colours are taken as already multiplied by their alpha; ordinary blending
        // would multiply them again and darken the soft edges.
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        Raylib.DrawTexturePro(picture.Texture, new(0, 0, picture.Texture.Width, -picture.Texture.Height), new(MathF.Round(r.X), MathF.Round(r.Y), (int)r.Width, (int)r.Height), default, 0, tint ?? Color.White);
        Scene.Over();
        // Ended only if it was begun; left on, it would cut off what is drawn next.
        if (clip is not null) Raylib.EndScissorMode();
    }

    /// <summary>A small unit tile: rarity or side as frame, faction as background.</summary>
    public static void Portrait(Rectangle r, UnitLook look, Color frame, bool spent = false)
    {
        Shadow(r, corner: 10, strength: 0.45f);
        var back = look.Faction.Main;
        Shape(r, Kind.Cut, back.Mix(Theme.Night, 0.45f), back.Mix(Theme.Ink, 0.82f), 10);
        // The unit stays 3 pixels inside the tile, under the frame drawn next. The grey tint
        // multiplies its colours and so darkens a spent one.
        Unit(Grow(r, -3), look, spent ? new Color(110, 116, 140, 255) : null);
        // The fill is fully transparent, so this pass adds only the frame, over the unit's edges.
        Shape(r, Kind.Cut, default, default, 10, frame, 4.5f);
    }
}
