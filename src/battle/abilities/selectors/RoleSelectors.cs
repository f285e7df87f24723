/*
 * Turns the entities that an event carries into lists of targets. The selectors for one role
 * derive from RoleSelector, whose sealed Select and Collect both go through GetEntity, so a
 * subclass only says which field to read. The others override Select themselves, because they may
 * yield nothing or several entities, and some of them ask the match state when the event has no
 * answer. They hold no data of their own between calls.
 */
namespace KalnBattle;

// Selectors of the entities in an event. Those for a single entity return null in their list when it is missing.

public abstract class RoleSelector(IMatchState state) : TargetsSelector(state)
{
    /// <summary>
    /// The list has exactly one item even when the role is empty, so a count of 1 does not prove
    /// that there is an entity; check the item for null.
    /// </summary>
    public sealed override List<IEntity> Select(in AbilityEntities entities = default) => [GetEntity(entities)!];
    public sealed override void Collect(List<IEntity> selected, in AbilityEntities entities) => selected.Add(GetEntity(entities)!);

    protected abstract IEntity? GetEntity(in AbilityEntities entities);
}

public sealed class ActorSelector(IMatchState state) : RoleSelector(state)
{
    protected override IEntity? GetEntity(in AbilityEntities entities) => entities.Actor;
}

public sealed class CasterSelector(IMatchState state) : RoleSelector(state)
{
    protected override IEntity GetEntity(in AbilityEntities entities) => entities.Caster;
}

public sealed class OwnerSelector(IMatchState state) : RoleSelector(state)
{
    protected override IEntity GetEntity(in AbilityEntities entities) => entities.Owner;
}

public class TargetSelector(IMatchState state) : RoleSelector(state)
{
    protected override IEntity GetEntity(in AbilityEntities entities) => entities.Target;
}

public sealed class EffectSelector(IMatchState state) : RoleSelector(state)
{
    protected override IEntity GetEntity(in AbilityEntities entities) => entities.Effect;
}

public sealed class ActiveTargetSelector(IMatchState state) : RoleSelector(state)
{
    /// <summary>
    /// An event without an active target falls back to its general target, so this differs from
    /// TargetSelector only while ActiveTarget is set.
    /// </summary>
    protected override IEntity GetEntity(in AbilityEntities entities) => entities.ActiveTarget ?? entities.Target;
}

public sealed class PreviousActiveTargetSelector(IMatchState state) : TargetsSelector(state)
{
    /// <summary>
    /// A missing entity gives an empty list here, not a list with null, which is why this does not
    /// derive from RoleSelector.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        entities.PreviousActiveTarget != null ? [entities.PreviousActiveTarget] : [];
}

/// <summary>The caster's tiles in the event, or else its current ones.</summary>
public sealed class CasterTileSelector(IMatchState state) : TargetsSelector(state)
{
    /// <summary>
    /// The first source that is not null wins: the list, the single tile, then the board. An empty
    /// CasterTiles list therefore ends the search with no tiles.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        entities.CasterTiles != null ? [.. entities.CasterTiles]
        : entities.CasterTile != null ? [entities.CasterTile]
        : entities.Caster?.GetTiles(State) ?? [];
}

/// <summary>The caster's tiles in the event only.</summary>
public sealed class CasterBossPlatformSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => entities.CasterTiles ?? [];
}

/// <summary>The target's tiles in the event, or else its current ones.</summary>
public sealed class TargetTilesSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        entities.TargetTiles ?? (entities.TargetTile != null ? [entities.TargetTile] : entities.Target?.GetTiles(State) ?? []);
}

/// <summary>The player whose turn it is.</summary>
public sealed class CurrentPlayerSelector(IMatchState state) : TargetsSelector(state)
{
    /// <summary>
    /// Reads nothing from the event, so it also works with default entities.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities entities = default) => State.GetCurrentPlayer() is { } player ? [player] : [];
}
