/*
 * Runs one waves battle and one beach battle straight on the progression, without a window. Both
 * are started and paid for first, then completed with made-up results, and loot, experience and
 * the next open battle are compared with fixed numbers. Changed content can therefore break this
 * test.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class TrackModesTests
{
    /// <summary>With the shipped content and nobody but the player.</summary>
    [Fact]
    public void WavesAndTreasureBeachArePaidForAndBringLoot()
    {
        KalnClient.LocalPlayer local = new(new ContentBattleSource(1).Content, null);
        var player = local.Progression;
        var (waves, beach) = (player.WavesProgression, player.TreasureBeachProgression);
        List<string> heroes = ["sarmaAlmoric", "sarmaVessant"];
        TempBattleData battle = new();
        battle.GenerateNewBattleId();
        List<bool> started = [];
        waves.StartLocation(0, 0, 0, heroes, battle, started.Add);
        beach.StartLocation(0, heroes, battle, started.Add);
        // Lets the services finish, so that both callbacks have filled the list before it is read.
        local.Services.Settle();
        Assert.Equal([true, true], started);
        Assert.Equal((2, 2), (waves.GetBattleTokenProgression().GetCurrentAmount(), beach.GetBattleTokenProgression().GetCurrentAmount()));

        var gold = player.resourceProgression.GetResourceAmount(ResourceType.gold);
        var statistics = Placeholder.Of<IBattleStatisticQuery>();
        // Three waves, each of them defeated, make the battle count as completed.
        WavesBattleState state = new() { Waves = [.. Enumerable.Range(0, 3).Select(_ => new WaveState { IsDefeated = true })] };
        var loot = waves.CompleteLocation(new(battle, statistics, [], [], new() { ["sarmaAlmoric"] = 5 }), 0, 0, 0, BattleOutcome.Win, state);
        Assert.Equal(gold + 180, player.resourceProgression.GetResourceAmount(ResourceType.gold));
        Assert.Equal((15, WaveStatus.Completed, WaveStatus.Open), (waves.GetXpOfCurrentLevel(), waves.GetBattle(0, 0, 0).Status, waves.GetBattle(0, 0, 1).Status));
        Assert.Equal(15, waves.GetXpGainedFromLastCompletedLocation());
        Assert.False(waves.HasPendingLevelUp());
        // The 15 points from the battle and these 45 make 60, which fills the first level exactly:
        // the claim leads to level 2 with 0 points over.
        waves.AddXpLocally(45);
        Assert.NotEmpty(waves.ClaimPendingLevelUp().Rewards);
        Assert.Equal((2, 0), (waves.GetCurrentLevel().GetValue(), waves.GetXpOfCurrentLevel()));

        // Damage of 9000 is enough for the first chest, so the index moves from 0 to 1.
        var result = beach.CompleteLocation(new(new(), statistics, [], [new() { startHP = 9000 }], []), 0, BattleOutcome.Win, new(), state, true, null);
        Assert.Equal(TreasureBeachEndResult.TreasureBeachStatus.BattleCompleted, result.Status);
        Assert.Contains(result.Rewards, reward => reward.Reward!.Amount == 10);
        Assert.Equal(1, beach.GetCurrentBattle(0).Index);
    }
}
