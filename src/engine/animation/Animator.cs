namespace Engine;

/// <summary>
/// Plays an <see cref="AnimGraph"/>. A flag and a trigger may share a name. Switched off it keeps its state;
/// when its object was inactive, it begins anew.
/// </summary>
[StepIn(Phase.Animators)]
public sealed class Animator : Behaviour
{
    /// <summary>The events of clips that the current animator has passed.</summary>
    [ThreadStatic] private static List<(float At, string Method, object? Argument)>? _passing;

    private readonly PoseBlend _beneath = new();
    private AnimGraph? _bound;
    private AnimGraph.Plan _plan = null!;
    private StateBehaviour[][] _behaviours = [];
    private float[] _values = [];
    private Playback _current = new(-1), _next = new(-1);
    private float _fade, _fadeTime;
    private Clip? _overlay;
    private float _overlayWeight, _overlayTime;
    private bool _stale;

    /// <summary>A state under way; Time is in seconds of its clip and runs on after its end.</summary>
    private record struct Playback(int State, float Time = 0, bool First = true);

    public AnimGraph? Graph { get; set; }
    public float Speed { get; set; } = 1;

    /// <summary>Whether there is a graph with at least one state.</summary>
    public bool Ready => Bind();
    public bool InTransition => Bind() && _next.State >= 0;
    public StateInfo Current => Bind() ? Info(_current) : default;
    public StateInfo Next => Bind() && _next.State >= 0 ? Info(_next) : default;

    /// <summary>Back to the first state, with all parameters at 0.</summary>
    public void Rebind()
    {
        _bound = null;
        Bind();
    }

    public void Set(string parameter, bool on) => Set(parameter, on ? 1f : 0);
    public void Set(string parameter, int value) => Set(parameter, (float)value);

    /// <summary>Sets a parameter. One that the graph lacks is ignored.</summary>
    public void Set(string parameter, float value)
    {
        if (Bind() && _plan.Value(Hash(parameter)) is >= 0 and var at) _values[at] = value;
    }

    /// <summary>Reads a parameter as a bool, int or float. One that the graph lacks is 0.</summary>
    public T Get<T>(string parameter)
    {
        var value = 0f;
        if (Bind())
        {
            var at = _plan.Value(Hash(parameter));
            if (at < 0) at = _plan.Trigger(Hash(parameter));
            if (at >= 0) value = _values[at];
        }
        object result = typeof(T) == typeof(bool) ? value != 0 : typeof(T) == typeof(int) ? (object)(int)value : value;
        return (T)result;
    }

    public void Trigger(string parameter) => Trigger(Hash(parameter));
    public void Trigger(int hash) => SetTrigger(hash, 1);
    public void ResetTrigger(int hash) => SetTrigger(hash, 0);

    /// <summary>The number of a name; letter case counts.</summary>
    public static int Hash(string name)
    {
        var hash = 2166136261;
        foreach (var c in name) hash = (hash ^ c) * 16777619;
        return (int)hash;
    }

    public bool Has(int state) => Bind() && _plan.State(state) >= 0;
    public void Play(string state, float normalizedTime = 0) => Play(Hash(state), normalizedTime);

    /// <summary>Changes to the state at once, without a transition.</summary>
    public void Play(int state, float normalizedTime = 0)
    {
        if (!Bind() || _plan.State(state) is not (>= 0 and var at)) return;
        var (before, upcoming) = (_current, _next);
        _next = new(-1);
        _current = new(at, normalizedTime * _bound!.States[at].Clip.Length);
        Leave(before);
        Leave(upcoming);
        Enter(_current);
    }

    /// <summary>This animator's own copies of the behaviours of a type, in the order of the states.</summary>
    public T[] Behaviours<T>() where T : StateBehaviour => Bind() ? [.. _behaviours.SelectMany(b => b).OfType<T>()] : [];

    /// <summary>Plays a clip on top of all others, such as a camera shake. A new one replaces the last.</summary>
    public void Overlay(Clip? clip, float weight)
    {
        _beneath.Undo();
        (_overlay, _overlayWeight, _overlayTime) = (clip, weight, 0);
    }

    internal override void EngineEnabled()
    {
        if (_stale) Rebind();
        _stale = false;
    }

    internal override void EngineDisabled() => _stale = !SceneObject.ActiveInHierarchy;

    internal override void EngineStep()
    {
        var delta = Clock.Delta * Speed;
        _beneath.Undo();
        if (Bind())
        {
            Advance(delta);
            Pose();
        }
        if (_overlay == null) return;
        _overlayTime += delta;
        if (_overlayTime >= _overlay.Length && _overlay.Wrap is WrapMode.Once) _overlay = null;
        else if (_overlay.Pose is { } pose) _beneath.Apply(Transform, _overlayWeight, pose, _overlay.Fold(_overlayTime, _overlay.Wrap));
    }

    private void Advance(float delta)
    {
        if (_next.State >= 0)
        {
            Move(ref _current, delta, false);
            _fadeTime += delta;
            Move(ref _next, delta, true);
            if (_next.State >= 0 && _fadeTime >= _fade)
            {
                var before = _current;
                (_current, _next) = (_next, new(-1));
                Leave(before);
            }
        }
        else Move(ref _current, delta, true);
        foreach (var b in _behaviours[_current.State]) b.OnStep(this, Info(_current));
        if (_next.State < 0) Choose();
    }

    private void Move(ref Playback p, float delta, bool events)
    {
        var state = _bound!.States[p.State];
        var (from, first) = (p.Time, p.First);
        p.Time += delta * state.Speed;
        if (p.Time == from) return;
        p.First = false;
        if (!events || state.Clip.Events.Count == 0) return;
        var passed = _passing ??= [];
        passed.Clear();
        state.Clip.Passed(from, p.Time, state.Clip.Wrap, first, passed);
        for (var i = 0; i < passed.Count; i++) Calls.Send(SceneObject, passed[i].Method, passed[i].Argument);
    }

    private void Choose()
    {
        var ended = Info(_current).NormalizedTime >= 1;
        foreach (var way in _plan.Ways[_current.State])
        {
            if (way.To < 0 || way.AtEnd && !ended || !Met(way, out var triggered)) continue;
            // A transition from any state back to the same state needs a trigger: a flag that stays on would start the state over and over.
            if (way.FromAny && way.To == _current.State && !triggered) continue;
            foreach (var (_, trigger, _) in way.When)
                if (trigger >= 0) _values[trigger] = 0;
            var before = _current;
            (_fade, _fadeTime) = (way.Fade, 0);
            if (_fade > 0) _next = new(way.To);
            else
            {
                _current = new(way.To);
                Leave(before);
            }
            Enter(_fade > 0 ? _next : _current);
            return;
        }
    }

    private bool Met(AnimGraph.Way way, out bool triggered)
    {
        triggered = false;
        foreach (var (value, trigger, wanted) in way.When)
        {
            if (wanted != 0 && trigger >= 0 && _values[trigger] != 0) { triggered = true; continue; }
            if (value < 0) return false;
            var kind = _bound!.Parameters[value].Kind;
            if (kind == ParameterKind.Float ? _values[value] < wanted : kind == ParameterKind.Int ? _values[value] != wanted : _values[value] != 0 != (wanted != 0)) return false;
        }
        return true;
    }

    private void Pose()
    {
        Pose(_current);
        if (_next.State < 0) return;
        PoseBlend.Shared.Remember(Transform);
        Pose(_next);
        PoseBlend.Shared.Mix(Math.Clamp(_fadeTime / _fade, 0, 1));
    }

    private void Pose(Playback p)
    {
        var clip = _bound!.States[p.State].Clip;
        clip.Pose?.Invoke(Transform, clip.Fold(p.Time, clip.Wrap));
    }

    private void Enter(Playback p)
    {
        foreach (var b in _behaviours[p.State]) b.OnEnter(this, Info(p));
    }

    private void Leave(Playback p)
    {
        if (p.State < 0) return;
        foreach (var b in _behaviours[p.State]) b.OnExit(this, Info(p));
    }

    private StateInfo Info(Playback p)
    {
        var state = _bound!.States[p.State];
        return new(Hash(state.Name), state.Clip, state.Clip.Length > 0 ? p.Time / state.Clip.Length : 1, state.Clip.Length, state.Speed);
    }

    private void SetTrigger(int hash, float value)
    {
        if (Bind() && _plan.Trigger(hash) is >= 0 and var at) _values[at] = value;
    }

    /// <summary>Makes the animator ready for its graph, also after the graph was replaced or extended. False without a graph.</summary>
    private bool Bind()
    {
        if (Graph is not { States.Count: > 0 } graph) return false;
        var read = graph.Read();
        if (_bound != graph || read != _plan) Take(graph, read);
        return true;
    }

    private void Take(AnimGraph graph, AnimGraph.Plan read)
    {
        var same = _bound == graph;
        (_bound, _plan) = (graph, read);
        Array.Resize(ref _values, graph.Parameters.Count);
        _behaviours = [.. graph.States.Select((s, i) => same && i < _behaviours.Length ? _behaviours[i] : [.. s.Behaviours.Select(b => b.Own())])];
        if (same) return;
        Array.Clear(_values);
        (_current, _next) = (new(0), new(-1));
        Enter(_current);
    }
}

/// <summary>The state that plays. Length is the clip's own length, not divided by Speed.</summary>
public readonly record struct StateInfo(int Hash, Clip? Clip, float NormalizedTime, float Length, float Speed);
