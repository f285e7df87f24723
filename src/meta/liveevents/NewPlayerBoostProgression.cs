using KalnCore;

namespace KalnMeta;

public sealed class NewPlayerBoostProgression(ILiveEventsProgression liveEventsProgression, ITimeSource timeSource) : INewPlayerBoostProgression
{
    const string NEW_PLAYER_SUMMONING_BOOST = "newPlayerSummoningBoost";

    public TimeSpan? GetRemainingTime() => liveEventsProgression.GetAllLiveEventsWithModuleOfType<RewardModifierEventModuleData>()
        .Find(liveEvent => liveEvent.GetAllComponents<RewardModifierEventModuleData>().Any(module => module.rewardModifierTarget == NEW_PLAYER_SUMMONING_BOOST))
        ?.GetTimeLeft(timeSource);

    public List<string> GetActiveDropTableTags() =>
        [.. liveEventsProgression.GetAllCurrentlyActiveModulesOfType<RewardModifierEventModuleData>().Select(module => module.dropTableModifierId).OfType<string>()];
}
