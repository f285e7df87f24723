namespace KalnBattle;

/// <summary>Gives its owner an effect when the owner's abilities start, and does no more.</summary>
public abstract class AOwnerEffectTriggeredAbility : BaseTriggeredAbility
{
    protected abstract EffectType GetEffectType();

    /// <summary>Asked once, at the start.</summary>
    protected virtual AbilityTrigger CreateCondition(AbilityState abilityState) => DSL.Yes;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnOwnerAbilityInit;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.If(CreateCondition(abilityState), AddToOwner(GetEffectType()));

    public override Dictionary<AbilityParam, int>? GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        GetEffectImplementation(GetEffectType()).GetLocalizationData(abilityState, entities);
}
