/*
 * Puts a few units on a board, gives one of them a passive ability or an effect, and compares
 * exact health, stats or tiles after a move, a hit or the end of a turn. The usual path is
 * Configure for the ability's numbers, Battle.Add for the units, then an event and the assertions.
 * Expected sums start from the bench's plain unit, which has 100 health and 10 damage. Where a
 * number string gives two values after a name, a unit of level 2 uses the second, so the order of
 * the values matters. A test that depends on whose turn it is first calls EndTurn or EndRound.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>Units with stats that depend on their situation, and those that save their skin when they are hit.</summary>
public class InnateAbilityTests : AbilityBench
{
    private Piece AddEnemy(int column, int row, Action<UnitConfiguration>? configure = null) => Battle.Add(Battle.Foe, column, row, configure);

    // Stats

    [Theory]
    [InlineData(TriggeredAbilityType.CouchedLance, 10, 18)]
    [InlineData(TriggeredAbilityType.Kaln_FiringPosition, 18, 10)]
    public void SomeFightBetterAfterAMoveAndOthersBefore(TriggeredAbilityType ability, int damageBefore, int damageAfter)
    {
        // At level 2 the bonus is 8, so 18 is 10 + 8. One ability pays out after the move and the
        // other before it, which is why both cases share these numbers.
        Configure(ability, "extraDmg 5 8, dmg 5 8");
        var unit = Battle.Add(Battle.You, 4, 4, With(ability, level: 2));
        AddEnemy(4, 6);
        Battle.Start();
        Assert.Equal(damageBefore, unit.Damage);
        Battle.Move(unit, 4, 5);
        Assert.Equal(damageAfter, unit.Damage);
        // The end of the turn takes away the bonus in both cases: the lance falls back from 18 to
        // 10, and the firing position, already at 10 after its move, doesn't regain its 8 yet.
        Battle.EndTurn(Battle.You);
        Assert.Equal(10, unit.Damage);
    }

    [Theory]
    [InlineData(TriggeredAbilityType.DesertStrider, EffectType.DryBush_DefenseBonus, StatType.Movement, 2)]
    [InlineData(TriggeredAbilityType.Whiteout, EffectType.Ice, StatType.BlockChance, 30)]
    [InlineData(TriggeredAbilityType.Whiteout, EffectType.Ice, StatType.BlockDamage, 7)]
    public void SomeGroundsAreBetterThanOthers(TriggeredAbilityType ability, EffectType ground, StatType stat, int extra)
    {
        // One string serves both abilities, and each case checks one stat from it. At level 2 that
        // means block chance 30 and block damage 7, while the single movement value 2 holds at
        // this level too.
        Configure(ability, "extraMovement 2, blockChance 20 30, blockDmg 5 7");
        var unit = Battle.Add(Battle.You, 4, 4, With(ability, level: 2));
        AddEnemy(4, 8);
        var before = unit.Stat(stat);
        // The ground is an effect on the tile and not on the unit, so the bonus has to vanish once
        // the unit steps to 4/5, although the effect lasts for nine turns.
        Battle.AddEffect(Battle.Tile(4, 4), ground, turns: 9);
        Assert.Equal(before + extra, unit.Stat(stat));
        Battle.Move(unit, 4, 5);
        Assert.Equal(before, unit.Stat(stat));
    }

    [Fact]
    public void AMossvekFightsBetterInShrubs()
    {
        Configure(TriggeredAbilityType.MossvekAbility, "extraDmgPct 50");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.MossvekAbility));
        var enemy = AddEnemy(4, 5);
        Hit(unit, enemy);
        // The modifier adds 0 armor, so only the type of the effect on the owner's tile can change
        // the result. It has to come between the two hits: the first does the plain 10, the second
        // 10 plus 50 percent, which is 15.
        Battle.Run(DSL.AddStaticStatModifierEffect(DSL.Tiles(DSL.Owner), EffectType.Shrub_BonusDefense, StatType.FixedArmor, 0), unit);
        Hit(unit, enemy);
        Assert.Equal(100 - 10 - 15, enemy.Health);
    }

    /// <summary>
    /// Each unit beside or near the hawk eye fails or meets one condition. The friend at 4/5 is
    /// ranged and adjacent and gets 8 damage and 1 range, the one at 4/3 is adjacent but not
    /// ranged, the one at 4/6 is ranged but two tiles away, and the owner doesn't teach itself
    /// although it is ranged.
    /// </summary>
    [Fact]
    public void OnlyRangedFriendsBesideItLearnFromAHawkEye()
    {
        Configure(TriggeredAbilityType.HawkEye, "extraDmg 5 8, extraRange 1");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.HawkEye, 2, UnitTrait.Ranged));
        Piece[] units =
        [
            unit, Battle.Add(Battle.You, 4, 5, With(UnitTrait.Ranged)), Battle.Add(Battle.You, 4, 3), Battle.Add(Battle.You, 4, 6, With(UnitTrait.Ranged)),
        ];
        Battle.Start();
        Assert.Equal([(10, 0), (18, 1), (10, 0), (10, 0)], units.Select(each => (each.Damage, each.Stat(StatType.Range, StatPart.Modification))));
    }

    [Fact]
    public void FuryTakesSeveralEnemies()
    {
        Configure(TriggeredAbilityType.RighteousFury, "extraDmg 5, minAdjacentEnemies 2");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.RighteousFury));
        var enemy = AddEnemy(4, 6);
        // This enemy is adjacent from the start, so the count is 1 and below the minimum of 2. The
        // bonus of 5 appears when the other enemy steps from 4/6 to 4/5.
        AddEnemy(4, 3);
        Battle.Start();
        Assert.Equal(10, unit.Damage);
        Battle.Move(enemy, 4, 5);
        Assert.Equal(15, unit.Damage);
    }

    [Fact]
    public void ATinkeredWeaponLosesHalfOfWhatItWas()
    {
        Configure(TriggeredAbilityType.BattleTinkerer, "extraDmg 10");
        // The odd damage shows the rounding: half of 7 is 3 in whole numbers, so 7 - 3 + 10 gives
        // 14. Removing the effect must bring back exactly 7, with nothing lost to that rounding.
        var unit = Battle.Add(Battle.You, 4, 4, configuration => configuration.Damage = 7);
        AddEffect(EffectType.BattleTinkerer_ExtraDmg, unit, unit);
        Assert.Equal(14, unit.Damage);
        Battle.Run(DSL.RemoveEffect(DSL.Owner, EffectType.BattleTinkerer_ExtraDmg), unit);
        Assert.Equal(7, unit.Damage);
    }

    [Fact]
    public void EachDeathMakesTheBirdsFiercerUpToALimit()
    {
        Configure(TriggeredAbilityType.BirdWhisperer, "extraDmg 5, maxDmg 12, nrOfProjectiles 2");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.BirdWhisperer));
        Piece[] enemies = [AddEnemy(0, 0), AddEnemy(0, 1), AddEnemy(0, 2), AddEnemy(0, 3)];
        var friend = Battle.Add(Battle.You, 0, 4);
        // The elements are evaluated from left to right, so the first value is read before anybody
        // dies, and each strike happens just before its own reading. Three deaths would give 15,
        // but maxDmg holds the bonus at 12, and the friend's death can't raise it further. The
        // fourth enemy stays alive throughout.
        Assert.Equal([0, 5, 10, 12, 12], [ExtraDamage(), .. new[] { enemies[0], enemies[1], enemies[2], friend }.Select(victim =>
        {
            Battle.Strike(unit, victim, 100);
            return ExtraDamage();
        })]);
        // The deaths alone don't add projectiles. The 2 arrive with the end of the round, while
        // the damage is already there after each strike.
        Assert.Equal(0, unit.Entity.GetAbilityStatModification(AbilityConstantType.nrOfProjectiles));
        Battle.EndRound();
        Assert.Equal(2, unit.Entity.GetAbilityStatModification(AbilityConstantType.nrOfProjectiles));
        Battle.Run(DSL.RemoveEffect(DSL.Owner, EffectType.BirdWhisperer_ExtraDmg), unit);
        Assert.Equal(0, ExtraDamage());

        int ExtraDamage() => unit.Entity.GetAbilityStatModification(AbilityVariableType.extraDmg);
    }

    /// <summary>
    /// Two hits taken add 5 each to the basic 10, which makes 20. The second reading after EndRound
    /// guards against the bonus being treated as one that runs out with the round.
    /// </summary>
    [Fact]
    public void RageGrowsWithEveryBlowAndStays()
    {
        Configure(TriggeredAbilityType.HeroicRage, "extraDmg 5");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.HeroicRage));
        var enemy = AddEnemy(4, 5);
        Hit(enemy, unit);
        Hit(enemy, unit);
        Assert.Equal(20, unit.Damage);
        Battle.EndRound();
        Assert.Equal(20, unit.Damage);
    }

    [Fact]
    public void ArmorThatIsLostFeedsTheAbilityOfAnIronbark()
    {
        // Half of a hit goes to the armor, so 10 damage costs 5 of the 20 armor. Without this
        // setting the expected loss wouldn't follow from the hit.
        Battle.Configuration.Damage.ArmorPercentage = 50;
        Configure(TriggeredAbilityType.Ironbark, "hpToHeal 3, armorToRepair 2");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.Ironbark) + (configuration => configuration.Armor = 20));
        var friend = Battle.Add(Battle.You, 4, 5, configuration => configuration.Armor = 20);
        var enemy = AddEnemy(4, 3);
        Hit(enemy, unit, damage: 10);
        var lost = 20 - unit.Armor;
        Assert.Equal(5, lost);
        Assert.Equal(lost, unit.Entity.GetAbilityStatModification(AbilityVariableType.extraDmg));
        // The friend loses armor in the same way, but the bonus of the ironbark has to stay as it
        // was, since it counts its own losses.
        Hit(enemy, friend, damage: 10);
        Assert.Equal(lost, unit.Entity.GetAbilityStatModification(AbilityVariableType.extraDmg));
        // The end of the round repairs 2 armor, so the unit stands at 20 - 5 + 2 = 17 and not at
        // its full armor again.
        Battle.EndRound();
        Assert.Equal(20 - lost + 2, unit.Armor);
    }

    [Fact]
    public void AShadeStrikesOnceWithTheStrengthOfItsMaster()
    {
        Battle.Define("Shade", unit => unit.Damage = 3);
        var master = Battle.Add(Battle.You, 4, 4, unit => (unit.Damage, unit.CritDamage) = (25, 6));
        var enemy = AddEnemy(4, 6);
        Battle.Run(DSL.Spawn(DSL.Owner, DSL.Get(Battle.Tile(4, 5)), "Shade", default), master);
        var shade = Battle.Tile(4, 5).GetUnit(Battle.State)!;
        // The first effect gives the shade the attack and critical damage of its master, 25 and 6
        // instead of 3 and 0. The second takes them away again after the shade's own attack, so
        // both must be on it before the fight goes on.
        AddEffect(EffectType.ShadeAttack_InitialDmg, master, shade);
        AddEffect(EffectType.ShadeAttack_ResetInitialDmg, master, shade);
        Assert.Equal((25, 6), (Now(shade, StatType.Attack), Now(shade, StatType.CriticalDamage)));
        // An attack by the master must not use up the borrowed strength. The reset belongs to the
        // attack of the shade, which follows as a message of its own.
        Hit(master, enemy);
        Assert.Equal(25, Now(shade, StatType.Attack));
        Battle.Apply(new ActiveAbilityMessage(shade.Id, enemy.Id, ActiveAbilityType.Brem_NormalAttack, skipFlags: true));
        Assert.Equal((3, 0), (Now(shade, StatType.Attack), Now(shade, StatType.CriticalDamage)));
    }

    [Fact]
    public void RestGivesStarPowerAndAnAbilitySpendsIt()
    {
        Configure(TriggeredAbilityType.StarPower, "extraRange 1, extraDmgPct 50");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.StarPower));
        var enemy = AddEnemy(4, 5);
        // Each round of rest adds 1 range and 50 percent damage. After two rounds the attack does
        // 10 plus 100 percent, which is 20 and leaves 80, and the range bonus drops to 0 with it.
        Battle.EndRound();
        Battle.EndRound();
        Assert.Equal(2, unit.Stat(StatType.Range, StatPart.Modification));
        Battle.Attack(unit, enemy);
        Assert.Equal((80, 0), (enemy.Health, unit.Stat(StatType.Range, StatPart.Modification)));
        Battle.EndRound();
        // The unit already stands on 4/4, so this is a move to its own tile.
        Battle.Move(unit, 4, 4);
        Assert.Equal(0, unit.Stat(StatType.Range, StatPart.Modification));
    }

    // Saving one's skin

    [Fact]
    public void FearDrivesAUnitAwayFromItsAttacker()
    {
        // No numbers are configured, as the test needs only the place. It is written as
        // column/row, so the hit from 4/3 sends the unit from 4/4 to 3/5.
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.FearOfDeathAbility));
        var enemy = AddEnemy(4, 3);
        Hit(enemy, unit);
        Assert.Equal("3/5", unit.Place);
    }

    [Fact]
    public void TheFirstHitInAnEnemyTurnThrowsAUnitOntoTheNextDune()
    {
        Configure(TriggeredAbilityType.ShiftingSands, "defensePct 50, minHp 30");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.ShiftingSands));
        var enemy = AddEnemy(4, 3);
        // The unit's own turn is still running, so this hit does its full 10 and moves nobody.
        Hit(enemy, unit);
        Assert.Equal((90, "4/4"), (unit.Health, unit.Place));
        Battle.EndTurn(Battle.You);
        // Even halved by defensePct, 130 would take 65 from 90 and leave 25, so the 30 shows that
        // minHp holds as well.
        Hit(enemy, unit, damage: 130);
        Assert.Equal(30, unit.Health);
        Assert.NotEqual("4/4", unit.Place);
        var place = unit.Place;
        // The protection is spent for this turn: the next hit does its full 10 and goes below
        // minHp, from 30 to 20.
        Hit(enemy, unit, damage: 10);
        Assert.Equal((20, place), (unit.Health, place));
    }

    [Fact]
    public void AShellTakesTheHitsAfterTheFirst()
    {
        Configure(TriggeredAbilityType.ShellUp, "shieldHp 15");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.ShellUp));
        var enemy = AddEnemy(4, 3);
        Battle.EndTurn(Battle.You);
        // The hit that raises the shell still costs 10 health, and the shield of 15 is there only
        // afterwards. The next hit takes 10 from the shield and none from the health.
        Hit(enemy, unit);
        Assert.Equal((90, 15), (unit.Health, unit.Stat(StatType.Shield)));
        Hit(enemy, unit);
        Assert.Equal((90, 5), (unit.Health, unit.Stat(StatType.Shield)));
        Hit(enemy, unit);
        Assert.False(unit.Has(EffectType.ShelledUp));
        // The third hit broke the last 5 of the shield. A further one in the same enemy turn must
        // not raise a new shell.
        Hit(enemy, unit);
        Assert.Equal(0, unit.Stat(StatType.Shield));
    }

    /// <summary>
    /// The cases cover the rounding and the upper end. Half of 3 is 1.5 and leaves 2, half of 100
    /// leaves 50, and a share of 100 percent still costs one point, so 10 becomes 9.
    /// </summary>
    [Theory]
    [InlineData(3, 50, 2)]
    [InlineData(100, 50, 50)]
    [InlineData(10, 100, 9)]
    public void TheFirstAttackOfAnEnemyLeavesAShareOfTheHealth(int health, int share, int left)
    {
        Configure(TriggeredAbilityType.HypersensoryAbilities, $"hpPct {share}");
        var unit = Battle.Add(Battle.You, 4, 4, configuration => configuration.Health = health);
        var enemy = AddEnemy(4, 3);
        // The effect is put on the unit directly, without the ability that would normally bring
        // it. The 500 damage would kill at any of the healths tested, so what is left comes from
        // this effect.
        AddEffect(EffectType.HypersensoryAbilities_MinimalHealth, unit, unit);
        Battle.EndTurn(Battle.You);
        Hit(enemy, unit, damage: 500);
        Assert.Equal(left, unit.Health);
    }

    [Fact]
    public void AnArrowAnswersOneMeleeAttackInATurn()
    {
        Configure(TriggeredAbilityType.ParthianArrow, "dmg 20, maxMov 2");
        // The passive ability reacts to the hit and the active one is the shot it fires, so both
        // need their numbers.
        Configure(ActiveAbilityType.ParthianArrowAttack, "dmg 20, maxMov 2");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.ParthianArrow) + (configuration =>
            configuration.Weapons.Add(new() { DamageProfileType = DamageProfileType.Physical, Hits = 1, Range = 3 })));
        var enemy = AddEnemy(4, 3);
        Battle.EndTurn(Battle.You);
        // The answered hit costs 5 health instead of 10, and the arrow does 20 to the enemy. The
        // second hit does its full 10 and gets no answer, as the enemy's health stays at 80.
        Hit(enemy, unit);
        Assert.Equal((95, 80), (unit.Health, enemy.Health));
        Hit(enemy, unit);
        Assert.Equal((85, 80), (unit.Health, enemy.Health));
    }

    // Held and bound

    [Fact]
    public void BloodRunsInTheOwnTurnOnly()
    {
        Configure(TriggeredAbilityType.BleedingDamage, "hpPct 20");
        var unit = Battle.Add(Battle.You, 4, 4);
        AddEffect(EffectType.Bleeding, AddEnemy(4, 6), unit);
        // This starts the enemy's turn, in which the wound does nothing. The 20 percent of 100
        // health are lost when the unit's own turn comes round again.
        Battle.EndTurn(Battle.You);
        Assert.Equal(100, unit.Health);
        Battle.EndTurn(Battle.Foe);
        Assert.Equal(80, unit.Health);
    }

    [Fact]
    public void ACageTakesAllFromAUnitUntilItBreaks()
    {
        Configure(ActiveAbilityType.GlimbrassCage, "hp 15");
        Configure(TriggeredAbilityType.CouchedLance, "extraDmg 5");
        Configure(TriggeredAbilityType.ShellUp, "shieldHp 5");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.ShellUp));
        var enemy = AddEnemy(4, 5);
        var friend = Battle.Add(Battle.You, 4, 3);
        Battle.Start();
        // Start has to come first, as the passive ability is made ready there. Otherwise its
        // absence inside the cage would prove nothing.
        Assert.NotNull(unit.Entity.GetOwnedEffect(Battle.State, EffectType.ReadyToShellUp));
        AddEffect(EffectType.GlimbrassCage_Effect, enemy, unit, turns: 4);
        Assert.Equal((15, true), (unit.Stat(StatType.Shield), unit.Entity.HasEnemyShield()));
        Assert.Null(unit.Entity.GetOwnedEffect(Battle.State, EffectType.ReadyToShellUp));
        Assert.True(unit.Has(EffectType.Incapacitated_BlockMovement) && unit.Has(EffectType.Incapacitated_BlockAbility));
        // The cage counts as an enemy shield, so a friend can break it. Exactly 15 damage uses it
        // up without touching the health, and that ends the incapacity and gives the passive
        // ability back.
        Hit(friend, unit, damage: 15);
        Assert.Equal((100, 0), (unit.Health, unit.Stat(StatType.Shield)));
        Assert.False(unit.Has(EffectType.Incapacitated) || unit.Has(EffectType.Incapacitated_BlockMovement));
        Assert.NotNull(unit.Entity.GetOwnedEffect(Battle.State, EffectType.ReadyToShellUp));
    }

    [Theory]
    [InlineData("move", false)]
    [InlineData("stay near", true)]
    [InlineData("attack", false)]
    [InlineData("die", false)]
    public void AnElementalNeedsItsSummoner(string what, bool lives)
    {
        Configure(ActiveAbilityType.SummonIceElemental, "range 2, hp 50 60, dmg 5 6, armor 0 1, unitToSpawn Elemental");
        Battle.Define("Elemental");
        // The level of an active ability is set apart from that of a passive one. At level 2 the
        // elemental gets 60 health and 6 damage.
        var unit = Battle.Add(Battle.You, 4, 4, With(ActiveAbilityType.SummonIceElemental) + (configuration => configuration.ActiveAbilityLevel = new(2)));
        var enemy = AddEnemy(4, 2);
        Battle.Use(unit, ActiveAbilityType.SummonIceElemental, Battle.Tile(4, 6));
        var elemental = Battle.Tile(4, 6).GetUnit(Battle.State)!;
        Assert.Equal((60, 6), (Now(elemental, StatType.Health), Now(elemental, StatType.Attack)));
        Assert.True(elemental.HasEffect(Battle.State, EffectType.IceElementalBond_BlockMovement, onlyActive: true));
        // The summoner at 3/3 is out of the range of 2 from the elemental at 4/6, while at 4/5 it
        // stands beside it. The attack case only raises the event before an ability, so the bond
        // breaks without any damage being done.
        if (what == "move") Battle.Move(unit, 3, 3);
        if (what == "stay near") Battle.Move(unit, 4, 5);
        if (what == "attack") Raise(EventTriggerType.PreUnitAbility, unit, enemy);
        if (what == "die") Battle.Strike(enemy, unit, 100);
        Assert.Equal(lives, elemental.IsAlive(Battle.State));
    }

    [Fact]
    public void WhatHurtsTheChildHurtsTheFirstOfItsLine()
    {
        Battle.Define("Child", With(TriggeredAbilityType.LifeBondAbility));
        var root = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.LifeBondAbility));
        var enemy = AddEnemy(4, 7);
        Battle.Run(DSL.Spawn(DSL.Owner, DSL.Get(Battle.Tile(4, 5)), "Child", default), root);
        var child = Battle.Tile(4, 5).GetUnit(Battle.State)!;
        // The child is named as the one that spawns, which makes a line of three. Damage to the
        // grandchild goes to the root at its head as well, 10 each, and skips the child in
        // between.
        Battle.Run(DSL.Spawn(DSL.Get(child), DSL.Get(Battle.Tile(4, 6)), "Child", default), root);
        var grandchild = Battle.Tile(4, 6).GetUnit(Battle.State)!;
        Battle.Run(DSL.AttackWithAttackDamage(DSL.Owner, DSL.Get(grandchild), DSL.Direct(10), ActiveAbilityType.None), enemy);
        Assert.Equal((90, 100, 90), (root.Health, Now(child, StatType.Health), Now(grandchild, StatType.Health)));
    }
}
