namespace KalnMeta;

public record WarZoneEliminationScore(int score);
public record LineupEliminationScore(int score, int attempt, int lostUnits);
public record EnemyEliminationScore(int score, int enemiesKilled);
public record FirstLineupEliminationScore(int score);

/// <summary>The score of one battle of a guild war. Parts that gave nothing are absent.</summary>
public record GuildWarBattleScoreBreakdown(
    int scoreGained, WarZoneEliminationScore? warZoneEliminationScore = null, LineupEliminationScore? lineupEliminationScore = null,
    EnemyEliminationScore? enemyEliminationScore = null, FirstLineupEliminationScore? firstLineupEliminationScore = null);

public record EnemyEliminationCurrency(int amount, int enemiesKilled);
public record GuildWarCurrencyBreakdown(int amount, EnemyEliminationCurrency? enemyElimination = null, int participationAmount = 0);

/// <summary>How an attack weakened a defender for those that follow.</summary>
public class AttemptDebuffUnitInfo
{
    public int MaxHealthBeforeDebuff, MaxHealthAfterDebuff, HealthWhenBattleEnded, HealthAfterDebuff;
}

public class AttemptDebuffInfo
{
    public int AttemptDebuffCounter, DebuffPercentage;
    /// <summary>The defenders by slot.</summary>
    public List<AttemptDebuffUnitInfo> units = [];
}
