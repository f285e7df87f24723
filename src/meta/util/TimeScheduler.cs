using System.Globalization;
using KalnCore;

namespace KalnMeta;

/// <summary>One scheduled callback. Ids start at 1 and are never used again while the program runs.</summary>
public readonly record struct CallbackId
{
    public static readonly CallbackId None;

    private static long _nextValue;
    private readonly long _value;

    private CallbackId(long value) => _value = value;

    public static CallbackId Generate() => new(++_nextValue);
    public override string ToString() => _value.ToString(CultureInfo.InvariantCulture);
}

/// <summary>Calls back when the server's clock reaches a time. Nothing scheduled outlives the program.</summary>
public interface ITimeScheduler
{
    void ScheduleCallback(Timestamp<Milliseconds, Server> timestamp, Action callback, ICollection<CallbackId>? callbackIdCollection = null);

    /// <summary>Does nothing when the same callback is due at the same time already.</summary>
    CallbackId ScheduleCallbackUnique(Timestamp<Milliseconds, Server> timestamp, Action callback);

    /// <summary>Counts from the last update.</summary>
    void ScheduleCallbackRelative(Time<Milliseconds> relativeTime, Action callback, ICollection<CallbackId>? callbackIdCollection = null);
    void RemoveCallback(CallbackId id);
    void RemoveCallbacks(ICollection<CallbackId> callbackIds, bool clearCallbackList);

    /// <summary>Runs what is due, once a frame.</summary>
    void Update();
}

public sealed class TimeScheduler(ITimeSource timeSource) : ITimeScheduler
{
    private sealed record ScheduleItem(Timestamp<Milliseconds, Server> Time, Action Callback, bool ShouldBeUnique, CallbackId CallbackId);

    private readonly PriorityQueue<ScheduleItem> _scheduledItems = new(lowerValueMeansHigherPriority: true);

    // What callbacks schedule waits here, so that it never runs in the same update.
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
                // The others are due all the same.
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

/// <summary>Reads the application's clock.</summary>
public sealed class TimeSource : ITimeSource
{
    public Timestamp<Milliseconds, Server> GetServerTime() => GetServerTimeUtcAsDateTime().ToMillisecondTimestamp<Server>();
    public DateTime GetServerTimeUtcAsDateTime() => TimeManager.ServerTimeUtc();
    public DateTime CurrentClientTimeUtc() => TimeManager.CurrentClientTimeUtc();
    public DateTime GetCurrentTimeUtcAsDateTime<TEnv>() where TEnv : IEnvironment =>
        typeof(TEnv) == typeof(Client) ? CurrentClientTimeUtc() : GetServerTimeUtcAsDateTime();
}
