/*
 * Routes the static QMLogger into an in-memory list from construction until Dispose, which sets
 * the logger to null, so tests hold it in a using declaration.
 */
namespace KalnCore.Tests;

/// <summary>Collects what the core logger gets, as "type message".</summary>
internal sealed class RecordedLog : IDisposable, ILogAppender
{
    public readonly List<string> Lines = [];

    public RecordedLog()
    {
        var logger = new Logger();
        logger.AddLogAppender(this, "test");
        QMLogger.SetLogger(logger);
    }

    public void Log(string message, string stackTrace, QMLogType type, string? category, string? topic) => Lines.Add($"{type} {message}");
    public void Dispose() => QMLogger.SetLogger(null);
}
