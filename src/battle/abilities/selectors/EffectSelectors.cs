/*
 * Turns an ability's context into entities by running the selectors passed in at construction and
 * then following the ids and components of what they return, mostly through lookups in the match
 * state. These classes keep no results between calls, so a selection reflects the state at the
 * moment it is made. Ids that no longer resolve are dropped rather than returned as null, so a
 * result can be shorter than its input. Duplicates are not removed. The two selectors that extend
 * CollectingSelector work differently: they append to a list owned by the caller and filter their
 * own part of it in place.
 */
using KalnCore;

namespace KalnBattle;

// Selectors of effects and their entities, and of players and their machines.

/// <summary>The entity whose ability or effect added each of the effects.</summary>
public sealed class EffectSourceSelector(IMatchState state, ITargetsSelector effectSelector) : TargetsSelector(state)
{
    /// <summary>
    /// Null entries are skipped, but any other entity must carry an EffectComponent because it is
    /// read without a check. Two effects from the same source yield that source twice.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var sources = new List<IEntity>();
        foreach (var effect in effectSelector.Select(entities))
            if (effect != null && State.Get(effect.GetComponent<EffectComponent>().SourceUnitId) is { } source)
                sources.Add(source);
        return sources;
    }
}

/// <summary>The targets of the effects, once for each effect.</summary>
public sealed class EffectTargetSelector(IMatchState state, ITargetsSelector effectSelector) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var targets = new List<IEntity>();
        foreach (var effect in effectSelector.Select(entities))
        {
            if (effect == null) continue;
            // Targets are flattened in effect order. If one effect targets A and B and the next
            // targets B, the result is A, B, B.
            foreach (var id in effect.GetComponent<EffectComponent>().TargetIds)
                if (State.Get(id) is { } target)
                    targets.Add(target);
        }
        return targets;
    }
}

/// <summary>
/// The owner of each effect that has not been removed. Unlike the source and target selectors
/// above, this one tolerates entities without an EffectComponent and passes over them.
/// </summary>
public sealed class OwnerOfEffectSelector(IMatchState state, ITargetsSelector effectSelector) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var owners = new List<IEntity>();
        foreach (var entity in effectSelector.SelectEffects(entities))
            if (entity.TryGetComponent(out EffectComponent? effect) && !effect.Removed && State.Get(effect.OwnerId) is { } owner)
                owners.Add(owner);
        return owners;
    }
}

/// <summary>The first effect of the type that each of the entities owns.</summary>
public sealed class EffectWithTypeSelector(IMatchState state, ITargetsSelector effectOwner, EffectType effectType) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var effects = new List<IEntity>();
        // Entities that lack an EffectsOwnedComponent are passed over before the lookup. An owner
        // contributes at most one effect, so the result is never longer than the list of owners.
        foreach (var owner in effectOwner.Select(entities))
            if (owner != null && owner.HasComponent<EffectsOwnedComponent>() && owner.GetOwnedEffect(State, effectType) is { } effect)
                effects.Add(effect);
        return effects;
    }
}

/// <summary>All effects of the type that were added by an ability or effect of the entity.</summary>
public sealed class EffectsFromUnitSourceSelector(IMatchState state, ITargetsSelector effectOwner, EffectType effectType) : TargetsSelector(state)
{
    /// <summary>
    /// Only the first selected entity counts as the source. With no entity, or a null lookup
    /// result, the list is empty.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        effectOwner.SelectFirst(entities)?.GetEffectsBySourceUnit(State, effectType) ?? [];
}

/// <summary>The effects that bond the entities to the other entity.</summary>
public sealed class BondEffectSelector(
    IMatchState state, ITargetsSelector selector, EffectType effectType, ITargetsSelector bondedEntity, UnitSelectionType unitSelectionType)
    : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var effects = new List<IEntity>();
        // The other end of the bond is resolved once, before the loop. Without it no bond can
        // match, so the owners are not even selected. The selection type applies to this end only.
        if (bondedEntity.SelectUnit(entities, unitSelectionType) is not { } bonded) return effects;
        foreach (var owner in selector.Select(entities))
            if (owner != null && owner.HasComponent<EffectsOwnedComponent>() && owner.TryGetBondEffect(State, effectType, bonded) is { } effect)
                effects.Add(effect);
        return effects;
    }
}

/// <summary>The entity at the other end of the first bond.</summary>
public sealed class SelectBondedEntityFromEffectSelector(IMatchState state, ITargetsSelector effect) : TargetsSelector(state)
{
    /// <summary>
    /// Only the first effect is examined. If it is null, has no bond, or its bonded entity can't be
    /// found, the result is empty even when a later effect has a valid bond.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        effect.SelectEffects(entities) is [{ } first, ..] && first.TryGetComponent(out BondComponent? bond) && State.Get(bond.BondedEntityId) is { } bonded
            ? [bonded]
            : [];
}

/// <summary>The units to which enhancements apply, once for each enhancement.</summary>
public sealed class EnhancementTargetSelector(IMatchState state, ITargetsSelector enhancementEnvironmentAbilityEntity) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var units = new List<IEntity>();
        foreach (var entity in enhancementEnvironmentAbilityEntity.Select(entities))
        {
            if (entity == null || !entity.TryGetComponent(out EnhancementComponent? enhancement)) continue;
            // Targets name unit configurations, not single units, so the whole unit pool is
            // searched for each one and every match is added. Two enhancements for a configuration
            // with three units in the pool give six entries.
            foreach (var (configId, _) in enhancement.Targets)
                foreach (var unit in State.GetPool(EntityPool.AllUnits))
                    if ((UnitConfigId)unit.GetUnitId() == configId)
                        units.Add(unit);
        }
        return units;
    }
}

/// <summary>The entities that own, or are affected by, an effect of one of the types. As a condition it tells whether there are any.</summary>
public sealed class EntitiesWithEffectsSelector(IMatchState state, IEffectsQuery effectsQuery, ITargetsSelector selector, EffectType[] effectTypes)
    : CollectingSelector(state), IAbilityTrigger
{
    public override void Collect(List<IEntity> selected, in AbilityEntities entities)
    {
        // Entries before start belong to the caller and must stay untouched. If the list holds 2
        // entries and the selector appends A, B, C, of which A and C match, A stays at index 2, C
        // moves to 3 and end becomes 4.
        int start = selected.Count, end = start;
        selector.Collect(selected, entities);
        // Since end never passes i, a kept entity can't overwrite one that is still unread. Null
        // entries are dropped here.
        for (int i = start; i < selected.Count; i++)
            if (selected[i] is { } entity && entity.HasOneOfEffects(effectsQuery, effectTypes, onlyActive: false))
                selected[end++] = entity;
        // Cuts off the leftovers behind the kept entities, which would otherwise remain as
        // duplicates or rejected entries.
        selected.Truncate(end);
    }

    /// <summary>
    /// The trigger type plays no part; only the number of matching entities decides.
    /// </summary>
    public bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => Count(entities) > 0;
}

/// <summary>The entities that <see cref="EntitiesWithEffectsSelector"/> does not select.</summary>
public sealed class EntitiesWithoutEffectsSelector(IMatchState state, IEffectsQuery effectsQuery, ITargetsSelector selector, EffectType[] effectTypes)
    : CollectingSelector(state), IAbilityTrigger
{
    /// <summary>
    /// Filters in place like its counterpart, with the test inverted. Null entries are dropped here
    /// too, so they appear in neither selector's result.
    /// </summary>
    public override void Collect(List<IEntity> selected, in AbilityEntities entities)
    {
        int start = selected.Count, end = start;
        selector.Collect(selected, entities);
        for (int i = start; i < selected.Count; i++)
            if (selected[i] is { } entity && !entity.HasOneOfEffects(effectsQuery, effectTypes, onlyActive: false))
                selected[end++] = entity;
        selected.Truncate(end);
    }

    /// <summary>
    /// True once a single entity lacks all the types, so it is not the negation of the
    /// counterpart's condition: with one affected and one unaffected entity, both are true. With no
    /// entities, both are false.
    /// </summary>
    public bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => Count(entities) > 0;
}

/// <summary>The entities that no effect of the types affects, even if they own one.</summary>
public sealed class EntitiesIsNotTargetOfEffectSelector(IMatchState state, IEffectsQuery effectsQuery, ITargetsSelector selector, EffectType[] effectTypes)
    : TargetsSelector(state)
{
    /// <summary>
    /// FindAll builds a new list, which matters because an inner selector may return a list it
    /// stores, as EntitiesSelector does.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        selector.Select(entities).FindAll(entity => entity != null && !effectsQuery.IsTargetOfOneOfEffects(entity, effectTypes, onlyActive: false));
}

// Players

public sealed class EnvironmentPlayerSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        State.GetPlayerOfType(PlayerType.Environment) is { } player ? [player] : [];
}

/// <summary>
/// Yields at most one player, whereas PlayersByTeamSelector returns all players of the team.
/// </summary>
public sealed class FirstPlayerOfTeamSelector(IMatchState state, TeamId teamId) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => State.GetPlayer(teamId) is { } player ? [player] : [];
}

/// <summary>The players of a team, or of the team of an entity's first owner.</summary>
public sealed class PlayersByTeamSelector : TargetsSelector
{
    private readonly TeamId _teamId;
    /// <summary>
    /// Null when the team was fixed at construction; otherwise it takes precedence and _teamId is
    /// left unset.
    /// </summary>
    private readonly ITargetsSelector? _referenceEntity;

    public PlayersByTeamSelector(IMatchState state, TeamId teamId) : base(state) => _teamId = teamId;
    public PlayersByTeamSelector(IMatchState state, ITargetsSelector referenceEntity) : base(state) => _referenceEntity = referenceEntity;

    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var team = _teamId;
        if (_referenceEntity != null)
        {
            // A missing reference must end here, or the unset _teamId would be used as the team.
            if (_referenceEntity.SelectFirst(entities) is not { } reference) return [];
            team = reference.GetOriginalTeamId(State);
        }
        return State.GetPlayers().FindAll(player => player.GetComponent<PlayerComponent>().TeamId == team);
    }
}

/// <summary>The machines of the friends or enemies of the reference unit's first owner.</summary>
public sealed class MachineFromPlayerSelector(IMatchState state, IBattleQuery query, ITargetsSelector referenceUnit, bool friendly) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        // Friend and enemy are judged from the original player, and without one there is no side
        // to compare with, so nothing is selected.
        if (referenceUnit.SelectActor(entities, UnitSelectionType.Any).GetOriginalPlayer(State) is not { } player) return [];
        return friendly ? query.GetFriendlyMachines(player.Id) : query.GetEnemyMachines(player.Id);
    }
}

/// <summary>The player who owns the territory.</summary>
public sealed class TerritoryOwnerSelector(IMatchState state, ITargetsSelector tile) : TargetsSelector(state)
{
    /// <summary>
    /// Empty when there is no tile or when the stored owner id resolves to no entity.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        tile.SelectTile(entities) is { } selected && State.Get(selected.GetComponent<TileComponent>().TerritoryOwnedByPlayerId) is { } owner ? [owner] : [];
}
