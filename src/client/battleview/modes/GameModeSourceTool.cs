using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Calculates the results of a finished battle for the player's heroes.</summary>
public static class GameModeSourceTool
{
    /// <summary>The actions of a unit, and the number of rounds in which it was present.</summary>
    private struct UnitRoundStats
    {
        public int EnemyPowerKilled, EnemyPowerDamaged, FriendlyPowerRestored, TurnsStarted;

        /// <summary>Adds the values of the unit and the units that it has summoned. Only its own rounds count.</summary>
        public void AddWithChildren(IEntity unit, IMatchState state)
        {
            Add(unit, isChild: false, state);
            foreach (var child in unit.GetChildrenUnits(state)) Add(child, isChild: true, state);
        }

        private void Add(IEntity unit, bool isChild, IMatchState state)
        {
            var component = unit.GetBaseUnitComponent()!;
            foreach (var (other, actions) in component.ActionsOverUnitsByEntityId)
            {
                if (unit.IsEnemy(other, state))
                {
                    EnemyPowerKilled += actions.PowerKilled;
                    EnemyPowerDamaged += actions.PowerDamaged;
                }
                else
                {
                    FriendlyPowerRestored += actions.PowerRestored;
                }
            }
            if (!isChild) TurnsStarted += component.StartedTurns;
        }
    }

    /// <summary>Returns the results of the units. Their total experience is set later, when it is granted.</summary>
    /// <param name="playerUnitsExcludingSummons">The player's units without summoned ones. Each hero counts once.</param>
    /// <param name="calculateXp">False after a surrender.</param>
    /// <param name="deathMultiplier">The share of the experience that dead heroes keep, in percent.</param>
    public static (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) GetUnitsResults(
        IMatchState state, IKalnLogger logger, List<IEntity> playerUnitsExcludingSummons, List<IEntity> enemyUnitsIncludingSummons, IEntity? playerMachineOfWarUnit,
        IEntity? enemyMachineOfWarUnit, IUnitProgression unitProgression, List<AModifier>? modifiers, bool calculateXp, int deathMultiplier = 50, IEntity? boss = null,
        int? bossDamageDealt = null, AdditionalXpSettings additionalXpSettings = default)
    {
        UnitRoundStats all = default;
        foreach (var unit in playerUnitsExcludingSummons) all.AddWithChildren(unit, state);
        var enemyPower = enemyUnitsIncludingSummons.Sum(GetPower) + GetPower(enemyMachineOfWarUnit);
        var bossData = boss == null ? null : new BossData
        {
            bossPower = GetPower(boss), bossMaxHealth = boss.GetComponent<HealthComponent>().InitialValue, bossDamageDealt = bossDamageDealt ?? 0,
        };
        XPFormula formula = new(
            logger, all.TurnsStarted, enemyPower, all.EnemyPowerDamaged, all.FriendlyPowerRestored, (Fix64)deathMultiplier / 100, modifiers, bossData, additionalXpSettings);

        List<UnitEndResult> results = [];
        foreach (var unit in playerUnitsExcludingSummons.OrderBy(IsGuest))
        {
            var health = unit.GetComponent<HealthComponent>();
            var model = unitProgression.GetUnit(unit.GetUnitIdWithoutLevel());
            UnitEndResult result = new()
            {
                UnitId = unit.GetUnitIdWithoutLevel(), UnitEntityId = unit.Id, UnitModel = model, IsDead = health.IsDead(), MaxHP = health.CurrentMaximumValue,
                RemainingHP = health.CappedRemainingValue, XpBefore = model?.GetXp() ?? default,
            };
            if (results.Exists(other => other.UnitId == result.UnitId))
            {
                if (IsGuest(unit)) continue;
                logger.Log(
                    "GameModeSourceTool.GetUnitsResults: found double unit", LogTopic.BattleLogic, LogLevel.Error,
                    StackDict.New("doubleUnitId", unit.GetUnitId(), "allUnitIds", string.Join(",", results.Select(other => other.UnitId)), "unitResultsSoFar", string.Join(",", results)));
                continue;
            }
            if (calculateXp && model != null && result.XpBefore.HasNextLevel && !UnitConfigId.CreateFromString(unit.GetUnitId()).IsBorrowed)
            {
                UnitRoundStats own = default;
                own.AddWithChildren(unit, state);
                result.TotalXpGained = formula.Calculate(
                    own.TurnsStarted, own.EnemyPowerKilled, own.EnemyPowerDamaged, own.FriendlyPowerRestored, result.IsDead, model.GetProperties());
            }
            results.Add(result);
        }
        return (results, playerMachineOfWarUnit == null ? null : new()
        {
            UnitId = playerMachineOfWarUnit.GetUnitIdWithoutLevel(), UnitEntityId = playerMachineOfWarUnit.Id,
            UnitModel = unitProgression.GetUnit(playerMachineOfWarUnit.GetUnitIdWithoutLevel()),
        });
    }

    /// <summary>Whether the unit was summoned by an ability. It may be the same hero as one of the player's own, who is the one that counts.</summary>
    private static bool IsGuest(IEntity unit) => unit.GetComponent<UnitComponent>().SpawnSource == SpawnSource.Ability;

    public static Dictionary<string, int> GetXpGained(List<UnitEndResult> unitsResults) =>
        unitsResults.ToDictionary(result => result.UnitId, result => result.TotalXpGained);

    private static int GetPower(IEntity? unit) => unit?.GetBaseUnitComponent()?.Power ?? 0;
}
