#nullable disable annotations
using Engine;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>How much time is left.</summary>
public sealed partial class CooldownClock : Behaviour
{
    internal TextLabel timeLeftText;

    public TextLabel TimeLeftText => timeLeftText;

    /// <param name="format">Puts the time into other words.</param>
    public void UpdateTime(TimeSpan timeLeft, Func<string, string> format = null)
    {
        if (format != null) timeLeftText.Say(() => format(TimeStringUtil.GetPrimaryTimeLeft(timeLeft)));
        else timeLeftText.Text = TimeStringUtil.GetPrimaryTimeLeft(timeLeft);
    }

    /// <summary>The ground of a time that is as wide as its words.</summary>
    public static HorizontalLayout Pill(EngineObject parent)
    {
        var pill = Row(parent, 10, "pill");
        pill.Padding = new(14, 18, 6, 6);
        Sign("clock", "gold", pill, 34);
        return pill;
    }

    public static CooldownClock Create(EngineObject parent, Align corner, float x, float y, float width)
    {
        var place = Panel("well", parent, corner, x, y, width, 48);
        Sign("clock", "gold", place, Align.MiddleLeft, 10, 0, 32);
        var it = place.SceneObject.Add<CooldownClock>();
        it.timeLeftText = Text("", "body", place, Align.MiddleLeft, 50, 0, width - 60, 40);
        return it;
    }
}

/// <summary>Counts a time down, second by second.</summary>
public sealed partial class SimpleCooldownClockTimer : Behaviour
{
    public Action<TimeSpan> TimerUpdatedCallback;

    /// <summary>Puts the time into other words.</summary>
    public Func<string, string> Format;

    internal CooldownClock CooldownClock;
    private Func<TimeSpan> _getTimeLeft;
    private int _shownSecond = int.MinValue;
    private bool _timerReachedZero;

    public event Action TimerReachedZero;

    /// <param name="timeLeft">From now on.</param>
    public void Show(TimeSpan timeLeft)
    {
        var start = Clock.RealNow;
        TimerReachedZero = null;
        Show(() => timeLeft - TimeSpan.FromSeconds(Clock.RealNow - start));
    }

    public void Show(Func<TimeSpan> getTimeLeft)
    {
        (_getTimeLeft, _timerReachedZero, _shownSecond, Enabled) = (getTimeLeft, false, int.MinValue, true);
        OnFrame();
    }

    public void Stop() => Enabled = false;
    public void RemoveAllTimerReachedZeroEventListeners() => TimerReachedZero = null;

    protected override void OnFrame()
    {
        if (_getTimeLeft == null) return;
        var left = _getTimeLeft();
        if (left < TimeSpan.Zero) left = TimeSpan.Zero;
        var second = (int)Math.Ceiling(left.TotalSeconds);
        if (second == _shownSecond) return;
        _shownSecond = second;
        CooldownClock.UpdateTime(TimeSpan.FromSeconds(second), Format);
        TimerUpdatedCallback?.Invoke(left);
        if (second > 0 || _timerReachedZero) return;
        _timerReachedZero = true;
        TimerReachedZero?.Invoke();
    }

    public static SimpleCooldownClockTimer Create(EngineObject parent, Align corner, float x, float y, float width)
    {
        var clock = CooldownClock.Create(parent, corner, x, y, width);
        var it = clock.SceneObject.Add<SimpleCooldownClockTimer>();
        it.CooldownClock = clock;
        return it;
    }

    /// <summary>In the middle of a popup.</summary>
    public static SimpleCooldownClockTimer InMiddle(EngineObject parent)
    {
        var row = Row(parent);
        row.ChildAlignment = Align.MiddleCenter;
        var pill = CooldownClock.Pill(row);
        var it = pill.SceneObject.Add<SimpleCooldownClockTimer>();
        it.CooldownClock = pill.SceneObject.Add<CooldownClock>();
        it.CooldownClock.timeLeftText = Text("", "body", pill);
        return it;
    }
}
