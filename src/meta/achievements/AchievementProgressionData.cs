/*
 * Keeps the player's achievement counters and, for each achievement, the index of the last
 * milestone claimed. SyncFromPlayerState replaces both with the server's state, and AddAmount and
 * ClaimNextReward then change them locally. The other claim methods derive their answers from that
 * one index. None of them checks whether a milestone's progress was reached, so a caller has to do
 * that before claiming.
 */
namespace KalnMeta;

/// <summary>What achievements count, and the milestones claimed.</summary>
public interface IAchievementProgressionData
{
    /// <summary>Takes the server's numbers. Counters that this version does not know are skipped.</summary>
    void SyncFromPlayerState(Dictionary<string, long>? achievementCounters, Dictionary<AchievementId, int>? claimedAchievements);

    /// <summary>The progress, at most int.MaxValue.</summary>
    int GetCurrentProgress(AchievementCounterId counter);
    void AddAmount(AchievementCounterId counter, int amount);
    int? GetIndexOfLastClaimedMilestone(AchievementId id);
    bool HasClaimedAchievement(AchievementId id, int index);
    void ClaimNextReward(AchievementId id);
    int GetAmountOfClaimedMilestones(AchievementId id);
    void Reset();
}

public class AchievementProgressionData : IAchievementProgressionData, ISavedRecord
{
    /// <summary>
    /// Counts are long, so adding int amounts can pass int.MaxValue; only GetCurrentProgress
    /// narrows them.
    /// </summary>
    public Dictionary<AchievementCounterId, long> AchievementCounters = [];
    /// <summary>The index of the last milestone claimed.</summary>
    public Dictionary<AchievementId, int> ClaimedAchievements = [];

    public void SyncFromPlayerState(Dictionary<string, long>? achievementCounters, Dictionary<AchievementId, int>? claimedAchievements)
    {
        AchievementCounters.Clear();
        foreach (var (name, count) in achievementCounters ?? [])
        {
            // TryParse also accepts numbers written as text, such as "999", so IsDefined has to
            // reject values that have no name.
            if (Enum.TryParse(name, out AchievementCounterId counter) && Enum.IsDefined(counter)) AchievementCounters[counter] = count;
        }
        // The given dictionary is kept, not copied, so later claims and Reset change the caller's
        // object too.
        ClaimedAchievements = claimedAchievements ?? [];
    }

    /// <summary>
    /// A missing counter gives 0, and a count of 3,000,000,000 gives 2,147,483,647 instead of
    /// wrapping round in the cast.
    /// </summary>
    public int GetCurrentProgress(AchievementCounterId counter) =>
        (int)Math.Clamp(AchievementCounters.GetValueOrDefault(counter), int.MinValue, int.MaxValue);
    public void AddAmount(AchievementCounterId counter, int amount) =>
        AchievementCounters[counter] = AchievementCounters.GetValueOrDefault(counter) + amount;
    public int? GetIndexOfLastClaimedMilestone(AchievementId id) => ClaimedAchievements.TryGetValue(id, out int index) ? index : null;
    /// <summary>
    /// With nothing claimed this compares null with the index, which is false. With last index 2,
    /// milestones 0 to 2 are claimed and 3 is not.
    /// </summary>
    public bool HasClaimedAchievement(AchievementId id, int index) => GetIndexOfLastClaimedMilestone(id) >= index;
    /// <summary>
    /// The number claimed is also the next index: 0 when there is none, and 3 after last index 2.
    /// </summary>
    public void ClaimNextReward(AchievementId id) => ClaimedAchievements[id] = GetAmountOfClaimedMilestones(id);
    /// <summary>
    /// Null + 1 stays null, which ?? then turns into 0.
    /// </summary>
    public int GetAmountOfClaimedMilestones(AchievementId id) => GetIndexOfLastClaimedMilestone(id) + 1 ?? 0;

    public void Reset()
    {
        AchievementCounters.Clear();
        ClaimedAchievements.Clear();
    }
}
