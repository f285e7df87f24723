/*
 * Keeps the state of the one visible live event of this kind and answers questions about its
 * battles, scores and milestones. Refresh takes over the event, its module and its config, then
 * rebuilds the tiers, the path, the milestones and the battle tokens from them. _places leads from
 * an encounter to its entry in the config, while _path holds the order in which battles open.
 * Stars in one battle open the next, and the scores together make milestones claimable. _module
 * outlives the event's visibility, whereas VisibleModule asks again at each use, so the two can
 * give different answers.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class LinearHeroEventProgression : SingleLiveEventBasedProgression<LinearHeroEventModuleData>, ILinearHeroEventProgression, ILiveEventChangeListener
{
    private readonly IBattlePassProgression _battlePassProgression;
    private readonly IGameEventService _gameEventService;
    private readonly IProductProgression _productProgression;
    private readonly IRandomGenerator _randomGenerator;
    private readonly MetaServices _services;
    private readonly IFeatureUnlocker _featureUnlocker;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IUnitProgression _unitProgression;
    private readonly IQuestEventHandler _questEventHandler;
    private readonly IQuestEvents _questEvents;
    private readonly ITrackerProgression _trackerProgression;
    private readonly ILootProgression _lootProgression;
    private readonly IOnlineFeatureDecider _onlineFeatureDecider;
    private readonly IBattleReconciliationProgression _battleReconciliationProgression;
    /// <summary>
    /// The token progression below is built on this same object, so what
    /// UpdateBattleTokenProgression writes here is what it works with. Replacing the object would
    /// part the two.
    /// </summary>
    private readonly LinearHeroEventBattleTokenProgressionData _battleTokenData = new();
    private readonly LinearHeroEventBattleTokenProgression _battleTokenProgression;

    // Kept when the event disappears, because its last battle may still be going on.
    private LiveEventProgressionData? _liveEvent;
    /// <summary>
    /// Refresh replaces this but does not set it back to null, so it can belong to an event that is
    /// no longer visible. Methods that must work until the last battle ends use it instead of
    /// VisibleModule.
    /// </summary>
    private LinearHeroEventModuleData? _module;
    /// <summary>
    /// Null if no config was found for the module; tiers, path and milestones are then empty.
    /// </summary>
    private LinearHeroEventConfigDataDto? _config;
    private LinearHeroEventScoreConfig? _scoreConfig;
    private List<ILinearHeroEventTierModel> _tiers = [];
    private List<ILinearHeroEventMilestoneModel> _milestones = [];
    /// <summary>
    /// The indices are positions in the config's arrays, so this must be rebuilt whenever _config
    /// changes.
    /// </summary>
    private readonly Dictionary<LinearHeroEventEncounterId, TierAndBattleIndex> _places = [];
    /// <summary>
    /// All battles in the order of play, across the tiers. The battle before an entry is the one
    /// that unlocks it.
    /// </summary>
    private readonly List<LinearHeroEventEncounterId> _path = [];

    public LinearHeroEventProgression(
        ILiveEventsProgression liveEventsProgression, BattleServices battleServices, MetaServices services, IFeatureUnlocker featureUnlocker)
        : base(liveEventsProgression, services.ConfigUpdates, services.State, services.Time, services.Logger)
    {
        _services = services;
        (_battlePassProgression, _gameEventService, _productProgression, _randomGenerator) =
            (battleServices.BattlePass, services.Server, battleServices.Products, services.Random);
        (_featureUnlocker, _userProgressionSave, _unitProgression, _questEventHandler) =
            (featureUnlocker, services.Save, battleServices.Units, services.Quests);
        (_questEvents, _trackerProgression, _lootProgression, _onlineFeatureDecider) =
            (services.QuestChanges, battleServices.Trackers, battleServices.Loot, battleServices.OnlineFeatures);
        _battleReconciliationProgression = battleServices.Reconciliation;
        _battleTokenProgression = new(_battleTokenData, services.Server, battleServices.Resources, null, services.Quests, services.Logger);
    }

    // The event

    public void Init() => Refresh(force: true);
    /// <summary>
    /// The event's id can stay the same while its content changes, so an unforced refresh would
    /// keep the old config.
    /// </summary>
    public void PostUpdateConfig() => Refresh(force: true);
    public void PostSyncFromPlayerState() => Refresh(force: true);
    public override bool IsUnlocked() => _featureUnlocker.HasUnlockedLinearHeroEvent();
    /// <summary>
    /// The base drops its cached events before it calls this, so Refresh already sees the added
    /// one.
    /// </summary>
    protected override void OnLiveEventOrOfferComponentAddedInternal(List<LiveEventProgressionData> liveEvents) => Refresh(force: false);

    public void StartCurrentLiveEventIfNecessary()
    {
        // An event can become visible just because time passes, without any callback, so this
        // looks again first.
        Refresh(force: false);
        if (_liveEvent is { started: false } && IsCurrentEventActive()) _liveEventsProgression.MarkLiveEventAsSeen(_liveEvent.liveEventId);
    }

    public void HandleLiveEventStarted(LiveEventProgressionData liveEvent)
    {
        if (!liveEvent.HasComponent<LinearHeroEventModuleData>()) return;
        // The refresh has to come first, because the tokens are counted with the regeneration time
        // from this event's config. The granted amount is then sent to the server with the start.
        Refresh(force: true);
        _gameEventService.StartLinearHeroEvent(GrantExtraTokensForMissedTimeSinceEventStart(liveEvent));
    }

    /// <summary>Gives a player who joins late the tokens that would have grown since the event began.</summary>
    public int GrantExtraTokensForMissedTimeSinceEventStart(LiveEventProgressionData liveEvent)
    {
        int seconds = _battleTokenProgression.GetConfiguredStaminaRegenerationTime();
        // Without a regeneration time there is nothing to count, and the division below would be
        // by zero.
        if (seconds <= 0) return 0;
        // With 3600 seconds for a token and 9000 seconds passed, 2.5 becomes 3. Halves go up here,
        // while the default rounding of Math.Round would give 2.
        int amount = (int)Math.Round(liveEvent.GetTimePassed(_timeSource).TotalSeconds / seconds, MidpointRounding.AwayFromZero);
        Breadcrumb("Granting tokens for being late: {0}", amount);
        _battleTokenProgression.Add(amount);
        return amount;
    }

    /// <param name="force">Whether to refresh even if the event is the same, because the server may have sent it again.</param>
    private void Refresh(bool force)
    {
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out LinearHeroEventModuleData? module))
        {
            // Only the event is forgotten. The module, the config and the path stay for a battle
            // that is still going on, and an event with the same id is taken over again when it
            // comes back.
            if (force) _liveEvent = null;
            return;
        }
        if (!force && liveEvent.liveEventId == _liveEvent?.liveEventId) return;
        (_liveEvent, _module) = (liveEvent, module);
        // The config must be read before the steps below, since the tokens, the score, the tiers
        // and the milestones are all made from it.
        _liveEventsProgression.TryGetLiveEventConfig(module, out _config);
        _battleTokenProgression.UpdateConfig(_config);
        _battleTokenProgression.End = liveEvent.GetEndTime();
        // Without score points in the config this stays null, and the highest possible score is
        // then 0.
        _scoreConfig = _config?.scorePoints is not { } points ? null : new()
        {
            ScoreForEachStar = points.pointsPerStar, ScoreForNoDamageTakenByAnyHero = points.pointsForPerfectRun,
            ScoreForLightningVictory = points.maxPointsForLightningVictory,
        };
        CreateTierModels();
        CreateMilestoneModels();
        UpdateBattleTokenProgression();
    }

    private void CreateTierModels()
    {
        _places.Clear();
        _path.Clear();
        // A new list is made instead of clearing the old one, because GetTiers hands it out and a
        // caller may still be reading it.
        _tiers = [];
        // If the config or its tiers are missing, the length is null, the comparison is false and
        // the loop does not run. The inner loop treats missing battles alike.
        for (int tier = 0; tier < _config?.tiers?.Length; tier++)
        {
            List<ILinearHeroEventEncounterModel> encounters = [];
            for (int battle = 0; battle < _config.tiers[tier].battles?.Length; battle++)
            {
                LinearHeroEventEncounterId id = _config.tiers[tier].battles[battle].battleNr;
                // The first battle with a number wins, and a later one is logged and left out. The
                // index still counts it: with the numbers 1, 1, 2, battle 2 gets index 2, which is
                // its true position in the config, though it is second in the tier's list.
                if (!_places.TryAdd(id, new(tier, battle)))
                {
                    _logger.LogError(LogTopic.LinearHeroEvent, "Two battles of the event have the number {0}", id);
                    continue;
                }
                // The path and the models grow together, so a position in _path is also the
                // position in all tiers' encounters put in a row. GetNeighbour relies on this.
                _path.Add(id);
                encounters.Add(new LinearHeroEventEncounterModel(this, id));
            }
            _tiers.Add(new LinearHeroEventTierModel(this, tier, encounters));
        }
    }

    private void CreateMilestoneModels() => _milestones = [.. Milestones.Select((_, index) => new LinearHeroEventMilestoneModel(this, index))];

    private void UpdateBattleTokenProgression()
    {
        _battleTokenData.SetLiveEventState(_module);
        if (_config == null || _module == null) return;
        // A readable time shows that tokens were saved before, and these are taken over. Without
        // one the player starts with a full stock: with a maxStamina of 5, he gets 5 of 5.
        if (_module.stamina?.lastUpdatedThreshold.ToTimeOrNull() != null)
        {
            _battleTokenData.SyncFromPlayerState(_module.stamina);
            return;
        }
        // The spent tokens are kept in the module; otherwise each refresh would fill them up.
        _module.stamina ??= new();
        _battleTokenData.SetEnergy(_config.maxStamina, _config.maxStamina);
    }

    /// <summary>
    /// Asks for the visible event each time. Stars and scores read through this become 0 once the
    /// event is out of sight, although _module still has them.
    /// </summary>
    private LinearHeroEventModuleData? VisibleModule => GetVisibleLiveEventComponent(out LinearHeroEventModuleData? module) ? module : null;

    /// <summary>
    /// Compares the time slot with the server's time. Whether the feature is unlocked is not asked
    /// here.
    /// </summary>
    public bool IsCurrentEventActive() => _liveEvent?.activeTimeSlot.InSlot(_timeSource.GetServerTimeUtcAsDateTime()) == true;
    public string? GetHeroId() => _config?.unitId;
    public UnitProperties? GetUnitProperties() => _unitProgression.GetPropertiesForUnit(_config?.unitId);
    public string? GetHeroFactionId() => GetUnitProperties()?.FactionId;
    public string? GetTutorialId() => _config?.tutorialId;
    public string? GetVisualId() => _config?.visualId;
    public string? GetVisualId(LiveEventConfigId liveEventConfigId) =>
        _liveEventsProgression.TryGetLiveEventConfig(liveEventConfigId, out LinearHeroEventConfigDataDto? config) ? config.visualId : null;
    public ILinearHeroEventBattleTokenProgression GetBattleTokenProgression() => _battleTokenProgression;
    public LinearHeroEventScoreConfig? GetLinearHeroEventScoreConfig() => _scoreConfig;
    public List<PossibleReward> GetStarRewardsOfBundleBonusOffer() =>
        _lootProgression.CalculatePossibleRewardsAndRemoveUnknownRewards(_config?.offerBundleBonus?.rewardsPerStar);
    /// <summary>
    /// The guaranteed rewards count once and the rewards per star once for each star. Two
    /// guaranteed entries and one per star make 9 entries at 7 stars, before unknown ones are
    /// removed.
    /// </summary>
    public List<PossibleReward> GetBundleBonus() => _lootProgression.CalculatePossibleRewardsAndRemoveUnknownRewards(
        [.. _config?.offerBundleBonus?.guaranteedRewards ?? [], .. Enumerable.Repeat(_config?.offerBundleBonus?.rewardsPerStar ?? [], GetTotalStars()).SelectMany(rewards => rewards)]);
    public int GetTotalStars() => VisibleModule?.GetTotalCurrentStarAmount() ?? 0;

    // The line of battles

    public bool TryGetTierAndBattleIndex(LinearHeroEventEncounterId encounterId, out int tierIndex, out int battleIndex)
    {
        // For an unknown encounter both indices are 0, which is also a real place, so callers must
        // look at the returned value.
        bool isThere = _places.TryGetValue(encounterId, out TierAndBattleIndex place);
        (tierIndex, battleIndex) = (place.TierIndex, place.BattleIndex);
        return isThere;
    }

    /// <summary>
    /// Reads the config's arrays without a check of its own, which works because _places was filled
    /// from the same config. An unknown encounter gives null, and the getters below turn that into
    /// their defaults.
    /// </summary>
    private LinearHeroEventConfigDataDto.BattleDto? FindBattle(LinearHeroEventEncounterId encounterId) =>
        TryGetTierAndBattleIndex(encounterId, out int tier, out int battle) ? _config?.tiers[tier].battles[battle] : null;

    public IReadOnlyList<ILinearHeroEventTierModel> GetTiers() => _tiers;
    /// <summary>
    /// The first tier is open even without an event. Any other opens with its first battle, and a
    /// tier that is missing or empty counts as locked.
    /// </summary>
    public bool HasUnlockedTier(int tierIndex) =>
        tierIndex < 1 || _tiers.ElementAtOrDefault(tierIndex)?.GetEncounters() is [var first, ..] && HasUnlockedEncounter(first.GetEncounterId());

    public bool HasUnlockedEncounter(LinearHeroEventEncounterId encounterId)
    {
        if (_module == null) return false;
        // A battle already won stays open even if it is no longer on the path or the one before it
        // has no stars.
        if (_module.GetCurrentStars(encounterId) > 0) return true;
        int index = _path.IndexOf(encounterId);
        // The first battle is open from the start. With stars in battles 1 and 2 of the path,
        // battle 3 is open and battle 4 is not. An index of -1 means locked.
        return index == 0 || index > 0 && _module.GetCurrentStars(_path[index - 1]) > 0;
    }

    public LinearHeroEventEncounterId GetLatestUnlockedEncounterId()
    {
        // Searches from the end, so the result is the furthest open battle even if one before it
        // is closed. With no open battle the id "0" is returned, which need not be on the path.
        int last = _path.FindLastIndex(HasUnlockedEncounter);
        return last < 0 ? new("0") : _path[last];
    }

    public NullableRef<ILinearHeroEventEncounterModel> GetNextEncounter(ILinearHeroEventEncounterModel currentEncounter) => GetNeighbour(currentEncounter, 1);
    public NullableRef<ILinearHeroEventEncounterModel> GetPreviousEncounter(ILinearHeroEventEncounterModel currentEncounter) => GetNeighbour(currentEncounter, -1);

    private NullableRef<ILinearHeroEventEncounterModel> GetNeighbour(ILinearHeroEventEncounterModel encounter, int step)
    {
        int index = _path.IndexOf(encounter.GetEncounterId());
        // The step crosses from one tier into the next. An unknown encounter is caught first,
        // because -1 + 1 would lead to the first battle. Past either end the result holds null.
        return new(index < 0 ? null : _tiers.SelectMany(tier => tier.GetEncounters()).ElementAtOrDefault(index + step));
    }

    public int GetBattleIndex(LinearHeroEventEncounterId encounterId) => _places.GetValueOrDefault(encounterId).BattleIndex;
    /// <summary>
    /// The tier's index is used as the rarity, so the order of the tiers in the config must follow
    /// the values of Rarity. An unknown encounter gets the value 0.
    /// </summary>
    public Rarity GetTierRarity(LinearHeroEventEncounterId encounterId) => (Rarity)_places.GetValueOrDefault(encounterId).TierIndex;
    public int GetCurrentStars(LinearHeroEventEncounterId encounterId) => VisibleModule?.GetCurrentStars(encounterId) ?? 0;
    public int GetCurrentHighScore(LinearHeroEventEncounterId encounterId) => VisibleModule?.GetCurrentHighScore(encounterId) ?? 0;
    public int GetMaxPossibleHighScore(LinearHeroEventEncounterId encounterId) => _scoreConfig == null ? 0
        : LinearHeroEventScoreCalculator.CalculateMaximumPossibleScore(_scoreConfig, GetLinearHeroEventBattleObjectives(encounterId)).TotalScore;
    public string? GetBoardId(LinearHeroEventEncounterId encounterId) => FindBattle(encounterId)?.BoardId;
    public int GetSpawnPointsCount(LinearHeroEventEncounterId encounterId) => FindBattle(encounterId)?.spawnpoints ?? 0;
    public int GetSpawnPointSetIndex(LinearHeroEventEncounterId encounterId) => FindBattle(encounterId)?.SpawnPointsSet ?? 0;
    public int? GetTurnsForLightningVictory(LinearHeroEventEncounterId encounterId) => FindBattle(encounterId)?.lightningVictory ?? 0;
    public List<BattleObjective>? GetLinearHeroEventBattleObjectives(LinearHeroEventEncounterId encounterId) => FindBattle(encounterId)?.Objectives;

    public CampaignLevelLootConfigDto? GetLoot(LinearHeroEventEncounterId encounterId) => FindBattle(encounterId)?.loot;
    /// <summary>
    /// A percentage; 100 leaves the enemies' power as it is.
    /// </summary>
    public int GetDifficultyMultiplierForLocation(LinearHeroEventEncounterId encounterId) => FindBattle(encounterId)?.difficultyMultiplier ?? 100;

    /// <summary>The name under which a battle counts its own rolls without a hit.</summary>
    public static string GetChanceRewardDropTablePrefix(LinearHeroEventEncounterId encounterId) => $"LHE{encounterId.GetStringValue()}";

    // Milestones

    private LinearHeroEventConfigDataDto.MilestoneDto[] Milestones => _config?.milestones ?? [];

    public IReadOnlyList<ILinearHeroEventMilestoneModel> GetMilestones() => _milestones;
    /// <summary>
    /// The index is not checked, so it must belong to an existing milestone, as the indices in the
    /// models do.
    /// </summary>
    public int GetNeededMilestoneProgress(int milestoneIndex) => Milestones[milestoneIndex].scorePoints;
    public ChestId GetMilestoneChestId(int milestoneIndex) => Milestones[milestoneIndex].chestId;
    /// <summary>
    /// With 2 as the highest, milestones 0 to 2 are claimed. Before the first claim the value is
    /// null and the comparison is false.
    /// </summary>
    public bool IsMilestoneClaimed(int milestoneIndex) => _module?.highestClaimedMilestone >= milestoneIndex;

    /// <summary>Milestones are claimed in order, because only the last one is saved.</summary>
    public bool IsMilestoneClaimable(int milestoneIndex) => milestoneIndex == (_module?.highestClaimedMilestone ?? -1) + 1
        && GetTotalAccumulatedScore() >= GetNeededMilestoneProgress(milestoneIndex);

    public int GetTotalAccumulatedScore() => VisibleModule?.GetTotalAccumulatedScore() ?? 0;

    /// <summary>
    /// The first callback marks the milestone and rolls its chest, and the second sends the claim
    /// with the seed and the quest changes. A milestone that is not the next one, or whose score is
    /// not reached, gives an empty list and changes nothing.
    /// </summary>
    public List<LootReward> ClaimMilestone(int milestoneIndex)
    {
        if (_module == null || !IsMilestoneClaimable(milestoneIndex)) return [];
        return _services.Claim(
            random =>
            {
                _module.SetHighestClaimedMilestone(milestoneIndex);
                return _productProgression.GetChestLootResult(random, GetMilestoneChestId(milestoneIndex), LootSource.Chest);
            },
            (_, seed) => _gameEventService.ClaimLinearHeroEventMilestone(milestoneIndex, seed, isCheat: false, _questEvents.ClaimQuestChanges())).Rewards;
    }

    public IChestTiers GetMilestoneChestTiers()
    {
        // Milestones are claimed in order, so the number of claimed ones is also the index of the
        // next: with 0 and 1 claimed it is 2.
        ChestTiers tiers = new() { TierIndex = Milestones.Where((_, index) => IsMilestoneClaimed(index)).Count() };
        foreach (var milestone in Milestones) tiers.AddChestTierData(milestone.chestId, new());
        return tiers;
    }

    /// <summary>
    /// Describes the bar towards the next chest. With milestones at 100, 250 and 450 the deltas are
    /// 100, 150 and 200. At a score of 300 with both lower ones claimed, the level is 2 and the
    /// progress 300 - 250 = 50. The scores must rise from one milestone to the next, or deltas
    /// become negative.
    /// </summary>
    public MilestoneProgress GetMilestoneProgress()
    {
        MilestoneProgress progress = new();
        if (Milestones is not [.., var final]) return progress;
        progress.FinalChestId = final.chestId;
        int total = GetTotalAccumulatedScore(), last = Milestones.Length - 1, reached = 0;
        ChestId? next = null;
        for (int i = 0; i <= last; i++)
        {
            int needed = Milestones[i].scorePoints, delta = needed - reached;
            progress.RatingDeltas.Add(delta);
            // The first match decides, since next is set from then on; the loop goes on only to
            // collect the deltas.
            if (next == null && IsMilestoneClaimable(i))
            {
                (next, progress.HasClaimableChest) = (Milestones[i].chestId, true);
                // A chest waiting to be claimed shows its level as completed, so the bar stands at
                // the start of the next one. The last milestone has no next level and shows a full
                // bar instead.
                progress.CurrentProgression = i < last ? new() { level = i + 1 } : new() { level = i, progressOnLevel = delta };
            }
            else if (next == null && total < needed)
            {
                next = Milestones[i].chestId;
                progress.CurrentProgression = new() { level = i, progressOnLevel = total - reached };
            }
            reached = needed;
        }
        // Nothing was chosen, so all milestones are claimed: the bar stays full on the last level
        // and the final chest is named as the next.
        if (next == null) progress.CurrentProgression = new() { level = last, progressOnLevel = progress.RatingDeltas[last] };
        progress.NextChestToClaim = next ?? final.chestId;
        return progress;
    }

    private void Breadcrumb(string format, params object?[] args) => _logger.AddBreadcrumb(LogTopic.LinearHeroEvent, format, args);
}
