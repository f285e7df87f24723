namespace KalnClient;

/// <summary>What a survival battle's points were given for.</summary>
public sealed class SurvivalScoreUIBreakdown
{
    /// <summary>Those that came, in their order.</summary>
    public List<SurvivalWaveScoreUIBreakdown> Waves = [];
}

public sealed class SurvivalWaveScoreUIBreakdown
{
    public int Index;

    /// <summary>By their ids, the first to score first.</summary>
    public Dictionary<string, SurvivalWaveEnemyScoreUIBreakdown> Enemies = [];
    public int Skipped;
    public int Completed;

    public int Total => Enemies.Values.Sum(it => it.Total) + Skipped + Completed;
}

public sealed class SurvivalWaveEnemyScoreUIBreakdown
{
    public int Kills;

    /// <summary>Those who fled count as well.</summary>
    public int KillsCount;
    public int Damage;

    public int Total => Kills + Damage;
    public int ScorePerKill => KillsCount < 1 ? 0 : Kills / KillsCount;
}
