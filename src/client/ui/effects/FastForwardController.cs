namespace KalnClient;

/// <summary>Tells whether counters and the pauses between them run fast.</summary>
public sealed class FastForwardController
{
    public bool fastForward, overrideFastForward;

    /// <summary>Called whenever a counter is told to run fast.</summary>
    public Action? onFastForward;

    public bool ShouldFastForward()
    {
        if (overrideFastForward || fastForward) onFastForward?.Invoke();
        return overrideFastForward || fastForward;
    }
}
