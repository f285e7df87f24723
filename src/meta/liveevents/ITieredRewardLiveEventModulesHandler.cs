/*
 * Adds the points of a reward to the active live events whose config id equals the reward's id,
 * and finds the theme of such an event. Both methods work through the event's
 * ITieredProgressRewardsEventProgress component, but points need an active event, while for the
 * theme a visible one is enough.
 */
namespace KalnMeta;

/// <summary>Adds event points to the live events that count them.</summary>
public interface ITieredRewardLiveEventModulesHandler
{
    void ApplyReward(Reward reward);

    /// <summary>The look of the event's points.</summary>
    string? GetTheme(LiveEventConfigId liveEventConfigId);
}

/// <inheritdoc/>
public sealed class TieredRewardLiveEventModulesHandler(ILiveEventsProgression liveEventsProgression) : ITieredRewardLiveEventModulesHandler
{
    public void ApplyReward(Reward reward)
    {
        if (reward.Type != RewardType.TieredRewardPoints) return;
        foreach (LiveEventProgressionData liveEvent in liveEventsProgression.GetAllCurrentlyActiveLiveEventsWithModuleOfType<TieredProgressRewardsEventModuleData>())
        {
            // The loop goes on after a match, so two active events with the same config id both
            // get the full amount.
            if (liveEvent.liveEventConfigId.GetStringValue() == reward.Id) liveEvent.GetComponent<ITieredProgressRewardsEventProgress>()?.AddCurrentProgress(reward.Amount, null);
        }
    }

    public string? GetTheme(LiveEventConfigId liveEventConfigId) =>
        liveEventsProgression.GetAllCurrentlyVisibleLiveEventsWithModuleOfType<TieredProgressRewardsEventModuleData>()
            .Find(liveEvent => liveEvent.liveEventConfigId == liveEventConfigId)?.GetComponent<ITieredProgressRewardsEventProgress>()?.GetTheme();
}
