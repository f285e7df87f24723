using System.IO.Compression;
using System.Text.Json;

namespace Engine;

/// <summary>
/// A zip archive. Its index.json has the package's name and leads from asset names, whose letter case does not count, to files of the
/// archive or to recipes: <c>{"name": "effects", "assets": {"curve": "curve.json", "impact": {"recipe": "impact"}}}</c>.
/// What is not listed does not exist.
/// </summary>
public sealed class Package : EngineObject
{
    const string Index = "index.json";

    readonly ZipArchive file;
    readonly Dictionary<string, (string Source, bool IsFile)> entries;
    readonly Dictionary<string, EngineObject?> loaded = new(StringComparer.OrdinalIgnoreCase);

    Package(ZipArchive file, string name, Dictionary<string, (string, bool)> entries) => (this.file, Name, this.entries) = (file, name, entries);

    public string Name { get; }
    public IReadOnlyList<string> Names => [.. entries.Keys];

    /// <summary>None, and a warning, where there is no such file or it is damaged.</summary>
    public static Package? Open(string path)
    {
        ZipArchive? file = null;
        try
        {
            file = new ZipArchive(new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete));
            using var index = JsonDocument.Parse((file.GetEntry(Index) ?? throw new InvalidDataException($"it has no {Index}")).Open());
            var entries = new Dictionary<string, (string, bool)>(StringComparer.OrdinalIgnoreCase);
            foreach (var asset in index.RootElement.GetProperty("assets").EnumerateObject())
                entries[asset.Name] = asset.Value.ValueKind == JsonValueKind.String
                    ? (asset.Value.GetString()!, true)
                    : (asset.Value.GetProperty("recipe").GetString() ?? "", false);
            return new Package(file, index.RootElement.GetProperty("name").GetString() ?? "", entries);
        }
        catch (Exception e) when (e is IOException or InvalidDataException or JsonException or KeyNotFoundException or InvalidOperationException or UnauthorizedAccessException)
        {
            file?.Dispose();
            Log.Write(LogKind.Warning, $"The package {path} cannot be opened: {e.Message}");
            return null;
        }
    }

    /// <summary>The result comes in a later frame.</summary>
    public static async void OpenAsync(string path, Action<Package?> done) => Tell(done, await Task.Run(() => Open(path)));

    /// <summary>
    /// The asset itself, which every later call gives too: objects are to be cloned. A component is looked for on its object.
    /// None for a name that is not listed, or for another kind of asset.
    /// </summary>
    public T? Load<T>(string name) where T : EngineObject
    {
        if (!Known(name, out var asset) && entries.TryGetValue(name, out var entry))
            Keep(name, asset = entry.IsFile ? Recipes.Read(entry.Source, Bytes(entry.Source)) : Recipes.Make(Name, entry.Source));
        return As<T>(asset);
    }

    /// <summary>Files are read in the background, recipes run in a later frame.</summary>
    public async void LoadAsync<T>(string name, Action<T?> done) where T : EngineObject
    {
        EngineObject? read = null;
        if (!Known(name, out _) && entries.TryGetValue(name, out var entry) && entry.IsFile)
            read = await Task.Run(() => Attempt(() => Recipes.Read(entry.Source, Bytes(entry.Source))));
        else
            await Task.Yield();
        if (Destroyed)
        {
            Tell(done, null);
            return;
        }
        if (read is not null && !Known(name, out _))
            Keep(name, read);
        Tell(done, Attempt(() => Load<T>(name)));
    }

    /// <summary>What it gave stays usable, unless the assets are to go too.</summary>
    public void Close(bool withAssets)
    {
        if (Destroyed)
            return;
        if (withAssets)
            foreach (var asset in loaded.Values)
                DestroyNow(asset is Component c ? c.SceneObject : asset);
        DestroyNow(this);
    }

    /// <summary>Writes a package; sources without data are recipes. Equal contents make equal files.</summary>
    public static void Write(string path, string name, IEnumerable<(string Asset, string Source, byte[]? File)> assets)
    {
        var all = assets.OrderBy(a => a.Asset, StringComparer.Ordinal).ToList();
        using var archive = new ZipArchive(File.Create(path), ZipArchiveMode.Create);
        var index = new MemoryStream();
        using (var json = new Utf8JsonWriter(index, new() { Indented = true }))
        {
            json.WriteStartObject();
            json.WriteString("name", name);
            json.WriteStartObject("assets");
            foreach (var (asset, source, data) in all)
            {
                if (data is not null)
                {
                    json.WriteString(asset, source);
                    continue;
                }
                json.WriteStartObject(asset);
                json.WriteString("recipe", source);
                json.WriteEndObject();
            }
            json.WriteEndObject();
            json.WriteEndObject();
        }
        Add(Index, index.ToArray());
        foreach (var (_, source, data) in all.Where(a => a.File is not null).DistinctBy(a => a.Source))
            Add(source, data!);

        void Add(string file, byte[] data)
        {
            var entry = archive.CreateEntry(file);
            entry.LastWriteTime = new DateTime(2000, 1, 1);
            using var to = entry.Open();
            to.Write(data);
        }
    }

    internal static T? As<T>(EngineObject? asset) where T : EngineObject => asset as T ?? (asset as SceneObject)?.Get<T>() ?? (asset as Component)?.SceneObject as T;

    bool Known(string name, out EngineObject? asset) => loaded.TryGetValue(name, out asset) && (asset is null || asset != null);

    void Keep(string name, EngineObject? asset) => loaded[name] = asset;

    byte[] Bytes(string source)
    {
        // An archive serves one reader at a time.
        lock (file)
        {
            using var from = (file.GetEntry(source) ?? throw new InvalidDataException($"The package {Name} lists {source}, but does not have it.")).Open();
            var data = new MemoryStream();
            from.CopyTo(data);
            return data.ToArray();
        }
    }

    private protected override void DestroyCore()
    {
        lock (file)
            file.Dispose();
        base.DestroyCore();
    }

    static R? Attempt<R>(Func<R?> f) where R : class
    {
        try
        {
            return f();
        }
        catch (Exception e)
        {
            Log.Exception(e);
            return null;
        }
    }

    static void Tell<R>(Action<R?> done, R? result) where R : class => Attempt<object>(() =>
    {
        done(result);
        return null;
    });
}

/// <summary>Assets of the program itself.</summary>
public static class BuiltIn
{
    /// <summary>None where there is no such asset.</summary>
    public static T? Load<T>(string name) where T : EngineObject
    {
        var known = PerWorld<Dictionary<string, EngineObject?>>.Current;
        if (!known.TryGetValue(name, out var asset) || asset is { Destroyed: true })
            known[name] = asset = Recipes.Make("", name);
        return Package.As<T>(asset);
    }
}
