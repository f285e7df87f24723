namespace KalnBattle;

/// <summary>A unit on its way in, which nobody can aim at before it has moved, used an ability or ended a turn on the board.</summary>
public abstract class ATeleportingEffect(AbilityOrEffect? sourceAbility) : UntargetableEffect(sourceAbility)
{
    public override int Priority => 1000;

    /// <summary>Marks the unit while it moves.</summary>
    protected abstract EffectType? GetMovingEffectType();

    // In its own turn the computer must see the unit as the others will see it afterwards.
    protected override AbilityTrigger CreateSimulationActiveCondition(IEntity effect) => SimulationActiveCondition;

    private AbilityTrigger SimulationActiveCondition => field ??=
        !DSL.IsOwnersTurn() | DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.ArrivedAtFinalTile) |
        (DSL.OwnerHasFinishedMinTurns(DSL.One, UnitSelectionType.Any) & DSL.IsEffectCreatedThisTurn(DSL.Effect));

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.UnitAfterMove => React(DSL.OwnerIsActor, GetRemoveEffectBehaviour(effect)),
            EventTriggerType.PreUnitMove => React(DSL.OwnerIsActor, GetAddMovingEffectBehaviour(effect)),
            // Without the effect a unit that is still away from the board would never come back.
            EventTriggerType.PreUnitAbility or EventTriggerType.UnitFinishedTurn => React(DSL.OwnerIsActor & DSL.HasTile(DSL.Owner), GetRemoveEffectBehaviour(effect)),
            _ => null,
        };

    private AbilityBehaviour GetAddMovingEffectBehaviour(IEntity effect) =>
        GetMovingEffectType() is { } type ? DSL.AddEffect(type, DSL.Direct(GetAbilityStateReference(effect)), DSL.Owner, turns: 1) : DSL.Nothing();
}
