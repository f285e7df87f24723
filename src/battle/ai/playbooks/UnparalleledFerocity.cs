
/*
 * Checks a position for enough adjacent enemies first, then scores it by the number of units that
 * the ability itself would hit.
 */
namespace KalnBattle.AI;

/// <summary>Uses the ability next to at least three enemies.</summary>
public sealed class UnparalleledFerocityPlaybook() : Playbook<UnparalleledFerocityAbility>(ActiveAbilityType.UnparalleledFerocity)
{
    private const int MinEnemies = 3;

    public override bool ShouldEvaluate(IEntity unit, UnitPosition position, ICollection<UnitPosition> possiblePositions) =>
        Query.GetAdjacentEnemies(position, unit).Count >= MinEnemies;

    /// <summary>
    /// This count comes from the ability's own target selector, not from adjacency. Two units score
    /// 0, which is under the minimum of 1, while four score 4.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => Ability.GetTargets().SelectUniqueUnits(context).Count is var enemies and >= MinEnemies ? enemies : 0,
        minUtility: 1, fromWholePosition: true);
}
