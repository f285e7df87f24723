/*
 * Resolves which entities an ability refers to and converts them to the kind that a caller wants:
 * units, actors, tiles or effects. Subclasses supply the raw entities through Select or Collect,
 * and the base class converts, filters and removes repeats. Collect appends to a list of the
 * caller, which lets nested selectors share one pooled list instead of building a new one at each
 * level. The operators build a CombinedSelector, which merges or filters two selections in place,
 * while Otherwise builds a fallback that is consulted only when the first selection is empty.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>
/// Base of all selectors; a subclass only has to select. Selectors are combined with <c>&amp;</c> (the entities in both), <c>+</c> (all entities, with
/// repeats), <c>-</c> (the left ones without the right ones) and <see cref="Otherwise"/>.
/// </summary>
/// <param name="state">The match from which the selector reads.</param>
public abstract class TargetsSelector(IMatchState state) : ITargetsSelector
{
    protected readonly IMatchState State = state;

    // Whether all selected entities are tiles, or all are units. Then their list can be returned directly, without a conversion. Units are not filtered by the selection type then, either.
    public virtual bool ReturnsOnlyTiles => false;
    public virtual bool ReturnsOnlyUnits => false;
    /// <summary>
    /// When this is true, the selected list is handed out as it is, without applying the selection
    /// type.
    /// </summary>
    public virtual bool ReturnsOnlyActors => false;
    /// <summary>
    /// A promise by the subclass that nothing here verifies. When it is true together with the
    /// matching kind, the removal of repeats is skipped, so a wrong true lets duplicates through.
    /// </summary>
    public virtual bool ReturnsOnlyUnique => false;

    /// <summary>
    /// The returned list may go straight to a caller of SelectAllUnits or SelectTiles, so a
    /// subclass that returns a list it keeps would share that list with them.
    /// </summary>
    public abstract List<IEntity> Select(in AbilityEntities entities = default);
    /// <summary>
    /// Must only append. Callers remember the old length and treat everything before it as
    /// belonging to someone else.
    /// </summary>
    public virtual void Collect(List<IEntity> selected, in AbilityEntities entities) => selected.AddRange(Select(entities));

    public IEntity? SelectFirst(in AbilityEntities entities = default)
    {
        // The whole selection is collected even though one entity is enough, and null entries are
        // passed over.
        using var selected = CollectAll(entities);
        foreach (var entity in selected)
            if (entity != null)
                return entity;
        return null;
    }

    public int Count(in AbilityEntities entities = default)
    {
        using var selected = CollectAll(entities);
        // Counts raw entries without conversion, so repeats and nulls are included: A, A and null
        // give 3.
        return selected.Count;
    }

    public List<IEntity> SelectAllUnits(
        in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        ReturnsOnlyUnits ? Select(entities) : SelectUnits(entities, selectionType, unique: false);

    public List<IEntity> SelectUniqueUnits(
        in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        ReturnsOnlyUnits && ReturnsOnlyUnique ? Select(entities) : SelectUnits(entities, selectionType, unique: true);

    public List<IEntity> SelectAllActors(
        in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        ReturnsOnlyActors ? Select(entities) : SelectActors(entities, selectionType, unique: false);

    public List<IEntity> SelectUniqueActors(
        in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        ReturnsOnlyActors && ReturnsOnlyUnique ? Select(entities) : SelectActors(entities, selectionType, unique: true);

    /// <summary>
    /// Appends the selection, then compacts the new part in place. If the list holds X and the
    /// selector adds A, a foot of A, and B, a unique collection leaves X, A, B. Repeats are looked
    /// for only in the new part, so a unit that the caller already had can appear again.
    /// </summary>
    public void CollectUnits(List<IEntity> units, in AbilityEntities entities, UnitSelectionType selectionType, bool unique)
    {
        int start = units.Count;
        Collect(units, entities);
        if (ReturnsOnlyUnits && (!unique || ReturnsOnlyUnique)) return;
        // The write position never passes the read position, so no entry is overwritten before it
        // has been read. Truncate then drops what is left behind it.
        int end = start;
        for (int i = start; i < units.Count; i++)
            if (ToUnit(units[i], selectionType) is { } unit && !(unique && Contains(units, start, end, unit)))
                units[end++] = unit;
        units.Truncate(end);
    }

    /// <summary>
    /// Works like CollectUnits, except that machines are kept as they are instead of being resolved
    /// to a unit.
    /// </summary>
    public void CollectActors(List<IEntity> actors, in AbilityEntities entities, UnitSelectionType selectionType, bool unique)
    {
        int start = actors.Count;
        Collect(actors, entities);
        if (ReturnsOnlyActors && (!unique || ReturnsOnlyUnique)) return;
        int end = start;
        for (int i = start; i < actors.Count; i++)
            if (ToActor(actors[i], selectionType) is { } actor && !(unique && Contains(actors, start, end, actor)))
                actors[end++] = actor;
        actors.Truncate(end);
    }

    public IEntity? SelectUnit(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable)
    {
        // Collecting into a pooled list avoids creating one for a single result. The first entity
        // that converts and matches wins, so the order of the selector matters.
        using var selected = CollectAll(entities);
        foreach (var entity in selected)
            if (ToUnit(entity, selectionType) is { } unit)
                return unit;
        return null;
    }

    public IEntity? SelectActor(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable)
    {
        using var selected = CollectAll(entities);
        foreach (var entity in selected)
            if (ToActor(entity, selectionType) is { } actor)
                return actor;
        return null;
    }

    public IEntity? SelectMachine(
        in AbilityEntities entities = default, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable)
    {
        using var selected = CollectAll(entities);
        foreach (var entity in selected)
            if (entity.IsMachine())
                return entity;
        return null;
    }

    public List<IEntity> SelectTiles(in AbilityEntities entities = default)
    {
        if (ReturnsOnlyTiles) return Select(entities);
        using var tiles = ListPool<IEntity>.GetDisposable();
        CollectTiles(tiles, entities);
        // Copies the tiles, because the pooled list is given back when the method ends and must
        // not leave it.
        return [.. tiles];
    }

    public List<IEntity> SelectUniqueTiles(in AbilityEntities entities = default)
    {
        if (ReturnsOnlyTiles && ReturnsOnlyUnique) return Select(entities);
        using var tiles = ListPool<IEntity>.GetDisposable();
        CollectTiles(tiles, entities);
        // The set drops repeated tiles, which arise, for example, when a unit is selected together
        // with one of its feet.
        return new OrderedSet<IEntity>(tiles);
    }

    public void CollectTiles(List<IEntity> tiles, in AbilityEntities entities)
    {
        if (ReturnsOnlyTiles)
        {
            Collect(tiles, entities);
            return;
        }
        using var selected = CollectAll(entities);
        // Tiles are kept, and a unit or a foot is replaced by the tiles it adds, so one entity can
        // give several. Null entries and other kinds of entities add nothing.
        foreach (var entity in selected)
            if (entity.IsTile()) tiles.Add(entity);
            else if (entity != null && (entity.IsUnit() || entity.IsUnitFoot())) entity.AddTilesTo(tiles, State);
    }

    public IEntity? SelectTile(in AbilityEntities entities = default)
    {
        using var selected = CollectAll(entities);
        foreach (var entity in selected)
        {
            if (entity.IsTile()) return entity;
            // Unlike CollectTiles, this takes only the main tile of a unit. A unit without one is
            // passed over and the search goes on.
            if (entity != null && (entity.IsUnit() || entity.IsUnitFoot()) && entity.GetMainTile(State) is { } tile) return tile;
        }
        return null;
    }

    public List<IEntity> SelectEffects(in AbilityEntities entities = default)
    {
        // A set, because a unit selected through two of its feet would otherwise list its effects
        // twice.
        var effects = new OrderedSet<IEntity>();
        using var selected = CollectAll(entities);
        foreach (var entity in selected)
        {
            if (entity == null) continue;
            // A foot stands for its unit, which is the one whose effects are wanted.
            var owner = entity.IsUnitFoot() ? entity.GetUnit(State) : entity;
            if (owner == null) continue;
            // An effect that was selected itself is returned directly; any other entity
            // contributes the active effects it owns.
            if (owner.IsEffect()) effects.Add(owner);
            else if (owner.TryGetComponent(out EffectsOwnedComponent? owned))
                foreach (var id in owned.ActiveEffectIds)
                    effects.Add(State.Get(id));
        }
        return effects;
    }

    /// <summary>
    /// The combined selector reads from the match of the left operand.
    /// </summary>
    public static TargetsSelector operator &(TargetsSelector left, ITargetsSelector right) =>
        new CombinedSelector(left.State, left, right, CombinationType.Intersection);

    public static TargetsSelector operator +(TargetsSelector left, ITargetsSelector right) => left.And(right);

    public static TargetsSelector operator -(TargetsSelector left, ITargetsSelector right) =>
        new CombinedSelector(left.State, left, right, CombinationType.Exclusion);

    /// <summary>The entities of both selectors, with repeats.</summary>
    public TargetsSelector And(ITargetsSelector right) => new CombinedSelector(State, this, right, CombinationType.Union);

    /// <summary>The entities of this selector, or those of the other one when this one selects none.</summary>
    public TargetsSelector Otherwise(ITargetsSelector right) => new OtherwiseSelector(State, this, right);

    /// <summary>
    /// The caller owns the returned list and must dispose it, hence the using at each call.
    /// </summary>
    private DisposableList<IEntity> CollectAll(in AbilityEntities entities)
    {
        var selected = ListPool<IEntity>.GetDisposable();
        Collect(selected, entities);
        return selected;
    }

    private List<IEntity> SelectUnits(in AbilityEntities entities, UnitSelectionType selectionType, bool unique)
    {
        using var units = ListPool<IEntity>.GetDisposable();
        CollectUnits(units, entities, selectionType, unique);
        return [.. units];
    }

    private List<IEntity> SelectActors(in AbilityEntities entities, UnitSelectionType selectionType, bool unique)
    {
        using var actors = ListPool<IEntity>.GetDisposable();
        CollectActors(actors, entities, selectionType, unique);
        return [.. actors];
    }

    /// <summary>
    /// Resolves an entity to its unit first and tests the unit afterwards, so a foot is judged by
    /// the state of its unit. Null means that there is no matching unit.
    /// </summary>
    private IEntity? ToUnit(IEntity entity, UnitSelectionType selectionType)
    {
        var unit = entity.GetUnit(State);
        return unit.MatchesUnitSelectionType(selectionType, State) ? unit : null;
    }

    /// <summary>
    /// Machines are returned before the selection type is looked at, so it only restricts units.
    /// </summary>
    private IEntity? ToActor(IEntity entity, UnitSelectionType selectionType) => entity.IsMachine() ? entity : ToUnit(entity, selectionType);

    /// <summary>Whether a part of the list contains the entity. The lists are short, so a search is faster than building a set.</summary>
    protected static bool Contains(List<IEntity> entities, int start, int end, IEntity entity)
    {
        // Compares by id, with the end excluded. Two null entries count as equal.
        for (int i = start; i < end; i++)
            if (entities[i]?.Id == entity?.Id)
                return true;
        return false;
    }
}

/// <summary>
/// Base of frequently used selectors, which only create a list when one is requested. Selectors that filter others let these add to the caller's list, move the
/// entities to keep to the front of their part, and remove the rest.
/// </summary>
public abstract class CollectingSelector(IMatchState state) : TargetsSelector(state)
{
    /// <summary>
    /// Sealed, and a copy, because the pooled list must not outlive this call.
    /// </summary>
    public sealed override List<IEntity> Select(in AbilityEntities entities = default)
    {
        using var selected = ListPool<IEntity>.GetDisposable();
        Collect(selected, entities);
        return [.. selected];
    }

    /// <summary>
    /// Declared abstract again to force an implementation: the inherited Collect calls Select,
    /// which here calls Collect, so the two would call each other without end.
    /// </summary>
    public abstract override void Collect(List<IEntity> selected, in AbilityEntities entities);
}

public sealed class CombinedSelector(
    IMatchState state, ITargetsSelector leftSelector, ITargetsSelector rightSelector, CombinationType combinationType) : CollectingSelector(state)
{
    public override bool ReturnsOnlyTiles => leftSelector.ReturnsOnlyTiles && rightSelector.ReturnsOnlyTiles;

    /// <summary>Both sides always select, whatever the first one finds, because either may draw random numbers.</summary>
    public override void Collect(List<IEntity> selected, in AbilityEntities entities)
    {
        // Entries before this position belong to the caller and are neither tested nor moved.
        int start = selected.Count;
        leftSelector.Collect(selected, entities);
        if (combinationType == CombinationType.Union)
        {
            rightSelector.Collect(selected, entities);
            return;
        }

        // The wanted answer to whether the right side contains an entity. With A, B, C on the left
        // and B on the right, true leaves B and false leaves A and C.
        bool keep = combinationType switch
        {
            CombinationType.Intersection => true,
            CombinationType.Exclusion => false,
            _ => throw new ArgumentOutOfRangeException(nameof(combinationType), combinationType, null),
        };
        using var right = ListPool<IEntity>.GetDisposable();
        rightSelector.Collect(right, entities);
        int end = start;
        // Repeats on the left survive, because each entry is tested only against the right side.
        for (int i = start; i < selected.Count; i++)
            if (Contains(right, 0, right.Count, selected[i]) == keep)
                selected[end++] = selected[i];
        selected.Truncate(end);
    }
}

public sealed class OtherwiseSelector(IMatchState state, ITargetsSelector leftSelector, ITargetsSelector rightSelector) : TargetsSelector(state)
{
    /// <summary>A list with a single null entity counts as a selection.</summary>
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var left = leftSelector.Select(entities);
        // The right selector runs only when the left one is empty, so any random numbers it would
        // draw are not drawn otherwise.
        return left.Count > 0 ? left : rightSelector.Select(entities);
    }
}
