namespace KalnMeta;

/// <summary>What battles of campaigns are worth to the event of a new hero.</summary>
public static class HeroReleaseScores
{
    /// <summary>The worst victory that the least score is for.</summary>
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

    /// <param name="maxStaminaCost">Of the dearest battle of the campaign.</param>
    public static (int Min, int Max) GetCampaignScoreRange(
        this ScorePointConfig config, IUnitProgression unitProgression, int staminaCost, int maxStaminaCost, int enemyPower) => (
        config.GetCampaignScore(unitProgression, staminaCost, enemyPower, 0, hasLightningVictory: false, HeroesLostAtWorst),
        config.GetCampaignScore(unitProgression, maxStaminaCost, enemyPower, unitProgression.GetMaxDifficultyIndex(), hasLightningVictory: true, heroesLost: 0));
}
