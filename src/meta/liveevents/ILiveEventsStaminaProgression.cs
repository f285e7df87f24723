namespace KalnMeta;

/// <summary>Battle tokens of live events.</summary>
public interface ILiveEventsStaminaProgression
{
    /// <returns>None for an event without tokens.</returns>
    IAbstractStaminaProgression? GetStaminaProgression(LiveEventId liveEventId);

    /// <summary>Before the player has entered the event for the first time, what will be found there; afterwards the tokens themselves.</summary>
    /// <returns>None for an event without tokens.</returns>
    IAbstractStaminaProgression? GetStaminaOnEntering(LiveEventId liveEventId);

    /// <returns>None when no event has such a module.</returns>
    IAbstractStaminaProgression? GetStaminaProgression(LiveEventComponentUuid componentUuid);

    /// <summary>Renews the attempts of the day first.</summary>
    /// <returns>A copy, or none for an event whose tokens are not refilled by videos.</returns>
    StaminaAdRefreshDetails? UpdateAndGetCopyOfAdRefreshDetails(LiveEventId liveEventId);

    /// <summary>Does nothing when there are no attempts left.</summary>
    void GrantStaminaThroughAdWatch(LiveEventId liveEventId);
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

    /// <summary>Tells what is left today, without the attempts of a whole day.</summary>
    public StaminaAdRefreshDetails CreateDeepCopy() => new()
    {
        staminaAmountGranted = staminaAmountGranted, attempts = attempts.CreateDeepCopy(), freeAdViewRefresh = freeAdViewRefresh,
    };
}
