/*
 * Compares the random draws of a recorded battle with those of its repetition and sorts the
 * outcome into equal, inaccurate and different. Create turns a short notation such as "Next(n
 * 5)=3" into a Replay, which RngEventComparer then compares, filling a ValidationResult that the
 * popup can describe.
 */
using KalnBattle;

namespace KalnClient.Tests;

public class RngEventComparerTests
{
    /// <summary>Each draw is its event and its output.</summary>
    [Theory]
    [InlineData("Next(n 5)=3 Next(n 5)=1", "Next(n 5)=3 Next(n 5)=1 Next(n 5)=4", "")]
    [InlineData("Next(n 5)=3 Next(n 5)=1", "Next(n 5)=3", "different")]
    [InlineData("Next(n 5)=3 AI=1", "Next(n 5)=3", "")]
    [InlineData("Next=0.5000", "Next=0.5004", "inaccurate")]
    [InlineData("Next=0,5000", "Next=0.5000", "")]
    [InlineData("Next=0.500", "Next=0.501", "different")]
    [InlineData("Next=0.50", "Next=0.5", "different")]
    [InlineData("Next(min 0.5, max 1.25)=True", "Next(min 0.5, max 1.2504)=False", "inaccurate")]
    [InlineData("Next(min 0.5, max 1.25)=True", "Next(min 0.5, max 1.35)=True", "different")]
    public void OnlyARealDifferenceCounts(string recorded, string repeated, string expected)
    {
        ValidationResult result = new();
        var comparison = RngEventComparer.CompareRngEvents(Create(recorded), result, Create(repeated));
        // The order matters: the inaccuracy is asked about only once a difference has been found.
        // 0.5000 against 0.5004 is inaccurate, 0.500 against 0.501 is different.
        Assert.Equal(expected, comparison switch { { FoundDifferentRngEvents: false } => "", { IsFloatInaccuracy: true } => "inaccurate", _ => "different" });
        // Each '=' is one recorded draw. Those of the AI are kept in the list too, although they
        // do not count as a difference.
        Assert.Equal(recorded.Count(letter => letter == '='), result.ReplayRngEvents!.Count);
    }

    [Fact]
    public void AReportNamesTheFirstDrawThatDiffers()
    {
        ValidationResult result = new();
        RngEventComparer.CompareRngEvents(Create("Next(n 5)=3 Next(n 6)=1 Next(n 7)=2"), result, Create("Next(n 5)=3 Next(n 6)=4 Next(n 7)=5"));
        // The first draws agree and the last two do not; the report has to show the second pair, 1
        // and 4.
        Assert.Contains("Drawn:\nNext(n 6) = 1\n\nDrawn again:\nNext(n 6) = 4", HeadlessBattleRunnerPopup.Describe(result));
    }

    /// <summary>
    /// Puts all draws into one message. The event is everything up to '=', blanks within the
    /// brackets included, and the output runs to the next blank: "Next(n 5)=3 AI=1" gives "Next(n
    /// 5)" with 3 and "AI" with 1. Only the latter gets a stack trace, which marks it as a draw of
    /// the AI.
    /// </summary>
    private static Replay Create(string draws)
    {
        Replay replay = new();
        replay.Messages.Add(new()
        {
            RngEvents = [.. System.Text.RegularExpressions.Regex.Matches(draws, @"(\S+(?: [^=]*)?)=(\S+)").Select(draw =>
                new RngEvent { Event = draw.Groups[1].Value, Output = draw.Groups[2].Value, StackTrace = draw.Groups[1].Value == "AI" ? "KalnBattle.AI.Utility" : "" })],
        });
        return replay;
    }
}
