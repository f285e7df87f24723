using KalnCore;

namespace KalnMeta.Tests;

/// <summary>Keeps what is logged, as "level message".</summary>
internal sealed class TestLog : IKalnLogger
{
    public readonly List<string> Lines = [];

    public void Log(string message, LogLevel level, string? stackTraceTitleAddition = null) => Lines.Add($"{level} {message}");
    public void Log(string message, LogTopic topic, LogLevel level, string? stackTraceTitleAddition = null) => Log(message, level);
    public void Log<T1, T2, T3, T4, T5>(string message, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null) =>
        Log(message, level);
    public void Log<T1, T2, T3, T4, T5>(
        string message, LogTopic topic, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null) => Log(message, level);

    public void SetEnabled(bool enabled) { }
    public void AddErrorListener(KalnLoggerErrorListener? listener) { }
    public void RemoveErrorListener(KalnLoggerErrorListener? listener) { }
    public void AddBreadcrumb(string format, params object?[] args) { }
    public void AddBreadcrumb(LogTopic topic, string format, params object?[] args) { }
    public List<string> SetCustomKeysBeforeCrash() => [];
    public void SetCustomKey(KalnLoggerCustomKey key, string? value) { }
    public void SetCustomKey(KalnLoggerCustomKey key, bool value) { }
}
