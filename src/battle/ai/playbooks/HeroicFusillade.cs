/*
 * Gives each suitable hero the same score of 1, so none is preferred, and other targets null.
 * Adjacency is measured from all of the target's tiles, which matters for units larger than one
 * tile.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability on a hero with an adjacent enemy.</summary>
public sealed class HeroicFusilladePlaybook() : Playbook<HeroicFusilladeAbility>(ActiveAbilityType.HeroicFusillade)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => context.Target.HasTrait(UnitTrait.Hero) && Query.GetSurroundingUnits(context.TargetTiles, 1).Any(unit => unit.IsEnemy(caster, State))
            ? 1
            : (Fix64?)null,
        minUtility: 1, fromWholePosition: true);
}
