/*
 * Builds the configuration of one automatic battle for each game mode with enemies of its own.
 * Each Build chooses a battle by the running battle number, lets the team factory fill the
 * player's side and hands both to the battle config builder; null means that no battle could be
 * had. Battles come from the game's content, from mock lists or from the real battle data passed
 * in. The base class offers the latter as RealBattles, so FilterAndSaveRealBattleData has to run
 * before they are read.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// Battles against the enemies that a mode has

public sealed class AutomaticTestingCampaignConfigFactory(
    BattleConfigBuilder battleConfigBuilder, IKalnLogger logger, IUnitProgression unitProgression, ICampaignProgressions campaignProgressions, AutomaticTestingTeamFactory teamFactory,
    IReleasableUnitsSource releasableUnitsSource) : AAutomaticTestingGameModeConfigFactory(battleConfigBuilder, logger)
{
    private sealed record CampaignBattleConfig(CampaignType campaignType, CampaignConfigDto config, int locationIndex, List<CampaignUnit> units);

    public BattleConfiguration? Build(CampaignAutomaticGameModeDto gameModeDto, int battleCount)
    {
        // The battles of the chosen campaigns form one list, so the battle number runs through one
        // campaign before the next. The index i starts again at 0 in each campaign, because
        // GetDeployableUnits needs the place within its own campaign.
        List<CampaignBattleConfig> battles = [.. GetCampaigns(gameModeDto).SelectMany(campaign => campaign.GetCampaignBattles().Select(
            (battle, i) => new CampaignBattleConfig(campaign.CampaignType, battle, i, campaign.GetDeployableUnits(i, onlyUnlocked: false))))];
        if (battles.Count == 0) return null;
        // Battles count from 1: with 12 battles, numbers 1 and 13 both take index 0. Number 0
        // would give index -1.
        CampaignBattleConfig chosen = battles[(battleCount - 1) % battles.Count];
        CampaignConfigDto location = chosen.config;
        List<IUnitModel> team = teamFactory.Build(gameModeDto.useDefaultCampaignPlayerUnits ? GetDefaultUnits(chosen.units) : gameModeDto.teamUnitSource, location.spawnpoints, battleCount);
        BattleConfiguration configuration = _battleConfigBuilder.GetCampaignLevelConfig(
            location, id => unitProgression.GetUnitOfAnyKind(id, stripLevel: true), null, team, PlayerType.AI, PlayerType.AI, randomizeAiInput: true);
        // The builder can return a configuration without a board. That counts as a failed battle,
        // so it is logged with the details that locate it, and the caller gets null.
        if (configuration.Board != null) return configuration;
        _logger.Log(
            "could not find board", LogTopic.EndlessBattleTester, LogLevel.Error,
            StackDict.New("boardId", location.boardId, "campaignType", chosen.campaignType, "campaignId", location.campaignId, "locationIndex", chosen.locationIndex));
        return null;
    }

    /// <summary>
    /// With all campaigns, a type that has none adds nothing, but a listed campaign that is missing
    /// throws. The sequence is lazy, so that exception comes while Build fills its list.
    /// </summary>
    private IEnumerable<ICampaignProgression> GetCampaigns(CampaignAutomaticGameModeDto gameModeDto) => gameModeDto.testAllCampaigns
        ? Enum.GetValues<CampaignType>().SelectMany(type => campaignProgressions.GetCampaigns(type)?.Values ?? [])
        : gameModeDto.campaigns.Select(campaign => campaignProgressions.GetCampaign(campaign.type, campaign.campaignId!)
            ?? throw new ArgumentException($"There is no campaign '{campaign.campaignId}' of the type {campaign.type}."));

    /// <summary>
    /// Turns the campaign's units into a hardcoded source, which the team factory does not filter
    /// by faction or exclusions. Required units are also guaranteed, so they get places before the
    /// free picks. Units that are not releasable are dropped first, required or not.
    /// </summary>
    private CustomUnitSourceDto GetDefaultUnits(List<CampaignUnit> units)
    {
        units = units.FindAll(unit => releasableUnitsSource.IsUnitReleasable(unit.Id));
        return new()
        {
            rarity = UnitRarity.Rare, hardcodeUnits = true, hardcodedUnitIds = units.ConvertAll(unit => unit.Id),
            guaranteedEveryBattleUnitIds = [.. units.Where(unit => unit.Required).Select(unit => unit.Id)],
        };
    }
}

/// <summary>
/// Takes a live event battle from the real battle data or one of the mock battles, and turns either
/// into the same definition, so that team and configuration are built in one way.
/// </summary>
public sealed class AutomaticTestingCampaignEventConfigFactory : AAutomaticTestingGameModeConfigFactory
{
    /// <param name="Enemies">The enemies of each player, with their levels.</param>
    private sealed record AutomaticTestingCampaignEventManualConfigDefinition(string BoardId, int SpawnPointsSet, List<List<string>> Enemies, string? BossId = null);

    /// <summary>
    /// Each inner list holds the enemies of one player, with the level after the colon: the third
    /// battle has one boss at level 1 and seven other units at level 6.
    /// </summary>
    private static readonly List<AutomaticTestingCampaignEventManualConfigDefinition> _allMockBattles =
    [
        new("C5_01", 0, [[.. Repeat("belvoraNpc1Guardsman:8", 7)]]),
        new("C5_05", 4, [[.. Repeat("belvoraNpc2Quoncannon:10", 10)]]),
        new("C5_06", 0, [["ferrantBossMarshallCE:1", .. Repeat("ferrantNpc1Vanguard:6", 7)]]),
        new("GB_Hestovar_01", 0, [["ferrantBossHestovar:2", .. Repeat("ferrantNpc2Ferrocant:17", 4), .. Repeat("ferrantNpc3Voltacant:16", 2)]], "ferrantBossHestovar"),
    ];

    private readonly AutomaticTestingTeamFactory _teamFactory;
    private readonly IUnitProgression _unitProgression;
    private readonly List<AutomaticTestingCampaignEventManualConfigDefinition> _mockBattles = [];

    public AutomaticTestingCampaignEventConfigFactory(
        BattleConfigBuilder battleConfigBuilder, IKalnLogger logger, AutomaticTestingTeamFactory teamFactory, IUnitProgression unitProgression,
        IBoardConfigurationSource boardConfigurationSource, List<BattleRunnerRealBattleData> realBattles) : base(battleConfigBuilder, logger)
    {
        (_teamFactory, _unitProgression) = (teamFactory, unitProgression);
        // A template whose set cannot be found on its board is dropped. Otherwise the set that was
        // found replaces the listed one in a copy, so the shared static template keeps its values.
        foreach (AutomaticTestingCampaignEventManualConfigDefinition battle in _allMockBattles)
        {
            if (FindSpawnPointSet(boardConfigurationSource, battle.BoardId, battle.SpawnPointsSet) is { } set) _mockBattles.Add(battle with { SpawnPointsSet = set });
        }
        FilterAndSaveRealBattleData(realBattles, GameMode.CampaignEvent);
    }

    public BattleConfiguration? Build(CampaignEventAutomaticGameModeDto gameModeDto, int battleCount)
    {
        AutomaticTestingCampaignEventManualConfigDefinition battle;
        AutomaticTestingTeamOptions? options = null;
        if (gameModeDto.UseLiveEventConfigs)
        {
            if (!TryGet(RealBattles, battleCount, out BattleRunnerRealBattleData real)) return null;
            battle = new(real.BoardId, real.SpawnPointSetIndex, [real.Enemies ?? []], real.BossId);
            // These limits come only with real battles; for mock ones the options stay null. A
            // required unit must still be in the source's pool to be placed.
            options = new(real.DisallowedFactions, real.RequiredUnits);
        }
        else if (!TryGet(_mockBattles, battleCount, out battle!))
        {
            return null;
        }
        List<IUnitModel> team = _teamFactory.Build(gameModeDto.Team1UnitSource, GetTeamSize(battle.BoardId, battle.SpawnPointsSet), battleCount, options);
        CampaignEventBattleConfigData data = new()
        {
            Location = new(CampaignEventDifficultyMode.Standard, 0), Rarity = UnitRarity.Uncommon, BattleId = "AutomaticTesting", BoardId = battle.BoardId,
            SpawnPointsSet = battle.SpawnPointsSet, Spawnpoints = 1, Enemies = battle.Enemies, PlayerTeams = [TeamId.Team2_DefaultEnemy], Loot = new(), DifficultyMultiplier = 1,
            StaminaCost = 1, MaxAttempts = 1, BossId = battle.BossId, MasteryLoot = new(),
        };
        return _battleConfigBuilder.GetCampaignEventConfig(
            data, (id, _) => _unitProgression.GetUnitOfAnyKind(id, stripLevel: true), team, null, team, PlayerType.AI, PlayerType.AI, randomizeAiInput: true);
    }

    private static IEnumerable<string> Repeat(string unit, int count) => Enumerable.Repeat(unit, count);
}

public sealed class AutomaticTestingGuildBossConfigFactory(
    BattleConfigBuilder battleConfigBuilder, IKalnLogger logger, AutomaticTestingTeamFactory teamFactory, AutomaticTestingMachineFactory machineFactory)
    : AAutomaticTestingGameModeConfigFactory(battleConfigBuilder, logger)
{
    private const int TeamSize = 5, BossHealth = 25000, Rounds = 5, Ammo = 5;

    public BattleConfiguration? Build(GuildBossAutomaticGameModeDto gameModeDto, int battleCount)
    {
        if (!TryGet(gameModeDto.Battles, battleCount - 1, out GuildBossMapAutomaticTest? map)) return null;
        List<IUnitModel> team = teamFactory.Build(gameModeDto.teamUnitSource, TeamSize, battleCount);
        // The share of battles with a machine follows from the number, not from a draw: at 30,
        // battles 1 to 29 and 100 to 129 ask for one, at 0 none does and at 100 each does.
        // Otherwise BuildOne is not called and the generator does not move.
        IUnitModel? machine = battleCount % 100 < gameModeDto.UseMachineProbability ? machineFactory.BuildOne(gameModeDto.machineUnitSource, battleCount) : null;
        List<string> enemies = [.. new[] { map.ExtraUnit, map.ExtraUnit2 }.Where(unit => !string.IsNullOrEmpty(unit)).OfType<string>()];
        GuildBossConfiguration boss = new(map.BoardId, map.BossUnitId, "", null, Rarity.Common, BossHealth, BossHealth, Rounds, 0, null, enemies, null, [], "unit_set_1");
        return _battleConfigBuilder.GetGuildBossBattleConfig(boss, Ammo, null, team, machine, PlayerType.AI, randomizeAiInput: true);
    }
}

public sealed class AutomaticTestingSalvageRunConfigFactory(
    BattleConfigBuilder battleConfigBuilder, IKalnLogger logger, ITreasureBeachProgression treasureBeachProgression, AutomaticTestingTeamFactory teamFactory)
    : AAutomaticTestingGameModeConfigFactory(battleConfigBuilder, logger)
{
    private const int TeamSize = 5;

    private readonly record struct SalvageRunIndex(int TrackIndex, int TierIndex, int BattleIndex);

    /// <summary>
    /// Lists the battles once, at construction, by track, tier and battle; a tier without battles
    /// adds nothing. The track and the battle are positions in their lists, but the tier is the
    /// index that it states itself.
    /// </summary>
    private readonly List<SalvageRunIndex> _battleIndices = [.. treasureBeachProgression.GetConfig().tracks.SelectMany(
        (track, t) => track.tiers.SelectMany(tier => (tier.battles ?? []).Select((_, i) => new SalvageRunIndex(t, tier.index, i))))];

    public BattleConfiguration? Build(int battleCount)
    {
        if (!TryGet(_battleIndices, battleCount, out SalvageRunIndex index)) return null;
        int tiers = treasureBeachProgression.GetConfig().tracks[index.TrackIndex].tiers.Count;
        // The pool is limited to visually ready heroes that may play this tier. In a track of
        // three tiers, index 1 gives half the value of Legendary, and a tie is rounded to the even
        // number. This counts on tier indices from 0 to one below the number of tiers; a higher
        // one would go past Legendary.
        CustomUnitSourceDto source = new()
        {
            hardcodeUnits = true, hardcodedUnitIds = teamFactory.GetAllCollectableUnitIds(onlyConfigReleased: false, onlyVisualsReady: true)
                .FindAll(id => treasureBeachProgression.IsHeroAllowedToPlayTier(index.TrackIndex, id, false)),
            // The rarity grows with the tier up to legendary in the last one. A single tier is for common heroes.
            rarity = (UnitRarity)(int)Math.Round((double)index.TierIndex / Math.Max(1, tiers - 1) * (int)UnitRarity.Legendary, MidpointRounding.ToEven),
        };
        return _battleConfigBuilder.GetTreasureBeachConfig(
            treasureBeachProgression.GetBattleConfig(index.TrackIndex, index.TierIndex, index.BattleIndex)!, null, teamFactory.Build(source, TeamSize, battleCount), PlayerType.AI,
            randomizeAiInput: true);
    }
}

public sealed class AutomaticTestingLinearHeroEventConfigFactory(
    BattleConfigBuilder battleConfigBuilder, IKalnLogger logger, GameConfigDto gameConfigDto, AutomaticTestingTeamFactory teamFactory, IUnitProgression unitProgression)
    : AAutomaticTestingGameModeConfigFactory(battleConfigBuilder, logger)
{
    /// <summary>
    /// Only the first battle found in the linear hero events is kept, so the list has one entry at
    /// most. Missing events, tiers or battles count as empty.
    /// </summary>
    private readonly List<LinearHeroEventConfigDataDto.BattleDto> _battles = [.. (gameConfigDto.liveEvents?.kalnLiveEventConfigs ?? []).OfType<LinearHeroEventConfigDataDto>()
        .SelectMany(data => data.tiers ?? []).SelectMany(tier => tier.battles ?? []).Take(1)];

    public BattleConfiguration? Build(LinearHeroEventAutomaticGameModeDto gameModeDto, int battleCount)
    {
        if (!TryGet(_battles, battleCount, out LinearHeroEventConfigDataDto.BattleDto? battle)) return null;
        List<IUnitModel> team = teamFactory.Build(gameModeDto.Team1UnitSource, battle.spawnpoints, battleCount);
        // Ids of the team resolve to the units just built, which keeps their items; only other ids
        // go to the progression. An enemy with the id of a team member therefore resolves to that
        // member's model.
        return _battleConfigBuilder.GetLinearHeroEventConfig(
            battle.battleNr, battle.BoardId, battle.SpawnPointsSet, team.ConvertAll(unit => unit.Id), [.. battle.enemies],
            id => team.Find(unit => unit.Id == id) ?? unitProgression.GetUnitOfAnyKind(id, stripLevel: true), null, team, PlayerType.AI, PlayerType.AI, randomizeAiInput: true);
    }
}

public sealed class AutomaticTestingLegendaryEventConfigFactory : AAutomaticTestingGameModeConfigFactory
{
    private readonly AutomaticTestingTeamFactory _teamFactory;

    public AutomaticTestingLegendaryEventConfigFactory(
        BattleConfigBuilder battleConfigBuilder, IKalnLogger logger, AutomaticTestingTeamFactory teamFactory, List<BattleRunnerRealBattleData> realBattles)
        : base(battleConfigBuilder, logger)
    {
        _teamFactory = teamFactory;
        // Must come before the first Build, which reads RealBattles but does not fill it.
        FilterAndSaveRealBattleData(realBattles, GameMode.LegendaryEvent);
    }

    public BattleConfiguration? Build(LegendaryEventAutomaticGameModeDto gameModeDto, int battleCount) => TryGet(RealBattles, battleCount, out BattleRunnerRealBattleData battle)
        ? _battleConfigBuilder.GetLegendaryEventConfig(
            GetBattleSetConfigFromRealBattleConfig(battle), null,
            _teamFactory.Build(gameModeDto.Team1UnitSource, GetTeamSize(battle.BoardId, 0), battleCount, new(battle.DisallowedFactions)), PlayerType.AI, randomizeAiInput: true)
        : null;
}

public sealed class AutomaticTestingMachinesOfWarEventConfigFactory(
    BattleConfigBuilder battleConfigBuilder, IKalnLogger logger, AutomaticTestingTeamFactory teamFactory, AutomaticTestingMachineFactory machineFactory,
    AutomaticTestingEnvironmentAbilitiesFactory environmentAbilitiesFactory, IUnitProgression unitProgression, IBoardConfigurationSource boardConfigurationSource,
    List<BattleRunnerRealBattleData> realBattles)
    : AAutomaticTestingGameModeConfigFactory(battleConfigBuilder, logger)
{
    private const int TeamSize = 5, MinEnemies = 3, EnemyCounts = 10, Ammo = 3;

    private sealed record MockMoWeTestingConfig(string BoardId, int SpawnPoints, int SpawnPointsSet);

    /// <summary>
    /// Entries without a usable set on the board that was picked drop out, so the number of mock
    /// battles depends on the content. The set that was found, not the one listed, is stored.
    /// </summary>
    private readonly List<MockMoWeTestingConfig> _mockConfigs =
    [
        .. from battle in new (string Board, string Similar, int Set)[]
           {
               ("EC3_11", "C2_11_Arctic", 3), ("EMC2_04", "C2_04_Mars", 3), ("SyncPvp_Desert_03", "", 1), ("MC1_67", "C1_07_Desert", 2), ("MC1_11_Infested", "C1_11_Mars", 0),
               ("SyncPvp_Temperate_01", "", 3),
           }
           // A similar board is used where the content lacks the named one.
           let board = boardConfigurationSource.GetBoard(battle.Board) != null ? battle.Board : battle.Similar
           let set = FindSpawnPointSet(boardConfigurationSource, board, battle.Set)
           where set != null
           select new MockMoWeTestingConfig(board, TeamSize, set.Value),
    ];

    public BattleConfiguration? Build(MachinesOfWarEventAutomaticGameModeDto gameModeDto, int battleCount)
    {
        // For live events the result is null, and the error is logged only when there was a battle
        // for this number. The constructor does not fill RealBattles, so the filter runs just
        // before the reading.
        if (gameModeDto.UseLiveEventConfigs)
        {
            FilterAndSaveRealBattleData(realBattles, GameMode.MachinesOfWarEvent);
            if (TryGet(RealBattles, battleCount, out _)) _logger.Log($"the battles of events cannot be built by {GetType().Name}", LogTopic.EndlessBattleTester, LogLevel.Error);
            return null;
        }
        if (!TryGet(_mockConfigs, battleCount, out MockMoWeTestingConfig? battle)) return null;
        List<IUnitModel> team = teamFactory.Build(gameModeDto.Team1UnitSource, battle.SpawnPoints, battleCount);
        // Rarity and number of enemies both follow the battle number: battle 7 asks for rare and 3
        // + 7 = 10 enemies. The rarity repeats every 5 battles and the number every 10, so 3 or 8
        // enemies are always asked for as common.
        CustomUnitSourceDto enemySource = new() { rarity = teamFactory.GetRandomRarity(battleCount), excludeHeroes = true, excludeNpcs = false };
        List<IUnitModel> enemies = teamFactory.Build(enemySource, MinEnemies + battleCount % EnemyCounts, battleCount);
        IUnitModel? machine = machineFactory.BuildOne(gameModeDto.Team2MachineSource, battleCount);
        // The machine is dropped if the enemy side has no place for one in this set, or if the
        // board is not found, since null differs from true as well. It was drawn before the check,
        // so the generator moves either way.
        if (boardConfigurationSource.GetBoard(battle.BoardId)?.HasMachineOfWarPosition(battle.SpawnPointsSet, TeamId.Team2_DefaultEnemy) != true) machine = null;
        // Enemies are passed on by id alone and looked up again, so the items from the team
        // factory do not go with them. The team keeps its built models, and its health comes from
        // their stats.
        return _battleConfigBuilder.GetMachinesOfWarEventConfig(
            "AutomaticTesting", battle.BoardId, battle.SpawnPointsSet, [.. enemies.Select(unit => new PredefinedUnit(unit.Id))],
            (id, _) => unitProgression.GetUnitOfAnyKind(id, stripLevel: true), team.ConvertAll(unit => new UnitModelWithHealth(unit, unit.GetStats().Health, isNpc: false)), Ammo,
            environmentAbilitiesFactory.Build(GameMode.MachinesOfWarEvent, team, battleCount), team.ConvertAll(unit => unit.Id), PlayerType.AI, PlayerType.AI,
            overrideOpponentPlayerMachine: string.IsNullOrEmpty(machine?.Id) ? null : new(machine.Id), randomizeAiInput: true);
    }
}

public sealed class AutomaticTestingSurvivalFactory : AAutomaticTestingGameModeConfigFactory
{
    private const int TeamSize = 5, DraftingUnits = 10, ReinforcementShield = 10, FeaturedHeroBoostPct = 2;

    private readonly IUnitProgression _unitProgression;
    private readonly AutomaticTestingTeamFactory _teamFactory;

    public AutomaticTestingSurvivalFactory(
        BattleConfigBuilder battleConfigBuilder, IKalnLogger logger, IUnitProgression unitProgression, AutomaticTestingTeamFactory teamFactory,
        List<BattleRunnerRealBattleData> realBattles) : base(battleConfigBuilder, logger)
    {
        (_unitProgression, _teamFactory) = (unitProgression, teamFactory);
        FilterAndSaveRealBattleData(realBattles, GameMode.Survival);
    }

    public BattleConfiguration? Build(SurvivalAutomaticGameModeDto gameModeDto, int battleCount)
    {
        SurvivalEventModuleData.SurvivalConfigDto survival;
        BattleSetConfigDto battleSet;
        AutomaticTestingTeamOptions options = new();
        if (gameModeDto.UseLiveEventConfigs)
        {
            if (!TryGet(RealBattles, battleCount, out BattleRunnerRealBattleData battle)) return null;
            survival = new() { startRarity = Rarity.Common, featuredHeroId = battle.FeaturedHero, statBoostPct = 4, statBoostAffectedStats = [new("hp"), new("dmg")] };
            battleSet = GetBattleSetConfigFromRealBattleConfig(battle);
            // The featured hero is required so that it gets a place before the free picks,
            // provided that the source's pool contains it.
            options = new(battle.DisallowedFactions, battle.FeaturedHero is { } hero ? [hero] : null);
        }
        else
        {
            survival = MockedSurvivalConfigurations.GetSurvivalConfigDTO();
            // Board and battle set rotate separately on the same number. With two boards and three
            // configurations, battles 1, 2 and 3 take the pairs 1 and 1, 0 and 2, 1 and 0, and
            // after six battles each pair has come up.
            battleSet = MockedSurvivalConfigurations.GetBattleSetConfigDto(
                MockedSurvivalConfigurations.SURVIVAL_BOARDS[battleCount % MockedSurvivalConfigurations.SURVIVAL_BOARDS.Count], battleCount % MockedSurvivalConfigurations.GetNumMockedConfigs());
        }
        List<IUnitModel> deployed = _teamFactory.Build(gameModeDto.Team1UnitSource, TeamSize, battleCount, options);
        // A second, larger team gives the reserve. Each Build wraps units in new models, so those
        // already deployed are found by id; if 4 of 10 are deployed, 6 remain. The requirement is
        // lifted, as a featured hero that is already deployed would only take a place and then be
        // removed.
        List<IUnitModel> drafting = _teamFactory.Build(gameModeDto.Team1UnitSource, DraftingUnits, battleCount, options with { RequiredUnits = null })
            .FindAll(unit => !deployed.Exists(other => other.Id == unit.Id));
        // Deployed units stay ahead of the reserve. Duplicates are judged by id because the lookup
        // below works by id.
        OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> units = [];
        foreach (IUnitModel unit in deployed.Concat(drafting).DistinctBy(unit => unit.Id)) units.Add(unit, AutoBattleUnitPickPattern.Always);
        EndlessSurvivalBattleConfig endless = MockedSurvivalConfigurations.GetEndlessConfig(units, battleSet, _unitProgression);
        // With a rarity, the id is expected in the table for that rarity, as there is no fallback.
        // Without one, the player's units are tried first and the available units second.
        return _battleConfigBuilder.GetSurvivalConfig(
            survival, battleSet, Rarity.Common, ReinforcementShield, FeaturedHeroBoostPct, [.. units.Keys.Select(unit => unit.Id)],
            (id, rarity, _) => rarity is { } known ? endless.AllUnitsThePlayerOwnsAtAllRarities[known][id]
                : endless.AllPlayerUnits.TryGetValue(id, out IUnitModel? unit) ? unit : endless.AllAvailableUnits[id],
            null, deployed, PlayerType.AI);
    }
}
