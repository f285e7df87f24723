using KalnCore;

namespace KalnMeta;

/// <summary>A quest for the pages. It always returns the current state; a quest that no longer exists is locked and has neither a name nor tasks.</summary>
public interface IQuestModel
{
    QuestId Id { get; }
    string GetLocalizationKey();
    string VisualId();
    QuestName Name();
    bool HasReplacements();
    List<QuestTask> Tasks();
    List<PossibleReward> Rewards();
    QuestStatus Status();
    DateTime? GetDateForNewQuest();
    QuestReplaceability CanReplace();
    int GetXpRewardAmount();
    int GetBattlePassXpRewardAmount();
    int GetPositionOfQuestInQuestChain();
    int GetTotalQuestChainLength();
    string? GetGroup();
    QuestType GetQuestType();
    bool WasSeenByQuestScreen();
    void MarkAsSeenByQuestScreen();
    bool HasPendingQuestLevelUp();

    /// <summary>Whether the quest belongs to the list of the day, which opens a chest when all of it is done.</summary>
    bool IsLaundryList();
    ChestId? GetLaundryListChestId();
    DateTime? GetValidUntil();
    bool IsTimedQuest();
    bool IsLocked();
    bool IsStillValid(ITimeSource timeSource);
    bool HasClaimDate();
    bool IsPartOfLiveEvent();
    TimeSpan? GetTimeSinceLiveEventStart();
    int? GetSortPriority();
}

public interface IGuildQuestModel : IQuestModel
{
    /// <summary>Returns the player's position among the guild members who take part; null without one.</summary>
    int? GetParticipationPosition();
    bool IsParticipationLocked();
    List<RewardTierConfigDto>? GetRewardTierTemplate();
}

public readonly struct QuestTask(
    int currentProgress, int maxProgress, string descriptionLocalizationKey, QuestTaskType questTaskType, TaskParametersDto? taskParameters,
    WhereToFindHintDto? whereToFindHint)
{
    public WhereToFindHintDto? WhereToFindHint => whereToFindHint;
    public int CurrentProgress() => currentProgress;
    public int MaxProgress() => maxProgress;
    public string DescriptionLocalizationKey() => descriptionLocalizationKey;
    public QuestTaskType TaskType() => questTaskType;
    public TaskParametersDto? TaskParameters() => taskParameters;
    public bool IsCompleted() => currentProgress == maxProgress;
}

public static class IQuestModelExtensions
{
    public static bool IsClaimed(this IQuestModel model) => model.Status() == QuestStatus.Claimed;
    public static bool IsClaimable(this IQuestModel model) => model.Status() == QuestStatus.FinishedButNotClaimed;
    public static bool IsClaimedAndDateForNewQuestRanOut(this IQuestModel model) =>
        model.IsClaimed() && model.GetDateForNewQuest() is { } date && TimeManager.ServerTimeUtc() > date;
}
