namespace KalnBattle.AI;

/// <summary>Decides what a unit does. All enumerators have to be stepped to their end; the last value holds the messages. It may be empty for forced actions.</summary>
public interface IAiUnitTactic
{
    /// <summary>The next action in the unit's own turn.</summary>
    IEnumerator<List<IInputMessage>?> CalculateNextActionForUnit(IEntity unit);

    /// <param name="allowOnlyMove">Whether the unit may just move when it finds no target.</param>
    /// <param name="overrideRange">Replaces the unit's movement range.</param>
    /// <param name="customUtility">An extra utility for the targets, which also ranks the positions of a mere move.</param>
    IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(
        IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility);

    /// <param name="movementTiles">The tiles from which the unit may act.</param>
    IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles);

    IEnumerator<List<IInputMessage>?> CalculateMovementForUnit(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility);
}
