/*
 * Checks how the decider narrows cases down bucket by bucket and how one bucket adds up its
 * utilities. The utilities are only placeholders: each test hands over a function that gives the
 * score, so the rules of deciding are seen without a battle. Both ways of running are covered, at
 * once and in steps, where the last step holds the answer.
 */
using KalnBattle.AI;
using KalnCore;

namespace KalnBattle.Tests;

public class UtilityDeciderTests
{
    private static readonly Dictionary<char, Fix64> _answers = new()
    {
        ['T'] = BaseUtility.TAKE, ['S'] = BaseUtility.SKIP, ['R'] = BaseUtility.REJECT, ['V'] = BaseUtility.REJECT_IF_VALID_EXISTS,
    };

    /// <summary>Each bucket has a sign for each case: a number, or one of the answers above.</summary>
    [Theory]
    [InlineData("54", 0, false, 0)]
    [InlineData("54 09", 0, false, 0)]
    [InlineData("55 01", 0, false, 1)]
    [InlineData("54 03", 2, false, 1)]
    [InlineData("1T9", 0, false, 1)]
    [InlineData("R11 920", 0, false, 1)]
    [InlineData("V11 910", 0, false, 1)]
    [InlineData("VV 12", 0, false, 1)]
    [InlineData("S11 300", 0, false, 0)]
    [InlineData("33", 0, false, 0)]
    [InlineData("RR", 0, false, -1)]
    [InlineData("799 901", 0, true, 2)]
    public void TheFirstBucketWithAClearWinnerDecides(string scores, int lead, bool rejectOthers, int expected)
    {
        // In "54 03" with a lead of 2, case 0 has 5 against 4, which is too little, and the second
        // bucket picks case 1 with 3. In "R11 920" the 9 comes too late, as case 0 is already out.
        // In "799 901" only the best of the first bucket stay, so the 7 is dropped and the last
        // case wins by 1 to 0.
        var buckets = scores.Split(' ');
        int evaluated = 0;
        var decider = new UtilityDecider(Placeholder.Of<IUtilitiesDatabase>());
        var definition = new UtilityDefinition(
            [.. buckets.Select(_ => new UtilityBucket(Placeholder.Of<IUtility>(), lead) { RejectAllNoneBestCases = rejectOthers })]);
        // Evaluate tells the bucket by the utility it is asked for, so each bucket needs a
        // placeholder of its own.
        var utilities = definition.Buckets.Select(bucket => bucket.Utilities[0].Utility).ToList();

        // The cases are nullable numbers so that null can mean that nobody is left, as after "RR".
        // It is compared as -1.
        int? decision = null;
        var steps = decider.DecideEnumerator<int?>([.. Enumerable.Range(0, buckets[0].Length).Select(index => (int?)index)], definition, Evaluate);
        while (steps.MoveNext()) decision = steps.Current;
        Assert.Equal(expected, decision ?? -1);
        // The take at the second place ends the matter, so the 9 behind it is never asked.
        if (scores == "1T9") Assert.Equal(2, evaluated);

        Fix64 Evaluate(int? index, IUtility utility)
        {
            evaluated++;
            char sign = buckets[utilities.IndexOf(utility)][index!.Value];
            // A sign that is no special answer is a digit, and '7' - '0' is 7.
            return _answers.TryGetValue(sign, out var answer) ? answer : sign - '0';
        }
    }

    [Fact]
    public void ABucketAddsItsUtilitiesByTheirWeight()
    {
        var decider = new UtilityDecider(Placeholder.Of<IUtilitiesDatabase>());
        UtilityBucket bucket = new([new(Placeholder.Of<IUtility>(), 2), new(Placeholder.Of<IUtility>())]);
        // The first utility gives 3 with weight 2 and the second 4 with no weight named, which
        // counts once: 3 * 2 + 4 = 10.
        Assert.Equal(10, decider.CalculateUtility(0, bucket, (_, utility) => utility == bucket.Utilities[0].Utility ? 3 : 4));

        // In steps: the first utility takes two, and what settles the matter leaves the second unasked.
        foreach (var (first, expected, count) in new[] { ((Fix64)3, (Fix64)10, 4), (BaseUtility.SKIP, BaseUtility.SKIP, 3) })
        {
            List<Fix64> steps = [];
            var all = decider.CalculateUtilityInSteps(0, bucket, (_, utility) => Steps(utility == bucket.Utilities[0].Utility ? [BaseUtility.YIELD_NULL, first] : [4]));
            while (all.MoveNext()) steps.Add(all.Current);
            Assert.Equal((expected, count), (steps[^1], steps.Count));
        }
        // Compared by their raw numbers, so that no rounding can hide a change in these two
        // answers.
        Assert.Equal((-9223362813421731151, -9223353590007133464), (BaseUtility.SKIP.Raw, BaseUtility.REJECT_IF_VALID_EXISTS.Raw));

        static IEnumerator<Fix64> Steps(Fix64[] steps)
        {
            foreach (var step in steps) yield return step;
        }
    }
}
