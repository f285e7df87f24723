namespace KalnCore;

/// <summary>Replaces files whole: whoever reads one finds the old or the new content, whenever the writing was cut off.</summary>
public static class AtomicFile
{
    /// <summary>Ends the name of a file that is being written. One that stays behind is overwritten by the next write.</summary>
    public const string TemporaryEnding = ".TEMP";

    /// <param name="isPrivate">Nobody else on this machine may read it.</param>
    /// <param name="isDurable">It is on the disk when this returns, even if the power fails then. That takes a while.</param>
    public static void Write(string path, Action<Stream> write, bool isPrivate = false, bool isDurable = true)
    {
        // Whoever keeps the file elsewhere finds the new content there.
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

    /// <summary>Byte for byte, with the time at which it was written.</summary>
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
            // The failure of the write itself is the one to report.
        }
    }
}
