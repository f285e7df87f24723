using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>
/// Writes the engine's messages to the player's log file, to examine errors later. Subscribers of <see cref="onCrash"/> are told of the first unhandled exception. The game continues, but later errors may have the same reason.
/// </summary>
public sealed class TarvoLogMessageReceivedHandler
{
    /// <summary>The categories that can be switched off.</summary>
    public static readonly IReadOnlyList<string> Categories = [.. Enum.GetNames<CommonLogCategory>(), .. Enum.GetNames<LogCategory>()];

    private readonly ILogAppender _fileLogger;
    private readonly LogFilter _filter;
    private int _crashCount, _repeats;
    private string _last = "";
    private bool _hasCrashed, _ignoresCrashes;

    /// <summary>The handler for the player on this device; null without one.</summary>
    public static TarvoLogMessageReceivedHandler? Current { get; private set; }

    /// <summary>Whether the previous game has crashed or was ended by the system.</summary>
    public bool HasCrashedBefore { get; private init; }

    public event Action<string, string>? onCrash;

    /// <param name="fileLogger">Writes the engine's messages to the file.</param>
    /// <param name="world">The world to which the log belongs.</param>
    /// <param name="filter">Removes unwanted messages before they reach the engine.</param>
    public TarvoLogMessageReceivedHandler(ILogAppender fileLogger, World world, LogFilter? filter = null)
    {
        (_fileLogger, _filter) = (fileLogger, filter ?? new());
        world.Logged += Handle;
    }

    /// <summary>Creates the handler for the player on this device. The logs of developers' tools are not needed there.</summary>
    public static TarvoLogMessageReceivedHandler Start(World world)
    {
        Logger logger = new();
        LogFilter filter = new();
        logger.AddLogAppender(new EngineLogAppender(), nameof(EngineLogAppender)).AddFilter(filter, "settings");
        if (OutsideServices.Current.AnalyticsQueue is { } reports) logger.AddLogAppender(new CrashlyticsAppender(reports.Log), nameof(CrashlyticsAppender));
        QMLogger.SetLogger(logger);
        var crash = RunMarker.Begin();
        var settings = new Settings().LogSettings;
        FileLogAppender file = new(new FileSizeFileAppender("kaln", FilePaths.LogsPath()), new BremFileLogFormatter().ToLogFormat) { enabled = settings.ShouldLogToDisk() };
        TarvoLogMessageReceivedHandler it = new(file, world, filter) { HasCrashedBefore = crash is not null };
        it.FilterBy(settings);
        QMLogger.LogDebug("Globals.InitFirst()");
        ActiveBuildSettings build = new();
        QMLogger.LogDebug($"Kaln {build.VersionWithVersionCode} {build.DebugInfo}");
        QMLogger.LogDebug($"Cache path: {PathHelper.GetCacheDataPath()}");
        QMLogger.LogDebug($"Persistent data path: {PathHelper.GetPersistentDataPath()}");
        if (crash is not null) QMLogger.LogWarning($"The last game was not closed. {crash}");
        it.onCrash += static (message, stack) =>
        {
            Globals.Get()?.logger?.SetCustomKeysBeforeCrash();
            // UploadCrash also tells the outside service. If no log may be sent, the outside service is told directly.
            if (Globals.Get()?.gameServices?.logAutoUploadManager?.UploadCrash(message, stack, CrashManager.Describe()) != true) LocalPlayer.Tracking.OnCrash(message);
            Globals.Get()?.ForgetMemoryWarning();
        };
        return Current = it;
    }

    /// <summary>Stops reporting crashes. They are still logged.</summary>
    public void IgnoreCrashes() => _ignoresCrashes = true;

    /// <summary>Applies the log settings from now on.</summary>
    public void Follow(ILogSettings settings)
    {
        FilterBy(settings);
        settings.onSetLogEnabledForCategory += _filter.SetCategoryEnabled;
        if (_fileLogger is not FileLogAppender file) return;
        file.enabled = settings.ShouldLogToDisk();
        settings.onSetShouldLogToDisk += isOn => file.enabled = isOn;
    }

    /// <summary>A restarted game may have other settings.</summary>
    private void FilterBy(ILogSettings settings)
    {
        foreach (var category in Categories) _filter.SetCategoryEnabled(category, settings.ShouldLogForCategory(category));
    }

    private void Handle(LogKind kind, string message, string stack)
    {
        (message, stack) = (LogSecrets.Hide(message), LogSecrets.Hide(stack));
        var isCrash = kind is LogKind.Exception or LogKind.Assert;
        if (isCrash) CrashManager.SetCustomKey("CrashNumber", $"{_crashCount++}");
        // This is the engine's usual output.
        if (kind is not (LogKind.Log or LogKind.Warning)) Console.Error.WriteLine(stack.Length == 0 ? message : $"{message}\n{stack}");
        // An error that repeats in each frame is logged once.
        if (message == _last)
        {
            _repeats++;
            return;
        }
        if (_repeats > 0) _fileLogger.Log($"That came {_repeats} more times", "", QMLogType.Log, null, null);
        (_last, _repeats) = (message, 0);
        if (LogToFileMessageFilter.ShouldLogMessageToFile(message)) _fileLogger.Log(message, stack, (QMLogType)kind, null, null);
        if (_ignoresCrashes) return;
        if (isCrash) OutsideServices.Current.AnalyticsQueue?.LogException(new ExceptionCrashReportError($"{LogTopic.General}", new LoggedException(message, stack), null, null));
        if (!isCrash || _hasCrashed || !CrashLogManager.IsCrash(message)) return;
        _hasCrashed = true;
        onCrash?.Invoke(message, stack);
    }

    /// <summary>An exception that was logged, of which only the text is left.</summary>
    private sealed class LoggedException(string message, string stack) : Exception(message)
    {
        public override string StackTrace => stack;
    }
}

/// <summary>Leaves out recordings of battles, which are longer than all other text together.</summary>
public sealed class BremFileLogFormatter
{
    private readonly FileLogFormatter _formatter = new();

    public List<string> ToLogFormat(string message, string stackTrace, QMLogType type, string? category, string? topic) =>
        _formatter.ToLogFormat(message.StripJsonStringField("replay"), stackTrace, type, category, topic);
}
