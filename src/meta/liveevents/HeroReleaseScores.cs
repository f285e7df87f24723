namespace KalnMeta;

/// <summary>Computes the points that campaign battles give in the event of a new hero.</summary>
public static class HeroReleaseScores
{
    /// <summary>How many heroes have fallen in the worst victory, for the lower end of the shown range.</summary>
    private const int HeroesLostAtWorst = 4;

    public static int GetPowerScore(this ScorePointConfig config, IUnitProgression unitProgression, int enemyPower) =>
        unitProgression.GetPowerBracket(enemyPower, config.scorePointsEnemyPowerTable);

    public static int GetCampaignScore(
        this ScorePointConfig config, IUnitProgression unitProgression, int staminaCost, int enemyPower, int difficultyIndex, bool hasLightningVictory, int heroesLost)
    {
        int difficulty = difficultyIndex + 1;
        int score = difficulty * config.campaignScorePointsDifficultyMultiplier + staminaCost * config.campaignScorePointsStaminaMultiplier
            + config.GetPowerScore(unitProgression, enemyPower) - heroesLost * config.campaignScorePointsMainUnitsDeadMultiplier;
        if (hasLightningVictory) score += difficulty * config.campaignScorePointsLightningVictoryDifficultyMultiplier;
        return Math.Max(0, score);
    }

    /// <param name="maxStaminaCost">The energy that the campaign's most expensive battle costs.</param>
    public static (int Min, int Max) GetCampaignScoreRange(
        this ScorePointConfig config, IUnitProgression unitProgression, int staminaCost, int maxStaminaCost, int enemyPower) => (
        config.GetCampaignScore(unitProgression, staminaCost, enemyPower, 0, hasLightningVictory: false, HeroesLostAtWorst),
        config.GetCampaignScore(unitProgression, maxStaminaCost, enemyPower, unitProgression.GetMaxDifficultyIndex(), hasLightningVictory: true, heroesLost: 0));
}
