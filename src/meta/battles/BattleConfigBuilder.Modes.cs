/*
 * Builds the battle configuration of the campaign, its events, PvP against a given lineup, guild
 * wars, machine-of-war events, guild bosses and synchronous PvP, and puts the board back into a
 * recorded battle. Apart from synchronous PvP, a build creates a PlayerIdGenerator, makes the main
 * player first and then the opponents, and hands them with a look-up from unit id to
 * UnitConfiguration to GetLevelConfigWithRealUnits. Victory conditions and boss data are set on
 * the configuration which that returns. Synchronous PvP takes player ids that were drawn
 * beforehand with GetSyncPvpPlayerIds and goes through GetRulesetConfig instead.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public partial class BattleConfigBuilder
{
    /// <summary>
    /// The override units are passed twice, as the lineup of the main player and as the units
    /// available to it; the event variant keeps the two apart. The index in a player's name is its
    /// position in the list of players, where the main player holds 0, so the first slot becomes
    /// "ally_1" or "enemy_1".
    /// </summary>
    public BattleConfiguration GetCampaignLevelConfig(
        CampaignConfigDto match, Func<string, IUnitModel> getEnemyUnit, EnvironmentAbilities? environmentAbilities, List<IUnitModel>? overrideMainPlayerUnits,
        PlayerType? mainPlayerType = null, PlayerType? enemyPlayerType = null, bool randomizeAiInput = false) => GetCampaignConfig(
            $"Campaign{match.campaignId}_{match.battleId}", match.boardId, match.spawnPointsSet, match.GetPlayers(), match.GetBoss(),
            (isAlly, index) => isAlly ? $"ally_{index}" : $"enemy_{index}", id => CreateEnemy(getEnemyUnit(id), id), environmentAbilities, overrideMainPlayerUnits,
            overrideMainPlayerUnits, mainPlayerType, enemyPlayerType, randomizeAiInput, match.AbilitiesToHide);

    /// <param name="getEnemyUnit">Makes an enemy. Its second argument tells whether only an environment ability names the unit.</param>
    public BattleConfiguration GetCampaignEventConfig(
        CampaignEventBattleConfigData eventBattleConfig, Func<string, bool, IUnitModel> getEnemyUnit, List<IUnitModel>? availableMainPlayerUnits,
        EnvironmentAbilities? environmentAbilities, List<IUnitModel>? overrideMainPlayerUnits, PlayerType? mainPlayerType = null,
        PlayerType? enemyPlayerType = null, bool randomizeAiInput = false) => GetCampaignConfig(
            $"CampaignEvent_{eventBattleConfig.Location.DifficultyMode}_{eventBattleConfig.Location.NodeIndex}", eventBattleConfig.BoardId,
            eventBattleConfig.SpawnPointsSet, eventBattleConfig.GetPlayers(), eventBattleConfig.GetBoss(),
            (isAlly, index) => isAlly ? $"{index}_ally" : $"{index}_enemy", GetEnemyLookUp(getEnemyUnit, environmentAbilities), environmentAbilities,
            overrideMainPlayerUnits, availableMainPlayerUnits, mainPlayerType, enemyPlayerType, randomizeAiInput, null);

    /// <param name="opponentUnitIdPostFix">The ending of the opponent's unit ids, which tells them from the player's units of the same kind.</param>
    public BattleConfiguration GetPvpLevelConfig(
        string id, string boardId, int spawnPointsSet, List<IUnitModel>? opponentLineup, IUnitModel? opponentMachineOfWarLineup,
        Func<string, bool, IUnitModel> getEnemyUnit, int playerAmmo, EnvironmentAbilities? environmentAbilities, List<IUnitModel>? overrideMainPlayerUnits,
        IUnitModel? overrideMainPlayerMachineOfWar, PlayerType? mainPlayerType = null, PlayerType? enemyPlayerType = null, bool randomizeAiInput = false,
        string? opponentUnitIdPostFix = null)
    {
        // Both players draw on the same generator, so their ids come from a single sequence.
        PlayerIdGenerator ids = new();
        // Only the ids go into the player's configuration here. The unit models themselves are
        // passed to GetLevelConfigWithRealUnits further down, and both have to describe the same
        // units.
        PreGamePlayerConfig player = CreateMainPlayer(ids, overrideMainPlayerUnits?.Select(unit => unit.Id), mainPlayerType, playerAmmo, overrideMainPlayerMachineOfWar?.Id);
        // A human opponent gets as much ammo as the player, any other type none: with playerAmmo 3
        // and no type given, the enemy is an AI with 0. The postfix goes on each unit id, so "orc"
        // with "_b" becomes "orc_b", and a null postfix leaves ids as they are. A missing machine
        // has to stay null, because adding the postfix to nothing would still make an id.
        PreGamePlayerConfig enemy = new(
            ids, CreateEnemyPlayer(enemyPlayerType, enemyPlayerType == PlayerType.Human ? playerAmmo : 0), PreGameTurnOrderIndex.Second,
            opponentLineup?.Select(unit => unit.Id + opponentUnitIdPostFix) ?? [],
            opponentMachineOfWarLineup == null ? null : opponentMachineOfWarLineup.Id + opponentUnitIdPostFix, loadUnitsFromConfig: true);
        // The look-up passes ids on unaltered, so getEnemyUnit has to understand ids that carry
        // the postfix. CreateEnemy then writes the same id into the configuration, which keeps it
        // in step with the enemy's lineup.
        BattleConfiguration configuration = GetLevelConfigWithRealUnits(
            new(id, boardId, spawnPointsSet, [player, enemy], randomizeAiInput, environmentAbilities: environmentAbilities),
            GetEnemyLookUp(getEnemyUnit, environmentAbilities), overrideMainPlayerUnits, overrideMainPlayerMachine: overrideMainPlayerMachineOfWar,
            extraEnemyUnits: environmentAbilities?.GetExtraEnemyUnits());
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, AmountNeeded.One);
        return configuration;
    }

    /// <summary>
    /// The id is the look-up's only input here, so units named by environment abilities are fetched
    /// like those of the lineup. availableMainPlayerUnits holds the models the player may use,
    /// while mainPlayerUnits holds the ids that make up its lineup. The null stands for the
    /// remaining health, which this mode does not set.
    /// </summary>
    public BattleConfiguration GetGuildWarsConfig(
        string id, string boardId, int spawnPointsSet, List<PredefinedUnit?> opponentLineup, Func<string, IUnitModel> getEnemyUnit,
        EnvironmentAbilities? environmentAbilities, List<IUnitModel>? availableMainPlayerUnits, int playerAmmo, List<string>? mainPlayerUnits,
        PlayerType? mainPlayerType = null, PlayerType? enemyPlayerType = null, IUnitModel? overrideMainPlayerMachine = null,
        PredefinedUnit? overrideOpponentPlayerMachine = null, bool randomizeAiInput = false) => GetConfigAgainstLineup(
            id, boardId, spawnPointsSet, opponentLineup, unitId => CreateEnemy(getEnemyUnit(unitId), unitId), environmentAbilities, availableMainPlayerUnits, null,
            playerAmmo, mainPlayerUnits, mainPlayerType, enemyPlayerType, overrideMainPlayerMachine, overrideOpponentPlayerMachine, randomizeAiInput);

    /// <summary>
    /// Each unit is split into its model and its remaining health, because the list of available
    /// units and the health table are separate arguments further on. The table is keyed by the
    /// model, so the same model must not occur twice, or ToDictionary throws.
    /// </summary>
    public BattleConfiguration GetMachinesOfWarEventConfig(
        string id, string boardId, int spawnPointsSet, List<PredefinedUnit?> opponentLineup, Func<string, bool, IUnitModel> getEnemyUnit,
        List<UnitModelWithHealth> availableMainPlayerUnits, int playerAmmo, EnvironmentAbilities? environmentAbilities, List<string>? mainPlayerUnits,
        PlayerType? mainPlayerType = null, PlayerType? enemyPlayerType = null, IUnitModel? overrideMainPlayerMachine = null,
        PredefinedUnit? overrideOpponentPlayerMachine = null, bool randomizeAiInput = false) => GetConfigAgainstLineup(
            id, boardId, spawnPointsSet, opponentLineup, GetEnemyLookUp(getEnemyUnit, environmentAbilities), environmentAbilities,
            availableMainPlayerUnits.ConvertAll(unit => unit.UnitModel), availableMainPlayerUnits.ToDictionary(unit => unit.UnitModel, unit => unit.RemainingHealth),
            playerAmmo, mainPlayerUnits, mainPlayerType, enemyPlayerType, overrideMainPlayerMachine, overrideOpponentPlayerMachine, randomizeAiInput);

    /// <summary>
    /// The boss does not stand in the enemy's lineup: it is announced through BossUnit, and the
    /// enemy player gets only the configured helpers. Both still need a unit configuration, which
    /// is why a wider list of ids is gathered first.
    /// </summary>
    public BattleConfiguration GetGuildBossBattleConfig(
        GuildBossConfiguration guildBossConfig, int playerAmmo, EnvironmentAbilities? environmentAbilities, List<IUnitModel>? overrideMainPlayerUnits,
        IUnitModel? overrideMainPlayerMachineOfWarUnit, PlayerType? mainPlayerType = null, bool randomizeAiInput = false)
    {
        // The configured boss id carries the level. It is taken apart here because the battle
        // names the boss without a level, while the level is needed to load the boss and its
        // helpers.
        string bossId = UnitNamingConventions.GetUnitIdWithoutLevel(guildBossConfig.BossUnitId);
        UnitLevel bossLevel = UnitNamingConventions.GetLevelFromUnitId(guildBossConfig.BossUnitId);
        // These are the units that need a configuration, which is more than the enemy fields at
        // the start: the egg and the dragonling are listed here but not in the enemy's lineup.
        List<string> enemies = [bossId];
        foreach (string? unit in new[] { guildBossConfig.EggUnitId, guildBossConfig.DragonlingUnitId })
        {
            // A null or empty id means that this boss has no such unit.
            if (!string.IsNullOrEmpty(unit)) enemies.Add(UnitNamingConventions.GetUnitIdWithoutLevel(unit));
        }
        // The helpers' ids are added as they stand, since the enemy's lineup below names them in
        // the same form.
        enemies.AddRange(guildBossConfig.Enemies ?? []);
        // This has to come before the list is passed on as extraEnemyUnits, or the units of the
        // environment abilities would be missing from it.
        environmentAbilities?.AddExtraEnemyUnits(enemies);

        PlayerIdGenerator ids = new();
        PreGamePlayerConfig player = CreateMainPlayer(ids, overrideMainPlayerUnits?.Select(unit => unit.Id), mainPlayerType, playerAmmo, overrideMainPlayerMachineOfWarUnit?.Id);
        // The opponent is played by the AI in every case, so there is no parameter for its type,
        // and it has no ammo.
        PreGamePlayerConfig enemy = new(
            ids, CreateEnemyPlayer(PlayerType.AI), PreGameTurnOrderIndex.Second, guildBossConfig.Enemies ?? [], predefinedMachineOfWar: null, loadUnitsFromConfig: true);
        // The look-up strips any level from the id, attaches the boss's level and loads that unit,
        // but CreateEnemy gives it the id that was asked for. With a boss of level 12, a helper
        // listed at level 3 is loaded at level 12 and still answers to its listed id.
        BattleConfiguration configuration = GetLevelConfigWithRealUnits(
            new(bossId, guildBossConfig.BoardId, guildBossConfig.SpawnPointSetIndex, [player, enemy], randomizeAiInput, environmentAbilities: environmentAbilities),
            // The helpers fight at the boss's level.
            id => CreateEnemy(_unitProgression.GetUnitOfAnyKind(UnitNamingConventions.GetUnitIdWithLevel(UnitNamingConventions.GetUnitIdWithoutLevel(id), bossLevel)), id),
            overrideMainPlayerUnits, overrideMainPlayerMachine: overrideMainPlayerMachineOfWarUnit, extraEnemyUnits: enemies);
        // Id is that of the player who owns the boss, not of the unit. UnitId has to be the form
        // without level, since the boss was put into the list of enemies under it.
        configuration.BossUnit = new()
        {
            Id = enemy.PlayerId, UnitId = bossId, Health = guildBossConfig.BossHealth, RemainingHealth = guildBossConfig.RemainingBossHealth,
            Modifiers = guildBossConfig.BossModifiers,
        };
        // Without unit modifiers the configuration keeps the value it was created with.
        if (guildBossConfig.UnitModifiers != null) configuration.UnitModifiers = new(guildBossConfig.UnitModifiers);
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.MainPlayerHasNoHeroesAndSummons, AmountNeeded.One);
        // The round limit is a number from the boss's configuration, unlike the fixed amounts
        // beside it, so it is cast: a limit of 6 rounds becomes an amount of 6.
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.MainPlayerRoundLimitation, (AmountNeeded)guildBossConfig.MaxRoundAmount);
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillEnemyBossUnit, AmountNeeded.One);
        // The abilities are changed last because they must already have been loaded into the
        // configuration. The boss's modifiers alone are used here; the unit modifiers are only
        // stored.
        ModifyAbilities(configuration.Abilities, guildBossConfig.BossModifiers);
        return configuration;
    }

    /// <summary>
    /// Tuple elements are evaluated from left to right, so player 1 gets the first id and player 2
    /// the second. The generator is returned with them because GetInfestedConfig draws two more
    /// ids, which have to follow these. Pass all three on to GetSyncPvpConfig together.
    /// </summary>
    public static (PlayerId Player1Id, PlayerId Player2Id, PlayerIdGenerator PlayerIdGen) GetSyncPvpPlayerIds()
    {
        PlayerIdGenerator ids = new();
        return (ids.Next(), ids.Next(), ids);
    }

    /// <summary>
    /// Runs on both devices, each with its own player as the friendly side. isPlayer1DeviceOperator
    /// tells whether that player is player 1, and everything the two devices must agree on is
    /// derived from it.
    /// </summary>
    public BattleConfiguration GetSyncPvpConfig(
        IRulesetBattleConfig rulesetBattleConfig, List<IUnitModel> friendlyUnits, IUnitModel? friendlyMachineOfWarUnit, List<string> friendlyUnitsIds,
        string? friendlyMachineOfWarUnitId, List<string> opponentUnitsIds, string? opponentMachineOfWarUnitId, bool isPlayer1DeviceOperator,
        Func<string, IUnitModel> getEnemyUnit, int playerAmmo, int enemyAmmo, EnvironmentAbilities? environmentAbilities, PlayerId player1Id, PlayerId player2Id,
        PlayerIdGenerator playerIdGen)
    {
        // The local player comes first and is human, the other one is the network player. On
        // player 2's device the list is therefore player 2 as Human with turn order Second, then
        // player 1 as Network with turn order First.
        List<PreGamePlayerConfig> players =
        [
            Create(isPlayer1DeviceOperator, PlayerType.Human, playerAmmo, friendlyUnitsIds, friendlyMachineOfWarUnitId),
            Create(!isPlayer1DeviceOperator, PlayerType.Network, enemyAmmo, opponentUnitsIds, opponentMachineOfWarUnitId),
        ];
        // The list of players may come back changed: the draft rules split the lineups, and the
        // infested rules add two armies and move the second player's turn.
        BattleConfiguration configuration = GetRulesetConfig(
            rulesetBattleConfig, players, playerIdGen, getEnemyUnit, friendlyUnits, friendlyMachineOfWarUnit, environmentAbilities);
        configuration.Turn.IsStartTurnAutomaticAfterHuman = false;
        // Each device lists its own units first, but both have to number the abilities alike.
        configuration.Abilities.PassiveAbilities = new(configuration.Abilities.PassiveAbilities.OrderBy(ability => ability.Key));
        return configuration;

        // Id, name, team and turn order depend on isPlayer1 alone and so come out the same on both
        // devices. The type depends on the side the player is seen from, and loadUnitsFromConfig
        // follows it: true for the network player, false for the local one.
        PreGamePlayerConfig Create(bool isPlayer1, PlayerType type, int ammo, List<string> units, string? machine) => new(
            isPlayer1 ? player1Id : player2Id,
            new()
            {
                Name = isPlayer1 ? "player1" : "player2", TeamId = isPlayer1 ? TeamId.Team1_Default : TeamId.Team2_DefaultEnemy, PlayerType = type, MachineOfWarAmmo = ammo,
            },
            isPlayer1 ? PreGameTurnOrderIndex.First : PreGameTurnOrderIndex.Second, units, machine, loadUnitsFromConfig: type == PlayerType.Network);
    }

    /// <summary>Adds the board to the configuration of a recorded battle, which is saved without it.</summary>
    public BattleConfiguration BuildReplayConfig(BattleConfiguration battleConfig, Replay replay, List<TileConfiguration> tiles)
    {
        // The replay's own board id wins over the one in the configuration. If neither is there,
        // no board can be loaded and the configuration is returned as it came.
        if ((replay.BoardId ?? battleConfig.Board?.Id) is not { } boardId) return battleConfig;
        // The board has to be in place before the power-ups are handled, because they are read
        // from its spawn point sets and their points are written back into them.
        LoadBoardIntoBattleConfig(battleConfig, boardId, tiles);
        // The places are removed as when the battle was made; otherwise it would take another course.
        RemovePlacesOfAbsentPlayers(battleConfig);
        // These are the rule sets that go through GetBoostsConfig, which adds spawn points for
        // power-ups to the board. Keep the list in step with it: a further rule set built that way
        // has to be named here too. Territories and battles without a game mode have no such
        // points.
        if (battleConfig.GameMode is (SyncPvpRuleSet.Boosts or SyncPvpRuleSet.Boosts_Infested or SyncPvpRuleSet.Draft) and var rules)
        {
            // Only the points are added again, since they belong to the board. The power-up units
            // stand in PredefinedUnits, outside the board.
            AddPowerUpSpawnpointGroup(battleConfig, GetPowerUps(battleConfig.Board!, battleConfig.SpawnPointSetIndex, rules));
        }
        // The configuration passed in has been changed in place; this is the same object.
        return battleConfig;
    }

    /// <summary>
    /// Common part of campaign levels and campaign events. Each slot becomes one player, either an
    /// ally or an enemy depending on its team. The lineup sets which units the main player fields,
    /// availableUnits which of its models are known to the battle.
    /// </summary>
    private BattleConfiguration GetCampaignConfig(
        string id, string boardId, int spawnPointsSet, IEnumerable<(TeamId Team, List<string?> Units)> slots, (string Unit, TeamId Team)? boss,
        Func<bool, int, string> getName, Func<string, UnitConfiguration> getEnemyConfiguration, EnvironmentAbilities? environmentAbilities,
        List<IUnitModel>? lineup, List<IUnitModel>? availableUnits, PlayerType? mainPlayerType, PlayerType? enemyPlayerType, bool randomizeAiInput,
        string? abilitiesToHide)
    {
        PlayerIdGenerator ids = new();
        List<PreGamePlayerConfig> players = [CreateMainPlayer(ids, lineup?.Select(unit => unit.Id), mainPlayerType)];
        // A boss with the trait has a place of its own on the board. Without the trait it is a unit like others.
        bool isBoss = boss is { } unit && getEnemyConfiguration(unit.Unit).Traits.Contains(UnitTrait.Boss);
        // Filled in by the loop when a slot belongs to the boss's team, a later slot replacing an
        // earlier one. It stays null if there is no such slot, and then no BossUnit is set.
        PlayerId? bossPlayer = null;
        foreach (var (team, units) in slots)
        {
            // Without a boss the left side is null and the comparison gives false, which is what
            // makes boss!.Value below legal.
            bool isBossTeam = boss?.Team == team;
            // Read before the player is added, so the first slot gets 1, right behind the main
            // player at 0. The number serves both the name and the turn order.
            int index = players.Count;
            // enemyPlayerType applies to allied slots as well; without it they are played by the
            // AI. A boss without the trait is put in front of its team's units: boss x with units
            // a and b gives x, a, b. With the trait it is left out here, because BossUnit brings
            // it in.
            players.Add(new(
                ids, new() { Name = getName(team == TeamId.Team1_Default, index), PlayerType = enemyPlayerType ?? PlayerType.AI, TeamId = team },
                (PreGameTurnOrderIndex)index, isBossTeam && !isBoss ? units.Prepend(boss!.Value.Unit) : units, predefinedMachineOfWar: null, loadUnitsFromConfig: true));
            if (isBossTeam) bossPlayer = players[^1].PlayerId;
        }
        List<string> extraUnits = environmentAbilities?.GetExtraEnemyUnits() ?? [];
        // A boss with the trait is in no lineup, so it has to be listed here to get a
        // configuration. For one without the trait the id occurs twice, which does no harm, as
        // GetRealUnitConfigurations adds an enemy's id once.
        if (boss != null) extraUnits.Add(boss.Value.Unit);
        BattleConfiguration configuration = GetLevelConfigWithRealUnits(
            new(id, boardId, spawnPointsSet, players, randomizeAiInput, abilitiesToHide, environmentAbilities: environmentAbilities), getEnemyConfiguration,
            availableUnits, extraEnemyUnits: extraUnits);
        // Needs both the trait and a slot on the boss's team, whose player becomes the owner.
        if (isBoss && bossPlayer is { } playerId) configuration.BossUnit = new() { Id = playerId, UnitId = boss!.Value.Unit };
        // The battle can end for either side: when the main player has nobody left, or when all
        // enemies are dead.
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.MainPlayerHasNoHeroesAndSummons, AmountNeeded.One);
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, AmountNeeded.One);
        return configuration;
    }

    /// <summary>
    /// Common part of guild wars and machine-of-war events, which differ in how an enemy is looked
    /// up and in whether the player's units bring their remaining health. A null remainingHealth
    /// leaves that value unset for each unit.
    /// </summary>
    private BattleConfiguration GetConfigAgainstLineup(
        string id, string boardId, int spawnPointsSet, List<PredefinedUnit?> opponentLineup, Func<string, UnitConfiguration> getEnemyConfiguration,
        EnvironmentAbilities? environmentAbilities, List<IUnitModel>? availableUnits, Dictionary<IUnitModel, int>? remainingHealth, int playerAmmo,
        List<string>? mainPlayerUnits, PlayerType? mainPlayerType, PlayerType? enemyPlayerType, IUnitModel? mainPlayerMachine, PredefinedUnit? opponentMachine,
        bool randomizeAiInput)
    {
        PlayerIdGenerator ids = new();
        PreGamePlayerConfig player = CreateMainPlayer(ids, mainPlayerUnits, mainPlayerType, playerAmmo);
        // The machine's wrapper is created even if the opponent has no machine, and then holds a
        // null unit id.
        PreGamePlayerConfig enemy = new(
            ids, CreateEnemyPlayer(enemyPlayerType), PreGameTurnOrderIndex.Second, opponentLineup, new PredefinedMachineOfWar(opponentMachine?.UnitId), loadUnitsFromConfig: true);
        BattleConfiguration configuration = GetLevelConfigWithRealUnits(
            new(id, boardId, spawnPointsSet, [player, enemy], randomizeAiInput, environmentAbilities: environmentAbilities), getEnemyConfiguration, availableUnits,
            remainingHealth, mainPlayerMachine, extraEnemyUnits: environmentAbilities?.GetExtraEnemyUnits());
        // Asks for the enemy's main units only, whereas campaign and PvP battles ask for all enemy
        // units.
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyMainUnits, AmountNeeded.One);
        return configuration;
    }

    /// <summary>
    /// Replaces the abilities that a modifier names by their modified versions. A modifier belongs
    /// to an ability if its id equals the name of the enum value exactly, including case; a
    /// modifier that fits no loaded ability has no effect here.
    /// </summary>
    private void ModifyAbilities(AbilitiesConfiguration abilities, List<UnitModifier>? modifiers)
    {
        if (modifiers is not { Count: > 0 }) return;
        ModifierBuilder builder = new(_logger, modifiers);
        Modify(abilities.PassiveAbilities);
        Modify(abilities.ActiveAbilities);

        void Modify<T>(OrderedDictionary<T, AbilityConfiguration> ofKind) where T : struct, Enum
        {
            // The keys are copied first, so that the dictionary is not enumerated while its
            // entries are replaced. Assigning to an existing key keeps its position, so the order
            // of the abilities does not change.
            foreach (T type in ofKind.Keys.ToList())
            {
                // The check only decides whether the ability is touched at all. The builder has
                // the whole list of modifiers and works out the result.
                if (modifiers.Exists(modifier => modifier.Id == type.ToString())) ofKind[type] = builder.TryApplyModifierToAbility(type.ToString(), ofKind[type]);
            }
        }
    }

    /// <summary>
    /// Without a type the player is human, and without units the lineup is empty.
    /// loadUnitsFromConfig is false here and true for the opponents built above.
    /// </summary>
    private static PreGamePlayerConfig CreateMainPlayer(
        PlayerIdGenerator ids, IEnumerable<string>? units, PlayerType? type, int ammo = 0, string? machine = null, PreGameTurnOrderIndex turnOrder = PreGameTurnOrderIndex.First) =>
        new(
            ids, new() { Name = "player", PlayerType = type ?? PlayerType.Human, TeamId = TeamId.Team1_Default, MachineOfWarAmmo = ammo }, turnOrder, units ?? [],
            loadUnitsFromConfig: false, machine);

    /// <summary>
    /// Without a type the enemy is played by the AI, the reverse of CreateMainPlayer.
    /// </summary>
    private static PlayerConfiguration CreateEnemyPlayer(PlayerType? type, int ammo = 0) =>
        new() { Name = "enemy", PlayerType = type ?? PlayerType.AI, TeamId = TeamId.Team2_DefaultEnemy, MachineOfWarAmmo = ammo };

    /// <summary>
    /// The flag passed to getEnemyUnit depends on the id alone: an id in the environment's list
    /// gives true wherever it is asked for. Without environment abilities the search yields null,
    /// which the comparison with true turns into false.
    /// </summary>
    private static Func<string, UnitConfiguration> GetEnemyLookUp(Func<string, bool, IUnitModel> getEnemyUnit, EnvironmentAbilities? environmentAbilities)
    {
        List<string>? extraUnits = environmentAbilities?.GetExtraEnemyUnits();
        return id => CreateEnemy(getEnemyUnit(id, extraUnits?.Contains(id) == true), id);
    }

    /// <param name="id">The id in the battle, by which players and waves name the unit; it replaces the unit's own.</param>
    private static UnitConfiguration CreateEnemy(IUnitModel unit, string id)
    {
        // GetUnitConfiguration makes a new object on each call, so the id can be overwritten
        // without changing the model. The replacement matters when the two differ, as with a PvP
        // opponent's unit whose id carries a postfix.
        UnitConfiguration configuration = GetUnitConfiguration(unit);
        configuration.Id = id;
        return configuration;
    }
}
