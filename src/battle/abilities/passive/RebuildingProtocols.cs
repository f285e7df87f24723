namespace KalnBattle;

/// <summary>The owner may be revived if there is another friend of its kind.</summary>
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

    /// <summary>Whether the revival is certain, because a tutorial sets it for a number of times. This setting is in the battle's configuration, not in the ability's copy of it.</summary>
    private bool IsForced()
    {
        var config = Query.GetAbilityConfig(AbilityType);
        if (config.GetTutorialAbilityValue(TutorialAbilityBehaviour.ForceRebuildingProtocols) <= 0) return false;
        config.DecreaseTutorialAbilityValue(TutorialAbilityBehaviour.ForceRebuildingProtocols);
        return true;
    }
}
