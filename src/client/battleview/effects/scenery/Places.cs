using System.Collections;
using Engine;

namespace KalnClient;

// Components that hold an object in place, put it in a random one, or keep it moving

/// <summary>Keeps the position of its object in the world on the chosen axes.</summary>
public sealed class LockPosition : Behaviour
{
    public Vector3 Position;
    public bool LockX, LockY, LockZ;

    protected override void OnLateFrame()
    {
        var now = Transform.Position;
        Transform.Position = new(LockX ? Position.X : now.X, LockY ? Position.Y : now.Y, LockZ ? Position.Z : now.Z);
    }
}

/// <summary>Can hold the rotation of its object against an animation, and release it softly.</summary>
public sealed class LockLocalRotation : Behaviour
{
    /// <summary>The rotation that is held, in degrees.</summary>
    public Vector3 LocalRotations;
    public float LerpTime = 0.5f;
    public bool Lock;
    private bool _locking, _lerping;
    private float _lerpTime;
    private Quaternion _animated;

    public void SmoothLock() => (_lerping, _locking, _lerpTime) = (true, true, LerpTime);
    public void SmoothUnlock() => (_lerping, _locking, _lerpTime) = (true, false, LerpTime);

    protected override void OnFrame() => _animated = Transform.LocalRotation;

    protected override void OnLateFrame()
    {
        var held = Turn.By(LocalRotations.X, LocalRotations.Y, LocalRotations.Z);
        if (_lerping)
        {
            // Without a time the rotation is reached at once.
            var left = LerpTime > 0 ? Math.Clamp(_lerpTime / LerpTime, 0, 1) : 0;
            Transform.LocalRotation = Quaternion.Slerp(_animated, held, _locking ? 1 - left : left);
            if ((_lerpTime -= Clock.Delta) <= 0) (Lock, _lerping) = (_locking, false);
        }
        else if (Lock) Transform.LocalRotation = held;
    }
}

/// <summary>Turns its object in the direction in which it moves, except at very low speed.</summary>
public sealed class OrientByVelocity : Behaviour
{
    private const float Least = 0.1f;
    private Vector3 _lastPosition;

    protected override void OnFrame()
    {
        var way = Transform.Position - _lastPosition;
        if (way.Length() > Least) Transform.Forward = way;
        _lastPosition = Transform.Position;
    }
}

/// <summary>Moves, turns and scales its object all the time by noise. The noise replaces the object's original values.</summary>
public sealed class NoiseTransform : Behaviour
{
    public sealed class NoiseOptions
    {
        public float Frequency = 1, MaxValue = 2;
        public bool Apply;
    }

    private const int Seeds = 1000;

    public NoiseOptions YRotationNoise = new(), XPositionNoise = new(), YPositionNoise = new();
    public float Scale = 1;
    private int _seed;

    protected override void OnStarted() => _seed = Rng.Range(0, Seeds);

    protected override void OnFrame()
    {
        var (angles, place) = (Transform.LocalAngles, Transform.LocalPosition);
        Transform.LocalAngles = angles with { Y = Of(YRotationNoise, angles.Y) };
        Transform.LocalPosition = place with { X = Of(XPositionNoise, place.X), Y = Of(YPositionNoise, place.Y) };
    }

    private float Of(NoiseOptions noise, float now) => noise.Apply ? Scale * (2 * Maths.Perlin(Clock.Now * noise.Frequency, _seed) - 1) * noise.MaxValue : now;
}

/// <summary>Puts an object at a random point around a place, once.</summary>
public sealed class RandomPositionInSphere : Behaviour
{
    private const float Least = 1e-5f;

    public Transform? TargetTransform, SphereCenter;
    public float Radius = 2;

    /// <summary>Whether the point lies at the height of the middle, and whether it lies on the surface of the sphere.</summary>
    public bool FlatCircle, OnSphere;
    public Vector3 SphereScale = Vector3.One;

    protected override void OnStarted()
    {
        if (TargetTransform == null || SphereCenter == null) return;
        var point = Rng.InSphere();
        if (OnSphere) point = point.Length() < Least ? default : Vector3.Normalize(point);
        if (FlatCircle) point.Y = 0;
        TargetTransform.Position = SphereCenter.Position + point * Radius * SphereScale;
    }
}

/// <summary>Moves an object to a random one of several places each time it appears.</summary>
public sealed class RandomTransform : Behaviour
{
    public float AnimationTime;
    public List<Transform> PossibleTransforms = [], AdditionalTargetTransforms = [];

    /// <summary>The object that is moved; null for this one.</summary>
    public Transform? TargetTransform;
    public bool AnimateRotation, AnimatePosition;

    protected override void OnEnabled()
    {
        if (PossibleTransforms.Count == 0) return;
        var chosen = PossibleTransforms[Rng.Range(0, PossibleTransforms.Count)];
        foreach (var target in AdditionalTargetTransforms.Prepend(TargetTransform ?? Transform)) AnimateToTransform(target, chosen);
    }

    public void AnimateToTransform(Transform transform, Transform targetTransform)
    {
        if (AnimateRotation) Tween.To(transform, () => transform.LocalAngles, angles => transform.LocalAngles = angles, targetTransform.LocalAngles, AnimationTime);
        if (AnimatePosition) Tween.To(transform, () => transform.LocalPosition, place => transform.LocalPosition = place, targetTransform.LocalPosition, AnimationTime);
    }
}

/// <summary>Arranges several objects together in one of several ways.</summary>
public sealed class RandomMultiTransform : Behaviour
{
    public readonly record struct TransformValues(Vector3 LocalPosition, Quaternion LocalRotation, Vector3 LocalScale);

    public List<Transform> TargetTransforms = [];

    /// <summary>The arrangements, each a list with a value for each object.</summary>
    public List<List<TransformValues>> TransformsConfigs = [];

    public int CurrentTransformConfigId { get; private set; }

    public void SetTransformsConfig(int id)
    {
        if (TransformsConfigs.Count == 0) return;
        if (TransformsConfigs[id].Count != TargetTransforms.Count)
        {
            KalnCore.QMLogger.LogError("Count mismatch!");
            return;
        }
        foreach (var (target, value) in TargetTransforms.Zip(TransformsConfigs[id])) (target.LocalPosition, target.LocalRotation, target.LocalScale) = (value.LocalPosition, value.LocalRotation, value.LocalScale);
        CurrentTransformConfigId = id;
    }

    public void SetNextId() => SetTransformsConfig(Math.Clamp(CurrentTransformConfigId + 1, 0, Math.Max(0, TransformsConfigs.Count - 1)));
    public void SetPreviousId() => SetTransformsConfig(Math.Max(CurrentTransformConfigId - 1, 0));

    /// <summary>Adds the present positions of the objects as an arrangement.</summary>
    public void AddConfigWithTransforms() => TransformsConfigs.Add(TargetTransforms.ConvertAll(it => new TransformValues(it.LocalPosition, it.LocalRotation, it.LocalScale)));

    protected override void OnStarted() => SetTransformsConfig(Rng.Range(0, TransformsConfigs.Count));
}

/// <summary>Scales an object on all three axes by one number, which an animation can change.</summary>
public sealed class ScaleControl : Behaviour
{
    public float UniformScale = 1;
    public Transform? TargetTransform;

    protected override void OnLateFrame()
    {
        if (TargetTransform != null) TargetTransform.LocalScale = new(UniformScale);
    }
}

// Light and particles

/// <summary>Repeats a curve that sets the strength of a light.</summary>
public sealed class LightFlashAnim : Behaviour
{
    public Curve intensityOverTime = Curve.Linear(0, 1);

    /// <summary>The length of the curve.</summary>
    public float seconds = 1;
    private float _time;

    protected override void OnEnabled() => _time = 0;

    protected override void OnFrame()
    {
        if ((_time += Clock.Delta) > seconds) _time = 0;
        if (Get<Light>() is { } light) light.Intensity = intensityOverTime.At(_time / seconds);
    }
}

/// <summary>Gives the light of a larger object a wider range.</summary>
public sealed class SyncLightRangeToScale : Behaviour
{
    public float lightRange = 1;

    protected override void OnStarted()
    {
        if (Get<Light>() is { } light) light.Range = lightRange * Transform.WorldScale.Y;
    }
}

/// <summary>Gives several particle systems the same two colours.</summary>
public sealed class ColorParticleSystems : Behaviour
{
    public List<ParticleSystem> ParticleSystems = [];
    public Color PrimaryColor = Color.White, SecondaryColor = Color.White;

    public void ApplyColor()
    {
        foreach (var particles in ParticleSystems) particles.Color = (SecondaryColor, PrimaryColor);
    }

    protected override void OnStarted() => ApplyColor();
}

/// <summary>Starts and stops several particle systems together.</summary>
public sealed class ParticleEmissionControl : Behaviour
{
    public List<ParticleSystem> _particleSystems = [];
    public bool _emitOnAwake;

    public void StartEmitting() => Set(true);
    public void StopEmitting() => Set(false);

    protected override void OnCreated() => Set(_emitOnAwake);

    private void Set(bool emits)
    {
        foreach (var particles in _particleSystems) particles.Emitting = emits;
    }
}

/// <summary>Pauses a particle system now and then.</summary>
public sealed class ControlParticleLoop : Behaviour
{
    public ParticleSystem? ParticleSystem;
    public MinMaxFloat SecondsToRunLoop, SecondsToPauseLoop;

    protected override void OnStarted() => Run(Loop());

    private IEnumerator Loop()
    {
        while (ParticleSystem != null)
        {
            yield return new WaitSeconds(SecondsToRunLoop.RandomValue());
            if (ParticleSystem == null) yield break;
            ParticleSystem.Loop = false;
            yield return new WaitSeconds(ParticleSystem.Duration + SecondsToPauseLoop.RandomValue());
            if (ParticleSystem == null) yield break;
            ParticleSystem.Loop = true;
            // A particle system ends with its last particle, so it has to be started again.
            ParticleSystem.Play();
        }
    }
}
