/*
 * Answers questions about a battle from the human player's side: health, movement, healing, score,
 * lineup, used abilities and the units to show at the end. Most methods take a list from _query,
 * which fixes whose units count and may be cached, and sum, count or convert the components of its
 * units. Methods that take a player id, or that need both sides at once, read _state directly and
 * so bypass the cache. Without a human player, the player's own figures fall back to 0 or to
 * NO_ENTITY.
 */
using KalnCore;

namespace KalnBattle;

/// <inheritdoc/>
public sealed partial class BattleStatisticQuery : IBattleStatisticQuery
{
    private readonly IMatchState _state;
    private readonly IBattleConfigSource _battleConfig;
    private readonly IKalnLogger _logger;
    private readonly IBattleStatisticStateQuery _query;

    /// <param name="useCache">Whether lists of units are cached, which is right only after the end of the battle.</param>
    public BattleStatisticQuery(IMatchState state, IBattleConfigSource battleConfig, IKalnLogger logger, GameMode gameMode, bool useCache)
    {
        _state = state;
        _battleConfig = battleConfig;
        _logger = logger;
        GameMode = gameMode;
        _query = new BattleStatisticStateQuery(state);
        // The wrapper takes the plain query as its source, so that one must be assigned first.
        // Only the lists are kept; values such as health are still read from the units at each
        // call.
        if (useCache) _query = new CachedBattleStatisticStateQuery(_query);
    }

    public GameMode GameMode { get; }

    public EntityId GetHumanPlayer() => _query.GetHumanPlayer()?.Id ?? EntityId.NO_ENTITY;
    public TeamId GetHumanPlayerTeamId() => _query.GetHumanPlayer().GetOriginalTeamId(_state);
    /// <summary>
    /// True as long as the match is still running, so it tells a broken-off battle only when it is
    /// asked after the battle was left.
    /// </summary>
    public bool WasBrokenOff() => _state.IsMatchRunning();
    public int GetHumanPlayerAmmoUsed() => HumanPlayerComponent?.UsedAmmo ?? 0;
    public int GetHumanPlayerNewReinforcementShield() => HumanPlayerComponent?.NewReinforcementShield ?? 0;
    public int GetHumanPlayerScore() => HumanPlayerComponent?.Score ?? 0;
    /// <summary>
    /// Gives 0 both without a human player and for a type that has never scored.
    /// </summary>
    public int GetHumanPlayerScoreByType(ScoreEventType type) => HumanPlayerComponent?.ScoreByEventType.GetValueOrDefault(type) ?? 0;
    public int GetTurnsStartedByPlayer() => _state.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(GetHumanPlayer());

    public OrderedDictionary<string, int> GetMainUnitsHealth() => ByUnitId(_query.GetMainUnitsOfPlayer_maybeDead(), GetUnitRemainingHealth);
    public OrderedDictionary<string, int> GetMainUnitsHealthPct() => ByUnitId(_query.GetMainUnitsOfPlayer_maybeDead(), GetUnitRemainingHealthPct);

    /// <summary>
    /// Machines are included here, while the two health lists above hold only heroes.
    /// </summary>
    public OrderedDictionary<string, int> GetMainUnitsDamageDealt() =>
        ByUnitId(_query.GetMainUnitsAndMachinesOfPlayer_maybeDead(), unit => GetTotalDamageDealtByUnit(unit, DamageEventFilters.Default));

    /// <summary>
    /// Counts heroes that are dead now, so a revived one is left out, as is one without a
    /// HealthComponent.
    /// </summary>
    public int GetAmountOfMainUnitsDeadOfPlayer() =>
        _query.GetMainUnitsOfPlayer_maybeDead().Count(unit => unit.TryGetComponent(out HealthComponent? health) && health.IsDead());

    /// <summary>
    /// A machine without a UnitComponent adds 0.
    /// </summary>
    public int GetTotalTilesMoved() =>
        _query.GetMainUnitsAndMachinesOfPlayer_maybeDead().Sum(unit => unit.TryGetComponent(out UnitComponent? component) ? component.TotalTilesMoved : 0);

    /// <summary>
    /// The two signs are joined by "or", so a unit that has the trait and was also called counts
    /// once.
    /// </summary>
    public int GetAmountOfSummonedUnitsAndMachinesOfPlayer() =>
        _query.GetAllUnitsAndMachinesOfPlayer_maybeDead().Count(unit => unit.HasTrait(UnitTrait.Summon) || WasCalled(unit));

    public int GetTotalAmountUnitsGotHealed() => _query.GetAllUnitsOfPlayer_maybeDead().Sum(unit => unit.GetComponent<UnitComponent>().TotalHealed);
    public int GetTotalAmountUnitsGotRepaired() => _query.GetAllUnitsOfPlayer_maybeDead().Sum(unit => unit.GetComponent<UnitComponent>().TotalArmorRepaired);

    public int GetTotalDamageReceivedByMainUnits() =>
        _query.GetMainUnitsOfPlayer_maybeDead().Sum(unit => unit.GetComponent<UnitComponent>().TotalHealthDamageReceived);

    public int GetAmountOfUnitsDefeatedByRangedAttacks() => _query.GetAllUnitsAndMachinesOfPlayer_maybeDead()
        .Sum(unit => unit.GetBaseUnitComponent() is { } component ? component.UnitsKilledByRangedAttacks + component.TotalUnitsMadeFleeByRangedAttacks : 0);

    /// <summary>
    /// These are entity ids from EntityComponent, while the two lineup methods below give unit ids.
    /// The two kinds cannot be compared with each other.
    /// </summary>
    public List<string> GetAllMainUnitIdsOfPlayer() => _query.GetMainUnitsOfPlayer_maybeDead().ConvertAll(GetEntityId);
    public List<string> GetLineupOfPlayer() => _query.GetMainUnitsOfPlayer_maybeDead().ConvertAll(unit => unit.GetUnitId());
    public List<string> GetLineupWithUnitsAndMachinesOfPlayer() => _query.GetMainUnitsAndMachinesOfPlayer_maybeDead().ConvertAll(unit => unit.GetUnitId());

    public List<string> GetAliveMainUnitIdsOfPlayer(bool includeMachines)
    {
        var ids = _query.GetMainUnitsOfPlayer_maybeDead().FindAll(unit => unit.GetComponent<HealthComponent>().IsAlive()).ConvertAll(GetEntityId);
        // Machines are judged by their crew instead of their health. ConvertAll has made a new
        // list, so adding to it leaves a cached list of units unchanged.
        if (includeMachines) ids.AddRange(_query.GetMachineOfPlayer().FindAll(machine => !HasLostCrew(machine)).ConvertAll(GetEntityId));
        return ids;
    }

    /// <summary>
    /// A unit that does not match gives the list [0], which adds nothing to the sum.
    /// </summary>
    public int GetAmountOfAbilitiesUsedByUnitsAndMachines(List<IUnitFilter>? unitFilters) =>
        _query.GetMainUnitsAndMachinesOfPlayer_maybeDead().Sum(unit => GetAmountOfAbilitiesUsedByUnit(unit, unitFilters).Sum());

    /// <summary>
    /// Works for any player, so it asks _state and not _query, which only knows the human player.
    /// The entries keep the order of the units, with the machine last.
    /// </summary>
    public OrderedDictionary<string, List<int>> GetUsedAbilitiesPerUnit(EntityId playerId)
    {
        var used = new OrderedDictionary<string, List<int>>();
        // Dead units are included, because their abilities were used all the same.
        foreach (var unit in _state.GetAllOriginalUnitsOfPlayer(playerId, onlyAlive: false))
            Add(unit, "GetUsedAbilitiesPerUnit: Duplicated unit brought to battle. Something is wrong.");
        if (_state.GetCurrentMachineOfWarUnitOfPlayer(playerId) is { } machine)
            Add(machine, "GetUsedAbilitiesPerUnit: Duplicated machine of war unit brought to battle. Something is wrong.");
        return used;

        void Add(IEntity unit, string duplicateError)
        {
            var amounts = GetAmountOfAbilitiesUsedByUnit(unit, null);
            // The first unit with an id keeps its entry. The amounts of a second one are not added
            // to it, but only written to the log.
            if (used.TryAdd(unit.GetUnitId(), amounts)) return;
            _logger.Log(
                duplicateError, LogTopic.BattleVisuals, LogLevel.Error,
                StackDict.New("unitId", unit.GetUnitId(), "amountOfTimesUsed", string.Join(", ", amounts)));
        }
    }

    /// <summary>
    /// Both lists come from a pool and belong to the caller, who has to return them after use, as
    /// PutUnitHealthData does. That also holds when no human player is found: the lists are then
    /// empty and both machines null.
    /// </summary>
    public void PutPlayerAndEnemyUnits(
        out List<IEntity> playerUnits, out List<IEntity> enemyUnits, out IEntity? playerMachine, out IEntity? enemyMachine,
        bool playerUnitsIncludeNonHeroes, bool enemyUnitsIncludeNonHeroes)
    {
        (playerUnits, enemyUnits, playerMachine, enemyMachine) = (ListPool<IEntity>.Get(), ListPool<IEntity>.Get(), null, null);
        if (_query.GetHumanPlayer() is not { } player)
        {
            // Only a match against a remote player needs a human player on this device.
            if (_state.GetAllWith<PlayerComponent>().Exists(other => other.GetComponent<PlayerComponent>().Type == PlayerType.Network))
                _logger.Log("PutPlayerAndEnemyUnits: Couldn't find human player", LogTopic.BattleLogic, LogLevel.Error);
            return;
        }
        foreach (var unit in _state.GetAllWith<UnitComponent>())
        {
            var isOfPlayer = IsOwnedBy(unit, player);
            // Heroes are always taken; other units depend on the flag of their own side. With
            // false for the player and true for the enemy, a summoned unit without the hero trait
            // is left out on the player's side but kept on the other.
            if (unit.GetComponent<UnitComponent>().Traits.Contains(UnitTrait.Hero) || (isOfPlayer ? playerUnitsIncludeNonHeroes : enemyUnitsIncludeNonHeroes))
                (isOfPlayer ? playerUnits : enemyUnits).Add(unit);
        }
        foreach (var machine in _state.GetAllWith<MachineComponent>())
        {
            // Whatever the human player does not own counts as the enemy's. If a side has several
            // machines, the last one found is given.
            if (IsOwnedBy(machine, player)) playerMachine = machine;
            else enemyMachine = machine;
        }
    }

    /// <summary>
    /// ConvertAll copies the figures into new lists, which the caller may keep. The pooled lists
    /// can be returned only after that, and must not be touched afterwards.
    /// </summary>
    public void PutUnitHealthData(out List<BattleEndHealth> playerUnits, out List<BattleEndHealth> enemyUnits)
    {
        PutPlayerAndEnemyUnits(out var player, out var enemy, out _, out _, playerUnitsIncludeNonHeroes: true, enemyUnitsIncludeNonHeroes: true);
        playerUnits = player.ConvertAll(GetAccumulatedHealth);
        enemyUnits = enemy.ConvertAll(GetAccumulatedHealth);
        player.ReturnToPool();
        enemy.ReturnToPool();
    }

    /// <summary>
    /// Searches for the player again at each access, so it follows the current state.
    /// </summary>
    private PlayerComponent? HumanPlayerComponent => _query.GetHumanPlayer().GetPlayerComponent();

    /// <summary>Whether the unit was summoned by an ability. The trait is not enough, because some units with it also start the battle as enemies.</summary>
    private bool WasCalled(IEntity unit) =>
        unit.TryGetComponent(out UnitComponent? component) && component.SpawnSource == SpawnSource.Ability && unit.GetParent(_state, root: false).IsActor();

    private static string GetEntityId(IEntity entity) => entity.GetComponent<EntityComponent>().Id;
    private static bool IsOwnedBy(IEntity entity, IEntity player) => entity.GetComponent<OwnerComponent>().PlayerEntityId == player.Id;

    /// <summary>
    /// Keeps the order of the units and only the first one for each unit id. If two units share an
    /// id and have 50 and 20 health, the entry is 50; a plain Add would throw at the second.
    /// </summary>
    private static OrderedDictionary<string, int> ByUnitId(List<IEntity> units, Func<IEntity, int> value)
    {
        var values = new OrderedDictionary<string, int>();
        foreach (var unit in units)
            if (!values.ContainsKey(unit.GetUnitId()))
                values.Add(unit.GetUnitId(), value(unit));
        return values;
    }

    private static int GetUnitRemainingHealth(IEntity unit) => unit.GetComponent<HealthComponent>().CappedRemainingValue;
    private static int GetUnitRemainingHealthPct(IEntity unit) => GetUnitRemainingHealth(unit).GetIntPct(unit.GetComponent<HealthComponent>().InitialValue);

    private static BattleEndHealth GetAccumulatedHealth(IEntity unit)
    {
        var component = unit.GetComponent<UnitComponent>();
        return new()
        {
            unitId = component.Id,
            startHP = unit.GetComponent<HealthComponent>().InitialValue,
            remainingHp = GetUnitRemainingHealth(unit),
            isBoss = component.IsBoss,
            hasFled = component.FleeCircumstances.Count > 0,
        };
    }

    /// <summary>Whether a machine has lost its crew, because the machine itself cannot die. The crew has the same quest id as the machine.</summary>
    private bool HasLostCrew(IEntity machine) => machine.GetChildren(_state)
        .Exists(child => child.GetBaseUnitComponent()?.QuestUnitId == machine.GetBaseUnitComponent()!.QuestUnitId && child.IsDead(_state));

    /// <summary>The number of uses of each ability: all abilities of a machine, but only the first one of a unit. Normal attacks, heals and repairs do not count.</summary>
    private List<int> GetAmountOfAbilitiesUsedByUnit(IEntity unit, List<IUnitFilter>? unitFilters)
    {
        // A single 0 instead of an empty list, so that a unit that is filtered out still has an
        // amount.
        if (!UnitMatches(unit, unitFilters)) return [0];
        var amounts = new List<int>();
        foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
        {
            if (!StaticBattleRules.ActiveAbility.IsActiveAbility(ability.AbilityName)) continue;
            amounts.Add(GetUsageOfActiveAbility(ability));
            // Reached only after an active ability was added, since the others are skipped above.
            // With a normal attack, then abilities used 2 times and 1 time, a unit gives [2] and a
            // machine [2, 1].
            if (!unit.IsMachine()) break;
        }
        // A unit without an active ability gives [0], but a machine without one gives an empty
        // list.
        return amounts.Count > 0 || unit.IsMachine() ? amounts : [0];
    }

    /// <summary>
    /// The test for no use comes first, so an unused ability gives 0 even if it counts only once
    /// per battle. With 3 uses, such an ability gives 1 and any other gives 3.
    /// </summary>
    private static int GetUsageOfActiveAbility(ActiveAbility ability) =>
        ability.TotalUsageCount < 1 ? 0
        : StaticBattleRules.ActiveAbility.ShouldAbilityOnlyBeCountedOncePerBattleAbility(ability.AbilityName) ? 1
        : ability.TotalUsageCount;
}
