namespace KalnBattle;

/// <summary>A burning bush may set those beside it on fire.</summary>
public sealed class DryBushFireSpreadAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_EnvironmentEffects) & DSL.HasEffect(DSL.Owner, EffectType.Fire);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Maybe(
        tile => DSL.AddEffect(EffectType.Fire, AbilityStateReference, null, tile),
        DSL.EntitiesWithoutEffects(
            DSL.TilesWithTriggeredAbility(DSL.AdjacentTiles(DSL.Owner), TriggeredAbilityType.DryBushFireSpread), [EffectType.Fire]),
        Constant(Const.spreadProbability));
}
