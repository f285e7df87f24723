namespace KalnBattle;

/// <summary>Stings back, also at other bees, but not at the owner, who would be stung for being stung.</summary>
public sealed class BeeSwarmAbility : BaseTriggeredAbility
{
    // Two swarms that answer each other would not stop.
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PostDamageTaken) & DSL.OwnerIsTarget & DSL.IsUnit(DSL.Actor) & !DSL.OwnerIsActor & !DSL.CurrentAbilityIs(AbilityType);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Actor, DmgDamage(abilityState), AbilityType);
}
