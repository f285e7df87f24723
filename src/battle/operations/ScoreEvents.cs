namespace KalnBattle;

/// <summary>An event that gives score.</summary>
public interface IScoreEvent
{
    ScoreEventType Type { get; }
}

/// <param name="KilledHealth">The health that the killed unit had left before the kill.</param>
public readonly record struct KillScoreEvent(IEntity? Killer, IEntity Killed, int KilledHealth) : IScoreEvent
{
    public ScoreEventType Type => ScoreEventType.Kill;
}

/// <param name="Damage">The damage to health, without armour and shield.</param>
public readonly record struct DamageScoreEvent(IEntity? Attacker, IEntity Defender, int Damage) : IScoreEvent
{
    public ScoreEventType Type => ScoreEventType.Damage;
}

public readonly record struct FleeScoreEvent(IEntity Fleed) : IScoreEvent
{
    public ScoreEventType Type => ScoreEventType.Flee;
}

public readonly record struct CompleteWaveScoreEvent(IEntity Player, int WaveTurn, int WaveIndex) : IScoreEvent
{
    public ScoreEventType Type => ScoreEventType.CompleteWave;
}

public readonly record struct SkipWaveScoreEvent(IEntity Player, int SkippedTurns, int WaveIndex) : IScoreEvent
{
    public ScoreEventType Type => ScoreEventType.SkipTurns;
}
