/*
 * Makes entities from bare components, for tests that need neither blueprints nor a board.
 * Everything goes through Add, which gives the id and enters the entity in State. Units, feet and
 * effects are linked by these ids, so tiles and owners must be made first.
 */
namespace KalnBattle.Tests;

/// <summary>A match with just the entities that a test adds. Ids count from 1 in the order of adding.</summary>
internal sealed class TestMatch
{
    private int _lastId;

    public readonly MatchState State = new();

    public IEntity Add(params BaseComponent[] components)
    {
        var entity = new Entity((EntityId)(++_lastId));
        foreach (var component in components) entity.AddComponent(component);
        State.Add(entity);
        return entity;
    }

    public IEntity Tile() => Add(new TileComponent(), new TileContentComponent(), new EffectsOwnedComponent());

    /// <summary>A living unit on the tiles; its feet follow it.</summary>
    public IEntity Unit(params IEntity[] tiles) => Unit([], tiles);

    /// <summary>
    /// The flags do not change the pools: a unit made with Dead is put in AliveUnits all the same.
    /// A foot needs the unit's id, so the feet come after the unit.
    /// </summary>
    public IEntity Unit(UnitFlag[] flags, params IEntity[] tiles)
    {
        var feet = new UnitComponent();
        var flagsComponent = new UnitFlagsComponent();
        foreach (var flag in flags) flagsComponent.Add(flag);
        var unit = Add(feet, flagsComponent, new EffectsOwnedComponent(), new HealthComponent());
        State.AddToPools(unit, EntityPool.AllUnits, EntityPool.AliveUnits);
        foreach (var tile in tiles)
        {
            var foot = Add(new UnitFootComponent { UnitId = unit.Id, TileId = tile.Id });
            feet.AddFoot(foot.Id);
            tile.GetComponent<TileContentComponent>().ContentId = foot.Id;
        }
        return unit;
    }

    public IEntity Machine() => Add(new MachineComponent(), new UnitFlagsComponent(), new EffectsOwnedComponent());

    /// <summary>
    /// Links owner and effect both ways, but sets no type or target and enters it in no pool.
    /// </summary>
    public IEntity Effect(IEntity owner)
    {
        var effect = Add(new EffectComponent { OwnerId = owner.Id });
        owner.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.Add(effect.Id);
        return effect;
    }
}
