#nullable disable annotations
using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>One step of a screen that shows itself bit by bit. It lasts as long as its timeline.</summary>
public abstract class TimelineControlledScreenBaseState : Behaviour
{
    internal TimelinePlayer Timeline;
    internal bool StartTimelineAutomaticallyOnEnter = true, StopTimelineAutomaticallyOnExit = true;
    private Routine _wait;

    public virtual void Enter()
    {
        if (Timeline == null || !StartTimelineAutomaticallyOnEnter) return;
        Timeline.Stop();
        Timeline.Play();
        Timeline.Evaluate();
        _wait = Run(WaitForEnd());
    }

    public virtual void Exit()
    {
        StopWaitForTimelineEndCoroutine();
        if (Timeline != null && StopTimelineAutomaticallyOnExit) Timeline.Stop();
    }

    public void Pause() => Timeline?.Pause();
    public void Resume() => Timeline?.Resume();

    /// <summary>The timeline plays on, but its end is no longer told.</summary>
    public void StopWaitForTimelineEndCoroutine()
    {
        Stop(_wait);
        _wait = null;
    }

    protected virtual void HandleAnimationEndEvent() { }

    private IEnumerator WaitForEnd()
    {
        // A time that has gone back tells that the timeline was stopped or has come to its end.
        for (var last = Timeline.Time; last < Timeline.Duration && Timeline.Time >= last;)
        {
            last = Timeline.Time;
            yield return null;
        }
        HandleAnimationEndEvent();
    }
}
