using KalnCore;

namespace KalnBattle;

/// <summary>One way to move over the board.</summary>
public interface IPathfinder
{
    void Init(IKalnLogger logger, IBattleQuery battleQuery, IEffectsDatabase effectsDatabase, IMatchState state);

    /// <summary>The tiles that the unit on the start tile can reach, the nearest first. The caller disposes the list.</summary>
    DisposableList<IEntity> FindReachableTiles(IEntity? startTile, int depth);

    /// <summary>Whether any tile in reach meets the condition. The search stops at the first that does.</summary>
    bool CanReach(IEntity? startTile, int depth, Predicate<IEntity> condition)
    {
        using var reachable = FindReachableTiles(startTile, depth);
        return reachable.Exists(condition);
    }

    /// <summary>The tiles from the first to the last; null when there is no path.</summary>
    List<IEntity>? FindPath(IEntity? unit, IEntity? fromTile, IEntity? toTile, UseTeleporter? useTeleporter = null);

    /// <summary>Whether the unit may move on from the tile.</summary>
    bool IsValidContinuePathTile(IEntity? unit, IEntity tile);
}

/// <summary>
/// Moves from tile to tile. A subclass says which steps are allowed and what they cost. Which of several equal paths is
/// taken decides the course of a battle, so neighbours are always tried in the same order: those of the tile's own list,
/// the far end of its teleporter, then dark tiles.
/// </summary>
public abstract class BasePathfinder : IPathfinder
{
    private Search? _search;

    protected IKalnLogger Logger { get; private set; } = null!;
    protected IBattleQuery BattleQuery { get; private set; } = null!;
    protected IEffectsDatabase EffectsDatabase { get; private set; } = null!;
    protected IMatchState State { get; private set; } = null!;

    public virtual void Init(IKalnLogger logger, IBattleQuery battleQuery, IEffectsDatabase effectsDatabase, IMatchState state)
    {
        Logger = logger;
        BattleQuery = battleQuery;
        EffectsDatabase = effectsDatabase;
        State = state;
    }

    /// <summary>Whether a move may end on the tile.</summary>
    protected abstract bool IsValidFinalTile(IEntity? unit, IEntity tile);

    public abstract bool IsValidContinuePathTile(IEntity? unit, IEntity tile);

    protected abstract bool IsValidPathNode(IEntity currentTile, IEntity nextTile, IEntity? unit);

    /// <summary>The cost of entering the tile; always above 0.</summary>
    protected abstract int WeightCost(IEntity? unit, IEntity tile);

    /// <summary>The number of steps that the unit can take from its start tile, when <paramref name="depth"/> is asked for.</summary>
    protected virtual int GetEffectiveDepth(IEntity start, IEntity? unit, int depth) => depth;

    public DisposableList<IEntity> FindReachableTiles(IEntity? startTile, int depth)
    {
        var reachable = ListPool<IEntity>.GetDisposable();
        Flood(startTile, depth, reachable, until: null);
        return reachable;
    }

    public bool CanReach(IEntity? startTile, int depth, Predicate<IEntity> condition)
    {
        using var reachable = ListPool<IEntity>.GetDisposable();
        return Flood(startTile, depth, reachable, condition);
    }

    public virtual List<IEntity>? FindPath(IEntity? unit, IEntity? fromTile, IEntity? toTile, UseTeleporter? useTeleporter = null)
    {
        if (fromTile == null || toTile == null || !IsValidFinalTile(unit, toTile)) return null;
        var search = StartSearch();
        GenerateTree(unit, fromTile, toTile, search);
        var path = FindPathBackwardsInTree(fromTile, toTile, search);
        _search = search;
        return path;
    }

    protected static bool AreTeleporters(IEntity tile, IEntity otherTile) => tile.IsTeleportationTile() && otherTile.IsTeleportationTile();

    /// <returns>Whether a tile met the condition and ended the search.</returns>
    private bool Flood(IEntity? startTile, int depth, List<IEntity> reachable, Predicate<IEntity>? until)
    {
        if (startTile == null || depth < 1) return false;
        var unit = startTile.GetUnit(State);
        depth = GetEffectiveDepth(startTile, unit, depth);
        var search = StartSearch();
        var isFound = false;
        if (depth == 1)
        {
            foreach (var linkId in LinksOf(startTile, unit, search))
                if (linkId != startTile.Id && State.Get(linkId) is { } link && IsValidPathNode(startTile, link, unit))
                    reachable.Add(link);
            isFound = IsAnyFrom(0);
        }
        else if (depth > 1)
        {
            search.Set(startTile.Id, default);
            AddNeighbours(startTile, unit, search, reachable);
            isFound = IsAnyFrom(0);
            // The list is also the search's queue: tiles that are one step farther away stand behind the nearer ones.
            for (var next = 0; !isFound && --depth > 0 && next < reachable.Count;)
                for (var end = reachable.Count; !isFound && next < end; next++)
                {
                    if (!IsValidContinuePathTile(unit, reachable[next])) continue;
                    var known = reachable.Count;
                    AddNeighbours(reachable[next], unit, search, reachable);
                    isFound = IsAnyFrom(known);
                }
        }
        _search = search;
        return isFound;

        bool IsAnyFrom(int index) => until != null && reachable.FindIndex(index, until) >= 0;
    }

    private void AddNeighbours(IEntity tile, IEntity? unit, Search search, List<IEntity> reachable)
    {
        foreach (var linkId in LinksOf(tile, unit, search))
        {
            if (search.Has(linkId) || State.Get(linkId) is not { } link || !IsValidPathNode(tile, link, unit)) continue;
            search.Set(linkId, default);
            reachable.Add(link);
        }
    }

    /// <summary>Finds the cheapest way to every tile that is nearer than the target.</summary>
    private void GenerateTree(IEntity? unit, IEntity fromTile, IEntity toTile, Search search)
    {
        search.Set(fromTile.Id, new(fromTile.Id, 0));
        search.Open.Enqueue(fromTile.Id, 0);
        while (search.Open.Count > 0)
        {
            var tileId = search.Open.Dequeue();
            if (tileId == toTile.Id) return;
            var tile = State.Get(tileId)!;
            var costSoFar = search.Get(tileId).Cost;
            foreach (var linkId in LinksOf(tile, unit, search))
            {
                // Of two equally cheap paths the one found first stays. Each step costs something, so most neighbours are skipped here.
                var knownCost = search.Has(linkId) ? search.Get(linkId).Cost : int.MaxValue;
                if (knownCost <= costSoFar || State.Get(linkId) is not { } link) continue;
                var cost = costSoFar + WeightCost(unit, link);
                if (cost >= knownCost || !IsValidPathNode(tile, link, unit)) continue;
                search.Open.Enqueue(linkId, cost);
                search.Set(linkId, new(tileId, cost));
            }
        }
    }

    private List<IEntity>? FindPathBackwardsInTree(IEntity fromTile, IEntity toTile, Search search)
    {
        if (!search.Has(toTile.Id)) return null;
        var length = 1;
        for (var id = toTile.Id; id != fromTile.Id; id = search.Get(id).TileId) length++;
        var path = new List<IEntity>(length);
        for (var id = toTile.Id; path.Count < length; id = search.Get(id).TileId) path.Add(State.Get(id)!);
        path.Reverse();
        return path;
    }

    /// <summary>The tiles one step away, whether the step is allowed or not. The next call may overwrite the list.</summary>
    private List<EntityId> LinksOf(IEntity tile, IEntity? unit, Search search)
    {
        var connectivity = tile.GetComponent<ConnectivityComponent>();
        if (unit == null) return connectivity.NeighbourIds;
        var isDark = unit.HasTrait(UnitTrait.Shadewalker) && unit.GetMainTileId(State) == tile.Id && IsDark(tile);
        if (connectivity.TeleportTileId == EntityId.NO_ENTITY && !isDark) return connectivity.NeighbourIds;

        var links = search.Links;
        links.Clear();
        links.AddRange(connectivity.NeighbourIds);
        if (State.Get(connectivity.TeleportTileId) is { } farEnd && !farEnd.GetUnit(State).IsEnemy(unit, State)) links.Add(farEnd.Id);
        if (isDark)
            foreach (var other in State.GetAllTiles())
                if (IsDark(other))
                    links.Add(other.Id);
        return links;
    }

    private bool IsDark(IEntity tile) => tile.HasEffect(State, EffectType.Darkness, onlyActive: false);

    private Search StartSearch()
    {
        // The search data is taken out of its field while in use, because a rule that is asked meanwhile may start another search.
        var search = _search ?? new();
        _search = null;
        search.Clear();
        return search;
    }

    /// <summary>The previous tile on the cheapest path to a tile, and the cost of that path.</summary>
    private readonly record struct TreeConnection(EntityId TileId, int Cost);

    /// <summary>The data of a search by tile. It is kept for the next search, so that searching allocates no memory.</summary>
    private sealed class Search
    {
        // The queue holds ids instead of entities because moving references costs the garbage collector time.
        public readonly PriorityQueue<EntityId> Open = new(lowerValueMeansHigherPriority: true);
        public readonly List<EntityId> Links = [];

        // The connections by entity id. A connection counts only when its stamp is that of the current search.
        private TreeConnection[] _connections = new TreeConnection[256];
        private int[] _stamps = new int[256];
        private int _stamp;

        public void Clear()
        {
            Open.Clear();
            _stamp++;
        }

        public bool Has(EntityId tileId) => (int)tileId < _stamps.Length && _stamps[(int)tileId] == _stamp;

        public TreeConnection Get(EntityId tileId) => _connections[(int)tileId];

        public void Set(EntityId tileId, TreeConnection connection)
        {
            var id = (int)tileId;
            if (id >= _stamps.Length)
            {
                Array.Resize(ref _stamps, 2 * id);
                Array.Resize(ref _connections, 2 * id);
            }
            _stamps[id] = _stamp;
            _connections[id] = connection;
        }
    }
}
