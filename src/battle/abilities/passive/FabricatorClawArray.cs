/*
 * Repairs a random machine beside the owner once its move has ended, with one selector both as the
 * trigger's test and as the behaviour's target.
 */
namespace KalnBattle;

/// <summary>After its move, the owner repairs an adjacent machine, or removes negative effects from one.</summary>
public sealed class FabricatorClawArrayAbility : BaseTriggeredAbility
{
    private TargetsSelector RandomTarget
    {
        // Each read builds a new random selector, so the trigger only proves that a target exists;
        // its pick isn't handed to the behaviour.
        get
        {
            var machines = DSL.UnitsWithTrait(DSL.AdjacentFriends(DSL.Owner, unique: true), UnitTrait.Mechanical);
            return DSL.PickRandomly(DSL.Repairable(machines, HealScope.Unit), 1).Otherwise(DSL.PickRandomly(DSL.UnitsWithNegativeEffects(machines), 1));
        }
    }

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor & DSL.AmountIsGreaterThanZero(RandomTarget);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Repair(DSL.Owner, RandomTarget, Variable(Var.hpToRepair, abilityState), TriggeredAbilityType.FabricatorClawArray);
}
