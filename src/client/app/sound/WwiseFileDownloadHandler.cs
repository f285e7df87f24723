namespace KalnClient;

/// <summary>Copies downloaded sounds to the folder where they are searched.</summary>
public static class WwiseFileDownloadHandler
{
    /// <param name="file">The file, whose real name ends before the last underscore. Files without sounds are ignored.</param>
    public static void HandleOnFileDownloaded(string file)
    {
        var folder = Path.GetExtension(file) switch
        {
            WwiseSoundBankManager.BankEnding => WwiseSoundBankManager.GetBanksPersistentDataPath(),
            WwiseSoundBankManager.MediaEnding => WwiseSoundBankManager.GetMediaPersistentDataPath(),
            _ => null,
        };
        if (folder == null) return;
        Directory.CreateDirectory(folder);
        File.Copy(file, Path.Combine(folder, GetPlainName(file)), overwrite: true);
    }

    /// <summary>Deletes all downloaded sounds. The built-in ones are used at their next loading.</summary>
    public static void DeleteAll()
    {
        if (WwiseSoundBankManager.GetBanksPersistentDataPath() is var folder && Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
    }

    internal static string GetPlainName(string file) => Path.GetFileNameWithoutExtension(file) is var name && name.LastIndexOf('_') is > 0 and var end ? name[..end] + Path.GetExtension(file) : Path.GetFileName(file);
}
