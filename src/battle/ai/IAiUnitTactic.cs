namespace KalnBattle.AI;

/// <summary>
/// Decides what a unit does. All routines are to be stepped to their end; the last value holds the messages. Those of forced actions may
/// be none.
/// </summary>
public interface IAiUnitTactic
{
    /// <summary>The next action in the unit's own turn.</summary>
    IEnumerator<List<IInputMessage>?> CalculateNextActionForUnit(IEntity unit);

    /// <param name="allowOnlyMove">A unit that finds no target may just move.</param>
    /// <param name="overrideRange">Replaces the unit's movement.</param>
    /// <param name="customUtility">Added to what the targets are worth, and steers the move.</param>
    IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(
        IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility);

    /// <param name="movementTiles">From where the unit may act.</param>
    IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles);

    IEnumerator<List<IInputMessage>?> CalculateMovementForUnit(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility);
}
