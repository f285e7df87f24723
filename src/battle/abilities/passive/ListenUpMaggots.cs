namespace KalnBattle;

/// <summary>For units that somebody has called.</summary>
public sealed class ListenUpMaggotsAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.OnOwnerAbilityInit & DSL.HasUnit(DSL.Parent(DSL.Caster));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.ListenUpMaggotsEffect);
}
