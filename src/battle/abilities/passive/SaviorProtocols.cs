namespace KalnBattle;

/// <summary>The owner may take damage for an adjacent hero. Damage from this ability is excluded: several owners would pass it on to each other without end.</summary>
public sealed class SaviorProtocolsAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    public AbilityTrigger TargetIsValidTrigger() =>
        DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.HasFaction(DSL.Target, UnitFaction.Vuo) & DSL.IsHero(DSL.Target) & !DSL.OwnerIsTarget;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreDamageTaken, ownerNeedsToBeAlive: false) & TargetIsValidTrigger()
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.Any) & !DSL.TriggeringAbilityIs(TriggeredAbilityType.SaviorProtocols);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.If(DSL.Maybe(Constant(Const.chance)), DSL.TransferDamage(DSL.Caster, DSL.Target, DSL.Owner, AbilityType));
}
