
/*
 * Steers movement towards the friendly mech suits that are alive, then gives the ability's targets
 * an equal score of 1. Positioning therefore carries the preference, and the scoring does not.
 */
namespace KalnBattle.AI;

/// <summary>Keeps the caster close to its mech suits.</summary>
public sealed class MechRepairPlaybook() : Playbook<MechRepairAbility>(ActiveAbilityType.MechRepair)
{
    public override void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles)
    {
        var machines = DSL.Friends(DSL.Entity(unit), DSL.UnitsWithId(DSL.AllAliveUnits(), Ability.MechSuitUnitId())).SelectUniqueUnits();
        // Replaces the caller's list through the ref parameter, using the main tile of each suit
        // as an anchor.
        MovementFilters.NarrowToAnchors(unit, machines.ConvertAll(machine => machine.GetMainTile(State)!), ref allMovementTiles, Query, Pathfinders);
    }

    protected override bool ShouldEvaluateTarget(IEntity target) => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1);
}
