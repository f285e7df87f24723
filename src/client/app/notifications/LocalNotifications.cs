using System.Globalization;
using System.Text;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The system's notifications, which also appear while the game is closed. Only phones have them.</summary>
public interface ILocalNotificationIntegrationAndroid
{
    /// <summary>Creates the channel in which the player can switch the notifications off. All of them share one.</summary>
    void CreateChannel();

    /// <summary>Plans a notification, which replaces a waiting one with the same number.</summary>
    void SendNotification(int id, TimeSpan delay, string message);

    void CancelNotification(int id);

    /// <summary>Removes the visible notifications.</summary>
    void ClearNotifications();
}

public interface ILocalNotificationScheduler
{
    /// <summary>Plans a notification, which replaces a waiting one with the same ID.</summary>
    /// <param name="niceTimeOffset">The additional delay after a night, so that the notifications don't all appear at once.</param>
    void RescheduleNotification(string notificationId, string alertBody, DateTime fireDate, TimeSpan niceTimeOffset);

    void CancelScheduledNotification(string notificationId);
}

public static class NotificationUtil
{
    private const int Morning = 8, Night = 23;

    /// <summary>Moves a time in the night to the morning.</summary>
    public static DateTime NiceTime(DateTime localTime, TimeSpan offset) => localTime.Hour switch
    {
        >= Night => localTime.Date.AddDays(1).AddHours(Morning) + offset,
        < Morning => localTime.Date.AddHours(Morning) + offset,
        _ => localTime,
    };

    /// <summary>Returns the number for an ID. It is the same in each run, because the notifications outlive it.</summary>
    public static int GetNumber(string notificationId)
    {
        var hash = 2166136261;
        foreach (var part in Encoding.UTF8.GetBytes(notificationId)) hash = (hash ^ part) * 16777619;
        return (int)hash;
    }
}

/// <summary>Passes reminders to the system.</summary>
public sealed class LocalNotificationSystem(ILocalNotificationIntegrationAndroid system, ITimeSource time) : ILocalNotificationScheduler
{
    /// <summary>Raised with the requested time.</summary>
    public event Action<string, DateTime>? onScheduledLocalNotification;
    public event Action<string>? onCanceledSheduledLocalNotification;

    public void RescheduleNotification(string notificationId, string alertBody, DateTime fireDate, TimeSpan niceTimeOffset)
    {
        var (niceTime, now) = (ToNiceTime(fireDate, niceTimeOffset), time.CurrentClientTimeUtc());
        var seconds = (int)(niceTime - now).TotalSeconds;
        if (alertBody == "") Log("Not scheduling empty notification", LogLevel.Info);
        else if (!IsValidNotification(alertBody)) Log("Not scheduling invalid notification", LogLevel.Error);
        else if (seconds <= 0) Log("Not scheduling notification in the past", LogLevel.Info);
        else
        {
            system.SendNotification(NotificationUtil.GetNumber(notificationId), TimeSpan.FromSeconds(seconds), alertBody);
            onScheduledLocalNotification?.Invoke(notificationId, fireDate);
        }

        void Log(string message, LogLevel level) => KalnViewLogger.Log(
            string.Create(CultureInfo.InvariantCulture, $"{message}: {notificationId} at {fireDate:s}, not at night {niceTime:s}, now {now:s}: {alertBody}"), LogTopic.Notifications, level);
    }

    public void CancelScheduledNotification(string notificationId)
    {
        system.CancelNotification(NotificationUtil.GetNumber(notificationId));
        onCanceledSheduledLocalNotification?.Invoke(notificationId);
    }

    public void RegisterForNotifications()
    {
        KalnViewLogger.Log(nameof(RegisterForNotifications), LogTopic.Notifications, LogLevel.Info);
        system.CreateChannel();
    }

    public void ClearShownNotifications() => system.ClearNotifications();

    /// <summary>Whether the text is complete. It must not contain the names of missing values.</summary>
    private static bool IsValidNotification(string alertBody) => !alertBody.Contains("{[", StringComparison.Ordinal);

    private static DateTime ToNiceTime(DateTime utc, TimeSpan offset) => NotificationUtil.NiceTime(DateTime.SpecifyKind(utc, DateTimeKind.Utc).ToLocalTime(), offset).ToUniversalTime();
}

/// <summary>The times of the planned reminders by ID, in milliseconds since 1970.</summary>
public sealed class ScheduledLocalNotificationsData
{
    public Dictionary<string, long> notifications = [];
}

/// <summary>Stores the planned reminders, to find out later which of them the player has seen. Those that were due while the game was running are not shown.</summary>
public sealed class LocalNotificationTrackingManager
{
    private const string Filename = "notifications.json";
    private const float CleanUpFrequency = 5;

    private readonly string _file;
    private readonly ITimeSource _time;
    private readonly LocalNotificationTracker _tracker;
    private readonly ScheduledLocalNotificationsData _data;
    private readonly IntervalScheduler _cleanUp = new(CleanUpFrequency);

    /// <param name="folder">The folder, relative to the data folder.</param>
    public LocalNotificationTrackingManager(LocalNotificationSystem system, string folder, ITimeSource time, LocalNotificationTracker tracker)
    {
        (_file, _time, _tracker) = (Path.Combine(folder, Filename), time, tracker);
        _data = NetworkFile.Read<ScheduledLocalNotificationsData>(_file) ?? new();
        system.onScheduledLocalNotification += (id, fireDate) =>
        {
            _data.notifications[id] = fireDate.ToMillisSince1970Long();
            Save();
        };
        system.onCanceledSheduledLocalNotification += id =>
        {
            if (_data.notifications.Remove(id)) Save();
        };
        TrackShownNotifications();
    }

    /// <summary>Reports the reminders that were shown. It is called at the start and whenever the player returns.</summary>
    public void TrackShownNotifications()
    {
        foreach (var (id, fireTimeMs) in RemoveOldNotifications()) _tracker.TrackLocalNotification(id, fireTimeMs);
    }

    public void Update()
    {
        if (_cleanUp.IsScheduled()) RemoveOldNotifications();
    }

    private List<KeyValuePair<string, long>> RemoveOldNotifications()
    {
        var now = _time.CurrentClientTimeUtc().ToMillisSince1970Long();
        List<KeyValuePair<string, long>> old = [.. _data.notifications.Where(it => it.Value < now)];
        foreach (var (id, _) in old) _data.notifications.Remove(id);
        if (old.Count > 0) Save();
        return old;
    }

    /// <summary>After an error the file is written with the next change.</summary>
    private void Save() => NetworkFile.Write(_file, ServerJson.ToText(_data));
}

/// <summary>Reminds players who are away of things that are ready. It exists only where the system supports notifications.</summary>
public sealed class LocalNotificationManager
{
    private readonly Settings _settings;
    private readonly ITimeSource _time;
    private readonly LocalNotificationSystem _system;
    private readonly LocalNotificationTrackingManager _tracking;
    private readonly LocalNotificationTriggers _triggers;
    private bool _wasWanted;

    /// <param name="folder">The folder, relative to the data folder.</param>
    public LocalNotificationManager(ILocalNotificationIntegrationAndroid system, IPlayerFeatures player, Settings? settings, string folder, ITimeSource time, LocalNotificationTracker tracker)
    {
        (_settings, _time) = (settings!, time);
        _system = new(system, time);
        _system.ClearShownNotifications();
        _tracking = new(_system, folder, time, tracker);
        _triggers = new(_system, player, time, () => _settings.ShowsNotices);
        _wasWanted = _settings.ShowsNotices;
        _triggers.OnStart();
    }

    /// <summary>Has to be called once a frame.</summary>
    public void Update()
    {
        _tracking.Update();
        if (_wasWanted == _settings.ShowsNotices) return;
        _wasWanted = _settings.ShowsNotices;
        _triggers.OnStart();
    }

    public void OnApplicationPause(bool isPaused)
    {
        if (isPaused) return;
        _system.ClearShownNotifications();
        _tracking.TrackShownNotifications();
        _triggers.OnStart();
    }

    /// <summary>Plans the reminders again in the new language.</summary>
    public void OnLanguageChanged(string _, string _1) => _triggers.OnStart();

    /// <param name="ignoreChecks">Whether the player is asked even if he has already decided or if there is nothing to remind him of.</param>
    public void TryRegisterForNotifications(bool ignoreChecks)
    {
        if (!ignoreChecks && (_settings.IsRegisteredForNotifications() || !_triggers.IsAvailable())) return;
        _settings.SetRegisteredForNotifications(true);
        _system.RegisterForNotifications();
        _triggers.OnStart();
    }

    /// <summary>Plans a reminder for a test. For developers.</summary>
    public void TestLocalNotifications()
    {
        foreach (var seconds in (int[])[10, 20]) _system.RescheduleNotification($"test_{seconds}", $"Test {seconds}", _time.CurrentClientTimeUtc().AddSeconds(seconds), default);
    }
}
