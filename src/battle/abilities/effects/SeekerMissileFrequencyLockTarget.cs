namespace KalnBattle;

/// <summary>The pending attack on the target of a seeker missile. It is bonded to the shooter, and ends when the target burrows.</summary>
public sealed class SeekerMissileFrequencyLockTargetEffect() : PendingAttack(
    ActiveAbilityType.SeekerMissileFrequencyLock, TriggeredAbilityType.SeekerMissileFrequencyLock_Attack, PendingAttacker.BondedEntity)
{
    public override List<ITriggeredAbility> CreateHandleTriggerAbilities(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.UnitActiveAbility
            ? React(DSL.TriggeringAbilityIs(ActiveAbilityType.Burrowers) & DSL.OwnerIsCaster, GetRemoveEffectBehaviour(effect))
            : base.CreateHandleTriggerAbilities(entities, effect, triggerType);
}
