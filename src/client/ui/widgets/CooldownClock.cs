using Engine;
using Engine.Views;
using KalnCore;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows how much time is left.</summary>
public sealed partial class CooldownClock : Behaviour
{
    internal TextLabel timeLeftText = null!;
    internal TextLabel? secondaryTimeLeftText;

    /// <summary>A fill that shows which share of the time is left.</summary>
    internal Image? coolDownProgressImage;

    public TextLabel TimeLeftText => timeLeftText;

    /// <param name="format">Puts the written time into a sentence.</param>
    public void UpdateTime(TimeSpan timeLeft, Func<string, string>? format = null)
    {
        coolDownProgressImage?.SceneObject.SetActive(false);
        if (format != null) timeLeftText.Say(() => format(TimeStringUtil.GetPrimaryTimeLeft(timeLeft)));
        else timeLeftText.Say(KalnLocalization.Ui.Time_OneValue, TimeStringUtil.GetPrimaryTimeLeft(timeLeft));
    }

    /// <param name="duration">The whole time, of which the clock shows the share that is left.</param>
    public void UpdateTime(TimeSpan timeLeft, TimeSpan duration)
    {
        if (coolDownProgressImage != null)
        {
            coolDownProgressImage.SceneObject.SetActive(true);
            coolDownProgressImage.RectTransform.AnchorMax = new(duration > TimeSpan.Zero ? (float)Math.Clamp(timeLeft / duration, 0, 1) : 0, 1);
        }
        timeLeftText.Say(TimeStringUtil.GetPrimaryTimeLeft(timeLeft));
        if (secondaryTimeLeftText != null) secondaryTimeLeftText.Text = TimeStringUtil.GetSecondaryTimeLeft(timeLeft);
    }

    /// <summary>The label's term has to be set anew each time, since a written time may have replaced it.</summary>
    public Localize GetTimeLeftLocalize() => timeLeftText.Words();

    /// <summary>Shows a term in place of the time, until the time is updated.</summary>
    public void ShowTerm(string term) => GetTimeLeftLocalize().Term = term;

    /// <param name="term">The term whose translation replaces the parameter in the text of <see cref="ShowTerm"/>.</param>
    public void SetParameterForTerm(string param, string term) => GetTimeLeftLocalize().SetParameter(param, term, relocalize: true);

    /// <summary>Shows a text that needs no translation in place of the time.</summary>
    public void ShowAlternativeText(string text) => GetTimeLeftLocalize().SetRawText(text);

    /// <summary>Creates a label for a time, on a background as wide as the text. The text stays on one line.</summary>
    public static TextLabel Pill(EngineObject parent)
    {
        var pill = Row(parent, 10, "pill");
        pill.Padding = new(14, 18, 6, 6);
        Sign("clock", "gold", pill, 34);
        var time = Text("", "body", pill);
        time.Wrap = false;
        return time;
    }

    public static CooldownClock Create(EngineObject parent, Align corner, float x, float y, float width)
    {
        var place = Panel("well", parent, corner, x, y, width, 48);
        var rest = Shape.New<Image>("Rest", "bar.fill", place).Stretch(2, 2, 2, 40);
        rest.SceneObject.SetActive(false);
        Sign("clock", "gold", place, Align.MiddleLeft, 10, 0, 32);
        var it = place.SceneObject.Add<CooldownClock>();
        it.timeLeftText = Text("", "body", place, Align.MiddleLeft, 50, 0, width - 60, 40);
        it.coolDownProgressImage = rest;
        return it;
    }
}

/// <summary>A countdown that changes every second.</summary>
public sealed partial class SimpleCooldownClockTimer : Behaviour
{
    public Action<TimeSpan>? TimerUpdatedCallback;

    /// <summary>Puts the written time into a sentence.</summary>
    public Func<string, string>? Format;

    internal CooldownClock CooldownClock = null!;
    private Func<TimeSpan>? _getTimeLeft;
    private int _shownSecond = int.MinValue;
    private bool _timerReachedZero;

    /// <summary>The whole time; null if it is unknown.</summary>
    private TimeSpan? _duration;

    /// <summary>Raised a second after the time has run out.</summary>
    public event Action? TimerReachedZero;

    /// <param name="timeLeft">The time that is left from now on.</param>
    public void Show(TimeSpan timeLeft)
    {
        var start = (int)Clock.RealNow;
        TimerReachedZero = null;
        Show(() => timeLeft - TimeSpan.FromSeconds((int)Clock.RealNow - start), timeLeft);
    }

    public void Show(Func<TimeSpan> getTimeLeft) => Show(getTimeLeft, null);

    private void Show(Func<TimeSpan> getTimeLeft, TimeSpan? duration)
    {
        (_getTimeLeft, _timerReachedZero, _shownSecond, _duration, Enabled) = (getTimeLeft, false, int.MinValue, duration, true);
        OnFrame();
    }

    public void Stop() => Enabled = false;
    public void RemoveAllTimerReachedZeroEventListeners() => TimerReachedZero = null;

    protected override void OnFrame()
    {
        if (_getTimeLeft == null) return;
        var left = _getTimeLeft();
        var second = (int)Math.Ceiling(left.TotalSeconds);
        if (second == _shownSecond) return;
        _shownSecond = second;
        var rest = left < TimeSpan.Zero ? TimeSpan.Zero : left;
        if (Format == null && _duration is { } duration) CooldownClock.UpdateTime(rest, duration);
        else CooldownClock.UpdateTime(rest, Format);
        TimerUpdatedCallback?.Invoke(rest);
        // The event comes a second late, so that the time has run out on the server as well when its receivers ask there.
        if (left >= -TimeSpan.FromSeconds(1) || _timerReachedZero) return;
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

    /// <summary>Creates a countdown in the middle of a popup.</summary>
    public static SimpleCooldownClockTimer InMiddle(EngineObject parent)
    {
        var row = Row(parent);
        row.ChildAlignment = Align.MiddleCenter;
        return In(row);
    }

    /// <summary>Creates a countdown that is as wide as its text.</summary>
    public static SimpleCooldownClockTimer In(HorizontalLayout row)
    {
        var time = CooldownClock.Pill(row);
        var pill = time.Transform.Parent!.SceneObject;
        var it = pill.Add<SimpleCooldownClockTimer>();
        it.CooldownClock = pill.Add<CooldownClock>();
        it.CooldownClock.timeLeftText = time;
        return it;
    }
}

public static class SimpleCooldownClockTimerExtensions
{
    /// <summary>Counts down to a time on the server's clock.</summary>
    public static void Show(this SimpleCooldownClockTimer timer, Timestamp<Milliseconds, Server> end, ITimeSource timeSource) => timer.Show((end - timeSource.GetServerTime()).ToTimeSpan());
}
