/*
 * At the start of a turn, in the environment phase, a burning owner may pass Fire to adjacent
 * tiles that carry this same ability and do not burn yet, with the configured probability deciding
 * whether it spreads.
 */
namespace KalnBattle;

/// <summary>Fire may spread from a burning bush to adjacent ones.</summary>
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
