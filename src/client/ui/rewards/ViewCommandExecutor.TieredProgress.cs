using Engine;
using KalnMeta;

namespace KalnClient;

// Rewards of tracks: those of events, of the portal and of the battle pass
public sealed partial class ViewCommandExecutor
{
    /// <summary>The seconds to wait for a reward that only the server can draw.</summary>
    private const int ClaimTooLongTimeoutInSeconds = 15;

    /// <summary>Claims the first reward that the player has reached.</summary>
    public void ClaimNextTieredProgressReward(
        LiveEventComponentUuid liveEventComponentUuid, Transform? rewardsOrigin, Action? onApplied, Action<bool>? onFinished, string loadingTerm, string timeoutTerm, string errorTerm)
    {
        if (menus.Player.TieredProgressRewardsProgression.GetClaimableRewards(liveEventComponentUuid) is [var first, ..])
            ClaimTieredProgressReward(liveEventComponentUuid, first, rewardsOrigin, onApplied, onFinished, loadingTerm, timeoutTerm, errorTerm);
        else onFinished?.Invoke(false);
    }

    /// <param name="onFinished">Called when all rewards have been shown, or when the server does not answer.</param>
    public void ClaimAllTieredProgressRewards(
        List<LiveEventComponentUuid> roads, Transform rewardsOrigin, string loadingTerm, string timeoutTerm, string errorTerm, Action? onFinished, GenericRewardStyle style)
    {
        var tiers = menus.Player.TieredProgressRewardsProgression;
        List<LootReward> rewards = [];
        foreach (var road in roads)
            while (tiers.GetClaimableRewards(road) is [var tier, ..] && tiers.IsClaimable(road, tier) && !tiers.IsRewardOnlineOnly(road, tier))
                tiers.Claim(road, tier, result => rewards.AddRange((result as OfflineTieredProgressRewardResult)?.Rewards ?? []));
        menus.Refresh();
        if (rewards.Count == 0) AskServer();
        // While the page is just opening, nobody would see the rewards fly to their counters, so that they are listed.
        else if (onFinished != null && rewards.TrueForAll(it => it.Reward?.IsResourceBarReward() == true))
            ShowGenericRewardPopup(rewards.Sum(), GenericRewardStyle.ShowSummaryOnly, new() { OnOneShotFinishedHiding = _ => AskServer() });
        else ShowGenericRewardSequence(rewards.Sum(), rewardsOrigin, style, AskServer, checkForDraftRewards: true);

        // Rewards that only the server can draw are claimed one by one, until one fails.
        void AskServer()
        {
            menus.Refresh();
            if (roads.FindIndex(road => tiers.GetAmountOfClaimableRewards(road) > 0) is not (>= 0 and var next))
            {
                onFinished?.Invoke();
                return;
            }
            ClaimNextTieredProgressReward(roads[next], rewardsOrigin, null, isClaimed =>
            {
                if (isClaimed)
                {
                    ClaimAllTieredProgressRewards(roads, rewardsOrigin, loadingTerm, timeoutTerm, errorTerm, onFinished, style);
                    return;
                }
                menus.Refresh();
                onFinished?.Invoke();
            }, loadingTerm, timeoutTerm, errorTerm);
        }
    }

    /// <param name="rewardsOrigin">The place from which gains fly.</param>
    /// <param name="onApplied">Called when the player has got the rewards, before they are shown.</param>
    /// <param name="onFinished">Called after the rewards were shown, with whether there were any.</param>
    public void ClaimTieredProgressReward(
        LiveEventComponentUuid liveEventComponentUuid, int rewardIndex, Transform? rewardsOrigin, Action? onApplied, Action<bool>? onFinished, string loadingTerm, string timeoutTerm, string errorTerm)
    {
        var tiers = menus.Player.TieredProgressRewardsProgression;
        if (!tiers.IsClaimable(liveEventComponentUuid, rewardIndex))
        {
            onFinished?.Invoke(false);
            return;
        }
        var (isWaiting, isOver) = (false, false);
        tiers.Claim(liveEventComponentUuid, rewardIndex, result =>
        {
            // After the timeout the reward comes to the inbox or can be claimed again.
            if (isOver)
            {
                menus.Refresh();
                return;
            }
            isOver = true;
            if (isWaiting) Self.HideLoadingPopup();
            switch (result)
            {
                case OfflineTieredProgressRewardResult offline:
                    onApplied?.Invoke();
                    ShowEventReward(offline.Rewards, rewardsOrigin, () => onFinished?.Invoke(true));
                    break;
                case OnlineTieredProgressRewardResult online:
                    onApplied?.Invoke();
                    ShowDelayedRewards(online.DelayedRewards, () => onFinished?.Invoke(true));
                    break;
                default:
                    Self.ShowSimpleMessagePopup(errorTerm, () => onFinished?.Invoke(false));
                    break;
            }
        });
        if (isOver) return;
        isWaiting = true;
        Self.ShowLoadingPopupWithTimeout(loadingTerm, ClaimTooLongTimeoutInSeconds, () =>
        {
            isOver = true;
            Self.ShowLoadingErrorPopup(timeoutTerm, () => onFinished?.Invoke(false));
        });
    }

    /// <summary>Lets an event's currency fly to its counter, if the page has one. All other rewards are shown in the usual way.</summary>
    /// <param name="onFinished">Called when the currency was counted or the rewards were shown.</param>
    private void ShowEventReward(List<LootReward> rewards, Transform? origin, Action? onFinished)
    {
        if (rewards is [{ Reward: { } coins }] && coins.TryGetResourceType(out var type) && type is ResourceType.hreCurrency or ResourceType.legendaryEventCurrency
            && QueueManualAnimationTriggeringOfResourceToBar(type.ToResourceBarContentType()!.Value, coins.Amount) is { } trigger)
        {
            var from = origin is RectTransform place ? place.OnScreen().Center : Display.Size / 2;
            trigger.Execute(new(from, 0), onFinished);
        }
        else ShowGenericRewardSequence(rewards, origin, GenericRewardStyle.Normal, onFinished, checkForDraftRewards: true);
    }
}
