using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>A time to which the timeline jumps when the player taps.</summary>
public sealed class JumpTimelineMarker : Marker;

/// <summary>Base class for a step of a screen that appears bit by bit. The step lasts as long as its timeline.</summary>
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

    /// <summary>Stops waiting for the end of the timeline, which goes on.</summary>
    public void StopWaitForTimelineEndCoroutine()
    {
        Stop(_wait);
        _wait = null;
    }

    /// <summary>Prepares the timeline, so that it starts without a delay the first time.</summary>
    public void PrewarmPlayableGraph() => Timeline?.Rebuild();

    /// <summary>Jumps to the next marker. Does nothing when there is none left.</summary>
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

    // Events that the screen passes on to the running step
    public virtual void HandleTap() { }
    public virtual void HandleOnFastForwardFinished() { }
    public virtual void HandleGenericAnimationEvent(string payload) { }

    protected virtual void HandleAnimationEndEvent() { }
}

/// <summary>Plays a timeline once and calls back at its end.</summary>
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
        // If the time has gone back, the timeline was stopped or has ended. In a long frame it may have run through as a whole.
        for (var last = timeline.Time; last < timeline.Duration && timeline.Time >= last && (timeline.Playing || isPaused());)
        {
            last = timeline.Time;
            yield return null;
        }
        onFinished?.Invoke();
    }
}
