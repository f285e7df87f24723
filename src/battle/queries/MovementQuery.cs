/*
 * Works out where units can go, along which path, how far apart entities are and which high tiles
 * block a view. A movement question passes through three stages: flags, effects and options settle
 * the pathfinder type, range and bonuses; the pathfinders find what is reachable from the unit's
 * tiles; and IsMovableTile then removes tiles on which the unit cannot stop. Positions of larger
 * units are assembled from those tiles afterwards. Sight questions draw two lines between tiles
 * with MovementUtil and compare elevations near the ends. Nothing is cached here, so answers
 * follow the match state at the time of the call.
 */
using KalnCore;

namespace KalnBattle;

public class MovementQuery(
    IMatchState state, IEffectsQuery effectsQuery, IPathfinders pathfinders, IKalnLogger logger, IBattleQuery battleQuery,
    BattleConfiguration battleConfiguration) : IMovementQuery
{
    /// <summary>The position of units that are not on the board yet. Some of them can land on any tile.</summary>
    private static readonly List<IEntity> _offTheBoard = [null!];

    public OrderedSet<IEntity> GetMovableTilesFor(IEntity unit, bool ignoreUnitFlags = false, MovementOptions options = default) =>
        GetMovableTilesFor(unit, unit.GetTiles(state), ignoreUnitFlags, options);

    public OrderedSet<IEntity> GetMovableTilesFor(IEntity unit, List<IEntity> unitTiles, bool ignoreUnitFlags = false, MovementOptions options = default)
    {
        // && binds tighter than ||, so ignoreUnitFlags lifts only the ArrivedAtFinalTile check. A
        // unit for which CanMove is false gets an empty set either way.
        if (!ignoreUnitFlags && unit.HasFlag(UnitFlag.ArrivedAtFinalTile) || !unit.CanMove()) return [];
        var type = GetPathfinderTypeForUnit(unit, options.IgnoreSpecialMovement);
        // An override replaces only the starting value. GetRange still subtracts reductions, so an
        // override of 4 with a ReduceRange of 1 searches 3 steps, and a stationary unit still gets
        // 0.
        int range = options.OverrideRange ?? unit.GetComponent<MovementComponent>().CurrentValue;
        List<RangeBonus> bonuses = options.OverrideRangeBonus is { } bonus ? [bonus] : GetRangeBonusForUnit(unit, options.IsDangerZone);
        // A missing condition counts as fulfilled in GetExtraReachableTiles. RangeBonus is a
        // struct, so the with expression changes copies only.
        if (options.IgnoreBonusConditions) bonuses = bonuses.ConvertAll(it => it with { ExtraRangeCondition = null! });
        return GetMovableTilesFromTiles(unitTiles, type, unit, range, bonuses, options.IgnoreUnitsOnTiles);
    }

    public bool CanMoveAway(IEntity unit)
    {
        if (unit.HasFlag(UnitFlag.ArrivedAtFinalTile) || !unit.CanMove()) return false;
        var type = GetPathfinderTypeForUnit(unit, ignoreSpecialMovement: false);
        var bonuses = GetRangeBonusForUnit(unit, isDangerZone: false);
        int range = GetRange(unit, unit.GetComponent<MovementComponent>().CurrentValue, bonuses);
        var (mainTile, unitTiles) = (unit.GetMainTile(state), unit.GetTiles(state));
        foreach (var tile in unitTiles.Count > 0 ? unitTiles : _offTheBoard)
        {
            if (pathfinders.CanReach(type, tile, range, IsGoal)) return true;
        }
        // The search above covers only the basic range. Extra steps need the full set, which is
        // built only when a bonus grants some: with range 0 and ExtraRange 1, a unit on a single
        // tile can leave only through this check.
        return bonuses.Exists(bonus => bonus.ExtraRange > 0) && GetMovableTilesFor(unit, unitTiles).Exists(tile => !tile.Equals(mainTile));

        bool IsGoal(IEntity tile) => IsMovableTile(unit, tile, ignoreUnitsOnTiles: false) && !tile.Equals(mainTile);
    }

    public OrderedSet<UnitPosition> GetMovablePositionsFor(IEntity unit, bool ignoreUnitFlags = false, MovementOptions options = default)
    {
        if (unit.HasTrait(UnitTrait.Stationary)) return [];
        var unitTiles = unit.GetTiles(state);
        var tiles = GetMovableTilesFor(unit, unitTiles, ignoreUnitFlags, options);
        // IsMovableTile may have dropped the unit's own tiles. Adding them back lets a large unit
        // shift by one tile onto part of its present ground, and makes its present position a
        // candidate even when no tile is reachable.
        tiles.AddRange(unitTiles);
        return GetMovablePositionsFromTiles(tiles, unit.GetFeetCount());
    }

    /// <summary>The positions that a unit with 1, 3 or 7 tiles can take on these tiles.</summary>
    public OrderedSet<UnitPosition> GetMovablePositionsFromTiles(OrderedSet<IEntity> movableTiles, int numFeet)
    {
        OrderedSet<UnitPosition> positions = [];
        if (numFeet == 1)
        {
            foreach (var tile in movableTiles) positions.Add(new(tile));
            return positions;
        }
        foreach (var tiles in GetPossibleTileListsFromMovableTiles(movableTiles, numFeet))
        {
            if (IsValidUnitFeetList(numFeet, tiles)) positions.Add(new(tiles));
        }
        return positions;
    }

    public bool IsValidUnitFeetList(int numFeet, List<IEntity> unitTiles)
    {
        if (unitTiles == null || unitTiles.Count != numFeet) return false;
        int missing = 0;
        foreach (var tile in unitTiles)
        {
            if (tile == null) missing++;
        }
        // A list of nulls is valid only as a whole: [null, null, null] passes for 3 feet, while
        // one null beside two tiles fails. Past this line no tile is null, which the elevation
        // checks rely on.
        if (missing > 0) return missing == numFeet;

        int elevation = numFeet > 0 ? unitTiles[0].GetTileElevation() : 0;
        foreach (var tile in unitTiles)
        {
            if (tile.GetTileElevation() != elevation) return false;
        }
        switch (numFeet)
        {
            case 1:
                return true;
            case 3:
                // All three pairs count. In a straight row the ends are 2 apart, so only a
                // triangle passes.
                return AreNeighbours(unitTiles[0], unitTiles[1]) && AreNeighbours(unitTiles[0], unitTiles[2]) && AreNeighbours(unitTiles[1], unitTiles[2]);
            case 7:
                var center = battleQuery.GetCenterTile(unitTiles)!;
                foreach (var tile in unitTiles)
                {
                    if (!tile.Equals(center) && !IsAdjacent(center, tile)) return false;
                }
                return true;
            default:
                logger.Log($"Unsupported number of unit feet: {numFeet}", LogLevel.Warning);
                return false;
        }
    }

    public List<IEntity>? GetPathTo(IEntity unit, IEntity? from, IEntity? to) => pathfinders.GetPath(unit, from, to, TeleporterFor(unit));

    public List<IEntity>? GetPathTo(IEntity unit, IEntity to, PathfinderType pathfinderType) =>
        pathfinders.GetPath(pathfinderType, unit, unit.GetMainTile(state), to, TeleporterFor(unit));

    public List<IEntity> GetConnectedPathTo(IEntity unit, IEntity from, IEntity to)
    {
        var path = GetPathTo(unit, from, to);
        // Without a path the two ends are returned as they are, so the result is never null but
        // may contain a gap.
        if (path == null) return [from, to];
        List<IEntity> connected = [path[0]];
        for (int i = 1; i < path.Count; i++)
        {
            var last = connected[^1];
            // Consecutive tiles of a path can be 2 or more apart, for example after a teleport. A
            // beeline A, B, C, D adds only B and C here, since A is already in the list and D
            // follows below. If there is no beeline, the gap stays.
            if (GetDistance(last, path[i]) >= 2 && pathfinders.GetPath(PathfinderType.Beeline, unit, last, path[i]) is { } gap)
            {
                for (int j = 1; j < gap.Count - 1; j++) connected.Add(gap[j]);
            }
            connected.Add(path[i]);
        }
        return connected;
    }

    public int GetDistance(IEntity? origin, IEntity? destination)
    {
        if (origin == null || destination == null) return int.MaxValue;
        // Most calls are for two single tiles, which need no lists.
        if (origin.IsTile() && destination.IsTile()) return origin.GetComponent<PositionComponent>().Distance(destination.GetComponent<PositionComponent>());
        return GetDistance(origin.GetTiles(state), destination.GetTiles(state));
    }

    public int GetDistance(List<IEntity>? originTiles, IEntity? destination) =>
        destination == null ? int.MaxValue : GetDistance(originTiles, destination.GetTiles(state));

    public int GetDistance(List<IEntity>? originTiles, List<IEntity> destinationTiles)
    {
        // The closest pair decides: pair distances of 4, 2 and 3 give 2. If either list is empty,
        // or the first is null, there is no pair and int.MaxValue remains, which callers can
        // compare but should not add to, because it would overflow.
        int smallest = int.MaxValue;
        foreach (var origin in originTiles ?? [])
        {
            var position = origin.GetComponent<PositionComponent>();
            foreach (var destination in destinationTiles) smallest = Math.Min(smallest, position.Distance(destination.GetComponent<PositionComponent>()));
        }
        return smallest;
    }

    public bool IsInMovementRange(IEntity unit, IEntity tile) => IsInMovementRange(unit, tile, ignoreUnitFlags: false, default);

    /// <summary>
    /// Each call builds the whole set of movable tiles. To test many tiles for one unit, fetch the
    /// set once and use Contains on it.
    /// </summary>
    public bool IsInMovementRange(IEntity unit, IEntity tile, bool ignoreUnitFlags, MovementOptions options) =>
        GetMovableTilesFor(unit, ignoreUnitFlags, options).Contains(tile);

    public PathfinderType GetPathfinderTypeForUnit(IEntity unit) => GetPathfinderTypeForUnit(unit, ignoreSpecialMovement: false);

    /// <summary>The high tiles that hide the target. Only the tile next to the attacker and the one next to the target count, each compared with the tile beside it.</summary>
    public OrderedSet<IEntity> GetTilesObscuringTerrain(IEntity from, IEntity? to, int blockingElevationDifference)
    {
        OrderedSet<IEntity> blocking = [];
        if (from.GetMainTile(state) is not { } fromTile || to.GetMainTile(state) is not { } toTile) return blocking;
        // The lines are needed only when there is a high tile next to one of the ends, which is rare.
        if (!IsBesideBlockingTile(fromTile, blockingElevationDifference) && !IsBesideBlockingTile(toTile, blockingElevationDifference)) return blocking;
        var line1 = ListPool<AxialCoordinate>.Get();
        var line2 = ListPool<AxialCoordinate>.Get();
        GetLinesBetweenTiles(line1, line2, fromTile, toTile);
        // Near the edge of the board, the nudge can push one line outside. The other line then
        // serves as both: if line1 is outside, lineA and lineB are both line2. If both are
        // outside, line2 is used twice, and coordinates without a tile block nothing.
        var lineA = IsOnBoard(line1) ? line1 : line2;
        var lineB = IsOnBoard(line2) ? line2 : lineA;
        // Both ends are in the line, so neighbouring tiles give 2 entries and nothing between
        // them. With 3 entries, indices 1 and ^2 are the same tile, which is then compared with
        // the elevation at each end.
        if (lineA.Count > 2)
        {
            AddBlockingTiles(blocking, lineA[1], lineB[1], fromTile.GetTileElevation(), blockingElevationDifference);
            AddBlockingTiles(blocking, lineA[^2], lineB[^2], toTile.GetTileElevation(), blockingElevationDifference);
        }
        line1.ReturnToPool();
        line2.ReturnToPool();
        return blocking;
    }

    /// <summary>The tiles that hide the target from each of the attacker's tiles.</summary>
    public OrderedSet<IEntity> GetTilesObscuringTerrain(List<IEntity>? from, IEntity? to, int blockingElevationDifference)
    {
        if (from is not { Count: > 0 }) return [];
        var blocking = GetTilesObscuringTerrain(from[0], to, blockingElevationDifference);
        for (int i = 1; i < from.Count && blocking.Count > 0; i++)
        {
            // Only tiles common to all attacker tiles remain. One attacker tile with a free view
            // empties the set, and the loop stops.
            blocking.IntersectWith(GetTilesObscuringTerrain(from[i], to, blockingElevationDifference));
        }
        return blocking;
    }

    public IEntity? GetTileAt(int column, int row) => state.GetTileAt(column, row);

    public IEntity? GetTileAt(AxialCoordinate coordinates) =>
        coordinates.Layout == HexLayout.EvenQ ? state.GetTileAt(coordinates) : throw new NotImplementedException($"Boards have no layout {coordinates.Layout}");

    public static void GetLinesBetweenTiles(List<AxialCoordinate> line1, List<AxialCoordinate> line2, IEntity fromTile, IEntity toTile) =>
        MovementUtil.GetLinesBetweenTiles(line1, line2, fromTile, toTile);

    /// <summary>Two pooled lists, which the caller has to return.</summary>
    public (List<IEntity>, List<IEntity>) GetTilesOfLinesBetween(IEntity start, IEntity end)
    {
        var line1 = ListPool<AxialCoordinate>.Get();
        var line2 = ListPool<AxialCoordinate>.Get();
        GetLinesBetweenTiles(line1, line2, start, end);
        var tiles = (ToTiles(line1), ToTiles(line2));
        line1.ReturnToPool();
        line2.ReturnToPool();
        return tiles;
    }

    public OrderedSet<IEntity> GetSummonMovableTilesFromTile(string unitId, IEntity tile)
    {
        // The unit need not exist yet, so its movement comes from the configuration. Effects,
        // bonuses and IsMovableTile play no part, so the result is what a walk can reach, not
        // where the unit may stop.
        var configuration = battleConfiguration.Units.Find(unit => unit.Id == unitId)
            ?? throw new ArgumentException($"The battle has no unit {unitId}", nameof(unitId));
        using var reached = pathfinders.FindReachableTiles(PathfinderType.Walk, tile, configuration.Movement);
        return new(reached);
    }

    private OrderedSet<IEntity> GetMovableTilesFromTiles(
        List<IEntity> unitTiles, PathfinderType type, IEntity unit, int range, List<RangeBonus> bonuses, bool ignoreUnitsOnTiles)
    {
        var tiles = GetReachableTiles(unitTiles, type, GetRange(unit, range, bonuses));
        foreach (var bonus in bonuses)
        {
            // Each bonus starts from the tiles that earlier ones have already added, so bonuses
            // stack: ExtraRange 1 twice can reach 2 steps further. With different conditions, the
            // order of the bonuses can change the result.
            if (bonus.ExtraRange > 0) tiles.AddRange(GetExtraReachableTiles(tiles, type, unit, bonus));
        }
        // Filtering comes last because a tile on which the unit cannot stop, such as one reserved
        // for another unit, can still be the start of extra steps.
        tiles.RemoveWhere(tile => !IsMovableTile(unit, tile, ignoreUnitsOnTiles));
        return tiles;
    }

    private static int GetRange(IEntity unit, int range, List<RangeBonus> bonuses)
    {
        // This sets only the basic range to 0. GetMovableTilesFromTiles applies ExtraRange
        // separately, so a bonus can still add tiles.
        if (unit.HasTriggeredAbility(TriggeredAbilityType.ArmouredMight) || unit.HasTrait(UnitTrait.Stationary)) return 0;
        foreach (var bonus in bonuses)
        {
            // Reductions add up but stop at 0: a range of 3 with reductions of 2 and 2 goes to 1,
            // then to 0.
            if (bonus.ReduceRange is { } reduction) range = Math.Max(0, range - reduction);
        }
        return range;
    }

    private OrderedSet<IEntity> GetReachableTiles(List<IEntity> unitTiles, PathfinderType type, int range)
    {
        OrderedSet<IEntity> tiles = [];
        foreach (var tile in unitTiles.Count > 0 ? unitTiles : _offTheBoard)
        {
            using var reached = pathfinders.FindReachableTiles(type, tile, range);
            tiles.AddRange(reached);
        }
        return tiles;
    }

    private OrderedSet<IEntity> GetExtraReachableTiles(OrderedSet<IEntity> defaultReachableTiles, PathfinderType type, IEntity unit, RangeBonus bonus)
    {
        OrderedSet<IEntity> extra = [];
        foreach (var tile in defaultReachableTiles)
        {
            // A tile can be reachable without the path being allowed to go on from it, so such
            // tiles give no extra steps.
            if (!pathfinders.IsValidContinuePathTile(type, unit, tile)) continue;
            using var reached = pathfinders.FindReachableTiles(type, tile, bonus.ExtraRange);
            foreach (var further in reached)
            {
                // The condition is tested on the tile reached, not on those passed on the way. A
                // null condition makes the left side null, and null != false is true, so the tile
                // counts. The finds go into a separate set because defaultReachableTiles is being
                // enumerated.
                if (!defaultReachableTiles.Contains(further) && bonus.ExtraRangeCondition?.Invoke(further) != false) extra.Add(further);
            }
        }
        return extra;
    }

    private List<RangeBonus> GetRangeBonusForUnit(IEntity unit, bool isDangerZone)
    {
        List<RangeBonus> bonuses = [];
        foreach (var effect in effectsQuery.GetAllEffectsTargetingEntity(unit))
        {
            foreach (var id in effect.TargetIds)
            {
                // Each target is asked about separately, as Owner, with the moving unit as Actor,
                // so one effect can add several bonuses.
                var entities = new AbilityEntities { Actor = unit, Owner = state.Get(id), Effect = effect.EffectEntity };
                if (effect.Action.RangeBonusForMovement(entities, effect.EffectEntity) is { } bonus) bonuses.Add(bonus);
                if (isDangerZone && effect.Action.RangeBonusForDangerZone(entities, effect.EffectEntity) is { } threat) bonuses.Add(threat);
            }
        }
        return bonuses;
    }

    private PathfinderType GetPathfinderTypeForUnit(IEntity unit, bool ignoreSpecialMovement)
    {
        bool flies = unit.IsLikeFlying();
        if (!ignoreSpecialMovement)
        {
            // The order is a ranking: if several of these effects target the unit, the first match
            // decides the type.
            if (effectsQuery.IsEffectTarget(unit, EffectType.TeleportStrike_TeleportingIn))
                return flies ? PathfinderType.TeleportStrikeFly : PathfinderType.TeleportStrikeWalk;
            if (effectsQuery.IsEffectTarget(unit, EffectType.FlarretsStrike_TeleportingIn))
                return flies ? PathfinderType.FlarretsStrikeFly : PathfinderType.FlarretsStrikeWalk;
            if (effectsQuery.IsEffectTarget(unit, EffectType.FearOfTheUnseen_TeleportingIn))
                return flies ? PathfinderType.FearOfTheUnseenFly : PathfinderType.FearOfTheUnseenWalk;
        }
        return flies ? PathfinderType.Fly : PathfinderType.Walk;
    }

    private IEnumerable<List<IEntity>> GetPossibleTileListsFromMovableTiles(OrderedSet<IEntity> movableTiles, int numFeet)
    {
        if (numFeet != 7)
        {
            // Only combinations of adjacent tiles can be valid, and these are a small part of all.
            var tiles = movableTiles.CopyToListFromPool();
            foreach (var first in tiles)
            {
                foreach (var second in tiles)
                {
                    // Requiring rising ids yields each triangle once instead of in six orders: ids
                    // 4, 7 and 9 appear only as [4, 7, 9].
                    if (second.Id <= first.Id || GetDistance(first, second) != 1) continue;
                    foreach (var third in tiles)
                    {
                        if (third.Id > second.Id && GetDistance(second, third) == 1 && GetDistance(first, third) == 1) yield return [first, second, third];
                    }
                }
            }
            // Runs only when the caller enumerates to the end, as GetMovablePositionsFromTiles
            // does.
            tiles.ReturnToPool();
            yield break;
        }
        foreach (var tile in movableTiles)
        {
            var adjacent = battleQuery.GetAdjacentTiles(tile);
            // Each tile is tried as the centre. One with four adjacent tiles still yields a list,
            // of 5 tiles, which IsValidUnitFeetList then rejects by its count.
            if (adjacent.TrueForAll(movableTiles.Contains)) yield return [tile, .. adjacent];
        }
    }

    private bool IsMovableTile(IEntity unit, IEntity tile, bool ignoreUnitsOnTiles) =>
        (!tile.IsTileReserved() || tile.IsTileReservedForUnit(unit))
        && tile.CanAddUnit(state, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: ignoreUnitsOnTiles);

    private bool AreNeighbours(IEntity tile1, IEntity tile2) => GetDistance(tile1, tile2) == 1 && IsAdjacent(tile1, tile2);

    /// <summary>Whether the second tile is adjacent to the first and can be walked on.</summary>
    private static bool IsAdjacent(IEntity tile1, IEntity tile2) =>
        tile1.IsNeighbourOf(tile2) && tile2.IsWalkable() && tile1.GetElevationDifference(tile2) < 2;

    /// <summary>The teleporter of the unit; null for tiles, from which paths can start as well.</summary>
    private static UseTeleporter? TeleporterFor(IEntity unit) => unit.TryGetComponent(out MovementComponent? movement) ? new(movement.CurrentValue) : null;

    private bool IsOnBoard(List<AxialCoordinate> line)
    {
        var board = state.GetMatchBoard();
        foreach (var coordinate in line)
        {
            if (!board.IsPositionInside(coordinate.Column, coordinate.Row)) return false;
        }
        return true;
    }

    /// <summary>Adds the high tiles of both lines. Where the lines differ, both tiles must be high enough, because a view along one line is enough.</summary>
    private void AddBlockingTiles(
        OrderedSet<IEntity> blocking, AxialCoordinate coordinateA, AxialCoordinate coordinateB, int compareElevation, int blockingElevationDifference)
    {
        if (GetTileAt(coordinateA) is not { } tileA || !IsTileBlockingLineOfSight(tileA, compareElevation, blockingElevationDifference)) return;
        if (GetTileAt(coordinateB) is not { } tileB || !IsTileBlockingLineOfSight(tileB, compareElevation, blockingElevationDifference)) return;
        blocking.Add(tileA);
        blocking.Add(tileB);
    }

    private bool IsBesideBlockingTile(IEntity tile, int blockingElevationDifference)
    {
        int elevation = tile.GetTileElevation();
        var position = tile.GetCoordinates();
        // Relies on the edges from North to North_West having consecutive values, so that the loop
        // visits each neighbour.
        for (var edge = Edge.North; edge <= Edge.North_West; edge++)
        {
            if (state.GetTileAt(position.NeighbourAt(edge)) is { } neighbour
                && IsTileBlockingLineOfSight(neighbour, elevation, blockingElevationDifference)) return true;
        }
        return false;
    }

    /// <summary>
    /// With a blocking difference of 2 and a compared elevation of 1, a tile at 3 blocks and one at
    /// 2 does not.
    /// </summary>
    private static bool IsTileBlockingLineOfSight(IEntity tile, int compareElevation, int blockingElevationDifference) =>
        tile.GetTileElevation() - compareElevation >= blockingElevationDifference;

    private List<IEntity> ToTiles(List<AxialCoordinate> line)
    {
        var tiles = ListPool<IEntity>.Get();
        foreach (var coordinate in line)
        {
            // Coordinates without a tile are left out, so the list can be shorter than the line,
            // and equal indices in the two lists of GetTilesOfLinesBetween need not belong
            // together.
            if (GetTileAt(coordinate) is { } tile) tiles.Add(tile);
        }
        return tiles;
    }
}
