using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnMeta;

/// <summary>Picks one live event where there should be no more.</summary>
public static class LiveEventHelperUtil
{
    /// <returns>The first that is active, else the next to begin, else the first.</returns>
    public static LiveEventProgressionData? GetCurrentlyActiveLiveEventOrLiveEventClosestToNow(List<LiveEventProgressionData>? events, ITimeSource timeSource)
    {
        DateTime now = timeSource.GetServerTimeUtcAsDateTime();
        return events?.Find(liveEvent => liveEvent.activeTimeSlot.InSlot(now))
            ?? events?.Where(liveEvent => liveEvent.activeTimeSlot.start > now).MinBy(liveEvent => liveEvent.activeTimeSlot.start)
            ?? events?.FirstOrDefault();
    }

    public static bool TryGetLiveEvent(
        List<LiveEventProgressionData>? events, ITimeSource timeSource, [NotNullWhen(true)] out LiveEventProgressionData? liveEvent,
        [NotNullWhen(true)] out BattlePassEventModuleData? battlePass)
    {
        liveEvent = GetCurrentlyActiveLiveEventOrLiveEventClosestToNow(events, timeSource);
        battlePass = liveEvent?.GetComponent<BattlePassEventModuleData>();
        return battlePass != null;
    }

    /// <summary>What the event counts and changes is for those who can also see it on the home screen.</summary>
    public static bool IsActiveForPlayer(this ILiveEventsProgression liveEventsProgression, LiveEventId liveEventId, IFeatureUnlocker featureUnlocker) =>
        liveEventsProgression.GetLiveEvent(liveEventId) is { } liveEvent
        && (!liveEvent.TryGetComponent<HomeScreenEventModuleData>(out var home) || featureUnlocker.HasUnlockedHomeScreenEvents(home.unlockRequirements))
        && liveEventsProgression.IsLiveEventActiveNow(liveEventId);

    public static bool TryGetActiveBattlePassEvent(
        ILiveEventsProgression liveEventsProgression, ITimeSource timeSource, [NotNullWhen(true)] out LiveEventProgressionData? liveEvent,
        [NotNullWhen(true)] out BattlePassEventModuleData? battlePass, IKalnLogger logger)
    {
        List<LiveEventProgressionData> events = liveEventsProgression.GetAllCurrentlyActiveLiveEventsWithModuleOfType<BattlePassEventModuleData>();
        if (events.Count > 1) logger.LogWarning(LogTopic.BattlePass, "There is more than 1 battle pass event active");
        return TryGetLiveEvent(events, timeSource, out liveEvent, out battlePass);
    }

    public static bool TryGetVisibleBattlePassEvent(
        ILiveEventsProgression liveEventsProgression, ITimeSource timeSource, [NotNullWhen(true)] out LiveEventProgressionData? liveEvent,
        [NotNullWhen(true)] out BattlePassEventModuleData? battlePass) => TryGetLiveEvent(
            liveEventsProgression.GetAllCurrentlyVisibleLiveEventsWithModuleOfType<BattlePassEventModuleData>(), timeSource, out liveEvent, out battlePass);
}
