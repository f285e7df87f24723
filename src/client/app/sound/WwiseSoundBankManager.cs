/*
 * Loads sound banks and counts their users, so that a bank stays in memory until its last user has
 * released it. LoadBank looks up the needed banks in the index and calls itself for each of them,
 * and a BankLoadSynchronizer joins all the answers into one callback. CreateAsync builds the
 * manager once the index has been read, and checks the downloaded files before it hands the
 * manager over. During an interruption, releases wait in _bankUnloadQueue until Update passes them
 * on. WwiseSoundBankLoader ties one use of a bank to the lifetime of its object.
 */
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Loads banks while they are used, together with other banks that they need.</summary>
public sealed class WwiseSoundBankManager
{
    internal const string BankEnding = ".bnk", MediaEnding = ".wem";
    private const string VersionKey = "SoundbankVersion";
    /// <summary>
    /// Assumed while no version is stored, so a first start with banks of version 140 deletes
    /// nothing on account of the version.
    /// </summary>
    private const int FirstVersion = 140;

    /// <summary>
    /// Null if the index could not be read. LoadBank then reports a failure for every bank, and
    /// GetBankForEvent returns null.
    /// </summary>
    private readonly WwiseSoundBanksInfo? _wwiseSoundBanksInfo;

    /// <summary>The number of users of each bank.</summary>
    private readonly Dictionary<string, int> _loadedBanks = [];
    /// <summary>
    /// Holds a bank from just before SoundBanks.Load until its callback. The users are already
    /// counted in _loadedBanks during that time.
    /// </summary>
    private readonly HashSet<string> _banksBeingLoaded = [];

    /// <summary>The banks to unload, with an entry for each user that has released one.</summary>
    private readonly List<string> _bankUnloadQueue = [];
    /// <summary>
    /// While this is true, UnloadBank only queues. Loading goes on as usual.
    /// </summary>
    private bool _interrupted;

    private WwiseSoundBankManager(WwiseSoundBanksInfo? info) => _wwiseSoundBanksInfo = info;

    /// <param name="onDone">Called with whether files were deleted that have to be downloaded again.</param>
    public static void CreateAsync(SoundBanksInBuild soundBanksInBuild, Action<WwiseSoundBankManager, bool> onDone)
    {
        // The manager is found through the WwiseSoundManager in the scene, so a second call hands
        // back the known one and skips the file checks.
        if (Get() is { } known)
        {
            Log("[Wwise] WwiseSoundBankManager.Create called more than once", LogLevel.Error);
            onDone(known, false);
            return;
        }
        // An unreadable index counts as version 0. The manager is created all the same and onDone
        // is called.
        WwiseSoundBanksInfo.CreateAsync(soundBanksInBuild, info => onDone(new(info), PerformSanityChecks(info?.GetSoundbankVersion() ?? 0)));
    }

    /// <summary>Null before the sounds have started.</summary>
    public static WwiseSoundBankManager? Get() => SceneObject.FindAll<WwiseSoundManager>().FirstOrDefault()?.soundBankManager;

    public static string GetBanksPersistentDataPath() => Path.Combine(PathHelper.GetPersistentDataPath(), "SoundBanks");
    /// <summary>
    /// This folder lies inside the bank folder, so deleting that one recursively removes the
    /// recordings as well.
    /// </summary>
    public static string GetMediaPersistentDataPath() => Path.Combine(GetBanksPersistentDataPath(), "Media");

    /// <param name="doneCallback">Called when the bank and all others that it needs are loaded or have failed.</param>
    public void LoadBank(string? bankName, Action<bool>? doneCallback = null)
    {
        // Every way out of this method has to call doneCallback once. The synchronizers count
        // these calls, so a missing one would leave their callers waiting forever.
        if (string.IsNullOrEmpty(bankName))
        {
            Log("[Wwise] Tried to load null bank!", LogLevel.Error);
            doneCallback?.Invoke(false);
            return;
        }
        // Nothing has been counted yet for a bank that the index doesn't know, so there is nothing
        // to release here.
        if (_wwiseSoundBanksInfo?.GetDependencies(bankName) is not { } dependencies)
        {
            doneCallback?.Invoke(false);
            Log($"[Wwise] Failed to get dependencies for {bankName}{(_wwiseSoundBanksInfo == null ? ": wwiseSoundBanksInfo is null. not loading" : ", not loading")}", LogLevel.Error);
            return;
        }
        // The use is counted before the needed banks are loaded. If two banks need each other, the
        // inner call finds a count above zero and returns, which ends the recursion.
        var uses = _loadedBanks.GetValueOrDefault(bankName);
        _loadedBanks[bankName] = uses + 1;
        if (uses > 0)
        {
            doneCallback?.Invoke(true);
            return;
        }
        // The first user of a bank also loads the needed ones, and the last one releases them. So banks that need each other are unloaded, too.
        var needed = dependencies.dependantOnSoundBanks;
        // One answer is expected for each needed bank and one for the bank itself. With two needed
        // banks, the callback comes after the third answer.
        BankLoadSynchronizer synchronizer = new(needed.Count + 1, doneCallback);
        foreach (var bank in needed) LoadBank(bank, synchronizer.OnBankLoaded);
        // Added before the load starts, so that the callback finds the name to remove even if it
        // runs at once.
        _banksBeingLoaded.Add(bankName);
        SoundBanks.Load(WwiseUtils.GetPathOfBank(bankName), isLoaded =>
        {
            _banksBeingLoaded.Remove(bankName);
            // A failure sets the count to zero, whatever the number of users. If the bank was
            // unloaded while it was loading, its count is already zero and the needed banks have
            // been released, so that must not happen twice.
            if (!isLoaded)
            {
                Log($"[Wwise] {bankName} failed to load with result: it cannot be read", LogLevel.Error);
                // The bank is released, so that its next user can try again.
                if (_loadedBanks.GetValueOrDefault(bankName) > 0) Release(bankName, needed);
            }
            synchronizer.OnBankLoaded(isLoaded);
        });
    }

    public void LoadBanks(IReadOnlyList<string>? banks, Action<bool>? doneCallback = null)
    {
        if (banks == null) Log("[Wwise] Tried to load null list of banks!", LogLevel.Error);
        // A missing list counts as a failure and an empty one as a success. Both are answered
        // here, because a synchronizer that expects zero answers never calls back.
        if (banks is not { Count: > 0 })
        {
            doneCallback?.Invoke(banks != null);
            return;
        }
        BankLoadSynchronizer synchronizer = new(banks.Count, doneCallback);
        foreach (var bank in banks) LoadBank(bank, synchronizer.OnBankLoaded);
    }

    public void UnloadBank(string? bankName)
    {
        if (string.IsNullOrEmpty(bankName))
        {
            Log("[Wwise] Tried to unload null Sound Bank", LogLevel.Warning);
            return;
        }
        if (_interrupted)
        {
            Log($"[Wwise] Tried to unload bank {bankName} while interrupted, queuing instead", LogLevel.Info);
            _bankUnloadQueue.Add(bankName);
            return;
        }
        // With three users, the first two calls lower the count to 1 and the third unloads the
        // bank. The count never becomes negative, because a release without a user only logs a
        // warning.
        var uses = _loadedBanks.GetValueOrDefault(bankName);
        if (uses == 0) Log($"[Wwise] Tried to unload Sound Bank: {bankName} but it's not loaded", LogLevel.Warning);
        else if (uses > 1) _loadedBanks[bankName] = uses - 1;
        else
        {
            SoundBanks.Unload(bankName);
            Release(bankName, _wwiseSoundBanksInfo?.GetDependencies(bankName)?.dependantOnSoundBanks ?? []);
        }
    }

    /// <summary>Has to be called once a frame.</summary>
    public void Update()
    {
        if (_interrupted || _bankUnloadQueue.Count == 0) return;
        // Each entry is one release, so a bank that was queued twice loses two users. A copy is
        // walked because UnloadBank itself can write to the queue.
        var banks = _bankUnloadQueue.ToArray();
        _bankUnloadQueue.Clear();
        foreach (var bank in banks) UnloadBank(bank);
    }

    public string? GetBankForEvent(string eventName) => _wwiseSoundBanksInfo?.GetBankForEvent(eventName);
    public bool IsLoadingBank(string bankName) => _banksBeingLoaded.Contains(bankName);
    /// <summary>
    /// This looks at the users, so it is true as soon as the first one has asked for the bank.
    /// IsLoadingBank tells whether the load is still running.
    /// </summary>
    public bool IsBankLoaded(string bankName) => _loadedBanks.GetValueOrDefault(bankName) > 0;

    /// <summary>Keeps all banks during a phone call.</summary>
    public void Interrupt(bool interrupt) => _interrupted = interrupt;

    /// <summary>Deletes downloaded files that don't fit this version of the application.</summary>
    /// <returns>Whether files were deleted.</returns>
    public static bool PerformSanityChecks(int soundbankVersion)
    {
        var (known, isAnyDeleted) = (Preferences.GetInt(VersionKey, FirstVersion), false);
        if (known != soundbankVersion)
        {
            if (known > 0) Log($"It looks like wwise was updated and soundbank format changed. soundbank version changed from {known} to {soundbankVersion}. Deleting all downloaded sounds", LogLevel.Info);
            isAnyDeleted = DeleteAllDownloadedWwiseFiles();
            Preferences.Set(VersionKey, $"{soundbankVersion}");
        }
        // The operator |= evaluates its right side even if files were already deleted, so both
        // checks run each time.
        isAnyDeleted |= VerifyDlcFilesExistsInCorrectPath();
        isAnyDeleted |= PerformDlcMusicBugFixIfNecessary();
        return isAnyDeleted;
    }

    /// <summary>
    /// Collects the recordings that lie directly in the bank folder and in the bundle folder.
    /// Subfolders are not searched.
    /// </summary>
    public static bool DeleteAllDownloadedWwiseFiles() => DeleteFiles("clearing old music dlc", delete =>
    {
        var old = GetFiles(GetBanksPersistentDataPath(), MediaEnding);
        if (old.Length > 0) Log($"No media dlc folder found - deleting {old.Length} old .wem files for re-download", LogLevel.Warning);
        foreach (var file in (string[])[.. old, .. GetFiles(AssetBundleSetup.GetBundlesPersistentDataRoot(), MediaEnding)]) delete(file);
    });

    /// <summary>Checks that each downloaded file has a copy with its real name. If it is missing, the file is downloaded again.</summary>
    public static bool VerifyDlcFilesExistsInCorrectPath() => DeleteFiles("verifying wwise dlc files", delete =>
    {
        foreach (var file in (string[])[.. GetFiles(AssetBundleSetup.GetBundlesPersistentDataRoot(), MediaEnding), .. GetFiles(AssetBundleSetup.GetBundlesPersistentDataRoot(), BankEnding)])
        {
            // A download "wave_3f2a.wem" is expected as "wave.wem" in the media folder. The name
            // has to be formed just as in HandleOnFileDownloaded, or good downloads would be
            // deleted.
            var copy = Path.Combine(Path.GetExtension(file) == MediaEnding ? GetMediaPersistentDataPath() : GetBanksPersistentDataPath(), WwiseFileDownloadHandler.GetPlainName(file));
            if (File.Exists(copy)) continue;
            Log($"downloaded wwise file \"{file}\" does not exist as expected at \"{copy}\", deleting (to be redownloaded)", LogLevel.Warning);
            delete(file);
        }
    });

    /// <summary>
    /// HandleOnFileDownloaded creates the media folder along with its first recording, so a missing
    /// folder means that no recording has been copied there.
    /// </summary>
    public static bool PerformDlcMusicBugFixIfNecessary() => !Directory.Exists(GetMediaPersistentDataPath()) && DeleteAllDownloadedWwiseFiles();

    private void Release(string bankName, IReadOnlyList<string> needed)
    {
        // The count is cleared before the needed banks are released. Otherwise two banks that need
        // each other would release one another without end.
        _loadedBanks[bankName] = 0;
        foreach (var bank in needed) UnloadBank(bank);
    }

    /// <summary>
    /// Hands a delete function to the caller's choice of files and notes its use. The first file
    /// that can't be deleted ends the run, but the result still tells of those deleted before it.
    /// </summary>
    private static bool DeleteFiles(string action, Action<Action<string>> choose)
    {
        var isAnyDeleted = false;
        try
        {
            choose(file =>
            {
                File.Delete(file);
                isAnyDeleted = true;
            });
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log($"Caught exception while {action}:\n{e.Message}", LogLevel.Error);
        }
        return isAnyDeleted;
    }

    private static string[] GetFiles(string folder, string ending) => Directory.Exists(folder) ? [.. Directory.GetFiles(folder, "*" + ending).Order()] : [];
    private static void Log(string message, LogLevel level) => KalnViewLogger.Log(message, LogTopic.Audio, level);
}

/// <summary>Calls back once when several banks were loaded.</summary>
internal sealed class BankLoadSynchronizer(int numToBeLoaded, Action<bool>? allLoadedCallback)
{
    private int _numLoaded;
    private bool _success = true;

    /// <summary>
    /// A failure is remembered but doesn't shorten the wait: the answers true, false, true of three
    /// banks give one callback with false.
    /// </summary>
    public void OnBankLoaded(bool isLoaded)
    {
        _success &= isLoaded;
        if (++_numLoaded == numToBeLoaded) allLoadedCallback?.Invoke(_success);
    }
}

/// <summary>Keeps a bank loaded for as long as its object exists.</summary>
public sealed class WwiseSoundBankLoader : Behaviour
{
    public string? soundBank;
    /// <summary>
    /// A copy of the public field, so that the release names the bank that was loaded even if the
    /// field changes later.
    /// </summary>
    private string? _soundBankName;
    /// <summary>
    /// Set when the load has been requested, not when it has finished. It means that this object
    /// counts as a user.
    /// </summary>
    private bool _loaded;

    protected override void OnCreated()
    {
        if (string.IsNullOrEmpty(soundBank))
        {
            QMLogger.LogError($"[Wwise] Invalid/null soundbank assigned to WwiseSoundBankLoader on gameobject: {SceneObject.Name}");
            return;
        }
        _soundBankName = soundBank;
        if (WwiseSoundBankManager.Get() == null) QMLogger.LogWarning("[Wwise] WwiseSoundBankLoader Awake before WwiseSoundBankManager created, loading soundbank in Update() as soon as SoundPlayer exists instead");
        else Load();
    }

    protected override void OnFrame()
    {
        if (!_loaded && _soundBankName != null) Load();
    }

    protected override void OnDestroyed()
    {
        if (Globals.ApplicationQuit) return;
        if (WwiseSoundBankManager.Get() is not { } manager) QMLogger.LogError("[Wwise] WwiseSoundBankLoader OnDestroy before SoundPlayer initialized");
        else if (_soundBankName == null) QMLogger.LogError($"[Wwise] Invalid/null soundbank tried to unload in WwiseSoundBankLoader on gameobject: {SceneObject.Name}");
        // A bank that was never loaded needn't be released.
        else if (_loaded) manager.UnloadBank(_soundBankName);
    }

    private void Load()
    {
        if (WwiseSoundBankManager.Get() is not { } manager) return;
        manager.LoadBank(_soundBankName);
        _loaded = true;
    }
}
