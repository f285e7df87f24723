using System.Diagnostics.CodeAnalysis;
using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>One amount of damage, split over health, armour and shield.</summary>
public record struct Damage(DamageProfileType DamageProfile, int HealthDamage, int ArmorDamage, int ShieldDamage)
{
    public Damage(DamageProfileType damageProfile, int healthDamage) : this(damageProfile, healthDamage, 0, 0) { }

    public readonly int GetTotal() => HealthDamage + ArmorDamage + ShieldDamage;
}

/// <summary>The range of damage of one hit.</summary>
public record struct HitDamage(int MinDamage, int MaxDamage, int? CapDamage)
{
    public HitDamage(int damage) : this(damage, damage, null) { }

    public HitDamage(int minDamage, int? maxDamage, int? capDamage) : this(minDamage, maxDamage ?? minDamage, capDamage) { }

    /// <summary>Draws a number only when there is a choice. A maximum below the minimum counts as the minimum. The cap is not applied here.</summary>
    public readonly int GetDamage(IPseudoRNG random) =>
        MinDamage == MaxDamage ? MinDamage : random.Next(MinDamage, Math.Max(MinDamage, MaxDamage) + 1);
}

/// <summary>Damage kept for later processing.</summary>
public record struct LeftOverDamage(Damage Damage, DamageSource Source, bool WasAlreadyDead);

public record struct AttackHit(int Damage, DamageProfileType DamageProfile, bool Discarded)
{
    /// <summary>The bonuses that made the hit stronger or weaker, such as high ground. Null for the damage of abilities, which has none.</summary>
    /// <remarks>Only for display: the battle does not depend on them.</remarks>
    [JsonIgnore] public List<DamageBonus>? Modifiers;
}

/// <summary>A direction on the board and a number of tiles.</summary>
public record struct KalnVector(Edge Direction, int Length)
{
    public static readonly KalnVector ZERO = default;
}

/// <summary>
/// The tiles that a unit stands on, the main one first. Positions with the same tiles are equal in any order; a
/// position also equals its main tile, and a list of its tiles.
/// </summary>
public readonly struct UnitPosition : IEquatable<UnitPosition>
{
    public List<IEntity>? Tiles { get; }

    public UnitPosition(IEntity? tile) => Tiles = tile == null ? [] : [tile];

    /// <summary>Keeps the list itself, not a copy.</summary>
    public UnitPosition(List<IEntity>? tiles) => Tiles = tiles;

    public static UnitPosition NullPosition() => new((IEntity?)null);

    public static implicit operator UnitPosition(List<IEntity> tiles) => new(tiles);

    public IEntity? MainTile => Tiles is { Count: > 0 } ? Tiles[0] : null;

    public bool IsEmpty() => MainTile == null;

    public bool Equals(UnitPosition other) => SameTiles(Tiles, other.Tiles);

    public override bool Equals(object? obj) => obj switch
    {
        IEntity tile => ReferenceEquals(tile, MainTile),
        List<IEntity> tiles => SameTiles(Tiles, tiles),
        UnitPosition other => Equals(other),
        _ => false,
    };

    public static bool operator ==(UnitPosition position, UnitPosition other) => position.Equals(other);
    public static bool operator !=(UnitPosition position, UnitPosition other) => !position.Equals(other);
    public static bool operator ==(UnitPosition position, object? other) => position.Equals(other);
    public static bool operator !=(UnitPosition position, object? other) => !position.Equals(other);

    /// <summary>Depends on the order of the tiles, unlike equality. Sets of positions have always kept both orders.</summary>
    public override int GetHashCode()
    {
        if (Tiles is not { Count: > 0 }) return 0;
        var hash = (int)Tiles[0].Id;
        for (var i = 1; i < Tiles.Count; i++) hash = unchecked(hash * 397) ^ (int)Tiles[i].Id;
        return hash;
    }

    private static bool SameTiles(List<IEntity>? tiles, List<IEntity>? others)
    {
        var count = tiles?.Count ?? 0;
        if (count != (others?.Count ?? 0)) return false;
        for (var i = 0; i < count; i++)
        {
            var id = tiles![i].Id;
            if (id != others![i].Id && Occurrences(tiles, id) != Occurrences(others, id)) return false;
        }
        return true;
    }

    private static int Occurrences(List<IEntity> tiles, EntityId id)
    {
        var occurrences = 0;
        foreach (var tile in tiles)
            if (tile.Id == id)
                occurrences++;
        return occurrences;
    }
}

/// <summary>As <see cref="UnitPosition"/>, by the ids of the tiles.</summary>
public readonly struct UnitPositionId : IEquatable<UnitPositionId>
{
    public List<EntityId>? TileIds { get; }

    public UnitPositionId(List<IEntity> tiles) => TileIds = tiles.ConvertAll(tile => tile.Id);

    public UnitPositionId(UnitPosition position) : this(position.Tiles ?? []) { }

    public EntityId? MainTileId => TileIds is { Count: > 0 } ? TileIds[0] : null;

    public bool Equals(UnitPositionId other) => SameTiles(TileIds, other.TileIds);

    public override bool Equals(object? obj) => obj switch
    {
        EntityId tileId => MainTileId == tileId,
        List<EntityId> tileIds => SameTiles(TileIds, tileIds),
        UnitPositionId other => Equals(other),
        _ => false,
    };

    public static bool operator ==(UnitPositionId position, UnitPositionId other) => position.Equals(other);
    public static bool operator !=(UnitPositionId position, UnitPositionId other) => !position.Equals(other);
    public static bool operator ==(UnitPositionId position, object? other) => position.Equals(other);
    public static bool operator !=(UnitPositionId position, object? other) => !position.Equals(other);

    public override int GetHashCode()
    {
        if (TileIds is not { Count: > 0 }) return 0;
        var hash = (int)TileIds[0];
        for (var i = 1; i < TileIds.Count; i++) hash = unchecked(hash * 397) ^ (int)TileIds[i];
        return hash;
    }

    private static bool SameTiles(List<EntityId>? ids, List<EntityId>? others)
    {
        var count = ids?.Count ?? 0;
        if (count != (others?.Count ?? 0)) return false;
        for (var i = 0; i < count; i++)
            if (ids![i] != others![i] && Occurrences(ids, ids[i]) != Occurrences(others, ids[i]))
                return false;
        return true;
    }

    private static int Occurrences(List<EntityId> ids, EntityId id)
    {
        var occurrences = 0;
        foreach (var other in ids)
            if (other == id)
                occurrences++;
        return occurrences;
    }
}

public static class UnitPositionExtensions
{
    public static UnitPosition ToUnitPosition(this List<IEntity> tiles) => new(tiles);

    /// <summary>Stricter than equality: the main tile, and with it all directions, must be the same.</summary>
    public static bool HasSameTilesInOrder(this UnitPosition position, UnitPosition other)
    {
        List<IEntity>? tiles = position.Tiles, others = other.Tiles;
        var count = tiles?.Count ?? 0;
        if (count != (others?.Count ?? 0)) return false;
        for (var i = 0; i < count; i++)
            if (tiles![i].Id != others![i].Id)
                return false;
        return true;
    }

    /// <summary>A position for each tile, equal ones once.</summary>
    public static OrderedSet<UnitPosition> ToUnitPositionList(this List<IEntity> tiles)
    {
        var positions = new OrderedSet<UnitPosition>(tiles.Count);
        foreach (var tile in tiles) positions.Add(new(tile));
        return positions;
    }

    public static List<IEntity> ToTileList(this UnitPositionId positionId, IMatchState state) => state.Get(positionId.TileIds ?? []);

    public static UnitPosition ToUnitPosition(this UnitPositionId positionId, IMatchState state) =>
        new(positionId.ToTileList(state));
}

/// <summary>What an operation or a behaviour did, summed up over its steps.</summary>
public struct OperationResult
{
    public int TotalDamage;
    public int TotalHeal;
    public int TotalArmorRepair;
    public int TotalCrits;

    /// <summary>Null until a unit is spawned.</summary>
    public List<IEntity>? SpawnedUnits;

    public int TotalStatChange;
    public int RemovedUnitEffects;

    /// <summary>Whether the steps that follow are skipped.</summary>
    public bool Stop;

    public bool DidCrit;
    public bool DidBlock;

    /// <summary>The blocks that failed; null until one does.</summary>
    public List<EntityId>? FailedBlockIds;

    public int TotalDamageBeforeTransfer;
    public int BaseDamage;
    public int TotalHealthDamageBeforeTransfer;

    /// <summary>Adds the other result to this one, which takes over the other's lists where it has none.</summary>
    public void Combine(OperationResult other)
    {
        TotalDamage += other.TotalDamage;
        TotalHeal += other.TotalHeal;
        TotalArmorRepair += other.TotalArmorRepair;
        TotalCrits += other.TotalCrits;
        TotalStatChange += other.TotalStatChange;
        RemovedUnitEffects += other.RemovedUnitEffects;
        TotalDamageBeforeTransfer += other.TotalDamageBeforeTransfer;
        BaseDamage += other.BaseDamage;
        TotalHealthDamageBeforeTransfer += other.TotalHealthDamageBeforeTransfer;
        Stop |= other.Stop;
        DidCrit |= other.DidCrit;
        DidBlock |= other.DidBlock;
        Join(ref SpawnedUnits, other.SpawnedUnits);
        Join(ref FailedBlockIds, other.FailedBlockIds);
    }

    public void AddFailedBlockIds(List<EntityId>? ids)
    {
        if (ids is { Count: > 0 }) (FailedBlockIds ??= []).AddRange(ids);
    }

    private static void Join<T>([NotNullIfNotNull(nameof(others))] ref List<T>? own, List<T>? others)
    {
        if (own == null) own = others;
        else if (others != null) own.AddRange(others);
    }
}
