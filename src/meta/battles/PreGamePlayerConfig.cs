/*
 * Describes the players of a battle before it is set up, and gathers the game configuration that
 * battles need. A PlayerIdGenerator hands out the ids, and the constructors of PreGamePlayerConfig
 * take one from it unless the caller passes an id. Players of the same battle must share one
 * generator, because each new one starts from the same number. The interfaces supply tiles, boards
 * and knowledge about units, and BattleConfigGameConfigValues picks its values from the game
 * configuration and a list of tiles.
 */
using KalnBattle;

namespace KalnMeta;

/// <summary>Numbers the players of a battle, from 11.</summary>
public class PlayerIdGenerator
{
    /// <summary>
    /// The last id given out, so it starts one below the first.
    /// </summary>
    private PlayerId _last = (PlayerId)10;

    public PlayerId Next() => ++_last;
}

public enum PreGameTurnOrderIndex { First = 0, Second = 1, Third = 2, Fourth = 3 }

/// <summary>A player of a battle whose configuration is not made yet.</summary>
public record struct PreGamePlayerConfig
{
    /// <summary>
    /// The struct is copied on assignment, but its list is not: copies share PredefinedUnits, and a
    /// change to that list shows in each of them. A default value has a null list, since no
    /// constructor has run.
    /// </summary>
    public PlayerId PlayerId;
    public PlayerConfiguration PlayerConfiguration;
    public PreGameTurnOrderIndex TurnOrderIndex;
    /// <summary>The units that are placed at the start.</summary>
    public List<PredefinedUnit?> PredefinedUnits;
    /// <summary>
    /// Null for a player without one.
    /// </summary>
    public PredefinedMachineOfWar? PredefinedMachineOfWar;
    /// <summary>Whether the player's own units are used, because the mode names none.</summary>
    public bool LoadUnitsFromConfig;

    public PreGamePlayerConfig(
        PlayerIdGenerator playerIdGen, PlayerConfiguration playerConfiguration, PreGameTurnOrderIndex turnOrderIndex, List<PredefinedUnit?> predefinedUnits,
        PredefinedMachineOfWar? predefinedMachineOfWar, bool loadUnitsFromConfig) =>
        (PlayerId, PlayerConfiguration, TurnOrderIndex, PredefinedUnits, PredefinedMachineOfWar, LoadUnitsFromConfig) =
        (playerIdGen.Next(), playerConfiguration, turnOrderIndex, predefinedUnits, predefinedMachineOfWar, loadUnitsFromConfig);

    public PreGamePlayerConfig(
        PlayerIdGenerator playerIdGen, PlayerConfiguration playerConfiguration, PreGameTurnOrderIndex turnOrderIndex, List<PredefinedUnit?> predefinedUnits, bool loadUnitsFromConfig)
        : this(playerIdGen, playerConfiguration, turnOrderIndex, predefinedUnits, null, loadUnitsFromConfig) { }

    /// <summary>
    /// Takes the id here and passes it on, so the constructor it calls needs no generator.
    /// </summary>
    public PreGamePlayerConfig(
        PlayerIdGenerator playerIdGen, PlayerConfiguration playerConfiguration, PreGameTurnOrderIndex turnOrderIndex, IEnumerable<string?> predefinedUnitIds,
        string? predefinedMachineOfWar, bool loadUnitsFromConfig)
        : this(playerIdGen.Next(), playerConfiguration, turnOrderIndex, predefinedUnitIds, predefinedMachineOfWar, loadUnitsFromConfig) { }

    /// <summary>
    /// Differs from the one above only in the order of the last two arguments. It passes the
    /// generator on without calling Next; a call here as well would use up two ids for one player.
    /// </summary>
    public PreGamePlayerConfig(
        PlayerIdGenerator playerIdGen, PlayerConfiguration playerConfiguration, PreGameTurnOrderIndex turnOrderIndex, IEnumerable<string?> predefinedUnitIds,
        bool loadUnitsFromConfig, string? predefinedMachineOfWarUnitId)
        : this(playerIdGen, playerConfiguration, turnOrderIndex, predefinedUnitIds, predefinedMachineOfWarUnitId, loadUnitsFromConfig) { }

    /// <param name="predefinedUnitIds">The units' ids; null keeps a place free.</param>
    public PreGamePlayerConfig(
        PlayerId playerId, PlayerConfiguration playerConfiguration, PreGameTurnOrderIndex turnOrderIndex, IEnumerable<string?> predefinedUnitIds,
        string? predefinedMachineOfWar, bool loadUnitsFromConfig)
    {
        (PlayerId, PlayerConfiguration, TurnOrderIndex, LoadUnitsFromConfig) = (playerId, playerConfiguration, turnOrderIndex, loadUnitsFromConfig);
        // A null id becomes a null entry and is not skipped, so the units after it keep their
        // positions: "a", null, "b" gives three entries.
        PredefinedUnits = [.. predefinedUnitIds.Select(id => id == null ? null : new PredefinedUnit(id))];
        PredefinedMachineOfWar = predefinedMachineOfWar == null ? null : new(predefinedMachineOfWar);
    }
}

public interface ITileConfigurationSource
{
    List<TileConfiguration> GetTileConfigurations();
}

public interface IBoardConfigurationSource
{
    /// <summary>
    /// The result can be null, so callers must be ready for an id without a board.
    /// </summary>
    BoardConfiguration? GetBoard(string boardId);
}

/// <summary>Knows which units the client can show.</summary>
public interface IReleasableUnitsSource
{
    /// <summary>Whether the unit's look is complete.</summary>
    bool IsUnitReleasable(string unitId);
    bool IsUnitInUniverse(string unitId);
}

/// <summary>What battles take from the game configuration.</summary>
public class BattleConfigGameConfigValues
{
    /// <summary>
    /// This field, aiUtilities and tiles are declared as never null, yet the constructor without
    /// parameters leaves them null. Whoever uses it must set all three.
    /// </summary>
    public GlobalValuesDTO globalValuesDto = null!;
    /// <summary>The computer's weights by collection, utility and name.</summary>
    public IEnumerable<KeyValuePair<string, Dictionary<string, Dictionary<string, int>>>> aiUtilities = null!;
    public List<TileConfiguration> tiles = null!;
    public DamageProfilesDto? weaponClassesDto;
    public List<List<string>>? linkedNpcs;
    public List<HeroProgressionStepDto>? heroProgressionSteps;

    /// <summary>
    /// Needed by Empty, which fills the fields through an initializer.
    /// </summary>
    public BattleConfigGameConfigValues() { }

    /// <summary>
    /// Reads the tiles once, at construction.
    /// </summary>
    public BattleConfigGameConfigValues(GameConfigDto gameConfig, ITileConfigurationSource universe) : this(gameConfig, universe.GetTileConfigurations()) { }

    /// <summary>
    /// Keeps references to the lists of the game configuration and not copies, so later changes to
    /// them show here too.
    /// </summary>
    public BattleConfigGameConfigValues(GameConfigDto gameConfig, List<TileConfiguration> tiles)
    {
        (globalValuesDto, aiUtilities, this.tiles) = (gameConfig.globalValues, gameConfig.aiUtilities, tiles);
        (weaponClassesDto, linkedNpcs, heroProgressionSteps) = (gameConfig.units.damageProfiles, gameConfig.units.linkedNpcs, gameConfig.units.heroProgressionSteps);
    }

    /// <summary>
    /// A new object at each call, with empty values in place of null. Only heroProgressionSteps
    /// stays null, so readers must still check it.
    /// </summary>
    public static BattleConfigGameConfigValues Empty() => new() { globalValuesDto = new(), aiUtilities = [], tiles = [], weaponClassesDto = [], linkedNpcs = [] };
}
