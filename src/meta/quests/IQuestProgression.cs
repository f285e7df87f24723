using KalnCore;

namespace KalnMeta;

/// <summary>Quests of the player, those of active live events among them, with their own level and the daily login bonus.</summary>
public interface IQuestProgression : IBaseQuestProgression
{
    // Getting quests from the server

    StateOfInitialLoading GetStateOfInitialLoading();

    /// <summary>Does nothing once it worked.</summary>
    void DoInitialFetchOfState(bool checkForQuestUnlock);
    void FetchQuests();

    /// <summary>Fetches when all times are past at which new quests were to come.</summary>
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

    /// <summary>Of one that has a module of the type.</summary>
    bool IsPartOfLiveEvent<T>(QuestId questId) where T : LiveEventProgressionDataModule;
    TimeSpan? GetTimeSinceLiveEventStart(QuestId questId);
    int? GetSortPriority(QuestId questId);
    IQuestModel? GetQuestByName(QuestName questName);

    // From quest to quest

    /// <returns>None when there is nothing to claim.</returns>
    LootResult? ClaimQuest(QuestId questId);

    /// <param name="questValidUntil">For quests that have no time of their own.</param>
    /// <param name="addLocalOnly">The server knows already.</param>
    void AddQuest(
        QuestName questName, QuestId? predecessorId, LiveEventId? liveEventId, Timestamp<Milliseconds, Server>? questValidUntil, bool questLocked,
        bool addLocalOnly);
    QuestReplaceability CanReplaceQuest(QuestId questId);

    /// <summary>The player wants another one, which is possible once a day.</summary>
    /// <param name="onRefused">The old one stays, and another can be replaced today.</param>
    void ReplaceQuest(QuestId questId, Action? onRefused = null);

    /// <summary>When another quest takes the place of one that was claimed.</summary>
    DateTime? GetDateForNewQuest(QuestId questId);
    bool HasReplacementsForQuest(QuestId questId);
    ChestId? GetLaundryListReward();

    // The daily login bonus

    /// <returns>None when there is nothing to claim today.</returns>
    LootResult? ClaimDailyLoginBonus(out int questXp);
    bool CanDailyLoginBonusBeClaimedToday();
    DateTime? GetDateForNextDailyLoginBonusWeek();
    Timestamp<Milliseconds, Server>? GetDateForNextDailyLoginBonusDay();
    List<DailyLoginBonusItemDto> GetDailyLoginBonusItems();
    string? GetDailyLoginBonusIconId();

    /// <returns>None when there is nothing to claim today.</returns>
    int? GetIndexOfClaimableDailyLoginBonus();
    bool HasDailyLoginBonusWhichEndsLaterThan(DateTime date);
    bool IsDailyLoginBonusBeingReplaced();

    /// <summary>For developers.</summary>
    void HackFetchDailyLoginBonus();
    IDailyLoginBonusModel? GetDailyLoginBonusModel();
    void RegisterClaimedDailyLoginBonusListener(IDailyLoginBonusClaimedListener listener);

    // Levels. The player claims each, and gets a chest for it.

    /// <summary>All that was ever gained.</summary>
    int GetQuestXp();
    int GetQuestXpForCurrentLevel();
    Level GetQuestLevel();

    /// <summary>What it takes to get from level <paramref name="index"/> + 1 to the next.</summary>
    XpLevelWithChestDto? GetQuestLevel(int index);
    int GetQuestLevelCount();
    int? GetXpNeededForLevelUp();
    int? GetXpMissingForLevelUp();
    int? GetAbsoluteQuestXpNeededForLevelUp();
    ChestId? GetChestIdForNextQuestLevelUp();
    IChestTiers GetChestTiers();
    bool HasPendingQuestLevelUp();
    LootResult? ClaimPendingQuestLevelUp();

    // What screens show

    int GetNumberOfFinishedRegularQuests();
    int GetNumberOfFinishedLiveEventQuests(LiveEventId liveEventId);
    bool IsLaundryList(QuestId questId);

    /// <summary>First those that can be claimed.</summary>
    void SortQuests(List<IQuestModel> quests);
    int GetNumberOfNewRegularQuestsForGreenDot();
    void ResetNumberOfNewRegularQuestsForGreenDot();
    bool WasNewQuestSeenByQuestScreen(QuestId questId);
    void MarkNewQuestAsSeenByQuestScreen(QuestId questId);

    /// <summary>Is not saved.</summary>
    bool DidCheckForDailyLoginBonusInThisSession { get; set; }
    event Action<QuestId>? OnQuestAdded;

    // For developers, whose quests the server gives and takes.

    LootResult? CheatClaimQuest(QuestId questId);
    void CheatFinishQuest(QuestId questId);
    void CheatReplaceQuest(QuestId questId, Action? onFinish);
    void CheatAddQuest(QuestName questName, Action? onSync);

    /// <summary>One with a task of each kind.</summary>
    void CheatAddCustomQuest(Action? onSync);
    void CheatListQuestNames(Action<List<string>>? onFinish);
    void CheatClearQuests(Action? onSync);
    void LogDebug(string message);

    /// <summary>All quests of the event.</summary>
    void SetLocked(LiveEventId liveEventId, bool locked);
}

/// <summary>How the first fetch of quests went.</summary>
public readonly record struct StateOfInitialLoading(bool HasData, LoadingState LoadingState);

public interface IDailyLoginBonusClaimedListener
{
    void HandleOnDailyLoginBonusClaimed();
}
