using System.Collections.Concurrent;
using System.Text;

namespace KalnCore;

/// <summary>Queues calls of any thread until the thread that owns the inner logger flushes them.</summary>
public sealed class AsyncLogger(IKalnLogger inner) : IKalnLogger
{
    private readonly ConcurrentQueue<Action> _pending = new();

    /// <summary>Passes on all queued calls, also those that are added meanwhile.</summary>
    public void Flush()
    {
        while (_pending.TryDequeue(out var call)) call();
    }

    public void SetEnabled(bool enabled) => _pending.Enqueue(() => inner.SetEnabled(enabled));
    public void AddErrorListener(KalnLoggerErrorListener? listener) => _pending.Enqueue(() => inner.AddErrorListener(listener));
    public void RemoveErrorListener(KalnLoggerErrorListener? listener) => _pending.Enqueue(() => inner.RemoveErrorListener(listener));

    public void Log(string message, LogLevel level, string? stackTraceTitleAddition = null) =>
        _pending.Enqueue(() => inner.Log(message, level, stackTraceTitleAddition));

    public void Log(string message, LogTopic topic, LogLevel level, string? stackTraceTitleAddition = null) =>
        _pending.Enqueue(() => inner.Log(message, topic, level, stackTraceTitleAddition));

    public void Log<T1, T2, T3, T4, T5>(string message, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null) =>
        _pending.Enqueue(() => inner.Log(message, level, payload, stackTraceTitleAddition));

    public void Log<T1, T2, T3, T4, T5>(
        string message, LogTopic topic, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null) =>
        _pending.Enqueue(() => inner.Log(message, topic, level, payload, stackTraceTitleAddition));

    public void AddBreadcrumb(string format, params object?[] args) => _pending.Enqueue(() => inner.AddBreadcrumb(format, args));
    public void AddBreadcrumb(LogTopic topic, string format, params object?[] args) => _pending.Enqueue(() => inner.AddBreadcrumb(topic, format, args));

    /// <summary>The keys are set at the next flush, so none can be returned.</summary>
    public List<string> SetCustomKeysBeforeCrash()
    {
        _pending.Enqueue(() => inner.SetCustomKeysBeforeCrash());
        return [];
    }

    public void SetCustomKey(KalnLoggerCustomKey key, string? value) => _pending.Enqueue(() => inner.SetCustomKey(key, value));
    public void SetCustomKey(KalnLoggerCustomKey key, bool value) => _pending.Enqueue(() => inner.SetCustomKey(key, value));
}

public interface IBreadcrumbLogger
{
    void AddBreadcrumb(LogTopic topic, string format, params object?[] args);
    string GetAllBreadcrumbs();
}

/// <summary>Records the breadcrumbs of one operation while passing them on.</summary>
public sealed class BreadcrumbLogger(IKalnLogger inner) : IBreadcrumbLogger
{
    private readonly StringBuilder _text = new();

    public void AddBreadcrumb(LogTopic topic, string format, params object?[] args)
    {
        _text.Append('[').Append(topic).Append(']').AppendLine(Format(format, args));
        inner.AddBreadcrumb(topic, format, args);
    }

    public string GetAllBreadcrumbs() => _text.ToString();

    /// <summary>The inner logger reports a format that does not fit; what is being done must go on.</summary>
    private static string Format(string format, object?[] args)
    {
        try
        {
            return string.Format(format, args);
        }
        catch (FormatException)
        {
            return format;
        }
    }
}
