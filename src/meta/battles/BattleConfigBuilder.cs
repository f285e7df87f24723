/*
 * Holds the steps that are common to the modes and turn a BaseBattleConfig into a finished
 * BattleConfiguration. A mode either calls GetLevelConfigWithRealUnits, which gathers unit ids and
 * works out their configurations, or fills unitsConfig itself and calls CreateBattleConfig. The
 * latter loads the board, then adds units, abilities, the closing bombardment, constants and
 * players, in an order that matters because later steps read what earlier ones stored. The
 * BaseBattleConfig is changed on the way: its unit list may be filled in and its list of players
 * is sorted in place.
 */
using KalnBattle;
using KalnBattle.AI;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Makes the configuration of a battle from the game's configuration. Each mode has a method of its own, which says who plays where with which units; the rest is the same for all. The order of the lists made here decides the numbers of entities, on which recordings rely.
/// </summary>
/// <param name="loadBoard">Finds a board by its id.</param>
public partial class BattleConfigBuilder(
    IUnitProgression unitProgression, BattleConfigGameConfigValues gameConfigValues, IKalnLogger logger, Func<string, BoardConfiguration?> loadBoard)
{
    /// <summary>What the method for a mode passes on to the common part.</summary>
    public sealed class BaseBattleConfig(
        string id, string boardId, int spawnPointsSet, List<PreGamePlayerConfig> players, bool randomizeAiInput, string? abilitiesToHide = null,
        List<UnitConfiguration>? unitsConfig = null, EnvironmentAbilities? environmentAbilities = null)
    {
        public string id = id;
        public string boardId = boardId;
        public int spawnPointsSet = spawnPointsSet;
        public bool randomizeAiInput = randomizeAiInput;
        /// <summary>
        /// AddPlayers sorts this very list by turn order, so a caller that keeps a reference finds
        /// the players in another order afterwards.
        /// </summary>
        public List<PreGamePlayerConfig> players = players;
        /// <summary>Names separated by commas.</summary>
        public string? abilitiesToHide = abilitiesToHide;
        /// <summary>
        /// GetLevelConfigWithRealUnits overwrites whatever is here. Only a mode that calls
        /// CreateBattleConfig directly has to fill it.
        /// </summary>
        public List<UnitConfiguration>? unitsConfig = unitsConfig;
        public EnvironmentAbilities? environmentAbilities = environmentAbilities;
        /// <summary>The round in which the last units arrive.</summary>
        public int lastWave;
    }

    /// <summary>By this round all but one battle in a thousand have a winner.</summary>
    public const int RoundsBeforeBombardment = 20;

    private readonly IUnitProgression _unitProgression = unitProgression;
    private readonly BattleConfigGameConfigValues _gameConfigValues = gameConfigValues;
    private readonly IKalnLogger _logger = logger;

    /// <returns>None when there is no such board.</returns>
    public BattleConfigBoardConfiguration? GetBoardConfig(string boardId)
    {
        if (loadBoard(boardId) is { } board) return board.GetBattleConfigVersion();
        _logger.Log("BattleConfigBuilder.GetLevelConfig: cannot find board", LogTopic.Configuration, LogLevel.Error, StackDict.New("boardId", boardId));
        return null;
    }

    public static void AddDamageProfiles(BattleConfiguration battleConfiguration, DamageProfilesDto? damageProfilesDto)
    {
        // Starts from an empty collection, so calling this again replaces the profiles and does
        // not add to them. Without data the battle has no profiles.
        battleConfiguration.Damage.DamageProfiles = [];
        foreach (var (type, profile) in damageProfilesDto ?? []) battleConfiguration.Damage.DamageProfiles.Add(type, new(type, profile.PiercingRatio, profile.Traits ?? []));
    }

    /// <summary>The place in the turn order of a player that only an ability brings.</summary>
    public static int GetPlayerTurnIndex(BattleConfiguration battleConfig, AbilityPlayerRequirement playerFromAbility)
    {
        List<PlayerId> order = battleConfig.Player.TurnOrder;
        // Finds the first player of the team in the turn order. If players 1 and 2 belong to
        // different teams and the ability's player must come before the team of 2, the index is 1,
        // and inserting there gives 1, new, 2.
        int index = playerFromAbility.Order == AbilityPlayerRequirementOrder.BeforeExistingPlayerInTeam
            ? order.FindIndex(id => battleConfig.Player.Players[id].TeamId == playerFromAbility.TeamId)
            : -1;
        // A requirement with another order, or one whose team has nobody in the turn order, ends
        // up here with -1 and goes to the end.
        return index < 0 ? order.Count : index;
    }

    /// <summary>
    /// Gathers the ids of units that need enemy values, has the unit configurations made from them
    /// and from the override units, and builds the battle.
    /// </summary>
    private BattleConfiguration GetLevelConfigWithRealUnits(
        BaseBattleConfig baseBattleConfig, Func<string, UnitConfiguration> getEnemyConfiguration, List<IUnitModel>? overrideMainPlayerUnits,
        Dictionary<IUnitModel, int>? mainPlayerUnitsRemainingHealth = null, IUnitModel? overrideMainPlayerMachine = null,
        IUnitModel? overrideEnemyPlayerMachine = null, IEnumerable<string>? extraEnemyUnits = null)
    {
        // Extra ids come first, followed by those of the players in list order. Empty places among
        // predefined units go in as null, and an id may occur more than once.
        List<string?> enemies = [.. extraEnemyUnits ?? []];
        // Players without this flag add nothing here.
        foreach (PreGamePlayerConfig player in baseBattleConfig.players.Where(player => player.LoadUnitsFromConfig))
        {
            enemies.AddRange(player.PredefinedUnits.Select(unit => unit?.UnitId));
            if (player.PredefinedMachineOfWar is { } machine) enemies.Add(machine.UnitId);
            // Units that may be drafted during the battle need their configuration from the start,
            // like those already placed.
            enemies.AddRange(player.PlayerConfiguration.Drafting.UnitsToDraft);
        }
        baseBattleConfig.unitsConfig = GetRealUnitConfigurations(
            enemies, getEnemyConfiguration, overrideMainPlayerUnits, overrideMainPlayerMachine, overrideEnemyPlayerMachine, mainPlayerUnitsRemainingHealth);
        return CreateBattleConfig(baseBattleConfig);
    }

    private BattleConfiguration CreateBattleConfig(BaseBattleConfig baseBattleConfig)
    {
        BattleConfiguration configuration = new()
        {
            Id = baseBattleConfig.id, SpawnPointSetIndex = baseBattleConfig.spawnPointsSet, DefaultActiveAbility = ActiveAbilityType.Brem_NormalAttack,
            Utilities = UtilitiesConfigurationParser.ParseAIUtilitiesConfiguration(_gameConfigValues.aiUtilities, _logger),
            UseGroupForAddUnit = true, RandomizeAiInput = baseBattleConfig.randomizeAiInput,
            // Most heroes have abilities of an earlier version of the game. Without this switch the computer would not use them.
            EnableKalnAbilities = true,
        };
        configuration.Targeting.EnableObscuringTerrain = true;
        LoadBoardIntoBattleConfig(configuration, baseBattleConfig.boardId, _gameConfigValues.tiles);
        // Units have to be there before the abilities, because AddAbilities decides what to load
        // by walking through them.
        AddUnits(configuration, baseBattleConfig);
        AddAbilities(configuration, baseBattleConfig.environmentAbilities);
        // Needs the environment abilities stored by the step above, and has to precede AddPlayers,
        // which asks the abilities in force, the bombardment included, which players they require.
        AddEnd(configuration, baseBattleConfig.lastWave);
        AddConstants(configuration);
        AddPlayers(configuration, baseBattleConfig.players);
        // Counts the players of each team, so it can run only once AddPlayers has added those that
        // abilities bring.
        RemovePlacesOfAbsentPlayers(configuration);
        return configuration;
    }

    /// <summary>
    /// If the board is not found, GetBoardConfig logs it and Board stays null. Building goes on,
    /// and RemovePlacesOfAbsentPlayers then has nothing to do.
    /// </summary>
    private void LoadBoardIntoBattleConfig(BattleConfiguration battleConfig, string boardId, List<TileConfiguration> tiles) =>
        (battleConfig.Board, battleConfig.Tiles) = (GetBoardConfig(boardId)!, tiles.ConvertAll(tile => tile.GetBattleConfigVersion()));

    private void AddUnits(BattleConfiguration configuration, BaseBattleConfig baseBattleConfig)
    {
        // The names do not say whether an ability is active or passive, so each is parsed as both.
        // A name that one of the enums lacks becomes the default value of that enum, so both lists
        // are as long as the list of names.
        string[] hidden = baseBattleConfig.abilitiesToHide?.Split(',') ?? [];
        configuration.AbilitiesToHide = [.. hidden.Select(Parse<ActiveAbilityType>)];
        List<TriggeredAbilityType> hiddenPassives = [.. hidden.Select(Parse<TriggeredAbilityType>)];
        foreach (UnitConfiguration unit in baseBattleConfig.unitsConfig ?? [])
        {
            // Changes the unit configuration itself. As this happens before AddAbilities, a hidden
            // ability is not loaded on account of this unit's lists, though a trait can still
            // bring it.
            foreach (ActiveAbilityType ability in configuration.AbilitiesToHide) unit.ActiveAbilities.Remove(ability);
            foreach (TriggeredAbilityType ability in hiddenPassives) unit.PassiveAbilities.Remove(ability);
            configuration.Units.Add(unit);
        }
        // Some abilities of the battlefield bring units that the mode does not know.
        foreach (string id in baseBattleConfig.environmentAbilities?.GetExtraEnemyUnits() ?? [])
        {
            // A unit that the mode has already configured keeps those values. Units added here
            // come after the loop above, so no abilities are hidden from them.
            if (!configuration.Units.Exists(unit => unit.Id == id)) configuration.Units.Add(GetUnitOfAnyKind(id));
        }

        static T Parse<T>(string name) where T : struct, Enum => Enum.TryParse(name, out T value) ? value : default;
    }

    /// <summary>
    /// Loads the configurations that the units need through their abilities and traits, then the
    /// global ones, and finally those of this battle's environment abilities.
    /// </summary>
    private void AddAbilities(BattleConfiguration configuration, EnvironmentAbilities? environmentAbilities)
    {
        AbilitiesConfiguration abilities = configuration.Abilities;
        foreach (UnitConfiguration unit in configuration.Units)
        {
            foreach (ActiveAbilityType ability in unit.ActiveAbilities)
            {
                // The check spares a second lookup when several units share an active ability.
                if (ability != ActiveAbilityType.None && !abilities.ActiveAbilities.ContainsKey(ability)) AddActive(ability);
            }
            foreach (TriggeredAbilityType ability in unit.PassiveAbilities)
            {
                AddPassive(ability);
                // Some passive abilities rely on an active one that the unit itself need not list.
                if (StaticBattleRules.TriggeredAbility.GetActiveThatShouldBeIncludedInConfig(ability) is { } active) AddActive(active);
            }
            foreach (UnitTrait trait in unit.Traits)
            {
                if (StaticBattleRules.Trait.GetTriggeredAbility(trait) is { } ability) AddPassive(ability);
                // An active ability that comes from a trait needs its configuration, or it would have no cooldown.
                if (StaticBattleRules.Trait.GetActiveAbility(trait) is { } active && !abilities.ActiveAbilities.ContainsKey(active)) AddActive(active);
            }
        }
        foreach (var (id, ability) in _unitProgression.LoadAllGloballyConfiguredPassiveAbilityConfigs())
        {
            // An environment ability is stored under its full id, which combines the type with a
            // name, so one type can have several sets of values. AddEnd uses this for its own
            // variant. Other abilities are stored by type alone.
            if (StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(id.AbilityType)) abilities.AddEnvironmentAbility(id, ability);
            else abilities.Add(id.AbilityType, ability);
        }
        foreach (var (trait, ability) in _unitProgression.LoadAllGloballyConfiguredTraitConfigs()) abilities.Add(trait, ability);
        // Without environment abilities the list of those in force is left as it was, and AddEnd
        // can still add to it.
        if (environmentAbilities == null) return;
        foreach (var (id, ability) in environmentAbilities.AbilitiesConfigurations) abilities.AddEnvironmentAbility(id, ability);
        // The lists are copied, since a mode may add to them. Their entries are the same objects.
        configuration.EnvironmentAbilities.EnvironmentAbilities = [.. environmentAbilities.Abilities ?? []];
        configuration.EnvironmentAbilities.EnhancementsEnvironmentAbilities = [.. environmentAbilities.EnhancementAbilities ?? []];

        // An ability without a configuration reads as one without values.
        void AddActive(ActiveAbilityType type)
        {
            // The lookup goes by the name of the enum member, so renaming a member without its
            // entry in the game's configuration would leave the ability without values.
            if (_unitProgression.GetAbilityConfig(type.ToString()) is { } ability) abilities.Add(type, ability);
            // The computer rates these abilities as if their unit also had the passive ability that goes with them.
            if (type == ActiveAbilityType.ForHonor) AddPassive(TriggeredAbilityType.SpiritBlades);
            if (type == ActiveAbilityType.TongueStrike) AddPassive(TriggeredAbilityType.NomNom);
        }

        void AddPassive(TriggeredAbilityType type)
        {
            if (_unitProgression.GetAbilityConfig(type.ToString()) is { } ability) abilities.Add(type, ability);
        }
    }

    /// <summary>Adds the bombardment that ends a battle, unless the mode ends it sooner: units that summon or heal fast enough could otherwise fight for ever.</summary>
    private static void AddEnd(BattleConfiguration configuration, int lastWave)
    {
        const TriggeredAbilityType end = TriggeredAbilityType.EnvEndBombardment;
        List<EnvironmentAbilityConfiguration> abilities = configuration.EnvironmentAbilities.EnvironmentAbilities;
        // Nothing is added if the battle already has a bombardment in force, or if the global
        // configuration holds no usual one to copy.
        if (abilities.Exists(ability => ability.Type == end) || !configuration.Abilities.EnvironmentAbilities.TryGetValue(end, out var usual)) return;
        // The values are copied before the change, so the usual entry keeps its own number of
        // rounds.
        AbilityConfiguration late = new(usual);
        // Counting starts at the last arrivals: if they come in round 6 the value is 26, and in a
        // battle without waves, where lastWave is 0, it is 20.
        late.Add(AbilityConstantType.nrOfRounds, lastWave + RoundsBeforeBombardment);
        TriggeredAbilityConfigId id = new(end, "Late");
        configuration.Abilities.AddEnvironmentAbility(id, late);
        // Storing the values under the id does not start the ability. Only this entry, which
        // refers to that id, puts it in force.
        abilities.Add(new() { ConfigId = id });
    }

    private void AddConstants(BattleConfiguration configuration)
    {
        GlobalValuesDTO globals = _gameConfigValues.globalValuesDto;
        // Replaces the damage settings as a whole, which is why the damage profiles are added at
        // the end of this method: set earlier, they would be lost here.
        configuration.Damage = new()
        {
            ElevationBonus = globals.elevationBonus, ClassBonus = globals.classBonus, AffinityBonus = globals.affinityBonus, ArmorPercentage = globals.armorPct,
            DamageSpreadPercentage = globals.dmgSpread, KnockbackPercentage = globals.knockbackPct, RangedInMeleeReductionPercentage = globals.rangeAdjacecyBonus,
            TrenchReductionPercentage = globals.trenchBonus, AllowOverkill = true, OverkillDmgPctOfHealth = globals.overkillDmgPctOfHealth,
            DamagedMachineDestroyChanceIncrease = globals.damagedMachineDestroyChanceIncrease,
        };
        // Without these values the battle keeps the effect settings with which its configuration
        // was created.
        if (globals.unitEffectVariables is { } effects)
        {
            configuration.Effect = new()
            {
                PinnedDmgReductionPct = effects.pinnedDmgReductionPct, PinnedMovementReduction = effects.pinnedMovementReduction,
                StunnedMovement = effects.stunnedMovement, StunnedDmgReductionPct = effects.stunnedDmgReductionPct, LumivexDmgBonusPct = effects.lumivexDmgBonusPct,
                IceCritDmgBonusPct = effects.iceCritDmgBonusPct, ContaminatedArmorReductionPct = effects.contaminatedArmorReductionPct,
                MachineVengeanceExtraPct = effects.machineVengeanceExtraPct,
            };
        }
        // The level to which heroes can raise their abilities, for each rarity.
        foreach (HeroProgressionStepDto step in _gameConfigValues.heroProgressionSteps ?? [])
        {
            configuration.UnitProgression.HeroProgressionSteps.Add(new(step.rarity.ToRarity(), step.maxXpLevel));
        }
        AddDamageProfiles(configuration, _gameConfigValues.weaponClassesDto);
    }

    private void AddPlayers(BattleConfiguration configuration, List<PreGamePlayerConfig> players)
    {
        // The sort is stable, so players with the same index keep their order in the list. The
        // result is a separate list, because the original is emptied before it is refilled.
        List<PreGamePlayerConfig> sorted = [.. players.OrderBy(player => player.TurnOrderIndex)];
        players.Clear();
        players.AddRange(sorted);
        // Holds the highest id in use, from which new players are numbered. With players 1 and 2,
        // a player required by an ability becomes 3 and the environment 4.
        PlayerId last = 0;
        foreach (PreGamePlayerConfig player in players)
        {
            if (player.PlayerId > last) last = player.PlayerId;
            configuration.Player.Players.Add(player.PlayerId, player.PlayerConfiguration);
            AddPlayerPredefinedUnits(configuration, player.PlayerId, player.PredefinedUnits);
            AddPlayerPredefinedMachine(configuration, player.PlayerId, player.PredefinedMachineOfWar);
            configuration.Player.TurnOrder.Add(player.PlayerId);
        }
        // The requirements are gathered in full before the first player is added, so players added
        // in this loop do not count as already present in that check.
        foreach (AbilityPlayerRequirement requirement in GetAdditionalPlayersRequiredByEnvironmentAbilities(configuration))
        {
            last++;
            // The player is registered before its id enters the turn order, because the search for
            // the next one's place looks up every id it meets there.
            configuration.Player.Players.Add(last, new() { Name = $"Ability-{(int)last}", PlayerType = PlayerType.AI, TeamId = requirement.TeamId });
            configuration.Player.TurnOrder.Insert(GetPlayerTurnIndex(configuration, requirement), last);
        }
        // A mode that brings its own environment player keeps it at its own place. Otherwise one
        // is added here, after everybody else in the turn order.
        if (players.Exists(player => player.PlayerConfiguration.PlayerType == PlayerType.Environment)) return;
        last++;
        configuration.Player.Players.Add(last, new() { Name = "Environment", PlayerType = PlayerType.Environment, TeamId = TeamId.Environment });
        configuration.Player.TurnOrder.Add(last);
    }

    private static void AddPlayerPredefinedUnits(BattleConfiguration battleConfig, PlayerId playerId, List<PredefinedUnit?>? predefinedUnits)
    {
        // A player without predefined units gets no entry at all. Otherwise empty places and blank
        // ids are dropped, so a list of one unit, a null and a blank id leaves one unit. If
        // nothing remains, the entry is still added, with an empty list.
        if (predefinedUnits is { Count: > 0 }) battleConfig.PredefinedUnits.Add(new() { Id = playerId, Units = [.. predefinedUnits.OfType<PredefinedUnit>().Where(unit => !string.IsNullOrWhiteSpace(unit.UnitId))] });
    }

    private static void AddPlayerPredefinedMachine(BattleConfiguration battleConfig, PlayerId playerId, PredefinedMachineOfWar? predefinedMachine)
    {
        // As with units, a player without a machine gets no entry.
        if (predefinedMachine != null) battleConfig.PredefinedMachines.Add(new() { Id = playerId, MachineOfWar = predefinedMachine });
    }

    /// <summary>Boards also have places for players that only some environment abilities bring.</summary>
    public static void RemovePlacesOfAbsentPlayers(BattleConfiguration configuration)
    {
        foreach (SpawnPointSetConfiguration set in configuration.Board?.SpawnPointSets ?? [])
        {
            // The index counts from 0 within the team, so a group stays only if the team has more
            // players than its index. With one player in the team, index 0 stays and index 1 goes;
            // a team without players loses its groups.
            set.SpawnPointGroups.RemoveAll(group =>
            {
                var (team, index) = group.TeamWithPlayerIndex.Unfold();
                return configuration.Player.Players.Values.Count(player => player.TeamId == team) <= (int)index;
            });
        }
    }

    private OrderedSet<AbilityPlayerRequirement> GetAdditionalPlayersRequiredByEnvironmentAbilities(BattleConfiguration battleConfig)
    {
        // Equal requirements of several abilities are kept once, so these abilities share a
        // player. The set keeps the order of the abilities, and that order decides the ids handed
        // out in AddPlayers.
        OrderedSet<AbilityPlayerRequirement> requirements = [];
        foreach (EnvironmentAbilityConfiguration ability in battleConfig.EnvironmentAbilities.EnvironmentAbilities)
        {
            foreach (AbilityPlayerRequirement requirement in StaticBattleRules.TriggeredAbility.GetPlayerRequiredByAbility(ability.Type) ?? [])
            {
                // This only warns. The requirement is added below all the same, so the team then
                // has more than one player.
                if (requirement.ShouldBeOnlyPlayerInTeam && HasMatchingPlayer(battleConfig, requirement))
                {
                    _logger.Log(
                        $"Ability {ability.ConfigId} need a player with team {requirement.TeamId}, but there is already such a player. "
                        + " The ability or other Environmental abilities might not correctly.  Check that the ability is being used in the correct mode, and that the "
                        + "combination of environmental abilities in this battle makes sense.", LogLevel.Warning);
                }
                requirements.Add(requirement);
            }
        }
        return requirements;
    }

    /// <summary>
    /// Looks at the team alone; the place in the turn order that the requirement asks for plays no
    /// part.
    /// </summary>
    private static bool HasMatchingPlayer(BattleConfiguration battleConfig, AbilityPlayerRequirement playerRequirement) =>
        battleConfig.Player.FindPlayerConfigByTeam(playerRequirement.TeamId) != null;
}
