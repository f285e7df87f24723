using Engine;

namespace KalnClient;

/// <summary>Hurries what shows itself step by step: all that goes by the game's time, from counters to the waits between them.</summary>
public sealed class FastForwardController
{
    private const float Hurry = 4;
    private float _usual, _hurried;

    public bool IsFast { get; private set; }

    public void Start()
    {
        if (IsFast) return;
        (IsFast, _usual) = (true, Clock.Scale);
        TimeScaler.SetTimeScale(_hurried = _usual * Hurry);
    }

    public void Stop()
    {
        // Whoever has changed the pace since then knows better.
        if (IsFast && Clock.Scale == _hurried) TimeScaler.SetTimeScale(_usual);
        IsFast = false;
    }
}
