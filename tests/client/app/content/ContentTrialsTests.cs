namespace KalnClient.Tests;

/// <summary>Newer content that keeps the game from starting must not do so for ever.</summary>
public class ContentTrialsTests
{
    private static readonly ContentChoice _newer = new("newer");
    private readonly string _folder = $"trials-{Guid.NewGuid():N}";

    private ContentTrials Start(string build = "1") => new(build, _folder);

    /// <summary>What has always worked may have met a power failure.</summary>
    [Theory, InlineData(false, 1, true), InlineData(true, 1, false), InlineData(true, 2, true)]
    public void AStartThatNeverCameToItsEndIsTheLastWithItsContent(bool hasWorked, int failures, bool isFailing)
    {
        if (hasWorked)
        {
            var first = Start();
            first.Begin(_newer, isStart: true);
            first.Succeed();
        }
        for (var i = 0; i < failures; i++) Start().Begin(_newer, isStart: true);
        Assert.Equal((isFailing, hasWorked && !isFailing), (Start().IsFailing(_newer), Start().Good == _newer));
        // Another version of the game may be able to read it.
        Assert.False(Start("2").IsFailing(_newer));
    }

    [Theory, InlineData(2, false), InlineData(30, true)]
    public void WhoeverLeavesAtOnceHasNotWaitedInVain(double waited, bool isFailing)
    {
        var trials = Start();
        trials.Begin(_newer, isStart: true);
        trials.Leave(waited);
        Assert.Equal(isFailing, Start().IsFailing(_newer));
    }
}
