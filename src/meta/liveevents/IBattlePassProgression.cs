using System.Diagnostics.CodeAnalysis;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Battle passes: live events with up to three lanes of rewards, which all climb on the same points. Only the active pass gains points. An event
/// that is not there answers none, false, 0 or empty.
/// </summary>
public interface IBattlePassProgression : IResourceBonusCalculator
{
    event Action? OnPremiumUnlocked;

    void UpdateConfig(GlobalValuesDTO globalValues);

    void AddScorePointsForVictory(GameMode gameMode);
    void AddScorePointsForRaid(GameMode gameMode);
    void AddScorePointsForQuest(int amount);

    /// <summary>From any other reward.</summary>
    void AddScorePointsForPurchase(int amount);

    /// <summary>For a victory or a raid, whichever gives more.</summary>
    int GetPointsByGameMode(GameMode gameMode);
    int GetPointsForRaid(GameMode gameMode);

    /// <summary>What comes of so many points now that some bonus may run.</summary>
    int GetPointsWithBonus(int points);

    bool GetsPointsFromGameMode(GameMode gameMode);

    /// <summary>For victories.</summary>
    Dictionary<GameMode, int> GetPointsByGameModeAll(LiveEventId liveEventId);
    BattlePassTheme GetCurrentBattlePassTheme();

    /// <returns>None also while the player has no battle pass yet.</returns>
    IBattlePassModel? GetModelOfCurrentlyVisibleEvent();

    /// <inheritdoc cref="GetModelOfCurrentlyVisibleEvent"/>
    IBattlePassModel? GetModelOfEvent(LiveEventId liveEventId);

    /// <inheritdoc cref="GetModelOfCurrentlyVisibleEvent"/>
    IBattlePassModel? GetModelOfCurrentlyActiveEvent();
    bool TryGetModelOfCurrentlyVisibleEvent([NotNullWhen(true)] out IBattlePassModel? model);
    bool TryGetModelOfCurrentlyActiveEvent([NotNullWhen(true)] out IBattlePassModel? model);

    // Lanes

    /// <summary>It has more than one lane.</summary>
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

    /// <summary>In all lanes that are unlocked.</summary>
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

    /// <returns>None for the pass of beginners, which does not run out.</returns>
    TimeSpan? GetTimeLeft(LiveEventId liveEventId);

    /// <returns>The day or week, from 1, and how many there are.</returns>
    (int Current, int Total) GetTimeUnitAmount(LiveEventId liveEventId, QuestTimeUnit timeUnit);
    void StartLiveEventIfNecessary(LiveEventId liveEventId);
    TimeSpan? GetStarterBoosterTimeRemaining();
    int GetEventCurrencyBonusPayouts();

    /// <summary>The tutorial for the screen.</summary>
    string? GetMetaTutorialId();
    string? GetRegularBattlePassFeaturedUnitId(LiveEventId liveEventId);

    // The pass of beginners ends when the player says so.

    bool IsStarterBattlePass(LiveEventId liveEventId);
    bool CanFinishBattlePassManually(LiveEventId liveEventId);
    void FinishBattlePassManually(LiveEventId liveEventId, Action? onFinish);

    // For developers

    void CheatAddScorePoints(LiveEventId liveEventId, int amount);
    void CheatClaimAllPending(LiveEventId liveEventId);
}

/// <summary>The battle pass of one event, for screens. It always tells the current state.</summary>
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

    /// <summary>From 1; 0 before the first tier.</summary>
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
