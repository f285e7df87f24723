using KalnBattle;
using KalnCore;

namespace Kaln.Shipped.Tests;

public sealed class WavesTests
{
    /// <summary>Who has just found the season and who has played for weeks: the first waves are easy, the last ones far away.</summary>
    [Theory]
    [InlineData(12), InlineData(45)]
    public void TheFirstWavesAreEasyAndTheLastFarAway(int won)
    {
        Seeds.Repeat(won);
        SurvivalBattleSource battles = new(won);
        List<BattleResult> results = [.. Enumerable.Range(1, 6).Select(seed => HeadlessBattle.Play(battles, seed, verify: false))];
        Assert.All(results, result => Assert.Null(result.Failure));
        // Nothing was left to the chance of whoever asks.
        Assert.Equal(new Random(won).Next(), Seeds.Next());
        // Whoever runs one of them again sees the same.
        Assert.Equal(results[0].Hash, HeadlessBattle.Play(new SurvivalBattleSource(won), 1, verify: false).Hash);
        Assert.All(results, result => Assert.True(result.Waves.Beaten >= 2));
        Assert.True(results.Average(result => result.Waves.Beaten) < 9);
    }

    /// <summary>Its first battle costs next to nothing, and nobody walks through all of it without a loss.</summary>
    [Fact]
    public void AHeroesRoadIsWonAwake()
    {
        Seeds.Repeat(7);
        EventBattleSource battles = new(20, ["linearHeroDrostan"]);
        // Nothing was left to the chance of whoever asks.
        Assert.Equal(new Random(7).Next(), Seeds.Next());
        List<BattleResult> results = [.. Enumerable.Range(0, battles.Count).Select(seed => HeadlessBattle.Play(battles, seed, verify: false))];
        Assert.All(results, result => Assert.Null(result.Failure));
        Assert.Equal(("player", true), (results[0].Winner, results[0].Fallen.Count <= 2));
        Assert.True(results.Count(result => result.Winner == "player") >= 4);
        Assert.True(results.Sum(result => result.Fallen.Count) > 0);
    }
}
