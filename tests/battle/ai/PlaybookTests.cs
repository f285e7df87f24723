/*
 * Checks when single playbooks want their ability used, and on whom, on small boards laid out for
 * one question each. Board starts such a battle, Playbook loads the ability's own playbook, and
 * Best evaluates it from where the unit stands and gives the utility of the chosen action. Tests
 * that need another layout build their battle themselves and likewise call ConfigureAbilities
 * after adding units and before Start. A missing evaluation or a missing action means that the
 * ability is kept, so null is a regular answer here.
 */
using KalnBattle.AI;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>What single playbooks ask for before an ability is worth its use.</summary>
public class PlaybookTests
{
    /// <summary>A unit at (4, 4) with others beside it and each other, and 1 wherever a number is configured.</summary>
    private static (Battle Battle, Piece Unit) Board(ActiveAbilityType ability, int enemies, int friends, Action<UnitConfiguration>? configureFriend = null)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        var unit = battle.Add(Battle.You, 4, 4, config => config.ActiveAbilities.Add(ability));
        // Take cuts the list of places, so one enemy stands at (4, 5) and a second at (5, 5). More
        // than two would silently stay two.
        foreach (var (column, row) in new[] { (4, 5), (5, 5) }.Take(enemies)) battle.Add(Battle.Foe, column, row);
        foreach (var (column, row) in new[] { (4, 3), (5, 4) }.Take(friends)) battle.Add(Battle.You, column, row, configureFriend);
        // This enemy is there in each case, even with enemies at 0. A count of 1 therefore means
        // one enemy near the unit and another far off.
        battle.Add(Battle.Foe, 8, 8);
        battle.ConfigureAbilities();
        // The kind of damage that 1 stands for
        battle.Configuration.Damage.DamageProfiles[(DamageProfileType)1] = new((DamageProfileType)1, 100, null);
        return (battle.Start(), unit);
    }

    /// <summary>
    /// Without the fallback, an ability that has no playbook of its own cannot pass by means of the
    /// default one.
    /// </summary>
    private static IPlaybook Playbook(Battle battle, ActiveAbilityType ability) => battle.Runner.PlaybookDatabase.LoadPlaybook(ability, fallbackToDefault: false)!;

    /// <summary>What the best use from the unit's place is worth; none when there is none.</summary>
    private static Fix64? Best(Battle battle, Piece unit, ActiveAbilityType ability) =>
        Playbook(battle, ability).Evaluate(unit.Entity, unit.Entity.GetUnitPosition(battle.State), null)?.ChooseAction()?.Utility;

    /// <summary>
    /// One enemy alone gives no use, but a second enemy or a friend beside the first makes it worth
    /// 2. Two friends without an enemy nearby give none, so it is not the number of neighbours that
    /// decides.
    /// </summary>
    [Theory]
    [InlineData(1, 0, null)]
    [InlineData(2, 0, 2)]
    [InlineData(1, 1, 2)]
    [InlineData(0, 2, null)]
    public void NobodyRetreatsFromOneEnemyAlone(int enemies, int friends, int? worth)
    {
        var (battle, unit) = Board(ActiveAbilityType.FightingRetreat, enemies, friends);
        // The cast keeps null as null, so a missing worth is compared with a missing use and not
        // with 0.
        Assert.Equal((Fix64?)worth, Best(battle, unit, ActiveAbilityType.FightingRetreat));
    }

    /// <summary>
    /// The friend at (4, 3) is the one whose health is set. With 20 left the ability is kept, with
    /// 10 it is used.
    /// </summary>
    [Theory]
    [InlineData(20, false)]
    [InlineData(10, true)]
    public void HealingWaitsForFriendsThatNeedIt(int healthLeft, bool isUsed)
    {
        var (battle, unit) = Board(ActiveAbilityType.CombatRestoratives, 0, 1, friend => friend.RemainingHealth = healthLeft);
        Assert.Equal(isUsed, Best(battle, unit, ActiveAbilityType.CombatRestoratives) != null);
    }

    /// <summary>
    /// The far enemy at (8, 8) does not make up a crowd: with one enemy near the unit the grenade
    /// is kept, with two it is thrown.
    /// </summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]
    public void GrenadesAreForCrowds(int enemies, bool isUsed)
    {
        var (battle, unit) = Board(ActiveAbilityType.PlasmaGrenade, enemies, 0);
        Assert.Equal(isUsed, Best(battle, unit, ActiveAbilityType.PlasmaGrenade) != null);
    }

    /// <summary>Whom it can reach from one of its tiles alone, from where it is or one step further on.</summary>
    [Theory]
    [InlineData(1, 0, false)]
    [InlineData(100, 0, true)]
    [InlineData(1, 1, false)]
    [InlineData(100, 1, true)]
    public void ALargeUnitKeepsItsAbilityWhereABlowIsEnough(int health, int steps, bool isUsed)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        battle.Define("Large", unit => unit.ActiveAbilities.Add(ActiveAbilityType.Stormcaller));
        battle.Add(Battle.You, 0, 8);
        // The enemy moves down by the same number of steps as the place that is evaluated. With 0
        // steps it is at (4, 3), just below the unit's tile (4, 2); with 1 step it is at (4, 4).
        battle.Add(Battle.Foe, 4, 3 + steps, unit => unit.RemainingHealth = health);
        battle.ConfigureAbilities();
        battle.Start();
        // A unit on three tiles comes in by message after the start, from the definition made
        // above. ConfigureAbilities has by then seen that definition.
        battle.Apply(new AddUnitMessage("Large", Battle.You, 4, 1) { UnitFeetPositions = [new(4, 1), new(4, 2), new(3, 2)], SpawnSource = SpawnSource.Deployment });
        var large = battle.State.GetTileAt(4, 1).GetUnit(battle.State)!;
        // Only the evaluated position is shifted by the steps; the unit itself stays at (4, 1).
        Assert.Equal(isUsed, Playbook(battle, ActiveAbilityType.Stormcaller).Evaluate(large, large.GetUnitPositionAtTile(battle.State.GetTileAt(4, 1 + steps)!, battle.State), null)?.ChooseAction() != null);
    }

    /// <summary>However many of its tiles they sweep over.</summary>
    [Fact]
    public void AutocannonsStrikeALargeSummonOnce()
    {
        // The summon stands on one tile in the first call and on three in the second. Counting a
        // strike for each tile would make the second worth more.
        Assert.Equal(GetWorth(), GetWorth(new(6, 7), new(5, 7)));

        static Fix64 GetWorth(params Position[] moreFeet)
        {
            var battle = new Battle();
            battle.LetComputerPlay(Battle.You);
            var unit = battle.Add(Battle.You, 1, 1, config => config.ActiveAbilities.Add(ActiveAbilityType.HadesAutocannons));
            battle.Add(Battle.Foe, 6, 6, config => config.Traits.Add(UnitTrait.Summon), moreFeet);
            battle.ConfigureAbilities();
            // Board is not used here, so the damage profile has to be entered again.
            battle.Configuration.Damage.DamageProfiles[(DamageProfileType)1] = new((DamageProfileType)1, 100, null);
            battle.Start();
            // Value throws when there is no use, so two missing uses cannot pass as equal worths.
            return Best(battle, unit, ActiveAbilityType.HadesAutocannons)!.Value;
        }
    }

    /// <summary>It is alive, but nowhere.</summary>
    [Fact]
    public void AnEnemyUnderTheGroundIsNotFarAway()
    {
        var (battle, unit) = Board(ActiveAbilityType.FireAndReposition, 2, 0);
        // The far enemy has to be looked up by its tile now, because after the next step no tile
        // leads to it.
        var burrowed = battle.State.GetTileAt(8, 8).GetUnit(battle.State)!;
        battle.Run(battle.DSL.RemoveUnitFromItsTiles(battle.DSL.Entity(burrowed), removeTileFromUnit: true), unit);
        // The range is wide because only the scale matters: a unit without a tile must not enter
        // as a huge distance.
        Assert.InRange((int)Best(battle, unit, ActiveAbilityType.FireAndReposition)!.Value, 20, 40);
    }

    /// <summary>The gate is asked several times for one decision.</summary>
    [Fact]
    public void AShotForcedInTheFirstTurnStaysForcedUntilTheUnitAims()
    {
        var (battle, unit) = Board(ActiveAbilityType.PrecisionShot_Aim, 1, 0);
        var playbook = Playbook(battle, ActiveAbilityType.PrecisionShot_Aim);
        var bonus = unit.Entity.GetBaseUnitComponent()!.Bonus;
        bonus.Add(UnitBonus.ForceAbilityOnFirstTurn);
        // Asking must not use up the bonus. If the first call removed it, the later rounds would
        // no longer be forced; only the use below may empty the list.
        for (int i = 0; i < 20; i++) Assert.True(playbook.ShouldEvaluate(unit.Entity));
        battle.Use(unit, ActiveAbilityType.PrecisionShot_Aim, unit);
        Assert.Empty(bonus);
    }

    /// <summary>An archer whose shots strike all around the target and leave fire there, two enemies in reach of it, and a friend beside the weaker one.</summary>
    [Theory]
    [InlineData(false, 5, 2)]
    [InlineData(true, 5, 6)]
    public void FriendsAreNotBurntForABetterShot(bool hasFriendThere, int column, int row)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        var archer = battle.Add(Battle.You, 3, 4, unit =>
        {
            // The range of 4 covers both enemies from (3, 4), and with movement 0 the archer has
            // to choose by target alone.
            unit.Weapons = [new() { DamageProfileType = DamageProfileType.Physical, Hits = 1, Range = 4 }];
            unit.PassiveAbilities = [TriggeredAbilityType.FireOfAbsolution];
            unit.Movement = 0;
        });
        battle.Add(Battle.Foe, 5, 2, unit => unit.RemainingHealth = 60);
        battle.Add(Battle.Foe, 5, 6);
        // The friend stands beside (5, 2), where the enemy with 60 health is. This turns the
        // choice from that enemy to the one at (5, 6).
        if (hasFriendThere) battle.Add(Battle.You, 6, 2, unit => unit.Movement = 0);
        battle.ConfigureAbilities();
        battle.Configuration.Damage.DamageProfiles[(DamageProfileType)1] = new((DamageProfileType)1, 100, null);
        battle.Start();
        var use = battle.Runner.PlaybookDatabase.LoadPlaybook(archer.Entity.GetNormalAttackType(), fallbackToDefault: false)!
            .Evaluate(archer.Entity, archer.Entity.GetUnitPosition(battle.State), null)!.ChooseAction()!.Content;
        Assert.Equal(battle.Tile(column, row), use.Target!.GetMainTile(battle.State));
    }
}
