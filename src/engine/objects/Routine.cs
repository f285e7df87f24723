namespace Engine;

/// <summary>What a routine yields to be resumed later; asked once a frame.</summary>
public abstract class Wait
{
    public abstract bool KeepWaiting { get; }
}

public sealed class Routine : Wait
{
    internal Routine() { }

    /// <summary>Over, in whatever way; <see cref="Completed"/> only after a normal end.</summary>
    public bool Done => throw Missing.Member();
    public bool Completed => throw Missing.Member();
    public override bool KeepWaiting => throw Missing.Member();
}

/// <summary>The routine keeps the time, so one object serves many waits at once.</summary>
public sealed class WaitSeconds(float seconds, bool realTime = false) : Wait
{
    internal float Seconds => seconds;
    internal bool RealTime => realTime;
    public override bool KeepWaiting => throw Missing.Member();
}

/// <summary>Until the last act of the frame, whether it is drawn or not.</summary>
public sealed class WaitFrameEnd : Wait
{
    public override bool KeepWaiting => throw Missing.Member();
}
