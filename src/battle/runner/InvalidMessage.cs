/*
 * Describes why a message was judged invalid, as immutable values. An InvalidMessage joins the
 * message and its position with a reason, and the reason is one of several small structs that hold
 * just the data of their case. Code that sorts or counts them can use Type, while ToString starts
 * with that type and adds the details for a log.
 */
namespace KalnBattle;

/// <summary>A message that an unmodified game would not have sent.</summary>
/// <param name="Index">The number of messages before it.</param>
public readonly record struct InvalidMessage(int Index, IInputMessage Message, IInvalidMessageReason Reason)
{
    /// <summary>
    /// Puts the message on a line of its own, below the reason. The index starts at 0, so "Invalid
    /// #3: Cheat" refers to the fourth message.
    /// </summary>
    public override string ToString() => $"Invalid #{Index}: {Reason}\n {Message}";
}

public interface IInvalidMessageReason
{
    /// <summary>
    /// Lets a reader tell the cases apart without testing for each struct; each implementation
    /// returns a constant.
    /// </summary>
    InvalidMessageReasonType Type { get; }
}

public readonly record struct UnitDoesNotExistInvalidMessageReason(EntityId EntityId, string UnitRole) : IInvalidMessageReason
{
    public InvalidMessageReasonType Type => InvalidMessageReasonType.UnitDoesNotExist;
    public override string ToString() => $"{Type}, {UnitRole}, Id: {EntityId}";
}

public readonly record struct SkipEnemyTurnInvalidMessageReason(PlayerId? PlayerId) : IInvalidMessageReason
{
    public InvalidMessageReasonType Type => InvalidMessageReasonType.SkipEnemyTurn;
    /// <summary>
    /// PlayerId is null if no player was active; the pattern unwraps the value only if there is
    /// one. The static call is needed because id.ToString() would pick the instance method instead
    /// of the extension.
    /// </summary>
    public override string ToString() => $"{Type}, {(PlayerId is { } id ? PlayerIndexExtensions.ToString(id) : "No Active Player")}";
}

/// <summary>
/// Holds the entities and not their text, so ToString asks them when it is called, not when the
/// reason was created.
/// </summary>
public readonly record struct UnreachableInvalidMessageReason(IEntity Unit, string UnitRole, IEntity Tile) : IInvalidMessageReason
{
    public InvalidMessageReasonType Type => InvalidMessageReasonType.Unreachable;
    public override string ToString() => $"{Type}, {UnitRole} {Unit.ToShortString()} to {Tile.GetCoordinates()}";
}

public readonly record struct InvalidTargetInvalidMessageReason(IEntity Caster, IEntity? Target, IBrokenTargetingRule InvalidTargetingReason)
    : IInvalidMessageReason
{
    public InvalidMessageReasonType Type => InvalidMessageReasonType.InvalidTarget;
    /// <summary>
    /// Target may be null, in which case its place in the text stays empty.
    /// </summary>
    public override string ToString() =>
        $"{Type}, Caster: {Caster.ToShortString()}, Target: {Target?.ToShortString()}, Reason: {InvalidTargetingReason}";
}

public readonly record struct ExceptionInvalidMessageReason(Exception Exception) : IInvalidMessageReason
{
    public InvalidMessageReasonType Type => InvalidMessageReasonType.Exception;
    /// <summary>
    /// Prints the whole exception, including its stack trace, so this text can span many lines.
    /// </summary>
    public override string ToString() => $"{Type}, Exception: {Exception}";
}

/// <summary>
/// Has no data beyond its type, so all its values are equal.
/// </summary>
public readonly record struct CheatInvalidMessageReason : IInvalidMessageReason
{
    public InvalidMessageReasonType Type => InvalidMessageReasonType.Cheat;
    public override string ToString() => $"{Type}";
}

public readonly record struct AddUnitAfterMatchStartInvalidMessageReason(string? UnitId) : IInvalidMessageReason
{
    public InvalidMessageReasonType Type => InvalidMessageReasonType.AddUnitAfterMatchStart;
    public override string ToString() => $"{Type}, {UnitId}";
}

public readonly record struct StartMatchAfterMatchStartInvalidMessageReason : IInvalidMessageReason
{
    public InvalidMessageReasonType Type => InvalidMessageReasonType.StartMatchAfterMatchStart;
    public override string ToString() => $"{Type}";
}

public readonly record struct UnitOfInactivePlayerInvalidMessageReason(IEntity Unit, string UnitRole, PlayerId PlayerId) : IInvalidMessageReason
{
    public InvalidMessageReasonType Type => InvalidMessageReasonType.UnitOfInactivePlayer;
    public override string ToString() => $"{Type}, {UnitRole} {Unit.ToShortString()} from {PlayerIndexExtensions.ToString(PlayerId)}";
}

/// <summary>
/// Keeps the limit that applied, so the log explains the rejection without the configuration.
/// </summary>
public readonly record struct TooManyUnitsAddedInvalidMessageReason(string? UnitId, int AmountOfAllowedUnits) : IInvalidMessageReason
{
    public InvalidMessageReasonType Type => InvalidMessageReasonType.TooManyUnitsAdded;
    public override string ToString() => $"{Type}, {UnitId}, AmountOfAllowedUnits: {AmountOfAllowedUnits}";
}

public readonly record struct AbilityCanNotBeUsedInvalidMessageReason(IEntity Caster, ActiveAbilityType AbilityType) : IInvalidMessageReason
{
    public InvalidMessageReasonType Type => InvalidMessageReasonType.AbilityCanNotBeUsed;
    public override string ToString() => $"{Type}, Caster: {Caster.ToShortString()}, Ability: {AbilityType}";
}
