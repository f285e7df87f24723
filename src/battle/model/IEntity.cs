namespace KalnBattle;

public interface IComponent
{
    /// <summary>An independent copy: it shares no collection that the battle changes.</summary>
    IComponent Copy();

    ComponentId GetComponentId();
}

/// <summary>
/// Anything that takes part in a battle: the match, players, tiles, units, effects. It has an id and at most one
/// component of each class; components hold all state. Read them with <see cref="EntityExtensions"/>.
/// Two entities are equal when their ids are.
/// </summary>
public interface IEntity : IEquatable<IEntity>
{
    EntityId Id { get; }

    /// <summary>Stores the component in its slot, in place of one that is there.</summary>
    void AddComponent(IComponent component);

    bool HasComponent(ComponentId componentId);

    /// <summary>A new list of the components present, by ascending component id.</summary>
    List<IComponent> GetComponents();

    /// <summary>Empties every slot. The id stays.</summary>
    void Destroy();

    IEntity Copy();

    string ToShortString();
}
