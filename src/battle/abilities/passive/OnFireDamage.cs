namespace KalnBattle;

/// <summary>Damage with the trait OnFire sets the target's tiles on fire. Damage by burning tiles is excluded.</summary>
public sealed class OnFireDamageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.DamageTaken) & DSL.DamageProfileHasTrait(DamageTrait.OnFire) & !DSL.TriggeringEffectIs(EffectType.Fire);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Fire, AbilityStateReference, null, DSL.Tiles(DSL.Target));
}
