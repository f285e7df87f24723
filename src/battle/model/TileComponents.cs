namespace KalnBattle;

public sealed class TileComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(TileComponent)];

    public int Elevation;
    public int Rotation;

    /// <summary>The sides that lead to a neighbour; empty when all do.</summary>
    public Edge[] Edges = [];

    public EntityId SpawnPointPlayerId;

    /// <summary>Whether moves may pass the tile but not end on it.</summary>
    public bool IsTemporary;

    public bool IsBossPlatform;
    public bool IsTerritoryTile;
    public EntityId TerritoryOwnedByPlayerId;
    public EntityId? ReservedFor;
    public bool IsHillTile;

    public override ComponentId GetComponentId() => ComponentId;

    public bool HasEdge(Edge edge) => Edges.Length == 0 || Array.IndexOf(Edges, edge) >= 0;

    public override IComponent Copy()
    {
        var copy = (TileComponent)base.Copy();
        copy.Edges = [.. Edges];
        return copy;
    }

    public override string ToString() => $"[Tile Elevation:{Elevation}]";
}

/// <summary>Where on the board a tile lies.</summary>
public sealed class PositionComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(PositionComponent)];

    public AxialCoordinate Coordinate;

    public int Column
    {
        get => Coordinate.Column;
        set => Coordinate = new(value, Row, Coordinate.Layout);
    }

    public int Row
    {
        get => Coordinate.Row;
        set => Coordinate = new(Column, value, Coordinate.Layout);
    }

    public override ComponentId GetComponentId() => ComponentId;

    public AxialCoordinate NeighbourAt(Edge direction) => Coordinate.NeighbourAt(direction);
    public int RowAt(Edge direction) => NeighbourAt(direction).Row;
    public int ColumnAt(Edge direction) => NeighbourAt(direction).Column;
    public CubeCoordinate GetCubeCoordinate() => Coordinate.ToCubeCoordinate();
    public int Distance(PositionComponent other) => GetCubeCoordinate().Distance(other.GetCubeCoordinate());

    public override string ToString() => $"[Position Column:{Column}, Row:{Row}]";
}

/// <summary>The neighbours to which a unit can step from a tile.</summary>
public sealed class ConnectivityComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(ConnectivityComponent)];

    public List<EntityId> NeighbourIds = [];

    /// <summary>The far end of the teleporter on this tile.</summary>
    public EntityId TeleportTileId;

    public override ComponentId GetComponentId() => ComponentId;

    public bool IsNeighbour(IEntity tile) => IsNeighbour(tile.Id);
    public bool IsNeighbour(EntityId neighbourTileEntityId) => NeighbourIds.Contains(neighbourTileEntityId);

    public override IComponent Copy()
    {
        var copy = (ConnectivityComponent)base.Copy();
        copy.NeighbourIds = [.. NeighbourIds];
        return copy;
    }

    public override string ToString() => "[Connectivity]";
}

/// <summary>What stands on a tile: a unit's foot, a unit, or a machine's platform.</summary>
public sealed class TileContentComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(TileContentComponent)];

    public EntityId ContentId;

    public override ComponentId GetComponentId() => ComponentId;

    public bool IsEmpty() => ContentId == EntityId.NO_ENTITY;
    public bool IsFilled() => !IsEmpty();

    public override string ToString() => $"[TileContent Content:{ContentId}]";
}

/// <summary>An effect that stops units at a tile.</summary>
public struct TileBlocker : IEquatable<TileBlocker>
{
    /// <summary>The player whose enemies are stopped. Without a player all units are stopped.</summary>
    public EntityId PlayerId;

    public EntityId EffectId;
    public TileBlockingType Type;
    public UnitAffinity? ExceptAffinity;

    /// <summary>Units with one of these traits are not stopped. The list does not change once the blocker is made.</summary>
    public List<UnitTrait>? ExceptTraits;

    /// <summary>Compares the number of excepted traits only, not the traits themselves.</summary>
    public readonly bool Equals(TileBlocker other) =>
        PlayerId == other.PlayerId && EffectId == other.EffectId && Type == other.Type &&
        ExceptAffinity == other.ExceptAffinity && ExceptTraits?.Count == other.ExceptTraits?.Count;

    public override readonly bool Equals(object? obj) => obj is TileBlocker other && Equals(other);

    public override readonly int GetHashCode()
    {
        unchecked
        {
            var hash = (int)PlayerId * 397;
            hash = (hash ^ (int)EffectId) * 397;
            hash = (hash ^ (int)Type) * 397;
            hash = (hash ^ (int)(ExceptAffinity ?? 0)) * 397;
            return hash ^ (ExceptTraits?.Count ?? 0);
        }
    }

    public override readonly string ToString() =>
        $"TileBlocker(PlayerId: {PlayerId}, EffectId: {EffectId}, Type: {Type}, ExceptAffinity: {ExceptAffinity}, " +
        $"ExceptTraits: {(ExceptTraits == null ? "" : ExceptTraits.ToStringIncludingContent())})";
}

/// <summary>Whether units can walk on a tile, and the effects that stop them.</summary>
public sealed class TileMovementComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(TileMovementComponent)];

    public WalkableType WalkableType;

    /// <summary>The effects that stop units on this tile.</summary>
    public OrderedDictionary<EntityId, TileBlocker> Blockers = [];

    public override ComponentId GetComponentId() => ComponentId;

    public override IComponent Copy()
    {
        var copy = (TileMovementComponent)base.Copy();
        copy.Blockers = new(Blockers);
        return copy;
    }

    public override string ToString() => "[TileMovement Blocked By:]";
}
