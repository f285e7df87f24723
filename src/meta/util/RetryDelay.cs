namespace KalnMeta;

/// <summary>The delay before a request is repeated. It grows with each failure in a row, so that a server in trouble is left alone.</summary>
public sealed class RetryDelay
{
    private static readonly TimeSpan _first = TimeSpan.FromSeconds(5), _longest = TimeSpan.FromMinutes(10);

    private int _failures;
    private DateTime _failedAt;

    /// <summary>Whether a new request may be sent. Also true when the clock was set back to before the last failure.</summary>
    public bool IsOver(DateTime now) => _failures == 0 || now < _failedAt || now - _failedAt >= Delay;

    public void OnAnswer(bool hasFailed, DateTime now) => (_failures, _failedAt) = (hasFailed ? _failures + 1 : 0, now);

    /// <summary>Zero when the last request succeeded.</summary>
    public TimeSpan Delay => _failures == 0 ? TimeSpan.Zero : _failures > 7 ? _longest : TimeSpan.FromTicks(Math.Min(_longest.Ticks, _first.Ticks << (_failures - 1)));
}
