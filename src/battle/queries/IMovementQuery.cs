using KalnCore;

namespace KalnBattle;

/// <summary>Where a unit can go, by which path, and how far things are apart.</summary>
public interface IMovementQuery
{
    OrderedSet<IEntity> GetMovableTilesFor(IEntity unit, bool ignoreUnitFlags = false, MovementOptions options = default);
    OrderedSet<IEntity> GetMovableTilesFor(IEntity unit, List<IEntity> unitTiles, bool ignoreUnitFlags = false, MovementOptions options = default);
    OrderedSet<UnitPosition> GetMovablePositionsFor(IEntity unit, bool ignoreUnitFlags = false, MovementOptions options = default);

    /// <summary>Whether the unit can move to another tile at all.</summary>
    bool CanMoveAway(IEntity unit);

    bool IsValidUnitFeetList(int numFeet, List<IEntity> unitTiles);
    List<IEntity>? GetPathTo(IEntity unit, IEntity? from, IEntity? to);

    /// <summary>The path starts at the unit's main tile.</summary>
    List<IEntity>? GetPathTo(IEntity unit, IEntity to, PathfinderType pathfinderType);

    List<IEntity> GetConnectedPathTo(IEntity unit, IEntity from, IEntity to);
    int GetDistance(IEntity? origin, IEntity? destination);
    int GetDistance(List<IEntity>? originTiles, IEntity? destination);
    int GetDistance(List<IEntity>? originTiles, List<IEntity> destinationTiles);
    bool IsInMovementRange(IEntity unit, IEntity tile);
    bool IsInMovementRange(IEntity unit, IEntity tile, bool ignoreUnitFlags, MovementOptions options);
    PathfinderType GetPathfinderTypeForUnit(IEntity unit);
    OrderedSet<IEntity> GetTilesObscuringTerrain(List<IEntity>? from, IEntity? to, int blockingElevationDifference);
    OrderedSet<IEntity> GetTilesObscuringTerrain(IEntity from, IEntity? to, int blockingElevationDifference);
    IEntity? GetTileAt(int column, int row);
    IEntity? GetTileAt(AxialCoordinate coordinates);
    (List<IEntity>, List<IEntity>) GetTilesOfLinesBetween(IEntity start, IEntity end);
    OrderedSet<IEntity> GetSummonMovableTilesFromTile(string unitId, IEntity tile);
}

/// <summary>What to leave out or replace when looking for the tiles that a unit can reach.</summary>
public struct MovementOptions
{
    /// <summary>Walks or flies even where an effect lets the unit arrive by teleporting.</summary>
    public bool IgnoreSpecialMovement;

    /// <summary>Tiles with other units still count as reachable.</summary>
    public bool IgnoreUnitsOnTiles;

    /// <summary>Counts the bonuses to the zone that a unit threatens, too.</summary>
    public bool IsDangerZone;

    /// <summary>Bonuses count everywhere, as if somebody stood wherever they ask for it.</summary>
    public bool IgnoreBonusConditions;

    /// <summary>Replaces the unit's movement.</summary>
    public int? OverrideRange;

    /// <summary>Replaces all bonuses from effects.</summary>
    public RangeBonus? OverrideRangeBonus;
}

/// <summary>What an effect adds to a unit's reach.</summary>
public struct RangeBonus
{
    /// <summary>Steps from the edge of the normal reach.</summary>
    public int ExtraRange;

    /// <summary>The extra steps reach only tiles that meet it.</summary>
    public Func<IEntity, bool> ExtraRangeCondition;

    public int? ReduceRange;
}

/// <summary>A way over the board, told by turns to take at each tile.</summary>
public struct PathDefinition
{
    public IEntity StartTile;
    public KalnVector StartOrientation;
    public IEnumerable<PathDefinitionNode> Nodes;
    public bool IncludeStartTile;
}

public struct PathDefinitionNode
{
    public RelativeDirection Direction;

    /// <summary>Otherwise the tile is only passed.</summary>
    public bool AddToPath;
}
