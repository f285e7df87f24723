namespace KalnBattle;

/// <summary>What a unit shows beside its effects: several of them taken together, or where it stands.</summary>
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
