/*
 * Claims the score reward first and then shows what it brought; with no rewards the callback runs
 * at once, so that the caller can go on.
 */
using Engine;

namespace KalnClient;

// Rewards of hero release events
public sealed partial class ViewCommandExecutor
{
    public void ClaimHeroReleaseEventMilestoneReward(ResourceBarWidget eventCurrencyWidget, Transform emitterTransform, Action onFinishedAction)
    {
        var rewards = menus.Player.HeroReleaseEventProgression.ClaimScorePointReward().Rewards;
        if (rewards.Count > 0) ShowEventReward(rewards, emitterTransform, onFinishedAction);
        else onFinishedAction?.Invoke();
    }
}
