using KalnCore;

namespace KalnBattle;

// Selectors that choose between others, and that repeat, filter or cache their results.

public sealed class ConditionalSelector(
    IMatchState state, IAbilityTrigger abilityTrigger, ITargetsSelector selectorTrue, ITargetsSelector selectorFalse) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        (abilityTrigger.ShouldTrigger(entities, EventTriggerType.Custom) ? selectorTrue : selectorFalse).Select(entities);
}

/// <summary>Repeats each entity several times in a row.</summary>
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

/// <summary>The entities that meet a condition, each as the active target.</summary>
public sealed class FromTriggerSelector(IMatchState state, ITargetsSelector entities, IAbilityTrigger trigger) : CollectingSelector(state)
{
    public override void Collect(List<IEntity> selected, in AbilityEntities context)
    {
        var forEntity = context;
        int start = selected.Count, end = start;
        entities.Collect(selected, context);
        for (int i = start; i < selected.Count; i++)
        {
            forEntity.ActiveTarget = selected[i];
            if (trigger.ShouldTrigger(forEntity, EventTriggerType.Custom)) selected[end++] = selected[i];
        }
        selected.Truncate(end);
    }
}

public sealed class UniqueEntitiesSelector(IMatchState state, ITargetsSelector selector) : CollectingSelector(state)
{
    public override void Collect(List<IEntity> selected, in AbilityEntities entities)
    {
        int start = selected.Count, end = start;
        selector.Collect(selected, entities);
        for (int i = start; i < selected.Count; i++)
            if (selected[i] is { } entity && !Contains(selected, start, end, entity))
                selected[end++] = entity;
        selected.Truncate(end);
    }
}

/// <summary>Selects once for each set of event entities, or only once. As part of a behaviour the cache lasts for one use of the ability, as part of a condition for the whole battle.</summary>
public sealed class CacheSelector(IMatchState state, ITargetsSelector selector, bool matchAbilityEntities = true) : TargetsSelector(state)
{
    private readonly Dictionary<AbilityEntities, List<IEntity>> _lastResults = [];
    private List<IEntity>? _lastResult;

    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        if (matchAbilityEntities ? _lastResults.TryGetValue(entities, out var result) : (result = _lastResult) != null) return result;
        _lastResult = [.. selector.Select(entities)];
        if (matchAbilityEntities) _lastResults.Add(entities, _lastResult);
        return _lastResult;
    }
}

/// <summary>Keeps its first result for all later calls. See <see cref="CacheSelector"/> for how long.</summary>
public sealed class CacheTrigger(AbilityTrigger trigger) : AbilityTrigger
{
    private bool? _lastResult;

    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        _lastResult ??= trigger.ShouldTrigger(entities, triggerType);
}
