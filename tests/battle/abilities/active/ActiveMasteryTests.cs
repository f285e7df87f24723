/*
 * Plays one small battle per case and compares health, places, stats and effects after an active
 * ability was used. AddUser gives the ability a shared sheet of numbers and places its caster; the
 * test then adds enemies and friends and calls Battle.Use. Expected values follow from that sheet
 * and from units that start with 100 health and 10 damage, so a change to either shifts many
 * results. Tests that need entities or tiles before the ability is used start the battle
 * themselves.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>Active abilities that do more than strike a target: they hold, move, help, bring others, or gather strength.</summary>
public class ActiveMasteryTests : AbilityBench
{
    /// <summary>
    /// Where a name has two numbers, the first is for level 1 and the second for level 2: minDmg
    /// gives 10, then 20. A single number also serves level 2, as effectLevel 2 does for the
    /// machines' revenge.
    /// </summary>
    private const string Numbers4 = """
        dmg 10 20, minDmg 10 20, maxDmg 10 20, minAdjacentDmg 4 8, maxAdjacentDmg 4 8, extraDmg 3 6, minProjectiles 4 5, maxProjectiles 4 5,
        hpToHeal_1 5 6, hpToHeal_2 7 8, shieldHp 15 25, hp 15 25, extraChance 5 6, summonHp 20 30, summonDmg 5 8, summonArmor 0 0, objectHp 40 50,
        nrOfSummons 1 2, nrOfTiles 2 3, extraPierceRatio 1 2, range 3, range_2 1, nrOfHits 1, maxTargets 3, healthPct 50, nrOfRounds 1, effectLevel 2,
        effectLevel_2 9, maxAdjacentTargets 2, unitToSpawn Helper, unitId Helper
        """;

    private Piece AddEnemy(int column, int row, Action<UnitConfiguration>? configure = null) => Battle.Add(Battle.Foe, column, row, configure);

    /// <summary>
    /// Places the caster and sets the numbers of its ability alone; any other ability in the battle
    /// needs its own Configure. The extra numbers come after the shared ones, so a name such as
    /// range can occur twice, the later time with the test's value. Left empty, they leave a
    /// trailing comma, which Configure has to accept.
    /// </summary>
    private Piece AddUser(ActiveAbilityType ability, int column = 4, int row = 4, int level = 1, Action<UnitConfiguration>? configure = null, string numbers = "")
    {
        Configure(ability, $"{Numbers4}, {numbers}");
        // Zero, so that this bonus does not alter the damage the tests expect.
        Configure(TriggeredAbilityType.SpiderWebDefenseBonus, "DefenseBonus 0");
        return Battle.Add(Battle.You, column, row, unit =>
        {
            (unit.ActiveAbilities, unit.ActiveAbilityLevel) = ([ability], new(level));
            // Runs last, so a test can add to or replace what was set above.
            configure?.Invoke(unit);
        });
    }

    private IEntity? On(int column, int row) => Battle.Tile(column, row).GetUnit(Battle.State);
    /// <summary>
    /// Gives an empty string for an empty tile, so it can be compared without a null check.
    /// </summary>
    private string Kind(int column, int row) => On(column, row)?.GetUnitId().ToString() ?? "";
    private bool IsOn(int column, int row, EffectType effect) => Battle.Tile(column, row).HasEffect(Battle.State, effect, onlyActive: false);

    /// <summary>What three enemies lose: the target at (4, 5), one beside both at (5, 5), one behind it at (4, 6).</summary>
    [Theory]
    [InlineData(ActiveAbilityType.NaturesStrike, "40|100", "")]
    [InlineData(ActiveAbilityType.Nightripple, "10 10 10", "20 20 20")]
    [InlineData(ActiveAbilityType.PinDown, "10 0 0", "20 0 0")]
    [InlineData(ActiveAbilityType.RainOfIce, "10 4 4", "20 8 8")]
    [InlineData(ActiveAbilityType.RapidShot, "10 0 0", "20 0 0")]
    [InlineData(ActiveAbilityType.RazorClaws, "10 0 0", "20 0 0")]
    [InlineData(ActiveAbilityType.RockForm, "10 4 0", "20 8 0")]
    [InlineData(ActiveAbilityType.SwordStorm, "20 20 0|20 10 10|20 0 20", "40 40 0|40 20 20|40 0 40")]
    [InlineData(ActiveAbilityType.WebChuck, "10 0 0", "20 0 0")]
    [InlineData(ActiveAbilityType.WebSpray, "10 0 10", "20 0 20")]
    [InlineData(ActiveAbilityType.BlightGrenades, "10 0 10", "20 0 20")]
    [InlineData(ActiveAbilityType.MurderousSwing, "10 10 0", "20 20 0")]
    public void EnemiesAreStruck(ActiveAbilityType ability, string first, string second)
    {
        // Level 1 is played on a new instance of this class, which has a battle of its own; the
        // enemies of level 2 therefore start unhurt. NaturesStrike is judged by the sum of the
        // losses, as it does not matter which enemy bears them.
        var losses = new ActiveMasteryTests().Strike(ability, 1);
        // Looks for an exact match among the outcomes divided by a bar. SwordStorm has three at
        // level 1, which spread the same total of 40 differently: 20 20 0, 20 10 10 and 20 0 20.
        Assert.Contains(ability == ActiveAbilityType.NaturesStrike ? losses.Split(' ').Sum(int.Parse).ToString() : losses, first.Split('|'));
        // An empty second outcome skips level 2.
        if (second != "") Assert.Contains(Strike(ability, 2), second.Split('|'));
    }

    /// <summary>
    /// Returns the losses in the order of the array below, so "10 4 0" means 10 for the target, 4
    /// for the one beside it and none for the one behind.
    /// </summary>
    private string Strike(ActiveAbilityType ability, int level)
    {
        var unit = AddUser(ability, level: level);
        Piece[] enemies = [AddEnemy(4, 5), AddEnemy(5, 5), AddEnemy(4, 6)];
        // Comes before GetTarget, which may need the tile on which the enemy stands in the running
        // battle.
        Battle.Start();
        Battle.Use(unit, ability, GetTarget(ability, unit, enemies[0]));
        return string.Join(' ', enemies.Select(enemy => 100 - enemy.Health));
    }

    /// <summary>
    /// Picks the kind of target the ability asks for: the caster itself comes first, then the tile
    /// under the enemy, and otherwise the enemy. That lets one test serve abilities that aim in
    /// different ways.
    /// </summary>
    private IEntity GetTarget(ActiveAbilityType ability, Piece caster, Piece target)
    {
        var options = Battle.Runner.AbilitiesDatabase.GetActive(ability).TargetingOptions;
        return options.IsSelfCasting ? caster.Entity : options.IsTileTargeting ? target.Entity.GetMainTile(Battle.State)! : target.Entity;
    }

    // Strikes

    [Theory]
    [InlineData(ActiveAbilityType.NaturesStrike, UnitTrait.Summon, 80)]
    [InlineData(ActiveAbilityType.Nightripple, UnitTrait.Summon, 10)]
    public void SummonsAreStruckFirst(ActiveAbilityType ability, UnitTrait trait, int loss)
    {
        var unit = AddUser(ability);
        // The summon is two tiles from the caster and the other enemy only one, so nearness cannot
        // be why the summon is preferred.
        var (summon, other) = (AddEnemy(4, 6, With(trait)), AddEnemy(4, 3));
        Battle.Use(unit, ability, unit);
        // NaturesStrike spends all its 80 on the summon. Nightripple takes 10 from both, and its
        // preference shows only in who is incapacitated.
        Assert.Equal((loss, ability == ActiveAbilityType.Nightripple ? 10 : 0), (100 - summon.Health, 100 - other.Health));
        Assert.Equal(ability == ActiveAbilityType.Nightripple, summon.Has(EffectType.Incapacitated));
        Assert.False(other.Has(EffectType.Incapacitated));
    }

    [Fact]
    public void RipplesAreStrongerInTheDark()
    {
        var unit = AddUser(ActiveAbilityType.Nightripple, level: 2);
        var enemy = AddEnemy(4, 6);
        Battle.AddEffect(Battle.Tile(4, 6), EffectType.Darkness, turns: 9);
        Battle.Use(unit, ActiveAbilityType.Nightripple, unit);
        // At level 2 the ripple does 20, and the dark tile adds extraDmg 6: 100 - 26 = 74.
        Assert.Equal(74, enemy.Health);
    }

    [Fact]
    public void BlueFriendsLikeTheIce()
    {
        var unit = AddUser(ActiveAbilityType.RainOfIce);
        var enemy = AddEnemy(4, 6);
        // Starts at half health, so that healing has room to show.
        var blue = Battle.Add(Battle.You, 4, 7, friend => (friend.Affinity, friend.RemainingHealth) = (UnitAffinity.Blue, 50));
        var red = Battle.Add(Battle.You, 5, 6, friend => friend.Affinity = UnitAffinity.Red);
        Battle.Use(unit, ActiveAbilityType.RainOfIce, enemy);
        // The target loses 10. Both friends are next to it and meet the adjacent damage of 4,
        // which heals the blue one from 50 to 54 and takes the red one from 100 to 96.
        Assert.Equal((90, 54, 96), (enemy.Health, blue.Health, red.Health));
        Assert.True(IsOn(4, 6, EffectType.Ice) && IsOn(4, 7, EffectType.Ice));
    }

    [Theory]
    [InlineData(5, 3)]
    [InlineData(1, 1)]
    public void EachKillIsFollowedByAnotherShot(int targets, int shots)
    {
        // The weapon reaches 8 tiles, enough for the farthest enemy on 0/8, which is 6 away from
        // the caster.
        var unit = AddUser(ActiveAbilityType.RapidShot, numbers: $"maxTargets {shots}", configure: configuration =>
            configuration.Weapons.Add(new() { DamageProfileType = DamageProfileType.Physical, Hits = 1, Range = 8 }));
        // Health 10 equals the damage at level 1, so each shot that hits kills and can call for
        // the next one.
        var enemies = Enumerable.Range(0, targets).Select(i => AddEnemy(i, 8, enemy => enemy.Health = 10)).ToArray();
        Battle.Use(unit, ActiveAbilityType.RapidShot, enemies[0]);
        // With five enemies the shots end at maxTargets 3, and two enemies survive; with a single
        // enemy there is one kill.
        Assert.Equal(shots, enemies.Count(enemy => !enemy.IsAlive));
    }

    [Fact]
    public void ClawsTearWhatIsLeftFromOthers()
    {
        var unit = AddUser(ActiveAbilityType.RazorClaws, level: 2);
        var (weak, other, far) = (AddEnemy(4, 5, enemy => enemy.Health = 8), AddEnemy(4, 3), AddEnemy(4, 7));
        Battle.Use(unit, ActiveAbilityType.RazorClaws, weak);
        // Of the 20 damage at level 2, the weak enemy absorbs 8 and the remaining 12 go to the
        // other one beside the caster: 100 - 12 = 88. The far one is three tiles away and loses
        // nothing.
        Assert.Equal((false, 88, 100), (weak.IsAlive, other.Health, far.Health));
    }

    [Fact]
    public void ALoneEnemyIsSwungAtHarder()
    {
        var unit = AddUser(ActiveAbilityType.MurderousSwing);
        var enemy = AddEnemy(4, 5);
        Battle.Use(unit, ActiveAbilityType.MurderousSwing, enemy);
        // The usual 10 and extraDmg 3 make 13.
        Assert.Equal(87, enemy.Health);
    }

    [Fact]
    public void WhoeverIsLeftOfSeveralIsNotSwungAtHarder()
    {
        var unit = AddUser(ActiveAbilityType.MurderousSwing);
        var (weak, other) = (AddEnemy(4, 5, enemy => enemy.Health = 1), AddEnemy(4, 3));
        Battle.Use(unit, ActiveAbilityType.MurderousSwing, weak);
        // The first enemy dies of this very swing, yet the second loses 10 and not 13: being the
        // last one left afterwards does not earn the bonus.
        Assert.Equal((false, 90), (weak.IsAlive, other.Health));
    }

    [Fact]
    public void StoneIsToughAndWeak()
    {
        var unit = AddUser(ActiveAbilityType.RockForm, configure: configuration => configuration.RemainingHealth = 30);
        Battle.Use(unit, ActiveAbilityType.RockForm, AddEnemy(4, 5));
        // The maximum doubles from 100 to 200 and health is filled up to it from 30, while damage
        // is halved from 10 to 5.
        Assert.Equal((200, 200, 5), (unit.Health, unit.MaxHealth, unit.Damage));
    }

    [Fact]
    public void ABarrageHasTheRocketsOfEachTurn()
    {
        Configure(TriggeredAbilityType.RocketBarrage_ExtraProjectiles, "");
        var unit = AddUser(ActiveAbilityType.RocketBarrage);
        var enemy = AddEnemy(4, 6);
        Battle.EndRound();
        // Clears the board of fire, so that the fire found at the end comes from the barrage.
        Battle.Run(DSL.RemoveEffect(DSL.AllTiles(), EffectType.Fire), unit);
        Configure(TriggeredAbilityType.EnvFireTileDamage, "hpPct 0");
        Battle.Use(unit, ActiveAbilityType.RocketBarrage, unit);
        // The barrage is first used in the second round and takes 20, twice the damage of 10 in
        // the sheet.
        Assert.Equal((80, true), (enemy.Health, IsOn(4, 6, EffectType.Fire)));
    }

    // Holds and moves

    [Fact]
    public void AChargeTakesThePlaceOfTheTarget()
    {
        var unit = AddUser(ActiveAbilityType.NobleCharge);
        var enemy = AddEnemy(4, 5);
        Battle.Use(unit, ActiveAbilityType.NobleCharge, enemy);
        // The enemy is pushed one tile on, from 4/5 to 4/6, which frees its tile for the caster.
        Assert.Equal(("4/5", "4/6", 90), (unit.Place, enemy.Place, enemy.Health));
    }

    [Fact]
    public void AHookPullsTheTargetIn()
    {
        // The enemy is exactly 2 tiles away, at the limit of this range.
        var unit = AddUser(ActiveAbilityType.RopeHook, numbers: "range 2");
        var enemy = AddEnemy(4, 6);
        Battle.Use(unit, ActiveAbilityType.RopeHook, enemy);
        Assert.Equal(("4/5", 90), (enemy.Place, enemy.Health));
    }

    /// <summary>
    /// If every tile around the caster is taken, the enemy stays on 4/7 but is struck all the same.
    /// </summary>
    [Theory, InlineData(false, "4/5"), InlineData(true, "4/7")]
    public void ATongueBringsTheTargetNearWhereThereIsRoom(bool isCrowded, string place)
    {
        var unit = AddUser(ActiveAbilityType.TongueStrike, configure: configuration =>
            configuration.Weapons.Add(new() { DamageProfileType = DamageProfileType.Physical, Hits = 1, Range = 4 }));
        // The range is set as a stat as well as on the weapon; 4 covers the 3 tiles to the enemy.
        Battle.Run(DSL.ChangeStat(DSL.Owner, new(StatType.Range, StatPart.Initial), ChangeStatMode.Set, DSL.Direct(4)), unit);
        var enemy = Battle.Add("Unit1", Battle.Foe, 4, 7);
        if (isCrowded)
            foreach (var tile in Battle.Runner.BattleQuery.GetAdjacentTiles(unit.Entity))
                Battle.Add("Unit1", Battle.You, tile.GetCoordinates().Column, tile.GetCoordinates().Row);
        Battle.Use(unit, ActiveAbilityType.TongueStrike, enemy);
        Assert.Equal((place, 90), (enemy.Place, enemy.Health));
    }

    [Fact]
    public void TheProvokedStrikeAndAreOutOfPlay()
    {
        Configure(TriggeredAbilityType.ShellUp, "shieldHp 15");
        var unit = AddUser(ActiveAbilityType.ProvokingSnap, configure: With(TriggeredAbilityType.ShellUp));
        var enemy = AddEnemy(4, 5);
        Battle.Use(unit, ActiveAbilityType.ProvokingSnap, enemy);
        // The caster has lost 10 to the enemy's blow and still has its whole shield of 15, so the
        // shield comes only after that blow.
        Assert.Equal((90, 90, 15), (enemy.Health, unit.Health, unit.Stat(StatType.Shield)));
        Assert.True(enemy.Has(EffectType.Incapacitated));
    }

    [Fact]
    public void ATauntDrawsAllAttacksOntoAShield()
    {
        var unit = AddUser(ActiveAbilityType.Taunt, level: 2);
        var (near, far) = (AddEnemy(4, 5), AddEnemy(4, 7));
        Battle.Use(unit, ActiveAbilityType.Taunt, unit);
        Assert.Equal(25, unit.Stat(StatType.Shield));
        // The near enemy stands beside the caster and is taunted; the far one, three tiles away,
        // is not.
        Assert.Equal([true, false], new[] { near, far }.Select(enemy => enemy.Has(EffectType.Taunted_OnlySpecificTargets)));
    }

    [Fact]
    public void NobodyIsCagedTwice()
    {
        var unit = AddUser(ActiveAbilityType.GlimbrassCage);
        // Stands next to the enemy on its other side and has the same ability, so only the first
        // cage should rule the target out.
        var second = Battle.Add(Battle.You, 4, 6, With(ActiveAbilityType.GlimbrassCage));
        var enemy = AddEnemy(4, 5);
        Battle.Use(unit, ActiveAbilityType.GlimbrassCage, enemy);
        Assert.Equal((15, true), (enemy.Stat(StatType.Shield), enemy.Has(EffectType.Incapacitated)));
        // Asks the targeting rules without using the ability; any reason other than None means
        // that the enemy is refused.
        Assert.NotEqual(
            TargetingRule.None,
            Battle.Runner.AttackQuery.GetInvalidTargetReason(second.Entity, Battle.Tile(4, 6), enemy.Entity, ActiveAbilityType.GlimbrassCage).Type);
    }

    /// <summary>The first blow comes with two tiles of run-up, the second with four.</summary>
    [Theory]
    [InlineData(false, "4/8", 80, 70)]
    [InlineData(true, "4/4", 80, 100)]
    public void ARiderRunsThroughWhomItCanPush(bool isImmovable, string place, int first, int second)
    {
        // The second number is paid per tile of run-up: two tiles give 10 + 2 * 5 = 20, four give
        // 10 + 4 * 5 = 30.
        Configure(TriggeredAbilityType.CouchedLance, "extraDmg 0, extraDmg_2 5");
        var unit = AddUser(ActiveAbilityType.TournamentCharge, 4, 2, configure: With(TriggeredAbilityType.CouchedLance));
        Piece[] enemies = [AddEnemy(4, 5, isImmovable ? With(UnitTrait.Immovable) : null), AddEnemy(4, 7)];
        // The target is the tile next to the rider and only gives the direction. If the first
        // enemy can be pushed, the run goes on to 4/8; if not, it ends on 4/4 and the second enemy
        // stays unhurt.
        Battle.Use(unit, ActiveAbilityType.TournamentCharge, Battle.Tile(4, 3));
        Assert.Equal((place, first, second), (unit.Place, enemies[0].Health, enemies[1].Health));
    }

    // Help

    [Theory]
    [InlineData(true, 55)]
    [InlineData(false, 57)]
    public void TheExhaustedGetTheirAbilityBack(bool isExhausted, int health)
    {
        // The friend's ability needs numbers too, as AddUser sets only those of the caster's.
        Configure(ActiveAbilityType.MurderousSwing, Numbers4);
        var unit = AddUser(ActiveAbilityType.Rejuvenation);
        // Adding the two delegates makes one that runs both in order: it gives the ability, then
        // lowers health to 50.
        var friend = Battle.Add(Battle.You, 4, 5, With(ActiveAbilityType.MurderousSwing) + (configuration => configuration.RemainingHealth = 50));
        var enemy = AddEnemy(4, 6);
        Battle.Start();
        // Uses up the friend's ability, which decides the size of the healing.
        if (isExhausted) Battle.Use(friend, ActiveAbilityType.MurderousSwing, enemy);
        Battle.Use(unit, ActiveAbilityType.Rejuvenation, friend);
        // An exhausted friend gets 5 health and its ability back; one that still has its ability
        // gets 7 instead.
        Assert.Equal(health, friend.Health);
        Assert.True(friend.Entity.GetComponent<ActiveAbilityComponent>().GetActive(ActiveAbilityType.MurderousSwing)!.CanStillBeUsed);
    }

    [Fact]
    public void AFanfareHelpsThoseWhoCanBlock()
    {
        var unit = AddUser(ActiveAbilityType.RoyalFanfare, level: 2);
        Piece blocker = Battle.Add(Battle.You, 4, 5, friend => friend.BlockChance = 10), other = Battle.Add(Battle.You, 4, 3);
        // Stands far from the action, so that the other side has a unit without affecting the
        // result.
        AddEnemy(8, 8);
        Battle.Use(unit, ActiveAbilityType.RoyalFanfare, unit);
        // At level 2 extraDmg 6 raises damage from 10 to 16 for both friends. The chance to block
        // also rises by 6, but only for the one that had some; the other stays at 0.
        Assert.Equal([(16, 16), (16, 0)], new[] { blocker, other }.Select(friend => (friend.Damage, friend.Stat(StatType.BlockChance))));
        Assert.Equal(10, unit.Damage);
        // Also while the others have their turn.
        Battle.EndTurn(Battle.You);
        Assert.Equal((16, 16), (blocker.Damage, blocker.Stat(StatType.BlockChance)));
        // The bonus outlasts the enemies' turn and is gone when that turn ends.
        Battle.EndTurn(Battle.Foe);
        Assert.Equal((10, 10), (blocker.Damage, blocker.Stat(StatType.BlockChance)));
    }

    [Fact]
    public void AChaliceSetsHealth()
    {
        var unit = AddUser(ActiveAbilityType.BloodChalice);
        Piece[] friends =
        [
            Battle.Add(Battle.You, 4, 5), Battle.Add(Battle.You, 4, 3, friend => friend.RemainingHealth = 20),
            Battle.Add(Battle.You, 5, 4, With(UnitTrait.Mechanical)),
        ];
        AddEnemy(8, 8);
        Battle.Use(unit, ActiveAbilityType.BloodChalice, unit);
        // Half of the maximum is set, not added or taken: 100 falls to 50 and 20 rises to 50. The
        // mechanical friend keeps its 100 and does not get the effect.
        Assert.Equal([50, 50, 100], friends.Select(friend => friend.Health));
        Assert.Equal([true, true, false], friends.Select(friend => friend.Has(EffectType.BloodChalice_HealOnAttack)));
    }

    // Others on the board

    [Theory]
    [InlineData(ActiveAbilityType.SupplyDrop, 4, 6, 100, 10)]
    [InlineData(ActiveAbilityType.TreeAncient, 4, 6, 50, 0)]
    [InlineData(ActiveAbilityType.SummonIceElemental, 4, 6, 25, 20)]
    public void SomethingIsPutOnATile(ActiveAbilityType ability, int column, int row, int health, int damage)
    {
        // The shared numbers name Helper as the unit to spawn, so this type has to be defined
        // before the ability is used.
        Battle.Define("Helper");
        var unit = AddUser(ability, level: 2, numbers: "armor 0 0");
        AddEnemy(8, 8);
        Battle.Use(unit, ability, Battle.Tile(column, row));
        var helper = On(column, row)!;
        // SupplyDrop leaves the helper's usual 100 and 10. TreeAncient gives it objectHp 50 and no
        // attack, and SummonIceElemental hp 25 and dmg 20, all of level 2.
        Assert.Equal(("Helper", health, damage), (Kind(column, row), Now(helper, StatType.Health), Now(helper, StatType.Attack)));
        Assert.True(helper.IsFriend(unit.Entity, Battle.State));
    }

    /// <summary>But never nothing: it could not die.</summary>
    [Theory]
    [InlineData(70, 30)]
    [InlineData(100, 1)]
    public void AHalfHasWhatTheOtherLost(int remaining, int expected)
    {
        Battle.Define("Helper");
        var unit = AddUser(ActiveAbilityType.SplitInTwo, configure: configuration => configuration.RemainingHealth = remaining);
        AddEnemy(8, 8);
        Battle.Use(unit, ActiveAbilityType.SplitInTwo, Battle.Tile(4, 5));
        var half = Assert.Single(unit.Entity.GetChildrenUnits(Battle.State));
        // A caster with 70 of 100 has lost 30, which becomes the health of the new half; an unhurt
        // one has lost 0, which is raised to 1. The maximum stays 100 in both cases.
        Assert.Equal((expected, 100, 10), (Now(half, StatType.Health), half.GetStat(StatType.Health, StatPart.Maximum), Now(half, StatType.Attack)));
    }

    [Fact]
    public void AShadeStrikesInPlaceOfItsMaster()
    {
        Battle.Define("Helper");
        Configure(TriggeredAbilityType.ShadeAttack, Numbers4);
        var unit = AddUser(ActiveAbilityType.ShadeAttack_Attack, configure: configuration =>
        {
            // Differs from the 10 in the sheet and from the shade's own 5, so the result shows
            // whose damage was used.
            configuration.Damage = 25;
            configuration.Traits.Add(UnitTrait.Ranged);
            configuration.Weapons.Add(new() { DamageProfileType = DamageProfileType.Physical, Hits = 1, Range = 4 });
        });
        var enemy = AddEnemy(4, 7);
        Battle.Start();
        // Predicts the attack before it is made, since the forecast must name the same 25 that the
        // enemy then loses.
        var prediction = Battle.Runner.AbilitiesDatabase.GetActive(ActiveAbilityType.ShadeAttack_Attack).PredictAttack(
            new(caster: unit.Entity, owner: unit.Entity, target: enemy.Entity, casterTile: Battle.Tile(4, 4)), new(1), bypassArmor: false);
        Assert.Equal(25, prediction.HealthDamage.Max);
        Battle.Use(unit, ActiveAbilityType.ShadeAttack_Attack, enemy);
        Assert.Equal((75, true, "4/4"), (enemy.Health, unit.Entity.HasTrait(UnitTrait.Ranged), unit.Place));
        var shade = Assert.Single(unit.Entity.GetChildrenUnits(Battle.State));
        // The shade has summonDmg 5 and summonHp 20 of level 1, although the blow itself had its
        // master's strength.
        Assert.Equal((5, 20), (Now(shade, StatType.Attack), Now(shade, StatType.Health)));
        Assert.True(shade.GetMainTile(Battle.State)!.HasEffect(Battle.State, EffectType.Darkness, onlyActive: false));
    }

    [Fact]
    public void ToadstoolsSurroundTheTarget()
    {
        Battle.Define("Helper", With(UnitTrait.Object));
        Configure(TriggeredAbilityType.ThornyVines, "extraDmg 1");
        Configure(TriggeredAbilityType.VinesTileDamage, "hpPct 0");
        var unit = AddUser(ActiveAbilityType.Toadstool, level: 2, configure: With(TriggeredAbilityType.ThornyVines));
        Battle.Use(unit, ActiveAbilityType.Toadstool, AddEnemy(4, 6));
        // Counts helpers with objectHp 50 of level 2 that are not on the caster's side; six means
        // one on each tile around 4/6.
        Assert.Equal(6, Battle.State.GetPool(EntityPool.AllUnits).Count(helper =>
            helper.GetUnitId().ToString() == "Helper" && Now(helper, StatType.Health) == 50 && !helper.IsFriend(unit.Entity, Battle.State)));
        Assert.True(IsOn(4, 6, EffectType.Vines));
    }

    [Fact]
    public void AMachineIsUnleashedBesideBoth()
    {
        Configure(TriggeredAbilityType.Zinger, "range 3, minDmg 5, maxDmg 5");
        Configure(TriggeredAbilityType.EnvFireTileDamage, "hpPct 0");
        Battle.Define("Helper", With(TriggeredAbilityType.Zinger));
        var unit = AddUser(ActiveAbilityType.UnleashGrindomat);
        var enemy = AddEnemy(4, 5);
        Battle.Use(unit, ActiveAbilityType.UnleashGrindomat, enemy);
        // Only 3/5 and 5/5 touch both the caster on 4/4 and the enemy on 4/5, and either will do.
        Assert.Contains("Helper", new[] { Kind(3, 5), Kind(5, 5) });
        // Written as two blows of the 5 that Zinger was given.
        Assert.Equal(100 - 5 - 5, enemy.Health);
    }

    // Machines and heavy weapons

    [Fact]
    public void AnArcGathersRevenge()
    {
        var unit = AddUser(ActiveAbilityType.ArcScourge);
        Piece[] targets = [AddEnemy(4, 5, With(UnitTrait.Mechanical)), Battle.Add(Battle.You, 4, 6, With(UnitTrait.Mechanical)), AddEnemy(4, 7)];
        Battle.Use(unit, ActiveAbilityType.ArcScourge, targets[0]);
        // The arc passes over the friend in the middle without harm and still reaches the enemy
        // behind it.
        Assert.Equal([90, 100, 90], targets.Select(target => target.Health));
        // The 4 is twice effectLevel 2, and two of the three targets are mechanical.
        Assert.Equal((true, 4), (targets[0].Has(EffectType.Stunned), Vengeance(unit)));
        Assert.NotEqual(
            TargetingRule.None, Battle.Runner.AttackQuery.GetInvalidCasterReason(unit.Entity, Battle.Tile(4, 4), ActiveAbilityType.ArcScourge).Type);
    }

    /// <summary>
    /// Returns -1 where the effect is missing, so that this cannot be mistaken for level 0.
    /// </summary>
    private int Vengeance(Piece unit) => unit.Entity.GetOwnedEffect(Battle.State, EffectType.MachineVengeance)?.GetEffectLevel() ?? -1;

    [Fact]
    public void MachinesComeForRevenge()
    {
        Battle.Define("Helper", With(UnitTrait.Mechanical));
        var unit = AddUser(ActiveAbilityType.InvocationOfMachineVengeance, level: 2);
        var (machine, man) = (Battle.Add(Battle.You, 4, 6, With(UnitTrait.Mechanical)), Battle.Add(Battle.You, 4, 7));
        AddEnemy(8, 8);
        Battle.Use(unit, ActiveAbilityType.InvocationOfMachineVengeance, unit);
        var helpers = unit.Entity.GetChildrenUnits(Battle.State);
        // Level 2 brings nrOfSummons 2 helpers. The mechanical friend gets the effect at level 2,
        // and the one that is not a machine gets none.
        Assert.Equal((2, 2, -1), (helpers.Count, Vengeance(machine), Vengeance(man)));
        Assert.All(helpers, helper => Assert.Equal(2, helper.GetOwnedEffect(Battle.State, EffectType.MachineVengeance)!.GetEffectLevel()));
    }

    [Theory]
    [InlineData(false, 100)]
    [InlineData(true, 90)]
    public void MortarsHurtTheWeakened(bool isWeakened, int health)
    {
        var unit = AddUser(ActiveAbilityType.FestrangMortar);
        var enemy = AddEnemy(4, 6, configuration => configuration.FixedArmor = 5);
        Battle.Start();
        // Lowers the armour from 5 to 0 before the shot.
        if (isWeakened) Battle.Run(DSL.AddStaticStatModifierEffect(DSL.Target, EffectType.AdaptiveToxins, StatType.FixedArmor, -5), unit, enemy);
        Battle.Use(unit, ActiveAbilityType.FestrangMortar, Battle.Tile(4, 6));
        // Without armour the enemy loses 10 and is pinned; with it, neither happens. The tile is
        // contaminated in both cases.
        Assert.Equal((health, isWeakened, true), (enemy.Health, enemy.Has(EffectType.Pinned), IsOn(4, 6, EffectType.Contaminated)));
    }

    [Fact]
    public void LightFliesToADistantEnemy()
    {
        var unit = AddUser(ActiveAbilityType.LightOfCaldreth);
        var (enemy, near, far) = (AddEnemy(4, 7), AddEnemy(4, 8), AddEnemy(0, 0));
        Battle.Use(unit, ActiveAbilityType.LightOfCaldreth, enemy);
        Assert.Equal([90, 100, 100], new[] { enemy, near, far }.Select(other => other.Health));
        // The effect also reaches the enemy beside the target, which loses no health; the one in
        // the corner is left out.
        Assert.Equal([true, true, false], new[] { enemy, near, far }.Select(other => other.Has(EffectType.LightOfCaldreth)));
        // Checks the distance and not the place, so any tile beside the enemy is accepted.
        Assert.Equal(1, Battle.Runner.BattleQuery.GetDistance(unit.Entity, enemy.Entity));
    }

    [Fact]
    public void ASentinelShootsBesidesItsTurn()
    {
        var unit = AddUser(ActiveAbilityType.SentinelDirectives);
        var enemy = AddEnemy(4, 6);
        Battle.Use(unit, ActiveAbilityType.SentinelDirectives, enemy);
        // The shot hurts and pins, but the flag for a used ability stays unset.
        Assert.Equal((90, true, false), (enemy.Health, enemy.Has(EffectType.Pinned), unit.Entity.HasFlag(UnitFlag.ActiveAbilityUsed)));
    }

    [Theory]
    [InlineData(5, 5, false)] // beside two of its tiles
    [InlineData(4, 2, true)]
    [InlineData(4, 7, false)] // beside none
    public void AnAtomizerAimsAwayFromItsCaster(int column, int row, bool isValid)
    {
        // The caster stands on one tile in the corner; the three tiles it is meant to cover are
        // passed in by hand below.
        var unit = AddUser(ActiveAbilityType.SolarAtomizer, 0, 0);
        Battle.Start();
        var ability = (SolarAtomizerAbility)Battle.Runner.AbilitiesDatabase.GetActive(ActiveAbilityType.SolarAtomizer);
        List<IEntity> tiles = [Battle.Tile(4, 3), Battle.Tile(4, 4), Battle.Tile(5, 4)];
        var target = Battle.Tile(column, row);
        // A valid tile touches exactly one of the three: 4/2 touches only 4/3, while 5/5 touches
        // both 4/4 and 5/4.
        Assert.Equal(isValid, ability.IsValidLineStartTile(tiles, target));
        if (!isValid) return;
        var aimedAt = ability.GetTargetTiles().Select(new(caster: unit.Entity, target: target, casterTile: tiles[0], casterTiles: tiles));
        // The beam is as wide as the caster, two columns, and runs down to row 0: three tiles from
        // 4/2 and four from 5/3.
        Assert.Equal("4/2 4/1 4/0 5/3 5/2 5/1 5/0", string.Join(' ', aimedAt.Select(tile => tile.TileToPosition().ToString())));
    }

    [Fact]
    public void AnAtomizerTakesRevengeFromItsFriends()
    {
        var unit = AddUser(ActiveAbilityType.SolarAtomizer);
        Piece[] friends = [Battle.Add(Battle.You, 0, 0), Battle.Add(Battle.You, 0, 1)];
        AddEnemy(8, 8);
        Battle.Start();
        // Gives each friend level 3, which needs the entities of a started battle.
        foreach (var friend in friends)
            Battle.Run(DSL.AddEffectOrIncreaseLevel(EffectType.MachineVengeance, null, DSL.Owner, DSL.Owner, DSL.Direct(3)), friend);
        var ability = Battle.Runner.AbilitiesDatabase.GetActive(ActiveAbilityType.SolarAtomizer);
        List<IEntity> tiles = [Battle.Tile(4, 3), Battle.Tile(4, 4), Battle.Tile(5, 4)];
        var target = Battle.Tile(4, 2);
        // Runs the ability directly with a changed context, because the caster stands only on 4/4
        // and the ability works with three tiles.
        Battle.Run(DSL.Do(context => ability.ExecuteOn(new(1), context with { Target = target, CasterTile = tiles[0], CasterTiles = tiles })), unit);
        // Both levels of 3 move to the caster and make 6; the friends lose the effect altogether,
        // hence -1 and not 0.
        Assert.Equal([-1, -1, 6], [.. friends.Select(Vengeance), Vengeance(unit)]);
        // The attack is still pending at this point: the caster is marked for it, and so is 4/1,
        // the second tile of the line that starts on 4/2.
        Assert.True(unit.Has(EffectType.SolarAtomizer_PendingAttack) && IsOn(4, 1, EffectType.SolarAtomizer_PendingTarget));
    }
}
