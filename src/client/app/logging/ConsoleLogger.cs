using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Writes warnings and errors to the engine's log, with all that they carry.</summary>
public sealed class ConsoleLogger : IKalnLogger
{
    private bool _isEnabled = true;

    public void SetEnabled(bool enabled) => _isEnabled = enabled;
    public void AddErrorListener(KalnLoggerErrorListener? listener) { }
    public void RemoveErrorListener(KalnLoggerErrorListener? listener) { }

    public void Log(string message, LogLevel level, string? stackTraceTitleAddition = null) => Write(message, level, null);
    public void Log(string message, LogTopic topic, LogLevel level, string? stackTraceTitleAddition = null) => Write($"[{topic}] {message}", level, null);

    public void Log<T1, T2, T3, T4, T5>(string message, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null)
    {
        if (level >= LogLevel.Warning) Write(message, level, StackDictTools.ToString(payload));
    }

    public void Log<T1, T2, T3, T4, T5>(
        string message, LogTopic topic, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null)
    {
        if (level >= LogLevel.Warning) Write($"[{topic}] {message}", level, StackDictTools.ToString(payload));
    }

    public void AddBreadcrumb(string format, params object?[] args) { }
    public void AddBreadcrumb(LogTopic topic, string format, params object?[] args) { }
    public List<string> SetCustomKeysBeforeCrash() => [];
    public void SetCustomKey(KalnLoggerCustomKey key, string? value) { }
    public void SetCustomKey(KalnLoggerCustomKey key, bool value) { }

    private void Write(string message, LogLevel level, string? payload)
    {
        if (!_isEnabled || level < LogLevel.Warning) return;
        Engine.Log.Write(level == LogLevel.Error ? LogKind.Error : LogKind.Warning, string.IsNullOrEmpty(payload) ? message : $"{message} {payload}");
    }
}
