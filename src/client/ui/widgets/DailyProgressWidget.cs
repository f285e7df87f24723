using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows the days of an event as a row, in which the past days and the current one are filled.</summary>
public sealed class DailyProgressWidget : Behaviour
{
    private const float BarHeight = 22;

    private ITimeSource _timeSource = null!;
    private SegmentedProgressBar _progressBar = null!;
    private Localize _header = null!;
    private Image _today = null!, _grace = null!;
    private readonly IntervalScheduler _everySecond = new(1);
    private (Func<TimeSpan> GetTimePassed, int MaxDayIndex, string? Term)? _shown;
    private int _days, _passed;

    /// <param name="hasGraceDay">Whether the last day only hands out rewards that were won before.</param>
    public static DailyProgressWidget Create(EngineObject parent, ITimeSource timeSource, bool hasGraceDay = false)
    {
        var place = Stack(parent, 6);
        var it = place.SceneObject.Add<DailyProgressWidget>();
        it._timeSource = timeSource;
        it._header = Text("", "caption", place).Rim().In("text").SceneObject.Add<Localize>();
        it._progressBar = SegmentedProgressBar.Create(place, Align.MiddleCenter, 0, 0, 120, BarHeight, "bar.fill.gold").Flow();
        (it._today, it._grace) = (Mark("text/40"), Mark("muted/55"));
        it._grace.SceneObject.SetActive(hasGraceDay);
        place.NameAtRest("UI/Sign_EventDays", hasGraceDay ? "UI/Sign_EventDays_Grace" : "");
        return it;

        Image Mark(string color)
        {
            var mark = Shape.New<Image>("Day", "", it._progressBar).Stretch();
            (mark.Sprite, mark.Color, mark.KeepAspect, mark.RaycastTarget) = (Sprite.White, Theme.Color(color), false, false);
            return mark;
        }
    }

    /// <summary>Shows the days of an event; null hides the widget.</summary>
    /// <param name="maxDayIndex">The last day, counted from 0; null uses that of the event.</param>
    public void Show(LiveEventProgressionData? liveEvent, int? maxDayIndex = null)
    {
        if (liveEvent == null) Hide();
        else Show(() => liveEvent.GetTimePassed(_timeSource), maxDayIndex ?? Math.Max(0, liveEvent.GetTotalDays() - 1));
    }

    /// <param name="maxDayIndex">The last day, counted from 0.</param>
    /// <param name="term">The term that tells what the days belong to; null where the page tells it.</param>
    public void Show(Func<TimeSpan> getTimePassed, int maxDayIndex, string? term = null)
    {
        SceneObject.SetActive(true);
        _shown = (getTimePassed, maxDayIndex, term);
        Fill(getTimePassed, maxDayIndex, term);
    }

    private void Fill(Func<TimeSpan> getTimePassed, int maxDayIndex, string? term)
    {
        var passed = _passed = (int)getTimePassed().TotalDays;
        if (term == null) KalnLocalization.LegendaryEvent.DaysPassed(_header, passed + 1);
        else _header.Show(term, ("DAY", Math.Min(passed, maxDayIndex) + 1), ("DAYS", maxDayIndex + 1));
        if (_days != maxDayIndex + 1) _progressBar.Init([.. Enumerable.Repeat(1, _days = maxDayIndex + 1)], hideLastDivider: true);
        _progressBar.SetProgress(Math.Min(passed, maxDayIndex) + 1, _days);
        Lay(_today, Math.Min(passed, maxDayIndex));
        Lay(_grace, maxDayIndex);
    }

    private void Lay(Image mark, int day) =>
        (mark.RectTransform.AnchorMin, mark.RectTransform.AnchorMax, mark.RectTransform.SizeDelta) = (new((float)day / _days, 0), new((day + 1f) / _days, 1), new(0, -6));

    public void Hide() => SceneObject.SetActive(false);

    /// <summary>Fills the row anew when another day begins.</summary>
    protected override void OnFrame()
    {
        if (_everySecond.IsScheduled() && _shown is var (getTimePassed, last, term) && (int)getTimePassed().TotalDays != _passed) Fill(getTimePassed, last, term);
    }
}
