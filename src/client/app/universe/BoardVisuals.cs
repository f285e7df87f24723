using Engine;
using KalnBattle;

namespace KalnClient;

public enum TileAddOnType { BrokenIce = 0 }

public sealed class TileAddOn
{
    public TileAddOnType Type;
    public SceneObject? Prefab;
}

/// <summary>The look of a type of tile.</summary>
public sealed class KalnVisualTileConfiguration : Asset
{
    public TileConfiguration Configuration = new();

    /// <summary>Shown when a unit steps on the tile.</summary>
    public SceneObject? FlyoutTextIfUnitStepsOn;
    public List<TileAddOn> AddOns = [];

    public new string Id => Configuration.Id;
}

/// <summary>A column of the visible tiles.</summary>
public sealed class BoardTilesVisualConfiguration
{
    public BoardTileVisualConfiguration[] Tile = [];
}

/// <summary>A visible tile. Some of them belong to the battle's board.</summary>
public sealed class BoardTileVisualConfiguration
{
    public bool IsPlayable;

    /// <summary>Whether the tile looks unplayable although it belongs to the battle's board.</summary>
    public bool ForceUnplayable;
    public int LogicalColumn, LogicalRow;
    public int Style;

    /// <summary>The number from 0, while the names of models count from 1.</summary>
    public int Variation;

    /// <summary>Whether there is no tile here.</summary>
    public bool IsDeleted;
    public BoardTileParent Parent = new();
    public List<TileEdge> Edges = [];
    public BoardTileConfiguration Configuration = new();
    public BridgeConfiguration BridgeConfiguration;
    public List<PropConfiguration> Props = [];
    public bool HasProps() => Props is { Count: > 0 };
    public TileVisualSettings Settings;

    public string Name => NamingConventions.Board.HexTileName(Configuration.TileId, Style, Variation);
    public bool HasBridge() => !string.IsNullOrEmpty(BridgeConfiguration.TileId);
}

public sealed class BoardTileParent
{
    public int Column = -1, Row = -1;
}

/// <summary>The decoration at an edge of a tile.</summary>
public sealed class TileEdge
{
    public string Direction = "";
    public List<CurtainElement> EdgeElements = [];
}

public sealed class CurtainElement
{
    public string name = "";
    public float XPositionOffset, YPositionOffset, ZPositionOffset;

    /// <summary>In degrees.</summary>
    public float YRotation;
    public bool WaterFallFlip;
}

public struct BridgeConfiguration
{
    /// <summary>Empty without a bridge.</summary>
    public string? TileId;
    public int Elevation;

    /// <summary>The rotation in steps of 60 degrees.</summary>
    public int Rotation;
    public int Style, Variation;
}

public sealed class PropConfiguration
{
    /// <inheritdoc cref="BridgeConfiguration.Rotation"/>
    public int Rotation;
    public string Name = "";
}

public struct TileVisualSettings
{
    /// <summary>The addition to the height of the collider.</summary>
    public float YOffset;

    /// <summary>The addition to the elevation of the model.</summary>
    public int ElevationOffset;
}
