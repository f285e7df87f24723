using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class GeneratorsTests
{
    /// <summary>Not every draw meets what the content lacks.</summary>
    [Fact]
    public void EachGeneratorAlwaysHasSomethingToGive()
    {
        using World world = new(new(100, 100));
        var scene = (BaseTest)GalleryTests.New("battle_unit_drafting_test");
        scene.ResetAllProgressions();
        var generators = typeof(BaseTest).GetMethods().Where(it => it.Name.Contains("SomeRand") || it.Name.StartsWith("GetRandom")).ToList();
        Assert.All(generators, it =>
        {
            var arguments = it.GetParameters().Select(parameter => parameter.ParameterType == typeof(int) ? 3 : (object)Array.Empty<RewardType>()).ToArray();
            for (var i = 0; i < 50; i++) Assert.NotNull(it.Invoke(scene, arguments));
        });
        Assert.Equal(("hero", 6), (BaseTest.SomeHeroOffer("hero").visualId, BaseTest.SomeHeroOffer("hero").rewards!.Count));
        Assert.All(BaseTest.GameConfig.loot.chests.Values.SelectMany(it => it), chest => Assert.NotNull(BaseTest.GetChestLocaKey(chest.type!)));
    }

    /// <summary>Whatever a scene asks for can be shown: it is in the content, or there is an answer all the same.</summary>
    [Fact]
    public void ScenesGetPlausibleThings()
    {
        using World world = new(new(100, 100));
        var scene = (BaseTest)GalleryTests.New("battle_unit_drafting_test");
        scene.ResetAllProgressions();

        Assert.Equal(("nobody", "Grukks"), (BaseTest.GetUnit("nobody").Id, BaseTest.GetUnit("grukksNpc1Zibb")._Properties.FactionId));
        var heroes = scene.SomeRandomUnits(10_000);
        Assert.Equal(BaseTest.GameConfig.units.lineup.Count, heroes.Count + scene.SomeRandomMachineOfWarUnits(10_000).Count);
        Assert.DoesNotContain(heroes, hero => hero.IsMachineOfWar());
        Assert.All(heroes, hero => Assert.NotEmpty(hero.GetAbilityConfig(hero.GetPrimaryAbility().Id!).Variables));

        var upgrade = BaseTest.SomeRandomUpgradeId();
        Assert.InRange(scene.GetUpgrade(upgrade).Amount, 1, 887);
        scene._upgradeAmounts[upgrade] = 3;
        var held = scene.GetUpgrade(upgrade)._HasEnoughAmount!;
        Assert.Equal((3, true, false), (scene.GetUpgrade(upgrade).Amount, held(new(upgrade, 3)), held(new(upgrade, 4))));

        Assert.Equal([0, 2, 4], BaseTest.GetRandomEquippedItems(5).Select(it => ((ItemInstanceId)it).UID.GetIntValue()));
        Assert.All(BaseTest.GetRandomItemsByType(50), kind => Assert.All(kind.Value, item => Assert.Equal(kind.Key, item.ItemType())));
        var laurels = BaseTest.GetRandomLaurels(200);
        Assert.Equal((0, true), (laurels.Values.First(), laurels.Count <= BaseTest.GameConfig.globalValues.supportedUnits!.Count));

        Assert.Null(BaseTest.SomeRandomReward(RewardType.Resource, RewardType.Item, RewardType.Upgrade, RewardType.Hero, RewardType.DropTable));
        Assert.All(Enumerable.Range(0, 20), _ => Assert.Equal(RewardType.Hero, BaseTest.SomeRandomReward(RewardType.Resource, RewardType.Item, RewardType.Upgrade, RewardType.DropTable)!.Type));
        Assert.Contains(BaseTest.SomeRandomBossUnitId(), BaseTest.GameConfig.units.npc.Keys);
        Assert.Equal((0, 4), (BaseTest.SomeRandomQuests(-1, 2).Count, BaseTest.SomeRandomQuests(2, 2).Sum(quest => quest.Tasks().Count)));
        Assert.Equal([(TreasureBeachStatus.Completed, 4), (TreasureBeachStatus.Open, 4), (TreasureBeachStatus.Locked, 4)], scene.CreateSomeRandomTreasureWaveTiers(3).Select(tier => (tier.Status, tier.Battles.Count)));
    }
}
