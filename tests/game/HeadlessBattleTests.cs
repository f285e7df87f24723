using KalnBattle;
using KalnCore;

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

    /// <summary>Also for people, who could otherwise hide from each other for ever.</summary>
    [Fact]
    public void ABattleEndsEvenWhenNobodyStrikes()
    {
        var configuration = new MixedBattleSource(level: 1).Create(1);
        foreach (var player in configuration.Player.Players.Values.Where(player => player.PlayerType == PlayerType.AI)) player.PlayerType = PlayerType.Human;
        KalnRunner runner = new(configuration, recordBattleQuerySimulationRequests: false);
        runner.Initialize(configuration, 1, null, new() { AddInputInterceptor = false }, new NullLogger());
        var state = runner.Match.GetState();
        runner.StartMatch();
        int rounds = 0;
        for (; rounds < 100 && !state.IsMatchFinished(); rounds++)
        {
            for (var player = 0; player < 2 && !state.IsMatchFinished(); player++) runner.Apply(new EndTurnMessage());
        }
        Assert.InRange(rounds, 20, 32);
    }

    [Fact]
    [Trait("Category", "Slow")]
    public void TheComputerBeatsRandomMovesAndTakesItsChances()
    {
        var source = new MixedBattleSource(level: 1, equal: true);
        var battles = Enumerable.Range(1, 60).AsParallel().Select(seed => HeadlessBattle.Play(source, seed, verify: false, randomPlayers: 1, judge: true)).ToList();
        // It wins 97 of 100; which battles these are changes with each new unit.
        Assert.InRange(battles.Count(battle => battle.Winner == "player"), 54, 60);
        int kills = battles.Sum(battle => battle.Chances!.Kills), wounded = battles.Sum(battle => battle.Chances!.Wounded);
        Assert.InRange(battles.Sum(battle => battle.Chances!.MissedKills.Count), 0, kills / 10);
        // Over hundreds of battles it lets about one in a hundred pass; in sixty it may be half as many again.
        Assert.InRange(battles.Sum(battle => battle.Chances!.MissedWounded.Count), 0, wounded / 50);
        Assert.InRange(kills, 100, int.MaxValue);
    }
}
