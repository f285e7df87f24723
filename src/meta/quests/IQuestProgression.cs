using KalnCore;

namespace KalnMeta;

/// <summary>Quests of the player and the daily login bonus.</summary>
public interface IQuestProgression : IBaseQuestProgression
{
    void AddQuest(
        QuestName questName, QuestId? predecessorId, LiveEventId? liveEventId, Timestamp<Milliseconds, Server>? questValidUntil, bool questLocked,
        bool addLocalOnly);
    bool HasReplacementsForQuest(QuestId questId);
    DateTime? GetDateForNewQuest(QuestId questId);
    QuestReplaceability CanReplaceQuest(QuestId questId);
    bool WasNewQuestSeenByQuestScreen(QuestId questId);
    void MarkNewQuestAsSeenByQuestScreen(QuestId questId);
    bool HasPendingQuestLevelUp();
    int GetNumberOfFinishedRegularQuests();
    bool IsLaundryList(QuestId questId);
    ChestId? GetLaundryListReward();
    bool IsPartOfLiveEvent(QuestId questId);
    TimeSpan? GetTimeSinceLiveEventStart(QuestId questId);
    int? GetSortPriority(QuestId questId);

    // The daily login bonus

    string? GetDailyLoginBonusIconId();
    bool CanDailyLoginBonusBeClaimedToday();
    List<DailyLoginBonusItemDto> GetDailyLoginBonusItems();

    /// <returns>None when there is nothing to claim today.</returns>
    int? GetIndexOfClaimableDailyLoginBonus();
    DateTime? GetDateForNextDailyLoginBonusWeek();
    Timestamp<Milliseconds, Server>? GetDateForNextDailyLoginBonusDay();
    bool IsDailyLoginBonusBeingReplaced();

    void FetchQuests();
    IQuestModel? GetQuestByName(QuestName questName);
    List<QuestId> GetLiveEventQuests(LiveEventId liveEventId);
    List<IQuestModel> GetLiveEventQuestModels(LiveEventId liveEventId);
    int GetNumberOfFinishedLiveEventQuests(LiveEventId liveEventId);
    void SetLocked(LiveEventId liveEventId, bool locked);
}
