#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Paths over the board, for movement that the battle did not compute.</summary>
    public sealed class BoardPaths(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public List<IEntity> GetFallbackPathTo(IEntity from, IEntity to) => default;
        public List<IEntity> GetPositionTilesWithMainTile(IEntity tile, UnitPosition lastPosition) => default;
        public List<UnitPosition> GetMultiTilePathFromSingleTilePath(List<IEntity> tiles, UnitPosition finalPosition) => default;
        public List<UnitMovementPathNode> GetMovementPathFromPositions(List<UnitPosition> positions) => default;
        public List<UnitMovementPathNode> GetMovementPathFromTiles(List<IEntity> tiles) => default;
        public List<UnitMovementPathNode> GetSimplePathInLine(UnitPosition startPosition, UnitPosition endPosition) => default;
        public List<IEntity> GetIgnoreTerrainPath(UnitView from, UnitView to) => default;
        public List<UnitMovementPathNode> GetRandomFreePathAwayFromPlayer(IEntity startTile, UnitView unitView) => default;
        public List<UnitMovementPathNode> GetFallbackPathToBorder(UnitView unit, IEntity startTile) => default;
    }
}
