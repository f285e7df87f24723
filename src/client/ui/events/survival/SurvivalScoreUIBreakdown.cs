using KalnBattle;

namespace KalnClient;

/// <summary>The points of a survival battle, by what they were given for.</summary>
public sealed class SurvivalScoreUIBreakdown
{
    /// <summary>The waves that have come, in their order.</summary>
    public List<SurvivalWaveScoreUIBreakdown> Waves = [];

    /// <param name="unitId">The enemy that has brought the points.</param>
    /// <param name="addedDamage">The points for the damage of the same attack.</param>
    /// <returns>Whether the type of points is known.</returns>
    public bool Add(ScoreEventType type, int? waveIndex, string? unitId, int added, int addedDamage)
    {
        if (!Enum.IsDefined(type)) return false;
        if (waveIndex is not { } index) return true;
        while (Waves.Count <= index) Waves.Add(new() { Index = Waves.Count });
        var wave = Waves[index];
        if (type == ScoreEventType.CompleteWave) wave.Completed += added;
        else if (type == ScoreEventType.SkipTurns) wave.Skipped += added;
        else if (unitId != null)
        {
            if (!wave.Enemies.TryGetValue(unitId, out var enemy)) wave.Enemies[unitId] = enemy = new();
            if (type == ScoreEventType.Damage) enemy.Damage += added;
            else (enemy.Kills, enemy.KillsCount, enemy.Damage) = (enemy.Kills + added, enemy.KillsCount + 1, enemy.Damage + addedDamage);
        }
        return true;
    }
}

public sealed class SurvivalWaveScoreUIBreakdown
{
    public int Index;

    /// <summary>The enemies by their ids, in the order in which they first brought points.</summary>
    public Dictionary<string, SurvivalWaveEnemyScoreUIBreakdown> Enemies = [];
    public int Skipped;
    public int Completed;

    public int Total => Enemies.Values.Sum(it => it.Total) + Skipped + Completed;
}

public sealed class SurvivalWaveEnemyScoreUIBreakdown
{
    public int Kills;

    /// <summary>The number of defeated enemies. Those that have fled count as well.</summary>
    public int KillsCount;
    public int Damage;

    public int Total => Kills + Damage;
    public int ScorePerKill => KillsCount < 1 ? 0 : Kills / KillsCount;
}
