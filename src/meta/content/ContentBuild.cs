using System.Security.Cryptography;
using System.Text;
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>By which configurations a game goes.</summary>
/// <param name="MultiConfig">Of all from which a player's was chosen.</param>
/// <param name="BuiltInMultiConfig">Likewise, as they came with the game.</param>
public sealed record ContentVersions(string? GameConfig = null, string? MultiConfig = null, string? GlobalConfig = null, string? BuiltInMultiConfig = null);

/// <summary>The newest content of a host.</summary>
public sealed record LatestContent(string? gameConfigVersion, string? globalGameConfig, string? toManifestVersion)
{
    public const string FileName = "latest.json";
}

/// <summary>Writes the content as a server sends it: whole documents, whose version is the MD5 of their text. The game reads them too.</summary>
public static class ContentBuild
{
    public const string GameConfig = "Configs/GameConfig.json", GlobalConfig = "Configs/GlobalConfig.json", MultiConfig = "Configs/MultiConfig.json", Server = "Server.json", Boards = "Boards.json", Tiles = "Tiles.json",
        Tutorials = "Tutorials.json", Texts = "Texts/en.json", Languages = "Languages.json";
    internal const string TextsFolder = "Texts", SoundsFolder = "Sounds";
    private const string Source = "source.txt";

    /// <summary>A few are somebody's mistake, which the check of the content finds.</summary>
    private const int MostMissing = 5;

    private static readonly Lock _writing = new();

    /// <summary>Each has a file of its own, or several.</summary>
    private static readonly string[] _needed = ["units.lineup", "units.npc", "units.summons", "units.abilities", "battles.campaigns", "loot.dropTables", "globalValues", "upgrades"];

    public static string TextsOf(string language) => $"Texts/{language}.json";

    /// <summary>The folder of the documents. They are written anew when a file of the content or the code that puts them together has changed.</summary>
    public static string Prepare(string content)
    {
        var built = Path.GetFullPath(Path.Combine(content, "..", "out", "content"));
        lock (_writing)
        {
            try { return Prepare(content, built); }
            // The game may lie where its player cannot write.
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return Prepare(content, Path.Combine(PathHelper.GetCacheDataPath(), "content")); }
        }
    }

    /// <summary>Reads the documents from their folder. What was damaged there is written anew.</summary>
    /// <param name="content">The content as it is written, or documents that were built elsewhere.</param>
    public static T Read<T>(string content, Func<string, T> read)
    {
        if (File.Exists(Path.Combine(content, ContentManifest.FileName))) return read(content);
        var folder = Prepare(content);
        try { return read(folder); }
        catch (Exception e) when (IsFaultOfText(e) || FaultOf(e) is FileNotFoundException or DirectoryNotFoundException)
        {
            lock (_writing) Invalidate(folder);
            folder = Prepare(content);
        }
        try { return read(folder); }
        // What is written has the wrong form. ./play content tells more.
        catch (Exception e) when (IsFaultOfText(e)) { throw new InvalidDataException($"the game's content is damaged: {FindFault(content) ?? FaultOf(e).Message}", e); }

        static Exception FaultOf(Exception e) => e is AggregateException { InnerException: { } first } ? first : e;
        // Each kind of value refuses in its own way what it cannot take.
        static bool IsFaultOfText(Exception e) => FaultOf(e) is not (IOException or UnauthorizedAccessException or OutOfMemoryException);
    }

    /// <returns>The place where somebody can mend it.</returns>
    private static string? FindFault(string content)
    {
        try
        {
            var written = WrittenContent.Load(content);
            ContentCheck.Run(written);
            // With a whole file gone there are many others.
            return written.Files.Findings.MaxBy(finding => finding.Path.Length > 0 ? 1 : Path.HasExtension(finding.File) ? 2 : 0)?.ToString();
        }
        // Then it is nothing that the files say.
        catch (Exception e) when (e is not OutOfMemoryException) { return null; }
    }

    private static string Prepare(string content, string folder)
    {
        var (path, state) = (Path.Combine(folder, Source), StateOf(content));
        if (File.Exists(path) && File.ReadAllText(path) == state) return folder;
        // Until all of them are written, what is there counts for nothing.
        Invalidate(folder);
        var files = ContentFiles.Read(content);
        foreach (var part in _needed)
            if (files.Game.SelectToken(part) is not JObject { Count: > 0 }) files.Report(new ContentFinding("game", "", $"there is nothing about '{part}'; a file may be missing"));
        if (FindMissingEnemies(files.Game) is { Count: > MostMissing } missing) files.Report(new ContentFinding("game", "", $"there is no unit '{missing[0]}', nor {missing.Count - 1} others; a file may be missing"));
        // With a whole file gone nothing works; smaller faults are found by the check of the content.
        if (files.Findings.Find(finding => finding.Path.Length == 0) is { } lost)
            throw new InvalidDataException($"the game's content is damaged: {(lost.File == ContentFiles.AnyFile ? FindFault(content) : null) ?? lost.ToString()}");
        Write(files, folder);
        Write(path, state);
        return folder;
    }

    /// <summary>Those that campaigns name and no file describes.</summary>
    private static List<string> FindMissingEnemies(JObject game) =>
        [.. (game["battles"]?["campaigns"] as JObject)?.Descendants().OfType<JProperty>().Where(it => it.Name == "units").SelectMany(it => it.Value.SelectTokens("$..*")).OfType<JValue>()
            .Select(it => UnitNamingConventions.GetUnitIdWithoutLevel($"{it}")).Distinct().Where(id => id != "" && new[] { "npc", "lineup", "summons" }.All(kind => game["units"]?[kind]?[id] is null)) ?? []];

    /// <summary>Of the documents in a folder that <see cref="Prepare(string)"/> names.</summary>
    public static ContentVersions VersionsOf(string folder)
    {
        var multi = JObject.Parse(File.ReadAllText(Path.Combine(folder, MultiConfig)));
        var hash = (string?)multi["multiConfigHash"];
        return new((string?)multi.SelectToken("gameConfigs[0].gameConfigVersion"), hash, (string?)multi["globalConfigHash"], hash);
    }

    /// <returns>The version of the game configuration.</returns>
    public static string Write(ContentFiles files, string folder)
    {
        var game = Document(GameConfig, new JObject { ["clientGameConfig"] = files.Game });
        var global = Document(GlobalConfig, files.Global);
        ContentManifest manifest = new();
        JArray configs = [Entry(game, GameConfig)];
        foreach (var (variation, changes) in files.Variations)
        {
            var (other, name) = ((JObject)files.Game.DeepClone(), $"{GameConfig[..^".json".Length]}_{variation}.json");
            other.Merge(changes, new() { MergeArrayHandling = MergeArrayHandling.Replace });
            configs.Add(Entry(Document(name, new JObject { ["clientGameConfig"] = other }), name, variation));
        }
        Document(MultiConfig, new JObject { ["multiConfigHash"] = Hash(string.Concat(configs.Select(it => (string?)it["gameConfigVersion"]))), ["globalConfigHash"] = global, ["gameConfigs"] = configs });
        Document(Server, files.Server);
        Package(Boards, files.Boards);
        Package(Tiles, files.Tiles);
        Package(Tutorials, files.Tutorials);
        Package(Texts, files.Texts);
        Package(Languages, files.Languages);
        foreach (var (language, texts) in files.Translations) Package(TextsOf(language), texts);
        // Each version has a name of its own, so that none is taken for another.
        foreach (var (bank, text) in files.Sounds) PackageText($"{SoundsFolder}/{Path.GetFileNameWithoutExtension(bank)}_{Hash(text)}{Path.GetExtension(bank)}", text);
        Write(Path.Combine(folder, ContentManifest.FileName), manifest.ToString());
        return game;

        static JObject Entry(string version, string name, params string[] variations) =>
            new() { ["gameConfigVersion"] = version, ["variations"] = new JArray(variations), ["fileName"] = Path.GetFileName(name) };

        void Package(string name, JToken document) => PackageText(name, document.ToString(Formatting.None));

        void PackageText(string name, string text)
        {
            var hash = Text(name, text);
            manifest.packages[name] = new(hash, new FileInfo(Path.Combine(folder, name)).Length);
        }

        string Document(string name, JToken document) => Text(name, document.ToString(Formatting.None));

        string Text(string name, string text)
        {
            Write(Path.Combine(folder, name), text);
            return Hash(text);
        }
    }

    /// <summary>Lays documents out as games ask a content host for them. Older ones stay there for games that still go by them.</summary>
    /// <returns>What a server has to name.</returns>
    public static LatestContent Publish(string built, string host)
    {
        var (versions, manifest) = (VersionsOf(built), ContentManifest.Read(built));
        foreach (var config in JObject.Parse(File.ReadAllText(Path.Combine(built, MultiConfig)))["gameConfigs"]!)
            Copy($"{Path.GetDirectoryName(GameConfig)}/{config["fileName"]}", $"config/GameConfig.{config["gameConfigVersion"]}.json");
        Copy(GlobalConfig, $"config/global/GlobalConfig.{versions.GlobalConfig}.json");
        Copy(ContentManifest.FileName, $"bundles/manifest_{manifest.version}.json");
        foreach (var (name, package) in manifest.packages) Copy(name, $"bundles/{package.hash}.json");
        LatestContent latest = new(versions.GameConfig, versions.GlobalConfig, manifest.version);
        Write(Path.Combine(host, LatestContent.FileName), JsonConvert.SerializeObject(latest, Formatting.Indented));
        return latest;

        void Copy(string name, string target) => Write(Path.Combine(host, target), File.ReadAllText(Path.Combine(built, name)));
    }

    /// <summary>The file stays: another game may be about to read it.</summary>
    private static void Invalidate(string folder) => Write(Path.Combine(folder, Source), "");

    /// <summary>Several games that start at once write the same documents, each through a file of its own.</summary>
    private static void Write(string path, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var own = $"{path}.{Environment.ProcessId}";
        AtomicFile.Write(own, stream => stream.Write(Encoding.UTF8.GetBytes(text)));
        File.Move(own, path, overwrite: true);
    }

    /// <summary>Changes with every file of the content and with the code.</summary>
    public static string StateOf(string content)
    {
        StringBuilder state = new($"{typeof(ContentFiles).Module.ModuleVersionId} {typeof(ContentBuild).Module.ModuleVersionId}\n");
        foreach (var part in ContentFiles.Folders.Select(part => new DirectoryInfo(Path.Combine(content, part))).Where(part => part.Exists))
            foreach (var file in part.EnumerateFiles("*", SearchOption.AllDirectories).OrderBy(file => file.FullName, StringComparer.Ordinal))
                state.Append(file.FullName).Append(' ').Append(file.Length).Append(' ').Append(file.LastWriteTimeUtc.Ticks).Append('\n');
        return state.ToString();
    }

    private static string Hash(string text) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text)));
}
