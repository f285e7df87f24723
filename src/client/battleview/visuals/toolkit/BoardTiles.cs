using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Finds the views of tiles. For a unit this is its main tile.</summary>
    public sealed class BoardTiles(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        private const int Directions = 6;

        public List<TileView> GetAll() => Views.GetAllTiles();
        public TileView? GetTileByEntityId(EntityId entityId) => entityId == default ? null : Views.GetTileView(entityId) ?? Utils.Board.Units.Get(entityId)?.MainTile;
        public TileView? Get(EntityId entityId) => GetTileByEntityId(entityId);
        public TileView? Get(IMessage message) => GetTileByEntityId(Utils.Stream.Messages.GetUnitOrTileIdFromMessage(message));
        public EntityId GetEntityId(StepMessage stepMessage, TagKey tagKey) => (EntityId)stepMessage.Tags.GetValueOrDefault(tagKey);
        public TileView? GetTileFromMoveMessage(StepMessage moveMessage) => moveMessage.ParseUnitFeetTileIds() is [var main, ..] ? Views.GetTileView(main) : null;
        public IEntity? GetUnitTileEntity(UnitView unit) => Views.GetTileEntityAt(unit.LogicalPosition.Column, unit.LogicalPosition.Row);
        public TileView? GetSpawnTile(GroupMessage spawnMessage) => spawnMessage.GetStepMessage(StepType.AddUnit) is { } addUnit ? GetTileFromMoveMessage(addUnit) : null;
        public List<TileView> GetSurroundingTiles(EntityId entityId, bool onlyCanAddUnit = true, int distance = 1) =>
            [.. Query.GetSurroundingTiles(Query.GetEntity(entityId), onlyCanAddUnit, distance).Select(tile => Views.GetTileView(tile.Id)!)];

        /// <summary>Returns a random free tile beside the entity, or its own tile if there is none.</summary>
        public TileView? GetRandomFreeTileSurrounding(EntityId entityId) =>
            GetSurroundingTiles(entityId).FindAll(tile => !tile.HasUnitId()) is { Count: > 0 } free ? free.RandomElementWithEngineRandom() : GetTileByEntityId(entityId);
        public TileView? GetRandomFreeTileSurroundingSpawnLocation(IMessage spawnMessage) => GetRandomFreeTileSurrounding(spawnMessage.EntityId);
        public TileView? GetRandomFreeTileAdjacentToTwoEntities(EntityId a, EntityId b) => GetSurroundingTiles(a).Find(GetSurroundingTiles(b).Contains);

        /// <summary>Returns the tile nearest to the caster: that of the message's entity or a free one beside it.</summary>
        public TileView? GetClosestFreeTileToCaster(IMessage message)
        {
            var (best, shortest) = (Utils.Board.Units.Get(message.EntityId)?.MainTile, int.MaxValue);
            foreach (var tile in GetSurroundingTiles(message.EntityId))
            {
                var distance = Utils.Board.Geometry.GetDistance(tile, Caster);
                if (distance < shortest) (best, shortest) = (tile, distance);
            }
            return best;
        }

        /// <param name="direction">The direction in steps of 60 degrees to the right, starting on the side away from the player.</param>
        public TileView? GetAdjacentTileFromDirection(TileView tileView, int direction)
        {
            var (column, row) = (tileView.LogicalPosition.Column, tileView.LogicalPosition.Row);
            var side = column % 2 != 0 ? row - 1 : row;
            return direction switch
            {
                1 => Views.GetTileViewAt(column + 1, side + 1),
                2 => Views.GetTileViewAt(column + 1, side),
                3 => Views.GetTileViewAt(column, row - 1),
                4 => Views.GetTileViewAt(column - 1, side),
                5 => Views.GetTileViewAt(column - 1, side + 1),
                _ => Views.GetTileViewAt(column, row + 1),
            };
        }

        /// <param name="angle">The angle from 0 to 360 degrees.</param>
        public TileView? GetAdjacentTileFromDirection(TileView tileView, float angle) =>
            GetAdjacentTileFromDirection(tileView, (int)MathF.Round(angle * Directions / 360));

        /// <summary>Returns the tile that has the most neighbours in the list.</summary>
        public TileView? GetTileClosestToCenter(List<TileView> tiles)
        {
            var neighbours = tiles.ConvertAll(tile => GetSurroundingTiles(tile.EntityId, onlyCanAddUnit: false));
            return tiles.MaxBy(tile => neighbours.Count(around => around.Contains(tile)));
        }

        /// <summary>Returns the destination of a unit that flees from another one; the caster's tile if there is no way or no such unit.</summary>
        public TileView? GetFurthestTileViewAwayFromSource(EntityId from, EntityId source, int range = 2)
        {
            if (Utils.Board.Units.Get(source) is not { } feared) return Caster.MainTile;
            var free = Query.GetMovableTilesFor(Query.GetEntity(from), true, range).Select(tile => Views.GetTileView(tile.Id)).Where(tile => !tile!.HasUnitId());
            return free.GroupBy(tile => Utils.Board.Geometry.GetDistance(tile, feared.MainTile)).MaxBy(ring => ring.Key) is { } furthest
                ? furthest.RandomElementWithEngineRandom()! : Caster.MainTile;
        }

        public List<TileView> GetTilesFromMessages(List<GroupMessage> groupMessage) => groupMessage.ConvertAll(group => Get(group)!);
        public List<TileHitTarget> GetTileHitTargetsFromTiles(IEnumerable<TileView> tiles) => [.. tiles.Select(tile => new TileHitTarget(tile))];
    }
}
