/*
 * Plays one use of an ability on a small board written as text and compares the changes, also told
 * as text. Capital letters are enemies, lower-case ones the caster's side, and u is the caster, on
 * 4/4 unless the board places it. The theories hand these texts to Scene in one call, or ask it
 * only why a target is refused. Facts that need a step before the use, or a look at an entity
 * afterwards, keep the Scene and start it before they move or spawn anything.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>What active abilities of the older roster do, mostly as <see cref="Scene"/> tells it.</summary>
public class AbilityOutcomeTests
{
    /// <summary>
    /// Where damage is drawn, minimum and maximum are equal, so the losses can be exact. Of "dmg 5
    /// 8" the second number counts at level 2, hence 8 for BarkBlast. CursedArrow strikes once and
    /// jumps three times between two enemies, 4 times 5, so each loses 10. HolyBolt takes half of
    /// the remaining 40, below its limit of 90, and the armor of 9 takes nothing off. MurderOfCrows
    /// deals 3 times 5, of which 7 go into armor and 8 into health.
    /// </summary>
    [Theory]
    [InlineData(ActiveAbilityType.BarkBlast, "dmg 5 8", "A 4/5", "A", "A -8", 2)]
    [InlineData(ActiveAbilityType.BarrelOfBrew, Brew, "A 4/6, B 4/7, C 3/6 Drunk", "4/5", "A -8, B -4")]
    [InlineData(ActiveAbilityType.BarrelOfBrew, Brew, "A 5/7, B 0/0", "4/5", "A -4")]
    [InlineData(ActiveAbilityType.Blizzard, "minDmg 5, maxDmg 5, range 2, chanceOfIce 0", "A 4/6, B 4/7", "u", "A -5, 1 Ice:4")]
    [InlineData(ActiveAbilityType.Blizzard, "minDmg 5, maxDmg 5, range 1, chanceOfIce 100", "A 4/5", "u", "A -5, 7 Ice:4")]
    [InlineData(ActiveAbilityType.ChainLightning, "minDmg 5, maxDmg 5, maxAdjacentTargets 2", "A 4/5, B 4/6, C 4/7, D 4/8", "A", "A -5, B -5, C -5")]
    [InlineData(ActiveAbilityType.CursedArrow, "dmg 5, maxNrOfJumps 3", "A 4/5, B 4/6", "A", "A -10, B -10")]
    [InlineData(ActiveAbilityType.DanceOfDaggers, "dmg 50, maxMov 3", "A 4/5 Health=50, B 4/7, C 4/8", "A", "u @4/6, A dead, B -50")]
    [InlineData(ActiveAbilityType.DanceOfDaggers, "dmg 50, maxMov 3", "A 4/5 Health=50, B 4/7", "A", "A dead")] // The next one has to have another beside it.
    [InlineData(ActiveAbilityType.EnemyOfTheCrown, "extraDmg 0", "A 4/5, b 4/6", "A", "A -10 Marked")]
    [InlineData(ActiveAbilityType.FireBreath, "dmg 5, dmgToAdjacent 3, range 3", "A 4/6, B 4/7, c 4/5", "4/6", "A -5, B -3, c -3, 1 Fire:4")]
    [InlineData(ActiveAbilityType.FloodOfCrabs, "minDmg 5, maxDmg 5, extraDmg 2, range 2", "A 4/6, B 4/7", "u", "A -5")]
    [InlineData(ActiveAbilityType.FloodOfCrabs, "minDmg 5, maxDmg 5, extraDmg 2, range 2", "A 4/6, B 4/3, Water 4/7", "u", "A -7, B -5")]
    [InlineData(ActiveAbilityType.GetOverHere, "dmg 5", "A 4/6", "A", "A -5 @4/5")]
    [InlineData(ActiveAbilityType.HolyBolt, "maxDmg 90, hpPct 50", "A 4/5 Armor=9 RemainingHealth=40", "A", "A -20 @4/6")]
    [InlineData(ActiveAbilityType.Kaln_StoopingFalcon, "dmg 5/3/2, range 2", "A 4/5, b 4/6, C 4/7", "4/5", "A -5, C -2")]
    [InlineData(ActiveAbilityType.MurderOfCrows, "dmg 5, nrOfProjectiles 3", "A 4/5 Summon Armor=7, B 8/8", "u", "A -8 Armor-7")]
    [InlineData(ActiveAbilityType.RurevaVoDazazer, "dmg 5", "A 4/5, B 5/4, C 4/6", "u", "A -5, B -5")]
    public void Attacks(ActiveAbilityType ability, string numbers, string board, string target, string expected, int level = 1) =>
        Assert.Equal(expected, Scene.Use(ability, numbers, board, target, level));

    /// <summary>
    /// Equal bounds leave 8 and 4 as the only damage that can be drawn, so both cases sharing this
    /// text can name exact losses.
    /// </summary>
    private const string Brew = "minDmg 8, maxDmg 8, minAdjacentDmg 4, maxAdjacentDmg 4, range 3, drunkIncreasePct 5";

    /// <summary>
    /// FlameShield counts two Fire tiles at 3 and 4 stolen armor at 2, which makes 14. IceAssembly
    /// counts the three Ice tiles within range 2 but not the one on 8/8: 3 times 4 is healed, and 5
    /// plus 3 times 2 is dealt. ForHonor sets the caster to 20 health and 4 attack, told as a loss
    /// of 80 and 6.
    /// </summary>
    [Theory]
    [InlineData(ActiveAbilityType.FlameShield, "hpForFire 3, hpForArmor 2, armorToSteal 4", "A 4/6 Armor=6, Fire 4/5, Fire 4/4", "u", "u Shield+14, A Armor-4")]
    [InlineData(ActiveAbilityType.ForHonor, "dmg 5, summonHp 20, summonArmor 3, summonDmg 4", "A 4/5", "A", "u -80 Armor+3 Attack-6, A -5")]
    [InlineData(ActiveAbilityType.HornOfDespair, Horn, "u 4/4 RemainingHealth=60, A 4/5 White, b 4/3 Black", "u",
        "A Attack-1 HornOfDespair_DmgReduction:2, b Attack+2 HornOfDespair_ExtraDmg:3, 3 Darkness:4")]
    [InlineData(ActiveAbilityType.HornOfDespair, Horn, "u 4/4 RemainingHealth=50, A 4/5, b 4/3 Black", "u",
        "b Attack+4 HornOfDespair_ExtraDmg:3, 3 Darkness:4")]
    [InlineData(ActiveAbilityType.IceAssembly, "iceRange 2, extraHp 4, extraDmg 2, minBaseDmg 5, maxBaseDmg 5", "A 4/5, Ice 4/5, Ice 4/3, Ice 4/4, Ice 8/8",
        "A", "u +12, A -11")]
    [InlineData(ActiveAbilityType.KillCommand, "range 2, dmg 3", "A 4/6, b 4/5 Summon, c 4/3", "u", "A -13, b dead")]
    [InlineData(ActiveAbilityType.LifeSteal, "hpToSteal 5, unitId Unit6", "u 4/4 RemainingHealth=50, A 4/5, b 4/6 RemainingHealth=97", "A", "u +2, A -5, b +3")]
    [InlineData(ActiveAbilityType.MassHeal, "hpToHeal 5, minDmg 3, maxDmg 3", "A 4/5 Black, B 5/4, c 4/3 RemainingHealth=50", "u", "A -3, c +5")]
    [InlineData(ActiveAbilityType.MechRepair, "unitId Unit6, hp 30", "A 4/8, b 4/5", "b", "u -70 @4/5, b dead")]
    public void Support(ActiveAbilityType ability, string numbers, string board, string target, string expected) =>
        Assert.Equal(expected, Scene.Use(ability, numbers, board, target));

    /// <summary>
    /// The limit hpPct is inclusive: a caster with 60 health left gives its friend 2 attack, one
    /// with exactly 50 gives 4.
    /// </summary>
    private const string Horn = "range 2, extraDmg 2, dmgReduction 1, hpPct 50, nrOfTiles 3";

    /// <summary>
    /// Only the start of the text is compared, so a case may leave out where its Rats land; the
    /// count covers them all. CobraPush shows that pushing comes first, as each Rat stands on a
    /// tile an enemy has just left.
    /// </summary>
    [Theory]
    [InlineData(ActiveAbilityType.CallToDarkness, "minDmg 5, maxDmg 5, extraDmg 3, summonDmg 1, summonHp 2, unitToSpawn Rat",
        "A 4/5, B 8/8, Darkness 8/8, Darkness 0/0", "A", 2, "A -8, B -3")]
    [InlineData(ActiveAbilityType.CobraPush, "dmg 5, unitId Rat, summonArmor 1, summonDmg 2, summonHp 3", "A 4/5, B 5/5", "4/5", 2,
        "A -5 @4/6, B @5/6, +Rat 4/5 3, +Rat 5/5 3")]
    [InlineData(ActiveAbilityType.DarkDragon, "minDmg 5, maxDmg 5, minAdjacentDmg 3, maxAdjacentDmg 3, unitToSpawn Rat, summonDmg 1, summonHp 2",
        "u 4/5, A 4/6, B 4/7 White, C 4/8 Health=2", "4/6", 1, "A -5, B -6, C dead, +Rat 4/8 2, 3 Darkness:4")] // up to the board's edge
    [InlineData(ActiveAbilityType.EmptyTheNet, "unitId Rat, unitId_2 Rat, dmg 5, summonDmg 1, summonHp 2", "A 4/5, B 4/6", "A", 4, "A -5, B -5")]
    [InlineData(ActiveAbilityType.FireSpitter, "armor 2, dmg 5, hp 9, range 2, unitToSpawn Rat", "A 4/6", "4/5", 1, "A -5, +Rat 4/5 9")]
    [InlineData(ActiveAbilityType.HatchTadpoles, "unitId Rat, unitId_2 Rat, summonHp 7, summonDmg 0", "A 4/5", "u", 5, "")]
    [InlineData(ActiveAbilityType.HolyBrothers, "nrOfSummons 2, unitToSpawn Rat, armor 1, dmg 3, hp 20", "A 4/5", "A", 2, "A -6, +Rat 5/5 20, +Rat 3/5 20")]
    [InlineData(ActiveAbilityType.MegaShooterMayhem, "minDmg 5, maxDmg 7, minAdjacentDmg 3, maxAdjacentDmg 3, unitToSpawn Rat, extraDmg 1", "A 4/5, B 4/6", "A",
        4, "A -7, B -4")]
    [InlineData(ActiveAbilityType.Meteorite, "minDmg 200, maxDmg 200, unitId Rat, objectHp 6", "A 4/5", "4/5", 1, "A dead, +Rat 4/5 6")]
    public void Summons(ActiveAbilityType ability, string numbers, string board, string target, int count, string expected)
    {
        var result = Scene.Use(ability, numbers, board, target);
        Assert.StartsWith(expected, result);
        // Splitting gives one piece more than there are Rats, so two Rats make three pieces.
        Assert.Equal(count + 1, result.Split("+Rat").Length);
    }

    /// <summary>
    /// Each case lacks what lets the same ability through in Support: a Fire tile, units marked
    /// White or Black, the caster as target, or the matching unitId. The rule itself is compared,
    /// so a refusal for another reason fails.
    /// </summary>
    [Theory]
    [InlineData(ActiveAbilityType.FlameShield, "", "A 4/6", "u", TargetingRule.CasterMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.HornOfDespair, "range 2", "A 4/5", "u", TargetingRule.CasterMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.MassHeal, "", "A 4/5", "A", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.MechRepair, "unitId Unit1", "b 4/5", "b", TargetingRule.ValidRequest)]
    public void Refuses(ActiveAbilityType ability, string numbers, string board, string target, TargetingRule reason) =>
        Assert.Equal(reason, new Scene(ability, numbers, board).Reason(target));

    [Fact]
    public void ABombDiverReturnsToWhereItsTurnBegan()
    {
        var scene = new Scene(ActiveAbilityType.DiveBombing, "minDmg 5, maxDmg 5, unitToSpawn Rat", "u 4/2, A 4/5").Start();
        // The turn has to have begun on 4/2 before this move, or there would be no other place to
        // return to.
        scene.Battle.Move(scene["u"], 4, 4);
        // Changes are told against the board as it is after the move, which is why the return to
        // 4/2 shows up. The Rat stays on 4/4, the tile the diver left.
        Assert.Equal("u @4/2, A -5, +Rat 4/4 100", scene.Use("A"));
    }

    [Fact]
    public void AnAirshipDropsMinesAndWillBringMoreSupplies()
    {
        var scene = new Scene(
            ActiveAbilityType.AirshipStrike_Attack, "minDmg 5, maxDmg 5, range 3, minLandmines 2, maxLandmines 2, unitToSpawn Rat", "A 4/6, B 4/7",
            others: TriggeredAbilityType.AirshipStrike);
        var result = scene.Use("A");
        Assert.StartsWith("A -10, B -5, +Rat", result);
        // Three pieces mean two mines, the only number that equal bounds of 2 allow.
        Assert.Equal(3, result.Split("+Rat").Length);
        // Read from the caster itself, because the comparison above stops at the first Rat.
        Assert.Equal(1, scene["u"].Entity.GetAbilityStatModification(AirshipStrike_AttackAbility.SupplyDropModificationVariableType));
    }

    /// <summary>Wherever the chain goes somebody is hit, at least twice on each of up to five tiles.</summary>
    [Fact]
    public void FrostSpikesEndWithTheProjectiles()
    {
        // Fills columns 0 to 8 and rows 1 to 8 except the caster's tile, 71 enemies in all, so no
        // step of the chain finds an empty tile there.
        var enemies =
            from column in Enumerable.Range(0, 9) from row in Enumerable.Range(1, 8) where (column, row) != (4, 4) select $"E{column}{row} {column}/{row}";
        var result = Scene.Use(
            ActiveAbilityType.FrostSpikes, "minProjectiles 10, maxProjectiles 10, minProjectilesPerTile 2, maxProjectilesPerTile 4, dmg 1",
            string.Join(", ", enemies), "4/5");
        // At 1 damage a hit, the losses add up to the number of projectiles. "E45 -3" counts as 3;
        // ten hits cannot kill an enemy of 100 health, so the second word is a number.
        Assert.Equal(10, result.Split(", ").Where(change => change[0] == 'E').Sum(change => -int.Parse(change.Split(' ')[1])));
    }

    /// <summary>A boss on three tiles breathes on those before it.</summary>
    [Fact]
    public void BreathLeavesItsMarkOnACone()
    {
        var scene = new Scene(ActiveAbilityType.BossBreathIce, "dmg 5", "A 4/5, B 0/8").Start();
        var (battle, dsl) = (scene.Battle, scene.Battle.DSL);
        var place = dsl.TilesInTriangleShape(dsl.Get(battle.Tile(4, 3)), dsl.Direct((int)Corner.SouthEast));
        var boss = battle.Run(dsl.Spawn(dsl.Caster, place, "Rat", new() { IsMultiTileUnit = true }), scene["u"]).SpawnedUnits![0];
        // The boss is spawned as a plain Rat and has to be given the ability, here at level 1,
        // before it can use it.
        battle.Runner.OperationProcessor.AddActiveAbility(boss, ActiveAbilityType.BossBreathIce, new(1));
        var breath = new ActiveAbilityMessage(boss.Id, boss.Id, ActiveAbilityType.BossBreathIce, skipFlags: false);
        // Only the breath runs inside Tell, so the spawning before it is not part of the text.
        Assert.Equal("A -5, 5 Ice:4", scene.Tell(() => battle.Apply(breath)));
    }
}
