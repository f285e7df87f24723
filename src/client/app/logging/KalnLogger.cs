using System.Collections.Concurrent;
using System.Globalization;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The data about the game's state that is needed to examine an error, such as the player's present place.</summary>
public static class CrashManager
{
    private const int LongestValue = 1024;
    private static readonly ConcurrentDictionary<string, string> _keys = [];

    /// <param name="value">The value; an empty one removes it.</param>
    public static void SetCustomKey(string key, string value)
    {
        var isTooLong = value.Length > LongestValue;
        if (isTooLong) value = value[..LongestValue];
        if (key.Length == 0 || _keys.TryGetValue(key, out var known) && known == value) return;
        if (isTooLong) QMLogger.LogWarning($"[CrashManager] the value of {key} was capped to {LongestValue}");
        _keys[key] = value;
        try
        {
            OutsideServices.Current.AnalyticsQueue?.SetCustomKey(key, value);
        }
        catch (Exception e)
        {
            // An error in a report must not cause another one.
            QMLogger.LogWarning($"[CrashManager] failed to set key: {key}, with exception: {e.Message}");
        }
    }

    /// <summary>Sets the player's ID, by which his errors can be found.</summary>
    public static void SetUserId(string userId) => SetCustomKey("user_id", userId);

    public static string Describe() =>
        string.Join(", ", _keys.Where(it => it.Value.Length > 0).OrderBy(it => it.Key, StringComparer.Ordinal).Select(it => $"{it.Key}={it.Value}"));
}

/// <summary>Writes the log, and adds data to errors: the last events, the state of the game, and the present battle.</summary>
public sealed class KalnLogger : IKalnLogger
{
    private const LogLevel Lowest = LogLevel.Highlight;
    private const string Failed = "__CUSTOM_KEY_FAILED__", ReplayKey = "Replay", HighlightColor = "#ff7ceb";

    private static string _lastState = "";
    private readonly List<KalnLoggerErrorListener> _errorListeners = [];
    private bool _isEnabled = true;
    private IClientAPI? _clientApi;
    private IConnectionService? _connectionService;
    private ILogUploadManager? _logUploadManager;
    private Func<Replay?>? _getReplay;
    private int _sentSteps;

    /// <summary>Adds the state of the connection to errors from now on.</summary>
    public void SetClientApi(IClientAPI clientApi) => _clientApi = clientApi;
    public void SetConnectionService(IConnectionService connectionService) => _connectionService = connectionService;

    /// <summary>Sets the service that receives the battle in which an error has happened.</summary>
    public void AddLogUploadManager(ILogUploadManager logUploadManager) => _logUploadManager = logUploadManager;

    /// <param name="getReplay">Returns the recording of the battle up to now.</param>
    public void SetReplayOwner(Func<Replay?> getReplay) => (_getReplay, _sentSteps) = (getReplay, -1);
    public void ClearReplayOwner() => _getReplay = null;

    public void SetEnabled(bool enabled) => _isEnabled = enabled;

    public void AddErrorListener(KalnLoggerErrorListener? listener)
    {
        if (listener != null && !_errorListeners.Contains(listener)) _errorListeners.Add(listener);
    }

    public void RemoveErrorListener(KalnLoggerErrorListener? listener)
    {
        if (listener != null) _errorListeners.Remove(listener);
    }

    public void Log(string message, LogLevel level, string? stackTraceTitleAddition = null) => Write(null, message, level, null, stackTraceTitleAddition);
    public void Log(string message, LogTopic topic, LogLevel level, string? stackTraceTitleAddition = null) => Write(topic, message, level, null, stackTraceTitleAddition);

    public void Log<T1, T2, T3, T4, T5>(string message, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null)
    {
        if (IsHeard(level)) Write(null, message, level, StackDictTools.ToString(payload), stackTraceTitleAddition);
    }

    public void Log<T1, T2, T3, T4, T5>(
        string message, LogTopic topic, LogLevel level, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null)
    {
        if (IsHeard(level)) Write(topic, message, level, StackDictTools.ToString(payload), stackTraceTitleAddition);
    }

    public void AddBreadcrumb(string format, params object?[] args) => AddBreadcrumb(LogTopic.General, format, args);

    public void AddBreadcrumb(LogTopic topic, string format, params object?[] args)
    {
        if (QMLogger.GetLogger() is null) return;
        string text;
        try
        {
            text = args.Length == 0 ? format : string.Format(CultureInfo.InvariantCulture, format, args);
        }
        catch (Exception e)
        {
            // One of the values may also be unable to convert itself to text.
            Log("Couldn't format breadcrumb!", topic, LogLevel.Error, StackDict.New("e", e, "format", format));
            return;
        }
        QMLogger.LogDebug(text, CommonLogCategory.Breadcrumbs, topic);
    }

    public List<string> SetCustomKeysBeforeCrash()
    {
        List<string> keys = [];
        if (_clientApi is { } client)
        {
            Set(KalnLoggerCustomKey.ConfigHash, client.GetGameConfigHash);
            Set(KalnLoggerCustomKey.MultiConfigHash, client.GetMultiConfigHash);
            Set(KalnLoggerCustomKey.IsOnline, () => _connectionService?.IsOnline() == true ? "true" : "false");
            Set(KalnLoggerCustomKey.SyncStatus, () => client.GetSyncStatus());
        }
        else
        {
            // The keys of an earlier game are removed.
            ClearCustomKey(KalnLoggerCustomKey.MultiConfigHash);
            ClearCustomKey(KalnLoggerCustomKey.ConfigHash);
            ClearCustomKey(KalnLoggerCustomKey.IsOnline);
            ClearCustomKey(KalnLoggerCustomKey.SyncStatus);
        }
        Set(KalnLoggerCustomKey.MemoryUsed, () => Performance.GetProcessMb());
        if (!SendReplay()) keys.Add($"{KalnLoggerCustomKey.Battle_Replay_}");
        return keys;

        void Set(KalnLoggerCustomKey key, Func<object> getValue)
        {
            keys.Add($"{key}");
            try
            {
                SetCustomKey(key, getValue());
            }
            catch (Exception)
            {
                // The error may also affect this value.
                SetCustomKey(key, Failed);
            }
        }
    }

    /// <param name="value">The value; null keeps the present one.</param>
    public void SetCustomKey(KalnLoggerCustomKey key, string? value)
    {
        if (value != null) CrashManager.SetCustomKey($"{key}", value);
    }

    public void SetCustomKey(KalnLoggerCustomKey key, bool value) => SetCustomKey(key, value ? "true" : "false");
    public void SetCustomKey(KalnLoggerCustomKey key, object? value) => SetCustomKey(key, value?.ToString());
    public void ClearCustomKey(KalnLoggerCustomKey key) => ClearCustomKey($"{key}");

    /// <summary>Clears all numbered keys that begin with this name.</summary>
    public static void ClearCustomKey(string key) => CrashManager.SetCustomKey(key, "");

    /// <summary>Logs a text that needs no further handling.</summary>
    public static void LogErrorDependingOnPlatform(string message) => QMLogger.LogError(message);

    /// <summary>Whether messages of this level are used. Without a collected log only errors are worth it.</summary>
    private bool IsHeard(LogLevel level) => level >= (QMLogger.GetLogger() is null ? LogLevel.Warning : Lowest);

    private void Write(LogTopic? topic, string message, LogLevel level, string? payload, string? stackTraceTitleAddition)
    {
        if (!IsHeard(level)) return;
        var text = $"{message} {payload}";
        if (_isEnabled) Print(topic, text, level);
        // Crash reports need warnings and errors even if these lines are not wanted in the log.
        else if (level is LogLevel.Warning or LogLevel.Error) QMLogger.LogDebug($"[{level}] {text}", CommonLogCategory.Breadcrumbs, topic ?? LogTopic.General);
        if (level != LogLevel.Error) return;
        SetCustomKeysBeforeCrash();
        if (CrashManager.Describe() is var state && state != _lastState) QMLogger.LogDebug(_lastState = state, CommonLogCategory.Breadcrumbs);
        var reports = OutsideServices.Current.AnalyticsQueue;
        if (reports is null && _errorListeners.Count == 0) return;
        KalnCrashReportError error = new(message, (topic ?? LogTopic.General).ToString(), stackTraceTitleAddition, payload);
        // Listeners may remove themselves during the call.
        foreach (var listener in _errorListeners.ToArray())
        {
            try
            {
                listener.HandleKalnLoggerError(error);
            }
            catch (Exception e)
            {
                // A failing listener must affect neither the others nor the code that has logged the error.
                QMLogger.LogWarning($"{listener.GetType().Name} failed when it heard of an error: {e}");
            }
        }
        reports?.LogException(error);
    }

    private static void Print(LogTopic? topic, string text, LogLevel level)
    {
        var type = level switch { LogLevel.Error => QMLogType.Error, LogLevel.Warning => QMLogType.Warning, _ => QMLogType.Log };
        if (level == LogLevel.Highlight) text = $"<color={HighlightColor}>{text}</color>";
        else if (!Enum.IsDefined(level)) text = $"{level}: {text}";
        if (QMLogger.GetLogger() is not null) QMLogger.Log(text, type, null, (topic ?? LogTopic.General).ToString());
        else Engine.Log.Write((LogKind)type, topic == null ? text.TrimEnd() : $"[{topic}] {text.TrimEnd()}");
    }

    /// <summary>Sends the recording again only if the battle has continued since. An earlier harmless error may have sent it already.</summary>
    /// <returns>False if sending has failed.</returns>
    private bool SendReplay()
    {
        if (_getReplay is null || _logUploadManager is not { } uploads)
        {
            // Parts of an earlier battle's recording would be misleading.
            ClearCustomKey(KalnLoggerCustomKey.Battle_Replay_);
            for (var piece = 0; piece < 10; piece++) ClearCustomKey($"{KalnLoggerCustomKey.Battle_Replay_}{piece}");
            return true;
        }
        try
        {
            if (_getReplay() is not { } replay || replay.Messages.Count == _sentSteps) return true;
            _sentSteps = replay.Messages.Count;
            var id = $"{Guid.NewGuid()}";
            CrashManager.SetCustomKey(ReplayKey, id);
            uploads.UploadReplay(id, ReplaySerializer.SerializeReplay(replay, optimize: false));
            return true;
        }
        catch (Exception e)
        {
            QMLogger.LogDebug($"The battle cannot be sent: {e.Message}", CommonLogCategory.Breadcrumbs);
            SetCustomKey(KalnLoggerCustomKey.Battle_Replay_, Failed);
            return false;
        }
    }
}
