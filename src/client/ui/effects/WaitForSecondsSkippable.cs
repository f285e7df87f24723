using Engine;

namespace KalnClient;

/// <summary>A wait that can be cut short.</summary>
/// <param name="skipCondition">Gets the seconds since the beginning and returns whether the wait is over.</param>
public sealed class WaitForSecondsSkippable(Func<float, bool> skipCondition) : Wait
{
    private readonly float _startTime = Clock.Now;

    /// <param name="skipCondition">Ends the wait early when it returns true.</param>
    public WaitForSecondsSkippable(float time, Func<bool> skipCondition) : this(elapsed => elapsed >= time || skipCondition()) { }

    /// <summary>Can end the wait at once.</summary>
    public WaitForSecondsSkippable(float time, FastForwardController fastForward) : this(time, fastForward.ShouldFastForward) { }

    public override bool KeepWaiting => !skipCondition(Clock.Now - _startTime);
}
