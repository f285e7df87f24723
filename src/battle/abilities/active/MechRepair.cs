/*
 * Turns the caster into a machine by using up a friendly suit beside it. Targeting accepts only a
 * unit with the configured id, and ExecuteBehaviour then swaps position, health, traits and
 * abilities in one atomic group, so that no half-changed unit is seen between the steps.
 */
namespace KalnBattle;

/// <summary>The caster climbs into an empty suit and becomes a machine.</summary>
public sealed class MechRepairAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsFriendly),
    AbilityAttackType.Others)
{
    public string MechSuitUnitId() => Config.GetStringConstant(Const.unitId);

    /// <summary>
    /// A null target has no id to match and is refused like any other unit.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target?.GetUnitId() == MechSuitUnitId() ? TargetingRule.None : TargetingRule.ValidRequest;

    /// <summary>
    /// The suit must die before the caster moves, since it occupies the tiles the caster moves to.
    /// MechRepair is then taken away, so a caster inside a suit cannot climb into another. The new
    /// abilities receive this ability's state, and with it its level.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.AtomicGroup(
            GroupType.MechRepair,
            DSL.Kill(DSL.Caster, DSL.Target, KillUnitBehaviourOptions.ForDirectKill())
            & DSL.MoveUnit(DSL.Caster, DSL.TargetTiles)
            & DSL.ChangeStat(DSL.Caster, new(StatType.Health, StatPart.Initial), ChangeStatMode.Set, Variable(Var.hp, abilityState))
            & DSL.AddTrait(DSL.Caster, UnitTrait.Mechanical, isTemporary: false)
            & DSL.AddTrait(DSL.Caster, UnitTrait.Hulking, isTemporary: false)
            & DSL.RemoveActiveAbility(DSL.Caster, ActiveAbilityType.MechRepair)
            & DSL.AddActiveAbility(DSL.Caster, ActiveAbilityType.RocketBarrage, abilityState)
            & DSL.AddTriggeredAbility(DSL.Caster, TriggeredAbilityType.EjectEject, abilityState)),
        entities);
}
