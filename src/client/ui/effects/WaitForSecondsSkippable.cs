using Engine;

namespace KalnClient;

/// <summary>A wait that can end early.</summary>
/// <param name="skipCondition">Receives the seconds since its beginning, and says whether that is enough.</param>
public sealed class WaitForSecondsSkippable(Func<float, bool> skipCondition) : Wait
{
    private readonly float _startTime = Clock.Now;

    /// <param name="skipCondition">Ends it before its time.</param>
    public WaitForSecondsSkippable(float time, Func<bool> skipCondition) : this(elapsed => elapsed >= time || skipCondition()) { }

    /// <summary>For whoever hurries, it is over at once.</summary>
    public WaitForSecondsSkippable(float time, FastForwardController fastForward) : this(time, fastForward.ShouldFastForward) { }

    public override bool KeepWaiting => !skipCondition(Clock.Now - _startTime);
}
