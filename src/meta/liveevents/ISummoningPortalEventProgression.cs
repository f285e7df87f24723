namespace KalnMeta;

/// <summary>Events with a summoning portal of their own. Several can run at once.</summary>
public interface ISummoningPortalEventProgression
{
    List<LiveEventId> GetVisibleSummoningPortalEvents();
    LiveEventState GetPortalEventState(LiveEventId liveEventId);

    /// <returns>Null for an event that lacks a portal for one or for ten summons.</returns>
    SummoningPortalEventConfigModel? GetPortalConfigModel(LiveEventId liveEventId);
    TimeSpan GetTimeLeft(LiveEventId liveEventId);
    TimeSpan GetTeaserTimeLeft(LiveEventId liveEventId);
    bool HasUnlockedSummoningPortalEvent(LiveEventId liveEventId);
    bool HasAnyActivePortalEvent();
    UnlockRequirements? GetUnlockRequirements(LiveEventId liveEventId);
    DateTime? GetEndDate(LiveEventId liveEventId);
}

/// <summary>How the portal of an event is shown.</summary>
public class SummoningPortalEventConfigModel
{
    /// <summary>Another event to which the portal's page leads.</summary>
    public sealed record FeaturedLiveEvent(LiveEventModuleType type, string? unitId, string? visualId);

    public LiveEventId liveEventId;
    public string singleSummoningPortalId = "";
    public string tenSummoningPortalId = "";
    public string? nameKey;
    public string? popupHeaderKey;
    public string? resultsHeaderKey;
    public string? topBannerKey;
    public List<string> featuredHeroes = [];
    public string? eventBannerKey;
    public FeaturedLiveEvent? featuredLiveEvent;
    public string? shortDescriptionKey;
    public string? longDescriptionKey;
    public string? summon10LongDescriptionKey;
    public string? summon10BannerKey;
    public string? summon1BannerKey;
    public string? mercySystemBannerNotActiveKey;
    public string? mercySystemBannerActiveKey;
    public string? mercySystemTooltipNotActiveKey;
    public string? mercySystemTooltipActiveKey;
    public string? mercySystemTooltipActiveNextDropKey;
    public string? visualId;

    public IEnumerable<string> GetPortalIds()
    {
        yield return singleSummoningPortalId;
        yield return tenSummoningPortalId;
    }
}
