using System.Collections;
using Engine;

namespace KalnClient;

// Flying animals that decorate boards or belong to abilities

/// <summary>Controls a flock of birds that keep together and fly to one target after the other.</summary>
public sealed class BoidController : Behaviour
{
    private const float Scatter = 0.3f;

    /// <summary>The template of a bird, with a <see cref="BoidBehaviour"/>.</summary>
    public SceneObject? boidPrefab;
    public int SpawnCount = 10;

    /// <summary>Speeds are in units a second. The variation is the share by which a bird may be slower.</summary>
    public float SpawnRadius = 4, Velocity = 6, VelocityVariation = 0.5f;

    /// <summary>How quickly birds turn, and the distance at which they notice each other.</summary>
    public float RotationCoeff = 4, NeighborDist = 2;
    public float SeparationWeight = 1, CohesionWeight = 1, TargetWeight = 2;

    /// <summary>The targets of the flock. Without any the birds just keep together.</summary>
    public List<Transform> Targets = [];

    /// <summary>The seconds until the flock flies to the next target.</summary>
    public float TargetSwitchDelay;
    private readonly List<BoidBehaviour> _boids = [];

    public Transform? CurrentTarget { get; private set; }
    public IReadOnlyList<BoidBehaviour> Boids => _boids;

    public SceneObject? Spawn() => Spawn(Transform.Position + Rng.InSphere() * SpawnRadius);

    public SceneObject? Spawn(Vector3 position)
    {
        if (boidPrefab == null) return null;
        var bird = Clone(boidPrefab);
        bird.Transform.Position = position;
        bird.Transform.Rotation = Quaternion.Slerp(Transform.Rotation, Turn.By(Rng.Range(0, 360f), Rng.Range(0, 360f), Rng.Range(0, 360f)), Scatter);
        bird.SetActive(true);
        if (bird.Get<BoidBehaviour>() is not { } boid) return bird;
        boid.controller = this;
        boid.Init(Velocity + Velocity * VelocityVariation * Rng.Range(-1, 1));
        _boids.Add(boid);
        return bird;
    }

    protected override void OnStarted()
    {
        for (var i = 0; i < SpawnCount; i++) Spawn();
        if (Targets.Count == 0) return;
        CurrentTarget = Targets[0];
        Run(SwitchTargets());
    }

    /// <summary>Also runs when the flock is shown again.</summary>
    protected override void OnEnabled()
    {
        if (CurrentTarget != null) Run(SwitchTargets());
    }

    private IEnumerator SwitchTargets()
    {
        while (true)
        {
            yield return TargetSwitchDelay > 0 ? new WaitSeconds(TargetSwitchDelay) : null;
            CurrentTarget = Targets.RandomElementWithEngineRandom();
        }
    }
}

/// <summary>One bird of a flock.</summary>
public sealed class BoidBehaviour : Behaviour
{
    private const float BeatsPerSpeed = 0.3f;

    public BoidController? controller;
    private Animator? _animator;
    private float _velocity;

    public float Velocity => _velocity;
    public void Init(float velocity) => _velocity = velocity;

    /// <summary>The direction away from another bird, which is stronger the closer that bird is.</summary>
    public Vector3 GetSeparationVector(Transform target)
    {
        var away = Transform.Position - target.Position;
        var distance = away.Length();
        return distance < 1e-5f ? default : away * (Math.Clamp(1 - distance / controller!.NeighborDist, 0, 1) / distance);
    }

    protected override void OnStarted() => _animator = Get<Animator>();

    protected override void OnLateFrame()
    {
        if (controller == null)
        {
            Destroy(SceneObject);
            return;
        }
        if (_animator != null) _animator.Speed = _velocity * BeatsPerSpeed;
        var (at, separation, alignment, cohesion, count) = (Transform.Position, Vector3.Zero, controller.Transform.Forward, Vector3.Zero, 1);
        // The list of the flock is used, so that a bird need not search the scene for its neighbours.
        for (var i = 0; i < controller.Boids.Count; i++)
        {
            var other = controller.Boids[i];
            if (other == this || other == null || Vector3.DistanceSquared(other.Transform.Position, at) > controller.NeighborDist * controller.NeighborDist) continue;
            separation += GetSeparationVector(other.Transform);
            alignment += other.Transform.Forward;
            cohesion += other.Transform.Position;
            count++;
        }
        // The sum starts at the world's origin, which counts as one more bird. This keeps flocks above the board.
        var together = Ahead(cohesion / count - at);
        var target = controller.CurrentTarget is { } wanted && wanted != null ? Ahead(wanted.Position - at) : default;
        var direction = Ahead(alignment / count + separation * controller.SeparationWeight + together * controller.CohesionWeight + target * controller.TargetWeight);
        if (direction != default)
        {
            var goal = Turn.Towards(direction);
            if (Quaternion.Dot(goal, Transform.Rotation) <= 0.999999f) Transform.Rotation = Quaternion.Slerp(goal, Transform.Rotation, MathF.Exp(-controller.RotationCoeff * Clock.Delta));
        }
        Transform.Position += Transform.Forward * (_velocity * Clock.Delta);
    }

    private static Vector3 Ahead(Vector3 way) => way.Length() > 1e-5f ? Vector3.Normalize(way) : default;
}

/// <summary>Lets a bird fly in a wavering curve to its target through a third place, and reports when it arrives.</summary>
public sealed class MurderOfCrowsBird : Behaviour
{
    private const int FewestParts = 4, Seeds = 1000;

    /// <summary>The share of the flight after which the target counts as reached in any case.</summary>
    private const float LatestHit = 0.9f;

    /// <summary>The time of the whole flight is in seconds.</summary>
    public float NoiseScale = 1, NoiseFrequency = 1, Time = 2, WaypointSpacing = 1, TargetReachedThreshold = 0.1f;
    public Transform? birdTransform;
    public bool FlyOnStart;
    public Transform? TargetTransform, StartTransform, EndTransform;
    private int _seed = -1;
    private Vector3 _targetPosition, _startPosition, _endPosition;
    private bool _hasReachedTarget;

    public void SetTarget(Vector3 target, Vector3 startPosition, Vector3 endPosition) => (_targetPosition, _startPosition, _endPosition) = (target, startPosition, endPosition);

    /// <summary>Starts the flight. The callback is called only once in the bird's life.</summary>
    public Tween StartFlying(Action? onTargetReached)
    {
        _seed = Rng.Range(0, Seeds);
        List<Vector3> nodes = [.. CreateWayPoints(_startPosition, _targetPosition, WaypointSpacing).SkipLast(1), _targetPosition, .. CreateWayPoints(_targetPosition, _endPosition, WaypointSpacing).Skip(1)];
        var bird = birdTransform == null ? Transform : birdTransform;
        // The first and the last point of a path only bend it, so the real ends are added twice.
        var flight = Tween.Along(bird, new([nodes[0], .. nodes, nodes[^1]]), Time, faceAhead: true);
        flight.Delta = static () => BattleTime.DeltaTime;
        return flight.OnUpdate(flown =>
        {
            if (_hasReachedTarget || Vector3.Distance(bird.Position, _targetPosition) >= TargetReachedThreshold && flown.Elapsed / flown.Duration <= LatestHit) return;
            _hasReachedTarget = true;
            onTargetReached?.Invoke();
        });
    }

    public List<Vector3> CreateWayPoints(Vector3 startPosition, Vector3 endPosition, float spacing)
    {
        var way = endPosition - startPosition;
        var length = way.Length();
        var ahead = length > 1e-5f ? way / length : default;
        var count = Math.Max(FewestParts, (int)(length / spacing));
        var aside = Vector3.Cross(ahead, Vector3.UnitY) + Vector3.UnitY;
        return [.. Enumerable.Range(0, count + 1).Select(i =>
        {
            var at = startPosition + way * i / count;
            return at + aside * ((2 * Maths.Perlin(at.X * NoiseFrequency + _seed, at.Z * NoiseFrequency + _seed) - 1) * NoiseScale);
        })];
    }

    protected override void OnStarted()
    {
        if (!FlyOnStart || TargetTransform == null || StartTransform == null || EndTransform == null) return;
        SetTarget(TargetTransform.Position, StartTransform.Position, EndTransform.Position);
        StartFlying(null);
    }
}

/// <summary>Lets an object circle around a place at a varying distance, and bob.</summary>
public sealed class Orbit : Behaviour
{
    private const float TwoPi = MathF.Tau;

    /// <summary>The middle of the circle; null for the place where the object stood at first.</summary>
    public Transform? Origin;

    /// <summary>The speed is in radians a second and is negative for objects that face forwards. The magnitude is the height of bobbing, the frequency its number in each round.</summary>
    public float Radius = 2, Speed = 1, NoiseScale, NoiseFrequency = 1, Frequency = 1, Magnitude = 1, BankingScale = 1;

    /// <summary>Whether the middle stays at its first position when the origin moves.</summary>
    public bool UseFixedOriginPosition;
    private float _posAround;
    private Vector3 _originPosition;

    protected override void OnStarted()
    {
        _originPosition = Origin == null ? Transform.Position : Origin.Position;
        // The seed depends on the position, so that objects in one place always start alike.
        Rng.Seed((int)Transform.Position.X);
        _posAround = Rng.Range(0, TwoPi);
    }

    protected override void OnFixedStep()
    {
        _posAround += Clock.FixedStep * Speed;
        if (_posAround > TwoPi) _posAround = 0;
        var (sin, cos) = MathF.SinCos(_posAround);
        if (!UseFixedOriginPosition && Origin != null) _originPosition = Origin.Position;
        var (away, bob) = (new Vector3(sin, 0, cos), Magnitude * MathF.Sin(_posAround * Frequency));
        Transform.Position = _originPosition + away * (Radius + (1 - 2 * Maths.Perlin(sin * NoiseFrequency, cos * NoiseFrequency)) * NoiseScale) + new Vector3(0, bob, 0);
        Transform.Forward = Vector3.Cross(away, Vector3.UnitY) + new Vector3(0, bob * BankingScale, 0);
    }
}

/// <summary>Turns an object in the direction in which it moves.</summary>
public sealed class OrientByMovement : Behaviour
{
    /// <summary>Whether it turns only sideways, not up and down.</summary>
    public bool flat;
    private bool _isInit;
    private Vector3 _lastPos, _currentPos;

    protected override void OnLateFrame()
    {
        _currentPos = Transform.Position;
        var way = _currentPos - _lastPos;
        if (flat) way.Y = 0;
        if (_isInit && way.LengthSquared() >= 1e-10f) Transform.Rotation = Turn.Towards(way);
        (_lastPos, _isInit) = (_currentPos, true);
    }
}
