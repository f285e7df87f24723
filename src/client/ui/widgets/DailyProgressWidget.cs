using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The days of an event in a row; those that have come are filled.</summary>
public sealed class DailyProgressWidget : Behaviour
{
    private const float BarHeight = 22;

    private ITimeSource _timeSource = null!;
    private SegmentedProgressBar _progressBar = null!;
    private Localize _header = null!;
    private int _days;

    public static DailyProgressWidget Create(EngineObject parent, ITimeSource timeSource)
    {
        var place = Stack(parent, 6);
        var it = place.SceneObject.Add<DailyProgressWidget>();
        it._timeSource = timeSource;
        it._header = Text("", "caption", place).Rim().In("text").SceneObject.Add<Localize>();
        it._progressBar = SegmentedProgressBar.Create(place, Align.MiddleCenter, 0, 0, 120, BarHeight, "bar.fill.gold").Flow();
        place.NameAtRest("UI/Sign_EventDays");
        return it;
    }

    /// <summary>Not there without an event.</summary>
    public void Show(LiveEventProgressionData? liveEvent)
    {
        if (liveEvent == null) Hide();
        else Show(() => liveEvent.GetTimePassed(_timeSource), Math.Max(0, (int)liveEvent.GetTotalTime(_timeSource).TotalDays - 1));
    }

    /// <param name="maxDayIndex">Of the last day, counted from 0.</param>
    /// <param name="term">Says what the days are of, where the page does not.</param>
    public void Show(Func<TimeSpan> getTimePassed, int maxDayIndex, string? term = null)
    {
        SceneObject.SetActive(true);
        var passed = (int)getTimePassed().TotalDays;
        if (term == null) KalnLocalization.LegendaryEvent.DaysPassed(_header, passed + 1);
        else _header.Show(term, ("DAY", Math.Min(passed, maxDayIndex) + 1), ("DAYS", maxDayIndex + 1));
        if (_days != maxDayIndex + 1) _progressBar.Init([.. Enumerable.Repeat(1, _days = maxDayIndex + 1)], hideLastDivider: true);
        _progressBar.SetProgress(Math.Min(passed, maxDayIndex) + 1, _days);
    }

    public void Hide() => SceneObject.SetActive(false);
}
