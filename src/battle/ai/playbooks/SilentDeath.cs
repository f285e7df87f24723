/*
 * Scores a target 1 when the selector finds a neighbouring enemy and null otherwise, so the
 * targets that remain all tie.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability on targets with other enemies next to them.</summary>
public sealed class SilentDeathPlaybook() : Playbook<SilentDeathAbility>(ActiveAbilityType.SilentDeath)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var neighbours = DSL.AdjacentEnemies(DSL.Caster, DSL.Target, unique: true);
        // The cast makes the conditional nullable; null leaves a target out.
        return ScoreTargets(caster, casterPosition, context => neighbours.SelectUniqueUnits(context).Count > 0 ? 1 : (Fix64?)null, minUtility: 1);
    }
}
