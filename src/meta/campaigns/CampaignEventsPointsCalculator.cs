/*
 * Turns the result of one event battle into a breakdown of points. GetPointsGained picks the
 * config entry for the difficulty and the kind of level, lets Climb compare old and new results
 * for stars and for mastery, and adds the base and bonus points. No state is kept, so the caller
 * must pass the results from before the battle.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Computes the event points for a battle. Stars, medals and fast victories count once, everything else each time.</summary>
public static class CampaignEventsPointsCalculator
{
    public static CampaignEventBattleScoreBreakdown GetPointsGained(
        CampaignEventDifficultyMode difficultyMode, bool isChallengeLevel, bool previousLightningVictory, bool newLightningVictory, int previousStars, int newStars,
        int previousMasteryLevel, int newMasteryLevel, CampaignEventsProgressPointsConfigDto? progressPointsConfigDto, int bonusPoints, IKalnLogger logger)
    {
        // Without a matching entry nothing can be priced, so the breakdown stays empty and
        // bonusPoints are not in it either.
        if (progressPointsConfigDto.GetPointsConfigEntry(difficultyMode, isChallengeLevel) is not { } entry)
        {
            logger.LogError("Error getting campaign battle score config for difficulty: {0} and isChallengeLevel: {1}", difficultyMode, isChallengeLevel);
            return new();
        }
        (int starPoints, int stars) = Climb(previousStars, newStars, level => GetPointsForStars(level, entry));
        (int masteryPoints, int mastery) = Climb(previousMasteryLevel, newMasteryLevel, level => GetPointsForMastery(level, entry));
        return new()
        {
            lightningVictory = newLightningVictory && !previousLightningVictory ? LightningVictoryPoints(entry) : 0,
            pointsFromStars = starPoints, starsReached = stars, pointsFromMastery = masteryPoints, masteryReached = mastery,
            @base = GetBasePoints(entry), bonus = bonusPoints,
        };
    }

    /// <summary>
    /// Gives the points of this one step, not the sum up to it; Climb does the adding. Values
    /// outside 1 to 3 give 0.
    /// </summary>
    public static int GetPointsForStars(int stars, CampaignEventsProgressPointsConfigEntryDto entry) =>
        stars switch { 1 => entry.star1, 2 => entry.star2, 3 => entry.star3, _ => 0 };
    public static int GetPointsForMastery(int masteryLevel, CampaignEventsProgressPointsConfigEntryDto entry) =>
        masteryLevel switch { 1 => entry.bronze, 2 => entry.silver, 3 => entry.gold, _ => 0 };
    public static int GetBasePoints(CampaignEventsProgressPointsConfigEntryDto entry) => entry.@base;
    public static int LightningVictoryPoints(CampaignEventsProgressPointsConfigEntryDto entry) => entry.lightningVictory;

    /// <summary>Adds the points for each step that was reached for the first time.</summary>
    private static (int Points, int Reached) Climb(int previous, int now, Func<int, int> getPoints)
    {
        (int points, int reached) = (0, 0);
        for (int level = 1; level <= 3; level++)
        {
            // From 1 to 3 stars, levels 2 and 3 are added and Reached is 3. From 3 to 2 nothing is
            // added and Reached is 0, so it tells what is new, not what the player holds.
            if (previous < level && now >= level) (points, reached) = (points + getPoints(level), level);
        }
        return (points, reached);
    }
}
