namespace KalnCore;

public enum HashedFileSaveLoadError
{
    None = 0,
    /// <summary>There is no file, or it is too short to hold a digest.</summary>
    InvalidFile = 1,
    InvalidHash = 2,
}

/// <summary>Files with a digest in front, so that damaged and hand-edited ones are noticed.</summary>
public static class HashedFileSaveLoad
{
    private const int HashLength = 32;

    /// <returns>Whether the file was written.</returns>
    public static bool Save(string? fileName, string? content)
    {
        if (fileName == null) return false;
        content ??= "";
        try
        {
            SaveLoad.SaveString(fileName, FileDataHash.GetHash(content) + content);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"Error saving file {fileName}: {e.Message}");
            return false;
        }
    }

    /// <summary>Returns the content also when its digest does not match.</summary>
    public static string? LoadAndValidateFile(string fileName, out HashedFileSaveLoadError error)
    {
        string? text = null;
        try
        {
            text = SaveLoad.Load(fileName);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"Error reading file {fileName}: {e.Message}");
        }
        if (text == null || text.Length < HashLength)
        {
            error = HashedFileSaveLoadError.InvalidFile;
            return text;
        }
        var content = text[HashLength..];
        error = text.AsSpan(0, HashLength).SequenceEqual(FileDataHash.GetHash(content)) ? HashedFileSaveLoadError.None : HashedFileSaveLoadError.InvalidHash;
        return content;
    }
}

public static class FileDataHash
{
    /// <summary>Part of the format of every hashed file: with another value no stored file would be accepted any more.</summary>
    private const string Salt = "q7#Vt!2mZx&9Lk";

    public static string GetHash(string? userProgressionDataJson) => Md5.CreateMd5(Salt + userProgressionDataJson);
}
