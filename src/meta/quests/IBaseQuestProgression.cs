namespace KalnMeta;

/// <summary>What all quests have in common, whoever has them. A quest that is not there is locked and has neither name nor tasks.</summary>
public interface IBaseQuestProgression
{
    string GetLocalizationKey(QuestId questId);
    string GetQuestIconId(QuestId questId);
    QuestName GetQuestName(QuestId questId);
    List<QuestTask> GetQuestTasks(QuestId questId);
    List<PossibleReward> GetQuestRewards(QuestId questId);
    QuestStatus GetQuestStatus(QuestId questId);
    DateTime? GetValidUntil(QuestId questId);
    bool IsTimedQuest(QuestId questId);
    bool IsLocked(QuestId questId);
    int GetXpReward(QuestId questId);

    /// <summary>From 1.</summary>
    int GetPositionOfQuestInQuestChain(QuestId questId);
    int GetTotalQuestChainLength(QuestId questId);

    /// <returns>The group's key in the configuration.</returns>
    string? GetQuestGroup(QuestId questId);
    QuestType GetQuestType(QuestId questId);
    bool HasClaimDate(QuestId questId);
    void RegisterQuestProgressListener(IQuestProgressListener listener);
    void UnregisterQuestProgressListener(IQuestProgressListener listener);

    // For developers

    void CheatRemoveQuest(QuestId questId);
    void CheatSetQuestTaskProgress(QuestId questId, int taskIndex, int progress);
}

/// <summary>Hears of progress when it is sent to the server, not at once.</summary>
public interface IQuestProgressListener
{
    void HandleQuestProgressUpdated(IQuestModel questModel, QuestTask questTask, int progressChange);

    /// <summary>No more come until the next update.</summary>
    void HandleQuestProgressFinished();
    void HandleQuestAdded(IQuestModel questModel);
}
