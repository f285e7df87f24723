using Newtonsoft.Json;

namespace KalnCore;

/// <summary>Small secrets of the account, apart from all that is logged or sent with reports.</summary>
public interface ISecureStore
{
    string? Get(string key);

    /// <summary>None removes it.</summary>
    void Set(string key, string? value);
}

/// <summary>A file that only the user can read.</summary>
/// <param name="filename">Relative to the data folder.</param>
public sealed class PrivateFileStore(string filename) : ISecureStore
{
    readonly Dictionary<string, string> _secrets = Load(filename);

    /// <summary>Nobody is kept from playing by secrets that cannot be read.</summary>
    static Dictionary<string, string> Load(string filename)
    {
        try
        {
            return SaveLoad.LoadJson<Dictionary<string, string>>(filename) ?? [];
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"Error reading file {filename}: {e.Message}");
            return [];
        }
    }

    public string? Get(string key) => _secrets.GetValueOrDefault(key);

    public void Set(string key, string? value)
    {
        if (value == null) _secrets.Remove(key);
        else _secrets[key] = value;
        string path = SaveLoad.fullFilenameResolver.GetFullFilename(filename);
        try
        {
            QMFileUtil.CreateDirectoryForFile(path);
            AtomicFile.Write(path, stream =>
            {
                using StreamWriter writer = new(stream, leaveOpen: true);
                writer.Write(JsonConvert.SerializeObject(_secrets));
            }, isPrivate: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"Error saving file {filename}: {e.Message}");
        }
    }
}
