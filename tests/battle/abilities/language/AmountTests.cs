/*
 * Amount formulas and two conditions are built through the factory and calculated without any
 * battle. The tests pin down the edges of the arithmetic: rounding, division by zero, overflow,
 * and amounts that remember earlier calls. Chance is tested with a fake generator, or with none
 * where nothing may be drawn.
 */
namespace KalnBattle.Tests;

public class AmountTests
{
    /// <summary>
    /// Only an empty match state is given. A formula that reached for one of the other services
    /// would fail on null.
    /// </summary>
    private readonly DSLFactory _dsl = new(new MatchState(), null!, null!, null!);

    /// <summary>
    /// The default rule rounds halves to the even neighbour: 3.5 becomes 4 and 2.5 becomes 2. A
    /// divisor of 0 gives int.MaxValue whatever the sign of the number.
    /// </summary>
    [Theory]
    [InlineData(7, 2, RoundingRule.Default, 4)]
    [InlineData(5, 2, RoundingRule.Default, 2)]
    [InlineData(0, 0, RoundingRule.Floor, int.MaxValue)]
    [InlineData(-3, 0, RoundingRule.Default, int.MaxValue)]
    public void DivisionByNothingGivesTheGreatestNumber(int a, int b, RoundingRule rule, int expected) =>
        Assert.Equal(expected, _dsl.Divide(_dsl.Direct(a), _dsl.Direct(b), rule).Calculate());

    /// <summary>
    /// Results that are exact, such as 330, must not be pushed up or down by a rounding rule. Only
    /// true fractions differ: 1.5 is 2 by default and 1 with Floor.
    /// </summary>
    [Theory]
    [InlineData(5, 20, RoundingRule.Floor, 1)]
    [InlineData(10, 10, RoundingRule.Ceil, 1)]
    [InlineData(1000, 33, RoundingRule.Floor, 330)]
    [InlineData(1000, 33, RoundingRule.Ceil, 330)]
    [InlineData(5, 30, RoundingRule.Default, 2)]
    [InlineData(5, 30, RoundingRule.Floor, 1)]
    [InlineData(5, 50, RoundingRule.Default, 2)]
    public void WholePercentagesStayWholeUnderEveryRule(int amount, int percentage, RoundingRule rule, int expected) =>
        Assert.Equal(expected, _dsl.PercentageOf(_dsl.Direct(amount), percentage, rule).Calculate());

    /// <summary>
    /// A single step can lose a point: 53 percent of 100 gives 52. Zero repetitions return the
    /// value itself, and a result too large for an int stops at int.MaxValue.
    /// </summary>
    [Theory]
    [InlineData(100, 53, 1, 52)]
    [InlineData(100, 105, 1, 104)]
    [InlineData(100, 90, 2, 81)]
    [InlineData(100, 90, 0, 100)]
    [InlineData(1, 100, int.MaxValue, 1)]
    [InlineData(int.MaxValue, 300, 3, int.MaxValue)]
    public void RepeatedPercentagesLoseALittleEachTime(int value, int percentage, int times, int expected) =>
        Assert.Equal(expected, _dsl.MultiplyPercentageRecursively(_dsl.Direct(value), _dsl.Direct(percentage), _dsl.Direct(times)).Calculate());

    [Fact]
    public void IncreaseAndReductionAreInPercent()
    {
        var ten = _dsl.Direct(10);
        Assert.Equal(15, _dsl.IncreasedAmount(ten, _dsl.Direct(50)).Calculate());
        // A negative increase is ignored and does not lower the amount. A reduction has no such
        // limit: 150 percent of 10 leads to -5.
        Assert.Equal(10, _dsl.IncreasedAmount(ten, _dsl.Direct(-20)).Calculate());
        Assert.Equal(-5, _dsl.ReducedAmount(ten, _dsl.Direct(150)).Calculate());
        Assert.Equal((2, 2), (_dsl.Average(1, 2).Calculate(), _dsl.Average(2, 3).Calculate()));
    }

    /// <summary>
    /// The formula keeps count between calls. Out of 5 it gives at most 3 at a time, so 3, then the
    /// remaining 2, then 0.
    /// </summary>
    [Fact]
    public void ABudgetIsHandedOutUntilItIsSpent()
    {
        var amount = _dsl.LimitedAmount(_dsl.Direct(5), _dsl.Direct(3));
        Assert.Equal([3, 2, 0], [amount.Calculate(), amount.Calculate(), amount.Calculate()]);
        Assert.Equal(0, amount.Remaining());
    }

    [Fact]
    public void ACachedAmountKeepsItsFirstValueAndItsFirstBounds()
    {
        var source = _dsl.GetMutable(1);
        var cached = _dsl.Cache(source);
        Assert.Equal(1, cached.Calculate());
        source.Set(4);
        // The value was fixed by the first calculation. The maximum is asked for here for the
        // first time, so it takes the 4 the source holds now.
        Assert.Equal((1, 4), (cached.Calculate(), cached.CalculateMax()));
    }

    /// <summary>
    /// The generator excludes its upper end, so the end passed on is one above the larger bound.
    /// With 4 and 2 it is asked for a number from 4 up to but not including 5, which can only be 4.
    /// </summary>
    [Theory]
    [InlineData(2, 4, 5)]
    [InlineData(4, 2, 5)]
    public void ARandomAmountIsOneDrawEvenWithItsBoundsTheWrongWayRound(int min, int max, int end)
    {
        var random = Fake<IPseudoRNG>.New().On(nameof(IPseudoRNG.Next), arguments => arguments[0]);
        var amount = new DSLFactory(new MatchState(), random.Object, null!, null!).RandomAmount(min, max);

        Assert.Equal(min, amount.Calculate());
        Assert.Equal([min, end], Assert.Single(random.Calls).Arguments);
    }

    /// <summary>
    /// Two cases differ from the plain operator, which would throw: a divisor of 0 returns the
    /// number itself, and int.MinValue with -1 gives 0.
    /// </summary>
    [Theory]
    [InlineData(-7, 3, -1)]
    [InlineData(7, -3, 1)]
    [InlineData(7, 0, 7)]
    [InlineData(int.MinValue, -1, 0)]
    public void ARemainderHasTheSignOfTheNumber(int number, int divisor, int remainder) =>
        Assert.True(_dsl.Modulo(_dsl.Direct(number), _dsl.Direct(divisor), _dsl.Direct(remainder)).ShouldTrigger(default, EventTriggerType.Custom));

    /// <summary>
    /// The factory has no generator, so an attempt to draw would fail on null. A chance of 99
    /// counts as no and only 100 as yes.
    /// </summary>
    [Theory]
    [InlineData(99, false)]
    [InlineData(100, true)]
    public void InASimulationOnlyWhatIsSureHappensAndNothingIsDrawn(int chance, bool expected)
    {
        var state = new MatchState { InSimulationMode = true };
        Assert.Equal(expected, new DSLFactory(state, null!, null!, null!).Maybe(chance).ShouldTrigger(default, EventTriggerType.Custom));
    }
}
