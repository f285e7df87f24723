namespace KalnBattle;

/// <summary>Marks whom a pending attack will strike, until its attacker is gone or the target burrows away.</summary>
public sealed class PendingAttackTargetEffect(AbilityOrEffect sourceAbility, bool keepOnSourceUnitDeath) : BaseEffect(sourceAbility)
{
    /// <summary>So that the mark of one attacker stays when another one dies who has marked the same place.</summary>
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
