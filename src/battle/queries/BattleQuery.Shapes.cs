using KalnCore;

namespace KalnBattle;

// Lines, cones and other patterns of tiles, for area abilities, pushes and pulls.
public partial class BattleQuery
{
    // By corner, the neighbours across the two edges that meet there, for even and odd columns.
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

    /// <summary>The tiles of a straight walk from one entity towards the other and on beyond it.</summary>
    /// <param name="from">Where the walk starts; not part of it.</param>
    /// <param name="direction">What lies in its direction.</param>
    /// <param name="untilBlocker">Stop at the first tile that cannot be walked on, or is too high or low.</param>
    /// <param name="changePositionsPerTile">Compare elevations with the tile before, not with the start.</param>
    /// <param name="maxAmount">The most tiles to return.</param>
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

    /// <summary>The tile beyond the one in the direction, or both candidates where the two are not on a straight line.</summary>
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

    /// <summary>The tiles that a unit passes when it moves in a line so that its main tile comes to lie on another.</summary>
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

    /// <summary>The tiles that a unit would stand on with its main tile there; none when it does not fit.</summary>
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

    /// <summary>The neighbours of the target that are farther away than the target itself.</summary>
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

    /// <summary>The one or two tiles next to the other unit on the side of the first.</summary>
    public List<IEntity> GetMinimumTiles180Front(IEntity unit, IEntity otherUnit, bool isReachable) =>
        GetMinimumTiles180(unit.GetMainTile(_state), otherUnit, inFront: true, checkElevation: isReachable);

    /// <summary>The one or two tiles next to the other unit on the side away from the first.</summary>
    public List<IEntity> GetMinimumTiles180Behind(IEntity unit, IEntity otherUnit) => GetMinimumTiles180BehindFromTile(unit.GetMainTile(_state), otherUnit);

    /// <inheritdoc cref="GetMinimumTiles180Behind"/>
    public List<IEntity> GetMinimumTiles180BehindFromTile(IEntity? casterTile, IEntity otherUnit) =>
        GetMinimumTiles180(casterTile, otherUnit, inFront: false, checkElevation: true);

    /// <summary>Two lines that part at the main tile, and what lies between them. The main tile is not part of it.</summary>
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

    /// <summary>The tile and the two that it touches at a corner.</summary>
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

    /// <summary>A diamond that begins at the tile and lies in the direction.</summary>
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

    /// <summary>Tiles that are missing or cannot be walked on are left out, and the way goes on beyond them.</summary>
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

    /// <summary>Where a pull can bring the target; free tiles if there are any.</summary>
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
            // The steps that lead from the smallest part of the difference to the largest: two when parts are equal.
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

    /// <summary>The tile that lies towards the one position as the given tile lies towards the other.</summary>
    private IEntity? GetCounterpart(IEntity tile, CubeCoordinate from, CubeCoordinate to) => TileAt(to - (from - CubeOf(tile)));

    /// <param name="tiles">What the tile is added to.</param>
    /// <param name="position">Where it lies.</param>
    /// <param name="checkWalkability">Leave out tiles that cannot be walked on.</param>
    /// <param name="elevationOrigin">Then also leave out those too high or low to step to from here.</param>
    private bool TryAddTile(List<IEntity> tiles, CubeCoordinate position, bool checkWalkability, IEntity? elevationOrigin)
    {
        if (TileAt(position) is not { } tile) return false;
        if (checkWalkability && (!tile.IsWalkable() || elevationOrigin != null && !IsReachableElevation(elevationOrigin, tile))) return false;
        tiles.Add(tile);
        return true;
    }

    private IEntity? TileAt(CubeCoordinate position) => TileAt(position.X, position.Z);

    // A direction points back to where one comes from.
    private static CubeCoordinate StepTowards(CubeCoordinate from, CubeCoordinate to) => to.DirectionTo(from);

    private static CubeCoordinate Add(CubeCoordinate a, CubeCoordinate b) => new(a.X + b.X, a.Y + b.Y, a.Z + b.Z, a.Layout);
}
