namespace KalnMeta;

/// <summary>Achievements and their milestones.</summary>
public interface IAchievementProgression
{
    /// <summary>The progress of an achievement, which all its milestones share.</summary>
    int GetCurrentProgress(AchievementId achievementId);
    int GetCurrentProgress(AchievementCounterId counter);
    int GetNeededProgress(AchievementId achievementId, int milestoneIndex);
    int GetAmountOfClaimedMilestones(AchievementId achievementId);
    int GetAmountOfAllMilestones(AchievementId achievementId);
    int GetCurrentMilestoneIndex(AchievementId achievementId);
    /// <returns>Null for an unknown achievement.</returns>
    IAchievementMilestoneModel? GetCurrentMilestone(AchievementId achievementId);
    List<IAchievementMilestoneModel> GetMilestones(AchievementId achievementId);
    IEnumerable<IAchievementModel> GetAllAchievements();
    PossibleReward? GetReward(AchievementId achievementId, int milestoneIndex);

    /// <summary>The number of achievements with something to claim, however many of their milestones were reached.</summary>
    int GetAmountOfAllClaimableAchievements();
    bool HasClaimedReward(AchievementId achievementId, int milestoneIndex);

    /// <summary>Claims the reward of the current milestone.</summary>
    /// <returns>Null when there is nothing to claim.</returns>
    Reward? ClaimReward(AchievementId achievementId, bool isCheat);
    Dictionary<string, AchievementTaskTarget> GetDescriptionLocalizationParameters(AchievementId achievementId);
    void RegisterAchievementProgressListener(IAchievementProgressListener listener);
}
