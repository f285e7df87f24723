/*
 * Scores a target tile by its free neighbours from which the summoned unit would have a target in
 * range.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers target tiles around which summoned units could attack at once.</summary>
public sealed class ForwardSpotterPlaybook() : Playbook<ForwardSpotterAbility>(ActiveAbilityType.ForwardSpotter)
{
    public override bool CanHandleNullCasterTile => true;

    /// <summary>
    /// The base of 1 keeps tiles without such neighbours at minUtility. Two suitable neighbours
    /// give 3.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => 1 + Query.GetAdjacentTiles(context.Target, onlyEmptyOrSteppable: true)
            .Count(tile => Query.HasSummonTargetInAttackRangeAtTile(caster, Ability.GetSummonId(), tile)),
        minUtility: 1);
}
