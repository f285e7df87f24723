namespace KalnMeta;

/// <summary>Battle tokens of live events.</summary>
public interface ILiveEventsStaminaProgression
{
    /// <returns>Null for an event without tokens.</returns>
    IAbstractStaminaProgression? GetStaminaProgression(LiveEventId liveEventId);

    /// <summary>The event's tokens or, before the player enters it for the first time, a preview of those that he will find.</summary>
    /// <returns>Null for an event without tokens.</returns>
    IAbstractStaminaProgression? GetStaminaOnEntering(LiveEventId liveEventId);

    /// <returns>Null when no event has such a module.</returns>
    IAbstractStaminaProgression? GetStaminaProgression(LiveEventComponentUuid componentUuid);

    /// <summary>The state of refills by video, after giving a new day its attempts.</summary>
    /// <returns>A copy; null for an event whose tokens can't be refilled by videos.</returns>
    StaminaAdRefreshDetails? UpdateAndGetCopyOfAdRefreshDetails(LiveEventId liveEventId);

    /// <summary>Gives the tokens for a watched video, unless there are no attempts left.</summary>
    void GrantStaminaThroughAdWatch(LiveEventId liveEventId);
    void UnlockFreeAdViewRefreshLocally(LiveEventId liveEventId);
}

/// <summary>The tokens that the player gets for watching videos.</summary>
public class StaminaAdRefreshDetails
{
    public int staminaAmountGranted;
    /// <summary>The number of videos in a day.</summary>
    public int maxDailyAttempts;
    public DailyAttemptsDto attempts = new();
    /// <summary>Whether the next refill needs no video.</summary>
    public bool freeAdViewRefresh;

    /// <summary>Copies today's state. The number of attempts for a whole day is not part of it.</summary>
    public StaminaAdRefreshDetails CreateDeepCopy() => new()
    {
        staminaAmountGranted = staminaAmountGranted, attempts = attempts.CreateDeepCopy(), freeAdViewRefresh = freeAdViewRefresh,
    };
}
