using KalnCore;

namespace KalnMeta;

public sealed partial class BattlePassProgression
{
    BattlePassProgressRewardDetails? GetLane(LiveEventId liveEventId, int lane) => GetPass(liveEventId)?.progressRewardsDetails?.ElementAtOrDefault(lane);
    bool IsUnlocked(LiveEventId liveEventId, int lane) => GetLane(liveEventId, lane) is { locked: false };

    public bool IsProperlyConfigured(LiveEventId liveEventId) => GetLane(liveEventId, PREMIUM) != null;
    public bool HasUnlockedPremium(LiveEventId liveEventId) => IsUnlocked(liveEventId, PREMIUM);
    public bool HasUnlockedExtraPremium(LiveEventId liveEventId) => IsUnlocked(liveEventId, EXTRA_PREMIUM);
    public bool IsExtraPremiumAvailable(LiveEventId liveEventId) => GetBattlePassShopDisplayLocation(liveEventId) != null;
    public string? GetBattlePassShopDisplayLocation(LiveEventId liveEventId) =>
        liveEventsProgression.GetLiveEvent(liveEventId)?.GetComponent<ShopEventModuleData>()?.displayLocation;
    public OfferProduct? GetPremiumProduct(LiveEventId liveEventId) => liveEventsProgression.GetLiveEvent(liveEventId)?.GetComponent<OfferEventModuleData>()?.offer;

    public TieredProgressRewardsProgress? GetNormalTieredProgressRewardsProgress(LiveEventId liveEventId) => GetProgress(liveEventId, NORMAL);
    public TieredProgressRewardsProgress? GetPremiumTieredProgressRewardsProgress(LiveEventId liveEventId) => GetProgress(liveEventId, PREMIUM);
    TieredProgressRewardsProgress? GetProgress(LiveEventId liveEventId, int lane) =>
        GetLane(liveEventId, lane) is { } details ? tieredProgressRewardsProgression.GetProgress(details.moduleUUID) : null;

    public IReadOnlyList<ITieredProgressRewardModel?> GetNormalTieredProgressRewardModels(LiveEventId liveEventId) => GetModels(liveEventId, NORMAL);
    public IReadOnlyList<ITieredProgressRewardModel?> GetPremiumTieredProgressRewardModels(LiveEventId liveEventId) => GetModels(liveEventId, PREMIUM);
    public IReadOnlyList<ITieredProgressRewardModel?> GetExtraPremiumTieredProgressRewardModels(LiveEventId liveEventId) => GetModels(liveEventId, EXTRA_PREMIUM);
    IReadOnlyList<ITieredProgressRewardModel?> GetModels(LiveEventId liveEventId, int lane) =>
        GetLane(liveEventId, lane) is { } details ? tieredProgressRewardsProgression.GetModels(details.moduleUUID) : [];

    public TieredProgressRewardsEventModuleData? GetNormalTieredProgressLiveEventProgressionDataComponent(LiveEventId liveEventId) => GetModule(liveEventId, NORMAL);
    public TieredProgressRewardsEventModuleData? GetPremiumTieredProgressLiveEventProgressionDataComponent(LiveEventId liveEventId) => GetModule(liveEventId, PREMIUM);
    public TieredProgressRewardsEventModuleData? GetExtraPremiumTieredProgressLiveEventProgressionDataComponent(LiveEventId liveEventId) =>
        GetModule(liveEventId, EXTRA_PREMIUM);
    TieredProgressRewardsEventModuleData? GetModule(LiveEventId liveEventId, int lane) => GetLane(liveEventId, lane) is { } details
        ? liveEventsProgression.GetLiveEvent(liveEventId)!.GetComponent<TieredProgressRewardsEventModuleData>(details.moduleUUID)
        : null;

    public List<PossibleReward> GetAllRemainingNormalRewards(LiveEventId liveEventId) => GetRewards(liveEventId, NORMAL);
    public List<PossibleReward> GetAllRemainingPremiumRewards(LiveEventId liveEventId) => GetRewards(liveEventId, PREMIUM);
    public List<PossibleReward> GetAllRemainingExtraPremiumRewards(LiveEventId liveEventId) => GetRewards(liveEventId, EXTRA_PREMIUM);
    public List<PossibleReward> GetAllPremiumRewards(LiveEventId liveEventId) => GetRewards(liveEventId, PREMIUM);
    public List<PossibleReward> GetAllExtraPremiumRewards(LiveEventId liveEventId) => GetRewards(liveEventId, EXTRA_PREMIUM);
    List<PossibleReward> GetRewards(LiveEventId liveEventId, int lane) =>
        GetLane(liveEventId, lane) is { } details ? tieredProgressRewardsProgression.GetPossibleRewards(details.moduleUUID, claimable: false) : [];

    public int GetAmountOfClaimableRewards(LiveEventId liveEventId) => GetPass(liveEventId)?.progressRewardsDetails?
        .Where(lane => !lane.locked).Sum(lane => tieredProgressRewardsProgression.GetAmountOfClaimableRewards(lane.moduleUUID)) ?? 0;

    public void UnlockPremiumLocally(LiveEventId liveEventId)
    {
        if (GetPass(liveEventId) == null)
        {
            services.Logger.LogError(LogTopic.BattlePass, "Trying to unlock premium for a BattlePass event that doesn't exist, LiveEventId = {0}", liveEventId);
            return;
        }
        questProgression.SetLocked(liveEventId, false);
        Unlock(liveEventId, PREMIUM);
        OnPremiumUnlocked?.Invoke();
    }

    public void UnlockExtraPremiumLocally(LiveEventId liveEventId)
    {
        if (GetPass(liveEventId) != null) Unlock(liveEventId, EXTRA_PREMIUM);
        else services.Logger.LogError(LogTopic.BattlePass, "Trying to unlock extra-premium for a BattlePass event that doesn't exist, LiveEventId = {0}", liveEventId);
    }

    void Unlock(LiveEventId liveEventId, int lane)
    {
        if (GetLane(liveEventId, lane) is not { locked: true } details) return;
        details.locked = false;
        Save();
    }

    /// <summary>Everything is claimed in each lane that is unlocked.</summary>
    public bool CanFinishBattlePassManually(LiveEventId liveEventId) => IsClaimed(liveEventId, NORMAL)
        && (!HasUnlockedPremium(liveEventId) || IsClaimed(liveEventId, PREMIUM) && (!HasUnlockedExtraPremium(liveEventId) || IsClaimed(liveEventId, EXTRA_PREMIUM)));
    bool IsClaimed(LiveEventId liveEventId, int lane) => GetModels(liveEventId, lane).All(model => model?.IsClaimed() != false);

    public void CheatAddScorePoints(LiveEventId liveEventId, int amount)
    {
        if (GetLane(liveEventId, NORMAL) is { } lane && tieredProgressRewardsProgression.TryGetCurrentProgress(lane.moduleUUID, out int progress))
        {
            tieredProgressRewardsProgression.CheatSetProgress(lane.moduleUUID, progress + amount);
        }
    }

    public void CheatClaimAllPending(LiveEventId liveEventId)
    {
        foreach (int lane in new[] { NORMAL, PREMIUM })
        {
            if (GetLane(liveEventId, lane) is not { } details || lane == PREMIUM && details.locked) continue;
            foreach (int index in tieredProgressRewardsProgression.GetClaimableRewards(details.moduleUUID))
            {
                tieredProgressRewardsProgression.Claim(details.moduleUUID, index, result =>
                {
                    if (result is OnlineTieredProgressRewardResult online) productProgression.ClaimDelayedRewards(online.DelayedRewards);
                });
            }
        }
    }
}
