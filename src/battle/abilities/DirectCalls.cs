using KalnCore;

namespace KalnBattle;

/// <summary>
/// The members of abilities and effects that are called most often, called through the base class for speed. Each ability is a class of its own, and a call
/// through an interface with hundreds of classes searches for the right one and counts the searches in one number for the whole process. Battles that run at
/// the same time would wait for each other to write that number.
/// </summary>
internal static class DirectCalls
{
    /// <inheritdoc cref="ITriggeredAbility.ShouldTrigger"/>
    public static bool Reacts(this ITriggeredAbility ability, in AbilityEntities entities, EventTriggerType trigger) =>
        ability is BaseTriggeredAbility known ? known.ShouldTrigger(entities, trigger) : ability.ShouldTrigger(entities, trigger);

    /// <inheritdoc cref="IEffect.HasAutomaticActivation"/>
    public static bool ActivatesItself(this IEffect action) => action is BaseEffect known ? known.HasAutomaticActivation : action.HasAutomaticActivation;

    /// <inheritdoc cref="IEffect.ShouldRefreshForTrigger"/>
    public static bool Follows(this IEffect action, RefreshEffectTrigger trigger) =>
        action is BaseEffect known ? known.ShouldRefreshForTrigger(trigger) : action.ShouldRefreshForTrigger(trigger);

    /// <inheritdoc cref="IEffect.ShouldBeActive"/>
    public static bool WantsToBeActive(this IEffect action, in AbilityEntities entities, IEntity effect) =>
        action is BaseEffect known ? known.ShouldBeActive(entities, effect) : action.ShouldBeActive(entities, effect);

    /// <inheritdoc cref="IEffect.GetTargets"/>
    public static DisposableList<IEntity> FindTargets(this IEffect action, in AbilityEntities entities, IEntity effect) =>
        action is BaseEffect known ? known.GetTargets(entities, effect) : action.GetTargets(entities, effect);

    /// <inheritdoc cref="IEffect.EntityIsImmuneToEffect"/>
    public static bool Spares(this IEffect action, IEntity entity) =>
        action is BaseEffect known ? known.EntityIsImmuneToEffect(entity) : action.EntityIsImmuneToEffect(entity);

    /// <inheritdoc cref="IEffect.Priority"/>
    public static int GetPriority(this IEffect action) => action is BaseEffect known ? known.Priority : action.Priority;
}
