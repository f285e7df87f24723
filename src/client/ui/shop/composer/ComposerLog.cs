using KalnCore;

namespace KalnClient;

/// <summary>Logs mistakes in the configuration. The entries concerned are left out.</summary>
internal static class ComposerLog
{
    public static void Error(string message) => KalnViewLogger.Log(message, LogTopic.Store, LogLevel.Error);
    public static void Warning(string message) => KalnViewLogger.Log(message, LogTopic.Store, LogLevel.Warning);
    public static void Debug(string message) => KalnViewLogger.Log(message, LogTopic.Store, LogLevel.Debug);
}
