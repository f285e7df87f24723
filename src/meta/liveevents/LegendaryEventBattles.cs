/*
 * Carries the data of legendary event battles between the progression, the server and the result
 * screen. The encounter model stores only its lane and battle config and asks the progression
 * again at each call, so its answers follow the player's present state. A ProgressUpdate collects
 * what one battle has added, the translator turns it into the DTO for the server, and the
 * breakdown sets the same gains beside totals and limits.
 */
using KalnBattle;

namespace KalnMeta;

public sealed class LegendaryEventEncounterModel(ILegendaryEventProgression progression, int laneIndex, BattleSetConfigDto battleConfig) : ILegendaryEventEncounterModel
{
    public int LaneIndex => laneIndex;
    public int BattleNr => battleConfig.battleNr;
    public int TierIndex => battleConfig.tier;
    public BattleSetConfigDto GetBattleConfig() => battleConfig;
    public List<string> GetUnitIdsOfHeroesAllowedForEncounter() => progression.GetUnitIdsOfHeroesAllowedOnLane(laneIndex);
    public List<LegendaryEventObjective> GetObjectives() => progression.GetObjectivesForBattle(laneIndex, BattleNr);
    public int GetCurrentProgress() => progression.GetCurrentEncounterProgress(laneIndex, BattleNr);
    public int GetCurrentHighScore() => progression.GetCurrentEncounterHighScore(laneIndex, BattleNr);
    public int GetMaxPossibleHighScore() => progression.GetMaxPossibleEncounterPoints(laneIndex, BattleNr);
    public int GetRemainingScorePoints() => progression.GetRemainingEncounterScorePoints(laneIndex, BattleNr);
    public int GetMaxScorePoints() => progression.GetMaxEncounterScorePoints(laneIndex, BattleNr);
    /// <summary>
    /// Locked has to be tested first: a locked battle without enemies and objectives would also
    /// have 0 points remaining and pass for completed.
    /// </summary>
    public LegendaryEventStatus GetStatus() => !progression.HasUnlockedEncounter(laneIndex, BattleNr) ? LegendaryEventStatus.Locked
        : GetRemainingScorePoints() == 0 ? LegendaryEventStatus.Completed
        : LegendaryEventStatus.Open;
    public int GetKillPointsForState(WavesBattleState? wavesBattleState) => progression.GetKillPointsForState(wavesBattleState);
}

/// <summary>What a battle has added to the player's progress.</summary>
public sealed class ProgressUpdate
{
    /// <summary>
    /// Only the kills that still fitted under the battle's limit, so it can be less than the kills
    /// of the battle.
    /// </summary>
    public int extraEncounterPoints;
    public int extraHighscorePoints;
    public int extraObjectivesPoints;
    /// <summary>The indexes of newly finished objectives in the battle's list.</summary>
    public List<int> newlyFinishedObjectives = [];
}

public static class LegendaryEventDtoTranslator
{
    /// <summary>
    /// The list is copied, so later changes to the update don't reach the DTO.
    /// </summary>
    public static LegendaryEventProgressUpdateDto ToProgressUpdateDto(ProgressUpdate update) => new()
    {
        extraEncounterPoints = update.extraEncounterPoints,
        extraHighscorePoints = update.extraHighscorePoints,
        extraObjectivesPoints = update.extraObjectivesPoints,
        newlyFinishedObjectives = [.. update.newlyFinishedObjectives],
    };
}

/// <summary>Explains the points of a battle on the screen that follows it.</summary>
public class LegendaryEventCompleteLocationBreakdown
{
    /// <summary>
    /// The value after the battle, already raised by a new best result.
    /// </summary>
    public int currentHighscorePoints;
    public int maxHighscorePoints;
    public int maxKillPoints;
    /// <summary>The points for kills before the battle.</summary>
    public int currentKillPoints;
    /// <summary>The points for the kills of this battle, including those beyond the limit.</summary>
    public int newKillPoints;
    public int killPointsEarned;
    public int highscorePointsEarned;
    public int objectivesPointsEarned;
    /// <summary>
    /// The sum of the three gains above.
    /// </summary>
    public int scorePointsEarned;
    public int currentScorePoints;
    public int maxScorePoints;
    public int remainingScorePoints;
    public bool hasEarnedAllScorePoints;

    /// <summary>
    /// With a limit of 20, 15 points before and 8 new ones, the sum of 23 is cut to 20.
    /// </summary>
    public int GetTotalKillPointsEarned() => Math.Min(maxKillPoints, currentKillPoints + newKillPoints);
    /// <summary>
    /// Undoes the gain of this battle: 12 now with 4 earned means 8 before.
    /// </summary>
    public int GetPreviousHighscore() => currentHighscorePoints - highscorePointsEarned;
    public bool GetHasNewHighscore() => highscorePointsEarned > 0;
}
