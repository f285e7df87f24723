/*
 * Each test builds a small battle on the grid, lets an effect act on its units and compares the
 * stats they then show with plain numbers. Where an ability has numbers, Configure sets them
 * before units are placed, and helpers from AbilityBench such as With, Of and AddEffect describe
 * the units and attach the effects. The effect then arrives through the ability when the battle
 * starts or is attached by hand. Moves, strikes, ended rounds or removal of the effect follow, so
 * the tests cover how a bonus ends as well as how it begins.
 */
namespace KalnBattle.Tests;

/// <summary>Effects that change stats: of whom, by how much, and when.</summary>
public class StatEffectTests : AbilityBench
{
    /// <summary>
    /// Does nothing to the configuration. It lets a row without a trait pass the same kind of
    /// argument as the others.
    /// </summary>
    private static readonly Action<UnitConfiguration> _anybody = _ => { };

    /// <summary>
    /// The effect belongs to a unit at (4, 4). A friend stands beside it, one that suits the effect and one that does not, one that suits it
    /// further away, and an enemy that would.
    /// </summary>
    [Theory]
    [InlineData(EffectType.BodjitForceField, TriggeredAbilityType.BodjitForceField, StatType.FixedArmor, "extraArmor 3 5", "", true, 1)]
    [InlineData(EffectType.FirstAmongTraitors_ExtraDmg, TriggeredAbilityType.FirstAmongTraitors, StatType.Attack, "extraDmg 3 5", "Chaos", false, 1)]
    [InlineData(EffectType.LionHelm_ExtraBlockDamage, TriggeredAbilityType.LionHelm, StatType.BlockDamage, "blockDmg 3 5, blockChance 1 1, range 2", "", true, 2)]
    [InlineData(EffectType.LionHelm_ExtraBlockChance, TriggeredAbilityType.LionHelm, StatType.BlockChance, "blockChance 3 5, blockDmg 1 1, range 2", "Umbrathi", false, 2)]
    [InlineData(EffectType.RitesOfBattle_ExtraDmgDominion, TriggeredAbilityType.RitesOfBattle, StatType.Attack, "extraDmg 0 0, extraDmg_2 3 5", "Dominion", false, 1)]
    [InlineData(EffectType.Spotter_ExtraDmg_Effect, TriggeredAbilityType.Spotter, StatType.Attack, "extraDmg 3 5, range 2", "HeavyWeapon", false, 2)]
    [InlineData(EffectType.SummaryExecution_Effect, TriggeredAbilityType.SummaryExecution, StatType.Attack, "extraDmg 0 0, extraDmg_2 3 5", "BattleFatigue", false, 9)]
    public void FriendsGainByTheLevelOfTheAbility(
        EffectType effect, TriggeredAbilityType ability, StatType stat, string numbers, string trait, bool helpsAnybody, int range)
    {
        // Two values after a name are for levels 1 and 2. The owner is added at level 2, so 5 is
        // expected and a gain of 3 would mean the wrong level was read. Rows with "0 0" silence
        // the first number, so that only extraDmg_2 can raise the stat.
        Configure(ability, numbers);
        // The text is tried as a trait first and as a faction second, so a name found in both
        // counts as a trait. A name found in neither makes Enum.Parse throw, and a misspelt row
        // fails instead of testing nothing.
        var suits = Enum.TryParse<UnitTrait>(trait, out var unitTrait) ? With(unitTrait) : trait != "" ? Of(Enum.Parse<UnitFaction>(trait)) : _anybody;
        var owner = Battle.Add(Battle.You, 4, 4, With(ability, level: 2));
        var (near, other) = (Battle.Add(Battle.You, 4, 5, suits), Battle.Add(Battle.You, 4, 3));
        var (far, enemy) = (Battle.Add(Battle.You, 4, 6, suits), Battle.Add(Battle.Foe, 5, 4, suits));
        Battle.Start();
        // Some of these abilities have already given the owner the effect by now. It is added by
        // hand only when it is missing, so no row starts with it twice.
        if (owner.Entity.GetOwnedEffect(Battle.State, effect) == null) Battle.Run(DSL.AddDynamicStatModifierEffect(DSL.Owner, effect, stat), owner);
        // The array reads the stats at once, while the effect is on. A lazy query would read them
        // after the removal below, and each difference would be 0.
        int[] with = [.. Units().Select(unit => unit.Stat(stat))];
        Battle.Run(DSL.RemoveEffect(DSL.Owner, effect), owner);
        // Differences are compared, so the stats a unit has anyway do not matter. For
        // LionHelm_ExtraBlockChance, which helps only those that suit it and reaches 2 tiles, the
        // expected list is 0, 5, 0, 5, 0: the owner itself and the enemy gain nothing.
        Assert.Equal([0, 5, helpsAnybody ? 5 : 0, range > 1 ? 5 : 0, 0], Units().Select((unit, i) => with[i] - unit.Stat(stat)));

        // The order must match the expected list above, which is compared by position.
        IEnumerable<Piece> Units() => [owner, near, other, far, enemy];
    }

    /// <summary>
    /// The limit is 50 percent of health and includes the limit itself. From 100 health, 49 damage
    /// leaves 51 and no bonus, and one more point leaves 50 and brings the full 7.
    /// </summary>
    [Theory]
    [InlineData(EffectType.VisionsOfHeresy_ExtraPierceMelee, TriggeredAbilityType.VisionsOfHeresy)]
    [InlineData(EffectType.AnvilShield_BlockChanceBelowHealthCap, TriggeredAbilityType.AnvilShield)]
    public void TheBadlyWoundedGain(EffectType effect, TriggeredAbilityType ability)
    {
        Configure(ability, "healthPct 50");
        var unit = Battle.Add(Battle.You, 4, 4);
        Battle.Run(DSL.AddStaticStatModifierEffectToOwner(effect, StatType.BlockChance, DSL.Direct(7)), unit);
        Battle.Strike(unit, unit, 49);
        Assert.Equal(0, unit.Stat(StatType.BlockChance));
        Battle.Strike(unit, unit, 1);
        Assert.Equal(7, unit.Stat(StatType.BlockChance));
    }

    /// <summary>
    /// The bonus comes and goes with a period of two rounds: half of 8 armour makes 12, and block
    /// chance goes from 0 to 30.
    /// </summary>
    [Fact]
    public void AHiveNodeIsStrongInEveryOtherRound()
    {
        Configure(TriggeredAbilityType.ReinforcedHiveNode, "extraArmorPct 50, blockChance 30");
        // Adding the two delegates makes one that runs both on the same configuration, first the
        // ability and then the armour.
        var node = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.ReinforcedHiveNode) + (unit => unit.FixedArmor = 8));
        Battle.Start();
        var first = State();
        Battle.EndRound();
        var second = State();
        Battle.EndRound();
        // The third round must look like the first. The next check sorts the two states, so it
        // holds whether the node is strong in the first round or in the second.
        Assert.Equal(first, State());
        Assert.Equal([(8, 0), (12, 30)], new[] { first, second }.Order());

        (int, int) State() => (node.Stat(StatType.FixedArmor), node.Stat(StatType.BlockChance));
    }

    /// <summary>What is whole stays as it is.</summary>
    [Theory, InlineData(15, 17), InlineData(20, 22)]
    public void BetterCriticalHitsAreRoundedUp(int damage, int better)
    {
        Configure(TriggeredAbilityType.ActOfFaithAbility, "extraCritChance 20, extraCritDmgPct 10");
        var unit = Battle.Add(Battle.You, 4, 4, configuration => configuration.CritDamage = damage);
        AddEffect(EffectType.ActOfFaith_Effect, unit, unit, turns: 1);
        // Ten percent of 15 is 1.5, and 16.5 becomes 17. Ten percent of 20 is exactly 2, which
        // must give 22 and not 23.
        Assert.Equal((20, better), (unit.Stat(StatType.CriticalChance), unit.Stat(StatType.CriticalDamage)));
        // The effect was given for one turn, so a single ended round takes both bonuses away.
        Battle.EndRound();
        Assert.Equal((0, damage), (unit.Stat(StatType.CriticalChance), unit.Stat(StatType.CriticalDamage)));
    }

    /// <summary>
    /// Movement is 3 without the effect. Two orders make 4 and not 5, and one removal leads back to
    /// 3, so no second copy stays behind.
    /// </summary>
    [Fact]
    public void AMarchAddsOneStepHoweverOftenItIsOrdered()
    {
        var unit = Battle.Add(Battle.You, 4, 4);
        AddEffect(EffectType.RelentlessMarch_Effect, unit, unit);
        AddEffect(EffectType.RelentlessMarch_Effect, unit, unit);
        Assert.Equal(4, unit.Movement);
        Battle.Run(DSL.RemoveEffect(DSL.Owner, EffectType.RelentlessMarch_Effect), unit);
        Assert.Equal(3, unit.Movement);
    }

    /// <summary>
    /// The bonus is 15 percent of the health left at the moment, rounded down, on top of 10 damage.
    /// At 100 health it is 15, at 65 it is 9.75 and counts as 9, and at 40 it is 6.
    /// </summary>
    [Fact]
    public void DamageFollowsHealth()
    {
        Configure(TriggeredAbilityType.Hypermorph, "healthPct 15");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.Hypermorph));
        Battle.Start();
        Assert.Equal(10 + 15, unit.Damage);
        Battle.Strike(unit, unit, 35);
        Assert.Equal(10 + 9, unit.Damage);
        Battle.Strike(unit, unit, 25);
        Assert.Equal(10 + 6, unit.Damage);
    }

    /// <summary>
    /// The rows fit half the number of ended rounds, rounded up, with a least range of 1: three
    /// rounds give 2 and five give 3. The range is checked twice, through CalculateRange and
    /// through the armour of units in a real battle.
    /// </summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(2, 1)]
    [InlineData(3, 2)]
    [InlineData(4, 2)]
    [InlineData(5, 3)]
    public void AContagionSpreadsWithTime(int turns, int range)
    {
        Assert.Equal(range, ContagionsOfOshpel_ArmorReduction_Effect.CalculateRange(turns));
        Configure(TriggeredAbilityType.ContagionsOfOshpel_AddEffect, "armorReduction -10, armorReduction2 -50");
        Battle.Add(Battle.Foe, 4, 0, With(UnitTrait.ContagionsOfOshpel));
        // One unit stands at each distance from 1 to 4 from the carrier. ToArray matters because
        // the query adds units as it runs, and reading it again would add them again.
        var units = Enumerable.Range(1, 4).Select(distance => Battle.Add(Battle.You, 4, distance, unit => unit.FixedArmor = 100)).ToArray();
        Battle.Start();
        for (var i = 0; i < turns; i++) Battle.EndRound();
        // With a range of 2 the armour must read 90, 90, 100, 100. The larger reduction of 50
        // stays out of it, as there is only one carrier.
        Assert.Equal(Enumerable.Range(1, 4).Select(distance => distance <= range ? 90 : 100), units.Select(unit => unit.Stat(StatType.FixedArmor)));
    }

    /// <summary>
    /// Two carriers in reach use the second number, so armour falls to 50 and not to 40, which the
    /// sum of both numbers would give. When one of them moves out of reach the first number applies
    /// again, and when both are gone the armour is whole.
    /// </summary>
    [Fact]
    public void SeveralContagionsAreWorseThanOneButDoNotAddUp()
    {
        Configure(TriggeredAbilityType.ContagionsOfOshpel_AddEffect, "armorReduction -10, armorReduction2 -50");
        var unit = Battle.Add(Battle.You, 4, 4, configuration => configuration.FixedArmor = 100);
        var first = Battle.Add(Battle.Foe, 4, 5, With(UnitTrait.ContagionsOfOshpel));
        var second = Battle.Add(Battle.Foe, 4, 3, With(UnitTrait.ContagionsOfOshpel));
        Battle.Start();
        Assert.Equal(50, unit.Stat(StatType.FixedArmor));
        Battle.Move(second, 4, 0);
        Assert.Equal(90, unit.Stat(StatType.FixedArmor));
        Battle.Move(first, 4, 8);
        Assert.Equal(100, unit.Stat(StatType.FixedArmor));
    }

    /// <summary>
    /// A null trait stands for a unit without protection, which loses 20 percent of its 100 armour.
    /// Each of the three traits keeps the armour whole.
    /// </summary>
    [Theory]
    [InlineData(null, 80)]
    [InlineData(UnitTrait.Mechanical, 100)]
    [InlineData(UnitTrait.Immune, 100)]
    [InlineData(UnitTrait.ContagionsOfOshpel, 100)]
    public void ContaminatedGroundSpoilsArmourForARound(UnitTrait? trait, int armor)
    {
        var unit = Battle.Add(Battle.You, 4, 4, configuration =>
        {
            configuration.FixedArmor = 100;
            if (trait is { } protection) configuration.Traits.Add(protection);
        });
        Battle.Start();
        Battle.Runner.InternalBattleQuery.AddOrSetEffectConfig(EffectConfigType.ContaminatedArmorReductionPct, 20);
        Battle.AddEffect(Battle.Tile(4, 5), EffectType.Contaminated, turns: 9);
        // Standing beside the contaminated tile costs nothing. The loss comes only with the step
        // onto it.
        Assert.Equal(100, unit.Stat(StatType.FixedArmor));
        Battle.Move(unit, 4, 5);
        Assert.Equal(armor, unit.Stat(StatType.FixedArmor));
        // The tile is contaminated for 9 turns, longer than this test runs, so the unit has to
        // leave it before its armour can recover.
        Battle.Move(unit, 4, 4);
        Battle.EndRound();
        Battle.EndRound();
        Assert.Equal(100, unit.Stat(StatType.FixedArmor));
    }

    [Fact]
    public void ADroneStrikesFirstWithTheNumbersOfItsMaster()
    {
        // The drone's own damage of 4 differs from the 10 of its master, so the checks can tell
        // whose numbers are in use.
        Battle.Define("Drone", unit => unit.Damage = 4);
        var master = Battle.Add(Battle.You, 4, 4, unit => unit.CritDamage = 6);
        var enemy = Battle.Add(Battle.Foe, 4, 6);
        Battle.Run(DSL.Spawn(DSL.Owner, DSL.Get(Battle.Tile(4, 5)), "Drone", default), master);
        var drone = Battle.Tile(4, 5).GetUnit(Battle.State)!;
        Battle.Run(
            DSL.AddEffect(EffectType.RK36SniperDroneSquad_InitialDmg, null, DSL.Get(drone))
            & DSL.AddEffect(EffectType.RK36SniperDroneSquad_ResetInitialDmg, null, DSL.Get(drone)),
            master);
        Assert.Equal((10, 6), Numbers());
        // The master is the acting unit, but the drone is named as the attacker. It is therefore
        // the drone's first strike that ends the borrowed numbers and brings back its own 4 and 0.
        Battle.Run(DSL.AttackWithAttackDamage(DSL.Get(drone), DSL.Target, DSL.Direct(1), ActiveAbilityType.None), master, enemy);
        Assert.Equal((4, 0), Numbers());

        (int, int) Numbers() => (drone.GetStat(StatType.Attack, StatPart.Current), drone.GetStat(StatType.CriticalDamage, StatPart.Current));
    }

    [Fact]
    public void TheHiveKeepsItsOwnAwake()
    {
        var carrier = Battle.Add(Battle.You, 4, 4, With(UnitTrait.Synapse));
        Piece[] covered = [Battle.Add(Battle.You, 4, 5, With(UnitTrait.BattleFatigue)), Battle.Add(Battle.You, 4, 6, Of(UnitFaction.Vharrids))];
        // Each of these units misses one condition: the first has neither the trait nor the
        // faction, the second is three tiles away, the third carries Synapse itself, and the last
        // is an enemy.
        Piece[] others =
        [
            Battle.Add(Battle.You, 5, 4), Battle.Add(Battle.You, 4, 7, With(UnitTrait.BattleFatigue)),
            Battle.Add(Battle.You, 3, 4, Of(UnitFaction.Vharrids) + With(UnitTrait.Synapse)), Battle.Add(Battle.Foe, 4, 3, With(UnitTrait.BattleFatigue)),
        ];
        AddEffect(EffectType.Synapse_Effect, carrier, carrier);
        Assert.All(covered, unit => Assert.True(unit.Has(EffectType.IgnoreBattleFatigue)));
        Assert.All(others, unit => Assert.False(unit.Has(EffectType.IgnoreBattleFatigue)));
        // The protection follows the position. A unit that leaves the reach of the carrier loses
        // it at once, without waiting for the round to end.
        Battle.Move(covered[0], 7, 5);
        Assert.False(covered[0].Has(EffectType.IgnoreBattleFatigue));
    }
}
