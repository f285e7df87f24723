/*
 * Scores a utility as an enumerator, so that a caller can pause between steps. A composed utility
 * takes one step for each member, yielding YIELD_NULL as a filler, and then its total; any other
 * utility answers in one step. Only the last value is a score, so callers step to the end, or let
 * GetLast do it at once.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Evaluates utilities step by step, so that a search can be spread over frames. The last value is the answer.</summary>
public static class UtilitySteps
{
    public static IEnumerator<Fix64> EvaluateAttackInSteps(this IUtility utility, UtilityAttackCase utilityAttackCase) =>
        Sum(utility, it => it.EvaluateAttack(utilityAttackCase), () => utility.CalculateAttackModifier(utilityAttackCase));

    public static IEnumerator<Fix64> EvaluateRepairInSteps(this IUtility utility, UtilityAttackCase utilityAttackCase) =>
        Sum(utility, it => it.EvaluateRepair(utilityAttackCase), () => utility.CalculateAttackModifier(utilityAttackCase));

    public static IEnumerator<Fix64> EvaluateMovementInSteps(this IUtility utility, UtilityMovementCase utilityMovementCase) => Sum(utility, it => it.EvaluateMovement(utilityMovementCase));

    /// <summary>An answer that is ready at once.</summary>
    public static IEnumerator<Fix64> Single(Fix64 answer)
    {
        yield return answer;
    }

    public static Fix64 GetLast(IEnumerator<Fix64> steps)
    {
        // Disposes the enumerator too, so it cannot be used again. One without values gives zero.
        using (steps)
        {
            var last = Fix64.Zero;
            while (steps.MoveNext()) last = steps.Current;
            return last;
        }
    }

    private static IEnumerator<Fix64> Sum(IUtility utility, Func<IUtility, Fix64> evaluate, Func<Fix64?>? getModifier = null)
    {
        if (utility is not ComposedUtility composed)
        {
            yield return evaluate(utility);
            yield break;
        }
        var total = Fix64.Zero;
        foreach (var member in composed.Utilities)
        {
            total += evaluate(member);
            yield return BaseUtility.YIELD_NULL;
        }
        // Members that score 2 and 3 with a modifier of 2 give 10; a missing or null modifier
        // counts as 1.
        yield return total * (getModifier?.Invoke() ?? Fix64.One);
    }
}
