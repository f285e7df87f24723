/*
 * Answers which effects in play target, belong to or come from an entity. The queries by target
 * and by source scan the PlayingEffects pool afresh on each call and test the EffectComponent of
 * its entries, so nothing is cached here. IsOwnerOfOneOfEffects instead follows the ids stored on
 * the entity itself. Matches that are returned go through GetEffectWithTargetEntry, which joins
 * the component with its definition from the effects database.
 */
using KalnCore;

namespace KalnBattle;

/// <inheritdoc/>
public sealed class EffectsQuery(IMatchState state, IEffectsDatabase effectsDatabase) : IEffectsQuery
{
    public IEffect GetEffect(EffectType effectType) => effectsDatabase.GetEffect(effectType);

    public List<EffectWithTarget> GetActiveEffectsWithTargets(IEntity? owner = null) => GetEffectsWithTargets(owner, onlyActive: true);

    /// <summary>
    /// A null owner stands for any owner. An effect with empty TargetIds is left out even when it
    /// is active, whereas GetEffectsBySourceEntity would still report it.
    /// </summary>
    public List<EffectWithTarget> GetEffectsWithTargets(IEntity? owner, bool onlyActive)
    {
        var found = new List<EffectWithTarget>();
        foreach (var effect in state.GetPool(EntityPool.PlayingEffects))
        {
            var component = effect.GetComponent<EffectComponent>();
            if (component.TargetIds.Count > 0 && (component.IsActive || !onlyActive) && (owner == null || component.OwnerId == owner.Id))
                found.Add(GetEffectWithTargetEntry(effect, component));
        }
        return found;
    }

    /// <summary>
    /// Inactive effects count too unless onlyActive is set.
    /// </summary>
    public bool IsEffectTarget(IEntity target, EffectType effectType, bool onlyActive = false)
    {
        foreach (var effect in state.GetPool(EntityPool.PlayingEffects))
        {
            var component = effect.GetComponent<EffectComponent>();
            if (component.EffectType == effectType && (component.IsActive || !onlyActive) && component.TargetIds.Contains(target.Id)) return true;
        }
        return false;
    }

    public bool IsTargetOfOneOfEffects(IEntity target, ICollection<EffectType> effectTypes, bool onlyActive = false)
    {
        foreach (var effect in state.GetPool(EntityPool.PlayingEffects))
        {
            var component = effect.GetComponent<EffectComponent>();
            if ((component.IsActive || !onlyActive) && component.TargetIds.Contains(target.Id) && effectTypes.Contains(component.EffectType)) return true;
        }
        return false;
    }

    public bool IsOwnerOfOneOfEffects(IEntity entity, ICollection<EffectType> effectTypes, bool onlyActive = false)
    {
        foreach (var id in entity.GetComponent<EffectsOwnedComponent>().ActiveEffectIds)
        {
            // Every id in the list has to resolve in the state, because a null result is not
            // handled here.
            var component = state.Get(id)!.GetComponent<EffectComponent>();
            // Presence in ActiveEffectIds is not enough when onlyActive is set: the component's
            // own IsActive decides.
            if ((component.IsActive || !onlyActive) && effectTypes.Contains(component.EffectType)) return true;
        }
        return false;
    }

    /// <summary>
    /// Returns the first match in pool order, whether active or not, and null if there is none.
    /// </summary>
    public EffectWithTarget? GetEffectTargetingEntity(IEntity entity, EffectType effectType)
    {
        foreach (var effect in state.GetPool(EntityPool.PlayingEffects))
        {
            var component = effect.GetComponent<EffectComponent>();
            if (component.EffectType == effectType && component.TargetIds.Contains(entity.Id)) return GetEffectWithTargetEntry(effect, component);
        }
        return null;
    }

    public OrderedSet<EffectWithTarget> GetAllEffectsTargetingEntity(IEntity entity)
    {
        var found = new OrderedSet<EffectWithTarget>();
        foreach (var effect in state.GetPool(EntityPool.PlayingEffects))
        {
            var component = effect.GetComponent<EffectComponent>();
            if (component.IsActive && component.TargetIds.Contains(entity.Id)) found.Add(GetEffectWithTargetEntry(effect, component));
        }
        return found;
    }

    /// <summary>
    /// Compares SourceUnitId, not OwnerId, and tests neither IsActive nor the targets.
    /// </summary>
    public List<EffectWithTarget> GetEffectsBySourceEntity(IEntity source)
    {
        var found = new List<EffectWithTarget>();
        foreach (var effect in state.GetPool(EntityPool.PlayingEffects))
        {
            var component = effect.GetComponent<EffectComponent>();
            if (component.SourceUnitId == source.Id) found.Add(GetEffectWithTargetEntry(effect, component));
        }
        return found;
    }

    /// <summary>
    /// The target ids are copied into a new collection, so the entry keeps them if the component
    /// changes later. IsActive is likewise the value at the time of the call, while EffectEntity
    /// refers to the live effect.
    /// </summary>
    private EffectWithTarget GetEffectWithTargetEntry(IEntity effect, EffectComponent component) => new()
    {
        EffectEntity = effect,
        EffectType = component.EffectType,
        Owner = state.Get(component.OwnerId),
        Action = effectsDatabase.GetEffect(component.EffectType),
        TargetIds = [.. component.TargetIds],
        IsActive = component.IsActive,
    };
}
