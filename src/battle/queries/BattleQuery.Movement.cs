/*
 * Answers where a unit can move and along which path. The searches themselves run in _movement;
 * the methods here add the unit's current place to a result, supply its main tile as the start, or
 * reduce a path to its length. The tiles obscured for an ability come from the implementation of
 * that ability instead, which GetActiveAbilityImpl looks up by type.
 */
using KalnCore;

namespace KalnBattle;

// Movement and paths
public partial class BattleQuery
{
    public OrderedSet<IEntity> GetCurrentAndMovableTilesOf(IEntity unit, bool ignoreFlags = false, int? overrideRange = null)
    {
        // The current tile goes in first, so it leads the order, and the set keeps it from
        // appearing twice if the search returns it too.
        OrderedSet<IEntity> tiles = new(unit.GetMainTile(_state));
        tiles.AddRange(GetMovableTilesFor(unit, ignoreFlags, new MovementOptions { OverrideRange = overrideRange }));
        return tiles;
    }

    public OrderedSet<IEntity> GetMovableTilesFor(IEntity unit, bool ignoreFlags = false, MovementOptions options = default) =>
        _movement.GetMovableTilesFor(unit, ignoreFlags, options);

    /// <summary>
    /// The tile is passed on as a collection of one. A null tile becomes a null element, because
    /// the ! only silences the compiler.
    /// </summary>
    public OrderedSet<IEntity> GetMovableTilesFor(IEntity unit, IEntity? unitTile, bool ignoreFlags = false, MovementOptions options = default) =>
        _movement.GetMovableTilesFor(unit, [unitTile!], ignoreFlags, options);

    public OrderedSet<UnitPosition> GetMovablePositionsFor(IEntity unit, bool ignoreFlags = false, MovementOptions options = default) =>
        _movement.GetMovablePositionsFor(unit, ignoreFlags, options);

    public List<UnitPosition> GetCurrentAndMovablePositionsFor(IEntity unit, bool ignoreFlags = false, int? overrideRange = null)
    {
        OrderedSet<UnitPosition> positions = [unit.GetUnitPosition(_state)];
        positions.AddRange(GetMovablePositionsFor(unit, ignoreFlags, new MovementOptions { OverrideRange = overrideRange }));
        return positions;
    }

    public List<IEntity>? GetPathTo(IEntity unit, IEntity? from, IEntity? to) => _movement.GetPathTo(unit, from, to);
    public List<IEntity>? GetPathTo(IEntity unit, IEntity to) => GetPathTo(unit, unit.GetMainTile(_state), to);
    public List<IEntity>? GetPathTo(IEntity from, IEntity to, PathfinderType pathfinderType) => _movement.GetPathTo(from, to, pathfinderType);
    public List<IEntity> GetConnectedPathTo(IEntity entity, IEntity from, IEntity to) => _movement.GetConnectedPathTo(entity, from, to);

    /// <returns>The number of tiles on the shortest path; the largest integer when there is none.</returns>
    public int GetMinPathLength(IEntity unit, IEntity from, IEntity to) => GetPathTo(unit, from, to) is { Count: > 0 } path ? path.Count : int.MaxValue;

    /// <inheritdoc cref="GetMinPathLength(IEntity, IEntity, IEntity)"/>
    public int GetMinPathLength(IEntity unit, IEntity from, List<IEntity> to)
    {
        // An empty list leaves this value, which also means that there is no path.
        int shortest = int.MaxValue;
        foreach (var tile in to)
        {
            shortest = Math.Min(shortest, GetMinPathLength(unit, from, tile));
            // An empty path counts as none, so 1 is the smallest possible length. With lengths 3,
            // 1 and 2, the third path is not searched.
            if (shortest == 1) break;
        }
        return shortest;
    }

    public bool IsInMovementRange(IEntity unit, IEntity tile) => _movement.IsInMovementRange(unit, tile);

    public OrderedSet<IEntity> GetAllObscuredTilesFor(IEntity unit, IEntity from, ActiveAbilityType type) =>
        GetActiveAbilityImpl(type).GetAllObscuredTiles(unit, from);

    public OrderedSet<IEntity> GetObscuredTileReasons(IEntity unit, IEntity unitTile, ActiveAbilityType activeAbilityType) =>
        GetActiveAbilityImpl(activeAbilityType).GetObscuredTileReasons(unit, unitTile);
}
