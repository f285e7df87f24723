/*
 * Turns log calls into lines of the engine's log and tells registered listeners about errors. The
 * Log overloads all end in Write, which drops levels below Warning, builds the text and then
 * builds one error object for the listeners. Breadcrumbs and custom keys are accepted but not
 * kept, so a report from here holds just what the call itself passed.
 */
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Writes warnings and errors to the engine's log, with all that they carry.</summary>
public sealed class ConsoleLogger : IKalnLogger
{
    private readonly List<KalnLoggerErrorListener> _errorListeners = [];
    /// <summary>
    /// Switching this off silences the listeners too, because Write returns before it reaches them.
    /// </summary>
    private bool _isEnabled = true;

    public void SetEnabled(bool enabled) => _isEnabled = enabled;

    public void AddErrorListener(KalnLoggerErrorListener? listener)
    {
        // A listener is held at most once, so a single removal is enough to end its calls.
        if (listener != null && !_errorListeners.Contains(listener)) _errorListeners.Add(listener);
    }

    public void RemoveErrorListener(KalnLoggerErrorListener? listener)
    {
        if (listener != null) _errorListeners.Remove(listener);
    }

    public void Log(string message, LogLevel level, string? stackTraceTitleAddition = null) => Write(null, message, level, null, stackTraceTitleAddition);
    public void Log(string message, LogTopic topic, LogLevel level, string? stackTraceTitleAddition = null) => Write(topic, message, level, null, stackTraceTitleAddition);

    public void Log<T1, T2, T3, T4, T5>(string message, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null)
    {
        // Write checks the level as well, but checking here first spares converting the payload to
        // text for a message that would be dropped.
        if (level >= LogLevel.Warning) Write(null, message, level, StackDictTools.ToString(payload), stackTraceTitleAddition);
    }

    public void Log<T1, T2, T3, T4, T5>(
        string message, LogTopic topic, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null)
    {
        if (level >= LogLevel.Warning) Write(topic, message, level, StackDictTools.ToString(payload), stackTraceTitleAddition);
    }

    public void AddBreadcrumb(string format, params object?[] args) { }
    public void AddBreadcrumb(LogTopic topic, string format, params object?[] args) { }
    public List<string> SetCustomKeysBeforeCrash() => [];
    public void SetCustomKey(KalnLoggerCustomKey key, string? value) { }
    public void SetCustomKey(KalnLoggerCustomKey key, bool value) { }

    private void Write(LogTopic? topic, string message, LogLevel level, string? payload, string? stackTraceTitleAddition)
    {
        if (!_isEnabled || level < LogLevel.Warning) return;
        var text = topic == null ? message : $"[{topic}] {message}";
        // With topic General, message "Lost" and payload text "n=1" the line is "[General] Lost
        // n=1".
        Engine.Log.Write(level == LogLevel.Error ? LogKind.Error : LogKind.Warning, string.IsNullOrEmpty(payload) ? text : $"{text} {payload}");
        if (level < LogLevel.Error || _errorListeners.Count == 0) return;
        // Listeners get the bare message, with topic and payload as separate values; a missing
        // topic becomes General.
        KalnCrashReportError error = new(message, (topic ?? LogTopic.General).ToString(), stackTraceTitleAddition, payload);
        // Who hears of it may stop listening.
        foreach (var listener in _errorListeners.ToArray()) listener.HandleKalnLoggerError(error);
    }
}
