using KalnCore;

namespace KalnBattle.Tests;

/// <summary>A board of connected tiles with two players, and the real queries and pathfinders over it.</summary>
sealed class TestBoard
{
    int _lastId;

    public readonly MatchState State = new();
    public readonly IEntity Human, Computer;
    public readonly BattleQuery Query;
    public readonly MovementQuery Movement;
    public readonly Pathfinders Pathfinders = new();
    public readonly Fake<IEffectsQuery> Effects = Fake<IEffectsQuery>.New();
    public readonly BattleConfiguration Configuration = new();

    /// <param name="rows">The elevations, the northernmost row first; a blank for no tile, a hash for one that cannot be walked on.</param>
    public TestBoard(params string[] rows)
    {
        State.Add(Blueprints.Match(NextId()));
        State.GetMatch().Stage = MatchStage.Running;
        Human = Player(PlayerType.Human, TeamId.Team1_Default);
        Computer = Player(PlayerType.AI, TeamId.Team2_DefaultEnemy);
        State.GetMatchTurn().SetCurrentPlayer(Human.Id);

        var board = State.GetMatchBoard();
        board.Initialize(rows[0].Length, rows.Length);
        for (int column = 0; column < board.Width; column++)
        {
            for (int row = 0; row < board.Height; row++)
            {
                char sign = rows[board.Height - 1 - row][column];
                if (sign == ' ') continue;
                var tile = Blueprints.Tile(NextId());
                tile.GetComponent<PositionComponent>().Coordinate = new(column, row);
                if (sign == '#') tile.GetComponent<TileMovementComponent>().WalkableType = WalkableType.Blocking;
                else tile.GetComponent<TileComponent>().Elevation = sign - '0';
                State.Add(tile);
                State.AddToPools(tile, EntityPool.Tiles);
                board.Tiles[column, row] = tile.Id;
            }
        }
        foreach (var tile in State.GetAllTiles())
        {
            for (var edge = Edge.North; edge <= Edge.North_West; edge++)
            {
                if (State.GetTileAt(tile.GetCoordinates().NeighbourAt(edge)) is { } neighbour)
                    tile.GetComponent<ConnectivityComponent>().NeighbourIds.Add(neighbour.Id);
            }
        }

        Effects.On(nameof(IEffectsQuery.GetAllEffectsTargetingEntity), _ => new OrderedSet<EffectWithTarget>());
        Query = new(State, Configuration);
        Movement = new(State, Effects.Object, Pathfinders, new NullLogger(), Query, Configuration);
        Query.Initialize(
            Movement, null!, Effects.Object, null!, null!, null!, null!, Configuration, null!, [], Configuration.Victory, Configuration.Turn);
        Pathfinders.Init(new NullLogger(), Query, Effects.Object, State, Movement);
    }

    public IEntity this[int column, int row] => State.GetTileAt(column, row)!;

    /// <summary>Column and row of each, such as "12 13".</summary>
    public static string Text(IEnumerable<IEntity> tiles) => string.Join(' ', tiles.Select(tile => $"{tile.GetCoordinates().Column}{tile.GetCoordinates().Row}"));

    public List<IEntity> Tiles(string places) =>
        [.. places.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(place => this[place[0] - '0', place[1] - '0'])];

    /// <summary>A unit on the tiles, such as "12 13", the main one first.</summary>
    public IEntity Unit(IEntity player, string places, int movement = 2)
    {
        var unit = Blueprints.Unit(NextId());
        unit.GetComponent<OwnerComponent>().PlayerEntityId = player.Id;
        unit.GetComponent<MovementComponent>().Initialize(movement);
        unit.GetComponent<HealthComponent>().Initialize(100);
        State.Add(unit);
        State.AddToPools(unit, EntityPool.AllUnits, EntityPool.AliveUnits);
        player.GetComponent<PlayerComponent>().UnitIds.Add(unit.Id);
        foreach (var tile in Tiles(places))
        {
            var foot = Blueprints.UnitFoot(NextId());
            foot.GetComponent<UnitFootComponent>().UnitId = unit.Id;
            foot.GetComponent<UnitFootComponent>().TileId = tile.Id;
            State.Add(foot);
            unit.GetComponent<UnitComponent>().AddFoot(foot.Id);
            tile.GetComponent<TileContentComponent>().ContentId = foot.Id;
        }
        return unit;
    }

    EntityId NextId() => (EntityId)(++_lastId);

    IEntity Player(PlayerType type, TeamId team)
    {
        var player = Blueprints.Player(NextId());
        var component = player.GetComponent<PlayerComponent>();
        (component.PlayerId, component.Type, component.TeamId) = ((PlayerId)(int)team, type, team);
        State.Add(player);
        Configuration.Player.TurnOrder.Add(component.PlayerId);
        return player;
    }
}
