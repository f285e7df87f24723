using Engine;

namespace KalnClient;

/// <summary>For what need not be done in every frame: it is due at once, then once an interval. What was hidden meanwhile is due when it comes back.</summary>
/// <param name="interval">In seconds.</param>
public sealed class IntervalScheduler(float interval)
{
    private double _next, _pausedAt;

    /// <summary>Nothing is due, and the interval goes on afterwards where it stood.</summary>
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

    /// <summary>Another one begins with being due.</summary>
    public void SetInterval(float seconds)
    {
        if (interval == seconds) return;
        interval = seconds;
        Expire();
    }

    /// <summary>Whoever asks does it now.</summary>
    public bool IsScheduled()
    {
        var late = Clock.RealNow - _next;
        if (IsPaused || late < 0) return false;
        // A clock that shows seconds would skip one now and then if each interval began with the frame that ended the last.
        _next = late < interval ? _next + interval : Clock.RealNow + interval;
        return true;
    }

    /// <summary>It has just been done.</summary>
    public void Restart() => (_next, _pausedAt) = (Clock.RealNow + interval, Clock.RealNow);

    /// <summary>It cannot wait.</summary>
    public void Expire() => _next = 0;
}
