/*
 * Checks the value types that carry predicted damage: ranges with a cap, outcomes with a
 * probability, and the sums formed when several hits or distributions are combined. The results
 * are built by hand, without a battle, and their totals are read from properties and methods that
 * work on the current values. Adding changes the receiver, so the tests look at the first object
 * afterwards.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class DamagePredictionResultTests
{
    /// <summary>
    /// Only health and shield damage can be given; the range between them stays at its default.
    /// </summary>
    private static DamagePredictionScenario Scenario(int probability, int min, int max, int shieldMin = 0, int shieldMax = 0) =>
        new(probability, new(new(min, max), default, new(shieldMin, shieldMax)));

    [Fact]
    public void ARangeKeepsItsOwnCapWhenAnotherIsAdded()
    {
        var damage = new MinMaxDamage(5, 9, 7);
        Assert.Equal((5, 7), (damage.Min, damage.Max));
        damage.Add(new MinMaxDamage(4, 4));
        // The sums would be 9 and 11, but the receiver's cap of 7 holds for both ends.
        Assert.Equal((7, 7), (damage.Min, damage.Max));
    }

    [Fact]
    public void AnExactRangeCanBeRaisedAboveItsCapAndIsRoundedDown()
    {
        var damage = new MinMaxDamageFix64(0, 4, 0);
        // The cap of 0 had reduced the maximum of 4, yet raising to a minimum ignores it and lifts
        // both ends to 1.
        damage.MathMax(1);
        Assert.Equal(((Fix64)1, (Fix64)1), (damage.Min, damage.Max));

        var rounded = new MinMaxDamage(new MinMaxDamageFix64(-Fix64.Half, 5 + Fix64.Half));
        // Down means towards the smaller number, so -0.5 becomes -1 and not 0.
        Assert.Equal((-1, 5), (rounded.Min, rounded.Max));
    }

    /// <summary>
    /// 3.5 and 4.5 both give 4, and 1.5 gives 2.
    /// </summary>
    [Theory]
    [InlineData(3, 4, 4)]
    [InlineData(4, 5, 4)]
    [InlineData(1, 2, 2)]
    [InlineData(10, 10, 10)]
    public void TheMiddleOfARangeGoesToTheEvenNeighbour(int min, int max, int middle) => Assert.Equal(middle, new MinMaxDamage(min, max).Avg);

    /// <summary>
    /// With health of 10 and 50 percent, 15 is needed. A critical or forced hit only has to kill,
    /// so 14 or 10 will do but 9 won't. Prevention beats a critical hit, but force beats
    /// prevention. Nothing helps if overkill is not allowed or a minimum health is set.
    /// </summary>
    [Theory]
    [InlineData(15, false, false, false, true, null, true)]
    [InlineData(14, false, false, false, true, null, false)]
    [InlineData(14, true, false, false, true, null, true)]
    [InlineData(9, true, true, false, true, null, false)]
    [InlineData(99, true, false, true, true, null, false)]
    [InlineData(10, false, true, true, true, null, true)]
    [InlineData(99, true, true, false, false, null, false)]
    [InlineData(99, true, true, false, true, 1, false)]
    public void OverkillNeedsHalfAsMuchAgainOrAReason(int damage, bool critical, bool force, bool prevent, bool allowed, int? minimum, bool expected) =>
        Assert.Equal(expected, DamagePrediction.IsOverkill(10, damage, critical, force, prevent, allowed, 50, minimum));

    [Fact]
    public void DamageIsWeightedByTheProbabilityOfEachOutcome()
    {
        var sure = new DamagePredictionResult { CurrentHealth = 14, CurrentShield = 5, DefaultScenario = Scenario(100, 10, 20, 3, 8) };
        Assert.Equal((Fix64)13, sure.CalculateProbabilisticDamageMin());
        // The shield counts with the 5 it has, not with 8, while the 20 to health isn't cut to the
        // 14 left: 20 + 5 = 25.
        Assert.Equal((Fix64)25, sure.CalculateProbabilisticDamageMax());
        Assert.Equal((Fix64)19, sure.CalculateProbabilisticDamage());

        var blocked = new DamagePredictionResult { CurrentHealth = 100, DefaultScenario = Scenario(50, 20, 20), BlockScenarios = [Scenario(50, 10, 10)] };
        // Half of 20 and half of 10.
        Assert.Equal((Fix64)15, blocked.CalculateProbabilisticDamage());
    }

    [Fact]
    public void AddedHitsAreSummedForEachOutcome()
    {
        var first = new DamagePredictionResult { DefaultScenario = Scenario(70, 10, 10), BlockScenarios = [Scenario(30, 4, 4)], AppliedHits = 1 };
        var second = new DamagePredictionResult
        {
            DefaultScenario = Scenario(50, 5, 5), BlockScenarios = [Scenario(40, 2, 2), Scenario(10, 1, 1)], AppliedHits = 2, IndividualHitDamage = [5, 6],
        };
        first.Add(second);

        // Damage is summed, but the probability stays the receiver's 70.
        Assert.Equal(Scenario(70, 15, 15), first.DefaultScenario);
        Assert.Equal(3, first.AppliedHits);
        Assert.Equal([5, 6], first.IndividualHitDamage);
        // The receiver's outcome without a block has the second hit already when it stands in for the missing one.
        Assert.Equal([Scenario(30, 6, 6), Scenario(10, 16, 16)], first.BlockScenarios);
    }

    [Fact]
    public void AKillIsCertainOnlyIfTheLeastDamageOfTheFirstBlockKills()
    {
        var result = new DamagePredictionResult { CurrentHealth = 10, DefaultScenario = Scenario(100, 10, 12) };
        Assert.True(result.WillBeKill);
        result.BlockScenarios = [Scenario(50, 9, 9)];
        Assert.True(result.MightBeKill);
        // The unblocked outcome still kills, but a block leaves 1 health.
        Assert.False(result.WillBeKill);
    }

    [Fact]
    public void DistributionsAreMergedByEntity()
    {
        IEntity a = new Entity((EntityId)1), b = new Entity((EntityId)2);
        var distribution = new StatDistributionPredictionResult(new() { [a] = new(8, 10, 2, 2) }, 1);
        distribution.Combine(new(new() { [a] = new(1, 1, 3, 3), [b] = new(5, 5, 1, 0) }, 4));

        // For an entity known to both, the current amounts stay the receiver's and only the
        // changes add up, 2 + 3. A new entity is taken over whole, and the leftover stays at the
        // receiver's 1.
        Assert.Equal(new(8, 10, 5, 5), distribution.DistributionPredictionResults[a]);
        Assert.Equal(new(5, 5, 1, 0), distribution.DistributionPredictionResults[b]);
        Assert.Equal(1, distribution.LeftoverStatAmount);
    }
}
