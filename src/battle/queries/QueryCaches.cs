using KalnCore;

namespace KalnBattle;

/// <summary>Remembers answers that hold until the battle changes.</summary>
public interface ICached
{
    void Invalidate();
}

/// <summary>Clears every cache of the battle's queries.</summary>
public interface ICacheInvalidator
{
    void Invalidate();
}

/// <summary>The triggered abilities and effects that may react to an event, the most urgent first.</summary>
public interface IAbilityAndEffectCache
{
    void AddEntity(IEntity entity);

    /// <summary>Adds what is not registered yet.</summary>
    void RefreshEntity(IEntity entity);

    void RemoveEntity(IEntity entity);

    /// <returns>A pooled copy, which the caller disposes.</returns>
    DisposableList<SortedTriggered> GetActiveTriggeredAbilitiesAndEffects();

    /// <inheritdoc cref="GetActiveTriggeredAbilitiesAndEffects"/>
    DisposableList<SortedTriggeredAbility> GetSimulatedActiveTriggeredAbilities();

    void RemoveTriggered(IEntity target, TriggeredAbilityType triggeredAbilityType);
}
