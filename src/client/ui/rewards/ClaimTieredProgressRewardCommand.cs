/*
 * Claims a reward on such a road and picks the way to show it by the type of the result: as a
 * chest to open, as a sequence of rewards, as delayed rewards or as an error message. On success
 * onApplied runs before anything is shown, and onFinished gets true after the showing; on failure
 * only onFinished runs, with false.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

// Rewards along the road of an event, of the portal or of a pass
public sealed partial class ViewCommandExecutor
{
    /// <summary>The first one that has been earned.</summary>
    public void ClaimNextTieredProgressReward(
        LiveEventComponentUuid liveEventComponentUuid, Transform? rewardsOrigin, Action? onApplied, Action<bool>? onFinished, string loadingTerm, string timeoutTerm, string errorTerm)
    {
        // Claimable rewards come as indexes, and the first in the list is taken. When there are
        // none, onFinished gets false at once, without a message.
        if (menus.Player.TieredProgressRewardsProgression.GetClaimableRewards(liveEventComponentUuid) is [var first, ..])
            ClaimTieredProgressReward(liveEventComponentUuid, first, rewardsOrigin, onApplied, onFinished, loadingTerm, timeoutTerm, errorTerm);
        else onFinished?.Invoke(false);
    }

    /// <param name="rewardsOrigin">From where gains fly.</param>
    /// <param name="onApplied">The player has them, and sees them next.</param>
    /// <param name="onFinished">Whether there was anything; when it has been seen.</param>
    public void ClaimTieredProgressReward(
        LiveEventComponentUuid liveEventComponentUuid, int rewardIndex, Transform? rewardsOrigin, Action? onApplied, Action<bool>? onFinished, string loadingTerm, string timeoutTerm, string errorTerm)
    {
        // Looked up before the claim, because the offline result is only used for its rewards,
        // while the chest's id comes from here.
        var product = menus.Player.TieredProgressRewardsProgression.GetPossibleChestOrDroptableReward(liveEventComponentUuid, rewardIndex);
        menus.Player.TieredProgressRewardsProgression.Claim(liveEventComponentUuid, rewardIndex, result =>
        {
            switch (result)
            {
                // Has to stand before the general offline case, which would otherwise take chests
                // too. The end is reported only after the chest has been hidden and pending hero
                // unlocks have been shown.
                case OfflineTieredProgressRewardResult offline when product is PossibleChestReward chest:
                    onApplied?.Invoke();
                    ShowChestUnlock(chest.ChestId, offline.Rewards, KalnChestScreen.Style.FlyInChestAndWaitForOpening, new()
                    {
                        OnOneShotFinishedHiding = _ => Self.ShowAdditionalUnlockSequencesIfNeeded(() => onFinished?.Invoke(true), ResourceCategory.PendingHeroUnlocks, true, true),
                    });
                    break;
                case OfflineTieredProgressRewardResult offline:
                    onApplied?.Invoke();
                    ShowGenericRewardSequence(offline.Rewards, rewardsOrigin, GenericRewardStyle.Normal, () => onFinished?.Invoke(true), checkForDraftRewards: true);
                    break;
                case OnlineTieredProgressRewardResult online:
                    onApplied?.Invoke();
                    ShowDelayedRewards(online.DelayedRewards, () => onFinished?.Invoke(true));
                    break;
                // Any other result, null included, counts as a failure.
                default:
                    Self.ShowSimpleMessagePopup(errorTerm, () => onFinished?.Invoke(false));
                    break;
            }
        });
    }
}
