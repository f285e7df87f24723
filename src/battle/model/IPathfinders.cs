using KalnCore;

namespace KalnBattle;

/// <summary>Path finding on the board, by the way in which a unit moves.</summary>
public interface IPathfinders
{
    void Init(IKalnLogger logger, IBattleQuery battleQuery, IEffectsDatabase effectsDatabase, IMatchState state, IMovementQuery movementQuery);

    /// <returns>A pooled list, which the caller disposes.</returns>
    DisposableList<IEntity> FindReachableTiles(PathfinderType type, IEntity start, int depth);

    /// <summary>Whether any tile in reach meets the condition. The search stops at the first that does.</summary>
    bool CanReach(PathfinderType type, IEntity start, int depth, Predicate<IEntity> condition);

    /// <returns>The tiles from the first to the last; null when there is no path.</returns>
    List<IEntity>? GetPath(IEntity unit, IEntity? from, IEntity? to, UseTeleporter? useTeleporter = null);
    List<IEntity>? GetPath(PathfinderType type, IEntity? unit, IEntity? from, IEntity? to, UseTeleporter? useTeleporter = null);

    bool IsValidContinuePathTile(PathfinderType type, IEntity unit, IEntity tile);
}

/// <summary>The movement range of a flying unit that may use a teleporter on its way.</summary>
public readonly record struct UseTeleporter(int InRange);
