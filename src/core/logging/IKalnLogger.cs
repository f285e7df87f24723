/*
 * Sets out what a logger offers and supplies two bases for it. NullLogger does nothing, for places
 * that need a logger but no output. LoggerBase leads its Log overloads to the abstract Add, with
 * LogTopic.General where no topic is given and with the payload already turned into text by
 * StackDictTools. A subclass must supply Add and can override the AddBreadcrumb that takes a
 * topic.
 */
namespace KalnCore;

/// <summary>The logger of game, battle and meta code.</summary>
/// <remarks>A title addition names an error in its crash report.</remarks>
public interface IKalnLogger
{
    void SetEnabled(bool enabled);
    void AddErrorListener(KalnLoggerErrorListener? listener);
    void RemoveErrorListener(KalnLoggerErrorListener? listener);

    void Log(string message, LogLevel level, string? stackTraceTitleAddition = null);
    void Log(string message, LogTopic topic, LogLevel level, string? stackTraceTitleAddition = null);
    /// <summary>
    /// The type parameters let the values travel in their own types, without boxing; pairs that are
    /// not used have the type NoType.
    /// </summary>
    void Log<T1, T2, T3, T4, T5>(string message, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null);
    void Log<T1, T2, T3, T4, T5>(
        string message, LogTopic topic, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null);

    /// <summary>A breadcrumb is a short trail text that accompanies later crash reports.</summary>
    void AddBreadcrumb(string format, params object?[] args);
    void AddBreadcrumb(LogTopic topic, string format, params object?[] args);

    /// <summary>Refreshes the keys that describe the current state; returns the key texts it set.</summary>
    List<string> SetCustomKeysBeforeCrash();
    void SetCustomKey(KalnLoggerCustomKey key, string? value);
    void SetCustomKey(KalnLoggerCustomKey key, bool value);
}

public interface KalnLoggerErrorListener
{
    /// <summary>
    /// The stack text of the error is already built when it arrives, since its constructor does
    /// that.
    /// </summary>
    void HandleKalnLoggerError(KalnCrashReportError error);
}

/// <summary>Ignores everything.</summary>
public class NullLogger : IKalnLogger
{
    public void SetEnabled(bool enabled) { }
    public void AddErrorListener(KalnLoggerErrorListener? listener) { }
    public void RemoveErrorListener(KalnLoggerErrorListener? listener) { }
    public void Log(string message, LogLevel level, string? stackTraceTitleAddition = null) { }
    public void Log(string message, LogTopic topic, LogLevel level, string? stackTraceTitleAddition = null) { }
    public void Log<T1, T2, T3, T4, T5>(string message, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null) { }
    public void Log<T1, T2, T3, T4, T5>(
        string message, LogTopic topic, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null) { }
    public void AddBreadcrumb(string format, params object?[] args) { }
    public void AddBreadcrumb(LogTopic topic, string format, params object?[] args) { }
    /// <summary>
    /// Gives a new empty list rather than null, so callers can go through the result without a
    /// test.
    /// </summary>
    public List<string> SetCustomKeysBeforeCrash() => [];
    public void SetCustomKey(KalnLoggerCustomKey key, string? value) { }
    public void SetCustomKey(KalnLoggerCustomKey key, bool value) { }
}

/// <summary>The logger of battles that nobody watches.</summary>
public sealed class NullBattleLogger : NullLogger;

/// <summary>The base of loggers that treat all messages alike: each arrives at one method, its payload as text.</summary>
public abstract class LoggerBase : IKalnLogger
{
    /// <summary>
    /// The payload is null both when the call had none and when it was empty. No level is tested
    /// before this call, so a subclass that wants to leave out low levels has to do it here.
    /// </summary>
    protected abstract void Add(LogTopic topic, LogLevel level, string message, string? payload);

    /// <summary>
    /// The title addition ends here, as Add has no parameter for it.
    /// </summary>
    public void Log(string message, LogLevel level, string? stackTraceTitleAddition = null) => Add(LogTopic.General, level, message, null);
    public void Log(string message, LogTopic topic, LogLevel level, string? stackTraceTitleAddition = null) => Add(topic, level, message, null);
    /// <summary>
    /// The payload becomes text on each call, whatever the level, so Add needs no type parameters.
    /// </summary>
    public void Log<T1, T2, T3, T4, T5>(string message, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null) =>
        Add(LogTopic.General, level, message, StackDictTools.ToString(payload));
    public void Log<T1, T2, T3, T4, T5>(
        string message, LogTopic topic, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null) =>
        Add(topic, level, message, StackDictTools.ToString(payload));

    /// <summary>
    /// This and the other empty methods that aren't virtual can't be overridden in a subclass.
    /// </summary>
    public void SetEnabled(bool enabled) { }
    public void AddErrorListener(KalnLoggerErrorListener? listener) { }
    public void RemoveErrorListener(KalnLoggerErrorListener? listener) { }
    /// <summary>
    /// Goes through the virtual method, so one override receives breadcrumbs with and without a
    /// topic.
    /// </summary>
    public void AddBreadcrumb(string format, params object?[] args) => AddBreadcrumb(LogTopic.General, format, args);
    /// <summary>
    /// An override gets the format and its arguments still apart and has to join them itself,
    /// including the case that they don't fit.
    /// </summary>
    public virtual void AddBreadcrumb(LogTopic topic, string format, params object?[] args) { }
    public List<string> SetCustomKeysBeforeCrash() => [];
    public void SetCustomKey(KalnLoggerCustomKey key, string? value) { }
    public void SetCustomKey(KalnLoggerCustomKey key, bool value) { }
}
