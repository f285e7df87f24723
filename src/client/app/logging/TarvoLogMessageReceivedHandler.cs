using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>
/// Keeps what the engine logs in the player's log file, so that faults can be found afterwards. Whoever subscribes to <see cref="onCrash"/> hears of the first exception that nobody
/// caught: the game goes on, but what follows may have the same reason.
/// </summary>
public sealed class TarvoLogMessageReceivedHandler
{
    /// <summary>What can be left out.</summary>
    public static readonly IReadOnlyList<string> Categories = [.. Enum.GetNames<CommonLogCategory>(), .. Enum.GetNames<LogCategory>()];

    private readonly ILogAppender _fileLogger;
    private readonly LogFilter _filter;
    private int _crashCount, _repeats;
    private string _last = "";
    private bool _hasCrashed, _ignoresCrashes;

    /// <summary>That of the device's player, if there is one.</summary>
    public static TarvoLogMessageReceivedHandler? Current { get; private set; }

    /// <summary>The game that ran here before was not closed: it broke down, or the system ended it.</summary>
    public bool HasCrashedBefore { get; private init; }

    public event Action<string, string>? onCrash;

    /// <param name="fileLogger">Writes what the engine logs.</param>
    /// <param name="world">Whose log it is.</param>
    /// <param name="filter">Keeps out what is not wanted, before the engine gets it.</param>
    public TarvoLogMessageReceivedHandler(ILogAppender fileLogger, World world, LogFilter? filter = null)
    {
        (_fileLogger, _filter) = (fileLogger, filter ?? new());
        world.Logged += Handle;
    }

    /// <summary>Of the player's device. What developers' tools log is of no use there.</summary>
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
            // Statistics hear of it with the log, or alone where no log may be sent.
            if (Globals.Get()?.gameServices?.logAutoUploadManager?.UploadCrash(message, stack, CrashManager.Describe()) != true) LocalPlayer.Tracking.OnCrash(message);
            Globals.Get()?.ForgetMemoryWarning();
        };
        return Current = it;
    }

    /// <summary>They still stand in the log.</summary>
    public void IgnoreCrashes() => _ignoresCrashes = true;

    /// <summary>From then on only what is wanted is written, and only if it is.</summary>
    public void Follow(ILogSettings settings)
    {
        FilterBy(settings);
        settings.onSetLogEnabledForCategory += _filter.SetCategoryEnabled;
        if (_fileLogger is not FileLogAppender file) return;
        file.enabled = settings.ShouldLogToDisk();
        settings.onSetShouldLogToDisk += isOn => file.enabled = isOn;
    }

    /// <summary>A game that was begun anew may have other settings than the one before.</summary>
    private void FilterBy(ILogSettings settings)
    {
        foreach (var category in Categories) _filter.SetCategoryEnabled(category, settings.ShouldLogForCategory(category));
    }

    private void Handle(LogKind kind, string message, string stack)
    {
        (message, stack) = (LogSecrets.Hide(message), LogSecrets.Hide(stack));
        var isCrash = kind is LogKind.Exception or LogKind.Assert;
        if (isCrash) CrashManager.SetCustomKey("CrashNumber", $"{_crashCount++}");
        // As it would be if nobody listened.
        if (kind is not (LogKind.Log or LogKind.Warning)) Console.Error.WriteLine(stack.Length == 0 ? message : $"{message}\n{stack}");
        // What fails once often fails each frame.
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

    /// <summary>The log has only the words of an exception.</summary>
    private sealed class LoggedException(string message, string stack) : Exception(message)
    {
        public override string StackTrace => stack;
    }
}

/// <summary>Leaves out recorded battles, which are longer than all else together.</summary>
public sealed class BremFileLogFormatter
{
    private readonly FileLogFormatter _formatter = new();

    public List<string> ToLogFormat(string message, string stackTrace, QMLogType type, string? category, string? topic) =>
        _formatter.ToLogFormat(message.StripJsonStringField("replay"), stackTrace, type, category, topic);
}
