using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Reports wrong uses of a page's data as warnings.</summary>
public sealed class ViewLoggerReporter : IReadWriteOnceErrorReporter
{
    private ViewLoggerReporter() { }

    public static ViewLoggerReporter Instance => field ??= new();

    public void WriteTwiceError(Type typeOfValue) => Reporter.WriteTwiceError(typeOfValue);
    public void NeverWrittenError(Type typeOfValue) => Reporter.NeverWrittenError(typeOfValue);
    public void AlreadyReadError(Type typeOfValue) => Reporter.AlreadyReadError(typeOfValue);

    /// <summary>The reporter for the present logger, which changes with the player.</summary>
    private static LoggerErrorReporter Reporter => LoggerErrorReporter.Instance(KalnViewLogger.Logger);
}
