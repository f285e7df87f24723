/*
 * Works in three executions that must keep their order: the push, the return of the caster's
 * movement, and the spawning. The units and their tiles are looked up once before the push, since
 * afterwards the units stand elsewhere and their old tiles could not be found from them.
 */
namespace KalnBattle;

/// <summary>Pushes the enemies in front of the caster away, and spawns units on their tiles.</summary>
public sealed class ItItchesAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.True, TargetingRule.TargetIsTile | TargetingRule.TargetTileHasEnemyUnit),
    AbilityAttackType.DirectTargetAttack)
{
    // A caster in the synapse range of its team may move on.
    private AbilityTrigger CanMoveAfter => DSL.IsInTeamSynapseRange(DSL.Caster, DSL.Caster);

    /// <summary>
    /// The same condition guards the movement reset below, so a caster whose turn goes on is also
    /// the one that can move again.
    /// </summary>
    public override IAbilityTrigger EndsTurn() => !CanMoveAfter;

    /// <summary>
    /// Takes the target tile and the tiles that touch both it and the caster. A large unit on
    /// several of them counts once.
    /// </summary>
    public TargetsSelector GetTargetUnits() =>
        DSL.Enemies(DSL.Caster, DSL.Units(DSL.Target + DSL.AdjacentTilesIntersection(DSL.CasterTile, DSL.Target), unique: true));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var units = DSL.Get(GetTargetUnits().SelectUniqueUnits(entities));
        var places = DSL.Get(units.SelectUniqueTiles(entities));
        ExecuteAtomic(
            AddEffect(EffectType.Pinned, units)
            & DSL.Reserve(DSL.Owner, places)
            & DSL.DisplaceUnitInAdjacentDirection(DSL.Caster, units, DSL.VectorFromAdjacentTo(DSL.CasterTile, DSL.Target))
            & DSL.RemoveReservation(DSL.Owner, places),
            entities, GroupType.Ability_AtomicGroup);
        Execute(DSL.If(CanMoveAfter, DSL.ResetMovement(DSL.Owner)), entities);

        // A spawned unit attacks at once, but with zero movement, so only from its own tile.
        var options = SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttack(DSL.ActiveTarget, overrideMovement: DSL.Zero) };
        var summon = DSL.Spawn(DSL.Caster, DSL.CanAddUnit(places), Config.GetStringConstant(Const.unitId), options);
        // Dead units are cleared first so that they don't block their tiles; CanAddUnit then
        // leaves out places that are still occupied.
        Execute(
            DSL.Group(
                DSL.Kill(DSL.Caster, DSL.DeadUnits(units), KillUnitBehaviourOptions.ForClearDeadUnits()) & summon, DSL.Owner, GroupType.Ability_Summon),
            entities);
    }
}
