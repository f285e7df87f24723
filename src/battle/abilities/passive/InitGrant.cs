namespace KalnBattle;

/// <summary>
/// Base of abilities that set up their owner when its abilities are initialized. The behaviour does the setup:
/// <code>
/// public sealed class LegendaryCommanderAbility : InitGrant
/// {
///     protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
///         AddToOwner(EffectType.LegendaryCommander_ExtraDamage) &amp; AddToOwner(EffectType.LegendaryCommander_ExtraHits);
/// }
/// </code>
/// </summary>
public abstract class InitGrant : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.OnOwnerAbilityInit;
}
