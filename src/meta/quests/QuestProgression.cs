/*
 * Keeps the player's quests in step with the server and answers what the pages ask about them. A
 * download runs from FetchQuests through Await to OnFetchQuests and StoreQuestsFromResponse, which
 * merges the answer into _questProgressionData, puts back newer local progress and saves. Await
 * numbers the requests, so an answer overtaken by a later request is not stored. Lookups by id go
 * through the player's own quests first and then those of active live events, both seen as
 * IQuestSource. Init has to come first, as it fills the fields that the other methods use.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>
/// The server decides which quests there are; the player's progress counts at once. Successors of claimed quests are added here, all others are downloaded at the times that the server has named.
/// </summary>
public sealed partial class QuestProgression : AQuestProgression<IQuestData, IQuestModel>, IQuestProgression, IQuestChangeSource
{
    private const string LaundryListQuestGroup = "laundryList", FollowedByDefaultQuest = "defaultQuest", CustomQuestTemplate = "test_Custom";
    /// <summary>
    /// Takes the place of the configured target in each task of the quest that CheatAddCustomQuest
    /// builds.
    /// </summary>
    private const int CustomQuestTarget = 10;

    /// <summary>
    /// Null until Init has run, like the other fields marked null!, which only quiets the compiler.
    /// </summary>
    private IQuestProgressionData _questProgressionData = null!;
    private MetaServices _services = null!;
    private ITimeScheduler _timeScheduler = null!;
    private ILootProgression _lootProgression = null!;
    private IProductProgression _productProgression = null!;
    private ILiveEventsProgression _liveEventsProgression = null!;
    private IQuestEventHandler _questEventHandler = null!;
    private IQuestEvents _questEvents = null!;
    private IHeroReleaseEventProgression _heroReleaseEventProgression = null!;
    private IBattlePassProgression _battlePassProgression = null!;
    private Contract _contract = null!;

    /// <summary>
    /// Goes from BeforeLoading to IsLoading and then to IsDone or HasError. Once it is IsDone, a
    /// later fetch that fails leaves it so, as the quests loaded before are still there.
    /// </summary>
    private LoadingState _loadingState;
    /// <summary>Whether the downloads for claimed quests and for the next week of login bonuses are scheduled.</summary>
    private bool _didSchedulePendingQuestUpdates;
    /// <summary>
    /// Holds the unexpired own quests as they were when the last fetch was sent, not when its
    /// answer came.
    /// </summary>
    private List<QuestId> _questIdsBeforeLastFetch = [];
    private Timestamp<Milliseconds, Server> _timestampOfLastFetch;
    /// <summary>The quests whose replacement the server has not answered yet.</summary>
    private readonly HashSet<QuestId> _questsBeingReplaced = [];

    public bool DidCheckForDailyLoginBonusInThisSession { get; set; }
    public event Action<QuestId>? OnQuestAdded;

    public void Init(
        IQuestProgressionData questProgressionData, MetaServices services, IFeatureUnlocker featureUnlocker, IProductProgression productProgression,
        ILootProgression lootProgression, ILiveEventsProgression liveEventsProgression, IHeroReleaseEventProgression heroReleaseEventProgression,
        QuestsDto? questsConfig, IQuestTaskHandlerCollection questTaskHandlers, IBattlePassProgression battlePassProgression)
    {
        Init(services.Time, services.Logger, services.Save, featureUnlocker, questTaskHandlers, services.Server, QuestOwnerType.Player);
        (_questProgressionData, _services, _timeScheduler) = (questProgressionData, services, services.Scheduler);
        (_questEventHandler, _questEvents, _productProgression, _lootProgression) =
            (services.Quests, services.QuestChanges, productProgression, lootProgression);
        (_liveEventsProgression, _heroReleaseEventProgression, _battlePassProgression) =
            (liveEventsProgression, heroReleaseEventProgression, battlePassProgression);
        _contract = new(nameof(QuestProgression), LogTopic.Quests, services.Logger);
        UpdateConfig(questsConfig);
        Reset();
        // Subscribed last, when the fields are set. Init should run once per instance, since each
        // call adds a further subscription and a quest would then be reported more than once.
        liveEventsProgression.OnLiveEventQuestAdded += InvokeQuestAddedListeners;
    }

    /// <summary>
    /// Removes the login bonus listeners on top of what ResetUser does, so whoever wants to hear of
    /// claims has to subscribe again afterwards.
    /// </summary>
    public override void Reset()
    {
        ResetUser();
        _dailyLoginBonusClaimedListeners.Clear();
        base.Reset();
    }

    /// <summary>
    /// Lets DoInitialFetchOfState load again and the next stored answer schedule the later
    /// downloads anew. The quests themselves stay in _questProgressionData, and listeners stay
    /// subscribed.
    /// </summary>
    public void ResetUser()
    {
        (_loadingState, _didSchedulePendingQuestUpdates, _timestampOfLastFetch) = (LoadingState.BeforeLoading, false, default);
        _questIdsBeforeLastFetch.Clear();
        // With no ids in the set, KeepQuestsThatWereNotReplaced takes each replacement still
        // marked on a quest as failed.
        _questsBeingReplaced.Clear();
    }

    // Downloading quests

    private int _lastCall;
    /// <summary>
    /// The first flag is set only while a callback runs and tells StoreQuestsFromResponse not to
    /// store. The second outlives the callback and remembers that an answer was passed over, until
    /// an answer is stored or Await fetches again.
    /// </summary>
    private bool _isAnswerOutdated, _wasAnswerLeftOut;

    /// <summary>
    /// Returns a callback that ignores the answer if there was a later request. An older answer would undo what was claimed or replaced since; the answer to the last request contains everything.
    /// </summary>
    private EventCallback<T> Await<T>(EventCallback<T> callback)
    {
        // The closure keeps the number of its own request, while _lastCall moves on with each
        // later one; if the two differ when the answer comes, a later request has been sent.
        int call = ++_lastCall;
        return (response, error) =>
        {
            // The callback runs for an outdated answer too, so errors and the loading state are
            // still handled; only the storing of quests depends on this flag.
            _isAnswerOutdated = call != _lastCall;
            callback(response, error);
            _isAnswerOutdated = false;
            // Say requests 1 and 2 are under way. Answer 1 comes first, is not stored and sets
            // _wasAnswerLeftOut. If answer 2 is stored, the flag is cleared and nothing more
            // happens. If answer 2 is an error, the flag is still set and the quests are fetched
            // again, as the result of request 1 would otherwise be missing here. If the callback
            // has itself sent a request, the check is left to that one's answer.
            if (call != _lastCall || !_wasAnswerLeftOut) return;
            // Cleared before fetching, so a fetch that fails in its turn does not start another
            // one without end.
            _wasAnswerLeftOut = false;
            FetchQuests();
        };
    }

    /// <summary>
    /// Reports the two separately, because saved quests can be present before the first fetch has
    /// been answered.
    /// </summary>
    public StateOfInitialLoading GetStateOfInitialLoading() => new(HasData(), _loadingState);

    public void DoInitialFetchOfState(bool checkForQuestUnlock)
    {
        AddBreadcrumb("Initial fetch of state");
        if (checkForQuestUnlock && !_featureUnlocker.HasUnlockedQuests()) return;
        // HasError is let through, so a later call can try again after a failed load.
        if (_loadingState is LoadingState.IsLoading or LoadingState.IsDone) return;
        LogDebug("--- Doing initial state fetch ---");
        // Set before the request goes out, so a second call during the wait returns above instead
        // of sending another request.
        _loadingState = LoadingState.IsLoading;
        FetchQuests();
    }

    public void FetchQuests() => FetchQuests(OnFetchQuests);

    /// <summary>
    /// Takes the snapshot and the time before sending, so both describe the state that the request
    /// started from.
    /// </summary>
    private void FetchQuests(EventCallback<FetchQuestsResponseDto> callback)
    {
        (_questIdsBeforeLastFetch, _timestampOfLastFetch) = (GetRegularQuests(), _timeSource.GetServerTime());
        _gameEventService.FetchQuests(Await(callback));
    }

    private void OnFetchQuests(FetchQuestsResponseDto? response, Error? error)
    {
        if (error != null)
        {
            _contract.Check(false, "Got server error while fetching quests", StackDict.New("message", error.message, "code", error.errorCode));
            // An error after a successful load must not turn IsDone into HasError, or
            // DoInitialFetchOfState would load once more.
            if (_loadingState != LoadingState.IsDone) _loadingState = LoadingState.HasError;
            return;
        }
        // Says only that the server has answered without an error. The quests of an outdated
        // answer are still passed over in the next step.
        _loadingState = LoadingState.IsDone;
        StoreQuestsFromResponse(response?.quests, "FETCH_QUESTS response");
    }

    public void RefreshStaleStateIfNeeded()
    {
        if (!IsOperational()) return;
        // The pattern fails on an empty list and otherwise takes the last entry, which relies on
        // the spawn times being in ascending order.
        if (_questProgressionData.GetQuestSpawnTimes() is not [.., var lastSpawnTime])
        {
            LogDebug("Can't refresh stale state, we don't have any spawn times yet");
            return;
        }
        AddBreadcrumb("Refresh stale state");
        // With spawn times 100 and 200, nothing is fetched up to and including time 200; from 201
        // on, the last known spawn has passed and the data counts as stale.
        if (_timeSource.GetServerTime() <= lastSpawnTime) return;
        LogDebug("Quest data is stale, will fetch new data now");
        FetchQuests();
    }

    /// <returns>Whether the quests were taken over from the answer.</returns>
    private bool StoreQuestsFromResponse(QuestProgressionPlayerStateDto? quests, string dataSourceName)
    {
        // Noted before any return, so Await knows whether it must fetch again should the last
        // request fail. An answer that is up to date clears an earlier note.
        _wasAnswerLeftOut = _isAnswerOutdated;
        if (_isAnswerOutdated) return false;
        if (quests == null)
        {
            _contract.Check(false, "Can't save quests, because they're null");
            return false;
        }
        LogDebug($"Saving new quests from {dataSourceName}");
        // If the list is null, the comparison with a null count is false and the loop does not
        // run.
        for (int i = 0; i < quests.quests?.Count; i++) LogDebug($"New quest {i}: {quests.quests[i].id}");
        for (int i = 0; i < quests.nextQuestsSpawnAt?.Count; i++) LogDebug($"Quest spawn time {i}: {quests.nextQuestsSpawnAt[i]}");
        // Has to be read before the sync, which writes the server's state into the same quest
        // objects.
        List<(QuestId Quest, int Task, int Amount)> progress = GetProgress();
        _questProgressionData.SyncQuestsAndDlbFromPlayerState(quests, new($"QuestProgression sync ({dataSourceName})", LogTopic.Quests, _logger));
        // Progress that is still on its way to the server is missing in its answer, so it is kept.
        foreach (var (id, task, amount) in progress)
        {
            // With 7 counted here, 5 in the answer and a target of 10, the amount becomes 7 again;
            // if the target is now 6, it becomes 6. A higher amount from the server stays. Quests
            // that are gone and tasks beyond the new task count are skipped.
            if (GetQuestData(id) is { } quest && task < quest.GetTaskCount() && quest.GetTask(task) is QuestTaskData own && own.amount < amount) own.amount = Math.Min(amount, own.target);
        }
        // Runs after the sync, since only then does the list show which quests the server still
        // has.
        KeepQuestsThatWereNotReplaced();
        // Done with the first stored answer only, and again after ResetUser; otherwise each
        // further answer would schedule the same downloads once more.
        if (!_didSchedulePendingQuestUpdates)
        {
            _didSchedulePendingQuestUpdates = true;
            ScheduleFetchQuestsForAllClaimedQuests();
            ScheduleFetchQuestsForDailyLoginBonus();
        }
        SaveQuestProgression();
        return true;
    }

    /// <summary>
    /// Copies plain numbers, because references to the tasks would show the new amounts after the
    /// sync. Expired quests are included, and quests of live events are left out, as the sync does
    /// not touch them.
    /// </summary>
    private List<(QuestId Quest, int Task, int Amount)> GetProgress()
    {
        List<(QuestId, int, int)> progress = [];
        for (int i = 0; i < GetRegularQuestCount(); i++)
        {
            IQuestData quest = GetRegularQuest(i);
            for (int task = 0; task < quest.GetTaskCount(); task++) progress.Add((quest.GetId(), task, ((QuestTaskData)quest.GetTask(task)).amount));
        }
        return progress;
    }

    /// <summary>Continues quests whose replacement has failed, as the server still has them.</summary>
    private void KeepQuestsThatWereNotReplaced()
    {
        for (int i = 0; i < GetRegularQuestCount(); i++)
        {
            IQuestData quest = GetRegularQuest(i);
            // A mark without an id in _questsBeingReplaced has no answer to wait for. Left in
            // place, it would keep the quest at BeingReplacedByPlayer.
            if (quest.IsBeingReplaced() && !_questsBeingReplaced.Contains(quest.GetId())) quest.SetBeingReplaced(false);
        }
    }

    /// <summary>Adds the successors that the server allows.</summary>
    public void PostSyncFromPlayerState()
    {
        KeepQuestsThatWereNotReplaced();
        CountWhatIsThere();
        AddAllowedSuccessors(_questProgressionData);
        foreach (QuestsEventModuleData source in GetLiveEventQuestSources()) AddAllowedSuccessors(source);

        void AddAllowedSuccessors(IQuestSource source)
        {
            // The live event's id and the end of validity are handed on with each name, so a
            // successor goes with the source that allowed it. A null list counts as empty.
            foreach (AllowedSuccessorQuestDto allowed in source.GetAllowedSuccessorQuests() ?? [])
            {
                AddQuest(allowed.questName, null, source.GetLiveEventId(), allowed.validUntil, questLocked: false, addLocalOnly: false);
            }
            // Emptied once it is used up, so the next call does not add the same successors again.
            source.ClearAllowedSuccessorQuests();
        }
    }

    // Finding quests

    protected override IQuestData? GetQuestData(QuestId questId)
    {
        // The player's own quests are searched first, so they win if an id should occur in both
        // places.
        if (Find(_questProgressionData) is { } regular) return regular;
        foreach (QuestsEventModuleData source in GetLiveEventQuestSources())
        {
            if (Find(source) is { } quest) return quest;
        }
        return null;

        IQuestData? Find(IQuestSource source)
        {
            for (int i = 0; i < source.GetQuestCount(); i++)
            {
                if (source.GetQuest(i).GetId() == questId) return source.GetQuest(i);
            }
            return null;
        }
    }

    private static bool Holds(IQuestSource? source, QuestId questId)
    {
        // A null source gives a null count, the comparison is false and the answer is false, so
        // callers may pass on a missing module unchecked.
        for (int i = 0; i < source?.GetQuestCount(); i++)
        {
            if (source.GetQuest(i).GetId() == questId) return true;
        }
        return false;
    }

    private List<QuestsEventModuleData> GetLiveEventQuestSources() => _liveEventsProgression.GetAllCurrentlyActiveModulesOfType<QuestsEventModuleData>();
    /// <summary>
    /// Null if the event is unknown or has no quests module; GetValidQuests and SetLocked then
    /// treat it as having no quests.
    /// </summary>
    private QuestsEventModuleData? GetLiveEventQuestSource(LiveEventId liveEventId) =>
        _liveEventsProgression.GetLiveEvent(liveEventId)?.GetComponent<QuestsEventModuleData>();

    /// <summary>
    /// Includes expired and locked quests. The list comes from the pool and now belongs to the
    /// caller.
    /// </summary>
    protected override List<QuestId> GetAllQuests()
    {
        List<IQuestData> quests = GetAllQuestsData();
        List<QuestId> ids = ListPool<QuestId>.Get();
        foreach (IQuestData quest in quests) ids.Add(quest.GetId());
        ListPool<IQuestData>.Release(quests);
        return ids;
    }

    /// <inheritdoc cref="GetAllQuests"/>
    private List<IQuestData> GetAllQuestsData()
    {
        // Taken from the pool, so each caller has to release it after use and must not keep it.
        List<IQuestData> quests = ListPool<IQuestData>.Get();
        AddAll(_questProgressionData);
        foreach (QuestsEventModuleData source in GetLiveEventQuestSources()) AddAll(source);
        return quests;

        void AddAll(IQuestSource source)
        {
            for (int i = 0; i < source.GetQuestCount(); i++) quests.Add(source.GetQuest(i));
        }
    }

    /// <summary>Returns the quests that have not expired.</summary>
    private List<IQuestData> GetValidQuests(IQuestSource? source)
    {
        // A new list and not a pooled one, so callers can keep it and change the source while they
        // go through it.
        List<IQuestData> quests = [];
        for (int i = 0; i < source?.GetQuestCount(); i++)
        {
            if (!IsQuestExpired(source.GetQuest(i))) quests.Add(source.GetQuest(i));
        }
        return quests;
    }

    public List<QuestId> GetRegularQuests() => GetValidQuests(_questProgressionData).ConvertAll(quest => quest.GetId());
    /// <summary>
    /// Counts the stored quests, expired ones included, and matches the index of GetRegularQuest.
    /// GetRegularQuests leaves out the expired ones, so positions in its list must not be used as
    /// an index here.
    /// </summary>
    public int GetRegularQuestCount() => _questProgressionData.GetQuestCount();
    public IQuestData GetRegularQuest(int index) => _questProgressionData.GetQuest(index);
    public List<QuestId> GetLiveEventQuests(LiveEventId liveEventId) =>
        GetValidQuests(GetLiveEventQuestSource(liveEventId)).ConvertAll(quest => quest.GetId());

    /// <summary>
    /// Makes a new model on each call without checking that the quest exists. Compare quests by id,
    /// not by model instance.
    /// </summary>
    public override IQuestModel GetQuestModel(QuestId questId) => new QuestModel(questId, this);
    public List<IQuestModel> GetRegularQuestModels() => GetRegularQuests().ConvertAll(GetQuestModel);
    public List<IQuestModel> GetLiveEventQuestModels(LiveEventId liveEventId) => GetLiveEventQuests(liveEventId).ConvertAll(GetQuestModel);
    public List<IQuestModel> GetQuestModelsByQuestGroup(string questGroup) => FindModels(quest => GetQuestGroup(quest.GetQuestName()) == questGroup);
    /// <summary>
    /// A group that is passed twice yields its quests twice.
    /// </summary>
    public List<IQuestModel> GetQuestModelsByQuestGroups(ICollection<string> questGroups) => [.. questGroups.SelectMany(GetQuestModelsByQuestGroup)];
    /// <summary>
    /// With several quests of that name, the player's own comes before those of live events.
    /// Expired quests are found too, so HasQuestWithName is true for them as well.
    /// </summary>
    public IQuestModel? GetQuestByName(QuestName questName) => FindModels(quest => quest.GetQuestName() == questName).FirstOrDefault();
    public bool HasQuestWithName(QuestName questName) => GetQuestByName(questName) != null;

    private List<IQuestModel> FindModels(Predicate<IQuestData> condition)
    {
        List<IQuestData> quests = GetAllQuestsData();
        List<IQuestModel> found = [];
        foreach (IQuestData quest in quests)
        {
            if (condition(quest)) found.Add(GetQuestModel(quest.GetId()));
        }
        ListPool<IQuestData>.Release(quests);
        return found;
    }

    /// <summary>
    /// Null for the player's own quests and for those of events that are no longer active.
    /// </summary>
    private LiveEventProgressionData? FindLiveEvent(QuestId questId) =>
        _liveEventsProgression.GetAllCurrentlyActiveLiveEvents().Find(liveEvent => Holds(liveEvent.GetComponent<QuestsEventModuleData>(), questId));

    public LiveEventId? GetQuestLiveEvent(QuestId questId) => FindLiveEvent(questId)?.liveEventId;
    public bool IsLiveEventQuest(QuestId questId) => FindLiveEvent(questId) != null;
    public bool IsPartOfLiveEvent(QuestId questId) => IsLiveEventQuest(questId);
    /// <summary>
    /// The module T and the quest have to be in the same event; two events with one of them each do
    /// not count.
    /// </summary>
    public bool IsPartOfLiveEvent<T>(QuestId questId) where T : LiveEventProgressionDataModule =>
        _liveEventsProgression.GetAllCurrentlyActiveLiveEvents().Exists(
            liveEvent => liveEvent.HasComponent<T>() && Holds(liveEvent.GetComponent<QuestsEventModuleData>(), questId));
    public TimeSpan? GetTimeSinceLiveEventStart(QuestId questId) => FindLiveEvent(questId)?.GetTimePassed(_timeSource);

    /// <summary>
    /// Expired quests count as data too, so this can be true while GetRegularQuests returns an
    /// empty list.
    /// </summary>
    public bool HasData() => _questProgressionData.GetQuestCount() > 0;
    public bool IsOperational() => HasData() && _featureUnlocker.HasUnlockedQuests();
    protected override bool IsQuestSourceUnlocked() => _featureUnlocker.HasUnlockedQuests();

    // For the pages

    protected override QuestStatus GetBasicQuestStatus(IQuestData questData)
    {
        // The order decides when several conditions hold: a replacement under way hides expiry,
        // and expiry hides a claim. A quest that was claimed and has then expired is thus Expired.
        if (questData.IsBeingReplaced()) return QuestStatus.BeingReplacedByPlayer;
        if (IsQuestExpired(questData)) return QuestStatus.Expired;
        if (questData.GetClaimedAt() != null)
        {
            return questData.IsReplacedImmediatelyOnClaim() ? QuestStatus.ClaimedAndWaitingToBeReplaced : QuestStatus.Claimed;
        }
        // A finished quest stays FinishedButNotClaimed until it has a claim time, as claiming is
        // checked first.
        return HasUnfinishedTasks(questData) ? QuestStatus.Running : QuestStatus.FinishedButNotClaimed;
    }

    public override QuestStatus GetQuestStatus(QuestId questId)
    {
        if (GetQuestData(questId) is not { } quest)
        {
            _contract.Check(false, "GetQuestStatus: Quest id not found, returning unknown status", StackDict.New("id", questId));
            return QuestStatus.Unknown;
        }
        QuestStatus status = GetBasicQuestStatus(quest);
        LogDebug($"GetQuestStatus({questId}): Basic quest status is {status}");
        // Only Claimed is looked at again, so the other statuses are the same here as in
        // GetBasicQuestStatus.
        if (status == QuestStatus.Claimed)
        {
            ReplacementTimeResult result = GetDateForNewQuestInternal(quest, out var time);
            LogDebug($"GetQuestStatus({questId}): Replacement time result is {result}, time is {time}");
            // A replacement due at 500 leaves the quest Claimed at server time 500 and makes it
            // ClaimedAndWaitingToBeReplaced from 501 on. PastKnownData needs no time to compare.
            bool isPast = result == ReplacementTimeResult.PastKnownData || (result == ReplacementTimeResult.Success && time < _timeSource.GetServerTime());
            if (isPast) status = QuestStatus.ClaimedAndWaitingToBeReplaced;
        }
        LogDebug($"GetQuestStatus({questId}): Final status is {status}");
        return status;
    }

    public override List<PossibleReward> GetQuestRewards(QuestId questId)
    {
        List<PossibleReward> rewards = [];
        // An unknown quest yields an empty list, not null.
        if (GetQuestData(questId) is not { } quest) return rewards;
        for (int i = 0; i < quest.GetRewardCount(); i++)
        {
            rewards.Add(_lootProgression.CalculatePossibleReward(quest.GetReward(i), LootSource.Quest, null, quest.GetLiveEventId()));
        }
        return rewards;
    }

    public override string GetQuestIconId(QuestId questId)
    {
        string icon = GetQuestData(questId)?.GetIconId() ?? "";
        // A null from the event means that there is nothing to replace, so the quest's own icon is
        // kept. An unknown quest has the icon "".
        return _heroReleaseEventProgression.ReplaceQuestIconIfNeeded(icon) ?? icon;
    }

    public bool IsLaundryList(QuestId questId) => GetQuestData(questId) is { } quest && IsLaundryList(quest);
    private bool IsLaundryList(IQuestData quest) => GetQuestGroup(quest.GetQuestName()) == LaundryListQuestGroup;
    /// <summary>
    /// Takes the first unexpired one among the player's own quests; live events are not searched,
    /// although IsLaundryList accepts their quests too.
    /// </summary>
    private IQuestData? GetLaundryListQuest() => GetValidQuests(_questProgressionData).Find(IsLaundryList);
    public ChestId? GetLaundryListReward() => GetLaundryListQuest()?.GetChestId();

    /// <summary>
    /// The basic status is enough here, because GetQuestStatus changes only Claimed.
    /// </summary>
    public int GetNumberOfFinishedRegularQuests() =>
        GetValidQuests(_questProgressionData).Count(quest => GetBasicQuestStatus(quest) == QuestStatus.FinishedButNotClaimed);
    /// <summary>
    /// Locked quests are left out, even if their tasks are finished.
    /// </summary>
    public int GetNumberOfFinishedLiveEventQuests(LiveEventId liveEventId) =>
        GetValidQuests(GetLiveEventQuestSource(liveEventId)).Count(quest => !quest.IsLocked() && GetBasicQuestStatus(quest) == QuestStatus.FinishedButNotClaimed);

    public int GetNumberOfNewRegularQuestsForGreenDot() =>
        IsOperational() ? GetValidQuests(_questProgressionData).Count(quest => !quest.WasSeenByGreenDot()) : 0;

    public void ResetNumberOfNewRegularQuestsForGreenDot()
    {
        // Collected first, so the save is skipped if there was nothing new to mark.
        List<IQuestData> unseen = GetValidQuests(_questProgressionData).FindAll(quest => !quest.WasSeenByGreenDot());
        foreach (IQuestData quest in unseen) quest.SetAsSeenByGreenDot();
        if (unseen.Count > 0) SaveQuestProgression();
    }

    /// <summary>
    /// An unknown quest gives null and therefore false, which reads as not seen yet.
    /// </summary>
    public bool WasNewQuestSeenByQuestScreen(QuestId questId) => GetQuestData(questId)?.WasSeenByQuestScreen() == true;

    public void MarkNewQuestAsSeenByQuestScreen(QuestId questId)
    {
        GetQuestData(questId)?.SetAsSeenByQuestScreen();
        SaveQuestProgression();
    }

    public void SetLocked(LiveEventId liveEventId, bool locked)
    {
        QuestsEventModuleData? source = GetLiveEventQuestSource(liveEventId);
        for (int i = 0; i < source?.GetQuestCount(); i++) source.GetQuest(i).SetLocked(locked);
    }

    // Progress for the server

    public List<QuestChangeDto> ClaimQuestChanges()
    {
        // The finally block gives the list back even if collecting the changes throws. The result
        // must not hold on to the list, as the pool may hand it out again.
        List<IQuestData> quests = GetAllQuestsData();
        try
        {
            return ClaimQuestChanges(quests);
        }
        finally
        {
            ListPool<IQuestData>.Release(quests);
        }
    }

    // For developers

    /// <summary>Completes a quest and claims it.</summary>
    public LootResult? CheatClaimQuest(QuestId questId)
    {
        CheatFinishQuest(questId);
        return ClaimQuest(questId);
    }

    public void CheatFinishQuest(QuestId questId)
    {
        if (GetQuestData(questId) is not { } quest) return;
        // Takes each task to its own target through the progress method, so the quest then counts
        // as finished and can be claimed.
        for (int i = 0; i < quest.GetTaskCount(); i++) CheatSetQuestTaskProgress(questId, i, quest.GetTask(i).GetTarget());
    }

    /// <summary>Replaces a quest, without the limit of one a day.</summary>
    public void CheatReplaceQuest(QuestId questId, Action? onFinish)
    {
        // Forgets the last replacement, which lifts the daily limit. CanReplaceQuest may still
        // refuse for another reason; onFinish is called either way.
        _questProgressionData.SetLastReplacedAt(null);
        if (CanReplaceQuest(questId) == QuestReplaceability.Possible) ReplaceQuest(questId);
        onFinish?.Invoke();
    }

    public void CheatAddQuest(QuestName questName, Action? onSync)
    {
        AddQuest(questName, null, null, null, questLocked: false, addLocalOnly: false);
        SaveQuestProgression();
        onSync?.Invoke();
    }

    /// <summary>Adds a quest only here, as the server would give it other tasks.</summary>
    public void CheatAddCustomQuest(Action? onSync)
    {
        QuestName name = new(CustomQuestTemplate);
        // Does nothing unless the config has the template and no quest of that name exists yet, so
        // there is at most one custom quest at a time.
        if (GetQuestConfig(name) is { } template && !HasQuestWithName(name))
        {
            // Gathers the tasks of the configured quests and keeps one for each name; the first
            // one found supplies the text key and the parameters.
            QuestData quest = CreateQuestFromConfig(new()
            {
                name = template.name, icon = template.icon, questXp = template.questXp, rewards = template.rewards,
                tasks = [.. GetConfiguredQuests().SelectMany(known => known.tasks).DistinctBy(task => task.name)
                    .Select(task => new QuestTaskConfigDto { name = task.name, target = CustomQuestTarget, locaKey = task.locaKey, taskParameters = task.taskParameters })],
            });
            _questProgressionData.AddQuest(quest);
            SaveQuestProgression();
            // The data class only appends to its list and tells nobody, so the listeners are
            // called here.
            InvokeQuestAddedListeners(quest.id);
        }
        onSync?.Invoke();
    }

    public override void CheatRemoveQuest(QuestId questId)
    {
        // The id does not show which source holds the quest, so it is removed from the player's
        // own and from each active live event.
        _questProgressionData.RemoveQuest(questId);
        foreach (QuestsEventModuleData source in GetLiveEventQuestSources()) source.RemoveQuest(questId);
        SaveQuestProgression();
    }

    /// <summary>
    /// Nothing is worked out if onFinish is null. Null names and names of quests already held are
    /// dropped, and the rest is sorted by character code, independent of the language.
    /// </summary>
    public void CheatListQuestNames(Action<List<string>>? onFinish) =>
        onFinish?.Invoke([.. GetConfiguredQuests().Select(quest => quest.name).OfType<string>().Where(name => !HasQuestWithName(new(name))).Distinct().Order(StringComparer.Ordinal)]);

    /// <summary>Removes all quests except for those of live events.</summary>
    public void CheatClearQuests(Action? onSync)
    {
        // The loop runs over its own copy, so removing quests does not disturb it.
        foreach (IQuestData quest in GetValidQuests(_questProgressionData).ToList()) _questProgressionData.RemoveQuest(quest.GetId());
        SaveQuestProgression();
        onSync?.Invoke();
    }
    public void LogDebug(string message) => _logger.Log(message, LogTopic.Quests, LogLevel.Debug);
}
