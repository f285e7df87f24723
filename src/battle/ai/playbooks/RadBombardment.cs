
/*
 * Scores a bombardment by how many enemies its affected tiles catch.
 */
namespace KalnBattle.AI;

public sealed class RadBombardmentPlaybook() : Playbook<RadBombardmentAbility>(ActiveAbilityType.RadBombardment)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // A unit on several affected tiles counts once, so one large enemy cannot reach the
        // minimum of 2 alone.
        var caught = DSL.Enemies(DSL.Caster, DSL.Units(Ability.GetAffectedTiles(), unique: true));
        return ScoreTargets(caster, casterPosition, context => caught.SelectAllUnits(context).Count, minUtility: 2);
    }
}
