using KalnCore;

namespace KalnBattle;

/// <summary>The tiles from which an enemy can strike. They tell how many enemies have room around one tile.</summary>
public sealed class Footholds
{
    /// <summary>Abilities that move the enemy on after its attack.</summary>
    private static readonly ActiveAbilityType[] _leaving = [ActiveAbilityType.FightingRetreat, ActiveAbilityType.HitAndRun, ActiveAbilityType.TheQuickening];

    private readonly List<(EntityId Struck, EntityId From)> _pairs = [];

    public Footholds() { }

    public Footholds(IEntity unit, IMatchState state)
    {
        // Nobody can stand in the way of whoever flies.
        if (!unit.IsLikeFlying()) Start = unit.GetMainTileId(state);
        Steps = unit.GetComponent<MovementComponent>().CurrentValue;
        foreach (var ability in _leaving) LeavesRoom |= unit.GetComponent<ActiveAbilityComponent>().GetOrNull(ability)?.CanCurrentlyBeUsed == true;
    }

    /// <summary>The tile where the enemy's way begins; none when nobody can stand in its way.</summary>
    public EntityId Start { get; } = EntityId.NO_ENTITY;
    public int Steps { get; }

    /// <summary>Whether the enemy moves on after its attack, so that another one can take its place.</summary>
    public bool LeavesRoom { get; }

    /// <summary>The positions that an enemy on several tiles can take; null for others.</summary>
    public IReadOnlyList<UnitPosition>? Positions { get; init; }

    /// <summary>Each tile that the enemy can strike, with a tile from which it does so. The second one is missing when the attack carries the enemy to its target. Pairs may be here twice.</summary>
    public IReadOnlyList<(EntityId Struck, EntityId From)> Pairs => _pairs;

    public void Add(IEntity? from, List<IEntity> struck)
    {
        var id = from?.Id ?? EntityId.NO_ENTITY;
        foreach (var tile in struck) _pairs.Add((tile.Id, id));
    }

    public void Add(Footholds other) => _pairs.AddRange(other._pairs);

    /// <summary>The first position from which an enemy on several tiles strikes the tile; null if there is none, or if it stands there already.</summary>
    public UnitPosition? FindPosition(IEntity tile)
    {
        for (var i = 0; i < Positions?.Count; i++)
            if (Strikes(Positions[i], tile.Id)) return i == 0 ? default(UnitPosition?) : Positions[i];
        return null;
    }

    /// <summary>Whether the enemy strikes the tile from this position. A position that covers the tile is none.</summary>
    public bool Strikes(UnitPosition position, EntityId tile)
    {
        var strikes = false;
        foreach (var foot in position.Tiles!)
        {
            if (foot.Id == tile) return false;
            strikes |= _pairs.Contains((tile, foot.Id));
        }
        return strikes;
    }

    /// <summary>For each tile, by its id: 1 if the enemy can walk there, -1 if it gets there by other means, such as a teleporter, and 0 if it can't stand there. It is set when it is first needed.</summary>
    public int[]? Ways { get; set; }

    /// <summary>The number of steps of the longest way.</summary>
    public int Farthest { get; set; }
}

/// <summary>
/// Finds out how many enemies can strike a tile in one turn, and how much damage they can do together. Whoever fights hand to hand needs a free tile of his own, so before a bridge or in a corner there
/// is room only for some. All possible places are compared, and the best ones for the enemies count.
/// </summary>
public sealed class StrikingRoom(IMatchState state)
{
    private const int Directions = 6;

    /// <summary>For each tile, by its id, the ids of its neighbours, and whether a unit can step there. Tiles at the edge have fewer.</summary>
    private (int Tile, bool IsOpen)[] _links = [];

    /// <summary>The search that has reached each tile last, and the tiles that the present one has reached.</summary>
    private int[] _reached = [];
    private readonly List<int> _open = [];
    private int _search;

    /// <summary>The column of each tile in the table of places, counted from 1; 0 for tiles without one.</summary>
    private int[] _columns = [];
    private readonly List<int> _places = [];

    /// <summary>The damage of each enemy from each place. Behind the places, each enemy has a column of its own, which needs no room.</summary>
    private int[] _table = [];
    private readonly List<(int Row, int Place, int Damage)> _entries = [];
    private readonly List<int> _afar = [];
    private readonly List<(Footholds Footholds, int Damage)> _large = [];
    private int[] _values = [], _prices = [], _takenBy = [], _before = [], _least = [];
    private bool[] _isDone = [];

    /// <summary>The unit that will leave its tile.</summary>
    public EntityId? Leaving { get; set; }

    /// <summary>Has to be called when the battle has changed.</summary>
    public void Forget() => _links = [];

    /// <summary>How many of the enemies can strike a unit on the tile in the same turn.</summary>
    public int Count(IEntity tile, IReadOnlyList<ZoneOfTerror> zones)
    {
        var reaching = 0;
        foreach (var zone in zones)
            if (zone.Reaches(tile)) reaching++;
        if (reaching < 2) return reaching;
        Begin();
        var free = 0;
        foreach (var zone in zones)
            if (zone.Reaches(tile)) free += Add((int)tile.Id, zone, 1, 1, 0, reaching);
        return Math.Max(1, free + FindMost((int)tile.Id));
    }

    /// <summary>The greatest damage that the enemies can do together to a unit on the tile.</summary>
    /// <param name="strikes">The strongest attack of each enemy.</param>
    /// <param name="later">The damage that comes later in any case. Several fires burn a unit only once, so only the strongest one counts.</param>
    /// <returns>The whole damage, and the part of it that comes later.</returns>
    public (int Most, int Later) FindMost(IEntity tile, IReadOnlyList<ZoneOfTerror> zones, IReadOnlyList<ForeseenStrike> strikes, int later)
    {
        var best = (Most: Find(-1) + later, Later: later);
        for (var i = 0; i < strikes.Count; i++)
            if (strikes[i].Later > later && Find(i) is var most && most + later > best.Most) best = (most + later, strikes[i].Later);
        return best;

        // One enemy lights the fire, which counts as a part of its attack.
        int Find(int lighter)
        {
            Begin();
            var free = 0;
            for (var i = 0; i < strikes.Count; i++)
            {
                var (strike, more) = (strikes[i], i == lighter ? strikes[i].Later - later : 0);
                ZoneOfTerror? zone = null;
                foreach (var it in zones)
                    if (!strike.IsOnItsWay && it.Unit == strike.Enemy) zone = it;
                var afar = strike.Afar > 0 || strike.Most == 0 ? strike.Afar + more : 0;
                free += Add((int)tile.Id, zone, strike.Most + more, afar, afar, strikes.Count);
            }
            return free + FindMost((int)tile.Id);
        }
    }

    private void Begin()
    {
        foreach (var place in _places) _columns[place] = 0;
        _places.Clear();
        _entries.Clear();
        _afar.Clear();
        _large.Clear();
        if (_links.Length == 0) Link();
    }

    private void Link()
    {
        var tiles = state.GetAllTiles();
        var last = 0;
        foreach (var tile in tiles) last = Math.Max(last, (int)tile.Id);
        _links = new (int, bool)[(last + 1) * Directions];
        if (_columns.Length <= last) (_columns, _reached) = (new int[last + 1], new int[last + 1]);
        foreach (var tile in tiles)
        {
            var next = (int)tile.Id * Directions;
            foreach (var id in tile.GetComponent<ConnectivityComponent>().NeighbourIds)
                if (state.Get(id) is { } beside) _links[next++] = ((int)id, tile.GetElevationDifference(beside) < 2);
            while (next < ((int)tile.Id + 1) * Directions) _links[next++] = (-1, false);
        }
    }

    private ReadOnlySpan<(int Tile, bool IsOpen)> Around(int tile) => _links.AsSpan(tile * Directions, Directions);

    private bool IsBeside(int tile, int place)
    {
        foreach (var (beside, _) in Around(tile))
            if (beside == place) return true;
        return false;
    }

    /// <param name="damage">The damage from a place next to the struck tile.</param>
    /// <param name="afar">The damage from farther away.</param>
    /// <param name="spread">The damage that needs no place at all, because the attack spreads from somebody else.</param>
    /// <param name="enemies">The number of enemies who look for a place.</param>
    /// <returns>The damage, if the enemy always finds room. Otherwise it is 0, and the enemy is added to the table.</returns>
    private int Add(int tile, ZoneOfTerror? zone, int damage, int afar, int spread, int enemies)
    {
        if (zone?.Footholds is not { LeavesRoom: false } footholds) return Math.Max(damage, afar);
        if (footholds.Positions != null)
        {
            _large.Add((footholds, Math.Max(damage, afar)));
            return 0;
        }
        var (first, distant, isKnown, isCutOff) = (_entries.Count, 0, false, false);
        var isInTheWay = Search(footholds, zone.MovableTiles, tile);
        foreach (var (struck, from) in footholds.Pairs)
        {
            if ((int)struck != tile) continue;
            isKnown = true;
            if (from == EntityId.NO_ENTITY)
            {
                foreach (var (beside, _) in Around(tile))
                    if (beside >= 0 && IsFree(beside, zone.Unit!)) AddPlace(beside, damage);
            }
            else if ((int)from == tile || isInTheWay && _reached[(int)from] != _search && footholds.Ways![(int)from] > 0) isCutOff = true;
            else if (IsBeside(tile, (int)from)) AddPlace((int)from, damage);
            else if (AddPlace((int)from, afar)) distant += IsNear((int)from) ? 1 : enemies;
        }
        // An attack that spreads from somebody else needs no place here.
        if (!isKnown || _entries.Count == first && !isCutOff) return Math.Max(damage, afar);
        // There is always room for shots. Whoever strikes over two tiles finds a place if there are as many as enemies.
        if (distant > 0) spread = distant >= enemies ? afar : 0;
        if (spread >= damage)
        {
            _entries.RemoveRange(first, _entries.Count - first);
            return spread;
        }
        _afar.Add(spread);
        return 0;

        bool IsNear(int place)
        {
            foreach (var (beside, _) in Around(tile))
                if (beside >= 0 && IsBeside(beside, place)) return true;
            return false;
        }

        bool AddPlace(int place, int most)
        {
            if (most == 0) return false;
            if (_columns[place] == 0)
            {
                _places.Add(place);
                _columns[place] = _places.Count;
            }
            var column = _columns[place] - 1;
            for (var i = first; i < _entries.Count; i++)
                if (_entries[i].Place == column) return false;
            _entries.Add((_afar.Count, column, most));
            return true;
        }
    }

    private bool IsFree(int tile, IEntity enemy) => state.Get((EntityId)tile) is { } place && place.IsWalkable()
        && (place.IsEmptyOrSteppable(state) || place.GetUnit(state) is { } unit && (unit.Id == Leaving || !unit.IsEnemy(enemy, state) && unit.CanMove()));

    /// <summary>Finds the tiles that the enemy can still reach when a unit stands on this one.</summary>
    /// <returns>False when the unit is not in the way.</returns>
    private bool Search(Footholds footholds, OrderedSet<IEntity>? ground, int blocked)
    {
        if (footholds.Start == EntityId.NO_ENTITY || ground == null) return false;
        if (footholds.Ways == null)
        {
            var ways = footholds.Ways = new int[_columns.Length];
            foreach (var tile in ground) ways[(int)tile.Id] = -1;
            ways[(int)footholds.Start] = -1;
            footholds.Farthest = Spread(footholds, blocked: -1, int.MaxValue);
            foreach (var tile in _open) ways[tile] = 1;
        }
        if (footholds.Ways[blocked] <= 0 || blocked == (int)footholds.Start) return false;
        Spread(footholds, blocked, Math.Max(footholds.Farthest, footholds.Steps));
        return true;
    }

    /// <returns>The number of steps to the farthest tile.</returns>
    private int Spread(Footholds footholds, int blocked, int most)
    {
        _search++;
        _open.Clear();
        _open.Add((int)footholds.Start);
        _reached[(int)footholds.Start] = _search;
        var steps = 0;
        for (var next = 0; next < _open.Count && steps < most; steps++)
            for (var end = _open.Count; next < end; next++)
                foreach (var (beside, isOpen) in Around(_open[next]))
                {
                    if (!isOpen || beside == blocked || _reached[beside] == _search || footholds.Ways![beside] == 0) continue;
                    _reached[beside] = _search;
                    _open.Add(beside);
                }
        return steps;
    }

    /// <summary>Tries all positions of enemies on several tiles, and places the others around them.</summary>
    private int FindMost(int tile, int large = 0, ulong taken = 0)
    {
        if (large == _large.Count) return Place(taken);
        var (footholds, damage) = _large[large];
        HashSet<ulong> tried = [];
        var most = 0;
        foreach (var position in footholds.Positions!)
        {
            if (!footholds.Strikes(position, (EntityId)tile)) continue;
            ulong covered = 0;
            foreach (var foot in position.Tiles!)
                if (_columns[(int)foot.Id] is > 0 and <= 64 and var column) covered |= 1UL << column - 1;
            if ((covered & taken) == 0 && tried.Add(covered)) most = Math.Max(most, damage + FindMost(tile, large + 1, taken | covered));
        }
        // Without a known position it strikes by other means. If all are taken, it does not strike.
        return Math.Max(most, FindMost(tile, large + 1, taken) + (tried.Count == 0 && taken == 0 ? damage : 0));
    }

    /// <summary>Finds the assignment of enemies to places with the greatest damage, by the Hungarian method: the enemies are placed one by one, and each may move others to their next best places.</summary>
    /// <param name="taken">The places that are covered already.</param>
    private int Place(ulong taken)
    {
        var (rows, columns) = (_afar.Count, _places.Count + _afar.Count);
        if (rows == 0) return 0;
        if (_table.Length < rows * columns) _table = new int[rows * columns];
        if (_values.Length < rows + 1) _values = new int[rows + 1];
        if (_prices.Length < columns + 1) (_prices, _takenBy, _before, _least, _isDone) = (new int[columns + 1], new int[columns + 1], new int[columns + 1], new int[columns + 1], new bool[columns + 1]);
        Array.Clear(_table, 0, rows * columns);
        foreach (var (row, place, damage) in _entries)
            if (place >= 64 || (taken >> place & 1) == 0) _table[row * columns + place] = damage;
        for (var row = 0; row < rows; row++) _table[row * columns + _places.Count + row] = _afar[row];
        Array.Clear(_values, 0, rows + 1);
        Array.Clear(_prices, 0, columns + 1);
        Array.Clear(_takenBy, 0, columns + 1);
        for (var row = 1; row <= rows; row++)
        {
            var column = 0;
            _takenBy[0] = row;
            Array.Fill(_least, int.MaxValue, 0, columns + 1);
            Array.Clear(_isDone, 0, columns + 1);
            do
            {
                _isDone[column] = true;
                var (current, change, next) = (_takenBy[column], int.MaxValue, 0);
                for (var i = 1; i <= columns; i++)
                {
                    if (_isDone[i]) continue;
                    var loss = -_table[(current - 1) * columns + i - 1] - _values[current] - _prices[i];
                    if (loss < _least[i]) (_least[i], _before[i]) = (loss, column);
                    if (_least[i] < change) (change, next) = (_least[i], i);
                }
                for (var i = 0; i <= columns; i++)
                {
                    if (_isDone[i])
                    {
                        _values[_takenBy[i]] += change;
                        _prices[i] -= change;
                    }
                    else _least[i] -= change;
                }
                column = next;
            }
            while (_takenBy[column] != 0);
            for (; column != 0; column = _before[column]) _takenBy[column] = _takenBy[_before[column]];
        }
        var most = 0;
        for (var i = 1; i <= columns; i++)
            if (_takenBy[i] > 0) most += _table[(_takenBy[i] - 1) * columns + i - 1];
        return most;
    }
}
