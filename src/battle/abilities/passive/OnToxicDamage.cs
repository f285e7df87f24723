namespace KalnBattle;

/// <summary>Damage with the trait OnToxic may contaminate the target's tiles, at the first damaging hit of an attack.</summary>
public sealed class OnToxicDamageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.DamageTaken) & DSL.DamageProfileHasTrait(DamageTrait.OnToxic) & !DSL.TriggeringEffectIs(EffectType.Contaminated);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.If(
        DSL.IsFirstDamagingHitInSeries() & DSL.Maybe(DSL.ConfigConst(TriggeredAbilityType.OnToxicDamageAbility, Const.chance)),
        DSL.AddEffect(EffectType.Contaminated, AbilityStateReference, null, DSL.Tiles(DSL.Target)));
}
