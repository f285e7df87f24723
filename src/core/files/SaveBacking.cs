using System.Text;

namespace KalnCore;

/// <summary>How <see cref="SaveLoad"/> touches the disk; all paths are absolute.</summary>
public interface ISaveBacking
{
    void SaveTo(string path, string? content);
    void AppendLineTo(string path, string content);
    string GetFrom(string path);
    bool ExistsAt(string path);
    bool DirectoryExistsAt(string path);

    /// <summary>Full paths of the files directly in a folder.</summary>
    List<string> List(string path);
    List<string> ReadAllLines(string fullFilename);
    void WriteAllLines(string path, List<string> lines);
}

public sealed class FileBacking : ISaveBacking
{
    private static readonly UTF8Encoding _utf8 = new(encoderShouldEmitUTF8Identifier: false);

    public void SaveTo(string path, string? content) => Write(path, writer => writer.Write(content));

    public void AppendLineTo(string path, string content) => QMFileUtil.Write(() =>
    {
        QMFileUtil.CreateDirectoryForFile(path);
        using var stream = new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.Read);
        // An append that was cut off must cost its own line only, not the next one too.
        var lineIsOpen = stream.Length > 0 && LastByte(stream) != '\n';
        stream.Seek(0, SeekOrigin.End);
        stream.Write(_utf8.GetBytes((lineIsOpen ? Environment.NewLine : "") + content + Environment.NewLine));
    });

    public string GetFrom(string path) => File.ReadAllText(path, _utf8);
    public bool ExistsAt(string path) => FileStatus.IsFile(path);
    public bool DirectoryExistsAt(string path) => Directory.Exists(path);

    public List<string> List(string path)
    {
        var files = Directory.GetFiles(path).ToList();
        files.RemoveAll(file => file.EndsWith(AtomicFile.TemporaryEnding, StringComparison.Ordinal) || file.EndsWith(SaveLoad.DamagedEnding, StringComparison.Ordinal));
        return files;
    }

    public List<string> ReadAllLines(string fullFilename) => ExistsAt(fullFilename) ? [.. File.ReadAllLines(fullFilename, _utf8)] : [];

    public void WriteAllLines(string path, List<string> lines) => Write(path, writer =>
    {
        foreach (var line in lines) writer.WriteLine(line);
    });

    private static void Write(string path, Action<StreamWriter> write) => AtomicFile.Write(path, stream =>
    {
        using var writer = new StreamWriter(stream, _utf8, leaveOpen: true);
        write(writer);
    });

    private static int LastByte(FileStream stream)
    {
        stream.Seek(-1, SeekOrigin.End);
        return stream.ReadByte();
    }
}

public static class QMFileUtil
{
    /// <summary>The error codes of a full disk, on Linux and Windows.</summary>
    private static readonly int[] _diskIsFull = [28, unchecked((int)0x80070070), unchecked((int)0x80070027)];

    /// <summary>Whether a file could not be written only because the disk is full.</summary>
    public static bool IsDiskFull(Exception fault) => _diskIsFull.Contains(fault.HResult);

    /// <summary>
    /// Runs a write to the disk. For a file that grows too large for its disk the runtime throws an <see cref="ArgumentOutOfRangeException"/>, which becomes an <see cref="IOException"/> here.
    /// </summary>
    /// <exception cref="IOException">As for all else that is wrong with a disk.</exception>
    public static void Write(Action write)
    {
        try
        {
            write();
        }
        catch (ArgumentOutOfRangeException e) when (e.TargetSite?.DeclaringType?.Namespace?.StartsWith("System.IO", StringComparison.Ordinal) == true)
        {
            throw new IOException("The disk takes no file that is so large.", e);
        }
    }

    public static void CreateDirectoryIfNotExists(string? directory)
    {
        if (!string.IsNullOrEmpty(directory)) Directory.CreateDirectory(directory);
    }

    /// <summary>Deletes the folder with everything in it, then creates it empty.</summary>
    public static void CreateOrCleanDirectory(string dirName)
    {
        if (Directory.Exists(dirName)) Directory.Delete(dirName, recursive: true);
        Directory.CreateDirectory(dirName);
    }

    public static void CreateDirectoryForFile(string filename) => CreateDirectoryIfNotExists(Path.GetDirectoryName(filename));
}

public static class SaveFileUtil
{
    /// <summary>Writes bytes to an absolute path. A failure is logged, not passed on.</summary>
    public static void SaveFile(string filename, byte[]? data)
    {
        try
        {
            data ??= [];
            AtomicFile.Write(filename, stream => stream.Write(data));
            QMLogger.LogDebug($"Saved file: {filename} with byte count: {data.Length}");
        }
        catch (Exception e)
        {
            QMLogger.LogWarning($"Error saving file {filename}: {e.Message}");
        }
    }
}
