using Newtonsoft.Json;

namespace KalnCore;

/// <summary>Describes the asset packages of one build.</summary>
public sealed class QMAssetBundleManifest
{
    public string? platformName;
    /// <summary>The packages, by name with hash.</summary>
    public Dictionary<string, QMAssetBundleInfo> assetBundles = [];
    public string? version;

    public QMAssetBundleInfo? GetInfo(string assetBundleNameWithHash)
    {
        if (assetBundles.TryGetValue(assetBundleNameWithHash, out var info)) return info;
        QMLogger.LogError("Can't find bundle: " + assetBundleNameWithHash, CommonLogCategory.General, CommonLogTopic.AssetBundles);
        return null;
    }
}

public sealed class QMAssetBundleInfo
{
    public string name = "";
    /// <summary>The size in bytes.</summary>
    public ulong size;
    public List<string> dependencies = [];
    /// <summary>All packages that this one needs, directly or through others.</summary>
    public List<string> allDependencies = [];
}

public static class QMAssetBundleManifestLoader
{
    /// <summary>Reads a manifest. When the text holds none, an error is logged and null returned.</summary>
    public static QMAssetBundleManifest? Load(string json, string version)
    {
        try
        {
            var manifest = Json.DeserializeObject<QMAssetBundleManifest>(json, "asset bundle manifest") ?? throw new JsonException("the text is empty");
            manifest.version = version;
            return manifest;
        }
        catch (Exception e)
        {
            QMLogger.LogError($"Failed to deserialize asset bundle manifest with version {version}: {e.Message}");
            return null;
        }
    }
}

/// <summary>Finds packages by their plain names, without the hash that every build gives them.</summary>
public sealed class AssetBundleManifestInfo
{
    private const int HashLengthExcludingDivider = 32;
    private const int HashLength = HashLengthExcludingDivider + 1;

    private readonly QMAssetBundleManifest? _assetBundleManifest;
    private readonly Dictionary<string, string> _assetNameToNameWithHash = [];

    /// <exception cref="ArgumentException">Two packages have the same plain name.</exception>
    public AssetBundleManifestInfo(QMAssetBundleManifest? assetBundleManifest)
    {
        _assetBundleManifest = assetBundleManifest;
        if (assetBundleManifest == null) return;
        foreach (var name in assetBundleManifest.assetBundles.Keys) _assetNameToNameWithHash.Add(GetBundleNameWithoutHash(name), name);
    }

    public QMAssetBundleManifest? GetAssetBundleManifest() => _assetBundleManifest;

    /// <summary>The name with its hash. A name that the manifest does not have is returned unchanged, because it may already have its hash.</summary>
    public string GetNameWithHash(string bundleName) => _assetNameToNameWithHash.GetValueOrDefault(bundleName, bundleName);

    public List<string> GetAllDependencies(string bundleName) => _assetBundleManifest?.GetInfo(GetNameWithHash(bundleName))?.allDependencies ?? [];

    public static string GetBundleNameWithoutHash(string bundleNameWithHash)
    {
        if (GetWiseBundleNameWithoutHash(bundleNameWithHash, out var name)) return name;
        return bundleNameWithHash.Length <= HashLength ? bundleNameWithHash : bundleNameWithHash[..^HashLength];
    }

    /// <summary>Removes the hash of a sound bank, which stands between the last underscore and the extension. Returns false for all other packages.</summary>
    public static bool GetWiseBundleNameWithoutHash(string bundleNameWithHash, out string bundleNameWithoutHash)
    {
        bundleNameWithoutHash = bundleNameWithHash;
        var extension = Path.GetExtension(bundleNameWithHash);
        if (extension is not (".bnk" or ".wem")) return false;
        var divider = bundleNameWithHash.LastIndexOf('_');
        if (divider >= 0) bundleNameWithoutHash = bundleNameWithHash[..divider] + extension;
        return true;
    }
}
