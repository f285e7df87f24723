using KalnCore;

namespace KalnBattle;

/// <summary>A cache with answers that are valid until the battle changes.</summary>
public interface ICached
{
    void Invalidate();
}

/// <summary>Clears all caches of the battle's queries.</summary>
public interface ICacheInvalidator
{
    void Invalidate();
}

/// <summary>The triggered abilities and effects that may react to an event, sorted by priority, the highest first.</summary>
public interface IAbilityAndEffectCache
{
    void AddEntity(IEntity entity);

    /// <summary>Adds the abilities and effects of the entity that are still missing.</summary>
    void RefreshEntity(IEntity entity);

    void RemoveEntity(IEntity entity);

    /// <returns>A pooled copy that the caller disposes.</returns>
    DisposableList<SortedTriggered> GetActiveTriggeredAbilitiesAndEffects();

    /// <inheritdoc cref="GetActiveTriggeredAbilitiesAndEffects"/>
    DisposableList<SortedTriggeredAbility> GetSimulatedActiveTriggeredAbilities();

    void RemoveTriggered(IEntity target, TriggeredAbilityType triggeredAbilityType);
}
