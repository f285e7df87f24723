namespace Engine;

/// <summary>Changes something over time. A tween starts when it is created, unless it is put into a chain or flow. When its target is destroyed, it ends without the done callback.</summary>
public class Tween
{
    private readonly float _seconds;
    private Action<Tween>? _updated;
    private Action? _done;
    private bool _begun, _listed;

    internal Tween(float seconds)
    {
        _seconds = Math.Max(0, seconds);
        (Running, _listed) = (true, true);
        PerWorld<Tweens>.Current.All.Add(this);
    }

    public static Tween To<T>(EngineObject target, Func<T> get, Action<T> set, T end, float seconds, Ease ease = Ease.Linear, bool relative = false)
        where T : struct => new ValueTween<T>(target, get, set, end, seconds, relative) { Ease = ease };

    /// <summary>Moves the transform along the path at an even pace.</summary>
    public static Tween Along(Transform t, SplinePath path, float seconds, bool faceAhead = false) => new PathTween(t, path, seconds, faceAhead);
    public static Tween Pause(float seconds) => new(seconds);

    /// <summary>Runs tweens one after the other.</summary>
    public static Tween Chain(params IEnumerable<Tween> steps)
    {
        List<(float, Tween)> parts = [];
        var start = 0f;
        foreach (var step in steps)
        {
            parts.Add((start, step));
            start += step.Duration;
        }
        return new TweenGroup(parts);
    }

    /// <summary>Runs tweens side by side, each from its own start time.</summary>
    public static Tween Flow(params IEnumerable<(float Start, Tween Tween)> parts) => new TweenGroup([.. parts]);

    public Ease Ease { get; set; }

    /// <summary>A curve over the times 0 to 1 that replaces <see cref="Ease"/>.</summary>
    public Curve? Curve { get; set; }

    /// <summary>How often the tween runs; below 0 without end.</summary>
    public int Loops { get; set; } = 1;

    /// <summary>Lets every second run go backwards, so that two runs lead there and back.</summary>
    public bool PingPong { get; set; }

    public bool Running { get; private set; }
    public float Elapsed { get; private set; }

    /// <summary>The seconds that all runs take together.</summary>
    public float Duration => Loops < 0 ? float.PositiveInfinity : _seconds * Loops;

    /// <summary>Waits until the tween is over, in whatever way.</summary>
    public Wait End => new Over(this);

    /// <summary>Another clock than the usual one: returns the seconds that passed since the last frame.</summary>
    public Func<float>? Delta { get; set; }

    /// <summary>Adds a callback for each change.</summary>
    public Tween OnUpdate(Action<Tween> f) { _updated += f; return this; }
    public Tween OnDone(Action f) { _done += f; return this; }

    public bool Paused { get; set; }

    /// <summary>Goes back to the first value and runs again.</summary>
    public void Restart()
    {
        Paused = false;
        Begin();
        MoveTo(0);
        (Running, _listed) = (true, true);
        if (PerWorld<Tweens>.Current.All is var all && !all.Contains(this)) all.Add(this);
    }

    /// <summary>Jumps to the end value and calls the done callback; <see cref="Destroy"/> does neither.</summary>
    public void Finish()
    {
        if (!Running) return;
        if (!Dead)
        {
            Begin();
            MoveTo(Loops < 0 ? _seconds : Duration);
        }
        Complete();
    }

    public void Destroy() => Running = false;

    /// <summary>A callback for each frame in which any tween runs.</summary>
    public static Action? WhileRunning { get => PerWorld<Tweens>.Current.Hook; set => PerWorld<Tweens>.Current.Hook = value; }

    public static void DestroyAll()
    {
        foreach (var tween in PerWorld<Tweens>.Current.All) tween.Running = false;
    }

    internal virtual bool Dead => false;

    /// <summary>Whether the tween changes a target; a pause does not.</summary>
    internal virtual bool HasTarget => false;

    /// <summary>Reads the value from which the tween starts.</summary>
    private protected virtual void ReadStart() { }

    /// <summary>Shows the state at a time within one run.</summary>
    private protected virtual void Apply(float time, float length) { }

    private protected float Eased(float time, float length)
    {
        var t = length > 0 ? time / length : 1;
        return Curve?.At(t) ?? Ease.At(t);
    }

    /// <summary>Hands the tween over to a chain or flow, which moves it from now on.</summary>
    internal void Join() => (Running, _listed, _begun) = (false, false, false);

    internal void Begin()
    {
        if (_begun) return;
        _begun = true;
        ReadStart();
    }

    internal void MoveTo(float elapsed)
    {
        Elapsed = elapsed;
        var run = _seconds > 0 ? Math.Floor(elapsed / (double)_seconds) : 0;
        if (Loops >= 0 && run >= Loops) run = Math.Max(0, Loops - 1);
        var time = _seconds > 0 ? (float)Math.Min(_seconds, elapsed - run * _seconds) : 0;
        Apply(PingPong && run % 2 == 1 ? _seconds - time : time, _seconds);
        _updated?.Invoke(this);
    }

    internal void TellDone() => _done?.Invoke();

    internal void Step()
    {
        if (Dead) { Running = false; return; }
        if (Paused) return;
        Begin();
        MoveTo(Math.Min(Elapsed + (Delta?.Invoke() ?? Clock.Delta), Duration));
        // The callbacks may have ended or restarted the tween.
        if (Running && Elapsed >= Duration) Complete();
    }

    private void Complete()
    {
        Running = false;
        TellDone();
    }

    private sealed class Over(Tween tween) : Wait
    {
        public override bool KeepWaiting => tween.Running;
    }

    private sealed class Tweens : IPhased
    {
        public readonly List<Tween> All = [];
        public Action? Hook;

        public Phase Phase => Phase.Tweens;

        public void Step()
        {
            var (count, any) = (All.Count, false);
            for (var i = 0; i < count; i++)
            {
                var tween = All[i];
                if (!tween.Running || !tween._listed) continue;
                any = true;
                try { tween.Step(); }
                catch (Exception e)
                {
                    tween.Running = false;
                    Log.Exception(e);
                }
            }
            All.RemoveAll(static t => !t.Running || !t._listed);
            if (any) Hook?.Invoke();
        }
    }
}

internal sealed class ValueTween<T>(EngineObject target, Func<T> get, Action<T> set, T end, float seconds, bool relative) : Tween(seconds) where T : struct
{
    private T _start, _goal;

    internal override bool Dead => target == null;
    internal override bool HasTarget => true;

    private protected override void ReadStart()
    {
        _start = get();
        _goal = relative ? Mixing<T>.Add(_start, end) : end;
    }

    private protected override void Apply(float time, float length) => set(Mixing<T>.Mix(_start, _goal, Eased(time, length)));
}

internal sealed class PathTween(Transform transform, SplinePath path, float seconds, bool faceAhead) : Tween(seconds)
{
    internal override bool Dead => transform == null;
    internal override bool HasTarget => true;

    private protected override void Apply(float time, float length)
    {
        var at = Eased(time, length);
        transform.Position = path.At(at);
        if (faceAhead && path.At(at + 0.01f) is var ahead && Vector3.DistanceSquared(ahead, transform.Position) > 1e-8f) transform.LookAt(ahead);
    }
}

/// <summary>Tweens with their start times. Each keeps the value from which it first started, however often the group runs.</summary>
internal sealed class TweenGroup : Tween
{
    private readonly List<(float Start, Tween Tween)> _parts;
    private readonly float[] _reached;
    private float _last;

    public TweenGroup(List<(float Start, Tween Tween)> parts) : base(parts.Count == 0 ? 0 : parts.Max(p => p.Start + p.Tween.Duration))
    {
        _parts = [.. parts.OrderBy(p => p.Start)];
        _reached = new float[parts.Count];
        Array.Fill(_reached, -1);
        foreach (var part in parts) part.Tween.Join();
    }

    internal override bool HasTarget => _parts.Exists(p => p.Tween.HasTarget);
    internal override bool Dead => HasTarget && _parts.TrueForAll(p => p.Tween.Dead || !p.Tween.HasTarget);

    private protected override void Apply(float time, float length)
    {
        // When the group runs backwards, later tweens are applied first, so that the earlier ones have the last word.
        if (time >= _last) for (var i = 0; i < _parts.Count; i++) Move(i, time);
        else for (var i = _parts.Count - 1; i >= 0; i--) Move(i, time);
        _last = time;
    }

    private void Move(int i, float time)
    {
        var (start, tween) = _parts[i];
        var local = Math.Min(time - start, tween.Duration);
        if (local < 0 && _reached[i] <= 0)
        {
            _reached[i] = -1;
            return;
        }
        local = Math.Max(0, local);
        if (local == _reached[i] || tween.Dead) return;
        var ends = local >= tween.Duration && _reached[i] < tween.Duration;
        _reached[i] = local;
        tween.Begin();
        tween.MoveTo(local);
        if (ends) tween.TellDone();
    }
}

/// <summary>How values of a type are blended, and how an offset is added to them.</summary>
internal static class Mixing<T> where T : struct
{
    public static readonly Func<T, T, float, T> Mix;
    public static readonly Func<T, T, T> Add;

    static Mixing() => (Mix, Add) = default(T) switch
    {
        float => Of<float>((a, b, t) => a + (b - a) * t, (a, b) => a + b),
        double => Of<double>((a, b, t) => a + (b - a) * t, (a, b) => a + b),
        int => Of<int>((a, b, t) => (int)MathF.Round(a + (b - a) * t), (a, b) => a + b),
        Vector2 => Of<Vector2>((a, b, t) => a + (b - a) * t, (a, b) => a + b),
        Vector3 => Of<Vector3>((a, b, t) => a + (b - a) * t, (a, b) => a + b),
        Vector4 => Of<Vector4>((a, b, t) => a + (b - a) * t, (a, b) => a + b),
        Quaternion => Of<Quaternion>(Quaternion.Slerp, (a, b) => b * a),
        Color => Of<Color>(Color.Lerp, (a, b) => new(a.R + b.R, a.G + b.G, a.B + b.B, a.A + b.A)),
        _ => throw new NotSupportedException($"Tweens cannot change a {typeof(T).Name}."),
    };

    private static (Func<T, T, float, T>, Func<T, T, T>) Of<V>(Func<V, V, float, V> mix, Func<V, V, V> add) => ((Func<T, T, float, T>)(object)mix, (Func<T, T, T>)(object)add);
}
