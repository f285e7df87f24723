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
    private bool _isPaused;

    public virtual void Enter()
    {
        if (Timeline == null || !StartTimelineAutomaticallyOnEnter) return;
        _isPaused = false;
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

    public void Pause()
    {
        _isPaused = true;
        Timeline?.Pause();
    }

    public void Resume()
    {
        _isPaused = false;
        Timeline?.Resume();
    }

    /// <summary>The timeline plays on, but its end is no longer told.</summary>
    public void StopWaitForTimelineEndCoroutine()
    {
        Stop(_wait);
        _wait = null;
    }

    protected virtual void HandleAnimationEndEvent() { }

    private IEnumerator WaitForEnd()
    {
        // A time that has gone back tells that the timeline was stopped or has come to its end. After a long frame it may have passed as a whole.
        for (var last = Timeline.Time; last < Timeline.Duration && Timeline.Time >= last && (Timeline.Playing || _isPaused);)
        {
            last = Timeline.Time;
            yield return null;
        }
        HandleAnimationEndEvent();
    }
}
