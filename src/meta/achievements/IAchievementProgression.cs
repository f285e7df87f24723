namespace KalnMeta;

/// <summary>Achievements and their milestones.</summary>
public interface IAchievementProgression
{
    /// <summary>One for all milestones of the achievement.</summary>
    int GetCurrentProgress(AchievementId achievementId);
    int GetCurrentProgress(AchievementCounterId counter);
    int GetNeededProgress(AchievementId achievementId, int milestoneIndex);
    int GetAmountOfClaimedMilestones(AchievementId achievementId);
    int GetAmountOfAllMilestones(AchievementId achievementId);
    int GetCurrentMilestoneIndex(AchievementId achievementId);
    IAchievementMilestoneModel GetCurrentMilestone(AchievementId achievementId);
    List<IAchievementMilestoneModel> GetMilestones(AchievementId achievementId);
    PossibleReward? GetReward(AchievementId achievementId, int milestoneIndex);
    int GetAmountOfAllClaimableAchievements();
    bool HasClaimedReward(AchievementId achievementId, int milestoneIndex);
    Dictionary<string, AchievementTaskTarget> GetDescriptionLocalizationParameters(AchievementId achievementId);
}
