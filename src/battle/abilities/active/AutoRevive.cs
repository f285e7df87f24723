/*
 * Answers the owner's own pre-death event, overkill included, by restoring its initial health
 * stat. AllowForDeadOwner and UnitSelectionType.Any let this work for an owner that no longer
 * counts as alive.
 */
namespace KalnBattle;

/// <summary>Revives its owner after every death, with full health.</summary>
public sealed class AutoReviveAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Revive(
        DSL.Owner, DSL.Target, DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Initial, selectionType: UnitSelectionType.Any), HealType.Any, AbilityType);
}
