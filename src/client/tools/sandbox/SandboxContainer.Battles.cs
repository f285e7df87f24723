/*
 * Turns the state of the panel into the configuration of one battle. GetSandboxBattleConfig first
 * asks GetWhatIsMissing, then hands over to the builder for the chosen mode or rule set, which
 * reads the picks, toggles and dropdowns as they are at that moment. Most builders end in Finish,
 * which sets what is common to all modes. The builders rely on the check having passed: Board, for
 * example, has no value to return while no board is chosen.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// Creates a battle of the chosen mode from the panel's controls
public sealed partial class SandboxContainer
{
    /// <summary>
    /// The two tiers go to the endless configurations from which a treasure beach or waves battle
    /// is generated. The last number caps the environment level that can be typed.
    /// </summary>
    private const int MinTreasureBeachTier = 10, MinWavesTier = 15, MaxEnvironmentLevel = 100;

    private PlayerType Player1Type => HotseatPlayer1HumanToggle.On ? PlayerType.Human : PlayerType.AI;
    private PlayerType Player2Type => HotseatPlayer2HumanToggle.On ? PlayerType.Human : PlayerType.AI;
    /// <summary>
    /// These are the live lists behind the panel, so builders copy them with a spread instead of
    /// handing them on. Otherwise a later tap could change a battle that has already been set up.
    /// </summary>
    private List<IUnitModel> Player1Units => _hotseatUnitsPlayers[0];
    private List<IUnitModel> Player2Units => _hotseatUnitsPlayers[1];

    /// <summary>The rules for drafts of live matches, or those of the content if the server has sent none.</summary>
    private DraftConfigDto? DraftConfig => _syncPvpProgression.GetDraftConfig() ?? Globals.Get().gameConfigData.gameConfigDto!.battles.syncPvpRulesetConfigs?.Draft;
    /// <summary>
    /// Only for use once a board is chosen. Waves and treasure beach can start without one, so
    /// their builders must not read this.
    /// </summary>
    private BoardIdWithSpawnpointSet Board => _hotsetCurrentBattle!.Board;

    /// <returns>Null while a choice is missing.</returns>
    public ISandboxBattleConfig? GetSandboxBattleConfig() => GetWhatIsMissing() != null ? null : GetSelectedGameMode() switch
    {
        ({ } gameMode, _) => GetSandboxBattleConfigForGameMode(gameMode),
        (_, { } ruleSet) => GetSandboxBattleConfigForPvpGameMode(ruleSet),
        _ => null,
    };

    /// <summary>
    /// The result can be null even after GetWhatIsMissing has passed: for an unlisted mode, a guild
    /// boss board without a boss, or an event battle without campaign data. Callers have to handle
    /// that.
    /// </summary>
    private ISandboxBattleConfig? GetSandboxBattleConfigForGameMode(GameMode gameMode) => gameMode switch
    {
        GameMode.Campaign or GameMode.PvP or GameMode.Sandbox or GameMode.GuildWars => GetSandboxPvpBattleConfig(),
        GameMode.Waves => GetSandboxWavesBattleConfig(),
        GameMode.GuildBoss => GetSandboxGuildBossBattleConfig(),
        GameMode.TreasureBeach => GetSandboxTreasureBeachBattleConfig(),
        GameMode.Survival => GetSandboxSurvivalBattleConfig(),
        GameMode.CampaignEvent => GetSandboxCampaignEventBattleConfig(),
        _ => null,
    };

    /// <summary>
    /// A new rule set needs its own case here, or no battle is created for it.
    /// </summary>
    private ISandboxBattleConfig? GetSandboxBattleConfigForPvpGameMode(SyncPvpRuleSet pvpGameMode) => pvpGameMode switch
    {
        SyncPvpRuleSet.Territories => GetSandboxSyncPvpTerritoriesBattleConfig(),
        SyncPvpRuleSet.Boosts => GetSandboxSyncPvpBoostsBattleConfig(),
        SyncPvpRuleSet.Draft => GetSandboxSyncPvpDraftBattleConfig(),
        SyncPvpRuleSet.Boosts_Infested => GetSandboxSyncPvpInfestedBattleConfig(),
        _ => null,
    };

    /// <summary>Returns a text about the missing choice; null if the battle can start.</summary>
    private string? GetWhatIsMissing()
    {
        // One of the two values tells what is chosen. The checks run in order and only the first
        // missing choice is reported, so the more basic ones come first.
        var (mode, ruleSet) = GetSelectedGameMode();
        // Tracks without tiers do not count, since no battle could be generated from them.
        if (mode == GameMode.Waves && !_wavesProgression.GetConfig().tracks.Exists(track => track.tiers.Count > 0)) return "The content has no waves yet.";
        if (mode == GameMode.TreasureBeach && !_treasureBeachProgression.GetConfig().tracks.Exists(track => track.tiers.Count > 0)) return "The content has no treasure beach yet.";
        // With a rule set chosen the mode is null, which also passes this test, so live match
        // battles need a board too.
        if (mode is not (GameMode.Waves or GameMode.TreasureBeach) && _hotsetCurrentBattle == null)
            return MapSearchInputField.Text.Length > 0 ? "No board has that name." : mode == GameMode.CampaignEvent ? "The content has no event campaigns yet." : "The content has no boards for this yet.";
        // The draft builder uses DraftConfig without a null check of its own and depends on this
        // line.
        if (ruleSet == SyncPvpRuleSet.Draft && DraftConfig == null) return "The content does not tell yet when drafts take place.";
        if (Player1Units.Count == 0) return "Player 1 has nobody yet.";
        return NeedsSecondPlayer && Player2Units.Count == 0 ? "Player 2 has nobody yet." : null;
    }

    /// <summary>
    /// Serves campaign, arena, sandbox and guild war boards alike. Both sides get exactly the
    /// picked units, unlike in the modes that generate their enemies.
    /// </summary>
    private ISandboxBattleConfig GetSandboxPvpBattleConfig()
    {
        List<List<IUnitModel>> units = [];
        IUnitModel? boss = null;
        foreach (var picks in _hotseatUnitsPlayers)
        {
            // Only picks of type TieredUnitModel are doubled. A hero H with enemies A and B
            // becomes H, A, B, A, B, and the panel's own list stays as it is.
            units.Add([.. picks, .. DoubleNpcs.On ? picks.OfType<TieredUnitModel>() : []]);
            // The last boss in a list counts, and player 2 comes later, so a boss of player 2
            // replaces one of player 1. If player 2 has none, that of player 1 stays.
            boss = picks.LastOrDefault(_bosses.Contains) ?? boss;
        }
        // Other boards have no place for a boss, so it fights there like a common unit.
        if (Globals.Get().currentKalnUniverse.GetBoard(Board.BoardId)?.IsBossBoard != true) boss = null;
        var (machine1, machine2) = GetMachineOfWarFromCurrentDropDowns();
        // The first entry of the item dropdown means no items, so index 3 selects preset 2. An
        // index of 0 or below gives default stats.
        return Finish(new SandboxPvpBattleConfig(Board.BoardId, _isRealUnits, Player1Type, Player2Type, units, Board.SpawnpointSet, machine1, machine2, boss)
        {
            FakeItemStats = FakeItemStatsSelectionDropdown.Index > 0 ? _fakeItemStatsPresets[FakeItemStatsSelectionDropdown.Index - 1].Stats : default(UnitDynamicStats),
        });
    }

    private ISandboxBattleConfig GetSandboxTreasureBeachBattleConfig()
    {
        // The endless configuration is used just to generate a single battle. The cast fails with
        // an exception if the generator returns another type. The player's type is set afterwards,
        // so it replaces whatever the generator chose.
        var config = (SandboxTreasureBeachBattleConfig)new EndlessTreasureBeachBattleConfig(GetEndlessUnits(), _treasureBeachProgression.GetConfig(), MinTreasureBeachTier).GenerateSandboxBattleConfig();
        config.PlayerType = Player1Type;
        return Finish(config);
    }

    private ISandboxBattleConfig GetSandboxWavesBattleConfig()
    {
        // Works like the treasure beach builder, with the tracks and the lowest tier of the waves.
        var config = (SandboxWavesBattleConfig)new EndlessWavesBattleConfig(GetEndlessUnits(), _wavesProgression.GetConfig(), MinWavesTier).GenerateSandboxBattleConfig();
        config.PlayerType = Player1Type;
        return Finish(config);
    }

    private ISandboxBattleConfig? GetSandboxGuildBossBattleConfig()
    {
        // Stops here if the chosen board has no boss, neither in a season nor in its own list.
        if (GetGuildBossSetup() is not { } setup) return null;
        OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> machines = [];
        // Only the machine of player 1 is used, as the other side is the boss. Without one the
        // dictionary stays empty.
        if (GetMachineOfWarFromCurrentDropDowns().Player1 is { } machine) machines.Add(machine, AutoBattleUnitPickPattern.Always);
        var config = new EndlessGuildBossBattleConfig(GetEndlessUnits(), machines).GetSandboxBattleConfig(setup);
        config.PlayerType = Player1Type;
        return Finish(config);
    }

    /// <summary>Returns the boss as it appears in a season, or alone if it is in none.</summary>
    private EndlessGuildBossSetup? GetGuildBossSetup()
    {
        // Searches seasons, tiers and sets in their order and takes the first encounter on this
        // board, so an earlier season wins if several use it. Missing lists at any depth count as
        // empty.
        var config = Globals.Get().globalConfigData.globalConfigDto!.guildBoss;
        var encounter = (from season in config.guildBossSeasonDataConfigsGDTO?.Values ?? Enumerable.Empty<GuildBossSeasonDataConfigDTO>()
                         from tier in season.tiers ?? []
                         from set in tier.sets ?? []
                         from found in set.encounters ?? []
                         where found.boardId == Board.BoardId
                         select found).FirstOrDefault();
        // The setup takes two enemies beside the boss. If the encounter lists fewer, the missing
        // ones are passed as empty text.
        if (encounter != null)
            return new("", Board.BoardId, encounter.unitId!, encounter.npc1id, encounter.enemies?.ElementAtOrDefault(0) ?? "", encounter.enemies?.ElementAtOrDefault(1) ?? "");
        return config.boards?.Find(board => board.BoardId == Board.BoardId)?.SanboxGuildBosses is [var boss, ..] ? new("", Board.BoardId, boss) : null;
    }

    private ISandboxBattleConfig GetSandboxSurvivalBattleConfig()
    {
        // A dropdown without a selection may report an index below 0, which is then read as the
        // first entry.
        var waves = MockedSurvivalConfigurations.GetBattleSetConfigDto(Board.BoardId, Math.Max(0, SurvivalConfigDropdown.Index));
        var config = (SandboxSurvivalBattleConfig)MockedSurvivalConfigurations.GetEndlessConfig(GetEndlessUnits(), waves, _unitProgression).GenerateSandboxBattleConfig();
        config.PlayerType = Player1Type;
        // Entries that are not exactly two whole numbers are skipped without a message. From
        // "3,4;x;5,6,7" only column 3, row 4 is added, and an empty field adds nothing.
        foreach (var entry in OverrideReinforcementPosition.Text.Split(';'))
            if (entry.Split(',') is [var column, var row] && int.TryParse(column, out var c) && int.TryParse(row, out var r)) config.OverrideSpawnPoints.Add(new() { Column = c, Row = r });
        return Finish(config);
    }

    private ISandboxBattleConfig? GetSandboxCampaignEventBattleConfig()
    {
        // Only boards that carry the data of a campaign battle can be used, as the enemies come
        // from there.
        if (_hotsetCurrentBattle!.CustomData is not CampaignConfigDto battle) return null;
        CampaignNodeDto node = new() { type = MapNodeType.campaignBattle, rarity = UnitRarity.Common, battleType = CampaignBattleType.normal, campaignBattleId = battle.battleId };
        // The enemies come from the battle's waves, not from the picks of player 2. Empty ids are
        // dropped and repeated ones count once, so "a", "b", "", "a" gives a and b.
        var enemies = battle.units.SelectMany(units => units).Where(id => !string.IsNullOrEmpty(id)).Distinct().Select(_unitProgression.GetNpcUnit).ToList();
        return Finish(new SandboxCampaignEventBattleConfig(
            CampaignEventBattleConfigData.FromDto(battle, CampaignEventDifficultyMode.Standard, node), _isRealUnits, Player1Type, Player2Type, [[.. Player1Units], enemies]));
    }

    /// <summary>Returns a battle for territories, without the chosen environment abilities.</summary>
    private ISandboxBattleConfig? GetSandboxSyncPvpTerritoriesBattleConfig()
    {
        // The result does not pass through Finish, so the toggle for active abilities has to be
        // handed over as an argument.
        var (machine1, machine2) = GetMachineOfWarFromCurrentDropDowns();
        return MockedSyncPvPConfigurations.GetSandboxTerritoriesConfig(
            Board.BoardId, Board.SpawnpointSet, Player1Type, [.. Player1Units], machine1, Player2Type, [.. Player2Units], machine2, DeactivateActiveAbilitiesOnAIToggle.On);
    }

    private ISandboxBattleConfig GetSandboxSyncPvpBoostsBattleConfig()
    {
        var (player1, player2) = CreatePlayers();
        // Besides both players, the battle gets all NPCs at their highest level, which the draft
        // builder passes as well.
        return Finish(new SandboxBoostsBattleConfig(Board.BoardId, Board.SpawnpointSet, player1, player2, _unitProgression.GetAllNpcsAtMaxLevel()));
    }

    private ISandboxBattleConfig GetSandboxSyncPvpDraftBattleConfig()
    {
        var (player1, player2) = CreatePlayers();
        // Read once into a local, so both turn lists come from the same rules. A missing list
        // becomes an empty one.
        var draft = DraftConfig;
        return Finish(new SandboxDraftBattleConfig(
            Board.BoardId, Board.SpawnpointSet, player1, player2, _unitProgression.GetAllNpcsAtMaxLevel(), draft!.player1DeployTurns ?? [], draft.player2DeployTurns ?? []));
    }

    private ISandboxBattleConfig GetSandboxSyncPvpInfestedBattleConfig()
    {
        var (machine1, machine2) = GetMachineOfWarFromCurrentDropDowns();
        // Finish writes to the configuration at once, so a null from this call would end in an
        // exception there. Finish also sets the toggle for active abilities.
        return Finish(MockedSyncPvPConfigurations.GetSandboxInfestedBattleConfig(
            _unitProgression, Board.BoardId, Board.SpawnpointSet, Player1Type, [.. Player1Units], machine1, Player2Type, [.. Player2Units], machine2, false)!);
    }

    private (SyncPvpConfiguration.SyncPvpPlayer, SyncPvpConfiguration.SyncPvpPlayer) CreatePlayers()
    {
        // Copies the picks into new lists, so the players keep their units when the panel changes.
        var (machine1, machine2) = GetMachineOfWarFromCurrentDropDowns();
        return (new() { PlayerType = Player1Type, Units = [.. Player1Units], MachineOfWarUnit = machine1 }, new() { PlayerType = Player2Type, Units = [.. Player2Units], MachineOfWarUnit = machine2 });
    }

    /// <summary>Adds the settings that all modes share.</summary>
    private ISandboxBattleConfig Finish(ISandboxBattleConfig config)
    {
        // Has to come after the mode's own settings, because AddEnvironmentAbilities replaces the
        // whole set of environment abilities.
        config.DeactivateActiveAbilitiesOnAI = DeactivateActiveAbilitiesOnAIToggle.On;
        AddEnvironmentAbilities(config);
        return config;
    }

    private void AddEnvironmentAbilities(ISandboxBattleConfig config)
    {
        var environment = config.EnvironmentAbilities = new();
        // Text that is not a number, including an empty field, gives level 1. Typed numbers are
        // limited, so 250 becomes 100 and -5 becomes 0.
        var level = Level.CreateValidOrLockedLevel(int.TryParse(EnvironmentAbilityLevelInput.Text, out var typed) ? Math.Clamp(typed, 0, MaxEnvironmentLevel) : 1);
        // An ability that is chosen twice only works once.
        foreach (var id in EnvironmentAbilityDropdowns.Select(dropdown => TriggeredAbilityConfigId.CreateFromString(SelectedText(dropdown))).Where(id => id.AbilityType != TriggeredAbilityType.None).Distinct())
            Add(new EnvironmentAbilityConfiguration { ConfigId = id, Level = level, PlayerId = GetEnvironmentAbilityPlayerId(id.AbilityType) });
        foreach (var dropdown in EnhancementDropdowns)
        {
            // Flag i in slots stands for the unit that player 1 picked at position i. With the
            // flags true, false, true and only two units, just the first is a target; Take keeps
            // the index within the flags.
            var (type, slots, stack) = dropdown.GetSelectedAbility();
            if (type == TriggeredAbilityType.None) continue;
            Add(!StaticBattleRules.TriggeredAbility.IsEnhancementAbility(type) ? new EnvironmentAbilityConfiguration { ConfigId = type } : new EnhancementsEnvironmentAbilityConfiguration
            {
                ConfigId = type, Stack = stack, Targets = [.. Player1Units.Take(slots.Length).Where((_, i) => slots[i]).Select(unit => new EnhancementTargetConfiguration { Target = unit.UnitId, Stack = stack })],
            });
        }
        // Runs last because it adds to the environment abilities that were created at the top of
        // this method.
        if (FactionWarToggle.On) AddFactionSummonsEnvironmentAbility(config);

        // Enhancements and other abilities go to separate lists but share one table of
        // configurations. A repeated id overwrites its entry there with the same lookup.
        void Add(EnvironmentAbilityConfiguration ability)
        {
            if (ability is EnhancementsEnvironmentAbilityConfiguration enhancement) environment.EnhancementAbilities.Add(enhancement);
            else environment.Abilities.Add(ability);
            environment.AbilitiesConfigurations[ability.ConfigId] = GetEnvironmentAbilityConfiguration(ability.ConfigId);
        }
    }

    private AbilityConfiguration GetEnvironmentAbilityConfiguration(TriggeredAbilityConfigId configId)
    {
        // Falls back to an empty configuration, so an ability unknown to the content is logged and
        // does not stop the battle from being created.
        if (_unitProgression.LoadAllGloballyConfiguredPassiveAbilityConfigs().TryGetValue(configId, out var configuration)) return configuration;
        KalnViewLogger.Log($"No configuration found for Environment ability: {configId}", LogTopic.Tools, LogLevel.Info);
        return new();
    }

    /// <summary>Adds an ability that calls units of a player's faction, which is that of the first picked unit.</summary>
    private void AddFactionSummonsEnvironmentAbility(ISandboxBattleConfig config)
    {
        // Pairs the lists with the teams by position, so the first belongs to team 1. A side
        // without picks is skipped, since its faction is read from the first unit.
        foreach (var (picks, team) in _hotseatUnitsPlayers.Zip([TeamId.Team1_Default, TeamId.Team2_DefaultEnemy]))
        {
            if (picks.Count == 0) continue;
            EnvironmentAbilityConfiguration ability = new() { ConfigId = new(TriggeredAbilityType.EnvFactionSummons, picks[0].GetProperties().FactionId) };
            config.EnvironmentAbilities.Abilities.Add(ability);
            config.EnvironmentAbilityTeams.Add(ability, team);
        }
    }

    private (IUnitModel? Player1, IUnitModel? Player2) GetMachineOfWarFromCurrentDropDowns()
    {
        return (Get(MachineOfWarPlayer1), Get(MachineOfWarPlayer2));

        // Compares the selected text with the machine's id. An entry that matches none, such as
        // one for no machine, gives null.
        IUnitModel? Get(Engine.Dropdown dropdown) => _machines.FirstOrDefault(machine => machine.Id == SelectedText(dropdown));
    }

    /// <summary>
    /// The constructor throws if the same unit appears twice, so the picks must be distinct. The
    /// toggle that doubles enemies has no effect on battles built from this.
    /// </summary>
    private OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> GetEndlessUnits() => new(Player1Units.Select(unit => KeyValuePair.Create(unit, AutoBattleUnitPickPattern.Always)));

    /// <summary>Returns all heroes at their highest level, for battles that choose their units by themselves.</summary>
    public OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> GetAllHeroeUnits()
    {
        // The list is disposed when the method ends. That is possible because the dictionary's
        // constructor runs the query to its end before returning.
        using var all = _unitProgression.GetAllUnits();
        return new(from unit in all where !_unitProgression.IsSummon(unit.Id) && !_unitProgression.IsNpcConfig(unit.Id)
                   select KeyValuePair.Create<IUnitModel, AutoBattleUnitPickPattern>(new HotseatUnitModel(unit.Id, _unitProgression, UnitRarity.Rare), AutoBattleUnitPickPattern.Always));
    }

    /// <summary>Returns null, as the chosen environment abilities belong to both sides.</summary>
    public static PlayerId? GetEnvironmentAbilityPlayerId(TriggeredAbilityType _) => null;
}
