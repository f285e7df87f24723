using Engine;

namespace KalnClient;

/// <summary>Schedules work that is not necessary in every frame: it is due at once, and then once each interval. After a longer break it is due immediately.</summary>
/// <param name="interval">The interval in seconds.</param>
public sealed class IntervalScheduler(float interval)
{
    private double _next, _pausedAt;

    /// <summary>Whether the scheduler is paused. Nothing is due then, and the interval goes on afterwards.</summary>
    public bool IsPaused
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (value) _pausedAt = Clock.RealNow;
            else _next += Clock.RealNow - _pausedAt;
        }
    }

    /// <summary>Changes the interval. A different one makes the work due at once.</summary>
    public void SetInterval(float seconds)
    {
        if (interval == seconds) return;
        interval = seconds;
        Expire();
    }

    /// <summary>Whether the work is due. After returning true, the next interval begins.</summary>
    public bool IsScheduled()
    {
        var late = Clock.RealNow - _next;
        if (IsPaused || late < 0) return false;
        // The next interval begins where the last one should have ended: otherwise delays would add up, and a clock would skip a second now and then.
        _next = late < interval ? _next + interval : Clock.RealNow + interval;
        return true;
    }

    /// <summary>Begins a new interval without doing the work.</summary>
    public void Restart() => (_next, _pausedAt) = (Clock.RealNow + interval, Clock.RealNow);

    /// <summary>Makes the work due at once.</summary>
    public void Expire() => _next = 0;
}
