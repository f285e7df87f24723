/*
 * Steps in before a friend flees, gives the owner an attack effect and kills the friend. That
 * effect is also the marker for a used ability: while the owner has it, the trigger fails.
 */
namespace KalnBattle;

/// <summary>The owner kills the first friend that flees because of battle fatigue.</summary>
public sealed class SummaryExecutionAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        !DSL.HasEffect(DSL.Owner, EffectType.SummaryExecution_Effect) & DSL.On(EventTriggerType.PreUnitFled) & DSL.AreFriends(DSL.Actor, DSL.Owner)
        & DSL.TriggeringAbilityIs(TriggeredAbilityType.BattleFatigue);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.SummaryExecution_Effect, StatType.Attack)
        & DSL.Kill(DSL.Owner, DSL.Actor, KillUnitBehaviourOptions.ForDirectKill());
}
