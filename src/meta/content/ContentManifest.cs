using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;

namespace KalnMeta;

/// <param name="hash">The MD5 of its text.</param>
/// <param name="size">The size in bytes.</param>
public sealed record ContentPackage(string hash, long size)
{
    public bool IsIn(string path) => File.Exists(path) && new FileInfo(path).Length == size && Convert.ToHexStringLower(MD5.HashData(File.ReadAllBytes(path))) == hash;
}

/// <summary>Lists the documents of the content that belong together, except for the rules, which have their own versions.</summary>
public sealed class ContentManifest
{
    public const string FileName = "Manifest.json";
    private const int HashLength = 32, LongestSound = 100;

    /// <summary>The documents by their names.</summary>
    public SortedDictionary<string, ContentPackage> packages = new(StringComparer.Ordinal);

    /// <summary>The MD5 of the manifest itself.</summary>
    [JsonIgnore] public string version = "";

    public static ContentManifest Read(string folder) => Parse(File.ReadAllBytes(Path.Combine(folder, FileName)), null) ?? throw new InvalidDataException("the game's content has no manifest");

    /// <param name="version">The expected version; null accepts any.</param>
    /// <returns>Null when the version differs, or when the manifest names something that is no document.</returns>
    public static ContentManifest? Parse(byte[]? bytes, string? version)
    {
        if (bytes is null || Convert.ToHexStringLower(MD5.HashData(bytes)) is var own && version is not null && version != own) return null;
        try
        {
            var manifest = JsonConvert.DeserializeObject<ContentManifest>(Encoding.UTF8.GetString(bytes));
            if (manifest is null || !manifest.packages.All(it => IsDocument(it.Key) && it.Value is { hash.Length: HashLength, size: > 0 } package && package.hash.All(char.IsAsciiHexDigitLower))) return null;
            manifest.version = own;
            return manifest;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    public bool Has(string hash) => Find(hash) is not null;

    /// <returns>The name of the document with this hash.</returns>
    public string? Find(string hash) => packages.FirstOrDefault(it => it.Value.hash == hash).Key;

    public void Write(string folder) => File.WriteAllText(Path.Combine(folder, FileName), ToString());
    public override string ToString() => JsonConvert.SerializeObject(this, Formatting.None);

    /// <summary>Whether a name is that of a document. Others could lead outside the folder.</summary>
    private static bool IsDocument(string name) => name is ContentBuild.Boards or ContentBuild.Tiles or ContentBuild.Tutorials or ContentBuild.Languages
        || name.Split('/') is ["Texts", var file] && file.Length < HashLength && file.EndsWith(".json", StringComparison.Ordinal) && IsPlain(file[..^5])
        || name.Split('/') is [ContentBuild.SoundsFolder, var sound] && sound.Length < LongestSound && Path.GetExtension(sound) is ".bnk" or ".wem" && IsPlain(sound[..^4]);

    private static bool IsPlain(string name) => name.All(letter => char.IsAsciiLetterOrDigit(letter) || letter is '-' or '_');
}
