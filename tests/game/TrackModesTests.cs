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
        local.Services.Settle();
        Assert.Equal([true, true], started);
        Assert.Equal((2, 2), (waves.GetBattleTokenProgression().GetCurrentAmount(), beach.GetBattleTokenProgression().GetCurrentAmount()));

        var gold = player.resourceProgression.GetResourceAmount(ResourceType.gold);
        var statistics = Placeholder.Of<IBattleStatisticQuery>();
        WavesBattleState state = new() { Waves = [.. Enumerable.Range(0, 3).Select(_ => new WaveState { IsDefeated = true })] };
        var loot = waves.CompleteLocation(new(battle, statistics, [], [], new() { ["sarmaAlmoric"] = 5 }), 0, 0, 0, BattleOutcome.Win, state);
        Assert.Equal(gold + 180, player.resourceProgression.GetResourceAmount(ResourceType.gold));
        Assert.Equal((15, WaveStatus.Completed, WaveStatus.Open), (waves.GetXpOfCurrentLevel(), waves.GetBattle(0, 0, 0).Status, waves.GetBattle(0, 0, 1).Status));
        Assert.Equal(15, waves.GetXpGainedFromLastCompletedLocation());
        Assert.False(waves.HasPendingLevelUp());
        waves.AddXpLocally(45);
        Assert.NotEmpty(waves.ClaimPendingLevelUp().Rewards);
        Assert.Equal((2, 0), (waves.GetCurrentLevel().GetValue(), waves.GetXpOfCurrentLevel()));

        var result = beach.CompleteLocation(new(new(), statistics, [], [new() { startHP = 9000 }], []), 0, BattleOutcome.Win, new(), state, true, null);
        Assert.Equal(TreasureBeachEndResult.TreasureBeachStatus.BattleCompleted, result.Status);
        Assert.Contains(result.Rewards, reward => reward.Reward!.Amount == 10);
        Assert.Equal(1, beach.GetCurrentBattle(0).Index);
    }

    /// <summary>Each battle of each track opens after the one before it and pays, up to the last.</summary>
    [Fact]
    public void WavesAndTreasureBeachCanBePlayedToTheirLastReward()
    {
        KalnClient.LocalPlayer local = new(new ContentBattleSource(1).Content, null);
        var (waves, beach) = (local.Progression.WavesProgression, local.Progression.TreasureBeachProgression);
        var statistics = Placeholder.Of<IBattleStatisticQuery>();
        List<string> heroes = ["sarmaAlmoric", "sarmaVessant"];
        int tracks = 0, levels = 0;
        for (; waves.GetTiers(tracks).Count > 0; tracks++)
        {
            while (waves.GetTiers(tracks).SelectMany(tier => tier.Battles.Select(battle => (Tier: tier.Index, Battle: battle))).FirstOrDefault(it => it.Battle.Status == WaveStatus.Open) is { Battle: not null } next)
            {
                waves.GetBattleTokenProgression().Add(1);
                var battle = Begin(callback => data => waves.StartLocation(tracks, next.Tier, next.Battle.Index, heroes, data, callback));
                WavesBattleState state = new() { Waves = [.. next.Battle.Waves.Select(_ => new WaveState { IsDefeated = true })] };
                Assert.NotEmpty(waves.CompleteLocation(new(battle, statistics, [], [], []), tracks, next.Tier, next.Battle.Index, BattleOutcome.Win, state).Rewards);
                for (; waves.HasPendingLevelUp(); levels++) Assert.NotEmpty(waves.ClaimPendingLevelUp().Rewards);
            }
            Assert.All(waves.GetTiers(tracks).SelectMany(tier => tier.Battles), it => Assert.True(it.Status is WaveStatus.Completed or WaveStatus.Repeatable));
        }
        Assert.True(levels > 0);

        int beachTracks = 0;
        for (; beach.GetTiers(beachTracks).Count > 0; beachTracks++)
        {
            int track = beachTracks;
            while (beach.GetCurrentBattle(track) is { Status: TreasureBeachStatus.Open } next)
            {
                beach.GetBattleTokenProgression().Add(1);
                var battle = Begin(callback => data => beach.StartLocation(track, heroes, data, callback));
                WavesBattleState state = new() { Waves = [.. next.Waves.Select(_ => new WaveState { IsDefeated = true })] };
                var end = beach.CompleteLocation(new(battle, statistics, [], [new() { startHP = next.Health }], []), track, BattleOutcome.Win, new(), state, true, null);
                Assert.NotEqual(TreasureBeachEndResult.TreasureBeachStatus.BattleHasProgressLeft, end.Status);
                Assert.NotEmpty(end.Rewards);
            }
            Assert.All(beach.GetTiers(track).SelectMany(tier => tier.Battles), it => Assert.Equal(TreasureBeachStatus.Completed, it.Status));
        }
        Assert.True(tracks > 1 && beachTracks > 1);

        TempBattleData Begin(Func<Action<bool>, Action<TempBattleData>> start)
        {
            TempBattleData battle = new();
            battle.GenerateNewBattleId();
            bool? started = null;
            start(it => started = it)(battle);
            local.Services.Settle();
            Assert.True(started);
            return battle;
        }
    }
}
