using KalnCore;

namespace KalnBattle;

/// <summary>What the arithmetic of damage and of repairs share.</summary>
public abstract class BaseCalculations
{
    /// <summary>25 becomes 1.25, and -40 becomes 0.6.</summary>
    protected static Fix64 GetFloatMultiplierFromPercentage(int percentage) => 1 + percentage.Pct();

    /// <inheritdoc cref="GetFloatMultiplierFromPercentage(int)"/>
    protected static Fix64? GetFloatMultiplierFromPercentage(int? percentage) => percentage is { } value ? GetFloatMultiplierFromPercentage(value) : null;
}

/// <summary>An active effect and one of the entities that it covers.</summary>
public readonly record struct EffectOnTarget(IEntity Effect, IEffect Action, IEntity Target)
{
    /// <summary>
    /// All pairs in the order in which the effects came into play. The list is a copy from the pool, which the caller disposes: an effect that
    /// is asked for a bonus may run simulations, and these change what is in play.
    /// </summary>
    /// <param name="bonuses">Effects that have none of these are left out. Most have none at all.</param>
    internal static DisposableList<EffectOnTarget> FindActive(IMatchState state, IEffectsDatabase effects, BaseEffect.Hooks bonuses)
    {
        var found = ListPool<EffectOnTarget>.GetDisposable();
        foreach (var entity in state.GetPool(EntityPool.PlayingEffects))
        {
            var effect = entity.GetComponent<EffectComponent>();
            if (!effect.IsActive || effect.TargetIds.Count == 0) continue;
            var action = effects.GetEffect(effect.EffectType);
            if (action is BaseEffect known && !known.Has(bonuses)) continue;
            foreach (var targetId in effect.TargetIds)
                if (state.Get(targetId) is { } target)
                    found.Add(new(entity, action, target));
        }
        return found;
    }
}

internal static class BonusSources
{
    /// <summary>The first bonus of an ability or effect gives its own list, to which later ones add.</summary>
    public static void AddSources(this OrderedDictionary<AbilityOrEffect, List<IEntity>> entities, AbilityOrEffect source, List<IEntity>? sources)
    {
        if (entities.TryGetValue(source, out var known)) known.AddRange(sources ?? []);
        else entities.Add(source, sources ?? []);
    }
}
