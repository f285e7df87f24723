using System.Text;

namespace Engine;

public interface ITermParameters
{
    string? Get(string name);
}

/// <summary>Holds parameter values for the label on its object.</summary>
public sealed class TermParameters : Behaviour, ITermParameters
{
    [Setting] private List<(string Name, string? Value)> _entries = [];

    public string? Get(string name)
    {
        foreach (var entry in _entries)
            if (entry.Name == name) return entry.Value;
        return null;
    }

    /// <summary>Sets a parameter. Null leaves it to the global providers.</summary>
    public void Set(string name, string? value, bool translate = false)
    {
        var at = _entries.FindIndex(e => e.Name == name);
        if (at < 0) _entries.Add((name, value)); else _entries[at] = (name, value);
        if (translate) SceneObject.Get<Localize>()?.Refresh();
    }

    /// <summary>Removes all parameters, for a label that will show another text: it could name a parameter that the last one left.</summary>
    public void Clear() => _entries.Clear();

    /// <summary>A term may have a form for certain numbers, such as 1. Returns that form if one fits the parameters here.</summary>
    internal string? InNumber(string term)
    {
        foreach (var (name, value) in _entries)
            if (Terms.TryGetForNumber(term, name, value, out var text)) return text;
        return null;
    }

    internal IEnumerable<string> Values => _entries.Select(e => e.Value).OfType<string>();
}

/// <summary>The texts of one language by their keys.</summary>
public sealed class TermTable : Asset
{
    public string Language { get; set; } = "";
    public Dictionary<string, string> Texts { get; } = [];
}

public enum PluralKind
{
    Zero,
    One,
    Two,
    Few,
    Many,
    Other,
}

/// <summary>
/// Translated texts. A text names its parameters in tags, <c>{[NAME]}</c>. Plain look-ups leave global parameters alone.
/// </summary>
public static class Terms
{
    /// <summary>The current language. Only the code of a table that was started changes it.</summary>
    public static string Language
    {
        get => Now.Language;
        set { if (value != Now.Language && Now.Tables.Exists(t => t.Language == value)) Switch(value); }
    }

    /// <summary>The device's language; English where the device tells none.</summary>
    public static string DeviceLanguage => LanguageHelper.GetLocale().Split('_')[0];

    /// <summary>Shows the key in place of each text, so that it can be found in the content. What still reads as words has no key.</summary>
    public static bool ShowsKeys
    {
        get => Now.ShowsKeys;
        set
        {
            Now.ShowsKeys = value;
            RefreshLabels();
        }
    }

    /// <summary>Shows the key of a text without a translation, in place of words made from the key.</summary>
    public static bool WarnsOfMissed
    {
        get => Now.WarnsOfMissed;
        set
        {
            Now.WarnsOfMissed = value;
            RefreshLabels();
        }
    }

    /// <summary>Whether the player uses the keyboard now. A text can have a variant for that, since nobody clicks by keys: "X-KEYS" is X for the keyboard.</summary>
    public static bool ForKeys
    {
        get => Now.ForKeys;
        set
        {
            if (Now.ForKeys == value) return;
            Now.ForKeys = value;
            foreach (var label in Now.Labels.ToArray())
                if (Has(label.Term + Keys)) label.Refresh();
        }
    }

    private const string Keys = "-KEYS";

    /// <summary>Objects that are asked in order for parameters which a label does not set itself.</summary>
    public static List<ITermParameters> Providers => Now.Providers;

    /// <summary>Raised before the labels are translated again, so that fonts can change first.</summary>
    public static event Action<string> LanguageSwitched { add => Now.Switched += value; remove => Now.Switched -= value; }

    /// <summary>Adds a table. Its language becomes the current one if no table has the current language.</summary>
    public static void Start(TermTable table)
    {
        var served = Now.Tables.Exists(t => t.Language == Now.Language);
        if (!Now.Tables.Contains(table)) Now.Tables.Add(table);
        if (!served && table.Language != Now.Language) Switch(table.Language);
        else RefreshLabels();
    }

    public static void Release(TermTable table) => Now.Tables.Remove(table);

    /// <summary>Keys for which no text was found in the current language, by a label or by <see cref="Miss"/>.</summary>
    public static IReadOnlyCollection<string> Missed => Now.Missed;

    /// <summary>Remembers that a key has no translation.</summary>
    /// <returns>A warning to be shown in place of the text, if warnings are wanted.</returns>
    public static string? Miss(string key)
    {
        Now.Missed.Add(key);
        return Now.WarnsOfMissed ? $"No translation: {key}" : null;
    }

    public static void Forget() => Now.Missed.Clear();

    /// <summary>Whether a started table of any language has the key.</summary>
    public static bool Has(string key) => Now.Tables.Exists(t => t.Texts.ContainsKey(key));

    public static bool TryGet(string key, out string text, bool globals = false)
    {
        if (!TryFind(key, out text)) return false;
        if (globals) text = Fill(text, Global, 0);
        return true;
    }

    /// <summary>A text can have variants for single digits: "X-AMOUNT1" is X for an AMOUNT of 1.</summary>
    public static bool TryGetForNumber(string key, string parameter, string? value, out string text)
    {
        text = "";
        return value is [>= '0' and <= '9'] && TryFind($"{key}-{parameter}{value}", out text);
    }

    public static PluralKind Plural(string language, int amount)
    {
        var n = Math.Abs((long)amount);
        var (ten, hundred) = (n % 10, n % 100);
        switch (language.Split('-', '_')[0].ToLowerInvariant())
        {
            case "ja" or "ko" or "zh" or "th" or "vi" or "id" or "ms": return PluralKind.Other;
            case "fr" or "pt": return n <= 1 ? PluralKind.One : PluralKind.Other;
            case "ru" or "uk" or "be":
                return ten == 1 && hundred != 11 ? PluralKind.One : ten is >= 2 and <= 4 && hundred is < 12 or > 14 ? PluralKind.Few : PluralKind.Many;
            case "pl": return n == 1 ? PluralKind.One : ten is >= 2 and <= 4 && hundred is < 12 or > 14 ? PluralKind.Few : PluralKind.Many;
            case "cs" or "sk": return n == 1 ? PluralKind.One : n is >= 2 and <= 4 ? PluralKind.Few : PluralKind.Other;
            case "ar":
                return n switch { 0 => PluralKind.Zero, 1 => PluralKind.One, 2 => PluralKind.Two, _ => hundred is >= 3 and <= 10 ? PluralKind.Few : hundred >= 11 ? PluralKind.Many : PluralKind.Other };
            default: return n == 1 ? PluralKind.One : PluralKind.Other;
        }
    }

    internal static int Version => Now.Version;
    internal static void Watch(Localize label) => Now.Labels.Add(label);
    internal static void Forget(Localize label) => Now.Labels.Remove(label);

    internal static string? Global(string name)
    {
        foreach (var provider in Now.Providers)
            if (provider.Get(name) is { } value) return value;
        return null;
    }

    /// <summary>
    /// Puts values into a text's tags; a tag without a value stays. A value that is a key shows as its translation, whose own tags are filled too.
    /// Other values are never searched for tags: they may be what a player typed.
    /// </summary>
    internal static string Fill(string text, Func<string, string?> value, int depth)
    {
        var open = text.IndexOf("{[", StringComparison.Ordinal);
        if (open < 0) return text;
        var result = new StringBuilder();
        var done = 0;
        while (open >= 0 && text.IndexOf("]}", open, StringComparison.Ordinal) is > 0 and var close)
        {
            var last = text.LastIndexOf("{[", close, close - open + 1, StringComparison.Ordinal);
            if (value(text[(last + 2)..close]) is { } found)
            {
                result.Append(text, done, last - done);
                result.Append(TryFind(found, out var translated) ? depth < 4 ? Fill(translated, value, depth + 1) : translated : found);
                done = close + 2;
            }
            open = text.IndexOf("{[", close + 2, StringComparison.Ordinal);
        }
        return result.Append(text, done, text.Length - done).ToString();
    }

    private static State Now => PerWorld<State>.Current;

    private static bool TryFind(string key, out string text)
    {
        foreach (var table in Now.Tables)
        {
            if (table.Language != Now.Language || !table.Texts.TryGetValue(key, out text!)) continue;
            if (Now.ForKeys && table.Texts.TryGetValue(key + Keys, out var forKeys)) text = forKeys;
            if (Now.ShowsKeys) text = key;
            return true;
        }
        text = "";
        return false;
    }

    private static void Switch(string language)
    {
        Now.Language = language;
        Now.Switched?.Invoke(language);
        RefreshLabels();
    }

    private static void RefreshLabels()
    {
        Now.Version++;
        foreach (var label in Now.Labels.ToArray()) label.Refresh();
    }

    private sealed class State
    {
        public string Language = "";
        public int Version;
        public bool ShowsKeys, WarnsOfMissed, ForKeys;
        public Action<string>? Switched;
        public readonly HashSet<string> Missed = [];
        public readonly List<TermTable> Tables = [];
        public readonly List<ITermParameters> Providers = [];
        public readonly List<Localize> Labels = [];
    }
}

/// <summary>Shows a term in a label. A text written into the label by hand stays until the next translation.</summary>
public sealed class Localize : Behaviour
{
    [Setting] private string _term = "";
    [Setting] private TextLabel? _label;
    private int _version = -1;

    /// <summary>The key of the text. Setting it also switches parameters on and translates the label at once. An empty key leaves the former one.</summary>
    public string Term
    {
        get => _term;
        set
        {
            if (!string.IsNullOrEmpty(value)) _term = value;
            AllowParameters = true;
            Refresh();
        }
    }

    /// <summary>Whether the tags of the text are filled from the holders on this object and the global providers.</summary>
    public bool AllowParameters { get; set; }

    /// <summary>The label that shows the text; the one on the same object unless another one is set.</summary>
    public TextLabel Label { get => _label ??= Get<TextLabel>()!; set => _label = value; }

    public void Refresh()
    {
        var switched = _version != Terms.Version;
        _version = Terms.Version;
        if (_term.Length == 0 || Label is not { } target) return;
        if (switched) target.ReadAgain();                      // another language has other fonts
        var holders = GetInChildren<ITermParameters>(true).Where(h => h is Behaviour b && b.SceneObject == SceneObject && b.Enabled).ToArray();
        if (!Terms.TryGet(_term, out var text)) text = InWords(holders);
        else if (AllowParameters) text = Terms.Fill(holders.OfType<TermParameters>().FirstOrDefault()?.InNumber(_term) ?? text, name => Find(holders, name), 0);
        target.Text = text;
    }

    internal override void EngineEnabled()
    {
        Terms.Watch(this);
        if (_version != Terms.Version) Refresh();
    }

    internal override void EngineDisabled() => Terms.Forget(this);

    private static string? Find(ITermParameters[] holders, string name)
    {
        foreach (var holder in holders)
            if (holder.Get(name) is { } value) return value;
        return Terms.Global(name);
    }

    /// <summary>What stands for a missing translation: "UI/Button_CancelAll" reads "Button Cancel All", followed by the parameters' values.</summary>
    private string InWords(ITermParameters[] holders)
    {
        if (Terms.Miss(_term) is { } warning) return warning;
        var result = new StringBuilder();
        var name = _term.AsSpan(_term.LastIndexOf('/') + 1);
        for (var i = 0; i < name.Length; i++)
        {
            if (name[i] == '_') { result.Append(' '); continue; }
            if (i > 0 && char.IsUpper(name[i]) && char.IsLower(name[i - 1])) result.Append(' ');
            result.Append(name[i]);
        }
        if (AllowParameters)
            foreach (var value in holders.OfType<TermParameters>().SelectMany(h => h.Values)) result.Append(' ').Append(Terms.TryGet(value, out var text) ? text : value);
        return result.ToString();
    }
}
