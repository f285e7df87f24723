/*
 * Holds the quest state taken over from the server: quests with their tasks, possible successors,
 * the daily login bonus and the player's progress. The SyncFromPlayerState methods copy a received
 * object into an existing one and report implausible values through the contract. A quest passes
 * the sync on to its tasks, matched by index, and each task then gets its unclaimed progress added
 * on top.
 */
using KalnCore;

namespace KalnMeta;

public class QuestDto
{
    public QuestName name;
    public QuestId id;
    public string? debugId;
    public Timestamp<Milliseconds, Server>? claimedAt;
    public Timestamp<Milliseconds, Server>? validUntil;
    public QuestId? predecessorId;
    public int xp;
    public string? icon;
    /// <summary>Whether another quest comes as soon as this one is claimed.</summary>
    public bool replaceOnClaim;
    public bool nonReplaceable;
    public int? sortPriority;
    public List<QuestTaskData> tasks = [];
    public List<string>? rewards;
    public ChestId? chestId;
    public LiveEventId? liveEventId;
    public bool locked;

    /// <summary>Takes over the server's values, except for those that tell where the quest belongs. Progress that was not sent yet is added.</summary>
    public void SyncFromPlayerState(QuestDto other, Contract contract)
    {
        (name, id, claimedAt, validUntil, predecessorId, xp) = (other.name, other.id, other.claimedAt, other.validUntil, other.predecessorId, other.xp);
        (icon, replaceOnClaim, nonReplaceable, locked) = (other.icon, other.replaceOnClaim, other.nonReplaceable, other.locked);
        (sortPriority, rewards, chestId) = (other.sortPriority, other.rewards, other.chestId);
        // These checks read the fields just assigned, so they judge the server's values and not
        // the earlier local ones. The values left out of the copy above are debugId and
        // liveEventId, which stay as they were.
        contract.Check(!string.IsNullOrEmpty(name.GetStringValue()), "Quest name is null or empty");
        contract.Check(!string.IsNullOrEmpty(id.GetStringValue()), "Quest id is null or empty");
        contract.Check(!string.IsNullOrEmpty(icon), "Icon id is null or empty");
        // If other.tasks is null, the comparison with null is false and the loop doesn't run, so
        // the local tasks stay untouched.
        for (int i = 0; i < other.tasks?.Count; i++)
        {
            // Existing task objects are reused and only missing ones are created. With 1 local and
            // 3 received tasks, index 0 is updated in place, while 1 and 2 are appended first.
            if (i == tasks.Count) tasks.Add(new());
            tasks[i].SyncFromPlayerState(other.tasks[i], contract);
            // This has to follow the sync, so that the unclaimed amount is added to the server's
            // values instead of being replaced by them.
            tasks[i].AddUnclaimedAmountForBackend();
        }
    }
}

public class QuestTaskDto
{
    public QuestTaskType type;
    /// <summary>The progress, which is never above the target.</summary>
    public int amount;
    public int target;
    public string? localizationKey;
    public TaskParametersDto? taskParameters;
    public WhereToFindHintDto? whereToFindHint;

    /// <summary>
    /// The amount is capped while copying: a received 12 with a target of 10 is stored as 10.
    /// </summary>
    public void SyncFromPlayerState(QuestTaskDto other, Contract contract)
    {
        (type, target, amount) = (other.type, other.target, Math.Min(other.amount, other.target));
        (localizationKey, taskParameters, whereToFindHint) = (other.localizationKey, other.taskParameters, other.whereToFindHint);
        contract.Check(type != QuestTaskType.Unknown, "Task type is unknown", StackDict.New("type", type));
        contract.Check(target != 0, "Task target-amount is 0");
        contract.Check(!string.IsNullOrEmpty(localizationKey), "Task localizationKey is null or empty");
    }
}

public class WhereToFindHintDto
{
    public string? heroId;
}

/// <summary>A quest that can follow a claimed one.</summary>
public class AllowedSuccessorQuestDto
{
    public QuestName questName;
    public Timestamp<Milliseconds, Server>? validUntil;
}

public class DailyLoginBonusDto
{
    /// <summary>The rewards in the order in which they are claimed.</summary>
    public List<DailyLoginBonusRewardDto>? rewards;
    public int amountClaimed;
    public Timestamp<Milliseconds, Server>? claimedAt;
    public Timestamp<Milliseconds, Server> renewAt;
    public string? icon;

    public void SyncFromPlayerState(DailyLoginBonusDto? other, Contract contract)
    {
        if (other == null)
        {
            // The failed check only reports. The rewards become an empty list, so readers don't
            // meet null, while the claim count, the dates and the icon keep their local values.
            contract.Check(false, "dailyLoginBonus is null");
            rewards = [];
            return;
        }
        // Must run before the assignment below, as it compares the received count with the old
        // local one; afterwards both would be equal.
        contract.Check(
            other.amountClaimed >= amountClaimed, "amountClaimed of remote dailyLoginBonus is smaller than our version, which should never happen");
        (claimedAt, renewAt, amountClaimed, icon) = (other.claimedAt, other.renewAt, other.amountClaimed, other.icon);
        contract.Check(renewAt != default, "Renewal date for dailyLoginBonus is not set");
        contract.Check(other.rewards != null, "dailyLoginBonus.rewards is null");
        rewards = other.rewards ?? [];
    }
}

/// <summary>
/// As a record, two rewards with the same reward and xp are equal, unlike the classes here, which
/// compare by reference.
/// </summary>
public record DailyLoginBonusRewardDto
{
    public string? reward;
    public int xp;
}

public class QuestStateDto
{
    public List<QuestData>? quests;
    public List<AllowedSuccessorQuestDto>? allowedSuccessorQuestNames;

    /// <summary>
    /// Tells a missing list from an empty one: null prints "null", an empty list prints "0".
    /// </summary>
    public override string ToString() =>
        $"(quests: {quests?.Count.ToString() ?? "null"}, allowedSuccessorQuestNames: {allowedSuccessorQuestNames?.Count.ToString() ?? "null"})";
}

public class QuestProgressionPlayerStateDto : QuestStateDto
{
    public int xp;
    public int level = 1;
    public Timestamp<Milliseconds, Server>? lastReplacedAt;
    public List<Timestamp<Milliseconds, Server>> nextQuestsSpawnAt = [];
    public DailyLoginBonusData? dailyLoginBonus;
}
