/*
 * Checks the typed durations and timestamps, their JSON form, the adjustable clock and the helpers
 * for dates, clock texts, minimum task times and a hand-driven stopwatch. Most cases compare plain
 * values that need no setup. The exception is TimeManager, whose static settings outlive a test,
 * so the test that changes them puts them back in a finally block.
 */
namespace KalnCore.Tests;

/// <summary>The clock's settings belong to the whole process.</summary>
public class TimeTests
{
    /// <summary>
    /// Holds the three shapes the JSON tests need: a stamp, a stamp that may be null, and a
    /// duration.
    /// </summary>
    private sealed class Stamps
    {
        public Timestamp<Milliseconds, Server> At { get; set; }
        public Timestamp<Milliseconds, Server>? Until { get; set; }
        public Time<Seconds> Lasts { get; set; }
    }

    [Fact]
    public void TimesConvertBetweenUnits()
    {
        Assert.Equal(90_000, new Time<Seconds>(90).TotalMilliseconds());
        // Conversion to a coarser unit cuts toward zero, so 1500 ms gives 1 and -1500 ms gives -1,
        // not -2.
        Assert.Equal(1, new Time<Milliseconds>(1500).TotalSeconds());
        Assert.Equal(-1, new Time<Milliseconds>(-1500).TotalSeconds());
        Assert.Equal(TimeSpan.FromHours(3), new Time<Hours>(3));
        // The number of hours fits into a long, but the same time in ticks does not; it throws
        // instead of wrapping around.
        Assert.Throws<OverflowException>(() => new Time<Hours>(long.MaxValue / 2).ToTimeSpan());
        Assert.Equal("[Timestamp:[Milliseconds:1500]]", new Timestamp<Milliseconds, Server>(1500).ToString());
    }

    [Fact]
    public void StampsAreBareIntegersInJson()
    {
        var json = Json.SerializeObject(new Stamps { At = new(12), Lasts = new(3) });
        Assert.Equal("""{"At":12,"Until":null,"Lasts":3}""", json);
        var read = Json.DeserializeObject<Stamps>("""{"At":12,"Until":7,"Lasts":3}""", "")!;
        Assert.Equal((12, 7, 3), (read.At.ToLong(), read.Until!.Value.ToLong(), read.Lasts.ToLong()));
        Assert.Null(Json.DeserializeObject<Stamps>("""{"Until":null}""", "")!.Until);
    }

    /// <summary>
    /// A quoted number, a fraction and a boolean are refused, not converted.
    /// </summary>
    [Theory]
    [InlineData("\"12\"")]
    [InlineData("1.5")]
    [InlineData("true")]
    public void OtherTokensAreNoStamps(string token) =>
        Assert.Throws<InvalidCastException>(() => Json.DeserializeObject<Stamps>($"{{\"At\":{token}}}", ""));

    [Fact]
    public void TheClockFollowsTheServerAndTimeTravel()
    {
        try
        {
            var now = DateTime.UtcNow;
            // The server is put five hours ahead of the client. The ranges below are a tenth of an
            // hour wide on either side, because real time passes between the calls.
            TimeManager.SetServerTime(now.AddHours(5), now);
            Assert.InRange(TimeManager.ServerTimeUtc() - DateTime.UtcNow, TimeSpan.FromHours(4.9), TimeSpan.FromHours(5.1));
            Assert.InRange(TimeManager.CurrentClientTimeUtc() - DateTime.UtcNow, TimeSpan.FromHours(-0.1), TimeSpan.FromHours(0.1));
            Assert.Equal(now, TimeManager.ConvertToClientTime(TimeManager.ConvertToServerTime(now)));
            // The extremes come back unchanged; shifting them by five hours would leave the range
            // of DateTime.
            Assert.Equal(DateTime.MaxValue, TimeManager.ConvertToServerTime(DateTime.MaxValue));
            Assert.Equal(DateTime.MinValue, TimeManager.ConvertToClientTime(DateTime.MinValue));

            var heard = TimeSpan.Zero;
            TimeManager.TimeTravelChanged += span => heard = span;
            var frozen = new DateTime(2024, 5, 1, 0, 0, 0, DateTimeKind.Utc);
            // With a frozen moment both clocks return exactly that moment: neither the travelled
            // hour nor the server's five hours are added, and the offset reads zero.
            TimeManager.SetTimeTravel(TimeSpan.TicksPerHour, frozen);
            Assert.Equal(TimeSpan.FromHours(1), heard);
            Assert.Equal((frozen, frozen), (TimeManager.ServerTimeUtc(), TimeManager.CurrentClientTimeUtc()));
            Assert.Equal(TimeSpan.Zero, TimeManager.GetOffset());
            Assert.True(TimeManager.IsTimeTraveling());
        }
        finally
        {
            // Runs even when an assertion fails, so that no later test in the process sees a
            // shifted or frozen clock.
            TimeManager.SetTimeTravel(0, null);
            TimeManager.SetServerTime(default, default);
        }
    }

    [Fact]
    public void DatesConvert()
    {
        const long day = 86_400_000;
        Assert.Equal(DateTime.UnixEpoch, new Timestamp<Milliseconds, Server>(0).ToDateTime());
        // The last millisecond before midnight still belongs to the old day.
        Assert.Equal(new DateTime(1970, 1, 1), (day - 1).GetDay());
        Assert.Equal(new DateTime(1970, 1, 2), day.GetDay());
        // The half millisecond is cut off toward zero; rounding down would give -2.
        Assert.Equal(-1, DateTime.UnixEpoch.AddMilliseconds(-1.5).ToMillisSince1970Long());
    }

    [Fact]
    public void MillisecondTextsBecomeDates()
    {
        Assert.Null("".ToDateTimeUtcFromUnixMs());
        Assert.Equal(DateTime.UnixEpoch.AddSeconds(1), "1e3".ToDateTimeUtcFromUnixMs());
        // Spaces and thousands separators are accepted, and the half goes away from zero: -1234.5
        // becomes -1235.
        Assert.Equal(DateTime.UnixEpoch.AddMilliseconds(-1235), " -1,234.5 ".ToDateTimeUtcFromUnixMs());
        // "NaN" is a valid double but no moment, so it gets the same message as plain nonsense.
        foreach (var wrong in new[] { "abc", "NaN" })
            Assert.Equal($"Cannot parse \"{wrong}\" as a number for DateTime conversion", Assert.Throws<ArgumentException>(() => wrong.ToDateTimeUtcFromUnixMs()).Message);
    }

    /// <summary>
    /// Only one-digit numbers from 0 up get the zero. 60, 61 and -1 lie outside a clock's range and
    /// must still give a text.
    /// </summary>
    [Theory]
    [InlineData(5, false, "5")]
    [InlineData(5, true, "05")]
    [InlineData(60, false, "60")]
    [InlineData(61, true, "61")]
    [InlineData(-1, true, "-1")]
    public void ClockNumbers(int number, bool leadingZero, string text) => Assert.Equal(text, TimeString.GetCachedStringValue(number, leadingZero));

    [Fact]
    public void ClockTextsLeaveOutDays()
    {
        Assert.Equal("01:02:05", TimeSpan.FromSeconds(3725).FastHourMinuteSecondFormat());
        Assert.Equal("02:00:00", TimeSpan.FromHours(26).FastHourMinuteSecondFormat());
    }

    [Fact]
    public async Task AQuickTaskLastsAtLeastItsTime()
    {
        var clock = System.Diagnostics.Stopwatch.StartNew();
        Assert.Equal(7, await TaskUtils.MinDuration(new Time<Milliseconds>(60), Task.FromResult(7)));
        // The task was complete from the start, so the wait comes from MinDuration. The bound is
        // 50 instead of 60 to allow for coarse timers.
        Assert.InRange(clock.ElapsedMilliseconds, 50, int.MaxValue);
        Assert.True(TaskUtils.MinDuration(new Time<Milliseconds>(-1), Task.FromResult(7)).IsCompleted);
    }

    [Fact]
    public void TheStopwatchCountsOnlyWhileItRuns()
    {
        var watch = new ManualStopwatch();
        watch.Update(1);
        watch.Start();
        watch.Update(2);
        // A second Start while running must not reset the count: 2 + 1 gives 3, and the second
        // before the first Start is left out.
        watch.Start();
        watch.Update(1);
        Assert.Equal(3, watch.ElapsedSeconds);
        watch.Restart();
        Assert.Equal(0, watch.ElapsedSeconds);
    }
}
