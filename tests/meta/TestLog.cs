using KalnCore;

namespace KalnMeta.Tests;

/// <summary>Keeps what is logged, as "level message".</summary>
internal sealed class TestLog : LoggerBase
{
    public readonly List<string> Lines = [];

    protected override void Add(LogTopic topic, LogLevel level, string message, string? payload) => Lines.Add($"{level} {message}");
}
