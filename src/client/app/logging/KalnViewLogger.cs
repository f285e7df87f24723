using KalnCore;

namespace KalnClient;

/// <summary>The logger for the code of views. It does nothing until one is installed.</summary>
public static class KalnViewLogger
{
    [ThreadStatic] private static IKalnLogger? _ofThread;
    private static IKalnLogger? _last;

    /// <summary>The logger. Games that run side by side in different threads each have their own, and background work uses the last one.</summary>
    public static IKalnLogger? Logger => _ofThread ?? _last;

    public static void SetLogger(IKalnLogger? logger) => _last = _ofThread = logger;
    public static void SetEnabled(bool enabled) => Logger?.SetEnabled(enabled);

    public static void Log(string message, LogLevel level) => Logger?.Log(message, level);
    public static void Log(string message, LogTopic topic, LogLevel level) => Logger?.Log(message, topic, level);

    public static void Log<T1, T2, T3, T4, T5>(string message, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload) =>
        Logger?.Log(message, level, payload);

    public static void Log<T1, T2, T3, T4, T5>(string message, LogTopic topic, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload) =>
        Logger?.Log(message, topic, level, payload);

    public static void AddBreadcrumb(string format, params object?[] args) => Logger?.AddBreadcrumb(format, args);
    public static void AddBreadcrumb(LogTopic topic, string format, params object?[] args) => Logger?.AddBreadcrumb(topic, format, args);
    public static void SetCustomKey(KalnLoggerCustomKey key, string? value) => Logger?.SetCustomKey(key, value);
}
