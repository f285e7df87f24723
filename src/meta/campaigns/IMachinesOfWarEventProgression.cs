namespace KalnMeta;

/// <summary>The event of the machines of war.</summary>
public interface IMachinesOfWarEventProgression
{
    LiveEventState GetLiveEventState();
    LiveEventId? GetCurrentLiveEventId();

    /// <returns>None without an event.</returns>
    IAbstractStaminaProgression? GetStaminaProgression();
}
