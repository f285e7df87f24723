using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Tells which waves have come, and which of their enemies the player has already seen die.</summary>
public sealed partial class WavesBattleQuery
{
    public delegate int PointsPerUnit(int waveIndex, BattleSetWaveConfigDto waveConfigDto, string unitIdMightIncludeLevel, IUnitModel enemy);

    private readonly IMatchState _state;
    private readonly List<HashSet<EntityId>> _deadEntitiesPerWave = [];

    /// <summary>The number of enemies that have to die before each wave is defeated. Traps do not count.</summary>
    private readonly List<int> _totalEnemiesPerWave = [];

    public WavesBattleQuery(IMatchState state, IEnumerable<WaveConfigDto> waves, IBattleQuery battleQuery)
    {
        _state = state;
        foreach (var wave in waves)
        {
            _deadEntitiesPerWave.Add([]);
            _totalEnemiesPerWave.Add((wave.enemies?.Values.SelectMany(ids => ids) ?? []).Count(id => battleQuery.GetUnitConfig(id)?.Traits.Contains(UnitTrait.Steppable) != true));
        }
    }

    /// <summary>The equal enemies of one wave.</summary>
    public struct GroupedEnemy
    {
        public IUnitModel UnitModel;
        public int InitialAmount;
        public int RemainingAmount;
    }

    public TeamId GetTeamIdOfDeadUnit(EntityId unitId) => _state.Get(unitId).GetOriginalTeamId(_state);

    /// <summary>Null for units that no wave has brought.</summary>
    public int? GetWaveIndexOfUnit(EntityId unitId) => _state.Get(unitId) is { } unit ? unit.GetOriginalPlayerComponent(_state)?.GetWaveIndexOfUnit(unitId) : null;

    public void AddDeadUnit(EntityId unitId)
    {
        if (GetWaveIndexOfUnit(unitId) is { } wave && wave < _deadEntitiesPerWave.Count) _deadEntitiesPerWave[wave].Add(unitId);
    }

    public bool AreAllRequiredUnitsOfWaveVisuallyDead(int waveIndex) => _deadEntitiesPerWave[waveIndex].Count >= _totalEnemiesPerWave[waveIndex];

    public List<EntityId> GetUnitsInWaveNotMarkedAsDeadYet(int waveIndex) =>
    [
        .. _state.GetPlayers().SelectMany(player => player.GetComponent<PlayerComponent>().Waves.Values).Where(wave => wave.Index == waveIndex).SelectMany(wave => wave.SpawnedUnits)
            .Where(unit => !_deadEntitiesPerWave[waveIndex].Contains(unit)),
    ];

    public int? GetLastSpawnedWaveIndex() => _state.GetPlayer(PlayerType.AI)?.GetComponent<PlayerComponent>().Waves.Values.LastOrDefault(wave => wave.HasStarted)?.Index;

    /// <summary>The result that is reported to the progression. Fallen and fled enemies count even if the player leaves before their end is shown.</summary>
    /// <param name="isCheatedVictory">Whether all waves count as defeated.</param>
    public WavesBattleState GetFinalState(bool isCheatedVictory)
    {
        foreach (var unit in _state.GetAllWith<UnitComponent>())
            if (unit.IsDefeated(_state) && GetTeamIdOfDeadUnit(unit.Id) == TeamId.Team2_DefaultEnemy) AddDeadUnit(unit.Id);
        return GetWavesBattleState(isCheatedVictory);
    }

    /// <summary>The state of the waves as far as the player has seen it.</summary>
    public WavesBattleState GetWavesBattleState() => GetWavesBattleState(isCheatedVictory: false);

    private WavesBattleState GetWavesBattleState(bool isCheatedVictory)
    {
        var player = _state.GetPlayer(TeamId.Team1_Default)!;
        var playerId = player.GetComponent<PlayerComponent>().PlayerId;
        WavesBattleState result = new() { Waves = _totalEnemiesPerWave.ConvertAll(_ => new KalnBattle.WaveState()) };
        if (player.TryGetComponent(out DraftingComponent? drafting)) result.RemainingDraftableHeroes = drafting.GetRemainingDrafts().ConvertAll(draft => draft.UnitId);
        foreach (var entity in _state.GetAllWith<UnitComponent>())
        {
            var unit = entity.GetComponent<UnitComponent>();
            var id = entity.GetComponent<EntityComponent>().Id;
            if (entity.GetCurrentPlayerId(_state) == playerId)
            {
                if (unit.HasTrait(UnitTrait.Hero)) result.Heroes.Add(new() { UnitId = UnitNamingConventions.GetUnitIdWithoutLevel(id), IsAlive = entity.IsAlive(_state) });
            }
            else if (GetWaveIndexOfUnit(entity.Id) is { } wave && wave < _deadEntitiesPerWave.Count && _deadEntitiesPerWave[wave].Contains(entity.Id) && !unit.HasTrait(UnitTrait.Steppable))
                result.Waves[wave].UnitsKilled.Add(id);
        }
        foreach (var (i, wave) in result.Waves.Index()) wave.IsDefeated = isCheatedVictory || _totalEnemiesPerWave[i] > 0 && wave.UnitsKilled.Count == _totalEnemiesPerWave[i];
        return result;
    }

    /// <param name="battleWaveStates">Null before the battle.</param>
    /// <param name="pointsPerUnitOverride">The points for each enemy; null for one point each.</param>
    public static List<WaveState> GetUiWaveState(
        BattleSetConfigDto config, IUnitProgression unitProgression, List<KalnBattle.WaveState>? battleWaveStates = null, PointsPerUnit? pointsPerUnitOverride = null) =>
    [
        .. config.waves.Select((wave, i) => new WaveState(
            i, wave.round, null,
            Group(
                (wave.army ?? []).Where(id => !string.IsNullOrEmpty(id)).Select(id => (id, unitProgression.GetNpcUnit(id))),
                battleWaveStates == null ? null : battleWaveStates.ElementAtOrDefault(i)?.UnitsKilled ?? [],
                pointsPerUnitOverride == null ? null : (id, enemy) => pointsPerUnitOverride(i, wave, id, enemy)),
            RarityUpgradeOnCompletion: wave.rarityUpgradeOnCompletion, ArmyAfterCompletion: wave.armyAfterCompletion)),
    ];

    /// <summary>Groups equal enemies, in the order in which they first appear.</summary>
    /// <param name="killed">The ids of the killed enemies; null before the wave was fought.</param>
    public static List<WaveUnitState> Group(IEnumerable<(string Id, IUnitModel Model)> enemies, IReadOnlyList<string>? killed, Func<string, IUnitModel, int>? points = null) =>
    [
        .. enemies.GroupBy(enemy => enemy.Id).Select(same => new WaveUnitState(
            same.First().Model, same.Count(), killed?.Count(id => id == same.Key), points?.Invoke(same.Key, same.First().Model) ?? 1)),
    ];
}
