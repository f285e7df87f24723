/*
 * Behaviours are mostly built directly, run once or twice in a real battle and judged by what they
 * leave behind and what they report. The constructor places two units on each side, and Run lets
 * _unit act with _enemy as the target. Get names other targets, in a given order and with repeats
 * where a test needs them. Many tests write health, traits or flags straight into components to
 * reach a starting point without playing up to it. The returned OperationResult matters as much as
 * the units, since later steps and targets build on its totals.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>Steps of abilities in a battle of two against two.</summary>
public class BehaviourTests
{
    /// <summary>
    /// Names a source for the steps that demand one.
    /// </summary>
    private static readonly AbilityOrEffect _ability = ActiveAbilityType.BladeOfOstrevan;

    private readonly Battle _battle = new();
    private readonly Piece _unit, _friend, _enemy, _other;

    public BehaviourTests()
    {
        _unit = _battle.Add(Battle.You, 4, 4);
        _friend = _battle.Add(Battle.You, 2, 2);
        _enemy = _battle.Add(Battle.Foe, 4, 5);
        _other = _battle.Add(Battle.Foe, 4, 7);
        _battle.Define("Wolf", unit => unit.Health = 30);
    }

    private DSLFactory DSL => _battle.DSL;

    private TargetsSelector Get(params Piece[] units) => DSL.Get([.. units.Select(unit => unit.Entity)]);

    private OperationResult Run(IAbilityBehaviour step) => _battle.Run(step, _unit, _enemy);

    /// <summary>
    /// Without a number of hits the option is left null, so the behaviour falls back on its own
    /// default.
    /// </summary>
    private AbilityDamageBehaviour Damage(TargetsSelector targets, int damage, int? hits = null) =>
        new(_battle.State, DSL.Caster, targets, DSL.Direct(damage), _ability, new() { Hits = hits is { } count ? DSL.Direct(count) : null });

    /// <summary>
    /// The enemy is listed twice and loses 10 each time. The invincible unit between the two loses
    /// nothing and does not stop the second hit.
    /// </summary>
    [Fact]
    public void WhoIsSelectedTwiceIsHitTwiceAndTheInvincibleNotAtAll()
    {
        _other.Entity.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Invincible);
        Run(DSL.Attack(Damage(Get(_enemy, _other, _enemy), 10)));
        Assert.Equal((80, 100), (_enemy.Health, _other.Health));
        // The target that takes no damage still appears in the output, by the id of its tile.
        Assert.Contains(((int)_other.Entity.GetMainTileId(_battle.State)).ToString(), _battle.Output);
    }

    /// <summary>
    /// The attack is worth 50 damage in all. The enemy falls after 20, and the hits not yet used
    /// carry the other 30 to the next target, which drops from 100 to 70.
    /// </summary>
    [Fact]
    public void HitsThatAreLeftWhenATargetDiesGoOnToTheNext()
    {
        _enemy.Entity.GetComponent<HealthComponent>().RemainingValue = 20;
        Run(new ChainLeftOverHitsAttackDamageBehaviour(
            _battle.State, DSL.Caster, DSL.Target, DSL.Direct(5), DSL.Direct(10), new DirectDamageProfileSelector(DamageProfileType.Physical), _ability,
            Get(_other)));
        Assert.False(_enemy.IsAlive);
        Assert.Equal(70, _other.Health);
    }

    [Fact]
    public void HitsLeftFromAnEarlierDeathDoNotFeedTheChain()
    {
        var earlier = _enemy.Entity.GetComponent<UnitComponent>().LeftOverDamage;
        // Three leftovers of 10 are put on the enemy as if from an earlier death. This enemy
        // survives the attack with 50 health, so nothing may pass to the other unit, which would
        // otherwise lose health.
        for (var i = 0; i < 3; i++) earlier.Add(new(new Damage(DamageProfileType.Physical, 10), new(_unit.Entity.Id, null, default, _ability), true));
        Run(new ChainLeftOverHitsAttackDamageBehaviour(
            _battle.State, DSL.Caster, DSL.Target, DSL.Direct(5), DSL.Direct(10), new DirectDamageProfileSelector(DamageProfileType.Physical), _ability,
            Get(_other), DSL.Direct(1)));
        Assert.Equal((50, 100), (_enemy.Health, _other.Health));
    }

    /// <summary>
    /// Health starts at 50, and the reported change is the real one and not the amount asked for.
    /// Filling up by 80 stops at 100 and reports 50. Filling up by -10 is allowed and lowers health
    /// to 40.
    /// </summary>
    [Theory]
    [InlineData(ChangeStatMode.Set, StatPart.Current, 30, 30, -20)]
    [InlineData(ChangeStatMode.FillUp, StatPart.Current, 80, 100, 50)]
    [InlineData(ChangeStatMode.FillUp, StatPart.Current, -10, 40, -10)]
    [InlineData(ChangeStatMode.Add, StatPart.Current, 10, 60, 10)]
    [InlineData(ChangeStatMode.Remove, StatPart.Current, 15, 35, -15)]
    public void AChangeOfAStatIsReported(ChangeStatMode mode, StatPart part, int amount, int expected, int change)
    {
        _enemy.Entity.GetComponent<HealthComponent>().RemainingValue = 50;
        var result = Run(new ChangeStatBehaviour(DSL.Target, new(StatType.Health, part), mode, DSL.Direct(amount), null, DSL));
        Assert.Equal((expected, change), (_enemy.Health, result.TotalStatChange));
    }

    [Fact]
    public void ALaterTargetLearnsWhatTheEarlierChanged()
    {
        var amount = new ChangeSoFar();
        Run(new ChangeStatBehaviour(Get(_enemy, _other), new(StatType.Attack, StatPart.Initial), ChangeStatMode.Add, amount, null, DSL));
        // The amount is calculated anew for each target and is told the total so far: 0 for the
        // first, then the 5 it gave there.
        Assert.Equal([0, 5], amount.Seen);
    }

    /// <summary>
    /// A modification is stored under the id of the unit that caused it, so it can be read and
    /// taken back by that source. Without a source the step logs one error and changes nothing,
    /// which is why the attack later reads 11 and not 12.
    /// </summary>
    [Fact]
    public void AModificationNeedsSomebodyBehindIt()
    {
        _battle.ExpectErrors = true;
        Run(new ChangeStatBehaviour(DSL.Target, new(StatType.Attack, StatPart.Modification), ChangeStatMode.Modify, DSL.One, DSL.None(), DSL));
        Assert.Single(_battle.Errors);
        Run(new ChangeStatBehaviour(DSL.Target, new(StatType.Attack, StatPart.Modification), ChangeStatMode.Modify, DSL.One, DSL.Owner, DSL));
        Assert.Equal(11, _enemy.Damage);
        Assert.Equal(1, _enemy.Entity.GetComponent<AttackComponent>().GetModificationFromEntity(_unit.Id));
        Run(new ChangeStatBehaviour(DSL.Target, new(StatType.Attack, StatPart.ResetModification), ChangeStatMode.Modify, DSL.One, DSL.Owner, DSL));
        Assert.Equal(10, _enemy.Damage);
    }

    /// <summary>
    /// Both units miss 10 health and are treated twice with 20. Healing reports all 40 that was
    /// offered, while repairing reports the 10 that was really restored. Code that uses TotalHeal
    /// has to know which of the two it follows.
    /// </summary>
    [Fact]
    public void HealingReportsWhatWasAskedAndRepairsWhatWasDone()
    {
        foreach (var unit in new[] { _friend, _enemy }) unit.Entity.GetComponent<HealthComponent>().RemainingValue = 90;
        _enemy.Entity.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Mechanical);
        var healed = Run(new HealBehaviour(DSL.Caster, Get(_friend, _friend), DSL.Direct(20), null));
        Assert.Equal((100, 40), (_friend.Health, healed.TotalHeal));
        var repaired = Run(new RepairBehaviour(DSL.Caster, Get(_enemy, _enemy), DSL.Direct(20), _ability, null));
        Assert.Equal((100, 10), (_enemy.Health, repaired.TotalHeal));
    }

    [Fact]
    public void KillingSparesThoseWhoCannotBeTargetedUnlessToldOtherwise()
    {
        _battle.Start();
        _other.Entity.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Untargetable);
        // Leaves the foe with a unit after both targets are dead.
        _battle.Add("Wolf", Battle.Foe, 8, 8);
        Run(new KillUnitBehaviour(DSL.Caster, Get(_enemy, _other), KillUnitBehaviourOptions.ForDirectKill()));
        Assert.Equal((false, true), (_enemy.IsAlive, _other.IsAlive));
        // The enemy in the list is already dead by now and does not disturb the step. Clearing a
        // tile also kills a unit that cannot be targeted.
        Run(new KillUnitBehaviour(DSL.Caster, Get(_enemy, _other), KillUnitBehaviourOptions.ForClearTile()));
        Assert.False(_other.IsAlive);
    }

    /// <summary>
    /// The killer is selected for each victim in turn. The enemy is its own killer and dies. For
    /// the second victim the selection is empty, and this ends the whole step, so the friend behind
    /// it lives although a killer could be found for it.
    /// </summary>
    [Fact]
    public void EachVictimHasItsKillerAndTheFirstWithoutOneEndsTheKilling()
    {
        _battle.Start();
        Run(new KillUnitBehaviour(DSL.ActiveTarget - Get(_other), Get(_enemy, _other, _friend), KillUnitBehaviourOptions.ForDirectKill()));
        Assert.Equal((false, true, true), (_enemy.IsAlive, _other.IsAlive, _friend.IsAlive));
    }

    [Fact]
    public void OnlyItsOwnReservationIsTakenBack()
    {
        var tiles = DSL.Get([_battle.Tile(0, 0), _battle.Tile(0, 1)]);
        Run(new ReserveTileForUnitBehavior(Get(_friend), DSL.Get(_battle.Tile(0, 0))));
        Run(new ReserveTileForUnitBehavior(DSL.Owner, DSL.Get(_battle.Tile(0, 1))));
        // Both tiles are named, but only the one reserved for the acting unit is freed. The
        // friend's reservation stays.
        Run(new ReserveTileForUnitBehavior(DSL.Owner, tiles, reverse: true));
        Assert.Equal((true, false), (_battle.Tile(0, 0).IsTileReservedForUnit(_friend.Entity), _battle.Tile(0, 1).IsTileReserved()));
    }

    [Fact]
    public void AMoveCountsAsOneAndLeavesTheUnitFreeToGoOn()
    {
        var tile = DSL.Get(_battle.Tile(3, 3));
        // Without a destination the step leaves the unit where it is.
        Run(new MoveUnitBehaviour(DSL.Owner, DSL.None()));
        Assert.Equal("4/4", _unit.Place);
        Run(new MoveUnitBehaviour(DSL.Owner, tile));
        // By default the move counts as the unit's move but not as its arrival, so it may go on.
        // The options in the next step turn both flags round.
        Assert.Equal(("3/3", true, false), (_unit.Place, _unit.Entity.HasFlag(UnitFlag.Moved), _unit.Entity.HasFlag(UnitFlag.ArrivedAtFinalTile)));
        Run(new MoveUnitBehaviour(Get(_friend), DSL.Get(_battle.Tile(1, 1)), new() { SetMoved = DSL.No, SetArrivedAtFinalTile = DSL.Yes }));
        Assert.Equal((false, true), (_friend.Entity.HasFlag(UnitFlag.Moved), _friend.Entity.HasFlag(UnitFlag.ArrivedAtFinalTile)));
    }

    /// <summary>
    /// Each clone has the unit id of the enemy but belongs to the player of the caster, and the
    /// formula sets its attack to 3. The given behaviour runs once for each clone with the clone as
    /// the target, in the order in which the clones are returned.
    /// </summary>
    [Fact]
    public void ClonesBelongToTheClonerAndWaitForTheNextTurn()
    {
        var tiles = DSL.Get([_battle.Tile(0, 0), _battle.Tile(0, 1)]);
        List<IEntity?> told = [];
        var clones = Run(new CloneUnitBehaviour(_battle.State, _battle.Runner.OperationProcessor, DSL.Caster, DSL.Target, tiles, new()
        {
            Behaviour = new DoBehaviour(entities => told.Add(entities.Target)),
            OverrideStatsFormulas = [new(StatType.Attack, StatPart.Initial, DSL.Direct(3))],
        })).SpawnedUnits!;
        Assert.Equal(2, clones.Count);
        Assert.Equal(clones, told!);
        Assert.All(clones, clone => Assert.Equal(
            (_enemy.Entity.GetUnitId(), _battle.Player(Battle.You).Id, 3, true),
            (clone.GetUnitId(), clone.GetCurrentOwnerEntityId(), clone.GetStat(StatType.Attack, StatPart.Current), clone.HasFlag(UnitFlag.TurnFinished))));
    }

    /// <summary>
    /// The new unit stands on the old tile and keeps the original owner of the unit it replaced,
    /// not the one who acted. Its parent id points back to the replaced unit.
    /// </summary>
    [Fact]
    public void AReplacementTakesThePlaceOfTheUnit()
    {
        Run(new ReplaceUnitBehaviour(Get(_enemy), "Wolf", _battle.State, default));
        var wolf = _battle.Tile(4, 5).GetUnit(_battle.State)!;
        Assert.Equal(("Wolf", _enemy.Entity.GetOriginalOwnerEntityId()), (wolf.GetUnitIdWithoutLevel(), wolf.GetOriginalOwnerEntityId()));
        Assert.Equal(_enemy.Id, wolf.GetComponent<ChildComponent>().ParentId);
    }

    [Fact]
    public void ForcedTargetsAreKeptOnce()
    {
        // This is the component's own collection and not a copy, so the later checks see what the
        // steps do to it.
        var targets = _unit.Entity.GetComponent<AttackComponent>().OnlyTargets;
        for (int i = 0; i < 2; i++) Run(new AddForcedAttackTargetBehaviour(DSL.Owner, Get(_other, _enemy)));
        Assert.Equal([_other.Id, _enemy.Id], targets);
        // A target that can no longer be selected for an attack must still be removable, or it
        // would stay in the list.
        _other.Entity.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Untargetable);
        Run(new RemoveForcedAttackTargetBehaviour(DSL.Owner, Get(_other)));
        Assert.Equal([_enemy.Id], targets);
    }

    /// <summary>
    /// Resetting a turn clears the used ability and the finished turn. The two movement flags go
    /// only when the reset includes movement, so without it the unit may act again but not walk
    /// again.
    /// </summary>
    [Fact]
    public void ANewTurnMayBeOneWithoutMovement()
    {
        var flags = _unit.Entity.GetComponent<UnitFlagsComponent>();
        _battle.Start();
        foreach (var flag in new[] { UnitFlag.Moved, UnitFlag.ArrivedAtFinalTile, UnitFlag.ActiveAbilityUsed, UnitFlag.TurnFinished }) flags.Add(flag);
        Run(new ResetUnitTurnBehaviour(_battle.Runner.Services.Events, DSL.Owner, resetMovement: false));
        Assert.Equal([UnitFlag.Moved, UnitFlag.ArrivedAtFinalTile], flags.Flags);
        Run(new ResetUnitTurnBehaviour(_battle.Runner.Services.Events, DSL.Owner, resetMovement: true));
        Assert.Empty(flags.Flags);
    }

    /// <summary>
    /// Adds 5 for each target and notes the total change it was told about before answering.
    /// </summary>
    private sealed class ChangeSoFar : ASimpleAmountFormula
    {
        public readonly List<int> Seen = [];

        public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
        {
            Seen.Add(result.TotalStatChange);
            return 5;
        }
    }
}
