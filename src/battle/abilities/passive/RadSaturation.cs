namespace KalnBattle;

/// <summary>Leaves poison wherever it has been, and under itself when it stays.</summary>
public sealed class RadSaturationAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.UnitAfterMove) & DSL.OwnerIsActor)
        | (DSL.On(EventTriggerType.UnitDisplaced) & DSL.OwnerIsTarget)
        | (DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn() & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved));

    // After a move these are the tiles that the unit has left.
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Contaminated, AbilityStateReference, DSL.CasterTiles);
}
