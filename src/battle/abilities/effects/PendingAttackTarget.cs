namespace KalnBattle;

/// <summary>Marks a target of a pending attack. The mark ends when the attacker is gone or the target burrows.</summary>
public sealed class PendingAttackTargetEffect(AbilityOrEffect sourceAbility, bool keepOnSourceUnitDeath) : BaseEffect(sourceAbility)
{
    /// <summary>Each attacker has its own mark, so that a place marked by several stays marked when one of them dies.</summary>
    public override bool AlwaysCreateOneEntityPerEffect => true;

    public override List<ITriggeredAbility> CreateHandleTriggerAbilities(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.UnitActiveAbility =>
                React(DSL.TriggeringAbilityIs(ActiveAbilityType.Burrowers) & DSL.OwnerIsCaster, GetRemoveEffectBehaviour(effect)),
            EventTriggerType.UnitRemoved or EventTriggerType.PreUnitDeath_2 when !keepOnSourceUnitDeath =>
                React(DSL.AreEqual(GetSourceUnitSelector(effect), DSL.Target), GetRemoveEffectBehaviour(effect)),
            _ => base.CreateHandleTriggerAbilities(entities, effect, triggerType),
        };
}
