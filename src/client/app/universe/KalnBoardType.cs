using Engine;
using KalnClient.Boards;

namespace KalnClient;

public enum KalnBoardObjectKey { Height = 0, Width = 1, WaveSize = 2, Arrangement = 3 }

/// <summary>The look of a board.</summary>
public sealed class KalnBoardType : Asset
{
    public Theme Theme;

    /// <summary>The variation of the scenery around the board.</summary>
    public int VignetteVariant;

    /// <summary>The size of the whole visible area, which includes the playable one.</summary>
    public int Height, Width;
    public int PlayableMinCol, PlayableMaxCol, PlayableMinRow, PlayableMaxRow;

    /// <summary>Whether the lightmap is outdated and therefore not shown.</summary>
    public bool NeedsLightmapRebaking;
    public Action<bool>? NeedsLightmapRebakingUpdatedEvent;
    public int MayaHexTileFileIndex, MayaLightingFileIndex, MayaGameGrassFileIndex = 1;
    public bool Has1HexPlatformSize, Has7HexPlatformSize;

    /// <summary>One entry for each column.</summary>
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

    /// <summary>An object that belongs only to this board.</summary>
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

    /// <summary>Converts the numbers of old source files.</summary>
    public void FixGrassIndex() => MayaGameGrassFileIndex = MayaGameGrassFileIndex switch { 10 => 2, 9 => 1, _ => 0 };
}

/// <summary>Adjusts an object to its board.</summary>
public interface ILevelSpecificObjectInitializer
{
    void SetupFromParameters(List<KalnBoardType.KeyValue> parameters);
}
