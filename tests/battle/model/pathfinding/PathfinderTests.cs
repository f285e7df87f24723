/*
 * Checks the pathfinding search on a 5 by 5 board with one unit at 1/1, mostly by comparing tile
 * lists written as "column/row" text. xUnit builds the class anew for each test, so the board, the
 * blockers and the immunity switch start fresh. The constructor wires a real Pathfinders to the
 * board's state and to fakes that compute their answers when asked, so a test can change tiles,
 * owners or traits and simply search again. Reachable and Path run the search and turn its result
 * into text. Order is part of what is checked, because the text keeps the sequence in which the
 * tiles were returned.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class PathfinderTests
{
    private readonly TestBoard _board = new(5, 5);
    private readonly MatchState _state;
    private readonly IEntity _ann, _bob, _unit;
    private readonly Pathfinders _pathfinders = new();
    /// <summary>
    /// Read by the effect stub at each call, so a test can flip it between two searches without
    /// building anything again.
    /// </summary>
    private bool _isImmune;

    public PathfinderTests()
    {
        _state = _board.State;
        _ann = _board.AddPlayer(TeamId.Team1_Default);
        _bob = _board.AddPlayer(TeamId.Team2_DefaultEnemy);
        _unit = _board.AddUnit(_ann, Tile(1, 1));
        var effect = Fake.Of<IEffect>(out var effectStub);
        effectStub["EntityIsImmuneToEffect"] = _ => _isImmune;
        var effects = Fake.Of<IEffectsDatabase>(out var effectsStub);
        effectsStub["GetEffect"] = _ => effect;
        var query = Fake.Of<IBattleQuery>(out var queryStub);
        // A new set is made for each question, so a search that changes its set cannot disturb the
        // board.
        queryStub["GetAllTiles"] = _ => new OrderedSet<IEntity>(_state.GetAllTiles());
        queryStub["GetDistance"] = args => Distance((IEntity)args[0]!, (IEntity)args[1]!);
        // The centre tile is at distance 0 and is therefore part of the answer, as long as it is
        // walkable.
        queryStub["GetSurroundingTiles"] = args => new OrderedSet<IEntity>(
            _state.GetAllTiles().Where(tile => Distance(tile, (IEntity)args[0]!) <= (int)args[1]! && tile.IsWalkable()));
        queryStub["GetAdjacentEnemies"] = args => new OrderedSet<IEntity>(((IEntity)args[0]!).TileNeighbours(_state)
            .Select(tile => tile.GetUnit(_state)).Where(unit => unit.IsEnemy((IEntity)args[1]!, _state))!);
        // Without an answer the movement query says that the unit walks.
        _pathfinders.Init(new NullLogger(), query, effects, _state, Placeholder.Of<IMovementQuery>());
    }

    private IEntity Tile(int column, int row) => _board.Tile(column, row);

    private static int Distance(IEntity tile, IEntity other) => tile.GetComponent<PositionComponent>().Distance(other.GetComponent<PositionComponent>());

    /// <summary>
    /// A missing path becomes "none" while an empty list becomes "", so the assertions can tell the
    /// two apart.
    /// </summary>
    private static string Places(IEnumerable<IEntity>? tiles) =>
        tiles == null ? "none" : string.Join(' ', tiles.Select(tile => $"{tile.GetCoordinates().Column}/{tile.GetCoordinates().Row}"));

    private string Reachable(int depth, PathfinderType type = PathfinderType.Walk)
    {
        // The result is disposable. The text is built before the method returns, so nothing reads
        // the tiles after they are disposed.
        using var tiles = _pathfinders.FindReachableTiles(type, Tile(1, 1), depth);
        return Places(tiles);
    }

    private string Path(IEntity to, PathfinderType type = PathfinderType.Walk) => Places(_pathfinders.GetPath(type, _unit, Tile(1, 1), to));

    /// <summary>
    /// Each blocker gets an id of its own as key, so several can lie on one tile at once.
    /// </summary>
    private void Block(IEntity tile, TileBlocker blocker) => tile.GetComponent<TileMovementComponent>().Blockers.Add(_board.NextId(), blocker);

    /// <summary>Leaves only a row of tiles to walk on.</summary>
    private void MakeCorridor()
    {
        foreach (var tile in _state.GetAllTiles())
            if (tile.GetCoordinates().Column != 1)
                tile.GetComponent<TileMovementComponent>().WalkableType = WalkableType.Hole;
    }

    [Fact]
    public void ReachesTilesRingByRing()
    {
        Assert.Equal("", Reachable(0));
        Assert.Equal("", Reachable(-3));
        // Equality of the text also fixes the order: the first ring comes in the neighbour order
        // of the starting tile.
        Assert.Equal(Places(Tile(1, 1).TileNeighbours(_state)), Reachable(1));
        // Turns each "c/r" back into a tile. Reading single characters works only because columns
        // and rows stay below 10 on this board.
        var distances = Reachable(3).Split(' ').Select(place => Distance(Tile(1, 1), Tile(place[0] - '0', place[2] - '0'))).ToList();
        // The expected distances are sorted, so nearer rings must come first. The starting tile,
        // at distance 0, must be missing.
        Assert.Equal(_state.GetAllTiles().Select(tile => Distance(Tile(1, 1), tile)).Where(distance => distance is > 0 and <= 3).Order(), distances);
    }

    [Fact]
    public void PassesFriendsAndNotEnemies()
    {
        MakeCorridor();
        var other = _board.AddUnit(_ann, Tile(1, 2));
        // A friend on 1/2 neither stops the walk nor hides its own tile. The order is by rings:
        // 1/2 and 1/0 at one step, 1/3 at two, 1/4 at three.
        Assert.Equal("1/2 1/0 1/3 1/4", Reachable(9));
        // Changing the owner makes the same unit an enemy, which closes the corridor at 1/2.
        other.GetComponent<OwnerComponent>().PlayerEntityId = _bob.Id;
        Assert.Equal("1/0", Reachable(9));
        Assert.Equal("none", Path(Tile(1, 3)));
        // The trait opens the way although the unit still belongs to the enemy.
        other.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Steppable);
        Assert.Equal("1/1 1/2 1/3", Path(Tile(1, 3)));
    }

    [Fact]
    public void ClimbsOneLevelAtATime()
    {
        MakeCorridor();
        Tile(1, 2).GetComponent<TileComponent>().Elevation = 1;
        Tile(1, 3).GetComponent<TileComponent>().Elevation = 2;
        Tile(1, 0).GetComponent<TileComponent>().Elevation = 2;
        // From 1/1 the climb to 1/2 and then to 1/3 is one level each. 1/0 is two levels up in one
        // step, and 1/4 would be a drop of two from 1/3, so both stay out.
        Assert.Equal("1/2 1/3", Reachable(9));
        _unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Hulking);
        // For a hulking unit the height where it stands counts as well: 1/3 is two levels above
        // 1/1, even though the step from 1/2 is only one.
        Assert.Equal("1/2", Reachable(9));
        // A unit that stands nowhere has no height to compare with; the search goes on.
        _unit.GetComponent<UnitComponent>().ClearFeet();
        Assert.Equal("1/1 1/2 1/3", Path(Tile(1, 3)));
    }

    [Fact]
    public void BlockedGroundEndsAMove()
    {
        MakeCorridor();
        var effect = _board.AddEffect(EffectType.BlockEnteringUnits, _unit);
        Block(Tile(1, 2), new() { EffectId = effect.Id });
        // The blocked tile itself may be entered, but the walk ends there, so 1/3 and 1/4 drop
        // out.
        Assert.Equal("1/2 1/0", Reachable(9));
        // A path asked for directly still leads across the blocked tile, unlike the reachable
        // tiles above.
        Assert.Equal("1/1 1/2 1/3", Path(Tile(1, 3)));
        _isImmune = true;
        Assert.Equal("1/2 1/0 1/3 1/4", Reachable(9));
        _isImmune = false;

        Tile(1, 2).GetComponent<TileMovementComponent>().Blockers.Clear();
        Block(Tile(1, 1), new() { EffectId = effect.Id });
        // A blocker of the default type under the unit's own feet does not hold it when it leaves.
        Assert.Equal("1/2 1/0 1/3 1/4", Reachable(9));
        Block(Tile(1, 1), new() { EffectId = effect.Id, Type = TileBlockingType.EnterAndExit });
        // With EnterAndExit on the starting tile the unit gets one step in either direction and no
        // further.
        Assert.Equal("1/2 1/0", Reachable(9));
    }

    [Fact]
    public void BlockersSpareSomeUnits()
    {
        MakeCorridor();
        var unit = _unit.GetComponent<UnitComponent>();
        unit.Affinity = UnitAffinity.Blue;
        unit.Traits.Add(UnitTrait.Hero);
        // Each row gives a blocker and whether it stops this blue hero of the first player. One
        // matching trait in ExceptTraits is enough to be spared, and a blocker with a player
        // spares that player's own unit.
        foreach (var (blocker, isBlocked) in new (TileBlocker, bool)[]
        {
            (new(), true),
            (new() { ExceptAffinity = UnitAffinity.Blue }, false),
            (new() { ExceptAffinity = UnitAffinity.Red }, true),
            (new() { ExceptTraits = [UnitTrait.Boss, UnitTrait.Hero] }, false),
            (new() { PlayerId = _ann.Id }, false),
            (new() { PlayerId = _bob.Id }, true),
        })
        {
            Tile(1, 2).GetComponent<TileMovementComponent>().Blockers.Clear();
            Block(Tile(1, 2), blocker);
            // Even a blocker that works leaves 1/2 reachable; only the tiles behind it are lost.
            Assert.Equal(isBlocked ? "1/2 1/0" : "1/2 1/0 1/3 1/4", Reachable(9));
        }
    }

    [Fact]
    public void TakesTheCheapestPath()
    {
        Assert.Equal("1/1", Path(Tile(1, 1)));
        Assert.Equal("1/1 1/2 1/3", Path(Tile(1, 3)));
        // Without a destination there is no path, whereas a path to the starting tile is that one
        // tile.
        Assert.Equal("none", Places(_pathfinders.GetPath(_unit, Tile(1, 1), null)));
        Block(Tile(1, 2), new());
        // The detour takes three steps instead of two and avoids the blocked 1/2.
        Assert.Equal("1/1 2/1 2/2 1/3", Path(Tile(1, 3)));
        Tile(1, 3).GetComponent<TileComponent>().IsTemporary = true;
        Assert.Equal("none", Path(Tile(1, 3)));
    }

    [Fact]
    public void OfEqualPathsTheFirstFoundCounts()
    {
        // Battles depend on the choice, so it is checked against the plainest form of the search.
        var random = new Random(1);
        var tiles = _state.GetAllTiles();
        for (var run = 0; run < 300; run++)
        {
            foreach (var tile in tiles)
            {
                // Shuffles the neighbour list in place, which changes the tile that is found first
                // among equally cheap ones.
                random.Shuffle(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(tile.GetComponent<ConnectivityComponent>().NeighbourIds));
                tile.GetComponent<TileContentComponent>().ContentId = (EntityId)random.Next(2);
            }
            IEntity from = tiles[random.Next(tiles.Count)], to = tiles[random.Next(tiles.Count)];
            Assert.Equal(Places(PlainPath(from, to)), Places(_pathfinders.GetPath(PathfinderType.Beeline, _unit, from, to)));
        }
    }

    /// <summary>
    /// A plain Dijkstra search that serves as the yardstick. A step costs 10 onto an empty tile and
    /// 11 onto another, so three occupied tiles (33) still beat four empty ones (40), and emptiness
    /// decides between routes of equal length. The destination must be connected to the start, or
    /// the lookup on the way back throws.
    /// </summary>
    private List<IEntity> PlainPath(IEntity from, IEntity to)
    {
        var tree = new Dictionary<IEntity, (IEntity Previous, int Cost)> { [from] = (from, 0) };
        var open = new PriorityQueue<IEntity>(lowerValueMeansHigherPriority: true);
        open.Enqueue(from, 0);
        while (open.Count > 0 && open.Dequeue() is var tile && tile != to)
        {
            foreach (var next in tile.TileNeighbours(_state))
            {
                var cost = tree[tile].Cost + (next.IsEmpty() ? 10 : 11);
                // Only a strictly lower cost replaces a known way. Of two routes that both cost
                // 20, the one found first stays, which is the rule under test.
                if (tree.TryGetValue(next, out var known) && cost >= known.Cost) continue;
                open.Enqueue(next, cost);
                tree[next] = (tile, cost);
            }
        }
        // Walks back from the destination over the previous tiles and then turns the list round.
        // If start and destination are the same, the loop does not run.
        var path = new List<IEntity> { to };
        while (path[^1] != from) path.Add(tree[path[^1]].Previous);
        path.Reverse();
        return path;
    }

    [Fact]
    public void TeleportersJoinDistantTiles()
    {
        MakeCorridor();
        var far = Tile(4, 4);
        far.GetComponent<TileMovementComponent>().WalkableType = WalkableType.Walkable;
        far.GetComponent<TileComponent>().Elevation = 5;
        Tile(1, 2).GetComponent<ConnectivityComponent>().TeleportTileId = far.Id;
        far.GetComponent<ConnectivityComponent>().TeleportTileId = Tile(1, 2).Id;
        // The jump ignores the height difference of 5, which would stop an ordinary step.
        Assert.Equal("1/1 1/2 4/4", Path(far));
        _board.AddUnit(_bob, far);
        Assert.Equal("none", Path(far));
    }

    [Fact]
    public void ShadewalkersStepFromDarknessToDarkness()
    {
        _unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Shadewalker);
        var far = Tile(4, 4);
        _board.AddEffect(EffectType.Darkness, _unit, far);
        // Darkness on the far tile alone is not enough; the starting tile needs it too, after
        // which the jump costs a single step.
        Assert.DoesNotContain("4/4", Reachable(1));
        _board.AddEffect(EffectType.Darkness, _unit, Tile(1, 1));
        Assert.EndsWith(" 4/4", Reachable(1));
    }

    [Fact]
    public void FlyersLandOnFreeTiles()
    {
        MakeCorridor();
        _board.AddUnit(_bob, Tile(1, 2));
        // The enemy on 1/2 can be flown over but not landed on.
        Assert.Equal("1/0 1/3", Reachable(2, PathfinderType.Fly));
        // A flight lists only where it starts and lands, not the tiles below it.
        Assert.Equal("1/1 1/3", Path(Tile(1, 3), PathfinderType.Fly));

        var far = Tile(4, 4);
        far.GetComponent<TileMovementComponent>().WalkableType = WalkableType.Walkable;
        Tile(1, 0).GetComponent<ConnectivityComponent>().TeleportTileId = far.Id;
        far.GetComponent<ConnectivityComponent>().TeleportTileId = Tile(1, 0).Id;
        Assert.Equal("1/0 1/3 4/4", Reachable(2, PathfinderType.Fly));
        // One step to 1/0 and one for the jump use up the limit of 2.
        Assert.Equal("1/1 1/0 4/4", Places(_pathfinders.GetPath(PathfinderType.Fly, _unit, Tile(1, 1), far, new(2))));

        // With steps left the flight goes on from there.
        Tile(4, 3).GetComponent<TileMovementComponent>().WalkableType = WalkableType.Walkable;
        Assert.Equal("1/0 1/3 4/4", Reachable(2, PathfinderType.Fly));
        // 4/3 needs three steps: to 1/0, through the teleporter, and one beyond it. 1/4 is three
        // steps away directly.
        Assert.Equal("1/0 1/3 1/4 4/3 4/4", Reachable(3, PathfinderType.Fly));
    }

    [Fact]
    public void TeleportStrikesAvoidEnemies()
    {
        MakeCorridor();
        _board.AddUnit(_bob, Tile(1, 4));
        // Depth 0 still gives tiles here, unlike for a walk. 1/3 is left out because it lies next
        // to the enemy on 1/4.
        Assert.Equal("1/0 1/2", Reachable(0, PathfinderType.TeleportStrikeWalk));
        // This type accepts a tile beside an enemy, but not the enemy's own tile.
        Assert.Equal("1/0 1/2 1/3", Reachable(0, PathfinderType.FlarretsStrikeWalk));
        Assert.Equal("1/2 1/0", Reachable(1, PathfinderType.TeleportStrikeWalk));
        Assert.Equal("1/1 1/3", Path(Tile(1, 3), PathfinderType.FlarretsStrikeWalk));
    }

    [Fact]
    public void TheBeelinePrefersEmptyTiles()
    {
        MakeCorridor();
        _board.AddUnit(_bob, Tile(1, 2));
        Assert.Equal("1/1 1/2 1/3", Path(Tile(1, 3), PathfinderType.IgnoreTerrain));
        // Holes do not stop the beeline. Among routes of three steps it takes one that avoids the
        // occupied 1/2.
        Assert.Equal("1/1 2/1 2/2 3/3", Path(Tile(3, 3), PathfinderType.Beeline));
    }
}
