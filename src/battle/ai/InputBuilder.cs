namespace KalnBattle.AI;

/// <summary>Turns the chosen action of a unit into input messages.</summary>
public static class InputBuilder
{
    /// <param name="skipFlags">Whether the action is extra. It does not count for the unit's turn then, and no message is needed when the unit does nothing.</param>
    public static List<IInputMessage> GenerateInputMessagesFromUnitAction(UnitAction? action, IEntity unit, UnitPosition currentPosition, bool skipFlags)
    {
        List<IInputMessage> messages = [];
        if (action?.Position is { Tiles: { Count: > 0 } tiles } position && position != currentPosition)
            messages.Add(new MoveUnitMessage(unit.Id, tiles.ConvertAll(ToPosition), skipFlags));
        if (action?.Target != null)
            messages.Add(new ActiveAbilityMessage(unit.Id, action.Target.Id, action.AbilityType, skipFlags)
            {
                // The move before the use may have made the target invalid.
                InvalidTargetPolicy = InvalidTargetPolicy.Skip,
            });
        return messages.Count > 0 || skipFlags ? messages : [new FinishUnitTurnMessage(unit.Id)];
    }

    /// <summary>The messages for a machine, which never moves.</summary>
    public static List<IInputMessage> GenerateInputMessagesFromMachineAction(UnitAction? action, IEntity machine, bool skipFlags)
    {
        if (action?.Target != null) return [new ActiveAbilityMessage(machine.Id, action.Target.Id, action.AbilityType, skipFlags)];
        return skipFlags ? [] : [new FinishUnitTurnMessage(machine.Id)];
    }

    private static Position ToPosition(IEntity tile)
    {
        var coordinates = tile.GetCoordinates();
        return new(coordinates.Column, coordinates.Row);
    }
}
