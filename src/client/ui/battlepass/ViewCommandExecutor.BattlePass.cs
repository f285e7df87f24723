/*
 * Claims the rewards of a battle pass, ends the pass and shows the popup that offers its premium
 * lane before that. Each entry point looks the pass up anew: claims take the active event, the
 * popup and the ending take the visible one. LastChance brings the popup's taps back here: buying
 * opens the premium popup, finishing runs FinishBattlePass, which waits for a new live event
 * module or a timeout before the player is led on.
 */
using Engine;
using KalnCore;
using KalnMeta;
using TrackType = KalnClient.ClaimBattlePassRewardCommand.ClaimBattlePassTrackType;

namespace KalnClient;

// The rewards of a battle pass
public sealed partial class ViewCommandExecutor
{
    private const float SecondsToNextPass = 5;
    private const string ClaimInProgress = "UI/BattlePass_Claim_InProgress", ClaimTooLong = "UI/BattlePass_Claim_TooLong", ClaimError = "UI/BattlePass_Claim_Error";

    public void ClaimBattlePassReward(TrackType track, Level level, Transform rewardsOrigin, Action<bool> onFinish)
    {
        // Null without an active pass, for an unknown track, or where the pass has no such lane;
        // all three end in onFinish(false).
        var module = !menus.Player.BattlePassProgression.TryGetModelOfCurrentlyActiveEvent(out var pass) ? null : track switch
        {
            TrackType.Normal => pass.GetNormalTieredProgressLiveEventProgressionDataComponent(),
            TrackType.Premium => pass.GetPremiumTieredProgressLiveEventProgressionDataComponent(),
            TrackType.ExtraPremium => pass.GetExtraPremiumTieredProgressLiveEventProgressionDataComponent(),
            _ => null,
        };
        if (module == null)
        {
            onFinish(false);
            return;
        }
        // Rounds of an endless tier are numbered on beyond the last tier.
        var (tier, rounds) = (level.ToZeroBasedIndex(), menus.Player.TieredProgressRewardsProgression.GetAmountOfEndlessClaimableRewards(module.uuid));
        // A tap names the endless tier, the claim needs the round. With EndlessTierIndex 30,
        // FirstPendingIndex 32 and Pending 2, tier 30 becomes 32; tier 12 stays 12.
        if (rounds.Pending > 0 && tier == rounds.EndlessTierIndex) tier = rounds.FirstPendingIndex;
        // The claim's own result is dropped: true means that the claim has reported back, not what
        // it reported.
        ClaimTieredProgressReward(module.uuid, tier, rewardsOrigin, null, _ => onFinish(true), ClaimInProgress, ClaimTooLong, ClaimError);
    }

    public void ClaimAllBattlePassRewards(Transform rewardsOrigin)
    {
        if (!menus.Player.BattlePassProgression.TryGetModelOfCurrentlyActiveEvent(out var pass)) return;
        // The normal lane needs no unlocking. Locked or missing lanes are null here, and OfType
        // drops them.
        var lanes = new[]
        {
            pass.GetNormalTieredProgressLiveEventProgressionDataComponent(),
            pass.HasUnlockedPremium() ? pass.GetPremiumTieredProgressLiveEventProgressionDataComponent() : null,
            pass.HasUnlockedExtraPremium() ? pass.GetExtraPremiumTieredProgressLiveEventProgressionDataComponent() : null,
        }.OfType<TieredProgressRewardsEventModuleData>().Select(module => module.uuid).ToList();
        ClaimAllTieredProgressRewards(lanes, rewardsOrigin, ClaimInProgress, ClaimTooLong, ClaimError, null, GenericRewardStyle.ShowSummaryOnly);
    }

    /// <param name="onFinish">Called once: when the next pass has begun, or when the server has not answered for a while.</param>
    public void FinishBattlePass(Action? onFinish)
    {
        if (!menus.Player.BattlePassProgression.TryGetModelOfCurrentlyVisibleEvent(out var pass))
        {
            onFinish?.Invoke();
            return;
        }
        var events = menus.Player.LiveEventsProgression;
        // Subscribed before the pass is ended, so that a module added during that call is not
        // missed.
        events.OnLiveEventOrOfferModuleAdded += GoOn;
        pass.FinishBattlePassManually(null);
        GoOnLater();

        // Returns to the caller at the await; the rest runs when the time is over.
        async void GoOnLater()
        {
            await Clock.Delay(SecondsToNextPass);
            GoOn(null);
        }

        void GoOn(List<LiveEventProgressionData>? added)
        {
            // Event and timer both end here. The first to come takes onFinish and clears it before
            // the call, so a module after 2 seconds goes on and the timer at 5 finds nothing left
            // to do.
            events.OnLiveEventOrOfferModuleAdded -= GoOn;
            var next = onFinish;
            onFinish = null;
            next?.Invoke();
        }
    }

    public void ShowBattlePassLastChancePopup()
    {
        if (!menus.Player.BattlePassProgression.TryGetModelOfCurrentlyVisibleEvent(out var pass)) return;
        menus.battlePassLastChancePopup.Get()!.Show(new(
            new LastChance(menus), [.. pass.GetPremiumTieredProgressRewardModels().Select(tier => tier?.GetPossibleChestOrDroptableReward()).OfType<PossibleDropTableReward>().Select(it => it.PossibleReward)],
            BattlePassUIHelpers.GetPremiumPrice(pass, menus.Player.resourceProgression)));
    }

    private sealed class LastChance(MenuSystems menus) : BattlePassLastChancePopup.IBattlePassLastChancePopupCallbacks
    {
        public void HandleOnBuyPremiumClicked()
        {
            Hide();
            // Asked again, since the pass may have changed while the popup stood open.
            if (menus.Player.BattlePassProgression.TryGetModelOfCurrentlyVisibleEvent(out var pass) && pass.GetPremiumProduct() is { } premium)
                menus.viewCommandExecutor.ShowBattlePassPremiumPopup(premium, menus.Refresh);
        }

        public void HandleOnFinishBattlePassClicked()
        {
            menus.battlePassLastChancePopup.Try(it => it.SetFinishButtonLoadingState(true));
            menus.viewCommandExecutor.FinishBattlePass(() =>
            {
                // If the player has closed the popup and gone to another page meanwhile, that page stays open.
                var isWaiting = false;
                // Read before Hide, which could change the answer. It stays false if the lambda is
                // not run.
                menus.battlePassLastChancePopup.Try(it => isWaiting = !it.IsHidden());
                Hide();
                if (isWaiting || menus.navigation.IsScreenVisible(ScreenType.BattlePass)) menus.viewCommandExecutor.ToBattlePass(true);
            });
        }

        private void Hide() => menus.battlePassLastChancePopup.Try(it => it.AnimateHide());
    }
}
