namespace KalnBattle;

/// <summary>Makes a raging unit act on its own at the start of its turn.</summary>
public sealed class BlackRage_ActivationAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn() & DSL.HasEffect(DSL.Owner, EffectType.BlackRage_AutomaticUnit);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.PerformAIAction(DSL.Owner, actAsAGroup: false, forced: false);
}
