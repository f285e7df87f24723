namespace KalnBattle;

/// <summary>Gives the owner's ability one more projectile after each turn of other players.</summary>
public sealed class BirdWhispererExtraProjectilesAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnEnd) & !DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.BirdWhisperer_ExtraProjectiles, AbilityStateReference, DSL.Owner);
}
