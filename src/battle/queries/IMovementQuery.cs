using KalnCore;

namespace KalnBattle;

/// <summary>Answers where a unit can move, on which path, and how far entities are apart.</summary>
public interface IMovementQuery
{
    OrderedSet<IEntity> GetMovableTilesFor(IEntity unit, bool ignoreUnitFlags = false, MovementOptions options = default);
    OrderedSet<IEntity> GetMovableTilesFor(IEntity unit, List<IEntity> unitTiles, bool ignoreUnitFlags = false, MovementOptions options = default);
    OrderedSet<UnitPosition> GetMovablePositionsFor(IEntity unit, bool ignoreUnitFlags = false, MovementOptions options = default);

    /// <summary>Whether the unit can move to any other tile.</summary>
    bool CanMoveAway(IEntity unit);

    bool IsValidUnitFeetList(int numFeet, List<IEntity> unitTiles);
    List<IEntity>? GetPathTo(IEntity unit, IEntity? from, IEntity? to);

    /// <summary>The path, which starts at the unit's main tile; null when there is none.</summary>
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

/// <summary>Changes to the search for the tiles that a unit can reach.</summary>
public struct MovementOptions
{
    /// <summary>Whether the unit walks or flies even if an effect lets it teleport.</summary>
    public bool IgnoreSpecialMovement;

    /// <summary>Whether tiles with other units count as reachable.</summary>
    public bool IgnoreUnitsOnTiles;

    /// <summary>Whether bonuses count that only enlarge the zone that the unit threatens.</summary>
    public bool IsDangerZone;

    /// <summary>Whether bonuses count even where their conditions are not met.</summary>
    public bool IgnoreBonusConditions;

    /// <summary>Replaces the unit's movement range.</summary>
    public int? OverrideRange;

    /// <summary>Replaces all range bonuses from effects.</summary>
    public RangeBonus? OverrideRangeBonus;
}

/// <summary>The additional reach that an effect gives a unit.</summary>
public struct RangeBonus
{
    /// <summary>The number of extra steps beyond the normal reach.</summary>
    public int ExtraRange;

    /// <summary>The condition for the tiles of the extra steps.</summary>
    public Func<IEntity, bool> ExtraRangeCondition;

    public int? ReduceRange;
}

/// <summary>A path over the board, described by the turn at each tile.</summary>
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

    /// <summary>Whether the tile belongs to the result. Otherwise the path only passes it.</summary>
    public bool AddToPath;
}
