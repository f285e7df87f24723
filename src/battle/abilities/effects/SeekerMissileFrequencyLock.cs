namespace KalnBattle;

/// <summary>Marks the shooter of a seeker missile. The mark is bonded to the missile's target.</summary>
public sealed class SeekerMissileFrequencyLock_AimingEffect() : ABondEffect(ActiveAbilityType.SeekerMissileFrequencyLock)
{
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(
        AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.UnitActiveAbility
            ? React(DSL.TriggeringAbilityIs(ActiveAbilityType.Burrowers) & DSL.AreEqual(DSL.Caster, BondedEntity), GetRemoveEffectBehaviour(effect))
            : base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType);
}
