namespace KalnCore;

/// <summary>Replaces files as a whole: even when the writing is cut off, readers find the old or the new content.</summary>
public static class AtomicFile
{
    /// <summary>The ending of a file's name while it is being written. If such a file stays behind, the next write replaces it.</summary>
    public const string TemporaryEnding = ".TEMP";

    /// <param name="isPrivate">Whether only this user may read the file.</param>
    /// <param name="isDurable">Whether the file must survive a power failure right after this returns, which takes a while.</param>
    public static void Write(string path, Action<Stream> write, bool isPrivate = false, bool isDurable = true)
    {
        // If the file is a link, the file that it leads to is replaced.
        if (new FileInfo(path).LinkTarget != null) path = File.ResolveLinkTarget(path, returnFinalTarget: true)!.FullName;
        var temporary = path + TemporaryEnding;
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, Share = FileShare.Read };
        if (isPrivate && !OperatingSystem.IsWindows())
        {
            TryDelete(temporary);
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        }
        try
        {
            QMFileUtil.Write(() =>
            {
                using var stream = new FileStream(temporary, options);
                write(stream);
                stream.Flush(flushToDisk: isDurable);
            });
            File.Move(temporary, path, overwrite: true);
        }
        catch
        {
            TryDelete(temporary);
            throw;
        }
    }

    /// <summary>Copies a file with the time at which it was written.</summary>
    public static void Copy(string from, string to)
    {
        var written = File.GetLastWriteTimeUtc(from);
        Write(to, stream =>
        {
            using var source = File.OpenRead(from);
            source.CopyTo(stream);
        });
        File.SetLastWriteTimeUtc(to, written);
    }

    private static void TryDelete(string path)
    {
        try
        {
            File.Delete(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // An error while cleaning up must not hide the failure of the write itself.
        }
    }
}
