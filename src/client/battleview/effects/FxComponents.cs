using System.Collections;
using Engine;
using Engine.Views;

namespace KalnClient;

// Small animations that effects and boards are decorated with

/// <summary>Fades another model when it appears, and then switches it off.</summary>
public sealed class FadeControl : Behaviour
{
    [FromView] public MeshAlphaAnimation TargetMeshAlphaAnimation = null!;
    [FromView] public bool FadeInOnStart, FadeOutOnStart;
    [FromView] public float FadeOnStartTime = 0.3f;

    protected override void OnStarted()
    {
        if (TargetMeshAlphaAnimation == null || !FadeInOnStart && !FadeOutOnStart) return;
        var target = TargetMeshAlphaAnimation.SceneObject;
        target.SetActive(true);
        if (FadeInOnStart) TargetMeshAlphaAnimation.FadeIn(FadeOnStartTime, () => target.SetActive(false));
        else TargetMeshAlphaAnimation.FadeOut(FadeOnStartTime, () => target.SetActive(false));
    }
}

/// <summary>A bird flaps and glides in turn.</summary>
public sealed class BirdAnimationCtrl : Behaviour
{
    [FromView] public Animator bird_animator = null!;
    [FromView] public float min_time_to_flap = 0.8f, max_time_to_flap = 1.5f, min_time_to_rest = 0.2f, max_time_to_rest = 0.3f;
    private bool _flapping;
    private float _left;

    protected override void OnFrame()
    {
        if ((_left -= Clock.Delta) > 0) return;
        _flapping = !_flapping;
        bird_animator.Trigger(_flapping ? "flap" : "no_flap");
        _left = _flapping ? Rng.Range(min_time_to_flap, max_time_to_flap) : Rng.Range(min_time_to_rest, max_time_to_rest);
    }
}

/// <summary>Lets a bird follow a particle now and then.</summary>
public sealed class BirdLauncher : Behaviour
{
    [FromView] public List<ParticleSystem> bird_particle_systems = [];
    [FromView] public SceneObject initial_bird = null!;

    /// <summary>Seconds.</summary>
    [FromView] public float bird_life = 8;
    private const float ShortestPause = 5, LongestPause = 10;
    private readonly Particle[] _first = new Particle[1];
    private SceneObject? _bird;
    private ParticleSystem? _flock;

    protected override void OnStarted() => Run(LaunchBirds());

    protected override void OnFrame()
    {
        if (_bird != null && _flock != null && _flock.Read(_first) > 0)
            _bird.Transform.Position = _flock.Space == ParticleSpace.Local ? _flock.Transform.ToWorld(_first[0].Position) : _first[0].Position;
    }

    private IEnumerator LaunchBirds()
    {
        while (bird_particle_systems.Count > 0)
        {
            yield return new WaitSeconds(Rng.Range(ShortestPause, LongestPause));
            _flock = bird_particle_systems[Rng.Range(0, bird_particle_systems.Count)];
            _bird = Clone(initial_bird);
            _bird.Transform.Rotation = _flock.Transform.Rotation;
            _bird.SetActive(true);
            _flock.Emit(1);
            yield return new WaitSeconds(bird_life);
            Destroy(_bird);
        }
    }
}

/// <summary>Shows its children one after the other, each for a frame.</summary>
public sealed class MeshFlipbook : Behaviour
{
    [FromView] public bool loop;
    private SceneObject[] _pages = [];
    private int _next;

    protected override void OnCreated()
    {
        _pages = [.. Transform.Select(child => child.SceneObject)];
        foreach (var page in _pages) page.SetActive(false);
    }

    protected override void OnFrame()
    {
        if (_next >= _pages.Length && !loop) return;
        if (_next >= _pages.Length) _next = 0;
        Show(_next == 0 ? _pages.Length - 1 : _next - 1, false);
        Show(_next++, true);
        if (!loop && _next == _pages.Length) Show(_next - 1, false);
    }

    private void Show(int page, bool isShown)
    {
        if (page >= 0 && page < _pages.Length && _pages[page] != null) _pages[page].SetActive(isShown);
    }
}

/// <summary>A bone tells how visible the object is: a hundredth of a unit is all of it.</summary>
public sealed class TransparencyToBoneAnim : Behaviour
{
    public enum MapAlphaAxisDirection { X = 0, Y = 1, Z = 2 }

    [FromView] public SceneObject TransformObject = null!;
    [FromView] public MapAlphaAxisDirection Axis;
    [FromView] public bool invertValues;
    [FromView] public float multiple = 100;
    private static readonly int _tint = Shader.Id("_Color");

    protected override void OnFrame()
    {
        if (Get<Renderer>() is not { SharedMaterial: { } material } renderer || TransformObject == null) return;
        var value = TransformObject.Transform.LocalPosition[(int)Axis];
        renderer.Block[_tint] = material.Get<Color>(_tint).WithAlpha(multiple * (invertValues ? -value : value));
    }
}

/// <summary>Stands in the world instead of on its parent, and still comes and goes with it.</summary>
public sealed class UnparentGameObject : Behaviour
{
    [FromView] public SceneObject ObjectToUnParent = null!;
    [FromView] public bool ResetPosition, PropagateEnabling;

    protected override void OnCreated()
    {
        if (ObjectToUnParent == null) return;
        ObjectToUnParent.Transform.SetParent(null);
        if (ResetPosition) ObjectToUnParent.Transform.Position = default;
    }

    protected override void OnEnabled() => Propagate(true);
    protected override void OnDisabled() => Propagate(false);

    private void Propagate(bool isOn)
    {
        if (PropagateEnabling && ObjectToUnParent != null) ObjectToUnParent.SetActive(isOn);
    }
}
