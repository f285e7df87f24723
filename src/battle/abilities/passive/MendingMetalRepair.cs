/*
 * A damaged owner repairs itself when its own turn starts.
 */
namespace KalnBattle;

public sealed class MendingMetalRepairAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.IsOwnersTurn() & DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsDamaged(DSL.Owner);

    /// <summary>
    /// The percentage is of maximum health, not missing health: 20 percent of 50 gives 10.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Repair(
        DSL.Owner, DSL.Owner, DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Maximum), Constant(Const.hpPct)),
        TriggeredAbilityType.MendingMetalRepair, new() { Scope = HealScope.UnitMember, RemoveEffects = false });
}
