/*
 * Checks the helpers of BaseTest that make up units, items, rewards, quests, menus and routines
 * for scenes. Most tests take one scene from GalleryTests.New inside a World that lasts as long as
 * the test, and those that need player data call ResetAllProgressions before asking for any. Many
 * results are drawn at random, so the assertions look at ranges, counts and types or repeat the
 * draw, and a fixed value is expected only where luck has no say.
 */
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
        // Found by name, so a new public generator is covered without being listed here, provided
        // its name fits one of the two patterns.
        var generators = typeof(BaseTest).GetMethods().Where(it => it.Name.Contains("SomeRand") || it.Name.StartsWith("GetRandom")).ToList();
        Assert.All(generators, it =>
        {
            // An int parameter gets 3 and any other an empty RewardType array. A generator with
            // another kind of parameter makes Invoke throw until this line knows what to pass.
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
        // Asking for far more than there are gives all there are, so heroes and machines together
        // must add up to the whole lineup.
        var heroes = scene.SomeRandomUnits(10_000);
        Assert.Equal(BaseTest.GameConfig.units.lineup.Count, heroes.Count + scene.SomeRandomMachineOfWarUnits(10_000).Count);
        Assert.DoesNotContain(heroes, hero => hero.IsMachineOfWar());
        Assert.All(heroes, hero => Assert.NotEmpty(hero.GetAbilityConfig(hero.GetPrimaryAbility().Id!).Variables));
        Assert.All([scene._unitProgression.GetPrimaryAbilityConfig("any"), scene._unitProgression.GetSecondaryAbilityConfig("any")], it => Assert.NotEmpty(it!.Variables));

        var upgrade = BaseTest.SomeRandomUpgradeId();
        Assert.InRange(scene.GetUpgrade(upgrade).Amount, 1, 887);
        // A set amount takes the place of the drawn one. The check for enough includes the limit:
        // 3 held meets a need of 3 but not of 4.
        scene._upgradeAmounts[upgrade] = 3;
        var held = scene.GetUpgrade(upgrade)._HasEnoughAmount!;
        Assert.Equal((3, true, false), (scene.GetUpgrade(upgrade).Amount, held(new(upgrade, 3)), held(new(upgrade, 4))));

        // Asking for 5 gives three items, as only the even numbers below 5 appear.
        Assert.Equal([0, 2, 4], BaseTest.GetRandomEquippedItems(5).Select(it => ((ItemInstanceId)it).UID.GetIntValue()));
        Assert.All(BaseTest.GetRandomItemsByType(50), kind => Assert.All(kind.Value, item => Assert.Equal(kind.Key, item.ItemType())));
        var laurels = BaseTest.GetRandomLaurels(200);
        Assert.Equal((0, true), (laurels.Values.First(), laurels.Count <= BaseTest.GameConfig.globalValues.supportedUnits!.Count));

        // The arguments are the types to leave out. With these five gone nothing remains and the
        // result is null; without Hero among them, Hero is all that can be drawn.
        Assert.Null(BaseTest.SomeRandomReward(RewardType.Resource, RewardType.Item, RewardType.Upgrade, RewardType.Hero, RewardType.DropTable));
        Assert.All(Enumerable.Range(0, 20), _ => Assert.Equal(RewardType.Hero, BaseTest.SomeRandomReward(RewardType.Resource, RewardType.Item, RewardType.Upgrade, RewardType.DropTable)!.Type));
        Assert.Contains(BaseTest.SomeRandomBossUnitId(), BaseTest.GameConfig.units.npc.Keys);
        // A negative count gives an empty list instead of an error; two quests of two tasks each
        // make 4.
        Assert.Equal((0, 4), (BaseTest.SomeRandomQuests(-1, 2).Count, BaseTest.SomeRandomQuests(2, 2).Sum(quest => quest.Tasks().Count)));
        Assert.Equal([(TreasureBeachStatus.Completed, 4), (TreasureBeachStatus.Open, 4), (TreasureBeachStatus.Locked, 4)], scene.CreateSomeRandomTreasureWaveTiers(3).Select(tier => (tier.Status, tier.Battles.Count)));
    }

    /// <summary>Also one that the content lacks, and also after the scene begins anew.</summary>
    [Fact]
    public void AScenesOwnUnitsAreKnownInIt()
    {
        using World world = new(new(100, 100));
        var scene = (BaseTest)GalleryTests.New("battle_unit_drafting_test");
        // Added before the reset, which has to carry it into the new progression. An id that is
        // known nowhere still gets a unit, but one that is no machine.
        scene._additionUnitConfigs["ram"] = new() { Id = "ram", Traits = [UnitTrait.MachineOfWar] };
        scene.ResetAllProgressions();
        Assert.Equal((true, false), (scene._unitProgression._GetUnit!("ram").IsMachineOfWar(), scene._unitProgression._GetUnit!("nobody").IsMachineOfWar()));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void AScenesMenusLeadToOneScreen(bool isThere)
    {
        using World world = new(new(100, 100));
        List<LoadingPopup> prepared = [];
        var place = new SceneObject("Place", typeof(RectTransform)).Transform;
        // A menu around an existing popup is prepared at once, while one made from the type alone
        // is prepared at the first Get.
        var menu = isThere ? BaseTest.CreateTestMenu(new SceneObject("Popup", typeof(RectTransform)).Add<LoadingPopup>(), prepared.Add) : BaseTest.CreateTestExternalMenu<LoadingPopup>(prepared.Add);
        Assert.Equal((isThere, isThere ? 1 : 0), (menu.IsInstantiated(), prepared.Count));
        var screen = menu.Get(place);
        // The second Get must return the same screen without preparing it again, and the screen
        // must hang under the place given, also when it was created elsewhere.
        Assert.Equal((screen, screen, place), (menu.Get(place), Assert.Single(prepared), screen!.Transform.Parent));
        menu.Unload();
        Assert.Equal((null, "Unknown"), (menu.Get(place), menu.LogHint()));
    }

    /// <summary>It lasts for three steps of a second each.</summary>
    [Theory, InlineData("goes on", 3), InlineData("is stopped", 1), InlineData("ends with all others", 1)]
    public void AScenesRoutinesAreItsOwn(string what, int expected)
    {
        using World world = new(new(100, 100));
        var (scene, steps) = ((BaseTest)GalleryTests.New("battle_unit_drafting_test"), 0);
        var began = BaseTest.GetRealtimeSinceStartup();
        var routine = scene.StartChildCoroutine(Count());
        world.Wait(0.5f);
        if (what == "is stopped") scene.StopCoroutine(routine);
        if (what == "ends with all others") scene.StopAllCoroutines();
        world.Wait(2.4f);
        // The waits add up to 2.9 seconds, so the steps at 0, 1 and 2 seconds have run; stopped
        // after 0.5 seconds, only the first has. On the scene's clock the 2.9 seconds show as
        // 2000, not 2900.
        Assert.Equal((expected, 2000), (steps, BaseTest.GetRealtimeSinceStartup() - began));

        System.Collections.IEnumerator Count()
        {
            while (steps < 3)
            {
                steps++;
                yield return new WaitSeconds(1);
            }
        }
    }

    /// <summary>What testers compare with what they see.</summary>
    [Theory]
    [InlineData("shopscreen", ShopScreenPage.NewOffers, "Offer "), InlineData("answers", AnswersPage.Alone, "Result at 0 will be "), InlineData("campaignscreen", CampaignScreenPage.Midway, "Start level ")]
    public void ScenesLogWhatTheyAreAbout(string page, string state, string expected)
    {
        using World world = new(new(540, 960));
        var isLogged = false;
        // Subscribed before Begin so that lines logged while the page opens count too; a match,
        // once found, is kept.
        world.Logged += (_, text, _) => isLogged |= text.StartsWith(expected, StringComparison.Ordinal);
        var menus = ((MenuPage)GalleryTests.New(page)).Begin(state);
        world.Wait(2);
        // Here the line has to be brought about by tapping levels. The choice is random, so taps
        // repeat until it appears, at most 300 times.
        if (page == "campaignscreen")
            for (var i = 0; i < 300 && !isLogged; i++) menus.campaignScreen.Get()!.Debug_TapRandomLevelButton();
        Assert.True(isLogged);
    }
}
