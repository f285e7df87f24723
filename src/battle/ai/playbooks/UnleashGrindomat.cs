/*
 * Scores each target by its current attack, with a bonus for the ranged trait that outweighs
 * ordinary attack values.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Chooses the target with the highest attack, but prefers any ranged one.</summary>
public sealed class UnleashGrindomatPlaybook() : Playbook<UnleashGrindomatAbility>(ActiveAbilityType.UnleashGrindomat)
{
    /// <summary>
    /// Together with the 1 in the score this makes 2^30, to which the attack is added, so ranged
    /// targets still rank among themselves by attack.
    /// </summary>
    private static readonly Fix64 _rangedUtility = (1 << 30) - 1;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        static context => (Fix64)1 + context.Target.GetStat(StatType.Attack, StatPart.Current) + (context.Target.HasTrait(UnitTrait.Ranged) ? _rangedUtility : 0));
}
