namespace KalnBattle;

/// <summary>The owner may get up again while another one of its kind is there.</summary>
public sealed class RebuildingProtocolsAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: false, triggerOnSteppable: false) & DSL.OwnerIsTarget
        & DSL.AmountIsGreaterThanZero(DSL.Friends(DSL.Target, DSL.UnitsWithSameVisualId(DSL.Target)));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var health = DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Initial, selectionType: UnitSelectionType.Any);
        return DSL.Maybe(
            DSL.Revive(DSL.Owner, DSL.Target, DSL.PercentageOf(health, Constant(Const.hpPct)), HealType.Mechanical, AbilityType),
            IsForced() ? DSL.OneHundred : Constant(Const.chance));
    }

    /// <summary>So many times as a tutorial wants, it is certain. That is set in the configuration of the battle, not in the ability's copy.</summary>
    private bool IsForced()
    {
        var config = Query.GetAbilityConfig(AbilityType);
        if (config.GetTutorialAbilityValue(TutorialAbilityBehaviour.ForceRebuildingProtocols) <= 0) return false;
        config.DecreaseTutorialAbilityValue(TutorialAbilityBehaviour.ForceRebuildingProtocols);
        return true;
    }
}
