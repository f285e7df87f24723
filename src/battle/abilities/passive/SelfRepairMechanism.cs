namespace KalnBattle;

/// <summary>From a certain round on, an owner with vengeance repairs itself at the end of its turn.</summary>
public sealed class SelfRepairMechanismAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn() & DSL.OwnerHasFinishedMinTurns(Constant(Const.nrOfRounds))
        & DSL.HasEffect(DSL.Owner, EffectType.MachineVengeance);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Repair(
        DSL.Owner, DSL.Owner,
        DSL.Multiply(DSL.EffectLevel(DSL.EffectFromOwner(DSL.Owner, EffectType.MachineVengeance)), Variable(Var.hpToRepair, abilityState)), AbilityType);
}
