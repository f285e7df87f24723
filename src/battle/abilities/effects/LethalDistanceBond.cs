/*
 * Ties the owner to a bonded unit: applying adds two sub-effects that block its attacks and
 * movement, and later events either kill it and remove the bond, or only remove the bond.
 */
namespace KalnBattle;

/// <summary>The bonded unit can't act or move. It is killed when the owner uses an ability, moves out of range or dies.</summary>
public sealed class LethalDistanceBondEffect() : ABondEffect(ActiveAbilityType.SummonIceElemental)
{
    protected override int? Range => 1;
    /// <summary>
    /// The bond has to outlast the death triggers, because it reacts to UnitDeath itself.
    /// </summary>
    public override KillUnitStep RemoveOnDeathStep => KillUnitStep.AfterDeathTrigger;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // With no bonded unit the effect removes itself, and the early return keeps the
        // sub-effects from being added.
        if (State.Get(BondedEntityId(effect)) is not { } bonded)
        {
            OperationProcessor.RemoveEffect(effect);
            return;
        }
        AddSubEffectWithSameTurns(effect, bonded, EffectType.IceElementalBond_BlockAttack);
        AddSubEffectWithSameTurns(effect, bonded, EffectType.IceElementalBond_BlockMovement);
    }

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType)
    {
        if (triggerType is not (EventTriggerType.PreUnitAbility or EventTriggerType.UnitPositionChanged_2 or EventTriggerType.UnitDeath)) return null;
        var bonded = BondedEntitySelector(effect);
        var end = GetRemoveEffectBehaviour(effect);
        var kill = DSL.Kill(bonded, bonded) & end;
        // A death has two cases: the owner's kills the bonded unit too, while the bonded unit's
        // own only ends the bond, as nothing is left to kill.
        return triggerType switch
        {
            EventTriggerType.PreUnitAbility => React(DSL.OwnerIsCaster, kill),
            EventTriggerType.UnitPositionChanged_2 => React(!DSL.IsInRange(DSL.Owner, bonded, Constant(Const.range)), kill),
            _ => [DSL.Triggered(DSL.OwnerIsTarget, kill), DSL.Triggered(DSL.AreEqual(bonded, DSL.Target), end)],
        };
    }
}
