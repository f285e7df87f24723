/*
 * Covers small helpers that share no state: the random generator, code formatting, joined actions,
 * the write-once value, time slots and placeholders. Each test builds what it needs itself. Most
 * of the worth lies in the edges, such as empty ranges, repeated calls and missing limits, so a
 * changed expectation here means changed behaviour for callers.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class UtilityTests
{
    [Fact]
    public void TheSameSeedDrawsTheSame()
    {
        RandomGenerator first = new(), second = new();
        first.Initialize(42);
        second.Initialize(42);
        // Only the second generator makes this call, so the loop below would drift apart if an
        // empty range used up a number.
        Assert.Equal(5, second.Next(5, 5));   // draws nothing
        for (int i = 1; i < 50; i++) Assert.Equal(first.Next(-i, i), second.Next(-i, i));
        Assert.Equal(42, second.GetSeed());
        first.Initialize();
        // A seed chosen by the generator itself is not negative, except for int.MinValue, which
        // has no positive counterpart in an int.
        Assert.True(first.GetSeed() >= 0 || first.GetSeed() == int.MinValue);
    }

    /// <summary>
    /// Letters are lowered, blanks dropped and surplus characters cut after the eighth. A separator
    /// appears as soon as its group is full, so "abc" already becomes "abc-".
    /// </summary>
    [Theory]
    [InlineData("ABCDEFGH", "abc-de-fgh")]
    [InlineData("abc", "abc-")]
    [InlineData("ab cd", "abc-d")]
    [InlineData("abc-de-", "abc-de-")]
    [InlineData("abcdefghijk", "abc-de-fgh")]
    [InlineData("", "")]
    [InlineData(null, null)]
    public void CodesAreFormattedWhileTheyAreTyped(string? code, string? formatted) =>
        Assert.Equal(formatted, CodeFormatter.GetFormattedCode(code, new("XXX-XX-XXX", '-')));

    [Fact]
    public void TheFinalActionWaitsForAllOthersAndForItsActivation()
    {
        int calls = 0;
        WaitForAllActions actions = new(() => calls++, waitForActivation: true);
        Action first = actions.AddSubAction(), second = actions.AddSubAction();
        first();
        // A repeated call counts once; if it stood in for the second action, the final action
        // would run at Activate, before second was called.
        first();
        actions.Activate();
        Assert.Equal(0, calls);
        second();
        Assert.Equal(1, calls);

        // Without sub-actions nothing is left to wait for, so Activate itself runs the final
        // action.
        new WaitForAllActions(() => calls++, waitForActivation: true).Activate();
        Assert.Equal(2, calls);
    }

    [Fact]
    public void MisuseOfAValueIsReportedAndHarmless()
    {
        TestLog log = new();
        ReadWriteOnce<int> value = new(LoggerErrorReporter.Instance(log));
        // Reading too early gives the default and does not use up the one read: of the two reads
        // after Set, only the second is reported. The value 8 is dropped and 7 stays.
        Assert.Equal(0, value.Get());
        value.Set(7);
        value.Set(8);
        Assert.Equal((7, 7), (value.Get(), value.Get()));
        Assert.Equal(["Warning Value was never written: Int32", "Warning Attempt to write value twice: Int32", "Warning Value was already read: Int32"], log.Lines);
    }

    /// <summary>
    /// The time asked about is 10 ms. Both limits belong to the slot, so with an end of 10 it is
    /// still in the slot and has ended as well; a missing limit is open.
    /// </summary>
    [Theory]
    [InlineData(null, null, true, true, false)]
    [InlineData(10, null, true, true, false)]
    [InlineData(11, null, false, false, false)]
    [InlineData(null, 10, true, true, true)]   // its last moment, and its end
    [InlineData(null, 9, false, true, true)]
    [InlineData(5, 20, true, true, false)]
    public void TimeSlotsMayBeOpen(int? start, int? end, bool inSlot, bool started, bool ended)
    {
        TimeSlot slot = ProductConfigParser.GetTimeSlot(start, end);
        DateTime now = 10L.ToDateTimeUtcFromUnixMs();
        Assert.Equal((inSlot, started, ended), (slot.InSlot(now), slot.HasStarted(now), slot.HasEnded(now)));
        // The subtraction binds before ??, so a slot with an open side has length 0, while 5 to 20
        // gives 15.
        Assert.Equal(end - start ?? 0, slot.GetTimespan().TotalMilliseconds);
    }

    public interface IQuestions
    {
        int Number(out string text, out bool flag);
        List<int> List();
        IReadOnlyDictionary<string, int> Map();
        IUnitModel? Model();
        string? Name();
        void Do();
    }

    [Fact]
    public void APlaceholderAnswersNothing()
    {
        IQuestions placeholder = Placeholder.Of<IQuestions>();
        placeholder.Do();
        // The out string comes back as "", whereas the nullable string returned by Name below is
        // null.
        Assert.Equal(0, placeholder.Number(out string text, out bool flag));
        Assert.Equal(("", false), (text, flag));
        Assert.Empty(placeholder.List());
        Assert.Empty(placeholder.Map());
        Assert.Null(placeholder.Model());
        Assert.Null(placeholder.Name());
    }
}
