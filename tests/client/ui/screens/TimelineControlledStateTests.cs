/*
 * Runs a screen state on a timeline in a simulated world and checks when its end is reported and
 * where jumps lead. The first test steps frames by hand, so that a frame can be longer than the
 * timeline itself. The second one jumps between markers, then hands the same player to a component
 * that waits for the end.
 */
using Engine;

namespace KalnClient.Tests;

public class TimelineControlledStateTests
{
    private sealed class State : TimelineControlledScreenBaseState
    {
        public int Ends { get; private set; }
        protected override void HandleAnimationEndEvent() => Ends++;
    }

    /// <summary>Whoever waits for a timeline that a single long frame has swallowed would wait forever.</summary>
    [Theory, InlineData(1 / 30f), InlineData(0.3f)]
    public void AStepEndsHoweverLongFramesAre(float frame)
    {
        using var world = new World(new(540, 960));
        var state = new SceneObject("Screen").Add<State>();
        state.Timeline = state.SceneObject.Add<TimelinePlayer>();
        // At 1/30 of a second a frame covers a sixth of this timeline; at 0.3 seconds a single
        // frame passes all of it.
        state.Timeline.Timeline = new() { Duration = 0.2 };
        world.Step(frame);
        state.Enter();
        state.Pause();
        for (var i = 0; i < 5; i++) world.Step(frame);
        // Five long frames make 1.5 seconds, far beyond the duration, yet a paused state must not
        // report an end.
        Assert.Equal(0, state.Ends);
        state.Resume();
        for (var i = 0; i < 10; i++) world.Step(frame);
        // Ten short frames make about 0.33 seconds, enough for the 0.2 needed, and further frames
        // must not report the end again.
        Assert.Equal(1, state.Ends);
    }

    [Fact]
    public void ATapLeadsToTheNextMarker()
    {
        using var world = new World(new(540, 960));
        var state = new SceneObject("Screen").Add<State>();
        state.Timeline = state.SceneObject.Add<TimelinePlayer>();
        state.Timeline.Timeline = new() { Duration = 4, Tracks = { new Line { Markers = { new JumpTimelineMarker { Time = 1 }, new Marker { Time = 1.5 }, new JumpTimelineMarker { Time = 3 } } } } };
        // What it was made with is let go, everything else stays bound.
        Line held = new() { Name = "REMOVE_ME" }, kept = new();
        state.Timeline.Timeline.Tracks.AddRange([held, kept]);
        // Both tracks are bound to the same object, so only the name can explain why one binding
        // is gone later.
        foreach (var line in (Line[])[held, kept]) state.Timeline.SetBinding(line, state.SceneObject);
        List<double> times = [];
        for (var i = 0; i < 3; i++)
        {
            state.JumpToNextMarker();
            state.PrewarmPlayableGraph();
            times.Add(state.Timeline.Time);
        }
        // The plain marker at 1.5 is passed over. After 3 no jump marker follows, so the third
        // jump stays there.
        Assert.Equal([1, 3, 3], times);
        var isOver = false;
        state.SceneObject.Add<WaitForTimelineEnd>().SetupTimelineAndWait(state.Timeline, () => isOver = true);
        Assert.Equal((null, state.SceneObject), (state.Timeline.GetBinding(held), state.Timeline.GetBinding(kept)));
        // The player stood at 3 of 4 seconds. That the end is still out after 3.5 more shows that
        // waiting starts the timeline from its beginning.
        world.Wait(3.5f);
        Assert.False(isOver);
        world.Wait(1);
        Assert.True(isOver);
    }

    private sealed class Line : Track;
}
