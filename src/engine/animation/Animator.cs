namespace Engine;

/// <summary>
/// Plays an <see cref="AnimGraph"/>. A flag and a trigger may share a name. Switched off it keeps its state;
/// when its object was inactive, it begins anew.
/// </summary>
[StepIn(Phase.Animators)]
public sealed class Animator : Behaviour
{
    /// <summary>Of the animator that moves just now; events never move another one.</summary>
    [ThreadStatic] static List<(float At, string Method, object? Argument)>? passing;

    readonly PoseBlend beneath = new();
    AnimGraph? bound;
    AnimGraph.Plan plan = null!;
    StateBehaviour[][] behaviours = [];
    float[] values = [];
    Playback current = new(-1), next = new(-1);
    float fade, fadeTime;
    Clip? overlay;
    float overlayWeight, overlayTime;
    bool stale;

    /// <summary>A state under way; Time is in seconds of its clip and runs on after its end.</summary>
    record struct Playback(int State, float Time = 0, bool First = true);

    public AnimGraph? Graph { get; set; }
    public float Speed { get; set; } = 1;

    /// <summary>Has a graph with at least one state.</summary>
    public bool Ready => Bind();
    public bool InTransition => Bind() && next.State >= 0;
    public StateInfo Current => Bind() ? Info(current) : default;
    public StateInfo Next => Bind() && next.State >= 0 ? Info(next) : default;

    /// <summary>Back to the first state, with all parameters at 0.</summary>
    public void Rebind()
    {
        bound = null;
        Bind();
    }

    public void Set(string parameter, bool on) => Set(parameter, on ? 1f : 0);
    public void Set(string parameter, int value) => Set(parameter, (float)value);

    /// <summary>A parameter that the graph lacks is left out.</summary>
    public void Set(string parameter, float value)
    {
        if (Bind() && plan.Value(Hash(parameter)) is >= 0 and var at) values[at] = value;
    }

    /// <summary>T is bool, int or float. A parameter that the graph lacks is 0.</summary>
    public T Get<T>(string parameter)
    {
        var value = 0f;
        if (Bind())
        {
            var at = plan.Value(Hash(parameter));
            if (at < 0) at = plan.Trigger(Hash(parameter));
            if (at >= 0) value = values[at];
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

    public bool Has(int state) => Bind() && plan.State(state) >= 0;
    public void Play(string state, float normalizedTime = 0) => Play(Hash(state), normalizedTime);

    /// <summary>Changes to the state at once, without a transition.</summary>
    public void Play(int state, float normalizedTime = 0)
    {
        if (!Bind() || plan.State(state) is not (>= 0 and var at)) return;
        var (before, upcoming) = (current, next);
        next = new(-1);
        current = new(at, normalizedTime * bound!.States[at].Clip.Length);
        Leave(before);
        Leave(upcoming);
        Enter(current);
    }

    /// <summary>This animator's own copies, in the order of the states.</summary>
    public T[] Behaviours<T>() where T : StateBehaviour => Bind() ? [.. behaviours.SelectMany(b => b).OfType<T>()] : [];

    /// <summary>A clip on top of all others, such as a camera shake; the last one wins.</summary>
    public void Overlay(Clip? clip, float weight)
    {
        beneath.Undo();
        (overlay, overlayWeight, overlayTime) = (clip, weight, 0);
    }

    internal override void EngineEnabled()
    {
        if (stale) Rebind();
        stale = false;
    }

    internal override void EngineDisabled() => stale = !SceneObject.ActiveInHierarchy;

    internal override void EngineStep()
    {
        var delta = Clock.Delta * Speed;
        beneath.Undo();
        if (Bind())
        {
            Advance(delta);
            Pose();
        }
        if (overlay == null) return;
        overlayTime += delta;
        if (overlayTime >= overlay.Length && overlay.Wrap is WrapMode.Once) overlay = null;
        else if (overlay.Pose is { } pose) beneath.Apply(Transform, overlayWeight, pose, overlay.Fold(overlayTime, overlay.Wrap));
    }

    void Advance(float delta)
    {
        if (next.State >= 0)
        {
            Move(ref current, delta, false);
            fadeTime += delta;
            Move(ref next, delta, true);
            if (next.State >= 0 && fadeTime >= fade)
            {
                var before = current;
                (current, next) = (next, new(-1));
                Leave(before);
            }
        }
        else Move(ref current, delta, true);
        foreach (var b in behaviours[current.State]) b.OnStep(this, Info(current));
        if (next.State < 0) Choose();
    }

    void Move(ref Playback p, float delta, bool events)
    {
        var state = bound!.States[p.State];
        var (from, first) = (p.Time, p.First);
        p.Time += delta * state.Speed;
        if (p.Time == from) return;
        p.First = false;
        if (!events || state.Clip.Events.Count == 0) return;
        var passed = passing ??= [];
        passed.Clear();
        state.Clip.Passed(from, p.Time, state.Clip.Wrap, first, passed);
        for (var i = 0; i < passed.Count; i++) Calls.Send(SceneObject, passed[i].Method, passed[i].Argument);
    }

    void Choose()
    {
        var ended = Info(current).NormalizedTime >= 1;
        foreach (var way in plan.Ways[current.State])
        {
            if (way.To < 0 || way.AtEnd && !ended || !Met(way, out var triggered)) continue;
            // A flag that stays on would start its own state over and over.
            if (way.FromAny && way.To == current.State && !triggered) continue;
            foreach (var (_, trigger, _) in way.When)
                if (trigger >= 0) values[trigger] = 0;
            var before = current;
            (fade, fadeTime) = (way.Fade, 0);
            if (fade > 0) next = new(way.To);
            else
            {
                current = new(way.To);
                Leave(before);
            }
            Enter(fade > 0 ? next : current);
            return;
        }
    }

    bool Met(AnimGraph.Way way, out bool triggered)
    {
        triggered = false;
        foreach (var (value, trigger, wanted) in way.When)
        {
            if (wanted != 0 && trigger >= 0 && values[trigger] != 0) { triggered = true; continue; }
            if (value < 0) return false;
            var kind = bound!.Parameters[value].Kind;
            if (kind == ParameterKind.Float ? values[value] < wanted : kind == ParameterKind.Int ? values[value] != wanted : values[value] != 0 != (wanted != 0)) return false;
        }
        return true;
    }

    void Pose()
    {
        Pose(current);
        if (next.State < 0) return;
        PoseBlend.Shared.Remember(Transform);
        Pose(next);
        PoseBlend.Shared.Mix(Math.Clamp(fadeTime / fade, 0, 1));
    }

    void Pose(Playback p)
    {
        var clip = bound!.States[p.State].Clip;
        clip.Pose?.Invoke(Transform, clip.Fold(p.Time, clip.Wrap));
    }

    void Enter(Playback p)
    {
        foreach (var b in behaviours[p.State]) b.OnEnter(this, Info(p));
    }

    void Leave(Playback p)
    {
        if (p.State < 0) return;
        foreach (var b in behaviours[p.State]) b.OnExit(this, Info(p));
    }

    StateInfo Info(Playback p)
    {
        var state = bound!.States[p.State];
        return new(Hash(state.Name), state.Clip, state.Clip.Length > 0 ? p.Time / state.Clip.Length : 1, state.Clip.Length, state.Speed);
    }

    void SetTrigger(int hash, float value)
    {
        if (Bind() && plan.Trigger(hash) is >= 0 and var at) values[at] = value;
    }

    /// <summary>Follows the graph, also one that was set or extended since.</summary>
    bool Bind()
    {
        if (Graph is not { States.Count: > 0 } graph) return false;
        var read = graph.Read();
        if (bound != graph || read != plan) Take(graph, read);
        return true;
    }

    void Take(AnimGraph graph, AnimGraph.Plan read)
    {
        var same = bound == graph;
        (bound, plan) = (graph, read);
        Array.Resize(ref values, graph.Parameters.Count);
        behaviours = [.. graph.States.Select((s, i) => same && i < behaviours.Length ? behaviours[i] : [.. s.Behaviours.Select(b => b.Own())])];
        if (same) return;
        Array.Clear(values);
        (current, next) = (new(0), new(-1));
        Enter(current);
    }
}

/// <summary>Length is the clip's own, not divided by Speed.</summary>
public readonly record struct StateInfo(int Hash, Clip? Clip, float NormalizedTime, float Length, float Speed);
