namespace KalnBattle;

/// <summary>Base of effects on teleporting units. The unit can't be targeted until it has moved, used an ability or ended a turn on the board.</summary>
public abstract class ATeleportingEffect(AbilityOrEffect? sourceAbility) : UntargetableEffect(sourceAbility)
{
    public override int Priority => 1000;

    /// <summary>The effect that marks the unit while it moves; null for none.</summary>
    protected abstract EffectType? GetMovingEffectType();

    // During the owner's turn a simulation must show the unit as it will be afterwards, when it can be targeted.
    protected override AbilityTrigger CreateSimulationActiveCondition(IEntity effect) => SimulationActiveCondition;

    private AbilityTrigger SimulationActiveCondition => field ??=
        !DSL.IsOwnersTurn() | DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.ArrivedAtFinalTile) |
        (DSL.OwnerHasFinishedMinTurns(DSL.One, UnitSelectionType.Any) & DSL.IsEffectCreatedThisTurn(DSL.Effect));

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.UnitAfterMove => React(DSL.OwnerIsActor, GetRemoveEffectBehaviour(effect)),
            EventTriggerType.PreUnitMove => React(DSL.OwnerIsActor, GetAddMovingEffectBehaviour(effect)),
            // A unit that is still off the board keeps the effect, because it could not return without it.
            EventTriggerType.PreUnitAbility or EventTriggerType.UnitFinishedTurn => React(DSL.OwnerIsActor & DSL.HasTile(DSL.Owner), GetRemoveEffectBehaviour(effect)),
            _ => null,
        };

    private AbilityBehaviour GetAddMovingEffectBehaviour(IEntity effect) =>
        GetMovingEffectType() is { } type ? DSL.AddEffect(type, DSL.Direct(GetAbilityStateReference(effect)), DSL.Owner, turns: 1) : DSL.Nothing();
}
