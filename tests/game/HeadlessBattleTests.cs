namespace Kaln.Tests;

public class HeadlessBattleTests
{
    /// <summary>Each also runs again from its recording.</summary>
    [Fact]
    public void ABattleGoesTheSameWayWhateverRunsBesideIt()
    {
        var source = new BuiltInBattles(level: 3);
        var alone = Enumerable.Range(1, 2).Select(seed => HeadlessBattle.Play(source, seed, verify: false)).ToList();
        var together = Enumerable.Range(1, 2).AsParallel().AsOrdered().Select(seed => HeadlessBattle.Play(source, seed, verify: true)).ToList();
        Assert.All(together, result => Assert.Null(result.Failure));
        Assert.Equal(alone.Select(result => (result.Hash, result.Turns, result.Decisions)), together.Select(result => (result.Hash, result.Turns, result.Decisions)));
        Assert.NotEqual(alone[0].Hash, alone[1].Hash);
    }
}
