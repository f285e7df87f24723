using KalnCore;

namespace KalnBattle;

/// <summary>The arithmetic that damage and repairs share.</summary>
public abstract class BaseCalculations
{
    /// <summary>The factor for a bonus in percent: 25 becomes 1.25, and -40 becomes 0.6.</summary>
    protected static Fix64 GetFloatMultiplierFromPercentage(int percentage) => 1 + percentage.Pct();

    /// <inheritdoc cref="GetFloatMultiplierFromPercentage(int)"/>
    protected static Fix64? GetFloatMultiplierFromPercentage(int? percentage) => percentage is { } value ? GetFloatMultiplierFromPercentage(value) : null;
}

/// <summary>An active effect and one of the entities that it covers.</summary>
public readonly record struct EffectOnTarget(IEntity Effect, IEffect Action, IEntity Target)
{
    /// <summary>
    /// All pairs in the order in which the effects came into play. The caller disposes the pooled list. It is a copy because an effect that is asked for a bonus may run simulations, which change the effects in play.
    /// </summary>
    /// <param name="bonuses">The kinds of bonuses that are wanted. Effects without them, which are most, are left out.</param>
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
    /// <summary>Adds the entities to those of the ability or effect. The first list given for it is kept and extended.</summary>
    public static void AddSources(this OrderedDictionary<AbilityOrEffect, List<IEntity>> entities, AbilityOrEffect source, List<IEntity>? sources)
    {
        if (entities.TryGetValue(source, out var known)) known.AddRange(sources ?? []);
        else entities.Add(source, sources ?? []);
    }
}
