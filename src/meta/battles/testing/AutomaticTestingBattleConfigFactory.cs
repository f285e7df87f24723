/*
 * Builds the battles that the computer plays for automatic tests. The constructor of
 * AutomaticTestingBattleConfigFactory turns the server's event battles into flat records and
 * creates one factory for each game mode, around one shared builder and one shared source of
 * random numbers. Its Build method then picks a factory by the runtime class of the game mode
 * description and hands on the battle number. Modes with two drawn teams share a base whose Draw
 * method chooses the board first, because the board decides the team sizes. A null result means
 * that no battle could be made, while an unsupported description throws.
 */
using System.Diagnostics.CodeAnalysis;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>A battle of a running event, as the server tells it.</summary>
public readonly record struct BattleRunnerRealBattleData(
    GameMode GameMode, string? EventId, string BoardId, int SpawnPointSetIndex, SyncPvpRuleSet? RuleSet, List<string>? Enemies, string? EnemyMow, string? BossId,
    BattleRunnerEnvironmentAbilitiesConfigDto? EnvironmentAbilities, List<BattleSetWaveConfigDto>? Waves, string? FeaturedHero, List<string>? DisallowedFactions,
    List<string>? RequiredUnits);

/// <summary>The server's list of the battles of events, for developers who want to test them.</summary>
public readonly record struct CheatListBattleRunnerConfigsData(List<BattleRunnerBattleConfigDto> BattleConfigs);

/// <summary>Makes battles between two computer players for one game mode.</summary>
public abstract class AAutomaticTestingGameModeConfigFactory(BattleConfigBuilder battleConfigBuilder, IKalnLogger logger)
{
    protected readonly BattleConfigBuilder _battleConfigBuilder = battleConfigBuilder;
    protected readonly IKalnLogger _logger = logger;

    /// <summary>The battles of running events that belong to the mode.</summary>
    protected List<BattleRunnerRealBattleData> RealBattles = [];

    /// <summary>
    /// Keeps the server's order, so the same list and battle number lead to the same battle. A null
    /// list becomes an empty one, which TryGet then reports as an error instead of failing on null.
    /// </summary>
    protected void FilterAndSaveRealBattleData(List<BattleRunnerRealBattleData>? battleConfigs, GameMode gameMode) =>
        RealBattles = battleConfigs?.FindAll(battle => battle.GameMode == gameMode) ?? [];

    /// <summary>
    /// Wraps a single live battle as a battle set of its own, which is why tier and number are both
    /// 1. Missing waves become an empty list, but the disallowed factions may stay null.
    /// </summary>
    protected static BattleSetConfigDto GetBattleSetConfigFromRealBattleConfig(BattleRunnerRealBattleData battle) =>
        new() { tier = 1, battleNr = 1, boardId = battle.BoardId, Objectives = [], waves = battle.Waves ?? [], disallowedFactions = battle.DisallowedFactions };

    /// <summary>Takes the battles in turn; after the last one comes the first again.</summary>
    /// <returns>False, after logging an error, when there is no battle.</returns>
    protected bool TryGet<T>(List<T> battles, int battleCount, [NotNullWhen(true)] out T? battle)
    {
        // The remainder wraps the number around the list: with three battles, number 1 gives index
        // 1, number 2 gives index 2, number 3 gives index 0 and number 4 gives index 1 again. The
        // count is tested first because a remainder by zero throws. The number must not be
        // negative, since the index would be negative too.
        battle = battles.Count > 0 ? battles[battleCount % battles.Count] : default;
        // GetType gives the derived class, so the message tells which mode lacks battles.
        if (battles.Count == 0) _logger.Log($"no battles defined for {GetType().Name}", LogTopic.EndlessBattleTester, LogLevel.Error);
        // Must stay the same condition as the one that chose the element above, because
        // NotNullWhen promises callers a battle whenever this is true.
        return battles.Count > 0;
    }

    /// <summary>Finds places on the board for a built-in battle. The content may lack the board, or have fewer sets of places.</summary>
    /// <returns>The nearest set of places; null without the board.</returns>
    protected static int? FindSpawnPointSet(IBoardConfigurationSource boards, string boardId, int spawnPointSet) =>
        boards.GetBoard(boardId)?.SpawnPointSets is { Count: > 0 } sets ? Math.Min(spawnPointSet, sets.Count - 1) : null;

    /// <summary>The number of units for which the first player has room.</summary>
    /// <exception cref="ArgumentException">None at all.</exception>
    protected int GetTeamSize(string boardId, int spawnPointSet) =>
        _battleConfigBuilder.GetBoardConfig(boardId)?.SpawnPointSets.ElementAtOrDefault(spawnPointSet)?.GroupForPlayer(TeamId.Team1_Default, TeamPlayerIndex.Player1)?.SpawnPoints.Count
        ?? throw new ArgumentException($"The board '{boardId}' has no places for the first player in set {spawnPointSet}.");
}

/// <summary>Makes the battles of a test configuration. Each battle needs a factory of its own.</summary>
public sealed class AutomaticTestingBattleConfigFactory
{
    private readonly IKalnLogger _logger;
    private readonly AutomaticTestingCampaignConfigFactory _campaignConfigFactory;
    private readonly AutomaticTestingPvpConfigFactory _pvpConfigFactory;
    private readonly AutomaticTestingGuildBossConfigFactory _guildBossFactory;
    private readonly AutomaticTestingGuildWarConfigFactory _guildWarFactory;
    private readonly AutomaticTestingSalvageRunConfigFactory _salvageRunFactory;
    private readonly AutomaticTestingLinearHeroEventConfigFactory _linearHeroEventFactory;
    private readonly AutomaticTestingMachinesOfWarEventConfigFactory _machineOfWarFactory;
    private readonly AutomaticTestingLegendaryEventConfigFactory _legendaryEventFactory;
    private readonly AutomaticTestingSurvivalFactory _survivalFactory;
    private readonly AutomaticTestingCampaignEventConfigFactory _campaignEventFactory;
    private readonly AutomaticTestingSyncPvpConfigFactory _syncPvpFactory;

    /// <param name="random">The battle's random numbers.</param>
    /// <param name="realBattleConfigData">The battles of running events; null without a server.</param>
    public AutomaticTestingBattleConfigFactory(
        IUnitProgression unitProgression, GameConfigDto gameConfigDto, ITileConfigurationSource tileConfigurationSource, IReleasableUnitsSource releasableUnitsSource,
        IBoardConfigurationSource boardConfigurationSource, IPseudoRNG random, IKalnLogger logger, ICampaignProgressions campaignProgressions,
        ITreasureBeachProgression treasureBeachProgression, CheatListBattleRunnerConfigsData? realBattleConfigData)
    {
        // Has to come before the call to Parse, which logs unknown names through this field.
        _logger = logger;
        // Parsed once; the same list then goes to the factories for machines of war, legendary
        // events, survival and campaign events.
        List<BattleRunnerRealBattleData> realBattles = Parse(realBattleConfigData);
        // Receives the lookup method of the same board source that some factories use directly, so
        // both find the same boards.
        BattleConfigBuilder builder = new(unitProgression, new(gameConfigDto, tileConfigurationSource), logger, boardConfigurationSource.GetBoard);
        // This and the next three helpers draw from the same random source. Which numbers one of
        // them gets depends on what the others drew before, so an added or moved draw changes the
        // battles that follow for a given seed.
        AutomaticTestingBoardFactory boards = new(random, builder, gameConfigDto);
        AutomaticTestingTeamFactory teams = new(random, unitProgression, releasableUnitsSource, logger);
        AutomaticTestingMachineFactory machines = new(random, unitProgression, releasableUnitsSource);
        AutomaticTestingEnvironmentAbilitiesFactory abilities = new(unitProgression, random, logger);
        _campaignConfigFactory = new(builder, logger, unitProgression, campaignProgressions, teams, releasableUnitsSource);
        _pvpConfigFactory = new(builder, logger, boards, teams, machines, abilities, unitProgression);
        // Gets no board factory, because each guild boss entry in the description names its own
        // board.
        _guildBossFactory = new(builder, logger, teams, machines);
        _guildWarFactory = new(builder, logger, boards, teams, machines, abilities, unitProgression);
        _salvageRunFactory = new(builder, logger, treasureBeachProgression, teams);
        _linearHeroEventFactory = new(builder, logger, gameConfigDto, teams, unitProgression);
        // The live battles are passed along here, but the description's UseLiveEventConfigs says
        // whether they are wanted.
        _machineOfWarFactory = new(builder, logger, teams, machines, abilities, unitProgression, boardConfigurationSource, realBattles);
        _legendaryEventFactory = new(builder, logger, teams, realBattles);
        _survivalFactory = new(builder, logger, unitProgression, teams, realBattles);
        _campaignEventFactory = new(builder, logger, teams, unitProgression, boardConfigurationSource, realBattles);
        _syncPvpFactory = new(builder, logger, boards, teams, machines, abilities, unitProgression);
    }

    /// <param name="battleCount">The number of the battle, counted from 1. It chooses among the battles of the mode and may begin anywhere.</param>
    /// <returns>Null when there is no such battle.</returns>
    public BattleConfiguration? Build(AutomaticTestingBattleConfigDto autoTestConfig, int battleCount) => autoTestConfig.gameMode switch
    {
        CampaignAutomaticGameModeDto campaign => _campaignConfigFactory.Build(campaign, battleCount),
        PvpAutomaticGameModeDto pvp => _pvpConfigFactory.Build(pvp, battleCount),
        GuildBossAutomaticGameModeDto boss => _guildBossFactory.Build(boss, battleCount),
        SalvageRunAutomaticGameModeDto => _salvageRunFactory.Build(battleCount),
        GuildWarAutomaticGameModeDto war => _guildWarFactory.Build(war, battleCount),
        LinearHeroEventAutomaticGameModeDto hero => _linearHeroEventFactory.Build(hero, battleCount),
        MachinesOfWarEventAutomaticGameModeDto machines => _machineOfWarFactory.Build(machines, battleCount),
        LegendaryEventAutomaticGameModeDto legendary => _legendaryEventFactory.Build(legendary, battleCount),
        SurvivalAutomaticGameModeDto survival => _survivalFactory.Build(survival, battleCount),
        CampaignEventAutomaticGameModeDto campaignEvent => _campaignEventFactory.Build(campaignEvent, battleCount),
        SyncPvpAutomaticGameModeDto syncPvp => _syncPvpFactory.Build(syncPvp, battleCount),
        var other => throw new ArgumentOutOfRangeException(nameof(autoTestConfig), other, null),
    };

    /// <summary>
    /// Flattens the server's list into one record for each board. A battle with the boards A and B
    /// yields two records that differ only in BoardId, and a battle without boards yields none.
    /// Null data yields an empty list, so the factories work without a server.
    /// </summary>
    private List<BattleRunnerRealBattleData> Parse(CheatListBattleRunnerConfigsData? data)
    {
        List<BattleRunnerRealBattleData> battles = [];
        foreach (BattleRunnerBattleConfigDto battle in data?.BattleConfigs ?? [])
        {
            // The comparison is case-sensitive, so "pvp" does not count as PvP. A missing name
            // fails as well and is logged like an unknown one. Only this battle is skipped; the
            // rest of the list is still read.
            if (!IsName(battle.gameMode, out GameMode gameMode))
            {
                _logger.Log($"Battle config with unknown game mode: {battle.gameMode}", LogTopic.EndlessBattleTester, LogLevel.Warning);
                continue;
            }
            // Stays null when the server names no ruleset, which is valid for a battle. Only a
            // name that is given but unknown leads to rejection.
            SyncPvpRuleSet? rules = null;
            if (battle.ruleSet != null)
            {
                if (!IsName(battle.ruleSet, out SyncPvpRuleSet known))
                {
                    _logger.Log($"Battle config with unknown sync pvp ruleset: {battle.ruleSet}", LogTopic.EndlessBattleTester, LogLevel.Warning);
                    // Continues the outer loop, so the battle is dropped with all of its boards
                    // rather than kept without rules.
                    continue;
                }
                rules = known;
            }
            foreach (string boardId in battle.boardIds ?? [])
            {
                // The lists are passed on by reference. Records made from the same battle share
                // their enemies and waves, so a factory that changed such a list would change it
                // for the other boards too.
                battles.Add(new(
                    gameMode, battle.eventId, boardId, battle.spawnPointSetIndex, rules, battle.enemies, battle.enemyMow, battle.bossId, battle.environmentAbilities, battle.waves,
                    battle.featuredHero, battle.disallowedFactions, battle.requiredUnits));
            }
        }
        return battles;

        // Checks the names too, because TryParse also accepts numbers.
        static bool IsName<T>(string? text, out T value) where T : struct, Enum => Enum.TryParse(text, out value) && Enum.GetNames<T>().Contains(text);
    }
}

/// <summary>Battles in which both teams are drawn.</summary>
public abstract class AAutomaticTestingVersusConfigFactory(
    BattleConfigBuilder battleConfigBuilder, IKalnLogger logger, AutomaticTestingBoardFactory boardFactory, AutomaticTestingTeamFactory teamFactory,
    AutomaticTestingMachineFactory machineFactory, IUnitProgression unitProgression) : AAutomaticTestingGameModeConfigFactory(battleConfigBuilder, logger)
{
    protected readonly IUnitProgression _unitProgression = unitProgression;

    /// <summary>
    /// The outcome of one draw. The first two groups of the chosen spawn point set give the sizes:
    /// with 5 and 7 places, the team factory is asked for 5 and then 7 units, and further groups
    /// are ignored. Either machine may be null. Keeping the drawn objects together lets GetEnemy
    /// return a unit with its drawn values instead of looking it up afresh.
    /// </summary>
    protected sealed record Versus(AutomaticTestingBoardResult Board, List<IUnitModel> Team1, List<IUnitModel> Team2, IUnitModel? Machine1, IUnitModel? Machine2);

    /// <summary>Finds a unit that may not be among the drawn ones, because the environment brings it.</summary>
    protected IUnitModel GetEnemy(Versus versus, string id) =>
        versus.Team2.Find(unit => unit.Id == id) ?? (versus.Machine2?.Id == id ? versus.Machine2 : _unitProgression.GetUnitOfAnyKind(id));

    /// <returns>Null when the board has no place for two teams.</returns>
    protected Versus? Draw(
        int battleCount, IAutomaticTestingBoardSourceDto? boardSource, IAutomaticUnitSourceDto? team1, IAutomaticUnitSourceDto? team2, IAutomaticMachineOfWarSourceDto? machine1,
        IAutomaticMachineOfWarSourceDto? machine2) =>
        boardFactory.Build(boardSource, battleCount) is { SpawnPointSet.SpawnPointGroups: [var first, var second, ..] } board
            ? new(
                board, teamFactory.Build(team1, first.SpawnPoints.Count, battleCount), teamFactory.Build(team2, second.SpawnPoints.Count, battleCount),
                machineFactory.BuildOne(machine1, battleCount), machineFactory.BuildOne(machine2, battleCount))
            : null;
}

public sealed class AutomaticTestingPvpConfigFactory(
    BattleConfigBuilder battleConfigBuilder, IKalnLogger logger, AutomaticTestingBoardFactory boardFactory, AutomaticTestingTeamFactory teamFactory,
    AutomaticTestingMachineFactory machineFactory, AutomaticTestingEnvironmentAbilitiesFactory environmentAbilitiesFactory, IUnitProgression unitProgression)
    : AAutomaticTestingVersusConfigFactory(battleConfigBuilder, logger, boardFactory, teamFactory, machineFactory, unitProgression)
{
    /// <summary>
    /// Draws both sides, adds environment abilities to some battles and passes the whole to the
    /// builder with the computer on both sides.
    /// </summary>
    public BattleConfiguration? Build(PvpAutomaticGameModeDto gameModeDto, int battleCount)
    {
        // Draw gives null when no board is found or its spawn point set has fewer than two groups.
        // The caller then gets null instead of an exception.
        if (Draw(
            battleCount, gameModeDto.BoardSource, gameModeDto.Team1UnitSource, gameModeDto.Team2UnitSource, gameModeDto.Team1MachineSource, gameModeDto.Team2MachineSource)
            is not { } versus) return null;
        // Only even battle numbers get abilities, so a run tests battles with and without them in
        // turn: number 1 has none, number 2 has some, number 3 has none. With the option off, no
        // battle gets any.
        EnvironmentAbilities? abilities = gameModeDto.AddEnvironmentAbilities && battleCount % 2 == 0 ? environmentAbilitiesFactory.Build(GameMode.PvP, versus.Team1, battleCount) : null;
        // The second team and its machine come before the first team in this call, so watch the
        // order when changing arguments. The builder asks for enemies by id, and GetEnemy answers
        // with the drawn unit if there is one. The second argument of that callback is not needed.
        return _battleConfigBuilder.GetPvpLevelConfig(
            "pvp", versus.Board.BoardId, versus.Board.SpawnPointSetIndex, versus.Team2, versus.Machine2, (id, _) => GetEnemy(versus, id), 1, abilities, versus.Team1, versus.Machine1,
            PlayerType.AI, PlayerType.AI, randomizeAiInput: true);
    }
}

/// <summary>
/// Differs from the arena factory above in how the second side travels: it is handed over as ids
/// and resolved again through a callback.
/// </summary>
public sealed class AutomaticTestingGuildWarConfigFactory(
    BattleConfigBuilder battleConfigBuilder, IKalnLogger logger, AutomaticTestingBoardFactory boardFactory, AutomaticTestingTeamFactory teamFactory,
    AutomaticTestingMachineFactory machineFactory, AutomaticTestingEnvironmentAbilitiesFactory environmentAbilitiesFactory, IUnitProgression unitProgression)
    : AAutomaticTestingVersusConfigFactory(battleConfigBuilder, logger, boardFactory, teamFactory, machineFactory, unitProgression)
{
    /// <summary>
    /// The enemies are reduced to ids here, so GetEnemy must find them again in the second team or
    /// its machine; otherwise they would lose their drawn values. It returns the first match, so
    /// two drawn units with the same id resolve to the same object. Environment abilities are
    /// requested for each battle, without the even-number rule of the arena. The first team is
    /// passed twice, as units and as a list of ids.
    /// </summary>
    public BattleConfiguration? Build(GuildWarAutomaticGameModeDto gameModeDto, int battleCount) => Draw(
        battleCount, gameModeDto.BoardSource, gameModeDto.Team1UnitSource, gameModeDto.Team2UnitSource, gameModeDto.Team1MachineSource, gameModeDto.Team2MachineSource)
        is { } versus
        ? _battleConfigBuilder.GetGuildWarsConfig(
            "pvp", versus.Board.BoardId, versus.Board.SpawnPointSetIndex, [.. versus.Team2.Select(unit => new PredefinedUnit(unit.Id))], id => GetEnemy(versus, id),
            environmentAbilitiesFactory.Build(GameMode.GuildWars, versus.Team1, battleCount), versus.Team1, 0, versus.Team1.ConvertAll(unit => unit.Id), PlayerType.AI, PlayerType.AI,
            versus.Machine1, versus.Machine2 is { } machine ? new(machine.Id) : null, randomizeAiInput: true)
        : null;
}

/// <summary>
/// Goes through a sandbox configuration instead of a direct builder call for the mode, and
/// afterwards sets the victory rules itself.
/// </summary>
public sealed class AutomaticTestingSyncPvpConfigFactory(
    BattleConfigBuilder battleConfigBuilder, IKalnLogger logger, AutomaticTestingBoardFactory boardFactory, AutomaticTestingTeamFactory teamFactory,
    AutomaticTestingMachineFactory machineFactory, AutomaticTestingEnvironmentAbilitiesFactory environmentAbilitiesFactory, IUnitProgression unitProgression)
    : AAutomaticTestingVersusConfigFactory(battleConfigBuilder, logger, boardFactory, teamFactory, machineFactory, unitProgression)
{
    /// <summary>
    /// Works in a fixed order: draw the teams, create the sandbox configuration, attach the
    /// abilities, let the builder convert it, then replace the victory rules on the result.
    /// </summary>
    public BattleConfiguration? Build(SyncPvpAutomaticGameModeDto gameModeDto, int battleCount)
    {
        if (Draw(
            battleCount, gameModeDto.BoardSource, gameModeDto.Team1UnitSource, gameModeDto.Team2UnitSource, gameModeDto.Team1MachineSource, gameModeDto.Team2MachineSource)
            is not { } versus) return null;
        // Drawn before the sandbox configuration exists, so these random numbers are used up even
        // if that turns out to be null.
        EnvironmentAbilities abilities = environmentAbilitiesFactory.Build(GameMode.SyncPVP, versus.Team1, battleCount);
        // Only territories are told apart. Any other ruleset in the description takes the infested
        // path, here and in the choices below.
        bool hasTerritories = gameModeDto.rules == SyncPvpRuleSet.Territories;
        var (id, set) = (versus.Board.BoardId, versus.Board.SpawnPointSetIndex);
        ISandboxBattleConfig? sandbox = hasTerritories
            ? MockedSyncPvPConfigurations.GetSandboxTerritoriesConfig(id, set, PlayerType.AI, versus.Team1, versus.Machine1, PlayerType.AI, versus.Team2, versus.Machine2, false)
            : MockedSyncPvPConfigurations.GetSandboxInfestedBattleConfig(
                _unitProgression, id, set, PlayerType.AI, versus.Team1, versus.Machine1, PlayerType.AI, versus.Team2, versus.Machine2, false);
        // No sandbox configuration means no battle, reported in the same way as an unsuitable
        // board.
        if (sandbox == null) return null;
        (sandbox.EnvironmentAbilities, sandbox.EnvironmentAbilityTeams) = (abilities, AutomaticTestingEnvironmentAbilitiesFactory.BuildTeams(abilities));
        // The abilities and their teams must be on the sandbox object by now, since this call is
        // what turns it into the battle.
        BattleConfiguration configuration = _battleConfigBuilder.GetHotseatConfig(sandbox);
        // Replaces the whole set of conditions that the builder left. Territories are won by five
        // victory points, the other battles by the single condition of killing the enemy units.
        configuration.Victory.VictoryConditions = hasTerritories
            ? new() { [VictoryConditionType.VictoryPoints] = AmountNeeded.Five } : new() { [VictoryConditionType.KillAllEnemyUnits] = AmountNeeded.One };
        if (hasTerritories)
        {
            // Both sources give one point for each trigger, so one killed hero and four points
            // from owned tiles reach the five that are needed. Without sources, the points
            // condition above would have nothing to count.
            configuration.Victory.VictoryPointSources = new() { [VictoryPointSourceType.KillEnemyHero] = PointsPerTrigger.One, [VictoryPointSourceType.OwnTerritoryTile] = PointsPerTrigger.One };
        }
        // Stores a ruleset and not GameMode.SyncPVP. A battle on the infested path is marked
        // Boosts_Infested even if the description named another ruleset.
        configuration.GameMode = hasTerritories ? SyncPvpRuleSet.Territories : SyncPvpRuleSet.Boosts_Infested;
        return configuration;
    }
}
