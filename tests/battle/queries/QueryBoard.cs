/*
 * Turns rows of text into a playable state for the query tests and wires BattleQuery,
 * MovementQuery and Pathfinders to one another. The constructor lays the terrain, adds a human and
 * a computer player, gives the turn to the human and then connects the queries. Tests reach tiles
 * and units through the indexer, Tiles and Unit, and compare results with Text. Those that need an
 * attack or damage query call Query.Initialize again with their own.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>A board with two players, and the real queries and pathfinders over it.</summary>
internal sealed class QueryBoard
{
    private readonly TestBoard _board;

    public readonly MatchState State;
    public readonly IEntity Human, Computer;
    public readonly BattleQuery Query;
    public readonly MovementQuery Movement;
    public readonly Pathfinders Pathfinders = new();
    public readonly Fake<IEffectsQuery> Effects = Fake<IEffectsQuery>.New();
    public readonly BattleConfiguration Configuration = new();

    /// <param name="rows">The elevations, the northernmost row first; a hash for a tile that cannot be walked on.</param>
    public QueryBoard(params string[] rows)
    {
        // The first row sets the width, so a shorter row further down would fail when its tiles
        // are read.
        _board = new(rows[0].Length, rows.Length);
        State = _board.State;
        State.GetMatch().Stage = MatchStage.Running;
        foreach (var tile in State.GetAllTiles())
        {
            var position = tile.GetCoordinates();
            // Row 0 is the southernmost, but the text starts in the north, so the index is turned
            // around: with three rows, row 0 is read from rows[2].
            char sign = rows[rows.Length - 1 - position.Row][position.Column];
            if (sign == '#') tile.GetComponent<TileMovementComponent>().WalkableType = WalkableType.Blocking;
            else tile.GetComponent<TileComponent>().Elevation = sign - '0';
        }
        Human = Player(PlayerType.Human, TeamId.Team1_Default);
        Computer = Player(PlayerType.AI, TeamId.Team2_DefaultEnemy);
        _board.Turn.SetCurrentPlayer(Human.Id);

        // No effect touches anybody unless a test gives another answer.
        Effects.On(nameof(IEffectsQuery.GetAllEffectsTargetingEntity), _ => new OrderedSet<EffectWithTarget>());
        // Query and Movement need each other, so Query is made first, passed to Movement and then
        // given Movement through Initialize. Pathfinders come last because they need both; asking
        // about movement before that would meet pathfinders that are not set up.
        Query = new(State, Configuration);
        Movement = new(State, Effects.Object, Pathfinders, new NullLogger(), Query, Configuration);
        Query.Initialize(
            Movement, null!, Effects.Object, null!, null!, null!, Configuration, null!, [], Configuration.Victory, Configuration.Turn);
        Pathfinders.Init(new NullLogger(), Query, Effects.Object, State, Movement);
    }

    public IEntity this[int column, int row] => _board.Tile(column, row);

    /// <summary>Column and row of each, such as "12 13".</summary>
    public static string Text(IEnumerable<IEntity> tiles) => string.Join(' ', tiles.Select(tile => $"{tile.GetCoordinates().Column}{tile.GetCoordinates().Row}"));

    /// <summary>
    /// One digit each for column and row, so it reaches no further than index 9. Order and
    /// repetitions are kept, which the test of centre tiles uses.
    /// </summary>
    public List<IEntity> Tiles(string places) =>
        [.. places.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(place => this[place[0] - '0', place[1] - '0'])];

    /// <summary>A unit on the tiles, such as "12 13", the main one first.</summary>
    public IEntity Unit(IEntity player, string places, int movement = 2)
    {
        var unit = _board.AddUnit(player, [.. Tiles(places)]);
        unit.GetComponent<MovementComponent>().Initialize(movement);
        return unit;
    }

    private IEntity Player(PlayerType type, TeamId team)
    {
        var player = _board.AddPlayer(team, type);
        // The id is taken from the number of the team, which keeps the two players apart. Turn
        // order follows the order in which they are added, the human first.
        var id = player.GetComponent<PlayerComponent>().PlayerId = (PlayerId)(int)team;
        Configuration.Player.TurnOrder.Add(id);
        return player;
    }
}
