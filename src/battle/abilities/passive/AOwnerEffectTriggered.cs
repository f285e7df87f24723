namespace KalnBattle;

/// <summary>Base of abilities that only give their owner an effect when its abilities are initialized.</summary>
public abstract class AOwnerEffectTriggeredAbility : BaseTriggeredAbility
{
    protected abstract EffectType GetEffectType();

    /// <summary>The condition for the effect. It is checked once, during the initialization.</summary>
    protected virtual AbilityTrigger CreateCondition(AbilityState abilityState) => DSL.Yes;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnOwnerAbilityInit;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.If(CreateCondition(abilityState), AddToOwner(GetEffectType()));

    public override Dictionary<AbilityParam, int>? GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        GetEffectImplementation(GetEffectType()).GetLocalizationData(abilityState, entities);
}
