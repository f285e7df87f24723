using System.Collections;
using Engine;
using Engine.Views;
using KalnCore;

namespace KalnClient;

// Small components that turn, scale and lead the object on which they sit

/// <summary>Turns evenly, in its own space and in that of the world. Speeds are degrees a second.</summary>
public sealed class RotateObject : Behaviour
{
    /// <summary>The step for which turns are worked out; others are taken in proportion.</summary>
    public const float defaultTimeStep = 1 / 30f;

    [FromView] public float RotationSpeedX, RotationSpeedY, RotationSpeedZ, localRotationSpeedX, localRotationSpeedY, localRotationSpeedZ;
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

/// <summary>Whirls about its upright axis, each one in another size, speed and direction.</summary>
public sealed class RotationScript : Behaviour
{
    private const int Lean = 40;

    [FromView] public float speedMin = 200, speedMax = 400, scaleMin = 0.5f, scaleMax = 1.5f;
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

/// <summary>Grows or shrinks to a size as soon as it is there.</summary>
public sealed class ScaleOverTime : Behaviour
{
    [FromView] public Vector3 scaleTo;
    [FromView] public float scaleDuration = 1;
    [FromView] public Curve curve = Curve.Linear(0, 1);

    public IEnumerator Scale(float time)
    {
        var start = Transform.LocalScale;
        for (var t = 0f; t <= time; t += Clock.Delta)
        {
            Transform.LocalScale = Vector3.Lerp(start, scaleTo, Math.Clamp(curve.At(time > 0 ? t / time : 1), 0, 1));
            yield return null;
        }
        // The last frame hardly ever falls on the very end.
        Transform.LocalScale = Vector3.Lerp(start, scaleTo, Math.Clamp(curve.At(1), 0, 1));
    }

    protected override void OnStarted() => Run(Scale(scaleDuration));
}

/// <summary>Grows or shrinks by a factor a second, for as long as it is there.</summary>
public sealed class ScaleObject : Behaviour
{
    [FromView] public Vector3 targetScaleMultiplier = Vector3.One;
    [FromView] public float speed = 1;

    protected override void OnFixedStep() =>
        Transform.LocalScale = Vector3.Lerp(Transform.LocalScale, Transform.LocalScale * targetScaleMultiplier, Math.Clamp(speed * Clock.FixedStep, 0, 1));
}

/// <summary>Moves along with something, as far from it as it stood from the origin.</summary>
public sealed class InheritPosition : Behaviour
{
    [FromView(Optional = true)] public Transform? parentPositionTransform;

    /// <summary>Keeps its own height.</summary>
    [FromView] public bool notYAxis;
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

/// <summary>Has the same size as something else.</summary>
public sealed class InheritScale : Behaviour
{
    [FromView(Optional = true)] public Transform? parentScaleTransform;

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

/// <summary>Faces its target, step by step.</summary>
public sealed class LookAtObject : Behaviour
{
    [FromView(Optional = true)] public Transform? target;

    protected override void OnFixedStep()
    {
        if (target != null && target.Position != Transform.Position) Transform.LookAt(target.Position);
    }
}

/// <summary>Shows its front to the camera.</summary>
public sealed class CameraFacingBillboard : Behaviour
{
    [FromView] public bool update = true;
    [FromView(Optional = true)] public Camera? referenceCamera;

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

/// <summary>Stands on whatever lies below it.</summary>
public sealed class SnapToGround : Behaviour
{
    private const float Above = 100;

    /// <summary>Leans as the ground does.</summary>
    [FromView] public bool alignToGround;

    public void rayCast()
    {
        var at = Transform.Position;
        if (!Physics.Cast(new(at with { Y = Above }, -Vector3.UnitY), float.MaxValue, ~0, out var ground)) return;
        Transform.Position = at with { Y = ground.Point.Y };
        if (alignToGround) Transform.LookAt(Transform.Position + Transform.Forward, ground.Normal);
    }

    protected override void OnCreated() => rayCast();
}

/// <summary>Begins its clip somewhere within it, so that neighbours do not move alike.</summary>
public sealed class AnimationOffset : Behaviour
{
    [FromView] public float offsetSeconds;
    private ClipPlayer? _animation;

    protected override void OnCreated() => _animation = Get<ClipPlayer>();

    protected override void OnEnabled()
    {
        if (_animation is not { Clip: { } clip } || _animation[clip.Name] is not { } state) return;
        state.Time = offsetSeconds;
        _animation.Play(clip.Name);
    }
}

/// <summary>Plays its clips at another speed each time it appears.</summary>
public sealed class RandomAnimSpeed : Behaviour
{
    public const float Slowest = 0.1f, Fastest = 2.5f;

    [FromView] public float minSpeed = Slowest, maxSpeed = Fastest;

    /// <summary>Where an animator begins, in seconds.</summary>
    [FromView] public float minPlaybackTime, maxPlaybackTime;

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

/// <summary>The same, once, for models that are put together at run time.</summary>
public sealed class RuntimeSkinRandomAnimSpeed : Behaviour
{
    protected override void OnStarted() => RandomAnimSpeed.Change(Get<ClipPlayer>(), RandomAnimSpeed.Slowest, RandomAnimSpeed.Fastest);
}
