using KalnCore;

namespace KalnBattle;

/// <summary>A rectangle of hexagonal tiles, with what stands on it at the start.</summary>
public class BattleConfigBoardConfiguration
{
    public string? Id;
    public int Width;
    public int Height;
    /// <summary>The columns of the board.</summary>
    public BoardTilesConfiguration[] Tiles = [];
    /// <summary>The alternative placements, of which a battle uses one.</summary>
    public List<SpawnPointSetConfiguration> SpawnPointSets = [];
    public List<BossPlatform> BossPlatforms = [];
    public int TreasureBeachWaveHeight;

    public BattleConfigBoardConfiguration() { }

    public BattleConfigBoardConfiguration(string? id, int width, int height, BoardTilesConfiguration[] tiles,
        List<SpawnPointSetConfiguration> spawnPointSets, List<BossPlatform> bossPlatforms, int treasureBeachWaveHeight)
    {
        (Id, Width, Height, Tiles) = (id, width, height, tiles);
        (SpawnPointSets, BossPlatforms, TreasureBeachWaveHeight) = (spawnPointSets, bossPlatforms, treasureBeachWaveHeight);
    }

    /// <summary>The complete platforms, in a new list.</summary>
    public List<BossPlatform> GetValidBossPlatforms() => BossPlatform.GetComplete(BossPlatforms);
}

/// <summary>Editable content that a battle takes over in a plain form.</summary>
public abstract class BattleConfigurationAsset<T>
{
    public abstract T GetBattleConfigVersion();
}

/// <summary>A board as it is edited and loaded.</summary>
public class BoardConfiguration : BattleConfigurationAsset<BattleConfigBoardConfiguration>
{
    public string Id = null!;
    public int Width;
    public int Height;
    /// <inheritdoc cref="BattleConfigBoardConfiguration.Tiles"/>
    public BoardTilesConfiguration[] Tiles = null!;
    public List<SpawnPointSetConfiguration> SpawnPointSets = [];
    public List<BossPlatform> BossPlatforms = [];
    public int TreasureBeachWaveHeight;

    [Newtonsoft.Json.JsonIgnore] public bool IsBossBoard => BossPlatforms is { Count: > 0 };

    /// <inheritdoc cref="BattleConfigBoardConfiguration.GetValidBossPlatforms"/>
    public List<BossPlatform> GetValidBossPlatforms() => BossPlatform.GetComplete(BossPlatforms);

    /// <summary>The first set with special tiles for the rules; -1 when none has any.</summary>
    public bool TryGetSpawnpointSetForRuleset(SyncPvpRuleSet ruleSet, out int spawnPointSetIndex)
    {
        spawnPointSetIndex = SpawnPointSets.FindIndex(set => set.GameModeTiles.Exists(tiles => tiles.GameMode == ruleSet));
        return spawnPointSetIndex >= 0;
    }

    public BoardTileConfiguration? GetTile(int col, int row) =>
        (uint)col < (uint)Tiles.Length && (uint)row < (uint)Tiles[col].Tile.Length ? Tiles[col].Tile[row] : null;

    /// <summary>Whether the first group has a position for a machine of war; also true for a set without groups.</summary>
    public bool HasMachineOfWarPosition(int spawnPointSetIndex) => HasPosition(SpawnPointSets[spawnPointSetIndex].SpawnPointGroups.FirstOrDefault());

    public bool HasMachineOfWarPosition(int spawnPointSetIndex, TeamId teamId) =>
        HasPosition(SpawnPointSets[spawnPointSetIndex].GroupForPlayer(teamId, TeamPlayerIndex.Player1));

    /// <summary>Shares the tiles, platforms and spawn points, but not the lists of sets and groups.</summary>
    public override BattleConfigBoardConfiguration GetBattleConfigVersion() =>
        new(Id, Width, Height, Tiles, SpawnPointSets.ConvertAll(set => set.Copy()), BossPlatforms, TreasureBeachWaveHeight);

    private static bool HasPosition(SpawnPointGroupConfiguration? group) => group is not { MachineOfWarPosition: MachineOfWarPosition.None };
}

/// <summary>A column of the board.</summary>
public class BoardTilesConfiguration
{
    /// <summary>The tiles of the column, one for each row.</summary>
    public BoardTileConfiguration[] Tile = [];
}

public class BoardTileConfiguration
{
    /// <summary>The tile's type.</summary>
    public string TileId = null!;
    public int Elevation;
    /// <summary>In sixths of a full turn.</summary>
    public int Rotation;
    /// <summary>Whether the board has a hole here instead of a tile.</summary>
    public bool ForceUnplayable;
}

/// <summary>A tile type.</summary>
public class BattleConfigTileConfiguration
{
    public string Id = null!;
    public List<TriggeredAbilityType> TriggeredAbilities = [];
    public WalkableType WalkableType;
    /// <summary>The open sides before rotation; empty when all are.</summary>
    public Edge[] Edges = [];

    public BattleConfigTileConfiguration() { }

    public BattleConfigTileConfiguration(string id, List<TriggeredAbilityType> triggeredAbilities, WalkableType walkableType, Edge[] edges) =>
        (Id, TriggeredAbilities, WalkableType, Edges) = (id, triggeredAbilities, walkableType, edges);
}

/// <summary>A tile type as it is edited and loaded.</summary>
public class TileConfiguration : BattleConfigurationAsset<BattleConfigTileConfiguration>
{
    public string Id = null!;
    public List<TriggeredAbilityType> TriggeredAbilities = [];
    public WalkableType WalkableType;
    /// <inheritdoc cref="BattleConfigTileConfiguration.Edges"/>
    public Edge[] Edges = [];

    public override BattleConfigTileConfiguration GetBattleConfigVersion() => new(Id, TriggeredAbilities, WalkableType, Edges);
}

/// <summary>Tiles on which a boss can stand.</summary>
public class BossPlatform
{
    public const int DEFAULT_SIZE = 3;

    public int Size = DEFAULT_SIZE;
    /// <summary>The tiles in the order in which they become the boss's feet; the first is the main tile.</summary>
    public List<BattleConfigPosition> Tiles = new(DEFAULT_SIZE);
    /// <summary>Whether the boss may start on this platform.</summary>
    public bool InitialSpawnPosition;
    /// <summary>The boss's facing in sixths of a full turn; -1 for none.</summary>
    public int Direction = -1;

    [Newtonsoft.Json.JsonIgnore] public bool IsComplete => Tiles?.Count == Size;

    internal static List<BossPlatform> GetComplete(List<BossPlatform>? platforms) => platforms?.FindAll(platform => platform.IsComplete) ?? [];
}

/// <summary>Where everything stands at the start of a battle.</summary>
public class SpawnPointSetConfiguration
{
    public List<SpawnPointGroupConfiguration> SpawnPointGroups = [];
    public List<TileEffectSpawnPointConfiguration> TileEffectSpawnPoints = [];
    public List<GameModeTilesConfiguration> GameModeTiles = [];
    public bool OverrideDeploymentCameraZ;
    public int DeploymentCameraZ;

    public SpawnPointGroupConfiguration? GroupForPlayer(TeamId teamId, TeamPlayerIndex playerNr)
    {
        TeamWithPlayerIndex slot = teamId.GetTeamWithPlayerIndex(playerNr);
        return SpawnPointGroups.Find(group => group.TeamWithPlayerIndex == slot);
    }

    public NullableRef<GameModeTilesConfiguration> GetSpecialTilesConfig(SyncPvpRuleSet ruleSet) => GameModeTiles.Find(tiles => tiles.GameMode == ruleSet);

    internal SpawnPointSetConfiguration Copy() => new()
    {
        SpawnPointGroups = SpawnPointGroups.ConvertAll(group => group.Copy()),
        TileEffectSpawnPoints = [.. TileEffectSpawnPoints],
        GameModeTiles = [.. GameModeTiles],
        OverrideDeploymentCameraZ = OverrideDeploymentCameraZ,
        DeploymentCameraZ = DeploymentCameraZ,
    };
}

/// <summary>The spawn points of one player, in the order in which predefined units take them.</summary>
public class SpawnPointGroupConfiguration
{
    public TeamWithPlayerIndex TeamWithPlayerIndex;
    public MachineOfWarPosition MachineOfWarPosition;
    public List<SpawnPointConfiguration> SpawnPoints = [];

    public SpawnPointConfiguration? GetSpawnPointAt(int column, int row) => SpawnPoints.Find(point => point.IsAt(column, row));

    internal SpawnPointGroupConfiguration Copy() => new()
    {
        TeamWithPlayerIndex = TeamWithPlayerIndex,
        MachineOfWarPosition = MachineOfWarPosition,
        SpawnPoints = [.. SpawnPoints],
    };
}

public class BattleConfigPosition
{
    public int Column;
    public int Row;

    public bool IsAt(int column, int row) => Column == column && Row == row;

    public override string ToString() => $"{Column}/{Row}";
}

public class SpawnPointConfiguration : BattleConfigPosition
{
    /// <summary>The facing of a unit placed here.</summary>
    public int Direction;
    /// <summary>The label by which later waves choose their spawn points.</summary>
    public string? Tag;
    public SpawnPointType SpawnPointType;
}

/// <summary>A tile that starts the battle with an effect.</summary>
public class TileEffectSpawnPointConfiguration : BattleConfigPosition
{
    public EffectType EffectType;
    public int Turns;
}

/// <summary>The special tiles of the rules of a live battle.</summary>
public class GameModeTilesConfiguration
{
    public SyncPvpRuleSet GameMode;
    public List<BattleConfigPosition> TerritoryTiles = [];
    public List<BattleConfigPosition> HillTiles = [];
    public List<PredefinedPowerUpUnitAtPosition> PowerUpUnits = [];
    public List<BattleConfigPosition> Player0SummonTiles = [];
    public List<BattleConfigPosition> Player1SummonTiles = [];

    public (bool IsTerritory, bool IsHill, bool IsPlayer0Summon, bool IsPlayer1Summon) GetGameModeTileProperties(int col, int row)
    {
        return (Contains(TerritoryTiles), Contains(HillTiles), Contains(Player0SummonTiles), Contains(Player1SummonTiles));

        bool Contains(List<BattleConfigPosition> tiles) => tiles.Exists(tile => tile.IsAt(col, row));
    }
}

public class PredefinedPowerUpUnitAtPosition
{
    public string UnitId = null!;
    public BattleConfigPosition Position = null!;

    public override string ToString() => $"{Position} - {UnitId}";
}

public static class TeamPlayerIdExtensions
{
    public static TeamWithPlayerIndex GetTeamWithPlayerIndex(this TeamId teamId, TeamPlayerIndex playerNumber)
    {
        bool first = playerNumber == TeamPlayerIndex.Player1;
        return teamId switch
        {
            TeamId.Environment => TeamWithPlayerIndex.Team0Player1,
            TeamId.Team1_Default => first ? TeamWithPlayerIndex.Team1Player1 : TeamWithPlayerIndex.Team1Player2,
            TeamId.Team2_DefaultEnemy => first ? TeamWithPlayerIndex.Team2Player1 : TeamWithPlayerIndex.Team2Player2,
            TeamId.Team3 => first ? TeamWithPlayerIndex.Team3Player1 : TeamWithPlayerIndex.Team3Player2,
            _ => throw new ArgumentOutOfRangeException(nameof(teamId), teamId, null),
        };
    }

    public static (TeamId TeamId, TeamPlayerIndex PlayerIndex) Unfold(this TeamWithPlayerIndex teamWithPlayerIndex) => teamWithPlayerIndex switch
    {
        TeamWithPlayerIndex.Team1Player1 => (TeamId.Team1_Default, TeamPlayerIndex.Player1),
        TeamWithPlayerIndex.Team2Player1 => (TeamId.Team2_DefaultEnemy, TeamPlayerIndex.Player1),
        TeamWithPlayerIndex.Team1Player2 => (TeamId.Team1_Default, TeamPlayerIndex.Player2),
        TeamWithPlayerIndex.Team2Player2 => (TeamId.Team2_DefaultEnemy, TeamPlayerIndex.Player2),
        TeamWithPlayerIndex.Team3Player1 => (TeamId.Team3, TeamPlayerIndex.Player1),
        TeamWithPlayerIndex.Team3Player2 => (TeamId.Team3, TeamPlayerIndex.Player2),
        TeamWithPlayerIndex.Team0Player1 => (TeamId.Environment, TeamPlayerIndex.Player1),
        _ => throw new ArgumentOutOfRangeException(nameof(teamWithPlayerIndex), teamWithPlayerIndex, null),
    };
}
