#nullable disable annotations // nothing found is null
using KalnCore;

namespace KalnBattle;

/// <summary>
/// The base of all selectors; a new one only selects. They are joined with <c>&amp;</c> (what both select), <c>+</c>
/// (both, with repeats), <c>-</c> (the left without the right) and <see cref="Otherwise"/>.
/// </summary>
/// <param name="state">The match that it reads.</param>
public abstract class TargetsSelector(IMatchState state) : ITargetsSelector
{
    protected readonly IMatchState State = state;

    // A selector that says what it returns saves a pass over its list, and hands out the list itself. A list said to
    // be of units is not filtered by the selection type either.
    public virtual bool ReturnsOnlyTiles => false;
    public virtual bool ReturnsOnlyUnits => false;
    public virtual bool ReturnsOnlyActors => false;
    public virtual bool ReturnsOnlyUnique => false;

    public abstract List<IEntity> Select(in AbilityEntities entities = default);

    public IEntity SelectFirst(in AbilityEntities entities = default)
    {
        foreach (var entity in Select(entities))
            if (entity != null)
                return entity;
        return null;
    }

    public int Count(in AbilityEntities entities = default) => Select(entities).Count;

    public List<IEntity> SelectAllUnits(
        in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        ReturnsOnlyUnits ? Select(entities) : AddUnits(Select(entities), new List<IEntity>(), selectionType);

    public List<IEntity> SelectUniqueUnits(
        in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        ReturnsOnlyUnits && ReturnsOnlyUnique ? Select(entities) : AddUnits(Select(entities), new OrderedSet<IEntity>(), selectionType);

    public List<IEntity> SelectAllActors(
        in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        ReturnsOnlyActors ? Select(entities) : AddActors(Select(entities), new List<IEntity>(), selectionType);

    public List<IEntity> SelectUniqueActors(
        in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        ReturnsOnlyActors && ReturnsOnlyUnique ? Select(entities) : AddActors(Select(entities), new OrderedSet<IEntity>(), selectionType);

    public IEntity SelectUnit(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable)
    {
        foreach (var entity in Select(entities))
            if (ToUnit(entity, selectionType) is { } unit)
                return unit;
        return null;
    }

    public IEntity SelectActor(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable)
    {
        foreach (var entity in Select(entities))
        {
            if (ToUnit(entity, selectionType) is { } unit) return unit;
            if (entity.IsMachine()) return entity;
        }
        return null;
    }

    public IEntity SelectMachine(
        in AbilityEntities entities = default, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable)
    {
        foreach (var entity in Select(entities))
            if (entity.IsMachine())
                return entity;
        return null;
    }

    public List<IEntity> SelectTiles(in AbilityEntities entities = default) =>
        ReturnsOnlyTiles ? Select(entities) : AddTiles(Select(entities), new List<IEntity>());

    public List<IEntity> SelectUniqueTiles(in AbilityEntities entities = default) =>
        ReturnsOnlyTiles && ReturnsOnlyUnique ? Select(entities) : AddTiles(Select(entities), new OrderedSet<IEntity>());

    public IEntity SelectTile(in AbilityEntities entities = default)
    {
        foreach (var entity in Select(entities))
        {
            if (entity.IsTile()) return entity;
            if (entity != null && (entity.IsUnit() || entity.IsUnitFoot()) && entity.GetMainTile(State) is { } tile) return tile;
        }
        return null;
    }

    public List<IEntity> SelectEffects(in AbilityEntities entities = default)
    {
        var effects = new OrderedSet<IEntity>();
        foreach (var entity in Select(entities))
        {
            if (entity == null) continue;
            var owner = entity.IsUnitFoot() ? entity.GetUnit(State) : entity;
            if (owner == null) continue;
            if (owner.IsEffect()) effects.Add(owner);
            else if (owner.TryGetComponent(out EffectsOwnedComponent owned))
                foreach (var id in owned.ActiveEffectIds)
                    effects.Add(State.Get(id));
        }
        return effects;
    }

    public static TargetsSelector operator &(TargetsSelector left, ITargetsSelector right) =>
        new CombinedSelector(left.State, left, right, CombinationType.Intersection);

    public static TargetsSelector operator +(TargetsSelector left, ITargetsSelector right) => left.And(right);

    public static TargetsSelector operator -(TargetsSelector left, ITargetsSelector right) =>
        new CombinedSelector(left.State, left, right, CombinationType.Exclusion);

    /// <summary>All that both select, with repeats.</summary>
    public TargetsSelector And(ITargetsSelector right) => new CombinedSelector(State, this, right, CombinationType.Union);

    /// <summary>What the other selects where this one selects nothing.</summary>
    public TargetsSelector Otherwise(ITargetsSelector right) => new OtherwiseSelector(State, this, right);

    IEntity ToUnit(IEntity entity, UnitSelectionType selectionType)
    {
        var unit = entity.GetUnit(State);
        return unit.MatchesUnitSelectionType(selectionType, State) ? unit : null;
    }

    List<IEntity> AddUnits(List<IEntity> selected, List<IEntity> units, UnitSelectionType selectionType)
    {
        foreach (var entity in selected)
            if (ToUnit(entity, selectionType) is { } unit)
                Add(units, unit);
        return units;
    }

    List<IEntity> AddActors(List<IEntity> selected, List<IEntity> actors, UnitSelectionType selectionType)
    {
        foreach (var entity in selected)
        {
            if (ToUnit(entity, selectionType) is { } unit) Add(actors, unit);
            if (entity.IsMachine()) Add(actors, entity);
        }
        return actors;
    }

    List<IEntity> AddTiles(List<IEntity> selected, List<IEntity> tiles)
    {
        foreach (var entity in selected)
        {
            if (entity == null) continue;
            if (entity.IsTile()) Add(tiles, entity);
            else if (entity.IsUnit() || entity.IsUnitFoot())
                foreach (var tile in entity.GetTiles(State))
                    Add(tiles, tile);
        }
        return tiles;
    }

    // An ordered set keeps its rule only when it is called as such.
    static void Add(List<IEntity> list, IEntity entity)
    {
        if (list is OrderedSet<IEntity> set) set.Add(entity);
        else list.Add(entity);
    }
}

public sealed class CombinedSelector(
    IMatchState state, ITargetsSelector leftSelector, ITargetsSelector rightSelector, CombinationType combinationType) : TargetsSelector(state)
{
    public override bool ReturnsOnlyTiles => leftSelector.ReturnsOnlyTiles && rightSelector.ReturnsOnlyTiles;

    /// <summary>Asks both sides, whatever the first finds: either may draw random numbers.</summary>
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var left = leftSelector.Select(entities);
        var right = rightSelector.Select(entities);
        if (combinationType == CombinationType.Union)
        {
            var union = new List<IEntity>(left.Count + right.Count);
            union.AddRange(left);
            union.AddRange(right);
            return union;
        }

        bool keep = combinationType switch
        {
            CombinationType.Intersection => true,
            CombinationType.Exclusion => false,
            _ => throw new ArgumentOutOfRangeException(nameof(combinationType), combinationType, null),
        };
        var selected = new List<IEntity>();
        foreach (var entity in left)
            if (Contains(right, entity) == keep)
                selected.Add(entity);
        return selected;
    }

    static bool Contains(List<IEntity> entities, IEntity entity)
    {
        foreach (var other in entities)
            if (other?.Id == entity?.Id)
                return true;
        return false;
    }
}

public sealed class OtherwiseSelector(IMatchState state, ITargetsSelector leftSelector, ITargetsSelector rightSelector) : TargetsSelector(state)
{
    /// <summary>A list that holds nothing but an absent entity counts as a selection.</summary>
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var left = leftSelector.Select(entities);
        return left.Count > 0 ? left : rightSelector.Select(entities);
    }
}
