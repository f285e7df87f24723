/*
 * Counts time in ticks that only Move advances, and rings due timers on the caller's thread. Move
 * adds the ticks first, then takes one timer at a time from NextDue, earliest first, until none is
 * due. The gate guards the timer list and due times, but callbacks run outside it.
 */
namespace Engine;

/// <summary>A clock that stands still between frames. Its timers run on the thread that moves it.</summary>
internal sealed class SteppedTime : TimeProvider
{
    // Each run starts on the same day, so that runs can be repeated exactly.
    private static readonly DateTimeOffset _start = new(2026, 1, 5, 12, 0, 0, TimeSpan.Zero);

    private readonly List<Timer> _timers = [];
    private readonly Lock _gate = new();
    private long _ticks;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;
    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;
    public override long GetTimestamp() => Interlocked.Read(ref _ticks);
    public override DateTimeOffset GetUtcNow() => _start.AddTicks(GetTimestamp());

    public void Move(double seconds)
    {
        long now = Interlocked.Add(ref _ticks, (long)Math.Round(seconds * TimeSpan.TicksPerSecond));
        // Callbacks already see the time at the end of the move. A timer due at 10 ms with a
        // period of 10 ms rings three times in a move from 0 to 30 ms.
        while (NextDue(now) is { } timer)
            timer.Ring();
    }

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var timer = new Timer(this, callback, state);
        timer.Change(dueTime, period);
        return timer;
    }

    private Timer? NextDue(long now)
    {
        lock (_gate)
        {
            Timer? next = null;
            foreach (var t in _timers)
                if (t.Due <= now && (next is null || t.Due < next.Due))
                    next = t;
            // Rescheduled before it rings, so a Change or Dispose made by the callback has the
            // last word.
            next?.Passed();
            return next;
        }
    }

    private sealed class Timer(SteppedTime clock, TimerCallback callback, object? state) : ITimer
    {
        private TimeSpan _period;

        public long Due { get; private set; }

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            lock (clock._gate)
            {
                // Removing first keeps a timer from being listed twice. With a due time of zero it
                // rings in the next Move, or in the current one if a callback set it.
                clock._timers.Remove(this);
                _period = period;
                Due = clock.GetTimestamp() + dueTime.Ticks;
                if (dueTime != Timeout.InfiniteTimeSpan)
                    clock._timers.Add(this);
            }
            return true;
        }

        public void Passed()
        {
            // A period that is zero or infinite, which is -1 ms, makes the timer ring once.
            if (_period > TimeSpan.Zero)
                Due += _period.Ticks;
            else
                clock._timers.Remove(this);
        }

        public void Ring() => callback(state);

        public void Dispose()
        {
            lock (clock._gate)
                clock._timers.Remove(this);
        }

        public ValueTask DisposeAsync()
        {
            Dispose();
            return ValueTask.CompletedTask;
        }
    }
}
