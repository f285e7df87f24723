
/*
 * Scores a target by how many different enemies of the caster stand on the tiles the ability would
 * strike, and asks for two, so one enemy alone is not enough.
 */
namespace KalnBattle.AI;

public sealed class GunnersKillOnSightPlaybook() : Playbook<GunnersKillOnSightAbility>(ActiveAbilityType.GunnersKillOnSight)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var caught = DSL.Enemies(DSL.Caster, Ability.GetTargetTiles());
        return ScoreTargets(caster, casterPosition, context => caught.SelectUniqueUnits(context).Count, minUtility: 2, fromWholePosition: true);
    }
}
