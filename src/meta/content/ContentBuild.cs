using System.Security.Cryptography;
using System.Text;
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>The versions of the configurations that a game uses.</summary>
/// <param name="MultiConfig">The version of the document from which the player's configuration was chosen.</param>
/// <param name="BuiltInMultiConfig">The version of that document as it came with the game.</param>
public sealed record ContentVersions(string? GameConfig = null, string? MultiConfig = null, string? GlobalConfig = null, string? BuiltInMultiConfig = null);

/// <summary>The newest content that a host offers.</summary>
public sealed record LatestContent(string? gameConfigVersion, string? globalGameConfig, string? toManifestVersion)
{
    public const string FileName = "latest.json";
}

/// <summary>Writes the content in the form in which a server sends it: whole documents, whose version is the MD5 of their text. The game reads these documents too.</summary>
public static class ContentBuild
{
    public const string GameConfig = "Configs/GameConfig.json", GlobalConfig = "Configs/GlobalConfig.json", MultiConfig = "Configs/MultiConfig.json", Server = "Server.json", Boards = "Boards.json", Tiles = "Tiles.json",
        Tutorials = "Tutorials.json", Texts = "Texts/en.json", Languages = "Languages.json";
    internal const string TextsFolder = "Texts", SoundsFolder = "Sounds";
    private const string Source = "source.txt";

    /// <summary>With up to this many missing enemies somebody has made a mistake, which the content check reports; with more a whole file is missing.</summary>
    private const int MostMissing = 5;

    private static readonly Lock _writing = new();

    /// <summary>The parts of the configuration without which nothing works. Each is written in one or several files of its own.</summary>
    private static readonly string[] _needed = ["units.lineup", "units.npc", "units.summons", "units.abilities", "battles.campaigns", "loot.dropTables", "globalValues", "upgrades"];

    public static string TextsOf(string language) => $"Texts/{language}.json";

    /// <summary>The folder with the documents. They are written again when a file of the content, or the code that reads it, has changed.</summary>
    public static string Prepare(string content)
    {
        var built = Path.GetFullPath(Path.Combine(content, "..", "out", "content"));
        lock (_writing)
        {
            try { return Prepare(content, built); }
            // The game may lie in a folder where its player can't write.
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return Prepare(content, Path.Combine(PathHelper.GetCacheDataPath(), "content")); }
        }
    }

    /// <summary>Reads documents. Damaged ones are written again.</summary>
    /// <param name="content">The folder of the content's own files, or one with documents that were built elsewhere.</param>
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
        // The content itself has the wrong form; "./play content" tells more.
        catch (Exception e) when (IsFaultOfText(e)) { throw new InvalidDataException($"the game's content is damaged: {FindFault(content) ?? FaultOf(e).Message}", e); }

        static Exception FaultOf(Exception e) => e is AggregateException { InnerException: { } first } ? first : e;
        // Readers throw many kinds of exceptions for bad values, so everything but these is taken for a fault of the content.
        static bool IsFaultOfText(Exception e) => FaultOf(e) is not (IOException or UnauthorizedAccessException or OutOfMemoryException);
    }

    /// <returns>The place in the content's files where the fault can be mended.</returns>
    private static string? FindFault(string content)
    {
        try
        {
            var written = WrittenContent.Load(content);
            ContentCheck.Run(written);
            // A missing file causes many other findings, so the one that names a file comes first.
            return written.Files.Findings.MaxBy(finding => finding.Path.Length > 0 ? 1 : Path.HasExtension(finding.File) ? 2 : 0)?.ToString();
        }
        // The check itself failed, so the files can't tell what is wrong.
        catch (Exception e) when (e is not OutOfMemoryException) { return null; }
    }

    private static string Prepare(string content, string folder)
    {
        var (path, state) = (Path.Combine(folder, Source), StateOf(content));
        if (File.Exists(path) && File.ReadAllText(path) == state) return folder;
        // Marks the folder as incomplete until all documents are written.
        Invalidate(folder);
        var files = ContentFiles.Read(content);
        foreach (var part in _needed)
            if (files.Game.SelectToken(part) is not JObject { Count: > 0 }) files.Report(new ContentFinding("game", "", $"there is nothing about '{part}'; a file may be missing"));
        if (FindMissingEnemies(files.Game) is { Count: > MostMissing } missing) files.Report(new ContentFinding("game", "", $"there is no unit '{missing[0]}', nor {missing.Count - 1} others; a file may be missing"));
        // Without a whole file nothing works. Smaller faults are left to the content check.
        if (files.Findings.Find(finding => finding.Path.Length == 0) is { } lost)
            throw new InvalidDataException($"the game's content is damaged: {(lost.File == ContentFiles.AnyFile ? FindFault(content) : null) ?? lost.ToString()}");
        Write(files, folder);
        Write(path, state);
        return folder;
    }

    /// <summary>Enemies that campaigns name and no file describes.</summary>
    private static List<string> FindMissingEnemies(JObject game) =>
        [.. (game["battles"]?["campaigns"] as JObject)?.Descendants().OfType<JProperty>().Where(it => it.Name == "units").SelectMany(it => it.Value.SelectTokens("$..*")).OfType<JValue>()
            .Select(it => UnitNamingConventions.GetUnitIdWithoutLevel($"{it}")).Distinct().Where(id => id != "" && new[] { "npc", "lineup", "summons" }.All(kind => game["units"]?[kind]?[id] is null)) ?? []];

    /// <summary>The versions of the documents in a folder that <see cref="Prepare(string)"/> returned.</summary>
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
        // The name contains the hash, so that no version is taken for another.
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

    /// <summary>Lays the documents out in the way in which games ask a content host for them. Older versions stay there for games that still use them.</summary>
    /// <returns>The versions that a server has to name.</returns>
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

    /// <summary>The file is emptied and not deleted, because another game may be about to read it.</summary>
    private static void Invalidate(string folder) => Write(Path.Combine(folder, Source), "");

    /// <summary>Each process writes through a temporary file of its own, because several games may start at once.</summary>
    private static void Write(string path, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var own = $"{path}.{Environment.ProcessId}";
        AtomicFile.Write(own, stream => stream.Write(Encoding.UTF8.GetBytes(text)));
        File.Move(own, path, overwrite: true);
    }

    /// <summary>A hash that changes with every file of the content and with the code that reads it.</summary>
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
