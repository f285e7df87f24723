using KalnClient.Boards;
using KalnCore;

namespace KalnClient;

/// <summary>An ambience for boards of which a tile makes up some share.</summary>
public sealed class AmbienceConfig
{
    public SoundEvent? ambience;
    public string tileType = "";

    /// <summary>From 0 to 1. The highest one that a board reaches wins.</summary>
    public float fractionThreshold;

    /// <summary>Any when empty.</summary>
    public int[] tileStyles = [];

    /// <summary>Names of tiles that call for this ambience wherever they lie.</summary>
    public string[] tileNameOverrides = [];
}

/// <summary>What steps sound like: by the tile's variation, else by its type, else by its style.</summary>
public sealed class FootstepConfig
{
    public Dictionary<int, SoundEvent> defaultStyles = [];
    public Dictionary<string, SoundEvent> types = [];
    public Dictionary<(string TileType, int Variation), SoundEvent> typeVariations = [];
}

/// <summary>How a board echoes of which tiles of a style make up some share.</summary>
public sealed class ReverbConfig
{
    public string reverbState = "";
    public int style;

    /// <summary>From 0 to 1.</summary>
    public float threshold;
}

public sealed class MusicConfig
{
    public StoppableSound? generalMusic2;
}

public sealed class SoundThemeConfig
{
    public Theme theme;
    public MusicConfig musicConfig = new();
    public SoundEvent? defaultAmbience;
    public List<AmbienceConfig> ambienceConfig = [];
    public FootstepConfig footstepConfig = new();
    public string defaultReverbState = "";

    /// <summary>The first one that a board reaches holds.</summary>
    public List<ReverbConfig> reverbConfigs = [];
}

/// <summary>Picks music, ambience and steps that fit a battle's board.</summary>
public sealed class SoundThemeSetup(List<SoundThemeConfig> themeConfigs)
{
    private const float MuchWater = 0.25f;
    private static readonly string[] _waterTiles = ["Water", "DeepWater", "Swamp", "ShallowWater"], _woodTiles = ["Bridge", "Barricade", "Trench"];

    /// <summary>The themes with the sounds that are made for them.</summary>
    public static SoundThemeSetup Default { get; } = new([.. Enum.GetValues<Theme>().Select(Create)]);

    /// <summary>Tells how much of a board has the ground that decides about its sounds.</summary>
    public bool debugLog;

    /// <summary>The first theme stands in for one without sounds of its own.</summary>
    public SoundThemeConfig? GetConfig(Theme theme)
    {
        if (themeConfigs.Find(config => config.theme == theme) is { } own) return own;
        if (themeConfigs.Count > 0) Warn($"Could not find sound theme config for {theme}, using default: {themeConfigs[0].theme}");
        return themeConfigs.FirstOrDefault();
    }

    public StoppableSound? GetMusic(Theme theme)
    {
        if (GetConfig(theme) is { } config) return config.musicConfig.generalMusic2;
        Warn($"Could not find music config for theme: {theme}");
        return null;
    }

    public SoundEvent? GetAmbience(KalnBoardType board)
    {
        if (GetConfig(board.Theme) is not { } config) return null;
        var (best, threshold) = (config.defaultAmbience, 0f);
        foreach (var entry in config.ambienceConfig)
        {
            if (HasTileNameOverride(entry.tileNameOverrides, board)) return entry.ambience;
            var fraction = GetAmountOfTilesByType(entry.tileType, entry.tileStyles, board);
            if (debugLog) Warn($"Fraction of water tiles: {(int)(fraction * 100)}%");
            if (fraction >= entry.fractionThreshold && entry.fractionThreshold > threshold) (best, threshold) = (entry.ambience, entry.fractionThreshold);
        }
        return best;
    }

    /// <summary>Of the playable rows of some columns.</summary>
    public string? GetReverb(KalnBoardType board, int minVisibleCol, int maxVisibleCol)
    {
        if (GetConfig(board.Theme) is not { } config)
        {
            Warn($"Could not find reverb config for theme {board.Theme}");
            return null;
        }
        Dictionary<int, int> styles = [];
        var total = 0;
        for (var column = int.Max(0, minVisibleCol); column <= int.Min(maxVisibleCol, board.VisualTiles.Length - 1); column++)
        {
            var tiles = board.VisualTiles[column].Tile;
            for (var row = int.Max(0, board.PlayableMinRow); row <= int.Min(board.PlayableMaxRow, tiles.Length - 1); row++)
            {
                styles[tiles[row].Style] = styles.GetValueOrDefault(tiles[row].Style) + 1;
                total++;
            }
        }
        return config.reverbConfigs.Find(entry => styles.TryGetValue(entry.style, out var count) && count / (float)total >= entry.threshold)?.reverbState ?? config.defaultReverbState;
    }

    public bool HasTileNameOverride(string[] tileNameOverrides, KalnBoardType board) =>
        tileNameOverrides.Length > 0 && GetPlayableTiles(board).Any(tile => Array.Exists(tileNameOverrides, name => name.Trim() == tile.Name));

    /// <summary>As a share of the playable columns.</summary>
    public float GetAmountOfTilesByType(string tileType, int[] tileStyles, KalnBoardType board)
    {
        var (total, matching) = (0, 0);
        foreach (var tile in GetPlayableTiles(board))
        {
            total++;
            if (tile.Configuration.TileId == tileType && (tileStyles.Length == 0 || tileStyles.Contains(tile.Style))) matching++;
        }
        if (debugLog) Warn($"Tile count: {matching}");
        return total == 0 ? 0 : matching / (float)total;
    }

    /// <summary>Nothing for those who do not touch the ground.</summary>
    public SoundEvent? GetUnitMovementSound(UnitMovementType movementType, int tileStyle, string tileType, int tileVariation, Theme theme)
    {
        if (movementType == UnitMovementType.Levitating || GetConfig(theme)?.footstepConfig is not { } steps) return null;
        return steps.typeVariations.GetValueOrDefault((tileType, tileVariation)) ?? steps.types.GetValueOrDefault(tileType)
            ?? steps.defaultStyles.GetValueOrDefault(tileStyle);
    }

    private static IEnumerable<BoardTileVisualConfiguration> GetPlayableTiles(KalnBoardType board)
    {
        for (var column = int.Max(0, board.PlayableMinCol); column <= int.Min(board.PlayableMaxCol, board.VisualTiles.Length - 1); column++)
        {
            foreach (var tile in board.VisualTiles[column].Tile) yield return tile;
        }
    }

    private static SoundThemeConfig Create(Theme theme)
    {
        var name = char.ToUpperInvariant(theme.ToString()[0]) + theme.ToString()[1..];
        SoundThemeConfig config = new() { theme = theme, musicConfig = new() { generalMusic2 = StoppableSound.Music("music" + name) }, defaultAmbience = Event("ambience" + name), defaultReverbState = name };
        foreach (var water in _waterTiles) config.ambienceConfig.Add(new() { ambience = Event("ambienceWater"), tileType = water, fractionThreshold = MuchWater });
        foreach (var tile in _waterTiles) config.footstepConfig.types.Add(tile, Event("stepWater"));
        foreach (var tile in _woodTiles) config.footstepConfig.types.Add(tile, Event("stepWood"));
        for (var style = 0; style < 10; style++) config.footstepConfig.defaultStyles.Add(style, Event("step" + name));
        return config;
    }

    private static SoundEvent Event(string name) => new() { Name = name, wwiseEvent = name };
    private static void Warn(string message) => KalnViewLogger.Log(message, LogTopic.Audio, LogLevel.Warning);
}
