/*
 * Resolves what stands on a tile and tests whether units may stand on or be placed on it. A tile
 * holds just a content id, which may lead to a foot or a platform, so GetUnit and GetMachine
 * follow it to the real unit or machine, and most content tests build on them. Placement rules
 * build on IsFreeTile, to which CanAddUnitFromAbility adds reservations and pending drafts. The
 * methods read components directly from the entity, and only ReserveForUnit and
 * RemoveReserveForUnit change anything, namely ReservedFor.
 */
using System.Diagnostics.CodeAnalysis;

namespace KalnBattle;

/// <summary>Reads of a tile what rules need to know about it and about the unit on it.</summary>
public static class TileExtensions
{
    /// <summary>
    /// Returns the content as stored, which may be a foot or a platform; use GetUnit when the unit
    /// itself is wanted.
    /// </summary>
    public static IEntity? GetTileContent(this IEntity tile, IMatchState state) => state.Get(tile.GetComponent<TileContentComponent>().ContentId);

    /// <summary>The unit that the entity stands for: the one on a tile, the one of a foot, or the unit itself.</summary>
    public static IEntity? GetUnit(this IEntity? entity, IMatchState state)
    {
        // A tile is first replaced by its content, which may be null; the steps below then treat
        // the content like an entity passed in directly.
        if (entity != null && entity.TryGetComponent(out TileContentComponent? content)) entity = state.Get(content.ContentId);
        if (entity == null || entity.HasComponent<UnitComponent>()) return entity;
        // A foot leads to its unit through UnitId, so different feet of one unit give the same
        // unit. An entity that is neither unit nor foot ends as null.
        return entity.GetUnitFoot(out var foot) ? state.Get(foot.UnitId) : null;
    }

    /// <summary>
    /// A platform without a machine has a null id, which is replaced by NO_ENTITY because the
    /// lookup needs an id.
    /// </summary>
    public static IEntity? GetMachinePlatformContent(this IEntity platform, IMatchState state) =>
        state.Get(platform.GetComponent<MachinePlatformComponent>().MachineId ?? EntityId.NO_ENTITY);

    /// <summary>The machine itself, or the one on a platform.</summary>
    public static IEntity? GetMachine(this IEntity? entity, IMatchState state) =>
        entity.IsMachine() ? entity : entity.IsMachinePlatform() ? entity.GetMachinePlatformContent(state) : null;

    /// <summary>
    /// The unit has precedence; a machine is looked for only when no unit is found.
    /// </summary>
    public static IEntity? GetUnitOrMachine(this IEntity? entity, IMatchState state) => entity.GetUnit(state) ?? entity.GetMachine(state);

    /// <summary>
    /// Compares ids after resolving the content, so a tile that holds one of the unit's feet counts
    /// as containing it. Without a unit the missing id equals nothing, and the result is false.
    /// </summary>
    public static bool ContainsUnit(this TileContentComponent tileContent, IMatchState state, IEntity unit) =>
        state.Get(tileContent.ContentId).GetUnit(state)?.Id == unit.Id;

    public static bool GetSteppableUnit(this IEntity tile, IMatchState matchState, [NotNullWhen(true)] out IEntity? steppableUnit)
    {
        steppableUnit = tile.GetUnit(matchState);
        if (steppableUnit != null && steppableUnit.GetComponent<UnitComponent>().HasTrait(UnitTrait.Steppable)) return true;
        // The variable may hold a unit that is not steppable at this point; clearing it keeps
        // callers from receiving that unit along with false.
        steppableUnit = null;
        return false;
    }

    public static bool HasSteppableUnit(this IEntity tile, IMatchState state) => tile.GetSteppableUnit(state, out _);

    public static bool GetPowerup(this IEntity tile, IMatchState matchState, [NotNullWhen(true)] out IEntity? powerup)
    {
        powerup = tile.GetUnit(matchState);
        if (powerup != null && powerup.IsPowerUp()) return true;
        // Cleared for the same reason as in GetSteppableUnit: another unit on the tile must not be
        // handed out as a powerup.
        powerup = null;
        return false;
    }

    public static bool HasPowerup(this IEntity tile, IMatchState state) => tile.GetPowerup(state, out _);

    /// <summary>The component that units and machines share; null for other entities.</summary>
    public static BaseUnitComponent? GetBaseUnitComponent(this IEntity entity) =>
        entity.TryGetComponent(out UnitComponent? unit) ? unit : entity.TryGetComponent(out MachineComponent? machine) ? machine : null;

    /// <summary>
    /// Assigns the out parameter and tests it in one expression, so it is null exactly when the
    /// result is false.
    /// </summary>
    public static bool TryGetBaseUnitComponent(this IEntity entity, [NotNullWhen(true)] out BaseUnitComponent? baseUnitComponent) =>
        (baseUnitComponent = entity.GetBaseUnitComponent()) != null;

    /// <summary>The targets that the unit is forced to attack; empty while another player controls it.</summary>
    public static List<EntityId> GetOnlyTargets(this IEntity unit) =>
        unit.TryGetComponent(out AttackComponent? attack) && !unit.GetComponent<OwnerComponent>().IsOverridden() ? attack.OnlyTargets : [];

    /// <summary>
    /// The test for a unit comes first, so null and other entities fail for every selection type. A
    /// type not listed accepts any unit, whether alive, targetable or neither.
    /// </summary>
    public static bool MatchesUnitSelectionType([NotNullWhen(true)] this IEntity? unit, UnitSelectionType selectionType, IMatchState state) =>
        unit.IsUnit() && selectionType switch
        {
            UnitSelectionType.OnlyAliveAndTargetable => unit.IsTargetable() && unit.IsAlive(state),
            UnitSelectionType.OnlyTargetable => unit.IsTargetable(),
            UnitSelectionType.OnlyAlive => unit.IsAlive(state),
            _ => true,
        };

    public static bool IsEmpty(this IEntity tile) => tile.GetComponent<TileContentComponent>().IsEmpty();
    /// <summary>
    /// The unit is looked up only when the tile has content; a tile holding something other than a
    /// steppable unit fails both tests.
    /// </summary>
    public static bool IsEmptyOrSteppable(this IEntity tile, IMatchState state) => tile.IsEmpty() || tile.HasSteppableUnit(state);

    /// <summary>
    /// Null and entities without a movement component are not walkable. Only the walkable type
    /// counts here: the component's Blockers are not consulted.
    /// </summary>
    public static bool IsWalkable([NotNullWhen(true)] this IEntity? tile) =>
        tile != null && tile.TryGetComponent(out TileMovementComponent? movement) && movement.WalkableType == WalkableType.Walkable;

    /// <summary>Whether an amphibious unit can swim on this tile.</summary>
    public static bool IsWalkableByAmphibiousUnit(this IEntity tile, IEntity? unit) =>
        unit != null && unit.HasTrait(UnitTrait.Amphibious) && (tile.IsWater() || tile.IsBrokenIce() && !tile.IsWalkable());

    public static bool IsTemporary(this IEntity tile) => tile.GetComponent<TileComponent>().IsTemporary;

    public static bool IsTerritoryTile([NotNullWhen(true)] this IEntity? tile) =>
        tile != null && tile.TryGetComponent(out TileComponent? component) && component.IsTerritoryTile;

    /// <summary>Whether a unit may be put on the tile. Each permission lifts one of the conditions.</summary>
    public static bool IsFreeTile(
        [NotNullWhen(true)] this IEntity? tile, IMatchState state, bool allowSteppable, bool allowTemporaryTile, bool allowAnyUnit) =>
        tile.IsTile() && tile.IsWalkable() &&
        (allowAnyUnit || tile.IsEmpty() || allowSteppable && tile.HasSteppableUnit(state)) &&
        (allowTemporaryTile || !tile.IsTemporary());

    /// <inheritdoc cref="IsFreeTile"/>
    public static bool CanAddUnit(
        [NotNullWhen(true)] this IEntity? tile, IMatchState state, bool allowSteppable, bool allowTemporaryTile, bool allowAnyUnit) =>
        tile.IsFreeTile(state, allowSteppable, allowTemporaryTile, allowAnyUnit);

    /// <summary>
    /// IsFreeTile runs first and rules out null, which the later tests rely on. Passing NO_ENTITY
    /// as the allowed player means that no player's pending draft is exempt, and a reservation for
    /// any unit blocks the tile.
    /// </summary>
    public static bool CanAddUnitFromAbility([NotNullWhen(true)] this IEntity? tile, IMatchState state, bool allowSteppable) =>
        tile.IsFreeTile(state, allowSteppable, allowTemporaryTile: false, allowAnyUnit: false) &&
        !tile.IsTileReserved() && !tile.IsTilePendingDrafting(state, EntityId.NO_ENTITY);

    public static bool IsTileReserved(this IEntity tile) => tile.GetComponent<TileComponent>().ReservedFor != null;
    /// <summary>
    /// An unreserved tile gives false, because a null reservation equals no unit id.
    /// </summary>
    public static bool IsTileReservedForUnit(this IEntity tile, IEntity unit) => tile.GetComponent<TileComponent>().ReservedFor == unit.Id;

    /// <summary>Reserves the tile for the unit, in place of an earlier reservation.</summary>
    public static void ReserveForUnit(this IEntity tile, IEntity unit) => tile.GetComponent<TileComponent>().ReservedFor = unit.Id;

    /// <summary>Ends the unit's reservation. Reservations of other units stay.</summary>
    public static void RemoveReserveForUnit(this IEntity tile, IEntity unit)
    {
        // The owner is checked first because a later call may have replaced the reservation. If
        // the tile was reserved for A and then for B, ending A's reservation leaves B's in place.
        if (tile.IsTileReservedForUnit(unit)) tile.GetComponent<TileComponent>().ReservedFor = null;
    }

    /// <summary>Whether a player other than the given one is about to draft a unit to the tile.</summary>
    public static bool IsTilePendingDrafting(this IEntity tile, IMatchState state, EntityId allowedDraftingPlayerId)
    {
        // The allowed player is skipped, so its own pending draft does not block the tile for it.
        foreach (var player in state.GetPlayers())
            if (player.Id != allowedDraftingPlayerId && player.GetComponent<DraftingComponent>().PendingDraftingTileId == tile.Id)
                return true;
        return false;
    }

    public static AxialCoordinate GetCoordinates(this IEntity tile) => tile.GetComponent<PositionComponent>().Coordinate;

    /// <summary>
    /// Expects a tile; GetElevation is the variant for entities that may be something else.
    /// </summary>
    public static int GetTileElevation(this IEntity tile) => tile.GetComponent<TileComponent>().Elevation;

    /// <summary>The tile's elevation; -1 for an entity that is no tile.</summary>
    public static int GetElevation(this IEntity tile) => tile.TryGetComponent(out TileComponent? component) ? component.Elevation : -1;

    /// <summary>
    /// The order of the tiles does not matter: elevations 3 and 1 give 2 either way.
    /// </summary>
    public static int GetElevationDifference(this IEntity tile, IEntity otherTile) =>
        Math.Abs(tile.GetTileElevation() - otherTile.GetTileElevation());

    /// <summary>
    /// Follows the stored connections lazily, so NeighbourIds must not change during the
    /// enumeration. Each stored id is expected to belong to an existing entity.
    /// </summary>
    public static IEnumerable<IEntity> TileNeighbours(this IEntity tile, IMatchState state)
    {
        foreach (var neighbourId in tile.GetComponent<ConnectivityComponent>().NeighbourIds)
            yield return state.Get(neighbourId)!;
    }

    /// <summary>
    /// Looks only in this tile's own list of connections; swapping the arguments consults the other
    /// tile's list.
    /// </summary>
    public static bool IsNeighbourOf(this IEntity tile, IEntity otherTile) => tile.GetComponent<ConnectivityComponent>().IsNeighbour(otherTile);

    public static bool IsTeleportationTile(this IEntity tile) => tile.IsTeleportationTile(out _);

    public static bool IsTeleportationTile(this IEntity tile, out EntityId teleportTileId)
    {
        // NO_ENTITY marks a tile without a teleporter; the id is handed out in either case.
        teleportTileId = tile.GetComponent<ConnectivityComponent>().TeleportTileId;
        return teleportTileId != EntityId.NO_ENTITY;
    }

    public static bool IsTeleportationTile(this IEntity tile, IMatchState state, out IEntity? teleportTile)
    {
        // The result says whether a far end is set, not whether its entity was found, so check
        // teleportTile for null separately.
        var leads = tile.IsTeleportationTile(out var teleportTileId);
        teleportTile = state.Get(teleportTileId);
        return leads;
    }

    /// <summary>
    /// Leaves the decision to MovementUtil, whereas IsNeighbourOf reads the stored connections.
    /// </summary>
    public static bool IsAdjacentTo(this IEntity tile, IEntity otherTile) => MovementUtil.AreTilesAdjacent(tile, otherTile);

    /// <summary>
    /// One adjacent tile is enough, and the search stops there. An empty list gives false, unlike
    /// in IsAdjacentToAll.
    /// </summary>
    public static bool IsAdjacentTo(this IEntity tile, IReadOnlyList<IEntity> otherTiles)
    {
        for (var i = 0; i < otherTiles.Count; i++)
            if (tile.IsAdjacentTo(otherTiles[i]))
                return true;
        return false;
    }

    /// <summary>Whether the tile is adjacent to each of the others; true for an empty list.</summary>
    public static bool IsAdjacentToAll(this IEntity tile, IReadOnlyList<IEntity> otherTiles)
    {
        for (var i = 0; i < otherTiles.Count; i++)
            if (!tile.IsAdjacentTo(otherTiles[i]))
                return false;
        return true;
    }

    public static bool IsWater(this IEntity tile) => tile.IsTerrain("Water");
    public static bool IsBrokenIce(this IEntity tile) => tile.IsTerrain("BrokenIce");
    /// <summary>
    /// Tall grass is recognised by the id DryBush, so a search for the method's name in the
    /// configuration will not find it.
    /// </summary>
    public static bool IsTallGrass(this IEntity tile) => tile.IsTerrain("DryBush");
    public static bool IsTrench(this IEntity tile) => tile.IsTerrain("Trench");

    /// <summary>
    /// Terrain is told by the configuration id on the entity component, ignoring case, so "water"
    /// and "Water" are the same. The whole id must match; a longer id that merely contains the word
    /// does not.
    /// </summary>
    private static bool IsTerrain(this IEntity tile, string id) =>
        string.Equals(tile.GetComponent<EntityComponent>().Id, id, StringComparison.OrdinalIgnoreCase);
}
