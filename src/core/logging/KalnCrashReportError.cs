/*
 * Makes exceptions that carry a prepared stack text in place of the runtime's own. Both classes
 * override StackTrace and fill it once, during construction, with the result of
 * CrashStackText.Build. That method skips the logging frames at the top and puts the grouping
 * frame before the rest. The two classes differ in the marks around the title, brackets or
 * underscores, which are passed to Build.
 */
namespace KalnCore;

/// <summary>
/// An error as the crash reporter receives it. Its stack text begins with a made-up frame of topic, method and title, by which reports are grouped.
/// </summary>
public sealed class KalnCrashReportError : Exception
{
    private readonly string? _extraInfo;

    public KalnCrashReportError(string message, string topic, string? stackTraceTitleAddition, string? extraInfo) : base(message)
    {
        _extraInfo = extraInfo;
        // An exception that hasn't been thrown has no stack, so the current one is taken. The
        // object must therefore be created where the error is reported, not earlier or on another
        // thread.
        StackTrace = CrashStackText.Build(Environment.StackTrace, topic, stackTraceTitleAddition, typeof(KalnCrashReportError), "[", "]");
    }

    public KalnCrashReportError(string topic, Exception error, string? stackTraceTitleAddition, string? extraInfo)
        : base($"{error.GetType().Name}: {error.Message}")
    {
        _extraInfo = extraInfo;
        StackTrace = CrashStackText.Build(error.StackTrace, topic, stackTraceTitleAddition, typeof(KalnCrashReportError), "[", "]");
    }

    public override string StackTrace { get; }
    public string? GetExtraInfo() => _extraInfo;
    public override string ToString() => $"{nameof(KalnCrashReportError)}({Message}, \nStackTrace: \n{StackTrace}, \nExtraInfo: {_extraInfo})";
}

/// <summary>The same for an exception that no code has caught.</summary>
public sealed class ExceptionCrashReportError(string topic, Exception error, string? stackTraceTitleAddition, string? extraInfo)
    : Exception($"{error.GetType().Name}: {error.Message}")
{
    public override string StackTrace { get; } =
        CrashStackText.Build(error.StackTrace, topic, stackTraceTitleAddition, typeof(ExceptionCrashReportError), "__", "__");

    public override string ToString() => $"{nameof(ExceptionCrashReportError)}({Message}, \nStackTrace: \n{StackTrace}, \nExtraInfo: {extraInfo})";
}

internal static class CrashStackText
{
    /// <summary>Frames of the logging code itself, which say nothing about where an error comes from.</summary>
    private static readonly string[] _ignoredFrames =
    [
        "System.Environment.get_StackTrace", "KalnCore.IKalnLoggerExtensions", "KalnCore.AsyncLogger", "KalnCore.BreadcrumbLogger",
        "KalnCore.CrashStackText", "KalnClient.KalnLogger", "KalnClient.KalnViewLogger",
    ];

    public static string Build(string? stack, string topic, string? titleAddition, Type errorType, string open, string close)
    {
        try
        {
            // An exception that was never thrown has a null stack; the split then throws and the
            // catch below supplies a substitute.
            var lines = stack!.Split('\n');
            // Finds the first line that names neither the error type nor a logging frame. Only the
            // lines before it are dropped; similar ones further down stay.
            var first = Array.FindIndex(lines, line => !line.Contains(errorType.Name) && !_ignoredFrames.Any(line.Contains));
            if (first < 0) return "";
            // Whitespace is taken out so that the title stays one word within the frame: "No
            // price" becomes "[Noprice]".
            var addition = string.IsNullOrEmpty(titleAddition) ? "" : open + string.Concat(titleAddition.Where(c => !char.IsWhiteSpace(c))) + close;
            var frame = lines[first].Replace("  at ", "").Split('(')[0].Trim();
            // With topic "Store" and title "No price", the line "   at Shop.Buy(Int32 id)" yields
            // "  at __Store__Shop.Buy[Noprice] () [0x00000]". The real line follows it unchanged,
            // since Skip(first) keeps it.
            return $"  at __{topic}__{frame}{addition} () [0x00000]\n" + string.Concat(lines.Skip(first).Select(line => line + "\n"));
        }
        catch (Exception)
        {
            // A failure while building must not hide the error being reported, so a fixed frame
            // and the current stack are returned instead.
            return $"  at {nameof(CrashStackText)}.{nameof(Build)} () [0x00000]\n  at Stacktrace fetch failed\n{Environment.StackTrace}";
        }
    }
}
