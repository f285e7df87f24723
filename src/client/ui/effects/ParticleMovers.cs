/*
 * Moves particles, or objects along with them, by script. The movers read a system's particles
 * into a shared buffer, and those that pull write the changed positions back. ParticleAttractor
 * and ParticleAttractorBySpeedExp do so after each frame of a playing system, while
 * ParticleAttractorOverLifetime pauses its system and advances it itself in fixed steps.
 * SpawnAndFollowParticles only reads, and places cloned objects. RotateOverTime stands apart and
 * turns its own object.
 */
using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Base class for components that change a system's particles after each frame. All share one buffer, whose content is only valid during the change.</summary>
public abstract class ParticleMover : Behaviour
{
    protected const int MaxParticles = 1000;

    /// <summary>
    /// Each thread has its own buffer. An initializer here would run for one thread only, so Buffer
    /// creates the array on first use.
    /// </summary>
    [ThreadStatic] private static Particle[]? _buffer;

    public ParticleSystem? Particles;

    protected static Particle[] Buffer => _buffer ??= new Particle[MaxParticles];

    /// <summary>The component's position, in the same space as those of the particles.</summary>
    protected Vector3 Own => Particles!.Space == ParticleSpace.Local ? Particles.Transform.ToLocal(Transform.Position) : Transform.Position;
}

/// <summary>Pulls particles to its own position, where each arrives at the end of its life.</summary>
public sealed class ParticleAttractor : ParticleMover
{
    public enum AnimationDelayMode { AnimateAfterSeconds = 0, StartAnimatingWhenLifetimeReachesValue = 1 }

    public AnimationDelayMode AnimationDelayModeValue;
    /// <summary>
    /// AnimateAfterSeconds counts from a particle's birth, StartAnimatingWhenLifetimeReachesValue
    /// is compared with the life it has left. AnimationDelayModeValue picks which one applies.
    /// </summary>
    public float AnimateAfterSeconds, StartAnimatingWhenLifetimeReachesValue = 1, TimeToTargetOffset = 0.2f, ExtraSpeed = 1;

    /// <summary>Called with the change in the number of particles, which is negative.</summary>
    public Action<int>? OnParticlesFinished;
    public Action? OnLastParticleFinished;
    /// <summary>
    /// The number of particles in the previous frame. Going from 5 to 3 reports -2; births in the
    /// same frame are offset against deaths.
    /// </summary>
    public int lastParticleAmount;

    public bool ShouldAnimateAfterSeconds() => AnimationDelayModeValue == AnimationDelayMode.AnimateAfterSeconds;
    public bool ShouldStartAnimatingWhenLifetimeReachesValue() => AnimationDelayModeValue == AnimationDelayMode.StartAnimatingWhenLifetimeReachesValue;

    protected override void OnLateFrame()
    {
        // With its last particle the system stops by itself; that particle has to be counted, too.
        if (Particles == null || !Particles.Playing && (Particles.Count > 0 || lastParticleAmount == 0))
        {
            lastParticleAmount = 0;
            return;
        }
        var (particles, target) = (Buffer, Own);
        var count = Particles.Read(particles);
        for (var i = 0; i < count; i++)
        {
            ref var particle = ref particles[i];
            if (ShouldAnimateAfterSeconds() && particle.StartLife - particle.Life <= AnimateAfterSeconds ||
                ShouldStartAnimatingWhenLifetimeReachesValue() && particle.Life > StartAnimatingWhenLifetimeReachesValue) continue;
            // Moves by a share of the remaining way that grows as life runs out. With Delta 0.02,
            // ExtraSpeed 3 and an offset of 0.05, a life of 0.55 gives 0.06 / 0.6 = 0.1, and a
            // life of 0.01 gives 1, which is arrival. The cap of 1 prevents overshooting.
            particle.Position += (target - particle.Position) * MathF.Min(1, Clock.Delta * ExtraSpeed / (particle.Life + TimeToTargetOffset));
        }
        Particles.Write(particles, count);
        var change = count - lastParticleAmount;
        lastParticleAmount = count;
        if (change < 0) OnParticlesFinished?.Invoke(change);
        if (count > 0 || change == 0) return;
        var last = OnLastParticleFinished;
        // Cleared before the call, so that the handler may set a new one without losing it.
        OnLastParticleFinished = null;
        last?.Invoke();
    }

    /// <summary>
    /// Otherwise the first frame after enabling would report particles that vanished in the
    /// meantime as arrivals.
    /// </summary>
    protected override void OnDisabled() => lastParticleAmount = 0;
}

/// <summary>Pulls particles to its own position with growing speed.</summary>
public sealed class ParticleAttractorBySpeedExp : ParticleMover
{
    private const float Closest = 1e-5f;

    public float Speed = 30, Power = 4;

    protected override void OnLateFrame()
    {
        if (Particles == null || !Particles.Playing) return;
        var (particles, target) = (Buffer, Own);
        var count = Particles.Read(particles);
        for (var i = 0; i < count; i++)
        {
            ref var particle = ref particles[i];
            var way = target - particle.Position;
            // A way of length zero has no direction, and normalizing it would give NaN.
            if (way.Length() < Closest) continue;
            // The step depends on the remaining life, not on the distance: with the default values
            // it is 30 / 16 = 1.875 units a second at a life of 1, and 30 at the end.
            particle.Position += Vector3.Normalize(way) * (MathF.Pow(1 / (particle.Life + 1), Power) * Speed * Clock.Delta);
        }
        Particles.Write(particles, count);
    }
}

/// <summary>Distributes the particles among several targets. The strength of the attraction follows from their age.</summary>
public sealed class ParticleAttractorOverLifetime : ParticleMover
{
    public Curve AttractionOverLifetime = new((0, 0), (1, 1));
    public List<Transform> ParticleGoals = [];
    public float OverallAttractionScale = 1;

    public void SetGoals(List<Transform> goals) => ParticleGoals = goals;
    public void SetGoal(Transform goal) => SetGoals([goal]);

    protected override void OnStarted()
    {
        Particles = Get<ParticleSystem>();
        if (Particles == null) return;
        // OnFixedStep converts the goals only for custom space, so in local space they would not
        // match the particles' positions.
        if (Particles.Space == ParticleSpace.Local) Log.Write(LogKind.Error, "Attraction does not work in local space (just custom and world)!");
        // Paused, so that only Simulate in OnFixedStep advances the particles.
        Particles.Pause();
    }

    protected override void OnFixedStep()
    {
        if (Particles == null || ParticleGoals.Count == 0) return;
        Particles.Simulate(Clock.FixedStep, children: true, restart: false);
        var space = Particles.Space == ParticleSpace.Custom ? Particles.CustomSpace : null;
        var goals = ParticleGoals.ConvertAll(goal =>
        {
            // A goal that is gone counts as the world's origin. It keeps its place in the list, so
            // the other particles keep their goals.
            var at = goal == null ? default : goal.Position;
            return space == null ? at : space.ToLocal(at);
        });
        var particles = Buffer;
        var count = Particles.Read(particles);
        for (var i = 0; i < count; i++)
        {
            ref var particle = ref particles[i];
            var age = 1 - Math.Clamp(particle.Life / particle.StartLife, 0, 1);
            var pull = AttractionOverLifetime.At(age) * OverallAttractionScale;
            // The pull is squared and capped at 1: a pull of 0.5 covers a quarter of the remaining
            // way in each fixed step. The seed ties a particle to one goal as long as their number
            // stays the same; seed 7 with 3 goals takes index 1.
            particle.Position += MathF.Min(1, pull * pull) * (goals[(int)(particle.Seed % goals.Count)] - particle.Position);
        }
        Particles.Write(particles, count);
    }
}

/// <summary>Rotates its object without end.</summary>
public sealed class RotateOverTime : Behaviour
{
    public enum Axis { x = 0, y = 1, z = 2 }

    /// <summary>The rotation in degrees a second.</summary>
    public float RotationSpeed = 1;
    public Axis AxisSelection;
    public Vector3 direction;

    /// <summary>
    /// Read once; a later change of AxisSelection has no effect, but one of direction has. The x
    /// axis turns the opposite way.
    /// </summary>
    protected override void OnCreated() => direction = AxisSelection switch { Axis.x => -Vector3.UnitX, Axis.y => Vector3.UnitY, _ => Vector3.UnitZ };

    protected override void OnFrame() =>
        Transform.LocalRotation *= Quaternion.CreateFromAxisAngle(direction, RotationSpeed * Clock.Delta * MathF.PI / 180);
}

/// <summary>Puts an object on each particle that exists at the start, and moves it along.</summary>
public sealed class SpawnAndFollowParticles : ParticleMover
{
    public SceneObject ObjectToSpawn = null!;
    /// <summary>
    /// Keyed by seed, which identifies a particle between frames, unlike its index in the buffer.
    /// Particles born after Spawn have no entry and are skipped.
    /// </summary>
    private readonly Dictionary<uint, SceneObject> _spawned = [];

    protected override void OnStarted() => Run(Spawn());

    protected override void OnFrame() => ForEach((seed, at) =>
    {
        if (_spawned.TryGetValue(seed, out var it) && it != null) it.Transform.Position = at;
    });

    private IEnumerator Spawn()
    {
        // Waits a frame, so that the system can emit its first particles.
        yield return null;
        ForEach((seed, at) =>
        {
            var it = EngineObject.Clone(ObjectToSpawn);
            (it.Transform.Position, it.Transform.Rotation) = (at, Quaternion.Identity);
            _spawned[seed] = it;
        });
    }

    /// <summary>
    /// Hands out positions in world space for local systems and unchanged ones for others. The
    /// callback must not use Buffer, which is still being read.
    /// </summary>
    private void ForEach(Action<uint, Vector3> act)
    {
        if (Particles == null) return;
        var particles = Buffer;
        var count = Particles.Read(particles);
        for (var i = 0; i < count; i++) act(particles[i].Seed, Particles.Space == ParticleSpace.Local ? Particles.Transform.ToWorld(particles[i].Position) : particles[i].Position);
    }
}
