/*
 * Picks a single event out of a list and answers whether events count for the player, with special
 * entry points for the battle pass. The two battle pass methods differ in the list they ask the
 * progression for, active or visible events, and both hand it to TryGetLiveEvent, which chooses
 * the event and then takes the module from it. The class has no state; the time comes from the
 * given time source.
 */
using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnMeta;

/// <summary>Chooses one live event where only one is expected.</summary>
public static class LiveEventHelperUtil
{
    /// <returns>The first active event; without one the next to begin, and otherwise the first.</returns>
    public static LiveEventProgressionData? GetCurrentlyActiveLiveEventOrLiveEventClosestToNow(List<LiveEventProgressionData>? events, ITimeSource timeSource)
    {
        // Read once, so that both searches below compare with the same moment.
        DateTime now = timeSource.GetServerTimeUtcAsDateTime();
        // Each ?? is reached only if the step before found nothing. With A over, B starting in two
        // days and C tomorrow, the result is C; with only past events it is the first in the list.
        // A null or empty list gives null.
        return events?.Find(liveEvent => liveEvent.activeTimeSlot.InSlot(now))
            ?? events?.Where(liveEvent => liveEvent.activeTimeSlot.start > now).MinBy(liveEvent => liveEvent.activeTimeSlot.start)
            ?? events?.FirstOrDefault();
    }

    public static bool TryGetLiveEvent(
        List<LiveEventProgressionData>? events, ITimeSource timeSource, [NotNullWhen(true)] out LiveEventProgressionData? liveEvent,
        [NotNullWhen(true)] out BattlePassEventModuleData? battlePass)
    {
        liveEvent = GetCurrentlyActiveLiveEventOrLiveEventClosestToNow(events, timeSource);
        // Looks only into the chosen event. If that one has no battle pass the answer is false,
        // even if another event in the list has one.
        battlePass = liveEvent?.GetComponent<BattlePassEventModuleData>();
        return battlePass != null;
    }

    /// <summary>Whether an event counts for the player: it is active, and he has unlocked events on the home screen.</summary>
    public static bool IsActiveForPlayer(this ILiveEventsProgression liveEventsProgression, LiveEventId liveEventId, IFeatureUnlocker featureUnlocker) =>
        liveEventsProgression.GetLiveEvent(liveEventId) is { } liveEvent
        && (!liveEvent.TryGetComponent<HomeScreenEventModuleData>(out var home) || featureUnlocker.HasUnlockedHomeScreenEvents(home.unlockRequirements))
        && liveEventsProgression.IsLiveEventActiveNow(liveEventId);

    public static bool TryGetActiveBattlePassEvent(
        ILiveEventsProgression liveEventsProgression, ITimeSource timeSource, [NotNullWhen(true)] out LiveEventProgressionData? liveEvent,
        [NotNullWhen(true)] out BattlePassEventModuleData? battlePass, IKalnLogger logger)
    {
        List<LiveEventProgressionData> events = liveEventsProgression.GetAllCurrentlyActiveLiveEventsWithModuleOfType<BattlePassEventModuleData>();
        // Several active events are only reported; the first of them in the list is still used.
        if (events.Count > 1) logger.LogWarning(LogTopic.BattlePass, "There is more than 1 battle pass event active");
        return TryGetLiveEvent(events, timeSource, out liveEvent, out battlePass);
    }

    /// <summary>
    /// Visible events include announced ones and those in their time of grace, so a true result
    /// does not mean that the battle pass is running.
    /// </summary>
    public static bool TryGetVisibleBattlePassEvent(
        ILiveEventsProgression liveEventsProgression, ITimeSource timeSource, [NotNullWhen(true)] out LiveEventProgressionData? liveEvent,
        [NotNullWhen(true)] out BattlePassEventModuleData? battlePass) => TryGetLiveEvent(
            liveEventsProgression.GetAllCurrentlyVisibleLiveEventsWithModuleOfType<BattlePassEventModuleData>(), timeSource, out liveEvent, out battlePass);
}
