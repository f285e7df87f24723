namespace KalnClient;

/// <summary>Where tiles lie.</summary>
public static class HexUtils
{
    /// <summary>Columns are 3 apart; odd ones are shifted by half a row.</summary>
    public static Vector3 GetTileWorldPosition(int column, int row, float elevation) =>
        new(3 * column, elevation, Art.TileArt.Row * row + (column & 1) * Art.TileArt.Row / 2);

    public static int GetHexVisualElevation(BoardTileVisualConfiguration tileVisuals) => tileVisuals.Configuration.Elevation + tileVisuals.Settings.ElevationOffset;
}
