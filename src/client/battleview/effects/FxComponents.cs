using System.Collections;
using Engine;

namespace KalnClient;

// Small animations that decorate effects and boards

/// <summary>Fades out another model when this object appears, and then switches that model off.</summary>
public sealed class FadeControl : Behaviour
{
    public MeshAlphaAnimation TargetMeshAlphaAnimation = null!;
    public bool FadeInOnStart, FadeOutOnStart;
    public float FadeOnStartTime = 0.3f;

    protected override void OnStarted()
    {
        if (TargetMeshAlphaAnimation == null || !FadeInOnStart && !FadeOutOnStart) return;
        var target = TargetMeshAlphaAnimation.SceneObject;
        target.SetActive(true);
        if (FadeInOnStart) TargetMeshAlphaAnimation.FadeIn(FadeOnStartTime, () => target.SetActive(false));
        else TargetMeshAlphaAnimation.FadeOut(FadeOnStartTime, () => target.SetActive(false));
    }
}

/// <summary>Lets a bird flap and glide in turn.</summary>
public sealed class BirdAnimationCtrl : Behaviour
{
    public Animator bird_animator = null!;
    public float min_time_to_flap = 0.8f, max_time_to_flap = 1.5f, min_time_to_rest = 0.2f, max_time_to_rest = 0.3f;
    private bool _flapping;
    private float _left;

    /// <summary>Switches between flapping and gliding, and chooses how long the new state lasts.</summary>
    public void flap_check()
    {
        _flapping = !_flapping;
        bird_animator.Trigger(_flapping ? "flap" : "no_flap");
        _left = _flapping ? Rng.Range(min_time_to_flap, max_time_to_flap) : Rng.Range(min_time_to_rest, max_time_to_rest);
    }

    protected override void OnFrame()
    {
        if ((_left -= Clock.Delta) <= 0) flap_check();
    }
}

/// <summary>Sends out a bird that follows a particle. The next one comes some time after the last one has gone.</summary>
public sealed class BirdLauncher : Behaviour
{
    public List<ParticleSystem> bird_particle_systems = [];
    public SceneObject initial_bird = null!;

    /// <summary>In seconds.</summary>
    public float bird_life = 8;
    public int max_birds = 2;
    private const float ShortestPause = 5, LongestPause = 10;
    private readonly Particle[] _first = new Particle[1];
    private readonly List<SceneObject> _birds = [];
    private ParticleSystem? _flock;

    public IEnumerator BirdLaunchTimer()
    {
        yield return new WaitSeconds(Rng.Range(ShortestPause, LongestPause));
        LaunchBird();
    }

    public void LaunchBird()
    {
        if (bird_particle_systems.Count > 0) _flock = bird_particle_systems[Rng.Range(0, bird_particle_systems.Count)];
        if (_flock == null || _birds.Count >= max_birds) return;
        var bird = Clone(initial_bird);
        bird.Transform.Rotation = _flock.Transform.Rotation;
        bird.SetActive(true);
        _birds.Add(bird);
        _flock.Emit(1);
        Run(BirdLifeCylce(bird));
    }

    /// <summary>Only the first bird follows a particle.</summary>
    public void MoveBird()
    {
        if (_birds is [var bird, ..] && _flock != null && _flock.Read(_first) > 0)
            bird.Transform.Position = _flock.Space == ParticleSpace.Local ? _flock.Transform.ToWorld(_first[0].Position) : _first[0].Position;
    }

    public void KillBird(SceneObject birdy) => Destroy(birdy);

    public IEnumerator BirdLifeCylce(SceneObject birdy)
    {
        yield return new WaitSeconds(bird_life);
        _birds.Remove(birdy);
        KillBird(birdy);
        Run(BirdLaunchTimer());
    }

    protected override void OnStarted() => Run(BirdLaunchTimer());
    protected override void OnFrame() => MoveBird();
}

/// <summary>Shows its children one after the other, each for a frame.</summary>
public sealed class MeshFlipbook : Behaviour
{
    public bool loop;
    private readonly List<SceneObject> _meshes = [];
    private int _next;

    public void AddChildMeshToMeshList()
    {
        foreach (var child in Transform)
        {
            _meshes.Add(child.SceneObject);
            child.SceneObject.SetActive(false);
        }
    }

    /// <summary>Shows or hides the child with this number; ignored for a wrong number.</summary>
    public void ShowHideMesh(int mesh_number, bool show_or_hide)
    {
        if (mesh_number >= 0 && mesh_number < _meshes.Count && _meshes[mesh_number] != null) _meshes[mesh_number].SetActive(show_or_hide);
    }

    protected override void OnCreated() => AddChildMeshToMeshList();

    protected override void OnFrame()
    {
        if (_next >= _meshes.Count)
        {
            if (!loop) return;
            ShowHideMesh(_meshes.Count - 1, false);
            _next = 0;
        }
        ShowHideMesh(_next - 1, false);
        ShowHideMesh(_next++, true);
        if (!loop && _next == _meshes.Count) ShowHideMesh(_next - 1, false);
    }
}

/// <summary>Lets an animation set the object's opacity through the position of a bone: a hundredth of a unit is fully opaque.</summary>
public sealed class TransparencyToBoneAnim : Behaviour
{
    public enum MapAlphaAxisDirection { X = 0, Y = 1, Z = 2 }

    public SceneObject TransformObject = null!;
    public MapAlphaAxisDirection Axis;
    public bool invertValues;
    public float multiple = 100;
    private static readonly int _tint = Shader.Id("_Color");

    protected override void OnFrame()
    {
        if (Get<Renderer>() is not { SharedMaterial: { } material } renderer || TransformObject == null) return;
        var value = TransformObject.Transform.LocalPosition[(int)Axis];
        renderer.Block[_tint] = material.Get<Color>(_tint).WithAlpha(multiple * (invertValues ? -value : value));
    }
}

/// <summary>Detaches the object from its parent, so that it doesn't move along, but still shows and hides it with the parent.</summary>
public sealed class UnparentGameObject : Behaviour
{
    public SceneObject ObjectToUnParent = null!;
    public bool ResetPosition, PropagateEnabling;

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
