namespace KalnBattle;

/// <summary>With no enemy beside it, the owner takes a step towards the nearest.</summary>
public sealed class EagerAbilityAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn() & DSL.AmountIsZero(DSL.AdjacentEnemies(DSL.Owner, unique: true));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.PerformAIMovement(DSL.Owner, DSL.One, new UtilityDefinition([new(UtilityType.MinDistanceToClosestEnemy), new(UtilityType.Tile)]));
}
