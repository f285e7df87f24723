/*
 * Tracks the seasonal live event for the player: points, the currency bonus, chests, missions, the
 * premium offer and the leaderboard of survival battles. UpdateCache stores the visible event and
 * its module in _liveEvent and _liveEventState; other methods read these fields or, through
 * VisibleModule, the module that is visible now. Purchases, unlocked offers, finished survival
 * battles and changes of live events arrive through callbacks. Counting a payout or a chest
 * purchase changes the module in place and then saves. Init has to run before the faction of a
 * featured hero is asked for.
 */
using KalnCore;

namespace KalnMeta;

public sealed class SeasonalEventProgression : TieredRewardsSingleLiveEventBasedProgression<SeasonalEventModuleData>, ISeasonalEventProgression, ILiveEventChangeListener,
    IOfferUnlockedListener
{
    public const int GRACE_PERIOD_LENGTH = 1;
    public const string SEASONAL_CHEST_TYPE = "seasonal";
    public const string SEASONAL_EC_BONUS_REWARD_ID = "seasonalEcBonus";
    public const string SEASONAL_EVENT_CURRENCY_PREFIX = "seasonalEventCurrency";
    private const string PremiumOfferLocation = "specialOffer";

    private readonly IQuestProgression _questProgression;
    private readonly IProductProgression _productProgression;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IFeatureUnlocker _featureUnlocker;
    private readonly IProductViewsConfig _productViewsConfig;
    private readonly ILiveEventsSurvivalModuleProgression _survivalModuleProgression;
    private readonly ILeaderboardProgression _leaderboardProgression;
    private readonly ILootProgression _lootProgression;
    /// <summary>
    /// Null until Init runs. Only GetFactionId reads it.
    /// </summary>
    private IUnitProgression _unitProgression = null!;
    /// <summary>
    /// Null until UpdateCache finds a visible event, and again after a forced refresh that finds
    /// none.
    /// </summary>
    private LiveEventProgressionData? _liveEvent;
    /// <summary>Kept when the event disappears, so that open screens keep their texts.</summary>
    private SeasonalEventModuleData? _liveEventState;

    /// <summary>
    /// Raised when a refresh brings a different bonus object and when a bonus is switched on
    /// locally.
    /// </summary>
    public event Action? OnEventCurrencyBonusChanged;

    public SeasonalEventProgression(
        ILiveEventsProgression liveEventsProgression, IQuestProgression questProgression, IProductProgression productProgression,
        ITieredProgressRewardsProgression tieredProgressRewardsProgression, MetaServices services, IFeatureUnlocker featureUnlocker,
        IProductViewsConfig productViewsConfig, ILiveEventsSurvivalModuleProgression survivalModuleProgression, ILeaderboardProgression leaderboardProgression,
        ILootProgression lootProgression)
        : base(tieredProgressRewardsProgression, liveEventsProgression, services.ConfigUpdates, services.State, services.Time, services.Logger)
    {
        (_questProgression, _productProgression, _userProgressionSave) = (questProgression, productProgression, services.Save);
        (_featureUnlocker, _productViewsConfig, _survivalModuleProgression) = (featureUnlocker, productViewsConfig, survivalModuleProgression);
        (_leaderboardProgression, _lootProgression) = (leaderboardProgression, lootProgression);
        productProgression.OnProductPurchased += OnProductPurchased;
        productProgression.AddOfferUnlockedListener(this);
        survivalModuleProgression.OnCompleteBattle += OnCompleteSurvivalBattle;
    }

    /// <summary>Sets the units, which are made later.</summary>
    public void Init(IUnitProgression unitProgression)
    {
        // Stored before the refresh, which can raise OnEventCurrencyBonusChanged, so that a
        // listener asking for the faction finds the units.
        _unitProgression = unitProgression;
        UpdateCache(force: true);
    }

    public void PostSyncFromPlayerState() => UpdateCache(force: true);
    public override bool IsUnlocked() => _featureUnlocker.HasUnlockedSeasonalEvent();

    // The event

    /// <param name="force">Whether to refresh even if the event is the same, because the server may have sent it again.</param>
    private void UpdateCache(bool force)
    {
        // Forgetting the event makes the comparison of ids below fail, so an event sent again
        // under the same id is read anew. If no event is visible, _liveEvent stays null while
        // _liveEventState keeps the last module.
        if (force) _liveEvent = null;
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out SeasonalEventModuleData? module) || liveEvent.liveEventId == _liveEvent?.liveEventId) return;
        // Has to be worked out before the fields are overwritten. The comparison is by reference:
        // a new bonus object with equal values counts as a change, while null followed by null
        // doesn't.
        bool hasOtherBonus = !ReferenceEquals(module.ecBonus, _liveEventState?.ecBonus);
        (_liveEvent, _liveEventState) = (liveEvent, module);
        // Raised last, so that listeners reading this object already see the new event and module.
        if (hasOtherBonus) OnEventCurrencyBonusChanged?.Invoke();
    }

    /// <summary>
    /// Searches on demand while nothing is cached, so each call tries again until an event is
    /// visible.
    /// </summary>
    protected override LiveEventProgressionData? GetLiveEvent()
    {
        if (_liveEvent == null) UpdateCache(force: true);
        return _liveEvent;
    }

    /// <summary>
    /// Unlike _liveEventState, this doesn't outlive the event. Bonuses, payouts and chest purchases
    /// go through it, so they stop when it gives null.
    /// </summary>
    private SeasonalEventModuleData? VisibleModule => GetVisibleLiveEventComponent(out SeasonalEventModuleData? module) ? module : null;

    public void StartCurrentLiveEventIfNecessary()
    {
        UpdateCache(force: false);
        // Marks the event only if it hasn't started and the server's time lies within its active
        // slot. An event that is visible outside that slot is left alone.
        if (GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _) && !liveEvent.started && liveEvent.activeTimeSlot.InSlot(_timeSource.GetServerTimeUtcAsDateTime()))
        {
            _liveEventsProgression.MarkLiveEventAsSeen(liveEvent.liveEventId);
        }
    }

    public void HandleLiveEventStarted(LiveEventProgressionData liveEvent)
    {
        // Other kinds of live events are ignored. The refresh is forced because an event already
        // cached under the same id would otherwise be kept.
        if (liveEvent.TryGetComponent<SeasonalEventModuleData>(out _)) UpdateCache(force: true);
    }

    public void HandleOnOfferUnlocked(OfferGUID? offerGUID, long updateId)
    {
        // Reacts only to an offer that one of the event's own offer modules names. GetLiveEvent is
        // used instead of the field, so that the event is looked up if it isn't cached yet.
        if (offerGUID == null || GetLiveEvent()?.components?.Exists(module => module is OfferEventModuleData offer && offer.offer?.offerProductId == offerGUID) != true) return;
        StartCurrentLiveEventIfNecessary();
        QMLogger.LogDebug("Starting seasonal live event because offer was unlocked.");
    }

    /// <summary>
    /// Reads the field without looking for an event, so it can be null while the getters based on
    /// _liveEventState still answer with the last event's values.
    /// </summary>
    public LiveEventId? GetLiveEventId() => _liveEvent?.liveEventId;
    public string GetEventTheme() => _liveEventState?.theme ?? "";
    public ResourceType? GetEventCurrencyResourceType() => _liveEventState?.resourceId;
    public string GetPromotedUnitId() => _liveEventState?.promotedUnitId ?? "";
    public string GetMetaTutorialId() => _liveEventState?.tutorialId ?? "";
    public int GetTotalDays() => _liveEvent?.GetTotalDays() ?? 0;

    // Points

    public int GetEventPoints()
    {
        // A missing module is logged and counts as 0 points, so callers get a number in either
        // case.
        if (_liveEventState == null) QMLogger.LogError("Live event state not initialised when getting points");
        return _liveEventState?.points ?? 0;
    }

    /// <summary>
    /// Changes the cached module in place, so GetEventPoints returns the new sum at once. Without a
    /// module the points are dropped and an error is logged.
    /// </summary>
    public void AddEventPoints(int points)
    {
        if (_liveEventState == null) QMLogger.LogError("Live event state not initialised when adding points");
        else _liveEventState.points += points;
    }

    public int GetMaximumEventPoints() => _liveEventState?.maxPoints ?? 0;
    /// <summary>
    /// Looks only at the last milestone, so it relies on costs that rise along the list. With costs
    /// of 100, 300 and 500, 499 points give false and 500 give true. An empty list or a last
    /// milestone without a cost gives false.
    /// </summary>
    public bool HasCompletedAllMilestones() => GetMilestoneRewards() is [.., { Cost: { } cost }] && GetEventPoints() >= cost.Amount;

    // Currency

    public bool HasActiveCurrencyBonus() => VisibleModule?.ecBonus?.IsActive(_timeSource) == true;
    public int GetEventCurrencyBonusPayouts() => _liveEventState?.ecBonusPayouts ?? 0;
    /// <summary>
    /// The event's bonus concerns resources, so experience gets nothing extra.
    /// </summary>
    public int GetXpBonusAmount(string xpId, LootSource lootSource) => 0;

    /// <summary>
    /// A missing resource type stands for the event's own currency. The result is the amount to
    /// add, and 0 if there is no bonus, it doesn't apply to the resource now, or it has no amount.
    /// </summary>
    public int GetResourceBonusAmount(ResourceType? resourceType, string? resourceId, LootSource lootSource) =>
        VisibleModule is { ecBonus: { } bonus } module && bonus.CurrentlyAppliesTo(resourceType ?? module.resourceId, _timeSource) ? bonus.amount ?? 0 : 0;

    public void SwitchOnCurrencyBonusLocally(LiveEventECBonusDto bonus)
    {
        if (VisibleModule is not { } module) return;
        // Written straight into the module, so the bonus counts without waiting for a refresh.
        // This bypasses UpdateCache, so the event has to be raised here.
        module.ecBonus = bonus;
        OnEventCurrencyBonusChanged?.Invoke();
    }

    /// <summary>Counts payouts without a bonus: a bonus that the player buys later is paid for these as well.</summary>
    public void OnPreResourceApplied(ResourceType resourceType)
    {
        // Resources other than the event's currency aren't counted. Three payouts before a bonus
        // and two while it is active leave ecBonusPayouts at 3.
        if (VisibleModule is not { } module || module.resourceId != resourceType || module.ecBonus?.IsActive(_timeSource) == true) return;
        module.ecBonusPayouts++;
        Save();
    }

    // Chests

    public string GetEventChestType() => _liveEventState?.chestId ?? "";
    public string? GetShopSegmentId() => _liveEventState?.shopSegmentId;

    private void OnProductPurchased(QuillmarkProductId productId, IPurchaseMetaData? metaData)
    {
        // The tier rises only if the purchase carries the seasonal chest's metadata, a module is
        // visible and the product is the current chest product. A purchase without metadata is
        // ignored.
        if (metaData is not SeasonalEventChestPurchaseMetaData || VisibleModule is not { } module
            || _productProgression.GetSeasonalEventChestProduct()?.productId != productId) return;
        module.currentEventChestTier++;
        Save();
    }

    // Missions

    public DateTime? GetNextQuestsSpawnTimeByTimeUnit(QuestTimeUnit timeUnit) => _liveEvent == null
        ? null
        : _liveEventsProgression.GetLiveEvent(_liveEvent.liveEventId)?.GetComponent<QuestsEventModuleData>()?.GetNextQuestsSpawnTime(timeUnit.ToString())?.ToDateTime();
    /// <summary>
    /// Seasonal missions run until the event's active slot ends, the others until the next ones
    /// spawn. Null when no event is cached.
    /// </summary>
    public DateTime? GetCurrentQuestsEndTimeByTimeUnit(QuestTimeUnit timeUnit) =>
        timeUnit == QuestTimeUnit.seasonal ? _liveEvent?.activeTimeSlot.end : GetNextQuestsSpawnTimeByTimeUnit(timeUnit);

    /// <summary>
    /// Seasonal missions span the whole event, which makes one period, (1, 1). Weekly passes a
    /// period length of 7 and any other unit 1. Without an event both numbers are 0.
    /// </summary>
    public (int Current, int Total) GetTimeUnitAmount(QuestTimeUnit timeUnit)
    {
        if (GetLiveEvent() is not { } liveEvent) return (0, 0);
        if (timeUnit == QuestTimeUnit.seasonal) return (1, 1);
        return liveEvent.GetPeriod(_timeSource, timeUnit == QuestTimeUnit.weekly ? 7 : 1);
    }

    /// <summary>
    /// The null check covers the whole chain, so a missing module gives an empty list instead of
    /// failing.
    /// </summary>
    public List<string> GetQuestGroups(QuestTimeUnit timeUnit) =>
        [.. _liveEventState?.questGroups.Where(group => group.category == timeUnit).Select(group => group.groupName) ?? []];
    public bool HasQuestGroupsForTimeUnit(QuestTimeUnit timeUnit) => _liveEventState?.questGroups.Exists(group => group.category == timeUnit) == true;
    public List<IQuestModel> GetQuestModels() => _liveEvent == null ? [] : _questProgression.GetLiveEventQuestModels(_liveEvent.liveEventId);
    /// <summary>
    /// A mission leaves the list once it has a claim date.
    /// </summary>
    public bool ShouldShowQuestInList(IQuestModel quest) => !quest.HasClaimDate();
    public int GetAmountOfClaimableQuests() => _liveEvent == null ? 0 : _questProgression.GetNumberOfFinishedLiveEventQuests(_liveEvent.liveEventId);

    // The premium missions

    public void UnlockPremiumLocally()
    {
        // Lifts the lock on the event's missions in the quest progression. If the event or its
        // module is missing, nothing is unlocked and an error is logged.
        if (_liveEvent != null && _liveEventState != null) _questProgression.SetLocked(_liveEvent.liveEventId, false);
        else
        {
            _logger.LogError(
                LogTopic.SeasonalEvent, "Trying to unlock premium for a Seasonal event that doesn't exist, LiveEventId = {0}", _liveEvent?.liveEventId.GetStringValue() ?? "");
        }
    }

    /// <summary>
    /// The offer has to be visible in its display location, belong to this event and contain the
    /// premium reward. If several do, the first is taken.
    /// </summary>
    public OfferProduct? GetPremiumOfferProduct() => _liveEvent == null ? null : _productProgression.GetVisibleProductsInDisplayLocation(PremiumOfferLocation)
        .OfType<OfferProduct>().FirstOrDefault(offer => offer.liveEventId == _liveEvent.liveEventId && offer.rewards?.Exists(IsPremium) == true);
    public string GetPremiumOfferHeaderTerm() =>
        GetPremiumOfferProduct() is { } offer ? _productViewsConfig.GetProductName(offer.TryGetProductId(), PremiumOfferLocation) : "";
    /// <summary>
    /// The name is taken from the enum member, so renaming the member changes which offers count as
    /// premium. Case doesn't matter: "seasonalpremium" matches too.
    /// </summary>
    private static bool IsPremium(PossibleRewardString reward) =>
        string.Equals(reward.GetStringValue(), nameof(RewardType.SeasonalPremium), StringComparison.OrdinalIgnoreCase);

    // Survival battles

    public bool HasSurvivalModule() => _liveEvent?.TryGetComponent<SurvivalEventModuleData>(out _) == true;
    /// <summary>
    /// Looked up on each access and null without a cached event, which the getters below turn into
    /// an empty string or null.
    /// </summary>
    private SurvivalEventModuleData.SurvivalConfigDto? SurvivalConfig => _liveEvent == null ? null : _survivalModuleProgression.GetSurvivalConfig(_liveEvent.liveEventId);
    public string GetSurvivalFeaturedUnitId() => SurvivalConfig?.featuredHeroId ?? "";
    /// <summary>
    /// The units are touched only when a featured hero is set, so without one the result is null
    /// even before Init.
    /// </summary>
    public string? GetFactionId() => SurvivalConfig?.featuredHeroId is { } heroId ? _unitProgression.GetPropertiesForUnit(heroId)?.FactionId : null;

    private void OnCompleteSurvivalBattle(LiveEventId liveEventId, int score)
    {
        // Drops scores of other live events, and scores for which there is no leaderboard id. The
        // score is set locally, without requesting the leaderboard again.
        if (liveEventId == _liveEvent?.liveEventId && LeaderboardId is { } leaderboardId) _leaderboardProgression.SetHighScorePointsLocally(leaderboardId, score);
    }

    protected override void OnLiveEventOrOfferComponentAddedInternal(List<LiveEventProgressionData> liveEvents)
    {
        if (!liveEvents.HasComponent<SeasonalEventModuleData>()) return;
        // Refreshed first, because LeaderboardId depends on the cached event. The state is then
        // requested only for a leaderboard that isn't known yet, so further additions don't repeat
        // the request.
        UpdateCache(force: true);
        if (LeaderboardId is { } leaderboardId && !_leaderboardProgression.HasLeaderboard(leaderboardId)) _leaderboardProgression.RequestLeaderboardState(leaderboardId);
    }

    // The leaderboard

    /// <summary>The id of the event's ranking, which only exists with survival battles.</summary>
    private string? LeaderboardId => HasSurvivalModule() && GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _) ? liveEvent.GetLeaderboardId() : null;

    public bool HasLeaderboard() => LeaderboardId is { } leaderboardId && _leaderboardProgression.HasLeaderboard(leaderboardId);
    public List<LeaderboardRewardScheduleData> GetUnclaimedRewards() =>
        LeaderboardId is { } leaderboardId ? _leaderboardProgression.GetUnclaimedRewards(leaderboardId) : ListPool<LeaderboardRewardScheduleData>.Get();
    /// <summary>
    /// Null without a leaderboard, which GetDailyPayoutForPosition treats like a position without a
    /// reward.
    /// </summary>
    public LeaderboardPeriodRewardConfigDto? GetPeriodRewardForPosition(int position) =>
        LeaderboardId is { } leaderboardId ? _leaderboardProgression.GetPeriodRewardForPosition(leaderboardId, position) : null;
    public PossibleReward? GetPossiblePeriodRewardForPosition(int position) =>
        LeaderboardId is { } leaderboardId ? _leaderboardProgression.GetPossiblePeriodRewardForPosition(leaderboardId, position) : null;
    public LeaderboardTierRewardConfigDto? GetTierRewardForPosition(int position) =>
        LeaderboardId is { } leaderboardId ? _leaderboardProgression.GetTierRewardForPosition(leaderboardId, position) : null;
    public List<LeaderboardTierRewardConfigDto> GetTierRewards() =>
        LeaderboardId is { } leaderboardId ? _leaderboardProgression.GetTierRewards(leaderboardId, fallbackMainSchedule: true) : [];

    public Task<FetchResult<PvpLeaderboardDto>> GetLeaderboardAsync()
    {
        // Read once, so that the breadcrumb, the check and the request use the same id. The
        // property looks up the visible event on each access.
        string? leaderboardId = LeaderboardId;
        _logger.AddBreadcrumb(LogTopic.SeasonalEvent, "GetLeaderboardAsync for leaderboardId {0}", leaderboardId);
        // A missing leaderboard comes back as a failed task instead of being thrown here, so the
        // caller meets it when awaiting.
        return leaderboardId != null
            ? _leaderboardProgression.RequestLeaderboardAsync(leaderboardId)
            : Task.FromException<FetchResult<PvpLeaderboardDto>>(new InvalidOperationException("SeasonalEventLeaderboard: No leaderboard found!"));
    }

    /// <summary>
    /// True only during the grace state, so neither a running event nor one past that state counts.
    /// </summary>
    public bool IsLeaderboardOver() => GetLiveEventState() == LiveEventState.Grace;

    public SeasonRewardEventCurrencyData? GetDailyPayoutForPosition(int position)
    {
        // Null means that the position has no reward or that its reward has no id.
        if (GetPeriodRewardForPosition(position) is not { rewardId: { } rewardId }) return null;
        Reward? reward = _lootProgression.CalculatePossibleReward(rewardId, LootSource.Chest, null, null).Reward;
        ResourceType? currency = GetEventCurrencyResourceType();
        // A reward in something other than the event's currency still gives an object, but with
        // amount 0: 50 of the event's currency yield 50, and 50 of another resource yield 0.
        return new(currency is { } type && reward?.IsResourceReward(type) == true ? reward.Amount : 0, null, GetEventTheme(), currency);
    }

    private void Save() => _userProgressionSave.Save(UserProgressionSaveType.All);
}
