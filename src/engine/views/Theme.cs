using System.Collections.Concurrent;
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Engine.Views;

/// <summary>
/// The look of the interface: palette, type sizes, icons, and styles by name. A style "a.b" takes what it does not set from the style "a". The theme is read from content/art/theme.json, and again whenever that file changes.
/// </summary>
public static class Theme
{
    /// <summary>Reads the theme in advance, on any thread, so that the first style need not wait.</summary>
    public static void ReadAhead() => ThemeFile.Read(ThemeState.Path, File.GetLastWriteTimeUtc(ThemeState.Path));

    /// <summary>A colour by its name in the palette or by six hexadecimal digits. It may end in +30 for lighter, -30 for darker or /30 for more transparent, in percent.</summary>
    public static Color Color(string name) => Now.Color(name);

    /// <summary>A type size by name.</summary>
    public static float Size(string name) => Now.Size(name);

    /// <summary>A white icon, which can be coloured. None for an unknown name.</summary>
    public static Sprite? Icon(string name) => Now.Icon(name);

    /// <summary>The names of all icons.</summary>
    public static IReadOnlyList<string> Icons => Now.Icons;

    public static bool HasIcon(string name) => Now.HasIcon(name);

    /// <summary>
    /// How much of each pixel of a square an icon covers, for pictures that are composed of several things. Rows run from the bottom up. Where no icon has the name, its letters are drawn instead.
    /// </summary>
    public static float[] Cover(string icon, int size) => Now.Cover(icon, size);

    /// <summary>The background that a style draws, or none.</summary>
    public static Sprite? Sprite(string style) => Now.Sprite(style);

    public static bool Has(string style) => Now.Has(style);

    internal static void Apply(Component c, string style) => Now.Apply(c.SceneObject, style);

    private static ThemeState Now => World.Current.Part<ThemeState>();
}

/// <summary>What a style sets; everything else stays as it is.</summary>
internal sealed class StyleSheet
{
    /// <summary>One of "plain", "cut", "round" and "hexagon".</summary>
    public string? Shape { get; set; }
    public string? Top { get; set; }
    public string? Low { get; set; }
    public string? Edge { get; set; }
    public float? Border { get; set; }
    public float? Corner { get; set; }
    public float? Sheen { get; set; }
    public float? Shadow { get; set; }

    /// <summary>The height of the side that is seen below a raised face.</summary>
    public float? Lip { get; set; }

    /// <summary>The colour of a text, or of a plain graphic.</summary>
    public string? Color { get; set; }
    public string? Font { get; set; }
    public string? Size { get; set; }

    /// <summary>The smallest size to which a text shrinks to fit.</summary>
    public string? Least { get; set; }
    public Align? Align { get; set; }
    public string? Outline { get; set; }
    public float? OutlineWidth { get; set; }
    public bool? Wrap { get; set; }

    /// <inheritdoc cref="TextLabel.LineSpacing"/>
    public float? Lines { get; set; }

    /// <summary>The style whose background a control shows while it is switched off.</summary>
    public string? Off { get; set; }

    /// <summary>The style of the texts inside the object.</summary>
    public string? Text { get; set; }
    public string? TextColor { get; set; }

    // The sizes that the object asks of layouts.
    public float? Width { get; set; }
    public float? Height { get; set; }
    public float? MinWidth { get; set; }
    public float? MinHeight { get; set; }
    public float? Grow { get; set; }
    public bool? Aspect { get; set; }
    public float? Pad { get; set; }
    public float? Space { get; set; }

    private static readonly System.Reflection.PropertyInfo[] _all = typeof(StyleSheet).GetProperties();

    public StyleSheet Over(StyleSheet below)
    {
        var both = new StyleSheet();
        foreach (var p in _all)
            p.SetValue(both, p.GetValue(this) ?? p.GetValue(below));
        return both;
    }
}

internal sealed class ThemeFile
{
    private static readonly JsonSerializerOptions _options = new()
    {
        PropertyNameCaseInsensitive = true, ReadCommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow, Converters = { new JsonStringEnumConverter() },
    };

    private static readonly ConcurrentDictionary<(string, DateTime), ThemeFile?> _read = new();

    public sealed record Words(string? Color, bool Bold, float Size = 1, bool Upper = false);

    public Dictionary<string, string> Palette { get; set; } = [];
    public Dictionary<string, float> Sizes { get; set; } = [];
    public Dictionary<string, string> Fonts { get; set; } = [];
    public Dictionary<string, string> Icons { get; set; } = [];

    /// <summary>The styles that the tag "style" in a text can name.</summary>
    public Dictionary<string, Words> Texts { get; set; } = [];
    public Dictionary<string, StyleSheet> Styles { get; set; } = [];

    /// <summary>Reads the theme; none, with an error in the log, when the file is missing or damaged.</summary>
    public static ThemeFile? Read(string path, DateTime written) => _read.GetOrAdd((path, written), static key =>
    {
        try
        {
            return JsonSerializer.Deserialize<ThemeFile>(File.ReadAllBytes(key.Item1), _options);
        }
        catch (Exception e) when (e is IOException or JsonException or UnauthorizedAccessException)
        {
            Log.Write(LogKind.Error, $"The theme {key.Item1} cannot be used: {e.Message}");
            return null;
        }
    });
}

internal sealed class ThemeState : IPhased
{
    private const float LookEvery = 1;

    internal static readonly string Path = System.IO.Path.Combine(ContentFolder.Of("art"), "theme.json");

    private readonly Dictionary<string, StyleSheet> _sheets = [];
    private readonly Dictionary<string, Sprite?> _sprites = [], _icons = [];
    private ShapeSheet _shapes = new();
    private ThemeFile _file = new();
    private DateTime _written;
    private double _lookedAt;

    public ThemeState() => Load(File.GetLastWriteTimeUtc(Path));

    public Phase Phase => Phase.Devices;

    public void Step()
    {
        double now = World.Current.RealNow;
        if (now - _lookedAt < LookEvery)
            return;
        _lookedAt = now;
        var changed = File.GetLastWriteTimeUtc(Path);
        if (changed != _written && Load(changed))
            Restyle();
    }

    public bool Has(string style) => _file.Styles.ContainsKey(style);

    public StyleSheet Sheet(string name)
    {
        if (_sheets.TryGetValue(name, out var known))
            return known;
        int dot = name.LastIndexOf('.');
        var below = dot > 0 ? Sheet(name[..dot]) : new StyleSheet();
        if (!_file.Styles.TryGetValue(name, out var own) && dot <= 0)
            Log.Write(LogKind.Warning, $"The theme has no style named \"{name}\".");
        return _sheets[name] = own is null ? below : own.Over(below);
    }

    public Color Color(string expression)
    {
        int end = expression.AsSpan().IndexOfAny('+', '-', '/');
        string name = end < 0 ? expression : expression[..end];
        string digits = _file.Palette.GetValueOrDefault(name, name);
        if (!int.TryParse(digits, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out int rgb))
        {
            Log.Write(LogKind.Warning, $"The theme has no colour named \"{name}\".");
            rgb = 0xFF00FF;
        }
        var color = Engine.Color.Rgb(rgb);
        while (end >= 0 && end < expression.Length)
        {
            int next = expression.AsSpan(end + 1).IndexOfAny('+', '-', '/') is >= 0 and var more ? end + 1 + more : expression.Length;
            float part = float.Parse(expression.AsSpan(end + 1, next - end - 1), CultureInfo.InvariantCulture) / 100;
            color = expression[end] switch
            {
                '+' => Engine.Color.Lerp(color, Engine.Color.White, part),
                '-' => Engine.Color.Lerp(color, Color("ink"), part),
                _ => color.WithAlpha(part),
            };
            end = next;
        }
        return color;
    }

    public float Size(string name) =>
        _file.Sizes.TryGetValue(name, out float size) || float.TryParse(name, CultureInfo.InvariantCulture, out size) ? size : 30;

    public IReadOnlyList<string> Icons => [.. _file.Icons.Keys];
    public bool HasIcon(string name) => _file.Icons.ContainsKey(name);

    public Sprite? Icon(string name)
    {
        if (_icons.TryGetValue(name, out var known))
            return known;
        Sprite? made = null;
        if (_file.Icons.TryGetValue(name, out string? code) && _file.Fonts.TryGetValue("icon", out string? font)
            && int.TryParse(code, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out int letter) && Font.Load(font).Find(letter) is var (face, glyph) && glyph != 0)
        {
            var cell = GlyphSheet.Current.Get(face, glyph, GlyphSheet.Pixels(96), 0);
            if (cell.Page is not null)
                made = new Sprite(cell.Page, new Rect(cell.X, cell.Y, cell.Width, cell.Height), default) { Name = name };
        }
        else if (name != "") Log.Write(LogKind.Warning, $"The theme has no sign named \"{name}\".");
        return _icons[name] = made;
    }

    public float[] Cover(string icon, int size)
    {
        var result = new float[size * size];
        bool sign = _file.Icons.TryGetValue(icon, out string? code) && int.TryParse(code, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out _);
        if (!_file.Fonts.TryGetValue(sign ? "icon" : "head", out string? font))
            return result;
        string text = sign ? char.ConvertFromUtf32(int.Parse(code!, NumberStyles.HexNumber, CultureInfo.InvariantCulture)) : icon;
        // Letters are scaled to fill the width, since capitals together are wider than high.
        float pixels = sign ? size : size * 1.25f / MathF.Max(1, text.Length * 0.62f), pen = 0;
        var glyphs = new List<(GlyphPicture Picture, float Pen)>();
        foreach (var letter in text.EnumerateRunes())
        {
            var (face, glyph) = Font.Load(font).Find(letter.Value);
            glyphs.Add((face.Paint(glyph, pixels, 0), pen));
            pen += face.Advance(glyph) * pixels;
        }
        glyphs.RemoveAll(g => g.Picture.Pixels is null);
        if (glyphs.Count == 0)
            return result;
        float left = glyphs.Min(g => g.Pen + g.Picture.Left), right = glyphs.Max(g => g.Pen + g.Picture.Left + g.Picture.Width);
        float top = glyphs.Max(g => g.Picture.Top), low = glyphs.Min(g => g.Picture.Top - g.Picture.Height);
        var shift = new Vector2(size - left - right, size - top - low) / 2;
        foreach (var (p, at) in glyphs)
            for (int row = 0; row < p.Height; row++)
                for (int column = 0; column < p.Width; column++)
                {
                    int x = (int)MathF.Round(at + p.Left + shift.X) + column, y = (int)MathF.Round(p.Top + shift.Y) - 1 - row;
                    if (x >= 0 && y >= 0 && x < size && y < size)
                        result[y * size + x] = MathF.Max(result[y * size + x], p.Pixels![row * p.Width + column] / 255f);
                }
        return result;
    }

    public Sprite? Sprite(string style)
    {
        if (_sprites.TryGetValue(style, out var known))
            return known;
        var s = Sheet(style);
        Sprite? made = s.Shape switch
        {
            null => null,
            "plain" => Engine.Sprite.White,
            _ => _shapes.Get(new ShapeLook(
                s.Shape, Color(s.Top ?? "panelHigh"), Color(s.Low ?? s.Top ?? "panelLow"), Color(s.Edge ?? "ink/0"),
                s.Edge is null ? 0 : s.Border ?? 0, s.Corner ?? 0, s.Sheen ?? 0, s.Shadow ?? 0, s.Lip ?? 0, Color("ink"))),
        };
        if (made is { Name: "" })
            made.Name = style;
        return _sprites[style] = made;
    }

    /// <summary>Applies a style to everything on the object that it speaks of, and to the texts inside that have no style of their own.</summary>
    public void Apply(SceneObject o, string name)
    {
        var s = Sheet(name);
        o.Style = name;
        var background = Sprite(name);
        for (int i = 0; i < o.Components.Count; i++)
            switch (o.Components[i])
            {
                case TextLabel label:
                    Write(label, s, s.Color);
                    break;
                case Image image:
                    if (background is not null)
                        (image.Sprite, image.Kind) = (background, background.Border == default ? ImageKind.Simple : ImageKind.Sliced);
                    if (s.Color is not null)
                        image.Color = Color(s.Color);
                    // A background fills its rectangle, so it need not keep its proportions.
                    image.KeepAspect = s.Aspect ?? (background is null && image.KeepAspect);
                    break;
                case Selectable control when s.Off is not null:
                    control.Off = s.Off == "" ? null : Sprite(s.Off);
                    break;
                case Graphic graphic when s.Color is not null:
                    graphic.Color = Color(s.Color);
                    break;
                case LayoutGroup group:
                    group.Padding = s.Pad is { } pad ? new Edges(pad) : group.Padding;
                    if (group is LineLayout line)
                        line.Spacing = s.Space ?? line.Spacing;
                    break;
            }
        if (s.Text is not null)
            foreach (var label in o.GetInChildren<TextLabel>(true))
                if (label.SceneObject.Style == "" && label.SceneObject != o)
                    Write(label, Sheet(s.Text), s.TextColor ?? Sheet(s.Text).Color);
        if ((s.Width ?? s.Height ?? s.MinWidth ?? s.MinHeight ?? s.Grow) is null)
            return;
        var wish = o.GetOrAddComponent<LayoutElement>();
        (wish.PreferredWidth, wish.PreferredHeight) = (s.Width ?? wish.PreferredWidth, s.Height ?? wish.PreferredHeight);
        (wish.MinWidth, wish.MinHeight) = (s.MinWidth ?? wish.MinWidth, s.MinHeight ?? wish.MinHeight);
        wish.FlexibleWidth = s.Grow ?? wish.FlexibleWidth;
    }

    private void Write(TextLabel label, StyleSheet s, string? color)
    {
        if (s.Font is not null && _file.Fonts.TryGetValue(s.Font, out string? font))
            label.Font = Font.Load(font);
        if (s.Size is not null)
            (label.FontSize, label.MaxSize) = (Size(s.Size), s.Least is null ? 0 : Size(s.Size));
        if (s.Least is not null)
            label.MinSize = Size(s.Least);
        if (color is not null)
            label.Color = Color(color);
        label.Alignment = s.Align ?? label.Alignment;
        label.Wrap = s.Wrap ?? false;
        label.LineSpacing = s.Lines ?? 1;
        if (s.Outline is not null)
            (label.OutlineColor, label.OutlineWidth) = (Color(s.Outline), s.OutlineWidth ?? 2);
    }

    private bool Load(DateTime time)
    {
        _written = time;
        if (ThemeFile.Read(Path, time) is not { } read)
            return false;
        _file = read;
        _sheets.Clear();
        _sprites.Clear();
        _icons.Clear();
        _shapes = new();
        foreach (var (name, words) in _file.Texts)
            TextStyle.Define(name, new(words.Color is null ? null : Color(words.Color), words.Bold, words.Size, words.Upper));
        return true;
    }

    private void Restyle()
    {
        var world = World.Current;
        var all = world.Rent();
        foreach (var scene in (Scene[])[.. world.Scenes, world.Kept, world.Templates])
            foreach (var root in scene.Objects)
                root.Transform.AddTree(all);
        foreach (var o in all)
            if (o.Style != "")
                Apply(o, o.Style);
        world.Return(all);
    }
}
