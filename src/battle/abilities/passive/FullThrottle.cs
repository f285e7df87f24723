/*
 * A move of at least the configured number of steps rolls a chance to kill the owner;
 * FlarretsStrike_MissAbility also triggers this ability itself for an arriving unit.
 */
namespace KalnBattle;

/// <summary>A long move may kill the owner.</summary>
public sealed class FullThrottleAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitPositionChanged_1) & DSL.OwnerIsActor & DSL.AmountIsEqualOrGreater(DSL.MovementSteps(), Constant(Const.movement));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.If(DSL.Maybe(Constant(Const.chance)), DSL.Kill(DSL.Caster, DSL.Caster, KillUnitBehaviourOptions.ForDirectKill()));
}
