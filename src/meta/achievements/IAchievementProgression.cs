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
    /// <returns>None when nobody knows the achievement.</returns>
    IAchievementMilestoneModel? GetCurrentMilestone(AchievementId achievementId);
    List<IAchievementMilestoneModel> GetMilestones(AchievementId achievementId);
    IEnumerable<IAchievementModel> GetAllAchievements();
    PossibleReward? GetReward(AchievementId achievementId, int milestoneIndex);

    /// <summary>One for each, however many of its steps were reached.</summary>
    int GetAmountOfAllClaimableAchievements();
    bool HasClaimedReward(AchievementId achievementId, int milestoneIndex);

    /// <summary>That of the current milestone.</summary>
    /// <returns>None when there is nothing to claim.</returns>
    Reward? ClaimReward(AchievementId achievementId, bool isCheat);
    Dictionary<string, AchievementTaskTarget> GetDescriptionLocalizationParameters(AchievementId achievementId);
    void RegisterAchievementProgressListener(IAchievementProgressListener listener);
}
