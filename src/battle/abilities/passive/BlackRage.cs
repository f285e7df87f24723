namespace KalnBattle;

/// <summary>A raging unit acts by itself.</summary>
public sealed class BlackRage_ActivationAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn() & DSL.HasEffect(DSL.Owner, EffectType.BlackRage_AutomaticUnit);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.PerformAIAction(DSL.Owner, actAsAGroup: false, forced: false);
}
