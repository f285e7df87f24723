using KalnBattle;

namespace KalnMeta;

// Battles that developers put together
public partial class BattleConfigBuilder
{
    private const int HotseatAmmo = 5;

    public BattleConfiguration GetHotseatConfig(ISandboxBattleConfig sandboxConfig)
    {
        BattleConfiguration configuration = sandboxConfig switch
        {
            SandboxPvpBattleConfig pvp => GetHotseatSyncPvpConfig(pvp),
            _ => throw new ArgumentException($"There are no battles of the kind {sandboxConfig?.GetType().Name ?? "null"}."),
        };
        configuration.DisableActiveAbilitiesOnAI = sandboxConfig.DeactivateActiveAbilitiesOnAI;
        ApplyDynamicStatsToAllUnits(sandboxConfig.FakeItemStats, configuration.Units);
        foreach (EnvironmentAbilityConfiguration ability in configuration.EnvironmentAbilities.EnvironmentAbilities)
        {
            if (sandboxConfig.EnvironmentAbilityTeams.TryGetValue(ability, out TeamId team) && configuration.Player.FindPlayerConfigByTeam(team) is { } owner) ability.PlayerId = owner.Id;
        }
        return configuration;
    }

    private BattleConfiguration GetHotseatSyncPvpConfig(SandboxPvpBattleConfig config)
    {
        List<string> extraUnits = config.EnvironmentAbilities?.GetExtraEnemyUnits() ?? [];
        BattleConfiguration configuration = GetPvpLevelConfig(
            "", config.BoardId, config.SpawnpointSet, config.PlayerUnits[1], config.EnemyPlayerMachineOfWar, (id, _) => GetEnemy(id), HotseatAmmo, config.EnvironmentAbilities,
            config.PlayerUnits[0], config.MainPlayerMachineOfWar, config.Player1Type, config.Player2Type);
        if (config.BossUnit is { } boss)
        {
            PlayerId enemy = configuration.Player.FindPlayerConfigByTeam(TeamId.Team2_DefaultEnemy)!.Value.Id;
            int health = boss.GetStats().Health;
            configuration.BossUnit = new() { Id = enemy, UnitId = boss.Id, Health = health, RemainingHealth = health };
            configuration.PredefinedUnits.Find(units => units.Id == enemy)?.Units.RemoveAll(unit => unit.UnitId == boss.Id);
        }
        return configuration;

        IUnitModel GetEnemy(string id) =>
            config.EnemyPlayerMachineOfWar is { } machine && machine.Id == id ? machine
            : extraUnits.Contains(id) ? new SummonUnitModel(id, _unitProgression)
            : config.PlayerUnits[1].Find(unit => unit.Id == id) ?? throw new ArgumentException($"The second player has no unit '{id}'.");
    }

    private static void ApplyDynamicStatsToAllUnits(UnitDynamicStats? stats, List<UnitConfiguration> units)
    {
        if (stats is not { } added) return;
        foreach (UnitConfiguration unit in units)
        {
            unit.BlockChance += added.BlockChance;
            unit.BlockDamage += added.BlockDamage;
            unit.CritChance += added.CritChance;
            unit.CritDamage += added.CritDamage;
        }
    }
}
