/*
 * Checks the engine's animation parts: ClipPlayer, Animator, TimelinePlayer and the constraints.
 * Most tests call Start to get a world with one object that carries a Listener and the component
 * under test, then advance time by hand with World.Step. Clips from MakeClip write their time into
 * the object's x position and send their events to Listener.Hear, so a test can read the position
 * for the pose and Heard for the order of events. The tests dispose the world they made.
 */
namespace Engine.Tests;

public class AnimationTests
{
    /// <summary>
    /// Writes down what it is told, in order. Clip events and call markers reach it by method name,
    /// plain markers through IMarkerReceiver.
    /// </summary>
    public sealed class Listener : Behaviour, IMarkerReceiver
    {
        public string Heard = "";
        /// <summary>
        /// Runs inside the event call, so a test can change the player in the middle of its own
        /// update.
        /// </summary>
        public Action<string>? Then;
        public void Hear(string what) { Heard += what; Then?.Invoke(what); }
        public void Ping() => Heard += "!";
        void IMarkerReceiver.OnMarker(TimelinePlayer player, Marker marker)
        {
            Heard += marker.Time;
            // Moves half a frame past the marker, so that Resume does not meet it again: a marker
            // at 1 with 50 frames a second gives 1.01.
            player.Time = marker.Time + 0.5 / player.Timeline!.FrameRate;
            // Brings the tracks to the new time before the pause; otherwise they would keep the
            // state of the time before the jump.
            player.Evaluate();
            player.Pause();
        }
        /// <summary>
        /// Empties the record, so the next check sees only what came after this one.
        /// </summary>
        public string Take() { var heard = Heard; Heard = ""; return heard; }
    }

    private static Clip MakeClip(string name, float length, WrapMode wrap, params (float Time, string What)[] events)
    {
        var clip = new Clip(name, length) { Wrap = wrap, Pose = (t, time) => t.LocalPosition = new(time, 0, 0) };
        foreach (var (time, what) in events) clip.Events.Add((time, "Hear", what));
        return clip;
    }

    private static (World, SceneObject, Listener, T) Start<T>() where T : Component
    {
        var world = new World(new(540, 960));
        var thing = new SceneObject("Thing");
        return (world, thing, thing.Add<Listener>(), thing.Add<T>());
    }

    [Fact]
    public void AShownScreenHidesBackwardsFromWhereItsPlayerWasSwitchedOff()
    {
        var (world, thing, listener, player) = Start<ClipPlayer>();
        using var _ = world;
        player.Clip = MakeClip("Show", 1, WrapMode.Once, (0, "hidden "), (1, "visible "));
        // Both events switch the player off, so the test has to enable it again to get from the
        // first to the second.
        listener.Then = what => player.Enabled = false;
        var state = player["Show"]!;

        player.Play();
        world.Step(0.25f);                  // what belongs to the start comes at once
        player.Enabled = true;
        for (var i = 0; i < 5; i++) world.Step(0.25f);
        Assert.Equal("hidden visible ", listener.Take());
        Assert.Equal((1, 1, false), (thing.Transform.LocalPosition.X, state.NormalizedTime, player.Enabled));

        listener.Then = null;
        (state.Speed, player.Enabled) = (-1, true);
        // With speed -1 the clip runs from where it stopped, at 1, down to 0, and its events come
        // in reverse order.
        player.Play();
        world.Step(0.25f);
        Assert.Equal(0.75f, thing.Transform.LocalPosition.X);
        for (var i = 0; i < 5; i++) world.Step(0.25f);
        Assert.Equal("visible hidden ", listener.Take());
        Assert.False(player.Playing);

        // At once: the pose is there although the player never runs.
        (state.Speed, state.NormalizedTime) = (1, 1);
        player.Play();
        player.Enabled = false;
        Assert.Equal(1, thing.Transform.LocalPosition.X);

        // A clip that has come to its end begins anew.
        player.Enabled = true;
        // Lets the clip finish at its end, so that the following Play starts from 0 and sets that
        // pose without a step.
        world.Step(0.25f);
        Assert.True(player.Play());
        Assert.Equal(0, thing.Transform.LocalPosition.X);
        Assert.False(player.Play("No such clip"));
    }

    /// <summary>
    /// The rows cover 3, 5, 2 and 3 seconds of a one-second clip. PingPong tells the event at the
    /// turning point once and the middle one on both ways; Hold tells each event once and then
    /// stays silent.
    /// </summary>
    [Theory]
    [InlineData(WrapMode.Loop, 0.3f, 10, "a b c a b c a b c ")]
    [InlineData(WrapMode.Loop, 2.5f, 2, "a b c a b c a b c a b c a b c ")]       // several rounds in one frame
    [InlineData(WrapMode.PingPong, 0.25f, 8, "a b c b ")]
    [InlineData(WrapMode.Hold, 0.3f, 10, "a b c ")]
    public void EachEventComesOnceARound(WrapMode wrap, float step, int steps, string heard)
    {
        var (world, _, listener, player) = Start<ClipPlayer>();
        using var _1 = world;
        // The last event is earlier than the one before it, so the expected order must come from
        // the times, not from the list.
        player.Add(MakeClip("Clip", 1, wrap, (0, "a "), (1, "c "), (0.5f, "b ")));
        player.Play("Clip");
        for (var i = 0; i < steps; i++) world.Step(step);
        Assert.Equal(heard, listener.Heard);
    }

    [Fact]
    public void ATriggerShowsAsATransitionInTheNextFrame()
    {
        var (world, thing, listener, animator) = Start<Animator>();
        using var _ = world;
        var idle = MakeClip("idle", 1, WrapMode.Loop);
        var attack = MakeClip("attack", 1, WrapMode.Once, (0, "start "), (0.45f, "fire "), (1, "end "));
        // Two parameters share the name Attack. The first transition also needs Kind to be 3, so
        // with Kind at 0 the trigger takes the second, which starts from any state; later both
        // match and the one listed first wins. The last transition has no condition and waits for
        // the end of the clip.
        animator.Graph = new AnimGraph
        {
            Parameters = { new("Attack", ParameterKind.Trigger), new("Attack", ParameterKind.Bool), new("Kind", ParameterKind.Int) },
            States = { new("Idle", idle), new("Attack", attack, 2), new("Other", attack) },
            Transitions = { new("Idle", "Other", 0, false, ("Attack", 1), ("Kind", 3)), new(null, "Attack", 0.2f, false, ("Attack", 1)), new("Attack", "Idle", 0.2f, true) },
        };
        List<string> seen = [];
        // Looks at the animator from inside a frame: right after the trigger nothing has changed
        // yet, and one frame later the transition shows, with the state's speed of 2.
        IEnumerator<object?> Watch()
        {
            yield return null;
            animator.Trigger("Attack");
            seen.Add($"{animator.InTransition}");
            yield return null;
            seen.Add($"{animator.InTransition} {animator.Next.Clip?.Name} {animator.Next.Speed}");
        }
        listener.Run(Watch());
        world.Step(0.1f);
        world.Step(0.1f);
        Assert.Equal(["False", "True attack 2"], seen);
        for (var i = 0; i < 5; i++) world.Step(0.1f);
        // While the blend back to Idle runs, Current is still the state being left.
        Assert.Equal(Animator.Hash("Attack"), animator.Current.Hash);
        Assert.True(animator.Current.NormalizedTime >= 1);
        for (var i = 0; i < 4; i++) world.Step(0.1f);
        Assert.Equal("start fire end ", listener.Take());
        Assert.Equal((Animator.Hash("Idle"), false), (animator.Current.Hash, animator.InTransition));

        animator.Set("Kind", 3);
        animator.Set("Attack", true);
        // An unknown name is ignored without an exception.
        animator.Set("No such parameter", true);
        world.Step(0.1f);
        // A blend time of 0 makes the new state current within the same step.
        Assert.Equal(Animator.Hash("Other"), animator.Current.Hash);
        // A value given with Set stays true after a transition has used it.
        Assert.True(animator.Get<bool>("Attack"));

        // Reused after it was put away, it begins anew.
        thing.SetActive(false);
        thing.SetActive(true);
        // Switching the object off and on resets the parameters as well as the state: Kind was 3.
        Assert.Equal((Animator.Hash("Idle"), 0), (animator.Current.Hash, animator.Get<int>("Kind")));
    }

    [Fact]
    public void AnAnimationRunsFasterAndFromWhereItIsTold()
    {
        var (world, _, _, animator) = Start<Animator>();
        using var _1 = world;
        animator.Graph = new AnimGraph { States = { new("Idle", MakeClip("idle", 1, WrapMode.Loop)), new("Other", MakeClip("other", 1, WrapMode.Loop)) } };
        animator.Speed = 2;
        world.Step(0.1f);
        // 0.1 seconds at double speed are 0.2 of a one-second clip.
        Assert.Equal(0.2f, animator.Current.NormalizedTime, 3);
        animator.Play("Other", 0.5f);
        Assert.Equal((Animator.Hash("Other"), 0.5f), (animator.Current.Hash, animator.Current.NormalizedTime));
    }

    [Fact]
    public void AnOverlayShakesWithoutLeavingATrace()
    {
        var (world, thing, _, animator) = Start<Animator>();
        using var _1 = world;
        thing.Transform.LocalPosition = new(10, 0, 0);
        // The pose adds to the position it finds, and half the weight makes that 0.5. The value
        // stays 0.5 in all four frames only if the offset of the frame before is taken away first.
        animator.Overlay(new Clip("shake", 0.5f) { Pose = (t, time) => t.LocalPosition += new Vector3(0, 1, 0) }, 0.5f);
        for (var i = 0; i < 4; i++)
        {
            world.Step(0.1f);
            Assert.Equal(new Vector3(10, 0.5f, 0), thing.Transform.LocalPosition);
        }
        // Brings the total to 0.6 seconds, past the overlay's length of 0.5.
        world.Step(0.2f);
        Assert.Equal(new Vector3(10, 0, 0), thing.Transform.LocalPosition);
    }

    [Fact]
    public void ATimelineTellsEachMarkerOnceAndItsEnd()
    {
        var (world, thing, listener, player) = Start<TimelinePlayer>();
        using var _ = world;
        var bound = new SceneObject("Bound");
        // The pair is start and end, not start and length: at 1.01 the bound object is off again.
        var on = new ActiveTrack { Name = "SHOW", Clips = { (0.5, 1) } };
        // One marker lies at the very start and one at the very end, where a player could easily
        // skip them.
        var calls = new ActiveTrack { Markers = { new CallMarker("Hear", "a") { Time = 0 }, new CallMarker("Ping") { Time = 2 } } };
        var pause = new ActiveTrack { Markers = { new Marker { Time = 1 } } };
        player.Timeline = new() { Duration = 2, FrameRate = 50, Tracks = { on, calls, pause } };
        player.SetBinding(player.Timeline.Tracks.Find(t => t.Name == "SHOW")!, bound);
        var stopped = 0;
        player.Stopped += () => stopped++;

        player.Play();
        world.Step(0.3f);
        Assert.Equal(("a", false), (listener.Take(), bound.ActiveSelf));
        world.Step(0.3f);
        Assert.True(bound.ActiveSelf);
        // The second of these steps crosses the marker at 1; the listener then pauses the player,
        // so the remaining two change nothing.
        for (var i = 0; i < 4; i++) world.Step(0.3f);
        Assert.Equal(("1", 1.01, false), (listener.Take(), player.Time, player.Playing));
        Assert.False(bound.ActiveSelf);
        player.Resume();
        // From 1.01 these steps pass the end at 2: the last marker is told, the time returns to 0
        // and Stopped comes once.
        for (var i = 0; i < 4; i++) world.Step(0.3f);
        Assert.Equal(("!", 0.0, 1), (listener.Take(), player.Time, stopped));

        // Stopped early it tells so too, and only once.
        player.Play();
        player.Stop();
        player.Stop();
        Assert.Equal(2, stopped);
        var copy = EngineObject.Clone(thing).Get<TimelinePlayer>()!;
        // The bound object is not part of the clone, so the copy points to the same one.
        Assert.Equal(bound, copy.GetBinding(on));
    }

    [Fact]
    public void AConstraintFollowsByItsWeightWithoutCreeping()
    {
        using var world = new World(new(540, 960));
        var (thing, a, b) = (new SceneObject("Thing"), new SceneObject("A"), new SceneObject("B"));
        (a.Transform.Position, b.Transform.Position) = (new(4, 0, 0), new(0, 0, 8));
        var parent = thing.Add<ParentConstraint>();
        // The weighted mean is (4 * 1, 0, 8 * 3) / 4 = (1, 0, 6), and half the constraint's weight
        // leads halfway there from the origin.
        parent.Sources.AddRange([(a.Transform, 1), (b.Transform, 3)]);
        parent.Weight = 0.5f;
        // Several steps show that the blend starts from the resting position; starting from its
        // own result, the second step would reach (0.75, 0, 4.5).
        for (var i = 0; i < 3; i++) world.Step();
        Assert.Equal(new Vector3(0.5f, 0, 3), thing.Transform.Position);
        // Switched off so that it does not pull on the object during the next checks.
        parent.Enabled = false;

        thing.Transform.Position = Vector3.Zero;
        thing.Add<AimConstraint>().Sources.Add((a.Transform, 1));
        world.Step();
        Assert.Equal(1, thing.Transform.Forward.X, 4);
        thing.Get<AimConstraint>()!.Enabled = false;

        thing.Transform.Angles = new(10, 20, 0);
        b.Transform.Angles = new(50, 60, 30);
        var turn = thing.Add<RotationConstraint>();
        (turn.Z, turn.Weight) = (true, 1);
        turn.Sources.Add((b.Transform, 1));
        world.Step();
        Assert.Equal((10, 20, 30), (MathF.Round(thing.Transform.Angles.X, 2), MathF.Round(thing.Transform.Angles.Y, 2), MathF.Round(thing.Transform.Angles.Z, 2)));
    }
}
