namespace KalnMeta;

/// <summary>The seasonal event.</summary>
public interface ISeasonalEventProgression
{
    /// <returns>None while no event is visible.</returns>
    LiveEventId? GetLiveEventId();
    bool IsLiveEventActive();
    int GetAmountOfClaimableQuests();
    void AddEventPoints(int eventPoints);
    void UnlockPremiumLocally();
}
