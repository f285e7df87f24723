/*
 * Answers geometric questions about the hexagonal board: neighbours, tiles within or at a
 * distance, centres, edges, directions and reservations. Two searches underlie the tile sets:
 * AddAdjacentTiles follows stored neighbour links and tests elevation, while GetSurroundingTiles
 * scans cube coordinates without an elevation test. Variants choose filters for these or merge the
 * results of several starting points into a set without duplicates. Distances between tiles come
 * from _movement. The board centre and the distances to it are remembered as long as this object
 * lives, so they count on a board whose size and tiles stay the same.
 */
using KalnCore;

namespace KalnBattle;

// Tiles, adjacent tiles and distances
public partial class BattleQuery
{
    /// <summary>A distance in tiles that covers every board. Larger ranges are cut to it, which saves the search for tiles off the board.</summary>
    private const int WidestBoard = 50;

    /// <summary>
    /// Filled on first use by GetTileAtBoardCenter. A search that finds no tile leaves it null and
    /// is repeated at the next call.
    /// </summary>
    private IEntity? _centerTile;
    private readonly Dictionary<IEntity, int> _tileDistanceToCenter = [];

    /// <summary>
    /// The set is sized for 6 because a hexagonal tile has at most six neighbours. A null start
    /// gives an empty set.
    /// </summary>
    public OrderedSet<IEntity> GetAdjacentTiles(IEntity? from, bool onlyEmptyOrSteppable = false, bool onlyWalkableTiles = true, bool allowTemporary = true)
    {
        OrderedSet<IEntity> adjacent = new(capacity: 6);
        AddAdjacentTiles(adjacent, from, onlyEmptyOrSteppable, onlyWalkableTiles, allowTemporary);
        return adjacent;
    }

    public OrderedSet<IEntity> GetAdjacentTiles(
        List<IEntity> from, bool onlyEmptyOrSteppable = false, bool onlyWalkableTiles = true, bool allowTemporary = true)
    {
        OrderedSet<IEntity> adjacent = new(capacity: 6);
        if (from == null) return adjacent;
        foreach (var entity in from) AddAdjacentTiles(adjacent, entity, onlyEmptyOrSteppable, onlyWalkableTiles, allowTemporary);
        return adjacent;
    }

    /// <summary>
    /// Free means walkable, empty or steppable, and not temporary.
    /// </summary>
    public OrderedSet<IEntity> GetFreeAdjacentTiles(IEntity? from) =>
        GetAdjacentTiles(from, onlyEmptyOrSteppable: true, onlyWalkableTiles: true, allowTemporary: false);

    public OrderedSet<IEntity> GetFreeAdjacentTiles(List<IEntity> from) =>
        GetAdjacentTiles(from, onlyEmptyOrSteppable: true, onlyWalkableTiles: true, allowTemporary: false);

    /// <summary>
    /// Takes the full disc and removes what is not exactly at the distance. The centre has to be
    /// included, or a distance of 0 would lose its own tile.
    /// </summary>
    public OrderedSet<IEntity> GetTilesAtDistance(IEntity? centerTile, int distance, bool onlyEmptyOrSteppable = false)
    {
        var tiles = GetSurroundingTiles(centerTile, distance, onlyEmptyOrSteppable, includeCenter: true);
        tiles.RemoveWhere(tile => _movement.GetDistance(tile, centerTile) != distance);
        return tiles;
    }

    /// <summary>
    /// A union over the centres: a tile that is at the distance from one centre stays in the result
    /// even if it is nearer to another.
    /// </summary>
    public OrderedSet<IEntity> GetTilesAtDistance(List<IEntity> centerTiles, int distance, bool onlyEmptyOrSteppable = false)
    {
        OrderedSet<IEntity> tiles = [];
        foreach (var center in centerTiles) tiles.AddRange(GetTilesAtDistance(center, distance, onlyEmptyOrSteppable));
        return tiles;
    }

    /// <summary>
    /// Collects the hexagon around each tile that the centre covers. A negative distance leaves the
    /// loops without a pass and gives an empty set. The onlyMovable filter takes effect just when a
    /// unit is found at the centre; otherwise it changes nothing.
    /// </summary>
    public OrderedSet<IEntity> GetSurroundingTiles(
        IEntity? center, int distance, bool onlyEmptyOrSteppable = false, bool onlyWalkable = false, bool onlyMovable = false, bool includeCenter = false)
    {
        OrderedSet<IEntity> surrounding = new(capacity: Math.Clamp(distance, 0, 4) * 15);
        if (center == null) return surrounding;
        distance = Math.Min(distance, WidestBoard);
        foreach (var centerTile in center.GetTiles(_state))
        {
            var cube = CubeOf(centerTile);
            for (int x = cube.X - distance; x <= cube.X + distance; x++)
            {
                for (int y = cube.Y - distance; y <= cube.Y + distance; y++)
                {
                    // The three cube coordinates add up to zero, so z follows from x and y. The
                    // loops cover a square, and the test on z cuts it to a hexagon: at distance 1,
                    // nine pairs are tried and the two with z off by 2 fail, which leaves the
                    // centre and six neighbours.
                    int z = -x - y;
                    if (Math.Abs(z - cube.Z) > distance || TileAt(x, z) is not { } tile) continue;
                    if (onlyWalkable && !tile.IsWalkable() || onlyEmptyOrSteppable && !tile.IsEmptyOrSteppable(_state)) continue;
                    if (includeCenter || !tile.Equals(center)) surrounding.Add(tile);
                }
            }
        }
        if (onlyMovable && center.GetUnit(_state) is { } unit)
        {
            // The range override makes the movement search reach as far as the disc, whatever the
            // unit's own range is.
            surrounding.IntersectWith(GetMovableTilesFor(unit, ignoreFlags: true, new MovementOptions { OverrideRange = distance }));
        }
        return surrounding;
    }

    public OrderedSet<IEntity> GetSurroundingTiles(
        List<IEntity>? center, int distance, bool onlyEmptyOrSteppable = false, bool onlyWalkable = false, bool onlyMovable = false, bool includeCenter = false)
    {
        OrderedSet<IEntity> surrounding = [];
        if (center == null) return surrounding;
        foreach (var entity in center)
        {
            surrounding.AddRange(GetSurroundingTiles(entity, distance, onlyEmptyOrSteppable, onlyWalkable, onlyMovable, includeCenter));
        }
        // Each single search leaves out just its own centre, so a centre that lies near another
        // one would come back through that other search. This removes them all.
        if (!includeCenter) surrounding.ExceptWith(center);
        return surrounding;
    }

    public OrderedSet<IEntity> GetFreeSurroundingTiles(IEntity? center, int distance, bool includeCenter = false)
    {
        var tiles = GetSurroundingTiles(center, distance, onlyEmptyOrSteppable: true, onlyWalkable: true, onlyMovable: true, includeCenter);
        // The search has no filter for temporary tiles, so they are taken out afterwards.
        tiles.RemoveWhere(tile => tile.IsTemporary());
        return tiles;
    }

    /// <summary>The tiles around the first entity that are adjacent to the second one.</summary>
    public OrderedSet<IEntity> GetTilesBetween(IEntity entityWithSurroundingTiles, IEntity entityWithAdjacentTiles, bool onlyEmptyOrSteppable)
    {
        // The centre is included so that the first entity's own tile is kept when it touches the
        // second entity.
        var tiles = GetSurroundingTiles(
            entityWithSurroundingTiles.GetMainTile(_state), 1, onlyEmptyOrSteppable, onlyWalkable: true, onlyMovable: false, includeCenter: true);
        tiles.IntersectWith(GetAdjacentTiles(entityWithAdjacentTiles.GetMainTile(_state), onlyEmptyOrSteppable));
        return tiles;
    }

    public OrderedSet<IEntity> GetAllTiles() => new(_state.GetAllWith<TileComponent>());

    public IEntity? GetTileAt(int column, int row) => _movement.GetTileAt(column, row);
    public IEntity? GetTileAt(AxialCoordinate coordinates) => _movement.GetTileAt(coordinates);
    public int GetBoardHeight() => _state.GetMatchBoard().Height;

    public IEntity? GetTileAtBoardCenter()
    {
        if (_centerTile != null) return _centerTile;
        var board = _state.GetMatchBoard();
        // A board 7 wide gives 3.5 and so column 4, while one 5 wide gives 2.5 and so column 2.
        return _centerTile = GetTileAt(Half(board.Width), Half(board.Height));

        // Rounds halves to the even number.
        static int Half(int size) => (int)Fix64.Round((Fix64)size / 2);
    }

    /// <summary>
    /// Returns 0 for an entity without a tile, the same answer as for one that stands on the
    /// centre.
    /// </summary>
    public int GetDistanceToBoardCenter(IEntity entity)
    {
        if (entity.GetMainTile(_state) is not { } tile) return 0;
        if (!_tileDistanceToCenter.TryGetValue(tile, out int distance))
        {
            distance = GetDistance(tile, GetTileAtBoardCenter());
            _tileDistanceToCenter.Add(tile, distance);
        }
        return distance;
    }

    /// <summary>The tiles with the smallest average distance to all others.</summary>
    public List<IEntity> GetCenterTiles(List<IEntity> tiles)
    {
        List<IEntity> centers = [];
        int best = int.MaxValue;
        foreach (var tile in tiles)
        {
            // The average is a whole number with its fraction cut off, and includes the tile's
            // distance of 0 to itself. For three tiles in a row the sums are 3, 2 and 3, the
            // averages 1, 0 and 1, and the middle tile wins.
            int average = GetAverageDistance(tile, tiles);
            if (average < best)
            {
                centers.Clear();
                best = average;
            }
            // Runs after a new best was set, too, so the tile that improved it is added to the
            // cleared list. The Contains test keeps a tile that the input lists twice from
            // appearing twice.
            if (average == best && !centers.Contains(tile)) centers.Add(tile);
        }
        return centers;
    }

    public IEntity? GetCenterTile(List<IEntity> tiles) => GetCenterTiles(tiles).FirstOrDefault();

    /// <summary>The tile in this direction; null when it is off the board.</summary>
    public IEntity? GetTileInDirection(IEntity? startTile, KalnVector vector)
    {
        var tile = startTile.GetMainTile(_state);
        // Takes one step per unit of length and stops as soon as a step leaves the board. A length
        // of 0 returns the main tile of the start.
        for (int i = 0; i < vector.Length && tile != null; i++) tile = GetTileAt(tile.GetCoordinates().NeighbourAt(vector.Direction));
        return tile;
    }

    /// <summary>The step from a tile to an adjacent one; zero for tiles that do not touch.</summary>
    public KalnVector GetVector(IEntity tileA, IEntity tileB)
    {
        // Both entities must stand on a tile, since the main tiles are used without a null test.
        IEntity from = tileA.GetMainTile(_state)!, to = tileB.GetMainTile(_state)!;
        return !from.Equals(to) && from.GetCoordinates().ConnectingEdge(to.GetCoordinates()) is { } edge ? new(edge, 1) : KalnVector.ZERO;
    }

    public int GetAngleBetweenVectors(KalnVector vectorA, KalnVector vectorB) => vectorA.Direction.GetAngleTo(vectorB.Direction);

    public bool AreEntitiesAdjacent(IEntity? entity1, IEntity? entity2) =>
        entity1 != null && entity2 != null && AreEntitiesAdjacent(entity1.GetTiles(_state), entity2.GetTiles(_state));

    public bool AreEntitiesAdjacent(List<IEntity>? tiles1, IEntity? entity2)
    {
        if (entity2 == null) return false;
        // The list is borrowed from a pool and goes back when the method ends, so no reference to
        // it may be kept.
        using var tiles2 = ListPool<IEntity>.GetDisposable();
        entity2.AddTilesTo(tiles2, _state);
        return AreEntitiesAdjacent(tiles1, tiles2);
    }

    public bool AreEntitiesAdjacent(List<IEntity>? tiles1, List<IEntity> tiles2) =>
        tiles1 != null && MovementUtil.AreTilesAdjacent(tiles1, tiles2);

    public int GetDistance(IEntity? tileA, IEntity? tileB) => _movement.GetDistance(tileA, tileB);
    public int GetDistance(IEntity? tileA, List<IEntity>? tilesB) => _movement.GetDistance(tilesB, tileA);
    public int GetDistance(List<IEntity>? tilesA, List<IEntity> tilesB) => _movement.GetDistance(tilesA, tilesB);

    /// <returns>The distance; -1 when one of the lists is empty.</returns>
    public int GetMinDistance(List<IEntity> tilesA, List<IEntity> tilesB) =>
        tilesA.Count == 0 || tilesB.Count == 0 ? -1 : _movement.GetDistance(tilesA, tilesB);

    public int GetAverageDistance(IEntity tileA, List<IEntity> tilesB) => GetAverageDistance([tileA], tilesB);

    public int GetAverageDistance(List<IEntity> tilesA, List<IEntity> tilesB, int defaultValue = 0)
    {
        // Counts all combinations: 2 tiles against 3 make 6 pairs. The early return for empty
        // lists also prevents a division by zero below.
        int pairs = tilesA.Count * tilesB.Count;
        if (pairs == 0) return defaultValue;
        int sum = 0;
        foreach (var tileA in tilesA)
        {
            foreach (var tileB in tilesB) sum += GetDistance(tileA, tileB);
        }
        // Integer division drops the fraction, so a sum of 11 over 6 pairs gives 1.
        return sum / pairs;
    }

    public bool IsOnStraightLine(IEntity first, IEntity target) => first.GetPosition(_state).IsOnStraightLine(target.GetPosition(_state));

    public bool IsWalkableTile(IEntity tile) => tile.IsTile() && tile.IsWalkable();

    /// <summary>Whether at least two adjacent tiles are missing.</summary>
    public bool IsEdgeTile(IEntity tile) => GetSurroundingTiles(tile, 1, includeCenter: true).Count < 6;

    public bool IsCornerTile(IEntity tile)
    {
        var board = _state.GetMatchBoard();
        var position = tile.GetCoordinates();
        // Columns and rows count from 0, so the last ones are the width and the height less 1. A
        // corner needs both to lie on the border.
        return (position.Column == 0 || position.Column == board.Width - 1) && (position.Row == 0 || position.Row == board.Height - 1);
    }

    /// <summary>
    /// One edge tile is enough. The position must have tiles; a null list throws.
    /// </summary>
    public bool IsEdgePosition(UnitPosition position) => position.Tiles!.Exists(IsEdgeTile);

    /// <summary>
    /// A tile that nobody has reserved counts as not reserved for another unit.
    /// </summary>
    public bool IsTileReservedForAnotherUnit(IEntity tile, IEntity unit) => tile.IsTileReserved() && !tile.IsTileReservedForUnit(unit);

    public bool IsTileReservedForAnotherUnit(List<IEntity> tiles, IEntity unit)
    {
        foreach (var tile in tiles)
        {
            if (IsTileReservedForAnotherUnit(tile, unit)) return true;
        }
        return false;
    }

    private void AddAdjacentTiles(OrderedSet<IEntity> adjacent, IEntity? from, bool onlyEmptyOrSteppable, bool onlyWalkableTiles, bool allowTemporary)
    {
        if (from == null) return;
        // Most calls are for a single tile, which needs no list.
        if (from.IsTile())
        {
            AddAdjacentTilesOfTile(adjacent, from, onlyEmptyOrSteppable, onlyWalkableTiles, allowTemporary);
            return;
        }
        // An entity that is not a tile is searched from every tile it covers. Those tiles can be
        // neighbours of each other and so appear in the result.
        foreach (var tile in from.GetTiles(_state)) AddAdjacentTilesOfTile(adjacent, tile, onlyEmptyOrSteppable, onlyWalkableTiles, allowTemporary);
    }

    private void AddAdjacentTilesOfTile(
        OrderedSet<IEntity> adjacent, IEntity tile, bool onlyEmptyOrSteppable, bool onlyWalkableTiles, bool allowTemporary)
    {
        foreach (var neighbourId in tile.GetComponent<ConnectivityComponent>().NeighbourIds)
        {
            // Skips links whose neighbour is not found in the state, and neighbours at too great a
            // difference in height. This elevation test cannot be switched off, unlike the filters
            // that follow.
            if (_state.Get(neighbourId) is not { } neighbour || !IsReachableElevation(tile, neighbour)) continue;
            if (!allowTemporary && neighbour.IsTemporary() || onlyWalkableTiles && !neighbour.IsWalkable()) continue;
            if (onlyEmptyOrSteppable && !neighbour.IsEmptyOrSteppable(_state)) continue;
            adjacent.Add(neighbour);
        }
    }

    /// <summary>
    /// A difference of 1 passes, while 2 does not.
    /// </summary>
    private static bool IsReachableElevation(IEntity from, IEntity tile) => from.GetElevationDifference(tile) < 2;

    private static CubeCoordinate CubeOf(IEntity tile) => tile.GetCoordinates().ToCubeCoordinate();

    /// <summary>The tile at a cube coordinate. X and Z determine Y.</summary>
    private IEntity? TileAt(int x, int z) => _state.GetTileAt(new CubeCoordinate(x, -x - z, z, HexLayout.EvenQ).ToAxialCoordinate());
}
