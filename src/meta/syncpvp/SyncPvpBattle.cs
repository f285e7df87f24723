using KalnBattle;

namespace KalnMeta;

/// <summary>The battle of a match, as one of its two devices sets it up.</summary>
public class SyncPvpBattle
{
    /// <summary>The ending of the ids of the opponent's units, which tells them from the player's units of the same kind.</summary>
    public const string SYNC_PVP_UNIT_POST_FIX = ":spvp";

    private readonly SyncPvpConfiguration _configuration;
    private readonly IUnitProgression _unitProgression;
    private readonly Dictionary<string, IUnitModel> _units = [];

    public SyncPvpBattle(SyncPvpConfiguration configuration, IUnitProgression unitProgression)
    {
        (_configuration, _unitProgression) = (configuration, unitProgression);
        Add(configuration.Me, "");
        Add(configuration.Enemy, SYNC_PVP_UNIT_POST_FIX);
    }

    /// <summary>Whether there are battles by these rules. The game knows further rules, for which there are none.</summary>
    public static bool CanBePlayed(SyncPvpRuleSet ruleSet) =>
        ruleSet is SyncPvpRuleSet.Territories or SyncPvpRuleSet.Boosts or SyncPvpRuleSet.Draft or SyncPvpRuleSet.Boosts_Infested;

    /// <summary>Whether this game can play the match. To be asked before the match is loaded, because the service may offer matches for newer versions.</summary>
    /// <param name="board">The board; null when the game does not have it.</param>
    public static bool CanBePlayed(SyncMatchDefinition match, BoardConfiguration? board, ISyncPvpProgression syncPvpProgression) =>
        CanBePlayed(match.ruleset) && board != null && match.spawnPointIndex >= 0 && match.spawnPointIndex < board.SpawnPointSets.Count
        && (match.ruleset != SyncPvpRuleSet.Boosts_Infested || syncPvpProgression.GetBattleSetWaveForInfested(match.mapId, match.rarityCap) != null);

    /// <param name="unitId">The id of the unit; for the opponent's units, with <see cref="SYNC_PVP_UNIT_POST_FIX"/>.</param>
    public IUnitModel GetUnitModel(string unitId) =>
        _unitProgression.IsNpcConfig(unitId) || _unitProgression.IsSummon(unitId) ? _unitProgression.GetUnitOfAnyKind(unitId) : _units[unitId];

    /// <summary>Creates the configuration of the battle, and sets the ids of both players.</summary>
    /// <exception cref="NotSupportedException">There are no battles by these rules.</exception>
    public BattleConfiguration Create(ISyncPvpProgression syncPvpProgression, BattleConfigBuilder builder)
    {
        var (player1, player2, ids) = BattleConfigBuilder.GetSyncPvpPlayerIds();
        (_configuration.Player1.PlayerId, _configuration.Player2.PlayerId) = (player1, player2);
        var (me, enemy) = (_configuration.Me, _configuration.Enemy);
        return builder.GetSyncPvpConfig(
            CreateRules(syncPvpProgression), me.Units, me.MachineOfWarUnit, me.Units.ConvertAll(unit => unit.Id), me.MachineOfWarUnit?.Id,
            enemy.Units.ConvertAll(unit => unit.Id + SYNC_PVP_UNIT_POST_FIX), enemy.MachineOfWarUnit == null ? null : enemy.MachineOfWarUnit.Id + SYNC_PVP_UNIT_POST_FIX,
            _configuration.DeviceOperatorIsPlayer1, GetUnitModel, me.Ammo, enemy.Ammo, CreateEnvironmentAbilities(syncPvpProgression), player1, player2, ids);
    }

    private IRulesetBattleConfig CreateRules(ISyncPvpProgression syncPvpProgression)
    {
        var (board, spawnPoints) = (_configuration.BoardId, _configuration.SpawnPointIndex);
        switch (_configuration.RuleSet)
        {
            case SyncPvpRuleSet.Territories: return new TerritoriesRulesetBattleConfig(board, spawnPoints);
            case SyncPvpRuleSet.Boosts: return new BoostsRulesetBattleConfig(board, spawnPoints);
            case SyncPvpRuleSet.Draft:
                var draft = syncPvpProgression.GetDraftConfig();
                return new DraftRulesetBattleConfig(board, spawnPoints, draft?.player1DeployTurns ?? [], draft?.player2DeployTurns ?? []);
            case SyncPvpRuleSet.Boosts_Infested when syncPvpProgression.GetBattleSetWaveForInfested(board, _configuration.RarityCap) is { } waves:
                return new InfestedRulesetBattleConfig(board, spawnPoints, waves);
            default: throw new NotSupportedException($"There are no matches by the rules {_configuration.RuleSet} on {board}");
        }
    }

    private EnvironmentAbilities CreateEnvironmentAbilities(ISyncPvpProgression syncPvpProgression)
    {
        EnvironmentAbilities abilities = new();
        if (syncPvpProgression.GetEnvironmentAbilitiesConfig() is { } configuration)
        {
            abilities.AbilitiesConfigurations = configuration.EnvironmentAbilities;
            abilities.Abilities = [.. configuration.EnvironmentAbilities.Keys.Select(id => new EnvironmentAbilityConfiguration { ConfigId = id })];
        }
        foreach (var player in new[] { _configuration.Player1, _configuration.Player2 })
        {
            if (syncPvpProgression.GetFactionId(player.Units) is not { } faction
                || syncPvpProgression.GetFactionSummons(faction, _configuration.RarityCap) is not { } summons) continue;
            abilities.AbilitiesConfigurations.TryAdd(summons.AbilityConfigId, summons.AbilityConfig);
            abilities.Abilities.Add(new() { ConfigId = summons.AbilityConfigId, Level = summons.AbilityConfig.AbilityState.Level, PlayerId = player.PlayerId });
        }
        return abilities;
    }

    private void Add(SyncPvpConfiguration.SyncPvpPlayer player, string postfix)
    {
        foreach (var unit in player.Units) _units[unit.Id + postfix] = unit;
        if (player.MachineOfWarUnit is { } machine) _units[machine.Id + postfix] = machine;
    }
}
