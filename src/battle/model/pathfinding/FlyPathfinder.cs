using KalnCore;

namespace KalnBattle;

/// <summary>Flies to any free tile in range, by way of one teleporter where that reaches further.</summary>
public sealed class FlyPathfinder : IPathfinder
{
    private IBattleQuery _battleQuery = null!;
    private IMatchState _state = null!;

    public void Init(IKalnLogger logger, IBattleQuery battleQuery, IEffectsDatabase effectsDatabase, IMatchState state)
    {
        _battleQuery = battleQuery;
        _state = state;
    }

    public DisposableList<IEntity> FindReachableTiles(IEntity? startTile, int depth) =>
        startTile == null ? ListPool<IEntity>.GetDisposable() : FindReachableTiles(startTile, depth, ignoreTeleportation: false);

    public DisposableList<IEntity> FindReachableTiles(IEntity startTile, int depth, bool ignoreTeleportation)
    {
        var reachable = ListPool<IEntity>.GetDisposable();
        foreach (var tile in GetTilesInRange(startTile, depth, !ignoreTeleportation).Tiles)
            if (!tile.IsTemporary())
                reachable.Add(tile);
        return reachable;
    }

    /// <summary>The path of a flight: the start, both ends of the teleporter if one is used, and the target.</summary>
    public List<IEntity>? FindPath(IEntity? unit, IEntity? fromTile, IEntity? toTile, UseTeleporter? useTeleporter = null)
    {
        if (fromTile == null || toTile == null) return null;
        var path = new OrderedSet<IEntity> { fromTile };
        if (useTeleporter is { } teleporter && teleporter.InRange < _battleQuery.GetDistance(fromTile, toTile))
        {
            var inRange = GetTilesInRange(fromTile, teleporter.InRange, allowTeleporter: true);
            if (inRange.TeleportUsed != null)
            {
                path.Add(inRange.TeleportUsed);
                if (inRange.TeleportDestination != null) path.Add(inRange.TeleportDestination);
            }
        }
        path.Add(toTile);
        return [.. path];
    }

    public bool IsValidContinuePathTile(IEntity? unit, IEntity tile) => true;

    /// <summary>The free tiles in range. A jump through a teleporter costs one step, and the flight goes on from its far end.</summary>
    private TilesInRange GetTilesInRange(IEntity startTile, int range, bool allowTeleporter)
    {
        var tiles = _battleQuery.GetSurroundingTiles(startTile, range, onlyWalkable: true, includeCenter: true);
        IEntity? teleportUsed = null, teleportDestination = null;
        if (allowTeleporter)
        {
            var unit = startTile.GetUnit(_state);
            tiles.Add(startTile);
            var beyond = new List<IEntity>();
            foreach (var tile in tiles)
            {
                if (!tile.IsTeleportationTile(_state, out var destination) || destination == null) continue;
                var rangeLeft = range - _battleQuery.GetDistance(startTile, tile);
                if (rangeLeft < 1 || unit != null && (HoldsNoFriend(tile, unit) || HoldsNoFriend(destination, unit))) continue;
                teleportUsed = tile;
                teleportDestination = destination;
                if (rangeLeft > 1) beyond.AddRange(GetTilesInRange(destination, rangeLeft - 1, allowTeleporter: false).Tiles);
                else if (destination.IsEmptyOrSteppable(_state)) beyond.Add(destination);
            }
            tiles.AddRange(beyond);
            tiles.Remove(startTile);
        }
        tiles.RemoveWhere(tile => !tile.IsEmptyOrSteppable(_state));
        return new(tiles, teleportUsed, teleportDestination);
    }

    /// <summary>Whether a unit that is no friend stands on the tile.</summary>
    private bool HoldsNoFriend(IEntity tile, IEntity unit) => tile.GetUnit(_state) is { } other && !other.IsFriend(unit, _state);

    /// <param name="TeleportUsed">The last teleporter that the unit can take.</param>
    private readonly record struct TilesInRange(OrderedSet<IEntity> Tiles, IEntity? TeleportUsed, IEntity? TeleportDestination);
}
