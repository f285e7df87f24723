namespace KalnClient;

/// <summary>Says whether counters and the waits between them hurry.</summary>
public sealed class FastForwardController
{
    public bool fastForward, overrideFastForward;

    /// <summary>Hears of everybody who is told to hurry.</summary>
    public Action? onFastForward;

    public bool ShouldFastForward()
    {
        if (overrideFastForward || fastForward) onFastForward?.Invoke();
        return overrideFastForward || fastForward;
    }
}
