namespace Engine;

/// <summary>What animators share. A trigger is used up by the transition that it starts.</summary>
public sealed class AnimGraph : Asset
{
    public List<AnimParameter> Parameters { get; } = [];
    public List<AnimState> States { get; } = [];
    public List<AnimTransition> Transitions { get; } = [];
}

public enum ParameterKind
{
    Bool,
    Int,
    Float,
    Trigger,
}

public sealed record AnimParameter(string Name, ParameterKind Kind);

public sealed record AnimState(string Name, Clip Clip, float Speed = 1, params StateBehaviour[] Behaviours);

/// <summary>From null: from any state.</summary>
public sealed record AnimTransition(string? From, string To, float Fade, bool AtEnd, params (string Parameter, float Value)[] When);

public abstract class StateBehaviour : EngineObject
{
    public virtual void OnEnter(Animator a, StateInfo s) { }
    public virtual void OnStep(Animator a, StateInfo s) { }
    public virtual void OnExit(Animator a, StateInfo s) { }
}
