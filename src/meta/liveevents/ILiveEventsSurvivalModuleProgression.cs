namespace KalnMeta;

/// <summary>Survival battles of live events.</summary>
public interface ILiveEventsSurvivalModuleProgression
{
    /// <returns>None for an event without such battles.</returns>
    IAbstractStaminaProgression? GetStaminaProgression(LiveEventId liveEventId);
    void ApplyBoost(Reward reward);
}
