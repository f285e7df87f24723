namespace Engine;

/// <summary>
/// The scene objects, clock and frame of one thread. A frame reads devices, runs fixed steps, frame updates, routines and whatever
/// animates, late updates, destroys what is due, lays out, and ends with the routines that wait for its end.
/// </summary>
public sealed class World : IDisposable
{
    [ThreadStatic] static World? current;
    static readonly AsyncLocal<World?> Flowing = new();

    readonly FrameList[] lists = new FrameList[(int)Phase.Count];
    readonly List<IPhased>[] phased = new List<IPhased>[(int)Phase.Count];
    readonly List<Routine> routines = [];
    readonly List<(EngineObject Object, double Due)> doomed = [];
    readonly Stack<List<SceneObject>> spare = new();
    readonly List<(LogKind, string, string)> foreignLogs = [];
    readonly List<(double Due, TaskCompletionSource Done)> delays = [];
    readonly Signal beforeRender = new(), frameEnded = new(), quitting = new(), lowMemory = new();
    readonly SteppedTime ownTime = new();
    readonly MainThread mainThread = new();
    readonly SynchronizationContext? contextBefore = SynchronizationContext.Current;
    readonly int thread = Environment.CurrentManagedThreadId;
    List<Behaviour> starting = [], startingNow = [];
    LiveLists?[] live = [];
    object?[] parts = [];
    double sinceFixedStep;
    volatile bool hasForeignLogs;
    bool stepping, logging, quitRequested, disposed;

    public World(Vector2 screenSize)
    {
        if (current is not null)
            throw new InvalidOperationException("This thread has a world already: dispose of it first.");
        ScreenSize = screenSize;
        for (int i = 0; i < lists.Length; i++)
        {
            lists[i] = new FrameList((Phase)i);
            phased[i] = [];
        }
        Device = ownTime;
        ActiveScene = new Scene("", "");
        Scenes.Add(ActiveScene);
        current = this;
        Flowing.Value = this;
        SynchronizationContext.SetSynchronizationContext(mainThread);
        Part<PointerState>();
    }

    public static World Current => current ?? throw new InvalidOperationException("This thread has no world.");
    internal static World? CurrentOrNone => current;

    /// <summary>Also that of the thread which started the work that runs here.</summary>
    public static World? Nearest => current ?? (Flowing.Value is { disposed: false } world ? world : null);

    internal Vector2 ScreenSize { get; set; }

    // Time, which Clock shows.
    internal float Held, TimeScale = 1, FixedStep = 1 / 60f, Delta, SmoothDelta, RealDelta;
    internal double Now, RealNow;
    internal int Frame;
    internal TimeProvider Device;

    // When the wait that is being asked began.
    internal double WaitsSince, WaitsSinceReal;
    internal bool AtFrameEnd { get; private set; }

    // Every object without a parent stands in one of these.
    internal readonly List<Scene> Scenes = [];
    internal readonly Scene Kept = new("", "") { Hidden = true }, Templates = new("", "") { Hidden = true, Inert = true };
    internal Scene ActiveScene;

    /// <summary>Where new objects appear instead of the active scene: <see cref="Templates"/>, around code that builds one.</summary>
    internal Scene? BuildInto;
    internal Scene HomeOfNew => BuildInto ?? ActiveScene;

    /// <summary>Draws the frame, between layout and its end.</summary>
    internal Action? Paint;

    /// <summary>A frame is under way.</summary>
    internal bool Stepping => stepping;

    internal bool HasQuit { get; private set; }
    internal int ExitCode { get; private set; }

    public event Action BeforeRender { add => beforeRender.Add(value); remove => beforeRender.Remove(value); }
    public event Action FrameEnded { add => frameEnded.Add(value); remove => frameEnded.Remove(value); }
    public event Action Quitting { add => quitting.Add(value); remove => quitting.Remove(value); }
    public event Action LowMemory { add => lowMemory.Add(value); remove => lowMemory.Remove(value); }

    /// <summary>Kind, text, stack trace.</summary>
    public event Action<LogKind, string, string>? Logged;

    /// <summary>One whole frame. Without a window it also moves real time and the device's clock.</summary>
    public void Step(float seconds = 1 / 60f) => Step(seconds, seconds);

    /// <summary>For the window, which limits what the game sees of a long pause.</summary>
    internal void Step(float seconds, double realSeconds)
    {
        ObjectDisposedException.ThrowIf(disposed, this);
        if (stepping)
            throw new InvalidOperationException("A frame is under way.");
        if (HasQuit)
            return;
        stepping = true;
        // Whoever set another one meanwhile, as test programs do, would wait for the end of all that is asked of a server here.
        SynchronizationContext.SetSynchronizationContext(mainThread);
        try
        {
            MoveTime(seconds, realSeconds);
            Run(Phase.Devices);
            Run(Phase.Pointer);
            RunFixedSteps();
            StartDue();
            PassForeignLogs();
            mainThread.Run();
            Run(Phase.Frame);
            RunRoutines();
            for (var phase = Phase.Tweens; phase <= Phase.Scroll; phase++)
                Run(phase);
            StartDue();
            Run(Phase.LateFrame);
            DestroyDue();
            Part<SceneLoads>().Step();
            beforeRender.SendToAll();
            Run(Phase.Layout);
            Paint?.Invoke();
            frameEnded.SendToAll();
            EndFrame();
        }
        finally
        {
            AtFrameEnd = stepping = false;
        }
        if (quitRequested)
            QuitNow();
    }

    /// <summary>
    /// Runs steps that wait for something beside the game. They go on in this world's next frames, and nobody else waits for them: a test does for all that
    /// comes back to itself.
    /// </summary>
    public void Begin(Func<Task> steps)
    {
        var before = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(mainThread);
        _ = RunToEnd();
        SynchronizationContext.SetSynchronizationContext(before);

        async Task RunToEnd()
        {
            try
            {
                await steps();
            }
            catch (Exception e)
            {
                Engine.Log.Exception(e);
            }
        }
    }

    /// <summary>Says whether the player has to answer first.</summary>
    public Func<bool>? AskBeforeClosing { get; set; }

    /// <summary>The player closes the window.</summary>
    public void Close()
    {
        if (AskBeforeClosing?.Invoke() != true)
            Quit();
    }

    /// <summary>At the end of the frame that is under way, or now.</summary>
    public void Quit(int code = 0)
    {
        if (HasQuit || quitRequested)
            return;
        ExitCode = code;
        quitRequested = true;
        if (!stepping)
            QuitNow();
    }

    /// <summary>Destroys everything.</summary>
    public void Dispose()
    {
        if (disposed)
            return;
        stepping = false;
        foreach (var scene in (Scene[])[.. Scenes, Kept, Templates])
            // Some make new objects while they are destroyed; the limit is for those that never stop.
            for (int left = scene.Objects.Count * 2 + 100; left > 0 && scene.Objects.Count > 0; left--)
                EngineObject.DestroyNow(scene.Objects[^1]);
        foreach (var part in parts)
            (part as IDisposable)?.Dispose();
        PassForeignLogs();
        disposed = true;
        lock (delays)
            foreach (var (_, done) in delays)
                done.TrySetCanceled();
        if (current == this)
            current = null;
        if (SynchronizationContext.Current == mainThread)
            SynchronizationContext.SetSynchronizationContext(contextBefore);
    }

    /// <summary>The one object of this class that the world keeps, made on first use. Static classes keep their state in it.</summary>
    internal T Part<T>() where T : class, new()
    {
        int index = PartIndex<T>.Value;
        if (index < parts.Length && parts[index] is { } known)
            return (T)known;
        if (index >= parts.Length)
            Array.Resize(ref parts, index + 8);
        var part = new T();
        parts[index] = part;
        if (part is IPhased p)
            phased[(int)p.Phase].Add(p);
        return part;
    }

    /// <summary>The enabled components of a class marked <see cref="ListedAttribute"/>.</summary>
    internal List<T> Live<T>() where T : Behaviour => ((LiveList<T>)LiveAt(LiveLists.Of<T>.Index)).Items;

    internal void Tell(Notice notice, bool on = false)
    {
        foreach (var o in SceneObject.FindAll<Behaviour>())
            o.Tell(notice, on);
    }

    internal void RaiseLowMemory() => lowMemory.SendToAll();

    internal IEnumerable<Scene> Standing() => [.. Scenes.Where(s => !s.Inert), Kept];

    internal SceneObject? First(Predicate<SceneObject> test)
    {
        foreach (var scene in Standing())
            foreach (var root in scene.Objects)
                if (root.First(test) is { } found)
                    return found;
        return null;
    }

    internal void Log(LogKind kind, string text, string stack)
    {
        if (Environment.CurrentManagedThreadId != thread && current != this)
        {
            lock (foreignLogs)
            {
                foreignLogs.Add((kind, text, stack));
                hasForeignLogs = true;
            }
            return;
        }
        // A listener that logs would call itself.
        if (Logged is null || logging)
        {
            Engine.Log.Print(kind, text, stack);
            return;
        }
        logging = true;
        try
        {
            Logged(kind, text, stack);
        }
        finally
        {
            logging = false;
        }
    }

    internal Task Delay(float realSeconds)
    {
        if (realSeconds <= 0)
            return Task.CompletedTask;
        var done = new TaskCompletionSource();
        lock (delays)
            delays.Add((RealNow + realSeconds, done));
        return done.Task;
    }

    internal void Enlist(Behaviour b)
    {
        for (int phases = b.Class.Phases; phases != 0; phases &= phases - 1)
            lists[BitOperations.TrailingZeroCount(phases)].Add(b);
        foreach (int index in b.Class.Lists)
            LiveAt(index).Add(b);
        if (b.Started || b.StartPending)
            return;
        b.StartPending = true;
        starting.Add(b);
    }

    internal void Delist(Behaviour b)
    {
        for (int phases = b.Class.Phases; phases != 0; phases &= phases - 1)
            lists[BitOperations.TrailingZeroCount(phases)].Left();
        foreach (int index in b.Class.Lists)
            LiveAt(index).Left();
    }

    internal void DestroyLater(EngineObject o, float delay) => doomed.Add((o, delay <= 0 ? 0 : Now + delay));

    /// <summary>An empty list, to be given back: changes of the tree nest.</summary>
    internal List<SceneObject> Rent() => spare.TryPop(out var list) ? list : [];

    internal void Return(List<SceneObject> list)
    {
        list.Clear();
        spare.Push(list);
    }

    internal void Start(Routine routine)
    {
        routine.Owner.SceneObject.Routines++;
        routines.Add(routine);   // first, so that it ends with its object even in its first step
        routine.Advance(this);
    }

    internal void StopRoutines(SceneObject o, Behaviour? owner = null)
    {
        if (o.Routines == 0)
            return;
        for (int i = 0; i < routines.Count; i++)
            if (owner is null ? ReferenceEquals(routines[i].Owner.SceneObject, o) : ReferenceEquals(routines[i].Owner, owner))
                routines[i].Stop();
    }

    LiveLists LiveAt(int index)
    {
        if (index >= live.Length)
            Array.Resize(ref live, index + 8);
        return live[index] ??= LiveLists.Make(index);
    }

    /// <summary>Of the time that is held; the rest lets things drift on instead of freezing.</summary>
    const float HeldShare = 0.94f;

    void MoveTime(float seconds, double realSeconds)
    {
        Frame++;
        Delta = seconds * TimeScale;
        if (Held > 0)
        {
            var held = MathF.Min(Held, Delta);
            (Held, Delta) = (Held - held, Delta - held * HeldShare);
        }
        Now += Delta;
        SmoothDelta = Frame == 1 ? Delta : SmoothDelta + (Delta - SmoothDelta) * 0.2f;
        RealDelta = (float)realSeconds;
        RealNow += realSeconds;
        ownTime.Move(realSeconds);
        lock (delays)
            for (int i = 0; i < delays.Count; i++)
                if (delays[i].Due <= RealNow + 1e-6)
                {
                    var done = delays[i].Done;
                    delays.RemoveAt(i--);
                    mainThread.Post(static d => ((TaskCompletionSource)d!).TrySetResult(), done);
                }
    }

    void RunFixedSteps()
    {
        sinceFixedStep += Delta;
        float frameDelta = Delta;
        // Lengths are not exact in binary: two half steps must make a whole one.
        while (FixedStep > 0 && sinceFixedStep >= FixedStep * 0.999)
        {
            sinceFixedStep -= FixedStep;
            Delta = FixedStep;
            StartDue();
            Run(Phase.FixedStep);
        }
        Delta = frameDelta;
    }

    void Run(Phase phase)
    {
        var own = phased[(int)phase];
        for (int i = 0; i < own.Count; i++)
        {
            try
            {
                own[i].Step();
            }
            catch (Exception e)
            {
                Engine.Log.Exception(e);
            }
        }
        lists[(int)phase].Run();
    }

    void StartDue()
    {
        while (starting.Count > 0)
        {
            (starting, startingNow) = (startingNow, starting);
            SortByOrder(startingNow);
            foreach (var b in startingNow)
            {
                b.StartPending = false;
                if (b.Live)
                    b.CallStarted();
            }
            startingNow.Clear();
        }
    }

    /// <summary>Keeps the order of equals, and is quick where nearly all are equal.</summary>
    static void SortByOrder(List<Behaviour> list)
    {
        for (int i = 1; i < list.Count; i++)
        {
            var b = list[i];
            int at = i;
            for (; at > 0 && list[at - 1].Class.Order > b.Class.Order; at--)
                list[at] = list[at - 1];
            list[at] = b;
        }
    }

    void RunRoutines()
    {
        int kept = 0, count = routines.Count;
        for (int i = 0; i < count; i++)
            routines[i].Resume(this);
        for (int i = 0; i < routines.Count; i++)
            if (!routines[i].Done)
                routines[kept++] = routines[i];
        routines.RemoveRange(kept, routines.Count - kept);
    }

    void DestroyDue()
    {
        int kept = 0;
        for (int i = 0; i < doomed.Count; i++)
            if (doomed[i].Due <= Now)
                EngineObject.DestroyNow(doomed[i].Object);
            else
                doomed[kept++] = doomed[i];
        doomed.RemoveRange(kept, doomed.Count - kept);
    }

    void EndFrame()
    {
        AtFrameEnd = true;
        for (int i = 0; i < routines.Count; i++)
            routines[i].ResumeAtEnd(this);
    }

    void PassForeignLogs()
    {
        if (!hasForeignLogs)
            return;
        (LogKind, string, string)[] logs;
        lock (foreignLogs)
        {
            logs = [.. foreignLogs];
            foreignLogs.Clear();
            hasForeignLogs = false;
        }
        foreach (var (kind, text, stack) in logs)
            Log(kind, text, stack);
    }

    void QuitNow()
    {
        HasQuit = true;
        quitting.SendToAll();
        Tell(Notice.Quit);
    }

    static class PartIndex
    {
        public static int Last = -1;
    }

    static class PartIndex<T>
    {
        public static readonly int Value = Interlocked.Increment(ref PartIndex.Last);
    }
}

/// <summary>A part of the world that runs in each frame, before the components of its phase.</summary>
interface IPhased
{
    Phase Phase { get; }
    void Step();
}
