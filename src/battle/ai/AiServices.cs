using KalnCore;

namespace KalnBattle.AI;

/// <summary>The services that all tactics and playbooks for one kind of player share: those of the battle, and a random generator and playbooks of their own.</summary>
public sealed record AiServices(
    IMatchState State, IBattleQuery Query, IMovementQuery Movement, IPathfinders Pathfinders, IOperationProcessor Processor,
    IUtilitiesDatabase UtilitiesDatabase, PlaybookDatabase PlaybookDatabase, IPseudoRNG Random, IKalnLogger Logger)
{
    /// <summary>The abilities that the computer must avoid when it leads a human player's units, because of that player's objectives.</summary>
    public Restraint? Restraint { get; init; }

    public PositionPreparer Preparer { get; } = new(Processor, Query);
}
