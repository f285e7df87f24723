/*
 * Gives views of achievements and their milestones, and reads the configured targets. The two
 * models store only ids and an index and pass each question to the progression, so they show the
 * present state without being refreshed. AchievementConfigModel is built when a configuration
 * arrives; it turns the loosely typed JSON target into an AchievementTaskTarget, from which the
 * progression picks its filter or counter.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

public interface IAchievementModel
{
    AchievementId Id { get; }
    int GetAmountOfClaimedMilestones();
    int GetAmountOfAllMilestones();
    int GetCurrentMilestoneIndex();
    IAchievementMilestoneModel GetCurrentMilestone();
    List<IAchievementMilestoneModel> GetMilestones();
    Dictionary<string, AchievementTaskTarget> GetDescriptionLocalizationParameters();
}

public interface IAchievementMilestoneModel
{
    AchievementTaskId TaskId { get; }
    int GetMilestoneIndex();
    int GetCurrentProgress();
    int GetNeededProgress();
    PossibleReward? GetReward();
    bool IsRewardClaimable();
    bool IsClaimed();
}

public class AchievementModel(AchievementId id, IAchievementProgression achievementProgression) : IAchievementModel
{
    public AchievementId Id => id;
    public int GetAmountOfClaimedMilestones() => achievementProgression.GetAmountOfClaimedMilestones(id);
    public int GetAmountOfAllMilestones() => achievementProgression.GetAmountOfAllMilestones(id);
    public int GetCurrentMilestoneIndex() => achievementProgression.GetCurrentMilestoneIndex(id);
    /// <summary>
    /// Not null for an achievement of the current configuration, because those without milestones
    /// are rejected when it is read. Fetch models anew after a configuration update.
    /// </summary>
    public IAchievementMilestoneModel GetCurrentMilestone() => achievementProgression.GetCurrentMilestone(id)!;
    public List<IAchievementMilestoneModel> GetMilestones() => achievementProgression.GetMilestones(id);
    public Dictionary<string, AchievementTaskTarget> GetDescriptionLocalizationParameters() => achievementProgression.GetDescriptionLocalizationParameters(id);
}

/// <summary>
/// The index is the milestone's place in the configured list and, with the achievement's id,
/// identifies it.
/// </summary>
public class AchievementMilestoneModel(AchievementId achievementId, AchievementTaskId taskId, IAchievementProgression achievementProgression, int taskIndex)
    : IAchievementMilestoneModel
{
    public AchievementId AchievementId => achievementId;
    public AchievementTaskId TaskId => taskId;
    public int GetMilestoneIndex() => taskIndex;
    /// <summary>
    /// Milestones of one achievement share its progress. With goals of 10 and 50 and a progress of
    /// 12, the first is reached and the second shows 12 of 50.
    /// </summary>
    public int GetCurrentProgress() => achievementProgression.GetCurrentProgress(achievementId);
    public int GetNeededProgress() => achievementProgression.GetNeededProgress(achievementId, taskIndex);
    public PossibleReward? GetReward() => achievementProgression.GetReward(achievementId, taskIndex);
    /// <summary>
    /// Reaching the goal exactly is enough. Earlier milestones are not looked at, so at a progress
    /// of 60 both of the above are claimable; the order is kept by claiming only the current one.
    /// </summary>
    public bool IsRewardClaimable() => !IsClaimed() && GetCurrentProgress() >= GetNeededProgress();
    public bool IsClaimed() => achievementProgression.HasClaimedReward(achievementId, taskIndex);
}

/// <summary>What the task of an achievement is about, such as a rarity or faction. Which field is set depends on the task.</summary>
public class AchievementTaskTarget
{
    public Rarity? Rarity;
    public int? Amount;
    public int? ProgressionIndex;
    public Level? XpLevel;
    public int? Rank;
    public ResourceType? Resource;
}

/// <summary>An achievement of the configuration with its target read.</summary>
public class AchievementConfigModel(AchievementConfigDto config)
{
    public readonly AchievementId achievementId = config.achievementId;
    public readonly AchievementTaskId taskId = config.taskId;
    public readonly AchievementTaskTarget? taskTarget = ParseTarget(config.taskId, config.taskTarget);
    /// <summary>
    /// A copy, so later changes to the configuration's list don't shift the indexes.
    /// </summary>
    public readonly AchievementMilestoneConfigDto[] milestones = [.. config.milestones];

    /// <summary>
    /// No target gives null, while a kind that can't be read gives an empty one. Only the latter
    /// shows up among the parameters of the description.
    /// </summary>
    private static AchievementTaskTarget? ParseTarget(AchievementTaskId taskId, JToken? target) => target?.Type switch
    {
        null or JTokenType.Null => null,
        JTokenType.Integer or JTokenType.Float => ParseNumber(taskId, (int)target),
        JTokenType.String => ParseText(taskId, (string)target!),
        _ => new(),
    };

    /// <summary>
    /// The same number means a rank, a level or an index depending on the task. For other tasks the
    /// target stays empty.
    /// </summary>
    private static AchievementTaskTarget ParseNumber(AchievementTaskId taskId, int number) => taskId switch
    {
        AchievementTaskId.ownHeroesAtMinRank => new() { Rank = number },
        AchievementTaskId.ownHeroesAtMinLevel => new() { XpLevel = Level.CreateValidOrLockedLevel(number) },
        AchievementTaskId.ownHeroesAtMinProgressionIndex => new() { ProgressionIndex = number },
        _ => new(),
    };

    private static AchievementTaskTarget ParseText(AchievementTaskId taskId, string text)
    {
        // The task is checked first, so that text for other tasks is never taken for a rarity. The
        // names must match in upper and lower case. A rarity that can't be read is still tried as
        // a resource, which leaves Rarity null.
        if (taskId == AchievementTaskId.ownHeroesAtMinRarity && Enum.TryParse(text, out Rarity rarity)) return new() { Rarity = rarity };
        return Enum.TryParse(text, out ResourceType resource) ? new() { Resource = resource } : new();
    }
}
