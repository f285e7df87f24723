namespace KalnBattle;

/// <summary>Raises the damage of the owner's ability for each dead enemy.</summary>
public sealed class BirdWhispererExtraDamageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.AreEnemies(DSL.Owner, DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.BirdWhisperer_ExtraDmg, AbilityStateReference, DSL.Owner);
}
