namespace KalnCore;

/// <summary>An error as the crash reporter receives it.</summary>
public class KalnCrashReportError(string message) : Exception(message);
