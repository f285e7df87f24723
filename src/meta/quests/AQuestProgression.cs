/*
 * Runs the quests of one owner, from game events through task progress to the changes for the
 * server. An event arrives through the inherited methods and Dispatch, which offers it to the
 * handler of each task in the running quests and then saves. ClaimQuestChanges later takes the
 * collected amounts out of the tasks, tells the listeners and returns what has to be sent.
 * Subclasses supply the quests and their status, and have to call Init first, as nearly everything
 * else uses the services it sets. The remaining methods answer questions from the quest data and
 * the configuration, with fallback values when either is missing.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>
/// The quests of one owner. Events change the tasks of all running quests at once. The progress is collected in the tasks until it is sent to the server; listeners are told at the same time.
/// </summary>
public abstract class AQuestProgression<TQuestData, TQuestModel> : AQuestEventDispatcher, IBaseQuestProgression
    where TQuestData : class, IQuestData where TQuestModel : IQuestModel
{
    /// <summary>
    /// Layout of the number built by SortKey: the status from bit 56 up, the priority in the 24
    /// bits from 32 to 55, and seconds in the lowest 32.
    /// </summary>
    private const int StatusShift = 56, PriorityShift = 32;
    /// <summary>
    /// A quest without a priority sits in the middle of the 24 bits, which leaves room for positive
    /// and negative priorities on both sides.
    /// </summary>
    private const long MiddlePriority = 1L << 23, MaxPriority = (1L << 24) - 1;

    /// <summary>The types of tasks that the server counts by itself.</summary>
    private static readonly HashSet<QuestTaskType> _taskTypesTrackedOnServer = [QuestTaskType.OpenChests, QuestTaskType.CollectPiecesOfLoot];
    /// <summary>
    /// Start of the seconds in SortKey. Counted from here, 32 bits last for about 136 years.
    /// </summary>
    private static readonly DateTime _firstDate = new(2000, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    protected ITimeSource _timeSource = null!;
    /// <summary>
    /// May be null. Lookups then find nothing and return their fallback values.
    /// </summary>
    protected QuestsDto? _questsConfig;
    protected IKalnLogger _logger = null!;
    protected IUserProgressionSave _userProgressionSave = null!;
    protected IFeatureUnlocker _featureUnlocker = null!;
    protected IGameEventService _gameEventService = null!;
    private IQuestTaskHandlerCollection _questTaskHandlers = null!;
    private readonly List<IQuestProgressListener> _questProgressListeners = [];
    protected QuestOwnerType _questOwnerType;

    protected void Init(
        ITimeSource timeSource, IKalnLogger logger, IUserProgressionSave userProgressionSave, IFeatureUnlocker featureUnlocker,
        IQuestTaskHandlerCollection questTaskHandlers, IGameEventService gameEventService, QuestOwnerType questOwnerType)
    {
        (_timeSource, _logger, _userProgressionSave, _featureUnlocker) = (timeSource, logger, userProgressionSave, featureUnlocker);
        (_questTaskHandlers, _gameEventService, _questOwnerType) = (questTaskHandlers, gameEventService, questOwnerType);
    }

    public void UpdateConfig(QuestsDto? questsConfig) => _questsConfig = questsConfig;

    /// <summary>
    /// Listeners have to register again afterwards. The configuration and the services from Init
    /// stay.
    /// </summary>
    public virtual void Reset() => _questProgressListeners.Clear();

    // The quests of the owner

    /// <returns>Null if the owner has no such quest.</returns>
    protected abstract TQuestData? GetQuestData(QuestId questId);
    public abstract string GetQuestIconId(QuestId questId);
    public abstract List<PossibleReward> GetQuestRewards(QuestId questId);
    public abstract QuestStatus GetQuestStatus(QuestId questId);
    public abstract TQuestModel GetQuestModel(QuestId questId);

    /// <summary>Whether the owner's quests are open. Events do not count before.</summary>
    protected abstract bool IsQuestSourceUnlocked();

    /// <summary>Returns the ids of all quests. The list comes from the pool, and the caller has to return it.</summary>
    protected abstract List<QuestId> GetAllQuests();

    /// <summary>Returns the status of a single quest. Only running ones get progress.</summary>
    protected abstract QuestStatus GetBasicQuestStatus(TQuestData questData);

    // Events

    protected override void Dispatch(Action<IQuestEventHandler> tell)
    {
        // The event is told to one task before the next one is fetched. Finished tasks of a
        // running quest get it as well, so the limit at the target is not applied here. Types
        // without a handler are skipped.
        foreach (IQuestTaskData task in AllRunningTasks())
        {
            if (_questTaskHandlers.GetTaskHandler(task.GetTaskType()) is { } handler) tell(handler.Use(task));
        }
        // One save covers all the tasks of the event. It also happens when no task was running.
        SaveQuestProgression();
    }

    /// <summary>
    /// Runs lazily: the ids are read once, but the status of a quest is checked only when the loop
    /// reaches it. Changes made by the loop body to later quests therefore count.
    /// </summary>
    protected IEnumerable<IQuestTaskData> AllRunningTasks()
    {
        // This check comes before the list is taken from the pool, so there is nothing to give
        // back when the quests are closed.
        if (!IsQuestSourceUnlocked()) yield break;
        List<QuestId> quests = GetAllQuests();
        try
        {
            foreach (QuestId questId in quests)
            {
                if (GetQuestData(questId) is not { } quest || GetBasicQuestStatus(quest) != QuestStatus.Running) continue;
                for (int i = 0; i < quest.GetTaskCount(); i++) yield return quest.GetTask(i);
            }
        }
        finally
        {
            // Also runs when the caller leaves its foreach early or throws, because foreach
            // disposes the iterator. Without it the pooled list would not be returned in these
            // cases.
            ListPool<QuestId>.Release(quests);
        }
    }

    /// <summary>The start value of a new task does not count as progress.</summary>
    protected void InitializeQuestTaskAmount(IQuestTaskData task)
    {
        // The order matters: the handler sets the amount first, and the reset then drops whatever
        // this left as unclaimed. A task type without a handler only gets the reset.
        _questTaskHandlers.GetTaskHandler(task.GetTaskType())?.Use(task).InitializeQuestTaskAmount();
        task.ResetUnclaimedAmountForBackend();
    }

    /// <summary>Updates tasks that count what the player has, for changes while the game was closed. A guild may have accepted the player, for instance.</summary>
    protected void CountWhatIsThere()
    {
        // Unlike InitializeQuestTaskAmount this does not reset the unclaimed amount, so what is
        // found here can still reach the server with the next ClaimQuestChanges. Nothing is saved
        // here either.
        foreach (IQuestTaskData task in AllRunningTasks()) _questTaskHandlers.GetTaskHandler(task.GetTaskType())?.Use(task).InitializeQuestTaskAmount();
    }

    // Progress for the server

    protected List<QuestChangeDto> ClaimQuestChanges(List<TQuestData> questsData)
    {
        // Listeners hear of all changes, the server only of those it doesn't count itself. With 2
        // more on an OpenChests task and 3 more on a task of a type outside that set, "all" has
        // both entries and "toSend" just the second.
        List<QuestChangeDto> toSend = [], all = [];
        foreach (TQuestData quest in questsData)
        {
            // An expired quest is passed over without a reset, so its unclaimed amount stays in
            // the task.
            if (IsQuestExpired(quest)) continue;
            for (int i = 0; i < quest.GetTaskCount(); i++)
            {
                IQuestTaskData task = quest.GetTask(i);
                int change = task.GetUnclaimedAmountForBackend();
                if (change <= 0) continue;
                // Cleared as soon as it is read, so that the next call reports only later
                // progress. The caller is then responsible for the returned changes, as they are
                // not collected a second time.
                task.ResetUnclaimedAmountForBackend();
                all.Add(new() { questId = quest.GetId(), taskIndex = i, change = change, amount = task.GetAmount() });
                if (!_taskTypesTrackedOnServer.Contains(task.GetTaskType())) toSend.Add(all[^1]);
            }
        }
        // Saved before the listeners run, so the cleared amounts are handed to the save even if a
        // listener throws.
        SaveQuestProgression();
        NotifyListenersOfQuestChanges(all);
        return toSend;
    }

    private void NotifyListenersOfQuestChanges(List<QuestChangeDto> changes)
    {
        foreach (QuestChangeDto change in changes)
        {
            List<QuestTask> tasks = GetQuestTasks(change.questId);
            // GetQuestTasks returns an empty list for a quest that no longer exists, for instance
            // after a listener removed it. The check then skips the change before the index is
            // used.
            if (change.taskIndex >= tasks.Count) continue;
            TQuestModel quest = GetQuestModel(change.questId);
            TellListeners(listener => listener.HandleQuestProgressUpdated(quest, tasks[change.taskIndex], change.change));
        }
        // Closes each round, even one without changes, so listeners can rely on it as the end of
        // the updates.
        TellListeners(listener => listener.HandleQuestProgressFinished());
    }

    protected void InvokeQuestProgressListeners(IQuestModel questModel) => TellListeners(listener => listener.HandleQuestAdded(questModel));

    /// <summary>Calls all listeners. The list is copied, as a listener may remove itself.</summary>
    private void TellListeners(Action<IQuestProgressListener> tell)
    {
        using DisposableList<IQuestProgressListener> listeners = ListPool<IQuestProgressListener>.GetDisposable(_questProgressListeners);
        foreach (IQuestProgressListener listener in listeners) tell(listener);
    }

    public virtual void RegisterQuestProgressListener(IQuestProgressListener listener)
    {
        AddBreadcrumb("Register quest-progress listener");
        // Registering twice must not lead to each update being handled twice.
        if (!_questProgressListeners.Contains(listener)) _questProgressListeners.Add(listener);
    }

    public virtual void UnregisterQuestProgressListener(IQuestProgressListener listener)
    {
        AddBreadcrumb("Unregister quest-progress listener");
        _questProgressListeners.Remove(listener);
    }

    // Data of a quest

    public virtual QuestName GetQuestName(QuestId questId) => GetQuestData(questId)?.GetQuestName() ?? default;
    public virtual int GetXpReward(QuestId questId) => GetQuestData(questId)?.GetXpReward() ?? 0;

    /// <summary>
    /// Builds new entries on each call, with the amounts of that moment. Later progress does not
    /// show in a list that was fetched before. An unknown quest gives an empty list.
    /// </summary>
    public virtual List<QuestTask> GetQuestTasks(QuestId questId)
    {
        List<QuestTask> tasks = [];
        if (GetQuestData(questId) is not { } quest) return tasks;
        for (int i = 0; i < quest.GetTaskCount(); i++)
        {
            IQuestTaskData task = quest.GetTask(i);
            tasks.Add(new(
                task.GetAmount(), task.GetTarget(), task.GetLocalizationKey() ?? "", task.GetTaskType(), task.GetTaskParameters(), task.GetWhereToFindHint()));
        }
        return tasks;
    }

    /// <summary>
    /// A quest without tasks has none unfinished, so the result is false.
    /// </summary>
    protected static bool HasUnfinishedTasks(TQuestData questData)
    {
        for (int i = 0; i < questData.GetTaskCount(); i++)
        {
            if (IsTaskUnfinished(questData.GetTask(i))) return true;
        }
        return false;
    }

    /// <summary>
    /// Reaching the target is enough, and going past it is allowed: 10 of 10 and 12 of 10 both
    /// count as finished.
    /// </summary>
    private static bool IsTaskUnfinished(IQuestTaskData task) => task.GetAmount() < task.GetTarget();

    public virtual bool IsQuestExpired(QuestId questId) => IsQuestExpired(GetQuestData(questId));
    /// <summary>
    /// A quest without an end never expires, and neither does null. The comparison is strict, so a
    /// quest is still valid at the exact moment of its end. Server time is used, not the clock of
    /// the device.
    /// </summary>
    protected bool IsQuestExpired(TQuestData? questData) => questData?.GetValidUntil() is { } end && end < _timeSource.GetServerTime();
    public virtual DateTime? GetValidUntil(QuestId questId) => GetQuestData(questId)?.GetValidUntil()?.ToDateTime();
    public virtual bool IsTimedQuest(QuestId questId) => GetQuestData(questId)?.GetValidUntil() != null;
    /// <summary>
    /// An unknown quest counts as locked.
    /// </summary>
    public virtual bool IsLocked(QuestId questId) => GetQuestData(questId)?.IsLocked() ?? true;
    public virtual int? GetSortPriority(QuestId questId) => GetQuestData(questId)?.GetSortPriority();
    public virtual bool HasClaimDate(QuestId questId) => GetQuestData(questId)?.GetClaimedAt() != null;

    // Data from the configuration

    public virtual string GetLocalizationKey(QuestId questId)
    {
        QuestName name = GetQuestName(questId);
        if (GetQuestConfig(name) is not { } config) return "";
        // A configured key takes precedence over the name: key "abc" gives "Quests/abc", while a
        // quest named "abc" without a key gives "Quests/abc_name". A quest missing from the
        // configuration has already returned an empty text.
        return config.locaKey == null ? QuestTitleLocalizationTerm(name) : $"Quests/{config.locaKey}";
    }

    protected static string QuestTitleLocalizationTerm(QuestName questName) => $"Quests/{questName.GetStringValue()}_name";

    /// <summary>
    /// A quest without configuration is treated as a chain of its own, at position 1 of 1.
    /// </summary>
    public virtual int GetPositionOfQuestInQuestChain(QuestId questId) => GetQuestConfig(GetQuestName(questId))?.positionInSuccessorQuests ?? 1;
    public virtual int GetTotalQuestChainLength(QuestId questId) => GetQuestConfig(GetQuestName(questId))?.totalLengthOfSuccessorQuestChain ?? 1;
    public virtual QuestConfigDto? GetQuestConfig(QuestName questName) => FindInConfig(questName.GetStringValue()).Quest;
    public virtual string? GetQuestGroup(QuestId questId) => GetQuestData(questId) is { } quest ? GetQuestGroup(quest.GetQuestName()) : null;
    public virtual string? GetQuestGroup(QuestName questName) => GetQuestGroup(questName.GetStringValue());
    public virtual string? GetQuestGroup(string? questName) => FindInConfig(questName).Key;
    public virtual QuestType GetQuestType(QuestId questId) =>
        GetQuestData(questId) is { } quest ? GetQuestType(quest.GetQuestName().GetStringValue()) : QuestType.Standard;
    public virtual QuestType GetQuestType(string? questName) => FindInConfig(questName).Group?.questType ?? QuestType.Standard;

    protected IEnumerable<QuestConfigDto> GetConfiguredQuests() => (_questsConfig?.groups ?? []).Values.SelectMany(group => group.quests);

    /// <summary>
    /// Searches group by group and returns the first quest with this name, so names should be
    /// unique across groups. If there is none, all three values are null, which leads the callers
    /// to their fallbacks.
    /// </summary>
    private (string? Key, QuestGroupDto? Group, QuestConfigDto? Quest) FindInConfig(string? questName)
    {
        foreach (var (key, group) in _questsConfig?.groups ?? [])
        {
            if (group.quests.Find(quest => quest.name == questName) is { } quest) return (key, group, quest);
        }
        return default;
    }

    /// <summary>Sorts quests: those that can be claimed come first, claimed ones last. Equal ones follow by their importance, and then by the time until the next quest.</summary>
    public virtual void SortQuests(List<IQuestModel> quests)
    {
        // OrderBy keeps the order of quests with equal keys, which List.Sort does not promise. The
        // result has to be complete before the source is cleared, and the caller's own list is
        // refilled so that its reference stays valid.
        List<IQuestModel> sorted = [.. quests.OrderBy(SortKey)];
        quests.Clear();
        quests.AddRange(sorted);
    }

    private static ulong SortKey(IQuestModel quest)
    {
        // Smaller keys come first, so claimable quests get 0, claimed ones 2 and all others 1.
        ulong status = quest.Status() switch { QuestStatus.FinishedButNotClaimed => 0, QuestStatus.Claimed => 2, _ => 1 };
        // Subtracting turns the order round, so that a higher priority gives a smaller key: 5
        // becomes 8388603, none 8388608 and -5 becomes 8388613. The clamp keeps extreme values
        // inside the 24 bits, as they would otherwise change the status bits.
        long priority = Math.Clamp(MiddlePriority - (quest.GetSortPriority() ?? 0), 0, MaxPriority);
        // Without a date the value is 0, which puts the quest before dated ones of equal status
        // and priority. The clamp maps dates before the start to 0 and keeps late ones within 32
        // bits.
        long seconds = quest.GetDateForNewQuest() is { } date ? Math.Clamp((date - _firstDate).Ticks / TimeSpan.TicksPerSecond, 0, uint.MaxValue) : 0;
        return status << StatusShift | (ulong)priority << PriorityShift | (ulong)seconds;
    }

    // For developers

    public virtual void CheatRemoveQuest(QuestId questId) { }

    public virtual void CheatSetQuestTaskProgress(QuestId questId, int taskIndex, int progress)
    {
        const string Name = nameof(CheatSetQuestTaskProgress);
        TQuestData? quest = GetQuestData(questId);
        // The order of the checks matters, as each relies on those before it: the quest must exist
        // before its tasks are counted, and the index must be valid before the target is read.
        // Only the first problem is reported.
        string? problem = progress < 0 ? $"can't set progress {progress} < 0"
            : quest == null ? $"can't find quest {questId}"
            : taskIndex < 0 || taskIndex >= quest.GetTaskCount() ? $"can't set progress for task {taskIndex} task count {quest.GetTaskCount()}"
            : progress > quest.GetTask(taskIndex).GetTarget() ? $"can't set progress {progress} > target {quest.GetTask(taskIndex).GetTarget()}" : null;
        if (problem != null)
        {
            _logger.Log($"{Name} {problem}", LogTopic.Quests, LogLevel.Warning);
            return;
        }
        // The quest can't be null here, since that case has set a problem and returned. The amount
        // is set directly, without a task handler, and values from 0 up to and including the
        // target get this far.
        quest!.GetTask(taskIndex).CheatSetAmount(progress);
        SaveQuestProgression();
    }

    protected void SaveQuestProgression() => _userProgressionSave.Save(UserProgressionSaveType.All);
    protected void AddBreadcrumb(string format, params object?[] args) => _logger.AddBreadcrumb(LogTopic.Quests, format, args);
}
