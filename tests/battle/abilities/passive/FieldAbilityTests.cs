/*
 * Checks the abilities that act on neighbours, tiles and new units when their owner moves,
 * attacks, is hurt, dies, is stepped on or begins a turn. The tests set numbers with Configure,
 * place units on the inherited Battle, and cause the event either by playing it (Move, Attack,
 * EndRound) or directly through Hit, Raise or Run. Numbers are lists by level, as in "hpToHeal 5
 * 8", and most owners have level 2, so the second number is the one expected. Tests of turn starts
 * call Start once the units stand, because the first turn already sets those abilities off. The
 * small helpers at the top read tiles and units afresh from the current state.
 */
using System.Globalization;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>What units do for friends, to enemies and to the ground when they move, attack, are hurt, step on something or begin their turn.</summary>
public class FieldAbilityTests : AbilityBench
{
    private Piece AddEnemy(int column, int row, Action<UnitConfiguration>? configure = null) => Battle.Add(Battle.Foe, column, row, configure);

    /// <summary>
    /// The maximum stays as it is, so a wounded unit can be healed. These actions are joined with +
    /// and run one after the other on the same configuration.
    /// </summary>
    private static Action<UnitConfiguration> Wounded(int health = 50) => unit => unit.RemainingHealth = health;

    /// <summary>With a level of 2, so that numbers for single levels show.</summary>
    private static Action<UnitConfiguration> Has(TriggeredAbilityType type, params UnitTrait[] traits) => With(type, 2, traits);

    /// <summary>
    /// The result is null for an empty tile. It is the unit standing there now, so it must be read
    /// again after a move, a death or a spawn.
    /// </summary>
    private IEntity? On(int column, int row) => Battle.Tile(column, row).GetUnit(Battle.State);

    /// <summary>
    /// Effects that are present but not active count as well, which makes the checks for absence
    /// stricter.
    /// </summary>
    private bool IsOn(int column, int row, EffectType effect) => Battle.Tile(column, row).HasEffect(Battle.State, effect, onlyActive: false);

    /// <summary>
    /// One running number covers the whole board: the quotient is the column and the remainder the
    /// row. With a size of 9, number 40 is tile (4, 4).
    /// </summary>
    private int CountTilesWith(EffectType effect) =>
        Enumerable.Range(0, Battle.Size * Battle.Size).Count(i => IsOn(i / Battle.Size, i % Battle.Size, effect));

    /// <summary>
    /// An empty tile gives an empty string, so expected ids can be compared without a check for
    /// null.
    /// </summary>
    private string Kind(int column, int row) => On(column, row)?.GetUnitId().ToString() ?? "";

    // After a move to (4, 4), beside a friend and an enemy

    [Theory]
    [InlineData(TriggeredAbilityType.HaveARefill, "hpToHeal 5 8", UnitTrait.Drunk, 58, 50, 50)]
    [InlineData(TriggeredAbilityType.HaveARefill, "hpToHeal 5 8", UnitTrait.Flying, 50, 50, 50)]
    [InlineData(TriggeredAbilityType.EternalBond, "hpToHeal 5 8, unitId Unit2", UnitTrait.Flying, 50, 50, 58)]
    [InlineData(TriggeredAbilityType.EternalBond, "hpToHeal 5 8, unitId Unit3", UnitTrait.Flying, 50, 50, 50)]
    [InlineData(TriggeredAbilityType.BladeSpin, "minDmg 3 7, maxDmg 3 7, extraDmg 9 9", UnitTrait.Flying, 50, 43, 50)]
    [InlineData(TriggeredAbilityType.BombsAway, "minDmg 3 7, maxDmg 3 7", UnitTrait.Flying, 50, 43, 50)]
    [InlineData(TriggeredAbilityType.Harmonize, "", UnitTrait.Flying, 50, 50, 50)]
    [InlineData(TriggeredAbilityType.MendSteed, "hpToSteal 3 6", UnitTrait.Summon, 44, 40, 56)] // the summon attacks by itself
    [InlineData(TriggeredAbilityType.MendSteed, "hpToSteal 3 6", UnitTrait.Flying, 50, 50, 50)]
    public void AMoveBringsHealthOrTakesIt(TriggeredAbilityType ability, string numbers, UnitTrait trait, int friends, int enemys, int own)
    {
        // The rows come in pairs that differ in one condition: a trait or the named unit decides
        // whether the healing of 8 happens. The blade takes 7 without its extra damage, as there
        // is no darkness here. The steed draws 6 from the summon, 50 to 44, and gains them, 50 to
        // 56.
        Configure(ability, numbers);
        var unit = Battle.Add(Battle.You, 4, 2, Has(ability) + Wounded());
        var friend = Battle.Add(Battle.You, 4, 5, With(trait) + Wounded());
        var enemy = AddEnemy(5, 4, Wounded());
        Battle.Add(Battle.You, 0, 0); // keeps the turn from ending
        Battle.Move(unit, 4, 4);
        // The friend and the enemy are both next to the tile where the move ends, so each ability
        // has one of either kind in reach.
        Assert.Equal((friends, enemys, own), (friend.Health, enemy.Health, unit.Health));
    }

    /// <summary>
    /// Health is levelled between the two who have the ability: 20 and 100 become 60 each. The
    /// third unit is also adjacent but lacks the ability and keeps its 100.
    /// </summary>
    [Fact]
    public void ThoseInHarmonyShareHealthAndArmor()
    {
        var unit = Battle.Add(Battle.You, 4, 2, Has(TriggeredAbilityType.Harmonize) + Wounded(20) + (configuration => configuration.Armor = 10));
        var friend = Battle.Add(Battle.You, 4, 5, Has(TriggeredAbilityType.Harmonize));
        var stranger = Battle.Add(Battle.You, 4, 3);
        Battle.Move(unit, 4, 4);
        Assert.Equal((60, 60, 100), (unit.Health, friend.Health, stranger.Health));
    }

    /// <summary>
    /// The enemy in the light loses 5, the one on the dark tile 5 + 9 = 14.
    /// </summary>
    [Fact]
    public void DarknessMakesASpinningBladeWorse()
    {
        Configure(TriggeredAbilityType.BladeSpin, "minDmg 5, maxDmg 5, extraDmg 9");
        var unit = Battle.Add(Battle.You, 4, 2, With(TriggeredAbilityType.BladeSpin));
        var (lit, dark) = (AddEnemy(4, 5), AddEnemy(5, 4));
        Battle.AddEffect(Battle.Tile(5, 4), EffectType.Darkness, turns: 9);
        Battle.Move(unit, 4, 4);
        Assert.Equal((95, 86), (lit.Health, dark.Health));
    }

    [Fact]
    public void ArmorIsRepairedForFriendsAndStolenFromEnemies()
    {
        Configure(TriggeredAbilityType.ArmorSmith, "armorToRepair 3 4");
        Configure(TriggeredAbilityType.IronAssembly, "armorToSteal 3 4");
        // At 100 percent the armour absorbs the whole hit, so the 6 damage below comes off the
        // armour and not off the health.
        Battle.Configuration.Damage.ArmorPercentage = 100;
        static void Armored(UnitConfiguration unit) => unit.Armor = 10;
        var smith = Battle.Add(Battle.You, 4, 2, Has(TriggeredAbilityType.ArmorSmith));
        var thief = Battle.Add(Battle.You, 0, 0, Has(TriggeredAbilityType.IronAssembly) + Armored);
        var friend = Battle.Add(Battle.You, 4, 5, Armored);
        var enemy = AddEnemy(0, 3, Armored);
        Hit(enemy, friend, damage: 6);
        Battle.Move(smith, 4, 4);
        // The hit leaves 4 of 10 armour, and the smith of level 2 repairs 4, which makes 8.
        Assert.Equal(8, friend.Armor);
        Battle.Move(thief, 0, 2);
        // What the thief gains is what the enemy loses: 4 each, from 10 to 14 and to 6.
        Assert.Equal((14, 6), (thief.Armor, enemy.Armor));
    }

    /// <summary>
    /// The move ends beside two fires, while a third burns 3 tiles away and must stay as it is.
    /// </summary>
    [Fact]
    public void SlushFreezesWhatItCanAndGrowsWithIt()
    {
        Configure(TriggeredAbilityType.Slush, "extraDmg 2 3");
        var unit = Battle.Add(Battle.You, 4, 2, Has(TriggeredAbilityType.Slush));
        AddEnemy(8, 8);
        foreach (var (column, row) in new[] { (4, 5), (5, 4), (4, 7) }) Battle.AddEffect(Battle.Tile(column, row), EffectType.Fire, turns: 9);
        Battle.Move(unit, 4, 4);
        (int, int)[] tiles = [(4, 4), (4, 5), (5, 4), (4, 7)];
        Assert.Equal([true, true, true, false], tiles.Select(tile => IsOn(tile.Item1, tile.Item2, EffectType.Ice)));
        // Two frozen fires bring 3 damage each on top of 10. The tile under the unit turns to ice
        // too but adds nothing.
        Assert.Equal(16, unit.Damage);
        // The ice takes the place of the fire; the two do not lie on one tile together.
        Assert.False(IsOn(4, 5, EffectType.Fire));
    }

    /// <summary>Two trenches that nothing joins are as good as one against the open field, and whoever stands beside somebody in his trench strikes as if there were none.</summary>
    [Theory]
    [InlineData("1 2 3 4 5", 1, 20)]
    [InlineData("1 2 4 5", 1, 14)]
    [InlineData("5", 1, 14)]
    [InlineData("4 5", 4, 20)]
    [InlineData("5", 4, 14)]
    public void ATrenchProtectsFromBlowsThatDoNotRunThroughIt(string rows, int from, int damage)
    {
        // The setting is negative because it is added as a change: 20 damage less 30 percent is
        // 14.
        Battle.Configuration.Damage.TrenchReductionPercentage = -30;
        Configure(TriggeredAbilityType.Trench, "");
        // The tile type has to be known before tiles of the board refer to it by id.
        Battle.Configuration.Tiles.Add(new("Trench", [TriggeredAbilityType.Trench], WalkableType.Walkable, []));
        // The first index is the column and the second the row, so trenches run along column 4,
        // where both units stand. "1 2 3 4 5" joins attacker and enemy and gives 20; the gap in "1
        // 2 4 5" brings the protection back and gives 14.
        foreach (var row in rows.Split(' ')) Battle.Configuration.Board.Tiles[4].Tile[int.Parse(row, CultureInfo.InvariantCulture)].TileId = "Trench";
        var (attacker, enemy) = (Battle.Add(Battle.You, 4, from), AddEnemy(4, 5));
        Battle.Start();
        Hit(attacker, enemy, 20);
        Assert.Equal(100 - damage, enemy.Health);
    }

    /// <summary>
    /// The first move darkens one tile, the one it ends on. After the second move three tiles are
    /// dark, so earlier darkness stays and the new tile is added.
    /// </summary>
    [Fact]
    public void DarknessSpreadsAroundABanner()
    {
        Configure(TriggeredAbilityType.Nightbanner, "range 2, dmg 5, hpReduction 4");
        var unit = Battle.Add(Battle.You, 4, 2, With(TriggeredAbilityType.Nightbanner));
        AddEnemy(8, 8);
        Battle.Move(unit, 4, 4);
        Assert.Equal((true, 1), (IsOn(4, 4, EffectType.Darkness), CountTilesWith(EffectType.Darkness)));
        // A unit that has moved needs a new turn before it can move again.
        Battle.EndRound();
        Battle.Move(unit, 4, 5);
        Assert.Equal((true, 3), (IsOn(4, 5, EffectType.Darkness), CountTilesWith(EffectType.Darkness)));
    }

    /// <summary>
    /// The place of the patient counts, not that of the healer in the far corner. The patient 2
    /// tiles from the banner gets 10 - 4 = 6, the one 3 tiles away the full 10. The healer pays 6
    /// once, for the first of them.
    /// </summary>
    [Fact]
    public void HealersOfTheEnemyFeelTheBanner()
    {
        Configure(TriggeredAbilityType.Nightbanner, "range 2, dmg 5 6, hpReduction 3 4");
        Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.Nightbanner));
        var (healer, near, far) = (AddEnemy(0, 0), AddEnemy(4, 6, Wounded()), AddEnemy(4, 7, Wounded()));
        // The heal is run directly, so neither the range nor the turn of the healer gets in the
        // way.
        foreach (var patient in new[] { near, far }) Battle.Run(DSL.Heal(DSL.Owner, DSL.Target, DSL.Direct(10)), healer, patient);
        Assert.Equal((56, 60, 94), (near.Health, far.Health, healer.Health));
    }

    [Theory]
    [InlineData(TriggeredAbilityType.EggLayingRed, 1)]
    [InlineData(TriggeredAbilityType.EggLayer, 2)]
    [InlineData(TriggeredAbilityType.Lifeblossom, 2)]
    public void SomeLeaveOthersBehindThem(TriggeredAbilityType ability, int level)
    {
        // The configuration names the egg under two keys, so one string can serve abilities that
        // read different ones.
        Configure(ability, "unitToSpawn Egg, unitId Egg");
        // The egg carries a levelled ability for one reason: its level shows which level the
        // spawned unit was given.
        Battle.Define("Egg", With(TriggeredAbilityType.Parry));
        var unit = Battle.Add(Battle.You, 4, 2, Has(ability));
        AddEnemy(8, 8);
        Battle.Move(unit, 4, 4);
        Assert.Equal("Egg", Kind(4, 2));
        // The level of the egg is checked where it should follow the owner's level of 2; the first
        // case leaves it open.
        if (level > 1) Assert.Equal(level, On(4, 2)!.GetAbilityState(TriggeredAbilityType.Parry)!.Value.Level.GetValue());
    }

    /// <summary>
    /// Both abilities want the tile that the unit has just left, and it can hold a single egg. The
    /// move must still complete.
    /// </summary>
    [Fact]
    public void OneEggLiesWhereTwoWouldBeLaid()
    {
        Configure(TriggeredAbilityType.EggLayingRed, "unitToSpawn Egg");
        Configure(TriggeredAbilityType.EggLayingBlue, "unitToSpawn Egg");
        Battle.Define("Egg");
        var unit = Battle.Add(Battle.You, 4, 2, With(TriggeredAbilityType.EggLayingRed) + With(TriggeredAbilityType.EggLayingBlue));
        AddEnemy(8, 8);
        Battle.Move(unit, 4, 4);
        Assert.Equal("Egg", Kind(4, 2));
    }

    /// <summary>
    /// The ability is set off by hand with the landing tile as the caster's tile, so the unit
    /// itself does not move. The enemy on that tile loses 8 and has to be somewhere else
    /// afterwards.
    /// </summary>
    [Fact]
    public void ALandingCrushesWhoCannotGetAway()
    {
        Configure(TriggeredAbilityType.FatalLandingAbility, "dmg 5 8");
        var unit = Battle.Add(Battle.You, 4, 2, Has(TriggeredAbilityType.FatalLandingAbility));
        var enemy = AddEnemy(4, 5);
        Battle.Runner.OperationProcessor.EvaluateAbilities(EventTriggerType.PreUnitMove, new AbilityEntities(
            caster: unit.Entity, actor: unit.Entity, target: unit.Entity, casterTiles: [Battle.Tile(4, 5)]));
        Settle();
        Assert.Equal(92, enemy.Health);
        Assert.NotEqual("4/5", enemy.Place);
    }

    // With a regular attack from (4, 4) on an enemy at (4, 5), with another behind it at (4, 6) and a third beside both at (5, 5)

    [Theory]
    [InlineData(TriggeredAbilityType.Skewer, "dmg 5 8", "90 92 100")]
    [InlineData(TriggeredAbilityType.ForceOfNature, "dmg 5 8, hpToHeal 1 1", "90 100 92|90 92 100")]
    [InlineData(TriggeredAbilityType.Grenadier, "nrOfProjectilesMin 6, nrOfProjectilesMax 6, minDmg 3 7, maxDmg 3 7", "90 93 93")]
    [InlineData(TriggeredAbilityType.DragonSlashRed, "", "90 100 100", EffectType.Bleeding)]
    [InlineData(TriggeredAbilityType.PoisonPuffer, "extraDmg 2 5", "85 100 100", EffectType.Poisoned)]
    public void AnAttackDoesMore(TriggeredAbilityType ability, string numbers, string health, EffectType? effect = null)
    {
        // Alternatives in the expected health are separated by a bar, for an ability that may
        // strike either of the two other enemies. The grenadier throws six but hits each of the
        // two once, for 7.
        Configure(ability, numbers);
        // The bleeding has numbers of its own, apart from those of the ability that causes it.
        Configure(TriggeredAbilityType.BleedingDamage, "hpPct 20");
        var unit = Battle.Add(Battle.You, 4, 4, Has(ability));
        Piece[] enemies = [AddEnemy(4, 5), AddEnemy(4, 6), AddEnemy(5, 5)];
        // The machine is the counterexample: the same attack must not make it bleed or poison it.
        var machine = AddEnemy(4, 3, With(UnitTrait.Mechanical));
        Hit(unit, enemies[0]);
        // A plain hit leaves 90. The poison ability adds its 5 during the hit itself and leaves
        // 85, so the event for a finished attack is raised only where the hit alone showed no
        // extra damage.
        if (enemies[0].Health == 90) Raise(EventTriggerType.NormalAttack, unit, enemies[0]);
        Assert.Contains(string.Join(' ', enemies.Select(enemy => enemy.Health)), health.Split('|'));
        if (effect is not { } added) return;
        Assert.True(enemies[0].Has(added));
        Hit(unit, machine);
        Raise(EventTriggerType.NormalAttack, unit, machine);
        // Both ways of setting off the ability have been used on the machine by now, and neither
        // may leave the effect.
        Assert.False(machine.Has(added));
    }

    [Theory]
    [InlineData(TriggeredAbilityType.OnFire, EffectType.Fire)]
    [InlineData(TriggeredAbilityType.ThornyVines, EffectType.Vines)]
    [InlineData(TriggeredAbilityType.SpiderWeb, EffectType.SpiderWeb)]
    public void AttacksLeaveTheirMarksOnTheGround(TriggeredAbilityType ability, EffectType effect)
    {
        Configure(ability, "extraDmg 1, dmg 1");
        // The web on the ground takes its defence bonus from an ability of its own, which needs
        // numbers too.
        Configure(TriggeredAbilityType.SpiderWebDefenseBonus, "DefenseBonus 1");
        var unit = Battle.Add(Battle.You, 4, 4, With(ability));
        var enemy = AddEnemy(4, 5);
        Raise(EventTriggerType.NormalAttack, unit, enemy);
        // The count shows that the mark lies on the target's tile and on no other.
        Assert.Equal((true, 1), (IsOn(4, 5, effect), CountTilesWith(effect)));
    }

    [Fact]
    public void ACursedTouchWeakensAndTurnsSummons()
    {
        Configure(TriggeredAbilityType.CursedTouch, "unitToSpawn Shade, summonDmg 5 8, summonHp 20 30");
        Battle.Define("Shade");
        var unit = Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.CursedTouch));
        var (enemy, summon) = (AddEnemy(4, 5), AddEnemy(4, 3, With(UnitTrait.Summon)));
        Hit(unit, enemy);
        Assert.Equal((90, true, true), (enemy.Health, enemy.Has(EffectType.Cursed), IsOn(4, 5, EffectType.Darkness)));
        // The curse halves what the enemy deals: 5 instead of 10.
        Hit(enemy, unit);
        Assert.Equal(95, unit.Health);
        // A summon does not survive the touch, although the hit of 10 is far below its 100 health.
        // A shade with the numbers of level 2 takes its tile and fights for the owner.
        Hit(unit, summon);
        Assert.Equal((false, "Shade"), (summon.IsAlive, Kind(4, 3)));
        Assert.Equal((8, 30), (Now(On(4, 3)!, StatType.Attack), Now(On(4, 3)!, StatType.Health)));
        Assert.True(On(4, 3)!.IsFriend(unit.Entity, Battle.State));
    }

    /// <summary>
    /// The first friend is healed from 40 to 50. That passes 30 on to the second, who fills up from
    /// 80 to 100, and 30 back to the first, who reaches 80. The chain ends there, since the second
    /// is full. The friend in the corner has no contact and stays at 40.
    /// </summary>
    [Fact]
    public void HealsPassOnUntilNobodyBesideIsWounded()
    {
        Configure(TriggeredAbilityType.ForceOfNature, "dmg 5, hpToHeal 30");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.ForceOfNature));
        Piece[] friends = [Battle.Add(Battle.You, 4, 5, Wounded(40)), Battle.Add(Battle.You, 4, 6, Wounded(80)), Battle.Add(Battle.You, 0, 0, Wounded(40))];
        Battle.Run(DSL.Heal(DSL.Owner, DSL.Target, DSL.Direct(10)), unit, friends[0]);
        Settle();
        Assert.Equal([80, 100, 40], friends.Select(friend => friend.Health));
    }

    // When the owner is hurt or dies

    [Theory]
    [InlineData(TriggeredAbilityType.BeeSwarm, "dmg 5 8", 10, "92 100 100")]
    [InlineData(TriggeredAbilityType.ToadstoolSpores, "dmg 5 8", 10, "92 92 100")]
    [InlineData(TriggeredAbilityType.ToadstoolSpores, "dmg 5 8", 100, "92 92 100")]
    [InlineData(TriggeredAbilityType.SpiritBlades, "dmg 5 8, nrOfTargets 3", 100, "92 100 100")]
    [InlineData(TriggeredAbilityType.SpiritBlades, "dmg 5 8, nrOfTargets 3", 10, "100 100 100")]
    [InlineData(TriggeredAbilityType.Wreckage, "minDmg 5 8, maxDmg 5 8", 100, "92 92 100")]
    [InlineData(TriggeredAbilityType.Explosive, "minDmg 5 8, maxDmg 5 8, nrOfHits 2, damageProfile Physical", 100, "84 84 100")]
    [InlineData(TriggeredAbilityType.Volatile, "minDmg 5 8, maxDmg 5 8, nrOfHits 2, damageProfile Physical", 100, "100 100 100")]
    [InlineData(TriggeredAbilityType.Volatile, "minDmg 5 8, maxDmg 5 8, nrOfHits 2, damageProfile Physical", 900, "84 84 100")]
    public void HurtingSomeIsDangerous(TriggeredAbilityType ability, string numbers, int damage, string health)
    {
        // A damage of 10 only hurts the owner, 100 just kills it, and 900 kills it with plenty to
        // spare. The volatile unit bursts in the last case alone, and two hits of 8 then leave 84.
        Configure(ability, numbers);
        (Battle.Configuration.Damage.AllowOverkill, Battle.Configuration.Damage.OverkillDmgPctOfHealth) = (true, 100);
        var unit = Battle.Add(Battle.You, 4, 4, Has(ability));
        // The attacker and a friend stand beside the owner, another enemy 2 tiles away. This shows
        // which abilities strike friends as well and that none of them reaches the second row.
        Piece[] others = [AddEnemy(4, 5), Battle.Add(Battle.You, 4, 3), AddEnemy(4, 6)];
        Hit(others[0], unit, damage);
        Assert.Equal(damage < 100, unit.IsAlive);
        Assert.Equal(health, string.Join(' ', others.Select(other => other.Health)));
    }

    /// <summary>
    /// The owner is both attacker and victim here, so it loses the 10 of the hit and not 8 more.
    /// </summary>
    [Fact]
    public void BeesDoNotStingTheirOwner()
    {
        Configure(TriggeredAbilityType.BeeSwarm, "dmg 5 8");
        var unit = Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.BeeSwarm));
        AddEnemy(8, 8);
        Hit(unit, unit, 10);
        Assert.Equal(90, unit.Health);
    }

    /// <summary>
    /// The hit brings one swarm against the attacker, who drops to 92. If his own bees answered
    /// that, the first unit would fall below 90.
    /// </summary>
    [Fact]
    public void BeesDoNotAnswerBees()
    {
        Configure(TriggeredAbilityType.BeeSwarm, "dmg 5 8");
        var unit = Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.BeeSwarm));
        var other = AddEnemy(4, 5, Has(TriggeredAbilityType.BeeSwarm));
        Hit(other, unit, 10);
        Assert.Equal((90, 92), (unit.Health, other.Health));
    }

    /// <summary>
    /// The trait decides the damage of the mine: a summon loses 16, twice the 8 that others lose.
    /// The detonation reaches 16 in another way, with two hits of 8.
    /// </summary>
    [Theory]
    [InlineData(TriggeredAbilityType.LandMine, "dmg 5 8", UnitTrait.Flying, 92)]
    [InlineData(TriggeredAbilityType.LandMine, "dmg 5 8", UnitTrait.Summon, 84)]
    [InlineData(TriggeredAbilityType.SpikySting, "dmg 5 8", UnitTrait.Mounted, 92)]
    [InlineData(TriggeredAbilityType.Detonation, "minDmg 5 8, maxDmg 5 8, nrOfHits 2, damageProfile Physical", UnitTrait.Mounted, 84)]
    [InlineData(TriggeredAbilityType.LifeblossomSacrifice, "dmg 5 8, hpToHeal 1 1", UnitTrait.Mounted, 92)]
    public void ThingsThatEnemiesStepOnHurtThem(TriggeredAbilityType ability, string numbers, UnitTrait trait, int health)
    {
        Configure(ability, numbers);
        var thing = Battle.Add(Battle.You, 4, 4, Has(ability, UnitTrait.Steppable));
        // All the enemies are red as well, so their affinity is the same in each case and the
        // trait is what differs.
        var enemy = AddEnemy(4, 6, With(trait) + (unit => unit.Affinity = UnitAffinity.Red));
        Battle.Add(Battle.You, 0, 0);
        AddEnemy(8, 8);
        Battle.EndTurn(Battle.You);
        Battle.Move(enemy, 4, 4);
        // The thing is used up by the step, and the enemy survives and ends on its tile.
        Assert.Equal((false, "4/4", health), (thing.IsAlive, enemy.Place, enemy.Health));
    }

    [Theory]
    [InlineData(TriggeredAbilityType.LifeblossomSacrifice, UnitTrait.Mounted, 58, 10, 0)]
    [InlineData(TriggeredAbilityType.SupplyCrate, UnitTrait.Mounted, 58, 16, 4)]
    public void ThingsThatFriendsStepOnHelpThem(TriggeredAbilityType ability, UnitTrait trait, int health, int damage, int armor)
    {
        // One string holds the numbers of both abilities. The crate gives 8 health, 6 damage and 4
        // armour; the blossom reads just the healing.
        Configure(ability, "dmg 5 6, hpToHeal 5 8, hp 5 8, armor 3 4");
        Battle.Add(Battle.You, 4, 4, Has(ability, UnitTrait.Steppable));
        var friend = Battle.Add(Battle.You, 4, 6, With(trait) + Wounded());
        AddEnemy(8, 8);
        Battle.Move(friend, 4, 4);
        Assert.Equal((health, damage, armor), (friend.Health, friend.Damage, friend.Armor));
    }

    /// <summary>
    /// The first victim is exactly 2 tiles away and rises. The others fail on one condition each: 3
    /// tiles away, a summon, a friend.
    /// </summary>
    [Fact]
    public void SkeletonsRiseFromLivingEnemiesNearby()
    {
        Configure(TriggeredAbilityType.RaiseSkeletons, "range 2, unitToSpawn Skeleton, dmg 5 8, hp 20 30");
        Battle.Define("Skeleton");
        var unit = Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.RaiseSkeletons));
        Piece[] victims = [AddEnemy(4, 6), AddEnemy(4, 7), AddEnemy(4, 5, With(UnitTrait.Summon)), Battle.Add(Battle.You, 4, 3)];
        // Each victim has 100 health, so every strike kills.
        foreach (var victim in victims) Battle.Strike(unit, victim, 100);
        Assert.Equal(["Skeleton", "", "", ""], [Kind(4, 6), Kind(4, 7), Kind(4, 5), Kind(4, 3)]);
        Assert.Equal((8, 30), (Now(On(4, 6)!, StatType.Attack), Now(On(4, 6)!, StatType.Health)));
    }

    /// <summary>
    /// Two blows received and one attack made give three serpents, all with the numbers of level 2.
    /// </summary>
    [Fact]
    public void ASerpentComesForEveryBlow()
    {
        Configure(TriggeredAbilityType.SerpentsVengeance, "unitId Serpent, summonArmor 1 2, summonDmg 5 8, summonHp 20 30");
        Battle.Define("Serpent");
        var unit = Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.SerpentsVengeance));
        var enemy = AddEnemy(4, 5);
        Hit(enemy, unit);
        Hit(enemy, unit);
        Raise(EventTriggerType.NormalAttack, unit, enemy);
        var serpents = unit.Entity.GetChildrenUnits(Battle.State);
        Assert.Equal([(2, 8, 30), (2, 8, 30), (2, 8, 30)], serpents.Select(serpent => (
            Now(serpent, StatType.Armor), Now(serpent, StatType.Attack),
            Now(serpent, StatType.Health))));
    }

    /// <summary>
    /// The four who bring nothing die first, and the total must still be 0: one is not adjacent,
    /// one is a summon, one an object and one a friend. The adjacent enemy then adds 50.
    /// </summary>
    [Fact]
    public void LootersFindMoreBesideThem()
    {
        Configure(TriggeredAbilityType.LooterAbility, "lootMultiplierIncreasePct 50");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.LooterAbility));
        var near = AddEnemy(4, 5);
        Piece[] poor = [AddEnemy(4, 6), AddEnemy(5, 4, With(UnitTrait.Summon)), AddEnemy(3, 4, With(UnitTrait.Object)), Battle.Add(Battle.You, 4, 3)];
        foreach (var victim in poor) Battle.Strike(unit, victim, 100);
        Assert.All(poor, victim => Assert.False(victim.IsAlive));
        Assert.Equal(0, unit.Entity.GetComponent<UnitComponent>().LootMultiplierPct);
        Battle.Strike(unit, near, 100);
        Assert.Equal(50, unit.Entity.GetComponent<UnitComponent>().LootMultiplierPct);
    }

    [Fact]
    public void APilotSurvivesItsMachine()
    {
        (Battle.Configuration.Damage.AllowOverkill, Battle.Configuration.Damage.OverkillDmgPctOfHealth) = (true, 100);
        Configure(TriggeredAbilityType.EjectEject, "summonHp 20 30, objectHp 40 50, unitToSpawn Wreck");
        Battle.Define("Wreck");
        // The unit starts with two traits and an ability that belong to the machine, so the test
        // can see them go when the pilot gets out.
        var unit = Battle.Add(
            Battle.You, 4, 4, Has(TriggeredAbilityType.EjectEject, UnitTrait.Mechanical, UnitTrait.Hulking) + With(ActiveAbilityType.RocketBarrage));
        var enemy = AddEnemy(4, 5);
        // The damage is five times the health, and the surplus must not carry over to the pilot,
        // who keeps all of his 30.
        Hit(enemy, unit, damage: 500);
        Assert.Equal((true, 30, "Wreck"), (unit.IsAlive, unit.Health, Kind(4, 4)));
        Assert.Equal(50, Now(On(4, 4)!, StatType.Health));
        Assert.False(unit.Entity.HasTrait(UnitTrait.Mechanical) || unit.Entity.HasTrait(UnitTrait.Hulking));
        var abilities = unit.Entity.GetComponent<ActiveAbilityComponent>().Abilities.Select(ability => ability.AbilityName).ToArray();
        // The pilot gets a repair ability in exchange for the rockets of the machine.
        Assert.Contains(ActiveAbilityType.MechRepair, abilities);
        Assert.DoesNotContain(ActiveAbilityType.RocketBarrage, abilities);
        // The rescue works once; the next deadly hit is final.
        Hit(enemy, unit, damage: 100);
        Assert.False(unit.IsAlive);
    }

    [Fact]
    public void APilotSurvivesWhatKillsAtOnce()
    {
        Configure(TriggeredAbilityType.EjectEject, "summonHp 20 30, objectHp 40 50, unitToSpawn Wreck");
        Battle.Define("Wreck");
        var unit = Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.EjectEject));
        var enemy = AddEnemy(4, 5);
        // Killing directly goes past damage and health, so the rescue has to work for this way of
        // dying too and not just for hits.
        Battle.Run(DSL.AtomicGroup(DSL.Kill(DSL.Caster, DSL.Target, KillUnitBehaviourOptions.ForClearTile())), enemy, unit);
        Settle();
        Assert.Equal((true, 30, "Wreck"), (unit.IsAlive, unit.Health, Kind(4, 4)));
        Hit(enemy, unit, damage: 100);
        Assert.False(unit.IsAlive);
    }

    // Turns

    [Theory]
    [InlineData(TriggeredAbilityType.Regeneration, "hpToHeal 5 8", 58, 50)]
    [InlineData(TriggeredAbilityType.TreeAncientHeal, "hpToHeal 5 8", 50, 58)]
    [InlineData(TriggeredAbilityType.BurnedByLightAbility, "", 0, 50)]
    public void ATurnBeginsWithHealthOrWithout(TriggeredAbilityType ability, string numbers, int own, int friends)
    {
        // The start of the battle is also the start of your first turn, so one activation is
        // measured. The light takes 50, half of the maximum of 100, which is all that this wounded
        // unit has left.
        Configure(ability, numbers);
        AddEnemy(8, 8);
        var unit = Battle.Add(Battle.You, 4, 4, Has(ability) + Wounded());
        var friend = Battle.Add(Battle.You, 4, 5, Wounded());
        Battle.Start();
        Assert.Equal((own, friends), (unit.Health, friend.Health));
    }

    /// <summary>
    /// The first turn heals 50 to 58. Without use of the active ability the second turn heals to
    /// 66; with it, health stays at 58.
    /// </summary>
    [Theory]
    [InlineData(false, 66)]
    [InlineData(true, 58)]
    public void WhoeverUsesItsAbilityRegeneratesNoMore(bool isUsed, int health)
    {
        Configure(TriggeredAbilityType.Regeneration, "hpToHeal 5 8");
        Configure(ActiveAbilityType.RoyalFanfare, "extraDmg 1 1, extraChance 1 1");
        var unit = Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.Regeneration) + Wounded() + (unit => unit.ActiveAbilities = [ActiveAbilityType.RoyalFanfare]));
        Battle.Add(Battle.You, 4, 5);
        AddEnemy(8, 8);
        Battle.Start();
        if (isUsed) Battle.Use(unit, ActiveAbilityType.RoyalFanfare, unit);
        Battle.EndRound();
        Assert.Equal(health, unit.Health);
    }

    [Theory]
    [InlineData(false, 7)]
    [InlineData(true, 15)]
    public void LightTakesHalfOfTheHealth(bool isDark, int left)
    {
        // An odd health shows the rounding: half of 15 leaves 7.
        var unit = Battle.Add(Battle.You, 4, 4, configuration => configuration.Health = 15);
        AddEnemy(8, 8);
        Battle.Start();
        // The ability is added after the start so that the first turn does not burn the unit. The
        // round that follows then brings exactly one activation.
        Battle.Run(DSL.AddTriggeredAbility(DSL.Owner, TriggeredAbilityType.BurnedByLightAbility, new(1)), unit);
        // Darkness on the tile of the unit keeps the light away, and it has to last until the next
        // turn begins.
        if (isDark) Battle.AddEffect(Battle.Tile(4, 4), EffectType.Darkness, turns: 9);
        Battle.EndRound();
        Assert.Equal(left, unit.Health);
    }

    [Fact]
    public void StarsBurnRedAndBlackTwice()
    {
        Configure(TriggeredAbilityType.AuraOfTheStars, "minDmg 5 8, maxDmg 5 8");
        Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.AuraOfTheStars));
        // The index spreads the enemies over (3, 4), (4, 3) and (5, 4), all beside the owner. Red
        // and black lose 16, blue the plain 8.
        Piece[] enemies = [.. new[] { UnitAffinity.Red, UnitAffinity.Black, UnitAffinity.Blue }.Select((affinity, i) =>
            AddEnemy(3 + i, i == 1 ? 3 : 4, unit => unit.Affinity = affinity))];
        Battle.Start();
        Assert.Equal([84, 84, 92], enemies.Select(enemy => enemy.Health));
    }

    /// <summary>
    /// The inspired friend has 13 in your turns and 10 in the enemy's. The armed one keeps what it
    /// got and gains 20 more each turn: 30, then 50.
    /// </summary>
    [Fact]
    public void FriendsAreInspiredForATurnAndOneIsArmedForGood()
    {
        Configure(TriggeredAbilityType.InspiringPresence, "extraDmg 2 3");
        Configure(TriggeredAbilityType.TakeThis, "extraDmg 10 20");
        Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.InspiringPresence));
        Battle.Add(Battle.You, 0, 0, Has(TriggeredAbilityType.TakeThis));
        // Each owner has one friend next to it and the pairs are far apart, so the two bonuses do
        // not mix.
        Piece[] friends = [Battle.Add(Battle.You, 4, 5), Battle.Add(Battle.You, 0, 1)];
        AddEnemy(8, 8);
        Battle.Start();
        Assert.Equal([13, 30], friends.Select(friend => friend.Damage));
        Battle.EndTurn(Battle.You);
        Assert.Equal([10, 30], friends.Select(friend => friend.Damage));
        Battle.EndTurn(Battle.Foe);
        Assert.Equal([13, 50], friends.Select(friend => friend.Damage));
    }

    [Fact]
    public void WhoHoldsTheLineGetsArmor()
    {
        Configure(TriggeredAbilityType.HoldTheLine, "armor 3 4");
        var unit = Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.HoldTheLine));
        AddEnemy(8, 8);
        Battle.EndRound();
        Assert.Equal(4, unit.Armor);
        // A round with a move brings no armour, but the 4 earned before are kept.
        Battle.Move(unit, 4, 5);
        Battle.EndRound();
        Assert.Equal(4, unit.Armor);
    }

    [Theory]
    [InlineData(TriggeredAbilityType.DragonEggRed, 3)]
    [InlineData(TriggeredAbilityType.KelpwenNpcEggEvolution, 3)]
    [InlineData(TriggeredAbilityType.KelpwenEggEvolution, 3)]
    public void EggsHatchInTheirTime(TriggeredAbilityType ability, int turns)
    {
        // One string serves all three abilities, with numbers for the summoned unit that are
        // checked for just one of them.
        Configure(ability, "turns 3, unitToSpawn Dragon, summonDmg 5 8, summonHp 20 30, summonArmor 1 2");
        // Both ids contain the name that the test looks for, so it accepts either as the hatched
        // unit.
        Battle.Define("Dragon").Define("Dragon:1");
        Battle.Add(Battle.You, 4, 4, Has(ability));
        AddEnemy(8, 8);
        for (var i = 0; i < turns; i++)
        {
            // Checked before each round ends, so hatching too early fails as surely as hatching
            // too late.
            Assert.DoesNotContain("Dragon", Kind(4, 4));
            Battle.EndRound();
        }
        Assert.Contains("Dragon", Kind(4, 4));
        if (ability == TriggeredAbilityType.KelpwenEggEvolution)
            Assert.Equal((8, 30, 2), (Now(On(4, 4)!, StatType.Attack), Now(On(4, 4)!, StatType.Health), Now(On(4, 4)!, StatType.Armor)));
    }

    [Fact]
    public void WhoIsOffTheBoardGrowsUpOnceItIsBack()
    {
        Configure(TriggeredAbilityType.DragonEggRed, "turns 1, unitToSpawn Dragon");
        Battle.Define("Dragon");
        var egg = Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.DragonEggRed));
        Battle.Add(Battle.You, 0, 0);
        AddEnemy(8, 8);
        Battle.Start();
        // The egg leaves its tile without dying, so its time runs out while there is no place for
        // the dragon. It must wait, not vanish.
        Battle.Runner.OperationProcessor.RemoveUnitFromTiles(egg.Entity, removeTileFromUnit: true);
        Battle.EndRound();
        Assert.True(egg.IsAlive);
        // Back on another tile, it hatches there at the next turn and not where it was laid.
        Battle.Runner.OperationProcessor.SetUnitPosition(egg.Entity, Battle.Tile(4, 6), resetPreviousTile: true);
        Battle.EndRound();
        Assert.Contains("Dragon", Kind(4, 6));
    }

    [Fact]
    public void ZingersFireOncePlusOnceForEachRepair()
    {
        Configure(TriggeredAbilityType.Zinger, "range 3, minDmg 5 8, maxDmg 5 8");
        Configure(TriggeredAbilityType.VolatileRockets, "range 3, minDmg 5 8, maxDmg 5 8");
        var unit = Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.Zinger, UnitTrait.Mechanical));
        var rockets = Battle.Add(Battle.You, 0, 0, Has(TriggeredAbilityType.VolatileRockets));
        var (enemy, victim) = (AddEnemy(4, 6), AddEnemy(0, 2));
        Battle.Start();
        // At the start the first unit fires for 8, while the rockets stay silent until they are
        // destroyed.
        Assert.Equal((92, 100), (enemy.Health, victim.Health));
        Assert.True(IsOn(4, 6, EffectType.Fire));
        // The shot has set the tile on fire; clearing it keeps that fire out of the rest of the
        // test.
        Battle.Run(DSL.RemoveEffect(DSL.AllTiles(), EffectType.Fire), unit);
        // The repairs are raised for the other unit, yet the rockets count them, one more
        // projectile for each.
        Raise(EventTriggerType.UnitRepaired, unit, unit);
        Raise(EventTriggerType.UnitRepaired, unit, unit);
        Assert.Equal(2, rockets.Entity.GetAbilityStatModification(AbilityConstantType.nrOfProjectiles_2));
        Hit(enemy, rockets, damage: 100);
        // The 16 lost are two shots of 8, matching the two repairs counted.
        Assert.Equal(84, victim.Health);
    }

    [Fact]
    public void AGuardComesOnceAndStepsInFrontOfItsMaster()
    {
        Configure(TriggeredAbilityType.RoyalGuard, "unitId Guard, summonHp 20 30, summonDmg 5 8, summonArmor 0 0");
        Battle.Define("Guard", With(TriggeredAbilityType.RoyalGuard_Summon_Protect));
        var master = Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.RoyalGuard));
        var enemy = AddEnemy(4, 5);
        Battle.EndTurn(Battle.You);
        // The guard takes both the tile and the blow: it drops from 30 to 20, and the master keeps
        // 100.
        Battle.Attack(enemy, master);
        Assert.Equal("Guard", Kind(4, 4));
        var guard = On(4, 4)!;
        Assert.Equal((100, 20), (master.Health, Now(guard, StatType.Health)));
        // A further turn change must not bring a second guard while the first is alive.
        Battle.EndTurn(Battle.Foe);
        Assert.Single(master.Entity.GetChildrenUnits(Battle.State));
    }

    [Fact]
    public void AGuardJoinsInTheAttacksOfItsMaster()
    {
        Battle.Define("Guard", With(TriggeredAbilityType.RoyalGuard_Summon_Attack));
        var master = Battle.Add(Battle.You, 4, 4);
        var (enemy, other) = (AddEnemy(4, 5), AddEnemy(4, 3));
        // The guard is spawned with the master as its owner, next to the first enemy and away from
        // the second.
        Battle.Run(DSL.Spawn(DSL.Owner, DSL.Get(Battle.Tile(5, 5)), "Guard", default), master);
        // Raising the event deals no damage for the master, so the 10 lost by the enemy come from
        // the guard.
        Raise(EventTriggerType.NormalAttack, master, enemy);
        Raise(EventTriggerType.NormalAttack, master, other);
        Assert.Equal((90, 100), (enemy.Health, other.Health));
    }

    [Theory]
    [InlineData(TriggeredAbilityType.Kaln_ConcealAbility, EffectType.Kaln_Concealed)]
    [InlineData(TriggeredAbilityType.Camouflage, EffectType.Camouflage_DmgReduction)]
    public void SomeHideInBushes(TriggeredAbilityType ability, EffectType effect)
    {
        Configure(ability, "defensePct 30, dmgReduction 2");
        var unit = Battle.Add(Battle.You, 4, 2, With(ability));
        AddEnemy(8, 8);
        foreach (var row in new[] { 4, 5 }) Battle.AddEffect(Battle.Tile(4, row), EffectType.DryBush_DefenseBonus, turns: 99);
        Assert.Null(unit.Entity.GetOwnedEffect(Battle.State, effect));
        // The unit goes into a bush, on to the next, out into the open and back in, so the effect
        // has to survive a change of bushes, end outside and return.
        foreach (var (row, hides) in new[] { (4, true), (5, true), (7, false), (5, true) })
        {
            Battle.Move(unit, 4, row);
            Assert.Equal(hides, unit.Entity.GetOwnedEffect(Battle.State, effect) != null);
            // Camouflage raises evasion by its 30 percent while it lasts; the other ability hides
            // without it.
            Assert.Equal(hides && ability == TriggeredAbilityType.Camouflage ? 30 : 0, unit.Stat(StatType.EvasionChance));
            Battle.EndRound();
        }
    }

    [Fact]
    public void AMealMakesStronger()
    {
        Configure(TriggeredAbilityType.NomNom, "hp 5 20, armor 5 20, dmg 5 20");
        Configure(TriggeredAbilityType.Devour, "hpToHeal 5 8");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.NomNom, 2) + Wounded());
        // At level 2 each gain is capped at 20. Health 12 and armour 3 are taken over whole, of
        // the 30 damage just 20. The unit therefore gets 62 of 112 health, 3 armour and 30 damage.
        var meal = AddEnemy(4, 5, enemy => (enemy.Health, enemy.Armor, enemy.Damage) = (12, 3, 30));
        Piece friend = Battle.Add(Battle.You, 3, 4, With(UnitTrait.Summon)), enemy = AddEnemy(4, 3, With(UnitTrait.Summon));
        Battle.Run(DSL.TriggerAbility(DSL.Owner, TriggeredAbilityType.NomNom, caster: DSL.Owner, target: DSL.Target), unit, meal);
        Assert.Equal((62, 112, 3, 30), (unit.Health, unit.MaxHealth, unit.Armor, unit.Damage));

        var eating = (NomNomAbility)Battle.Runner.AbilitiesDatabase.GetTriggered(TriggeredAbilityType.NomNom)[0];
        // The enemy's summon comes before the friend's, although the friend was placed first.
        Assert.Equal([enemy.Entity, friend.Entity], eating.AdjacentSortedSummons(DSL.Tiles(DSL.Caster)).Select(new(caster: unit.Entity)));
    }

    [Fact]
    public void AnEffectKnowsBothDamagesOfItsAbility()
    {
        // Both averages belong to level 2: 2 to 4 gives 3, and 10 to 14 gives 12. Mixing up the
        // two ranges or the level would give other numbers.
        Configure(ActiveAbilityType.CordClaw, "minDmg 1 2, maxDmg 3 4, minDmg_2 5 10, maxDmg_2 7 14");
        var unit = Battle.Add(Battle.You, 4, 4);
        Battle.Run(DSL.AddEffect(EffectType.CordClaw_AdditionHits, DSL.AbilityStateFromLevel(DSL.Direct(2)), DSL.Owner, DSL.Owner), unit);
        var effect = unit.Entity.GetOwnedEffect(Battle.State, EffectType.CordClaw_AdditionHits)!;
        var kind = (BaseEffect)Battle.Runner.EffectsDatabase.GetEffect(EffectType.CordClaw_AdditionHits);
        Assert.Equal((3, 12), (kind.GetMinMaxDamage(effect, isPrediction: true).Calculate(), kind.GetMinMaxDamage2(effect, isPrediction: true).Calculate()));
    }

    /// <summary>Half of its 10 damage gives way to 15 more. An enemy's machine attacks its own side.</summary>
    [Theory]
    [InlineData(true, 60)]
    [InlineData(false, 50)]
    public void TinkeredMachinesAttackAtOnce(bool isFriend, int health)
    {
        // The machine strikes for 5 + 15 = 20, which takes the victim to 80. A friendly machine is
        // repaired by 10 as well, an enemy's is not.
        Configure(TriggeredAbilityType.BattleTinkerer, "extraDmg 5 15");
        var unit = Battle.Add(Battle.You, 4, 4, Has(TriggeredAbilityType.BattleTinkerer) + With(ActiveAbilityType.Repair));
        var machine = Battle.Add(isFriend ? Battle.You : Battle.Foe, 4, 5, With(UnitTrait.Mechanical) + Wounded());
        var victim = AddEnemy(4, 6);
        Battle.Start();
        // By the start of the battle the ability has replaced the plain repair with its own
        // version, so just one of the two can be used.
        Assert.NotNull(unit.Entity.GetComponent<ActiveAbilityComponent>().GetActive(ActiveAbilityType.BattleTinkererRepair));
        Assert.Null(unit.Entity.GetComponent<ActiveAbilityComponent>().GetActive(ActiveAbilityType.Repair));
        Battle.Use(unit, ActiveAbilityType.BattleTinkererRepair, machine);
        Assert.Equal((health, 80), (machine.Health, victim.Health));
        // Both effects are meant for the one immediate attack; left on the machine, they would
        // change its later attacks too.
        Assert.False(machine.Has(EffectType.BattleTinkerer_ExtraDmg) || machine.Has(EffectType.FriendlyFire));
    }
}
