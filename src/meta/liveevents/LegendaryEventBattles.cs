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
    public LegendaryEventStatus GetStatus() => !progression.HasUnlockedEncounter(laneIndex, BattleNr) ? LegendaryEventStatus.Locked
        : GetRemainingScorePoints() == 0 ? LegendaryEventStatus.Completed
        : LegendaryEventStatus.Open;
    public int GetKillPointsForState(WavesBattleState? wavesBattleState) => progression.GetKillPointsForState(wavesBattleState);
}

/// <summary>What a battle has added.</summary>
public sealed class ProgressUpdate
{
    public int extraEncounterPoints;
    public int extraHighscorePoints;
    public int extraObjectivesPoints;
    /// <summary>Places in the battle's list of objectives.</summary>
    public List<int> newlyFinishedObjectives = [];
}

public static class LegendaryEventDtoTranslator
{
    public static LegendaryEventProgressUpdateDto ToProgressUpdateDto(ProgressUpdate update) => new()
    {
        extraEncounterPoints = update.extraEncounterPoints,
        extraHighscorePoints = update.extraHighscorePoints,
        extraObjectivesPoints = update.extraObjectivesPoints,
        newlyFinishedObjectives = [.. update.newlyFinishedObjectives],
    };
}

/// <summary>Where the points of a battle come from, for the screen after it.</summary>
public class LegendaryEventCompleteLocationBreakdown
{
    public int currentHighscorePoints;
    public int maxHighscorePoints;
    public int maxKillPoints;
    /// <summary>Those before the battle.</summary>
    public int currentKillPoints;
    /// <summary>Those of the battle, also beyond the most that count.</summary>
    public int newKillPoints;
    public int killPointsEarned;
    public int highscorePointsEarned;
    public int objectivesPointsEarned;
    public int scorePointsEarned;
    public int currentScorePoints;
    public int maxScorePoints;
    public int remainingScorePoints;
    public bool hasEarnedAllScorePoints;

    public int GetTotalKillPointsEarned() => Math.Min(maxKillPoints, currentKillPoints + newKillPoints);
    public int GetPreviousHighscore() => currentHighscorePoints - highscorePointsEarned;
    public bool GetHasNewHighscore() => highscorePointsEarned > 0;
}
