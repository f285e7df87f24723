namespace KalnBattle;

/// <summary>At the start of its turn, the owner moves one tile toward the nearest enemy if none is adjacent.</summary>
public sealed class EagerAbilityAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn() & DSL.AmountIsZero(DSL.AdjacentEnemies(DSL.Owner, unique: true));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.PerformAIMovement(DSL.Owner, DSL.One, new UtilityDefinition([new(UtilityType.MinDistanceToClosestEnemy), new(UtilityType.Tile)]));
}
