namespace KalnCore;

/// <summary>Replaces files whole: whoever reads one finds the old or the new content, whenever the writing was cut off.</summary>
public static class AtomicFile
{
    /// <summary>Ends the name of a file that is being written. One that stays behind is of no use and is overwritten by the next write.</summary>
    public const string TemporaryEnding = ".writing~";

    public static void Write(string path, Action<Stream> write)
    {
        var temporary = path + TemporaryEnding;
        try
        {
            using (var stream = new FileStream(temporary, FileMode.Create, FileAccess.Write, FileShare.Read))
            {
                write(stream);
                stream.Flush(flushToDisk: true);
            }
            File.Move(temporary, path, overwrite: true);
        }
        catch
        {
            TryDelete(temporary);
            throw;
        }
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
