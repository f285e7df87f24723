/*
 * Gives the whole process access to one Logger through static methods. The shortcuts fix the
 * message type, enums are turned into their member names, and everything ends in the first Log
 * method. SetLogger must run before the first message that is to be kept, because nothing is
 * stored for later.
 */
namespace KalnCore;

/// <summary>The message types of the core logger; the engine's log kinds carry the same names.</summary>
public enum QMLogType { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 }

/// <summary>Categories of the common client library.</summary>
public enum CommonLogCategory { Network = 0, Tracking = 1, Performance = 2, Breadcrumbs = 3, TrackingEvent = 4, General = 5 }

public enum CommonLogTopic { AssetBundles = 0 }

/// <summary>The process-wide core logger. Messages are dropped until one is installed.</summary>
public static class QMLogger
{
    /// <summary>
    /// Read anew for each message, so a replacement counts from the next one on, and null switches
    /// the output off again.
    /// </summary>
    private static Logger? _logger;

    public static void SetLogger(Logger? logger) => _logger = logger;
    public static Logger? GetLogger() => _logger;

    /// <summary>
    /// The appenders run on the caller's thread before this returns. Since Logger is meant for a
    /// single thread, calls must come from that one.
    /// </summary>
    public static void Log(string message, QMLogType type, string? category = null, string? topic = null) =>
        _logger?.Log(message, type, category, topic);

    /// <summary>
    /// There is no debug type among the message types, so these messages go out as Log.
    /// </summary>
    public static void LogDebug(string message) => Log(message, QMLogType.Log);
    public static void LogWarning(string message) => Log(message, QMLogType.Warning);
    public static void LogError(string message) => Log(message, QMLogType.Error);

    /// <summary>
    /// Taking System.Enum lets each library bring its own categories. CommonLogCategory.Network
    /// arrives as "Network", and that text is what the filters compare, so renaming a member
    /// affects them.
    /// </summary>
    public static void Log(string message, QMLogType type, System.Enum category) => Log(message, type, category.ToString());
    public static void Log(string message, QMLogType type, System.Enum category, System.Enum topic) => Log(message, type, category.ToString(), topic.ToString());

    public static void LogDebug(string message, System.Enum category) => Log(message, QMLogType.Log, category);
    public static void LogDebug(string message, System.Enum category, System.Enum topic) => Log(message, QMLogType.Log, category, topic);
    public static void LogWarning(string message, System.Enum category) => Log(message, QMLogType.Warning, category);
    public static void LogWarning(string message, System.Enum category, System.Enum topic) => Log(message, QMLogType.Warning, category, topic);
    public static void LogError(string message, System.Enum category) => Log(message, QMLogType.Error, category);
    public static void LogError(string message, System.Enum category, System.Enum topic) => Log(message, QMLogType.Error, category, topic);
}
