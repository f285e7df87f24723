/*
 * Gives the owner armor when its own turn ends, provided that it doesn't carry the Moved flag by
 * then.
 */
namespace KalnBattle;

public sealed class HoldTheLineAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn() & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddArmor(DSL.Owner, Variable(Var.armor, abilityState));
}
