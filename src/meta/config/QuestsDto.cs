/*
 * Describes quests, achievements and the progress on them as plain fields, which Newtonsoft.Json
 * matches with the keys of a document by name, so a field's name is part of the format. The
 * configuration nests from groups to quests to tasks with their targets, while progress refers to
 * a task by an index instead of holding it.
 */
using Newtonsoft.Json.Linq;

namespace KalnMeta;

// Members that start as null! are set by every valid document.

public class QuestsDto
{
    public Dictionary<string, QuestGroupDto>? groups;
    /// <summary>
    /// WavesConfigDto uses the same element type for its levels, so a change to that type alters
    /// both formats.
    /// </summary>
    public List<XpLevelWithChestDto>? levels;
    public Dictionary<string, List<RewardTierConfigDto>>? rewardTierTemplate;
}

public class QuestGroupDto
{
    public string? type;
    public QuestType questType;
    public List<QuestConfigDto> quests = null!;
}

public class QuestConfigDto
{
    public string name = null!;
    public string? locaKey;
    public string? icon;
    public int questXp;
    public int? duration;
    public int? positionInSuccessorQuests;
    public int? totalLengthOfSuccessorQuestChain;
    public List<string>? rewards;
    public string? chestId;
    public List<QuestTaskConfigDto> tasks = null!;
    public List<string>? successorQuests;
    public string? rewardTierTemplate;
    public string? followedBy;
    public int? sortPriority;
}

public class QuestTaskConfigDto
{
    public string name = null!;
    public int target;
    public string? locaKey;
    public TaskParametersDto? taskParameters;
}

public class RewardTierConfigDto
{
    public int position;
    public List<RewardDto>? rewards;
}

public class QuestTaskProgressDto
{
    public int taskIndex;
    public int amount;
}

public class QuestParticipantDto
{
    public string? playerId;
    public List<QuestTaskProgressDto>? taskProgress;
}

public class AchievementConfigDto
{
    public AchievementId achievementId;
    public AchievementTaskId taskId;
    /// <summary>
    /// Kept as raw JSON, so a number, a string or a whole object loads alike; whoever reads it must
    /// check the token's type before converting it.
    /// </summary>
    public JToken? taskTarget;
    public List<AchievementMilestoneConfigDto> milestones = null!;
}

public class AchievementMilestoneConfigDto
{
    public int goal;
    public string reward = null!;
}
