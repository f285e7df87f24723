namespace KalnClient;

/// <summary>Puts sounds that came after the game did where it looks for them.</summary>
public static class WwiseFileDownloadHandler
{
    /// <param name="file">Its plain name ends before the last underscore. What is no sound is left alone.</param>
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

    /// <summary>Only the game's own sounds count from the next time on when one is loaded.</summary>
    public static void DeleteAll()
    {
        if (WwiseSoundBankManager.GetBanksPersistentDataPath() is var folder && Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
    }

    internal static string GetPlainName(string file) => Path.GetFileNameWithoutExtension(file) is var name && name.LastIndexOf('_') is > 0 and var end ? name[..end] + Path.GetExtension(file) : Path.GetFileName(file);
}
