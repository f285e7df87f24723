using System.Diagnostics;
using System.Text;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>The address of packages on a content host.</summary>
public static class PackageDownloadUrl
{
    private static string Folder => new ActiveBuildSettings().GetAssetBundlesBucket();

    public static string GetManifestPath(string version) => $"{Folder}/manifest_{version}.json";
    public static string GetPath(string hash) => $"{Folder}/{hash}.json";
}

/// <summary>
/// Content other than rules, such as boards, texts and tutorials, comes in packages. A manifest tells which of them belong together, and the server names the newest one. When all of its packages are complete on this device, the game uses them instead of the built-in ones. Until then, and after any error, nothing changes.
/// </summary>
/// <param name="built">The folder with the built-in documents.</param>
/// <param name="folder">The folder with the player's files, relative to the data folder.</param>
public sealed class ContentPackages(string built, string folder, IFileRequester requester, QueuedFileDownloader downloader) : IPendingDownloads
{
    private const int ManifestTimeoutMs = 10_000, MostDamages = 3;
    private const string Folder = "bundles", State = "active.json", Platform = "desktop";

    private readonly ContentManifest _builtIn = ContentManifest.Read(built);
    private readonly Dictionary<string, int> _damages = [];
    private readonly HashSet<string> _onTheirWay = [];
    /// <summary>The manifests that are refused until the next start.</summary>
    private readonly HashSet<string> _refused = [];
    private ActiveManifest? _state;
    private ContentManifest? _pending;
    private string? _asked;
    /// <summary>The version that the server has named last.</summary>
    private string? _named;
    private Download? _download;
    private Action? _swap;

    /// <summary>A running download, with the data for measuring how long players wait.</summary>
    private sealed record Download(string Session, long Begin, ulong Size, int Count);

    /// <summary>Deletes all packages. It has to be called before any of them is read.</summary>
    public static void DeleteAll(string folder) => Try(() => Directory.Delete(SaveLoad.fullFilenameResolver.GetFullFilename(Path.Combine(folder, Folder)), recursive: true));

    /// <summary>Raised when other packages are in use.</summary>
    public event Action? onChanged;

    /// <summary>Whether the player has to wait for the running download.</summary>
    public bool IsForced { get; private set; }

    /// <summary>Whether packages are downloaded in the background. If not, they come only when the player waits for them. A running download continues.</summary>
    public bool BackgroundDownloadsAllowed
    {
        get;
        set
        {
            field = value;
            if (value && _pending is { } manifest) Begin(manifest);
        }
    } = true;

    public bool IsLocked { get; private set; }

    /// <summary>Keeps the present packages in use until they are unlocked. Newer ones are downloaded but wait.</summary>
    public void SetActiveManifestLocked(bool locked)
    {
        IsLocked = locked;
        if (locked || _swap is not { } swap) return;
        _swap = null;
        swap();
    }

    /// <summary>Whether new rules have to wait for their packages. A battle without its board could not begin.</summary>
    public bool HoldsRulesBack => _pending is not null || _asked is not null || _swap is not null || IsRefused;
    private bool IsRefused => _named is { } named && _refused.Contains(named);

    public string Version => Active.version ?? _builtIn.version;
    public string BuiltInVersion => _builtIn.version;

    /// <summary>The version to which the game is changing; null without one.</summary>
    public string? PendingVersion => _pending?.version ?? _asked;

    private string Root => SaveLoad.fullFilenameResolver.GetFullFilename(Path.Combine(folder, Folder));
    private string PathOf(string hash) => Path.Combine(Root, hash + ".json");
    internal string FolderOf(string version) => Path.Combine(Root, version);

    /// <summary>The manifest in use, which is stored for the next start. It is valid only for the build that has chosen it.</summary>
    private sealed class ActiveManifest
    {
        public string? version, builtInVersion;
        /// <summary>The versions that this build could not read.</summary>
        public List<string> failing = [];
    }

    private ActiveManifest Active
    {
        get
        {
            if (_state is not null) return _state;
            var kept = NetworkFile.Read<ActiveManifest>(Path.Combine(folder, Folder, State));
            if (kept?.builtInVersion == _builtIn.version && (kept.version is null || Directory.Exists(FolderOf(kept.version)))) return _state = kept;
            if (kept is not null) Try(() => Directory.Delete(Root, recursive: true));
            return _state = new() { builtInVersion = _builtIn.version };
        }
    }

    /// <summary>The folder with the documents in use; null for the built-in ones.</summary>
    public string? ActiveFolder => Active.version is { } version ? FolderOf(version) : null;

    /// <param name="isStart">Whether this is the server's first message after the start.</param>
    /// <param name="completion">Called as soon as the necessary downloads are known.</param>
    public void Apply(AssetBundleManifestUpgradeDto? upgrade, bool isStart, Action? completion)
    {
        if (upgrade?.toManifestVersion is not { Length: > 0 } version || !IsMeantForUs(upgrade))
        {
            completion?.Invoke();
            return;
        }
        var wasRefused = IsRefused;
        _named = version;
        if (version == Version && _pending is null && _asked is null && _swap is null || version == _pending?.version || version == _asked || IsRefused)
        {
            // The rules may have waited for packages that are no longer needed.
            if (wasRefused && !IsRefused) onChanged?.Invoke();
            completion?.Invoke();
            return;
        }
        if (Active.failing.Contains(version))
        {
            QMLogger.LogDebug($"The packages {version} cannot be read by this version of the game");
            _refused.Add(version);
            completion?.Invoke();
            return;
        }
        _swap = null;
        if (version == _builtIn.version)
        {
            // The running download is no longer needed.
            (_pending, _asked) = (null, null);
            if (Version == version) GoBack();
            else Swap(GoBack);
            completion?.Invoke();
            return;
        }
        IsForced = upgrade.upgradeBehaviour == ManifestUpgradeBehaviour.FORCE_UPGRADE_IMMEDIATELY || isStart && upgrade.upgradeBehaviour != ManifestUpgradeBehaviour.DONT_PROMPT;
        _asked = version;
        requester.Request(PackageDownloadUrl.GetManifestPath(version), null, ManifestTimeoutMs, (bytes, error) =>
        {
            if (_asked == version)
            {
                _asked = null;
                if (ContentManifest.Parse(bytes, version) is { } manifest) Begin(manifest);
                else Refuse(version, $"the manifest {version} {(error is null ? "is damaged" : $"could not be brought: {error.errorCode}")}");
            }
            completion?.Invoke();
        });

        void GoBack()
        {
            Use(null);
            End(isThere: true);
        }
    }

    /// <summary>Deletes packages that are older than those in use. It is called at the start. Newer ones belong to an unfinished download.</summary>
    /// <param name="good">The version to which the game may have to return.</param>
    public void DeleteOld(string? good) => Try(() =>
    {
        var state = SaveLoad.fullFilenameResolver.GetFullFilename(Path.Combine(folder, Folder, State));
        if (!File.Exists(state)) return;
        var used = new[] { Active.version, good }.Where(version => version is not null && File.Exists(Path.Combine(FolderOf(version), ContentManifest.FileName))).ToHashSet();
        var since = File.GetLastWriteTimeUtc(state);
        foreach (var old in Directory.GetDirectories(Root).Where(it => !used.Contains(Path.GetFileName(it)))) Directory.Delete(old, recursive: true);
        var needed = used.SelectMany(version => ContentManifest.Read(FolderOf(version!)).packages.Values).Select(package => PathOf(package.hash)).Append(state).ToHashSet();
        foreach (var old in Directory.GetFiles(Root).Where(it => !needed.Contains(it) && File.GetLastWriteTimeUtc(it) < since)) File.Delete(old);
    });

    /// <summary>Deletes all downloaded packages. The game uses the built-in ones until the server names others.</summary>
    public void DeleteAllDownloadedBundles()
    {
        Use(null);
        downloader.CancelAllDownloads();
        End(isThere: false);
        Try(() =>
        {
            if (!Directory.Exists(Root)) return;
            foreach (var old in Directory.GetDirectories(Root)) Directory.Delete(old, recursive: true);
            foreach (var old in Directory.GetFiles(Root).Where(it => Path.GetFileName(it) != State)) File.Delete(old);
        });
    }

    /// <summary>Lists the built-in and the downloaded files, for developers.</summary>
    /// <param name="search">A text that the names have to contain; empty for all.</param>
    public string GetAssetBundleDebugString(string search)
    {
        StringBuilder text = new("Bundles in build:\n");
        foreach (var (name, package) in _builtIn.packages.Where(it => Is(it.Key))) text.Append($"{name} ({Size(package.size)}) ({package.hash})\n");
        text.Append("\nDownloaded: ");
        if (!Directory.Exists(Root)) return text.Append('-').ToString();
        foreach (var file in Directory.GetFiles(Root, "*", SearchOption.AllDirectories).Where(it => Is(Path.GetRelativePath(Root, it))).Order(StringComparer.Ordinal))
            text.Append($"\n{Path.GetRelativePath(Root, file)} ({Size(new FileInfo(file).Length)})");
        return text.ToString();

        bool Is(string name) => name.Contains(search, StringComparison.OrdinalIgnoreCase);
        static string Size(long bytes) => MemorySizeFormatter.GetReadableSize((ulong)bytes, "{0:0.#}");
    }

    /// <summary>Lists the built-in and the downloaded boards, with the numbers of their sets of spawn points.</summary>
    /// <inheritdoc cref="GetAssetBundleDebugString"/>
    public string GetAssetBundleBoardsDebugString(string search)
    {
        return $"<b>Bundled in build:</b>\n{List(built)}\n<b>Downloaded:</b>\n{(ActiveFolder is { } active ? List(active) : "-")}";

        string List(string place) => string.Concat(JArray.Parse(File.ReadAllText(Path.Combine(place, ContentBuild.Boards))).Where(it => $"{it["Id"]}".Contains(search, StringComparison.OrdinalIgnoreCase))
            .Select(it => $"{it["Id"]} {string.Concat(Enumerable.Range(0, (it["SpawnPointSets"] as JArray)?.Count ?? 0).Select(set => $"{set},"))}\n"));
    }

    /// <summary>Copies the sounds to the folder where they are searched, and removes those of other packages.</summary>
    public void PlaceSounds() => Try(() =>
    {
        WwiseFileDownloadHandler.DeleteAll();
        if (ActiveFolder is not { } active) return;
        foreach (var (name, package) in ContentManifest.Read(active).packages)
            if (!_builtIn.Has(package.hash)) WwiseFileDownloadHandler.HandleOnFileDownloaded(Path.Combine(active, name));
    });

    /// <summary>Marks the packages in use as unreadable.</summary>
    public void MarkAsFailing()
    {
        if (Active.version is not { } version) return;
        Active.failing.Add(version);
        _refused.Add(version);
        _named = version;
        Use(null);
    }

    // Downloads that the player may have to wait for

    public ulong TotalSize => (ulong)Missing(_pending).Sum(it => it.size);
    public bool IsOnCarrierNetwork => false;
    public bool NeedsRestart => false;

    public void DownloadAllPendingAssetBundlesInForeground(Action<ulong, ulong> onProgress, Action<bool> onDone)
    {
        (_total, _onProgress, _onDone) = (TotalSize, onProgress, onDone);
        if (_pending is { } manifest) Begin(manifest);
        else if (_asked is null) End(isThere: !IsRefused);
    }

    /// <returns>Whether a download has failed and the player has to be told. It is true only once.</returns>
    public bool TakeFailure()
    {
        var hasFailed = _hasFailed;
        _hasFailed = false;
        return hasFailed;
    }

    private Action<ulong, ulong>? _onProgress;
    private Action<bool>? _onDone;
    private ulong _total;
    private bool _hasFailed;

    private static bool IsMeantForUs(AssetBundleManifestUpgradeDto upgrade) =>
        (string.IsNullOrEmpty(upgrade.platform) || upgrade.platform.Equals(Platform, StringComparison.OrdinalIgnoreCase))
        && (string.IsNullOrEmpty(upgrade.clientVersion) || new ActiveBuildSettings() is var own && upgrade.clientVersion is var version && (version == own.Version || version == own.VersionWithVersionCode));

    private void Begin(ContentManifest manifest)
    {
        if (_pending != manifest)
        {
            (_pending, _download) = (manifest, null);
            _total = TotalSize;
            _onProgress?.Invoke(_total, _total);
        }
        var missing = Missing(manifest);
        if (missing.Count > 0 && !BackgroundDownloadsAllowed && !IsForced && _onDone is null) return;
        if (missing.Count == 0) Swap(() => Complete(manifest));
        else if (_download is null)
        {
            _download = new($"{Guid.NewGuid()}", Stopwatch.GetTimestamp(), TotalSize, missing.Count);
            Track(manifest, isCompleted: false);
        }
        foreach (var package in missing) Bring(package);
    }

    private void Track(ContentManifest manifest, bool isCompleted)
    {
        if (_download is not { } it) return;
        LocalPlayer.Tracking.AssetBundleDownload(
            ContentHost.Names.FirstOrDefault(), isCompleted, isCompleted ? 100 : 0, manifest.version, it.Size, it.Count, it.Session, !IsForced, new((long)Stopwatch.GetElapsedTime(it.Begin).TotalMilliseconds));
    }

    private List<ContentPackage> Missing(ContentManifest? manifest) => [.. (manifest?.packages.Values.AsEnumerable() ?? []).Where(it => !_builtIn.Has(it.hash) && !IsWhole(it)).DistinctBy(it => it.hash)];
    private bool IsWhole(ContentPackage package) => new FileInfo(PathOf(package.hash)) is { Exists: true } file && file.Length == package.size;

    private void Bring(ContentPackage package)
    {
        // A running download has a callback already. The player may only have begun to wait for it.
        var isNew = _onTheirWay.Add(package.hash);
        downloader.Enqueue(PackageDownloadUrl.GetPath(package.hash), PathOf(package.hash), IsForced || _onDone is not null, isNew ? error => Take(package, error) : null);
    }

    private void Take(ContentPackage package, Error? error)
    {
        _onTheirWay.Remove(package.hash);
        var isDamaged = error is null && !package.IsIn(PathOf(package.hash));
        if (isDamaged) Try(() => File.Delete(PathOf(package.hash)));
        if (_pending is not { } manifest || !manifest.Has(package.hash)) return;
        if (error is not null)
        {
            Refuse(manifest.version, $"a package could not be brought: {error.errorCode}", error.errorCode);
            return;
        }
        if (isDamaged)
        {
            var damages = _damages[package.hash] = _damages.GetValueOrDefault(package.hash) + 1;
            // Another host may have an undamaged file.
            if (damages < MostDamages) Bring(package);
            else Refuse(manifest.version, $"the package {package.hash} is damaged");
            return;
        }
        _onProgress?.Invoke(TotalSize, _total);
        // The server may have named another version meanwhile, which is used instead.
        if (_asked is null && Missing(manifest).Count == 0) Swap(() => Complete(manifest));
    }

    private void Swap(Action swap)
    {
        if (IsLocked) _swap = swap;
        else swap();
    }

    /// <summary>Combines the packages to a complete set of documents, like the built-in one.</summary>
    private void Complete(ContentManifest manifest)
    {
        try
        {
            var target = FolderOf(manifest.version);
            foreach (var source in Directory.GetFiles(built, "*.json", SearchOption.AllDirectories)) Copy(source, Path.Combine(target, Path.GetRelativePath(built, source)));
            foreach (var (name, package) in manifest.packages) Copy(_builtIn.Find(package.hash) is { } own ? Path.Combine(built, own) : PathOf(package.hash), Path.Combine(target, name));
            manifest.Write(target);
            Use(manifest.version);
            Track(manifest, isCompleted: true);
            End(isThere: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Refuse(manifest.version, e.Message, ContentFileNames.CodeOf(e));
        }

        static void Copy(string source, string target)
        {
            QMFileUtil.CreateDirectoryForFile(target);
            File.Copy(source, target, overwrite: true);
        }
    }

    private void Use(string? version)
    {
        (_pending, _asked, _swap) = (null, null, null);
        if (Active.version != version)
        {
            Active.version = version;
            NetworkFile.Write(Path.Combine(folder, Folder, State), ServerJson.ToText(Active));
            PlaceSounds();
            QMLogger.LogDebug($"Hot swapping asset bundle manifest, new manifest: {Version}");
        }
        // The rules may have waited for packages that will not come now.
        onChanged?.Invoke();
    }

    /// <summary>Refuses a version and keeps the present packages. The server names it again at the next start.</summary>
    private void Refuse(string version, string reason, string? errorCode = null)
    {
        // If the player is waiting, he has to free some space first. He wasn't told about downloads in the background, but he is the only one who can solve this problem.
        if (errorCode == ContentFileNames.DiskFull && _onDone is not null) Loader.LoadDiskFull(forContent: true);
        else _hasFailed |= ContentFileNames.IsOfDisk(errorCode) || IsForced || _onDone is not null;
        _refused.Add(version);
        QMLogger.LogWarning($"Newer content cannot be taken: {reason}");
        LocalPlayer.Tracking.TrackError(ErrorType.DOWNLOAD_FAILED, reason, version, "", "");
        (_pending, _asked) = (null, null);
        End(isThere: false);
    }

    private void End(bool isThere)
    {
        (IsForced, _download) = (false, null);
        var done = _onDone;
        (_onDone, _onProgress) = (null, null);
        done?.Invoke(isThere);
    }

    private static void Try(Action action)
    {
        try
        {
            action();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            QMLogger.LogDebug($"A package cannot be deleted: {e.Message}");
        }
    }
}
