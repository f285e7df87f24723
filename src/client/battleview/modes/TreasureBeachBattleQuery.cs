using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Determines the loot of enemies at the treasure beach, and the next wave.</summary>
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
        // Loot has a random generator of its own, so that it doesn't change the course of the battle.
        _random.Initialize();
        _battleState.NpcLootRewardsSeed = _random.GetSeed();
    }

    public TreasureBeachBattleState GetTreasureBeachBattleState() => _battleState;

    /// <returns>The loot of the unit, which is often empty.</returns>
    public List<Reward> AddDyingUnit(IEntity unitDead) => Keep(_battleState, unitDead, GetDeadEntityCollectibleLoot(unitDead, _state, _units, _loot, _random, _breadcrumbs));

    /// <summary>A record of all random rolls, with which a server can repeat them.</summary>
    public string GetLootBreadcrumbs() => _breadcrumbs.GetAllBreadcrumbs();

    /// <summary>The next wave; null after the last one.</summary>
    public ITreasureBeachWaveModel? GetNextWave() =>
        _state.GetPlayer(PlayerType.AI) is { } enemy ? _currentBattle.Waves.ElementAtOrDefault(_state.GetMatchTurn().GetAmountOfTurnsEndedByPlayer(enemy.Id)) : null;

    /// <summary>Adds the loot of a unit to that of the battle.</summary>
    public static List<Reward> Keep(ILootBattleState battleState, IEntity unitDead, List<Reward>? rewards)
    {
        if (rewards is not { Count: > 0 }) return [];
        battleState.GeneratedNpcLootRewards.Add(unitDead.GetComponent<EntityComponent>().Id);
        battleState.NpcLootRewards.AddRange(rewards);
        battleState.GroupedNpcLootRewards.AddRewardsGroupedByType(rewards);
        return rewards;
    }

    /// <summary>Returns the loot of an enemy that was killed by the player's side; null for all other units.</summary>
    public static List<Reward>? GetDeadEntityCollectibleLoot(IEntity unitDead, IMatchState state, IUnitProgression units, ILootProgression loot, IRandomGenerator random, IBreadcrumbLogger? breadcrumbs)
    {
        var id = unitDead.GetComponent<EntityComponent>().Id;
        return unitDead.HasFlag(UnitFlag.PreventLoot) || unitDead.GetOriginalTeamId(state) == TeamId.Team1_Default || !units.IsNpcConfig(id)
            || (unitDead.TryGetComponent(out UnitComponent? unit) ? unit.DeathReason : null) is not { } death || state.Get(death.KillerId) is not { } killer || killer.GetOriginalTeamId(state) == TeamId.Team2_DefaultEnemy
            ? null : loot.GenerateRewardsFromNpcLootLocally(random, id, breadcrumbs);
    }
}
