using Engine;

namespace KalnClient;

// The points of the event that brings a new hero
public sealed partial class ViewCommandExecutor
{
    public void ClaimHeroReleaseEventMilestoneReward(ResourceBarWidget eventCurrencyWidget, Transform emitterTransform, Action onFinishedAction)
    {
        var rewards = menus.Player.HeroReleaseEventProgression.ClaimScorePointReward().Rewards;
        if (rewards.Count > 0) ShowEventReward(rewards, emitterTransform, onFinishedAction);
        else onFinishedAction?.Invoke();
    }
}
