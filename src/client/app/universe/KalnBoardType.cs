using Engine;
using KalnClient.Boards;

namespace KalnClient;

public enum KalnBoardObjectKey { Height = 0, Width = 1, WaveSize = 2 }

/// <summary>What one board looks like.</summary>
public sealed class KalnBoardType : Asset
{
    public Theme Theme;

    /// <summary>Which scenery surrounds the board.</summary>
    public int VignetteVariant;

    /// <summary>Of everything that is shown; the playable range lies within.</summary>
    public int Height, Width;
    public int PlayableMinCol, PlayableMaxCol, PlayableMinRow, PlayableMaxRow;

    /// <summary>The baked light is out of date and not shown.</summary>
    public bool NeedsLightmapRebaking;
    public Action<bool>? NeedsLightmapRebakingUpdatedEvent;
    public int MayaHexTileFileIndex, MayaLightingFileIndex, MayaGameGrassFileIndex = 1;
    public bool Has1HexPlatformSize, Has7HexPlatformSize;

    /// <summary>One entry a column.</summary>
    public BoardTilesVisualConfiguration[] VisualTiles = [];
    public List<LevelObject> ObjectsToInstantiate = [];

    public bool NeedsLightmapRebakingProperty
    {
        get => NeedsLightmapRebaking;
        set
        {
            NeedsLightmapRebaking = value;
            NeedsLightmapRebakingUpdatedEvent?.Invoke(value);
        }
    }

    /// <summary>An object that only this board has.</summary>
    public sealed class LevelObject
    {
        public string AssetName = "";
        public List<KeyValue> Parameters = [];
    }

    public sealed class KeyValue
    {
        public KalnBoardObjectKey Key;
        public string Value = "";
    }

    /// <summary>The number of tiles that a boss stands on.</summary>
    public int GetEffectiveBossPlatformSize() => Has1HexPlatformSize ? 1 : Has7HexPlatformSize ? 7 : 3;
    public void SetEffectiveBossPlatformSize(int size) => (Has1HexPlatformSize, Has7HexPlatformSize) = (size == 1, size == 7);

    /// <summary>Translates the numbers of former source files.</summary>
    public void FixGrassIndex() => MayaGameGrassFileIndex = MayaGameGrassFileIndex switch { 10 => 2, 9 => 1, _ => 0 };
}

/// <summary>Adapts an object of a board to that board.</summary>
public interface ILevelSpecificObjectInitializer
{
    void SetupFromParameters(List<KalnBoardType.KeyValue> parameters);
}
