/*
 * Presents one quest as an object, although the model itself holds just an id and a progression.
 * Each call asks the progression again with that id, so a model kept for a long time still shows
 * the present state. The shared base serves both owners, and the two subclasses add what differs:
 * the player's model forwards questions about replacement and live events, while the guild's model
 * answers them with constants.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Gets its data from the owner of the quest.</summary>
public abstract class AQuestModel<T>(QuestId id, T progression) where T : IBaseQuestProgression
{
    /// <summary>
    /// Typed as T, so that a subclass can call the members of its own progression interface without
    /// a cast.
    /// </summary>
    protected readonly T _progression = progression;

    public QuestId Id { get; } = id;
    public string GetLocalizationKey() => _progression.GetLocalizationKey(Id);
    public string VisualId() => _progression.GetQuestIconId(Id);
    public QuestName Name() => _progression.GetQuestName(Id);
    public List<QuestTask> Tasks() => _progression.GetQuestTasks(Id);
    public List<PossibleReward> Rewards() => _progression.GetQuestRewards(Id);
    public QuestStatus Status() => _progression.GetQuestStatus(Id);
    public DateTime? GetValidUntil() => _progression.GetValidUntil(Id);
    public bool IsTimedQuest() => _progression.IsTimedQuest(Id);
    public bool IsLocked() => _progression.IsLocked(Id);
    /// <summary>
    /// A quest without an end date stays valid. The end itself is excluded: with an end at 12:00
    /// the result is true at 11:59 and false at 12:00 sharp.
    /// </summary>
    public bool IsStillValid(ITimeSource timeSource) => GetValidUntil() is not { } end || timeSource.GetServerTimeUtcAsDateTime() < end;
    public int GetXpRewardAmount() => _progression.GetXpReward(Id);
    /// <summary>
    /// Other rewards and entries without a Reward count as 0. Battle pass rewards of 50 and 25 next
    /// to 100 of something else give 75.
    /// </summary>
    public int GetBattlePassXpRewardAmount() =>
        Rewards().Sum(reward => reward.Reward?.IsBattlePassXp() == true ? reward.Reward.Amount : 0);
    public int GetPositionOfQuestInQuestChain() => _progression.GetPositionOfQuestInQuestChain(Id);
    public int GetTotalQuestChainLength() => _progression.GetTotalQuestChainLength(Id);
    public string? GetGroup() => _progression.GetQuestGroup(Id);
    public QuestType GetQuestType() => _progression.GetQuestType(Id);
    public bool HasClaimDate() => _progression.HasClaimDate(Id);
    public override string? ToString() => Name().GetStringValue();
}

public class QuestModel(QuestId id, IQuestProgression progression) : AQuestModel<IQuestProgression>(id, progression), IQuestModel
{
    public bool HasReplacements() => _progression.HasReplacementsForQuest(Id);
    public DateTime? GetDateForNewQuest() => _progression.GetDateForNewQuest(Id);
    public QuestReplaceability CanReplace() => _progression.CanReplaceQuest(Id);
    public bool WasSeenByQuestScreen() => _progression.WasNewQuestSeenByQuestScreen(Id);
    public void MarkAsSeenByQuestScreen() => _progression.MarkNewQuestAsSeenByQuestScreen(Id);
    /// <summary>
    /// No id is passed, as the answer concerns the player's level and not this quest.
    /// </summary>
    public bool HasPendingQuestLevelUp() => _progression.HasPendingQuestLevelUp();
    public bool IsLaundryList() => _progression.IsLaundryList(Id);
    public ChestId? GetLaundryListChestId() => _progression.GetLaundryListReward();
    public bool IsPartOfLiveEvent() => _progression.IsPartOfLiveEvent(Id);
    public TimeSpan? GetTimeSinceLiveEventStart() => _progression.GetTimeSinceLiveEventStart(Id);
    public int? GetSortPriority() => _progression.GetSortPriority(Id);
}

public class GuildQuestModel(QuestId id, IGuildQuestProgression progression) : AQuestModel<IGuildQuestProgression>(id, progression), IGuildQuestModel
{
    public int? GetParticipationPosition() => _progression.GetParticipationPosition(Id);
    public bool IsParticipationLocked() => _progression.IsParticipationLocked(Id);
    public List<RewardTierConfigDto>? GetRewardTierTemplate() => _progression.GetRewardTierTemplate(Id);
    public int? GetSortPriority() => _progression.GetSortPriority(Id);

    // Only the player's own quests can be replaced.
    public bool HasReplacements() => false;
    public DateTime? GetDateForNewQuest() => null;
    public QuestReplaceability CanReplace() => QuestReplaceability.Never;
    /// <summary>
    /// True goes together with the empty method below: a guild quest never counts as unseen, so
    /// there is nothing to mark.
    /// </summary>
    public bool WasSeenByQuestScreen() => true;
    public void MarkAsSeenByQuestScreen() { }
    public bool HasPendingQuestLevelUp() => false;
    public bool IsLaundryList() => false;
    public ChestId? GetLaundryListChestId() => null;
    public bool IsPartOfLiveEvent() => false;
    public TimeSpan? GetTimeSinceLiveEventStart() => null;
}
