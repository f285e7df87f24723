namespace KalnMeta;

/// <summary>The event points of one battle or raid.</summary>
public class CampaignEventBattleScoreBreakdown
{
    public int lightningVictory, pointsFromStars, starsReached, pointsFromMastery, masteryReached, @base, bonus;

    public int Sum(bool excludeBonus) => lightningVictory + pointsFromStars + pointsFromMastery + @base + (excludeBonus ? 0 : bonus);
    public CampaignEventBattleScoreBreakdownDto ToDto() =>
        new(lightningVictory, pointsFromStars, starsReached, pointsFromMastery, masteryReached, @base, bonus);
}

/// <summary>What a victory in a campaign event gave.</summary>
public record CampaignBattleResult(LootResult LootResult, CampaignEventBattleScoreBreakdown ScoreBreakdown);

/// <summary>What a battle did to the progress of its treasure beach.</summary>
public class TreasureBeachEndResult
{
    public enum TreasureBeachStatus { BattleHasProgressLeft = 0, BattleCompleted = 1, TierCompleted = 2 }

    public int fullProgress, progressAtStartOfBattle, progressAfterBattle;
    public int TierIndex, BattleIndex;
    /// <summary>Whether the player has won: he has when he lasts to the final round, however much health is left.</summary>
    public bool IsWon;
    public TreasureBeachStatus Status;
    public IEnumerable<LootReward> Rewards = [];
}

/// <summary>How many points each achievement in a battle of a linear hero event gives.</summary>
public class LinearHeroEventScoreConfig
{
    public int ScoreForEachStar, ScoreForNoDamageTakenByAnyHero, ScoreForLightningVictory;
}

/// <summary>The points that one battle has given.</summary>
public class LinearHeroEventScoreBreakdown
{
    public int ScoreForStars, ScoreForLightningVictory, TotalScore;
    /// <summary>The objectives that were reached.</summary>
    public List<BattleObjective>? ScoreForBattleObjectives;
}
