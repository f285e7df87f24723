using KalnCore;

namespace KalnBattle;

/// <summary>The tiles that a unit, or one side, threatens.</summary>
public sealed class ZoneOfTerror
{
    /// <summary>None for a whole side.</summary>
    public IEntity? Unit;

    /// <summary>What normal attacks reach.</summary>
    public OrderedSet<IEntity>? AttackableTilesNormal;

    /// <summary>What other abilities reach.</summary>
    public OrderedSet<IEntity>? AttackableTilesSpecial;

    public OrderedSet<IEntity>? MovableTiles;

    public bool Reaches(IEntity tile) => AttackableTilesNormal?.Contains(tile) == true || AttackableTilesSpecial?.Contains(tile) == true;

    /// <summary>Adds the other's tiles. Where this zone has no set yet it takes over the other's.</summary>
    public void Merge(ZoneOfTerror result)
    {
        Merge(ref AttackableTilesNormal, result.AttackableTilesNormal);
        Merge(ref AttackableTilesSpecial, result.AttackableTilesSpecial);
        Merge(ref MovableTiles, result.MovableTiles);
    }

    private static void Merge(ref OrderedSet<IEntity>? tiles, OrderedSet<IEntity>? others)
    {
        if (tiles == null) tiles = others;
        else if (others != null && others != tiles) tiles.AddRange(others);
    }
}
