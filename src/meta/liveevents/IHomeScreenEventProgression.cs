/*
 * Gives screens the theme, trade-in currency and unlock requirements of a home screen event, found
 * by its id. GetConfig copies them from the event's module into a small record, while finding
 * events and handling tiered rewards is left to the base class.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Events that are shown on the home screen.</summary>
public interface IHomeScreenEventProgression
    : IMultiLiveEventBasedProgression<HomeScreenEventModuleData>, ITieredRewardsMultiLiveEventBasedProgression<HomeScreenEventModuleData>
{
    /// <summary>
    /// Null when no event with this id is found.
    /// </summary>
    HomeScreenEventConfig? GetConfig(LiveEventId liveEventId);
}

/// <summary>
/// Filled when GetConfig is called and not updated afterwards, so ask again for the present state.
/// </summary>
public sealed record HomeScreenEventConfig(LiveEventId LiveEventId, string? Theme, string? TradeInResourceCurrency, UnlockRequirements UnlockRequirements);

public sealed class HomeScreenEventProgression(
    ITieredProgressRewardsProgression tieredProgressRewardsProgression, ILiveEventsProgression liveEventsProgression,
    IGameConfigUpdatedEvents gameConfigUpdatedEvents, IUserProgressionData userProgressionData, ITimeSource timeSource, IKalnLogger logger)
    : TieredRewardsMultiLiveEventBasedProgression<HomeScreenEventModuleData>(
        tieredProgressRewardsProgression, liveEventsProgression, gameConfigUpdatedEvents, userProgressionData, timeSource, logger), IHomeScreenEventProgression
{
    public HomeScreenEventConfig? GetConfig(LiveEventId liveEventId) => TryGetLiveEvent(liveEventId, out _, out HomeScreenEventModuleData? module)
        ? new(liveEventId, module.theme, module.tradeInResourceCurrency, module.unlockRequirements)
        : null;
}
