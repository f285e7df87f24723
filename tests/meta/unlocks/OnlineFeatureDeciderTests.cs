/*
 * Checks that OnlineFeatureDecider makes features online-only once the campaign has got to a
 * configured battle. The theory runs twice: at location 0 the index 5 is not reached and nothing
 * is online-only, at location 5 it is. The decider receives its three progressions through Init,
 * before the first question.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class OnlineFeatureDeciderTests
{
    [Theory]
    [InlineData(0, "", "")]
    [InlineData(5, "battle", "heroes,big")]
    public void TheServerDecidesFromSomeBattleOn(int location, string battle, string online)
    {
        // One conditions object serves three entries below, so they switch together;
        // SummoningPortal gets empty conditions and stays usable offline even at location 5.
        OnlineConditionsDto conditions = new() { forceAllowOfflineBeforeFTUEBattleIndex = 5, onlineOnlyConditions = new() { [OnlineOnlyCondition.Always] = "" } };
        OnlineFeatureDecider decider = new(
            new()
            {
                battleStart = new() { [GameMode.PvP] = conditions },
                features = new() { [OnlineFeature.HreChest] = conditions, [OnlineFeature.TieredProgressReward] = conditions, [OnlineFeature.SummoningPortal] = new() },
            },
            new() { chests = new() { ["big"] = [] } });
        decider.Init(
            Fake<ICampaignProgression>.New().On(nameof(ICampaignProgression.IsLocationReached), arguments => (int)arguments[0]! <= location).Object,
            Fake<IProductProgression>.New().On(nameof(IProductProgression.GetChestIdForProduct), arguments => new ChestId(((QuillmarkProductId)arguments[0]!).GetStringValue()))
                .On(nameof(IProductProgression.GetChestOnlineFeatureType), arguments => (ChestId)arguments[0]! == new ChestId("hre") ? OnlineFeature.HreChest : null).Object,
            Fake<ILootProgression>.New().On(nameof(ILootProgression.GetDropTableInfo), arguments => new DropTableInfo { RewardId = ((string)arguments[0]!).Split(':')[0] })
                .On(nameof(ILootProgression.IsDropTable), arguments => (string)arguments[0]! == "heroes").Object);
        Assert.Equal(battle != "", decider.IsLoadBattleCallOnlineOnly(GameMode.PvP));
        Assert.Equal(battle != "", decider.IsProductOnlineOnly(new("hre")));
        Assert.False(decider.IsLoadBattleCallOnlineOnly(GameMode.Campaign) || decider.IsProductOnlineOnly(new("other")) || decider.IsSummoningPortalOnlineOnly());
        // At location 5, heroes:2 counts because its table info names heroes, which is a drop
        // table, and big because it is a key of chests. gold:2 is neither, which leaves
        // heroes,big.
        Assert.Equal(online, string.Join(',', new[] { "heroes:2", "gold:2", "big" }.Where(reward => decider.IsTieredProgressRewardClaimingOnlineOnly(new(reward))).Select(reward => reward.Split(':')[0])));
    }
}
