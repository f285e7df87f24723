using KalnCore;

namespace KalnBattle.AI;

/// <summary>What those who decide for one kind of player share: the battle's services, and a generator and playbooks of their own.</summary>
public sealed record AiServices(
    IMatchState State, IBattleQuery Query, IMovementQuery Movement, IPathfinders Pathfinders, IOperationProcessor Processor,
    IUtilitiesDatabase UtilitiesDatabase, PlaybookDatabase PlaybookDatabase, IPseudoRNG Random, IKalnLogger Logger)
{
    /// <summary>For a person's side, whose objectives may rule abilities out.</summary>
    public Restraint? Restraint { get; init; }

    public PositionPreparer Preparer { get; } = new(Processor, Query);
}
