namespace KalnBattle;

/// <summary>Sets the tiles of the victim on fire. What burns already does not light another fire.</summary>
public sealed class OnFireDamageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.DamageTaken) & DSL.DamageProfileHasTrait(DamageTrait.OnFire) & !DSL.TriggeringEffectIs(EffectType.Fire);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Fire, AbilityStateReference, null, DSL.Tiles(DSL.Target));
}
