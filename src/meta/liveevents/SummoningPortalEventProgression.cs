/*
 * Answers questions about portal events from live event data and turns an event's module into one
 * config model. Lookups by id go through TryGetLiveEvent of the base class, which decides whether
 * an event is found; this class adds the unlock check and the mapping. It keeps no state of its
 * own between calls.
 */
using KalnCore;

namespace KalnMeta;

public sealed class SummoningPortalEventProgression(
    ILiveEventsProgression liveEventsProgression, IGameConfigUpdatedEvents gameConfigUpdatedEvents, IUserProgressionData userProgressionData, ITimeSource timeSource,
    IKalnLogger logger, IFeatureUnlocker featureUnlocker)
    : MultiLiveEventBasedProgression<SummoningPortalEventModuleDataDto>(liveEventsProgression, gameConfigUpdatedEvents, userProgressionData, timeSource, logger),
        ISummoningPortalEventProgression
{
    public List<LiveEventId> GetVisibleSummoningPortalEvents() => GetVisibleLiveEvents();
    public LiveEventState GetPortalEventState(LiveEventId liveEventId) => GetLiveEventState(liveEventId);
    public bool HasAnyActivePortalEvent() => GetActiveLiveEvents(out _);
    public UnlockRequirements? GetUnlockRequirements(LiveEventId liveEventId) => TryGetLiveEvent(liveEventId, out _, out var module) ? module.bannerUnlockRequirement : null;
    /// <summary>
    /// An event that is not found counts as locked, because the lookup fails before the requirement
    /// is looked at.
    /// </summary>
    public bool HasUnlockedSummoningPortalEvent(LiveEventId liveEventId) =>
        TryGetLiveEvent(liveEventId, out _, out var module) && featureUnlocker.HasUnlockedHomeScreenEvents(module.bannerUnlockRequirement);

    /// <summary>
    /// Null comes back for an event that is not found and for a module with unsuitable portal ids,
    /// but only the second case is logged.
    /// </summary>
    public SummoningPortalEventConfigModel? GetPortalConfigModel(LiveEventId liveEventId)
    {
        if (!TryGetLiveEvent(liveEventId, out _, out var module)) return null;
        // The pattern checks the count and names the entries in one step. Position decides the
        // role: the first id is for the single summon, the second for ten. A null list, a null
        // entry or a third id fails as well.
        if (module.summoningPortalIds is not [string single, string ten])
        {
            _logger.LogError(
                LogTopic.SummoningPortal, "Summoning portal module needs to contain exactly 2 portal ids. Live event id: {0}", liveEventId);
            return null;
        }
        // Values read through module.config become null when the module has no config; the others
        // are filled all the same.
        return new()
        {
            liveEventId = liveEventId,
            singleSummoningPortalId = single,
            tenSummoningPortalId = ten,
            nameKey = module.config?.TitleLocaKey,
            popupHeaderKey = module.popupHeaderKey,
            resultsHeaderKey = module.resultsHeaderKey,
            topBannerKey = module.topBannerKey,
            featuredHeroes = module.featuredHeroes,
            eventBannerKey = module.eventBannerKey,
            featuredLiveEvent = module.featuredLiveEventData is { } featured ? new(featured.type, featured.unitId, featured.visualId) : null,
            shortDescriptionKey = module.config?.ShortDescriptionLocaKey,
            longDescriptionKey = module.config?.LongDescriptionLocaKey,
            summon10LongDescriptionKey = module.summon10LongDescriptionKey,
            summon10BannerKey = module.summon10BannerKey,
            summon1BannerKey = module.summon1BannerKey,
            mercySystemBannerNotActiveKey = module.mercySystemBannerNotActiveKey,
            mercySystemBannerActiveKey = module.mercySystemBannerActiveKey,
            mercySystemTooltipNotActiveKey = module.mercySystemTooltipNotActiveKey,
            mercySystemTooltipActiveKey = module.mercySystemTooltipActiveKey,
            mercySystemTooltipActiveNextDropKey = module.mercySystemTooltipActiveNextDropKey,
            visualId = module.config?.VisualId,
        };
    }
}
