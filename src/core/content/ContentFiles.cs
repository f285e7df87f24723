using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnCore;

/// <summary>A fault in the game's content, with the place where it can be mended.</summary>
public sealed record ContentFinding(string File, string Path, string Message)
{
    public override string ToString() => Path.Length == 0 ? $"{File}: {Message}" : $"{File}: {Path}: {Message}";
}

/// <summary>
/// Reads the folder content/ as the documents that the game uses. The files of a folder such as game/ are parts of one document, and are merged. Short forms in the files are expanded.
/// </summary>
public sealed class ContentFiles
{
    /// <summary>Keys that begin with this character only help the authors of content. They are removed from the documents.</summary>
    public const char HelperMark = '$';

    /// <summary>The file name in findings whose file is unknown.</summary>
    public const string AnyFile = "content";

    /// <summary>The folders below content/ that are read here.</summary>
    public static IReadOnlyList<string> Folders { get; } = ["game", "global", "server", "boards", "tutorials", "text", "languages", "audio", "variations"];

    /// <summary>The game configuration, without its outer form.</summary>
    public JObject Game { get; }
    public JObject Global { get; }
    /// <summary>The configuration of the server.</summary>
    public JObject Server { get; }
    public JArray Tiles { get; }
    public JArray Boards { get; }
    /// <summary>Lessons and banners, by id.</summary>
    public JObject Tutorials { get; }
    /// <summary>English texts by term.</summary>
    public JObject Texts { get; }
    /// <summary>The languages that the game knows.</summary>
    public JObject Languages { get; }
    /// <summary>For each language code the texts by term. Texts without a translation are in English.</summary>
    public IReadOnlyDictionary<string, JObject> Translations { get; }
    /// <summary>The changes that each experiment makes to <see cref="Game"/>, by the name of the experiment.</summary>
    public IReadOnlyDictionary<string, JObject> Variations { get; } = new Dictionary<string, JObject>();
    /// <summary>The contents of sound banks, by file name.</summary>
    public IReadOnlyDictionary<string, string> Sounds { get; } = new Dictionary<string, string>();
    /// <summary>What no unit is meant to have, with the reason.</summary>
    public IReadOnlyDictionary<string, string> LeftOut { get; }
    public List<ContentFinding> Findings { get; } = [];

    /// <summary>Whether the first finding ends the reading or the check with an <see cref="InvalidDataException"/>. Content from elsewhere could have so many that they fill the memory.</summary>
    public bool IsOneFindingEnough { get; set; }

    private ContentFiles(string folder)
    {
        // Boards, texts and the other documents are read at the same time: the game's start waits for them.
        var boards = Task.Run(() => BoardFiles.Read(this, Path.Combine(folder, "boards")));
        Game = Merge(folder, "game");
        Global = Merge(folder, "global");
        Server = Merge(folder, "server");
        Tutorials = Merge(folder, "tutorials");
        Texts = Merge(folder, "text");
        foreach (var levels in (string[])["quests.levels", "battles.waves.levels"]) Attempt(Game, () => RepeatLastRows(Game.SelectToken(levels) as JArray));
        Attempt(Game, () => UnitShorthands.CopyLikeRecords(this));
        Parallel.Invoke(() => Attempt(Game, () => UnitShorthands.Complete(this)), () => Attempt(Game, () => AbilityShorthands.Expand(this)));
        Attempt(Game, () => AbilityShorthands.AddUpgradesOfMachines(Game));
        Attempt(Game, () => UnitShorthands.AddSources(Game));
        Attempt(Game, () => UnitShorthands.AddStepsOfLegendaryHeroes(Game));
        (Tiles, Boards) = boards.Result;
        Languages = Load(Path.Combine(folder, "languages", "languages.json"), "languages/languages.json");
        var translations = Directory.EnumerateDirectories(Path.Combine(folder, "languages")).ToDictionary(path => Path.GetFileName(path), path => Merge(folder, $"languages/{Path.GetFileName(path)}"));
        var written = Texts.Properties().Select(text => text.Name).ToHashSet();
        Attempt(Texts, () => ContentTexts.Complete(this));
        foreach (var texts in translations.Values) ContentTexts.Translate(this, texts, written);
        Translations = translations;
        LeftOut = (Game["$leftOut"] as JObject)?.Properties().ToDictionary(entry => entry.Name, entry => (string)entry.Value!) ?? [];
        foreach (var helper in Game.Properties().Where(p => p.Name[0] == HelperMark).ToList()) helper.Remove();
        Variations = Find("variations", "*.json").ToDictionary(path => Path.GetFileNameWithoutExtension(path), path => Load(path, $"variations/{Path.GetFileName(path)}"));
        foreach (var value in Variations.Values.SelectMany(it => it.Descendants().OfType<JValue>()))
            if (Game.SelectToken(value.Path) is null) Report(value, "the rules have nothing like it that could be changed");
        Sounds = Find("audio", "*.bnk").ToDictionary(path => Path.GetFileName(path), File.ReadAllText);

        IEnumerable<string> Find(string part, string files) => Path.Combine(folder, part) is var place && Directory.Exists(place) ? Directory.GetFiles(place, files).Order(StringComparer.Ordinal) : [];
    }

    /// <summary>For documents that were put together elsewhere, such as an update from a server.</summary>
    public ContentFiles(JObject game, JObject global, JObject server, JArray tiles, JArray boards, JObject tutorials, JObject texts, JObject languages, IReadOnlyDictionary<string, JObject> translations)
    {
        (Game, Global, Server, Tiles, Boards, Tutorials, Texts, Languages, Translations) = (game, global, server, tiles, boards, tutorials, texts, languages, translations);
        LeftOut = new Dictionary<string, string>();
    }

    public static ContentFiles Read(string folder) => new(folder);

    /// <summary>The file that a part of a document comes from.</summary>
    public static string FileOf(JToken? part)
    {
        for (; part is not null; part = part.Parent)
            if (part.Annotation<Source>() is { } source) return source.File;
        return AnyFile;
    }

    public void Report(JToken place, string message) => Report(new ContentFinding(FileOf(place), place.Path, message));

    /// <summary>Reads a part of the content. A value of the wrong kind, such as a list in place of a text, becomes a finding and does not stop the reading.</summary>
    public void Attempt(JToken place, Action read)
    {
        try { read(); }
        catch (Exception e) when (e is ArgumentException or FormatException or OverflowException or InvalidCastException or InvalidOperationException or NullReferenceException or KeyNotFoundException)
        {
            Report(place, $"it has another form than expected: {e.Message}");
        }
    }

    public void Report(ContentFinding finding)
    {
        lock (Findings) Findings.Add(finding);
        if (IsOneFindingEnough) throw new InvalidDataException($"{finding}");
    }

    /// <summary>Reads a JSON file and remembers for each part which file it comes from. A file that can't be read gives an empty object.</summary>
    internal JObject Load(string path, string name)
    {
        var json = new JObject();
        if (!File.Exists(path)) Report(new ContentFinding(name, "", "the file is missing"));
        else
            try
            {
                using var reader = new JsonTextReader(File.OpenText(path)) { DateParseHandling = DateParseHandling.None };
                json = JObject.Load(reader, new() { DuplicatePropertyNameHandling = DuplicatePropertyNameHandling.Error });
                while (reader.Read())
                    if (reader.TokenType != JsonToken.Comment) throw new JsonReaderException($"text after the end, line {reader.LineNumber}");
            }
            catch (JsonException e) { Report(new ContentFinding(name, "", e.Message)); }
        json.AddAnnotation(new Source(name));
        return json;
    }

    /// <summary>A table may end with { "last": 10, "times": 200 }: its last ten rows are then repeated, because players go on for years.</summary>
    private static void RepeatLastRows(JArray? table)
    {
        if (table?.Last is not JObject end || end["last"] is not { } last || end["times"] is not { } times) return;
        end.Remove();
        var rows = table.TakeLast((int)last).ToList();
        for (var i = (int)times; i > 0; i--)
            foreach (var row in rows) table.Add(row.DeepClone());
    }

    private JObject Merge(string folder, string part)
    {
        var whole = new JObject();
        var root = Path.Combine(folder, part);
        if (!Directory.Exists(root)) return whole;
        foreach (var path in Directory.GetFiles(root, "*.json", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            var name = Path.GetRelativePath(folder, path).Replace('\\', '/');
            Merge(whole, Load(path, name), new(name));
        }
        return whole;
    }

    private void Merge(JObject into, JObject from, Source source)
    {
        foreach (var property in from.Properties().ToList())
        {
            if (into.Property(property.Name) is not { } there)
            {
                property.Remove();
                property.AddAnnotation(source);
                into.Add(property);
            }
            else if (there.Value is JObject a && property.Value is JObject b) Merge(a, b, source);
            else
            {
                // One finding is enough for a whole record that stands in two files.
                Report(new ContentFinding(source.File, property.Path, $"is in {FileOf(there)} too"));
                return;
            }
        }
    }

    private sealed record Source(string File);
}
