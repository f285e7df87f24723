using KalnCore;

namespace KalnBattle;

/// <summary>The tiles that a unit or a whole side threatens.</summary>
public sealed class ZoneOfTerror
{
    /// <summary>The unit; null for a whole side.</summary>
    public IEntity? Unit;

    /// <summary>The tiles in reach of normal attacks.</summary>
    public OrderedSet<IEntity>? AttackableTilesNormal;

    /// <summary>The tiles in reach of other abilities.</summary>
    public OrderedSet<IEntity>? AttackableTilesSpecial;

    public OrderedSet<IEntity>? MovableTiles;

    /// <summary>Where the unit can stand when it strikes; null when it needs no room for that, as machines do, or when that isn't known.</summary>
    public Footholds? Footholds;

    public bool Reaches(IEntity tile) => AttackableTilesNormal?.Contains(tile) == true || AttackableTilesSpecial?.Contains(tile) == true;

    /// <summary>Adds the tiles of another zone. A missing set is taken over without copying it.</summary>
    public void Merge(ZoneOfTerror result)
    {
        Merge(ref AttackableTilesNormal, result.AttackableTilesNormal);
        Merge(ref AttackableTilesSpecial, result.AttackableTilesSpecial);
        Merge(ref MovableTiles, result.MovableTiles);
        // A whole side has none, and those of its units must stay as they are.
        if (Unit == null) return;
        if (Footholds == null) Footholds = result.Footholds;
        else if (result.Footholds != null && result.Footholds != Footholds) Footholds.Add(result.Footholds);
    }

    private static void Merge(ref OrderedSet<IEntity>? tiles, OrderedSet<IEntity>? others)
    {
        if (tiles == null) tiles = others;
        else if (others != null && others != tiles) tiles.AddRange(others);
    }
}
