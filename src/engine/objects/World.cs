namespace Engine;

/// <summary>
/// The scene objects, clock and frame of one thread. A frame reads the devices, runs fixed steps, frame updates, routines, animations and late updates, destroys what is due, computes the layout, and ends with the routines that wait for the end of the frame.
/// </summary>
public sealed class World : IDisposable
{
    [ThreadStatic] private static World? _current;
    private static readonly AsyncLocal<Origin?> _flowing = new();

    private readonly FrameList[] _lists = new FrameList[(int)Phase.Count];
    private readonly List<IPhased>[] _phased = new List<IPhased>[(int)Phase.Count];
    private readonly List<Routine> _routines = [];
    private readonly List<(EngineObject Object, double Due)> _doomed = [];
    private readonly Stack<List<SceneObject>> _spare = new();
    private readonly List<(LogKind Kind, string Text, string Stack, bool IsAnswer)> _laterLogs = [];
    private readonly List<(double Due, TaskCompletionSource Done)> _delays = [];
    private readonly Signal _beforeRender = new(), _frameEnded = new(), _quitting = new(), _lowMemory = new();
    private readonly SteppedTime _ownTime = new();
    private readonly MainThread _mainThread = new();
    private readonly Origin _origin;
    private readonly SynchronizationContext? _contextBefore = SynchronizationContext.Current;
    private readonly int _thread = Environment.CurrentManagedThreadId;
    private List<Behaviour> _starting = [], _startingNow = [];
    private LiveLists?[] _live = [];
    private object?[] _parts = [];
    private double _sinceFixedStep;
    private volatile bool _hasLaterLogs;
    private bool _stepping, _logging, _logsAnswer, _quitRequested, _disposed;

    public World(Vector2 screenSize)
    {
        if (_current is not null)
            throw new InvalidOperationException("This thread has a world already: dispose of it first.");
        ScreenSize = screenSize;
        for (int i = 0; i < _lists.Length; i++)
        {
            _lists[i] = new FrameList((Phase)i);
            _phased[i] = [];
        }
        Device = _ownTime;
        ActiveScene = new Scene("", "");
        Scenes.Add(ActiveScene);
        _current = this;
        _flowing.Value = _origin = new() { World = this };
        SynchronizationContext.SetSynchronizationContext(_mainThread);
        Part<PointerState>();
    }

    public static World Current => _current ?? throw new InvalidOperationException("This thread has no world.");
    internal static World? CurrentOrNone => _current;

    /// <summary>The current world or, for work on another thread, the world that started it.</summary>
    public static World? Nearest => _current ?? _flowing.Value?.World;

    internal Vector2 ScreenSize { get; set; }

    // The values that <see cref="Clock"/> shows.
    internal float Held, TimeScale = 1, FixedStep = 1 / 60f, Delta, SmoothDelta, RealDelta;
    internal double Now, RealNow;
    internal int Frame;
    internal TimeProvider Device;

    // When the wait that is being asked began, in game time and in real time.
    internal double WaitsSince, WaitsSinceReal;
    internal bool AtFrameEnd { get; private set; }

    // The loaded scenes. Every object without a parent belongs to one of them or to the two below.
    internal readonly List<Scene> Scenes = [];
    internal readonly Scene Kept = new("", "") { Hidden = true }, Templates = new("", "") { Hidden = true, Inert = true };
    internal Scene ActiveScene;

    /// <summary>Takes new objects in place of the active scene, while code builds a template.</summary>
    internal Scene? BuildInto;
    internal Scene HomeOfNew => BuildInto ?? ActiveScene;

    /// <summary>Draws the frame, after the layout and before the frame ends.</summary>
    internal Action? Paint;

    /// <summary>Whether a frame is running.</summary>
    internal bool Stepping => _stepping;

    internal bool HasQuit { get; private set; }
    internal int ExitCode { get; private set; }

    public event Action BeforeRender { add => _beforeRender.Add(value); remove => _beforeRender.Remove(value); }
    public event Action FrameEnded { add => _frameEnded.Add(value); remove => _frameEnded.Remove(value); }
    public event Action Quitting { add => _quitting.Add(value); remove => _quitting.Remove(value); }
    public event Action LowMemory { add => _lowMemory.Add(value); remove => _lowMemory.Remove(value); }

    /// <summary>Raised for each message, with its kind, text and stack trace.</summary>
    public event Action<LogKind, string, string>? Logged;

    /// <summary>Runs one whole frame. Without a window it also moves real time and the device's clock.</summary>
    public void Step(float seconds = 1 / 60f) => Step(seconds, seconds);

    /// <summary>Runs a frame for the window, which limits how much of a long pause the game notices.</summary>
    internal void Step(float seconds, double realSeconds)
    {
        ObjectDisposedException.ThrowIf(_disposed, this);
        if (_stepping)
            throw new InvalidOperationException("A frame is under way.");
        if (HasQuit)
            return;
        _stepping = true;
        // The context is set anew in each frame, because test programs replace it by their own, which waits for everything that is asked of a server here.
        SynchronizationContext.SetSynchronizationContext(_mainThread);
        try
        {
            MoveTime(seconds, realSeconds);
            Run(Phase.Devices);
            Run(Phase.Pointer);
            RunFixedSteps();
            StartDue();
            PassLaterLogs();
            _mainThread.Run();
            Run(Phase.Frame);
            RunRoutines();
            for (var phase = Phase.Tweens; phase <= Phase.Scroll; phase++)
                Run(phase);
            StartDue();
            Run(Phase.LateFrame);
            DestroyDue();
            Part<SceneLoads>().Step();
            _beforeRender.SendToAll();
            Run(Phase.Layout);
            Paint?.Invoke();
            _frameEnded.SendToAll();
            EndFrame();
        }
        finally
        {
            AtFrameEnd = _stepping = false;
        }
        if (_quitRequested)
            QuitNow();
    }

    /// <summary>
    /// Starts work that waits for something outside the game. It continues in this world's next frames. Test programs, which otherwise wait for all pending work, do not wait for it.
    /// </summary>
    public void Begin(Func<Task> steps)
    {
        var before = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(_mainThread);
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

    /// <summary>Asked when the player closes the window: whether he has to answer a question first.</summary>
    public Func<bool>? AskBeforeClosing { get; set; }

    /// <summary>Called when the player closes the window.</summary>
    public void Close()
    {
        try
        {
            if (AskBeforeClosing?.Invoke() == true)
                return;
        }
        catch (Exception e)
        {
            // When the question fails, the game closes without it.
            Engine.Log.Exception(e);
        }
        Quit();
    }

    /// <summary>Sets the clock to 0 for the next scene, so that the scene runs in the same way whatever came before. No routine may be waiting.</summary>
    public void RestartClock() => (Now, RealNow, Held, SmoothDelta, _sinceFixedStep) = (0, 0, 0, 0, 0);

    /// <summary>Ends the game after the current frame or, between frames, at once.</summary>
    public void Quit(int code = 0)
    {
        if (HasQuit || _quitRequested)
            return;
        ExitCode = code;
        _quitRequested = true;
        if (!_stepping)
            QuitNow();
    }

    /// <summary>Ends the world and destroys all its objects.</summary>
    public void Dispose()
    {
        if (_disposed)
            return;
        _stepping = false;
        foreach (var scene in (Scene[])[.. Scenes, Kept, Templates])
            // Some objects make new ones while they are destroyed; the limit stops those that would never end.
            for (int left = scene.Objects.Count * 2 + 100; left > 0 && scene.Objects.Count > 0; left--)
                EngineObject.DestroyNow(scene.Objects[^1]);
        foreach (var part in _parts)
            (part as IDisposable)?.Dispose();
        PassLaterLogs();
        // Passes on messages that came while objects were destroyed.
        PassLaterLogs();
        _disposed = true;
        _origin.World = null;
        lock (_delays)
            foreach (var (_, done) in _delays)
                done.TrySetCanceled();
        if (_current == this)
            _current = null;
        if (SynchronizationContext.Current == _mainThread)
            SynchronizationContext.SetSynchronizationContext(_contextBefore);
    }

    /// <summary>The one object of a class that the world keeps; it is made when it is first asked for. Static classes keep their state in such objects.</summary>
    internal T Part<T>() where T : class, new()
    {
        int index = PartIndex<T>.Value;
        if (index < _parts.Length && _parts[index] is { } known)
            return (T)known;
        if (index >= _parts.Length)
            Array.Resize(ref _parts, index + 8);
        var part = new T();
        _parts[index] = part;
        if (part is IPhased p)
            _phased[(int)p.Phase].Add(p);
        return part;
    }

    /// <summary>The enabled components of a class marked <see cref="ListedAttribute"/>.</summary>
    internal List<T> Live<T>() where T : Behaviour => ((LiveList<T>)LiveAt(LiveLists.Of<T>.Index)).Items;

    internal void Tell(Notice notice, bool on = false)
    {
        foreach (var o in SceneObject.FindAll<Behaviour>())
            o.Tell(notice, on);
    }

    internal void RaiseLowMemory() => _lowMemory.SendToAll();

    internal IEnumerable<Scene> Standing() => [.. Scenes.Where(s => !s.Inert), Kept];

    internal SceneObject? First(Predicate<SceneObject> test)
    {
        foreach (var scene in Standing())
            foreach (var root in scene.Objects)
                if (root.First(test) is { } found)
                    return found;
        return null;
    }

    /// <param name="isAnswer">Whether a listener has written the message while it handled another one.</param>
    internal void Log(LogKind kind, string text, string stack, bool isAnswer = false)
    {
        if (Environment.CurrentManagedThreadId != _thread && _current != this)
        {
            LogLater(kind, text, stack, isAnswer: false);
            return;
        }
        // A listener that writes a message would call itself without end. So its message comes later, and messages written in answer to that one are dropped.
        if (_logging && !_logsAnswer)
        {
            LogLater(kind, text, stack, isAnswer: true);
            return;
        }
        if (Logged is null || _logging)
        {
            Engine.Log.Print(kind, text, stack);
            return;
        }
        (_logging, _logsAnswer) = (true, isAnswer);
        try
        {
            Logged(kind, text, stack);
        }
        finally
        {
            _logging = false;
        }
    }

    internal Task Delay(float realSeconds)
    {
        if (realSeconds <= 0)
            return Task.CompletedTask;
        var done = new TaskCompletionSource();
        lock (_delays)
            _delays.Add((RealNow + realSeconds, done));
        return done.Task;
    }

    internal void Enlist(Behaviour b)
    {
        for (int phases = b.Class.Phases; phases != 0; phases &= phases - 1)
            _lists[BitOperations.TrailingZeroCount(phases)].Add(b);
        foreach (int index in b.Class.Lists)
            LiveAt(index).Add(b);
        if (b.Started || b.StartPending)
            return;
        b.StartPending = true;
        _starting.Add(b);
    }

    internal void Delist(Behaviour b)
    {
        for (int phases = b.Class.Phases; phases != 0; phases &= phases - 1)
            _lists[BitOperations.TrailingZeroCount(phases)].Left();
        foreach (int index in b.Class.Lists)
            LiveAt(index).Left();
    }

    internal void DestroyLater(EngineObject o, float delay) => _doomed.Add((o, delay <= 0 ? 0 : Now + delay));

    /// <summary>An empty list for short use, to be given back afterwards. There may be several, because changes of the tree nest.</summary>
    internal List<SceneObject> Rent() => _spare.TryPop(out var list) ? list : [];

    internal void Return(List<SceneObject> list)
    {
        list.Clear();
        _spare.Push(list);
    }

    internal void Start(Routine routine)
    {
        routine.Owner.SceneObject.Routines++;
        _routines.Add(routine);   // first, so that it ends with its object even in its first step
        routine.Advance(this);
    }

    internal void StopRoutines(SceneObject o, Behaviour? owner = null)
    {
        if (o.Routines == 0)
            return;
        for (int i = 0; i < _routines.Count; i++)
            if (owner is null ? ReferenceEquals(_routines[i].Owner.SceneObject, o) : ReferenceEquals(_routines[i].Owner, owner))
                _routines[i].Stop();
    }

    private LiveLists LiveAt(int index)
    {
        if (index >= _live.Length)
            Array.Resize(ref _live, index + 8);
        return _live[index] ??= LiveLists.Make(index);
    }

    /// <summary>How much slower the game runs while it is held: it drifts on instead of freezing.</summary>
    private const float HeldShare = 0.94f;

    private void MoveTime(float seconds, double realSeconds)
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
        _ownTime.Move(realSeconds);
        lock (_delays)
            for (int i = 0; i < _delays.Count; i++)
                if (_delays[i].Due <= RealNow + 1e-6)
                {
                    var done = _delays[i].Done;
                    _delays.RemoveAt(i--);
                    _mainThread.Post(static d => ((TaskCompletionSource)d!).TrySetResult(), done);
                }
    }

    private void RunFixedSteps()
    {
        _sinceFixedStep += Delta;
        float frameDelta = Delta;
        // Frame lengths are not exact in binary: two half steps must still make a whole one.
        while (FixedStep > 0 && _sinceFixedStep >= FixedStep * 0.999)
        {
            _sinceFixedStep -= FixedStep;
            Delta = FixedStep;
            StartDue();
            Run(Phase.FixedStep);
        }
        Delta = frameDelta;
    }

    private void Run(Phase phase)
    {
        var own = _phased[(int)phase];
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
        _lists[(int)phase].Run();
    }

    private void StartDue()
    {
        while (_starting.Count > 0)
        {
            (_starting, _startingNow) = (_startingNow, _starting);
            SortByOrder(_startingNow);
            foreach (var b in _startingNow)
            {
                b.StartPending = false;
                if (b.Live)
                    b.CallStarted();
            }
            _startingNow.Clear();
        }
    }

    /// <summary>Sorts by frame order. Equal ones keep their places, and a nearly sorted list takes no time.</summary>
    private static void SortByOrder(List<Behaviour> list)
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

    private void RunRoutines()
    {
        int kept = 0, count = _routines.Count;
        for (int i = 0; i < count; i++)
            _routines[i].Resume(this);
        for (int i = 0; i < _routines.Count; i++)
            if (!_routines[i].Done)
                _routines[kept++] = _routines[i];
        _routines.RemoveRange(kept, _routines.Count - kept);
    }

    private void DestroyDue()
    {
        int kept = 0;
        for (int i = 0; i < _doomed.Count; i++)
            if (_doomed[i].Due <= Now)
                EngineObject.DestroyNow(_doomed[i].Object);
            else
                _doomed[kept++] = _doomed[i];
        _doomed.RemoveRange(kept, _doomed.Count - kept);
    }

    private void EndFrame()
    {
        AtFrameEnd = true;
        for (int i = 0; i < _routines.Count; i++)
            _routines[i].ResumeAtEnd(this);
    }

    private void LogLater(LogKind kind, string text, string stack, bool isAnswer)
    {
        lock (_laterLogs)
        {
            _laterLogs.Add((kind, text, stack, isAnswer));
            _hasLaterLogs = true;
        }
    }

    private void PassLaterLogs()
    {
        if (!_hasLaterLogs)
            return;
        (LogKind, string, string, bool)[] logs;
        lock (_laterLogs)
        {
            logs = [.. _laterLogs];
            _laterLogs.Clear();
            _hasLaterLogs = false;
        }
        foreach (var (kind, text, stack, isAnswer) in logs)
            Log(kind, text, stack, isAnswer);
    }

    private void QuitNow()
    {
        HasQuit = true;
        _quitting.SendToAll();
        Tell(Notice.Quit);
    }

    /// <summary>Refers to a world from work that runs beside the game, such as requests to a server. That work can outlast the world and must not keep it in memory.</summary>
    private sealed class Origin
    {
        public volatile World? World;
    }

    private static class PartIndex
    {
        public static int Last = -1;
    }

    private static class PartIndex<T>
    {
        public static readonly int Value = Interlocked.Increment(ref PartIndex.Last);
    }
}

/// <summary>A part of the world that runs in each frame, before the components of its phase.</summary>
internal interface IPhased
{
    Phase Phase { get; }
    void Step();
}
