
/*
 * Scores the ability at 1 plus the number of units on the adjacent tiles, and considers it only
 * for a unit with at least two turns remaining.
 */
namespace KalnBattle.AI;

public sealed class PoundThemToDustPlaybook() : Playbook<PoundThemToDustAbility>(ActiveAbilityType.PoundThemToDust)
{
    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => 1 + Ability.AdjacentTiles().SelectUniqueUnits(context).Count, minUtility: 1, fromWholePosition: true);
}
