using Engine;

namespace KalnClient;

/// <summary>The height above a tile's model at which units and effects stand.</summary>
public sealed class TileHeightOffset : Behaviour
{
    public float Offset;
    public OffsetByElevationEntry[] OffsetByElevation = [];

    public float GetOffset(int elevation) => Offset + (Array.Find(OffsetByElevation, entry => entry.Elevation == elevation)?.Offset ?? 0);

    public sealed class OffsetByElevationEntry
    {
        public int Elevation;
        public float Offset;
    }
}
