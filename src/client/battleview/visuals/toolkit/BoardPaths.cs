/*
 * Builds paths for unit views when the battle gave none. Tiles are found first, by a query that
 * ignores terrain or along a straight line, then turned into positions, and
 * GetMovementPathFromPositions makes the nodes from those. Large units are described by their main
 * tile, which has to be at index 0 of a position's tiles, so the order of tiles matters
 * throughout.
 */
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Finds paths over the board for movements that the battle didn't calculate.</summary>
    public sealed class BoardPaths(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        private const int FleeRange = 10, LongEnough = 4, EdgeBonus = 100;

        // The tiles of units with three and seven tiles, relative to the main tile, which comes first
        private static readonly (int Column, int Row)[] _threeTiles = [(0, 0), (0, 1), (1, 1)],
            _sevenTiles = [(1, 1), (0, 1), (2, 2), (2, 1), (2, 0), (1, 0), (0, 0)];

        /// <summary>The tiles in a straight line; only the destination if there are none.</summary>
        public List<IEntity> GetFallbackPathTo(IEntity? from, IEntity? to) => Query.GetTilesBetweenInLine(from, to) is { Count: > 0 } line ? line : [to!];
        /// <summary>
        /// Replaces the first tile and keeps the rest: tile X with a last position of A, B, C gives
        /// X, B, C. A position with one tile gives just X.
        /// </summary>
        public List<IEntity> GetPositionTilesWithMainTile(IEntity tile, UnitPosition lastPosition) => [tile, .. lastPosition.Tiles!.Skip(1)];

        /// <summary>Converts a path to positions of a large unit. Only the main tile follows the path, while the others are always those of the final position.</summary>
        public List<UnitPosition> GetMultiTilePathFromSingleTilePath(List<IEntity> tiles, UnitPosition finalPosition) =>
            tiles.ConvertAll(tile => new UnitPosition(GetPositionTilesWithMainTile(tile, finalPosition)));

        /// <summary>
        /// The flag of a node is true only for the last position. An empty list gives an empty
        /// path.
        /// </summary>
        public List<UnitMovementPathNode> GetMovementPathFromPositions(List<UnitPosition> positions) =>
            [.. positions.Select((position, i) => new UnitMovementPathNode(Views.GetTileViews(position), i == positions.Count - 1))];
        public List<UnitMovementPathNode> GetMovementPathFromTiles(List<IEntity> tiles) =>
            GetMovementPathFromPositions(tiles.ConvertAll(tile => new UnitPosition([tile])));
        /// <summary>
        /// Only the main tile of the start position is read, so its other tiles may be missing.
        /// </summary>
        public List<UnitMovementPathNode> GetSimplePathInLine(UnitPosition startPosition, UnitPosition endPosition) => GetMovementPathFromPositions(
            GetMultiTilePathFromSingleTilePath(GetFallbackPathTo(startPosition.Tiles![0], endPosition.Tiles![0]), endPosition));

        public List<UnitMovementPathNode> GetIgnoreTerrainPath(UnitView from, UnitView to)
        {
            var (start, end) = (Utils.Board.Tiles.GetUnitTileEntity(from), Utils.Board.Tiles.GetUnitTileEntity(to));
            // The straight line replaces only a null result. An empty list from the query passes
            // through and is handled by the next line.
            var path = GetMovementPathFromTiles(Query.GetIgnoreTerrainPathTo(start, end) ?? GetFallbackPathTo(start, end));
            return path.Count > 0 ? path : [new([to.MainTile!], true)];
        }

        /// <summary>Finds a path off the board that leads away from enemies; null without one.</summary>
        public List<UnitMovementPathNode>? GetRandomFreePathAwayFromPlayer(IEntity? startTile, UnitView unitView)
        {
            List<UnitPosition> candidates = [.. Query.GetMovablePositionsFor(Query.GetEntity(unitView.EntityId), true, FleeRange)];
            // Positions at the edge displace the others as soon as there is one; without any, the
            // search goes on with all candidates.
            if (candidates.FindAll(Query.IsEdgePosition) is { Count: > 0 } edges) candidates = edges;
            candidates = [.. candidates.OrderByDescending(Score)];
            List<UnitPosition>? path = null;
            // Stops at a path of four or more positions. If the candidates run out first, the last
            // path found is used, even a shorter one.
            while (candidates.Count > 0 && path is not { Count: >= LongEnough })
            {
                // The best scores come first, so the bound keeps the choice in the better half:
                // with 8 candidates it is 4, with one it is 0.
                var index = Rng.Range(0, candidates.Count / 2);
                var candidate = candidates[index];
                candidates.RemoveAt(index);
                if (Query.GetIgnoreTerrainPathTo(startTile, candidate.Tiles![0]) is { Count: > 0 } tiles) path = GetMultiTilePathFromSingleTilePath(tiles, candidate);
            }
            return path == null ? null : GetMovementPathFromPositions(path);

            // A position off the edge at distance 3 from the unit, with rows that add up to 5 and
            // an enemy at distance 4, scores 30 + 5 + 4 = 39.
            int Score(UnitPosition position) => (Query.IsEdgePosition(position) ? EdgeBonus : 0) + 10 * Query.GetDistance(position, unitView)
                + position.Tiles!.Sum(tile => Query.GetPosition(tile).Row)
                + (Query.GetNearestEnemy(unitView, position) is { } enemy ? Query.GetDistance(position, enemy) : 0);
        }

        public List<UnitMovementPathNode> GetFallbackPathToBorder(UnitView unit, IEntity? startTile)
        {
            if (unit == null) return [];
            UnitPosition start = new([startTile!]);
            // Other sizes are only logged; they then use the start as their destination, like
            // units with one tile.
            if (unit.NumFeet is not (1 or 3 or 7))
                KalnViewLogger.Log($"Fallback path not defined for a unit with {unit.NumFeet} tiles", LogTopic.BattleVisuals, LogLevel.Warning);
            return GetSimplePathInLine(start, unit.NumFeet switch { 3 => At(_threeTiles), 7 => At(_sevenTiles), _ => start });

            // The pairs are taken as columns and rows of the board itself, so the destination
            // doesn't depend on where the unit stands.
            UnitPosition At((int Column, int Row)[] places) => new([.. places.Select(place => Views.GetTileEntityAt(place.Column, place.Row)!)]);
        }
    }
}
