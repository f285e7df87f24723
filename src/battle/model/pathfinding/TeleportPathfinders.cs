/*
 * Adds a jump across the board to an ordinary pathfinder that is passed in. The reachable tiles
 * are the union of that pathfinder's result and a scan of the whole board, in which shared
 * conditions are followed by the test that each subclass supplies through IsValidTeleportTile.
 * Init must run first, because the scan uses the battle query and match state it stores. The
 * wrapped pathfinder is not initialised here and needs its own Init call.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Reaches any tile on the board in one jump, besides moving the ordinary way.</summary>
public abstract class ATeleportPathfinder(IPathfinder basePathfinder) : IPathfinder
{
    private readonly IPathfinder _basePathfinder = basePathfinder;
    protected IBattleQuery BattleQuery { get; private set; } = null!;
    protected IMatchState State { get; private set; } = null!;

    public virtual void Init(IKalnLogger logger, IBattleQuery battleQuery, IEffectsDatabase effectsDatabase, IMatchState state)
    {
        BattleQuery = battleQuery;
        State = state;
    }

    public virtual DisposableList<IEntity> FindReachableTiles(IEntity? startTile, int depth)
    {
        // The set drops tiles that both ways reach, and the pooled list is given back as soon as
        // its tiles are copied. Depth limits only the ordinary part, so teleport tiles are
        // included even at depth 0.
        var reachable = new OrderedSet<IEntity>();
        using (var ordinary = _basePathfinder.FindReachableTiles(startTile, depth)) reachable.AddRange(ordinary);
        reachable.AddRange(FindTilesReachableByTeleport(startTile.GetUnit(State)));
        return ListPool<IEntity>.GetDisposable(reachable);
    }

    public virtual List<IEntity>? FindPath(IEntity? unit, IEntity? fromTile, IEntity? toTile, UseTeleporter? useTeleporter = null)
    {
        if (fromTile == null || toTile == null) return null;
        // An ordinary move also gets just its two ends, with no tiles between them. Whether the
        // target can be reached is not checked here.
        return fromTile.Id == toTile.Id ? [fromTile] : [fromTile, toTile];
    }

    public virtual bool IsValidContinuePathTile(IEntity? unit, IEntity tile) => _basePathfinder.IsValidContinuePathTile(unit, tile);

    protected abstract bool IsValidTeleportTile(IEntity? unit, IEntity tile);

    protected bool HasAdjacentEnemy(IEntity? unit, IEntity tile)
    {
        // Without a unit nobody counts as an enemy, so the subclasses that ask this accept the
        // tile.
        if (unit == null) return false;
        foreach (var enemy in BattleQuery.GetAdjacentEnemies(tile, unit))
            if (!enemy.IsSteppable())
                return true;
        return false;
    }

    private List<IEntity> FindTilesReachableByTeleport(IEntity? unit)
    {
        var tiles = new List<IEntity>();
        foreach (var tile in BattleQuery.GetAllTiles())
            if (tile.IsEmptyOrSteppable(State) && tile.IsWalkable() && !tile.IsTemporary() && !tile.HasPowerup(State) &&
                !tile.IsTerritoryTile() && IsValidTeleportTile(unit, tile))
                tiles.Add(tile);
        return tiles;
    }
}

/// <summary>Teleports to tiles without an adjacent enemy.</summary>
public sealed class TeleportStrikePathfinder(IPathfinder basePathfinder) : ATeleportPathfinder(basePathfinder)
{
    protected override bool IsValidTeleportTile(IEntity? unit, IEntity tile) => !HasAdjacentEnemy(unit, tile);
}

/// <summary>Teleports to any tile.</summary>
public sealed class FlarretsStrikePathfinder(IPathfinder basePathfinder) : ATeleportPathfinder(basePathfinder)
{
    protected override bool IsValidTeleportTile(IEntity? unit, IEntity tile) => true;
}

/// <summary>Teleports to tiles without an adjacent enemy, or to tall grass near a friend who spreads synapse.</summary>
public sealed class FearOfTheUnseenPathfinder(IPathfinder basePathfinder) : ATeleportPathfinder(basePathfinder)
{
    private const int SynapseRange = 2;

    /// <summary>
    /// A null unit never gets as far as IsNearSynapse: HasAdjacentEnemy is false for it, which
    /// already makes the first test true.
    /// </summary>
    protected override bool IsValidTeleportTile(IEntity? unit, IEntity tile) =>
        !HasAdjacentEnemy(unit, tile) || IsNearSynapse(unit!, tile) || tile.IsTallGrass();

    private bool IsNearSynapse(IEntity unit, IEntity tile)
    {
        // Effects that are not active count too, and so does a friend on the tile itself.
        foreach (var friend in BattleQuery.GetSurroundingUnits(tile, SynapseRange, friendsOf: unit, includeCenter: true))
            if (friend.IsOwnerOfEffect(State, EffectType.Synapse_Effect, onlyActive: false))
                return true;
        return false;
    }
}
