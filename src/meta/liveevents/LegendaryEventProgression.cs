/*
 * Keeps the player's side of the legendary hero event: it finds the visible event, builds its
 * lanes of battles, moves shards and currency, and answers questions from screens. Refresh is the
 * centre: it stores the event with its modules, then has CreateModels rebuild the lanes and the
 * end timer. Construction must be followed by Init, which supplies the unit and battle pass parts
 * and runs Refresh; config changes and player syncs lead back there. Event shards form one
 * balance: HandleLiveEventStarted fills it from the hero's kept shards, and Settle gives the hero
 * what is left.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class LegendaryEventProgression : SingleLiveEventBasedProgression<LegendaryHeroEventDataModule>, ILegendaryEventProgression, ILiveEventChangeListener,
    IOfferUnlockedListener
{
    public const int DEFAULT_START_BATTLE_COST = 1;
    public const int MAX_AMOUNT_OF_DAYS = 7;
    public const int GRACE_PERIOD_LENGTH = 1;
    public const int MAX_DAY_INDEX = 7;
    public const string LEG_CHEST_TYPE = "leg";
    public const string EC_BONUS_REWARD_ID = "legEcBonus";
    public const string INTERNAL_CHEST_TYPE = "hre";
    public const string HRE_QUEST_INDICATOR = "_hre";

    private readonly IFeatureUnlocker _featureUnlocker;
    private readonly IProductProgression _productProgression;
    private readonly IQuestProgression _questProgression;
    private readonly IResourceProgression _resourceProgression;
    private readonly ITieredProgressRewardsProgression _tieredProgressRewardsProgression;
    private readonly ILiveEventsStaminaProgression _liveEventsStaminaProgression;
    private readonly IQuestEventHandler _questEventHandler;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IGameEventService _gameEventService;
    private readonly IQuestEvents _questEvents;
    private readonly ITrackerProgression _trackerProgression;
    private readonly IOnlineFeatureDecider _onlineFeatureDecider;
    private readonly ITimeScheduler _timeScheduler;
    private readonly IBattleReconciliationProgression _battleReconciliationProgression;
    private readonly IGameServices _account;
    /// <summary>
    /// Null until Init has run, despite the type, so the hero methods that read it must not be
    /// called before then.
    /// </summary>
    private IUnitProgression _unitProgression = null!;
    private IBattlePassProgression _battlePassProgression = null!;
    private BattleSetsConfigDto? _battleSetsConfig;
    private GlobalValuesDTO _globalValues;

    /// <summary>
    /// Set only by Refresh, and null while no legendary event is visible. Read it through LiveEvent
    /// unless a Refresh has just happened.
    /// </summary>
    private LiveEventProgressionData? _liveEvent;
    /// <summary>Kept when the event disappears, because settling it still needs the hero.</summary>
    private LegendaryHeroEventDataModule? _module;
    private TieredProgressRewardsEventModuleData? _tieredModule;
    /// <summary>
    /// Encounters by lane index, in the order of the battle set. A lane without a battle set still
    /// has an entry, with an empty list.
    /// </summary>
    private readonly Dictionary<int, List<ILegendaryEventEncounterModel>> _lanes = [];
    /// <summary>
    /// The same encounters by the key that GetKey makes from lane and battle number, so two lanes
    /// may use the same battle number.
    /// </summary>
    private readonly Dictionary<string, ILegendaryEventEncounterModel> _encounters = [];
    /// <summary>
    /// Ids of the pending end timer, kept so that the next CreateModels can remove it. Without
    /// this, each Refresh would leave one more Settle call waiting.
    /// </summary>
    private readonly List<CallbackId> _scheduled = [];

    public LegendaryEventProgression(
        ILiveEventsProgression liveEventsProgression, MetaServices services, IFeatureUnlocker featureUnlocker, IProductProgression productProgression,
        IQuestProgression questProgression, IResourceProgression resourceProgression, ITieredProgressRewardsProgression tieredProgressRewardsProgression,
        ILiveEventsStaminaProgression liveEventsStaminaProgression, BattleSetsConfigDto? battleSetsConfig, GlobalValuesDTO globalValuesConfig,
        ITrackerProgression trackerProgression, IOnlineFeatureDecider onlineFeatureDecider, IBattleReconciliationProgression battleReconciliationProgression)
        : base(liveEventsProgression, services.ConfigUpdates, services.State, services.Time, services.Logger)
    {
        (_featureUnlocker, _productProgression, _questProgression) = (featureUnlocker, productProgression, questProgression);
        (_resourceProgression, _tieredProgressRewardsProgression) = (resourceProgression, tieredProgressRewardsProgression);
        (_liveEventsStaminaProgression, _questEventHandler, _userProgressionSave) = (liveEventsStaminaProgression, services.Quests, services.Save);
        (_gameEventService, _battleSetsConfig, _globalValues, _questEvents) = (services.Server, battleSetsConfig, globalValuesConfig, services.QuestChanges);
        (_trackerProgression, _onlineFeatureDecider, _timeScheduler) = (trackerProgression, onlineFeatureDecider, services.Scheduler);
        (_battleReconciliationProgression, _account) = (battleReconciliationProgression, services.Account);
        // The handlers are registered last because they use the fields assigned above.
        productProgression.OnProductPurchased += OnProductPurchased;
        productProgression.AddOfferUnlockedListener(this);
    }

    /// <summary>Sets the parts of the player's state that are made later.</summary>
    public void Init(IUnitProgression unitProgression, IBattlePassProgression battlePassProgression)
    {
        (_unitProgression, _battlePassProgression) = (unitProgression, battlePassProgression);
        // The constructor builds no models, so this makes them once both late parts are set.
        Refresh();
        // If another event has begun since, the shards belong to its hero.
        if (LiveEvents.Exists(liveEvent => liveEvent.started)) return;
        // There is one shard balance for the whole list, so the first ended event with a hero
        // takes all of it and later ones find zero. Settle returns at once for a null module.
        foreach (LiveEventProgressionData ended in _liveEventsProgression.EndedWhileAway) Settle(ended.GetComponent<LegendaryHeroEventDataModule>());
    }

    /// <summary>
    /// Only stores the new values. The lanes keep the old battles until PostUpdateConfig runs
    /// Refresh, so the two calls belong together in this order.
    /// </summary>
    public void UpdateConfig(BattleSetsConfigDto? battleSetsConfig, GlobalValuesDTO globalValuesConfig) =>
        (_battleSetsConfig, _globalValues) = (battleSetsConfig, globalValuesConfig);
    public void PostUpdateConfig() => Refresh();
    public void PostSyncFromPlayerState() => Refresh();
    public override bool IsUnlocked() => _featureUnlocker.HasUnlockedLegendaryEvent();

    // The event

    private LiveEventProgressionData? LiveEvent
    {
        // A missing event is looked up again on each read, so an event that becomes visible later
        // is found without a signal. The cost is that each such read also rebuilds the lanes.
        get
        {
            if (_liveEvent == null) Refresh();
            return _liveEvent;
        }
    }

    /// <summary>
    /// Unlike LiveEvent, this can still return the last event's module after that event has gone,
    /// because Refresh does not clear it. Use VisibleModule where an ended event must count as
    /// none.
    /// </summary>
    private LegendaryHeroEventDataModule? Module
    {
        get
        {
            if (_module == null) Refresh();
            return _module;
        }
    }

    /// <summary>
    /// Asks the base class on each read instead of using the stored module, so it turns null as
    /// soon as the event is no longer visible, even if no Refresh has run.
    /// </summary>
    private LegendaryHeroEventDataModule? VisibleModule => GetVisibleLiveEventComponent(out LegendaryHeroEventDataModule? module) ? module : null;

    /// <summary>
    /// Brings the stored event in line with what is visible now. It may run at any time and as
    /// often as needed, since everything it builds is first thrown away.
    /// </summary>
    private void Refresh()
    {
        (_liveEvent, _tieredModule) = (null, null);
        // When nothing is visible, the event and tiered module stay null but _module keeps its
        // last value, so CreateModels still builds lanes from it.
        if (GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out LegendaryHeroEventDataModule? module))
        {
            (_liveEvent, _module, _tieredModule) = (liveEvent, module, liveEvent.GetComponent<TieredProgressRewardsEventModuleData>());
        }
        CreateModels();
    }

    /// <summary>
    /// Rebuilds lanes, encounters and the end timer from _module. Encounter objects are replaced
    /// each time, so a reference held from before a Refresh is no longer the one in these
    /// collections.
    /// </summary>
    private void CreateModels()
    {
        _lanes.Clear();
        _encounters.Clear();
        // The old timer goes before the early return below, so it is removed even when there is no
        // module to build from.
        if (_scheduled.Count > 0) _timeScheduler.RemoveCallbacks(_scheduled, clearCallbackList: true);
        if (_module == null) return;
        // An event without an end gets no timer, and neither does a module kept from an event that
        // has gone. The callback reads _module when it fires, not when it is scheduled.
        if (_liveEvent?.visibleUntil is { } end) _timeScheduler.ScheduleCallback(end.ToMillisecondTimestamp<Server>(), () => Settle(_module), _scheduled);
        foreach (LegendaryBattleLane lane in _module.lanes)
        {
            // The empty list is stored before the battle set is looked up, so a lane with missing
            // config exists but has no encounters. The other lanes are still built.
            List<ILegendaryEventEncounterModel> encounters = _lanes[lane.laneIndex] = [];
            if (_battleSetsConfig?.GetValueOrDefault(lane.battleSetId ?? "") is not { } battleSet)
            {
                _logger.LogWarning("No battles for lane {0} of the legendary event: {1}", lane.laneIndex, lane.battleSetId);
                continue;
            }
            foreach (BattleSetConfigDto battle in battleSet)
            {
                LegendaryEventEncounterModel encounter = new(this, lane.laneIndex, battle);
                // The first battle with a given number wins, and a repeat is left out of both
                // collections to keep them in step. With numbers 1, 2, 2, the lane gets two
                // encounters and one warning.
                if (_encounters.TryAdd(GetKey(lane.laneIndex, battle.battleNr), encounter)) encounters.Add(encounter);
                else _logger.LogWarning("Battle {0} is twice in lane {1} of the legendary event", battle.battleNr, lane.laneIndex);
            }
            // The entry point of a lane is the first battle in config order, whatever its number
            // is. An empty lane has nothing to unlock.
            if (encounters.Count > 0) UnlockEncounterIfNeeded(lane.laneIndex, encounters[0].BattleNr);
        }
    }

    public void StartCurrentLiveEventIfNecessary()
    {
        // Being visible is not enough: the server time must also lie in the active slot, and an
        // event already marked as started is left alone.
        if (GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _) && !liveEvent.started && liveEvent.activeTimeSlot.InSlot(_timeSource.GetServerTimeUtcAsDateTime()))
        {
            _liveEventsProgression.MarkLiveEventAsSeen(liveEvent.liveEventId);
        }
    }

    /// <summary>
    /// Moves the hero's kept shards into the event balance. With 30 kept, the balance gains 30 and
    /// the kept amount drops by 30, so calling this again adds nothing until Settle has stored
    /// more.
    /// </summary>
    public void HandleLiveEventStarted(LiveEventProgressionData liveEvent)
    {
        if (!liveEvent.TryGetComponent<LegendaryHeroEventDataModule>(out var module)) return;
        Refresh();
        // Shards that the hero has kept from an earlier run of the event count again.
        string hero = module.unlockableHero.heroId;
        int shards = _resourceProgression.GetResourceAmount(ResourceCategory.LegendaryEventShardsInternal, hero);
        if (shards <= 0) return;
        _resourceProgression.AddResourceLocally(ResourceType.legendaryEventShards, shards);
        _resourceProgression.ReduceResourceLocally(ResourceCategory.LegendaryEventShardsInternal, hero, shards);
    }

    public void HandleOnOfferUnlocked(OfferGUID? offerGUID, long updateId)
    {
        // Goes on only if the visible event has an offer module for this very offer. The
        // comparison with true also turns away the case of no event or no components, where the
        // result is null.
        if (offerGUID == null || LiveEvent?.components?.Exists(module => module is OfferEventModuleData offer && offer.offer?.offerProductId == offerGUID) != true) return;
        StartCurrentLiveEventIfNecessary();
        QMLogger.LogDebug("Starting legendary live event because offer was unlocked.");
    }

    /// <summary>Settles an event that is over: remaining shards go to the hero, and remaining currency is lost.</summary>
    private void Settle(LegendaryHeroEventDataModule? module)
    {
        // Without a hero id there is nowhere to put the shards, so nothing is touched, not even
        // the currency.
        if (string.IsNullOrEmpty(module?.unlockableHero.heroId)) return;
        // Both balances are read before anything changes. With 12 shards and 40 currency, the hero
        // gets 12 and both balances lose their full amount; a second call then finds zero and
        // moves nothing.
        int shards = _resourceProgression.GetResourceAmount(ResourceType.legendaryEventShards);
        int currency = _resourceProgression.GetResourceAmount(ResourceType.legendaryEventCurrency);
        if (shards > 0)
        {
            _resourceProgression.AddResourceLocally(ResourceCategory.LegendaryEventShardsInternal, module.unlockableHero.heroId, shards);
            _resourceProgression.ReduceResourceLocally(ResourceType.legendaryEventShards, shards);
        }
        if (currency > 0) _resourceProgression.ReduceResourceLocally(ResourceType.legendaryEventCurrency, currency);
        Save();
    }

    /// <summary>
    /// Joins the hero's id and the start time in milliseconds, so two runs with the same hero get
    /// different ids. The result is empty if the event, its start or the unit is missing.
    /// </summary>
    public string GenerateUIEventId() =>
        GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _) && liveEvent.activeTimeSlot.start is { } start && GetUnlockableUnit() is { } unit
            ? $"{unit.Id}_{start.ToMillisecondTimestamp<Server>().ToLong()}"
            : "";

    public List<IQuestModel> GetQuests() => Module is { } module && _liveEventsProgression.TryGetLiveEventConfig(module, out LegendaryHeroEventConfigDataDto? config)
        ? _questProgression.GetQuestModelsByQuestGroups(config.questGroups ?? [])
        : [];

    public int GetTotalDays() => MAX_AMOUNT_OF_DAYS;
    public string? GetMetaTutorialId() => _globalValues.legendaryEventMetaTutorialId;
    /// <summary>
    /// This and the next three getters read Module, so they go on answering for the last event
    /// after it has disappeared. They give 0 when no module has been found.
    /// </summary>
    public int GetHeroEventOrdinal() => Module?.heroEventOrdinal ?? 0;
    public int GetHeroEventMaxRuns() => Module?.heroEventMaxRuns ?? 0;
    public int GetFinalEventShardsPerLegShard() => Module?.finalEventShardsPerLegShard ?? 0;
    public int GetFinalEventGoldPerLegCurrency() => Module?.finalEventGoldPerLegCurrency ?? 0;

    // The hero

    public string? GetFactionId() => VisibleModule is { } module ? _unitProgression.GetPropertiesForUnit(module.unlockableHero.heroId)?.FactionId : null;
    public bool IsUnlockableUnit(string unitId) => VisibleModule?.unlockableHero.heroId == unitId;
    public IUnitModel? GetUnlockableUnit() => VisibleModule is { } module ? _unitProgression.GetUnit(module.unlockableHero.heroId) : null;
    public IUnitModel? GetUnlockableUnitNextLevel() => VisibleModule is { } module
        ? HeroEventPreviews.GetUnitNextLevel(_unitProgression.GetUnit(module.unlockableHero.heroId), module.unlockableHero.baseRarity, _unitProgression)
        : null;
    /// <summary>
    /// Takes the amount from the next level's preview, counted in event shards. With no visible
    /// event, the preview method receives a null unit.
    /// </summary>
    public int? GetNextLevelShardAmount() => HeroEventPreviews.GetShardAmount(GetUnlockableUnitNextLevel(), ResourceType.legendaryEventShards);

    // Currency and chests

    public int GetNumFragmentPayouts() => Module?.ecBonusPayouts ?? 0;
    public bool HasActiveCurrencyBonus() => VisibleModule?.ecBonus?.IsActive(_timeSource) == true;
    /// <summary>
    /// Gives the bonus amount only while it applies to this resource type, otherwise 0. The
    /// resource id and loot source play no part in the answer.
    /// </summary>
    public int GetResourceBonusAmount(ResourceType? resourceType, string? resourceId, LootSource lootSource) =>
        VisibleModule?.ecBonus is { } bonus && bonus.CurrentlyAppliesTo(resourceType, _timeSource) ? bonus.amount ?? 0 : 0;
    public int GetXpBonusAmount(string xpId, LootSource lootSource) => 0;
    public void OnPreResourceApplied(ResourceType resourceType) { }
    public string GetEventChestType() => HeroEventPreviews.GetChestType(GetFactionId());
    public string? GetShopSegmentId() => Module?.shopSegmentId;

    private void OnProductPurchased(QuillmarkProductId productId, IPurchaseMetaData? metaData)
    {
        // A purchase counts only if it carries chest metadata, the event is still visible and the
        // product is the chest now on offer. Other purchases raise the same event and must not
        // move the tier.
        if (metaData is not LegendaryEventChestPurchaseMetaData || VisibleModule is not { } module
            || _productProgression.GetLegendaryEventChestProduct()?.productId != productId) return;
        module.currentEventChestTier++;
        Save();
    }

    // Milestones

    public int GetScorePoints() => Module?.GetCurrentProgress(null) ?? 0;
    public bool CanClaimScorePointReward() => TieredProgress?.HasClaimableReward == true;
    public List<PossibleReward> GetMilestoneRewards() =>
        TieredModule is { } tiers ? _tieredProgressRewardsProgression.GetPossibleRewards(tiers.uuid, claimable: false) : [];

    // While a reward can be claimed, the progress already shows the level after it.
    public int GetCurrentTierMaxScore() => SumPoints(1);
    public int GetPreviousTierMaxScore() => SumPoints(0);
    public int GetPreviousScorePointMilestoneRewardAmount() => GetMilestoneAmount(-1);
    public int GetNextScorePointMilestoneRewardAmount() => GetMilestoneAmount(0);
    /// <summary>
    /// Adds up the first level + further deltas, one fewer when IsBehindReward is set. With deltas
    /// 100, 150, 200 at level 1, the current maximum is 250 and the previous 100; behind a reward
    /// they are 100 and 0. Take gives nothing for a negative count and stops at the end of the
    /// list, so no range check is needed.
    /// </summary>
    private int SumPoints(int further) => TieredProgress is { } progress
        ? progress.RatingDeltas.Take(progress.CurrentProgression.level + further - (progress.IsBehindReward ? 1 : 0)).Sum()
        : 0;

    /// <summary>
    /// The reward index is the level plus further. At level 0 the previous index is -1, which fails
    /// the pattern and gives 0, as does a reward that is not a drop table reward.
    /// </summary>
    private int GetMilestoneAmount(int further) =>
        TieredModule is { } tiers && TieredProgress is { } progress && progress.CurrentProgression.level + further is >= 0 and var index
        && _tieredProgressRewardsProgression.GetPossibleChestOrDroptableReward(tiers.uuid, index) is PossibleDropTableReward reward
            ? reward.PossibleReward.Reward?.Amount ?? 0
            : 0;

    /// <summary>
    /// LiveEvent must be read first, because that read may run Refresh and fill _tieredModule.
    /// </summary>
    private TieredProgressRewardsEventModuleData? TieredModule => LiveEvent == null ? null : _tieredModule;
    private TieredProgressRewardsProgress? TieredProgress => TieredModule is { } tiers ? _tieredProgressRewardsProgression.GetProgress(tiers.uuid) : null;

    public TieredProgressRewardsEventModuleData? GetTieredRewardEventModuleData()
    {
        if (LiveEvent == null) _logger.LogWarning("Could not find legendary event when getting tiered rewards.");
        else if (_tieredModule == null) _logger.LogWarning("Could not find tiered reward module for legendary event.");
        return _tieredModule;
    }

    public LegendaryHeroEventDataModule? GetLegendaryHeroEventModuleData()
    {
        LegendaryHeroEventDataModule? module = LiveEvent?.GetComponent<LegendaryHeroEventDataModule>();
        // Tests the field because the line above has already tried a Refresh; the property would
        // run another one when there is no event.
        if (_liveEvent == null) _logger.LogWarning("Could not find legendary event when getting legendary event component.");
        else if (module == null) _logger.LogWarning("Could not find legendary event progression component.");
        return module;
    }

    private void Save() => _userProgressionSave.Save(UserProgressionSaveType.All);
}
