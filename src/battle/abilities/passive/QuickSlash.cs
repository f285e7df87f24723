namespace KalnBattle;

/// <summary>Attacks enemies that are displaced to a tile next to the owner.</summary>
public sealed class QuickSlashAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDisplaced) & !DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.IsAdjacent(DSL.Owner, DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Target, DmgDamage(abilityState), AbilityType);
}
