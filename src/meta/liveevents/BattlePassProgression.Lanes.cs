/*
 * Handles the normal, premium and extra premium lanes of a battle pass, each of which points to a
 * module of tiered rewards. GetLane turns an event id and a lane index into the details of the
 * lane, and the queries pass the moduleUUID found there to the tiered rewards progression or to
 * the live event. The lock is kept in these details, so unlocking changes the data of the event in
 * place and then saves. Progress and claims belong to the tiered rewards progression, which is
 * called for them.
 */
using KalnCore;

namespace KalnMeta;

public sealed partial class BattlePassProgression
{
    /// <summary>
    /// Null if the event, its pass or the list is missing, or if the list is too short: with two
    /// lanes, index 2 gives null and no exception.
    /// </summary>
    private BattlePassProgressRewardDetails? GetLane(LiveEventId liveEventId, int lane) => GetPass(liveEventId)?.progressRewardsDetails?.ElementAtOrDefault(lane);
    private bool IsUnlocked(LiveEventId liveEventId, int lane) => GetLane(liveEventId, lane) is { locked: false };

    /// <summary>
    /// The premium lane has index 1, so finding it also means that the list has an entry for the
    /// normal lane before it.
    /// </summary>
    public bool IsProperlyConfigured(LiveEventId liveEventId) => GetLane(liveEventId, Premium) != null;
    public bool HasUnlockedPremium(LiveEventId liveEventId) => IsUnlocked(liveEventId, Premium);
    public bool HasUnlockedExtraPremium(LiveEventId liveEventId) => IsUnlocked(liveEventId, ExtraPremium);
    public bool IsExtraPremiumAvailable(LiveEventId liveEventId) => GetBattlePassShopDisplayLocation(liveEventId) != null;
    public string? GetBattlePassShopDisplayLocation(LiveEventId liveEventId) =>
        liveEventsProgression.GetLiveEvent(liveEventId)?.GetComponent<ShopEventModuleData>()?.displayLocation;
    public OfferProduct? GetPremiumProduct(LiveEventId liveEventId) => liveEventsProgression.GetLiveEvent(liveEventId)?.GetComponent<OfferEventModuleData>()?.offer;

    public TieredProgressRewardsProgress? GetNormalTieredProgressRewardsProgress(LiveEventId liveEventId) => GetProgress(liveEventId, Normal);
    public TieredProgressRewardsProgress? GetPremiumTieredProgressRewardsProgress(LiveEventId liveEventId) => GetProgress(liveEventId, Premium);
    private TieredProgressRewardsProgress? GetProgress(LiveEventId liveEventId, int lane) =>
        GetLane(liveEventId, lane) is { } details ? tieredProgressRewardsProgression.GetProgress(details.moduleUUID) : null;

    public IReadOnlyList<ITieredProgressRewardModel?> GetNormalTieredProgressRewardModels(LiveEventId liveEventId) => GetModels(liveEventId, Normal);
    public IReadOnlyList<ITieredProgressRewardModel?> GetPremiumTieredProgressRewardModels(LiveEventId liveEventId) => GetModels(liveEventId, Premium);
    public IReadOnlyList<ITieredProgressRewardModel?> GetExtraPremiumTieredProgressRewardModels(LiveEventId liveEventId) => GetModels(liveEventId, ExtraPremium);
    private IReadOnlyList<ITieredProgressRewardModel?> GetModels(LiveEventId liveEventId, int lane) =>
        GetLane(liveEventId, lane) is { } details ? tieredProgressRewardsProgression.GetModels(details.moduleUUID) : [];

    public TieredProgressRewardsEventModuleData? GetNormalTieredProgressLiveEventProgressionDataComponent(LiveEventId liveEventId) => GetModule(liveEventId, Normal);
    public TieredProgressRewardsEventModuleData? GetPremiumTieredProgressLiveEventProgressionDataComponent(LiveEventId liveEventId) => GetModule(liveEventId, Premium);
    public TieredProgressRewardsEventModuleData? GetExtraPremiumTieredProgressLiveEventProgressionDataComponent(LiveEventId liveEventId) =>
        GetModule(liveEventId, ExtraPremium);
    /// <summary>
    /// The UUID picks the module of this lane among those of the same type in the event. The event
    /// can't be null here, because GetLane has just found the lane through it.
    /// </summary>
    private TieredProgressRewardsEventModuleData? GetModule(LiveEventId liveEventId, int lane) => GetLane(liveEventId, lane) is { } details
        ? liveEventsProgression.GetLiveEvent(liveEventId)!.GetComponent<TieredProgressRewardsEventModuleData>(details.moduleUUID)
        : null;

    public List<PossibleReward> GetAllRemainingNormalRewards(LiveEventId liveEventId) => GetRewards(liveEventId, Normal);
    public List<PossibleReward> GetAllRemainingPremiumRewards(LiveEventId liveEventId) => GetRewards(liveEventId, Premium);
    public List<PossibleReward> GetAllRemainingExtraPremiumRewards(LiveEventId liveEventId) => GetRewards(liveEventId, ExtraPremium);
    public List<PossibleReward> GetAllPremiumRewards(LiveEventId liveEventId) => GetRewards(liveEventId, Premium);
    public List<PossibleReward> GetAllExtraPremiumRewards(LiveEventId liveEventId) => GetRewards(liveEventId, ExtraPremium);
    private List<PossibleReward> GetRewards(LiveEventId liveEventId, int lane) =>
        GetLane(liveEventId, lane) is { } details ? tieredProgressRewardsProgression.GetPossibleRewards(details.moduleUUID, claimable: false) : [];

    /// <summary>
    /// Locked lanes do not count: 2 claimable in the normal, 3 in an unlocked premium and 4 in a
    /// locked extra premium lane give 5.
    /// </summary>
    public int GetAmountOfClaimableRewards(LiveEventId liveEventId) => GetPass(liveEventId)?.progressRewardsDetails?
        .Where(lane => !lane.locked).Sum(lane => tieredProgressRewardsProgression.GetAmountOfClaimableRewards(lane.moduleUUID)) ?? 0;

    public void UnlockPremiumLocally(LiveEventId liveEventId)
    {
        // Unlock passes over a missing lane silently, so a missing pass is caught and logged here,
        // before the quests are touched.
        if (GetPass(liveEventId) == null)
        {
            services.Logger.LogError(LogTopic.BattlePass, "Trying to unlock premium for a BattlePass event that doesn't exist, LiveEventId = {0}", liveEventId);
            return;
        }
        questProgression.SetLocked(liveEventId, false);
        Unlock(liveEventId, Premium);
        // Comes last, so that handlers run after the quests and the lane have been dealt with. It
        // is also raised if the lane was open before.
        OnPremiumUnlocked?.Invoke();
    }

    /// <summary>
    /// Unlike the premium lane, this one unlocks no quests and raises no event.
    /// </summary>
    public void UnlockExtraPremiumLocally(LiveEventId liveEventId)
    {
        if (GetPass(liveEventId) != null) Unlock(liveEventId, ExtraPremium);
        else services.Logger.LogError(LogTopic.BattlePass, "Trying to unlock extra-premium for a BattlePass event that doesn't exist, LiveEventId = {0}", liveEventId);
    }

    private void Unlock(LiveEventId liveEventId, int lane)
    {
        // Covers both a missing lane and one that is already open; neither needs a save.
        if (GetLane(liveEventId, lane) is not { locked: true } details) return;
        details.locked = false;
        Save();
    }

    /// <summary>Whether everything in the unlocked lanes is claimed, so that the pass can be closed.</summary>
    public bool CanFinishBattlePassManually(LiveEventId liveEventId) => GetPass(liveEventId) != null && IsClaimed(liveEventId, Normal)
        && (!HasUnlockedPremium(liveEventId) || IsClaimed(liveEventId, Premium) && (!HasUnlockedExtraPremium(liveEventId) || IsClaimed(liveEventId, ExtraPremium)));
    /// <summary>
    /// All is true for an empty list, so a missing lane counts as claimed, and so does a null
    /// entry.
    /// </summary>
    private bool IsClaimed(LiveEventId liveEventId, int lane) => GetModels(liveEventId, lane).All(model => model?.IsClaimed() != false);

    public void CheatAddScorePoints(LiveEventId liveEventId, int amount)
    {
        if (GetLane(liveEventId, Normal) is { } lane && tieredProgressRewardsProgression.TryGetCurrentProgress(lane.moduleUUID, out int progress))
        {
            // CheatSetProgress takes the new total, so the amount is added to the current progress
            // first: 250 and 100 set 350.
            tieredProgressRewardsProgression.CheatSetProgress(lane.moduleUUID, progress + amount);
        }
    }

    public void CheatClaimAllPending(LiveEventId liveEventId)
    {
        foreach (int lane in new[] { Normal, Premium })
        {
            // A locked premium lane is passed over, so the cheat does not claim from it before it
            // is unlocked.
            if (GetLane(liveEventId, lane) is not { } details || lane == Premium && details.locked) continue;
            foreach (int index in tieredProgressRewardsProgression.GetClaimableRewards(details.moduleUUID))
            {
                tieredProgressRewardsProgression.Claim(details.moduleUUID, index, result =>
                {
                    // Delayed rewards come with an online result only, and are known only once the
                    // claim has reported it, so they are handed out from the callback.
                    if (result is OnlineTieredProgressRewardResult online) productProgression.ClaimDelayedRewards(online.DelayedRewards);
                });
            }
        }
    }
}
