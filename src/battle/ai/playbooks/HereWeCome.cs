/*
 * Scores a target by the tiles on the path to it that hold an enemy of the caster. It counts tiles
 * and not units, so an enemy that covers two of them counts twice.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Charges, which takes two turns, along the path with the most enemies.</summary>
public sealed class HereWeComePlaybook() : Playbook<HereWeComeAbility>(ActiveAbilityType.HereWeCome)
{
    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => HereWeComeAbility.GetPathTiles(DSL).SelectTiles(context).Count(tile => tile.GetUnit(State).IsEnemy(caster, State)),
        minUtility: 1, fromWholePosition: true);
}
