namespace KalnBattle;

/// <summary>From its second round on, the owner attacks on its own after using an active ability, once all current events are done.</summary>
public sealed class HyperAggressionAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitActiveAbility) & DSL.OwnerIsCaster & DSL.AmountIsGreater(DSL.RoundsStarted(DSL.Owner), DSL.One);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.Custom
            ? DSL.PerformAIAttackFromCurrentPosition(DSL.Caster)
            : DSL.TriggerAbilityDelayed(DSL.Owner, AbilityType);
}
