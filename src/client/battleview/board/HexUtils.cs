/*
 * Turns a tile's column, row and elevation into a world position, and adds its configured
 * elevation to its visual offset.
 */
namespace KalnClient;

/// <summary>Calculates the positions of tiles.</summary>
public static class HexUtils
{
    public static Vector3 GetTileWorldPosition(int column, int row, float elevation) => Art.TileArt.At(column, row, elevation);

    public static int GetHexVisualElevation(BoardTileVisualConfiguration tileVisuals) => tileVisuals.Configuration.Elevation + tileVisuals.Settings.ElevationOffset;
}
