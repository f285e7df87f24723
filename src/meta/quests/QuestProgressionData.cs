/*
 * Stores the player's quests, quest level and login bonus, and merges the server's state into
 * them. SyncFromPlayerState takes over experience and level and then calls
 * SyncQuestsAndDlbFromPlayerState, which handles the rest and can also be called alone. Quests are
 * matched by id, and known ones keep their object.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>A group of quests: the player's own, or those of a live event.</summary>
public interface IQuestSource
{
    int GetQuestCount();
    IQuestData GetQuest(int index);

    /// <summary>Returns the live event; null for the player's own quests.</summary>
    LiveEventId? GetLiveEventId();
    /// <summary>
    /// Null if there are none, or once ClearAllowedSuccessorQuests was called.
    /// </summary>
    List<AllowedSuccessorQuestDto>? GetAllowedSuccessorQuests();
    void ClearAllowedSuccessorQuests();
    void AddQuest(QuestData quest);
    void RemoveQuest(QuestId questId);
}

/// <summary>The quests of a live event.</summary>
public class LiveEventQuestStateDto : QuestStateDto;

/// <summary>The player's quests, their own level, and the daily login bonus.</summary>
public interface IQuestProgressionData : IQuestSource
{
    int GetQuestXp();
    void SetQuestXp(int value);
    void AddQuestXp(int value);
    Level GetPlayerQuestLevel();
    void QuestLevelUp();
    IQuestData? GetQuestByName(QuestName name);
    Timestamp<Milliseconds, Server>? GetLastReplacedAt();
    void SetLastReplacedAt(Timestamp<Milliseconds, Server>? value);

    /// <summary>Returns the saved list itself.</summary>
    List<Timestamp<Milliseconds, Server>> GetQuestSpawnTimes();
    IDailyLoginBonusData? GetDailyLoginBonus();
    void Reset();

    /// <summary>Takes over the server's quests. Those that the client already has keep the data that only the client knows.</summary>
    /// <param name="contract">Reports mistakes in the server's state, which is used all the same.</param>
    void SyncFromPlayerState(QuestProgressionPlayerStateDto? other, Contract contract);

    /// <inheritdoc cref="SyncFromPlayerState"/>
    void SyncQuestsAndDlbFromPlayerState(QuestProgressionPlayerStateDto other, Contract contract);
}

/// <summary>
/// Inherits the fields of the server's state, so both sync methods can copy from one to the other
/// field by field.
/// </summary>
public class QuestProgressionData : QuestProgressionPlayerStateDto, IQuestProgressionData, ISavedRecord
{
    /// <summary>
    /// The methods below rely on the list not being null.
    /// </summary>
    public QuestProgressionData() => quests = [];

    public int GetQuestXp() => xp;
    public void SetQuestXp(int value) => xp = value;
    public void AddQuestXp(int value) => SetQuestXp(xp + value);
    /// <summary>
    /// Also corrects the stored value: a level of 0 becomes 1, while 5 stays 5.
    /// </summary>
    public Level GetPlayerQuestLevel() => new(level = Math.Max(1, level));
    /// <summary>
    /// Leaves the experience as it is; a caller that wants it lowered has to use SetQuestXp.
    /// </summary>
    public void QuestLevelUp() => level++;
    public int GetQuestCount() => quests!.Count;
    public IQuestData GetQuest(int index) => quests![index];
    public IQuestData? GetQuestByName(QuestName name) => quests?.Find(quest => quest.name == name);
    public void AddQuest(QuestData quest) => quests!.Add(quest);
    /// <summary>
    /// Builds a new list, so a loop over the old one can go on. An unknown id changes nothing in
    /// the content.
    /// </summary>
    public void RemoveQuest(QuestId questId) => quests = quests!.FindAll(quest => quest.id != questId);
    public Timestamp<Milliseconds, Server>? GetLastReplacedAt() => lastReplacedAt;
    public void SetLastReplacedAt(Timestamp<Milliseconds, Server>? value) => lastReplacedAt = value;

    public List<Timestamp<Milliseconds, Server>> GetQuestSpawnTimes() => nextQuestsSpawnAt;
    public IDailyLoginBonusData? GetDailyLoginBonus() => dailyLoginBonus;
    public List<AllowedSuccessorQuestDto>? GetAllowedSuccessorQuests() => allowedSuccessorQuestNames;
    public void ClearAllowedSuccessorQuests() => allowedSuccessorQuestNames = null;
    public LiveEventId? GetLiveEventId() => null;

    /// <summary>
    /// Clears the lists in place, so a list obtained from GetQuestSpawnTimes is emptied as well.
    /// </summary>
    public void Reset()
    {
        (xp, level) = (0, 1);
        quests!.Clear();
        nextQuestsSpawnAt.Clear();
        (dailyLoginBonus, lastReplacedAt, allowedSuccessorQuestNames) = (null, null, null);
    }

    public void SyncFromPlayerState(QuestProgressionPlayerStateDto? other, Contract contract)
    {
        if (other == null) return;
        (xp, level) = (other.xp, other.level);
        // A level of 0 is reported but kept; GetPlayerQuestLevel raises it to 1 when asked.
        contract.Check(level != 0, "Quest level is 0!");
        SyncQuestsAndDlbFromPlayerState(other, contract);
    }

    public void SyncQuestsAndDlbFromPlayerState(QuestProgressionPlayerStateDto other, Contract contract)
    {
        lastReplacedAt = other.lastReplacedAt;
        contract.Check(other.nextQuestsSpawnAt != null, "nextQuestsSpawnAt is null");
        nextQuestsSpawnAt = other.nextQuestsSpawnAt ?? [];

        // Starts from an empty list, so the server's order is taken over and quests that it no
        // longer sends are dropped.
        List<QuestData> newQuests = [];
        foreach (QuestData quest in other.quests ?? [])
        {
            // The first of several equal ids wins: A, B, A becomes A, B.
            bool isNew = !newQuests.Exists(earlier => earlier.id == quest.id);
            contract.Check(isNew, "Duplicate quest id!", StackDict.New("id", quest.id));
            if (!isNew) continue;
            // Reuses the object already held, which carries what only the client knows.
            QuestData own = quests?.Find(held => held.id == quest.id) ?? new();
            own.SyncFromPlayerState(quest, contract);
            newQuests.Add(own);
        }
        // Assigned after the loop, as the search for held quests still needs the old list.
        quests = newQuests;

        // In a new week no reward is claimed.
        int claimed = dailyLoginBonus != null && dailyLoginBonus.renewAt == other.dailyLoginBonus?.renewAt ? dailyLoginBonus.amountClaimed : 0;
        // With 3 rewards claimed and the same renewAt as before, the new object starts with 3;
        // with another renewAt, or no bonus before, it starts with 0. If the server sends no
        // bonus, there is none here either.
        dailyLoginBonus = other.dailyLoginBonus == null ? null : new() { amountClaimed = claimed };
        dailyLoginBonus?.SyncFromPlayerState(other.dailyLoginBonus, contract);
        allowedSuccessorQuestNames = other.allowedSuccessorQuestNames;
    }
}
