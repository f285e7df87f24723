/*
 * Selects the units, machines and enemies that the battle statistics are computed from. The plain
 * query scans the match state at every call and so follows a running battle. The cached one wraps
 * another query and keeps each list from its first request on, so later changes of ownership or
 * new units do not show in it. Both put units before machines in the combined lists.
 */
namespace KalnBattle;

/// <summary>The units for the battle statistics. A unit belongs to its first owner, whichever player controls it now. Without a human player, the lists contain the units without an owner.</summary>
public interface IBattleStatisticStateQuery
{
    List<IEntity> GetAllEnemies_maybeDead();

    /// <summary>The player's heroes, dead or alive.</summary>
    List<IEntity> GetMainUnitsOfPlayer_maybeDead();

    List<IEntity> GetMachineOfPlayer();
    List<IEntity> GetAllUnitsOfPlayer_maybeDead();
    List<IEntity> GetAllUnitsAndMachinesOfPlayer_maybeDead();
    List<IEntity> GetMainUnitsAndMachinesOfPlayer_maybeDead();
    IEntity? GetHumanPlayer();
}

public sealed class BattleStatisticStateQuery(IMatchState state) : IBattleStatisticStateQuery
{
    public List<IEntity> GetAllEnemies_maybeDead()
    {
        // Looked up once here, so that the search is not repeated for each unit.
        var player = GetHumanPlayer();
        return state.GetAllWith<UnitComponent>().FindAll(unit => unit.IsEnemy(player, state));
    }

    public List<IEntity> GetMainUnitsOfPlayer_maybeDead() => GetAllUnitsOfPlayer_maybeDead().FindAll(unit => unit.HasTrait(UnitTrait.Hero));
    public List<IEntity> GetMachineOfPlayer() => GetOwnedByPlayer(state.GetAllWith<MachineComponent>());
    public List<IEntity> GetAllUnitsOfPlayer_maybeDead() => GetOwnedByPlayer(state.GetAllWith<UnitComponent>());
    public List<IEntity> GetAllUnitsAndMachinesOfPlayer_maybeDead() => [.. GetAllUnitsOfPlayer_maybeDead(), .. GetMachineOfPlayer()];
    public List<IEntity> GetMainUnitsAndMachinesOfPlayer_maybeDead() => [.. GetMainUnitsOfPlayer_maybeDead(), .. GetMachineOfPlayer()];
    /// <summary>
    /// The first player of type Human is taken, or null if there is none.
    /// </summary>
    public IEntity? GetHumanPlayer() => state.GetAllWith<PlayerComponent>().Find(player => player.GetComponent<PlayerComponent>().Type == PlayerType.Human);

    /// <summary>
    /// Every entity passed in must have an OwnerComponent, since it is read without a check.
    /// </summary>
    private List<IEntity> GetOwnedByPlayer(List<IEntity> entities)
    {
        var playerId = GetHumanPlayer()?.Id ?? EntityId.NO_ENTITY;
        return entities.FindAll(entity => entity.GetComponent<OwnerComponent>().PlayerEntityId == playerId);
    }
}

/// <summary>Caches each list, for statistics after the end of the battle.</summary>
public sealed class CachedBattleStatisticStateQuery(IBattleStatisticStateQuery query) : IBattleStatisticStateQuery
{
    /// <summary>
    /// In these fields null means "not asked yet". An empty list is a stored result and is not
    /// queried again.
    /// </summary>
    private List<IEntity>? _cachedMainUnitsOfPlayer;
    private List<IEntity>? _cachedMainUnitsAndMachinesOfPlayer;
    private List<IEntity>? _cachedMachinesOfPlayer;
    private List<IEntity>? _cachedAllUnitsOfPlayer;
    private List<IEntity>? _cachedAllUnitsAndMachinesOfPlayer;
    private List<IEntity>? _cachedEnemies;

    /// <summary>
    /// Hands out the stored list itself, so a caller that changed it would change all later
    /// answers.
    /// </summary>
    public List<IEntity> GetAllEnemies_maybeDead() => _cachedEnemies ??= query.GetAllEnemies_maybeDead();
    public List<IEntity> GetMainUnitsOfPlayer_maybeDead() => _cachedMainUnitsOfPlayer ??= query.GetMainUnitsOfPlayer_maybeDead();
    public List<IEntity> GetMachineOfPlayer() => _cachedMachinesOfPlayer ??= query.GetMachineOfPlayer();
    public List<IEntity> GetAllUnitsOfPlayer_maybeDead() => _cachedAllUnitsOfPlayer ??= query.GetAllUnitsOfPlayer_maybeDead();

    /// <summary>
    /// Joined from the lists cached here, so units and machines that were already asked for are not
    /// searched again.
    /// </summary>
    public List<IEntity> GetAllUnitsAndMachinesOfPlayer_maybeDead() =>
        _cachedAllUnitsAndMachinesOfPlayer ??= [.. GetAllUnitsOfPlayer_maybeDead(), .. GetMachineOfPlayer()];

    public List<IEntity> GetMainUnitsAndMachinesOfPlayer_maybeDead() =>
        _cachedMainUnitsAndMachinesOfPlayer ??= query.GetMainUnitsAndMachinesOfPlayer_maybeDead();

    /// <summary>
    /// Not cached: each call goes to the inner query.
    /// </summary>
    public IEntity? GetHumanPlayer() => query.GetHumanPlayer();
}
