namespace KalnBattle;

/// <summary>Contaminates the tiles that the owner leaves, or its own tiles if it does not move.</summary>
public sealed class RadSaturationAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.UnitAfterMove) & DSL.OwnerIsActor)
        | (DSL.On(EventTriggerType.UnitDisplaced) & DSL.OwnerIsTarget)
        | (DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn() & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved));

    // The event's caster tiles are the tiles that the unit has left.
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Contaminated, AbilityStateReference, DSL.CasterTiles);
}
