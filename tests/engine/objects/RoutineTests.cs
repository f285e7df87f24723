/*
 * Checks routines, which are iterators that a component runs step by step, along with waiting,
 * stopping, failing, awaiting and memory use. Say writes a line before each yield, at its end and
 * in its finally block, so the joined text from Done shows exactly how far a routine came and
 * whether it was ended early. A routine runs up to its first wait inside Run, and later steps of
 * the world carry it on. Several tests expect the lines of a single step, so Done empties the list
 * whenever it is read.
 */
using System.Collections;

namespace Engine.Tests.Objects;

public sealed class RoutineTests : IDisposable
{
    private readonly World _world = new(new(540, 960));
    private readonly List<string> _errors = [], _done = [];
    /// <summary>
    /// Field initialisers run from top to bottom, so the world exists before this object is built
    /// without naming one.
    /// </summary>
    private readonly Host _host = new SceneObject("host").Add<Host>();

    private sealed class Host : Behaviour;

    /// <summary>
    /// Counts how often its condition is read, which shows whether a routine asks more than once in
    /// a step.
    /// </summary>
    private sealed class WaitFor(Func<bool> test) : Wait
    {
        public int Asked;
        public override bool KeepWaiting
        {
            get
            {
                Asked++;
                return !test();
            }
        }
    }

    public RoutineTests() => _world.Logged += (kind, text, _) => _errors.Add($"{kind}: {text}");
    public void Dispose() => _world.Dispose();

    /// <summary>
    /// The "end" line appears when the steps run out, the "finally" line also when the routine is
    /// stopped halfway. Nothing is written if the iterator never begins.
    /// </summary>
    private IEnumerator Say(string name, params object?[] steps)
    {
        try
        {
            for (int i = 0; i < steps.Length; i++)
            {
                _done.Add($"{name}{i}");
                yield return steps[i];
            }
            _done.Add($"{name} end");
        }
        finally
        {
            _done.Add($"{name} finally");
        }
    }

    private string Done()
    {
        string all = string.Join(", ", _done);
        _done.Clear();
        return all;
    }

    [Fact]
    public void StepsNestAndGoOnInTheSameFrame()
    {
        var inner = _host.Run(Say("i", null, null));
        // The cast passes one step that is null; a bare null would be taken as the parameter array
        // itself.
        var outer = _host.Run(Say("o", Say("n", null as object), inner, new WaitFrameEnd()));
        Assert.Equal("i0, o0, n0", Done());
        _world.Step();
        // The nested routine ends and the outer one goes on to its next step without losing a
        // frame.
        Assert.Equal("i1, n end, n finally, o1", Done());
        _world.FrameEnded += () => _done.Add("frame");
        _world.Step();
        // The inner routine ends and frees the outer one in the same step. That one then waits for
        // the frame end, so it continues after the FrameEnded handler.
        Assert.Equal("i end, i finally, o2, frame, o end, o finally", Done());
        Assert.True(inner.Completed && outer.Completed && !outer.KeepWaiting);
    }

    [Fact]
    public void OneWaitServesSeveralRoutines()
    {
        bool open = false;
        var gate = new WaitFor(() => open);
        var half = new WaitSeconds(0.5f);
        _host.Run(Say("a", gate, half));
        _host.Run(Say("b", null, half));
        // In this step b passes its null and starts the half second, one step before a gets
        // through the gate. After 30 steps of 1/60 s b ends and a follows a step later, so a
        // shared wait must keep a separate time for each routine.
        _world.Step();
        Assert.Equal(1, gate.Asked);
        open = true;
        _world.Step();
        Done();
        for (int i = 0; i < 29; i++)
            _world.Step();
        Assert.Equal("b end, b finally", Done());
        _world.Step();
        Assert.Equal("a end, a finally", Done());
    }

    [Fact]
    public void RealTimeRunsWhileTheGameStands()
    {
        // Scaled time stands still, so the first wait cannot finish; the second, asked to use real
        // time, ends within the step of 0.2 s, and the device clock moves on by the same amount.
        Clock.Scale = 0;
        _host.Run(Say("game", new WaitSeconds(0.1f)));
        _host.Run(Say("real", new WaitSeconds(0.1f, true)));
        var device = Clock.Device.GetUtcNow();
        _world.Step(0.2f);
        Assert.Equal("game0, real0, real end, real finally", Done());
        Assert.Equal(0.2, (Clock.Device.GetUtcNow() - device).TotalSeconds, 5);
    }

    [Fact]
    public void DeactivationEndsRoutinesAndThoseThatWaitForThem()
    {
        var other = new SceneObject("other").Add<Host>();
        var stopped = _host.Run(Say("a", null, null));
        var waiter = other.Run(Say("w", stopped, null));
        // Disabling the component does not stop its routine, which is why a1 still appears; only
        // the object's deactivation ends it.
        _host.Enabled = false;
        _world.Step();
        Assert.Equal("a0, w0, a1", Done());

        _host.SceneObject.SetActive(false);
        // Activating the object again does not revive the routine.
        _host.SceneObject.SetActive(true);
        _world.Step();
        Assert.Equal("a finally, w finally", Done());
        // Done without Completed marks a routine that was ended from outside, and the one waiting
        // for it ends the same way.
        Assert.Equal((true, false, true, false), (stopped.Done, stopped.Completed, waiter.Done, waiter.Completed));

        _host.SceneObject.SetActive(false);
        Assert.Empty(_errors);
        // An inactive object refuses to start a routine: it logs an error and hands back a
        // completed one whose body has not run, so not even "never end" is written.
        Assert.True(_host.Run(Say("never")).Completed);
        Assert.StartsWith("Error", Assert.Single(_errors));
        Assert.Equal("", Done());
    }

    [Fact]
    public void ARoutineThatSwitchesItsObjectOffEndsWithThatStep()
    {
        Assert.True(_host.Run(SwitchOff()).Done);
        Assert.Equal("left", Done());

        IEnumerator SwitchOff()
        {
            try
            {
                // Deactivation cannot cut into running code, so the body continues to its next
                // yield, and there the finally block runs. This happens inside Run, which returns
                // a finished routine.
                _host.SceneObject.SetActive(false);
                yield return null;
                _done.Add("never");
            }
            finally
            {
                _done.Add("left");
            }
        }
    }

    [Fact]
    public void AFailureIsLoggedAndStopsWaiters()
    {
        var bad = _host.Run(Fail());
        var waiter = _host.Run(Say("w", bad));
        var stopsItself = _host.Run(StopAll());
        _world.Step();
        Assert.Equal("Exception: InvalidOperationException: broken", Assert.Single(_errors));
        Assert.Equal((true, false), (waiter.Done, waiter.Completed));
        Assert.Equal((true, false), (stopsItself.Done, stopsItself.Completed));
        // The waiter is ended by the failure and never gets past its step. StopAll lets its own
        // caller run on to the next yield, hence "after" before "left".
        Assert.Equal("w0, w finally, after, left", Done());

        IEnumerator Fail()
        {
            yield return null;
            throw new InvalidOperationException("broken");
        }

        IEnumerator StopAll()
        {
            try
            {
                yield return null;
                _host.StopAll();
                _done.Add("after");
                yield return null;
                _done.Add("never");
            }
            finally
            {
                _done.Add("left");
            }
        }
    }

    [Fact]
    public void AwaitComesBackToTheWorld()
    {
        // Managed thread numbers are never 0, so 0 means that the work has not come back yet.
        int thread = 0;
        async void Work()
        {
            await Task.Run(() => { });
            await Clock.Delay(0.05f);
            thread = Environment.CurrentManagedThreadId;
        }
        Work();
        // The delay runs on the world's clock, so the world is stepped while waiting. The
        // continuation must arrive on this thread, although the first await ran its task on the
        // pool.
        Beside.Wait(() => thread != 0, () => _world.Step());
        Assert.Equal(Environment.CurrentManagedThreadId, thread);
    }

    /// <summary>
    /// Gives each phase some work, including a switch to the state the object already has, so that
    /// the measurement covers these paths.
    /// </summary>
    private sealed class Busy : Behaviour
    {
        protected override void OnFrame() => Transform.Rotate(new(0, 1, 0));
        protected override void OnLateFrame() => SceneObject.SetActive(true);
        protected override void OnFixedStep() => Transform.LocalPosition += Vector3.UnitX;
    }

    private sealed class Dragged : Behaviour, IDrag
    {
        public void OnDrag(PointerEvent e) => RectTransform.AnchoredPosition += e.Delta;
    }

    [Fact]
    public void AWarmFrameAllocatesNothing()
    {
        var canvas = new SceneObject("canvas", typeof(Canvas), typeof(Raycaster), typeof(CanvasScaler));
        var list = new SceneObject("list", typeof(VerticalLayout), typeof(HitArea), typeof(Dragged));
        list.Transform.SetParent(canvas.Transform, false);
        list.Get<RectTransform>()!.SizeDelta = new(2000);
        var row = new SceneObject("row", typeof(Image), typeof(LayoutElement), typeof(RectMask));
        row.Get<Image>()!.Sprite = Sprite.White;
        row.Transform.SetParent(list.Transform, false);
        for (int i = 0; i < 20; i++)
            EngineObject.Clone(row, list.Transform);
        // Reading the quads of each graphic makes the drawing data part of the measured frame.
        _world.Paint = () =>
        {
            foreach (var item in GraphicList.Collect(_world))
                _ = item.Source.Quads;
        };
        Devices.Simulate(new Finger(0, new(200, 400), TouchPhase.Began));
        // One wait shared by all fifty routines keeps the iterators from creating a new object at
        // each turn.
        var wait = new WaitSeconds(0.02f);
        var toggled = new SceneObject("toggled", typeof(Busy));
        for (int i = 0; i < 50; i++)
        {
            var o = new SceneObject("busy", typeof(Busy), typeof(RectTransform));
            toggled.Transform.SetParent(o.Transform);
            o.Get<Busy>()!.Run(Forever());
        }
        // The first hundred frames let lists and caches grow and methods compile; the same work is
        // then measured, and counts for this thread alone.
        Frames();
        long before = GC.GetAllocatedBytesForCurrentThread();
        Frames();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void Frames()
        {
            for (int i = 0; i < 100; i++)
            {
                // Switching an object, changing a row height and moving the finger force
                // activation, layout and dragging again and again, or an idle frame would prove
                // little.
                toggled.SetActive(i % 2 == 0);
                row.Get<LayoutElement>()!.PreferredHeight = i % 9;
                Devices.Simulate(new Finger(0, new(200 + i, 400), TouchPhase.Moved));
                _world.Step();
            }
        }

        IEnumerator Forever()
        {
            while (true)
            {
                yield return wait;
                yield return null;
            }
        }
    }
}
