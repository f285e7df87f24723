namespace KalnBattle;

/// <summary>Adds the effect if the owner was spawned by another unit.</summary>
public sealed class ListenUpMaggotsAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.OnOwnerAbilityInit & DSL.HasUnit(DSL.Parent(DSL.Caster));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.ListenUpMaggotsEffect);
}
