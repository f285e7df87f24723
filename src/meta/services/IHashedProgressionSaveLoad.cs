namespace KalnMeta;

/// <summary>Reads and writes files with a checksum, by which changes outside of the game are noticed.</summary>
public interface IHashedProgressionSaveLoad
{
    /// <param name="error">Whether the file is missing, damaged or changed.</param>
    string? LoadAndValidateFile(string fileName, out bool error);

    /// <returns>Whether the file was written.</returns>
    bool Save(string fileName, string? content);
}
