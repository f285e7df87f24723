/*
 * Pins down the random generator on which repeatable battles rest: how far a draw advances its
 * count, what it gives at the limits, what it reports to listeners and how it rewinds to a mark.
 * The tests use fixed seeds, so each run draws the same values.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class RandomTests
{
    private class Recorder : IRngEventListener
    {
        public readonly List<RngEvent> Events = [];
        public void HandleOnRngEventCreated(RngEvent rngEvent) => Events.Add(rngEvent);
    }

    [Fact]
    public void CountsACallAndItsWords()
    {
        var random = new IntBasedMersenneTwister(1);
        // Only 0 is possible here, yet the draw still advances Count, by two; the Fix64 draw below
        // adds one.
        Assert.Equal(0, random.Next(1));
        Assert.Equal(2, random.Count);
        // Adding Fix64.Zero turns 5 into a Fix64 and so selects that overload.
        random.Next(2, 5 + Fix64.Zero);
        Assert.Equal(3, random.Count);
        // An empty range gives its lower bound and does not throw.
        Assert.Equal(0, random.Next(0));
        Assert.Equal(7, random.Next(7, 7));
    }

    [Fact]
    public void ChancesAtTheLimits()
    {
        var random = new IntBasedMersenneTwister(1);
        Fix64 highest = 0;
        for (int i = 0; i < 2000; i++)
        {
            // A whole-number chance of 99 must already be certain: with a true one percent of
            // misses, about 20 of the 2000 draws would fail.
            Assert.True(random.NextBool(99) && random.NextBool((Fix64)1));
            Assert.False(random.NextBool(0) || random.NextBool((Fix64)0));
            highest = Fix64.Max(highest, random.Next((Fix64)5, 2));
        }
        // The maximum 2 lies below the minimum 5; the highest value drawn then stays at least one
        // raw step under 6.
        Assert.InRange(highest, 5, 6 - Fix64.FromRaw(1));
    }

    /// <summary>Recordings and runs on other machines are compared by these texts.</summary>
    [Fact]
    public void ReportsEachDrawOnce()
    {
        var recorder = new Recorder();
        IPseudoRNG random = new IntBasedMersenneTwister(5489);
        IPseudoRNG silent = new IntBasedMersenneTwister(5489);
        random.AddListener(recorder);
        string[] outputs =
        [
            random.Next(10).ToString(), random.Next(3, 9).ToString(), random.Next((Fix64)1, Fix64.Half).ToString(),
            random.NextBool(Fix64.Half).ToString(), random.NextBool(50).ToString(), random.NextElement([0, 1, 2]).ToString(),
        ];
        Assert.Equal(
            ["Next(n 10)", "Next(min 3, max 9)", "Next(Fix64 min 1, max 0.5)", "NextBool(Fix64 probability 0.5)", "NextBool(probability 50)", "NextElement()"],
            recorder.Events.Select(e => e.Event));
        Assert.Equal(outputs, recorder.Events.Select(e => e.Output));
        // The generator without a listener has the same seed and must give the same values, so
        // listening may not use up draws.
        Assert.Equal(outputs[0], silent.Next(10).ToString());
        Assert.Equal(outputs[1], silent.Next(3, 9).ToString());
        // The trace names the drawing method and then its caller, so renaming this test or its
        // class changes the expected text.
        Assert.StartsWith("KalnBattle.IntBasedMersenneTwister.Next\nKalnBattle.Tests.RandomTests.ReportsEachDrawOnce\n", recorder.Events[0].StackTrace);
        // Events are equal although one writes a decimal comma and the other a point, and although
        // their Index differs.
        Assert.Equal(new RngEvent { Event = "Next(0,5)", Output = "1,5" }, new RngEvent { Event = "Next(0.5)", Output = "1.5", Index = 3 });
    }

    [Theory]
    [InlineData(0, 3)]
    [InlineData(620, 10)]
    [InlineData(5, 2000)]
    public void DrawsAfterAMarkComeAgainAndAreNotReported(int before, int tried)
    {
        var random = new IntBasedMersenneTwister(3);
        for (var i = 0; i < before; i++) random.Next(7);
        var reported = 0;
        var listener = Fake.Of<IRngEventListener>(out var stub);
        stub.Called = (_, _) => reported++;
        random.AddListener(listener);
        random.Mark();
        // ToArray draws at once. Left lazy, the query would run only after the return to the mark
        // and prove nothing.
        var first = Enumerable.Range(0, tried).Select(_ => random.Next(1000)).ToArray();
        random.ReturnToMark();
        // Draws between mark and return stay silent; the same draws made afterwards are reported
        // once each.
        Assert.Equal(0, reported);
        Assert.Equal(first, Enumerable.Range(0, tried).Select(_ => random.Next(1000)));
        Assert.Equal(tried, reported);
    }
}
