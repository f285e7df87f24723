namespace KalnBattle;

// Machines gather vengeance, level by level, and spend or use it. SerathonsBlessing hands it on.

/// <summary>With enough vengeance, the owner hurts all enemies when its turn starts.</summary>
public sealed class PreCalibratedPurgeSolutionAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn() & DSL.HasEffect(DSL.Owner, EffectType.MachineVengeance)
        & DSL.AmountIsEqualOrGreater(DSL.EffectLevel(DSL.EffectFromOwner(DSL.Owner, EffectType.MachineVengeance)), Constant(Const.effectLevel));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Owner, DSL.Enemies(DSL.Owner, DSL.AllAliveUnits()), MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Toxic), GetHits(),
        AbilityType);
}

/// <summary>Takes a drone beside it apart for the vengeance of all machines of its side.</summary>
public sealed class PriorityReclamation_EndTurnAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var drones = DSL.UnitsWithId(DSL.AdjacentFriends(DSL.Owner, unique: true), Config.GetStringConstant(Const.unitId));
        return DSL.If(
            drones,
            DSL.RemoveUnit(DSL.PickRandomly(drones, 1))
            + DSL.AddEffectOrIncreaseLevel(
                EffectType.MachineVengeance, AbilityStateReference, DSL.Owner, DSL.MechanicalUnits(DSL.Friends(DSL.Owner, DSL.AllAliveUnits())),
                Variable(Var.effectLevel, abilityState)));
    }
}

/// <summary>From some round on, vengeance lets the owner repair itself.</summary>
public sealed class SelfRepairMechanismAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn() & DSL.OwnerHasFinishedMinTurns(Constant(Const.nrOfRounds))
        & DSL.HasEffect(DSL.Owner, EffectType.MachineVengeance);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Repair(
        DSL.Owner, DSL.Owner,
        DSL.Multiply(DSL.EffectLevel(DSL.EffectFromOwner(DSL.Owner, EffectType.MachineVengeance)), Variable(Var.hpToRepair, abilityState)), AbilityType);
}

/// <summary>The fall of machines beside it adds to its vengeance.</summary>
public sealed class VengeanceForTheSerathonAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDefeated) & DSL.AreFriends(DSL.Owner, DSL.Target)
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.OnlyTargetable) & DSL.IsMechanical(DSL.Target, UnitSelectionType.OnlyTargetable);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffectOrIncreaseLevel(EffectType.MachineVengeance, AbilityStateReference, DSL.Owner, DSL.Owner, Constant(Const.effectLevel));
}
