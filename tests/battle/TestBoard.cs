/*
 * Builds match state directly from blueprints, so that a test can ask about units, tiles and
 * effects on a board. The constructor adds the match entity, fills the board with tiles and links
 * neighbours; the Add methods then put players, units and effects into it. A player must exist
 * before its units, and the owner and targets before an effect. Ids after the match's own come
 * from NextId, so the order of calls decides them.
 */
namespace KalnBattle.Tests;

/// <summary>A match with a board of open ground, put together without a runner.</summary>
public sealed class TestBoard
{
    private readonly MatchComponent _match;
    private readonly BoardComponent _board;

    public MatchState State { get; } = new();
    public TurnComponent Turn { get; }

    public TestBoard(int width = 5, int height = 5)
    {
        var match = Blueprints.Match((EntityId)1);
        State.Add(match);
        _match = match.GetComponent<MatchComponent>();
        _board = match.GetComponent<BoardComponent>();
        Turn = match.GetComponent<TurnComponent>();
        _board.Initialize(width, height);
        for (var column = 0; column < width; column++)
        {
            for (var row = 0; row < height; row++)
            {
                var tile = Blueprints.Tile(NextId());
                tile.GetComponent<PositionComponent>().Coordinate = new(column, row);
                _board.Tiles[column, row] = tile.Id;
                State.Add(tile);
                State.AddToPools(tile, EntityPool.Tiles);
            }
        }
        // Neighbours are linked in a second pass, since a tile can only be found once it is in
        // State. Beyond the border there is no tile, so a corner gets fewer neighbours than a tile
        // in the middle.
        foreach (var tile in State.GetAllTiles())
            foreach (var edge in Enum.GetValues<Edge>())
                if (State.GetTileAt(tile.GetCoordinates().NeighbourAt(edge)) is { } neighbour)
                    tile.GetComponent<ConnectivityComponent>().NeighbourIds.Add(neighbour.Id);
    }

    public EntityId NextId() => (EntityId)_match.NextId();

    public IEntity Tile(int column, int row) => State.GetTileAt(column, row)!;

    public IEntity AddPlayer(TeamId teamId, PlayerType type = PlayerType.AI)
    {
        var player = Blueprints.Player(NextId());
        var component = player.GetComponent<PlayerComponent>();
        (component.TeamId, component.Type, component.PlayerId) = (teamId, type, (PlayerId)State.GetPlayers().Count);
        // Added after its PlayerId was taken from the number of players so far: the first gets 0,
        // the second 1.
        State.Add(player);
        return player;
    }

    /// <summary>Puts a unit with 10 health on the tiles, the main one first.</summary>
    public IEntity AddUnit(IEntity player, params IEntity[] tiles)
    {
        var unit = Blueprints.Unit(NextId());
        unit.GetComponent<OwnerComponent>().PlayerEntityId = player.Id;
        unit.GetComponent<HealthComponent>().Initialize(10);
        player.GetComponent<PlayerComponent>().UnitIds.Add(unit.Id);
        State.Add(unit);
        State.AddToPools(unit, EntityPool.AllUnits, EntityPool.AliveUnits);
        foreach (var tile in tiles)
        {
            // The link is kept in three places that must agree: the foot names unit and tile, the
            // tile's content is the foot, and the unit lists it.
            var foot = Blueprints.UnitFoot(NextId());
            (foot.GetComponent<UnitFootComponent>().UnitId, foot.GetComponent<UnitFootComponent>().TileId) = (unit.Id, tile.Id);
            tile.GetComponent<TileContentComponent>().ContentId = foot.Id;
            unit.GetComponent<UnitComponent>().AddFoot(foot.Id);
            State.Add(foot);
        }
        return unit;
    }

    /// <summary>
    /// Just writes the data of an active effect; no processor runs, so nothing is done to the
    /// targets here.
    /// </summary>
    public IEntity AddEffect(EffectType type, IEntity owner, params IEntity[] targets)
    {
        var entity = Blueprints.Effect(NextId());
        var effect = entity.GetComponent<EffectComponent>();
        (effect.EffectType, effect.OwnerId, effect.IsActive) = (type, owner.Id, true);
        foreach (var target in targets) effect.AddTargetId(target.Id);
        owner.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.Add(entity.Id);
        State.Add(entity);
        State.AddToPools(entity, EntityPool.PlayingEffects);
        return entity;
    }
}
