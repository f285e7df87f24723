namespace Engine;

/// <summary>States and transitions that several animators share. A trigger is used up by the transition that it starts.</summary>
public sealed class AnimGraph : Asset
{
    private Plan? _plan;

    public List<AnimParameter> Parameters { get; } = [];

    /// <summary>The states. Animators begin in the first one.</summary>
    public List<AnimState> States { get; } = [];

    /// <summary>The transitions, of which the first that fits is taken.</summary>
    public List<AnimTransition> Transitions { get; } = [];

    /// <summary>The graph in its quick form, which is made again after states or transitions were added.</summary>
    internal Plan Read()
    {
        if (_plan is not { } p || p.Parameters != Parameters.Count || p.States != States.Count || p.Transitions != Transitions.Count) _plan = new(this);
        return _plan;
    }

    internal override void Copied() => _plan = null;

    /// <summary>The graph with names turned into positions in the lists.</summary>
    internal sealed class Plan
    {
        public readonly int Parameters, States, Transitions;
        private readonly Dictionary<int, int> _values = [], _triggers = [], _states = [];

        /// <summary>For each state the transitions that lead away from it, in the graph's order.</summary>
        public readonly Way[][] Ways;

        public Plan(AnimGraph graph)
        {
            (Parameters, States, Transitions) = (graph.Parameters.Count, graph.States.Count, graph.Transitions.Count);
            for (var i = 0; i < Parameters; i++)
                (graph.Parameters[i].Kind == ParameterKind.Trigger ? _triggers : _values).TryAdd(Animator.Hash(graph.Parameters[i].Name), i);
            for (var i = 0; i < States; i++) _states.TryAdd(Animator.Hash(graph.States[i].Name), i);
            Ways = new Way[States][];
            for (var i = 0; i < States; i++)
                Ways[i] = [.. graph.Transitions.Where(t => t.From == null || t.From == graph.States[i].Name).Select(Read)];
        }

        public int Value(int hash) => _values.GetValueOrDefault(hash, -1);
        public int Trigger(int hash) => _triggers.GetValueOrDefault(hash, -1);
        public int State(int hash) => _states.GetValueOrDefault(hash, -1);

        private Way Read(AnimTransition t) => new(State(Animator.Hash(t.To)), t.Fade, t.AtEnd, t.From == null,
            [.. t.When.Select(w => (Value(Animator.Hash(w.Parameter)), Trigger(Animator.Hash(w.Parameter)), w.Value))]);
    }

    internal sealed record Way(int To, float Fade, bool AtEnd, bool FromAny, (int Value, int Trigger, float Wanted)[] When);
}

public enum ParameterKind
{
    Bool,
    Int,
    Float,
    Trigger,
}

public sealed record AnimParameter(string Name, ParameterKind Kind);

/// <summary>Each animator has its own copy of the behaviours.</summary>
public sealed record AnimState(string Name, Clip Clip, float Speed = 1, params StateBehaviour[] Behaviours);

/// <summary>
/// From null means from any state. All conditions in When must hold: a trigger is set, a flag has the value 1 or 0, a whole number is equal, any other number is at least as large. AtEnd waits for the end of the state's clip.
/// </summary>
public sealed record AnimTransition(string? From, string To, float Fade, bool AtEnd, params (string Parameter, float Value)[] When);

public abstract class StateBehaviour : EngineObject
{
    public virtual void OnEnter(Animator a, StateInfo s) { }
    public virtual void OnStep(Animator a, StateInfo s) { }
    public virtual void OnExit(Animator a, StateInfo s) { }

    internal StateBehaviour Own() => (StateBehaviour)Twin();
}
