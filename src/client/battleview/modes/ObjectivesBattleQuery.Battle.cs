using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// What happened in one battle
public partial class ObjectivesBattleQuery
{
    private readonly ILootProgression? _lootProgression;
    private readonly IUnitProgression _unitProgression;
    private IMatchState _state = null!;
    private InGameLootBattleState _battleState = null!;
    private RandomGenerator _randomGenerator = null!;

    /// <summary>The heroes that may fight, in the strength that they have here.</summary>
    public OrderedDictionary<string, IUnitModel> PlayerUnlockedHeroes { get; } = [];

    /// <param name="units">Goes back to the pool.</param>
    /// <param name="lootProgression">None where enemies drop nothing.</param>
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
        // Not the match's generator: what falls must not change how the battle goes.
        _randomGenerator.Initialize();
        _battleState = new() { NpcLootRewardsSeed = _randomGenerator.GetSeed() };
    }

    /// <summary>Keeps automatic play from the abilities that would break one of the objectives.</summary>
    public static void Restrain(KalnRunner runner, List<BattleObjective> objectives)
    {
        runner.Restraint.NoSummons = objectives.Exists(objective => objective.ObjectiveType == BattleObjectiveType.UseNoSummons);
        runner.Restraint.NoHealing = objectives.Exists(objective => objective.ObjectiveType == BattleObjectiveType.DoNoHealOrRepair);
    }

    public InGameLootBattleState GetBattleState() => _battleState;

    /// <returns>What the unit drops, often nothing.</returns>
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

    /// <param name="objectives">None where a battle has none.</param>
    public List<BattleObjective> GetReachedBattleObjectives(List<BattleObjective>? objectives, IBattleStatisticQuery statistics) =>
        objectives == null ? [] : GetReachedBattleObjectives(objectives, GetBattleOutcome(statistics));
}
