using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>What enemies drop at the treasure beach, and which of them come next.</summary>
public sealed class TreasureBeachBattleQuery
{
    private readonly IMatchState _state;
    private readonly IUnitProgression _units;
    private readonly ILootProgression _loot;
    private readonly ITreasureBeachBattleModel _currentBattle;
    private readonly BreadcrumbLogger _breadcrumbs;
    private readonly RandomGenerator _random;
    private readonly TreasureBeachBattleState _battleState = new();

    public TreasureBeachBattleQuery(ITreasureBeachBattleModel battle, IMatchState state, ILootProgression loot, IUnitProgression units, IKalnLogger? logger)
    {
        (_currentBattle, _state, _loot, _units) = (battle, state, loot, units);
        _random = new(_breadcrumbs = new(logger!));
        // Not the match's generator: what falls must not change how the battle goes.
        _random.Initialize();
        _battleState.NpcLootRewardsSeed = _random.GetSeed();
    }

    public TreasureBeachBattleState GetTreasureBeachBattleState() => _battleState;

    /// <returns>What the unit drops, often nothing.</returns>
    public List<Reward> AddDyingUnit(IEntity unitDead) => Keep(_battleState, unitDead, GetDeadEntityCollectibleLoot(unitDead, _state, _units, _loot, _random, _breadcrumbs));

    /// <summary>Each roll, for a server that repeats them.</summary>
    public string GetLootBreadcrumbs() => _breadcrumbs.GetAllBreadcrumbs();

    /// <summary>None after the last one.</summary>
    public ITreasureBeachWaveModel? GetNextWave() =>
        _state.GetPlayer(PlayerType.AI) is { } enemy ? _currentBattle.Waves.ElementAtOrDefault(_state.GetMatchTurn().GetAmountOfTurnsEndedByPlayer(enemy.Id)) : null;

    /// <summary>Puts what a unit drops to the loot of its battle.</summary>
    public static List<Reward> Keep(ILootBattleState battleState, IEntity unitDead, List<Reward>? rewards)
    {
        if (rewards is not { Count: > 0 }) return [];
        battleState.GeneratedNpcLootRewards.Add(unitDead.GetComponent<EntityComponent>().Id);
        battleState.NpcLootRewards.AddRange(rewards);
        battleState.GroupedNpcLootRewards.AddRewardsGroupedByType(rewards);
        return rewards;
    }

    /// <summary>Only enemies whom the player's side has killed drop something.</summary>
    public static List<Reward>? GetDeadEntityCollectibleLoot(IEntity unitDead, IMatchState state, IUnitProgression units, ILootProgression loot, IRandomGenerator random, IBreadcrumbLogger? breadcrumbs)
    {
        var id = unitDead.GetComponent<EntityComponent>().Id;
        return unitDead.HasFlag(UnitFlag.PreventLoot) || unitDead.GetOriginalTeamId(state) == TeamId.Team1_Default || !units.IsNpcConfig(id)
            || (unitDead.TryGetComponent(out UnitComponent? unit) ? unit.DeathReason : null) is not { } death || state.Get(death.KillerId) is not { } killer || killer.GetOriginalTeamId(state) == TeamId.Team2_DefaultEnemy
            ? null : loot.GenerateRewardsFromNpcLootLocally(random, id, breadcrumbs);
    }
}
