namespace KalnMeta;

/// <summary>Saved files that tell whether somebody changed them.</summary>
public interface IHashedProgressionSaveLoad
{
    /// <param name="error">There is no file, or it is damaged or changed.</param>
    string? LoadAndValidateFile(string fileName, out bool error);
    void Save(string fileName, string? content);
}
