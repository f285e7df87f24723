namespace KalnMeta;

/// <summary>What all quests have in common, whoever has them.</summary>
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
    int GetPositionOfQuestInQuestChain(QuestId questId);
    int GetTotalQuestChainLength(QuestId questId);
    string? GetQuestGroup(QuestId questId);
    QuestType GetQuestType(QuestId questId);
    bool HasClaimDate(QuestId questId);
}
