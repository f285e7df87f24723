/*
 * Runs the event that releases a new hero, mostly by finding the visible live event's module and
 * passing its ids and settings to the progressions that own leaderboards, loot, quests and units.
 * Points live in the leaderboard, while the module holds the claimed milestone tier and the chest
 * tier. Battles add points through AddScorePoints, and ClaimScorePointReward then pays out one
 * milestone at a time. Chest purchases arrive through an event that the constructor subscribes to.
 * Init has to be called before anything that looks up the hero or its faction.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed class HeroReleaseEventProgression : SingleLiveEventBasedProgression<HeroReleaseEventModuleData>, IHeroReleaseEventProgression
{
    /// <summary>
    /// Equals LENGTH_OF_PHASE times MAX_AMOUNT_OF_PHASES, 7 * 2 = 14. The numbers are written
    /// separately, so a change to one has to be carried over to the others by hand.
    /// </summary>
    public const int MAX_AMOUNT_OF_DAYS = 14;
    public const int MAX_DAY_INDEX = 14;
    public const int LENGTH_OF_PHASE = 7;
    public const int MAX_AMOUNT_OF_PHASES = 2;
    public const int GRACE_PERIOD_LENGTH = 1;
    /// <summary>
    /// Used alone as the chest type when there is no faction, and otherwise as the prefix before
    /// the faction's id in lower case.
    /// </summary>
    public const string HRE_CHEST_TYPE = "hre";
    public const string EC_BONUS_REWARD_ID = "hreEcBonus";
    /// <summary>
    /// Marks, as the end of a quest icon's name, the icons that exist once per faction; see
    /// ReplaceQuestIconIfNeeded.
    /// </summary>
    public const string HRE_QUEST_INDICATOR = "_hre";

    private readonly ILeaderboardProgression _leaderboardProgression;
    private readonly IFeatureUnlocker _featureUnlocker;
    private readonly IProductProgression _productProgression;
    private readonly IQuestProgression _questProgression;
    private readonly ILootProgression _lootProgression;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IGameEventService _gameEventService;
    private readonly MetaServices _services;
    /// <summary>
    /// Null until Init has run. With a visible event, GetFactionId and all that builds on it, such
    /// as GetEventChestType and AddScorePoints, would fail before that.
    /// </summary>
    private IUnitProgression _unitProgression = null!;

    public HeroReleaseEventProgression(
        ILiveEventsProgression liveEventsProgression, ILeaderboardProgression leaderboardProgression, MetaServices services, IFeatureUnlocker featureUnlocker,
        IProductProgression productProgression, IQuestProgression questProgression, ILootProgression lootProgression)
        : base(liveEventsProgression, services.ConfigUpdates, services.State, services.Time, services.Logger)
    {
        (_leaderboardProgression, _featureUnlocker, _productProgression) = (leaderboardProgression, featureUnlocker, productProgression);
        (_questProgression, _lootProgression, _userProgressionSave) = (questProgression, lootProgression, services.Save);
        (_gameEventService, _services) = (services.Server, services);
        // The handler is called for other products too, so it filters for the event's chest
        // itself.
        productProgression.OnProductPurchased += OnProductPurchased;
    }

    /// <summary>Sets the units, which are made later.</summary>
    public void Init(IUnitProgression unitProgression) => _unitProgression = unitProgression;
    public override bool IsUnlocked() => _featureUnlocker.HasUnlockedHeroReleaseEvent();

    /// <summary>
    /// Looked up again at each access and null without a visible event. Code that needs it more
    /// than once captures it in a pattern, so that the check and the use see the same module.
    /// </summary>
    private HeroReleaseEventModuleData? Module => GetVisibleLiveEventComponent(out HeroReleaseEventModuleData? module) ? module : null;

    // The hero

    public string? GetFactionId() => GetProperties(Module)?.FactionId;
    /// <summary>
    /// Reads the module from the given event instead of the visible one, so it also answers for
    /// events that are not on show. An event without this module gives null.
    /// </summary>
    public string? GetFactionId(LiveEventProgressionData liveEvent) => GetProperties(liveEvent.GetComponent<HeroReleaseEventModuleData>())?.FactionId;
    private UnitProperties? GetProperties(HeroReleaseEventModuleData? module) =>
        module == null ? null : _unitProgression.GetPropertiesForUnit(module.unlockableHero.heroId);
    public bool IsUnlockableUnit(string unitId) => Module?.unlockableHero.heroId == unitId;
    public UnitRarity? GetUnlockableUnitBaseRarity(string unitId) => Module?.unlockableHero.baseRarity;
    public UnitAffinity? GetUnlockableUnitAffinity() => GetProperties(Module)?.Affinity;
    public IUnitModel? GetUnlockableUnit() => Module is { } module ? _unitProgression.GetUnit(module.unlockableHero.heroId) : null;
    /// <summary>
    /// A locked hero is previewed as unlocked at the event's base rarity. At the last level the
    /// hero comes back unchanged, so a result that is not null does not prove that there is a next
    /// level.
    /// </summary>
    public IUnitModel? GetUnlockableUnitNextLevel() => Module is { } module
        ? HeroEventPreviews.GetUnitNextLevel(_unitProgression.GetUnit(module.unlockableHero.heroId), module.unlockableHero.baseRarity, _unitProgression)
        : null;
    public int? GetNextLevelShardAmount() => HeroEventPreviews.GetShardAmount(GetUnlockableUnitNextLevel(), ResourceType.hreShards);
    public string GetEventChestType() => HeroEventPreviews.GetChestType(GetFactionId());

    // Points

    public long GetScorePoints() => GetLeaderboardId() is { } leaderboardId ? Math.Max(0, _leaderboardProgression.GetScorePoints(leaderboardId)) : 0;
    /// <summary>
    /// Reaching the milestone exactly is enough: with one at 500 points, 500 can be claimed and 499
    /// cannot. When no milestone is left the pattern fails and the answer is false.
    /// </summary>
    public bool CanClaimScorePointReward() => Module?.GetNextScorePointMilestoneReward() is { } milestone && GetScorePoints() >= milestone.scorePoints;

    public LootResult ClaimScorePointReward()
    {
        // The first check guarantees that a next milestone exists, which the null-forgiving access
        // below relies on. The second supplies the event and its module.
        if (!CanClaimScorePointReward() || !GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out HeroReleaseEventModuleData? module)) return LootResult.Empty();
        Loot loot = new(LootSource.LiveEvent, module.GetNextScorePointMilestoneReward()!.reward);
        // The postfix increment leaves the old value in tier, and that is the tier reported to the
        // server. If the module stood at 2, tier is 2 and the module moves on to 3. The reward has
        // already been read above, for the tier being claimed.
        int tier = module.currentScorePointTier++;
        // The first callback works out the rewards locally from the random it is handed, and the
        // second sends the tier and the seed to the server.
        LootResult given = _services.Claim(
            random =>
            {
                LootResult result = _lootProgression.ProcessRewardsLocally(random, [loot], null, null, LootSource.Chest, null);
                EventCurrencyBonusDto.IncreaseHrePayoutsIfReleveant(result.Rewards, _liveEventsProgression, _timeSource);
                return result;
            },
            (_, seed) => _gameEventService.ClaimLeaderboardTierReward(liveEvent.GetLeaderboardId()!, tier, seed));
        // The rewards were given with the running bonus, so the shown amounts need it too.
        return _lootProgression.AddResourceBonusAmount(given, LootSource.Chest);
    }

    /// <summary>
    /// Only the leaderboard call changes the score, and it is skipped without a visible event. The
    /// returned reward describes the points for display in either case. Its module comes from the
    /// active event, whereas the leaderboard and the faction come from the visible one.
    /// </summary>
    public LootReward AddScorePoints(
        int scorePoints, GameMode gameMode, int maxScorePoints, int minScorePoints, int powerScorePoints, Rarity currentGuildBossTierRarity)
    {
        if (GetLeaderboardId() is { } leaderboardId) _leaderboardProgression.AddScorePointsLocally(leaderboardId, scorePoints);
        return new()
        {
            Reward = Reward.ForResource(ResourceType.scorePoints, scorePoints),
            Source = LootSource.LiveEvent,
            AdditionalLootSourceData = new HeroReleaseEventAdditionalLootSourceData
            {
                DataComponent = GetActiveLiveEventComponent(out HeroReleaseEventModuleData? module) ? module : null,
                GameMode = gameMode,
                FactionId = GetFactionId(),
                MaxScorePoints = maxScorePoints,
                MinScorePoints = minScorePoints,
                PowerScorePoints = powerScorePoints,
                CurrentGuildBossTierRarity = currentGuildBossTierRarity,
            },
        };
    }

    /// <summary>
    /// Milestones count points as long, but a reward's amount is an int, so higher costs are
    /// capped: 3,000,000,000 becomes 2,147,483,647. Each reward is copied, so callers don't hold
    /// the calculated instance itself.
    /// </summary>
    public List<PossibleReward> GetMilestoneRewards() => Module?.scorePointConfig.rewards.ConvertAll(milestone => new PossibleReward
    {
        Reward = _lootProgression.CalculatePossibleReward(milestone.reward, LootSource.Chest, null, null).Reward?.CreateCopy(),
        Cost = Reward.ForResource(ResourceType.scorePoints, (int)Math.Min(milestone.scorePoints, int.MaxValue)),
    }) ?? [];

    // The leaderboard

    public string? GetLeaderboardId() => GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _) ? liveEvent.GetLeaderboardId() : null;

    public Task<FetchResult<PvpLeaderboardDto>> GetLeaderboardAsync()
    {
        string? leaderboardId = GetLeaderboardId();
        _logger.AddBreadcrumb(LogTopic.HeroReleaseEvent, "GetLeaderboardAsync for leaderboardId {0}", leaderboardId);
        return _leaderboardProgression.RequestLeaderboardAsync(leaderboardId);
    }

    public List<LeaderboardTierRewardConfigDto> GetTierRewards() => _leaderboardProgression.GetTierRewards(GetLeaderboardId(), fallbackMainSchedule: false);
    public LeaderboardTierRewardConfigDto? GetTierRewardForPosition(int position) =>
        _leaderboardProgression.GetTierRewardForPosition(GetLeaderboardId(), position);
    public LeaderboardPeriodRewardConfigDto? GetPeriodRewardForPosition(int position) =>
        _leaderboardProgression.GetPeriodRewardForPosition(GetLeaderboardId(), position);
    public PossibleReward? GetPossiblePeriodRewardForPosition(int position) =>
        _leaderboardProgression.GetPossiblePeriodRewardForPosition(GetLeaderboardId(), position);
    /// <summary>
    /// The empty answer is taken from the pool as well, so the caller can give the list back
    /// without checking where it came from.
    /// </summary>
    public List<LeaderboardRewardScheduleData> GetUnclaimedRewards() =>
        GetLeaderboardId() is { } leaderboardId ? _leaderboardProgression.GetUnclaimedRewards(leaderboardId) : ListPool<LeaderboardRewardScheduleData>.Get();
    /// <summary>
    /// The schedule's index starts at 0, so index 0 is shown as week 1.
    /// </summary>
    public int GetCurrentWeek() => _leaderboardProgression.GetCurrentRewardScheduleIndex(GetLeaderboardId()) + 1;
    public int GetTotalWeeks() => _leaderboardProgression.GetRewardScheduleAmount(GetLeaderboardId());

    /// <summary>
    /// The ranking counts as over only during the grace state, not in any later state.
    /// </summary>
    public bool IsLeaderboardOver() => GetLiveEventState() == LiveEventState.Grace;

    public SeasonRewardEventCurrencyData? GetDailyPayoutForPosition(int position)
    {
        // Null means that the position has no period reward or one without an id. A reward of
        // another kind than the event's currency still gives a result, with the amount 0.
        if (GetPeriodRewardForPosition(position) is not { rewardId: { } rewardId }) return null;
        Reward? reward = _lootProgression.CalculatePossibleReward(rewardId, LootSource.Chest, null, null).Reward;
        return new(reward?.IsResourceReward(ResourceType.hreCurrency) == true ? reward.Amount : 0, GetFactionId(), null, null);
    }

    /// <summary>For a new ranking the player's own state has to be fetched.</summary>
    protected override void OnLiveEventOrOfferComponentAddedInternal(List<LiveEventProgressionData> liveEvents)
    {
        // This can run repeatedly for the same event, so the state is requested only while the
        // leaderboard is unknown.
        if (GetLeaderboardId() is { } leaderboardId && !_leaderboardProgression.HasLeaderboard(leaderboardId)) _leaderboardProgression.RequestLeaderboardState(leaderboardId);
    }

    // Quests

    public List<IQuestModel> GetQuests() =>
        GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _)
        && _liveEventsProgression.TryGetLiveEventConfig(liveEvent.liveEventConfigId, out HeroReleaseEventConfigDataDto? config)
        && _questProgression.GetQuestGroup(config.questId) is { } questGroup
            ? _questProgression.GetQuestModelsByQuestGroup(questGroup)
            : [];

    /// <summary>
    /// For a faction id "Abc", "kill_hre" becomes "kill_hre_Abc". The id keeps its case here,
    /// unlike in the chest type. A null icon, another ending or a missing faction returns the
    /// input.
    /// </summary>
    public string? ReplaceQuestIconIfNeeded(string questIcon) =>
        questIcon?.EndsWith(HRE_QUEST_INDICATOR, StringComparison.Ordinal) == true && GetFactionId() is { } factionId ? $"{questIcon}_{factionId}" : questIcon;

    // More of the event's currency

    public int GetNumFragmentPayouts() => EventCurrencyBonusDto.GetNumPayouts(Module?.ecBonuses, _timeSource);
    public bool HasActiveCurrencyBonus() => EventCurrencyBonusDto.HasActiveCurrencyBonus(Module?.ecBonuses, _timeSource);
    /// <summary>
    /// The resource type alone selects the bonus; the id and the loot source have no influence.
    /// </summary>
    public int GetResourceBonusAmount(ResourceType? resourceType, string? resourceId, LootSource lootSource) =>
        EventCurrencyBonusDto.GetBonusPerPayout(resourceType, _timeSource, Module?.ecBonuses);
    public int GetXpBonusAmount(string xpId, LootSource lootSource) => 0;
    public void OnPreResourceApplied(ResourceType resourceType) { }

    // Chests

    private void OnProductPurchased(QuillmarkProductId productId, IPurchaseMetaData? metaData)
    {
        // The metadata marks a purchase as an event chest, and the id must also match the chest
        // product on offer now. Other purchases leave the tier alone.
        if (metaData is not HeroReleaseEventChestPurchaseMetaData || Module is not { } module
            || _productProgression.GetHeroReleaseEventChestProduct()?.productId != productId) return;
        // The tier is raised before saving, so that the save includes it.
        module.currentEventChestTier++;
        Save();
    }

    private void Save() => _userProgressionSave.Save(UserProgressionSaveType.All);
}
