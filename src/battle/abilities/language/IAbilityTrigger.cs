namespace KalnBattle;

/// <summary>A condition.</summary>
public interface IAbilityTrigger
{
    /// <param name="triggerType">What happened; <see cref="EventTriggerType.Custom"/> for a condition inside something else.</param>
    bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType);
}
