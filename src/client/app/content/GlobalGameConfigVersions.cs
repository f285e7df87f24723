/*
 * Switches between the built-in global configuration and a downloaded one. A small record file for
 * each environment names the downloaded version in use; a missing or empty record means the
 * built-in one. The update manager gets the wanted version, and either points the record to it or
 * downloads it first. The version manager loads what the record names, and if that fails, it
 * resets the record and loads the built-in document.
 */
using KalnCore;

namespace KalnClient;

/// <summary>The files of the global configurations: the downloaded ones, and the choice between them.</summary>
/// <param name="environment">The server, each of which has its own files.</param>
/// <param name="folder">The folder, relative to the data folder.</param>
/// <param name="builtIn">Returns the text of the built-in configuration.</param>
public sealed class GlobalGameConfigVersionManagerFileOperations(string environment, string folder, Func<string> builtIn)
{
    /// <summary>
    /// Only the record has the environment in its name. Documents are named by their hash, so
    /// environments with the same folder share them.
    /// </summary>
    private string Record => Path.Combine(folder, $"latest_{environment}.txt");
    private string NameOf(string hash) => Path.Combine(folder, $"GlobalConfig.{hash}.json");

    public string LoadBuiltIn() => builtIn();
    public string? Load(string hash) => ContentFileNames.IsSafe(hash) && SaveLoad.Exists(NameOf(hash)) ? NetworkFile.Find(NameOf(hash)) : null;
    public bool Save(string hash, string json) => NetworkFile.Write(NameOf(hash), json);
    /// <summary>
    /// Empty text is what SaveLatest writes for null, so it is read back as null.
    /// </summary>
    public string? LoadLatest() => SaveLoad.Exists(Record) && NetworkFile.Find(Record) is { Length: > 0 } hash ? hash : null;
    public void SaveLatest(string? hash) => NetworkFile.Write(Record, hash ?? "");
}

/// <param name="canRead">Returns whether the document is a valid configuration.</param>
public sealed class GlobalGameConfigVersionManager(
    GlobalGameConfigVersionManagerFileOperations fileOperations, IKalnLogger logger, string? builtinGlobalGameConfigHash, Func<string, bool> canRead)
{
    /// <summary>
    /// Kept only in memory, so a failed version may be downloaded again after a restart.
    /// </summary>
    private readonly HashSet<string> _failing = [];

    public string? BuiltInHash => builtinGlobalGameConfigHash;

    /// <summary>The version of the downloaded configuration in use; null for the built-in one.</summary>
    public string? LatestHash => fileOperations.LoadLatest();
    public bool IsFailing(string hash) => _failing.Contains(hash);
    public string? Load(string hash) => fileOperations.Load(hash);
    public bool CanLoadGameConfig(string hash) => fileOperations.Load(hash) is { } json && canRead(json);

    /// <summary>
    /// Without a record, the built-in hash is the expected one. If a is loaded and the record names
    /// b, the result is true; if a is built in and forced, it is false.
    /// </summary>
    public bool ShouldLoadLatestGlobalGameConfig(string? loadedHash, bool forceBuiltIn) =>
        loadedHash != (forceBuiltIn ? builtinGlobalGameConfigHash : fileOperations.LoadLatest() ?? builtinGlobalGameConfigHash);

    /// <param name="load">Loads a document and returns whether this was successful.</param>
    public bool LoadLatestGlobalGameConfig(Func<string, bool> load, bool forceBuiltIn)
    {
        if (!forceBuiltIn && fileOperations.LoadLatest() is { } hash)
        {
            // A missing file counts as a failure just like a document that load rejects.
            if (fileOperations.Load(hash) is { } json && load(json))
            {
                logger.Log($"Downloaded config {hash} was successfully loaded", LogLevel.Debug);
                return true;
            }
            logger.Log($"Marking config {hash} as not working", LogLevel.Warning);
            _failing.Add(hash);
            // Reset before the fallback, so that later checks expect the built-in version.
            fileOperations.SaveLatest(null);
        }
        logger.Log($"Built-in config {builtinGlobalGameConfigHash} is now loading", LogLevel.Debug);
        return load(fileOperations.LoadBuiltIn());
    }

    public void SaveDownloadedConfig(string version, string json)
    {
        // The document is written first, so the record is not pointed to one that could not be
        // stored.
        if (fileOperations.Save(version, json)) fileOperations.SaveLatest(version);
    }

    /// <summary>
    /// The built-in version is recorded as null because its text comes from builtIn, not from a
    /// file in this folder.
    /// </summary>
    public void SetLatest(string version) => fileOperations.SaveLatest(version == builtinGlobalGameConfigHash ? null : version);
}

public sealed class GlobalGameConfigVersionUpdateManager(
    GlobalGameConfigVersionManager versionManager, QueuedFileDownloader queue, IKalnLogger logger, Func<string, string> getPath)
{
    private readonly HashSet<string> _running = [];
    private string? _named;

    /// <param name="completion">Called even after an error, because the start waits for it.</param>
    public void SetLatestGlobalGameConfigHashAndStartDownloadIfNecessary(string version, Action? completion)
    {
        // Set before anything else, so that a running download can see it is outdated. If a is
        // being fetched and b is named, a is dropped when it arrives, but its completion still
        // runs.
        _named = version;
        if (version == versionManager.BuiltInHash || versionManager.CanLoadGameConfig(version)) versionManager.SetLatest(version);
        else if (ContentFileNames.IsSafe(version) && !versionManager.IsFailing(version) && _running.Add(version))
        {
            queue.Fetch(getPath(version), foreground: true, (bytes, error) =>
            {
                _running.Remove(version);
                var json = bytes is null ? null : System.Text.Encoding.UTF8.GetString(bytes);
                if (version != _named) logger.Log($"The global configuration {version} comes too late: {_named} has been named since", LogLevel.Debug);
                else if (GameConfigFileValidator.IsValid(json, version)) versionManager.SaveDownloadedConfig(version, json!);
                else logger.Log($"The global configuration {version} could not be brought: {error?.errorCode ?? "it is damaged"}", LogLevel.Warning);
                // Runs after saving, so that whoever waited finds the new record.
                completion?.Invoke();
            });
            // The callback calls the completion in this case; going on would call it twice.
            return;
        }
        // Also reached for an invalid, failing or already running version. In the last case the
        // completion doesn't wait for the download.
        completion?.Invoke();
    }
}
