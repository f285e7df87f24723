using KalnCore;

namespace KalnBattle.AI;

/// <summary>Chooses the best of several cases by their utilities.</summary>
public interface IUtilityDecider
{
    /// <summary>The enumerator has to be stepped to its end; only its last value counts. A case without a position means that none was chosen.</summary>
    IEnumerator<UtilityMovementCase> Decide(ICollection<UtilityMovementCase> cases, UtilityDefinition definition);

    /// <summary>The enumerator has to be stepped to its end; only its last value counts.</summary>
    IEnumerator<IEntity?> Decide(ICollection<IEntity> cases, UtilityDefinition definition);

    /// <summary>The weighted sum of the bucket's utilities for this case, or the first special answer such as REJECT.</summary>
    Fix64 CalculateUtility<TCase>(TCase utilityCase, UtilityBucket bucket, Func<TCase, IUtility, Fix64> calculator);

    /// <summary>The same as CalculateUtility, in steps. The last value is the answer.</summary>
    IEnumerator<Fix64> CalculateUtilityInSteps<TCase>(TCase utilityCase, UtilityBucket bucket, Func<TCase, IUtility, IEnumerator<Fix64>> calculator);
}

/// <inheritdoc/>
public sealed class UtilityDecider(IUtilitiesDatabase utilitiesDatabase) : IUtilityDecider
{
    public IEnumerator<UtilityMovementCase> Decide(ICollection<UtilityMovementCase> cases, UtilityDefinition definition) =>
        DecideEnumerator(cases, definition, static (movement, utility) => utility.EvaluateMovement(movement));

    public IEnumerator<IEntity?> Decide(ICollection<IEntity> cases, UtilityDefinition definition) =>
        DecideEnumerator(cases, definition, null, static (unit, utility) => utility.EvaluateUnitInSteps(unit));

    /// <summary>
    /// Ranks the cases bucket by bucket. The first bucket with a clear winner decides; after a tie, the next bucket adds its scores to those so far. The
    /// enumerator pauses after each case, and its last value is the decision.
    /// </summary>
    /// <param name="calculatorInSteps">Scores a case in steps, for answers that take long. The enumerator also pauses between these steps.</param>
    public IEnumerator<TCase?> DecideEnumerator<TCase>(
        ICollection<TCase> cases, UtilityDefinition definition, Func<TCase, IUtility, Fix64>? calculator,
        Func<TCase, IUtility, IEnumerator<Fix64>>? calculatorInSteps = null)
    {
        var utilities = new Fix64[cases.Count];
        TCase? best = default;
        foreach (var bucket in definition.Buckets)
        {
            var ranking = new Ranking<TCase>();
            using (var steps = RankCases(cases, bucket, utilities, calculator, calculatorInSteps, ranking))
                while (steps.MoveNext()) yield return default;
            best = ranking.Best;
            if (ranking is { HasBest: true, HasRunnerUp: false }) break;
        }
        yield return best;
    }

    public Fix64 CalculateUtility<TCase>(TCase utilityCase, UtilityBucket bucket, Func<TCase, IUtility, Fix64> calculator)
    {
        var total = Fix64.Zero;
        foreach (var term in bucket.Utilities)
        {
            var value = calculator(utilityCase, GetUtility(term));
            if (IsSettled(value)) return value;
            total += term.Weight * value;
        }
        return total;
    }

    public IEnumerator<Fix64> CalculateUtilityInSteps<TCase>(TCase utilityCase, UtilityBucket bucket, Func<TCase, IUtility, IEnumerator<Fix64>> calculator)
    {
        var total = Fix64.Zero;
        foreach (var term in bucket.Utilities)
        {
            using var steps = calculator(utilityCase, GetUtility(term));
            while (steps.MoveNext()) yield return BaseUtility.YIELD_NULL;
            var value = steps.Current;
            if (IsSettled(value))
            {
                yield return value;
                yield break;
            }
            total += term.Weight * value;
        }
        yield return total;
    }

    private IUtility GetUtility(WeightedUtility term) => term.Utility ?? utilitiesDatabase.GetUtility(term.UtilityType, UtilityConfigCollectionType.Default);

    /// <summary>Whether the value is a special answer, after which the other utilities no longer count.</summary>
    private static bool IsSettled(Fix64 value) => value == BaseUtility.REJECT || value == BaseUtility.REJECT_IF_VALID_EXISTS || value == BaseUtility.SKIP || value == BaseUtility.TAKE;

    /// <param name="utilities">The utility of each case so far, over all buckets.</param>
    private IEnumerator<TCase?> RankCases<TCase>(
        ICollection<TCase> cases, UtilityBucket bucket, Fix64[] utilities, Func<TCase, IUtility, Fix64>? calculator,
        Func<TCase, IUtility, IEnumerator<Fix64>>? calculatorInSteps, Ranking<TCase> ranking)
    {
        var rejectedIfBestExists = new bool[utilities.Length];
        int index = -1;
        foreach (var utilityCase in cases)
        {
            index++;
            if (utilities[index] == BaseUtility.REJECT) continue;
            Fix64 utility;
            if (calculatorInSteps != null)
            {
                using var steps = CalculateUtilityInSteps(utilityCase, bucket, calculatorInSteps);
                while (steps.MoveNext()) yield return default;
                utility = steps.Current;
            }
            else
            {
                utility = CalculateUtility(utilityCase, bucket, calculator!);
            }
            if (utility == BaseUtility.TAKE)
            {
                ranking.Take(utilityCase);
                break;
            }
            if (utility == BaseUtility.REJECT) utilities[index] = BaseUtility.REJECT;
            else if (utility == BaseUtility.REJECT_IF_VALID_EXISTS) rejectedIfBestExists[index] = true;
            else if (utility != BaseUtility.SKIP) ranking.Add(utilityCase, utilities[index] += utility);
            yield return default;
        }

        if (ranking.HasBest)
            for (int i = 0; i < utilities.Length; i++)
                if (rejectedIfBestExists[i] || bucket.RejectAllNoneBestCases && utilities[i] < ranking.BestUtility)
                    utilities[i] = BaseUtility.REJECT;
        if (ranking.BestUtility - ranking.RunnerUpUtility > bucket.MinUtilityDifference ||
            bucket.RejectAllNoneBestCases && ranking.RunnerUpUtility < ranking.BestUtility)
            ranking.HasRunnerUp = false;
    }

    /// <summary>The two best cases of a bucket. The first case stays ahead of later ones with the same utility.</summary>
    private sealed class Ranking<TCase>
    {
        public TCase? Best;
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
