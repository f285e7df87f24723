/*
 * Walks through the rewards of the shipped content as a local player would get them. One test
 * draws the loot of the campaign battles, then opens the same folder with a second player to see
 * what was kept. The other wins the battles of waves and treasure beach track by track, starting
 * and completing each through the progression, without fighting it.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace Kaln.Shipped.Tests;

public sealed class RewardTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test, so each has its own folder, which Dispose removes.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-rewards").FullName;
    private readonly GameContent _content = GameContent.Load(Folders.Content);

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>Whatever the content gives for a battle is known and reaches the player.</summary>
    [Fact]
    public void TheLootOfAllBattlesIsStillThereAfterARestart()
    {
        KalnClient.LocalPlayer player = new(_content, _folder);
        ILootProgression loot = player.Progression.LootProgression;
        RandomGenerator random = new();
        // A fixed seed gives the same draws in each run.
        random.Initialize(7);
        // The expected gold starts from what a new player owns and grows with each gold reward, to
        // be compared with the reopened player's amount.
        var gold = player.Progression.resourceProgression.GetResourceAmount(ResourceType.gold);
        foreach (var table in _content.Config.battles.campaigns.GetAllBattles().SelectMany(battle => battle.loot!.Base!.Append(battle.loot.star1!)))
        {
            var result = loot.ProcessRewardsLocally(random, [new(LootSource.Base, table)], null, null, LootSource.Chest, null);
            Assert.NotEmpty(result.Rewards);
            Assert.All(result.Rewards, reward => Assert.NotEqual(RewardType.Unknown, reward.Reward!.Type));
            gold += result.Rewards.Where(reward => reward.Reward!.IsGoldReward()).Sum(reward => reward.Reward!.Amount);
        }
        // Units won as loot are still pending; they have to be unlocked to count among the
        // unlocked ones below.
        player.Progression.UnitProgression.UnlockAllPendingUnits();
        // The last call on this player before the folder is read again, so everything expected
        // there must be written by now.
        player.Update();

        UserProgression again = new KalnClient.LocalPlayer(_content, _folder).Progression;
        Assert.Equal(gold, again.resourceProgression.GetResourceAmount(ResourceType.gold));
        Assert.NotEmpty(again.UpgradeProgression.GetUpgrades());
        // More units than the initial heroes proves that units from the loot were kept too.
        Assert.True(again.UnitProgression.AmountOfUnlockedUnits() > _content.Config.globalValues.initialGameState.initialHeroes.Count);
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
        // Tracks are not counted beforehand: the first index without tiers ends the loop, and
        // tracks then holds their number.
        for (; waves.GetTiers(tracks).Count > 0; tracks++)
        {
            // The tiers are asked anew each time, because a win opens the next battle. When none
            // is open, FirstOrDefault gives an empty tuple whose Battle is null, which ends the
            // loop. It relies on each win taking the battle out of Open.
            while (waves.GetTiers(tracks).SelectMany(tier => tier.Battles.Select(battle => (Tier: tier.Index, Battle: battle))).FirstOrDefault(it => it.Battle.Status == WaveStatus.Open) is { Battle: not null } next)
            {
                waves.GetBattleTokenProgression().Add(1);
                var battle = Begin(callback => data => waves.StartLocation(tracks, next.Tier, next.Battle.Index, heroes, data, callback));
                // One defeated state for each wave tells the progression that the whole battle was
                // won.
                WavesBattleState state = new() { Waves = [.. next.Battle.Waves.Select(_ => new WaveState { IsDefeated = true })] };
                Assert.NotEmpty(waves.CompleteLocation(new(battle, statistics, [], [], []), tracks, next.Tier, next.Battle.Index, BattleOutcome.Win, state).Rewards);
                // A single win may bring several level-ups, so they are claimed until none is
                // pending.
                for (; waves.HasPendingLevelUp(); levels++) Assert.NotEmpty(waves.ClaimPendingLevelUp().Rewards);
            }
            // The loop above also ends when a later battle never opened; this check tells that
            // apart from a finished track.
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
                // The boss's starting health is that of the battle, and the result must not say
                // that progress is left.
                var end = beach.CompleteLocation(new(battle, statistics, [], [new() { startHP = next.Health }], []), track, BattleOutcome.Win, new(), state, true, null);
                Assert.NotEqual(TreasureBeachEndResult.TreasureBeachStatus.BattleHasProgressLeft, end.Status);
                Assert.NotEmpty(end.Rewards);
            }
            Assert.All(beach.GetTiers(track).SelectMany(tier => tier.Battles), it => Assert.Equal(TreasureBeachStatus.Completed, it.Status));
        }
        Assert.True(tracks > 1 && beachTracks > 1);

        // Start takes the callback first and then the battle data. The id is made before the
        // start, and the services settle before the answer is checked. Started stays null if no
        // answer comes, which fails the check just as a refusal does.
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
