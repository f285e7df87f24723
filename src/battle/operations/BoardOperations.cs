/*
 * Sets up the board of a match in steps that build on each other. InitializeMatchOperation has to
 * run first, because the other operations read the match or its board from the state, and new
 * tiles and platforms take their ids from the match. Each AddTileOperation then fills one cell of
 * the board with the id of a new tile. InitializeConnectivityOperation follows once the tiles are
 * in place, since it links them by looking up the cells around each one.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Creates the entity of the match, with an empty board.</summary>
public sealed class InitializeMatchOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(EntityId matchEntityId, int width, int height, ActiveAbilityType? unitsOfTurnAbility, bool isTestBattle)
    {
        var match = Blueprints.Match(matchEntityId);
        if (isTestBattle) match.GetComponent<MatchComponent>().IsTestBattle = true;
        match.GetComponent<BoardComponent>().Initialize(width, height);
        match.GetComponent<TurnComponent>().UnitsOfTurnAbility = unitsOfTurnAbility;
        State.Add(match);
        // The match got its id from the caller and not from NextId, so the counter is moved on by
        // hand.
        match.GetComponent<MatchComponent>().CurrentId++;
    }
}

/// <summary>
/// Builds one tile from its configuration, enters it in the board and reports it as a step. The
/// players have to be in the state before, because the owner and the spawn point are looked up
/// there.
/// </summary>
public sealed class AddTileOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(AddTileConfig config)
    {
        var match = State.GetMatch();
        var tile = Services.Factory.Build((EntityId)match.NextId(), EntityType.Tile, config.TileId);
        if (tile == null)
        {
            // No tile was built, so the id drawn for it is handed back before anything reaches the
            // board or the state.
            match.ReturnLastId();
            return;
        }

        tile.GetComponent<PositionComponent>().Coordinate = new(config.Column, config.Row);
        var component = tile.GetComponent<TileComponent>();
        // A trench lies one level below its configured elevation: 2 becomes 1.
        component.Elevation = config.TileId == "Trench" ? config.Elevation - 1 : config.Elevation;
        // The rotation counts sides: with 3, edge 5 becomes (5 + 3) % 6 = 2 below, and 0 leaves
        // the configured edges.
        component.Rotation = config.Rotation;
        component.IsTemporary = config.IsTemporary;
        component.IsBossPlatform = config.IsBossPlatform;
        component.IsHillTile = config.IsHill;
        component.IsTerritoryTile = config.IsTerritory;
        tile.GetComponent<OwnerComponent>().PlayerEntityId = State.GetPlayer(PlayerType.Environment)?.Id ?? EntityId.NO_ENTITY;
        if (config.SpawnPointPlayerId is { } playerId && State.GetPlayer(playerId) is { } player) component.SpawnPointPlayerId = player.Id;
        // The edges are replaced, not changed, because all tiles of the type share the configured array.
        if (config.Rotation > 0) component.Edges = Array.ConvertAll(component.Edges, edge => (Edge)(((int)edge + config.Rotation) % 6));

        State.GetMatchBoard().Tiles[config.Column, config.Row] = tile.Id;
        State.Add(tile);
        if (tile.GetComponent<TriggeredAbilityComponent>().Abilities.Count > 0) Processor.RegisterEntityForTriggers(tile);
        State.AddToPools(tile, EntityPool.Tiles);
        Events.Action(StepType.AddTile, tile.Id, new()
        {
            { TagKey.Tile_Column, config.Column },
            { TagKey.Tile_Row, config.Row },
            { TagKey.Tile_IsTerritory, config.IsTerritory ? 1 : 0 },
        });
    }
}

/// <summary>Links each tile to its neighbours where the sides between them are open on both tiles, and links the two ends of a teleporter.</summary>
public sealed class InitializeConnectivityOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    private const int Sides = 6;

    public void Execute()
    {
        var board = State.GetMatchBoard();
        List<IEntity> teleporters = [];
        foreach (var tile in State.GetAllWith<PositionComponent>())
        {
            tile.GetComponent<ConnectivityComponent>().NeighbourIds = FindNeighbours(tile, board);
            if (tile.HasTriggeredAbility(TriggeredAbilityType.TeleportTile)) teleporters.Add(tile);
        }

        // Matches exactly two teleporters. One alone or more than two are logged and get no link,
        // but keep their ordinary neighbours.
        if (teleporters is [var first, var second])
        {
            first.GetComponent<ConnectivityComponent>().TeleportTileId = second.Id;
            second.GetComponent<ConnectivityComponent>().TeleportTileId = first.Id;
        }
        else if (teleporters.Count > 0)
        {
            LogError("Only 2 or 0 teleport/wormhole/wormtunnel tiles allowed", StackDict.New("TelportTileAmount", teleporters.Count));
        }
    }

    /// <summary>
    /// Goes round the sides in order and skips closed sides, positions off the board and cells
    /// without an entity.
    /// </summary>
    private List<EntityId> FindNeighbours(IEntity tile, BoardComponent board)
    {
        List<EntityId> neighbours = [];
        var sides = tile.GetComponent<TileComponent>();
        var position = tile.GetComponent<PositionComponent>();
        for (var side = 0; side < Sides; side++)
        {
            if (!sides.HasEdge((Edge)side)) continue;
            var (column, row) = (position.ColumnAt((Edge)side), position.RowAt((Edge)side));
            if (!board.IsPositionInside(column, row)) continue;
            if (State.Get(board.Tiles[column, row]) is not { } neighbour) continue;
            // The neighbour has to be open on the side that faces back: side 4 meets (4 + 3) % 6 =
            // 1.
            if (neighbour.GetComponent<TileComponent>().HasEdge((Edge)((side + Sides / 2) % Sides))) neighbours.Add(neighbour.Id);
        }
        return neighbours;
    }
}

/// <summary>
/// Adds a platform to the state and its pool, but not to the cells of the board. The match has to
/// exist, since it hands out the id.
/// </summary>
public sealed class AddMachineOfWarPlatformOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(MachineOfWarPosition position)
    {
        var platform = Blueprints.MachineOfWarPlatform((EntityId)State.GetMatch().NextId());
        platform.GetComponent<MachinePlatformComponent>().Position = position;
        State.Add(platform);
        State.AddToPools(platform, EntityPool.MachinePlatforms);
        Events.Action(StepType.AddMachinePlatform, platform.Id, new() { { TagKey.MachinePosition, (int)position } });
    }
}
