namespace KalnCore;

public interface IFullFilenameResolver
{
    string GetFullFilename(string filename);
}

/// <summary>Names are relative to the persistent data folder; a rooted name stays as it is.</summary>
public sealed class PersistentFullFilenameResolver : IFullFilenameResolver
{
    public string GetFullFilename(string filename) => Path.Combine(PathHelper.GetPersistentDataPath(), filename);
}

/// <summary>
/// The files that are kept between runs, by names relative to the application's data folder. A missing file is no error; a failing disk is.
/// Takes no locks: one file belongs to one thread at a time.
/// </summary>
public static class SaveLoad
{
    /// <summary>The ending under which the last unreadable content of a file is kept.</summary>
    public const string DamagedEnding = ".damaged~";

    public static readonly IFullFilenameResolver fullFilenameResolver = new PersistentFullFilenameResolver();
    private static readonly ISaveBacking _saveBacking = new FileBacking();

    public static void SaveString(string filename, string? data) => _saveBacking.SaveTo(Full(filename), data);
    public static void SaveJson<T>(string filename, T data) => SaveString(filename, Json.SerializeObject(data));
    public static void SaveJsonIgnoreDefaults<T>(string filename, T data) => SaveString(filename, Json.SerializeIgnoreDefaults(data));

    public static string? Load(string filename) => DoLoad(filename, AtomicFile.Find(Full(filename)));
    public static string LoadOrGetDefaultString(string filename, string defaultValue) => Load(filename) ?? defaultValue;

    /// <summary>Loads an object; none when the file is missing or can't be parsed. Its content is then kept beside it, before a later save replaces it.</summary>
    public static T? LoadJson<T>(string filename)
    {
        var text = Load(filename);
        if (text == null) return default;
        try
        {
            return Json.DeserializeObject<T>(text, filename);
        }
        catch (Exception e)
        {
            // The file's text is not logged, because logs are sent to others and it may hold what signs the player in.
            QMLogger.LogError($"Exception: {e.Message}. Failed to parse json object: {KeepDamaged(Full(filename))}");
            return default;
        }
    }

    public static T LoadOrCreateJson<T>(string filename) where T : new() => DoLoadOrCreateJson<T>(filename, out _);
    public static T LoadOrCreateJson<T>(string filename, out bool didCreate) where T : new() => DoLoadOrCreateJson<T>(filename, out didCreate);

    public static bool Exists(string filename) => _saveBacking.ExistsAt(Full(filename));

    /// <summary>Deletes the file. Returns false when it does not exist.</summary>
    public static bool Delete(string filename)
    {
        var path = Full(filename);
        if (!_saveBacking.ExistsAt(path))
        {
            QMLogger.LogDebug("File not found: " + filename);
            return false;
        }
        File.Delete(path);
        return true;
    }

    public static void AppendLine(string filename, string line) => _saveBacking.AppendLineTo(Full(filename), line);
    public static void WriteAllLines(string filename, List<string> lines) => _saveBacking.WriteAllLines(Full(filename), lines);
    public static List<string> ReadAllLines(string filename) => _saveBacking.ReadAllLines(Full(filename));

    /// <summary>The time of creation, in local time; the default value for a missing file.</summary>
    public static DateTime GetFileCreationTime(string fileName) => Exists(fileName) ? File.GetCreationTime(Full(fileName)) : default;

    /// <summary>Names of the files directly in a folder, ready to be passed back to <see cref="Load"/> or <see cref="Delete"/>.</summary>
    public static List<string> List(string directory, string? endsWith = null)
    {
        var path = Full(directory);
        if (!_saveBacking.DirectoryExistsAt(path)) return [];
        var files = _saveBacking.List(path);
        if (endsWith != null) files.RemoveAll(file => !file.EndsWith(endsWith, StringComparison.Ordinal));
        for (var i = 0; i < files.Count; i++) files[i] = directory + Path.DirectorySeparatorChar + Path.GetFileName(files[i]);
        return files;
    }

    private static string Full(string filename) => fullFilenameResolver.GetFullFilename(filename);

    private static string? DoLoad(string filename, string fullFilename)
    {
        if (_saveBacking.ExistsAt(fullFilename)) return _saveBacking.GetFrom(fullFilename);
        QMLogger.LogDebug("File not found: " + filename);
        return null;
    }

    private static T DoLoadOrCreateJson<T>(string filename, out bool didCreate) where T : new()
    {
        var data = LoadJson<T>(filename);
        didCreate = data == null;
        return data ?? new T();
    }

    private static string KeepDamaged(string path)
    {
        try
        {
            File.Copy(path, path + DamagedEnding, overwrite: true);
            return "the damaged file is kept as " + path + DamagedEnding;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return path + " could not be kept: " + e.Message;
        }
    }
}
