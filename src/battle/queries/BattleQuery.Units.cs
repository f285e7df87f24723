/*
 * Collects units and machines by owner, by place or by their relation to another unit. Questions
 * of ownership go to GetOwned or GetMachines, which filter the pools of the match state, while
 * those about distance or adjacency first gather tiles and let GetUnitsOnTiles turn them into
 * units. GetSurroundingUnits skips the tile set and walks the board coordinates itself in
 * AddSurroundingUnits. Where an ordered set is returned, a unit that covers several tiles appears
 * once, at the place where it was first met. The adjacency methods share _adjacentTiles as working
 * space, so each must clear it before filling it.
 */
using KalnCore;

namespace KalnBattle;

// Lists of units and machines
public partial class BattleQuery
{
    // Reused for each call, because adjacent units are requested very often.
    private readonly OrderedSet<IEntity> _adjacentTiles = [];

    /// <summary>
    /// Without a player the result covers the whole pool; with one, it covers what that player owns
    /// at the moment.
    /// </summary>
    public OrderedSet<IEntity> GetAllUnits(EntityId? playerEntityId = null) => GetOwned(EntityPool.AllUnits, playerEntityId);
    public OrderedSet<IEntity> GetAllAliveUnits(EntityId? playerEntityId = null) => GetOwned(EntityPool.AliveUnits, playerEntityId);
    public OrderedSet<IEntity> GetAllDeadUnits(EntityId? playerEntityId = null) => GetOwned(EntityPool.DeadUnits, playerEntityId);
    public OrderedSet<IEntity> GetAllAliveMachines(EntityId? playerEntityId = null) => GetOwned(EntityPool.AliveMachines, playerEntityId);

    /// <summary>The living units of all other players, including allies.</summary>
    public OrderedSet<IEntity> GetAllEnemiesOf(EntityId playerEntityId)
    {
        OrderedSet<IEntity> units = [];
        foreach (var unit in _state.GetPool(EntityPool.AliveUnits))
        {
            // Ownership alone decides here, unlike in GetNearestEnemy and GetSurroundingEnemies,
            // which ask IsEnemy.
            if (unit.GetCurrentOwnerEntityId() != playerEntityId) units.Add(unit);
        }
        return units;
    }

    /// <summary>
    /// Matches the killer by the id in the recorded death reason; a dead unit without a reason is
    /// left out.
    /// </summary>
    public OrderedSet<IEntity> GetDeadUnitsKilledBy(IEntity killer)
    {
        OrderedSet<IEntity> units = [];
        foreach (var unit in _state.GetPool(EntityPool.DeadUnits))
        {
            if (unit.GetComponent<UnitComponent>().DeathReason is { } reason && reason.KillerId == killer.Id) units.Add(unit);
        }
        return units;
    }

    /// <summary>The friendly machines, first the working ones and then the destroyed ones.</summary>
    public OrderedSet<IEntity> GetFriendlyMachines(EntityId playerEntityId) => GetMachines(playerEntityId, friendly: true);

    /// <inheritdoc cref="GetFriendlyMachines"/>
    public OrderedSet<IEntity> GetEnemyMachines(EntityId playerEntityId) => GetMachines(playerEntityId, friendly: false);

    public OrderedSet<IEntity> GetUnitsAtDistance(IEntity? centerTile, int distance) => GetUnitsOnTiles(GetTilesAtDistance(centerTile, distance));
    public OrderedSet<IEntity> GetUnitsAtDistance(List<IEntity> centerTiles, int distance) => GetUnitsOnTiles(GetTilesAtDistance(centerTiles, distance));

    /// <summary>
    /// A null start gives an empty set, and a null friendsOf switches the friendship filter off.
    /// </summary>
    public OrderedSet<IEntity> GetSurroundingUnits(IEntity? from, int range, IEntity? friendsOf, bool includeCenter = false)
    {
        OrderedSet<IEntity> units = [];
        if (from != null) AddSurroundingUnits(units, from, range, friendsOf, includeCenter);
        return units;
    }

    public OrderedSet<IEntity> GetSurroundingUnits(IEntity? from, int range, bool includeCenter = false) =>
        GetSurroundingUnits(from, range, friendsOf: null, includeCenter);

    /// <summary>
    /// Joins the surroundings of all given tiles. AddSurroundingUnits leaves out just the one tile
    /// it starts from, so with neighbouring tiles A and B the unit on B is still found from A. That
    /// is why a second pass is needed when the centre is not wanted; it goes by the main tile of
    /// each unit.
    /// </summary>
    public OrderedSet<IEntity> GetSurroundingUnits(List<IEntity>? from, int range, bool includeCenter = false)
    {
        OrderedSet<IEntity> units = [];
        if (from == null) return units;
        foreach (var tile in from) AddSurroundingUnits(units, tile, range, friendsOf: null, includeCenter);
        if (includeCenter) return units;
        // Runs backwards, because RemoveAt shifts the later entries and a forward loop would skip
        // the one after each removal.
        for (int i = units.Count - 1; i >= 0; i--)
        {
            if (units[i].GetMainTile(_state) is { } mainTile && from.Contains(mainTile)) units.RemoveAt(i);
        }
        return units;
    }

    /// <summary>
    /// Friend or foe is judged from the actor, which need not stand on any of the given tiles. The
    /// set was built for this call, so it can be trimmed in place.
    /// </summary>
    public OrderedSet<IEntity> GetSurroundingEnemies(IEntity actor, List<IEntity>? from, int range, bool includeCenter = false)
    {
        var units = GetSurroundingUnits(from, range, includeCenter);
        units.RemoveWhere(unit => !unit.IsEnemy(actor, _state));
        return units;
    }

    public OrderedSet<IEntity> GetSurroundingFriends(IEntity actor, List<IEntity>? from, int range, bool includeCenter = false)
    {
        var units = GetSurroundingUnits(from, range, includeCenter);
        units.RemoveWhere(unit => !unit.IsFriend(actor, _state));
        return units;
    }

    /// <summary>
    /// The two filters are optional and work together: a unit must pass each one that is given.
    /// </summary>
    public OrderedSet<IEntity> GetAdjacentUnits(IEntity? from, IEntity? friendsOf = null, IEntity? enemiesOf = null)
    {
        _adjacentTiles.Clear();
        // Occupied tiles have to stay in the set, since their units are what is being looked for;
        // hence onlyEmptyOrSteppable is false.
        AddAdjacentTiles(_adjacentTiles, from, onlyEmptyOrSteppable: false, onlyWalkableTiles: true, allowTemporary: true);
        return GetUnitsOnTiles(_adjacentTiles, friendsOf, enemiesOf);
    }

    public OrderedSet<IEntity> GetAdjacentUnits(List<IEntity>? tiles, IEntity? friendsOf = null, IEntity? enemiesOf = null)
    {
        _adjacentTiles.Clear();
        foreach (var tile in tiles ?? []) AddAdjacentTiles(_adjacentTiles, tile, onlyEmptyOrSteppable: false, onlyWalkableTiles: true, allowTemporary: true);
        // The shared set does not escape: GetUnitsOnTiles copies the tiles to a list and returns a
        // set of its own.
        return GetUnitsOnTiles(_adjacentTiles, friendsOf, enemiesOf);
    }

    public OrderedSet<IEntity> GetAdjacentEnemies(IEntity? from, EntityId playerEntityId) => GetAdjacentUnits(from, enemiesOf: _state.Get(playerEntityId));
    public OrderedSet<IEntity> GetAdjacentEnemies(UnitPosition from, EntityId playerEntityId) =>
        GetAdjacentUnits(from.Tiles, enemiesOf: _state.Get(playerEntityId));
    /// <summary>
    /// The current owner of the unit sets the side, not its original owner.
    /// </summary>
    public OrderedSet<IEntity> GetAdjacentEnemies(IEntity? from, IEntity unit) => GetAdjacentEnemies(from, unit.GetCurrentOwnerEntityId());
    public OrderedSet<IEntity> GetAdjacentEnemies(UnitPosition from, IEntity unit) => GetAdjacentEnemies(from, unit.GetCurrentOwnerEntityId());

    // The adjacent friends of the player; an empty set when the player does not exist.
    public OrderedSet<IEntity> GetAdjacentFriends(IEntity? from, EntityId playerEntityId) =>
        _state.Get(playerEntityId) is { } player ? GetAdjacentUnits(from, friendsOf: player) : [];
    public OrderedSet<IEntity> GetAdjacentFriends(UnitPosition from, EntityId playerEntityId) =>
        _state.Get(playerEntityId) is { } player ? GetAdjacentUnits(from.Tiles, friendsOf: player) : [];
    public OrderedSet<IEntity> GetAdjacentFriends(IEntity? from, IEntity unit) => GetAdjacentFriends(from, unit.GetCurrentOwnerEntityId());
    public OrderedSet<IEntity> GetAdjacentFriends(UnitPosition from, IEntity unit) => GetAdjacentFriends(from, unit.GetCurrentOwnerEntityId());

    public OrderedSet<IEntity> GetEnemiesOnTiles(IEntity unit, IEnumerable<IEntity> tiles) => GetUnitsOnTiles(tiles, enemiesOf: unit);
    public OrderedSet<IEntity> GetFriendsOnTiles(IEntity unit, IEnumerable<IEntity> tiles) => GetUnitsOnTiles(tiles, friendsOf: unit);

    public OrderedSet<IEntity> GetSteppableUnits(List<IEntity> tiles)
    {
        OrderedSet<IEntity> units = [];
        foreach (var tile in tiles)
        {
            if (tile.GetSteppableUnit(_state, out var unit)) units.Add(unit);
        }
        return units;
    }

    public bool AreFriends(IEntity unit1, IEntity unit2, UnitTeamSelectionType selectionType) => unit1.IsFriend(unit2, selectionType, _state);

    public bool AreUnitsFriendlyPossessedUnits(IEntity? unit1, IEntity unit2) =>
        unit1.IsFriend(unit2, _state)
        && _effects.IsEffectTarget(unit1, EffectType.AttemptedPossession_Possessed) && _effects.IsEffectTarget(unit2, EffectType.AttemptedPossession_Possessed);

    /// <summary>The nearest enemy. An adjacent one, which can be reached in one step, comes first.</summary>
    public IEntity? GetNearestEnemy(IEntity caster, UnitPosition? position = null)
    {
        // A given position replaces the caster's own tiles, so the question can be asked for a
        // place where the caster does not stand yet.
        var tiles = position?.Tiles ?? caster.GetTiles(_state);
        IEntity? nearest = null;
        int smallest = int.MaxValue;
        bool isNearestAdjacent = false;
        foreach (var unit in _state.GetPool(EntityPool.AliveUnits))
        {
            if (!unit.IsEnemy(caster, _state) || unit.IsIrrelevantObject()) continue;
            int distance = GetDistance(unit, tiles);
            bool isAdjacent = AreEntitiesAdjacent(tiles, unit);
            // A unit wins if it is strictly closer, or if it is adjacent while the best so far is
            // not. Suppose A has distance 1 but is not adjacent, and B and C have distance 1 and
            // are adjacent: B replaces A although it is no closer, and C is then skipped, so the
            // earlier of two equals stays.
            if (distance >= smallest && (isNearestAdjacent || !isAdjacent)) continue;
            (nearest, smallest, isNearestAdjacent) = (unit, distance, isAdjacent);
        }
        return nearest;
    }

    /// <summary>The nearest unit, and the last one among equals.</summary>
    public IEntity? GetNearestUnit(IEntity from, IEnumerable<IEntity>? units = null)
    {
        IEntity? nearest = null;
        int smallest = int.MaxValue;
        // Without a list, all living units are searched.
        foreach (var unit in units ?? _state.GetPool(EntityPool.AliveUnits))
        {
            int distance = GetDistance(from, unit);
            // The comparison must include equality: it lets a later unit replace an equally near
            // one, and it accepts a first unit even at the largest possible distance.
            if (distance <= smallest) (nearest, smallest) = (unit, distance);
        }
        return nearest;
    }

    /// <summary>All units in a chain of adjacent units that starts with this one, depth first.</summary>
    public OrderedSet<IEntity> GetChainedUnits(IEntity unit, bool onlyFriends, Func<IEntity, bool>? additionalCondition = null)
    {
        // Serves as both the result and the record of visited units.
        OrderedSet<IEntity> chained = [];
        Expand(unit);
        return chained;

        void Expand(IEntity link)
        {
            var mainTile = link.GetMainTile(_state);
            var tiles = GetAdjacentTiles(mainTile);
            // The link's own tile is added so that the starting unit gets into the result even
            // when it has no neighbours. It comes last, so the starting unit is not necessarily
            // the first entry, and it must pass the same conditions as the others.
            tiles.Add(mainTile);
            foreach (var tile in tiles)
            {
                if (tile.GetUnit(_state) is not { } next || chained.Contains(next)) continue;
                // Friendship is tested against the previous link, not against the unit that
                // started the chain.
                if (onlyFriends && !next.IsFriend(link, _state) || additionalCondition?.Invoke(next) == false) continue;
                // Must happen before the recursion; otherwise two neighbours would call each other
                // without end.
                chained.Add(next);
                Expand(next);
            }
        }
    }

    /// <summary>The player's units that can still act in this turn, followed by its machine.</summary>
    public List<IEntity> GetUsableUnitsFor(EntityId playerEntityId, bool includeSummons)
    {
        // The player must exist. The ids of units that are no longer found are passed over below.
        var player = _state.Get(playerEntityId)!.GetComponent<PlayerComponent>();
        List<IEntity> usable = [];
        foreach (var unitId in player.CurrentlyOwnedUnitIds)
        {
            if (_state.Get(unitId) is { } unit && IsUsable(unit)
                && (includeSummons || !unit.HasTrait(UnitTrait.Summon) && !unit.HasTrait(UnitTrait.Object))) usable.Add(unit);
        }
        // The machine is added regardless of includeSummons, which applies to units alone.
        if (_state.Get(player.MachineId) is { } machine && IsUsable(machine)) usable.Add(machine);
        return usable;

        static bool IsUsable(IEntity actor) => !actor.HasFlag(UnitFlag.Dead) && !actor.HasFlag(UnitFlag.NoActionAvailable);
    }

    /// <summary>Adds the units on the walkable tiles of <see cref="GetSurroundingTiles(IEntity, int, bool, bool, bool, bool)"/>, without building a set of the tiles.</summary>
    private void AddSurroundingUnits(OrderedSet<IEntity> units, IEntity from, int range, IEntity? friendsOf, bool includeCenter)
    {
        using var centerTiles = ListPool<IEntity>.GetDisposable();
        from.AddTilesTo(centerTiles, _state);
        // Keeps the loops short and the sums below from overflowing when a caller passes a huge
        // range to mean the whole board.
        range = Math.Min(range, WidestBoard);
        // A start that covers several tiles yields overlapping areas; the set absorbs the
        // duplicates.
        foreach (var centerTile in centerTiles)
        {
            var cube = CubeOf(centerTile);
            for (int x = cube.X - range; x <= cube.X + range; x++)
            {
                // The three cube coordinates add up to zero, so z follows from x and y, and these
                // bounds keep all three within the range. Around (0, 0, 0) with range 1, x = -1
                // gives y from 0 to 1, x = 0 gives -1 to 1 and x = 1 gives -1 to 0: seven tiles,
                // the centre included.
                int firstY = Math.Max(cube.Y - range, -x - cube.Z - range), lastY = Math.Min(cube.Y + range, -x - cube.Z + range);
                for (int y = firstY; y <= lastY; y++)
                {
                    // Coordinates without a tile are skipped, so the area may reach past the edge
                    // of the board.
                    if (TileAt(x, -x - y) is not { } tile || tile.GetUnit(_state) is not { } unit || !tile.IsWalkable()) continue;
                    if ((includeCenter || !tile.Equals(from)) && (friendsOf == null || unit.IsFriend(friendsOf, _state))) units.Add(unit);
                }
            }
        }
    }

    /// <summary>
    /// Keeps the order of the tiles; empty tiles add nothing.
    /// </summary>
    private OrderedSet<IEntity> GetUnitsOnTiles(IEnumerable<IEntity> tiles, IEntity? friendsOf = null, IEntity? enemiesOf = null)
    {
        OrderedSet<IEntity> units = [];
        // Enumerating a list through its interface would allocate memory.
        foreach (var tile in tiles as List<IEntity> ?? [.. tiles])
        {
            if (tile.GetUnit(_state) is not { } unit) continue;
            if ((friendsOf == null || unit.IsFriend(friendsOf, _state)) && (enemiesOf == null || unit.IsEnemy(enemiesOf, _state))) units.Add(unit);
        }
        return units;
    }

    private OrderedSet<IEntity> GetOwned(EntityPool pool, EntityId? playerEntityId)
    {
        // Builds a new set even when nothing is filtered, so the caller does not receive the pool
        // itself.
        if (playerEntityId is not { } player) return new(_state.GetPool(pool));
        OrderedSet<IEntity> owned = [];
        foreach (var entity in _state.GetPool(pool))
        {
            if (entity.GetCurrentOwnerEntityId() == player) owned.Add(entity);
        }
        return owned;
    }

    private OrderedSet<IEntity> GetMachines(EntityId playerEntityId, bool friendly)
    {
        var player = _state.Get(playerEntityId);
        OrderedSet<IEntity> machines = [];
        Add(EntityPool.AliveMachines);
        Add(EntityPool.DestroyedMachines);
        return machines;

        void Add(EntityPool pool)
        {
            foreach (var machine in _state.GetPool(pool))
            {
                // With friendly set to false, every machine that is not a friend counts as an
                // enemy machine.
                if (machine.IsFriend(player, _state) == friendly) machines.Add(machine);
            }
        }
    }
}
