using KalnMeta;

namespace Kaln.Tests;

public sealed class RewardsTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("kaln-rewards").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    static readonly GameContent _content = GameContent.Load(Folders.Content);

    /// <summary>Whatever the content gives for a battle is known and reaches the player.</summary>
    [Fact]
    public void TheLootOfAllBattlesIsStillThereAfterARestart()
    {
        LocalPlayer player = new(_content, _folder);
        ILootProgression loot = player.Progression.LootProgression;
        RandomGenerator random = new();
        random.Initialize(7);
        var gold = player.Progression.resourceProgression.GetResourceAmount(ResourceType.gold);
        foreach (var table in _content.Config.battles.campaigns.GetAllBattles().SelectMany(battle => battle.loot!.Base!.Append(battle.loot.star1!)))
        {
            var result = loot.ProcessRewardsLocally(random, [new(LootSource.Base, table)], null, null, LootSource.Chest, null);
            Assert.NotEmpty(result.Rewards);
            Assert.All(result.Rewards, reward => Assert.NotEqual(RewardType.Unknown, reward.Reward!.Type));
            gold += result.Rewards.Where(reward => reward.Reward!.IsGoldReward()).Sum(reward => reward.Reward!.Amount);
        }
        player.Progression.UnitProgression.UnlockAllPendingUnits();
        player.Update();

        UserProgression again = new LocalPlayer(_content, _folder).Progression;
        Assert.Equal(gold, again.resourceProgression.GetResourceAmount(ResourceType.gold));
        Assert.NotEmpty(again.UpgradeProgression.GetUpgrades());
        Assert.True(again.UnitProgression.AmountOfUnlockedUnits() > _content.Config.globalValues.initialGameState.initialHeroes.Count);
    }
}
