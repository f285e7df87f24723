/*
 * Maps the log type to the engine's kind and writes one line, without the stack trace. Asserts and
 * exceptions become plain errors, and an unknown type throws before anything is written.
 */
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Writes to the engine's console, with the category and the topic in brackets before the message.</summary>
public sealed class EngineLogAppender : ILogAppender
{
    public void Log(string message, string stackTrace, QMLogType type, string? category, string? topic)
    {
        var kind = type switch
        {
            QMLogType.Warning => LogKind.Warning,
            QMLogType.Log => LogKind.Log,
            QMLogType.Error or QMLogType.Assert or QMLogType.Exception => LogKind.Error,
            _ => throw new ArgumentOutOfRangeException("logType", type, null),
        };
        Engine.Log.Write(kind, Compose(message, category, topic));
    }

    /// <summary>
    /// The space belongs to the bracket, so a missing name leaves no gap: category "Tracking"
    /// without a topic gives "[Tracking] Sent".
    /// </summary>
    private static string Compose(string message, string? category, string? topic) => $"{InBrackets(category)}{InBrackets(topic)}{message}";
    private static string InBrackets(string? name) => string.IsNullOrEmpty(name) ? "" : $"[{name}] ";
}
