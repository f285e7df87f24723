/*
 * Turns tile configurations into battle entities. The constructor indexes the configurations by
 * id, and Build looks one up, starts from the tile blueprint and fills its components with the
 * configured edges, walkable type and triggered abilities. An unknown id is logged as an error and
 * gives null, so callers have to handle a missing tile.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Builds tiles. The caller sets their place on the board.</summary>
public sealed class TileFactory : IEntityFactory
{
    private readonly Dictionary<string, BattleConfigTileConfiguration> _configuration = [];
    private readonly IKalnLogger _logger;

    /// <summary>When two configurations have the same id, the later one counts.</summary>
    public TileFactory(IReadOnlyList<BattleConfigTileConfiguration> configurations, IKalnLogger logger)
    {
        _logger = logger;
        foreach (var configuration in configurations) _configuration[configuration.Id] = configuration;
    }

    public IEntity? Build(EntityId instanceId, string entityId)
    {
        if (!_configuration.TryGetValue(entityId, out var configuration))
        {
            _logger.Log("TileFactory: Cannot find tile config", LogTopic.BattleLogic, LogLevel.Error, StackDict.New("configTileId", entityId));
            return null;
        }
        var tile = Blueprints.Tile(instanceId);
        tile.GetComponent<TileComponent>().Edges = configuration.Edges;
        tile.GetComponent<TileMovementComponent>().WalkableType = configuration.WalkableType;
        // The configuration id goes here, while instanceId identifies this one tile, so many tiles
        // can share an entityId.
        tile.GetComponent<EntityComponent>().Id = entityId;
        var abilities = tile.GetComponent<TriggeredAbilityComponent>();
        foreach (var type in configuration.TriggeredAbilities) abilities.Add(type, default);
        return tile;
    }
}
