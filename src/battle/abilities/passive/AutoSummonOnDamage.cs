/*
 * Spawns one unit for the owner on a random free tile next to it when it takes damage, even if
 * that damage kills it.
 */
namespace KalnBattle;

public sealed class AutoSummonOnDamageAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.DamageTaken, ownerNeedsToBeAlive: false) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Spawn(DSL.Owner, DSL.RandomAdjacentFreeTile(DSL.Owner, DSL.One), "default", default);
}
