using System.Runtime.ExceptionServices;
using System.Security.Cryptography;

namespace KalnCore;

/// <summary>Replaces files as a whole: even when the writing is cut off, readers find the old or the new content.</summary>
public static class AtomicFile
{
    /// <summary>The ending of a file's name while it is being written. If such a file stays behind, the next write replaces it.</summary>
    public const string TemporaryEnding = ".TEMP";

    /// <summary>The files that are being written together; null otherwise.</summary>
    [ThreadStatic] private static Group? _group;

    /// <summary>Called before each change on the disk, so that tests can see what a power failure at that moment would leave.</summary>
    [field: ThreadStatic] public static Action? Changing { get; set; }

    private sealed class Group
    {
        public readonly List<string> Paths = [];
        public Exception? Fault;
    }

    /// <summary>Writes files that belong together. After a power failure either all of them are new, or none.</summary>
    /// <param name="journal">A file in the folder of the others, which names them while they take their places.</param>
    /// <exception cref="IOException">One of them could not be written, so all are as they were.</exception>
    public static void WriteTogether(string journal, Action write)
    {
        FinishTogether(journal);
        var group = _group = new();
        try { write(); }
        catch (Exception e) { group.Fault = e; }
        finally { _group = null; }
        var folder = Path.GetDirectoryName(journal)!;
        try
        {
            if (group.Fault != null) ExceptionDispatchInfo.Throw(group.Fault);
            if (group.Paths.Count > 1) Write(journal, stream =>
            {
                using StreamWriter writer = new(stream, leaveOpen: true);
                foreach (var path in group.Paths) writer.WriteLine($"{HashOf(path + TemporaryEnding)} {Path.GetRelativePath(folder, path)}");
            });
        }
        catch
        {
            foreach (var path in group.Paths) TryDelete(path + TemporaryEnding);
            throw;
        }
        if (group.Paths.Count > 1) FinishTogether(journal);
        else foreach (var path in group.Paths) Replace(path);
    }

    /// <summary>Gives the files their places if that was interrupted. It has to be called before any of them is read.</summary>
    public static void FinishTogether(string journal)
    {
        if (!File.Exists(journal)) return;
        foreach (var line in File.ReadAllLines(journal))
        {
            // A file that was written again since then is newer than the journal.
            if (line.Split(' ', 2) is [var hash, var name] && Path.Combine(Path.GetDirectoryName(journal)!, name) is var path && File.Exists(path + TemporaryEnding) && HashOf(path + TemporaryEnding) == hash) Replace(path);
        }
        Changing?.Invoke();
        File.Delete(journal);
    }

    /// <summary>Moves a file or a folder to another place on the same disk, which needs no space. A file that is there is replaced.</summary>
    public static void Move(string from, string to)
    {
        Changing?.Invoke();
        if (Directory.Exists(from)) Directory.Move(from, to);
        else File.Move(from, to, overwrite: true);
    }

    private static string HashOf(string path) => Convert.ToHexString(MD5.HashData(File.ReadAllBytes(path)));

    private static void Replace(string path) => Move(path + TemporaryEnding, path);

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
            Changing?.Invoke();
            QMFileUtil.Write(() =>
            {
                using var stream = new FileStream(temporary, options);
                write(stream);
                stream.Flush(flushToDisk: isDurable);
            });
            if (_group == null) Replace(path);
            else if (!_group.Paths.Contains(path)) _group.Paths.Add(path);
        }
        catch (Exception e)
        {
            // Whoever writes may go on without this file, but the others must not.
            if (_group != null) _group.Fault ??= e;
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
