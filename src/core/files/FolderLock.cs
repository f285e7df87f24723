namespace KalnCore;

/// <summary>The folder belongs to a game that is still open.</summary>
public sealed class FolderInUseException(string folder) : Exception($"The game is open already. Close the other window first: both would save over each other's progress in {folder}");

/// <summary>
/// A folder that one process at a time may write to. It is held until the process ends, however that happens. Several owners within one process share it.
/// </summary>
public static class FolderLock
{
    /// <summary>The error codes for a file that another process holds, on Windows, Linux and macOS.</summary>
    private const int SharingViolation = unchecked((int)0x80070020), TryAgainOnLinux = 11, TryAgainOnMac = 35;

    private const int MillisBetweenLooks = 1000;

    /// <summary>The name of the file that is locked. No code copies, counts or cleans up files of that name.</summary>
    private const string Place = ".open";

    private static readonly Dictionary<string, FileStream?> _held = [];
    private static long _nextLook;

    /// <exception cref="FolderInUseException">Another process holds it.</exception>
    public static void Take(string folder)
    {
        folder = Path.GetFullPath(folder);
        lock (_held)
        {
            if (_held.ContainsKey(folder)) return;
            try
            {
                _held[folder] = Open(folder);
            }
            catch (IOException e) when (e.HResult is SharingViolation or TryAgainOnLinux or TryAgainOnMac)
            {
                throw new FolderInUseException(folder);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                // Where the lock can't be written, no other game can write over the player's progress either.
                QMLogger.LogWarning($"The folder {folder} cannot be locked: {e.Message}");
                _held[folder] = null;
            }
        }
    }

    /// <summary>Called from time to time, in case somebody has deleted the lock's file.</summary>
    public static void Renew(string folder)
    {
        if (Environment.TickCount64 < _nextLook) return;
        _nextLook = Environment.TickCount64 + MillisBetweenLooks;
        folder = Path.GetFullPath(folder);
        lock (_held)
        {
            if (_held.GetValueOrDefault(folder) is not { } former || File.Exists(former.Name) || !Directory.Exists(folder)) return;
            try
            {
                _held[folder] = Open(folder);
                former.Dispose();
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                QMLogger.LogWarning($"The folder {folder} cannot be locked again: {e.Message}");
            }
        }
    }

    /// <summary>Makes a new temporary folder for as long as this process runs. Folders of processes that were killed are deleted.</summary>
    /// <param name="prefix">The beginning of the names of these folders.</param>
    public static string TakeNew(string prefix)
    {
        foreach (var folder in Directory.GetDirectories(Path.GetTempPath(), $"{prefix}*")) ClearIfLeft(folder);
        var own = Directory.CreateTempSubdirectory(prefix).FullName;
        Take(own);
        return own;
    }

    /// <summary>Folders of other users can't be locked or deleted, and stay.</summary>
    private static void ClearIfLeft(string folder)
    {
        try
        {
            if (!FileStatus.IsOwn(folder)) return;
            using (Open(folder, FileMode.Open)) { }
            Directory.Delete(folder, true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // The process that made the folder is still running.
        }
    }

    private static FileStream Open(string folder)
    {
        Directory.CreateDirectory(Path.Combine(folder, Place));
        return Open(folder, FileMode.OpenOrCreate);
    }

    private static FileStream Open(string folder, FileMode mode) => new(Path.Combine(folder, Place, "lock"), mode, FileAccess.ReadWrite, FileShare.None);
}
