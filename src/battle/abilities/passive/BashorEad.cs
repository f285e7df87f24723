/*
 * Gives the unit an effect for one round after a move, once it has moved at least two tiles in the
 * turn.
 */
namespace KalnBattle;

public sealed class BashorEadAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitAfterMove) & DSL.OwnerIsCaster & DSL.AmountIsEqualOrGreater(DSL.TilesMovedThisTurn(DSL.Owner), DSL.Two);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.BashorEad, AbilityStateReference, DSL.Caster, DSL.TurnsFromRounds(1));
}
