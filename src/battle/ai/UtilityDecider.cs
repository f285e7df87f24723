#nullable disable annotations // there may be no best case
using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// Chooses one of several cases by their utilities. All routines are to be stepped to their end; only the last value counts.
/// </summary>
public interface IUtilityDecider
{
    IEnumerator<UtilityMovementCase> Decide(ICollection<UtilityMovementCase> cases, UtilityDefinition definition);
    IEnumerator<IEntity> Decide(ICollection<IEntity> cases, UtilityDefinition definition);
}

/// <inheritdoc/>
public sealed class UtilityDecider(IUtilitiesDatabase utilitiesDatabase) : IUtilityDecider
{
    public IEnumerator<UtilityMovementCase> Decide(ICollection<UtilityMovementCase> cases, UtilityDefinition definition) =>
        DecideEnumerator(cases, definition, static (movement, utility) => utility.EvaluateMovementInSteps(movement));

    public IEnumerator<IEntity> Decide(ICollection<IEntity> cases, UtilityDefinition definition) =>
        DecideEnumerator(cases, definition, static (unit, utility) => utility.EvaluateUnitInSteps(unit));

    /// <summary>What the case is worth to one bucket, at once.</summary>
    public Fix64 CalculateUtility<TCase>(TCase utilityCase, UtilityBucket bucket, Func<TCase, IUtility, IEnumerator<Fix64>> calculator)
    {
        var utility = Fix64.Zero;
        using var steps = CalculateUtilityInSteps(utilityCase, bucket, calculator);
        while (steps.MoveNext()) utility = steps.Current;
        return utility;
    }

    /// <summary>The first bucket that has a clear winner decides; one that leaves a tie hands its scores on to the next.</summary>
    public IEnumerator<TCase> DecideEnumerator<TCase>(
        ICollection<TCase> cases, UtilityDefinition definition, Func<TCase, IUtility, IEnumerator<Fix64>> calculator)
    {
        var utilities = new Fix64[cases.Count];
        TCase best = default;
        foreach (var bucket in definition.Buckets)
        {
            yield return default;
            var ranking = new Ranking<TCase>();
            using var steps = CalculateUtilitiesForCasesEnumerated(cases, bucket, utilities, calculator, ranking);
            while (steps.MoveNext()) yield return default;
            best = ranking.Best;
            if (ranking is { HasBest: true, HasRunnerUp: false }) break;
        }
        yield return best;
    }

    /// <summary>The weighted sum of the bucket's utilities, or the first answer that settles the matter.</summary>
    public IEnumerator<Fix64> CalculateUtilityInSteps<TCase>(
        TCase utilityCase, UtilityBucket bucket, Func<TCase, IUtility, IEnumerator<Fix64>> calculator)
    {
        var total = Fix64.Zero;
        foreach (var term in bucket.Utilities)
        {
            var value = Fix64.Zero;
            using (var steps = calculator(utilityCase, term.Utility ?? utilitiesDatabase.GetUtility(term.UtilityType, UtilityConfigCollectionType.Default)))
                while (steps.MoveNext())
                {
                    value = steps.Current;
                    yield return Fix64.Zero;
                }
            if (value == BaseUtility.REJECT || value == BaseUtility.REJECT_IF_VALID_EXISTS || value == BaseUtility.SKIP || value == BaseUtility.TAKE)
            {
                yield return value;
                yield break;
            }
            total += term.Weight * value;
        }
        yield return total;
    }

    /// <param name="utilities">What each case has gathered so far.</param>
    IEnumerator<Fix64> CalculateUtilitiesForCasesEnumerated<TCase>(
        ICollection<TCase> cases, UtilityBucket bucket, Fix64[] utilities, Func<TCase, IUtility, IEnumerator<Fix64>> calculator, Ranking<TCase> ranking)
    {
        var rejectedIfBestExists = new bool[utilities.Length];
        int index = -1;
        foreach (var utilityCase in cases)
        {
            yield return Fix64.Zero;
            index++;
            if (utilities[index] == BaseUtility.REJECT) continue;
            var utility = Fix64.Zero;
            using (var steps = CalculateUtilityInSteps(utilityCase, bucket, calculator))
                while (steps.MoveNext())
                {
                    utility = steps.Current;
                    yield return Fix64.Zero;
                }

            if (utility == BaseUtility.TAKE)
            {
                ranking.Take(utilityCase);
                break;
            }
            if (utility == BaseUtility.SKIP) continue;
            if (utility == BaseUtility.REJECT) utilities[index] = BaseUtility.REJECT;
            else if (utility == BaseUtility.REJECT_IF_VALID_EXISTS) rejectedIfBestExists[index] = true;
            else ranking.Add(utilityCase, utilities[index] += utility);
        }

        if (ranking.HasBest)
            for (int i = 0; i < utilities.Length; i++)
                if (rejectedIfBestExists[i] || bucket.RejectAllNoneBestCases && utilities[i] < ranking.BestUtility)
                    utilities[i] = BaseUtility.REJECT;
        if (ranking.BestUtility - ranking.RunnerUpUtility > bucket.MinUtilityDifference ||
            bucket.RejectAllNoneBestCases && ranking.RunnerUpUtility < ranking.BestUtility)
            ranking.HasRunnerUp = false;
    }

    /// <summary>The two best cases of a bucket. The first stays ahead of its equals.</summary>
    sealed class Ranking<TCase>
    {
        public TCase Best;
        public bool HasBest, HasRunnerUp;
        public Fix64 BestUtility = BaseUtility.REJECT, RunnerUpUtility = BaseUtility.REJECT;

        public void Add(TCase utilityCase, Fix64 utility)
        {
            if (utility > BestUtility)
            {
                (HasRunnerUp, RunnerUpUtility) = (HasBest, BestUtility);
                (Best, HasBest, BestUtility) = (utilityCase, true, utility);
            }
            else if (utility > RunnerUpUtility)
            {
                (HasRunnerUp, RunnerUpUtility) = (true, utility);
            }
        }

        public void Take(TCase utilityCase)
        {
            (Best, HasBest, BestUtility) = (utilityCase, true, BaseUtility.TAKE);
            (HasRunnerUp, RunnerUpUtility) = (false, BaseUtility.REJECT);
        }
    }
}
