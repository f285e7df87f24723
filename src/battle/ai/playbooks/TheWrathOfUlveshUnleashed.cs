
/*
 * Counts the walkable tiles within the ability's range around the caster's whole position and uses
 * that count as the score, so targets from the same position tie and the score ranks positions.
 */
namespace KalnBattle.AI;

/// <summary>Uses the ability from the position with the largest area, but not in the caster's first turn.</summary>
public sealed class TheWrathOfUlveshUnleashedPlaybook() : Playbook<TheWrathOfUlveshUnleashedAbility>(ActiveAbilityType.TheWrathOfUlveshUnleashed)
{
    public override bool ShouldEvaluate(IEntity unit) =>
        unit.GetBaseUnitComponent()!.StartedTurns > 1 && Query.HasMinimumRemainingTurns(unit, 2) && base.ShouldEvaluate(unit);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int range = Ability.Config.GetNumberConstant(AbilityConstantType.range);
        int tiles = Query.GetSurroundingTiles(casterPosition.Tiles, range, onlyWalkable: true, includeCenter: true).Count;
        // The lambda ignores its context because the area depends on the caster's tiles; a count
        // of 0 stays below the minimum of 1.
        return ScoreTargets(caster, casterPosition, _ => tiles, minUtility: 1, fromWholePosition: true);
    }
}
