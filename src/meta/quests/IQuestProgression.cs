using KalnCore;

namespace KalnMeta;

/// <summary>The quests of the player, including those of active live events, with their own level and the daily login bonus.</summary>
public interface IQuestProgression : IBaseQuestProgression
{
    // Getting quests from the server

    StateOfInitialLoading GetStateOfInitialLoading();

    /// <summary>Downloads the quests for the first time. Does nothing if that has already worked.</summary>
    void DoInitialFetchOfState(bool checkForQuestUnlock);
    void FetchQuests();

    /// <summary>Downloads the quests if all known times for new ones have passed.</summary>
    void RefreshStaleStateIfNeeded();

    // Finding quests

    List<QuestId> GetLiveEventQuests(LiveEventId liveEventId);
    List<IQuestModel> GetRegularQuestModels();
    List<IQuestModel> GetLiveEventQuestModels(LiveEventId liveEventId);
    string? GetQuestGroup(QuestName questName);
    List<IQuestModel> GetQuestModelsByQuestGroup(string questGroup);
    List<IQuestModel> GetQuestModelsByQuestGroups(ICollection<string> questGroups);
    IQuestModel GetQuestModel(QuestId questId);
    bool IsPartOfLiveEvent(QuestId questId);

    /// <summary>Whether the quest belongs to a live event with a module of this type.</summary>
    bool IsPartOfLiveEvent<T>(QuestId questId) where T : LiveEventProgressionDataModule;
    TimeSpan? GetTimeSinceLiveEventStart(QuestId questId);
    int? GetSortPriority(QuestId questId);
    IQuestModel? GetQuestByName(QuestName questName);

    // Claiming and replacing

    /// <returns>The rewards; null if there are none to claim.</returns>
    LootResult? ClaimQuest(QuestId questId);

    /// <param name="questValidUntil">The end of quests that have no time of their own.</param>
    /// <param name="addLocalOnly">Whether the server already knows the quest.</param>
    void AddQuest(
        QuestName questName, QuestId? predecessorId, LiveEventId? liveEventId, Timestamp<Milliseconds, Server>? questValidUntil, bool questLocked,
        bool addLocalOnly);
    QuestReplaceability CanReplaceQuest(QuestId questId);

    /// <summary>Replaces a quest at the player's wish, which is possible once a day.</summary>
    /// <param name="onRefused">Called if the server refuses. The quest stays then, and another one can be replaced.</param>
    void ReplaceQuest(QuestId questId, Action? onRefused = null);

    /// <summary>Returns the time at which a new quest takes the place of a claimed one.</summary>
    DateTime? GetDateForNewQuest(QuestId questId);
    bool HasReplacementsForQuest(QuestId questId);
    ChestId? GetLaundryListReward();

    // The daily login bonus

    /// <returns>The rewards; null if there are none to claim today.</returns>
    LootResult? ClaimDailyLoginBonus(out int questXp);
    bool CanDailyLoginBonusBeClaimedToday();
    DateTime? GetDateForNextDailyLoginBonusWeek();
    Timestamp<Milliseconds, Server>? GetDateForNextDailyLoginBonusDay();
    List<DailyLoginBonusItemDto> GetDailyLoginBonusItems();
    string? GetDailyLoginBonusIconId();

    /// <returns>The index; null if there is nothing to claim today.</returns>
    int? GetIndexOfClaimableDailyLoginBonus();
    bool HasDailyLoginBonusWhichEndsLaterThan(DateTime date);
    bool IsDailyLoginBonusBeingReplaced();

    /// <summary>For developers.</summary>
    void HackFetchDailyLoginBonus();
    IDailyLoginBonusModel? GetDailyLoginBonusModel();
    void RegisterClaimedDailyLoginBonusListener(IDailyLoginBonusClaimedListener listener);

    // Levels. The player claims each of them and gets a chest.

    /// <summary>Returns all experience that quests have given so far.</summary>
    int GetQuestXp();
    int GetQuestXpForCurrentLevel();
    Level GetQuestLevel();

    /// <summary>Returns the experience for the step from level <paramref name="index"/> + 1 to the next.</summary>
    XpLevelWithChestDto? GetQuestLevel(int index);
    int GetQuestLevelCount();
    int? GetXpNeededForLevelUp();
    int? GetXpMissingForLevelUp();
    int? GetAbsoluteQuestXpNeededForLevelUp();
    ChestId? GetChestIdForNextQuestLevelUp();
    IChestTiers GetChestTiers();
    bool HasPendingQuestLevelUp();
    LootResult? ClaimPendingQuestLevelUp();

    // For the pages

    int GetNumberOfFinishedRegularQuests();
    int GetNumberOfFinishedLiveEventQuests(LiveEventId liveEventId);
    bool IsLaundryList(QuestId questId);

    /// <summary>Sorts quests; those that can be claimed come first.</summary>
    void SortQuests(List<IQuestModel> quests);
    int GetNumberOfNewRegularQuestsForGreenDot();
    void ResetNumberOfNewRegularQuestsForGreenDot();
    bool WasNewQuestSeenByQuestScreen(QuestId questId);
    void MarkNewQuestAsSeenByQuestScreen(QuestId questId);

    /// <summary>Whether the bonus was checked since the start of the game. It is not saved.</summary>
    bool DidCheckForDailyLoginBonusInThisSession { get; set; }
    event Action<QuestId>? OnQuestAdded;

    // For developers. Quests are given and removed by the server.

    LootResult? CheatClaimQuest(QuestId questId);
    void CheatFinishQuest(QuestId questId);
    void CheatReplaceQuest(QuestId questId, Action? onFinish);
    void CheatAddQuest(QuestName questName, Action? onSync);

    /// <summary>Adds a quest with a task of each type.</summary>
    void CheatAddCustomQuest(Action? onSync);
    void CheatListQuestNames(Action<List<string>>? onFinish);
    void CheatClearQuests(Action? onSync);
    void LogDebug(string message);

    /// <summary>Locks or unlocks all quests of an event.</summary>
    void SetLocked(LiveEventId liveEventId, bool locked);
}

/// <summary>The state of the first download of quests.</summary>
public readonly record struct StateOfInitialLoading(bool HasData, LoadingState LoadingState);

public interface IDailyLoginBonusClaimedListener
{
    void HandleOnDailyLoginBonusClaimed();
}
