/*
 * Drives TimeScheduler with a clock that moves only when a test sets it. Callbacks append words to
 * _calls, so the list shows both which ones ran and in what order. UpdateAt sets the clock and
 * then updates, and callbacks run inside that update.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class TimeSchedulerTests
{
    private sealed class Clock : ITimeSource
    {
        public long Now;

        public Timestamp<Milliseconds, Server> GetServerTime() => new(Now);
        public DateTime GetServerTimeUtcAsDateTime() => GetServerTime().ToDateTime();
        public DateTime CurrentClientTimeUtc() => GetServerTimeUtcAsDateTime();
        public DateTime GetCurrentTimeUtcAsDateTime<TEnv>() where TEnv : IEnvironment => GetServerTimeUtcAsDateTime();
    }

    private readonly Clock _clock = new();
    private readonly TimeScheduler _scheduler;
    private readonly List<string> _calls = [];

    public TimeSchedulerTests() => _scheduler = new(_clock);

    private void UpdateAt(long time)
    {
        _clock.Now = time;
        _scheduler.Update();
    }

    [Fact]
    public void CallbacksRunWhenTheirTimeHasComeAndOnce()
    {
        // Scheduled in reverse, so the expected order can only come from the times. 99 is one
        // millisecond too early, and the second update at 500 shows that nothing runs twice.
        _scheduler.ScheduleCallback(new(200), () => _calls.Add("late"));
        _scheduler.ScheduleCallback(new(100), () => _calls.Add("early"));
        UpdateAt(99);
        Assert.Empty(_calls);
        UpdateAt(500);
        UpdateAt(500);
        Assert.Equal(["early", "late"], _calls);
    }

    [Fact]
    public void RelativeTimesCountFromTheLastUpdate()
    {
        UpdateAt(1000);
        // The clock moves on without an update, so the 5000 are added to 1000 and fall due at
        // 6000; counted from the clock they would be due at 14000.
        _clock.Now = 9000;
        _scheduler.ScheduleCallbackRelative(new(5000), () => _calls.Add("due"));
        UpdateAt(6000);
        Assert.Single(_calls);
    }

    [Fact]
    public void WhatACallbackSchedulesWaitsForTheNextUpdate()
    {
        CallbackId removed = default;
        _scheduler.ScheduleCallback(new(1), () =>
        {
            // Time 0 is already past, yet running it in the same update would let a callback that
            // reschedules itself loop without end.
            _scheduler.ScheduleCallback(new(0), () => _calls.Add("next"));
            removed = _scheduler.ScheduleCallback(new(0), () => _calls.Add("removed"));
            _scheduler.RemoveCallback(removed);
        });
        UpdateAt(1);
        Assert.Empty(_calls);
        UpdateAt(1);
        Assert.Equal(["next"], _calls);
    }

    [Fact]
    public void AFailingCallbackStopsNeitherTheOthersNorWhatItScheduled()
    {
        // The exception must not leave Update, or UpdateAt would throw here and "other" would be
        // lost.
        _scheduler.ScheduleCallback(new(1), () =>
        {
            _scheduler.ScheduleCallback(new(1), () => _calls.Add("scheduled before the failure"));
            throw new InvalidOperationException();
        });
        _scheduler.ScheduleCallback(new(2), () => _calls.Add("other"));
        UpdateAt(5);
        UpdateAt(5);
        Assert.Equal(["other", "scheduled before the failure"], _calls);
    }

    [Fact]
    public void UniqueCallbacksAreQueuedOncePerTimeAndCanBeRemoved()
    {
        void Call() => _calls.Add("unique");
        // Both calls have the same time and an equal delegate, so one entry is queued although the
        // two ids differ.
        CallbackId first = _scheduler.ScheduleCallbackUnique(new(10), Call), second = _scheduler.ScheduleCallbackUnique(new(10), Call);
        // CallbackId.None in the list shows that removal tolerates an id that stands for no
        // callback.
        List<CallbackId> later = [_scheduler.ScheduleCallbackUnique(new(20), Call), CallbackId.None];
        Assert.NotEqual(first, second);
        UpdateAt(15);
        Assert.Single(_calls);
        _scheduler.RemoveCallbacks(later, clearCallbackList: true);
        UpdateAt(30);
        Assert.Single(_calls);
        Assert.Empty(later);
    }
}
