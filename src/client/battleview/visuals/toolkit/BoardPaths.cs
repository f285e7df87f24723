#nullable disable annotations // units, tiles and messages may be missing
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Paths over the board, for movement that the battle did not compute.</summary>
    public sealed class BoardPaths(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        private const int FleeRange = 10, LongEnough = 4, EdgeBonus = 100;

        // Board corners for units of three and of seven tiles, the main tile first
        private static readonly (int Column, int Row)[] _threeTiles = [(0, 0), (0, 1), (1, 1)],
            _sevenTiles = [(1, 1), (0, 1), (2, 2), (2, 1), (2, 0), (1, 0), (0, 0)];

        /// <summary>The tiles in line, or only the goal.</summary>
        public List<IEntity> GetFallbackPathTo(IEntity from, IEntity to) => Query.GetTilesBetweenInLine(from, to) is { Count: > 0 } line ? line : [to];
        public List<IEntity> GetPositionTilesWithMainTile(IEntity tile, UnitPosition lastPosition) => [tile, .. lastPosition.Tiles!.Skip(1)];

        /// <summary>Only the main tile walks the path; the others are those of the final position.</summary>
        public List<UnitPosition> GetMultiTilePathFromSingleTilePath(List<IEntity> tiles, UnitPosition finalPosition) =>
            tiles.ConvertAll(tile => new UnitPosition(GetPositionTilesWithMainTile(tile, finalPosition)));

        public List<UnitMovementPathNode> GetMovementPathFromPositions(List<UnitPosition> positions) =>
            [.. positions.Select((position, i) => new UnitMovementPathNode(Views.GetTileViews(position), i == positions.Count - 1))];
        public List<UnitMovementPathNode> GetMovementPathFromTiles(List<IEntity> tiles) =>
            GetMovementPathFromPositions(tiles.ConvertAll(tile => new UnitPosition([tile])));
    }
}
