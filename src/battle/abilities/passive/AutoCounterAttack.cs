namespace KalnBattle;

/// <summary>Strikes back whenever it is attacked, but not against an answer of this kind: two who answer each other would never stop.</summary>
public sealed class AutoCounterAttackAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerOrOwnerTileIsTarget & !DSL.AreEqual(DSL.ParentAbility, TriggeredAbilityType.AutoCounterAttack);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.UseNormalAttack(DSL.Owner, DSL.Actor, AbilityType, options: new() { InvalidTargetPolicy = InvalidTargetPolicy.Skip });
}
