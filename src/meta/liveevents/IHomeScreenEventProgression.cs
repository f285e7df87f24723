namespace KalnMeta;

/// <summary>The event on the home screen.</summary>
public interface IHomeScreenEventProgression
{
    List<LiveEventId> GetVisibleLiveEvents();
    HomeScreenEventConfig? GetConfig(LiveEventId liveEventId);
    bool CanClaimEventPointReward(LiveEventId liveEventId);
}

public sealed record HomeScreenEventConfig(LiveEventId LiveEventId, string? Theme, string? TradeInResourceCurrency, UnlockRequirements UnlockRequirements);
