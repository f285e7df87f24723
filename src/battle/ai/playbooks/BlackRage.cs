/*
 * Decides in GetUseProbability whether the health cost makes use less likely, and scores targets
 * in EvaluateInternal by the predicted damage of a normal attack from the given position.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Is less likely to use the ability when it would cost the caster health.</summary>
public sealed class BlackRagePlaybook() : Playbook<BlackRageAbility>(ActiveAbilityType.BlackRage)
{
    private static readonly Fix64 _probabilityWhenCostly = (Fix64)4 / 10;

    /// <summary>
    /// Compares the health percentage after use with the present one: 45 after and 60 now give 0.4,
    /// while an equal or higher value gives 1.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit)
    {
        int after = Ability.GetHealthPercentageAfterUse(GetAbilityState(unit)).CalculateAverage(default);
        return after < unit.GetStat(StatType.Health, StatPart.CurrentPct) ? _probabilityWhenCostly : Fix64.One;
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => CalculateUtilityFromDamageEvent(
            new ProbableDamageEvent(context.Target, Query.GetNormalAttackPrediction(caster, context.Target, casterPosition)), caster, casterPosition),
        minUtility: 1, fromWholePosition: true);
}
