/*
 * Maps each way to move to one pathfinder and forwards every query to the entry for the given
 * type, so callers name a type and hold no pathfinder. The instances are built once in the
 * constructor, but Init must hand them their services before the first query. A path can also be
 * asked for by unit alone, and then the movement query picks the type.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>One pathfinder for each way to move.</summary>
public sealed class Pathfinders : IPathfinders
{
    private readonly OrderedDictionary<PathfinderType, IPathfinder> _pathfinders;
    private IMovementQuery _movementQuery = null!;

    public Pathfinders()
    {
        // The strike and fear pathfinders wrap these same two instances. Their own Init does not
        // pass the services on, so walk and fly work inside them only because both are also
        // entries of the table and get their Init from there.
        var walk = new WalkPathfinder();
        var fly = new FlyPathfinder();
        _pathfinders = new()
        {
            { PathfinderType.Walk, walk },
            { PathfinderType.IgnoreTerrain, new IgnoreTerrainPathfinder() },
            { PathfinderType.Beeline, new IgnoreEverythingPathfinder() },
            { PathfinderType.Fly, fly },
            { PathfinderType.TeleportStrikeWalk, new TeleportStrikePathfinder(walk) },
            { PathfinderType.TeleportStrikeFly, new TeleportStrikePathfinder(fly) },
            { PathfinderType.FlarretsStrikeWalk, new FlarretsStrikePathfinder(walk) },
            { PathfinderType.FlarretsStrikeFly, new FlarretsStrikePathfinder(fly) },
            { PathfinderType.FearOfTheUnseenWalk, new FearOfTheUnseenPathfinder(walk) },
            { PathfinderType.FearOfTheUnseenFly, new FearOfTheUnseenPathfinder(fly) },
        };
    }

    public void Init(
        IKalnLogger logger, IBattleQuery battleQuery, IEffectsDatabase effectsDatabase, IMatchState state, IMovementQuery movementQuery)
    {
        _movementQuery = movementQuery;
        foreach (var (_, pathfinder) in _pathfinders) pathfinder.Init(logger, battleQuery, effectsDatabase, state);
    }

    public DisposableList<IEntity> FindReachableTiles(PathfinderType type, IEntity start, int depth) =>
        _pathfinders[type].FindReachableTiles(start, depth);

    public bool CanReach(PathfinderType type, IEntity start, int depth, Predicate<IEntity> condition) =>
        _pathfinders[type].CanReach(start, depth, condition);

    /// <summary>
    /// Needs Init first, since the type comes from the movement query stored there. The unit serves
    /// twice: to choose the pathfinder and as an argument of its search.
    /// </summary>
    public List<IEntity>? GetPath(IEntity unit, IEntity? from, IEntity? to, UseTeleporter? useTeleporter = null) =>
        GetPath(_movementQuery.GetPathfinderTypeForUnit(unit), unit, from, to, useTeleporter);

    public List<IEntity>? GetPath(PathfinderType type, IEntity? unit, IEntity? from, IEntity? to, UseTeleporter? useTeleporter = null) =>
        _pathfinders[type].FindPath(unit, from, to, useTeleporter);

    public bool IsValidContinuePathTile(PathfinderType type, IEntity unit, IEntity tile) =>
        _pathfinders[type].IsValidContinuePathTile(unit, tile);
}
