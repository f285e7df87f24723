using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>The place of an effect.</summary>
public enum CreateObjectPosition
{
    CasterBase = 0,
    CasterWeaponTip = 1,
    CasterHead = 2,
    CasterChest = 3,
    TargetBase = 4,
    TargetWeaponTip = 5,
    TargetHead = 6,
    TargetChest = 7,
}

public static class CreateObjectPositionExtensions
{
    public static bool IsTargetPosition(this CreateObjectPosition pos) => pos >= CreateObjectPosition.TargetBase;
}

/// <summary>The look and the sounds of a projectile.</summary>
public sealed class ProjectileAnimationEventConfig : Behaviour
{
    public AProjectile ProjectilePrefab = null!;
    public SoundEvent SoundToPlayOnStart = null!, SoundToPlayOnImpact = null!;
    public SceneObject? ObjectToInstantiateOnStart, ObjectToInstantiateOnImpact;

    public override string ToString() =>
        $"[ProjectileAnimationEventConfig ProjectilePrefab: {ProjectilePrefab?.SceneObject.Name}, ObjectToInstantiateOnStart: {ObjectToInstantiateOnStart?.Name}, ObjectToInstantiateOnImpact: {ObjectToInstantiateOnImpact?.Name} ]";
}

/// <summary>A projectile that flies by itself in battle time, reports its impact and its end, and returns to the pool.</summary>
public abstract class AProjectile : AFlight
{
    /// <summary>Called once in a flight, right before the projectile returns to the pool.</summary>
    public Action<AProjectile>? OnReturned;

    public abstract void StartFlying(Action<Vector3>? onHitTarget, Action onFinished, float delay = 0);
    public virtual Vector3 GetTarget() => default;

    protected void ReturnToPool()
    {
        OnReturned?.Invoke(this);
        EffectPool.Release(SceneObject);
    }
}

/// <summary>A projectile that flies straight to a point.</summary>
public class Projectile : AProjectile
{
    /// <summary>The speed in world units a second over the seconds of the flight. For flights with a fixed duration only the last key counts, which is that duration.</summary>
    public Curve SpeedOverTime = null!;
    public bool IsConstantTime, WaitForTimeBeforeDeath;
    public float DestroyAfterTime = 0.1f, SecondsToStayAliveAfterEnd, speedMultiplier = 1;
    public SceneObject? objectToHideDuringDelay;
    public Action? OnImpact;

    public bool IsCurrentlyFlying { get; set; }
    public Vector3 Target { get; set; }
    public override Vector3 GetTarget() => Target;

    /// <param name="offsetBounds">Adds a random offset within this box to the target.</param>
    public void SetTarget(Vector3 endPosition, Box? offsetBounds = null)
    {
        var (low, high) = offsetBounds is { } box ? (box.Min, box.Max) : default;
        Target = endPosition + new Vector3(Rng.Range(low.X, high.X), Rng.Range(low.Y, high.Y), Rng.Range(low.Z, high.Z));
    }

    public void StartFlying(Action onFinished) => StartFlying(null, onFinished);

    public override void StartFlying(Action<Vector3>? onHitTarget, Action onFinished, float delay = 0)
    {
        SceneObject.SetActive(true);
        Run(Fly(onHitTarget, onFinished, delay));
    }

    private IEnumerator Fly(Action<Vector3>? onHitTarget, Action onFinished, float delay)
    {
        IsCurrentlyFlying = true;
        objectToHideDuringDelay?.SetActive(false);
        yield return BattleTime.WaitForSeconds(delay);
        objectToHideDuringDelay?.SetActive(true);
        var start = Transform.Position;
        Transform.LookAt(Target);
        yield return IsConstantTime ? MoveInConstantTime(start, Target) : Move(Target);

        IsCurrentlyFlying = false;
        OnImpact?.Invoke();
        onHitTarget?.Invoke(start);
        if (WaitForTimeBeforeDeath) yield return BattleTime.WaitForSeconds(DestroyAfterTime);
        if (SecondsToStayAliveAfterEnd > 0)
        {
            onFinished?.Invoke();
            yield return BattleTime.WaitForSeconds(SecondsToStayAliveAfterEnd);
            ReturnToPool();
        }
        else
        {
            ReturnToPool();
            onFinished?.Invoke();
        }
    }

    private IEnumerator Move(Vector3 target)
    {
        var last = float.MaxValue;
        for (float time = 0;; time += BattleTime.DeltaTime)
        {
            var step = SpeedOverTime.At(time) * BattleTime.DeltaTime * speedMultiplier;
            var distance = Vector3.DistanceSquared(Transform.Position, target);
            if (step * step >= distance || distance > last) break;
            last = distance;
            Transform.Position += Transform.Forward * step;
            yield return null;
        }
        Transform.Position = target;
    }

    private IEnumerator MoveInConstantTime(Vector3 start, Vector3 target)
    {
        for (float time = 0; time < SpeedOverTime.End; time += BattleTime.DeltaTime * speedMultiplier)
        {
            Transform.Position = Vector3.Lerp(start, target, time / SpeedOverTime.End);
            yield return null;
        }
        Transform.Position = target;
    }
}

/// <summary>A missile that starts in one direction and then turns to its target.</summary>
public sealed class SeekerProjectile : AProjectile
{
    public float _duration = 0.5f, _startForce = 3, SecondsToStayAliveAfterEnd = 2;
    public Action? OnImpact;
    private Vector3 _startDirection, _target;
    private Tween? _tween;

    public void Init(Vector3 startDirection, Vector3 target) => (_startDirection, _target) = (startDirection, target);
    public override Vector3 GetTarget() => _target;

    public override void StartFlying(Action<Vector3>? onHitTarget, Action onFinished, float delay = 0)
    {
        SceneObject.SetActive(true);
        Run(Fly(onHitTarget, onFinished));
    }

    private IEnumerator Fly(Action<Vector3>? onHitTarget, Action onFinished)
    {
        var start = Transform.Position;
        _tween?.Destroy();
        _tween = Tween.Along(Transform, new([start, start, start + _startDirection * _startForce, _target, _target]), _duration, faceAhead: true).OnBattleTime();
        yield return _tween.End;
        OnImpact?.Invoke();
        onHitTarget?.Invoke(Transform.Position);
        onFinished?.Invoke();
        OnProjectileFinished();
        yield return BattleTime.WaitForSeconds(SecondsToStayAliveAfterEnd);
        ReturnToPool();
    }
}

/// <summary>A projectile that flies from target to target. The code that has started it has to return it to the pool.</summary>
public class MultiTargetProjectile : AProjectile
{
    /// <summary>The duration of the whole flight in seconds.</summary>
    public float overallTime = 1;
    private const int StepsPerTarget = 24;

    private List<Vector3> _targets = [];
    private bool _returnToStartingPosition, _isFlying;
    private Action? _onFinished;

    /// <summary>Sets the targets. It has to be called before each flight.</summary>
    public void SetTargets(List<Vector3> targets, bool returnToStartPosition = true) => (_targets, _returnToStartingPosition) = ([.. targets], returnToStartPosition);

    public override void StartFlying(Action<Vector3>? onHitTarget, Action onFinished, float delay = 0)
    {
        (_onFinished, _isFlying) = (onFinished, true);
        SceneObject.SetActive(true);
        Run(Fly(onHitTarget));
    }

    protected override void OnDisabled()
    {
        if (!Globals.ApplicationQuit) Finish();
    }

    private IEnumerator Fly(Action<Vector3>? onHitTarget)
    {
        var start = Transform.Position;
        SplinePath path = new([start, start, .. _targets, .. _returnToStartingPosition ? [start, start] : new[] { _targets.Count > 0 ? _targets[^1] : start }]);
        var passages = FindPassages(path);
        var next = 0;
        for (float time = 0; time < overallTime;)
        {
            time += BattleTime.DeltaTime;
            var share = float.Clamp(time / overallTime, 0, 1);
            var (at, ahead) = (path.At(share), path.At(share + 0.01f));
            Transform.Position = at;
            if (Vector3.DistanceSquared(at, ahead) > 1e-8f) Transform.LookAt(ahead);
            while (next < _targets.Count && share >= passages[next])
            {
                onHitTarget?.Invoke(at);
                next++;
            }
            yield return null;
        }
        Finish();
    }

    /// <summary>Calculates the share of the way at which each target is passed. The path visits them in their order.</summary>
    private float[] FindPassages(SplinePath path)
    {
        var passages = new float[_targets.Count];
        var steps = (_targets.Count + 1) * StepsPerTarget;
        var from = 0;
        for (var i = 0; i < passages.Length; i++)
        {
            var (best, nearest) = (from, float.MaxValue);
            for (var step = from; step <= steps; step++)
            {
                var distance = Vector3.DistanceSquared(path.At(step / (float)steps), _targets[i]);
                // The next time that the path comes near belongs to another round.
                if (distance > nearest && nearest < 1) break;
                if (distance < nearest) (best, nearest) = (step, distance);
            }
            passages[i] = best / (float)steps;
            from = best;
        }
        return passages;
    }

    private void Finish()
    {
        if (!_isFlying) return;
        _isFlying = false;
        _onFinished?.Invoke();
        OnProjectileFinished();
        OnReturned?.Invoke(this);
    }
}

/// <summary>Repeats the flight of a projectile between two places, to test its look.</summary>
public sealed class ProjectileTester : Behaviour
{
    public Transform? StartPosition, EndPosition;
    public AProjectile? ProjectilePrefab;

    public void LaunchProjectile()
    {
        if (StartPosition == null || EndPosition == null || ProjectilePrefab == null) return;
        if (EffectPool.Get(ProjectilePrefab.SceneObject, StartPosition.Position).Get<Projectile>() is not { } projectile) return;
        projectile.SetTarget(EndPosition.Position);
        projectile.StartFlying(LaunchProjectile);
    }

    protected override void OnStarted() => LaunchProjectile();
}
