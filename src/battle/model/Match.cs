/*
 * Holds the state of a battle from construction on and ties tiles, units and machines to the
 * factories that build them. Initialize has to run before AddFactory, which registers through the
 * services stored there.
 */
using KalnCore;

namespace KalnBattle;

public interface IMatch
{
    IMatchState GetState();
}

/// <summary>Owns the state of one battle, and registers the factories that build its entities.</summary>
public sealed class Match : IMatch
{
    private readonly IMatchState _state = new MatchState();
    private IEntityServices _services = null!;

    public IMatchState GetState() => _state;

    public void Initialize(IEntityServices services, BattleConfiguration battleConfiguration, IKalnLogger logger)
    {
        _services = services;
        AddFactory(EntityType.Tile, new TileFactory(battleConfiguration.Tiles, logger));
        AddFactory(EntityType.Unit, new UnitFactory(battleConfiguration.Units, logger, battleConfiguration.DefaultActiveAbility));
        // Machines are looked up in the same configuration list as units; the entity type decides
        // which factory searches it.
        AddFactory(EntityType.Machine, new MachineFactory(battleConfiguration.Units, logger));
    }

    public void AddFactory(EntityType entityType, IEntityFactory factory) => _services.Factory.Register(entityType, factory);
}
