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
