namespace KalnBattle;

/// <summary>Strikes back at units that damage the owner.</summary>
public sealed class BeeSwarmAbility : BaseTriggeredAbility
{
    // Damage by this ability is excluded, because two swarms would strike back at each other without end.
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PostDamageTaken) & DSL.OwnerIsTarget & DSL.IsUnit(DSL.Actor) & !DSL.OwnerIsActor & !DSL.CurrentAbilityIs(AbilityType);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Actor, DmgDamage(abilityState), AbilityType);
}
