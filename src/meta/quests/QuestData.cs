/*
 * Keeps the state of quests, their tasks and the daily login bonus, and gives access to it through
 * interfaces on top of the inherited data fields. Normal progress of a task ends in AddAmount,
 * which keeps it in range and notes in backendUnclaimedAmount what the server has yet to learn.
 * That part is already contained in the amount. When a new amount has come from the server,
 * AddUnclaimedAmountForBackend puts the unsent part on top again.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>A quest, with the data that only the client has.</summary>
public interface IQuestData
{
    QuestName GetQuestName();
    QuestId GetId();
    int GetTaskCount();
    IQuestTaskData GetTask(int index);
    Timestamp<Milliseconds, Server>? GetClaimedAt();
    void SetClaimedAt(Timestamp<Milliseconds, Server> time);
    Timestamp<Milliseconds, Server>? GetValidUntil();
    string GetIconId();
    int GetXpReward();

    /// <summary>Whether the player has asked for another quest in its place.</summary>
    bool IsBeingReplaced();
    void SetBeingReplaced(bool value);
    bool IsLocked();
    void SetLocked(bool value);
    QuestId? GetPredecessor();
    bool WasSeenByGreenDot();
    void SetAsSeenByGreenDot();
    bool WasSeenByQuestScreen();
    void SetAsSeenByQuestScreen();
    int GetRewardCount();
    /// <summary>
    /// Valid from 0 to GetRewardCount() - 1.
    /// </summary>
    string GetReward(int index);
    ChestId? GetChestId();
    bool IsReplacedImmediatelyOnClaim();
    bool IsNonReplaceable();
    void SetCachedReplacementTime(Timestamp<Milliseconds, Server>? time);
    Timestamp<Milliseconds, Server>? GetCachedReplacementTime();
    int? GetSortPriority();
    LiveEventId? GetLiveEventId();
}

public class QuestData : QuestDto, IQuestData
{
    public bool wasReplacedByPlayer;
    public bool wasSeenByGreenDot;
    public bool wasSeenByQuestScreen;
    /// <summary>
    /// Null as long as no time is cached; SetCachedReplacementTime(null) clears it again.
    /// </summary>
    public Timestamp<Milliseconds, Server>? replacementTime;

    /// <summary>Creates a new quest.</summary>
    public static QuestData Create(QuestConfigDto config) => new()
    {
        id = new(Guid.NewGuid().ToString()), name = new(config.name), icon = config.icon, xp = config.questXp, rewards = config.rewards,
        chestId = string.IsNullOrEmpty(config.chestId) ? null : new(config.chestId), replaceOnClaim = config.successorQuests is { Count: > 0 },
        sortPriority = config.sortPriority,
        tasks = config.tasks.ConvertAll(task => new QuestTaskData
        {
            type = Enum.TryParse(task.name, ignoreCase: true, out QuestTaskType type) && Enum.IsDefined(type) ? type : QuestTaskType.Unknown,
            target = task.target, localizationKey = task.locaKey, taskParameters = task.taskParameters,
        }),
    };

    public QuestName GetQuestName() => name;
    public QuestId GetId() => id;
    public int GetTaskCount() => tasks.Count;
    /// <summary>
    /// Hands out the stored task itself, so changes made through the interface change this quest.
    /// </summary>
    public IQuestTaskData GetTask(int index) => tasks[index];
    public Timestamp<Milliseconds, Server>? GetClaimedAt() => claimedAt;
    public void SetClaimedAt(Timestamp<Milliseconds, Server> time) => claimedAt = time;
    public Timestamp<Milliseconds, Server>? GetValidUntil() => validUntil;
    public string GetIconId() => icon ?? "";
    public int GetXpReward() => xp;

    public bool IsBeingReplaced() => wasReplacedByPlayer;
    public void SetBeingReplaced(bool value) => wasReplacedByPlayer = value;
    public bool IsLocked() => locked;
    public void SetLocked(bool value) => locked = value;
    public QuestId? GetPredecessor() => predecessorId;
    public bool WasSeenByGreenDot() => wasSeenByGreenDot;
    public void SetAsSeenByGreenDot() => wasSeenByGreenDot = true;
    public bool WasSeenByQuestScreen() => wasSeenByQuestScreen;
    public void SetAsSeenByQuestScreen() => wasSeenByQuestScreen = true;
    /// <summary>
    /// A missing list counts as empty here, while GetReward would throw on it. Callers therefore
    /// have to check the count first.
    /// </summary>
    public int GetRewardCount() => rewards?.Count ?? 0;
    public string GetReward(int index) => rewards![index];
    public ChestId? GetChestId() => chestId;
    /// <summary>
    /// Create sets this if the configuration names at least one successor quest.
    /// </summary>
    public bool IsReplacedImmediatelyOnClaim() => replaceOnClaim;
    public bool IsNonReplaceable() => nonReplaceable;
    public void SetCachedReplacementTime(Timestamp<Milliseconds, Server>? time) => replacementTime = time;
    public Timestamp<Milliseconds, Server>? GetCachedReplacementTime() => replacementTime;
    public int? GetSortPriority() => sortPriority;
    public LiveEventId? GetLiveEventId() => liveEventId;
}

/// <summary>
/// Gives only read access, so code that holds no more than this cannot change progress.
/// </summary>
public interface IHasAmount
{
    int GetAmount();
}

/// <summary>A task with its progress. The progress may be collected for the server, which gets it with the next event.</summary>
public interface IQuestTaskData : IHasAmount
{
    QuestTaskType GetTaskType();
    int GetTarget();
    string? GetLocalizationKey();
    TaskParametersDto? GetTaskParameters();
    WhereToFindHintDto? GetWhereToFindHint();

    /// <summary>Changes the amount, but not beyond the target or below 0.</summary>
    void AddAmount(int added, bool updateBackendUnclaimedAmount);

    /// <inheritdoc cref="AddAmount"/>
    void SetAmount(int newAmount, bool updateBackendUnclaimedAmount);
    void SetAmountIfLargerThanPrevious(int newAmount, bool updateBackendUnclaimedAmount);
    void MarkCompleted();
    void CheatSetAmount(int amount);
    /// <summary>
    /// Reading does not clear the count. Whoever sends it has to call
    /// ResetUnclaimedAmountForBackend, or the same progress is reported twice.
    /// </summary>
    int GetUnclaimedAmountForBackend();
    void ResetUnclaimedAmountForBackend();
}

public class QuestTaskData : QuestTaskDto, IQuestTaskData
{
    /// <summary>The progress that was not sent to the server yet.</summary>
    public int backendUnclaimedAmount;

    public QuestTaskType GetTaskType() => type;
    public int GetAmount() => amount;
    public int GetTarget() => target;
    public string? GetLocalizationKey() => localizationKey;
    public TaskParametersDto? GetTaskParameters() => taskParameters;
    public WhereToFindHintDto? GetWhereToFindHint() => whereToFindHint;

    public void AddAmount(int added, bool updateBackendUnclaimedAmount)
    {
        // Limits the change rather than the result, so that the unsent count below grows only by
        // what really took effect: at 8 of 10, adding 5 moves both by 2. An amount above the
        // target is pulled down to it, even if 0 is added. The target must not be negative, as
        // Math.Clamp throws if the lower bound exceeds the upper one.
        added = Math.Clamp(added, -amount, target - amount);
        amount += added;
        if (updateBackendUnclaimedAmount) backendUnclaimedAmount += added;
    }

    /// <summary>
    /// Works through the difference, so a lower value also lowers the unsent count: going from 6 to
    /// 4 adds -2 to it, which can make it negative.
    /// </summary>
    public void SetAmount(int newAmount, bool updateBackendUnclaimedAmount) => AddAmount(newAmount - amount, updateBackendUnclaimedAmount);

    public void SetAmountIfLargerThanPrevious(int newAmount, bool updateBackendUnclaimedAmount)
    {
        // Keeps the best value so far. At 6, a new value of 4 changes nothing, whereas SetAmount
        // would go down to 4.
        if (newAmount > amount) SetAmount(newAmount, updateBackendUnclaimedAmount);
    }

    public void MarkCompleted() => CheatSetAmount(target);
    /// <summary>
    /// Skips the limits of AddAmount and drops unsent progress, so nothing remains to be reported
    /// for this task. The parameter hides the field, which is why the field needs "this".
    /// </summary>
    public void CheatSetAmount(int amount) => (this.amount, backendUnclaimedAmount) = (amount, 0);
    public int GetUnclaimedAmountForBackend() => backendUnclaimedAmount;
    public void ResetUnclaimedAmountForBackend() => backendUnclaimedAmount = 0;

    /// <summary>Adds the progress that was not sent yet to the amount. Has to be called after the amount has come from the server.</summary>
    public void AddUnclaimedAmountForBackend()
    {
        int unclaimed = backendUnclaimedAmount;
        // AddAmount counts the progress as unsent again, so without this step it would be counted
        // twice. With a target of 10, 5 unsent and 7 from the server, only 3 still fit: the amount
        // becomes 10 and 3 remain unsent.
        backendUnclaimedAmount = 0;
        AddAmount(unclaimed, updateBackendUnclaimedAmount: true);
    }
}

/// <summary>The daily login bonus: a reward for each day on which the player comes.</summary>
public interface IDailyLoginBonusData
{
    Timestamp<Milliseconds, Server>? GetClaimedAt();
    void SetClaimedAt(Timestamp<Milliseconds, Server> time);
    Timestamp<Milliseconds, Server> GetRenewedAt();
    int GetAmountClaimed();
    void IncrementAmountClaimed();
    int GetRewardCount();
    DailyLoginBonusRewardDto GetReward(int index);
    string? GetIcon();
    void Reset();
}

public class DailyLoginBonusData : DailyLoginBonusDto, IDailyLoginBonusData
{
    public Timestamp<Milliseconds, Server>? GetClaimedAt() => claimedAt;
    public void SetClaimedAt(Timestamp<Milliseconds, Server> time) => claimedAt = time;
    /// <summary>
    /// Despite the name, this is when the bonus is due for renewal: LocalQuests sets it to the
    /// midnight that lies as many days after today as there are rewards, and creates a new bonus
    /// once it is reached.
    /// </summary>
    public Timestamp<Milliseconds, Server> GetRenewedAt() => renewAt;
    public int GetAmountClaimed() => amountClaimed;
    /// <summary>
    /// Leaves the time of the claim alone, which SetClaimedAt sets separately.
    /// </summary>
    public void IncrementAmountClaimed() => amountClaimed++;
    public int GetRewardCount() => rewards?.Count ?? 0;
    public DailyLoginBonusRewardDto GetReward(int index) => rewards![index];
    public string? GetIcon() => icon;
    /// <summary>
    /// Leaves a bonus without rewards: GetRewardCount returns 0, and GetReward must not be called
    /// until there is a new list. The renewal time cannot be null and falls back to its default
    /// value.
    /// </summary>
    public void Reset() => (rewards, claimedAt, icon, amountClaimed, renewAt) = (null, null, null, 0, default);
}
