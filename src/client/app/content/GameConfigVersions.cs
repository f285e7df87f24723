using System.Security.Cryptography;
using System.Text;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>The configurations that came with the game.</summary>
public sealed class MultiConfigDataDto
{
    public string? multiConfigHash;
    public List<GameConfigEntryDto> gameConfigs = [];

    /// <summary>The one with exactly these variations.</summary>
    public GameConfigEntryDto? GetGameConfig(IReadOnlyCollection<string> variations) => gameConfigs.Find(config => config.variations.ToHashSet().SetEquals(variations));
}

public sealed class GameConfigEntryDto
{
    public string gameConfigVersion = "";
    public List<string> variations = [];
    public string fileName = "";
}

/// <summary>Reads the configurations that came with the game.</summary>
/// <param name="built">The folder of its documents.</param>
public sealed class BundledGameConfigLoader(string built)
{
    public MultiConfigDataDto LoadMultiConfig() => JsonConvert.DeserializeObject<MultiConfigDataDto>(File.ReadAllText(Path.Combine(built, ContentBuild.MultiConfig)))!;
    public string PathOf(string fileName) => Path.Combine(built, Path.GetDirectoryName(ContentBuild.GameConfig)!, fileName);
    public string Load(string fileName) => File.ReadAllText(PathOf(fileName));

    /// <returns>None when there is none with exactly these variations.</returns>
    public string? Load(IReadOnlyCollection<string> variations) => LoadMultiConfig().GetGameConfig(variations) is { } config ? Load(config.fileName) : null;
}

/// <param name="BundledGameConfigFilename">None for one that was downloaded.</param>
public sealed record PickedGameConfig(
    string? MultiConfigVersion, string GameConfigVersion, string? BundledGameConfigFilename, bool GameConfigOverride = false, bool MultiConfigOverride = false);

public static class GameConfigFileValidator
{
    public static string GetVersion(string json) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(json)));

    /// <summary>The version is a digest of the document, so a download that broke off is never taken.</summary>
    public static bool IsValid(string? json, string version)
    {
        if (string.IsNullOrEmpty(json)) return false;
        var found = GetVersion(json);
        QMLogger.LogDebug($"Calculated GameConfig version: {found}, expected: {version}");
        return found == version;
    }
}

/// <summary>Configurations that came later, a file each.</summary>
/// <param name="folder">Relative to the data folder.</param>
public sealed class GameConfigDownloadStorage(string folder = "")
{
    private const string Folder = "gameconfigs";

    private string NameOf(string version) => Path.Combine(folder, Folder, $"GameConfig.{version}.json");

    public bool Has(string version) => ContentFileNames.IsSafe(version) && SaveLoad.Exists(NameOf(version));
    public string PathOf(string version) => SaveLoad.fullFilenameResolver.GetFullFilename(NameOf(version));
    public string? Load(string version) => Has(version) ? SaveLoad.Load(NameOf(version)) : null;
    public bool Save(string version, string json) => NetworkFile.Write(NameOf(version), json);

    public void DeleteAll() => DeleteAllBut();

    public void DeleteAllBut(params IEnumerable<string?> versions)
    {
        var kept = versions.OfType<string>().Select(version => Path.GetFileName(NameOf(version))).ToHashSet();
        foreach (var file in SaveLoad.List(Path.Combine(folder, Folder)).Where(it => !kept.Contains(Path.GetFileName(it)))) SaveLoad.Delete(file);
    }
}

/// <summary>To which configuration the game changes over.</summary>
public sealed class GameConfigUpgrade
{
    /// <summary>The build that it was meant for.</summary>
    public string? builtInMultiConfigHash;
    public string? toMultiConfigVersion, toGameConfigVersion;
    /// <summary>Versions that this build could not read.</summary>
    public List<string> failing = [];
}

/// <param name="folder">Relative to the data folder.</param>
public sealed class GameConfigUpgradeStorage(string folder = "")
{
    private string FileName => Path.Combine(folder, "gameconfig_upgrade.json");

    public GameConfigUpgrade Load() => NetworkFile.Read<GameConfigUpgrade>(FileName) ?? new();
    public void Save(GameConfigUpgrade upgrade) => NetworkFile.Write(FileName, ServerJson.ToText(upgrade));
}

public sealed class GameConfigUpgradeManager(GameConfigUpgradeStorage storage)
{
    private GameConfigUpgrade? _upgrade;

    public GameConfigUpgrade Upgrade => _upgrade ??= storage.Load();

    public bool IsFailing(string version) => Upgrade.failing.Contains(version);

    public void Set(string? builtInMultiConfigHash, string? toMultiConfigVersion, string toGameConfigVersion)
    {
        (Upgrade.builtInMultiConfigHash, Upgrade.toMultiConfigVersion, Upgrade.toGameConfigVersion) = (builtInMultiConfigHash, toMultiConfigVersion, toGameConfigVersion);
        storage.Save(Upgrade);
    }

    public void Clear()
    {
        if (Upgrade.toGameConfigVersion is not null) Set(Upgrade.builtInMultiConfigHash, null, null!);
    }

    /// <summary>A newer build may read what the one before could not.</summary>
    public void Forget()
    {
        Upgrade.failing.Clear();
        Set(null, null, null!);
    }

    /// <summary>This build never tries it again.</summary>
    public void MarkGameConfigAsFailingToLoad()
    {
        if (Upgrade.toGameConfigVersion is { } version && !IsFailing(version)) Upgrade.failing.Add(version);
        Clear();
    }
}

public interface IGameConfigPicker
{
    PickedGameConfig PickGameConfig(List<string>? overrideVariations, bool multiConfigOverride);

    /// <returns>None when it was downloaded and is not there any more.</returns>
    string? LoadGameConfigJson(PickedGameConfig picked);
    bool ShouldLoadNewGameConfig(string? multiConfigVersion, string? gameConfigVersion, List<string>? overrideVariations, bool multiConfigOverride);

    /// <summary>What was meant for another build is of no use any more.</summary>
    bool RemoveOldUpgrade();
}

/// <summary>Decides which configuration the game starts with.</summary>
public sealed class GameConfigPicker(
    GameConfigUpgradeManager upgrades, GameConfigProgressionData saved, MultiConfigDataDto multiConfig, GameConfigDownloadStorage downloads, BundledGameConfigLoader bundled)
    : IGameConfigPicker
{
    /// <summary>What a player with the same variations gets from this build.</summary>
    public GameConfigEntryDto BuiltIn =>
        multiConfig.GetGameConfig(saved.variations ?? []) ?? multiConfig.GetGameConfig([]) ?? multiConfig.gameConfigs.FirstOrDefault() ?? throw new InvalidDataException("the game has no configuration");

    public PickedGameConfig PickGameConfig(List<string>? overrideVariations, bool multiConfigOverride)
    {
        if (overrideVariations is not null)
        {
            if (multiConfig.GetGameConfig(overrideVariations) is { } wished)
            {
                QMLogger.LogDebug("Picked gameconfig from gameconfig debug override setting");
                return Bundled(wished) with { GameConfigOverride = true };
            }
            QMLogger.LogWarning($"There is no game configuration with the variations {string.Join(", ", overrideVariations)}");
        }
        if (multiConfigOverride) return Bundled(BuiltIn) with { MultiConfigOverride = true };
        if (upgrades.Upgrade is { toGameConfigVersion: { } version } upgrade && upgrade.builtInMultiConfigHash == multiConfig.multiConfigHash)
        {
            if (downloads.Has(version)) return new(upgrade.toMultiConfigVersion, version, null);
            if (multiConfig.gameConfigs.Find(config => config.gameConfigVersion == version) is { } other) return Bundled(other) with { MultiConfigVersion = upgrade.toMultiConfigVersion };
        }
        return Bundled(BuiltIn);
    }

    public string? LoadGameConfigJson(PickedGameConfig picked) => picked.BundledGameConfigFilename is { } name ? bundled.Load(name) : downloads.Load(picked.GameConfigVersion);

    public bool ShouldLoadNewGameConfig(string? multiConfigVersion, string? gameConfigVersion, List<string>? overrideVariations, bool multiConfigOverride) =>
        PickGameConfig(overrideVariations, multiConfigOverride) is var picked && (picked.MultiConfigVersion, picked.GameConfigVersion) != (multiConfigVersion, gameConfigVersion);

    public bool RemoveOldUpgrade()
    {
        var hasUpgrade = upgrades.Upgrade.toGameConfigVersion is not null;
        if (upgrades.Upgrade.builtInMultiConfigHash == multiConfig.multiConfigHash || !hasUpgrade && upgrades.Upgrade.failing.Count == 0) return false;
        upgrades.Forget();
        if (hasUpgrade) downloads.DeleteAll();
        return hasUpgrade;
    }

    private PickedGameConfig Bundled(GameConfigEntryDto config) => new(multiConfig.multiConfigHash, config.gameConfigVersion, config.fileName);
}

/// <summary>Brings configurations in the background.</summary>
public sealed class GameConfigDownloadManager(QueuedFileDownloader queue, GameConfigDownloadStorage storage, Func<string, string> getPath)
{
    private readonly HashSet<string> _running = [];

    /// <param name="done">Only when it is there and whole.</param>
    public void Download(string version, Action done)
    {
        if (!ContentFileNames.IsSafe(version) || !_running.Add(version)) return;
        queue.Fetch(getPath(version), foreground: false, (bytes, error) =>
        {
            _running.Remove(version);
            var json = bytes is null ? null : Encoding.UTF8.GetString(bytes);
            if (error is not null || !GameConfigFileValidator.IsValid(json, version))
            {
                QMLogger.LogWarning($"The game configuration {version} could not be brought: {error?.errorCode ?? "it is damaged"}");
                return;
            }
            if (storage.Save(version, json!)) done();
        });
    }
}
