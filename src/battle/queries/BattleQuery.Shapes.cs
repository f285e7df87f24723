using KalnCore;

namespace KalnBattle;

// Lines, cones and other patterns of tiles, for area abilities, pushes and pulls
public partial class BattleQuery
{
    // For each corner, the directions of the two tiles that meet there, in even and odd columns.
    private static readonly (Edge, Edge)[] _evenCornerEdges =
    [
        (Edge.North_West, Edge.North), (Edge.North, Edge.North_East), (Edge.North_West, Edge.South_West),
        (Edge.North_East, Edge.South_East), (Edge.South_West, Edge.South), (Edge.South, Edge.South_East),
    ];

    private static readonly (Edge, Edge)[] _oddCornerEdges =
    [
        (Edge.North_West, Edge.North), (Edge.North_East, Edge.North), (Edge.North_West, Edge.South_West),
        (Edge.South_East, Edge.North_East), (Edge.South_West, Edge.South), (Edge.South_East, Edge.South),
    ];

    /// <summary>The tiles on a straight line from one entity through another and beyond it.</summary>
    /// <param name="from">The start of the line, which is not included.</param>
    /// <param name="direction">The entity that gives the direction.</param>
    /// <param name="untilBlocker">Whether the line ends at the first tile that is unwalkable, too high or too low.</param>
    /// <param name="changePositionsPerTile">Whether elevations are compared with the previous tile instead of the start.</param>
    /// <param name="maxAmount">The maximum number of tiles.</param>
    public List<IEntity> GetTilesBehind(IEntity from, IEntity direction, bool untilBlocker, bool changePositionsPerTile, int? maxAmount = null)
    {
        List<IEntity> tiles = [];
        IEntity? origin = from.GetMainTile(_state), towards = direction.GetMainTile(_state);
        if (origin == null || towards == null || origin.Equals(towards)) return tiles;
        CubeCoordinate position = CubeOf(origin), step = StepTowards(position, CubeOf(towards));
        while (maxAmount == null || tiles.Count < maxAmount)
        {
            position = Add(position, step);
            if (!TryAddTile(tiles, position, checkWalkability: untilBlocker, elevationOrigin: origin)) break;
            if (changePositionsPerTile) origin = tiles[^1];
        }
        return tiles;
    }

    /// <summary>The tile behind the target; both possible tiles when the two entities are not on a straight line.</summary>
    public List<IEntity> GetTilesBehindFilled(IEntity from, IEntity direction, bool checkElevation)
    {
        List<IEntity> tiles = [];
        IEntity fromTile = from.GetMainTile(_state)!, towards = direction.GetMainTile(_state)!;
        CubeCoordinate start = CubeOf(fromTile), end = CubeOf(towards);
        if (fromTile.GetCoordinates().IsOnStraightLine(towards.GetCoordinates()))
        {
            AddBeyond(start.DirectionTo(end));
        }
        else
        {
            AddBeyond(MovementUtil.RoundDirection(start, end, RotationDirection.Anticlockwise));
            AddBeyond(MovementUtil.RoundDirection(start, end, RotationDirection.Clockwise));
        }
        return tiles;

        void AddBeyond(CubeCoordinate backwards)
        {
            var tile = TileAt(end - backwards);
            if (tile != null && (!checkElevation || IsReachableElevation(fromTile, tile))) tiles.Add(tile);
        }
    }

    public List<IEntity> GetTilesBetweenInLine(IEntity fromTile, IEntity toTile)
    {
        var tiles = GetTilesBehind(fromTile, toTile, untilBlocker: false, changePositionsPerTile: false);
        int end = tiles.IndexOf(toTile);
        if (end >= 0) tiles.Truncate(end);
        return tiles;
    }

    /// <summary>The tiles that a unit passes when its main tile moves in a line to another tile.</summary>
    public List<IEntity> GetTilesBetweenInLineFromUnit(UnitPosition unitPosition, IEntity toTile)
    {
        CubeCoordinate from = CubeOf(unitPosition.MainTile!), to = CubeOf(toTile);
        OrderedSet<IEntity> between = [], counterparts = [];
        foreach (var tile in unitPosition.Tiles!)
        {
            if (GetCounterpart(tile, from, to) is not { } counterpart) continue;
            counterparts.Add(counterpart);
            between.AddRange(GetTilesBetweenInLine(tile, counterpart));
        }
        between.ExceptWith(counterparts);
        between.ExceptWith(unitPosition.Tiles);
        return [.. between];
    }

    /// <summary>The tiles that the unit would cover with its main tile there; an empty list when it does not fit.</summary>
    public List<IEntity> GetTilesValidForUnitAtTile(IEntity unit, IEntity toTile)
    {
        if (unit.GetMainTile(_state) is not { } mainTile) return [];
        var unitTiles = unit.GetTiles(_state);
        CubeCoordinate from = CubeOf(mainTile), to = CubeOf(toTile);
        List<IEntity> tiles = [];
        foreach (var tile in unitTiles)
        {
            if (GetCounterpart(tile, from, to) is { } counterpart) tiles.Add(counterpart);
        }
        return _movement.IsValidUnitFeetList(unitTiles.Count, tiles) ? tiles : [];
    }

    public List<IEntity> GetTileBehindTargetFromSourceDirection(IEntity sourceTile, IEntity targetTile)
    {
        IEntity source = sourceTile.GetMainTile(_state)!, target = targetTile.GetMainTile(_state)!;
        if (source.Equals(target)) return [];
        CubeCoordinate end = CubeOf(target);
        return TileAt(Add(end, StepTowards(CubeOf(source), end))) is { } tile ? [tile] : [];
    }

    /// <summary>The adjacent tiles of the target that are farther away than the target itself.</summary>
    public List<IEntity> GetAllTilesBehind(IEntity from, IEntity target)
    {
        IEntity? fromTile = from.GetMainTile(_state), targetTile = target.GetMainTile(_state);
        int distance = GetDistance(fromTile, targetTile);
        List<IEntity> tiles = [];
        foreach (var tile in GetAdjacentTiles(targetTile))
        {
            if (GetDistance(fromTile, tile) > distance) tiles.Add(tile);
        }
        return tiles;
    }

    /// <summary>The one or two tiles next to the other unit that face the first unit.</summary>
    public List<IEntity> GetMinimumTiles180Front(IEntity unit, IEntity otherUnit, bool isReachable) =>
        GetMinimumTiles180(unit.GetMainTile(_state), otherUnit, inFront: true, checkElevation: isReachable);

    /// <summary>The one or two tiles next to the other unit that face away from the first unit.</summary>
    public List<IEntity> GetMinimumTiles180Behind(IEntity unit, IEntity otherUnit) => GetMinimumTiles180BehindFromTile(unit.GetMainTile(_state), otherUnit);

    /// <inheritdoc cref="GetMinimumTiles180Behind"/>
    public List<IEntity> GetMinimumTiles180BehindFromTile(IEntity? casterTile, IEntity otherUnit) =>
        GetMinimumTiles180(casterTile, otherUnit, inFront: false, checkElevation: true);

    /// <summary>The tiles of a cone: two lines from the main tile and everything between them. The main tile is not included.</summary>
    public List<IEntity> GetTilesInConeShape(IEntity mainTile, IEntity secondaryTile1, IEntity secondaryTile2, int length)
    {
        var line1 = GetLine(secondaryTile1);
        var line2 = GetLine(secondaryTile2);
        List<IEntity> tiles = [];
        if (line1.Count == line2.Count)
        {
            for (int i = 1; i < line1.Count; i++) tiles.AddRange(GetTilesBetweenInLine(line1[i], line2[i]));
        }
        tiles.AddRange(line1);
        tiles.AddRange(line2);
        return tiles;

        List<IEntity> GetLine(IEntity start)
        {
            var line = GetTilesBehind(start, mainTile, untilBlocker: false, changePositionsPerTile: false, length + 1);
            line.Remove(mainTile);
            return line;
        }
    }

    /// <summary>The tile and the two tiles that meet it at a corner.</summary>
    public List<IEntity> GetTilesInTriangleShape(IEntity startTile, Corner direction)
    {
        List<IEntity> tiles = [startTile];
        if ((uint)direction >= (uint)_evenCornerEdges.Length) return tiles;
        var position = startTile.GetCoordinates();
        var (first, second) = ((position.Column & 1) == 0 ? _evenCornerEdges : _oddCornerEdges)[(int)direction];
        if (GetTileAt(position.NeighbourAt(first)) is { } firstTile) tiles.Add(firstTile);
        if (GetTileAt(position.NeighbourAt(second)) is { } secondTile) tiles.Add(secondTile);
        return tiles;
    }

    /// <summary>The tiles of a diamond that starts at the tile and points in the direction.</summary>
    public List<IEntity> GetTilesInDiamondShape(IEntity start, KalnVector direction, int sideLength)
    {
        OrderedSet<IEntity> tiles = [start];
        CubeCoordinate left = CubeOf(start), right = left;
        Edge forwardLeft = direction.Direction.Rotate(RelativeDirection.ForwardLeft), forwardRight = direction.Direction.Rotate(RelativeDirection.ForwardRight);
        List<CubeCoordinate> line = ListPool<CubeCoordinate>.Get();
        for (int i = 0; i < 2 * sideLength; i++)
        {
            bool isWidening = i < sideLength;
            left = left.NeighbourAt(isWidening ? forwardLeft : forwardRight);
            right = right.NeighbourAt(isWidening ? forwardRight : forwardLeft);
            MovementUtil.DrawLineBetweenCoordinates(line, left, right, RotationDirection.Clockwise);
            foreach (var coordinate in line) tiles.Add(TileAt(coordinate));
            line.Clear();
        }
        line.ReturnToPool();
        return [.. tiles];
    }

    /// <summary>The tiles along the path. Missing and unwalkable tiles are skipped, but the path continues behind them.</summary>
    public List<IEntity> GetTilesFromPath(PathDefinition pathDefinition)
    {
        List<IEntity> tiles = [];
        if (pathDefinition.IncludeStartTile) tiles.Add(pathDefinition.StartTile);
        var heading = pathDefinition.StartOrientation.Direction;
        var position = CubeOf(pathDefinition.StartTile);
        foreach (var node in pathDefinition.Nodes)
        {
            heading = heading.Rotate(node.Direction);
            position = position.NeighbourAt(heading);
            if (node.AddToPath) TryAddTile(tiles, position, checkWalkability: true, elevationOrigin: null);
        }
        return tiles;
    }

    /// <summary>The tiles to which the target can be pulled; only free tiles if there are any.</summary>
    public List<IEntity> GetPullTiles(IEntity caster, IEntity target)
    {
        if (!target.IsDisplaceable() || AreEntitiesAdjacent(caster, target)) return [];
        var tiles = GetTilesBetween(caster, target, onlyEmptyOrSteppable: true);
        return [.. tiles.Count > 0 ? tiles : GetTilesBetween(caster, target, onlyEmptyOrSteppable: false)];
    }

    private List<IEntity> GetMinimumTiles180(IEntity? casterTile, IEntity otherUnit, bool inFront, bool checkElevation)
    {
        if (casterTile == null || otherUnit.GetMainTile(_state) is not { } target) return [];
        CubeCoordinate position = CubeOf(target), caster = CubeOf(casterTile);
        int dx = caster.X - position.X, dy = caster.Y - position.Y, dz = caster.Z - position.Z;
        List<IEntity> tiles = [];
        if (dx == 0) AddStep(0, Sign(dy), Sign(dz));
        else if (dy == 0) AddStep(Sign(dx), 0, Sign(dz));
        else if (dz == 0) AddStep(Sign(dx), Sign(dy), 0);
        else
        {
            // The steps lead from the smallest coordinate difference to the largest. There are two steps when differences are equal.
            int min = Math.Min(dx, Math.Min(dy, dz)), max = Math.Max(dx, Math.Max(dy, dz));
            if (dx == min && dy == max) AddStep(-1, 1, 0);
            if (dx == min && dz == max) AddStep(-1, 0, 1);
            if (dy == min && dz == max) AddStep(0, -1, 1);
            if (dy == min && dx == max) AddStep(1, -1, 0);
            if (dz == min && dx == max) AddStep(1, 0, -1);
            if (dz == min && dy == max) AddStep(0, 1, -1);
        }
        return tiles;

        void AddStep(int x, int y, int z)
        {
            CubeCoordinate step = new(x, y, z, HexLayout.EvenQ);
            TryAddTile(tiles, inFront ? Add(position, step) : position - step, checkWalkability: true, elevationOrigin: checkElevation ? target : null);
        }

        static int Sign(int value) => value < 0 ? -1 : 1;
    }

    /// <summary>The tile that has the same offset from the second position as the given tile from the first.</summary>
    private IEntity? GetCounterpart(IEntity tile, CubeCoordinate from, CubeCoordinate to) => TileAt(to - (from - CubeOf(tile)));

    /// <param name="tiles">The list to which the tile is added.</param>
    /// <param name="position">The position of the tile.</param>
    /// <param name="checkWalkability">Whether unwalkable tiles are left out.</param>
    /// <param name="elevationOrigin">With the walkability check, tiles are also left out that are too high or low to be reached from this tile.</param>
    private bool TryAddTile(List<IEntity> tiles, CubeCoordinate position, bool checkWalkability, IEntity? elevationOrigin)
    {
        if (TileAt(position) is not { } tile) return false;
        if (checkWalkability && (!tile.IsWalkable() || elevationOrigin != null && !IsReachableElevation(elevationOrigin, tile))) return false;
        tiles.Add(tile);
        return true;
    }

    private IEntity? TileAt(CubeCoordinate position) => TileAt(position.X, position.Z);

    // The step is reversed, because DirectionTo returns the direction back to the start.
    private static CubeCoordinate StepTowards(CubeCoordinate from, CubeCoordinate to) => to.DirectionTo(from);

    private static CubeCoordinate Add(CubeCoordinate a, CubeCoordinate b) => new(a.X + b.X, a.Y + b.Y, a.Z + b.Z, a.Layout);
}
