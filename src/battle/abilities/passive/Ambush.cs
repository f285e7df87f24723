/*
 * Brings in another unit in two passes. The defeat only queues the ability again, and the delayed
 * pass, which arrives as Custom, does the spawning. An owner that has the Resurrected flag never
 * starts the chain.
 */
namespace KalnBattle;

// Spawns another unit when the owner is defeated, once.

public sealed class Ambush_InitAbility() : OwnerEffect(EffectType.Ambush_CanResurrect)
{
    protected override AbilityTrigger CreateCondition(AbilityState abilityState) => DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Resurrected);
}

/// <summary>The unit is spawned after all current events, unless the killer stands on the owner's tile.</summary>
public sealed class Ambush_SummonAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDefeated, ownerNeedsToBeAlive: false) & DSL.OwnerIsTarget & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Resurrected);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Without the check for Custom, the delayed pass would queue itself again instead of
        // spawning.
        if (triggerType != EventTriggerType.Custom) return DSL.TriggerAbilityDelayed(DSL.Owner, TriggeredAbilityType.Ambush, UnitSelectionType.Any);
        var place = DSL.Tiles(DSL.Owner);
        // If the owner's own tiles are taken, an adjacent free one serves instead.
        return DSL.If(
            !DSL.Contains(DSL.Tiles(DSL.Killer(DSL.Owner)), place),
            DSL.Spawn(
                DSL.Owner, DSL.PickRandomly(DSL.FreeTilesOrAdjacentFreeTiles(place), 1), Config.GetStringConstant(Const.unitToSpawn),
                new() { BehaviourBeforeTriggers = MarkAsJustSummoned() }));
    }
}
