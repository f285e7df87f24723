using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Reports misuse by a page as a warning.</summary>
public sealed class ViewLoggerReporter : IReadWriteOnceErrorReporter
{
    private ViewLoggerReporter() { }

    public static ViewLoggerReporter Instance => field ??= new();

    public void WriteTwiceError(Type typeOfValue) => Reporter.WriteTwiceError(typeOfValue);
    public void NeverWrittenError(Type typeOfValue) => Reporter.NeverWrittenError(typeOfValue);
    public void AlreadyReadError(Type typeOfValue) => Reporter.AlreadyReadError(typeOfValue);

    /// <summary>Another player has another logger.</summary>
    private static LoggerErrorReporter Reporter => LoggerErrorReporter.Instance(KalnViewLogger.Logger);
}
