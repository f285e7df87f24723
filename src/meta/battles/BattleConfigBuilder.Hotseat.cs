/*
 * Builds battle configurations from sandbox settings. GetHotseatConfig first lets
 * GetHotSeatGameModeSpecificConfig choose a builder by the type of the settings, and then changes
 * the finished configuration: spawn points, unit stats and the owners of environment abilities.
 * The methods for single modes hand the sandbox units, or functions that look them up by id, to
 * the general builders of this class, and some of them add to the result afterwards.
 */
using KalnBattle;
using static KalnMeta.SyncPvpConfiguration;

namespace KalnMeta;

// Battles that developers put together
public partial class BattleConfigBuilder
{
    internal const int HotseatAmmo = 5;
    private const int HotseatReinforcementShield = 10, HotseatFeaturedHeroBoostPct = 2;

    /// <exception cref="ArgumentException">There are no battles of this kind, or a unit is missing.</exception>
    public BattleConfiguration GetHotseatConfig(ISandboxBattleConfig sandboxConfig)
    {
        BattleConfiguration configuration = GetHotSeatGameModeSpecificConfig(sandboxConfig);
        configuration.DisableActiveAbilitiesOnAI = sandboxConfig.DeactivateActiveAbilitiesOnAI;
        // A null or empty list leaves the spawn points of the board as they are. Otherwise only
        // the groups of the first player are changed.
        if (sandboxConfig is SandboxSurvivalBattleConfig { OverrideSpawnPoints: { Count: > 0 } points })
        {
            foreach (SpawnPointGroupConfiguration group in configuration.Board.SpawnPointSets.SelectMany(set => set.SpawnPointGroups))
            {
                if (group.TeamWithPlayerIndex == TeamWithPlayerIndex.Team1Player1) group.SpawnPoints = points;
            }
        }
        ApplyDynamicStatsToAllUnits(sandboxConfig.FakeItemStats, configuration.Units);
        foreach (EnvironmentAbilityConfiguration ability in configuration.EnvironmentAbilities.EnvironmentAbilities)
        {
            // An ability without an entry, or for a team that has no player, keeps the owner it
            // got from the builder.
            if (sandboxConfig.EnvironmentAbilityTeams.TryGetValue(ability, out TeamId team) && configuration.Player.FindPlayerConfigByTeam(team) is { } owner) ability.PlayerId = owner.Id;
        }
        return configuration;
    }

    /// <summary>
    /// In the campaign event, list 0 holds the player's units and list 1 the enemy's, which are
    /// matched by IdWithLevel before GetUnitOfAnyKind is asked. In territories, draft and boosts
    /// the last lookup gives null, so an unknown enemy id throws; infested battles fall back to
    /// GetUnitOfAnyKind. Null settings reach the last arm and throw too.
    /// </summary>
    private BattleConfiguration GetHotSeatGameModeSpecificConfig(ISandboxBattleConfig sandboxConfig) => sandboxConfig switch
    {
        SandboxTreasureBeachBattleConfig beach => GetTreasureBeachConfig(beach.BattleConfigDto, beach.EnvironmentAbilities, beach.PlayerUnits, beach.PlayerType),
        SandboxCampaignEventBattleConfig campaign => GetCampaignEventConfig(
            campaign.CampaignConfig, (id, _) => campaign.PlayerUnits[1].OfType<TieredUnitModel>().FirstOrDefault(unit => unit.IdWithLevel == id) ?? _unitProgression.GetUnitOfAnyKind(id), campaign.PlayerUnits[0],
            campaign.EnvironmentAbilities, campaign.PlayerUnits[0], campaign.Player1Type, campaign.Player2Type),
        SandboxWavesBattleConfig waves => GetHotseatWavesConfig(waves),
        SandboxSurvivalBattleConfig survival => GetHotseatSurvivalConfig(survival),
        SandboxGuildBossBattleConfig boss => GetGuildBossBattleConfig(
            boss.GuildBossConfiguration, HotseatAmmo, boss.EnvironmentAbilities, boss.PlayerUnits, boss.PlayerMachineOfWarUnit, boss.PlayerType),
        SandboxPvpBattleConfig pvp => GetHotseatSyncPvpConfig(pvp),
        SandboxTerritoriesBattleConfig territories => GetHotseatRulesetConfig(territories, null, _ => null),
        SandboxDraftBattleConfig draft => GetHotseatRulesetConfig(draft, draft.PowerUpUnits, _ => null),
        SandboxInfestedBattleConfig infested => GetHotseatRulesetConfig(infested, infested.PowerUpUnits, id => _unitProgression.GetUnitOfAnyKind(id)),
        SandboxBoostsBattleConfig boosts => GetHotseatRulesetConfig(boosts, boosts.PowerUpUnits, _ => null),
        _ => throw new ArgumentException($"There are no battles of the kind {sandboxConfig?.GetType().Name ?? "null"}."),
    };

    /// <summary>
    /// Needs a player on Team1_Default, because the start units are entered under his id; without
    /// one, reading Value throws.
    /// </summary>
    private BattleConfiguration GetHotseatWavesConfig(SandboxWavesBattleConfig config)
    {
        BattleConfiguration configuration = GetWavesConfig(
            config.BattleConfigDto, [.. config.AllUnits.Select(unit => unit.Id)], config.EnvironmentAbilities, config.AllUnits, config.PlayerType);
        // The start units are placed for the player, who does not choose them.
        configuration.PredefinedUnits.Add(
            new() { Id = configuration.Player.FindPlayerConfigByTeam(TeamId.Team1_Default)!.Value.Id, Units = config.StartUnits.ConvertAll(unit => new PredefinedUnit(unit.Id)) });
        return configuration;
    }

    /// <summary>
    /// With a rarity, the unit is taken from the table for that rarity. Without one, the player's
    /// own units come before the general list, so his version wins if both have the id.
    /// </summary>
    private BattleConfiguration GetHotseatSurvivalConfig(SandboxSurvivalBattleConfig config) => GetSurvivalConfig(
        MockedSurvivalConfigurations.GetSurvivalConfigDTO(), config.BattleConfigDto, Rarity.Common, HotseatReinforcementShield, HotseatFeaturedHeroBoostPct, [.. config.AllPlayerUnits.Keys],
        (id, rarity, _) => rarity is { } known ? config.AllUnitsAtAllRarities[known][id] : config.AllPlayerUnits.TryGetValue(id, out var unit) ? unit : config.AllAvailableUnits[id],
        config.EnvironmentAbilities, config.StartUnits, config.PlayerType);

    private BattleConfiguration GetHotseatRulesetConfig<T>(ASandboxRulesetBattleConfig<T> config, List<IUnitModel>? powerUps, Func<string, IUnitModel?> getOther) where T : IRulesetBattleConfig
    {
        // Both players and GetRulesetConfig use this one generator, so that ids come from one
        // source.
        PlayerIdGenerator ids = new();
        // The first player's units are handed over as objects later on, while the second player's
        // are looked up by id through GetEnemy.
        List<PreGamePlayerConfig> players =
        [
            Create("player", config.Player1, TeamId.Team1_Default, PreGameTurnOrderIndex.First, loadUnitsFromConfig: false),
            Create("enemy", config.Player2, TeamId.Team2_DefaultEnemy, PreGameTurnOrderIndex.Second, loadUnitsFromConfig: true),
        ];
        BattleConfiguration configuration =
            GetRulesetConfig(config.RulesetBattleConfig, players, ids, GetEnemy, config.Player1.Units, config.Player1.MachineOfWarUnit, config.EnvironmentAbilities);
        // The computer can't win by points. It wins when its opponent has no units left; otherwise the battle would never end.
        if (config.Player2.PlayerType == PlayerType.AI) configuration.Victory.VictoryConditions.Insert(0, VictoryConditionType.MainPlayerHasNoHeroesAndSummons, AmountNeeded.One);
        return configuration;

        PreGamePlayerConfig Create(string name, SyncPvpPlayer player, TeamId team, PreGameTurnOrderIndex turnOrder, bool loadUnitsFromConfig) => new(
            ids, new() { Name = name, PlayerType = player.PlayerType, TeamId = team, MachineOfWarAmmo = HotseatAmmo }, turnOrder, player.Units.ConvertAll(unit => unit.Id),
            player.MachineOfWarUnit?.Id, loadUnitsFromConfig);

        // The first match wins: the machine of war, the second player's units, the power-ups, then
        // getOther. An id in both units and power-ups gives the unit.
        IUnitModel GetEnemy(string id) =>
            config.Player2.MachineOfWarUnit is { } machine && machine.Id == id ? machine
            : config.Player2.Units.Find(unit => unit.Id == id) ?? powerUps?.Find(unit => unit.Id == id) ?? getOther(id) ?? throw new ArgumentException($"The second player has no unit '{id}'.");
    }

    private BattleConfiguration GetHotseatSyncPvpConfig(SandboxPvpBattleConfig config)
    {
        List<string> extraUnits = config.EnvironmentAbilities?.GetExtraEnemyUnits() ?? [];
        // List 0 belongs to the main player and list 1 to the enemy.
        BattleConfiguration configuration = GetPvpLevelConfig(
            "", config.BoardId, config.SpawnpointSet, config.PlayerUnits[1], config.EnemyPlayerMachineOfWar, (id, _) => GetEnemy(id), HotseatAmmo, config.EnvironmentAbilities,
            config.PlayerUnits[0], config.MainPlayerMachineOfWar, config.Player1Type, config.Player2Type);
        if (config.BossUnit is { } boss)
        {
            PlayerId enemy = configuration.Player.FindPlayerConfigByTeam(TeamId.Team2_DefaultEnemy)!.Value.Id;
            int health = boss.GetStats().Health;
            // The boss starts unhurt: with a Health of 900 both numbers are 900.
            configuration.BossUnit = new() { Id = enemy, UnitId = boss.Id, Health = health, RemainingHealth = health };
            // The boss is entered as BossUnit, so he leaves the enemy's predefined units and is
            // not listed twice. If the enemy has no predefined units, nothing happens.
            configuration.PredefinedUnits.Find(units => units.Id == enemy)?.Units.RemoveAll(unit => unit.UnitId == boss.Id);
        }
        return configuration;

        // Extra units of the environment abilities come before the enemy's list, so for an id in
        // both GetUnitOfAnyKind decides.
        IUnitModel GetEnemy(string id) =>
            config.EnemyPlayerMachineOfWar is { } machine && machine.Id == id ? machine
            : extraUnits.Contains(id) ? _unitProgression.GetUnitOfAnyKind(id)
            : config.PlayerUnits[1].Find(unit => unit.Id == id) ?? throw new ArgumentException($"The second player has no unit '{id}'.");
    }

    /// <summary>
    /// Without stats the units keep the values from the builder.
    /// </summary>
    private static void ApplyDynamicStatsToAllUnits(UnitDynamicStats? stats, List<UnitConfiguration> units)
    {
        if (stats is not { } added) return;
        foreach (UnitConfiguration unit in units)
        {
            // The values are added to those already set and do not replace them: 10 and a bonus of
            // 5 give 15. A second run would add them again.
            unit.BlockChance += added.BlockChance;
            unit.BlockDamage += added.BlockDamage;
            unit.CritChance += added.CritChance;
            unit.CritDamage += added.CritDamage;
        }
    }
}
