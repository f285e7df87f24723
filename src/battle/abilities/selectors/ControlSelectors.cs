#nullable disable annotations
using KalnCore;

namespace KalnBattle;

// Selectors that choose between others, repeat, filter or remember what they select.

public sealed class ConditionalSelector(
    IMatchState state, IAbilityTrigger abilityTrigger, ITargetsSelector selectorTrue, ITargetsSelector selectorFalse) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        (abilityTrigger.ShouldTrigger(entities, EventTriggerType.Custom) ? selectorTrue : selectorFalse).Select(entities);
}

/// <summary>Each entity several times in a row.</summary>
public sealed class DuplicateSelector(IMatchState state, ITargetsSelector entities, IAmountFormula times) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities context = default)
    {
        int count = times.Calculate(context);
        var selected = new List<IEntity>();
        foreach (var entity in entities.Select(context))
            for (int i = 0; i < count; i++)
                selected.Add(entity);
        return selected;
    }
}

/// <summary>The entities for which a condition holds while each is the active target.</summary>
public sealed class FromTriggerSelector(IMatchState state, ITargetsSelector entities, IAbilityTrigger trigger) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities context = default)
    {
        var forEntity = context;
        var selected = new List<IEntity>();
        foreach (var entity in entities.Select(context))
        {
            forEntity.ActiveTarget = entity;
            if (trigger.ShouldTrigger(forEntity, EventTriggerType.Custom)) selected.Add(entity);
        }
        return selected;
    }
}

public sealed class UniqueEntitiesSelector(IMatchState state, ITargetsSelector selector) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => new OrderedSet<IEntity>(selector.Select(entities));
}

/// <summary>
/// Selects once for each context, or once and for all. It remembers for as long as it exists: built into a behaviour,
/// for one use of it; built into a condition, for the whole battle.
/// </summary>
public sealed class CacheSelector(IMatchState state, ITargetsSelector selector, bool matchAbilityEntities = true) : TargetsSelector(state)
{
    readonly Dictionary<AbilityEntities, List<IEntity>> _lastResults = [];
    List<IEntity> _lastResult;

    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        if (matchAbilityEntities ? _lastResults.TryGetValue(entities, out var result) : (result = _lastResult) != null) return result;
        _lastResult = [.. selector.Select(entities)];
        if (matchAbilityEntities) _lastResults.Add(entities, _lastResult);
        return _lastResult;
    }
}

/// <summary>Keeps its first answer, whatever is asked later. <see cref="CacheSelector"/> tells for how long.</summary>
public sealed class CacheTrigger(AbilityTrigger trigger) : AbilityTrigger
{
    bool? _lastResult;

    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        _lastResult ??= trigger.ShouldTrigger(entities, triggerType);
}
