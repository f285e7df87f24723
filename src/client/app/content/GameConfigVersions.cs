/*
 * Chooses the game configuration for a start, from those built into the game and those downloaded
 * later. GameConfigPicker weighs the built-in list, the stored upgrade and the download folder,
 * and returns a PickedGameConfig whose text LoadGameConfigJson then reads. A download is stored
 * only if the MD5 checksum of its text equals its version. A stored upgrade counts only while its
 * build hash equals the hash of the built-in list, so a new build goes back to its own
 * configurations until another upgrade is set.
 */
using System.Security.Cryptography;
using System.Text;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>The list of built-in configurations.</summary>
public sealed class MultiConfigDataDto
{
    public string? multiConfigHash;
    public List<GameConfigEntryDto> gameConfigs = [];

    /// <summary>The configuration with exactly these variations; null without one.</summary>
    public GameConfigEntryDto? GetGameConfig(IReadOnlyCollection<string> variations) => gameConfigs.Find(config => config.variations.ToHashSet().SetEquals(variations));
}

public sealed class GameConfigEntryDto
{
    public string gameConfigVersion = "";
    /// <summary>
    /// Compared as a set, so order and duplicates don't matter: [a, b] matches [b, a, b], but not
    /// [a]. An empty list is the entry for players without variations.
    /// </summary>
    public List<string> variations = [];
    public string fileName = "";
}

/// <summary>Loads the built-in configurations.</summary>
/// <param name="built">The folder with the built-in documents.</param>
public sealed class BundledGameConfigLoader(string built)
{
    public MultiConfigDataDto LoadMultiConfig() => JsonConvert.DeserializeObject<MultiConfigDataDto>(File.ReadAllText(Path.Combine(built, ContentBuild.MultiConfig)))!;
    /// <summary>
    /// The name is relative to the folder of ContentBuild.GameConfig inside the built folder, not
    /// to the built folder itself.
    /// </summary>
    public string PathOf(string fileName) => Path.Combine(built, Path.GetDirectoryName(ContentBuild.GameConfig)!, fileName);
    public string Load(string fileName) => File.ReadAllText(PathOf(fileName));

    /// <returns>Null if there is no configuration with exactly these variations.</returns>
    public string? Load(IReadOnlyCollection<string> variations) => LoadMultiConfig().GetGameConfig(variations) is { } config ? Load(config.fileName) : null;
}

/// <param name="BundledGameConfigFilename">Null for a downloaded one.</param>
public sealed record PickedGameConfig(
    string? MultiConfigVersion, string GameConfigVersion, string? BundledGameConfigFilename, bool GameConfigOverride = false, bool MultiConfigOverride = false);

public static class GameConfigFileValidator
{
    /// <summary>
    /// Gives 32 lowercase hex digits. IsValid compares them exactly, so a version in uppercase
    /// would not match.
    /// </summary>
    public static string GetVersion(string json) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(json)));

    /// <summary>Whether the document is complete. Its version is a checksum.</summary>
    public static bool IsValid(string? json, string version)
    {
        if (string.IsNullOrEmpty(json)) return false;
        var found = GetVersion(json);
        QMLogger.LogDebug($"Calculated GameConfig version: {found}, expected: {version}");
        return found == version;
    }
}

/// <summary>Downloaded configurations, each in a file.</summary>
/// <param name="folder">The folder, relative to the data folder.</param>
public sealed class GameConfigDownloadStorage(string folder = "")
{
    private const string Folder = "gameconfigs";

    private string NameOf(string version) => Path.Combine(folder, Folder, $"GameConfig.{version}.json");

    /// <summary>
    /// The name is checked before it becomes part of a path. Load goes through this check; Save and
    /// PathOf don't, so they need a version that has already passed it.
    /// </summary>
    public bool Has(string version) => ContentFileNames.IsSafe(version) && SaveLoad.Exists(NameOf(version));
    public string PathOf(string version) => SaveLoad.fullFilenameResolver.GetFullFilename(NameOf(version));
    public string? Load(string version) => Has(version) ? SaveLoad.Load(NameOf(version)) : null;
    public bool Save(string version, string json) => NetworkFile.Write(NameOf(version), json);

    public void DeleteAll() => DeleteAllBut();

    public void DeleteAllBut(params IEnumerable<string?> versions)
    {
        // Null versions are skipped, so callers can pass optional ones. Only file names are
        // compared, so the folder prefix of the listed files doesn't matter.
        var kept = versions.OfType<string>().Select(version => Path.GetFileName(NameOf(version))).ToHashSet();
        foreach (var file in SaveLoad.List(Path.Combine(folder, Folder)).Where(it => !kept.Contains(Path.GetFileName(it)))) SaveLoad.Delete(file);
    }
}

/// <summary>The configuration to which the game changes.</summary>
public sealed class GameConfigUpgrade
{
    /// <summary>The build for which it was chosen.</summary>
    public string? builtInMultiConfigHash;
    /// <summary>
    /// While toGameConfigVersion is null, there is no upgrade, whatever the other fields hold.
    /// </summary>
    public string? toMultiConfigVersion, toGameConfigVersion;
    /// <summary>The versions that this build could not read.</summary>
    public List<string> failing = [];
}

/// <param name="folder">The folder, relative to the data folder.</param>
public sealed class GameConfigUpgradeStorage(string folder = "")
{
    private string FileName => Path.Combine(folder, "gameconfig_upgrade.json");

    public GameConfigUpgrade Load() => NetworkFile.Read<GameConfigUpgrade>(FileName) ?? new();
    public void Save(GameConfigUpgrade upgrade) => NetworkFile.Write(FileName, ServerJson.ToText(upgrade));
}

/// <summary>
/// Keeps one record in memory, loaded at its first use. The methods change this instance and then
/// write it as a whole, so a change to the failing list is stored only by the Set that follows it.
/// </summary>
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
        // Passing null as the game version is what marks the upgrade as absent. The build hash and
        // the failing list stay, so the versions that failed remain known for this build. Without
        // an upgrade nothing is written.
        if (Upgrade.toGameConfigVersion is not null) Set(Upgrade.builtInMultiConfigHash, null, null!);
    }

    /// <summary>Forgets the failed versions, because a newer build may be able to read them.</summary>
    public void Forget()
    {
        // Must come before Set, which writes the record; otherwise the old list would stay in the
        // file.
        Upgrade.failing.Clear();
        Set(null, null, null!);
    }

    /// <summary>Marks the configuration as unreadable, so that this build never tries it again.</summary>
    public void MarkGameConfigAsFailingToLoad()
    {
        // The version has to be noted before Clear removes it and saves. For example, an upgrade
        // to v2 with an empty failing list becomes no upgrade with the failing list [v2].
        if (Upgrade.toGameConfigVersion is { } version && !IsFailing(version)) Upgrade.failing.Add(version);
        Clear();
    }
}

public interface IGameConfigPicker
{
    PickedGameConfig PickGameConfig(List<string>? overrideVariations, bool multiConfigOverride);

    /// <returns>Null if it was downloaded and is missing now.</returns>
    string? LoadGameConfigJson(PickedGameConfig picked);
    bool ShouldLoadNewGameConfig(string? multiConfigVersion, string? gameConfigVersion, List<string>? overrideVariations, bool multiConfigOverride);

    /// <summary>Removes a configuration that was chosen for another build.</summary>
    bool RemoveOldUpgrade();
}

/// <summary>Chooses the configuration for the start.</summary>
public sealed class GameConfigPicker(
    GameConfigUpgradeManager upgrades, GameConfigProgressionData saved, MultiConfigDataDto multiConfig, GameConfigDownloadStorage downloads, BundledGameConfigLoader bundled)
    : IGameConfigPicker
{
    /// <summary>The built-in configuration for the player's variations.</summary>
    public GameConfigEntryDto BuiltIn =>
        multiConfig.GetGameConfig(saved.variations ?? []) ?? multiConfig.GetGameConfig([]) ?? multiConfig.gameConfigs.FirstOrDefault() ?? throw new InvalidDataException("the game has no configuration");

    /// <summary>
    /// The first match wins: the wished variations, the forced built-in configuration, a valid
    /// upgrade, then the built-in configuration for the player. Wished variations that don't exist
    /// only cause a warning, and the search goes on.
    /// </summary>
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
        // An upgrade from another build is passed over here even if RemoveOldUpgrade has not run
        // yet.
        if (upgrades.Upgrade is { toGameConfigVersion: { } version } upgrade && upgrade.builtInMultiConfigHash == multiConfig.multiConfigHash)
        {
            if (downloads.Has(version)) return new(upgrade.toMultiConfigVersion, version, null);
            // The upgrade may lead to a version that is built in and needs no download. The result
            // still carries the list version of the upgrade, because ShouldLoadNewGameConfig
            // compares that too. If the version is in neither place, the player's built-in
            // configuration is used.
            if (multiConfig.gameConfigs.Find(config => config.gameConfigVersion == version) is { } other) return Bundled(other) with { MultiConfigVersion = upgrade.toMultiConfigVersion };
        }
        return Bundled(BuiltIn);
    }

    public string? LoadGameConfigJson(PickedGameConfig picked) => picked.BundledGameConfigFilename is { } name ? bundled.Load(name) : downloads.Load(picked.GameConfigVersion);

    /// <summary>
    /// Repeats the choice and compares both versions, so a new list version counts as a change even
    /// if the game version is the same. The override flags are not compared.
    /// </summary>
    public bool ShouldLoadNewGameConfig(string? multiConfigVersion, string? gameConfigVersion, List<string>? overrideVariations, bool multiConfigOverride) =>
        PickGameConfig(overrideVariations, multiConfigOverride) is var picked && (picked.MultiConfigVersion, picked.GameConfigVersion) != (multiConfigVersion, gameConfigVersion);

    public bool RemoveOldUpgrade()
    {
        // Read before Forget, which sets the version to null.
        var hasUpgrade = upgrades.Upgrade.toGameConfigVersion is not null;
        // Nothing is done for the same build, or if there is neither an upgrade nor a failed
        // version. If there are only failed versions, they are forgotten, but the downloads stay
        // and the result is false.
        if (upgrades.Upgrade.builtInMultiConfigHash == multiConfig.multiConfigHash || !hasUpgrade && upgrades.Upgrade.failing.Count == 0) return false;
        upgrades.Forget();
        if (hasUpgrade) downloads.DeleteAll();
        return hasUpgrade;
    }

    private PickedGameConfig Bundled(GameConfigEntryDto config) => new(multiConfig.multiConfigHash, config.gameConfigVersion, config.fileName);
}

/// <summary>Downloads configurations in the background.</summary>
public sealed class GameConfigDownloadManager(QueuedFileDownloader queue, GameConfigDownloadStorage storage, Func<string, string> getPath)
{
    private readonly HashSet<string> _running = [];

    /// <param name="done">Called only if the file is complete.</param>
    public void Download(string version, Action done)
    {
        // A version that is already being fetched is not queued twice. The second caller's done is
        // then dropped, not called later.
        if (!ContentFileNames.IsSafe(version) || !_running.Add(version)) return;
        queue.Fetch(getPath(version), foreground: false, (bytes, error) =>
        {
            // Removed before the checks, so that a failed version can be requested again.
            _running.Remove(version);
            var json = bytes is null ? null : Encoding.UTF8.GetString(bytes);
            if (error is not null || !GameConfigFileValidator.IsValid(json, version))
            {
                QMLogger.LogWarning($"The game configuration {version} could not be brought: {error?.errorCode ?? "it is damaged"}");
                return;
            }
            // If writing fails, done is not called, so a caller can rely on the stored file.
            if (storage.Save(version, json!)) done();
        });
    }
}
