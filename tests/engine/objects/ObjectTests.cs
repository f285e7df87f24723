
/*
 * Checks the life of scene objects and their components: creation, activation, stepping, copying,
 * searching and destruction. Probe writes each call it receives into a shared list, and the tests
 * compare that list with the expected order after they switch objects or step the world. Messages
 * logged by the world are gathered in _errors, so a test can demand one fault or none. A test
 * assigns Probe.Heard where its record should begin, since nothing is written while it is null.
 */
namespace Engine.Tests.Objects;

public sealed class ObjectTests : IDisposable
{
    private readonly World _world = new(new(540, 960));
    private readonly List<string> _errors = [];

    public ObjectTests() => _world.Logged += (kind, text, _) => _errors.Add($"{kind}: {text}");
    public void Dispose() => _world.Dispose();

    /// <summary>Writes down what it hears.</summary>
    private class Probe : Behaviour
    {
        /// <summary>
        /// The list belongs to one thread, so tests running side by side on different threads do
        /// not mix their entries.
        /// </summary>
        [ThreadStatic] public static List<string>? Heard;

        protected override void OnCreated() => Hear("created");
        protected override void OnEnabled() => Hear("enabled");
        protected override void OnStarted() => Hear("started");
        protected override void OnFixedStep() => Hear("fixed");
        protected override void OnFrame() => Hear("frame");
        protected override void OnLateFrame() => Hear("late");
        protected override void OnDisabled() => Hear("disabled");
        protected override void OnDestroyed() => Hear("destroyed");
        protected virtual void Hear(string what) => Heard?.Add($"{SceneObject.Name} {what}");
    }

    /// <summary>
    /// Deriving from Probe makes it answer to searches for Probe as well, which the tests count on
    /// when they expect two entries or three matches.
    /// </summary>
    [FrameOrder(-10)]
    private sealed class Early : Probe;

    /// <summary>
    /// Place carries the attribute and Count does not, so a copied row keeps its reference but gets
    /// Count back from the initialiser.
    /// </summary>
    private sealed class Row
    {
        [Setting] internal Transform? Place;
        internal int Count = 1;
    }

    /// <summary>
    /// Its fields cover the cases of copying: the public field and the ones marked as settings are
    /// carried over, while the unmarked internal ones begin with their initial values in the copy.
    /// </summary>
    private sealed class Template : Behaviour
    {
        public SceneObject? Inner;
        [Setting] internal Probe? Outer;
        [Setting] internal List<Row> Rows = [];
        [Setting] internal Transform?[] Places = [];
        [Setting] internal (Transform?, int) Pair;
        internal int State = 1;
        internal List<int> Numbers = [];
        internal readonly Signal Tapped = new();
        internal string Heard = "";
        protected override void OnCreated() => Heard += "created";
    }

    [Fact]
    public void ACopyRefersToItselfAndStartsAfresh()
    {
        var outside = new SceneObject("outside", typeof(Probe));
        var root = new SceneObject("root", typeof(Template)) { Tag = "tag", Layer = 3 };
        var child = new SceneObject("child");
        child.Transform.SetParent(root.Transform, false);
        child.Transform.LocalPosition = new(1, 2, 3);
        child.SetActive(false);
        var t = root.Get<Template>()!;
        (t.Inner, t.Outer, t.Places, t.Pair) = (child, outside.Get<Probe>(), [child.Transform, outside.Transform], (child.Transform, 7));
        t.Rows.Add(new Row { Place = child.Transform, Count = 5 });
        t.State = 9;
        t.Numbers.Add(4);

        // Cloning a component copies its whole object with the children, and returns the matching
        // component of the copy.
        var copy = EngineObject.Clone(t);

        var copied = copy.Transform.Child(0);
        Assert.NotSame(child, copied.SceneObject);
        // A reference into the copied tree is turned to the copied child, while one to an object
        // outside, as in Outer, stays as it is. The same holds inside arrays, tuples and lists of
        // rows.
        Assert.Same(copied.SceneObject, copy.Inner);
        Assert.Same(t.Outer, copy.Outer);
        Assert.Equal([copied, outside.Transform], copy.Places);
        Assert.Equal((copied, 7), copy.Pair);
        Assert.Same(copied, Assert.Single(copy.Rows).Place);
        // The source held Count 5, State 9 and one number; the copy shows the initial 1, 1 and an
        // empty list.
        Assert.Equal((1, 1, 0), (copy.Rows[0].Count, copy.State, copy.Numbers.Count));
        Assert.Equal(("root", "tag", 3, true), (copy.SceneObject.Name, copy.SceneObject.Tag, copy.SceneObject.Layer, copy.SceneObject.ActiveSelf));
        Assert.Equal((false, new Vector3(1, 2, 3)), (copied.SceneObject.ActiveSelf, copied.LocalPosition));
        // The source's text was not carried over and the copy was created once, or the word would
        // stand here twice.
        Assert.Equal("created", copy.Heard);
        Assert.Same(child.Transform, t.Places[0]);
    }

    [Fact]
    public void ComponentsHearInOrder()
    {
        var heard = Probe.Heard = [];
        var parent = new SceneObject("parent");
        parent.SetActive(false);
        var child = new SceneObject("child");
        child.Transform.SetParent(parent.Transform);
        child.Add<Probe>();
        child.Add<Early>();
        // The child is active itself, but its parent is not, so its components have not been
        // created yet.
        child.SetActive(true);
        Assert.Empty(heard);

        parent.SetActive(true);
        parent.SetActive(true);
        // Both components are created before either is enabled, and the second activation of the
        // parent adds nothing.
        Assert.Equal(["child created", "child created", "child enabled", "child enabled"], heard);
        heard.Clear();

        _world.Step();
        // Both entries start with "child ", six characters that are cut off to compare the phases
        // alone.
        Assert.Equal(["started", "started", "fixed", "fixed", "frame", "frame", "late", "late"], heard.Select(h => h[6..]));
        heard.Clear();

        child.Get<Early>()!.Enabled = false;
        parent.SetActive(false);
        parent.SetActive(true);
        // Early was switched off by itself, so the parent's return enables just the other
        // component.
        Assert.Equal(["child disabled", "child disabled", "child enabled"], heard);
        heard.Clear();

        EngineObject.Destroy(parent);
        // A second request before the object is gone must not destroy it twice.
        EngineObject.Destroy(parent);
        Assert.True(parent != null && child != null);
        _world.Step();
        // Destruction waits for the end of the step, so the enabled component runs one more round.
        // The disabled one hears its destruction but no further disabling.
        Assert.Equal(["child fixed", "child frame", "child late", "child disabled", "child destroyed", "child destroyed"], heard);
        // The variables still hold references; comparison with null reports that the objects were
        // destroyed. Reading a position or switching such an object off afterwards must raise and
        // log nothing.
        Assert.True(parent == null && child == null);
        Assert.Equal(Vector3.Zero, child!.Transform!.Position);
        child.SetActive(false);
        Assert.Empty(_errors);
    }

    /// <summary>
    /// Detaches its first child while its own object is being destroyed, which must keep that child
    /// out of the destruction.
    /// </summary>
    private sealed class Saver : Behaviour
    {
        protected override void OnDestroyed() => Transform.First().SetParent(null);
    }

    [Fact]
    public void WhatIsTakenAwayInTimeOutlivesItsParent()
    {
        var parent = new SceneObject("parent", typeof(Saver));
        var child = new SceneObject("child", typeof(Probe));
        child.Transform.SetParent(parent.Transform);
        EngineObject.DestroyNow(parent);
        Assert.True(parent == null && child != null);

        var heard = Probe.Heard = [];
        child.SetActive(false);
        child.SetActive(true);
        _world.Step();
        Assert.Equal(["child disabled", "child enabled", "child started", "child fixed", "child frame", "child late"], heard);
    }

    [Fact]
    public void LowerOrdersRunFirst()
    {
        var order = new List<string>();
        var late = new SceneObject("late", typeof(Probe));
        var early = new SceneObject("early", typeof(Early));
        // Recording begins after both objects exist, so the list holds the phases of the step
        // alone. The later one was created first, so order of creation would give the opposite
        // result.
        Probe.Heard = order;
        _world.Step();
        Assert.Equal(["early started", "late started", "early fixed", "late fixed", "early frame", "late frame", "early late", "late late"], order);
        Assert.True(early != null && late != null);
    }

    [Fact]
    public void DestroyedNowOrDetachedIsGoneAtOnce()
    {
        var parent = new SceneObject("parent").Transform;
        var children = Enumerable.Range(0, 3).Select(i => new SceneObject($"{i}").Transform).ToList();
        children.ForEach(c => c.SetParent(parent));

        // Plain destruction leaves the child in place until the step, hence still three children;
        // detaching or destroying at once removes it from the parent immediately.
        EngineObject.Destroy(children[0].SceneObject);
        Assert.Equal(3, parent.ChildCount);
        children[0].SetParent(null);
        EngineObject.DestroyNow(children[1].SceneObject);
        Assert.Equal([children[2]], parent);

        EngineObject.Destroy(children[2].SceneObject, 0.5f);
        _world.Step();
        Assert.Equal((true, false), (children[0] == null, children[2] == null));
        // The first step is shorter than the half second of delay, and this one carries the clock
        // past it.
        _world.Step(0.5f);
        Assert.Equal(0, parent.ChildCount);
    }

    [Fact]
    public void ObjectsAreFoundByNamePathAndTypeIfActive()
    {
        var a = new SceneObject("a", typeof(Probe));
        var b = new SceneObject("b", typeof(Early));
        var c = new SceneObject("c", typeof(Probe)) { Tag = "t" };
        b.Transform.SetParent(a.Transform);
        c.Transform.SetParent(b.Transform);

        // A path may begin at any level, as "b/c" does, but a leading slash demands a root, and
        // "a/c" fails because it leaves out a level.
        Assert.Equal([c, c, c, null, null], new[] { "c", "a/b/c", "b/c", "/b/c", "a/c" }.Select(SceneObject.Find));
        Assert.Equal([c], SceneObject.FindTagged("t"));
        Assert.Equal([a, b, c], a.GetInChildren<Probe>().Select(p => p.SceneObject));
        Assert.Same(b, c.GetInParents<Early>()!.SceneObject);
        b.SetActive(false);
        Assert.Null(SceneObject.Find("c"));
        // Switching b off also takes c out of the hierarchy, so one probe is left unless inactive
        // ones are asked for.
        Assert.Equal([1, 3], new[] { SceneObject.FindAll<Probe>().Length, SceneObject.FindAll<Probe>(true).Length });
        Assert.Null(c.GetInParents<Early>());
    }

    [Fact]
    public void TemplatesHearNothingButCanBeReadAndCopied()
    {
        var heard = Probe.Heard = [];
        _world.BuildInto = _world.Templates;
        var template = new SceneObject("t", typeof(Probe));
        // The target must be reset before cloning, so that the copy is built in the running world
        // and comes alive.
        _world.BuildInto = null;
        _world.Step();
        Assert.Empty(heard);
        Assert.Single(template.GetInChildren<Probe>());
        Assert.Empty(SceneObject.FindAll<Probe>(true));

        var copy = EngineObject.Clone(template);
        Assert.Equal(["t created", "t enabled"], heard);
        Assert.True(copy.ActiveInHierarchy);
    }

    [Fact]
    public void AFaultInOneComponentReachesTheLogAndNotTheOthers()
    {
        var heard = Probe.Heard = [];
        // The faulty object is created first, so its exception comes before the other's turn in
        // the frame, and that turn must still follow.
        new SceneObject("bad", typeof(Faulty));
        new SceneObject("good", typeof(Probe));
        _world.Step();
        Assert.Equal("Exception: InvalidOperationException: broken", Assert.Single(_errors));
        Assert.Contains("good frame", heard);
    }

    private sealed class Faulty : Behaviour
    {
        protected override void OnFrame() => throw new InvalidOperationException("broken");
    }
}
