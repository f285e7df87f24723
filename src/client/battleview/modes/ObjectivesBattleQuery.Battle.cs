using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// The events of a battle
public partial class ObjectivesBattleQuery
{
    private readonly ILootProgression? _lootProgression;
    private readonly IUnitProgression _unitProgression;
    private IMatchState _state = null!;
    private InGameLootBattleState _battleState = null!;
    private RandomGenerator _randomGenerator = null!;

    /// <summary>The allowed heroes, with the values that they have in this mode.</summary>
    public OrderedDictionary<string, IUnitModel> PlayerUnlockedHeroes { get; } = [];

    /// <param name="units">The available units. The list is returned to the pool.</param>
    /// <param name="lootProgression">Null if enemies drop no loot.</param>
    public ObjectivesBattleQuery(List<IUnitModel> units, ILootProgression? lootProgression, IUnitProgression unitProgression)
    {
        (_lootProgression, _unitProgression) = (lootProgression, unitProgression);
        foreach (var unit in units)
            if (unit != null) PlayerUnlockedHeroes[unit.Id] = unit;
        ListPool<IUnitModel>.Release(units);
    }

    public void InitBattle(IMatchState state)
    {
        _state = state;
        _randomGenerator = new(null);
        // Loot has a random generator of its own, so that it doesn't change the course of the battle.
        _randomGenerator.Initialize();
        _battleState = new() { NpcLootRewardsSeed = _randomGenerator.GetSeed() };
    }

    /// <summary>Stops automatic play from using abilities that would make an objective impossible.</summary>
    public static void Restrain(KalnRunner runner, List<BattleObjective> objectives)
    {
        runner.Restraint.NoSummons = objectives.Exists(objective => objective.ObjectiveType == BattleObjectiveType.UseNoSummons);
        runner.Restraint.NoHealing = objectives.Exists(objective => objective.ObjectiveType == BattleObjectiveType.DoNoHealOrRepair);
    }

    public InGameLootBattleState GetBattleState() => _battleState;

    /// <returns>The loot of the unit, which is often empty.</returns>
    public List<Reward> AddDyingUnit(IEntity unitDead) => _lootProgression == null ? []
        : TreasureBeachBattleQuery.Keep(
            _battleState, unitDead, TreasureBeachBattleQuery.GetDeadEntityCollectibleLoot(unitDead, _state, _unitProgression, _lootProgression, _randomGenerator, null));

    public ObjectivesBattleOutcome GetBattleOutcome(IBattleStatisticQuery statistics) => new()
    {
        Units = [.. statistics.GetAllMainUnitIdsOfPlayer().Where(PlayerUnlockedHeroes.ContainsKey).Select(id => PlayerUnlockedHeroes[id])],
        Summons = statistics.GetAmountOfSummonedUnitsAndMachinesOfPlayer(), TotalDamage = statistics.GetTotalDamageReceivedByMainUnits(),
        TotalHeal = statistics.GetTotalAmountUnitsGotHealed(), TotalRepair = statistics.GetTotalAmountUnitsGotRepaired(),
    };

    public bool IsBattleObjectiveReached(BattleObjective battleObjective, IBattleStatisticQuery statistics) => IsBattleObjectiveReached(battleObjective, GetBattleOutcome(statistics));

    /// <param name="objectives">Null if the battle has no objectives.</param>
    public List<BattleObjective> GetReachedBattleObjectives(List<BattleObjective>? objectives, IBattleStatisticQuery statistics) =>
        objectives == null ? [] : GetReachedBattleObjectives(objectives, GetBattleOutcome(statistics));
}
