namespace KalnMeta;

/// <summary>The operations that all owners of quests share. A quest that does not exist is locked and has neither a name nor tasks.</summary>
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

    /// <summary>Returns the position, counted from 1.</summary>
    int GetPositionOfQuestInQuestChain(QuestId questId);
    int GetTotalQuestChainLength(QuestId questId);

    /// <returns>The key of the group in the configuration.</returns>
    string? GetQuestGroup(QuestId questId);
    QuestType GetQuestType(QuestId questId);
    bool HasClaimDate(QuestId questId);
    void RegisterQuestProgressListener(IQuestProgressListener listener);
    void UnregisterQuestProgressListener(IQuestProgressListener listener);

    // For developers

    void CheatRemoveQuest(QuestId questId);
    void CheatSetQuestTaskProgress(QuestId questId, int taskIndex, int progress);
}

/// <summary>Is told about progress when it is sent to the server.</summary>
public interface IQuestProgressListener
{
    void HandleQuestProgressUpdated(IQuestModel questModel, QuestTask questTask, int progressChange);

    /// <summary>Called after the last progress of an update.</summary>
    void HandleQuestProgressFinished();
    void HandleQuestAdded(IQuestModel questModel);
}
