/*
 * Checks abilities that trigger on a unit's attack or on what another unit does: extra hits,
 * effects left behind, a further attack, stacks that move or grow. A test sets numbers with
 * Configure, places units on the battle grid, attacks or raises an event, then compares health,
 * effects or flags. Configuration and units live in the inherited Battle, and xUnit builds a new
 * instance for each test case, so cases start apart. Most expectations are sums: units start at
 * 100 health, a plain attack takes 10, and the configured follow-up takes a different amount, so
 * the remainder shows who was struck by what.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>What units add to their own attacks and abilities, and to those of others.</summary>
public class FollowUpAbilityTests : AbilityBench
{
    /// <summary>
    /// Equal minimum and maximum leave nothing to chance, and 7 differs from the 10 of a plain
    /// attack: 90 means attacked only, 93 follow-up only, 83 both.
    /// </summary>
    private const string Strong = "minDmg 7, maxDmg 7, nrOfHits 1";

    /// <summary>
    /// Runs before each test case. A profile is registered for every damage type, so Line may be
    /// given any of them. With the fire tile setting at zero, the expected healths consist of
    /// attack damage only.
    /// </summary>
    public FollowUpAbilityTests()
    {
        foreach (var type in Enum.GetValues<DamageProfileType>()) Battle.Configuration.Damage.DamageProfiles.Add(type, new(type, 0, null));
        Battle.Configuration.Abilities.Add(ActiveAbilityType.Brem_NormalAttack, new AbilityConfiguration { AttackRangeType = AttackRangeType.Normal });
        Configure(TriggeredAbilityType.EnvFireTileDamage, "hpPct 0");
    }

    /// <summary>An attacker with a sword and a bow, its target at (4, 4), an enemy next to both, and one behind the target.</summary>
    private (Piece Attacker, Piece[] Enemies) Line(TriggeredAbilityType ability, bool isRanged, DamageProfileType profile = DamageProfileType.Physical)
    {
        // Row 3 puts the attacker one tile from the target and row 2 two tiles away. Both weapons
        // are always carried, so distance and the Ranged trait are what differ between the two
        // cases. The order of the returned enemies matters, because tests address them by index:
        // target, neighbour, the one behind.
        var attacker = Battle.Add(Battle.You, 4, isRanged ? 2 : 3, With(ability) + (unit =>
        {
            unit.Weapons = [new() { DamageProfileType = profile, Hits = 1 }, new() { DamageProfileType = profile, Hits = 1, Range = 4 }];
            if (isRanged) unit.Traits.Add(UnitTrait.Ranged);
        }));
        return (attacker, [Battle.Add(Battle.Foe, 4, 4), Battle.Add(Battle.Foe, 5, 4), Battle.Add(Battle.Foe, 4, 5)]);
    }

    /// <param name="inMelee">What remains of the target, the enemy next to both, and the one behind the target.</param>
    /// <param name="fromAfar">The same when the attacker shoots.</param>
    [Theory]
    [InlineData(TriggeredAbilityType.Ignivane, Strong, "90 100 100", "90 100 93")]
    [InlineData(TriggeredAbilityType.LightImUp, Strong + ", range 9, damageProfile Physical", "83 100 100", "83 100 100")]
    [InlineData(TriggeredAbilityType.MassiveReapingTalons, Strong, "90 93 100", "90 100 100")]
    [InlineData(TriggeredAbilityType.FireOfAbsolution, "dmg 7 8, nrOfHits 1, chance 0", "90 100 100", "90 93 93")]
    [InlineData(TriggeredAbilityType.VisionsOfHeresy, Strong + ", range 1, extraPierceRatio 0 0, healthPct 0", "83 100 100", "83 100 100")]
    [InlineData(TriggeredAbilityType.LegacyOfCombat, Strong + ", minDmg_2 9, maxDmg_2 9, nrOfHits_2 1", "83 93 100", "90 100 100")]
    [InlineData(TriggeredAbilityType.Shrapnel, Strong + ", nrOfProjectiles 6", "90 100 100", "90 93 93")]
    public void AnAttackHitsHarder(TriggeredAbilityType ability, string numbers, string inMelee, string fromAfar)
    {
        // The melee run gets an instance of its own, because both runs configure the same ability
        // and place enemies on the same tiles. Sharing one battle would also carry the damage of
        // the first run into the second.
        Assert.Equal(inMelee, new FollowUpAbilityTests().Attack(ability, numbers, isRanged: false));
        Assert.Equal(fromAfar, Attack(ability, numbers, isRanged: true));
    }

    /// <summary>
    /// Returns the healths in the order of Line, for example "83 93 100" when the target took 10 +
    /// 7, its neighbour 7 and the last one nothing.
    /// </summary>
    private string Attack(TriggeredAbilityType ability, string numbers, bool isRanged)
    {
        Configure(ability, numbers);
        var (attacker, enemies) = Line(ability, isRanged);
        Battle.Attack(attacker, enemies[0]);
        return string.Join(' ', enemies.Select(enemy => enemy.Health));
    }

    /// <summary>
    /// Rows expecting false repeat an ability in melee that leaves its effect only when the
    /// attacker shoots.
    /// </summary>
    [Theory]
    [InlineData(TriggeredAbilityType.LordOfTempests, false, EffectType.Ice, true)]
    [InlineData(TriggeredAbilityType.PsychicStalk, true, EffectType.Fire, true)]
    [InlineData(TriggeredAbilityType.PsychicStalk, false, EffectType.Fire, false)]
    [InlineData(TriggeredAbilityType.SuppressiveFire, true, EffectType.Pinned, true)]
    [InlineData(TriggeredAbilityType.SuppressiveFire, false, EffectType.Pinned, false)]
    [InlineData(TriggeredAbilityType.StructuralAnalyser, true, EffectType.Lumivex, true)]
    [InlineData(TriggeredAbilityType.StructuralAnalyser, false, EffectType.Lumivex, false)]
    [InlineData(TriggeredAbilityType.Neuroparasite, false, EffectType.Neuroparasite, true)]
    [InlineData(TriggeredAbilityType.Ignivane, true, EffectType.Fire, true)]
    public void AnAttackLeavesSomething(TriggeredAbilityType ability, bool isRanged, EffectType effect, bool expected)
    {
        Configure(ability, Strong + ", extraDmg 0 0, dmgReduction 0 0, extraDmgPct 0 0");
        var (attacker, enemies) = Line(ability, isRanged, DamageProfileType.Psychic);
        Battle.Attack(attacker, enemies[0]);
        // The effect may sit on the unit or on the tile beneath it, and either counts. Inactive
        // tile effects are included as well.
        Assert.Equal(expected, enemies[0].Has(effect) || enemies[0].Entity.GetMainTile(Battle.State)!.HasEffect(Battle.State, effect, onlyActive: false));
    }

    [Fact]
    public void TheMarkOfAnAnnihilatorMovesOn()
    {
        var (attacker, enemies) = Line(TriggeredAbilityType.MasterAnnihilator, isRanged: false);
        // The second pass is the real check: the new target must carry the mark and the first must
        // have lost it, since the list of marked enemies has to hold exactly one.
        foreach (var enemy in enemies[..2])
        {
            Battle.Attack(attacker, enemy);
            Assert.Equal([enemy], enemies.Where(other => other.Has(EffectType.MasterAnnihilator_extraHit)));
        }
    }

    [Fact]
    public void HitsThatADeadTargetDoesNotNeedGoToAnother()
    {
        Configure(TriggeredAbilityType.LightImUp, "minDmg 7, maxDmg 7, nrOfHits 3, range 9, damageProfile Physical");
        var (attacker, enemies) = Line(TriggeredAbilityType.LightImUp, isRanged: false);
        // Leaves the target at 15. The attack brings it to 5, the first extra hit of 7 kills it,
        // and the remaining two go to the others, whichever they pick, hence the sum of 200 - 14.
        Battle.Strike(attacker, enemies[0], 85);
        Battle.Attack(attacker, enemies[0]);
        Assert.Equal((false, 200 - 2 * 7), (enemies[0].IsAlive, enemies[1].Health + enemies[2].Health));
    }

    [Fact]
    public void AllHitsAfterAnAttackAreEquallyHard()
    {
        Configure(TriggeredAbilityType.LightImUp, "minDmg 1, maxDmg 4, nrOfHits 20, range 9, damageProfile Physical");
        var (attacker, enemies) = Line(TriggeredAbilityType.LightImUp, isRanged: false);
        Battle.Attack(attacker, enemies[0]);
        // One roll serves all 20 hits, so the loss is 10 + 20 times a value from 1 to 4: a roll of
        // 3 leaves 100 - 10 - 60 = 30.
        Assert.Contains(enemies[0].Health, new[] { 70, 50, 30, 10 });
    }

    [Fact]
    public void ABigTargetIsRatherStruckAgain()
    {
        Configure(TriggeredAbilityType.LegacyOfCombat, Strong + ", minDmg_2 9, maxDmg_2 9, nrOfHits_2 1");
        var (attacker, enemies) = Line(TriggeredAbilityType.LegacyOfCombat, isRanged: false);
        var big = Battle.Add(Battle.Foe, 4, 2, With(UnitTrait.BigTarget));
        Battle.Add(Battle.You, 0, 0); // still has its turn
        Battle.Attack(attacker, enemies[0]);
        // With a big target beside the attacker, the second set of numbers applies: one hit of 9
        // on the big unit, and nothing extra for the other two.
        Assert.Equal((90, 100, 91), (enemies[0].Health, enemies[1].Health, big.Health));
        Battle.Attack(attacker, enemies[0]);
        // The second attack takes its plain 10 but brings no further extra hit, so the big unit
        // stays at 91.
        Assert.Equal((80, 91), (enemies[0].Health, big.Health));
    }

    [Theory]
    [InlineData(1, 2, 4, 4 + 2)]
    [InlineData(3, 2, 4, 4)]
    [InlineData(1, 1, 4, 4)]
    public void InACrowdThereAreMoreHits(int distance, int others, int hits, int struck)
    {
        Configure(TriggeredAbilityType.GetStuckIn, "chance 0, chance_2 100");
        var attacker = Battle.Add(Battle.You, 4, 4 - distance, With(TriggeredAbilityType.GetStuckIn));
        var enemy = Battle.Add(Battle.Foe, 4, 4);
        foreach (var (column, row) in new[] { (5, 4), (3, 4) }.Take(others)) Battle.Add(Battle.Foe, column, row, Of(UnitFaction.Grukks));
        Hit(attacker, enemy, hits: hits);
        // Without extra hits the loss must be exact: 4 hits leave 60. With them, 6 hits are only a
        // minimum, so health may be 40 or lower.
        Assert.True(enemy.Health <= 100 - 10 * struck && (struck > hits || enemy.Health == 100 - 10 * struck), $"{enemy.Health}");
    }

    [Fact]
    public void ATailStrikesOneOfThoseBesideIt()
    {
        Configure(TriggeredAbilityType.PrehensilePincerTail, Strong);
        var (attacker, enemies) = Line(TriggeredAbilityType.PrehensilePincerTail, isRanged: false);
        Battle.Attack(attacker, enemies[0]);
        // The tail may pick the target or its neighbour, so only their sum is fixed; the enemy
        // behind must stay untouched.
        Assert.Equal((200 - 10 - 7, 100), (enemies[0].Health + enemies[1].Health, enemies[2].Health));
    }

    [Fact]
    public void AMindReachesAnother()
    {
        Configure(TriggeredAbilityType.ThessikExtraAttack, "extraDmgPct 50");
        var (attacker, enemies) = Line(TriggeredAbilityType.ThessikExtraAttack, isRanged: true, DamageProfileType.Psychic);
        Battle.Attack(attacker, enemies[0]);
        // Half of the 10 damage, 5, lands on one of the other two, so their healths are summed.
        Assert.Equal((90, 195), (enemies[0].Health, enemies[1].Health + enemies[2].Health));
    }

    /// <summary>Friends that are no part of Chaos are struck, too.</summary>
    [Theory]
    [InlineData(UnitTrait.Chaos, 80, 100)]
    [InlineData(UnitTrait.Hero, 180, 0)]
    public void AFanaticStrikesAgainWhomeverItCan(UnitTrait trait, int health, int friendsHealth)
    {
        Configure(TriggeredAbilityType.DeathToTheFalseSovereign, "chance 100");
        var attacker = Battle.Add(Battle.You, 4, 3, With(TriggeredAbilityType.DeathToTheFalseSovereign));
        var (enemy, friend) = (Battle.Add(Battle.Foe, 4, 4), Battle.Add(Battle.You, 5, 4, With(trait)));
        Battle.Attack(attacker, enemy);
        // A friendsHealth of 0 means that the second strike may fall on either unit, so only the
        // total is checked: 200 - 2 * 10 = 180. Otherwise both blows must land on the enemy,
        // leaving 80 and an unhurt friend.
        Assert.Equal(health, friendsHealth > 0 ? enemy.Health : enemy.Health + friend.Health);
        if (friendsHealth > 0) Assert.Equal(friendsHealth, friend.Health);
    }

    [Fact]
    public void WhoeverHasNotMovedAttacksOnceMore()
    {
        var unit = Battle.Add(Battle.You, 4, 3, With(TriggeredAbilityType.RapidFire));
        var enemy = Battle.Add(Battle.Foe, 4, 4);
        Battle.Attack(unit, enemy);
        // The first attack uses up the move but leaves the turn open; only the second closes it.
        Assert.True(unit.Entity.HasFlag(UnitFlag.Moved));
        Assert.False(unit.Entity.HasFlag(UnitFlag.TurnFinished));
        Battle.Attack(unit, enemy);
        Assert.True(unit.Entity.HasFlag(UnitFlag.TurnFinished));
    }

    [Theory]
    [InlineData(0, 3)]
    [InlineData(2, 5)]
    public void VengeanceGoesOverToWhoeverIsRepaired(int level, int expected)
    {
        var mechanic = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.SerathonsBlessing));
        var machine = Battle.Add(Battle.You, 4, 5, With(UnitTrait.Mechanical));
        // Damages the machine first, so that the repair has something to restore.
        Battle.Strike(machine, machine, 20);
        AddVengeance(mechanic, 3);
        if (level > 0) AddVengeance(machine, level);
        Battle.Run(DSL.Repair(DSL.Owner, DSL.Target, DSL.Direct(5), ActiveAbilityType.Repair), mechanic, machine);
        // The levels add up, 2 + 3 = 5, and the mechanic keeps none.
        Assert.Equal((0, expected), (Level(mechanic, EffectType.MachineVengeance), Level(machine, EffectType.MachineVengeance)));
    }

    private void AddVengeance(Piece unit, int level) => Battle.Run(
        DSL.AddEffect(
            EffectType.MachineVengeance, DSL.Direct(new AbilityStateReference(1)), DSL.Owner, DSL.Owner,
            new AddEffectBehaviourOptions { StartLevel = DSL.Direct(level) }),
        unit);

    /// <summary>
    /// A missing effect counts as level 0, so callers need not tell it from an absent one.
    /// </summary>
    private int Level(Piece unit, EffectType type) => unit.Entity.GetOwnedEffect(Battle.State, type)?.GetEffectLevel() ?? 0;

    [Theory]
    [InlineData(UnitTrait.Hero, null, 2)]
    [InlineData(UnitTrait.Hero, UnitTrait.MachineOfWar, 0)]
    [InlineData(UnitTrait.NPC, null, 0)]
    public void FuryGrowsWithTheDeedsOfHeroes(UnitTrait trait, UnitTrait? other, int level)
    {
        Configure(TriggeredAbilityType.FuelledByFury, "extraDmg 1 1, hp 1 1");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.FuelledByFury));
        var hero = Battle.Add(Battle.You, 4, 5, With([trait, .. other is { } more ? new[] { more } : []]));
        var enemy = Battle.Add(Battle.Foe, 4, 6);
        for (var i = 0; i < 2; i++) Raise(EventTriggerType.UnitPostAbility, hero, enemy, ActiveAbilityType.HereWeCome);
        // The plain attack must not count: two other abilities and this one give level 2, not 3.
        Raise(EventTriggerType.UnitPostAbility, hero, enemy, ActiveAbilityType.Brem_NormalAttack);
        Assert.Equal(level, Level(unit, EffectType.FuelledByFury_ExtraDamage));
    }
}
