using KalnCore;

namespace KalnBattle;

// Selectors of given entities, and of their parents, children and owners.

/// <summary>One entity. It is looked up by its id as long as it does not exist yet.</summary>
public sealed class EntitySelector : TargetsSelector
{
    private readonly EntityId _entityId;
    private IEntity? _entity;

    public EntitySelector(IMatchState state, IEntity? entity) : base(state) => _entity = entity;
    public EntitySelector(IMatchState state, EntityId entityId) : base(state) => _entityId = entityId;

    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        _entity ??= State.Get(_entityId);
        return _entity != null ? [_entity] : [];
    }

    public override void Collect(List<IEntity> selected, in AbilityEntities entities)
    {
        _entity ??= State.Get(_entityId);
        if (_entity != null) selected.Add(_entity);
    }
}

public sealed class EntitiesSelector(IMatchState state, List<IEntity> entities) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities _ = default) => entities;
}

/// <summary>The entity that has the id when the selector is called.</summary>
public sealed class InstanceIdSelector(EntityId id, IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => State.Get(id) is { } entity ? [entity] : [];
}

/// <summary>All living units with the id, whatever their level.</summary>
public sealed class EntityIdSelector(string id, IMatchState state, IBattleQuery query) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var selected = new List<IEntity>();
        if (string.IsNullOrEmpty(id)) return selected;
        foreach (var unit in query.GetAllAliveUnits())
            if (unit.HasUnitId(id, State))
                selected.Add(unit);
        return selected;
    }
}

/// <summary>The first owner of the first entity.</summary>
public sealed class OriginalOwnerSelector(IMatchState state, ITargetsSelector actor) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        actor.SelectFirst(entities).GetOriginalPlayer(State) is { } player ? [player] : [];
}

/// <summary>The unit that spawned each unit; with <paramref name="root"/>, the first ancestor instead of the direct parent.</summary>
public sealed class ParentSelector(IMatchState state, ITargetsSelector units, bool root) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var parents = new List<IEntity>();
        foreach (var unit in units.SelectUniqueUnits(entities, UnitSelectionType.Any))
        {
            var parent = unit.GetParent(State, root);
            if (parent != null && !parents.Contains(parent)) parents.Add(parent);
        }
        return parents;
    }
}

public sealed class ChildrenSelector(IMatchState state, ITargetsSelector parent) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        parent.SelectActor(entities, UnitSelectionType.Any) is { } actor ? new OrderedSet<IEntity>(actor.GetChildrenUnits(State)) : [];
}
