namespace KalnBattle;

/// <summary>Gives the owner an extra hit for a turn after it was repaired.</summary>
public sealed class CrackwispField_OnRepairAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitRepaired) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.CrackwispField_ExtraHit, AbilityStateReference, DSL.Owner, turns: 1);
}

public sealed class CrackwispField_OnInitAbility() : OwnerEffect(EffectType.CrackwispField_RepairReduction);
