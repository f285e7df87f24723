using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public sealed class RewardsTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-rewards").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    private static readonly GameContent _content = GameContent.Load(Folders.Content);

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

    [Fact]
    public void AGiftInTheInboxIsGivenOnce()
    {
        LocalPlayer player = new(_content, _folder);
        UserProgression progression = player.Progression;
        var gems = progression.resourceProgression.GetResourceAmount(ResourceType.gems);
        progression.InboxProgression.AddInboxItemLocallyIfNotExistent(new RewardedInfoUserInboxItem
        {
            id = new("gift"), type = $"{InboxItemType.userRewardedInfo}",
            rewards = [new() { type = RewardType.Resource, resourceCategory = ResourceCategory.Global, id = "gems", amount = 30 },
                new() { type = RewardType.XpBook, id = _content.Config.consumables.xpBooks[0].id, amount = 2 }],
        });
        Assert.Equal(2, progression.InboxProgression.ClaimInboxItem(new("gift"))!.Count);
        Assert.Null(progression.InboxProgression.ClaimInboxItem(new("gift")));
        player.Update();

        UserProgression again = new LocalPlayer(_content, _folder).Progression;
        Assert.Equal(gems + 30, again.resourceProgression.GetResourceAmount(ResourceType.gems));
        Assert.Equal(2, again.consumablesProgression.GetAmountOfBook(_content.Config.consumables.xpBooks[0].id));
        Assert.Null(again.InboxProgression.ClaimInboxItem(new("gift")));
    }
}
