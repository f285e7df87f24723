namespace KalnMeta;

/// <summary>
/// The seasonal event: missions and survival battles give points, and points give the event's currency, which buys chests. Without an event the answer is
/// none, 0, false or empty.
/// </summary>
public interface ISeasonalEventProgression : ILiveEventBasedProgression<SeasonalEventModuleData>, ITieredRewardsSingleLiveEventBasedProgression<SeasonalEventModuleData>,
    IResourceBonusCalculator, IExplicitLeaderboardProgression
{
    /// <summary>Screens show the bonus anew.</summary>
    event Action? OnEventCurrencyBonusChanged;

    /// <summary>To be called when the player opens the event.</summary>
    void StartCurrentLiveEventIfNecessary();
    LiveEventId? GetLiveEventId();
    string GetEventTheme();
    ResourceType? GetEventCurrencyResourceType();
    string GetPromotedUnitId();
    string GetSurvivalFeaturedUnitId();

    /// <summary>The faction of the hero whom the survival battles feature.</summary>
    string? GetFactionId();
    int GetTotalDays();
    string GetMetaTutorialId();

    // Points

    int GetEventPoints();
    int GetMaximumEventPoints();
    bool HasCompletedAllMilestones();
    Reward? GetNextEventPointMilestoneReward();

    // Currency and chests

    bool HasActiveCurrencyBonus();

    /// <summary>Those that came without a bonus.</summary>
    int GetEventCurrencyBonusPayouts();

    /// <summary>What the chests of the event look like.</summary>
    string GetEventChestType();

    /// <summary>Where its chests are sold.</summary>
    string? GetShopSegmentId();

    // Missions

    DateTime? GetNextQuestsSpawnTimeByTimeUnit(QuestTimeUnit timeUnit);
    DateTime? GetCurrentQuestsEndTimeByTimeUnit(QuestTimeUnit timeUnit);

    /// <summary>The day or the week of the event, from 1, and how many there are.</summary>
    (int Current, int Total) GetTimeUnitAmount(QuestTimeUnit timeUnit);
    List<string> GetQuestGroups(QuestTimeUnit timeUnit);
    bool HasQuestGroupsForTimeUnit(QuestTimeUnit timeUnit);
    List<IQuestModel> GetQuestModels();
    bool ShouldShowQuestInList(IQuestModel quest);
    int GetAmountOfClaimableQuests();

    // The premium missions

    void UnlockPremiumLocally();
    void SwitchOnCurrencyBonusLocally(LiveEventECBonusDto bonus);
    string GetPremiumOfferHeaderTerm();
    OfferProduct? GetPremiumOfferProduct();

    // Survival battles and their leaderboard

    bool HasSurvivalModule();
    bool HasLeaderboard();

    /// <summary>The list comes from the pool, and the caller gives it back.</summary>
    List<LeaderboardRewardScheduleData> GetUnclaimedRewards();
}
