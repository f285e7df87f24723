namespace KalnMeta;

/// <summary>Achievements and their milestones.</summary>
public interface IAchievementProgression
{
    int GetCurrentProgress(AchievementCounterId counter);
}
