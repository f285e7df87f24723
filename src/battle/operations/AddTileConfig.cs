namespace KalnBattle;

/// <summary>A tile to add to the board.</summary>
public struct AddTileConfig
{
    public string TileId;
    public int Elevation;

    /// <summary>In sixths of a turn.</summary>
    public int Rotation;

    public int Column;
    public int Row;

    /// <summary>The player who may start here.</summary>
    public PlayerId? SpawnPointPlayerId;

    public bool IsTemporary;
    public bool IsBossPlatform;
    public bool IsTerritory;
    public bool IsHill;
}
