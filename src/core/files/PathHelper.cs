namespace KalnCore;

/// <summary>The two private folders of the application.</summary>
public static class PathHelper
{
    /// <summary>An environment variable with a folder in which everything is kept instead, for tests and for a second player on one machine.</summary>
    public const string FolderVariable = "KALN_FOLDER";

    private const string ApplicationFolder = "kaln";

    private static string? _persistentDataPath;
    private static string? _cacheDataPath;

    public static string GetPersistentDataPath() => _persistentDataPath ??= Create(GetAndroidFriendlyFilesPath());
    public static string GetCacheDataPath() => _cacheDataPath ??= Create(GetAndroidFriendlyCachePath());

    // On every system these methods only name the folders; the two above also create them.

    public static string GetAndroidFriendlyFilesPath() => OwnFolder ?? Path.Combine(UserFolder(Environment.SpecialFolder.LocalApplicationData), ApplicationFolder);

    public static string GetAndroidFriendlyCachePath()
    {
        if (OwnFolder is not null || OperatingSystem.IsWindows()) return Path.Combine(GetAndroidFriendlyFilesPath(), "cache");
        if (OperatingSystem.IsMacOS()) return Path.Combine(UserFolder(Environment.SpecialFolder.UserProfile), "Library", "Caches", ApplicationFolder);
        var caches = Environment.GetEnvironmentVariable("XDG_CACHE_HOME");
        if (!Path.IsPathFullyQualified(caches ?? "")) caches = Path.Combine(UserFolder(Environment.SpecialFolder.UserProfile), ".cache");
        return Path.Combine(caches!, ApplicationFolder);
    }

    /// <summary>A folder that can't be created does not stop the game; code that writes there reports the failure.</summary>
    private static string Create(string folder)
    {
        try
        {
            return Directory.CreateDirectory(folder).FullName;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return folder;
        }
    }

    private static string? OwnFolder => Environment.GetEnvironmentVariable(FolderVariable) is { Length: > 0 } folder ? Path.GetFullPath(folder) : null;
    private static string UserFolder(Environment.SpecialFolder folder) => Environment.GetFolderPath(folder, Environment.SpecialFolderOption.DoNotVerify);
}

/// <summary>Where log files and crash logs are kept.</summary>
public static class FilePaths
{
    public static string LogsPath() => Path.Combine(PathHelper.GetCacheDataPath(), "logs");
    public static string CrashLogsPath() => Path.Combine(PathHelper.GetCacheDataPath(), "crashlogs");
}

public static class NativeBackup
{
    /// <summary>Does nothing. It would exclude a folder from the platform's cloud backup, but on desktops no such backup includes the folder.</summary>
    public static void DisableBackup(string _) { }
}
