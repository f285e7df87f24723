namespace KalnBattle;

/// <summary>On the one whom a seeker missile is locked on, bonded to the shooter. Burrowing breaks the lock.</summary>
public sealed class SeekerMissileFrequencyLockTargetEffect() : PendingAttack(
    ActiveAbilityType.SeekerMissileFrequencyLock, TriggeredAbilityType.SeekerMissileFrequencyLock_Attack, PendingAttacker.BondedEntity)
{
    public override List<ITriggeredAbility> CreateHandleTriggerAbilities(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.UnitActiveAbility
            ? React(DSL.TriggeringAbilityIs(ActiveAbilityType.Burrowers) & DSL.OwnerIsCaster, GetRemoveEffectBehaviour(effect))
            : base.CreateHandleTriggerAbilities(entities, effect, triggerType);
}
