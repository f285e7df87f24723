namespace KalnBattle;

/// <summary>Strikes back at every attack, except at counter-attacks of this ability: two units with it would never stop.</summary>
public sealed class AutoCounterAttackAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerOrOwnerTileIsTarget & !DSL.AreEqual(DSL.ParentAbility, TriggeredAbilityType.AutoCounterAttack);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.UseNormalAttack(DSL.Owner, DSL.Actor, AbilityType, options: new() { InvalidTargetPolicy = InvalidTargetPolicy.Skip });
}
