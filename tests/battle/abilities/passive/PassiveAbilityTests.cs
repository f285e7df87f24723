/*
 * Plays small battles on a board and checks the health, places, effects and spawned units left
 * once passive abilities have reacted. Where a test needs them, Configure first gives an ability
 * its numbers as text and Define registers units that are later spawned by name. Pieces are then
 * added, and a hit, strike, move, raised event or end of turn sets the ability off. The expected
 * values rest on pieces that start with 100 health and on a plain hit that takes 10. When a number
 * in the text has several values, the level of the ability picks one, so level 2 reads the second.
 */
namespace KalnBattle.Tests;

/// <summary>What units do by themselves when they are attacked, when somebody dies, and in their turn.</summary>
public class PassiveAbilityTests : AbilityBench
{
    /// <summary>
    /// Equal bounds leave nothing to chance: an ability configured with this deals exactly 10,
    /// once.
    /// </summary>
    private const string Strong = "minDmg 10, maxDmg 10, nrOfHits 1";

    private Piece AddEnemy(int column, int row, Action<UnitConfiguration>? configure = null) => Battle.Add(Battle.Foe, column, row, configure);

    /// <summary>
    /// Reads the whole pool and drops the dead, so a unit that was killed or has vanished no longer
    /// counts, whichever side it was on.
    /// </summary>
    private int CountUnits(string id) => Battle.State.GetPool(EntityPool.AllUnits).Count(unit => unit.GetUnitId().ToString() == id && unit.IsAlive(Battle.State));

    /// <summary>
    /// Sets both values at once, because the tests that deal 500 damage to a unit of 100 health
    /// depend on what happens to the excess.
    /// </summary>
    private void AllowOverkill() => (Battle.Configuration.Damage.AllowOverkill, Battle.Configuration.Damage.OverkillDmgPctOfHealth) = (true, 100);

    // Attacked

    [Theory]
    [InlineData(4, 1, 80, 80)]
    [InlineData(5, 1, 70, 80)]
    [InlineData(4, 2, 60, 100)]
    public void EveryOtherHitOnAFriendBesideItIsDrawnAway(int hits, int distance, int friendsHealth, int health)
    {
        // The friend takes the first hit and the unit the second, and so on. Of 5 hits the friend
        // therefore keeps 3 and drops to 70, while the unit takes 2 and drops to 80. Two tiles
        // away nothing is drawn, and the friend bears all 4.
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.DrawFire));
        var friend = Battle.Add(Battle.You, 4, 4 + distance);
        Hit(AddEnemy(4, 8), friend, hits: hits);
        Assert.Equal((friendsHealth, health), (friend.Health, unit.Health));
    }

    /// <summary>
    /// From row 6 the attacker stands next to the friend and all three hits land, leaving 70. From
    /// row 8 it is three tiles away and one hit of the three is lost, leaving 80.
    /// </summary>
    [Theory]
    [InlineData(6, 70)]
    [InlineData(8, 80)]
    public void WhoeverStandsBesideABigTargetIsHarderToShootAt(int row, int health)
    {
        Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.BigTarget));
        var friend = Battle.Add(Battle.You, 4, 5);
        Hit(AddEnemy(4, row), friend, hits: 3);
        Assert.Equal(health, friend.Health);
    }

    [Theory]
    [InlineData(1, 100, 90)]
    [InlineData(2, 90, 100)]
    public void AWardTakesTheDamageOfTheSummonerBesideIt(int distance, int summonersHealth, int wardsHealth)
    {
        // The ward must be defined by name, since it is spawned during the battle and not added to
        // the board beforehand.
        Battle.Define("Ward", With(TriggeredAbilityType.Lifewards));
        var summoner = Battle.Add(Battle.You, 4, 4);
        var enemy = AddEnemy(4, 3);
        // Spawning with the summoner as owner is what ties the two together. A ward put down with
        // Battle.Add has no summoner and protects nobody, as the next test shows.
        Battle.Run(DSL.Spawn(DSL.Owner, DSL.Get(Battle.Tile(4, 4 + distance)), "Ward", default), summoner);
        Hit(enemy, summoner);
        // Spawn hands back no Piece, so the health of the ward is read from whoever stands on its
        // tile.
        Assert.Equal((summonersHealth, wardsHealth), (summoner.Health, Battle.Tile(4, 4 + distance).GetUnit(Battle.State)!.GetStat(StatType.Health, StatPart.Current)));
    }

    /// <summary>
    /// The friend keeps its own damage of 10 and the bond effect is missing, although the ward
    /// stands right beside it.
    /// </summary>
    [Fact]
    public void AWardWithoutSummonerIsAUnitLikeOthers()
    {
        var (ward, friend) = (Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.Lifewards)), Battle.Add(Battle.You, 4, 5));
        Hit(AddEnemy(4, 6), friend);
        Assert.Equal((100, 90, false), (ward.Health, friend.Health, ward.Has(EffectType.Lifewards_BondEffect)));
    }

    [Fact]
    public void MachinesDoNotHandABlowToEachOtherForEver()
    {
        // Without this the excess of the blow would not be put to the test. The three units have
        // 300 health together, so 500 damage is enough for all of them.
        AllowOverkill();
        var friend = Battle.Add(Battle.You, 4, 4);
        Piece[] machines = [Battle.Add(Battle.You, 4, 5, Machine), Battle.Add(Battle.You, 5, 4, Machine)];
        // If the machines passed the rest back and forth without end, this call would not return.
        Hit(AddEnemy(4, 3), friend, damage: 500);
        Assert.False(friend.IsAlive);
        Assert.All(machines, machine => Assert.False(machine.IsAlive));

        static void Machine(UnitConfiguration unit) => unit.PassiveAbilities.Add(TriggeredAbilityType.IntegratedCircuits);
    }

    /// <summary>
    /// The first two attacks cost 10 + 7 = 17 each, and the third costs the plain 10 because
    /// nrOfAttacks is used up.
    /// </summary>
    [Fact]
    public void AnAdjutantMakesSomeAttacksWorse()
    {
        Configure(TriggeredAbilityType.BossAdjutant, "nrOfAttacks 2, hp 7, dmgPctReduction 0");
        var boss = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.BossAdjutant));
        var enemy = AddEnemy(4, 5);
        AssertDamage(boss, [17, 17, 10], () => Hit(enemy, boss));
    }

    [Fact]
    public void AnOldAdjutantBreaksDownAtTheEndOfTheTurn()
    {
        Configure(TriggeredAbilityType.BossAdjutant_Old, "dmgPct 10, dmgPctReduction 0");
        var boss = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.BossAdjutant_Old));
        var enemy = AddEnemy(4, 5);
        for (var i = 0; i < 2; i++) Hit(enemy, boss);
        Battle.EndTurn(Battle.You);
        // Two hits leave 80. Each of them then costs 10 percent of that 80 at the end of the turn,
        // so 8 is taken twice and 64 remain; the second 8 is not worked out from the already
        // lowered 72.
        Assert.Equal(80 - 2 * 8, boss.Health);
        // The end of the other side's turn must cost nothing more.
        Battle.EndTurn(Battle.Foe);
        Assert.Equal(80 - 2 * 8, boss.Health);
    }

    [Fact]
    public void RageGrowsWithAttacksAndSpreadsAfterAKill()
    {
        // Here nrOfAttacks is the ceiling for the unit's own rage: the third hit below leaves the
        // level at 2.
        Configure(TriggeredAbilityType.BeaconOfRage, "nrOfAttacks 2, extraDmg 1, extraDmgPct 1, range 1");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.BeaconOfRage));
        var (enemy, victim) = (AddEnemy(4, 5), AddEnemy(4, 3));
        for (var i = 1; i <= 3; i++)
        {
            Hit(enemy, unit);
            Assert.Equal((Math.Min(i, 2), 0), Levels());
        }
        // 200 damage surely kills the victim. The kill gives the second effect the level that the
        // first has reached, and the unit itself is among those who receive it.
        Hit(unit, victim, damage: 200);
        Assert.Equal((2, 2), Levels());

        (int, int) Levels() => (Level(EffectType.BeaconOfRage_ExtraDamage), Level(EffectType.BeaconOfRage_FriendlyExtraDamage));
        // A missing effect counts as level 0, so the same comparison works before the first kill.
        int Level(EffectType type) => unit.Entity.GetOwnedEffect(Battle.State, type)?.GetEffectLevel() ?? 0;
    }

    /// <summary>
    /// The hit costs the gun 10 and the ability another 7, which leaves 83. The other emplacement
    /// is pinned from four tiles away, within the range of 9. The bystander is right beside the gun
    /// but lacks the trait, so it goes free.
    /// </summary>
    [Fact]
    public void GunsPinEachOtherDownWhenOneIsHitInMelee()
    {
        Configure(TriggeredAbilityType.FieldsOfFire, "hp 7, extraDmgPct 0, range 9");
        var gun = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.FieldsOfFire, 1, UnitTrait.Emplacement));
        var (other, bystander) = (Battle.Add(Battle.You, 0, 4, With(UnitTrait.Emplacement)), Battle.Add(Battle.You, 4, 3));
        Hit(AddEnemy(4, 5), gun);
        Assert.Equal(100 - 10 - 7, gun.Health);
        Assert.Equal((true, false), (other.Has(EffectType.Pinned), bystander.Has(EffectType.Pinned)));
    }

    [Fact]
    public void GunnersFireOnceAtWhoeverCrossesTheirMarks()
    {
        // Nine critical attacks are more than this test can reach, so the limit checked in the
        // next test stays out of the way.
        Configure(ActiveAbilityType.GunnersKillOnSight, Strong + ", nrOfCrits 9");
        Configure(TriggeredAbilityType.GunnersKillOnSight_Attack, Strong + ", nrOfCrits 9");
        var gunner = Battle.Add(Battle.You, 4, 0, With(ActiveAbilityType.GunnersKillOnSight));
        // The enemy needs a movement of 9 for the longer walks, such as the one from row 5 back to
        // row 8.
        var (enemy, friend) = (AddEnemy(4, 8, unit => unit.Movement = 9), Battle.Add(Battle.You, 3, 8));
        foreach (var row in new[] { 5, 6 }) AddEffect(EffectType.GunnersKillOnSight_MarkedTile, gunner, Battle.Tile(4, row));
        // A friend may stand on a mark unharmed. It then goes back to column 3, because the enemy
        // needs the same tile next.
        Battle.Move(friend, 4, 6);
        Battle.Move(friend, 3, 8);
        Assert.Equal(100, friend.Health);
        Battle.Move(enemy, 4, 6);
        Assert.Equal(90, enemy.Health);
        Battle.Move(enemy, 4, 5);
        Assert.Equal(80, enemy.Health);
        // Starting on a mark and walking off again costs one shot of 10 for the whole move.
        Battle.Move(enemy, 4, 8);
        Assert.Equal(70, enemy.Health);
        // Neither row 8 nor row 7 is marked, so the health stays at 70.
        Battle.Move(enemy, 4, 7);
        Assert.Equal(70, enemy.Health);
    }

    /// <summary>
    /// One critical attack before the end of the round and one after it do not add up to the limit
    /// of 2. The second one within the same round does, and the watch ends.
    /// </summary>
    [Fact]
    public void GunnersStopWatchingForCriticalAttacksOfOneTurn()
    {
        Configure(ActiveAbilityType.GunnersKillOnSight, Strong + ", nrOfCrits 2");
        Configure(TriggeredAbilityType.GunnersKillOnSight_Attack, Strong + ", nrOfCrits 2");
        var gunner = Battle.Add(Battle.You, 4, 0, With(ActiveAbilityType.GunnersKillOnSight));
        // A chance of 100 makes each attack critical, and 900 health keeps the target alive
        // through all three.
        var (friend, enemy) = (Battle.Add(Battle.You, 4, 7, unit => (unit.CritChance, unit.CritDamage) = (100, 5)), AddEnemy(4, 8, unit => unit.Health = 900));
        AddEffect(EffectType.GunnersKillOnSight, gunner, gunner);
        Battle.Attack(friend, enemy);
        Battle.EndRound();
        Battle.Attack(friend, enemy);
        Assert.True(gunner.Has(EffectType.GunnersKillOnSight));
        Battle.Attack(friend, enemy);
        Assert.False(gunner.Has(EffectType.GunnersKillOnSight));
    }

    [Fact]
    public void ABlockLetsTheJesterEvadeTheRest()
    {
        var jester = Battle.Add(Battle.You, 4, 4, unit =>
        {
            unit.PassiveAbilities.Add(TriggeredAbilityType.JestersPanoply);
            (unit.BlockChance, unit.BlockDamage) = (100, 4);
        });
        var enemy = AddEnemy(4, 6);
        Hit(enemy, jester, hits: 4);
        // The block takes 4 off the first hit, so it costs 6. The other three hits miss, which
        // leaves 94 and not 76.
        Assert.Equal(94, jester.Health);
        // They began two tiles apart, so the jester has jumped to the side of its attacker.
        Assert.Equal(1, HexDistance(jester, enemy));
        Hit(enemy, jester, hits: 4);
        Assert.Equal(70, jester.Health); // once a turn
        // With the turn over the ability is ready again, and four hits once more cost 6 and not
        // 24.
        Battle.EndTurn(Battle.You);
        Hit(enemy, jester, hits: 4);
        Assert.Equal(64, jester.Health);
    }

    /// <summary>
    /// Measures between the tiles the two stand on at the moment of the call, so it has to be
    /// called after the move it is meant to check.
    /// </summary>
    private int HexDistance(Piece a, Piece b) =>
        a.Entity.GetMainTile(Battle.State)!.GetComponent<PositionComponent>().Distance(b.Entity.GetMainTile(Battle.State)!.GetComponent<PositionComponent>());

    [Fact]
    public void TheFirstAttackOfATurnFindsADecoy()
    {
        // The range of 2 is also how far from the attacker the unit ends up, as the first
        // assertion checks.
        Configure(TriggeredAbilityType.HypersensoryAbilities, Strong + ", range 2, hpPct 50, unitToSpawn Decoy");
        Battle.Define("Decoy", With(UnitTrait.Steppable));
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.HypersensoryAbilities));
        var enemy = AddEnemy(4, 5);
        Battle.EndTurn(Battle.You);
        // The hit still costs the unit 10. In return it gets away, leaves a decoy on its old tile
        // and deals 10 to the attacker.
        Hit(enemy, unit);
        Assert.Equal((2, 90, 90), (HexDistance(unit, enemy), unit.Health, enemy.Health));
        Assert.Equal("Decoy", Battle.Tile(4, 4).GetUnit(Battle.State)!.GetUnitId().ToString());
        // The second attack of the turn meets no reaction: the unit loses another 10 and the enemy
        // stays at 90.
        Hit(enemy, unit);
        Assert.Equal((80, 90), (unit.Health, enemy.Health));
    }

    [Fact]
    public void AShackledEnemyIsStruckWhenItLeaves()
    {
        Configure(ActiveAbilityType.MomentShackle, Strong);
        var unit = Battle.Add(Battle.You, 4, 4, With(ActiveAbilityType.MomentShackle));
        var enemy = AddEnemy(4, 5);
        // Having the ability is not enough. Without the effect added below, the enemy leaves
        // unharmed, and it has to come back before it can be struck for leaving.
        Battle.Move(enemy, 4, 6);
        Assert.Equal(100, enemy.Health);
        Battle.Move(enemy, 4, 5);
        AddEffect(EffectType.MomentShackle_Attack, unit, unit, turns: 9);
        Battle.Move(enemy, 4, 6);
        Assert.Equal(90, enemy.Health);
    }

    [Theory]
    [InlineData(50, true)]
    [InlineData(100, false)]
    public void AShieldFreezesTheGroundAndStunsInNeed(int health, bool isStunned)
    {
        Configure(TriggeredAbilityType.AnvilShield, "blockDmg 5, blockChance 100, healthPct 50");
        var unit = Battle.Add(Battle.You, 4, 4, configuration =>
        {
            With(TriggeredAbilityType.AnvilShield)(configuration);
            (configuration.BlockChance, configuration.BlockDamage) = (100, 1);
        });
        var enemy = AddEnemy(4, 5);
        // The strike is blocked too. The 6 makes up for the unit's own block of 1 plus the
        // shield's 5, so a strike of 56 costs 50 and brings the unit down to the healthPct of 50.
        if (health < 100) Battle.Strike(unit, unit, 100 - health + 6);
        Hit(enemy, unit);
        // The ice appears under the attacker at either health, while the stun needs the low one.
        // Passing onlyActive as false lets an effect that is not active yet count as well.
        Assert.True(Battle.Tile(4, 5).HasEffect(Battle.State, EffectType.Ice, onlyActive: false));
        Assert.Equal(isStunned, enemy.Has(EffectType.Stunned));
    }

    // Deaths

    [Fact]
    public void AnExplosionKillsSummonsAndHurtsTheOthers()
    {
        // Rat is named here, so it dies although it has no summon trait. The hero loses 30 percent
        // of 100.
        Configure(TriggeredAbilityType.BigBadaBoom, "dmgPct 30, nrOfHits 1, unitId Rat, unitId_2 Bat");
        Battle.Define("Rat");
        var bomb = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.BigBadaBoom));
        // The summon is on the bomb's own side and the hero on the other, so the test covers the
        // explosion hurting both. The far enemy is two tiles off and deals the fatal strike from
        // outside the blast.
        var (summon, hero, far) = (Battle.Add(Battle.You, 4, 5, With(UnitTrait.Summon)), AddEnemy(4, 3, With(UnitTrait.Hero)), AddEnemy(4, 2));
        var rat = Battle.Add("Rat", Battle.Foe, 3, 4);
        Battle.Strike(far, bomb, 100);
        Assert.Equal((false, false, 70, 100), (summon.IsAlive, rat.IsAlive, hero.Health, far.Health));
    }

    /// <summary>Whoever has no health to lose could be killed for ever.</summary>
    [Fact]
    public void MinesSetEachOtherOffOnce()
    {
        // ToArray matters: a lazy query would put the mines on the board only when it was read,
        // and again at each further reading. The mines lie on rows 5, 6 and 7 in one chain.
        var mines = Enumerable.Range(5, 3).Select(row => AddEnemy(4, row, unit =>
        {
            With(TriggeredAbilityType.BigBadaBoomReworked)(unit);
            (unit.Traits, unit.Health) = ([UnitTrait.Summon, UnitTrait.Steppable], 0);
        })).ToArray();
        var walker = Battle.Add(Battle.You, 4, 4);
        // Stepping on the first mine sets off all three, and the walker survives them.
        Battle.Move(walker, 4, 5);
        Assert.Equal([false, false, false, true], [.. mines.Select(mine => mine.IsAlive), walker.IsAlive]);
    }

    [Theory]
    [InlineData(100, 80, true)]
    [InlineData(500, 100, false)]
    public void FloatersSetEachOtherOff(int damage, int health, bool isChain)
    {
        AllowOverkill();
        Configure(TriggeredAbilityType.FloatingDeath, Strong);
        Battle.Define("Floater", With(TriggeredAbilityType.FloatingDeath));
        var (first, second) = (Battle.Add("Floater", Battle.You, 4, 4), Battle.Add("Floater", Battle.You, 4, 5));
        var enemy = AddEnemy(5, 5); // next to both
        var other = Battle.Add(Battle.You, 3, 4);
        // With 100 damage the first floater explodes and sets off the second, so the enemy takes
        // 10 twice and drops to 80. With 500 the overkill prevents the explosion: the second
        // floater lives and the enemy keeps 100. The friend beside the first is unhurt in both
        // cases.
        Battle.Strike(enemy, first, damage);
        Assert.Equal((isChain, 100), (!second.IsAlive, other.Health));
        Assert.Equal(health, enemy.Health);
    }

    [Theory]
    [InlineData(null, 1)]
    [InlineData(UnitTrait.Mechanical, 0)]
    public void ThePlagueRaisesLivingEnemies(UnitTrait? trait, int spawned)
    {
        // At level 2 the raised unit gets the second value of summonHp, which is 60.
        Configure(TriggeredAbilityType.HostOfPlagues, "unitId Walker, chance 100, summonHp 40 60");
        Battle.Define("Walker");
        var host = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.HostOfPlagues, level: 2));
        var victim = AddEnemy(4, 7, unit => { if (trait is { } protection) unit.Traits.Add(protection); });
        var friend = Battle.Add(Battle.You, 0, 4);
        var walker = Battle.Add("Walker", Battle.Foe, 8, 4);
        // Stays alive in the corner, so the other side still has a unit after the victim has
        // fallen.
        AddEnemy(8, 8);
        // Neither a dead friend nor a dead walker of the enemy may rise. Both are killed first, so
        // that the count is still 0 when the real victim falls.
        Battle.Strike(host, friend, 100);
        Battle.Strike(host, walker, 100);
        Assert.Equal(0, CountUnits("Walker"));
        Battle.Strike(host, victim, 100);
        Assert.Equal(spawned, CountUnits("Walker"));
        if (spawned > 0) Assert.Equal(60, Battle.Tile(4, 7).GetUnit(Battle.State)!.GetStat(StatType.Health, StatPart.Current));
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void AnAmbushComesUnlessTheVictorHasTakenThePlace(bool isTrampled, int spawned)
    {
        Configure(TriggeredAbilityType.Ambush, "unitToSpawn Ambusher");
        Battle.Define("Ambusher");
        // A steppable unit dies when an enemy walks onto it. That is how the victor comes to stand
        // on the very tile the ambusher would need.
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.Ambush, 1, isTrampled ? [UnitTrait.Steppable] : []));
        // Leaves the owner's side with a unit when the one with the ability is dead.
        Battle.Add(Battle.You, 0, 0);
        var enemy = AddEnemy(4, 5);
        if (isTrampled) Battle.Move(enemy, 4, 4);
        else Battle.Strike(enemy, unit, 100);
        Assert.Equal((false, spawned), (unit.IsAlive, CountUnits("Ambusher")));
    }

    [Fact]
    public void TheFallenBesideItMakeRoomForFightersThatExplode()
    {
        Configure(TriggeredAbilityType.DaUpheevin, Strong + ", summonId Squig");
        // Without movement the spawned unit stays on row 5, where the rest of the test expects it.
        Battle.Define("Squig", unit => unit.Movement = 0);
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.DaUpheevin));
        var (victim, enemy) = (AddEnemy(4, 5), AddEnemy(4, 7));
        Battle.Strike(unit, victim, 100);
        var squig = Battle.Tile(4, 5).GetUnit(Battle.State)!;
        Assert.Equal("Squig", squig.GetUnitId().ToString());
        // Brings the enemy next to the squig. Knockback damage is off, so the 10 it loses later
        // can come from the explosion alone.
        Battle.Run(DSL.DisplaceUnit(DSL.Owner, DSL.Owner, DSL.Get(Battle.Tile(4, 6)), knockbackDamage: false), enemy);
        Battle.Apply(new KillUnitMessage(squig.Id, 100));
        // The owner stands just as close to the explosion as the enemy but keeps its 100.
        Assert.Equal((90, 100, 0), (enemy.Health, unit.Health, CountUnits("Squig")));
    }

    [Fact]
    public void OneOfTwoMachinesJoinsAnAttack()
    {
        Configure(TriggeredAbilityType.OptimizedGait, Strong);
        Piece[] machines = [.. new[] { (4, 4), (4, 6) }.Select(place => Battle.Add(
            Battle.You, place.Item1, place.Item2, With(TriggeredAbilityType.OptimizedGait, 1, UnitTrait.Mechanical)))];
        var attacker = Battle.Add(Battle.You, 3, 5, With(UnitTrait.Mechanical));
        var enemy = AddEnemy(4, 5);
        Hit(attacker, enemy);
        // The attacker's 10 is joined by 20 from the machines, which leaves 70.
        Assert.Equal(100 - 10 - 2 * 10, enemy.Health);
        Hit(machines[0], enemy);
        // When one of the machines attacks, the other adds 10. The plain mechanical attacker has
        // the trait but not the ability and adds nothing, so 50 remain.
        Assert.Equal(70 - 10 - 10, enemy.Health);
    }

    /// <summary>
    /// The machine takes the fallen enemy's tile if the killer is mechanical and stays put if it is
    /// a hero. The step does not set the Moved flag, so its own move is still to come.
    /// </summary>
    [Theory, InlineData(UnitTrait.Mechanical, "4/5"), InlineData(UnitTrait.Hero, "4/4")]
    public void AMachineStepsToWhereAnotherMachineKilled(UnitTrait killers, string place)
    {
        Configure(TriggeredAbilityType.OptimizedGait, Strong);
        var machine = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.OptimizedGait));
        var killer = Battle.Add(Battle.You, 4, 6, With(killers));
        var enemy = AddEnemy(4, 5);
        AddEnemy(8, 8);
        Battle.Strike(killer, enemy, 200);
        Assert.Equal((place, false), (machine.Place, machine.Entity.HasFlag(UnitFlag.Moved)));
    }

    [Fact]
    public void AnEnemyThatWalksOverADecoyIsHurt()
    {
        Configure(TriggeredAbilityType.DecoysAndMisdirection, Strong + ", unitToSpawn Decoy");
        Battle.Define("Decoy");
        var unit = Battle.Add(Battle.You, 4, 1, With(TriggeredAbilityType.DecoysAndMisdirection));
        var (decoy, other) = (Battle.Add(Battle.You, 4, 4, Decoy), Battle.Add(Battle.You, 4, 6, Decoy));
        var enemy = AddEnemy(4, 5);
        // A decoy struck down from the next tile does no harm. It has to be walked over, which
        // kills it and costs the walker 10.
        Battle.Strike(enemy, other, 100);
        Assert.Equal(100, enemy.Health);
        Battle.Move(enemy, 4, 4);
        Assert.Equal((90, false, 100), (enemy.Health, decoy.IsAlive, unit.Health));

        static void Decoy(UnitConfiguration configuration) => configuration.Traits.AddRange([UnitTrait.Steppable, UnitTrait.Decoy]);
    }

    [Fact]
    public void AHorrorFrightensTheFriendsOfItsVictim()
    {
        Configure(TriggeredAbilityType.CosmicHorror, "unitToSpawn Decoy, chance 100, hp 1");
        Battle.Define("Decoy", static decoy => decoy.Traits.AddRange([UnitTrait.Steppable, UnitTrait.Decoy]));
        var unit = Battle.Add(Battle.You, 4, 3, With(TriggeredAbilityType.CosmicHorror));
        var (victim, witness, far) = (AddEnemy(4, 4), AddEnemy(4, 5), AddEnemy(4, 6));
        Battle.Strike(unit, victim, 100);
        Assert.Equal("Decoy", Battle.Tile(4, 4).GetUnit(Battle.State)!.GetUnitId().ToString());
        // The witness stood next to the victim and is pinned. The far one was two tiles from it
        // and is not.
        Assert.Equal((true, false), (witness.Has(EffectType.Pinned), far.Has(EffectType.Pinned)));
        // Lowers the unit to 50 first, so that the 1 health gained by stepping on the decoy shows
        // as 51.
        Battle.Strike(witness, unit, 50);
        Battle.Move(unit, 4, 4);
        Assert.Equal(51, unit.Health);
    }

    [Fact]
    public void AnEchoReturnsToWhereItStartedItsTurn()
    {
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.EchoesFromTheVoid));
        var enemy = AddEnemy(4, 8);
        Battle.Move(unit, 4, 2);
        Battle.Strike(enemy, unit, 100);
        // The fatal strike brings the unit back with full health on row 4, where it stood before
        // its move, and not on row 2, where it fell.
        Assert.Equal((100, Battle.Tile(4, 4).TileToPosition().ToString()), (unit.Health, unit.Place));
        // A new round does not renew the ability: the second death is final.
        Battle.EndRound();
        Battle.Move(unit, 4, 2);
        Battle.Strike(enemy, unit, 100);
        Assert.False(unit.IsAlive);
    }

    // In the owner's turn

    [Theory]
    [InlineData("Chaos", "5/4")]
    [InlineData("", "4/5")]
    public void AShieldGoesToANearFriendRatherOfChaos(string trait, string place)
    {
        Configure(TriggeredAbilityType.ArcaneShield, "range 2, shieldHp 5 8");
        var unit = Battle.Add(Battle.You, 1, 4, With(TriggeredAbilityType.ArcaneShield, level: 2) + Of(UnitFaction.Umbrathi));
        var near = Battle.Add(Battle.You, 4, 5, Of(UnitFaction.Umbrathi));
        var other = Battle.Add(Battle.You, 5, 4, Of(UnitFaction.Umbrathi) + (trait == "" ? With(UnitTrait.Steppable) : With(UnitTrait.Chaos)));
        // Has the favoured trait and is within the range of 2 after the move, yet it gets nothing.
        // A friend right beside the unit comes first, even one without the trait.
        var far = Battle.Add(Battle.You, 4, 2, With(UnitTrait.Chaos) + Of(UnitFaction.Umbrathi));
        Battle.Move(unit, 4, 4);
        // Single throws unless exactly one of the four has a shield, so this also proves that the
        // shield is not handed out twice. Its 8 is the level 2 value.
        var shielded = new[] { unit, near, other, far }.Single(friend => friend.Stat(StatType.Shield) > 0);
        Assert.Equal((place == "5/4" ? other : near, 8), (shielded, shielded.Stat(StatType.Shield)));
    }

    [Fact]
    public void ContaminationHurtsSummonsTwice()
    {
        Configure(TriggeredAbilityType.ArchContaminator, Strong + ", extraDmgPct 5, extraDmgPct_2 5");
        Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.ArchContaminator));
        var (enemy, summon, far) = (AddEnemy(4, 5), AddEnemy(4, 3, With(UnitTrait.Summon)), AddEnemy(4, 8));
        Battle.Start();
        // Health is noted after the start, so that whatever the start of the battle does is left
        // out of the losses.
        int[] before = [enemy.Health, summon.Health, far.Health];
        Battle.EndRound();
        // The enemy loses 10 plus 5, the summon twice that, and the unit four tiles away nothing.
        Assert.Equal([15, 30, 0], new[] { enemy, summon, far }.Select((unit, i) => before[i] - unit.Health));
    }

    [Fact]
    public void AFeastWeakensTheArmourOfWhoeverIsBesideIt()
    {
        Configure(TriggeredAbilityType.ChampionOfTheFeast, Strong + ", armorReduction 2 3");
        var unit = Battle.Add(Battle.You, 4, 1, With(TriggeredAbilityType.ChampionOfTheFeast, level: 2));
        var enemy = AddEnemy(4, 5, configuration => configuration.FixedArmor = 5);
        Battle.Move(unit, 4, 4);
        // The damage comes before the weakening: 10 - 5 = 5 against the full armour, which then
        // falls by 3 to 2.
        Assert.Equal((95, 2), (enemy.Health, enemy.Stat(StatType.FixedArmor)));
    }

    [Fact]
    public void AnOpenerWeakensArmourOnce()
    {
        Configure(TriggeredAbilityType.KanOpener, "armorIgnored 3, armorReduction 2");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.KanOpener));
        var enemy = AddEnemy(4, 5, configuration => configuration.FixedArmor = 6);
        // The first hit meets 6 - 3 = 3 armour and costs 7. It also lowers the armour to 4 for
        // good, so later hits meet 4 - 3 = 1 and cost 9. A second reduction would have made the
        // third hit cost more.
        AssertDamage(enemy, [7, 9, 9], () => Hit(unit, enemy));
        Assert.Equal(4, enemy.Stat(StatType.FixedArmor));
    }

    [Fact]
    public void OthersChargeWithTheOwnerForATurn()
    {
        Configure(TriggeredAbilityType.AggressiveOnslaught, "unitId Rider, nrOfSummons 2");
        Battle.Define("Rider");
        var unit = Battle.Add(Battle.You, 4, 1, With(TriggeredAbilityType.AggressiveOnslaught));
        Battle.Add(Battle.You, 0, 0);
        var enemy = AddEnemy(4, 5);
        // The same two events are raised before and after the move. They bring riders only once
        // the owner has moved.
        Raise(EventTriggerType.PreUnitAbility, unit, enemy);
        Raise(EventTriggerType.UnitAbility, unit, enemy);
        Assert.Equal(0, CountUnits("Rider"));
        Battle.Run(DSL.MoveUnit(DSL.Owner, DSL.Get(Battle.Tile(4, 4))), unit);
        Raise(EventTriggerType.PreUnitAbility, unit, enemy);
        Raise(EventTriggerType.UnitAbility, unit, enemy);
        Assert.Equal(2, CountUnits("Rider"));
        // The riders are gone when the round ends.
        Battle.EndRound();
        Assert.Equal(0, CountUnits("Rider"));
    }

    /// <summary>
    /// The end of the owner's turn brings two beasts, and the end of the enemy's turn adds none.
    /// </summary>
    [Fact]
    public void ACallBringsTwoToACornerOfTheBoard()
    {
        Configure(TriggeredAbilityType.VuzarAzevEzaduZadirEraRurez, "unitId Beast");
        Battle.Define("Beast");
        Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.VuzarAzevEzaduZadirEraRurez));
        AddEnemy(4, 6);
        Battle.EndTurn(Battle.You);
        Assert.Equal(2, CountUnits("Beast"));
        Battle.EndTurn(Battle.Foe);
        Assert.Equal(2, CountUnits("Beast"));
    }

    [Fact]
    public void AnEdictCallsSoManyMinionsAndNoMore()
    {
        Configure(TriggeredAbilityType.ControlEdict, "unitId Minion, maxSummons 1 2");
        Battle.Define("Minion");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.ControlEdict, level: 2));
        var enemy = AddEnemy(4, 5);
        Raise(EventTriggerType.NormalAttack, unit, enemy);
        Assert.Equal(0, CountUnits("Minion"));
        // Attacks call nobody until the owner has this effect. From then on three attacks bring
        // two minions, the limit at level 2.
        Battle.Run(DSL.AddStaticStatModifierEffectToOwner(EffectType.ProtectorImperative, StatType.FixedArmor, DSL.One), unit);
        for (var i = 0; i < 3; i++) Raise(EventTriggerType.NormalAttack, unit, enemy);
        Assert.Equal(2, CountUnits("Minion"));
    }

    [Fact]
    public void ACommonCauseGrowsWithTheTurnsOfItsLeader()
    {
        Configure(TriggeredAbilityType.DefenderOfTheCommonWeal, "chance 40, extraDmg 1, extraHits 1");
        // A drone that cannot move stays on row 3, where its chance is read later.
        Battle.Define("Drone", unit => (unit.Movement, unit.Traits) = (0, [UnitTrait.Summon]));
        var leader = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.DefenderOfTheCommonWeal));
        AddEnemy(4, 8);
        Battle.Run(DSL.Spawn(DSL.Owner, DSL.Get(Battle.Tile(4, 3)), "Drone", default), leader);
        Battle.EndRound();
        Assert.Equal((80, 80), (Chance(leader.Entity), Chance(Battle.Tile(4, 3).GetUnit(Battle.State)!)));
        // The chance grows by 40 with each turn: 80 after one round, then 100, where it stops
        // short of 120. The drone shows the same numbers as its leader although it was not given
        // the ability.
        Battle.EndRound();
        Assert.Equal((100, 100), (Chance(leader.Entity), Chance(Battle.Tile(4, 3).GetUnit(Battle.State)!)));

        // Takes the number from the data for the ability's description, worked out for the given
        // unit as owner.
        int Chance(IEntity unit) => Battle.Runner.AbilitiesDatabase.GetTriggered(TriggeredAbilityType.DefenderOfTheCommonWeal)[0]
            .GetLocalizationData(new(1), new AbilityEntities(owner: unit))![AbilityLocaParamType.chanceCurrent];
    }

    // Hits

    [Theory]
    [InlineData(2, false, 3)]
    [InlineData(4, false, 2)]
    [InlineData(4, true, 1)]
    [InlineData(1, false, 4)]
    public void CamouflageTakesHitsFromShots(int distance, bool inBushes, int hits)
    {
        Battle.Configuration.Abilities.Add(
            ActiveAbilityType.None, new AbilityConfiguration { AttackRangeType = distance == 1 ? AttackRangeType.Melee : AttackRangeType.Ranged });
        // Four shots lose 1 hit at distance 2 and 2 hits at distance 4. In the bushes the
        // reduction is 9, more than there are hits, and still one gets through. Melee hits lose
        // none.
        Configure(TriggeredAbilityType.Brem_Camouflage, "hitsReduction 1, hitsReduction_2 2, hitsReduction_3 9");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.Brem_Camouflage));
        var enemy = AddEnemy(4, 4 + distance);
        Battle.Start();
        // The bushes are nothing but this ability on the unit's own tile.
        if (inBushes) Battle.Runner.OperationProcessor.AddTriggeredAbility(Battle.Tile(4, 4), TriggeredAbilityType.DryBushFireSpread, new(1));
        Hit(enemy, unit, hits: 4);
        Assert.Equal(100 - 10 * hits, unit.Health);
    }

    /// <summary>
    /// Attacks once for each expected number and compares the health lost each time. The query is
    /// lazy, so the attacks happen while Assert.Equal reads it, one after the other, and each one
    /// meets what the earlier ones left behind.
    /// </summary>
    private static void AssertDamage(Piece unit, int[] expected, Action attack) => Assert.Equal(expected, expected.Select(_ =>
    {
        var before = unit.Health;
        attack();
        return before - unit.Health;
    }));
}
