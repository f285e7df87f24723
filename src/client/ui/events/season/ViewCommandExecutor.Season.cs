/*
 * Claims the next tier of a seasonal event through the general claim for tiered progress.
 */
using Engine;

namespace KalnClient;

// Rewards of seasonal events
public sealed partial class ViewCommandExecutor
{
    public void ClaimSeasonalEventTierReward(ResourceBarWidget eventCurrencyWidget, Transform emitterTransform, Action onFinishedAction)
    {
        var season = menus.Player.SeasonalEventProgression;
        // Both a claimable reward and the tiers' uuid are needed. Otherwise the callback runs at
        // once, so that the caller is not left waiting.
        if (season.CanClaimEventPointReward() && season.GetTieredRewardEventModuleDataComponent() is { } tiers)
            ClaimNextTieredProgressReward(
                tiers.uuid, emitterTransform, null, _ => onFinishedAction?.Invoke(), "UI/BattlePass_Claim_InProgress", "UI/BattlePass_Claim_TooLong", "UI/BattlePass_Claim_Error");
        else onFinishedAction?.Invoke();
    }
}
