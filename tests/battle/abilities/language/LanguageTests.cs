/*
 * Checks the building blocks of the ability language: conditions, selectors, steps, amounts,
 * states and the entities handed to them. Nested doubles give fixed answers and record how they
 * were called, so a test can see both the combined result and whether the second part was asked at
 * all. Tiles, units, machines and effects come from a TestMatch, whose state also turns the stored
 * feet of a unit into entities.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class LanguageTests
{
    private readonly TestMatch _match = new();

    private sealed class Condition(bool holds) : AbilityTrigger
    {
        public int Asked;

        public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
        {
            Asked++;
            return holds;
        }
    }

    /// <summary>
    /// Hands out its entities unchanged, nulls and repeats included, so filtering seen in a test is
    /// done by the code under test.
    /// </summary>
    private sealed class Selection(IMatchState state, params IEntity?[] entities) : TargetsSelector(state)
    {
        public int Asked;
        public bool OnlyUnits;

        public override bool ReturnsOnlyUnits => OnlyUnits;

        public override List<IEntity> Select(in AbilityEntities _ = default)
        {
            Asked++;
            return [.. entities.Select(entity => entity!)];
        }
    }

    private sealed class Step(int damage, bool stop = false) : AbilityBehaviour
    {
        /// <summary>
        /// Stays at -1 until the step runs, which keeps a step that never ran apart from one that
        /// ran after an empty result of 0.
        /// </summary>
        public int DamageBefore = -1;

        public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
        {
            DamageBefore = PreviousResult.TotalDamage;
            return new() { TotalDamage = damage, Stop = stop };
        }
    }

    private sealed class Range(int min, int max) : AComplexAmountFormula
    {
        public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) => max;
        public override int CalculateMin(in AbilityEntities entities = default, in OperationResult result = default) => min;
        public override int CalculateMax(in AbilityEntities entities = default, in OperationResult result = default) => max;
    }

    private Selection Select(params IEntity?[] entities) => new(_match.State, entities);

    [Theory]
    [InlineData(false, true, false, true)]
    [InlineData(true, false, false, true)]
    [InlineData(true, true, true, true)]
    [InlineData(false, false, false, false)]
    public void JoinedConditionsAskTheSecondOnlyWhereItMatters(bool left, bool right, bool both, bool either)
    {
        Condition first = new(left), second = new(right);

        Assert.Equal(both, (first & second).ShouldTrigger(default, EventTriggerType.Custom));
        Assert.Equal(left ? 1 : 0, second.Asked);
        // Set back so that the next count belongs to | alone: & asks the second when the first
        // holds, | when it fails.
        second.Asked = 0;
        Assert.Equal(either, (first | second).ShouldTrigger(default, EventTriggerType.Custom));
        Assert.Equal(left ? 0 : 1, second.Asked);
        Assert.Equal(!left, (!first).ShouldTrigger(default, EventTriggerType.Custom));
    }

    [Fact]
    public void JoinedSelectorsKeepTheOrderAndTheRepeatsOfTheLeft()
    {
        IEntity a = _match.Tile(), b = _match.Tile(), c = _match.Tile();
        Selection left = Select(b, a, b, c), right = Select(b, c);

        // The intersection keeps both b of the left, the sum joins 4 and 2 entities to 6, and the
        // difference drops b and c wherever they stand. Uniqueness keeps the first appearance,
        // hence b, a, c.
        Assert.Equal([b, b, c], (left & right).Select());
        Assert.Equal([b, a, b, c, b, c], (left + right).Select());
        Assert.Equal([a], (left - right).Select());
        Assert.Equal([b, a, c], (left + right).SelectUniqueTiles());
        Assert.Equal(6, left.And(right).Count());
    }

    [Fact]
    public void OtherwiseIsAskedOnlyWhenNothingAtAllWasSelected()
    {
        var tile = _match.Tile();
        var other = Select(tile);

        // A selected null still counts as something, so the fallback is left alone until the list
        // has no entry.
        Assert.Equal([null!], Select([null]).Otherwise(other).Select());
        Assert.Equal(0, other.Asked);
        Assert.Equal([tile], Select().Otherwise(other).Select());
    }

    [Fact]
    public void SelectedTilesAndFeetStandForTheUnitOnThem()
    {
        IEntity tile1 = _match.Tile(), tile2 = _match.Tile(), tile3 = _match.Tile(), empty = _match.Tile();
        IEntity large = _match.Unit(tile1, tile2), hidden = _match.Unit([UnitFlag.Untargetable], tile3), machine = _match.Machine();
        var foot = _match.State.Get(large.GetComponent<UnitComponent>().Feet[1]);
        // The large unit is reached twice, by tile1 and by its second foot, while the null and the
        // empty tile lead to no unit. The hidden one is dropped unless the selection type is Any.
        var all = Select(null, empty, machine, tile1, hidden, foot);

        Assert.Equal([large, large], all.SelectAllUnits());
        Assert.Equal([large], all.SelectUniqueUnits());
        Assert.Equal([large, hidden, large], all.SelectAllUnits(selectionType: UnitSelectionType.Any));
        Assert.Equal([machine, large, large], all.SelectAllActors());
        Assert.Equal([machine, large], all.SelectUniqueActors());
        Assert.Same(large, all.SelectUnit());
        Assert.Same(machine, all.SelectActor());
        Assert.Same(machine, all.SelectMachine());
        Assert.Same(empty, all.SelectFirst());
        // Tiles stand for themselves, the hidden unit gives tile3, and the foot gives its own
        // tile2 rather than both tiles of the large unit. The machine was created without a tile
        // and adds none.
        Assert.Equal([empty, tile1, tile3, tile2], all.SelectTiles());
        Assert.Equal([tile1, tile2, tile3], Select(large, hidden, tile1).SelectUniqueTiles());
        Assert.Same(tile1, Select(machine, large).SelectTile());
        Assert.Null(Select(machine, null).SelectTile());
    }

    [Fact]
    public void ASelectorOfUnitsHandsOutEvenThoseThatCannotBeTargeted()
    {
        var hidden = _match.Unit([UnitFlag.Untargetable]);

        Assert.Empty(Select(hidden).SelectAllUnits());
        // A selector that reports only units skips the check for targetable ones.
        Assert.Equal([hidden], new Selection(_match.State, hidden) { OnlyUnits = true }.SelectAllUnits());
    }

    [Fact]
    public void SelectedEffectsAreThoseThatTheEntitiesOwn()
    {
        var tile = _match.Tile();
        var unit = _match.Unit(tile);
        IEntity onTile = _match.Effect(tile), onUnit = _match.Effect(unit);
        var foot = _match.State.Get(unit.GetComponent<UnitComponent>().Feet[0]);

        // The tile's effect is reached through its owner and directly, yet appears once.
        Assert.Equal([onTile, onUnit], Select(tile, foot, unit, onTile).SelectEffects());
    }

    [Fact]
    public void AChainedStepLearnsWhatTheOneBeforeDid()
    {
        Step first = new(7), chained = new(2), added = new(1);

        // The damage of 7, 2 and 1 adds up to 10. The step joined by & sees the 7 before it, the
        // one joined by + starts from an empty result.
        Assert.Equal(10, ((first & chained) + added).Execute(default, null!).TotalDamage);
        Assert.Equal(7, chained.DamageBefore);
        Assert.Equal(0, added.DamageBefore);
    }

    [Fact]
    public void NothingRunsAfterAStepThatAsksToStop()
    {
        Step stop = new(3, true), chained = new(2), added = new(1);

        Assert.Equal(3, (stop & chained).Execute(default, null!).TotalDamage);
        Assert.Equal(3, (stop + added).Execute(default, null!).TotalDamage);
        Assert.Equal((-1, -1), (chained.DamageBefore, added.DamageBefore));
    }

    /// <summary>
    /// Half of -3 is -1.5 and becomes -1, where rounding down would give -2; half of 5 is 2.5 and
    /// becomes 2.
    /// </summary>
    [Theory]
    [InlineData(-3, 0, -1)]
    [InlineData(1, 4, 2)]
    public void TheAverageIsCutTowardZero(int min, int max, int average) => Assert.Equal(average, new Range(min, max).CalculateAverage());

    /// <summary>
    /// Default rounds a half to the even neighbour: 2.5 to 2, 3.5 to 4 and -2.5 to -2. Ceil turns
    /// 2.5 into 3 and Floor turns -2.5 into -3, while a whole 2 stays.
    /// </summary>
    [Theory]
    [InlineData(5, RoundingRule.Default, 2)]
    [InlineData(7, RoundingRule.Default, 4)]
    [InlineData(-5, RoundingRule.Default, -2)]
    [InlineData(5, RoundingRule.Ceil, 3)]
    [InlineData(4, RoundingRule.Ceil, 2)]
    [InlineData(-5, RoundingRule.Floor, -3)]
    public void HalvesAreRoundedByTheRule(int halves, RoundingRule rule, int rounded) =>
        Assert.Equal(rounded, AAmountFormula.GetAmountRounded((Fix64)halves / 2, rule));

    [Fact]
    public void AChoiceOfAmountsHidesWhatTheStepBeforeDid()
    {
        var result = new OperationResult { TotalDamage = 5 };

        Assert.Equal(5, new ResultDamage().Calculate(default, result));
        // The true condition chooses ResultDamage, which gives 0 and not 5 because the result is
        // not handed on to the chosen amount.
        Assert.Equal(0, new IfAmount(new TrueAbilityTrigger(), new ResultDamage(), new DirectAmount(9)).Calculate(default, result));
    }

    [Fact]
    public void AStateFromALevelIsAtLeastOfLevel1()
    {
        Assert.Equal(1, (int)new AbilityStateFromLevelSelector(new DirectAmount(-4)).Select(default)!.Value.AbilityState!.Value.Level);
        Assert.Equal(3, (int)new AbilityStateFromLevelSelector(new DirectAmount(3)).Select(default)!.Value.AbilityState!.Value.Level);
        // With no entity to look at, the answer is null and not a state of level 1.
        Assert.Null(new SimpleAbilityStateSelector(Select(), TriggeredAbilityType.None).Select(default));
    }

    [Fact]
    public void ACopyForATargetKeepsTheOldOneWhenThereIsNoNewOne()
    {
        IEntity a = _match.Tile(), b = _match.Tile();
        var entities = new AbilityEntities(activeTarget: a, previousActiveTarget: b, casterTile: b, targetTiles: [a, b]);

        Assert.Same(a, new AbilityEntities(entities, null).ActiveTarget);
        // The copy takes b as active target, and the replaced a does not move into the previous
        // one, which stays b.
        Assert.Equal((b, b), (new AbilityEntities(entities, b).ActiveTarget, new AbilityEntities(entities, b).PreviousActiveTarget));
        Assert.Equal(b, entities.CasterPosition.MainTile);
        Assert.Same(entities.TargetTiles, entities.TargetPosition.Tiles);
        Assert.False(default(AbilityEntities).HasCasterPosition);
        Assert.True(default(AbilityEntities).CasterPosition.IsEmpty());
    }
}
