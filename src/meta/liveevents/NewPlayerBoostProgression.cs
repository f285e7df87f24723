/*
 * Reads the reward modifier modules of active live events to tell how long the summoning boost
 * lasts and which drop table tags apply.
 */
using KalnCore;

namespace KalnMeta;

public sealed class NewPlayerBoostProgression(ILiveEventsProgression liveEventsProgression, ITimeSource timeSource) : INewPlayerBoostProgression
{
    private const string NewPlayerSummoningBoost = "newPlayerSummoningBoost";

    /// <summary>
    /// The first active event with a matching module decides; without one the result is null.
    /// </summary>
    public TimeSpan? GetRemainingTime() => liveEventsProgression.GetAllCurrentlyActiveLiveEventsWithModuleOfType<RewardModifierEventModuleData>()
        .Find(liveEvent => liveEvent.GetAllComponents<RewardModifierEventModuleData>().Any(module => module.rewardModifierTarget == NewPlayerSummoningBoost))
        ?.GetTimeLeft(timeSource);

    /// <summary>
    /// OfType drops modules without an id, while duplicates stay.
    /// </summary>
    public List<string> GetActiveDropTableTags() =>
        [.. liveEventsProgression.GetAllCurrentlyActiveModulesOfType<RewardModifierEventModuleData>().Select(module => module.dropTableModifierId).OfType<string>()];
}
