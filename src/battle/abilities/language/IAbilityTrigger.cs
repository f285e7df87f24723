namespace KalnBattle;

/// <summary>A condition of an ability, an effect or a behaviour.</summary>
public interface IAbilityTrigger
{
    /// <param name="triggerType">The type of the event; <see cref="EventTriggerType.Custom"/> for a condition that belongs to no event.</param>
    bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType);
}
