namespace Engine;

/// <summary>A clock that stands still between frames. Timers run on the thread that moves it.</summary>
sealed class SteppedTime : TimeProvider
{
    // The same day in every run, so that runs can be repeated.
    static readonly DateTimeOffset Start = new(2026, 1, 5, 12, 0, 0, TimeSpan.Zero);

    readonly List<Timer> timers = [];
    readonly Lock gate = new();
    long ticks;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;
    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;
    public override long GetTimestamp() => Interlocked.Read(ref ticks);
    public override DateTimeOffset GetUtcNow() => Start.AddTicks(GetTimestamp());

    public void Move(double seconds)
    {
        long now = Interlocked.Add(ref ticks, (long)Math.Round(seconds * TimeSpan.TicksPerSecond));
        while (NextDue(now) is { } timer)
            timer.Ring();
    }

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var timer = new Timer(this, callback, state);
        timer.Change(dueTime, period);
        return timer;
    }

    Timer? NextDue(long now)
    {
        lock (gate)
        {
            Timer? next = null;
            foreach (var t in timers)
                if (t.Due <= now && (next is null || t.Due < next.Due))
                    next = t;
            next?.Passed();
            return next;
        }
    }

    sealed class Timer(SteppedTime clock, TimerCallback callback, object? state) : ITimer
    {
        TimeSpan period;

        public long Due { get; private set; }

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            lock (clock.gate)
            {
                clock.timers.Remove(this);
                this.period = period;
                Due = clock.GetTimestamp() + dueTime.Ticks;
                if (dueTime != Timeout.InfiniteTimeSpan)
                    clock.timers.Add(this);
            }
            return true;
        }

        public void Passed()
        {
            if (period > TimeSpan.Zero)
                Due += period.Ticks;
            else
                clock.timers.Remove(this);
        }

        public void Ring() => callback(state);

        public void Dispose()
        {
            lock (clock.gate)
                clock.timers.Remove(this);
        }

        public ValueTask DisposeAsync()
        {
            Dispose();
            return ValueTask.CompletedTask;
        }
    }
}
