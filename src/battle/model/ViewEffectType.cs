namespace KalnBattle;

/// <summary>The icons that a unit shows besides those of single effects: for several effects together, or for the ground it stands on.</summary>
public enum ViewEffectType
{
    None = 0,
    GenericBuff = 1,
    GenericDebuff = 2,
    ObscuredByTerrain = 3,
    TileFire = 4,
    Shield = 5,
    TileIce = 6,
    TileContaminated = 7,
    Held = 8,
    TileWeb = 9,
}
