/*
 * Gives a target tile the score 1 if a normal attack from it would have at least one eligible
 * target, and null otherwise, so suitable tiles all rank the same.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Chooses a target tile from which the caster can attack.</summary>
public sealed class ExemplarOfTheMesharoPlaybook() : Playbook<ExemplarOfTheMesharoAbility>(ActiveAbilityType.ExemplarOfTheMesharo)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => GetEligibleTargetsForNormalAttack(caster, new UnitPosition(context.Target)).Count > 0 ? 1 : (Fix64?)null, minUtility: 1);
}
