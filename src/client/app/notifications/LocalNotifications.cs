using System.Globalization;
using System.Text;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The system's own reminders, which come also while the game is closed. Only phones have them.</summary>
public interface ILocalNotificationIntegrationAndroid
{
    /// <summary>Where the player can switch them off. There is one for all.</summary>
    void CreateChannel();

    /// <summary>Takes the place of the one that waits under the same number.</summary>
    void SendNotification(int id, TimeSpan delay, string message);

    void CancelNotification(int id);

    /// <summary>Takes away those that are seen.</summary>
    void ClearNotifications();
}

public interface ILocalNotificationScheduler
{
    /// <summary>Takes the place of what waits under the id.</summary>
    /// <param name="niceTimeOffset">So much later after a night, so that not all come at once.</param>
    void RescheduleNotification(string notificationId, string alertBody, DateTime fireDate, TimeSpan niceTimeOffset);

    void CancelScheduledNotification(string notificationId);
}

public static class NotificationUtil
{
    private const int Morning = 8, Night = 23;

    /// <summary>Nobody is woken: what would come at night comes in the morning.</summary>
    public static DateTime NiceTime(DateTime localTime, TimeSpan offset) => localTime.Hour switch
    {
        >= Night => localTime.Date.AddDays(1).AddHours(Morning) + offset,
        < Morning => localTime.Date.AddHours(Morning) + offset,
        _ => localTime,
    };

    /// <summary>The same in every run, since reminders outlive it.</summary>
    public static int GetNumber(string notificationId)
    {
        var hash = 2166136261;
        foreach (var part in Encoding.UTF8.GetBytes(notificationId)) hash = (hash ^ part) * 16777619;
        return (int)hash;
    }
}

/// <summary>Hands reminders to the system.</summary>
public sealed class LocalNotificationSystem(ILocalNotificationIntegrationAndroid system, ITimeSource time) : ILocalNotificationScheduler
{
    /// <summary>With the time that was asked for.</summary>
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

    /// <summary>Nobody is to read the name of a value in place of the value.</summary>
    private static bool IsValidNotification(string alertBody) => !alertBody.Contains("{[", StringComparison.Ordinal);

    private static DateTime ToNiceTime(DateTime utc, TimeSpan offset) => NotificationUtil.NiceTime(DateTime.SpecifyKind(utc, DateTimeKind.Utc).ToLocalTime(), offset).ToUniversalTime();
}

/// <summary>By id, when a reminder is due: milliseconds since 1970.</summary>
public sealed class ScheduledLocalNotificationsData
{
    public Dictionary<string, long> notifications = [];
}

/// <summary>Remembers what was scheduled, and so knows afterwards which reminders the player has seen. Those that come due while the game runs are seen by nobody.</summary>
public sealed class LocalNotificationTrackingManager
{
    private const string Filename = "notifications.json";
    private const float CleanUpFrequency = 5;

    private readonly string _file;
    private readonly ITimeSource _time;
    private readonly LocalNotificationTracker _tracker;
    private readonly ScheduledLocalNotificationsData _data;
    private readonly IntervalScheduler _cleanUp = new(CleanUpFrequency);

    /// <param name="folder">Relative to the data folder.</param>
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

    /// <summary>At the start, and whenever the player comes back.</summary>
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

    /// <summary>The next change writes it again if it fails.</summary>
    private void Save() => NetworkFile.Write(_file, ServerJson.ToText(_data));
}

/// <summary>Reminds players who are away of what is ready for them. There is one only where the system can do so.</summary>
public sealed class LocalNotificationManager
{
    private readonly Settings _settings;
    private readonly ITimeSource _time;
    private readonly LocalNotificationSystem _system;
    private readonly LocalNotificationTrackingManager _tracking;
    private readonly LocalNotificationTriggers _triggers;
    private bool _wasWanted;

    /// <param name="folder">Relative to the data folder.</param>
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

    /// <summary>Once a frame.</summary>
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

    /// <summary>What waits is written anew.</summary>
    public void OnLanguageChanged(string _, string _1) => _triggers.OnStart();

    /// <param name="ignoreChecks">Also when the player has decided already, or when there is nothing to remind of.</param>
    public void TryRegisterForNotifications(bool ignoreChecks)
    {
        if (!ignoreChecks && (_settings.IsRegisteredForNotifications() || !_triggers.IsAvailable())) return;
        _settings.SetRegisteredForNotifications(true);
        _system.RegisterForNotifications();
        _triggers.OnStart();
    }

    /// <summary>For developers.</summary>
    public void TestLocalNotifications()
    {
        foreach (var seconds in (int[])[10, 20]) _system.RescheduleNotification($"test_{seconds}", $"Test {seconds}", _time.CurrentClientTimeUtc().AddSeconds(seconds), default);
    }
}
