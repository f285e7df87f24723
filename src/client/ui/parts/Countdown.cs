using Engine;
using KalnCore;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows the remaining time, updated each second. The owner defines the text.</summary>
public sealed class Countdown : Behaviour
{
    /// <param name="second">The next smaller unit; null in the last minute.</param>
    public delegate void Write(Localize label, string first, string? second);

    private readonly IntervalScheduler _everySecond = new(1);
    private Localize _label = null!;
    private ITimeSource _time = null!;
    private DateTime? _until;
    private Write _write = null!;
    private Action? _onOver;
    private (string First, string? Second) _shown;
    private SceneObject? _place;

    public static Countdown On(TextLabel label)
    {
        var it = label.SceneObject.Add<Countdown>();
        it._label = label.GetOrAddComponent<Localize>();
        return it;
    }

    /// <summary>A countdown in the middle of a popup, with the same icon as on pages.</summary>
    public static Countdown InMiddle(EngineObject parent)
    {
        var row = Row(parent);
        row.ChildAlignment = Align.MiddleCenter;
        var it = On(CooldownClock.Pill(row));
        it._place = row.SceneObject;
        return it;
    }

    /// <param name="until">The end by the server's clock; null to hide the countdown.</param>
    /// <param name="onOver">Called once at the end, but never during this call: the callback may fill the page again and show the same time.</param>
    public void Show(DateTime? until, ITimeSource time, Write write, Action? onOver = null)
    {
        (_until, _time, _write, _onOver, _shown) = (until, time, write, onOver, default);
        (_place ?? SceneObject).SetActive(until != null);
        _everySecond.Restart();
        Tell();
    }

    public void Hide() => Show(null, _time, _write);

    protected override void OnFrame()
    {
        if (_until == null || !_everySecond.IsScheduled() || Tell() > TimeSpan.Zero) return;
        _until = null;
        var onOver = _onOver;
        _onOver = null;
        onOver?.Invoke();
    }

    /// <returns>Writes the remaining time and returns it.</returns>
    private TimeSpan Tell()
    {
        if (_until is not { } until) return default;
        var left = until - _time.GetServerTimeUtcAsDateTime();
        (string First, string? Second) now = ("", null);
        TimeStringUtil.GetPrimaryTimeLeft(left > TimeSpan.Zero ? left : TimeSpan.Zero, (first, second) =>
        {
            now = (first, second);
            return "";
        });
        if (now != _shown)
        {
            _shown = now;
            _write(_label, now.First, now.Second);
        }
        return left;
    }
}
