/*
 * Checks which tile StrikingPlaces picks for a unit that wants to use an attack or ability on
 * another. Each test places units, starts the battle, calls FindBest with actor, target and kind
 * of action, and then judges the returned tile, either by its exact place or by its distance to
 * the target. Units and abilities are configured before Start, while effects on tiles are added
 * after it.
 */
namespace KalnBattle.Tests;

public class StrikingPlacesTests
{
    /// <summary>The hero comes from 1/4 and strikes the enemy at 4/4.</summary>
    /// <param name="weapons">The range of each and how often it strikes.</param>
    /// <param name="others">Where more enemies stand.</param>
    [Theory]
    [InlineData("1x1", "", null, "", "3/5")]
    [InlineData("1x1", "2/6 3/6", null, "", "3/4")]
    [InlineData("1x1", "", EffectType.HereWeCome_PendingTarget, "3/5", "3/4")]
    [InlineData("1x1", "", EffectType.Fire, "3/5", "3/4")]
    [InlineData("1x1", "", EffectType.Contaminated, "3/5", "3/4")]
    [InlineData("1x1", "", EffectType.Contaminated, "3/5", "3/5", UnitTrait.Mechanical)] // whom it does nothing to
    [InlineData("1x1", "", EffectType.TunnelingHorror_PendingSummon, "2/5", "3/4")] // strikes all around
    [InlineData("2x1", "", null, "", "2/4")]
    [InlineData("2x1", "", EffectType.Thorns_DefenseReduction, "2/4", "2/3")] // a swamp
    [InlineData("2x1", "2/3", null, "", "2/5")]
    [InlineData("2x1 1x3", "2/6 3/6", null, "", "3/4")] // the harder blow, though it is more dangerous there
    public void OfPlacesForTheSameBlowTheSafestOneIsMeant(string weapons, string others, EffectType? mark, string marked, string expected, UnitTrait? trait = null)
    {
        var battle = new Battle();
        var hero = battle.Add(Battle.You, 1, 4, unit =>
        {
            if (trait is { } given) unit.Traits.Add(given);
            // A weapon is written as range, x and hits, one digit each. "2x1 1x3" is a weapon of
            // range 2 that strikes once and one without a range that strikes three times. Range 1
            // becomes null, which stands for a blow from beside the target.
            unit.Weapons =
            [
                .. weapons.Split(' ').Select(weapon => new WeaponProfile { DamageProfileType = DamageProfileType.Physical, Hits = weapon[2] - '0', Range = weapon[0] == '1' ? null : weapon[0] - '0' }),
            ];
        });
        var target = battle.Add(Battle.Foe, 4, 4);
        foreach (var other in others.Split(' ', StringSplitOptions.RemoveEmptyEntries)) battle.Add(Battle.Foe, other[0] - '0', other[2] - '0');
        battle.Start();
        // The tile must exist before it can carry an effect, so this follows Start. Nine turns
        // keep the effect from running out during the test.
        if (mark is { } effect) battle.AddEffect(battle.Tile(marked[0] - '0', marked[2] - '0'), effect, turns: 9);

        var place = new StrikingPlaces(battle.Runner).FindBest(hero.Entity, target.Entity, hero.Entity.GetNormalAttackType());

        // Without marks or more enemies the answer is 3/5, so the cases that mark 3/5 show whether
        // the effect drives the hero to 3/4.
        Assert.Equal(expected, place!.TileToPosition().ToString());
        // The search only proposes a place, and the hero must still stand where he began.
        Assert.Equal("1/4", hero.Place);
    }

    /// <summary>He gains health, where others whom an ability is meant for lose it.</summary>
    [Fact]
    public void AWoundedFriendIsReachedToBeHelped()
    {
        var battle = new Battle();
        battle.Configuration.Abilities.Add(ActiveAbilityType.InspiredToGreatness, AbilityBench.Numbers("hpToHeal 5, hpToHeal_2 20"));
        var helper = battle.Add(Battle.You, 1, 4, unit => unit.ActiveAbilities = [ActiveAbilityType.InspiredToGreatness]);
        // With 50 of 100 health there is something to heal.
        var friend = battle.Add(Battle.You, 4, 4, unit => (unit.Health, unit.RemainingHealth) = (100, 50));
        battle.Add(Battle.Foe, 8, 8);
        battle.Start();

        var place = new StrikingPlaces(battle.Runner).FindBest(helper.Entity, friend.Entity, ActiveAbilityType.InspiredToGreatness);

        // Any tile beside the friend will do, so the test does not depend on which of them is
        // chosen.
        Assert.Equal(1, battle.Runner.InternalBattleQuery.GetDistance(place, friend.Entity.GetMainTile(battle.State)));
    }

    /// <summary>Shots set the friend beside the target on fire. One who would die of it is spared by a blow from beside the target.</summary>
    [Theory]
    [InlineData(900, true)]
    [InlineData(20, false)]
    public void AShooterDoesNotStrikeByHandToSpareAFriendSomeHarm(int friendsHealth, bool isShot)
    {
        var battle = new Battle();
        // The fire deals 35, which a friend with 900 health survives and one with 20 does not.
        battle.Configuration.Abilities.Add(TriggeredAbilityType.FireOfAbsolution, AbilityBench.Numbers("chance 50, nrOfHits 1, dmg 35"));
        var hero = battle.Add(Battle.You, 3, 6, unit =>
        {
            (unit.Movement, unit.Damage) = (3, 58);
            unit.PassiveAbilities.Add(TriggeredAbilityType.FireOfAbsolution);
            unit.Weapons = [new() { DamageProfileType = DamageProfileType.Projectile, Hits = 3, Range = 3 }, new() { DamageProfileType = DamageProfileType.Physical, Hits = 1 }];
        });
        battle.Add(Battle.You, 4, 3, unit => (unit.Health, unit.RemainingHealth) = (900, friendsHealth));
        // With 88 health left the target outlasts a single blow of 58, while three shots come to
        // 174 before armour, so striking by hand gives up real damage.
        var target = battle.Add(Battle.Foe, 5, 3, unit => (unit.Health, unit.RemainingHealth) = (300, 88));
        battle.Add(Battle.Foe, 0, 0);
        battle.Start();

        var place = new StrikingPlaces(battle.Runner).FindBest(hero.Entity, target.Entity, hero.Entity.GetNormalAttackType());

        // A distance above 1 means that the hero shoots, as a blow is struck from the next tile.
        Assert.Equal(isShot, battle.Runner.InternalBattleQuery.GetDistance(place, target.Entity.GetMainTile(battle.State)) > 1);
    }
}
