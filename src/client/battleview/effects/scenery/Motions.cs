using System.Collections;
using Engine;
using KalnCore;

namespace KalnClient;

// Small components that turn, scale and move their object

/// <summary>Turns its object evenly, in its own space and in that of the world. Speeds are in degrees a second.</summary>
public sealed class RotateObject : Behaviour
{
    /// <summary>The time step for which the turns are given. They are scaled for other steps.</summary>
    public const float defaultTimeStep = 1 / 30f;

    public float RotationSpeedX, RotationSpeedY, RotationSpeedZ, localRotationSpeedX, localRotationSpeedY, localRotationSpeedZ;
    private Quaternion _localRotation, _worldRotation, _timeAdjustedLocalRotation, _timeAdjustedWorldRotation;
    private float _lastDeltaTime = -1;
    private bool _hasWorldSpaceRotation;

    public void InitRotation()
    {
        _localRotation = About(localRotationSpeedX, localRotationSpeedY, localRotationSpeedZ);
        _worldRotation = About(RotationSpeedX, RotationSpeedY, RotationSpeedZ);
        _hasWorldSpaceRotation = RotationSpeedX != 0 || RotationSpeedY != 0 || RotationSpeedZ != 0;
        _lastDeltaTime = -1;
    }

    public void AdjustRotation(float deltaTime)
    {
        TimeScaleQuaternion(_localRotation, out _timeAdjustedLocalRotation, deltaTime);
        if (_hasWorldSpaceRotation) TimeScaleQuaternion(_worldRotation, out _timeAdjustedWorldRotation, deltaTime);
        _lastDeltaTime = deltaTime;
    }

    public void TimeScaleQuaternion(Quaternion q, out Quaternion result, float dt)
    {
        var share = dt / defaultTimeStep;
        result = Quaternion.Normalize(new(share * q.X, share * q.Y, share * q.Z, 1 + share * (q.W - 1)));
    }

    protected override void OnStarted() => InitRotation();

    protected override void OnFixedStep()
    {
        if (Clock.FixedStep != _lastDeltaTime) AdjustRotation(Clock.FixedStep);
        if (_hasWorldSpaceRotation) Transform.Rotation = Quaternion.Normalize(_timeAdjustedWorldRotation * Transform.Rotation);
        Transform.LocalRotation = Quaternion.Normalize(Transform.LocalRotation * _timeAdjustedLocalRotation);
    }

    private static Quaternion About(float x, float y, float z) =>
        Turn.About(Vector3.UnitX, x * defaultTimeStep) * Turn.About(Vector3.UnitY, y * defaultTimeStep) * Turn.About(Vector3.UnitZ, z * defaultTimeStep);
}

/// <summary>Turns its object about the upright axis, with a random size, speed and direction.</summary>
public sealed class RotationScript : Behaviour
{
    private const int Lean = 40;

    public float speedMin = 200, speedMax = 400, scaleMin = 0.5f, scaleMax = 1.5f;
    private float _speed, _scale;

    protected override void OnStarted()
    {
        (_speed, _scale) = (Rng.Range(speedMin, speedMax), Rng.Range(scaleMin, scaleMax));
        Transform.LocalScale = new(_scale);
        if (Rng.Range(-1, 1) == 0) (_speed, Transform.LocalScale) = (-_speed, new(_scale, _scale, -_scale));
        Transform.Rotate(new(0, 0, Rng.Range(-Lean, Lean)));
        Transform.Rotate(new(0, -Rng.Range(0, 360), 0));
    }

    protected override void OnFrame() => Transform.Rotate(new(0, -_speed * Clock.Delta, 0));
}

/// <summary>Scales its object to a given size as soon as it appears.</summary>
public sealed class ScaleOverTime : Behaviour
{
    public Vector3 scaleTo;
    public float scaleDuration = 1;
    public Curve curve = Curve.Linear(0, 1);

    public IEnumerator Scale(float time)
    {
        var start = Transform.LocalScale;
        for (var t = 0f; t <= time; t += Clock.Delta)
        {
            Transform.LocalScale = Vector3.Lerp(start, scaleTo, Math.Clamp(curve.At(time > 0 ? t / time : 1), 0, 1));
            yield return null;
        }
        // The last frame hardly ever falls on the exact end, so the final size is set here.
        Transform.LocalScale = Vector3.Lerp(start, scaleTo, Math.Clamp(curve.At(1), 0, 1));
    }

    protected override void OnStarted() => Run(Scale(scaleDuration));
}

/// <summary>Scales its object all the time, by a factor a second.</summary>
public sealed class ScaleObject : Behaviour
{
    public Vector3 targetScaleMultiplier = Vector3.One;
    public float speed = 1;

    protected override void OnFixedStep() =>
        Transform.LocalScale = Vector3.Lerp(Transform.LocalScale, Transform.LocalScale * targetScaleMultiplier, Math.Clamp(speed * Clock.FixedStep, 0, 1));
}

/// <summary>Moves its object along with another one, at its initial distance from the origin.</summary>
public sealed class InheritPosition : Behaviour
{
    public Transform? parentPositionTransform;

    /// <summary>Whether the object keeps its own height.</summary>
    public bool notYAxis;
    private Vector3 _offset;

    protected override void OnCreated()
    {
        _offset = Transform.Position;
        if (parentPositionTransform == null)
            KalnViewLogger.Log("parentPositionTransform not set in InheritPosition script - " + RenderUtil.GetHierarchyString(Transform), LogTopic.BattleVisuals, LogLevel.Error);
    }

    protected override void OnFrame()
    {
        if (parentPositionTransform == null) return;
        var at = parentPositionTransform.Position + _offset;
        Transform.Position = notYAxis ? at with { Y = Transform.Position.Y } : at;
    }
}

/// <summary>Gives its object the same size as another one.</summary>
public sealed class InheritScale : Behaviour
{
    public Transform? parentScaleTransform;

    protected override void OnCreated()
    {
        if (parentScaleTransform == null)
            KalnViewLogger.Log("parentScaleTransform not set in InheritScale script - " + RenderUtil.GetHierarchyString(Transform), LogTopic.BattleVisuals, LogLevel.Error);
    }

    protected override void OnLateFrame()
    {
        if (parentScaleTransform != null) Transform.LocalScale = parentScaleTransform.LocalScale;
    }
}

/// <summary>Turns its object towards a target, a little in each frame.</summary>
public sealed class LookAtObject : Behaviour
{
    public Transform? target;

    protected override void OnFixedStep()
    {
        if (target != null && target.Position != Transform.Position) Transform.LookAt(target.Position);
    }
}

/// <summary>Turns the front of its object to the camera.</summary>
public sealed class CameraFacingBillboard : Behaviour
{
    public bool update = true;
    public Camera? referenceCamera;

    public void FaceCamera()
    {
        if (referenceCamera == null) return;
        Transform.LookAt(Transform.Position + referenceCamera.Transform.Forward, referenceCamera.Transform.Up);
    }

    protected override void OnCreated()
    {
        referenceCamera = Camera.Main;
        FaceCamera();
    }

    protected override void OnFixedStep()
    {
        if (update) FaceCamera();
    }
}

/// <summary>Puts its object on the ground below it.</summary>
public sealed class SnapToGround : Behaviour
{
    private const float Above = 100;

    /// <summary>Whether the object leans like the ground.</summary>
    public bool alignToGround;

    public void rayCast()
    {
        var at = Transform.Position;
        if (!Physics.Cast(new(at with { Y = Above }, -Vector3.UnitY), float.MaxValue, ~0, out var ground)) return;
        Transform.Position = at with { Y = ground.Point.Y };
        if (alignToGround) Transform.LookAt(Transform.Position + Transform.Forward, ground.Normal);
    }

    protected override void OnCreated() => rayCast();
}

/// <summary>Starts the clip at a random time, so that neighbours do not move alike.</summary>
public sealed class AnimationOffset : Behaviour
{
    public float offsetSeconds;
    private ClipPlayer? _animation;

    protected override void OnCreated() => _animation = Get<ClipPlayer>();

    protected override void OnEnabled()
    {
        if (_animation is not { Clip: { } clip } || _animation[clip.Name] is not { } state) return;
        state.Time = offsetSeconds;
        _animation.Play(clip.Name);
    }
}

/// <summary>Plays the clips at a different random speed each time the object appears.</summary>
public sealed class RandomAnimSpeed : Behaviour
{
    public const float Slowest = 0.1f, Fastest = 2.5f;

    public float minSpeed = Slowest, maxSpeed = Fastest;

    /// <summary>The range of times at which the animator begins, in seconds.</summary>
    public float minPlaybackTime, maxPlaybackTime;

    protected override void OnEnabled()
    {
        Change(Get<ClipPlayer>(), minSpeed, maxSpeed);
        if (Get<Animator>() is not { Ready: true } animator) return;
        animator.Speed = Rng.Range(minSpeed, maxSpeed);
        if (animator.Current is { Length: > 0 } state) animator.Play(state.Hash, Rng.Range(minPlaybackTime, maxPlaybackTime) / state.Length);
    }

    internal static void Change(ClipPlayer? player, float slowest, float fastest)
    {
        foreach (var state in player?.States ?? []) state.Speed = Rng.Range(slowest, fastest);
    }
}

/// <summary>Sets a random speed for the clips once, for models that are put together at run time.</summary>
public sealed class RuntimeSkinRandomAnimSpeed : Behaviour
{
    protected override void OnStarted() => RandomAnimSpeed.Change(Get<ClipPlayer>(), RandomAnimSpeed.Slowest, RandomAnimSpeed.Fastest);
}
