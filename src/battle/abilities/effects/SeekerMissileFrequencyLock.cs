namespace KalnBattle;

/// <summary>On the shooter, bonded to the one whom the missile is locked on.</summary>
public sealed class SeekerMissileFrequencyLock_AimingEffect() : ABondEffect(ActiveAbilityType.SeekerMissileFrequencyLock)
{
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(
        AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.UnitActiveAbility
            ? React(DSL.TriggeringAbilityIs(ActiveAbilityType.Burrowers) & DSL.AreEqual(DSL.Caster, BondedEntity), GetRemoveEffectBehaviour(effect))
            : base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType);
}
