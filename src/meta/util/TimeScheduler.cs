using System.Globalization;
using KalnCore;

namespace KalnMeta;

/// <summary>Identifies a scheduled callback. Ids start at 1 and are never used again while the program runs.</summary>
public readonly record struct CallbackId
{
    public static readonly CallbackId None;

    private static long _nextValue;
    private readonly long _value;

    private CallbackId(long value) => _value = value;

    public static CallbackId Generate() => new(++_nextValue);
    public override string ToString() => _value.ToString(CultureInfo.InvariantCulture);
}

/// <summary>Runs callbacks when the server's clock reaches their time. Callbacks are not saved, so none is left after a restart.</summary>
public interface ITimeScheduler
{
    void ScheduleCallback(Timestamp<Milliseconds, Server> timestamp, Action callback, ICollection<CallbackId>? callbackIdCollection = null);

    /// <summary>Schedules nothing when the same callback is already scheduled for the same time.</summary>
    CallbackId ScheduleCallbackUnique(Timestamp<Milliseconds, Server> timestamp, Action callback);

    /// <summary>The relative time counts from the last Update.</summary>
    void ScheduleCallbackRelative(Time<Milliseconds> relativeTime, Action callback, ICollection<CallbackId>? callbackIdCollection = null);
    void RemoveCallback(CallbackId id);
    void RemoveCallbacks(ICollection<CallbackId> callbackIds, bool clearCallbackList);

    /// <summary>Runs all callbacks whose time has come. Called once a frame.</summary>
    void Update();
}

public sealed class TimeScheduler(ITimeSource timeSource) : ITimeScheduler
{
    private sealed record ScheduleItem(Timestamp<Milliseconds, Server> Time, Action Callback, bool ShouldBeUnique, CallbackId CallbackId);

    private readonly PriorityQueue<ScheduleItem> _scheduledItems = new(lowerValueMeansHigherPriority: true);

    // Callbacks that are scheduled during Update wait here, so that they never run in the same Update.
    private readonly List<ScheduleItem> _waitingLine = [];
    private Timestamp<Milliseconds, Server> _currentServerTime = timeSource.GetServerTime();
    private bool _isExecutingCallback;

    public CallbackId ScheduleCallback(Timestamp<Milliseconds, Server> timestamp, Action callback) => Schedule(timestamp, callback, false);

    public void ScheduleCallback(Timestamp<Milliseconds, Server> timestamp, Action callback, ICollection<CallbackId>? callbackIdCollection)
    {
        CallbackId id = ScheduleCallback(timestamp, callback);
        callbackIdCollection?.Add(id);
    }

    public CallbackId ScheduleCallbackUnique(Timestamp<Milliseconds, Server> timestamp, Action callback) => Schedule(timestamp, callback, true);

    public CallbackId ScheduleCallbackRelative(Time<Milliseconds> relativeTime, Action callback) => ScheduleCallback(_currentServerTime + relativeTime, callback);

    public void ScheduleCallbackRelative(Time<Milliseconds> relativeTime, Action callback, ICollection<CallbackId>? callbackIdCollection) =>
        ScheduleCallback(_currentServerTime + relativeTime, callback, callbackIdCollection);

    public void RemoveCallback(CallbackId id)
    {
        if (_waitingLine.RemoveAll(item => item.CallbackId == id) > 0) return;
        if (_scheduledItems.GetAllElements()?.Find(item => item.CallbackId == id) is { } scheduled) _scheduledItems.Remove(scheduled);
    }

    public void RemoveCallbacks(ICollection<CallbackId> callbackIds, bool clearCallbackList)
    {
        foreach (CallbackId id in callbackIds) RemoveCallback(id);
        if (clearCallbackList) callbackIds.Clear();
    }

    public void Update()
    {
        _currentServerTime = timeSource.GetServerTime();
        _isExecutingCallback = true;
        while (_scheduledItems.Count > 0 && _scheduledItems.Peek().Time <= _currentServerTime)
        {
            try
            {
                _scheduledItems.Dequeue().Callback();
            }
            catch (Exception exception)
            {
                // A callback that fails must not stop the others.
                QMLogger.LogError($"A scheduled callback failed: {exception}");
            }
        }
        _isExecutingCallback = false;
        foreach (ScheduleItem item in _waitingLine) Enqueue(item);
        _waitingLine.Clear();
    }

    private CallbackId Schedule(Timestamp<Milliseconds, Server> timestamp, Action callback, bool checkDuplicates)
    {
        ScheduleItem item = new(timestamp, callback, checkDuplicates, CallbackId.Generate());
        if (_isExecutingCallback) _waitingLine.Add(item);
        else Enqueue(item);
        return item.CallbackId;
    }

    private void Enqueue(ScheduleItem item)
    {
        long time = item.Time.TotalMilliseconds();
        if (item.ShouldBeUnique && _scheduledItems.GetElementsWithPriority(time)?.Exists(other => other.Callback == item.Callback) == true) return;
        _scheduledItems.Enqueue(item, time);
    }
}

/// <summary>Takes all times from TimeManager, the application's clock.</summary>
public sealed class TimeSource : ITimeSource
{
    public Timestamp<Milliseconds, Server> GetServerTime() => GetServerTimeUtcAsDateTime().ToMillisecondTimestamp<Server>();
    public DateTime GetServerTimeUtcAsDateTime() => TimeManager.ServerTimeUtc();
    public DateTime CurrentClientTimeUtc() => TimeManager.CurrentClientTimeUtc();
    public DateTime GetCurrentTimeUtcAsDateTime<TEnv>() where TEnv : IEnvironment =>
        typeof(TEnv) == typeof(Client) ? CurrentClientTimeUtc() : GetServerTimeUtcAsDateTime();
}
