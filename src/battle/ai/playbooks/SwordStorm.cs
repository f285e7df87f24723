/*
 * Rates targets for one ability by the company they keep: a target qualifies if at least two
 * enemies of the caster stand beside it, and the random score then leaves the choice among
 * qualifying targets to chance.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Chooses a random target with at least two adjacent enemies.</summary>
public sealed class SwordStormPlaybook() : Playbook<SwordStormAbility>(ActiveAbilityType.SwordStorm)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Built once and resolved anew for each context, because DSL.Target stands for whichever
        // target is being scored.
        var neighbours = DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.Target, unique: true));
        return ScoreTargets(caster, casterPosition, context => neighbours.SelectUniqueUnits(context).Count >= 2 ? Random.Next(0, 10) : (Fix64?)null);
    }
}
