namespace KalnMeta;

/// <summary>
/// The seasonal event: missions and survival battles give points, points give the event's currency, and the currency buys chests. Without an event the answers are null, 0, false or empty.
/// </summary>
public interface ISeasonalEventProgression : ILiveEventBasedProgression<SeasonalEventModuleData>, ITieredRewardsSingleLiveEventBasedProgression<SeasonalEventModuleData>,
    IResourceBonusCalculator, IExplicitLeaderboardProgression
{
    /// <summary>Raised when the bonus has changed, so that screens show it again.</summary>
    event Action? OnEventCurrencyBonusChanged;

    /// <summary>Called when the player opens the event.</summary>
    void StartCurrentLiveEventIfNecessary();
    LiveEventId? GetLiveEventId();
    string GetEventTheme();
    ResourceType? GetEventCurrencyResourceType();
    string GetPromotedUnitId();
    string GetSurvivalFeaturedUnitId();

    /// <summary>The faction of the hero who is featured in the survival battles.</summary>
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

    /// <summary>The number of payouts that came without a bonus.</summary>
    int GetEventCurrencyBonusPayouts();

    /// <summary>The type of the event's chests, which decides their look.</summary>
    string GetEventChestType();

    /// <summary>The part of the shop that sells the event's chests.</summary>
    string? GetShopSegmentId();

    // Missions

    DateTime? GetNextQuestsSpawnTimeByTimeUnit(QuestTimeUnit timeUnit);
    DateTime? GetCurrentQuestsEndTimeByTimeUnit(QuestTimeUnit timeUnit);

    /// <summary>The present day or week of the event, counted from 1, and how many there are.</summary>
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

    /// <summary>The list comes from a pool, and the caller has to give it back.</summary>
    List<LeaderboardRewardScheduleData> GetUnclaimedRewards();
}
