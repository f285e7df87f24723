/*
 * Checks what a battle leaves behind: the experience and the list of the heroes, the stars, and
 * the turns left for a quick victory. The first two tests play a short real battle and hand its
 * state to GameModeSourceTool.GetUnitsResults; the others give plain numbers to the rules.
 */
using KalnBattle;
using KalnBattle.Tests;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public class BattleResultTests
{
    /// <summary>100 of enemy power are worth 10: a third for being there, for kills, and for health taken.</summary>
    [Theory]
    [InlineData(true, true, 9, 2)]
    [InlineData(true, false, 0, 0)]
    [InlineData(false, true, 0, 0)]
    [InlineData(true, true, 0, 2, "Champion:borrowed")]
    public void HeroesGainExperienceForWhatTheyDid(bool canGrow, bool calculateXp, int fighter, int other, string id = "Champion")
    {
        Battle battle = new();
        battle.Define(id);
        Piece[] heroes = [battle.Add(id, Battle.You, 4, 2), battle.Add(Battle.You, 1, 1)];
        // With 1 health and no armor the enemy falls to one blow, so the fighter gets the kill and
        // all the health taken. Each third of 10 is about 3.33. Presence is shared by two, about
        // 1.67 each, which gives the other 2, and the fighter's 8.33 becomes 9. A borrowed hero
        // gets 0 without changing the other's share.
        var enemy = battle.Add(Battle.Foe, 4, 3, unit => (unit.Power, unit.Health, unit.Armor) = (100, 1, 0));
        battle.Start();
        battle.Attack(heroes[0], enemy);
        Assert.False(enemy.IsAlive);

        var model = Fake<IUnitModel>.New().On("GetXp", _ => new UnitXp { HasNextLevel = canGrow }).On("GetProperties", _ => new UnitProperties()).Object;
        var results = GameModeSourceTool.GetUnitsResults(
            battle.State, new NullLogger(), [.. heroes.Select(hero => hero.Entity)], [enemy.Entity], null, null, Fake<IUnitProgression>.New().On("GetUnit", _ => model).Object, null,
            calculateXp);
        Assert.Equal([fighter, other], GameModeSourceTool.GetXpGained(results.Heroes).Values);
    }

    /// <summary>Only a hero who was deployed twice is a fault.</summary>
    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 1)]
    public void AHeroWhomABannerCallsAgainCountsOnceAsThePlayersOwn(bool isCalled, int errors)
    {
        Battle battle = new();
        battle.Configuration.Abilities.Add(TriggeredAbilityType.PowerUp_HeroSpawn, new AbilityConfiguration(AbilityConstantType.heroId, "Champion"));
        battle.Define("Champion", unit => unit.Traits.Add(UnitTrait.Hero));
        var own = battle.Add("Champion", Battle.You, 4, 4);
        if (!isCalled) battle.Add("Champion", Battle.You, 1, 1);
        battle.Add(Battle.Foe, 4, 8);
        battle.Add(Battle.Foe, 2, 8);
        battle.Add(Battle.Environment, 4, 5, unit => (unit.Traits, unit.PassiveAbilities, unit.Weapons) = ([UnitTrait.Steppable], [TriggeredAbilityType.PowerUp_HeroSpawn], []));
        battle.Start();
        // The step onto the banner at 4/5 calls a second Champion, while in the other case one was
        // deployed from the start.
        if (isCalled) battle.Move(own, 4, 5);
        var twin = battle.State.GetAllWith<UnitComponent>().Single(unit => unit.GetUnitId() == "Champion" && unit != own.Entity);

        var log = Fake<IKalnLogger>.New();
        var results = GameModeSourceTool.GetUnitsResults(
            battle.State, log.Object, isCalled ? [twin, own.Entity] : [own.Entity, twin], [], null, null, Fake<IUnitProgression>.New().On("GetUnit", _ => null).Object, null, calculateXp: false);
        Assert.Equal((own.Id, errors), (Assert.Single(results.Heroes).UnitEntityId, log.Calls.Count));
    }

    /// <summary>
    /// Two fallen leave 3 - 2 = 1 star. Three would leave none, but the last star is kept.
    /// </summary>
    [Theory, InlineData(0, 3), InlineData(2, 1), InlineData(3, 1)]
    public void EachFallenHeroCostsAStarButNotTheLast(int fallen, int stars) =>
        Assert.Equal(stars, BattleResults.GetStars([.. Enumerable.Range(0, 5).Select(hero => new UnitEndResult { IsDead = hero < fallen })]));

    [Theory]
    [InlineData(3, 0, 3)]
    [InlineData(3, 1, 3)]
    [InlineData(3, 3, 1)]
    [InlineData(3, 4, 0)]
    [InlineData(0, 1, null)]
    public void AQuickVictoryEndsWithItsLastTurn(int turns, int started, int? left)
    {
        // The turn that is running still counts as left: of 3 turns, 3 remain after the first has
        // started, 1 after the third and 0 after the fourth. A limit of 0 means that there is no
        // quick victory, which gives null, and null is not in time.
        var remaining = new CampaignLightningVictory([new() { lightningVictory = turns }]).TurnsRemaining(0, started);
        Assert.Equal((left, left >= 1), (remaining, ALightingVictory.IsInTime(remaining)));
        // That of an event is the same for all its battles, and never none.
        Assert.Equal(left ?? 0, new CampaignEventLightningVictory(turns).TurnsRemaining(7, started));
    }
}
