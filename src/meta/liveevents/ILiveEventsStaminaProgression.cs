namespace KalnMeta;

/// <summary>Battle tokens of live events.</summary>
public interface ILiveEventsStaminaProgression
{
    /// <returns>None for an event without tokens.</returns>
    IAbstractStaminaProgression? GetStaminaProgression(LiveEventId liveEventId);

    /// <summary>Renews the attempts of the day first.</summary>
    /// <returns>A copy, or none for an event whose tokens are not refilled by videos.</returns>
    StaminaAdRefreshDetails? UpdateAndGetCopyOfAdRefreshDetails(LiveEventId liveEventId);
    void UnlockFreeAdViewRefreshLocally(LiveEventId liveEventId);
}

/// <summary>Tokens for watching videos.</summary>
public class StaminaAdRefreshDetails
{
    public int staminaAmountGranted;
    /// <summary>In a day.</summary>
    public int maxDailyAttempts;
    public DailyAttemptsDto attempts = new();
    /// <summary>There is no video to watch.</summary>
    public bool freeAdViewRefresh;

    public StaminaAdRefreshDetails CreateDeepCopy() => new()
    {
        staminaAmountGranted = staminaAmountGranted, maxDailyAttempts = maxDailyAttempts, attempts = attempts.CreateDeepCopy(), freeAdViewRefresh = freeAdViewRefresh,
    };
}
