/*
 * Writes log messages as text lines to numbered files. FileLogAppender has each message turned
 * into pieces by its delegate, for which FileLogFormatter offers a method, and hands them straight
 * to an IFileAppender. FileSizeFileAppender chooses the file, begins a new one when the current
 * one is too large and purges old ones, while FileAppenderUtil does the writing. The formatter's
 * list and the current path are kept between calls, so calls must not overlap.
 */
using System.Globalization;
using System.Text;

namespace KalnCore;

/// <summary>Turns a message into pieces that make one line with its line end. The list is valid until the next call.</summary>
public delegate List<string> ToLogFormat(string message, string stackTrace, QMLogType type, string? category, string? topic);

public interface IFileAppender
{
    /// <summary>
    /// An implementation must use up the pieces before it returns, because the formatter refills
    /// the same list for the next message.
    /// </summary>
    void WriteToFile(List<string> pieces);
}

public sealed class FileLogAppender(IFileAppender fileAppender, ToLogFormat toLogFormat) : ILogAppender
{
    public bool enabled = true;

    public void Log(string message, string stackTrace, QMLogType type, string? category, string? topic)
    {
        // The test comes first, so a disabled appender doesn't spend time on formatting.
        if (enabled) fileAppender.WriteToFile(toLogFormat(message, stackTrace, type, category, topic));
    }
}

/// <summary>The standard log line: time, type, category, topic, message.</summary>
public sealed class FileLogFormatter
{
    private readonly List<string> _pieces = [];

    public List<string> ToLogFormat(string message, string stackTrace, QMLogType type, string? category, string? topic)
    {
        // One list serves all messages; without this step each line would repeat the ones before
        // it.
        _pieces.Clear();
        _pieces.Add(FormatDateTime(TimeManager.CurrentClientTimeUtcNoTimeTravel()));
        if (TimeManager.IsTimeTraveling()) _pieces.Add(GetCategoryString("TT"));
        _pieces.Add(GetTypeString(type));
        if (!string.IsNullOrEmpty(category)) _pieces.Add(GetCategoryString(category));
        if (!string.IsNullOrEmpty(topic)) _pieces.Add(GetCategoryString(topic));
        _pieces.Add(message);
        // Only exceptions bring their stack into the file, on lines of its own; for the other
        // types it is dropped.
        if (type == QMLogType.Exception)
        {
            _pieces.Add(Environment.NewLine);
            _pieces.Add(stackTrace);
        }
        _pieces.Add(Environment.NewLine);
        return _pieces;
    }

    /// <summary>
    /// The invariant culture keeps digits, separators and calendar the same on all devices. The
    /// space at the end parts the time from the next piece.
    /// </summary>
    private static string FormatDateTime(DateTime time) => time.ToString("yyyy-MM-dd HH:mm:ss:fff ", CultureInfo.InvariantCulture);

    private static string GetTypeString(QMLogType type) => type switch
    {
        QMLogType.Error => "[ERROR]: ",
        QMLogType.Assert => "[ASSERT]: ",
        QMLogType.Warning => "[WARNING]: ",
        QMLogType.Log => "[LOG]: ",
        QMLogType.Exception => "[EXCEPTION]: ",
        _ => "",
    };

    private static string GetCategoryString(string name) => $"[{name}] ";
}

/// <summary>
/// Appends to numbered files of about 2 MiB in a folder of its own and keeps the newest three; all else in the folder is deleted. What cannot be written is lost: there is
/// nowhere to report it, and whoever logs must go on.
/// </summary>
public sealed class FileSizeFileAppender : IFileAppender
{
    private const string Extension = ".log";
    /// <summary>
    /// Numbers are padded to this length so that the order of names is the order of numbers. After
    /// a change, files with the old length no longer count as logs and the next purge deletes them.
    /// </summary>
    private const int NumberLength = 12;
    private const long MaxKilobytes = 2048;
    private const int KeptFiles = 3;

    private readonly string _prefix;
    private readonly string _folder;
    private string _currentPath;

    public FileSizeFileAppender(string logFilenamePrefix, string logFilePath)
    {
        _prefix = logFilenamePrefix;
        _folder = logFilePath;
        // This path stands if the folder can't be created or read below.
        _currentPath = PathOf(0);
        Try(() =>
        {
            Directory.CreateDirectory(logFilePath);
            PurgeOldLogs();
            _currentPath = GetLatestLogFilePath();
        });
    }

    public string GetLatestLogFilePath() => LogFilesNewestFirst() is [var newest, ..] ? newest : PathOf(0);

    public void WriteToFile(List<string> pieces)
    {
        // The folder is created only in the constructor; if it is gone later, messages are dropped
        // here.
        if (!Directory.Exists(_folder)) return;
        // The size is tested before the write, so a file can pass 2048 * 1024 = 2097152 bytes by
        // its last message, and the message after that opens the next file.
        var current = new FileInfo(_currentPath);
        var rolls = current.Exists && current.Length > MaxKilobytes * 1024;
        if (rolls) _currentPath = PathOf(NumberOf(_currentPath) + 1);
        Try(() => FileAppenderUtil.AppendAllText(_currentPath, pieces));
        // The purge comes after the write, when the new file exists and counts as one of the
        // three. Done earlier, it would leave three old files beside the new one.
        if (rolls) Try(PurgeOldLogs);
    }

    private void PurgeOldLogs()
    {
        var kept = LogFilesNewestFirst().Take(KeptFiles).ToHashSet();
        // Each deletion has its own Try, so one locked file doesn't keep the others from being
        // deleted.
        foreach (var file in Directory.GetFiles(_folder))
            if (!kept.Contains(file)) Try(() => File.Delete(file));
    }

    private static void Try(Action action)
    {
        try
        {
            action();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // The file can't be written: the disk is full, the file is locked, or the folder belongs to somebody else.
        }
    }

    private List<string> LogFilesNewestFirst()
    {
        if (!Directory.Exists(_folder)) return [];
        var files = Directory.GetFiles(_folder).Where(file => NumberText(file).Length == NumberLength).ToList();
        // The arguments are swapped to put the highest number first. Ordinal comparison is enough
        // because the numbers have equal length.
        files.Sort((a, b) => string.CompareOrdinal(Path.GetFileName(b), Path.GetFileName(a)));
        return files;
    }

    private string NumberText(string path)
    {
        var name = Path.GetFileName(path);
        if (_prefix.Length > 0) name = name.Replace(_prefix, "");
        return name.Replace(Extension, "");
    }

    /// <summary>
    /// Accepts digits only, without sign or spaces; anything else counts as 0, so that the next
    /// file gets number 1.
    /// </summary>
    private long NumberOf(string path) =>
        long.TryParse(NumberText(path), NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? number : 0;

    /// <summary>
    /// With the prefix "game", number 7 gives "game000000000007.log".
    /// </summary>
    private string PathOf(long number) =>
        Path.Combine(_folder, _prefix + number.ToString("D" + NumberLength, CultureInfo.InvariantCulture) + Extension);
}

public static class FileAppenderUtil
{
    private static readonly UTF8Encoding _utf8 = new(encoderShouldEmitUTF8Identifier: false);

    public static void AppendAllText(string path, List<string> pieces) => QMFileUtil.Write(() =>
    {
        // The writer is opened and closed for each message, so its text has left the buffer and
        // counts in the size test of the next one.
        using var writer = new StreamWriter(path, append: true, _utf8);
        foreach (var piece in pieces) writer.Write(piece);
    });
}
