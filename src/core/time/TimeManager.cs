namespace KalnCore;

/// <summary>The client's one clock: it knows how far the server's clock is off and carries the time travel of the debug tools.</summary>
public static class TimeManager
{
    private static long _offsetTicks;
    private static long _debugOffsetTicks;
    private static DateTime? _frozenInTimeAt;

    /// <summary>The clock of this machine.</summary>
    public static TimeProvider Device
    {
        get;
        set => Steady = new(field = value);
    } = TimeProvider.System;

    /// <summary>A clock that nobody can set, for everything that waits or has a time limit.</summary>
    public static SteadyClock Steady { get; private set; } = new(TimeProvider.System);

    private static DateTime Now => Device.GetUtcNow().UtcDateTime;

    /// <summary>Raised with the debug offset when the time-travel settings change.</summary>
    public static event Action<TimeSpan>? TimeTravelChanged;

    /// <summary>Called when a server answer brings the server's time.</summary>
    public static void SetServerTime(DateTime approximateServerTimeUtc, DateTime clientUtcNow) =>
        _offsetTicks = (approximateServerTimeUtc - clientUtcNow).Ticks;

    public static DateTime ServerTimeUtc() => _frozenInTimeAt ?? Shift(Now, _offsetTicks + _debugOffsetTicks);
    public static DateTime CurrentClientTimeUtc() => _frozenInTimeAt ?? Shift(Now, _debugOffsetTicks);
    public static DateTime CurrentClientTimeUtcNoTimeTravel() => Now;
    public static TimeSpan GetOffset() => _frozenInTimeAt == null ? new TimeSpan(_offsetTicks + _debugOffsetTicks) : TimeSpan.Zero;

    /// <summary>Converts a time on the client's clock to the server's clock, without regard to time travel.</summary>
    public static DateTime ConvertToServerTime(DateTime clientTime) => Shift(clientTime, _offsetTicks);
    public static DateTime ConvertToClientTime(DateTime serverTime) => Shift(serverTime, -_offsetTicks);

    public static bool IsTimeTraveling() => _debugOffsetTicks != 0 || _frozenInTimeAt != null;

    public static void SetTimeTravel(long debugOffsetTicks, DateTime? frozenInTimeAt)
    {
        TimeManager._debugOffsetTicks = debugOffsetTicks;
        TimeManager._frozenInTimeAt = frozenInTimeAt;
        TimeTravelChanged?.Invoke(new TimeSpan(debugOffsetTicks));
    }

    /// <summary>Shifts a time. The result stays within the representable dates.</summary>
    private static DateTime Shift(DateTime time, long ticks)
    {
        if (ticks > DateTime.MaxValue.Ticks - time.Ticks) return DateTime.SpecifyKind(DateTime.MaxValue, time.Kind);
        if (ticks < -time.Ticks) return DateTime.SpecifyKind(DateTime.MinValue, time.Kind);
        return time.AddTicks(ticks);
    }
}

/// <summary>A clock that starts with the device's time and then runs evenly, even when somebody sets the device's clock.</summary>
public sealed class SteadyClock(TimeProvider device)
{
    private readonly DateTime _start = device.GetUtcNow().UtcDateTime;
    private readonly long _begin = device.GetTimestamp();

    public DateTime UtcNow => _start + device.GetElapsedTime(_begin);
    public long Millis => UtcNow.ToMillisSince1970Long();
}

/// <summary>Counts the frame time that its owner passes to it.</summary>
public sealed class ManualStopwatch
{
    private float _elapsedSeconds;
    private bool _isRunning;

    public float ElapsedSeconds => _elapsedSeconds;

    /// <summary>Starts from 0; does nothing while the stopwatch is running.</summary>
    public void Start()
    {
        if (!_isRunning) Restart();
    }

    public void Restart() => (_isRunning, _elapsedSeconds) = (true, 0);
    public void Reset() => (_isRunning, _elapsedSeconds) = (false, 0);

    /// <param name="dt">Seconds since the last frame.</param>
    public void Update(float dt)
    {
        if (_isRunning) _elapsedSeconds += dt;
    }
}

public static class TaskUtils
{
    /// <summary>Completes with the result of <paramref name="innerTask"/>, but not before <paramref name="minDuration"/> has passed.</summary>
    /// <param name="delay">How to wait, for callers with a clock of their own.</param>
    public static async Task<T> MinDuration<T>(Time<Milliseconds> minDuration, Task<T> innerTask, Func<TimeSpan, Task>? delay = null)
    {
        var passed = minDuration.ToLong() > 0 ? (delay ?? Task.Delay)(minDuration) : Task.CompletedTask;
        var result = await innerTask;
        await passed;
        return result;
    }
}
