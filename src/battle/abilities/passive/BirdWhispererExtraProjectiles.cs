namespace KalnBattle;

/// <summary>One more projectile for each turn of others that the owner has seen.</summary>
public sealed class BirdWhispererExtraProjectilesAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnEnd) & !DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.BirdWhisperer_ExtraProjectiles, AbilityStateReference, DSL.Owner);
}
