namespace KalnBattle;

/// <summary>
/// Sets its owner up when the owner's abilities start. The behaviour says with what:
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
