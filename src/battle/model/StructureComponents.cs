namespace KalnBattle;

/// <summary>What kind of entity this is, and from which configuration it was made.</summary>
public sealed class EntityComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(EntityComponent)];

    public string Id = "";
    public EntityType Type;

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => $"[Entity Id: {Id}, Type: {Type}]";
}

public sealed class ParentComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(ParentComponent)];

    /// <summary>The entities that this one created, in order.</summary>
    public List<EntityId> ChildrenIds = [];

    public override ComponentId GetComponentId() => ComponentId;
    public override IComponent Copy() => new ParentComponent { ChildrenIds = [.. ChildrenIds] };
    public override string ToString() => $"[Entity Children:{ChildrenIds.ToStringIncludingContent()}]";
}

public sealed class ChildComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(ChildComponent)];

    /// <summary>The entity that created this one.</summary>
    public EntityId ParentId;

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => $"[Child ParentId:{ParentId}]";
}
