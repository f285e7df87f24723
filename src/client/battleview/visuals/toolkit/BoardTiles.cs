#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>The views of tiles.</summary>
    public sealed class BoardTiles(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public List<TileView> GetAll() => default;
        public TileView GetTileByEntityId(EntityId entityId) => default;
        public TileView Get(EntityId entityId) => default;
        public TileView Get(IMessage message) => default;
        public EntityId GetEntityId(StepMessage stepMessage, TagKey tagKey) => default;
        public TileView GetTileFromMoveMessage(StepMessage moveMessage) => default;
        public IEntity GetUnitTileEntity(UnitView unit) => default;
        public TileView GetSpawnTile(GroupMessage spawnMessage) => default;
        public List<TileView> GetSurroundingTiles(EntityId entityId, bool onlyCanAddUnit = true, int distance = 1) => default;
        public TileView GetRandomFreeTileSurrounding(EntityId entityId) => default;
        public TileView GetRandomFreeTileSurroundingSpawnLocation(IMessage spawnMessage) => default;
        public TileView GetRandomFreeTileAdjacentToTwoEntities(EntityId a, EntityId b) => default;
        public TileView GetClosestFreeTileToCaster(IMessage message) => default;
        public TileView GetAdjacentTileFromDirection(TileView tileView, int direction) => default;
        public TileView GetAdjacentTileFromDirection(TileView tileView, float angle) => default;
        public TileView GetTileClosestToCenter(List<TileView> tiles) => default;
        public TileView GetFurthestTileViewAwayFromSource(EntityId from, EntityId source, int range = 2) => default;
        public List<TileView> GetTilesFromMessages(List<GroupMessage> groupMessage) => default;
        public List<TileHitTarget> GetTileHitTargetsFromTiles(IEnumerable<TileView> tiles) => default;
    }
}
