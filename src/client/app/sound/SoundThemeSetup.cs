using KalnClient.Boards;
using KalnCore;

namespace KalnClient;

/// <summary>A background sound for boards with a certain share of some tiles.</summary>
public sealed class AmbienceConfig
{
    public SoundEvent? ambience;
    public string tileType = "";

    /// <summary>The least share from 0 to 1. If a board reaches several of them, the highest one is used.</summary>
    public float fractionThreshold;

    /// <summary>The styles of the tiles; empty for any.</summary>
    public int[] tileStyles = [];

    /// <summary>The names of tiles that cause this sound by themselves.</summary>
    public string[] tileNameOverrides = [];
}

/// <summary>The sounds of steps. They are chosen by the tile's variation, or else by its type or its style.</summary>
public sealed class FootstepConfig
{
    public Dictionary<int, SoundEvent> defaultStyles = [];
    public Dictionary<string, SoundEvent> types = [];
    public Dictionary<(string TileType, int Variation), SoundEvent> typeVariations = [];
}

/// <summary>An echo for boards with a certain share of tiles of a style.</summary>
public sealed class ReverbConfig
{
    public string reverbState = "";
    public int style;

    /// <summary>The least share from 0 to 1.</summary>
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

    /// <summary>The echoes, of which the first one is used whose share the board reaches.</summary>
    public List<ReverbConfig> reverbConfigs = [];
}

/// <summary>Chooses the music, the background sound and the steps for a battle's board.</summary>
public sealed class SoundThemeSetup(List<SoundThemeConfig> themeConfigs)
{
    private const float MuchWater = 0.25f;
    private static readonly string[] _waterTiles = ["Water", "DeepWater", "Swamp", "ShallowWater"], _woodTiles = ["Bridge", "Barricade", "Trench"];

    /// <summary>The themes with their sounds.</summary>
    public static SoundThemeSetup Default { get; } = new([.. Enum.GetValues<Theme>().Select(Create)]);

    /// <summary>Whether the share of the tiles that determine the sounds is logged.</summary>
    public bool debugLog;

    /// <summary>Returns the sounds of a theme, or those of the first one if it has none.</summary>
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

    /// <summary>Returns the echo, which depends on the playable tiles in the visible columns.</summary>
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

    /// <summary>The share of the tiles in the playable columns.</summary>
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

    /// <summary>Null for units that don't touch the ground.</summary>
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
