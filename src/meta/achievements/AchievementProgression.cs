/*
 * Turns the configured achievements into models, progress sources and claimable rewards.
 * UpdateConfig checks the configuration, then CreateAchievementModels builds a model, its
 * milestones and a source of progress for each entry. Sources either read the player's state or
 * are counters, fed by task handlers that sit in the inherited proxy and receive the game's
 * events. An observer in the same proxy runs last and reports what has become claimable to the
 * listeners. ClaimReward pays out the current milestone and moves on to the next.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Long-term goals, each with a row of milestones that are claimed one after the other. Progress is read from the player's state or, where that is not possible, counted as it happens. The server counts too, and its numbers replace these.
/// </summary>
public class AchievementProgression : QuestEventHandlerMultiProxy, IAchievementProgression
{
    /// <summary>
    /// The place in each list is the milestone's index, and the saved claims refer to it too.
    /// </summary>
    private readonly Dictionary<AchievementId, List<IAchievementMilestoneModel>> _achievementMilestoneModels = [];
    /// <summary>
    /// Where each achievement's progress comes from. Several ids may share one counter object.
    /// </summary>
    private readonly Dictionary<AchievementId, IHasAmount> _taskAmounts = [];
    /// <summary>
    /// Ordered, so that achievements are listed as they are configured.
    /// </summary>
    private readonly OrderedDictionary<AchievementId, AchievementConfigModel> _achievementsConfigMapByAchievementId = [];
    private readonly OrderedDictionary<AchievementId, IAchievementModel> _achievementModels = [];
    /// <summary>
    /// One entry for each counter in use, which is how AddTaskWithCounter finds out that a handler
    /// exists already.
    /// </summary>
    private readonly Dictionary<AchievementCounterId, CounterUsingAchievementTaskData> _counters = [];
    /// <summary>
    /// Kept when the configuration changes, so listeners register only once.
    /// </summary>
    private readonly List<IAchievementProgressListener> _progressListeners = [];
    private readonly IKalnLogger _logger;
    private readonly Contract _contract;
    private readonly IAchievementProgressionData _progressionData;
    private readonly IUnitProgression _unitProgression;
    private readonly ILootProgression _lootProgression;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IGameEventService _gameEventService;
    private readonly ICampaignProgressions _campaignProgressions;
    private readonly AchievementChangesObserver _achievementChangesObserver;
    private readonly IFeatureUnlocker _featureUnlocker;

    public AchievementProgression(
        IKalnLogger logger, IAchievementProgressionData progressionData, IUnitProgression unitProgression, ILootProgression lootProgression,
        IUserProgressionSave userProgressionSave, IGameEventService gameEventService, ICampaignProgressions campaignProgressions, IFeatureUnlocker featureUnlocker)
    {
        (_logger, _progressionData, _unitProgression, _lootProgression) = (logger, progressionData, unitProgression, lootProgression);
        (_userProgressionSave, _gameEventService, _campaignProgressions, _featureUnlocker) = (userProgressionSave, gameEventService, campaignProgressions, featureUnlocker);
        _contract = new(nameof(AchievementProgression), LogTopic.Achievements, logger);
        // Made once and only added again after each rebuild, because it remembers what was
        // claimable before.
        _achievementChangesObserver = new(this, HandleOnAchievementBecameClaimable);
    }

    public void Init(List<AchievementConfigDto>? achievementsConfig)
    {
        _logger.AddBreadcrumb(LogTopic.Achievements, "Initializing AchievementProgression");
        UpdateConfig(achievementsConfig);
    }

    /// <summary>
    /// Can be called again at any time with a new configuration. Null is logged and leaves the
    /// former one in force, which is why nothing is cleared before that check.
    /// </summary>
    public void UpdateConfig(List<AchievementConfigDto>? achievementsConfig)
    {
        if (achievementsConfig == null)
        {
            _logger.Log("achievementsConfig is null :o", LogTopic.Achievements, LogLevel.Error);
            return;
        }
        _achievementsConfigMapByAchievementId.Clear();
        foreach (AchievementConfigDto config in achievementsConfig)
        {
            // An achievement without milestones could never be claimed, and two with one id would be claimed together.
            if (config.milestones is not { Count: > 0 } || _achievementsConfigMapByAchievementId.ContainsKey(config.achievementId))
            {
                _logger.Log(
                    "Achievement without milestones or with the id of another", LogTopic.Achievements, LogLevel.Error, StackDict.New("achievementId", config.achievementId));
                continue;
            }
            // The first achievement with an id wins; later ones were skipped above.
            _achievementsConfigMapByAchievementId[config.achievementId] = new(config);
        }
        CreateAchievementModels();
        // Has to follow the models, since it asks them what is claimable. That becomes the
        // starting point, so rewards that were waiting already are not announced as new.
        _achievementChangesObserver.Init();
    }

    private void CreateAchievementModels()
    {
        // Takes the old handlers out of the proxy. If they stayed, each event would be added to
        // the saved counters once by the old handler and once by the new one.
        RemoveAll();
        _achievementModels.Clear();
        _taskAmounts.Clear();
        _counters.Clear();
        _achievementMilestoneModels.Clear();
        foreach (var (id, config) in _achievementsConfigMapByAchievementId)
        {
            _achievementModels[id] = new AchievementModel(id, this);
            _achievementMilestoneModels[id] = [.. config.milestones.Select((_, index) => new AchievementMilestoneModel(id, config.taskId, this, index))];
            _taskAmounts[id] = CreateAndHookUpTaskHandler(config);
        }
        // Added last, so that it sees the numbers after everything has been counted.
        Add(_achievementChangesObserver);
    }

    /// <summary>
    /// Picks the source of progress for a task. Tasks about heroes or campaigns get an object that
    /// reads the state, and the others a counter with the handler that feeds it. When the target
    /// that a task needs is missing, the achievement gets the fallback, so each one still has a
    /// source.
    /// </summary>
    private IHasAmount CreateAndHookUpTaskHandler(AchievementConfigModel config)
    {
        // An empty target lets the cases below test single fields without asking whether there is
        // a target at all.
        AchievementTaskTarget target = config.taskTarget ?? new();
        switch (config.taskId)
        {
            case AchievementTaskId.ownHeroes: return OwnHeroes();
            case AchievementTaskId.ownHeroesAtMinRarity:
                return target.Rarity is { } rarity ? OwnHeroes(new UnitAtMinimumRarityFilter(rarity)) : Fallback("ownHeroesAtMinRarity has no rarity");
            case AchievementTaskId.ownHeroesAtMinProgressionIndex:
                return target.ProgressionIndex is { } index
                    ? OwnHeroes(new UnitAtMinimumProgressionIndexFilter(index)) : Fallback("ownHeroesAtMinProgressionIndex has no progression index");
            case AchievementTaskId.ownHeroesAtMinLevel:
                return target.XpLevel is { } level ? OwnHeroes(new UnitAtMinimumXpLevelFilter(level)) : Fallback("ownHeroesAtMinLevel has no xp level");
            case AchievementTaskId.ownHeroesAtMinRank:
                return target.Rank is { } rank ? OwnHeroes(new UnitAtMinimumRankFilter(rank)) : Fallback("ownHeroesAtMinRank has no rank");
            case AchievementTaskId.ownCompleteFactions: return new OwnCompleteFactionCounter(_unitProgression);
            case AchievementTaskId.completeCampaignChapter: return new CompleteCampaignsCounter(_campaignProgressions);
            case AchievementTaskId.achieveCampaignStars: return new CampaignStarsCounter(_campaignProgressions);
            case AchievementTaskId.upgradeItems: return AddTaskWithCounter(AchievementCounterId.itemsUpgraded, new UpgradeItemTaskHandler());
            case AchievementTaskId.applyUpgrades: return AddTaskWithCounter(AchievementCounterId.upgradesApplied, new ApplyUpgradeTaskHandler());
            case AchievementTaskId.extractDust: return AddTaskWithCounter(AchievementCounterId.dustCreated, new DustItemTaskHandler());
            // Has a counter of its own, apart from that of all battles, since the handler is
            // limited to these modes.
            case AchievementTaskId.winCampaignBattles:
                return AddTaskWithCounter(AchievementCounterId.wonCampaignBattles, new WinBattlesTaskHandler(
                    GameMode.Campaign, GameMode.EliteCampaign, GameMode.MirrorCampaign, GameMode.MirrorEliteCampaign));
            case AchievementTaskId.winBattles: return AddTaskWithCounter(AchievementCounterId.wonBattles, new WinBattlesTaskHandler());
            case AchievementTaskId.winBattlesWithoutLosingHeroes:
                return AddTaskWithCounter(AchievementCounterId.wonBattlesWithoutLosses, new WinBattlesWithoutLosingAHeroTaskHandler());
            case AchievementTaskId.dealDamage: return AddTaskWithCounter(AchievementCounterId.damageDealt, new DealDamageTaskHandler());
            case AchievementTaskId.defeatEnemies: return AddTaskWithCounter(AchievementCounterId.defeatedEnemies, new SlayEnemiesTaskHandler(_unitProgression));
            case AchievementTaskId.useAbilities: return AddTaskWithCounter(AchievementCounterId.abilitiesUsed, new UseAbilityTaskHandler());
            case AchievementTaskId.collectPiecesOfLoot: return AddTaskWithCounter(AchievementCounterId.lootCollected, new LootCollectedTaskHandler());
            case AchievementTaskId.openChests: return AddTaskWithCounter(AchievementCounterId.chestsOpened, new OpenChestTaskHandler());
            case AchievementTaskId.spendResource:
                // Each resource needs its own counter, because the handler counts only one.
                // Another resource needs a new counter id and a line here; until then it ends in
                // the fallback.
                AchievementCounterId? spent = target.Resource switch
                {
                    ResourceType.gold => AchievementCounterId.goldSpent,
                    ResourceType.gems => AchievementCounterId.gemsSpent,
                    ResourceType.summoningToken => AchievementCounterId.summoningTokensSpent,
                    _ => null,
                };
                return spent is { } counter
                    ? AddTaskWithCounter(counter, new SpendResourceTaskHandler(new ResourceFilter(target.Resource!.Value)))
                    : Fallback(target.Resource == null ? "spendResource has no resource" : "spendResource has no resource that is counted");
            default: return Fallback("Can't create achievement handler for task ID");
        }

        // The given filters come first, because the one for levels is quick and most heroes fail it.
        OwnHeroesCounter OwnHeroes(params IUnitFilter[] filters) => new(_unitProgression, [.. filters, new UnitOrMachineFilter(UnitFilterTarget.Unit)]);
        // Binds the configuration, so that the error names the achievement.
        IHasAmount Fallback(string message) => AddFallbackTaskAndLogError(message, config);
    }

    /// <summary>Achievements that count the same thing share a handler, so that nothing is counted twice.</summary>
    private CounterUsingAchievementTaskData AddTaskWithCounter(AchievementCounterId counterId, AQuestTaskHandler taskHandler)
    {
        // When the counter exists, the handler that was passed in is dropped without being added.
        // Two achievements for opening chests, with goals of 10 and 100, thus read the same
        // number, which grows by one handler.
        if (_counters.TryGetValue(counterId, out CounterUsingAchievementTaskData? counter)) return counter;
        counter = new(counterId, _progressionData, _userProgressionSave);
        Add(taskHandler.Use(counter));
        return _counters[counterId] = counter;
    }

    /// <summary>
    /// Logs the broken configuration and keeps the achievement in the lists. All such achievements
    /// share the Unknown counter, and the handler given to it is an empty one.
    /// </summary>
    private CounterUsingAchievementTaskData AddFallbackTaskAndLogError(string message, AchievementConfigModel config)
    {
        _logger.Log(message, LogTopic.Achievements, LogLevel.Error, StackDict.New("taskId", config.taskId, "achievementId", config.achievementId));
        return AddTaskWithCounter(AchievementCounterId.Unknown, new EmptyTaskHandler());
    }

    // Progress

    public int GetCurrentProgress(AchievementId achievementId)
    {
        // Depending on the task this reads a saved number or counts units or campaigns afresh, so
        // the cost differs.
        if (_taskAmounts.TryGetValue(achievementId, out IHasAmount? counter)) return counter.GetAmount();
        _logger.Log("GetCurrentProgress - Handler doesn't exist", LogTopic.Achievements, LogLevel.Error, StackDict.New("achievementId", achievementId));
        return 0;
    }

    /// <summary>
    /// Reads a saved counter directly, whether or not an achievement uses it.
    /// </summary>
    public int GetCurrentProgress(AchievementCounterId counter) => _progressionData.GetCurrentProgress(counter);
    /// <summary>
    /// An unknown id or index gives 0.
    /// </summary>
    public int GetNeededProgress(AchievementId achievementId, int milestoneIndex) => GetMilestoneConfig(achievementId, milestoneIndex, nameof(GetNeededProgress))?.goal ?? 0;

    public PossibleReward? GetReward(AchievementId achievementId, int milestoneIndex) =>
        GetMilestoneConfig(achievementId, milestoneIndex, nameof(GetReward)) is { } milestone
            ? _lootProgression.CalculatePossibleReward(milestone.reward, LootSource.Chest, null, null) : null;

    /// <summary>
    /// Finds a milestone for both the goal and the reward. An id that isn't configured, or an index
    /// that is negative or too high, is reported to the contract and gives null.
    /// </summary>
    private AchievementMilestoneConfigDto? GetMilestoneConfig(AchievementId achievementId, int milestoneIndex, string caller)
    {
        // GetValueOrDefault and ElementAtOrDefault turn an unknown id and a bad index into null,
        // so one test covers both.
        AchievementConfigModel? config = _achievementsConfigMapByAchievementId.GetValueOrDefault(achievementId);
        // This runs after each deed of the player, so messages are only built when something is wrong.
        if (config?.milestones.ElementAtOrDefault(milestoneIndex) is { } milestone) return milestone;
        _contract.Require(false, config == null ? $"{caller} - id {achievementId} doesn't exist" : $"GetNeededProgress - index {milestoneIndex} of {achievementId} not in range");
        return null;
    }

    // Milestones

    public int GetAmountOfClaimedMilestones(AchievementId achievementId) => _progressionData.GetAmountOfClaimedMilestones(achievementId);
    /// <summary>
    /// Counts the models, so an unknown id gives 0.
    /// </summary>
    public int GetAmountOfAllMilestones(AchievementId achievementId) => GetMilestones(achievementId).Count;
    public bool HasClaimedReward(AchievementId achievementId, int milestoneIndex) => _progressionData.HasClaimedAchievement(achievementId, milestoneIndex);

    /// <summary>The index of the milestone to claim next; the last one when all are claimed.</summary>
    public int GetCurrentMilestoneIndex(AchievementId achievementId) =>
        Math.Clamp(GetAmountOfClaimedMilestones(achievementId), 0, Math.Max(0, GetAmountOfAllMilestones(achievementId) - 1));

    /// <summary>
    /// The claimed amount serves as the index, held at the last milestone. With three milestones, 0
    /// claimed gives the first, 2 the third, and 3 the third again. Null only for an unknown id,
    /// whose list is empty.
    /// </summary>
    public IAchievementMilestoneModel? GetCurrentMilestone(AchievementId achievementId) =>
        GetMilestones(achievementId).ElementAtOrDefault(GetCurrentMilestoneIndex(achievementId));
    /// <summary>
    /// Hands out the stored list itself, so callers must not change it. An unknown id gives a new,
    /// empty list.
    /// </summary>
    public List<IAchievementMilestoneModel> GetMilestones(AchievementId achievementId) => _achievementMilestoneModels.GetValueOrDefault(achievementId) ?? [];
    public IEnumerable<IAchievementModel> GetAllAchievements() => _achievementModels.Values;
    public IAchievementModel? GetAchievement(AchievementId achievementId) => _achievementModels.GetValueOrDefault(achievementId);
    /// <summary>
    /// Counts achievements and not milestones: one with two reached goals counts once, because only
    /// its current milestone is asked.
    /// </summary>
    public int GetAmountOfAllClaimableAchievements() => _achievementModels.Values.Count(achievement => achievement.GetCurrentMilestone().IsRewardClaimable());

    /// <summary>
    /// The amount is the goal of the current milestone, so the text changes after a claim. The
    /// target is added only when one is configured.
    /// </summary>
    public Dictionary<string, AchievementTaskTarget> GetDescriptionLocalizationParameters(AchievementId achievementId)
    {
        Dictionary<string, AchievementTaskTarget> parameters = new()
        {
            ["amount"] = new() { Amount = GetNeededProgress(achievementId, GetCurrentMilestoneIndex(achievementId)) },
        };
        if (_achievementsConfigMapByAchievementId.GetValueOrDefault(achievementId)?.taskTarget is { } target) parameters["taskTarget"] = target;
        return parameters;
    }

    /// <summary>
    /// Claims the current milestone, and returns null without changing anything when that isn't
    /// possible. A cheat skips the check of the progress but not that of the earlier claim. After
    /// the last claim the current milestone stays the last one, which is claimed, so both ways end
    /// here.
    /// </summary>
    public Reward? ClaimReward(AchievementId achievementId, bool isCheat)
    {
        if (GetAchievement(achievementId)?.GetCurrentMilestone() is not { } milestone) return null;
        // Not even a developer's command can claim a milestone twice.
        if (isCheat ? milestone.IsClaimed() : !milestone.IsRewardClaimable()) return null;
        // Worked out before anything is marked, so a milestone without a reward is not used up.
        if (milestone.GetReward()?.Reward is not { } reward) return null;
        _gameEventService.ClaimAchievement(achievementId, milestone.GetMilestoneIndex(), isCheat);
        // Takes no index and simply moves on by one. That fits the index sent above only because
        // the milestone is the current one.
        _progressionData.ClaimNextReward(achievementId);
        _lootProgression.ApplyReward(reward, applyBonuses: false, LootSource.Chest);
        // Saved once at the end, so that the claim and its reward are stored together.
        _userProgressionSave.Save(UserProgressionSaveType.All);
        return reward;
    }

    // Listeners

    public void RegisterAchievementProgressListener(IAchievementProgressListener listener)
    {
        // A listener that registers twice is still told only once.
        if (!_progressListeners.Contains(listener)) _progressListeners.Add(listener);
    }

    private void HandleOnAchievementBecameClaimable(AchievementId achievementId)
    {
        // While achievements are locked nobody is told. The id may also have left the
        // configuration.
        if (!_featureUnlocker.HasUnlockedAchievements() || GetAchievement(achievementId) is not { } achievement) return;
        // Loops over a copy, so a listener may register another one during the call without
        // breaking the loop.
        foreach (IAchievementProgressListener listener in _progressListeners.ToArray()) listener.OnAchievementBecameClaimable(achievement);
    }
}

public interface IAchievementProgressListener
{
    /// <summary>
    /// Receives the achievement, not the milestone; ask it for the current one, which is the one
    /// that has become claimable.
    /// </summary>
    void OnAchievementBecameClaimable(IAchievementModel achievement);
}

/// <summary>Looks after each event for achievements that have become claimable by it.</summary>
public class AchievementChangesObserver(IAchievementProgression achievementProgression, Action<AchievementId> onAchievementBecameClaimable) : AQuestEventDispatcher
{
    /// <summary>
    /// The result of the last check, against which the next one is compared.
    /// </summary>
    private HashSet<AchievementId> _lastTimeClaimableAchievements = [];

    /// <summary>
    /// Sets the starting point without telling anybody. Call it after the models have been rebuilt.
    /// </summary>
    public void Init() => _lastTimeClaimableAchievements = GetClaimableAchievements();

    /// <summary>
    /// Passes the event to no handler; its kind doesn't matter, as any event may have changed a
    /// number.
    /// </summary>
    protected override void Dispatch(Action<IQuestEventHandler> tell) => CheckIfAchievementsBecameClaimable();

    private void CheckIfAchievementsBecameClaimable()
    {
        HashSet<AchievementId> last = _lastTimeClaimableAchievements;
        // Stored before the callbacks run. If one of them causes another event, the nested check
        // compares with the new set and doesn't announce the same ids again.
        _lastTimeClaimableAchievements = GetClaimableAchievements();
        // With {A} before and {A, B} now, only B is announced. An id drops out when its current
        // milestone is not claimable and can be announced again for a later one.
        foreach (AchievementId id in _lastTimeClaimableAchievements.Where(id => !last.Contains(id)).ToArray()) onAchievementBecameClaimable(id);
    }

    /// <summary>
    /// Asks each achievement for its progress, and this happens after each event, so sources of
    /// progress should stay quick.
    /// </summary>
    private HashSet<AchievementId> GetClaimableAchievements() =>
        [.. achievementProgression.GetAllAchievements().Where(achievement => achievement.GetCurrentMilestone().IsRewardClaimable()).Select(achievement => achievement.Id)];
}
