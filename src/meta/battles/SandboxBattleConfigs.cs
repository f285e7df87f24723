/*
 * Holds the inputs for battles that are put together by hand, one class for each kind of battle,
 * and contains no battle logic itself. The options shared by these classes sit in an abstract base
 * as settable properties, while the constructor arguments go into fields that are mostly readonly.
 * Battles by live-match rules add a generic layer that keeps a ruleset object next to the two
 * players. In the flow for synchronous PvP tests, such an object is created first, then gets its
 * environment abilities through the interface, and only then goes to
 * BattleConfigBuilder.GetHotseatConfig.
 */
using KalnBattle;
using static KalnMeta.SyncPvpConfiguration;

namespace KalnMeta;

/// <summary>A battle as a developer puts it together: any sides, units and options.</summary>
public interface ISandboxBattleConfig
{
    bool DeactivateActiveAbilitiesOnAI { get; set; }

    /// <summary>Values that are added to all units, as if they wore items.</summary>
    UnitDynamicStats? FakeItemStats { get; }
    /// <summary>
    /// Settable through the interface, so that code which knows only ISandboxBattleConfig can add
    /// abilities after construction, as AutomaticTestingSyncPvpConfigFactory does.
    /// </summary>
    EnvironmentAbilities EnvironmentAbilities { get; set; }

    /// <summary>The side to which an environment ability belongs, for abilities that have one.</summary>
    Dictionary<EnvironmentAbilityConfiguration, TeamId> EnvironmentAbilityTeams { get; set; }
}

public abstract class ASandboxBattleConfig : ISandboxBattleConfig
{
    public bool DeactivateActiveAbilitiesOnAI { get; set; }
    /// <summary>
    /// The interface offers only the getter, so a value has to be set through the concrete class.
    /// It stays null unless someone sets it.
    /// </summary>
    public UnitDynamicStats? FakeItemStats { get; set; }
    /// <summary>
    /// Starts as an object rather than null, so a battle without abilities needs no assignment.
    /// </summary>
    public EnvironmentAbilities EnvironmentAbilities { get; set; } = new();
    /// <summary>
    /// The keys are meant to belong to the object in EnvironmentAbilities. Replace both together:
    /// if only the abilities are exchanged, this still describes the previous ones.
    /// </summary>
    public Dictionary<EnvironmentAbilityConfiguration, TeamId> EnvironmentAbilityTeams { get; set; } = [];
}

/// <param name="isRealUnits">Whether the units are the player's own with their real values.</param>
/// <param name="playerUnits">The units of both players.</param>
public sealed class SandboxPvpBattleConfig(
    string boardId, bool isRealUnits, PlayerType player1Type, PlayerType player2Type, List<List<IUnitModel>> playerUnits, int spawnpointSet,
    IUnitModel? mainPlayerMachineOfWar, IUnitModel? enemyPlayerMachineOfWar, IUnitModel? bossUnit) : ASandboxBattleConfig
{
    public readonly string BoardId = boardId;
    public readonly bool IsRealUnits = isRealUnits;
    public readonly PlayerType Player1Type = player1Type, Player2Type = player2Type;
    /// <summary>
    /// Readonly protects the reference only. The nested lists are the caller's own, not copies, so
    /// a later change by the caller shows up here.
    /// </summary>
    public readonly List<List<IUnitModel>> PlayerUnits = playerUnits;
    public readonly int SpawnpointSet = spawnpointSet;
    /// <summary>
    /// Each of the three may be null, which stands for a battle without that unit.
    /// </summary>
    public readonly IUnitModel? MainPlayerMachineOfWar = mainPlayerMachineOfWar, EnemyPlayerMachineOfWar = enemyPlayerMachineOfWar, BossUnit = bossUnit;
}

/// <inheritdoc cref="SandboxPvpBattleConfig"/>
public sealed class SandboxCampaignEventBattleConfig(
    CampaignEventBattleConfigData campaignConfig, bool isRealUnits, PlayerType player1Type, PlayerType player2Type, List<List<IUnitModel>> playerUnits) : ASandboxBattleConfig
{
    /// <summary>
    /// Takes the place of the board id and spawn point set that SandboxPvpBattleConfig receives one
    /// by one.
    /// </summary>
    public readonly CampaignEventBattleConfigData CampaignConfig = campaignConfig;
    public readonly bool IsRealUnits = isRealUnits;
    public readonly PlayerType Player1Type = player1Type, Player2Type = player2Type;
    public readonly List<List<IUnitModel>> PlayerUnits = playerUnits;
}

/// <param name="unitModifiers">Modifiers by unit id.</param>
public sealed class SandboxGuildBossBattleConfig(
    string boardId, PlayerType playerType, List<IUnitModel> playerUnits, IUnitModel? playerMachineOfWarUnit, string bossUnitId, string? npc1UnitId, string? npc2UnitId, int health,
    int remainingHealth, int rounds, int spawnPointSetIndex, List<UnitModifier>? bossModifiers, List<string>? enemies, Dictionary<string, List<UnitModifier>>? unitModifiers) : ASandboxBattleConfig
{
    public readonly string BoardId = boardId;
    /// <summary>
    /// Not readonly, unlike the other fields here, so it can still be changed after construction.
    /// </summary>
    public PlayerType PlayerType = playerType;
    public readonly List<IUnitModel> PlayerUnits = playerUnits;
    public readonly IUnitModel? PlayerMachineOfWarUnit = playerMachineOfWarUnit;
    /// <summary>
    /// Built once from the constructor arguments, with the same board id as BoardId, so the two
    /// agree. The rarity, the empty list and the unit set are fixed here; a caller who needs other
    /// values must get new constructor parameters.
    /// </summary>
    public readonly GuildBossConfiguration GuildBossConfiguration = new(
        boardId, bossUnitId, npc1UnitId, npc2UnitId, Rarity.Common, health, remainingHealth, rounds, spawnPointSetIndex, bossModifiers, enemies, unitModifiers, [], "unit_set_1");
}

/// <param name="allAvailableUnits">Units that only appear through what happens in the battle.</param>
public sealed class SandboxSurvivalBattleConfig(
    PlayerType playerType, List<IUnitModel> startUnits, OrderedDictionary<Rarity, OrderedDictionary<string, IUnitModel>> allUnitsAtAllRarities,
    OrderedDictionary<string, IUnitModel> allPlayerUnits, BattleSetConfigDto battleConfigDto, OrderedDictionary<string, IUnitModel> allAvailableUnits) : ASandboxBattleConfig
{
    public PlayerType PlayerType = playerType;
    public readonly List<IUnitModel> StartUnits = startUnits;
    /// <summary>
    /// Looked up by rarity first and then by a string key. Both levels keep the order of insertion,
    /// so a loop over them follows the order in which the caller filled them.
    /// </summary>
    public readonly OrderedDictionary<Rarity, OrderedDictionary<string, IUnitModel>> AllUnitsAtAllRarities = allUnitsAtAllRarities;
    public readonly OrderedDictionary<string, IUnitModel> AllPlayerUnits = allPlayerUnits, AllAvailableUnits = allAvailableUnits;
    public readonly BattleSetConfigDto BattleConfigDto = battleConfigDto;

    /// <summary>The places where the player's units arrive; empty for the board's own.</summary>
    public List<SpawnPointConfiguration> OverrideSpawnPoints { get; set; } = [];
}

public sealed class SandboxWavesBattleConfig(PlayerType playerType, List<IUnitModel> startUnits, List<IUnitModel> allUnits, WaveBattleConfigDto battleConfigDto) : ASandboxBattleConfig
{
    public PlayerType PlayerType = playerType;
    /// <summary>
    /// Two separate lists from the caller. Nothing here checks that the start units also occur in
    /// the full list.
    /// </summary>
    public readonly List<IUnitModel> StartUnits = startUnits, AllUnits = allUnits;
    public readonly WaveBattleConfigDto BattleConfigDto = battleConfigDto;
}

public sealed class SandboxTreasureBeachBattleConfig(PlayerType playerType, List<IUnitModel> playerUnits, TreasureBeachBattleConfigDto battleConfigDto) : ASandboxBattleConfig
{
    public PlayerType PlayerType = playerType;
    public readonly List<IUnitModel> PlayerUnits = playerUnits;
    public readonly TreasureBeachBattleConfigDto BattleConfigDto = battleConfigDto;
}

/// <summary>The base of battles by the rules of live matches.</summary>
public abstract class ASandboxRulesetBattleConfig<T>(T rulesetBattleConfig, SyncPvpPlayer player1, SyncPvpPlayer player2) : ASandboxBattleConfig where T : IRulesetBattleConfig
{
    /// <summary>
    /// Typed as T, so a reader of a derived class gets the concrete ruleset without a cast, for
    /// example TerritoriesRulesetBattleConfig from SandboxTerritoriesBattleConfig.
    /// </summary>
    public readonly T RulesetBattleConfig = rulesetBattleConfig;
    public readonly SyncPvpPlayer Player1 = player1, Player2 = player2;
}

/// <summary>
/// Keeps no copy of the board id or the spawn point index: they go straight into the ruleset object
/// that the base stores.
/// </summary>
public sealed class SandboxTerritoriesBattleConfig(string boardId, int spawnPointSetIndex, SyncPvpPlayer player1, SyncPvpPlayer player2)
    : ASandboxRulesetBattleConfig<TerritoriesRulesetBattleConfig>(new(boardId, spawnPointSetIndex), player1, player2);

/// <summary>
/// The turn lists of both players become part of the ruleset, whereas the power-up units stay on
/// this class. Code that looks only at RulesetBattleConfig therefore does not see those units.
/// </summary>
public sealed class SandboxDraftBattleConfig(
    string boardId, int spawnPointSetIndex, SyncPvpPlayer player1, SyncPvpPlayer player2, List<IUnitModel> powerUpUnits, List<int> player1DraftTurns, List<int> player2DraftTurns)
    : ASandboxRulesetBattleConfig<DraftRulesetBattleConfig>(new(boardId, spawnPointSetIndex, player1DraftTurns, player2DraftTurns), player1, player2)
{
    public readonly List<IUnitModel> PowerUpUnits = powerUpUnits;
}

/// <summary>
/// Splits its arguments in the same way as the draft battle: the battle set goes into the ruleset,
/// the power-up units into the field below.
/// </summary>
public sealed class SandboxInfestedBattleConfig(
    string boardId, int spawnPointSetIndex, SyncPvpPlayer player1, SyncPvpPlayer player2, List<IUnitModel> powerUpUnits, BattleSetConfigDto battleSet)
    : ASandboxRulesetBattleConfig<InfestedRulesetBattleConfig>(new(boardId, spawnPointSetIndex, battleSet), player1, player2)
{
    public readonly List<IUnitModel> PowerUpUnits = powerUpUnits;
}

/// <summary>
/// Its ruleset is made from the same two values as that of a territories battle; the type argument
/// and the power-up units tell them apart.
/// </summary>
public sealed class SandboxBoostsBattleConfig(string boardId, int spawnPointSetIndex, SyncPvpPlayer player1, SyncPvpPlayer player2, List<IUnitModel> powerUpUnits)
    : ASandboxRulesetBattleConfig<BoostsRulesetBattleConfig>(new(boardId, spawnPointSetIndex), player1, player2)
{
    public readonly List<IUnitModel> PowerUpUnits = powerUpUnits;
}
