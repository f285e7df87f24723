using System.Diagnostics.CodeAnalysis;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Battle passes: live events with up to three lanes of rewards, all for the same points. Only the active pass gains points. For an event that does not exist the answers are null, false, 0 or empty.
/// </summary>
public interface IBattlePassProgression : IResourceBonusCalculator
{
    event Action? OnPremiumUnlocked;

    void UpdateConfig(GlobalValuesDTO globalValues);

    void AddScorePointsForVictory(GameMode gameMode);
    void AddScorePointsForRaid(GameMode gameMode);
    void AddScorePointsForQuest(int amount);

    /// <summary>Adds points that come with a purchase or another reward.</summary>
    void AddScorePointsForPurchase(int amount);

    /// <summary>The points for a victory or a raid, whichever gives more.</summary>
    int GetPointsByGameMode(GameMode gameMode);
    int GetPointsForRaid(GameMode gameMode);

    /// <summary>The points after adding the running bonuses.</summary>
    int GetPointsWithBonus(int points);

    bool GetsPointsFromGameMode(GameMode gameMode);

    /// <summary>The points for a victory in each mode.</summary>
    Dictionary<GameMode, int> GetPointsByGameModeAll(LiveEventId liveEventId);
    BattlePassTheme GetCurrentBattlePassTheme();

    /// <returns>Null also while battle passes are locked.</returns>
    IBattlePassModel? GetModelOfCurrentlyVisibleEvent();

    /// <inheritdoc cref="GetModelOfCurrentlyVisibleEvent"/>
    IBattlePassModel? GetModelOfEvent(LiveEventId liveEventId);

    /// <inheritdoc cref="GetModelOfCurrentlyVisibleEvent"/>
    IBattlePassModel? GetModelOfCurrentlyActiveEvent();
    bool TryGetModelOfCurrentlyVisibleEvent([NotNullWhen(true)] out IBattlePassModel? model);
    bool TryGetModelOfCurrentlyActiveEvent([NotNullWhen(true)] out IBattlePassModel? model);

    // Lanes

    /// <summary>Whether the pass has more than one lane.</summary>
    bool IsProperlyConfigured(LiveEventId liveEventId);
    bool HasUnlockedPremium(LiveEventId liveEventId);
    bool HasUnlockedExtraPremium(LiveEventId liveEventId);
    void UnlockPremiumLocally(LiveEventId liveEventId);
    void UnlockExtraPremiumLocally(LiveEventId liveEventId);
    bool IsExtraPremiumAvailable(LiveEventId liveEventId);
    string? GetBattlePassShopDisplayLocation(LiveEventId liveEventId);
    OfferProduct? GetPremiumProduct(LiveEventId liveEventId);
    TieredProgressRewardsProgress? GetNormalTieredProgressRewardsProgress(LiveEventId liveEventId);
    TieredProgressRewardsProgress? GetPremiumTieredProgressRewardsProgress(LiveEventId liveEventId);
    IReadOnlyList<ITieredProgressRewardModel?> GetNormalTieredProgressRewardModels(LiveEventId liveEventId);
    IReadOnlyList<ITieredProgressRewardModel?> GetPremiumTieredProgressRewardModels(LiveEventId liveEventId);
    IReadOnlyList<ITieredProgressRewardModel?> GetExtraPremiumTieredProgressRewardModels(LiveEventId liveEventId);
    TieredProgressRewardsEventModuleData? GetNormalTieredProgressLiveEventProgressionDataComponent(LiveEventId liveEventId);
    TieredProgressRewardsEventModuleData? GetPremiumTieredProgressLiveEventProgressionDataComponent(LiveEventId liveEventId);
    TieredProgressRewardsEventModuleData? GetExtraPremiumTieredProgressLiveEventProgressionDataComponent(LiveEventId liveEventId);

    // All rewards of a lane, claimed or not.

    List<PossibleReward> GetAllRemainingNormalRewards(LiveEventId liveEventId);
    List<PossibleReward> GetAllRemainingPremiumRewards(LiveEventId liveEventId);
    List<PossibleReward> GetAllRemainingExtraPremiumRewards(LiveEventId liveEventId);
    List<PossibleReward> GetAllPremiumRewards(LiveEventId liveEventId);
    List<PossibleReward> GetAllExtraPremiumRewards(LiveEventId liveEventId);

    /// <summary>The number of rewards that can be claimed in the unlocked lanes.</summary>
    int GetAmountOfClaimableRewards(LiveEventId liveEventId);

    // Quests

    bool HasQuestModule(LiveEventId liveEventId);
    List<QuestId> GetQuests(LiveEventId liveEventId);
    List<IQuestModel> GetQuestModels(LiveEventId liveEventId);
    int GetAmountOfClaimableQuests(LiveEventId liveEventId);
    bool IsQuestGroupCategory(string? groupName, QuestTimeUnit timeUnit);
    List<string> GetQuestGroups(LiveEventId liveEventId, QuestTimeUnit timeUnit);
    DateTime? GetNextQuestsSpawnTimeByTimeUnit(LiveEventId liveEventId, QuestTimeUnit timeUnit);
    DateTime? GetCurrentQuestsEndTimeByTimeUnit(LiveEventId liveEventId, QuestTimeUnit timeUnit);

    // Time

    /// <returns>Null for the starter pass, which has no end.</returns>
    TimeSpan? GetTimeLeft(LiveEventId liveEventId);

    /// <returns>The present day or week, counted from 1, and how many there are.</returns>
    (int Current, int Total) GetTimeUnitAmount(LiveEventId liveEventId, QuestTimeUnit timeUnit);
    void StartLiveEventIfNecessary(LiveEventId liveEventId);
    TimeSpan? GetStarterBoosterTimeRemaining();
    int GetEventCurrencyBonusPayouts();

    /// <summary>The id of the tutorial for the pass's screen.</summary>
    string? GetMetaTutorialId();
    string? GetRegularBattlePassFeaturedUnitId(LiveEventId liveEventId);

    // The starter pass ends when the player closes it.

    bool IsStarterBattlePass(LiveEventId liveEventId);
    bool CanFinishBattlePassManually(LiveEventId liveEventId);
    void FinishBattlePassManually(LiveEventId liveEventId, Action? onFinish);

    // For developers

    void CheatAddScorePoints(LiveEventId liveEventId, int amount);
    void CheatClaimAllPending(LiveEventId liveEventId);
}

/// <summary>One battle pass in the form that screens use. It always shows the present state.</summary>
/// <seealso cref="IBattlePassProgression"/>
public interface IBattlePassModel
{
    LiveEventId GetLiveEventId();
    bool IsProperlyConfigured();
    IReadOnlyList<ITieredProgressRewardModel?> GetNormalTieredProgressRewardModels();
    IReadOnlyList<ITieredProgressRewardModel?> GetPremiumTieredProgressRewardModels();
    IReadOnlyList<ITieredProgressRewardModel?> GetExtraPremiumTieredProgressRewardModels();
    TieredProgressRewardsProgress? GetNormalTieredProgressRewardsProgress();
    TieredProgressRewardsEventModuleData? GetNormalTieredProgressLiveEventProgressionDataComponent();
    TieredProgressRewardsEventModuleData? GetPremiumTieredProgressLiveEventProgressionDataComponent();
    TieredProgressRewardsEventModuleData? GetExtraPremiumTieredProgressLiveEventProgressionDataComponent();
    List<PossibleReward> GetAllRemainingNormalRewards();
    List<PossibleReward> GetAllRemainingPremiumRewards();
    List<PossibleReward> GetAllRemainingExtraPremiumRewards();
    List<PossibleReward> GetAllPremiumRewards();
    List<PossibleReward> GetAllExtraPremiumRewards();
    bool IsExtraPremiumAvailable();
    bool HasUnlockedPremium();
    bool HasUnlockedExtraPremium();
    int GetAmountOfClaimableRewards();
    int GetAmountOfClaimableQuests();
    string? GetBattlePassShopDisplayLocation();
    OfferProduct? GetPremiumProduct();
    void CheatAddScore(int amount);
    void CheatClaimAllPending();
    Dictionary<GameMode, int> GetPointsByGameModeAll();

    /// <summary>The level, counted from 1; 0 before the first tier.</summary>
    Level GetFirstUnclaimedTierLevel();

    /// <inheritdoc cref="GetFirstUnclaimedTierLevel"/>
    Level GetLastCompletedTierLevel();
    bool HasQuestModule();
    List<QuestId> GetQuests();
    List<IQuestModel> GetQuestModels();
    bool ShouldShowInQuestList(IQuestModel questModel);
    DateTime? GetNextQuestsSpawnTimeByTimeUnit(QuestTimeUnit timeUnit);
    DateTime? GetCurrentQuestsEndTimeByTimeUnit(QuestTimeUnit timeUnit);
    TimeSpan? GetTimeLeft();
    bool IsStarterBattlePass();
    (int Current, int Total) GetTimeUnitAmount(QuestTimeUnit timeUnit);
    void StartLiveEventIfNecessary();
    List<string> GetQuestGroups(QuestTimeUnit timeUnit);
    TimeSpan? GetStarterBoosterTimeRemaining();
    bool CanFinishBattlePassManually();
    void FinishBattlePassManually(Action? onFinish);
    string? GetRegularBattlePassFeaturedUnitId();
}
