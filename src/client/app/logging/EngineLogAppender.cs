using System.Text;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Writes to the engine's console, with category and topic in brackets before the message.</summary>
public sealed class EngineLogAppender : ILogAppender
{
    private readonly StringBuilder _builder = new();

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

    private string Compose(string message, string? category, string? topic)
    {
        if (string.IsNullOrEmpty(category) && string.IsNullOrEmpty(topic)) return message;
        if (!string.IsNullOrEmpty(category)) _builder.Append('[').Append(category).Append("] ");
        if (!string.IsNullOrEmpty(topic)) _builder.Append('[').Append(topic).Append("] ");
        var text = _builder.Append(message).ToString();
        _builder.Clear();
        return text;
    }
}
