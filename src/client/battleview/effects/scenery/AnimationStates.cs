using Engine;
using KalnBattle;

namespace KalnClient;

// Behaviours of animator states beyond their pose

/// <summary>Hides a figure and its shadow while the state lasts.</summary>
public sealed class HideInState : StateBehaviour
{
    private LockShadowTransform? _shadow;

    public override void OnEnter(Animator a, StateInfo s)
    {
        Show(a, false);
        _shadow = a.GetInChildren<LockShadowTransform>().FirstOrDefault();
        _shadow?.SceneObject.SetActive(false);
    }

    public override void OnExit(Animator a, StateInfo s)
    {
        Show(a, true);
        if (_shadow != null) _shadow.SceneObject.SetActive(true);
        _shadow = null;
    }

    private static void Show(Animator a, bool isShown)
    {
        foreach (var part in a.Transform)
        {
            if (part.Get<SkinnedMeshRenderer>() is { } renderer) renderer.Enabled = isShown;
        }
    }
}

/// <summary>Tells all listeners that a state has begun or ended.</summary>
public sealed class AnimationStateCallback : StateBehaviour
{
    public delegate void Callback(Animator animator, StateInfo stateInfo);

    public static event Callback? OnAnimationStateEnter, OnAnimationStateExit;

    public override void OnEnter(Animator a, StateInfo s) => OnAnimationStateEnter?.Invoke(a, s);
    public override void OnExit(Animator a, StateInfo s) => OnAnimationStateExit?.Invoke(a, s);
}

/// <summary>Chooses a random next animation and writes its number into the parameter "RandomAnimation".</summary>
public sealed class RandomAnimationBehaviour : StateBehaviour
{
    private const string RandomAnimation = "RandomAnimation";

    public List<float> weights = [];

    public override void OnEnter(Animator a, StateInfo s)
    {
        var left = Rng.Range(0, weights.Sum());
        for (var i = 0; i < weights.Count; i++)
        {
            if ((left -= weights[i]) >= 0) continue;
            a.Set(RandomAnimation, i);
            return;
        }
    }
}

/// <summary>Sets a parameter of the animator when the state begins.</summary>
public sealed class SetAnimatorParameterBehavior : StateBehaviour
{
    public enum ParameterType { Bool = 0, Int = 1, Float = 2, Trigger = 3 }

    public string parameterName = "";
    public ParameterType parameterType;
    public int intValue;
    public float floatValue;

    /// <summary>The value for a flag. For a trigger, false resets it.</summary>
    public bool boolValue;

    public override void OnEnter(Animator a, StateInfo s)
    {
        switch (parameterType)
        {
            case ParameterType.Bool: a.Set(parameterName, boolValue); break;
            case ParameterType.Int: a.Set(parameterName, intValue); break;
            case ParameterType.Float: a.Set(parameterName, floatValue); break;
            case ParameterType.Trigger when boolValue: a.Trigger(parameterName); break;
            case ParameterType.Trigger: a.ResetTrigger(Animator.Hash(parameterName)); break;
        }
    }
}

/// <summary>Plays the animation at a random speed while the state lasts.</summary>
public sealed class RandomAnimationSpeedBehaviour : StateBehaviour
{
    public float range;

    public override void OnEnter(Animator a, StateInfo s) => a.Speed = 1 + Rng.Range(-range, range);
    public override void OnExit(Animator a, StateInfo s) => a.Speed = 1;
}

/// <summary>Marks a state whose figure need not be drawn. The renderer decides that for itself, so the class does nothing.</summary>
public sealed class DisableRendererBehaviour : StateBehaviour;

/// <summary>Switches the animator off when the state begins, until other code switches it on again.</summary>
public sealed class DisableAnimatorBehaviour : StateBehaviour
{
    /// <summary>Whether this also happens on objects without a button.</summary>
    public bool ForceOptimise;

    public override void OnEnter(Animator a, StateInfo s)
    {
        if (ForceOptimise || a.Get<Button>() != null) a.Enabled = false;
    }
}

/// <summary>Moves the tracks of a tank as fast as the tank.</summary>
public sealed class AnimateTankTracksOnMove : StateBehaviour
{
    private const string WindowSuffix = "_ST";

    /// <summary>The number of the renderer; below 0 it counts from the end.</summary>
    public int skinnedMeshRendererIndex = 1;
    public float speed = 1;
    public string materialProperty = "_MainTex_ST";
    private SkinnedMeshRenderer? _tracksRenderer;
    private Vector3 _previousPosition;

    public override void OnEnter(Animator a, StateInfo s)
    {
        var all = a.GetInChildren<SkinnedMeshRenderer>();
        _tracksRenderer = all.Length == 0 ? null : all[skinnedMeshRendererIndex.WrapArrayIndex(all.Length)];
        _previousPosition = a.Transform.Position;
    }

    public override void OnStep(Animator a, StateInfo s)
    {
        var at = a.Transform.Position;
        var moved = Vector3.DistanceSquared(at, _previousPosition);
        _previousPosition = at;
        if (moved == 0 || _tracksRenderer == null || _tracksRenderer.Material is not { } own) return;
        // The property may be the texture's offset and scale, which are set through the texture's own name.
        var texture = Shader.Id(materialProperty.EndsWith(WindowSuffix, StringComparison.Ordinal) ? materialProperty[..^WindowSuffix.Length] : materialProperty);
        var window = own.Window(texture);
        own.SetWindow(texture, new(window.X, window.Y), new(window.Z, window.W + moved * speed));
    }
}

/// <summary>Creates a copy of a template on this object in each frame while a flag of its animator is set.</summary>
public sealed class InstantiatePrefabAnimatorState : Behaviour
{
    public SceneObject? Prefab;
    public string AnimatorParameter = "";
    private Animator? _animator;

    public void ClonePrefab()
    {
        if (Prefab == null) return;
        var copy = Clone(Prefab);
        (copy.Transform.Position, copy.Transform.Rotation) = (Transform.Position, Transform.Rotation);
        copy.Transform.SetParent(Transform);
    }

    protected override void OnStarted() => _animator = Get<Animator>();

    protected override void OnFrame()
    {
        if (_animator != null && _animator.Get<bool>(AnimatorParameter)) ClonePrefab();
    }
}

/// <summary>Lets clips and buttons set triggers of an animator.</summary>
public sealed class SetAnimatorParameters : Behaviour
{
    public Animator? targetAnimator;

    public void SetTrigger(string triggerName)
    {
        if (targetAnimator != null) targetAnimator.Trigger(triggerName);
    }
}
