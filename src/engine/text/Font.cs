using System.Collections.Concurrent;

namespace Engine;

/// <summary>A font file. Measures are in em: factors of the type size.</summary>
public sealed class Font : Asset
{
    /// <summary>How much wider a bold letter is than a plain one, in em, where the file has no bold form.</summary>
    internal const float BoldGrowth = 0.03f;

    private const string EastAsia = "WenQuanYiMicroHei.ttf";

    /// <summary>
    /// Fonts for the names of players from everywhere, by the first character of each script. A font is read only when somebody has such a name; characters before the first entry are in the game's own fonts.
    /// </summary>
    private static readonly (int First, string File)[] _otherScripts =
    [
        (0x1100, EastAsia), (0x10A0, "NotoSansGeorgian-Bold.ttf"), (0xE80, EastAsia), (0xE00, "NotoSansThai-Bold.ttf"), (0x780, EastAsia), (0x600, "NotoSansArabic-Bold.ttf"), (0x590, "NotoSansHebrew-Bold.ttf"),
        (0x530, "NotoSansArmenian-Bold.ttf"),
    ];

    /// <summary>Used where no other font is set. Until one is, the font for sentences that comes with the game.</summary>
    public static Font Default
    {
        get => PerWorld<Shared>.Current.Default ??= Load("RobotoCondensed-Bold.ttf");
        set => PerWorld<Shared>.Current.Default = value;
    }

    /// <summary>Fonts that are asked in order for glyphs which a label's font lacks, such as those of a language in another script.</summary>
    public static List<Font> Fallbacks => PerWorld<Shared>.Current.Fallbacks;

    private static readonly ConcurrentDictionary<string, FontFile?> _files = new();
    private static readonly ConcurrentDictionary<string, string> _faults = new();
    private readonly FontFile? _file;

    /// <summary>A font of this file's bytes; throws an <see cref="InvalidDataException"/> when they are damaged.</summary>
    public Font(string name, byte[] data) : this(name, new FontFile(data)) { }

    private Font(string name, FontFile? file)
    {
        (Name, _file, IsThin) = (name, file, name == Path.GetFileNameWithoutExtension(EastAsia));
        if (file == null) return;
        CapHeight = file.CapHeight / (float)file.UnitsPerEm;
        // Equal room above and below the capitals, so that a line stands in the middle of its row without trial.
        var room = Math.Max(file.Ascent - file.CapHeight, file.Descent) / (float)file.UnitsPerEm;
        (LineHeight, Ascent) = (CapHeight + 2 * room, CapHeight + room);
    }

    /// <summary>
    /// Loads a font by its path, or by its name in the game's folder of fonts. If the file is missing or damaged, the log says so once and the default font takes its place. Without the file of the default font, all letters are plain boxes.
    /// </summary>
    public static Font Load(string path)
    {
        var shared = PerWorld<Shared>.Current;
        if (shared.Loaded.TryGetValue(path, out var font)) return font;
        var file = _files.GetOrAdd(path, Open);
        if (file != null) return shared.Loaded[path] = new Font(Path.GetFileNameWithoutExtension(path), file);
        Log.Write(LogKind.Error, $"The font {path} cannot be used: {_faults[path]}. Another one takes its place.");
        return shared.Loaded[path] = shared.Default ?? (path == "RobotoCondensed-Bold.ttf" ? new Font("Boxes", (FontFile?)null) : Default);
    }

    private static FontFile? Open(string path)
    {
        try
        {
            return new FontFile(File.ReadAllBytes(File.Exists(path) ? path : Path.Combine(_folder.Value, path)));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            _faults[path] = e is FileNotFoundException or DirectoryNotFoundException ? "there is no such file" : e.Message;
            return null;
        }
    }

    private static readonly Lazy<string> _folder = new(() => ContentFolder.Of("fonts"));

    /// <summary>Whether the font has no bold form. Its plain letters would be hard to read beside the game's own, which are bold, so they are made bolder.</summary>
    internal bool IsThin { get; }
    internal float LineHeight { get; } = 1.2f;

    /// <summary>From the top of a line to its baseline.</summary>
    internal float Ascent { get; } = 0.95f;
    internal float CapHeight { get; } = 0.7f;

    internal bool Has(int character) => _file == null ? character < 128 : _file.Glyph(character) != 0;

    /// <summary>The first font that has the character: this one, the fallbacks, the default, the one for other scripts. The sign for a missing glyph when none has it.</summary>
    internal (Font Font, int Glyph) Find(int character)
    {
        if (character < ' ' || character is 0xA0 or >= 0x2000 and <= 0x200B or 0x202F or 0x3000 && !Has(character)) character = ' ';
        if (_file == null) return (this, character == ' ' ? 0 : 1);
        if (_file.Glyph(character) is > 0 and var own) return (this, own);
        foreach (var other in Fallbacks)
            if (other._file?.Glyph(character) is > 0 and var glyph) return (other, glyph);
        if (Default._file?.Glyph(character) is > 0 and var usual) return (Default, usual);
        var script = character is >= 0xFB50 and < 0xFE00 or >= 0xFE70 and < 0xFEFF ? FirstArabic : character;
        return !IsPrivate(character) && Array.Find(_otherScripts, it => script >= it.First).File is { } name && Load(name) is var rest && rest._file?.Glyph(character) is > 0 and var last ? (rest, last) : (this, 0);
    }

    /// <summary>From here on joined letters change their form within words, and other glyphs hold these forms.</summary>
    private const int FirstArabic = 0x600;

    /// <summary>Whether a character belongs to the range in which each font has signs of its own.</summary>
    private static bool IsPrivate(int character) => character is >= 0xE000 and <= 0xF8FF or >= 0xF0000;

    internal float Advance(int glyph) => _file == null ? 0.55f : _file.Advance(glyph) / (float)_file.UnitsPerEm;
    internal float Kern(int left, int right) => _file == null ? 0 : _file.Kern(left, right) / (float)_file.UnitsPerEm;

    /// <summary>Paints a glyph at a type size in pixels, with its edge moved outwards by some more.</summary>
    internal GlyphPicture Paint(int glyph, float pixels, float grow)
    {
        var path = new GlyphPath { Scale = pixels / (_file?.UnitsPerEm ?? 1) };
        if (_file != null) _file.Outline(glyph, path);
        else if (glyph != 0)
        {
            // The inner edge runs in the other direction, which makes the box hollow.
            path.Move(new(0.05f, 0)); path.Line(new(0.05f, 0.7f)); path.Line(new(0.5f, 0.7f)); path.Line(new(0.5f, 0)); path.Close();
            path.Move(new(0.11f, 0.06f)); path.Line(new(0.44f, 0.06f)); path.Line(new(0.44f, 0.64f)); path.Line(new(0.11f, 0.64f)); path.Close();
        }
        return path.Paint(grow);
    }

    private sealed class Shared
    {
        public Font? Default;
        public readonly List<Font> Fallbacks = [];
        public readonly Dictionary<string, Font> Loaded = [];
    }
}
