namespace KalnBattle;

/// <summary>Resets the owner's active ability when it is revived or resurrected.</summary>
public sealed class TacticalPrecision_ResetAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.UnitRevived) | DSL.On(EventTriggerType.UnitResurrected)) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.ResetActiveAbility(DSL.Owner);
}
