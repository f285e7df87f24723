/*
 * Binds one live event id to the battle pass progression, so that callers need not pass it around.
 * Nearly all members forward to the progression, and nothing is cached, so two models of the same
 * event agree and show the current state. The model does work of its own in the two tier levels,
 * which it counts from the progress of the normal and premium lanes. A missing lane shows as a
 * null progress or module and as an empty list of rewards.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <inheritdoc cref="IBattlePassModel"/>
public sealed class BattlePassModel(LiveEventId liveEventId, IBattlePassProgression battlePassProgression) : IBattlePassModel
{
    /// <summary>
    /// Counts from the uncapped progression, unlike GetFirstUnclaimedTierLevel, which takes the
    /// current one with the capped check. Without a normal lane there is no tier to count, so the
    /// level is locked.
    /// </summary>
    public Level GetLastCompletedTierLevel() =>
        GetNormalTieredProgressRewardsProgress() is { } normal
            ? Level.CreateValidOrLockedLevel(CountTiers(normal.UncappedProgression, normal.HasCompletedAllUncapped())) : Level.CreateLocked();

    public Level GetFirstUnclaimedTierLevel()
    {
        if (GetNormalTieredProgressRewardsProgress() is not { } normal) return Level.CreateLocked();
        // While a tier is being filled, its index equals the number of finished ones. After the
        // last tier there is no next index, hence the extra 1 in CountTiers: with ten tiers, index
        // 9 counts as 9 until all are complete, and then as 10.
        int level = CountTiers(normal.CurrentProgression, normal.HasCompletedAllCapped());
        if (HasUnlockedPremium() && GetPremiumTieredProgressRewardsProgress() is { } premium)
        {
            // The lane that is further behind decides: 6 in the normal and 4 in the premium lane
            // give 4. A locked premium lane is left out, so it can't hold the level back.
            level = Math.Min(level, CountTiers(premium.CurrentProgression, premium.HasCompletedAllCapped()));
        }
        return Level.CreateValidOrLockedLevel(level);
    }

    /// <summary>The number of finished tiers, which is also the index of the tier that is being filled.</summary>
    private static int CountTiers(CurrentProgression at, bool hasCompletedAll) => at.level + (hasCompletedAll ? 1 : 0);

    public LiveEventId GetLiveEventId() => liveEventId;
    /// <summary>
    /// A quest leaves the list as soon as it has a claim date.
    /// </summary>
    public bool ShouldShowInQuestList(IQuestModel questModel) => !questModel.HasClaimDate();
    /// <summary>
    /// Takes no event id: the progression looks at the pass that is visible now, whichever event
    /// this model is bound to.
    /// </summary>
    public TimeSpan? GetStarterBoosterTimeRemaining() => battlePassProgression.GetStarterBoosterTimeRemaining();
    public void CheatAddScore(int amount) => battlePassProgression.CheatAddScorePoints(liveEventId, amount);

    // The rest is asked from the progression.

    public bool IsProperlyConfigured() => battlePassProgression.IsProperlyConfigured(liveEventId);
    /// <summary>
    /// An entry can be null, so callers must check each one before they use it.
    /// </summary>
    public IReadOnlyList<ITieredProgressRewardModel?> GetNormalTieredProgressRewardModels() => battlePassProgression.GetNormalTieredProgressRewardModels(liveEventId);
    public IReadOnlyList<ITieredProgressRewardModel?> GetPremiumTieredProgressRewardModels() => battlePassProgression.GetPremiumTieredProgressRewardModels(liveEventId);
    public IReadOnlyList<ITieredProgressRewardModel?> GetExtraPremiumTieredProgressRewardModels() => battlePassProgression.GetExtraPremiumTieredProgressRewardModels(liveEventId);
    public TieredProgressRewardsProgress? GetNormalTieredProgressRewardsProgress() => battlePassProgression.GetNormalTieredProgressRewardsProgress(liveEventId);
    public TieredProgressRewardsProgress? GetPremiumTieredProgressRewardsProgress() => battlePassProgression.GetPremiumTieredProgressRewardsProgress(liveEventId);
    public TieredProgressRewardsEventModuleData? GetNormalTieredProgressLiveEventProgressionDataComponent() => battlePassProgression.GetNormalTieredProgressLiveEventProgressionDataComponent(liveEventId);
    public TieredProgressRewardsEventModuleData? GetPremiumTieredProgressLiveEventProgressionDataComponent() => battlePassProgression.GetPremiumTieredProgressLiveEventProgressionDataComponent(liveEventId);
    public TieredProgressRewardsEventModuleData? GetExtraPremiumTieredProgressLiveEventProgressionDataComponent() => battlePassProgression.GetExtraPremiumTieredProgressLiveEventProgressionDataComponent(liveEventId);
    public List<PossibleReward> GetAllRemainingNormalRewards() => battlePassProgression.GetAllRemainingNormalRewards(liveEventId);
    public List<PossibleReward> GetAllRemainingPremiumRewards() => battlePassProgression.GetAllRemainingPremiumRewards(liveEventId);
    public List<PossibleReward> GetAllRemainingExtraPremiumRewards() => battlePassProgression.GetAllRemainingExtraPremiumRewards(liveEventId);
    public List<PossibleReward> GetAllPremiumRewards() => battlePassProgression.GetAllPremiumRewards(liveEventId);
    public List<PossibleReward> GetAllExtraPremiumRewards() => battlePassProgression.GetAllExtraPremiumRewards(liveEventId);
    /// <summary>
    /// Depends on the shop module of the event and not on the lock of the lane, so it can stay true
    /// after the lane is unlocked.
    /// </summary>
    public bool IsExtraPremiumAvailable() => battlePassProgression.IsExtraPremiumAvailable(liveEventId);
    public bool HasUnlockedPremium() => battlePassProgression.HasUnlockedPremium(liveEventId);
    public bool HasUnlockedExtraPremium() => battlePassProgression.HasUnlockedExtraPremium(liveEventId);
    public int GetAmountOfClaimableRewards() => battlePassProgression.GetAmountOfClaimableRewards(liveEventId);
    public int GetAmountOfClaimableQuests() => battlePassProgression.GetAmountOfClaimableQuests(liveEventId);
    public string? GetBattlePassShopDisplayLocation() => battlePassProgression.GetBattlePassShopDisplayLocation(liveEventId);
    public OfferProduct? GetPremiumProduct() => battlePassProgression.GetPremiumProduct(liveEventId);
    public void CheatClaimAllPending() => battlePassProgression.CheatClaimAllPending(liveEventId);
    public Dictionary<GameMode, int> GetPointsByGameModeAll() => battlePassProgression.GetPointsByGameModeAll(liveEventId);
    public bool HasQuestModule() => battlePassProgression.HasQuestModule(liveEventId);
    public List<QuestId> GetQuests() => battlePassProgression.GetQuests(liveEventId);
    public List<IQuestModel> GetQuestModels() => battlePassProgression.GetQuestModels(liveEventId);
    public DateTime? GetNextQuestsSpawnTimeByTimeUnit(QuestTimeUnit timeUnit) => battlePassProgression.GetNextQuestsSpawnTimeByTimeUnit(liveEventId, timeUnit);
    public DateTime? GetCurrentQuestsEndTimeByTimeUnit(QuestTimeUnit timeUnit) => battlePassProgression.GetCurrentQuestsEndTimeByTimeUnit(liveEventId, timeUnit);
    /// <summary>
    /// Null means that there is no countdown to show: for a starter pass, for an event without an
    /// end time, or when there is no pass.
    /// </summary>
    public TimeSpan? GetTimeLeft() => battlePassProgression.GetTimeLeft(liveEventId);
    public bool IsStarterBattlePass() => battlePassProgression.IsStarterBattlePass(liveEventId);
    public (int Current, int Total) GetTimeUnitAmount(QuestTimeUnit timeUnit) => battlePassProgression.GetTimeUnitAmount(liveEventId, timeUnit);
    public void StartLiveEventIfNecessary() => battlePassProgression.StartLiveEventIfNecessary(liveEventId);
    public List<string> GetQuestGroups(QuestTimeUnit timeUnit) => battlePassProgression.GetQuestGroups(liveEventId, timeUnit);
    /// <summary>
    /// FinishBattlePassManually does not repeat this check, so callers have to ask here first.
    /// </summary>
    public bool CanFinishBattlePassManually() => battlePassProgression.CanFinishBattlePassManually(liveEventId);
    public void FinishBattlePassManually(Action? onFinish) => battlePassProgression.FinishBattlePassManually(liveEventId, onFinish);
    public string? GetRegularBattlePassFeaturedUnitId() => battlePassProgression.GetRegularBattlePassFeaturedUnitId(liveEventId);
}
