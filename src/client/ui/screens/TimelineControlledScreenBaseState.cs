using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Where a step may go on at once, when the player taps.</summary>
public sealed class JumpTimelineMarker : Marker;

/// <summary>One step of a screen that shows itself bit by bit. It lasts as long as its timeline.</summary>
public abstract class TimelineControlledScreenBaseState : Behaviour
{
    private double[]? _jumpMarkerTimes;
    internal TimelinePlayer? Timeline;
    internal bool StartTimelineAutomaticallyOnEnter = true, StopTimelineAutomaticallyOnExit = true;
    private Routine? _wait;
    private bool _isPaused;

    public virtual void Enter()
    {
        if (Timeline == null || !StartTimelineAutomaticallyOnEnter) return;
        _isPaused = false;
        Timeline.FreeBindings();
        Timeline.Stop();
        Timeline.Play();
        Timeline.Evaluate();
        _wait = Run(WaitForTimelineEnd.Wait(Timeline, () => _isPaused, HandleAnimationEndEvent));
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

    /// <summary>So that the first time is as quick as others.</summary>
    public void PrewarmPlayableGraph() => Timeline?.Rebuild();

    /// <summary>Nothing where none is left.</summary>
    public void JumpToNextMarker()
    {
        if (Timeline?.Timeline == null) return;
        _jumpMarkerTimes ??= [.. Timeline.Timeline.Tracks.SelectMany(track => track.Markers).OfType<JumpTimelineMarker>().Select(marker => marker.Time)];
        foreach (var time in _jumpMarkerTimes)
        {
            if (time <= Timeline.Time) continue;
            Timeline.Time = time;
            return;
        }
    }

    // What the screen passes on to the step that runs
    public virtual void HandleTap() { }
    public virtual void HandleOnFastForwardFinished() { }
    public virtual void HandleGenericAnimationEvent(string payload) { }

    protected virtual void HandleAnimationEndEvent() { }
}

/// <summary>Plays a timeline once, and tells when it is over.</summary>
public sealed class WaitForTimelineEnd : Behaviour
{
    public void SetupTimelineAndWait(TimelinePlayer timeline, Action onFinished)
    {
        timeline.FreeBindings();
        timeline.Stop();
        timeline.Play();
        Run(Wait(timeline, static () => false, onFinished));
    }

    internal static IEnumerator Wait(TimelinePlayer timeline, Func<bool> isPaused, Action onFinished)
    {
        // A time that has gone back tells that the timeline was stopped or has come to its end. After a long frame it may have passed as a whole.
        for (var last = timeline.Time; last < timeline.Duration && timeline.Time >= last && (timeline.Playing || isPaused());)
        {
            last = timeline.Time;
            yield return null;
        }
        onFinished?.Invoke();
    }
}
