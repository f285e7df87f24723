namespace KalnBattle;

/// <summary>A tile to add to the board.</summary>
public struct AddTileConfig
{
    public string TileId;
    public int Elevation;

    /// <summary>The rotation in sixths of a full turn.</summary>
    public int Rotation;

    public int Column;
    public int Row;

    /// <summary>The player whose units may start on the tile; null for a tile that is no spawn point.</summary>
    public PlayerId? SpawnPointPlayerId;

    public bool IsTemporary;
    public bool IsBossPlatform;
    public bool IsTerritory;
    public bool IsHill;
}
