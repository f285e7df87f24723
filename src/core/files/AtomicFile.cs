using System.Runtime.ExceptionServices;

namespace KalnCore;

/// <summary>Replaces files as a whole: even when the writing is cut off, readers find the old or the new content.</summary>
public static class AtomicFile
{
    /// <summary>The ending of a file's name while it is being written. If such a file stays behind, the next write replaces it.</summary>
    public const string TemporaryEnding = ".TEMP";
    private const string Journal = "unfinished.txt";
    private const int LengthOfDigest = 32;

    /// <summary>The files that are being written together; null otherwise.</summary>
    [ThreadStatic] private static Group? _group;

    /// <summary>Called before each change on the disk, so that tests can see what a power failure at that moment would leave.</summary>
    [field: ThreadStatic] public static Action? Changing { get; set; }

    private sealed class Group
    {
        public readonly List<string> Paths = [];
        public int Durable;
        public Exception? Fault;
    }

    /// <summary>Writes files of one folder that belong together. After a power failure either all of them are new, or none.</summary>
    /// <param name="folder">The folder of the files. Another one there names them while they take their places.</param>
    /// <exception cref="IOException">One of them could not be written, so all are as they were. Or one could not take its place, which is tried again before the next write.</exception>
    public static void WriteTogether(string folder, Action write)
    {
        FinishTogether(folder);
        var group = _group = new();
        try
        {
            write();
            // The others are only copies.
            if (group.Durable > 1) Write(Path.Combine(folder, Journal), stream =>
            {
                using StreamWriter writer = new(stream, leaveOpen: true);
                var names = string.Join('/', group.Paths.Select(path => Path.GetFileName(path)));
                writer.Write($"{Md5.CreateMd5(names)}/{names}");
            });
        }
        catch (Exception e) { group.Fault ??= e; }
        finally { _group = null; }
        if (group.Fault != null)
        {
            foreach (var path in group.Paths) TryDelete(TemporaryOf(path));
            ExceptionDispatchInfo.Throw(group.Fault);
        }
        // The last one is the journal, with which the others get their places.
        foreach (var path in group.Durable > 1 ? group.Paths[^1..] : group.Paths) Place(path);
        FinishTogether(folder);
    }

    /// <summary>Gives the files their places if that was interrupted.</summary>
    public static void FinishTogether(string folder)
    {
        var journal = Path.Combine(folder, Journal);
        if (!FileStatus.IsFile(journal)) return;
        foreach (var path in ReadJournal(folder).Where(path => File.Exists(TemporaryOf(path)))) Place(path);
        Changing?.Invoke();
        File.Delete(journal);
    }

    /// <summary>Returns where the content of a file is. While the disk is read-only or another program holds one of the files that were written together, they can't take their places.</summary>
    public static string Find(string path)
    {
        try
        {
            return IsWaiting(path) ? TemporaryOf(path) : path;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return path;
        }
    }

    private static bool IsWaiting(string path) => File.Exists(TemporaryOf(path)) && ReadJournal(Path.GetDirectoryName(path)!).Contains(path);

    private static IEnumerable<string> ReadJournal(string folder)
    {
        var journal = Path.Combine(folder, Journal);
        if (!FileStatus.IsFile(journal)) return [];
        var text = File.ReadAllText(journal);
        if (text.Split('/', 2) is [var digest, var names] && digest == Md5.CreateMd5(names)) return names.Split('/').Select(name => Path.Combine(folder, name));
        // Earlier versions wrote a line for each file, with the digest of its content in front.
        var lines = text.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        if (lines.Length > 0 && lines.All(static line => line.IndexOf(' ') == LengthOfDigest)) return lines.Select(line => Path.Combine(folder, Path.GetFileName(line[(LengthOfDigest + 1)..])));
        // Even a damaged journal tells that all files were complete.
        return Directory.GetFiles(folder).Select(file => file.EndsWith(TemporaryEnding, StringComparison.Ordinal) ? file[..^TemporaryEnding.Length] : file).Distinct();
    }

    private static string TemporaryOf(string path) => Follow(path) + TemporaryEnding;

    /// <summary>If the file is a link, the file that it leads to is replaced. A link that leads to no place for a file is replaced itself.</summary>
    private static string Follow(string path)
    {
        if (new FileInfo(path).LinkTarget == null) return path;
        try
        {
            var target = File.ResolveLinkTarget(path, returnFinalTarget: true)!.FullName;
            return Directory.Exists(Path.GetDirectoryName(target)) && !Directory.Exists(target) ? target : path;
        }
        catch (IOException)
        {
            // It leads to itself.
            return path;
        }
    }

    private static void Place(string path)
    {
        var place = Follow(path);
        MakeRoom(place);
        Move(place + TemporaryEnding, place);
    }

    /// <summary>A folder in the place of a file would prevent all further writes, so it gets another name.</summary>
    private static void MakeRoom(string path)
    {
        if (!Directory.Exists(path)) return;
        var free = path + SaveLoad.DamagedEnding;
        for (var i = 2; Path.Exists(free); i++) free = $"{path}{SaveLoad.DamagedEnding}{i}";
        Move(path, free);
    }

    /// <summary>Moves a file or a folder to another place on the same disk, which needs no space. A file that is there is replaced.</summary>
    public static void Move(string from, string to)
    {
        Changing?.Invoke();
        if (Directory.Exists(from)) Directory.Move(from, to);
        else File.Move(from, to, overwrite: true);
    }

    /// <summary>Writes a file, and creates its folder if necessary.</summary>
    /// <param name="isPrivate">Whether only this user may read the file.</param>
    /// <param name="isDurable">Whether the file must survive a power failure right after this returns, which takes a while.</param>
    public static void Write(string path, Action<Stream> write, bool isPrivate = false, bool isDurable = true)
    {
        // What waits there for its place would be cut off.
        if (_group == null && IsWaiting(path)) FinishTogether(Path.GetDirectoryName(path)!);
        var temporary = TemporaryOf(path);
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, Share = FileShare.Read };
        if (isPrivate && !OperatingSystem.IsWindows())
        {
            TryDelete(temporary);
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        }
        try
        {
            Changing?.Invoke();
            QMFileUtil.CreateDirectoryForFile(temporary);
            MakeRoom(temporary);
            QMFileUtil.Write(() =>
            {
                using var stream = new FileStream(temporary, options);
                write(stream);
                stream.Flush(flushToDisk: isDurable);
            });
            if (_group == null) Place(path);
            else if (!_group.Paths.Contains(path))
            {
                _group.Paths.Add(path);
                if (isDurable) _group.Durable++;
            }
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
        from = Find(from);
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
