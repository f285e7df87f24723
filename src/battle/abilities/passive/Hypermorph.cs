namespace KalnBattle;

/// <summary>The effect depends on the owner's health, so it is added again whenever that changes.</summary>
public sealed class HypermorphAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.OnOwnerAbilityInit | DSL.On(EventTriggerType.HealthChanged) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveEffect(DSL.Owner, EffectType.Hypermorph) + DSL.AddDynamicStatModifierEffectToOwner(EffectType.Hypermorph, StatType.Attack);
}
