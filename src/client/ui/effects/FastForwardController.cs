using Engine;

namespace KalnClient;

/// <summary>Hurries what shows itself step by step: all that goes by the game's time, from counters to the waits between them.</summary>
public sealed class FastForwardController
{
    private const float Hurry = 4;
    private float _usual, _hurried;
    private bool _fastForward;

    public bool ShouldFastForward() => _fastForward;

    public void Start()
    {
        if (_fastForward) return;
        (_fastForward, _usual) = (true, Clock.Scale);
        TimeScaler.SetTimeScale(_hurried = _usual * Hurry);
    }

    public void Stop()
    {
        // Whoever has changed the pace since then knows better.
        if (_fastForward && Clock.Scale == _hurried) TimeScaler.SetTimeScale(_usual);
        _fastForward = false;
    }
}
