/*
 * Builds battle configurations for modes whose enemies arrive round by round, and for a linear
 * hero event whose enemies are known from the start. In the wave modes CreatePlayersOfWaves makes
 * the two players, a spawning plan keyed by round is drawn up together with a set of enemy ids,
 * and GetConfigOfWaves hands both to the common builder. Plan and set must be complete before that
 * call, because the unit configurations and the closing bombardment are worked out from them
 * there. Drafting, score and victory conditions are added to the finished configuration
 * afterwards. The linear hero event makes its own list of units and goes straight to
 * CreateBattleConfig.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public partial class BattleConfigBuilder
{
    /// <param name="maxedOut">Whether the unit is as good as it can be at the rarity.</param>
    public delegate IUnitModel GetSurivalPlayerUnit(string unitId, Rarity? rarity, bool maxedOut);

    /// <summary>
    /// Makes one tier of enemies per round from the waves and lets the main player draft from
    /// draftingIds instead of starting with predefined units.
    /// </summary>
    public BattleConfiguration GetWavesConfig(
        WaveBattleConfigDto waveBattleConfigDto, string[] draftingIds, EnvironmentAbilities? environmentAbilities, List<IUnitModel>? overrideMainPlayerUnits,
        PlayerType? mainPlayerType = null, bool randomizeAiInput = false)
    {
        var (players, enemy) = CreatePlayersOfWaves(overrideMainPlayerUnits, mainPlayerType, areSpawnPointsTemporary: true);
        UnitSpawningOverTimeConfiguration spawning = new();
        OrderedSet<string> enemies = [];
        // The counter runs on through the waves, and the units under one tag share a number. A
        // first wave with two units under one tag and one under another gets the groups 1, 1, 2,
        // and the next wave starts at 3.
        int group = 1;
        for (int i = 0; i < waveBattleConfigDto.waves.Count; i++)
        {
            List<UnitSpawningOverTimeConfiguration.UnitToSpawn> units = [];
            foreach (var (tag, ids) in waveBattleConfigDto.waves[i].enemies ?? [])
            {
                AddUnitsOfTag(units, enemies, tag, ids, SpawnSource.AfterTurn, () => group);
                group++;
            }
            int round = waveBattleConfigDto.waves[i].round;
            // The first wave of a round wins. A later one for the same round is logged and its
            // units never spawn, though their ids are already in the set and so still get a unit
            // configuration. Index is the place in the list of waves, not the round.
            if (!spawning.Tiers.ContainsKey(round)) spawning.Tiers.Add(round, new() { [enemy] = new() { Index = i, ToSpawn = units } });
            else
            {
                _logger.Log(
                    "Trying to add same round twice from wave config", LogTopic.Configuration, LogLevel.Warning,
                    StackDict.New("battleNr", waveBattleConfigDto.battleNr, "round", round));
            }
        }
        BattleConfiguration configuration = GetConfigOfWaves(
            new("waves", waveBattleConfigDto.BoardId!, 0, players, randomizeAiInput, environmentAbilities: environmentAbilities), overrideMainPlayerUnits,
            AddExtraUnits(enemies, environmentAbilities), spawning);
        // This runs even when override units are given: they supply unit values here, not a
        // starting line-up. The draft below provides the units instead.
        configuration.PredefinedUnits.Clear();
        // The lookup may fall back on a computer player only if the main player is one. It has to
        // find somebody, since reading Value of an empty result throws.
        configuration.Player.FindHumanPlayerConfig(useAiAsBackup: mainPlayerType == PlayerType.AI)!.Value.Configuration.Drafting =
            new() { DraftAfterUnitDeath = true, UnitsToDraft = [.. draftingIds], SelectionAmountPerDraft = 2 };
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, AmountNeeded.One);
        return configuration;
    }

    /// <summary>
    /// Brings the waves from the ocean and limits the battle by rounds. Override units, if given,
    /// stay as the main player's predefined units, and there is no draft.
    /// </summary>
    public BattleConfiguration GetTreasureBeachConfig(
        TreasureBeachBattleConfigDto config, EnvironmentAbilities? environmentAbilities, List<IUnitModel>? overrideMainPlayerUnits,
        PlayerType? mainPlayerType = null, bool randomizeAiInput = false)
    {
        var (players, enemy) = CreatePlayersOfWaves(overrideMainPlayerUnits, mainPlayerType, areSpawnPointsTemporary: false);
        UnitSpawningOverTimeConfiguration spawning = new() { UseAtomicGroup = true };
        OrderedSet<string> enemies = [];
        List<WaveConfigDto> waves = config.waves ?? [];
        int group = 0;
        for (int i = 0; i < waves.Count; i++)
        {
            List<UnitSpawningOverTimeConfiguration.UnitToSpawn> units = [];
            // Here the counter goes up for every unit and not for every tag, so no two units share
            // a group: three units under one tag get 0, 1 and 2.
            foreach (var (tag, ids) in waves[i].enemies ?? []) AddUnitsOfTag(units, enemies, tag, ids, SpawnSource.OceanWave, () => group++);
            // Rounds have to be unique in this mode, because adding a key twice to a dictionary
            // throws.
            spawning.Tiers.Add(waves[i].round, new() { [enemy] = new() { Index = i, ToSpawn = units } });
        }
        // Linked NPCs join the ids so that they have a unit configuration, but no tier spawns
        // them. This has to come before the configuration is built from the set.
        enemies.AddRange(GetNecessaryLinkedNpcs([.. enemies], _gameConfigValues.linkedNpcs));
        BattleConfiguration configuration = GetConfigOfWaves(
            new("treasureBeach", config.BoardId!, config.SpawnPointsSet, players, randomizeAiInput, environmentAbilities: environmentAbilities), overrideMainPlayerUnits,
            AddExtraUnits(enemies, environmentAbilities), spawning);
        if (overrideMainPlayerUnits == null) configuration.PredefinedUnits.Clear();
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.MainPlayerHasNoHeroesAndSummons, AmountNeeded.One);
        // The limit is the number of waves and not the round of the last one: five waves give 5,
        // whichever rounds they are set for.
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.MainPlayerRoundLimitation, (AmountNeeded)waves.Count);
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnitsInclPlayer1Objects, AmountNeeded.One);
        return configuration;
    }

    /// <summary>
    /// Builds a battle in which the main player keeps drafting units of rising rarity. The override
    /// units matter only through their ids and through being given at all; the values of units come
    /// from getPlayerUnit.
    /// </summary>
    public BattleConfiguration GetSurvivalConfig(
        SurvivalEventModuleData.SurvivalConfigDto survivalBattleConfigDto, BattleSetConfigDto battleSetConfig, Rarity startRarity, int reinforcementShield,
        int featuredHeroBoostPct, List<string> availableMainPlayerUnitIds, GetSurivalPlayerUnit getPlayerUnit, EnvironmentAbilities? environmentAbilities,
        List<IUnitModel>? overrideMainPlayerUnits, PlayerType? mainPlayerType = null, bool randomizeAiInput = false)
    {
        var (players, enemy) = CreatePlayersOfWaves(overrideMainPlayerUnits, mainPlayerType, areSpawnPointsTemporary: true);
        // The main player is at index 0 only until the configuration is built, since AddPlayers
        // sorts this same list by turn order and the enemy moves first.
        players[0].PlayerConfiguration.StartRarity = startRarity;
        var (spawning, enemies) = GetUnitsSpawningOverTime(battleSetConfig, enemy, null);

        // Units gain rarities during the battle, so each is listed at all of them.
        List<IUnitModel> pool = [];
        foreach (string id in availableMainPlayerUnitIds)
        {
            foreach (Rarity rarity in Enum.GetValues<Rarity>()) pool.Add(getPlayerUnit(id, rarity, false));
            // Besides one model per rarity, each id gets one that is asked for without a rarity.
            pool.Add(getPlayerUnit(id, null, false));
        }
        // Each id has one configuration, so a hero whom the player owns fights with the player's values, also for the enemies.
        foreach (string id in ExtractExtraHeroesFromUnitsAbilities(enemies, GetUnitOfAnyKind).Except(availableMainPlayerUnitIds))
        {
            // These heroes can appear only through abilities of the enemies and are not available
            // to the player, so they are requested as maxed out, unlike the ones above.
            foreach (Rarity rarity in Enum.GetValues<Rarity>()) pool.Add(getPlayerUnit(id, rarity, true));
        }
        // The pool takes the place of the override units that other wave modes pass here.
        BattleConfiguration configuration = GetConfigOfWaves(
            new("survival", battleSetConfig.boardId, 0, players, randomizeAiInput, environmentAbilities: environmentAbilities), pool, enemies, spawning);
        if (overrideMainPlayerUnits == null) configuration.PredefinedUnits.Clear();

        PlayerConfiguration drafting = configuration.Player.FindHumanPlayerConfig(useAiAsBackup: mainPlayerType == PlayerType.AI)!.Value.Configuration;
        drafting.Drafting = new()
        {
            DraftAfterUnitDeath = true, UnitsToDraft = availableMainPlayerUnitIds, SelectionAmountPerDraft = 3, DraftingReinforcementCost = 1, RerollCost = 1,
            CanRerollDraft = true, IsRandomCrashLanding = true, IsPrioritized = true,
        };
        drafting.ReinforcementShield = reinforcementShield;
        configuration.Score = new() { Kill = new(survivalBattleConfigDto.scorePerKill ?? []), TurnSkipped = survivalBattleConfigDto.scorePerTurnSkipped };
        foreach (BattleSetWaveConfigDto wave in battleSetConfig.waves)
        {
            // A wave without an army score gets no entry, so completing it is not listed as worth
            // anything.
            if (wave.armyScore is { } score) configuration.Score.CompleteWave.Add(wave.round, score);
        }
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, AmountNeeded.One);

        // All battles share these configurations, so a copy is changed.
        foreach (TriggeredAbilityType type in configuration.Abilities.PassiveAbilities.Keys.Where(StaticBattleRules.TriggeredAbility.IsPowerUpThatAppliesShieldToTarget).ToList())
        {
            // The matching types were put in a list before the loop, because the loop adds to the
            // same abilities that it searches, and changing a dictionary while its keys are being
            // read can throw.
            AbilityConfiguration powerUp = new(configuration.Abilities.PassiveAbilities[type]);
            powerUp.Add(AbilityConstantType.shieldPct, 0);
            configuration.Abilities.Add(type, powerUp);
        }
        AbilityConfiguration boost = new(AbilityConstantType.unitId, survivalBattleConfigDto.featuredHeroId ?? "");
        // Damage and health get the same percentage: a featuredHeroBoostPct of 20 is stored as 20
        // for both.
        boost.Add(AbilityConstantType.dmgPct, featuredHeroBoostPct);
        boost.Add(AbilityConstantType.healthPct, featuredHeroBoostPct);
        configuration.Abilities.EnvironmentAbilities.Add(TriggeredAbilityType.EnvSurvivalStatBoost, boost);
        // The line above stores the values and this one puts the ability in force; ConfigId links
        // the two. AddPlayers has already run, so no extra player is looked up for this ability.
        configuration.EnvironmentAbilities.EnvironmentAbilities.Add(new() { ConfigId = TriggeredAbilityType.EnvSurvivalStatBoost });
        return configuration;
    }

    /// <summary>
    /// The plainest of the wave modes: the main player's predefined units stay, and there is
    /// neither a draft nor a score.
    /// </summary>
    public BattleConfiguration GetLegendaryEventConfig(
        BattleSetConfigDto battleSetConfig, EnvironmentAbilities? environmentAbilities, List<IUnitModel>? overrideMainPlayerUnits, PlayerType? mainPlayerType = null,
        bool randomizeAiInput = false)
    {
        var (players, enemy) = CreatePlayersOfWaves(overrideMainPlayerUnits, mainPlayerType, areSpawnPointsTemporary: true);
        var (spawning, enemies) = GetUnitsSpawningOverTime(battleSetConfig, enemy, null);
        BattleConfiguration configuration = GetConfigOfWaves(
            new("legendary", battleSetConfig.boardId, 0, players, randomizeAiInput, environmentAbilities: environmentAbilities), overrideMainPlayerUnits,
            AddExtraUnits(enemies, environmentAbilities), spawning);
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, AmountNeeded.One);
        return configuration;
    }

    /// <param name="unlockedUnits">The units that the player may deploy.</param>
    public BattleConfiguration GetLinearHeroEventConfig(
        LinearHeroEventEncounterId encounterId, string boardId, int spawnPointSetIndex, List<string> unlockedUnits, List<string> enemies,
        Func<string, IUnitModel> getUnit, EnvironmentAbilities? environmentAbilities, List<IUnitModel>? overrideMainPlayerUnits, PlayerType? mainPlayerType = null,
        PlayerType? enemyPlayerType = null, bool randomizeAiInput = false)
    {
        // An id gets one configuration, and the first source to name it wins. A unit that is both
        // unlocked and an enemy stands once in the list, at its place among the unlocked units.
        // The order of the sources below therefore matters.
        OrderedSet<string> added = [];
        List<UnitConfiguration> units = [];
        foreach (string id in unlockedUnits.Concat(enemies.Where(id => !string.IsNullOrWhiteSpace(id)))) Add(id);
        foreach (IUnitModel summon in _unitProgression.GetSummonUnits())
        {
            // Summons are configured from their own model and not through getUnit, unless their id
            // came up earlier as an unlocked unit or an enemy.
            if (added.Add(summon.Id)) units.Add(GetUnitConfiguration(summon));
        }
        foreach (string id in (environmentAbilities?.GetExtraEnemyUnits() ?? []).Concat(GetNecessaryLinkedNpcs(enemies, _gameConfigValues.linkedNpcs))) Add(id);
        // Comes last, as it is given the ids and units gathered so far.
        AddWhoeverIsBrought(added, units);

        PlayerIdGenerator ids = new();
        PreGamePlayerConfig player = CreateMainPlayer(ids, overrideMainPlayerUnits?.Select(unit => unit.Id), mainPlayerType);
        // The enemy gets the list with its blank ids, which were skipped above.
        // AddPlayerPredefinedUnits leaves blank ones out later.
        PreGamePlayerConfig enemy = new(
            ids, CreateEnemyPlayer(enemyPlayerType), PreGameTurnOrderIndex.Second, enemies, predefinedMachineOfWar: null, loadUnitsFromConfig: true);
        // No last wave is set, so it stays 0 and the bombardment of AddEnd counts from the start
        // of the battle.
        BattleConfiguration configuration = CreateBattleConfig(new(
            $"LinearHeroEvent_{encounterId.GetStringValue()}", boardId, spawnPointSetIndex, [player, enemy], randomizeAiInput, unitsConfig: units,
            environmentAbilities: environmentAbilities));
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, AmountNeeded.One);
        return configuration;

        void Add(string id)
        {
            if (added.Add(id)) units.Add(CreateEnemy(getUnit(id), id));
        }
    }

    private BattleConfiguration GetConfigOfWaves(
        BaseBattleConfig baseBattleConfig, List<IUnitModel>? mainPlayerUnits, OrderedSet<string> enemies, UnitSpawningOverTimeConfiguration spawning)
    {
        // Must be set before the configuration is built, because AddEnd reads it to place the
        // bombardment after the last arrivals. The ids go in as extra units, since the enemy
        // player has no predefined units from which they could be gathered.
        baseBattleConfig.lastWave = GetLastWave(spawning);
        BattleConfiguration configuration = GetLevelConfigWithRealUnits(baseBattleConfig, GetUnitOfAnyKind, mainPlayerUnits, extraEnemyUnits: enemies);
        configuration.UnitSpawningOverTime = spawning;
        return configuration;
    }

    /// <summary>
    /// Tiers for the rounds 1, 3 and 6 give 6. Without tiers the default of 0 is used, where Max
    /// alone would throw.
    /// </summary>
    private static int GetLastWave(UnitSpawningOverTimeConfiguration spawning) => spawning.Tiers.Keys.DefaultIfEmpty().Max();

    /// <summary>The enemy, whose units come in waves, moves first.</summary>
    private static (List<PreGamePlayerConfig> Players, PlayerId Enemy) CreatePlayersOfWaves(
        List<IUnitModel>? mainPlayerUnits, PlayerType? mainPlayerType, bool areSpawnPointsTemporary)
    {
        PlayerIdGenerator ids = new();
        // Both players draw on one generator, and the main player is made first although it moves
        // second. Swapping the two statements could change who has which id.
        PreGamePlayerConfig player = CreateMainPlayer(ids, mainPlayerUnits?.Select(unit => unit.Id), mainPlayerType, turnOrder: PreGameTurnOrderIndex.Second);
        PreGamePlayerConfig enemy = new(
            ids, CreateEnemyPlayer(PlayerType.AI), PreGameTurnOrderIndex.First, [], loadUnitsFromConfig: true);
        enemy.PlayerConfiguration.AreSpawnPointsTemporary = areSpawnPointsTemporary;
        return ([player, enemy], enemy.PlayerId);
    }

    private static void AddUnitsOfTag(
        List<UnitSpawningOverTimeConfiguration.UnitToSpawn> units, OrderedSet<string> enemies, string tag, List<string> ids, SpawnSource source, Func<int> getGroup)
    {
        // The set keeps an id once while the list keeps every unit: the ids a, a, b give two
        // enemies to configure and three units to spawn. The group is asked for once per unit, so
        // the caller decides whether units share it.
        enemies.AddRange(ids);
        foreach (string id in ids) units.Add(new() { UnitId = id, SpawnPointTag = tag, Group = getGroup(), SpawnSource = source });
    }

    private static OrderedSet<string> AddExtraUnits(OrderedSet<string> enemies, EnvironmentAbilities? environmentAbilities)
    {
        // Changes the set it is given and returns that same set, so that the call can stand inside
        // an argument list.
        enemies.AddRange(environmentAbilities?.GetExtraEnemyUnits() ?? []);
        return enemies;
    }

    /// <summary>
    /// Serves as the source of enemy values for the wave modes, and in AddUnits for units that the
    /// battlefield brings.
    /// </summary>
    private UnitConfiguration GetUnitOfAnyKind(string id) => CreateEnemy(_unitProgression.GetUnitOfAnyKind(id), id);
}
