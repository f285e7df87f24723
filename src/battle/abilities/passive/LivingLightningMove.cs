/*
 * Before the owner moves, the trigger looks around the tiles it is heading for, not the one it
 * stands on, and adds the move effect if an enemy is beside them.
 */
namespace KalnBattle;

/// <summary>Marks the owner while it moves next to an enemy.</summary>
public sealed class LivingLightningMoveEffectAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitMove) & DSL.OwnerIsActor
        & DSL.AmountIsGreaterThanZero(DSL.Enemies(DSL.Owner, DSL.Units(DSL.AdjacentTiles(DSL.TargetTiles), unique: true)));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.LivingLightning_MoveEffect, AbilityStateReference, DSL.Owner);
}
